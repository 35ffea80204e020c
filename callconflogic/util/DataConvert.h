#pragma once

#include <cstdint>

#include "qvo/capi/media_records.h"
#include "qvo/capi/member_records.h"
#include "qvo/result_codes.h"
#include "qvo/sdk/attendee.h"

// Converts values between the library's numbers and those of the application or a lower library. An unknown
// value becomes the default. Any thread.

// ---- For the application ----

constexpr bool IsVideoMediaType(uint32_t mediaType) {
    return mediaType != 1 && mediaType != 17;
}

constexpr uint32_t ConvertNetJitterLevel(uint32_t level) {
    return level <= 4 ? level : 0;
}
constexpr uint32_t ConvertLowNetQualityLevel(uint32_t level) {
    return level <= 3 ? level : 3;
}
constexpr uint32_t ConvertCallInRestrictionType(uint32_t type) {
    return type <= 3 ? type : 0;
}
constexpr uint32_t ConvertWaterMarkEnableState(uint32_t state) {
    return state <= 2 ? state : 0;
}
constexpr uint32_t ConvertForbiddenScreenShotsState(uint32_t state) {
    return state <= 2 ? state : 0;
}
constexpr QVOSDK::tagConfRole ConvertConfRoleToQvoSDK(uint32_t role) {
    return QVOSDK::tagConfRole{role <= 2 ? role : 0};
}

constexpr uint32_t ConvertSubtitleLanguageToQvoSDK(uint32_t language) {
    return language <= 1 ? language + 1 : language >= 3 && language <= 15 ? language : 0;
}

constexpr uint32_t ConvertClientRecordMode(uint32_t mode) {
    return mode == 1 ? 2 : mode == 2 ? 3 : mode == 3 ? 1 : 0;
}

constexpr tagSDKERR ConvertConfEndReasonToError(int32_t reason) {
    return reason >= 0 && reason <= 3 ? SDKERR_CONF_ENDED_REASON_0 + reason : tagSDKERR{SDKERR_CONF_ENDED};
}

/// For the application, co-hosts have a role of their own.
constexpr QVOSDK::tagConfRole ConvertAttendeeRoleToQvoSDK(const tagQvoMemberInfo& member) {
    if (member.role != 1 && member.isCohost) return QVOSDK::CONF_ROLE_COHOST;
    return ConvertConfRoleToQvoSDK(member.role);
}

constexpr int32_t ConvertClientDeviceTypeToQvoSDK(int32_t type) {
    return type >= 0 && type <= 11 ? type : 99;
}

/// Returns a QVOSDK::StreamType: what the participant's window shows.
constexpr uint32_t ConvertVideoStreamType(int32_t cameraState, bool isAudioMember) {
    return isAudioMember ? 3 : cameraState == 0 || cameraState == 3 ? 1 : 2;
}

struct DataConvert {
    // ---- Of conference control ----
    /// Languages of interpreters.
    static constexpr uint32_t OkoInterpretLanguageToLocal(uint32_t language) {
        return language >= 1 && language <= 37 ? language : 1;
    }
    static constexpr uint32_t ConvertSubtitleLanguage(uint32_t language) {
        return language == 1 || language == 2 ? language - 1 : language >= 3 && language <= 15 ? language : 2;
    }
    static constexpr uint32_t OkoRecordTypeToLocal(uint32_t type) { return type <= 3 ? type : 0; }
    /// Which participants may make local recordings.
    static constexpr uint32_t OkoConfStatusLevelToLocal(uint32_t level) { return level <= 2 ? level : 3; }
    static constexpr uint32_t OkoConfStatusFlagToLocal(uint32_t flag) { return flag <= 1 ? flag : 0; }

    // ---- Of the media engines ----
    static constexpr tagSDKERR ConvertShareErrorCode(uint32_t code) {
        switch (code) {
            case 0xF0000004:
            case 0x80000004:
            case 103:
            case 105:
                return SDKERR_START_SHARE_CAPTURE;
            case 12313:
                return SDKERR_START_SHARE_12313;
            default:
                return code;
        }
    }
    /// Whether a camera is at the front or at the back.
    static constexpr tagQvoCameraPosition ConvertDeviceInfoFieldA(int32_t position) {
        return position == 1                    ? QVO_CAMERA_BACK
               : position == 2 || position == 3 ? QVO_CAMERA_FRONT
                                                : QVO_CAMERA_DESKTOP;
    }
    /// How the device is connected.
    static constexpr uint32_t ConvertDeviceInfoFieldB(int32_t connectType) {
        return connectType == 0 ? 0 : connectType == 1 || connectType == 2 ? 1 : 2;
    }
};
