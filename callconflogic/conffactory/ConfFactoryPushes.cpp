// What the servers push: notices, settings, and the end of a conference for reasons outside it.

#include <fstream>

#include "confctrl/ConfInfoRecord.h"
#include "confctrl/IConference.h"
#include "conffactory/ConfFactory.h"
#include "conffactory/ConfReconnector.h"
#include "conffactory/KeyLogName.h"
#include "dataconf/MediaTransMode.h"
#include "msgcenter/CallbackToQvosdkHelper.h"
#include "msgcenter/MsgCenter.h"
#include "oko_confctrl/operations.h"
#include "oko_os_adapter/vesk.h"
#include "okowrapper/CallOkoWrapper.h"
#include "qvo/login_events.h"
#include "qvo/notifications.h"
#include "qvo_utils/log_business.h"
#include "qvo_utils/public_util.h"
#include "sipreg/SipRegister.h"
#include "util/Config.h"
#include "util/Copy.h"
#include "util/Log.h"
#include "util/Path.h"
#include "util/PublicUtil.h"
#include "util/Settings.h"
#include "util/UtEventNotify.h"

namespace {

// Pushes from the servers become numbered events for the login, SDK callbacks, settings for the
// library, or a departure from the conference. Login events go through NotifyLogicEvent, where a
// record travels as a plain pointer and size. The latest conference notice is also kept in
// m_login, where the application can read it and mark it as read. Uploads of key and audio logs
// are announced as events too, while the transcoding report is read from a file, counted and
// deleted.
struct KeyLogUpload {
    uint32_t value;
    char logFolder[512];
    char zipName[256];
    char reserved[2564];
};
// The record is handed over as raw bytes with its size, so the layout must stay fixed: 4 + 512 +
// 256 + 2564 = 3336. A new field has to take its bytes from reserved.
static_assert(sizeof(KeyLogUpload) == 3336);

/// Hands a numbered event to the client's login.
void TellLogin(LogicEvent event, const OkoMsgData& msg, const void* data = nullptr, int length = 0) {
    MsgCenter::GetInstance().NotifyLogicEvent(event, static_cast<int>(msg.param1),
                                              static_cast<int>(msg.param2), data, length);
}

int32_t ServerTypeOf(std::string_view name) {
    constexpr int32_t kUnknown = 6;
    // Names must match exactly, case included: "NMX" is found, while "nmx" or an empty name gives
    // 6, the same number that telemetry of live results uses when there is no conference.
    constexpr std::pair<std::string_view, int32_t> kTypes[] = {{"MCU", QVOSDK::CONF_SERVER_MCU},
                                                               {"NMX", QVOSDK::CONF_SERVER_NMX},
                                                               {"RTC2", QVOSDK::CONF_SERVER_RTC}};
    for (const auto& [typeName, type] : kTypes) {
        if (typeName == name) return type;
    }
    return kUnknown;
}

/// What is missing, or of another type, counts as nothing.
void ReportTranscoding(const Json::Value& report) {
    const auto text = [&](const char* key) {
        // The type is checked before the conversion because asString throws on an object or an
        // array.
        return report[key].isString() ? report[key].asString() : std::string();
    };
    // Negative numbers and numbers written as text count as 0 as well, since isUInt64 rejects
    // both: -5 and "5" give 0.
    const auto number = [&](const char* key) { return report[key].isUInt64() ? report[key].asUInt64() : 0; };
    const auto flag = [&](const char* key) { return report[key].isBool() && report[key].asBool(); };
    const std::string confId = text("confId");
    const std::string reason = text("reason");
    const std::string type = text("type");
    // A line without confServiceType is still counted: the empty name becomes server type 6.
    UtEventNotify::AddUtEventLocalRecordTransCode({.confId = confId,
                                                   .serverType = ServerTypeOf(text("confServiceType")),
                                                   .reason = reason,
                                                   .startTime = number("startTime"),
                                                   .endTime = number("endTime"),
                                                   .ffmpegOutput = flag("ffmpeg_output"),
                                                   .type = type,
                                                   .isFileDamaged = flag("isFileDamaged"),
                                                   .fileDuration = number("g_fileDuration"),
                                                   .recordDuration = number("g_recordDuration")});
}

}  // namespace

// ---- Messages to the user ----

