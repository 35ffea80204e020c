// Finds the interpreter that the digital human speaks for, and the room. What it says is in
// DigitalHumanMgrText.cpp.

#include "assistant/DigitalHumanMgr.h"

#include <algorithm>
#include <span>
#include <tuple>

#include "msgcenter/ConfOfEvent.h"
#include "msgcenter/EngineFollower.h"
#include "msgcenter/MsgCenter.h"
#include "nmxadaptor/NMXAdaptor.h"
#include "people/ConfInfoRecord.h"
#include "people/ConfOwner.h"
#include "people/CurrentConf.h"
#include "people/CurrentStay.h"
#include "people/DeviceDetails.h"
#include "qvo/notifications.h"
#include "qvo/result_codes.h"
#include "telemetry/UtEventNotify.h"
#include "util/Copy.h"
#include "util/Log.h"

namespace {

using copying::TextOf;

/// The id by which a room names its digital human. Null if the way of driving it is not known.
const std::string* DigitalIdOf(const DigitalHumanTaskInfo& room) {
    enum DriveType { kPicture = 0, kSpeech = 1 };
    return room.driveType == kPicture  ? &room.zavoRoomId
           : room.driveType == kSpeech ? &room.ttsVoiceAssetId
                                       : nullptr;
}

/// Language and speaker are compared too, because one set of ids may serve all of them.
bool IsSameRoom(const DigitalHumanTaskInfo& a, const DigitalHumanTaskInfo& b) {
    const auto ids = [](const DigitalHumanTaskInfo& room) {
        return std::tie(room.zavoRoomId, room.zavoProjectId, room.zavoRobotId, room.ttsVoiceAssetId,
                        room.language, room.drivenAccount);
    };
    return ids(a) == ids(b);
}

void ReportSearch(const char* stage, bool isFound, const std::string& message) {
    UtEventNotify::AddUtEventAiInterpret(!isFound, "findMgr",
                                         ut::Body({{"stage", stage}, {"message", message}}));
}

}  // namespace

DigitalHumanMgr& DigitalHumanMgr::GetInstance() {
    static auto& instance = *new DigitalHumanMgr;
    return instance;
}

const ConfInfoRecord* DigitalHumanMgr::CurrentConf(std::source_location where) {
    const ConfInfoRecord* conf = ::CurrentConf();
    if (!conf) LOG_AT(where, Error) << "pConf is null";
    return conf;
}

bool DigitalHumanMgr::IsOfThisConf(const OkoMsgData& msg) const {
    return MayBeAbout(msg, ConfOwner::Get().GetConfHandle());
}

int32_t DigitalHumanMgr::SpeakChannel() {
    return static_cast<int32_t>(NMXAdaptor::GetRoomInfo(NMXAdaptor::kSpeakRoom).channel);
}

// ---- The servers tell of rooms and interpreters ----

void DigitalHumanMgr::HandleAvaTrixRoomInfoNotify(const OkoMsgData& msg) {
    const auto* list = Payload<tagCONFCTRL_S_AVATRIX_ROOM_LIST>(msg);
    if (!list) {
        LOG(Error) << "params is null";
        return;
    }
    LOG(Info) << "avaTrixRoomInfos size = " << list->count;
    m_avaTrixRoomInfos.clear();
    for (const tagCONFCTRL_S_AVATRIX_ROOM_INFO& room :
         std::span(list->rooms, list->rooms ? list->count : 0)) {
        COPY_FIELDS(m_avaTrixRoomInfos.emplace_back(), room, drivenAccount, secondaryId, language, zavoRoomId,
                    zavoProjectId, zavoRobotId, ttsAddress, driveType, ttsVoiceAssetId, ttsExtra, ttsSpeed,
                    ttsVolume, ttsSr);
    }
    HandleInterpreterBindAvaTrixRoom();
}

void DigitalHumanMgr::HandleInterpreterGroupNotify(const OkoMsgData& msg) {
    constexpr int32_t kWithDigitalHumans = 1;
    const auto* list = Payload<tagCONFCTRL_S_INTERPRETER_GROUP_LIST>(msg);
    if (!list) {
        LOG(Error) << "params is null";
        return;
    }
    m_groups.clear();
    for (const tagCONFCTRL_S_INTERPRETER_GROUP& group :
         std::span(list->groups, list->groups ? list->count : 0)) {
        if (group.groupType != kWithDigitalHumans) continue;
        if (!group.interpreters) {
            LOG(Error) << "infos is nullptr";
            continue;
        }
        m_groups.emplace_back(group.interpreters, group.interpreters + group.count);
    }
    m_areGroupsNew = true;
    HandleInterpreterBindAvaTrixRoom();
}

/// Looks for the user among the interpreters. This is also done while the conference uses no digital humans,
/// because that may change.
void DigitalHumanMgr::SearchGroups(std::string_view selfAccount) {
    m_areGroupsNew = false;
    m_privateInterpreters.clear();
    m_selfInterpreter.isBound = false;
    for (const Group& group : m_groups) {
        BindSelfInterpreterInfo(group, selfAccount);
        if (!m_selfInterpreter.isBound) continue;
        AddPrivateInterpreterToSet(group);
        break;
    }
    if (!m_selfInterpreter.isBound) m_tts.EndInterpretation();
}

