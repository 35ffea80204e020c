#pragma once

#include <cstdint>
#include <string>

#include "qvo/result_codes.h"
#include "qvo/sdk/share_records.h"

// What both ways of sharing have in common: the data conference, and the auxiliary stream of the media
// engine. Logic thread only.

namespace share {

// ---- Events of a share ----

void OnScreenData(uint32_t value1, uint32_t value2);
void OnRenderFailed(uint32_t reason);  ///< `reason` 1: the renderer itself has failed
void OnMessage(QVOSDK::tagDataConfNotifyMessageType message);
void OnRecordState(uint32_t state);  ///< `state` is above 0 when there is no memory for recording the share
void OnCodecType(uint32_t codecType);
void OnStartFailed(uint32_t errorCode, bool isTold = false);  ///< isTold: the application has been told of it
void OnInitFailed(uint32_t module, uint32_t errorCode);
void OnSecondMonitorGone(bool isSelfSharing);
void OnAppSharingState(uint32_t state);
void OnCaptureTypeNeedsSwitch();
void OnCaptureFallback();
void OnTrackLog(const std::string& confId, uint32_t number, const char* text);  ///< for telemetry

// ---- For the user's own share ----

/// Starts or stops sharing the computer's sound. Without a media engine, the data-conference library sends
/// it.
tagSDKERR SwitchComputerSound(uint32_t confServerType, uint32_t confHandle, bool isOn);
bool IsComputerHeard();
/// The windows with the videos of participants make room for the share. ShowVideos shows them again.
void MakeRoom();
void ShowVideos();

}  // namespace share