void ConfFactory::OnPushUserMsgResult(const OkoMsgData& msg) {
    constexpr uint32_t kNotice = 4;
    LOG(Info) << "send notify to user";
    // This check comes first, so a pushed result is recognised by param1 whatever param2 says, and
    // does not make the user leave a conference.
    if (msg.param1 == SDKERR_PUSHED_RESULT) return TellLogin(LOGIC_EVENT_PUSHED_RESULT, msg);
    if (msg.param2 == kNotice) {
        // A conference notice is taken only with param1 at 0; another value is logged and goes no
        // further.
        if (msg.param1 == 0) return OnXAQEventConfNotice(msg);
        LOG(Warn) << "unknown Xaq Event: " << msg.param1;
        return;
    }
    // Kinds 0 and 3 end the conference, and they do so before the login hears of the message.
    // Other kinds, such as 1, leave the conference alone and are just passed on below.
    if (msg.param2 == 0) LeaveForPushedMsg(QVO_LEAVE_CONF_PUSHED_0);
    if (msg.param2 == 3) LeaveForPushedMsg(QVO_LEAVE_CONF_PUSHED_3);
    const uint32_t* value = Payload<uint32_t>(msg);
    // Without a payload the event still goes out, with a null pointer and a length of 0.
    TellLogin(LOGIC_EVENT_PUSHED_MSG, msg, value, value ? sizeof *value : 0);
}

void ConfFactory::LeaveForPushedMsg(tagQvoLeaveConfMode leaveMode) {
    // With a conference or a join under way, the end is reported together with the leave mode.
    // Otherwise there is no end to report, and LeaveConfEx is called with the mode and 0.
    if (HasConfOrJoin()) {
        LeaveAndReportEnd(leaveMode, SDKERR_LEFT_BY_SELF, "");
    } else {
        LeaveConfEx(leaveMode, 0);
    }
}

/// A notice about conferences is kept for the application, and gets a receipt.
void ConfFactory::OnXAQEventConfNotice(const OkoMsgData& msg) {
    const auto* notice = Payload<tagCONFCTRL_S_CONF_NOTICE>(msg);
    if (!notice) return;
    // The old notice is cleared first, since the copy below sets four fields and would otherwise
    // leave hasRead from the earlier notice on the new one.
    m_login.latestNotice = {};
    COPY_FIELDS(m_login.latestNotice, *notice, taskUuid, createTime, noticeType, noticeText);
    // The login gets the library's record as it came, not the shortened copy kept in m_login.
    TellLogin(LOGIC_EVENT_PUSHED_MSG, msg, notice, sizeof *notice);

    const Settings& settings = GetSettings();
    LOG(Info) << "appveersion " << settings.appVersion << "OsName" << settings.osName;
    tagCONFCTRL_S_SUBMIT_CONF_NOTICE_PARAM receipt{};
    // The receipt repeats what identifies the notice, without its text. The conference fields stay
    // empty here and are filled in by SubmitConfNotice if a conference is running.
    COPY_FIELDS(receipt, *notice, taskUuid, createTime, noticeType);
    CopyText(receipt.appVersion, settings.appVersion);
    CopyText(receipt.osName, settings.osName);
    SubmitConfNotice(&receipt);
}

tagSDKERR ConfFactory::SubmitConfNotice(const tagCONFCTRL_S_SUBMIT_CONF_NOTICE_PARAM* notice) {
    if (!notice) return SDKERR_INVALID_ARGUMENT;
    LOG(Info) << "confId: " << notice->confId;
    // The caller's record is const, so the conference fields are set on a copy.
    tagCONFCTRL_S_SUBMIT_CONF_NOTICE_PARAM receipt = *notice;
    // During a conference, these three fields replace whatever the caller put there. Outside one,
    // the caller's values are sent unchanged.
    if (m_conf) {
        const ConfInfoRecord& info = m_conf->GetConfDetail();
        CopyText(receipt.participantId, SelfPid());
        CopyText(receipt.confId, info.confStatus.confId);
        receipt.confValue = info.m_isWebinar;
    }
    return static_cast<tagSDKERR>(oko_confctrl_submit_conf_notice_info(receipt));
}

// The notice is returned by value, so a later push does not alter what the caller holds.
QVOSDK::tagLatestConfNoticeInfo ConfFactory::GetLatestConfNoticeInfo() {
    const QVOSDK::tagLatestConfNoticeInfo& notice = m_login.latestNotice;
    LOG(Info) << "has read: " << notice.hasRead << "task uuid:" << notice.taskUuid;
    return notice;
}

