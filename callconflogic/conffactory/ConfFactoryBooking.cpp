// Conferences for later: booking, changing and cancelling them, one by one or repeated. Each request is
// answered by an event.

#include <algorithm>
#include <span>

#include "conffactory/ConfFactory.h"
#include "conffactory/ConfRecords.h"
#include "msgcenter/CallbackToQvosdkHelper.h"
#include "msgcenter/MsgCenter.h"
#include "oko_confctrl/operations.h"
#include "qvo/notifications.h"
#include "qvo/private.h"
#include "qvo/sdk/conf_info.h"
#include "sipreg/SipRegister.h"
#include "util/Config.h"
#include "util/Copy.h"
#include "util/Log.h"
#include "util/OwnedRecord.h"
#include "util/PublicUtil.h"
#include "util/UtEventNotify.h"

namespace {

constexpr uint32_t kCtdCall = 2;
constexpr int32_t kUnknownServer = 6;
constexpr uint32_t kAudioConf = QVO_CONF_MEDIA_AUDIO | QVO_CONF_MEDIA_DATA;
constexpr uint32_t kVideoConf = kAudioConf | QVO_CONF_MEDIA_VIDEO;

uint32_t IsAudioOnly(uint32_t mediaType) {
    return !PublicUtil::IsVideoMediaType(static_cast<uint8_t>(mediaType));
}

/// Whether only an e-mail can reach the attendee.
bool IsEmailAttendee(const tagQvoAttendeeInfo& attendee) {
    return attendee.name[0] && attendee.email[0] && !attendee.number[0] && !attendee.sms[0] &&
           !attendee.accountId[0] && !attendee.userUuid[0];
}

/// Some servers have no conferences that repeat.
bool AreCyclesOff() {
    return Cfg(CFG_SINK_MODE_115) != 0;
}

}  // namespace

// ---- One conference ----

tagSDKERR ConfFactory::BookConf(const tagQvoBookConfInfo* info) {
    LOG(Info) << "start";
    if (!info) return SDKERR_INVALID_ARGUMENT;
    UtEventNotify::StartUtEvent("ut_index_book_conf");
    const auto attendees = info->attendees ? std::span(info->attendees, info->numOfAttendee)
                                           : std::span<const tagQvoAttendeeInfo>();
    m_login.bookedAttendees = static_cast<int32_t>(info->numOfAttendee);
    m_login.bookedEmailAttendees = static_cast<int32_t>(std::ranges::count_if(attendees, IsEmailAttendee));
    LOG(Info) << "bookInfo->exConfigInfo.isOpenWaitingRoom: " << info->exConfigInfo.isOpenWaitingRoom << ", "
              << SdkPrivateCallConfManager::ConfServerTypeToStr(SipRegister::GetInstance().GetConfMode())
              << ", bookInfo->isUseServerAutoInvite: " << info->isUseServerAutoInvite
              << ", bookInfo->exConfigInfo.callInRestriction:" << info->exConfigInfo.callInRestriction;
    return SendBooking(*ToOko(*info), false);
}

tagSDKERR ConfFactory::BookCtdConf(const tagQvoBookConfInfo* info) {
    if (!info) return SDKERR_INVALID_ARGUMENT;
    if (Now() != Where::Out) {
        LOG(Error) << "conf exist";
        return SDKERR_CONF_EXIST;
    }
    LOG(Info) << "start";
    UtEventNotify::StartUtEvent("ut_index_book_conf");
    const auto okoInfo = ToOko(*info);
    okoInfo->isCtd = 1;
    okoInfo->callType = kCtdCall;
    okoInfo->isAudioOnly = IsAudioOnly(info->mediaType);
    LOG(Info) << "bookInfo->exConfigInfo.callInRestriction:" << info->exConfigInfo.callInRestriction
              << ", okoBookInfo.is_ctd :" << okoInfo->isCtd
              << ",isUseServerAutoInvite:" << info->isUseServerAutoInvite;
    return SendBooking(*okoInfo, true);
}

