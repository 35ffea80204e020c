/*
 * Sends three kinds of questions about conferences to the conference control library and routes
 * each answer back to whoever asked. A question goes into m_answers with its asker and conference
 * id, along with a function that makes the library call. The library's event then reaches a
 * handler through kRows, and the handler finds the matching question, takes it and turns the
 * payload into a local record. From there the result goes to the application or, unconverted, to
 * the pairing, while full information also refreshes the record of the current conference.
 */
#include "conffactory/ConfQueries.h"

#include "conffactory/ConfFactory.h"
#include "conffactory/ConfPair.h"
#include "msgcenter/NoticeRecords.h"
#include "oko_confctrl/events.h"
#include "oko_confctrl/operations.h"
#include "people/ConfRecords.h"
#include "people/CurrentConf.h"
#include "qvo/notifications.h"
#include "qvo/private.h"
#include "telemetry/UtEventNotify.h"
#include "told/CallbackToQvosdkHelper.h"
#include "util/Copy.h"
#include "util/Log.h"
#include "util/Secret.h"

namespace {

/// Converts the server's restriction of calls into the kind of users who may join.
uint32_t ToAllowJoinUserType(int32_t callInRestriction) {
    // The two numberings differ, so the value cannot be copied: restriction 2 becomes 1, and 3
    // becomes 2. A value outside 1 to 3 gives 0.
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

/// A conference in a meeting room also has the id of that room. A question that contains only a random number
/// has no id, so each answer matches.
bool IsAbout(const auto& info, std::string_view confId) {
    return confId.empty() || confId == info.confId || confId == info.vmrConferenceId;
}

/// If this is the current conference, updates its record.
void UpdateCurrentConfInfo(const tagQvoConfListInfo& conf) {
    ConfInfoRecord* current = CurrentConf();
    // Only confId counts here. An answer that matches the current conference merely by the id of
    // its room changes nothing.
    if (!current || std::string_view(current->confStatus.confId) != conf.confId) return;
    ConfStatus& status = current->confStatus;
    // The times are not copied, because they are dates here. The conference reports them itself, in
    // milliseconds.
    COPY_FIELDS(status, conf, chairJoinUri, guestJoinUri, mediaType);
    CopyText(status.confText32, conf.timeZone);
    status.isOpenWaitingRoom = conf.exConfigInfo.isOpenWaitingRoom;
    status.autoPublishSummary = conf.exConfigInfo.autoPublishSummary;
    status.allowJoinUserType = ToAllowJoinUserType(conf.exConfigInfo.callInRestriction);
    // Comes last because it reports the whole record, including the fields changed above.
    CallbackToQvosdkHelper::ReportMeetingInfo(*current);
}

}  // namespace

// The events are also the keys under which the questions are asked, so a new kind of question
// needs the same event here and in its call to m_answers.
const MsgRow<ConfQueries> ConfQueries::kRows[] = {
    {CONFCTRL_E_EVT_GET_CONF_INFO_RESULT, &ConfQueries::OnRecvGetConfInfoResult, true},
    {CONFCTRL_E_EVT_LOGINED_GET_CONF_RESULT, &ConfQueries::OnQueryBasicConfResult},
    {CONFCTRL_E_EVT_CONFERENCE_QUERY_NONCE_BY_TYPE_RESULT, &ConfQueries::OnQueryNonceByTypeResult},
};

// The pairing is kept by reference and must outlive this object.
ConfQueries::ConfQueries(ConfPair& pair) : m_pair(pair), m_answers(*this, kRows) {}

// ---- One conference in full ----

tagSDKERR ConfQueries::GetConfInfo(const tagQvoGetConfInfoParam* param) {
    LOG(Info) << "GetConfInfo start";
    if (!param) {
        LOG(Error) << "input param empty";
        return SDKERR_INVALID_ARGUMENT;
    }
    UtEventNotify::StartUtEvent("ut_index_get_conf_info");
    tagCONFCTRL_S_GET_CONF_INFO_PARAM request{};
    COPY_FIELDS(request, *param, confId, reserved1, reserved2, subConfId);
    // A nonzero reserved3 marks a question of a join. The same value chooses the asker below,
    // which decides whether the application hears of the answer.
    request.askedBy = param->reserved3;
    return m_answers.AskForList(CONFCTRL_E_EVT_GET_CONF_INFO_RESULT,
                                {param->reserved3 ? Asker::Join : Asker::Application, param->confId},
                                [=] { return oko_confctrl_get_conf_info(request); });
}

tagSDKERR ConfQueries::GetConfInfoForPair(const tagCONFCTRL_S_GET_CONF_INFO_PARAM& request) {
    return m_answers.AskForList(CONFCTRL_E_EVT_GET_CONF_INFO_RESULT, {Asker::Pairing, request.confId},
                                [=] { return oko_confctrl_get_conf_info(request); });
}

void ConfQueries::HandleLogout() {
    // Questions of the pairing are exempt. Those about basic information and nonces are asked as
    // Application, so the condition covers them too.
    m_answers.Refuse(SDKERR_NOT_LOGGED_IN,
                     [](const Question& question) { return question.asker != Asker::Pairing; });
}

/// The answer to the application may come in parts. Only the last one is reported.
void ConfQueries::OnRecvGetConfInfoResult(const OkoMsgData& msg) {
    const auto* okoInfo = Payload<tagCONFCTRL_S_CONF_INFO>(msg);
    const bool hasConfId = okoInfo && *okoInfo->confId;  // a failure may come with an empty record
    // Dereferences the payload, so it may only be called once hasConfId is true.
    const auto isAbout = [&](const Question& question) { return IsAbout(*okoInfo, question.confId); };
    // Several questions may be open at once. A nonzero param2 speaks for one from a join, zero for
    // one from the application or the pairing. If the answer names a conference, that has to fit
    // as well.
    m_answers.BringForward(msg, [&](const Question& question) {
        const bool isByJoin = question.asker == Asker::Join;
        return isByJoin == (msg.param2 != 0) && (!hasConfId || isAbout(question));
    });
    if (hasConfId && !m_answers.IsDue(msg, okoInfo->confId, isAbout)) return;
    std::optional<Question> question = m_answers.Peek(msg);
    // For the application, a nonzero param2 means that more parts follow. With the values 1, 1, 0,
    // the first two parts only peek, so the question stays for the third, which takes it. The
    // early parts still update the records below. A join's question is taken at once, although its
    // param2 is nonzero too.
    const bool isMoreToCome = question && question->asker == Asker::Application && msg.param2 != 0;
    if (!isMoreToCome) question = m_answers.Take(msg);
    if (!question) return;
    // The pairing gets the raw message, failures included, and none of the records below are
    // touched for it.
    if (question->asker == Asker::Pairing) return m_pair.OnConfInfo(msg);
    const bool isForApplication = question->asker == Asker::Application && !isMoreToCome;
    const int result = ResultOf(msg, okoInfo);
    if (result) {
        // Uses the id from the question, because a failed answer may not name a conference.
        UtEventNotify::AddUtEventGetConfInfo(question->confId, result, -1, 6, true);
        if (isForApplication) MsgCenter::NotifyUI(UIMSG_NOTIFY_GET_CONF_INFO_RESULT, result);
        return;
    }
    // There may be thousands of attendees, and only the application needs them.
    const OwnedRecord<tagQvoConfInfo> info = ToLocal(*okoInfo, isForApplication);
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
    UpdateCurrentConfInfo(conf);
    GetConfFactory()->UpdateJoinConfPassword(conf.confId, SecretText(conf.generalPwd));
    // Must happen before the application gets the record, since conf is a part of it. The matching
    // above has used the library's own record and is not affected.
    if (conf.isWebinar) conf.vmrId[0] = conf.vmrConferenceId[0] = '\0';
    if (isForApplication) {
        // The application shares ownership, so the record outlives this handler.
        MsgCenter::NotifyUI<UIMSG_NOTIFY_GET_CONF_INFO_RESULT>(SDKERR_SUCCESS, 0,
                                                               std::shared_ptr<tagQvoConfInfo>(info));
    }
    LOG(Info) << "OnRecvGetConfInfoResult confServerType:"
              << SdkPrivateCallConfManager::ConfServerTypeToStr(conf.confServerType);
    UtEventNotify::AddUtEventGetConfInfo(conf.confId, result, 1, conf.confServerType, false);
}

// ---- Basic information, after the login ----

tagSDKERR ConfQueries::QueryBasicConfInfo(const char* confId, const char* random) {
    // An empty id stands for a missing one. IsAbout then accepts an answer about whichever
    // conference the random number belongs to.
    if (!confId) confId = "";
    if (!random) random = "";  // most questions have no random number
    LOG(Info) << "ConfFactory confId:" << confId;
    // The function owns copies of both texts, so the caller's pointers need not outlive this call.
    return m_answers.AskForList(CONFCTRL_E_EVT_LOGINED_GET_CONF_RESULT, {Asker::Application, confId},
                                [id = std::string(confId), pass = SecretText(random)] {
                                    return oko_confctrl_query_basic_conf_info(id.c_str(), pass.c_str());
                                });
}

void ConfQueries::OnQueryBasicConfResult(const OkoMsgData& msg) {
    LOG(Info) << "OnQueryBasicConfResult in";
    const auto* okoInfo = Payload<tagCONFCTRL_S_BASIC_CONF_INFO>(msg);
    const std::string_view confId = okoInfo ? okoInfo->confId : "";
    // The check for an empty id also protects the dereference, because confId is empty if there is
    // no payload.
    const bool isDue = m_answers.IsDue(msg, confId, [&](const Question& question) {
        return !confId.empty() && IsAbout(*okoInfo, question.confId);
    });
    if (!isDue || !m_answers.Take(msg)) return;
    const int result = ResultOf(msg, okoInfo);
    if (result) {
        LOG(Error) << "OnQueryBasicConfResult:eror ";
        return CallbackToQvosdkHelper::OnQueryBasicConfInfoResult(result, "", nullptr);
    }
    const OwnedRecord<tagQvoBasicConfInfo> info = ToLocal(*okoInfo);
    // The message has succeeded, but the record carries a result of its own, which is passed on.
    CallbackToQvosdkHelper::OnQueryBasicConfInfoResult(static_cast<int>(info->result), "", &*info);
}

// ---- Nonces for services around the conference: the vote is the only one ----

tagSDKERR ConfQueries::QueryNonceByType(QVOSDK::tagNonceType nonceType) {
    if (nonceType != QVOSDK::NONCE_VOTE) {
        LOG(Error) << "no such kind of type";
        return SDKERR_INVALID_ARGUMENT;
    }
    const ConfInfoRecord* conf = CurrentConf();
    if (!conf) {
        LOG(Error) << "no confUuid";
        return SDKERR_CONF_NOT_EXIST;
    }
    const char* confUuid = conf->confStatus.confUuid;
    LOG(Info) << "confUuid:" << confUuid;
    // The id is stored so that the answer can be checked against the conference that is current by
    // then. The function captures by reference and may therefore only run during this call.
    return m_answers.Ask(CONFCTRL_E_EVT_CONFERENCE_QUERY_NONCE_BY_TYPE_RESULT,
                         {Asker::Application, conf->confStatus.confId},
                         [&] { return oko_confctrl_query_vote_nonce(confUuid); });
}

void ConfQueries::OnQueryNonceByTypeResult(const OkoMsgData& msg) {
    LOG(Info) << "OnQueryNonceByTypeResult in";
    const std::optional<Question> question = m_answers.Take(msg);
    if (!question) return;
    const auto* okoNonce = Payload<tagCONFCTRL_S_NONCE_INFO>(msg);
    const ConfInfoRecord* conf = CurrentConf();
    // The user may have moved on since asking. If the question was asked in conference A and the
    // answer comes in B, the application gets SDKERR_CONF_NOT_EXIST and no nonce.
    const bool isSameConf = conf && question->confId == conf->confStatus.confId;
    const int result = isSameConf ? ResultOf(msg, okoNonce) : SDKERR_CONF_NOT_EXIST;
    // Its returnDesc is read at the end even if nothing was converted, so it has to hold a record
    // from the start.
    OwnedRecord<tagQvoNonceInfo> nonce;
    if (isSameConf && okoNonce) {
        nonce = ToLocal(*okoNonce);
        const std::string& confId = question->confId;
        const std::string pid = SelfPid();
        UtEventNotify::AddUtEventGetVoteNonce(
            result, {.confId = confId, .pid = pid, .reason = nonce->returnDesc}, nonce->nonce);
    }
    if (result) LOG(Error) << "OnQueryNonceByTypeResult:eror ";
    // A failure withholds the nonce but still passes on the description.
    CallbackToQvosdkHelper::OnQueryNonceByTypeResult(result, QVOSDK::NONCE_VOTE, result ? "" : nonce->nonce,
                                                     nonce->returnDesc);
}
