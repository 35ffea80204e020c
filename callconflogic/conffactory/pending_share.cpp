/*
 * Gives the DigitalHumanMgr calls empty bodies, so audio frames, subtitles and mute changes have
 * no effect here.
 */
#include "conffactory/ConfFactory.h"
#include "conffactory/DigitalHumanMgr.h"
#include "util/Pending.h"

// Nobody is paired, and there is no digital human.

// clang-format off

QVO_PENDING void DigitalHumanMgr::EndTask() {}
// The frame is neither read nor kept, so the caller may reuse it as soon as this returns.
QVO_PENDING void DigitalHumanMgr::PlaybackAudioFrameCallback(const sorvik::nmx::SRTCAudioFrame*) {}
QVO_PENDING void DigitalHumanMgr::RecordAudioFrameCallback(const sorvik::nmx::SRTCAudioFrame*) {}
QVO_PENDING void DigitalHumanMgr::HandleInterpreterBindAvaTrixRoom() {}
QVO_PENDING void DigitalHumanMgr::LeaveConf() {}
QVO_PENDING void DigitalHumanMgr::SetFinalSubtitleMsg(const tagQvoSubtitleInfoEx&) {}

QVO_PENDING void DigitalHumanMgr::HandleMicOrSpkMuteChanged() {}
