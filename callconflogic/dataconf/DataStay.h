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

/// Settings for all data conferences.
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
    std::vector<QvoWindowHandle> hiddenWindows;  ///< participants must not see them in a share
};

/// The user's stay in the data conference. It goes on when the conference is joined again.
struct DataStay {
    enum class Source { None, Sbc, MediaServer };

    /// How the data conference is joined. New parameters replace all of this.
    struct Way {
        DataConfInfo info;
        std::optional<tagQvoAuxDataConfInfo> session;  ///< the media engine's room
        std::string bestAddr;
        Source addrSource = Source::None;
        std::set<std::string> tried;  ///< servers that could not be joined
        uint32_t failures = 0;
        uint32_t refusedStarts = 0;  ///< starts that the library has refused
        uint32_t restarts = 0;       ///< successive restarts of the library
        uint64_t lastRestart = 0;    ///< running time, in milliseconds
    };

    Way way;
    uint32_t retries = 0;  ///< requests for new parameters since the last success; see PauseBeforeRetry
    bool hasBeenIn = false;
    uint64_t lastBreak = 0;  ///< when the connection last broke, in milliseconds
    bool areFramesHooked = false;
    std::optional<ShareRequest> wish;  ///< what the user wants to share
    DataShareTimeOutManager timeOuts;
};
