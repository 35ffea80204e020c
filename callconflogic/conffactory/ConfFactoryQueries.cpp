// Questions about conferences that the user is not in, or not yet.

#include "confctrl/ConfInfoRecord.h"
#include "confctrl/IConference.h"
#include "confctrl/ParticipantUserHelper.h"
#include "conffactory/ConfFactory.h"
#include "conffactory/ConfJoin.h"
#include "conffactory/ConfPair.h"
#include "conffactory/ConfRecords.h"
#include "msgcenter/CallbackToQvosdkHelper.h"
#include "msgcenter/MsgCenter.h"
#include "oko_confctrl/operations.h"
#include "qvo/notifications.h"
#include "qvo/private.h"
#include "util/Copy.h"
#include "util/Log.h"
#include "util/OwnedRecord.h"
#include "util/UtEventNotify.h"

namespace {

/// Who may join, from the server's restriction of calls.
uint32_t ToAllowJoinUserType(int32_t callInRestriction) {
    switch (callInRestriction) {
        case 1:
            return 3;
        case 2:
            return 1;
        case 3:
            return 2;
        default:
            return 0;
    }
}

/// The list that the application gets: the whole set, whatever the server sent of it.
std::shared_ptr<tagQvoConfList> ToConfList(std::shared_ptr<const SortConfSet> confs,
                                           const tagQvoConfList& update) {
    struct Content {
        std::shared_ptr<const SortConfSet> confs;
        tagQvoConfList list;
    };
    const auto content = std::make_shared<Content>(Content{std::move(confs), update});
    const std::vector<tagQvoConfListInfo>& all = content->confs->Confs();
    content->list.current_count = static_cast<uint32_t>(all.size());
    content->list.confListInfo = all.empty() ? nullptr : const_cast<tagQvoConfListInfo*>(all.data());
    return {content, &content->list};
}

}  // namespace

// ---- One conference in full ----

tagSDKERR ConfFactory::GetConfInfo(const tagQvoGetConfInfoParam* param) {
    LOG(Info) << "GetConfInfo start";
    if (!param) {
        LOG(Error) << "input param empty";
        return SDKERR_INVALID_ARGUMENT;
    }
    m_login.queriedConfId = param->confId;
    UtEventNotify::StartUtEvent("ut_index_get_conf_info");
    tagCONFCTRL_S_GET_CONF_INFO_PARAM request{};
    COPY_FIELDS(request, *param, confId, reserved1, reserved2, subConfId);
    request.askedBy = param->reserved3;
    return Ask(
        CONFCTRL_E_EVT_GET_CONF_INFO_RESULT, [&] { return oko_confctrl_get_conf_info(request); },
        param->reserved3 ? Asker::Join : Asker::Application);
}

void ConfFactory::OnRecvGetConfInfoResult(const OkoMsgData& msg) {
    const Asker asker = TakeAnswer(msg.msgId);
    if (asker == Asker::Pairing) return m_confPair->OnConfInfo(msg);
    if (asker == Asker::Nobody) return;
    const bool isForApplication = msg.param2 == 0;  // not a join's own question
    const auto* okoInfo = Payload<tagCONFCTRL_S_CONF_INFO>(msg);
    const int result = ResultOf(msg, okoInfo);
    if (result) {
        UtEventNotify::AddUtEventGetConfInfo(m_login.queriedConfId, result, -1, 6, true);
        if (isForApplication) MsgCenter::NotifyUI(UIMSG_NOTIFY_GET_CONF_INFO_RESULT, result);
        return;
    }
    const OwnedRecord<tagQvoConfInfo> info = ToLocal(*okoInfo);
    tagQvoConfListInfo& conf = info->confListInfo;
    LOG(Info) << "ckConfInfo.confListInfo.confId = " << conf.confId
              << ", ckConfInfo.confListInfo.startTime = " << conf.startTime
              << ", ckConfInfo.confListInfo.endTime = " << conf.endTime
              << ", ckConfInfo.confListInfo.exConfigInfo.allowGuestStartConf = "
              << conf.exConfigInfo.allowGuestStartConf
              << ", ckConfInfo.confListInfo.exConfigInfo.joinBeforeHostTime = "
              << conf.exConfigInfo.joinBeforeHostTime
              << ", ckConfInfo.confListInfo.exConfigInfo.forbidScreenShots = "
              << conf.exConfigInfo.forbidScreenShots;
    UpdateCurrentConfInfo(*info);
    if (conf.isWebinar) conf.vmrId[0] = conf.vmrConferenceId[0] = '\0';
    if (isForApplication) {
        MsgCenter::NotifyUI<UIMSG_NOTIFY_GET_CONF_INFO_RESULT>(SDKERR_SUCCESS, 0,
                                                               std::shared_ptr<tagQvoConfInfo>(info));
    }
    LOG(Info) << "OnRecvGetConfInfoResult confServerType:"
              << SdkPrivateCallConfManager::ConfServerTypeToStr(conf.confServerType);
    UtEventNotify::AddUtEventGetConfInfo(conf.confId, result, 1, conf.confServerType, false);
}

