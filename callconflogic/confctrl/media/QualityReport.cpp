/*
 * Passes quality reports on to the application and answers what other code asks about them: whose
 * id it is, how bad the worst medium is, and whether self-proving is configured. Nothing is kept
 * between calls.
 */
#include "confctrl/media/QualityReport.h"

#include <algorithm>

#include "confctrl/media/QualitySettings.h"
#include "people/ParticipantUserHelper.h"
#include "people/People.h"
#include "qvo/sdk/quality_records.h"
#include "told/CallbackToQvosdkHelper.h"
#include "util/Config.h"
#include "util/Copy.h"

static QVOSDK::tagMediaQualityInfo ForApplication(const MediaQualityReport& report) {
    // Folds four levels into three: 0 and 1 become 0, 2 becomes 1, and 3 or more becomes 2.
    const uint32_t status = report.status < kBadQuality ? 0 : report.status == kBadQuality ? 1 : 2;
    return {report.packetLoss, report.delay, report.jitter, status};
}

void TellPoorNetwork(uint32_t userId, bool isSelf, const CmsQualityReport& quality) {
    tagQvoMemberInfo member{};
    GetMemberOrAudienceInfo(userId, &member);
    QVOSDK::tagPoorNetWorkQualityInfo info{};
    COPY_FIELDS(info, member, name, aliasCN, aliasEN, accountId, userUuid, number, orgId);
    info.userId = userId;
    info.isSelf = isSelf;
    info.audio = ForApplication(quality.audio);
    info.video = ForApplication(quality.video);
    info.share = ForApplication(quality.share);
    CallbackToQvosdkHelper::OnPoorNetworkQualityNotify(info);
}

bool IsSelfProvingEnabled() {
    return Cfg(CFG_ENABLE_SELF_PROVING) != 0;
}

uint32_t UserIdOfMedia(const std::string& id) {
    const ParticipantUserHelper& participants = ParticipantUserHelper::GetInstance();
    // The id is tried as the engine's first. Only if that finds nobody is the same text looked up
    // as a pid.
    const uint32_t userId = participants.GetUserIdByRtcUserId(EngineId(id));
    return userId != 0 ? userId : participants.GetUserIdByPid(ParticipantId(id), false);
}

uint32_t WorstStatus(const CmsQualityReport& quality) {
    // One bad medium decides: 0, 3 and 1 give 3.
    return std::max({quality.audio.status, quality.video.status, quality.share.status});
}