uint32_t ConfFactory::SetLatestConfNoticeChecked() {
    LOG(Info) << "IN";
    // The assignment is also the return value, so the caller gets 1. The mark lasts until the next
    // notice clears it.
    return m_login.latestNotice.hasRead = 1;
}

// ---- Settings of the company and the service, for the login ----

void ConfFactory::OnPushUserMsgInvitationSetting(const OkoMsgData& msg) {
    LOG(Info) << "send notify to user invitation setting";
    TellLogin(LOGIC_EVENT_INVITATION_SETTING, msg);
}
void ConfFactory::OnCorpResourceParamChanged(const OkoMsgData& msg) {
    LOG(Info) << "corp resource param changed";
    TellLogin(LOGIC_EVENT_CORP_PARAM_CHANGED, msg);
}
void ConfFactory::OnCorpResourceRealTimeParamChanged(const OkoMsgData& msg) {
    LOG(Info) << "corp resource real time param changed";
    if (const auto* param = Payload<tagCONFCTRL_S_CORP_PARA_NOTIFY>(msg)) {
        // This event is sent only with its record; the neighbouring ones need nothing beyond
        // param1 and param2.
        TellLogin(LOGIC_EVENT_CORP_REAL_TIME_PARAM, msg, param, sizeof *param);
    } else {
        LOG(Error) << "OnCorpResourceRealTimeParamChanged has nullptr arg";
    }
}
void ConfFactory::OnServerDomainNameStrategyChanged(const OkoMsgData& msg) {
    LOG(Info) << "server domain name strategy changed";
    TellLogin(LOGIC_EVENT_SERVER_DOMAIN_CHANGED, msg);
}
void ConfFactory::OnCorpEventUpdateCorpType(const OkoMsgData& msg) {
    LOG(Info) << "corp event update corp type";
    // TellLogin is not used here because it would pass param2 along; this event carries param1
    // alone.
    MsgCenter::GetInstance().NotifyLogicEvent(LOGIC_EVENT_CORP_TYPE_CHANGED, static_cast<int>(msg.param1));
}
void ConfFactory::OnShareVmrInfoNotify(const OkoMsgData& msg) {
    LOG(Info) << "start";
    MsgCenter::GetInstance().NotifyLogicEvent(LOGIC_EVENT_SHARE_VMR, static_cast<int>(msg.param1));
}
void ConfFactory::OnSwitchDeployModeNotify(const OkoMsgData& msg) {
    LOG(Info) << "mode: " << msg.param1 << "reason: " << msg.param2;
    // The mode is the first field and the reason the third, with 0 between them. Both travel in
    // the record, so the two numbers of the event stay 0.
    const tagQvoDeployMode mode{static_cast<int32_t>(msg.param1), 0, static_cast<int32_t>(msg.param2)};
    MsgCenter::GetInstance().NotifyLogicEvent(LOGIC_EVENT_DEPLOY_MODE, 0, 0, &mode, sizeof mode);
}

// ---- Settings of the conference service, for the library ----

void ConfFactory::OnRecvAppConfCrtlPara(const OkoMsgData& msg) {
    const auto* param = Payload<tagCONFCTRL_S_APP_CONF_CTRL_PARA>(msg);
    if (!param) {
        LOG(Error) << "msgData->pObjParam is null";
        return;
    }
    MediaTransMode::Set(param->mediaTransMode, MediaTransMode::kEnterprise);
    // The setting is stored as text, so the number is converted first. The second argument says
    // which setting is meant, so the calls do not overwrite one another.
    MediaTransMode::Set(std::to_string(param->tcp2UdpVersionCfg), MediaTransMode::kVersion);
    MediaTransMode::Set("", MediaTransMode::kDetectSetting);
    SetMediaAvailabilityDetectInterval(param->mediaAvailabilityDetectInterval);
    CallOkoWrapper::SetEnableRequestAnnotation(param->enableRequestAnnotation);
    SetMeetingConfigParams(param);
    // The same flag was given to the library wrapper above; the application is told as well so
    // that both follow one value.
    CallbackToQvosdkHelper::OnRequestAnnotationPermissionChange(param->enableRequestAnnotation);
    CallbackToQvosdkHelper::OnEnableAnnotatorDynamicBackground(param->enableAnnotatorDynamicBackground);
}

// ---- The log with the keys of a conference, for the support ----