/// The conference may be the current one: it then takes over what has changed.
void ConfFactory::UpdateCurrentConfInfo(const tagQvoConfInfo& info) {
    const tagQvoConfListInfo& conf = info.confListInfo;
    if (m_conf && std::string_view(m_conf->GetConfDetail().confStatus.confId) == conf.confId) {
        ConfStatus& status = m_conf->GetConfDetail().confStatus;
        COPY_FIELDS(status, conf, startTime, endTime, chairJoinUri, guestJoinUri, mediaType);
        CopyText(status.confText32, conf.timeZone);
        status.isOpenWaitingRoom = conf.exConfigInfo.isOpenWaitingRoom;
        status.autoPublishSummary = conf.exConfigInfo.autoPublishSummary;
        status.allowJoinUserType = ToAllowJoinUserType(conf.exConfigInfo.callInRestriction);
        CallbackToQvosdkHelper::ReportMeetingInfo(m_conf->GetConfDetail());
    }
    if (m_confJoin && m_confJoin->GetConfJoinContext().confJoinParam.confId == conf.confId) {
        UpdateJoinConfPassword(SecretText(conf.generalPwd));
    }
}

// ---- The user's conferences ----

void ConfFactory::OnRecvGetConfListResult(const OkoMsgData& msg) {
    const auto* okoList = Payload<tagCONFCTRL_S_CONF_LIST>(msg);
    const int result = ResultOf(msg, okoList);
    if (result) {
        LOG(Info) << "OnRecvGetConfListResult in";
        MsgCenter::NotifyUI(UIMSG_NOTIFY_GET_CONF_LIST_RESULT, result);
        return;
    }
    LOG(Info) << "okoConfList->total_count = " << okoList->total_count
              << ", okoConfList->current_count = " << okoList->current_count
              << ", okoConfList->update_type = " << okoList->update_type;
    const OwnedRecord<tagQvoConfList> update = ToLocal(*okoList);
    const auto list = HandleConfList(*update);
    MsgCenter::NotifyUI<UIMSG_NOTIFY_GET_CONF_LIST_RESULT>(SDKERR_SUCCESS, list->current_count, list);
    CallbackToQvosdkHelper::OnConfListInfoChanged(list.get());
}

std::shared_ptr<tagQvoConfList> ConfFactory::HandleConfList(const tagQvoConfList& update) {
    const auto confs = update.confListInfo ? std::span(update.confListInfo, update.current_count)
                                           : std::span<const tagQvoConfListInfo>();
    m_login.confs = m_login.confs->Updated(update.update_type, confs);
    const char* updateText = update.update_type == SortConfSet::kWholeList        ? "after allinsert,size :"
                             : update.update_type == SortConfSet::kAddedOrChanged ? "after addinsert,size :"
                             : update.update_type == SortConfSet::kRemoved        ? "after erase,size:"
                                                                                  : "m_sortConfSet.size(): ";
    LOG(Info) << updateText << m_login.confs->Confs().size();
    return ToConfList(m_login.confs, update);
}

std::shared_ptr<const SortConfSet> ConfFactory::GetSortConfSet() {
    return m_login.confs;
}

// ---- What is known after the login ----

tagSDKERR ConfFactory::QueryBasicConfInfo(const char* confId, const char* random) {
    LOG(Info) << "ConfFactory confId:" << (confId ? confId : "");
    return static_cast<tagSDKERR>(oko_confctrl_query_basic_conf_info(confId, random));
}

void ConfFactory::OnQueryBasicConfResult(const OkoMsgData& msg) {
    LOG(Info) << "OnQueryBasicConfResult in";
    const auto* okoInfo = Payload<tagCONFCTRL_S_BASIC_CONF_INFO>(msg);
    const int result = ResultOf(msg, okoInfo);
    if (result) {
        LOG(Error) << "OnQueryBasicConfResult:eror ";
        return CallbackToQvosdkHelper::OnQueryBasicConfInfoResult(result, "", nullptr);
    }
    const OwnedRecord<tagQvoBasicConfInfo> info = ToLocal(*okoInfo);
    CallbackToQvosdkHelper::OnQueryBasicConfInfoResult(static_cast<int>(info->result), "", &*info);
}

// ---- Nonces for services around the conference: the vote is the only one ----

tagSDKERR ConfFactory::QueryNonceByType(QVOSDK::tagNonceType nonceType) {
    if (nonceType != QVOSDK::NONCE_VOTE) {
        LOG(Error) << "no such kind of type";
        return SDKERR_INVALID_ARGUMENT;
    }
    if (!m_conf) {
        LOG(Error) << "no confUuid";
        return SDKERR_CONF_NOT_EXIST;
    }
    const char* confUuid = m_conf->GetConfDetail().confStatus.confUuid;
    LOG(Info) << "confUuid:" << confUuid;
    return static_cast<tagSDKERR>(oko_confctrl_query_vote_nonce(confUuid));
}

void ConfFactory::OnQueryNonceByTypeResult(const OkoMsgData& msg) {
    LOG(Info) << "OnQueryNonceByTypeResult in";
    if (!m_conf) {
        LOG(Info) << "not in conf";
        return;
    }
    const int result = static_cast<int>(msg.param1);
    const auto* okoNonce = Payload<tagCONFCTRL_S_NONCE_INFO>(msg);
    OwnedRecord<tagQvoNonceInfo> nonce;
    if (okoNonce) {
        nonce = ToLocal(*okoNonce);
        const std::string confId = m_conf->GetConfDetail().confStatus.confId;
        const std::string pid = SelfPid();
        UtEventNotify::AddUtEventGetVoteNonce(
            result, {.confId = confId, .pid = pid, .reason = nonce->returnDesc}, nonce->nonce);
    }
    if (result != 0) {
        LOG(Error) << "OnQueryNonceByTypeResult:eror ";
        return;
    }
    CallbackToQvosdkHelper::OnQueryNonceByTypeResult(
        result, static_cast<QVOSDK::tagNonceType>(nonce->nonceType), nonce->nonce, nonce->returnDesc);
}
