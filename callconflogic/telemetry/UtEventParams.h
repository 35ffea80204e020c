#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "qvo/sdk/quality_records.h"

// Records for functions of UtEventNotify that would otherwise have many similar parameters.

/// A text that a usage event reports. A null pointer counts as an empty text. The text must be valid only
/// during the call.
struct UtText : std::string_view {
    constexpr UtText() = default;
    constexpr UtText(const char* text) : std::string_view(text ? text : "") {}
    constexpr UtText(std::string_view text) : std::string_view(text) {}
    UtText(const std::string& text) : std::string_view(text) {}
};

// ---- Watching ----

/// A participant's video that the user wants to see.
struct UtWatch {
    QVOSDK::tagWatchType watchType{};
    std::string pid = {};
    int32_t resolution = 0;
};

// ---- Joining ----

struct UtJoinConfRemote {
    UtText confId = {};
    int32_t micState = 0;
    int32_t cameraState = 0;
    uint32_t mediaType = 0;
    bool isChipEncrypt = false;
    uint32_t isAuxMultiShare = 0;
};

/// Delay and packet loss between this computer and the cloud, and between this computer and the company's
/// border controller (SBC).
struct UtPingResult {
    uint32_t cloudDelayTime = 0;
    uint32_t cloudLossPacket = 0;
    uint32_t sbcDelayTime = 0;
    uint32_t sbcLossPacket = 0;
    uint32_t state = 0;  ///< 0: nothing was measured
};

struct UtOfflineJoinWss {
    UtText requestId = {};
    UtText token = {};  ///< a secret: the event has only a masked form of it
    bool useJwtToken = false;
    UtText server = {};
    uint16_t port = 0;
    bool useSignalProxy = false;
};

struct UtAnonyAuthorizeConf {
    UtText confId = {};
    UtText returnDesc = {};
    UtText siteUrl = {};
};

struct UtAnonyConfInfo {
    UtText confId = {};
    UtText mediaType = {};
    UtText account = {};
    UtText accessUrl = {};
    UtText userRole = {};
    int32_t accountType = 0;
};

struct UtMediaNetSwitch {
    int32_t targetType = 0;  ///< 1 media relay, 2 ADN
    UtText currentAddr = {};
    UtText adnAddr = {};
    bool isSwitchedByServer = false;
    UtText targetAddr = {};
    int32_t targetUdpPort = 0;
    int32_t targetTcpPort = 0;
};

struct UtAdnResult {
    bool cmsEnable = false;
    bool mrcEnable = false;
    bool finalEnable = false;
    UtText addr = {};
    UtText domainUrl = {};
    int32_t udpPort = 0;
    int32_t tcpPort = 0;
    int32_t dnsResult = 0;
};

// ---- Conference management ----

struct UtCancelCycleConf {
    UtText confId = {};
    uint32_t endOnlineConf = 0;
};

struct UtCancelSubCycleConf {
    UtText confId = {};
    UtText subConfUuid = {};
};

struct UtModifySubCycleConf {
    UtText confId = {};
    UtText subConfId = {};
    int32_t confMediaType = 0;
    int64_t startTime = 0;
    uint32_t confLen = 0;
    uint32_t isAutoRecord = 0;
    int32_t callInRestriction = 0;
    uint32_t allowGuestStartConf = 0;
    int32_t joinBeforeHostTime = 0;
};

enum class UtLock { Conf, Share };

// ---- Breakout conferences and votes ----

struct UtAskHelp {
    int32_t askHelpType = 0;
    UtText askerBreakoutId = {};
    UtText askerName = {};
    UtText pid = {};
};

struct UtVote {
    UtText confId = {};
    UtText pid = {};
    UtText reason = {};
};

// ---- Muting ----

enum class UtMuteTarget { Conf, Chat };

struct tagQvoDeviceInfoNotify;

struct UtMute {
    UtText confId = {};
    const tagQvoDeviceInfoNotify& microphones;
    uint32_t isMute = 0;
    // The muted participant.
    UtText name = {};
    UtText number = {};
    bool isSelf = false;
};

// ---- Streams ----

struct UtStreamStats {
    uint32_t packetLoss = 0;
    uint32_t delay = 0;
    uint32_t jitter = 0;
};

struct UtMediaStats {
    UtStreamStats send = {};
    UtStreamStats recv = {};
};

