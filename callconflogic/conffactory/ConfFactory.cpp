#include "conffactory/ConfFactory.h"

#include <algorithm>

#include "conffactory/KeyLogName.h"

#include "confctrl/CurrentConf.h"
#include "confctrl/IConference.h"
#include "confctrl/LocalRecorder.h"
#include "confctrl/ParticipantUserHelper.h"
#include "conffactory/ConfJoin.h"
#include "conffactory/ConfPair.h"
#include "conffactory/ConfReconnector.h"
#include "conffactory/JoinOutcome.h"
#include "conffactory/assistant/DigitalHumanMgr.h"
#include "msgcenter/CallbackToQvosdkHelper.h"
#include "oko_confctrl/events.h"
#include "oko_confctrl/operations.h"
#include "util/Config.h"
#include "util/Copy.h"
#include "util/Log.h"

namespace {

constexpr bool kAlways = false;
constexpr bool kOnRequest = true;

/// Takes an object out of its place at once and frees it later, because one of its methods may be running.
template <class T>
void LetGo(std::unique_ptr<T>& object) {
    std::unique_ptr<T> old = std::move(object);
    if (!old) return;
    old->Close();
    Retire(std::move(old));
}

}  // namespace

ConfFactory& ConfFactory::GetInstance() {
    static auto& instance = *new ConfFactory;
    return instance;
}

IConfFactory* GetConfFactory() {
    return &ConfFactory::GetInstance();
}

ConfFactory::ConfFactory()
    : m_confPair(std::make_unique<ConfPair>()), m_digitalHumanMgr(std::make_unique<DigitalHumanMgr>()) {}

ConfFactory::~ConfFactory() = default;

#define QVO_FACTORY_ROW(event, handler, when) {event, &ConfFactory::handler, k##when},
const MsgRow<ConfFactory> ConfFactory::kMessages[] = {QVO_FACTORY_MESSAGES(QVO_FACTORY_ROW)};
#undef QVO_FACTORY_ROW

// ---- Start and end ----

int ConfFactory::Init() {
    if (!m_messages) m_messages.emplace(*this, kMessages);
    if (!m_timers) m_timers.emplace(*this);
    MsgMainThreadMgr::GetInstance().OnEachTaskDone([] { GetInstance().Publish(); });
    return OkoGlobalCfgAddCallback(CFG_NETWORK_PROXY_ERROR,
                                   CallbackToQvosdkHelper::OnNetworkProxyErrorNotify);
}

void ConfFactory::Close() {
    UnInit(false);
    JoinOutcome::GetInstance().Reset();
    m_messages.reset();
    m_timers.reset();
    m_login = {};
    m_conference = {};
    m_join = {};
    m_ending.reset();
    m_authQuestions = {};
}

void ConfFactory::UnInit(bool isReconnect) {
    LOG(Info) << "uninit in,isReconnect:" << isReconnect;
    if (!isReconnect) DestroyLocalRecord();
    DestroyConfJoin();
}

void ConfFactory::UninitForNmxTransToConf() {
    LOG(Info) << "UninitForNmxTransToConf";
    DestroyLocalRecord();
    DestroyConfJoin();
}

/// Who leaves from the waiting room has no conference object any more, but may have recorded before.
void ConfFactory::DestroyLocalRecord() {
    if (!m_conf) return LocalRecorder::UnInit();
    m_conf->DestroyLocalRecordForLeave();
    LOG(Info) << "DestroyLocalRecordForLeave";
}

// ---- What the factory owns ----

void ConfFactory::DestroyConfJoin() {
    DropConfCreater();
    DropConfJoin();
    DestroyConfObject();
}

void ConfFactory::DropConfCreater() {
    LetGo(m_confCreater);
}
void ConfFactory::DropConfJoin() {
    LetGo(m_confJoin);
}
void ConfFactory::DestroyConfObject() {
    keylogname::Set("", "");
    m_call.reset();
    SetCurrentConf(nullptr);
    LetGo(m_conf);
}

IConference* ConfFactory::SetConfObject(std::unique_ptr<IConference> conf) {
    DestroyConfObject();
    m_conf = std::move(conf);
    if (m_conf) SetCurrentConf(&m_conf->GetConfDetail());
    return m_conf.get();
}

IConference* ConfFactory::GetConfObject() {
    return m_conf.get();
}
DigitalHumanMgr* ConfFactory::GetDigitalHumanMgr() {
    return m_digitalHumanMgr.get();
}

void ConfFactory::Expect(uint32_t msgId) {
    if (m_messages) m_messages->Register(msgId);
}

