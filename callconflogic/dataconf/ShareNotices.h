#pragma once

#include <cstdint>
#include <string>

#include "qvo/result_codes.h"
#include "qvo/sdk/share_records.h"

// What comes with a share, in whichever way it is carried: by the data conference, or by the media engine's
// auxiliary stream. Logic thread only.

namespace share {

// ---- What the library below tells of a share ----

void OnScreenData(uint32_t value1, uint32_t value2);
void OnRenderFailed(uint32_t reason);  ///< 1: the renderer itself
void OnMessage(QVOSDK::tagDataConfNotifyMessageType message);
void OnRecordState(uint32_t state);  ///< above 0 when there is no memory for recording the share
void OnCodecType(uint32_t codecType);
void OnStartFailed(uint32_t errorCode, bool isTold = false);  ///< isTold: the application has heard of it
void OnInitFailed(uint32_t module, uint32_t errorCode);
void OnSecondMonitorGone(bool isSelfSharing);
void OnAppSharingState(uint32_t state);
void OnCaptureTypeNeedsSwitch();
void OnCaptureFallback();
void OnTrackLog(const std::string& confId, uint32_t number, const char* text);  ///< for telemetry

// ---- What changes around the user's own share ----

/// The computer's sound goes with it. The data-conference library takes it when there is no media engine.
tagSDKERR SwitchComputerSound(uint32_t confServerType, uint32_t confHandle, bool isOn);
bool IsComputerHeard();
/// The windows of other people's videos make room for it, and come back.
void MakeRoom();
void ReturnToVideos();

}  // namespace share
