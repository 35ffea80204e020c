/*
 * Converts the answer to a join into the application's own record. ToSignatureInfo has
 * FillRoomInfo fill the base class with the data of the media room, then adds the conference, the
 * user's place in it and the data for guests and audience. Fields that need no conversion go
 * through COPY_FIELDS, while renamed, secret or range-checked ones are assigned singly.
 */
#include "people/SignatureInfo.h"

#include "oko_commonlib/string_helper.h"
#include "oko_confctrl/join_payloads.h"
#include "util/Copy.h"
#include "util/DataConvert.h"

namespace {

/// Returns -1, unknown, for anything but 0 and 1.
int32_t ViewShareOf(uint32_t viewShare) {
    return viewShare <= 1 ? static_cast<int32_t>(viewShare) : -1;
}

/// A user with a status that newer servers have added is in the conference, because only those who wait have
/// to be treated in another way.
QVOSDK::tagJoinStatusType JoinStatusOf(uint32_t joinStatus) {
    // This relies on JOIN_STATUS_BACK_IN_MAIN being the highest known status. If the enum grows,
    // the bound has to move too, or the new status is reported as being in the conference.
    return joinStatus <= QVOSDK::JOIN_STATUS_BACK_IN_MAIN ? QVOSDK::tagJoinStatusType{joinStatus}
                                                          : QVOSDK::JOIN_STATUS_IN_CONF;
}

}  // namespace

void FillRoomInfo(MediaRoomInfo& target, const tagCONFCTRL_S_RTC_JOIN_INFO& room) {
    COPY_FIELDS(target, room, roomId, joinText2, joinText3, joinValue, mrcPort);
    target.joinText1 = SecretText(copying::TextOf(room.joinText1));
    target.signature = SecretText(copying::TextOf(room.signature));
    // The number arrives as text: "42" becomes 42, and a text that cannot be converted becomes 0.
    target.joinNumber = static_cast<uint64_t>(StringHelper::StringToLLong(room.joinNumber).value_or(0));
    COPY_FIELDS(target.mrc, room, mrcDomain, mrcExternalIp, mrcInternalIp, mrcIp, backupMrcDomain,
                backupMrcExternalIp, backupMrcInternalIp, extraMrcAddr1, backupMrcIp, extraMrcAddr2);
}

tagQvoSignatureInfo ToSignatureInfo(const tagCONFCTRL_S_SIGNATURE_INFO& answer) {
    tagQvoSignatureInfo info;
    FillRoomInfo(info, answer);
    COPY_FIELDS(info, answer, joinMicMode, forbiddenOpenCamera, supportMultiStreamRTCP, serverCodecType);

    // confServerType is not assigned here, so it keeps the record's default, CONF_SERVER_RTC.
    COPY_FIELDS(info, answer, confId, vmrId, scheduserName, startTime, endTime, serverTime, mediaType,
                isWebinar, isSimuInterpret, isP2PConf, isCtd, isLocalConf, isHighResolution,
                immediatelyConfStartMode);
    info.confSubject = answer.subject;
    if (!answer.isWebinar) info.vmrConfId = answer.vmrConferenceId;
    info.isSupportE2E = answer.enableE2EE;

    COPY_FIELDS(info, answer, selfUserId, hasVideo, allowAudience, defaultViewSharePolicy,
                forbidScreenShotsEnableType);
    info.role = ConvertConfRoleToQvoSDK(answer.role);
    // The role, the status and the permission to see shares are converted because their values
    // differ in type or range from the server's.
    info.joinStatus = JoinStatusOf(answer.joinStatus);
    info.viewShare = ViewShareOf(answer.viewShare);
    info.isSupportSecondaryDialing = answer.supportSecondaryDialing;

    COPY_FIELDS(info, answer, audienceJoinUri, coverPageUri, guestStartTime, allowGuestStartConf,
                joinBeforeHostTime, audienceText1, audienceText2, audienceText3);
    info.audiencePwd = SecretText(copying::TextOf(answer.audiencePwd));
    return info;
}