void DigitalHumanMgr::BindSelfInterpreterInfo(const Group& group, std::string_view selfAccount) {
    const auto self = std::ranges::find_if(
        group, [=](const auto& interpreter) { return TextOf(interpreter.account) == selfAccount; });
    if (self != group.end()) {
        COPY_FIELDS(m_selfInterpreter, *self, aiDigitalInfo, type);
        m_selfInterpreter.drivenAccount =
            TextOf(*self->mainSpeakerAccount ? self->mainSpeakerAccount : self->firstId);
        m_selfInterpreter.isBound = true;
        LOG(Info) << "Bind SelfInterpreterInfo Success, type: " << self->type
                  << ", aiDigitalInfo: " << LogStream::FilterWord(m_selfInterpreter.aiDigitalInfo);
    }
    ReportSearch("bindMainSpeaker", m_selfInterpreter.isBound,
                 "interpreterNum:" + std::to_string(group.size()) +
                     ",selfAccount.length:" + std::to_string(selfAccount.size()));
}

void DigitalHumanMgr::AddPrivateInterpreterToSet(const Group& group) {
    constexpr int32_t kPrivate = 2;
    for (const tagCONFCTRL_S_INTERPRETER_INFO& interpreter : group) {
        if (interpreter.type != kPrivate) continue;
        const std::string_view speaker =
            TextOf(*interpreter.mainSpeakerAccount ? interpreter.mainSpeakerAccount
                                                   : interpreter.secondMainSpeakerAccount);
        if (!speaker.empty()) m_privateInterpreters.emplace(speaker);
    }
}

// ---- The room for the language that the user interprets into ----

void DigitalHumanMgr::HandleInterpreterBindAvaTrixRoom() {
    constexpr uint32_t kConfirmed = 2;
    const ConfInfoRecord* conf = CurrentConf();
    if (!conf) return;
    // After a break the groups may come before the first list of participants, which contains the user's
    // account.
    if (m_areGroupsNew && *conf->m_selfInfo.accountId) SearchGroups(conf->m_selfInfo.accountId);
    if (conf->m_selfInfo.interpreterState != kConfirmed) return;
    // Only the NMX engine lets a digital human speak in place of the user. On the RTC engine, the
    // participants would hear the user.
    if (conf->m_confServerType != QVOSDK::CONF_SERVER_NMX) return StopTask();
    if (conf->confStatus.simultaneousInterpretationType != QVOSDK::SIMULTANEOUS_INTERPRET_DIGITAL_HUMAN) {
        return StopTask();  // the user interprets without a digital human
    }
    // After a break, the user is not bound until the servers have named the interpreters.
    if (!m_selfInterpreter.isBound) return StopTask();
    const DigitalHumanTaskInfo* room = FindAvaTrixRoomInfo();
    if (!room) return StopTask();
    const bool isSameVoicePlace = !m_server || m_tts.Voice().IsFor(VoicePlace());
    if (isSameVoicePlace && IsSameRoom(*room, m_curTaskInfo)) {
        LOG(Info) << "zavoRoomInfo not changed";
        return;
    }
    // A digital human without a voice does not replace the interpreter's sound. The interpreter still sees
    // the texts of its room.
    const bool hasVoice = !room->ttsVoiceAssetId.empty() && !CurrentWishes().isSpeechServiceMissing;
    DigitalHumanServer* const next = hasVoice ? GenerateAvaTrixServerObj(room->driveType) : nullptr;
    next && !IsLocalSpeaker() ? EndServerTask() : StopTask();  // the next digital human goes on speaking
    m_curTaskInfo = *room;
    m_server = next;
    DigitalHumanStartTask(*conf);
}

const DigitalHumanTaskInfo* DigitalHumanMgr::FindAvaTrixRoomInfo() const {
    const int32_t speakChannel = SpeakChannel();
    LOG(Info) << "speakChannel = " << speakChannel;
    if (speakChannel == QVOSDK::TARGET_LANGUAGE_NONE) return nullptr;
    const auto room = std::ranges::find_if(m_avaTrixRoomInfos, [&](const DigitalHumanTaskInfo& candidate) {
        const std::string* digitalId = DigitalIdOf(candidate);
        return candidate.drivenAccount == m_selfInterpreter.drivenAccount && digitalId &&
               *digitalId == m_selfInterpreter.aiDigitalInfo && candidate.language == speakChannel;
    });
    const bool isFound = room != m_avaTrixRoomInfos.end();
    ReportSearch("avaTrixRoomInfo", isFound,
                 "size:" + std::to_string(m_avaTrixRoomInfos.size()) + ",digitalID:" +
                     m_selfInterpreter.aiDigitalInfo + ",language:" + std::to_string(speakChannel));
    return isFound ? &*room : nullptr;
}

// ---- The task in that room ----

/// Only digital humans that are driven by speech are supported.
DigitalHumanServer* DigitalHumanMgr::GenerateAvaTrixServerObj(int32_t driveType) {
    LOG(Info) << "driveType: " << driveType;
    return driveType ? &m_tts : nullptr;
}

