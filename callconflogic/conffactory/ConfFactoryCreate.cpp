// Conferences that start now.

#include "conffactory/ConfFactory.h"
#include "conffactory/ConfJoinJudgement.h"
#include "conffactory/SipRegister.h"
#include "oko_confctrl/operations.h"
#include "people/CurrentStay.h"
#include "qvo/notifications.h"
#include "telemetry/UtEventNotify.h"
#include "told/CallbackToQvosdkHelper.h"
#include "util/Config.h"
#include "util/Log.h"
#include "util/PublicUtil.h"

tagSDKERR ConfFactory::CreateConf(const tagQvoCreateConfInfo* info) {
    LOG(Info) << "start";
    if (!info) return SDKERR_INVALID_ARGUMENT;
    if (IsBusy()) return SDKERR_CONF_EXIST;
    // Until the account's new login comes, the library may have the login of a guest, or that by a nonce.
    const bool isNewLoginDue = ConfJoinJudgement::GetInstance().IsNewLoginDue();
    if (isNewLoginDue || !SipRegister::GetInstance().IsYelLoggedIn()) {
        LOG(Info) << "waits for the login";
        m_joinOutcome.Begin();
        m_join->AwaitLoginToCreate(*info);
        return SDKERR_SUCCESS;
    }
    return StartCreation(*info);
}

/// Also called for a creation that has waited for the login.
tagSDKERR ConfFactory::StartCreation(const tagQvoCreateConfInfo& info) {
    m_joinOutcome.Reset();
    const auto confServerType = static_cast<int32_t>(SipRegister::GetInstance().GetConfMode());
    if (confServerType == QVOSDK::CONF_SERVER_MCU) {
        LOG(Error) << "not support call for create muc conf.";
        return SDKERR_CONF_KIND_UNSUPPORTED;
    }
    ConfCreater::CreateConfParam own(info);
    if (!PublicUtil::IsVideoMediaType(static_cast<uint8_t>(own->mediaType))) own->isCloseCam = 1;
    m_joinOutcome.Begin();
    m_join->creater = std::make_unique<ConfCreater>(confServerType);

    CallbackToQvosdkHelper::GetAsked().origin = JoinOrigin::Create;
    UtEventNotify::StartUtEvent("ut_index_join_conf_local");
    UtEventNotify::StartUtEvent("ut_index_join_conf_remote");
    UtEventNotify::State().confServerType = UtEventNotify::State().joinConfServerType = confServerType;
    UpdateSelfInfoFromCreateconf(*own);
    const tagSDKERR result = m_join->creater->CreateConf(*own);
    if (result) DropCreation();
    return result;
}

/// Also forgets what the application was told about the conference.
void ConfFactory::DropCreation() {
    m_joinOutcome.Reset();
    CurrentWishes().ForgetJoinWishes();
    CallbackToQvosdkHelper::ClearConfCache();
}

tagSDKERR ConfFactory::CreateP2PConf(const tagQvoCreateConfInfo* info) {
    LOG(Info) << "start create p2p conf";
    if (!info) return SDKERR_INVALID_ARGUMENT;
    ConfCreater::CreateConfParam call(*info);
    call->callType = ConfCreater::kCallOfTwo;  // whatever the record says
    const tagSDKERR result = CreateConf(&*call);
    UtEventNotify::AddUtEventNmxP2pConf(1, static_cast<int32_t>(result), 0);
    return result;
}

/// Uses the name that the user has chosen for this conference.
void ConfFactory::UpdateSelfInfoFromCreateconf(const tagQvoCreateConfInfo& info) {
    const auto isSame = [](const char* own, const char* other) {
        return own[0] && std::string_view(own) == other;
    };
    for (uint32_t i = 0; info.attendees && i < info.numOfAttendee; ++i) {
        const tagQvoAttendeeInfo& attendee = info.attendees[i];
        const bool isSelf =
            isSame(m_login.self.uuid, attendee.userUuid) || isSame(m_login.self.account, attendee.number);
        if (!isSelf || !attendee.name[0]) continue;  // an entry without a name changes nothing
        SetCfgText(CFG_SELF_NAME, attendee.name);
        SetCfgText(CFG_SELF_ALIAS_CN, attendee.aliasCN);
        SetCfgText(CFG_SELF_ALIAS_EN, attendee.aliasEN);
        LOG(Info) << "has self,and update name ";
    }
}

void ConfFactory::OnCreateConfResult(const OkoMsgData& msg) {
    LOG(Info) << "start";
    const uint32_t confHandle = msg.param1;
    const uint32_t result = msg.param2;
    if (confHandle && confHandle == GetConfHandle()) return;  // the answer has come already
    const ConfCreater* current = m_join ? m_join->creater.get() : nullptr;
    const ConfCreater::GivenUp givenUp = ConfCreater::TakeGivenUp(confHandle, current);
    if (givenUp != ConfCreater::GivenUp::No || !current) {
        LOG(Info) << " user close conf ui, leave conf";
        return ConfCreater::GiveUp(confHandle, givenUp);
    }
    const auto* createResult = Payload<tagCONFCTRL_S_CREATE_CONF_RESULT>(msg);
    if (m_join->creater->HandleCreateConfResult(result, confHandle, createResult)) return;
    if (result == SDKERR_SUCCESS) ConfCreater::GiveUp(confHandle, ConfCreater::GivenUp::ToLeave);
    DropCreation();
    CleanConfCache();
}

bool ConfFactory::FailCreation(tagSDKERR result) {
    if (!m_join || !m_join->IsCreating()) return false;
    if (m_join->PendingCreation()) {
        DropCreation();
        TellCreationFailed(result);
    } else {
        m_join->creater->Fail(result);
        DropCreation();
    }
    CleanConfCache();
    return true;
}

/// For a creation that has waited for the login.
void ConfFactory::TellCreationFailed(tagSDKERR result) {
    MsgCenter::NotifyUI(UIMSG_NOTIFY_CREATECONF_RESULT, static_cast<int>(result));
    CallbackToQvosdkHelper::OnCreateConfResult(static_cast<int>(result), "create conf failed", nullptr);
}

/// For the application, a refused join is the end of the conference. So the library leaves it.
void ConfFactory::JoinCreatedConf(const tagQvoOneKeyEnterConfParamEx& param) {
    m_joinOutcome.EndIfRefused(EnterConfOneKeyEx(&param), true);
}
