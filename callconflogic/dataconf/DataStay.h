#pragma once

#include <cstdint>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "dataconf/DataConfInfo.h"
#include "dataconf/DataShareTimeOutManager.h"
#include "dataconf/OwnShare.h"
#include "qvo/capi/data_records.h"
#include "util/MediaRecords.h"

/// What holds for every data conference.
struct DataConfSettings {
    uint8_t logLevel = 2;
    bool canBeControlled = false;
    bool isRecordCallbackEnabled = false;
    uint32_t mediaTransMode = 0;
    uint32_t hasProxy = 0;
    uint32_t pingWaitMode = 0;
    uint32_t threadNum = 0;
    int32_t customThreadType = 0;
    uint32_t dataDotFeq = 5;
    uint32_t recvMaxBandwidth = 0;
    std::optional<tagQvoDisplayInfo> display;    ///< of this computer
    std::vector<QvoWindowHandle> hiddenWindows;  ///< from others, in what is shared
};

/// The user's stay in the data conference, however often it is joined anew.
struct DataStay {
    enum class Source { None, Sbc, MediaServer };

    /// The way in. New parameters begin another one.
    struct Way {
        DataConfInfo info;
        std::optional<tagQvoAuxDataConfInfo> session;  ///< the media engine's room
        std::string bestAddr;
        Source addrSource = Source::None;
        std::set<std::string> tried;  ///< servers that could not be joined
        uint32_t failures = 0;
        uint32_t refusedStarts = 0;  ///< by the library
        uint32_t restarts = 0;       ///< of the library, in a row
    };

    Way way;
    bool hasBeenIn = false;
    uint64_t lastBreak = 0;  ///< of the connection, in milliseconds
    bool areFramesHooked = false;
    std::optional<ShareRequest> wish;  ///< what the user wants to share
    DataShareTimeOutManager timeOuts;
};