struct UtPingStatistics {
    UtText confId = {};
    UtText attendeeNum = {};
    UtText pid = {};
    int32_t networkChange = 0;  ///< the computer's address: 0 the same, 1 none any more, 2 another one
    UtPingResult noStream = {};
    UtPingResult enterConf = {};
};

/// One address that a network detection tried.
struct UtProbedAddress {
    UtText addr = {};
    uint8_t detectProtocol = 0;
    uint8_t transType = 0;
    uint16_t port = 0;
    bool useProxy = false;
    uint8_t result = 0;
};

/// Average delay and packet loss of each part of the network. -1 means that nothing was measured.
struct UtNoStreamDetail {
    int32_t second = 0;  ///< for how long no stream has arrived
    int32_t outerNetAverageDelay = -1;
    int32_t outerNetDiscard = -1;
    int32_t meetingAverageDelay = -1;
    int32_t meetingDiscard = -1;
    int32_t mediaAverageDelay = -1;
    int32_t mediaDiscard = -1;
};

/// The bit rate that a receiver allows its sender (TMMBR), as the NMX engine reports it.
struct UtTmmbrInfo {
    uint16_t mediaType = 0;
    uint32_t tmmbr = 0;
    uint16_t state = 0;
    uint16_t stateType = 0;
    uint16_t lostRate = 0;
    uint16_t curRecBitrate = 0;
    uint16_t curSendBitrate = 0;
    int16_t jitter = 0;
    int16_t delay = 0;
    uint32_t maxTmmbr = 0;
};

struct UtPluginInfo {
    uint32_t mode = 0;
    UtText picPath = {};
    uint32_t result = 0;
    UtText version = {};
    uint32_t abilityMask = 0;
};

// ---- Sharing ----

struct UtDataShare {
    UtText eventName = {};
    UtText confId = {};  ///< empty: the current conference
    bool isSuccess = false;
    int32_t shareType = 0;
    int32_t reason = 0;
    UtText reasonDesc = {};
    bool isTimed = false;
    bool isSender = false;
    int32_t captureType = 0;
    UtText localIp = {};
};

struct UtReceivedShare {
    uint32_t errorCode = 0;
    uint32_t width = 0;
    uint32_t height = 0;
    uint32_t userId = 0;
    uint64_t timeStamp = 0;
    UtText pid = {};
    bool isAppShare = false;
};

struct UtJoinDataConf {
    UtText confId = {};
    int32_t reason = 0;  ///< 0: joined
    UtText reasonDesc = {};
    bool isTimed = false;
    UtText sbcAddress = {};  ///< this and the next two are only for a timed event
    UtText msAddress = {};
    UtText firewallMode = {};
    bool isSupportSpecialDeviceConfig = false;
    int32_t cpuLevel = 0;
};

struct UtDataConfConnection {
    UtText confId = {};
    uint32_t nodeId = 0;
    UtText serverIp = {};
    UtText sbcIp = {};
    uint16_t connectPort = 0;
    uint16_t connectResult = 0;
};

struct UtAnnotationPermission {
    UtText confId = {};
    UtText pid = {};
    int32_t permission = 0;
    bool isSharer = false;
    int32_t role = 0;
    uint32_t isConfLevel = 0;
};

// ---- Local recording ----

struct UtLocalRecord {
    int32_t result = 0;
    bool isFfmpegPolicy = false;
    bool isH264 = false;
    UtText confId = {};
    int32_t serverType = 0;
    int32_t type = 0;  ///< 1 start, 2 stop, 3 pause, 4 resume
    int32_t ioDelayCount = 0;
    UtText reason = {};
    UtText returnDesc = {};
    uint64_t fileSize = 0;
    uint32_t duration = 0;
};

/// How long FFmpeg took for each step of opening a file, in milliseconds.
struct UtFfmpegInitTime {
    uint64_t swrInit = 0;
    uint64_t avioOpen = 0;
    uint64_t avDumpFormat = 0;
    uint64_t avDictSet = 0;
    uint64_t avformatWriteHeader = 0;
};

struct UtLocalRecordTransCode {
    UtText confId = {};
    int32_t serverType = 0;
    UtText reason = {};
    uint64_t startTime = 0;
    uint64_t endTime = 0;
    uint32_t ffmpegOutput = 0;
    UtText type = {};
    uint32_t isFileDamaged = 0;
    uint64_t fileDuration = 0;
    uint64_t recordDuration = 0;
};
