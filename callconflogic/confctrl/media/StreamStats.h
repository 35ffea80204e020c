#pragma once

#include <algorithm>
#include <optional>
#include <span>

#include "oko_cfg.h"
#include "people/People.h"
#include "qvo/capi/display_qos.h"
#include "util/Config.h"
#include "util/Copy.h"

// Converts what the engines measure into the application's records. Streams for which there is no room are
// left out.

template <size_t room, class Stats>
void CopyAudioStats(tagQvoAudioStreamInfo (&streams)[room], uint32_t& count, std::span<const Stats> stats) {
    count = static_cast<uint32_t>(std::min(stats.size(), room));
    for (uint32_t i = 0; i < count; ++i) {
        streams[i] = {};
        CopyText(streams[i].codecName, "opus");
        COPY_FIELDS(streams[i], stats[i], bitRate, packetLoss, delay, jitter);
    }
}

/// `complete` adds the sender and the codec. If it returns false, the stream is left out.
template <size_t room, class Stats, class Complete>
void CopyVideoStats(tagQvoVideoStreamInfo (&streams)[room], uint32_t& count, std::span<const Stats> stats,
                    const char* side, Complete complete) {
    count = 0;
    for (const Stats& measured : stats) {
        if (count == room) return LOG(Warn) << " rtc " << side << " counts beyond, counts: " << stats.size();
        tagQvoVideoStreamInfo& stream = streams[count];
        stream = {};
        COPY_FIELDS(stream, measured, width, height, bitRate, frameRate, packetLoss, delay, jitter);
        if (complete(measured, stream)) ++count;
    }
}

/// The user's names in the configuration.
struct OwnNames {
    OwnNames() {
        OkoGetGlobalCfg(CFG_SELF_NAME, name, sizeof name);
        OkoGetGlobalCfg(CFG_SELF_ALIAS_CN, aliasCN, sizeof aliasCN);
        OkoGetGlobalCfg(CFG_SELF_ALIAS_EN, aliasEN, sizeof aliasEN);
    }
    char name[256] = {};
    char aliasCN[256] = {};
    char aliasEN[256] = {};
};

/// Nothing if the participant is unknown or has left.
inline std::optional<tagQvoMemberInfo> PresentMember(uint32_t userId) {
    tagQvoMemberInfo member{};
    if (GetMemberOrAudienceInfo(userId, &member) && member.state == 0) return member;
    LOG(Warn) << "Can not find user by userid : " << userId;
    return std::nullopt;
}