/// Any thread.
std::string ConfFactory::GetKeyLogZipName() {
    if (!GetSettings().isKeyLogUploaded) {
        LOG(Info) << "no need to upload key log";
        return {};
    }
    // The name comes from keylogname and not from m_conf, so this function does not touch the
    // conference object, which matters as it may run on any thread.
    const std::string name = keylogname::Get();
    if (name.empty()) {
        LOG(Error) << "conf is null or confid is null";
        return {};
    }
    LOG(Info) << "key log zip file name:" << PublicUtil::MaskString(name, PublicUtil::MASK_MIDDLE);
    return name;
}

void ConfFactory::OnUploadKeyLogNotify() {
    // The first character is enough to tell an empty id. Without a conference that has an id,
    // neither of the two uploads is announced.
    if (!m_conf || !m_conf->GetConfDetail().confStatus.confId[0]) {
        LOG(Error) << "conf is null or confid is null";
        return;
    }
    if (GetSettings().isKeyLogUploaded) {
        const std::string zipName = GetKeyLogZipName();
        if (zipName.empty()) {
            LOG(Error) << "key log zipName is empty";
            // This return ends the whole function, so the audio log below is not announced either.
            return;
        }
        // The braces zero the whole record, reserved bytes included, before it is passed on as raw
        // memory.
        KeyLogUpload upload{};
        CopyText(upload.logFolder, commonutil::LogBusiness::GenerateLogPath("sdk_abstract_log"));
        CopyText(upload.zipName, zipName);
        MsgCenter::GetInstance().NotifyLogicEvent(LOGIC_EVENT_UPLOAD_KEY_LOG, 0, 0, &upload, sizeof upload);
    } else {
        LOG(Info) << "no need to upload key log";
    }
    // The audio log has its own setting and is announced even when the key log is switched off.
    if (GetSettings().uploadAudioFrequency) {
        LOG(Info) << "upload audio frequency log";
        MsgCenter::GetInstance().NotifyLogicEvent(LOGIC_EVENT_UPLOAD_AUDIO_LOG);
    } else {
        LOG(Info) << "no need to upload audio frequency log";
    }
}

// ---- The report that the converter of recordings leaves: one JSON object a line ----

void ConfFactory::TranscodeInfoDotData() {
    const std::string path = path::Join(GetSettings().logPath, "transcode_dot_data.dat");
    std::ifstream report(path);
    // A missing file means that there is nothing to report, so it is not logged as an error.
    if (!report) return;
    for (std::string line; std::getline(report, line);) {
        LOG(Info) << "buf: " << line;
        Json::Value value;
        // A line that does not parse, or is not an object, is skipped and the following ones are
        // still read.
        if (commonutil::PublicUtil::SafeParseJson(line, value) && value.isObject()) ReportTranscoding(value);
    }
    // The file is closed before it is removed, since Windows refuses to delete a file that is open
    // this way. Removing it keeps the same lines from being counted again next time.
    report.close();
    VESK_Remove(path);
}

// ---- Who the user is elsewhere ----

std::string ConfFactory::AssignmentThirdUserid() {
    std::string thirdUserId = SipRegister::GetInstance().GetThirdUserId();
    // The id from the SIP registration comes first; the account's extended field is consulted only
    // when that one is empty.
    if (!thirdUserId.empty()) return thirdUserId;
    char extendedField[2048 + 1] = {};
    // The buffer has 2049 bytes and the call is told 2048, so the last byte stays zero and the
    // text is terminated even when the field fills the space.
    OkoGetGlobalCfg(CFG_ACCOUNT_EXTENDED_FIELD, extendedField, sizeof extendedField - 1);
    if (!extendedField[0]) {
        LOG(Error) << "get extendedField failed";
        return {};
    }
    Json::Value field;
    if (!commonutil::PublicUtil::SafeParseJson(extendedField, field) || !field.isObject()) {
        LOG(Error) << "json parse failed";
        return {};
    }
    const Json::Value& jobNumber = field["jobNumber"];
    // A number is not converted: {"jobNumber": "0042"} gives "0042", while {"jobNumber": 42} gives
    // an empty string, the same as a missing key.
    return jobNumber.isString() ? jobNumber.asString() : std::string();
}

bool ConfFactory::MatchUserUuid(const std::string& present, const std::string& stored) {
    // An empty stored id matches nothing, not even an empty present one, so a user without a
    // stored id counts as different.
    if (!stored.empty() && stored == present) return true;
    LOG(Info) << "uuid is diff, db: " << PublicUtil::MaskString(stored, PublicUtil::MASK_MIDDLE)
              << ", present: " << PublicUtil::MaskString(present, PublicUtil::MASK_MIDDLE);
    return false;
}