/// Each kind is answered by a report of its own.
tagSDKERR ConfFactory::SendBooking(const tagCONFCTRL_S_BOOK_CONF_INFO& booking, bool isCtd) {
    const int result = oko_confctrl_book_conf(booking);
    if (result == 0) m_settings.areCtdBookings.push_back(isCtd);
    return static_cast<tagSDKERR>(result);
}

tagSDKERR ConfFactory::ModifyConf(const tagQvoModifyConfInfo* info) {
    LOG(Info) << "start";
    if (!info) return SDKERR_INVALID_ARGUMENT;
    UtEventNotify::StartUtEvent("ut_index_modify_conf");
    const auto okoInfo = ToOko(*info);
    okoInfo->isAudioOnly = IsAudioOnly(info->mediaType);
    LOG(Info) << "modifyInfo->exConfigInfo.callInRestriction:" << info->exConfigInfo.callInRestriction
              << " isUseServerAutoInvite:" << info->isUseServerAutoInvite;
    return static_cast<tagSDKERR>(oko_confctrl_modify_conf(*okoInfo));
}

void ConfFactory::OnBookConfResult(const OkoMsgData& msg) {
    const int result = static_cast<int>(msg.param1);
    const uint32_t value = msg.param2;
    int32_t confServerType = kUnknownServer;
    OwnedRecord<tagQvoCreateConfResult> conf;
    const auto* booked = Payload<tagCONFCTRL_S_CREATE_CONF_RESULT>(msg);
    if (result == 0 && booked) {
        conf = ToLocal(*booked);
        const bool isKnown = booked->confServerType == conf->confServerType;
        if (isKnown) confServerType = conf->confServerType;
    }
    LOG(Info) << "confId: " << conf->confId
              << ", confServerType: " << SdkPrivateCallConfManager::ConfServerTypeToStr(confServerType);
    std::deque<bool>& kinds = m_settings.areCtdBookings;
    const bool isCtd = !kinds.empty() && kinds.front();
    if (!kinds.empty()) kinds.pop_front();
    MsgCenter::NotifyUI<UIMSG_NOTIFY_BOOKCONF_RESULT>(result, value, conf->confId);
    CallbackToQvosdkHelper::OnBookConfResult(result, "", &*conf, isCtd);
    if (value != 0) return;
    UtEventNotify::AddUtEventBookConf(result, conf->confId, confServerType, m_login.bookedAttendees,
                                      m_login.bookedEmailAttendees);
}

void ConfFactory::OnModifyConfResult(const OkoMsgData& msg) {
    const int result = static_cast<int>(msg.param1);
    MsgCenter::NotifyUI(UIMSG_NOTIFY_MODIFYCONF_RESULT, result);
    CallbackToQvosdkHelper::OnModifyConfResult(result);
    const auto* conf = Payload<tagCONFCTRL_S_CREATE_CONF_RESULT>(msg);
    if (result == 0 && conf) UtEventNotify::FinishUtEventModifyConf(result, conf->confServerType);
}

// ---- A conference that repeats ----

tagSDKERR ConfFactory::BookCycleConf(const tagQvoBookCycleConfParam* param) {
    if (!param) return SDKERR_INVALID_ARGUMENT;
    if (AreCyclesOff()) {
        const tagQvoCreateConfResult none{};
        CallbackToQvosdkHelper::OnBookCycleConfResult(SDKERR_CYCLE_AND_HISTORY_OFF, "", &none);
        return SDKERR_CYCLE_AND_HISTORY_OFF;
    }
    const tagQvoConfExConfigInfo& config = param->bookBaseInfo.exConfigInfo;
    LOG(Info) << "allowGuestStartConf:" << config.allowGuestStartConf
              << " joinBeforeHostTime:" << config.joinBeforeHostTime
              << " isExperienceConf:" << config.isExperienceConf
              << "forbidScreenShots:" << config.forbidScreenShots;
    UtEventNotify::StartUtEvent("ut_index_book_cycle_conf");
    UtEventNotify::KeepRequest(*param);
    const auto okoInfo = ToOko(*param);
    okoInfo->bookBaseInfo.isAudioOnly = IsAudioOnly(param->bookBaseInfo.mediaType);
    return static_cast<tagSDKERR>(oko_confctrl_book_cycle_conf(*okoInfo));
}