void ConfFactory::StopExpecting(uint32_t msgId) {
    if (m_messages) m_messages->Unregister(msgId);
}

tagSDKERR ConfFactory::Ask(uint32_t answerId, const std::function<int()>& request, Asker asker) {
    Expect(answerId);
    std::deque<Asker>& due = m_settings.dueAnswers[answerId];
    due.push_back(asker);
    const int result = request();
    if (result) due.pop_back();
    if (due.empty()) StopExpecting(answerId);
    return static_cast<tagSDKERR>(result);
}

Asker ConfFactory::TakeAnswer(uint32_t answerId) {
    std::deque<Asker>& due = m_settings.dueAnswers[answerId];
    const Asker asker = due.empty() ? Asker::Application : due.front();
    if (!due.empty()) due.pop_front();
    if (due.empty()) StopExpecting(answerId);
    return asker;
}

void ConfFactory::ForgetAskers() {
    for (auto& [answerId, due] : m_settings.dueAnswers) {
        std::ranges::replace_if(
            due, [](Asker asker) { return asker != Asker::Pairing; }, Asker::Nobody);
    }
}

// ---- The conference and the join in progress ----

bool ConfFactory::HasConfOrJoin() {
    return m_confJoin || m_conf;
}

/// Which objects exist is the state. No flag repeats it.
ConfFactory::Where ConfFactory::Now() const {
    if (!MsgMainThreadMgr::IsLogicThread()) return m_now;
    if (m_call) return Where::Called;
    if (m_ending) return Where::Ending;
    if (m_conf || ConfReconnector::GetInst().m_isRejoinConf) return Where::Inside;
    const bool isCreating = m_join.pendingCreate || (m_confCreater && m_confCreater->IsAnswerDue());
    if (isCreating || JoinOutcome::GetInstance().IsOwed()) return Where::Joining;
    if (!m_confJoin) return Where::Out;
    return m_confJoin->IsWaitingInVain() ? Where::WaitingInVain : Where::Inside;
}

/// After each task.
void ConfFactory::Publish() {
    const Where now = Now();
    const Where before = m_now.load(std::memory_order_relaxed);
    if (now == before) return;
    m_now = now;
    const auto isBusy = [](Where where) { return where == Where::Joining || where == Where::Inside; };
    if (isBusy(now) != isBusy(before)) CallbackToQvosdkHelper::SetIsInConfOrJoinProcess(isBusy(now));
}

bool ConfFactory::IsInConfOrJoinProcess() {
    const Where now = Now();
    return now != Where::Out && now != Where::WaitingInVain;
}
bool ConfFactory::IsInConf() {
    const Where now = Now();
    return now != Where::Out && now != Where::Ending;
}
bool ConfFactory::IsConfJoined() {
    const Where now = Now();
    return now == Where::Inside || now == Where::WaitingInVain;
}

uint32_t ConfFactory::GetConfHandle() {
    if (m_confJoin) return m_confJoin->GetConfJoinContext().confHandle;
    return m_conf ? m_conf->GetConfDetail().confHandle : 0;
}

std::string ConfFactory::GetSelfPid() {
    if (m_confJoin) return m_confJoin->GetConfJoinContext().joinResult.selfUserId;
    return m_conf ? SelfPid() : std::string();
}

std::string ConfFactory::SelfPid() const {
    return ParticipantUserHelper::GetInstance().GetPidByUserId(m_conf->GetConfDetail().m_selfInfo.userId);
}

int32_t ConfFactory::GetJoinStatus() {
    return m_confJoin ? m_confJoin->GetConfJoinContext().joinResult.joinStatus : -1;
}

void ConfFactory::SetJoinStatus(int32_t joinStatus) {
    if (m_confJoin) m_confJoin->GetConfJoinContext().joinResult.joinStatus = joinStatus;
}

void ConfFactory::UpdateJoinConfPassword(const SecretText& generalPwd) {
    if (m_confJoin) m_confJoin->GetConfJoinContext().confJoinParam.generalPwd = generalPwd;
}

bool ConfFactory::CheckConfDetailFlags() {
    if (!m_conf) return true;
    const ConfInfoRecord& info = m_conf->GetConfDetail();
    return info.m_confMngNotOk == 0 && info.m_islocalConf == 0;
}

void ConfFactory::GetConfEndInfo(tagQvoConfEndInfo* info) {
    if (!info) return;
    if (const std::string confId = ConfIdForEnd(); !confId.empty()) CopyText(info->confId, confId);
}
