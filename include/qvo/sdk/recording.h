#pragma once

// Recording on this computer and on the conference's servers ("cloud"), and live streaming.

#include "qvo/capi/notice_records.h"
#include "qvo/types.h"

namespace QVOSDK {

// ---- States ----

enum tagCloudLiveType : uint32_t {
    CLOUD_LIVE_TYPE_STOP = 0,
    CLOUD_LIVE_TYPE_START = 1,
};

enum tagCloudLiveStatus : uint32_t {
    CLOUD_LIVE_OFF = 0,
    CLOUD_LIVE_ON = 1,
};

enum tagConfLiveType : uint32_t {
    CONF_LIVE_TYPE_0 = 0,
    CONF_LIVE_TYPE_1 = 1,
};

/// Whether the application itself records the conference's sound.
enum tagAudioRecordState : uint32_t {
    AUDIO_RECORD_OFF = 0,
    AUDIO_RECORD_ON = 1,
};

enum tagLocalRecordingErrorType : uint32_t {
    LOCAL_RECORDING_NO_AUDIO = 1,  ///< no sound arrives
};

struct tagLocalRecordInfo {
    uint32_t isLocalRecording;  ///< 1: a participant makes a local recording
    uint32_t clientRecordMode;
    uint32_t supportLocalRecord;
};

struct tagCloudRecordInfo {
    uint32_t cloudRecordState;     ///< 0: no recording; 1: it runs; 2: it is paused
    uint32_t cloudRecordOccurred;  ///< 1: there has been one in this conference
};

/// A participant's permission to record, after the host's decision.
struct tagGrantLocalRecordResult {
    uint32_t userId;
    uint32_t enable;
};

/// Where to find the recording of the conference that is ending.
struct tagRecordWhenEndInfo {
    uint32_t haveRecord;
    uint32_t recordType;  ///< what the conference supports: 0 nothing, 1 recording, 2 both, 3 live streaming
    uint32_t isChairMan;
    uint32_t isCreator;
    uint32_t hasCreator;
    char creator[256];
};

// ---- Layouts ----

/// The layout of a local recording.
struct tagRecordLayoutInfo {
    uint32_t
        layoutMode;  ///< 1: several pictures; all other values: only the current share or the large video
    /// How several pictures are arranged. 0: a large one with a small one in its corner; 1: a large one with
    /// up to six beside it; 2: up to 25 of the same size.
    uint32_t layoutType;
};

/// One of several pictures; the first is the large one. A participant whose video the application does not
/// watch (IConfCtrl::GeneralWatch) has no picture, only a name. Only one share is recorded, in the first
/// place for a share.
struct tagRecordWndInfo {
    uint32_t wndType;   ///< has no effect
    uint32_t userId;    ///< 0: the participant who speaks, if the application watches with WATCH_SPEAKER
    uint32_t isShared;  ///< 1: what is shared; if several participants share, what this one shares
    uint32_t isServerMultiPic;  ///< 1: the picture that the server composes, if the application watches it
};

/// The layouts that a recording on the servers can have.
struct tagRecordTaskInfo {
    uint32_t ability1;
    uint32_t ability2;
    uint32_t ability3;
    uint32_t ability4;
};

struct tagPictureLayoutConfig {
    uint32_t layout1;
    uint32_t layout2;
    uint32_t layout3;
};

/// Which recordings a layout setting is for.
enum tagLayoutConfigRange : uint32_t {
    LAYOUT_CONFIG_RANGE_0 = 0,
    LAYOUT_CONFIG_RANGE_1 = 1,
};

/// One setting for each range.
struct tagLayoutConfigRangeInfo {
    uint32_t range0;
    uint32_t range1;
    uint32_t range2;
};

struct tagLiveAddrTypeInfo {
    char addrType[16];
};

struct tagLiveAddrTypeInfoList {
    uint32_t count;
    tagLiveAddrTypeInfo* items;
};

static_assert(sizeof(tagLocalRecordPathInfo) == 516);
static_assert(sizeof(tagRecordWhenEndInfo) == 276);

}  // namespace QVOSDK