tagSDKERR ConfFactory::ModifyCycleConf(const tagQvoModifyCycleConfParam* param) {
    if (!param) return SDKERR_INVALID_ARGUMENT;
    if (AreCyclesOff()) {
        CallbackToQvosdkHelper::OnModifyCycleConfResult(SDKERR_CYCLE_AND_HISTORY_OFF);
        return SDKERR_CYCLE_AND_HISTORY_OFF;
    }
    const tagQvoConfExConfigInfo& config = param->modifyBaseInfo.exConfigInfo;
    LOG(Info) << "allowGuestStartConf:" << config.allowGuestStartConf
              << " joinBeforeHostTime:" << config.joinBeforeHostTime;
    UtEventNotify::StartUtEvent("ut_index_modify_cycle_conf");
    UtEventNotify::KeepRequest(*param);
    const auto okoInfo = ToOko(*param);
    okoInfo->modifyBaseInfo.isAudioOnly = IsAudioOnly(param->modifyBaseInfo.mediaType);
    return static_cast<tagSDKERR>(oko_confctrl_modify_cycle_conf(*okoInfo));
}

tagSDKERR ConfFactory::CancelCycleConf(const QVOSDK::tagCancelCycleConfParam* param) {
    if (!param) return SDKERR_INVALID_ARGUMENT;
    if (AreCyclesOff()) {
        CallbackToQvosdkHelper::OnCancelCycleConfResult(SDKERR_CYCLE_AND_HISTORY_OFF);
        return SDKERR_CYCLE_AND_HISTORY_OFF;
    }
    UtEventNotify::StartUtEvent("ut_index_cancel_cycle_conf");
    UtEventNotify::KeepRequest(UtCancelCycleConf{param->confId, param->endOnlineConf});
    LOG(Info) << "confId:" << param->confId << " endOnlineConf:" << param->endOnlineConf;
    tagCONFCTRL_S_CANCEL_CYCLE_CONF_PARAM request{};
    COPY_FIELDS(request, *param, confId, endOnlineConf);
    return static_cast<tagSDKERR>(oko_confctrl_cancel_cycle_conf(request));
}

void ConfFactory::OnBookCycleConfResult(const OkoMsgData& msg) {
    const int result = static_cast<int>(msg.param1);
    OwnedRecord<tagQvoCreateConfResult> conf;
    const auto* booked = Payload<tagCONFCTRL_S_BOOK_CYCLE_CONF_RESULT>(msg);
    if (result == 0 && booked) conf = ToLocal(*booked);
    UtEventNotify::FinishUtEventBookCycleConf(result, conf->confId);
    CallbackToQvosdkHelper::OnBookCycleConfResult(result, "", &*conf);
}

void ConfFactory::OnModifyCycleConfResult(const OkoMsgData& msg) {
    CallbackToQvosdkHelper::OnModifyCycleConfResult(static_cast<int>(msg.param1));
    UtEventNotify::FinishUtEventModifyCycleConf(static_cast<int32_t>(msg.param1));
}

void ConfFactory::OnCancelCycleConfResult(const OkoMsgData& msg) {
    CallbackToQvosdkHelper::OnCancelCycleConfResult(static_cast<int>(msg.param1));
    UtEventNotify::FinishUtEventCancelCycleConf(static_cast<int32_t>(msg.param1));
}

// ---- One of its occurrences ----

