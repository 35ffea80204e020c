/*
 * Reports audio chip encryption as off, whatever was enabled, and gives the call that restores the
 * user's own state no effect.
 */
#include "msgcenter/CallbackToQvosdkHelper.h"
#include "util/AudioChipEncryptUtil.h"
#include "util/Pending.h"

// clang-format off
QVO_PENDING void CallbackToQvosdkHelper::RestoreSelfState(uint32_t, uint32_t) {}

// The object is created on first use and not destroyed, so the reference stays valid during
// shutdown.
QVO_PENDING AudioChipEncryptUtil& AudioChipEncryptUtil::GetInstance() { static auto& instance = *new AudioChipEncryptUtil; return instance; }
QVO_PENDING void AudioChipEncryptUtil::SetEncDecrFunc(QvoAudioCryptFunc, QvoAudioCryptFunc) {}
QVO_PENDING uint32_t AudioChipEncryptUtil::EnableChipEncrypt(bool) { return 0; }
QVO_PENDING bool AudioChipEncryptUtil::IsEnabled() { return false; }