void DigitalHumanMgr::DigitalHumanStartTask(const ConfInfoRecord& conf) {
    if (!m_server) return;
    LOG(Info) << "DigitalHuman start task";
    m_tts.Voice().SpeakInto(VoicePlace());
    m_server->StartTask(m_curTaskInfo, conf.confHandle, m_selfInterpreter.drivenAccount,
                        m_selfInterpreter.type);
}

void DigitalHumanMgr::StopTask() {
    CloseMicOfVoice();
    m_tts.Voice().SpeakInto(DigitalHumanVoice::NOWHERE);
    EndServerTask();
}

/// The user interprets without a digital human from now on. Participants hear the user only after the user
/// has opened the microphone again.
void DigitalHumanMgr::HandleNoService() {
    if (!IsLocalSpeaker()) CurrentWishes().isMicOpenedByUser = false;  // StopTask closes it in any case
    StopTask();
    CurrentWishes().isSpeechServiceMissing = true;
    HandleInterpreterBindAvaTrixRoom();
    MsgCenter::NotifyUI(UIMSG_NOTIFY_INTERPRETER_CONFIRM_RESULT, SDKERR_DIGITAL_HUMAN);
}

/// If the library has opened the microphone for the digital human, it is closed again. Otherwise all
/// participants would hear the user.
void DigitalHumanMgr::CloseMicOfVoice() {
    const DeviceState& devices = GetDevices();
    const bool isOpen = devices.m_micDetail.IsOpen() || devices.m_devicesToReopen.HasMic();
    const bool isOpenedForVoice =
        m_tts.Voice().IsFor(DigitalHumanVoice::MICROPHONE) && !CurrentWishes().isMicOpenedByUser;
    if (!isOpen || !isOpenedForVoice) return;
    EngineFollower::Get().MuteSelf(true);
    m_tts.EndInterpretation();  // the next digital human opens the microphone again
}

void DigitalHumanMgr::EndServerTask() {
    if (m_server) std::exchange(m_server, nullptr)->EndTask();
    m_curTaskInfo = {};
}

void DigitalHumanMgr::EndTask() {
    LOG(Info) << "End of interpretation or cancel interpret identity";
    StopTask();
    // The user goes on interpreting after a rejoin.
    if (CurrentRejoin().m_isRejoinConf) return;
    m_tts.EndInterpretation();
    CurrentWishes().isSpeechServiceMissing = false;
}

void DigitalHumanMgr::LeaveConf() {
    LOG(Info) << "Leave conf";
    EndTask();
    m_selfInterpreter = {};
    m_groups.clear();
    m_areGroupsNew = false;
    m_privateInterpreters.clear();
    if (!CurrentRejoin().m_isRejoinConf) m_avaTrixRoomInfos.clear();  // the next conference has its own
}

void DigitalHumanMgr::HandleResetZavoDriveNotify(const OkoMsgData&) {
    LOG(Info) << "start";
    const ConfInfoRecord* conf = CurrentConf();
    if (!conf || !m_server) return;
    m_server->EndTask();
    DigitalHumanStartTask(*conf);
}

void DigitalHumanMgr::HandleModifyZavoInfoNotify(const OkoMsgData& msg) {
    const auto* change = Payload<tagCONFCTRL_S_MODIFY_ZAVO_INFO>(msg);
    if (!change) {
        LOG(Error) << "params is null";
        return;
    }
    const std::string_view account = TextOf(change->account);
    const std::string_view digitalId = TextOf(change->digitalId);
    const auto room = std::ranges::find_if(m_avaTrixRoomInfos, [&](const DigitalHumanTaskInfo& candidate) {
        return candidate.drivenAccount == account &&
               (candidate.ttsVoiceAssetId == digitalId || candidate.zavoRoomId == digitalId) &&
               candidate.language == change->language;
    });
    if (room != m_avaTrixRoomInfos.end()) room->TakeSpeech(*change);

    if (account != m_selfInterpreter.drivenAccount || digitalId != m_selfInterpreter.aiDigitalInfo ||
        change->language != m_curTaskInfo.language) {
        return;
    }
    m_curTaskInfo.TakeSpeech(*change);
    if (m_server) m_server->ModifyZavoInfo(*change);
}

void DigitalHumanMgr::HandleMicOrSpkMuteChanged() {
    LOG(Info) << "start";
    if (m_server) m_server->HandleMicOrSpkMuteChanged();
}

// ---- The digital human's voice ----

void DigitalHumanMgr::PlaybackAudioFrameCallback(const sorvik::nmx::SRTCAudioFrame* frame) {
    GetInstance().m_tts.Voice().MixAvaTrixTtsData(DigitalHumanVoice::LOUDSPEAKER, *frame);
}
void DigitalHumanMgr::RecordAudioFrameCallback(const sorvik::nmx::SRTCAudioFrame* frame) {
    GetInstance().m_tts.Voice().MixAvaTrixTtsData(DigitalHumanVoice::MICROPHONE, *frame);
}