tagSDKERR ConfFactory::ModifySubCycleConf(const QVOSDK::tagModifySubCycleConfParam* param) {
    if (!param) return SDKERR_INVALID_ARGUMENT;
    if (AreCyclesOff()) {
        CallbackToQvosdkHelper::OnModifySubCycleConfResult(SDKERR_CYCLE_AND_HISTORY_OFF);
        return SDKERR_CYCLE_AND_HISTORY_OFF;
    }
    LOG(Info) << "confId:" << param->confId << " subConfID:" << param->subConfID
              << " confMediaType:" << param->confMediaType << " startTime:" << param->startTime
              << " confLen:" << param->confLen << " isAutoRecord:" << param->isAutoRecord
              << " recordAuthType:" << param->recordAuthType
              << " callInRestriction:" << param->callInRestriction
              << " allowGuestStartConf:" << param->allowGuestStartConf
              << " allowGuestStartConfTime:" << param->allowGuestStartConfTime;
    UtEventNotify::StartUtEvent("ut_index_modify_sub_cycle_conf");
    UtEventNotify::KeepRequest(UtModifySubCycleConf{
        .confId = param->confId,
        .subConfId = param->subConfID,
        .confMediaType = param->confMediaType,
        .startTime = static_cast<int64_t>(param->startTime),
        .confLen = param->confLen,
        .isAutoRecord = param->isAutoRecord,
        .callInRestriction = param->callInRestriction,
        .allowGuestStartConf = param->allowGuestStartConf,
        .joinBeforeHostTime = param->allowGuestStartConfTime,
    });
    tagCONFCTRL_S_MODIFY_SUB_CYCLE_CONF_PARAM request{};
    COPY_FIELDS(request, *param, confId, subConfID, startTime, utcStartTime, confLen, isAutoRecord,
                recordAuthType, allowGuestStartConf, allowGuestStartConfTime);
    request.confMediaType = param->confMediaType ? kVideoConf : kAudioConf;
    const bool isRestrictionKnown = param->callInRestriction >= 0 && param->callInRestriction <= 3;
    request.callInRestriction = isRestrictionKnown ? param->callInRestriction : 0;
    LOG(Info) << "conf_media_type:" << request.confMediaType;
    return static_cast<tagSDKERR>(oko_confctrl_modify_sub_cycle_conf(request));
}

tagSDKERR ConfFactory::CancelSubCycleConf(const QVOSDK::tagCancelSubCycleConfParam* param) {
    if (!param) return SDKERR_INVALID_ARGUMENT;
    if (AreCyclesOff()) {
        CallbackToQvosdkHelper::OnCancelSubCycleConfResult(SDKERR_CYCLE_AND_HISTORY_OFF);
        return SDKERR_CYCLE_AND_HISTORY_OFF;
    }
    UtEventNotify::StartUtEvent("ut_index_cancel_sub_cycle_conf");
    UtEventNotify::KeepRequest(UtCancelSubCycleConf{param->confId, param->subConfID});
    LOG(Info) << "confId:" << param->confId << " sub_conf_uuid:" << param->subConfID
              << " endOnlineConf:" << param->endOnlineConf;
    tagCONFCTRL_S_CANCEL_SUB_CYCLE_CONF_PARAM request{};
    COPY_FIELDS(request, *param, confId, subConfID, endOnlineConf);
    return static_cast<tagSDKERR>(oko_confctrl_cancel_sub_cycle_conf(request));
}

void ConfFactory::OnModifySubCycleConfResult(const OkoMsgData& msg) {
    CallbackToQvosdkHelper::OnModifySubCycleConfResult(static_cast<int>(msg.param1));
    UtEventNotify::FinishUtEventModifySubCycleConf(static_cast<int32_t>(msg.param1));
}

void ConfFactory::OnCancelSubCycleConfResult(const OkoMsgData& msg) {
    CallbackToQvosdkHelper::OnCancelSubCycleConfResult(static_cast<int>(msg.param1));
    UtEventNotify::FinishUtEventCancelSubCycleConf(static_cast<int32_t>(msg.param1));
}
