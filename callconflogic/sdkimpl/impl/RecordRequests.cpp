// Recording and live streaming, on the server and on this computer.

#include <list>

#include "confctrl/CallConfController.h"
#include "confctrl/ConfCtrlManager.h"
#include "confctrl/record/LocalRecorder.h"
#include "conffactory/ConfReconnector.h"
#include "conffactory/SipRegister.h"
#include "msgcenter/ConfRequests.h"
#include "oko_confctrl/conf_operations.h"
#include "people/ConfInfoRecord.h"
#include "qvo/sdk/recording.h"
#include "sdkimpl/ConfSDKInterfaceImpl.h"
#include "sdkimpl/WithConf.h"
#include "util/Copy.h"
#include "util/LogValues.h"

namespace {

/// For requests that log "start", but no error if there is no conference.
int WithConfFactory(auto request, std::source_location where = std::source_location::current()) {
    LOG_AT(where, Info) << "start";
    IConfFactory& factory = *GetConfFactory();
    // The request runs only if there is a conference, so it may dereference GetConfObject(), as
    // StartLocalRecord does. Otherwise the result is SDKERR_CONF_NOT_EXIST.
    return factory.GetConfObject() ? request(factory) : tagSDKERR{SDKERR_CONF_NOT_EXIST};
}

/// A recording goes on during a rejoin, and can be stopped or paused then as well.
int OperateRecording(void (*operateInConf)(IConference& conf), void (*operateDuringRejoin)(),
                     std::source_location where = std::source_location::current()) {
    LOG_AT(where, Info) << "start";
    // The conference object comes first. Only if there is none is the reconnector asked, and then
    // the recorder is operated directly. With neither, nothing is recording that could be reached,
    // and the caller gets an error.
    if (IConference* conf = GetConfFactory()->GetConfObject()) {
        operateInConf(*conf);
    } else if (ConfReconnector::GetInst().IsBetweenConnections()) {
        operateDuringRejoin();
    } else {
        return SDKERR_CONF_NOT_EXIST;
    }
    // The operations return nothing, so this means that the request was handed on.
    return SDKERR_SUCCESS;
}

}  // namespace

// ---- On the server ----

int ConfSDKInterfaceImpl::CloudRecord(tagQvoCloudRecordType type, uint32_t openSummary) {
    // The parameter type of the lambda decides what WithConf supplies: the control manager here,
    // the conference's record in LocalRecordSetMode.
    return WithConf([&](ConfCtrlManager& control) {
        LOG(Info) << "start";
        return control.OperateCloudRecord(type, openSummary);
    });
}

int ConfSDKInterfaceImpl::CloudLive(tagQvoCloudLiveType type) {
    return WithConf([&](ConfCtrlManager& control) {
        LOG(Info) << "start";
        return control.OperateCloudLive(type);
    });
}

int ConfSDKInterfaceImpl::AiConfRecord(uint32_t isOpen) {
    return WithConf([&](ConfCtrlManager& control) {
        LOG(Info) << "in";
        return isOpen ? control.StartAiConfRecord() : control.SetAiConfRecord();
    });
}

// Returns the flag itself and not an error code, so 0 means that the privilege is missing. It
// comes from the account's resources, and no conference is needed.
int ConfSDKInterfaceImpl::HasAiConfRecordPrivilege() {
    const uint32_t result = SipRegister::GetInstance().GetCorpResourceInfo().isAiMinutes;
    LOG_VALUES(Info, result);
    return result;
}

int ConfSDKInterfaceImpl::RequestStartCloudRecord() {
    return WithConfFactory([](IConfFactory& factory) { return factory.RequestStartCloudRecord(); });
}

int ConfSDKInterfaceImpl::AnswerStartCloudRecordRequest(const tagQvoAnswerParam* param) {
    // The answer's pointer goes to the factory unchanged. Without a conference it is not touched.
    return WithConfFactory(
        [&](IConfFactory& factory) { return factory.AnswerStartCloudRecordRequest(param); });
}

int ConfSDKInterfaceImpl::SetConfRecordPictureLayoutConfig(const QVOSDK::tagPictureLayoutConfig* config) {
    return WithConf([&](ConfInfoRecord& detail) {
        // Zeroed before the three layouts are copied, so that any other field has a defined value.
        tagCONFCTRL_S_PICTURE_LAYOUT_PARAM param{};
        COPY_FIELDS(param, *config, layout1, layout2, layout3);
        return oko_confctrl_set_conf_record_picture_layout(detail.confHandle, param);
    });
}

// ---- On this computer ----

int ConfSDKInterfaceImpl::StartLocalRecord() {
    return WithConfFactory([](IConfFactory& factory) -> tagSDKERR {
        // WithConfFactory has already made sure that the object exists.
        IConference& conf = *factory.GetConfObject();
        // The RTC engine gives out no frames.
        if (conf.GetRTCConference()) return SDKERR_CONF_KIND_UNSUPPORTED;
        conf.StartLocalRecord();
        return SDKERR_SUCCESS;
    });
}

int ConfSDKInterfaceImpl::EndLocalRecord() {
    // The same stop reason is used on both ways, so a recording stopped during a rejoin also
    // counts as stopped by the user. The lambdas capture nothing, because OperateRecording takes
    // plain function pointers.
    return OperateRecording([](IConference& conf) { conf.StopLocalRecord(RECORD_STOP_BY_USER); },
                            [] { LocalRecorder::StopLocalRecord(RECORD_STOP_BY_USER); });
}

int ConfSDKInterfaceImpl::SuspendLocalRecord() {
    // In a conference the pause goes through the conference object; between connections it goes to
    // the recorder itself.
    return OperateRecording([](IConference& conf) { conf.PauseLocalRecord(); },
                            &LocalRecorder::PauseLocalRecord);
}

int ConfSDKInterfaceImpl::ResumeLocalRecord() {
    return OperateRecording([](IConference& conf) { conf.ResumeLocalRecord(); },
                            &LocalRecorder::ResumeLocalRecord);
}

int ConfSDKInterfaceImpl::RequestLocalRecordPermission() {
    return WithConfFactory([](IConfFactory& factory) { return factory.RequestLocalRecordPermission(); });
}

int ConfSDKInterfaceImpl::AnswerLocalRecordPermissionRequest(const tagQvoAnswerParam* param) {
    return WithConfFactory(
        [&](IConfFactory& factory) { return factory.AnswerLocalRecordPermissionRequest(param); });
}

int ConfSDKInterfaceImpl::LocalRecordGrantAttendee(uint32_t userId, uint32_t enable) {
    // 0 is not a valid user ID here. It is refused before the permission or the conference control
    // is touched.
    if (userId == 0) {
        LOG(Error) << "param attendeeNum is 0";
        return SDKERR_INVALID_ARGUMENT;
    }
    // Comes before the check for a conference, so it is carried out even if WithConf then returns
    // an error. The method's result is that of WithConf alone.
    GrantAttendeePermission(userId, {QVO_PERMISSION_LOCAL_RECORD}, enable != 0);
    return WithConf([&](ConfCtrlManager& control) {
        LOG_VALUES(Info, userId, enable);
        // Any value other than 0 grants the right, and 0 takes it away, in line with the
        // permission above.
        return enable ? control.GrantAttendeeRecord(userId) : control.UnGrantAttendeeRecord(userId);
    });
}

int ConfSDKInterfaceImpl::LocalRecordSetMode(tagQvoClientRecordMode mode) {
    return WithConf([&](ConfInfoRecord& detail) {
        // The request is sent first; its result then goes through Note, together with the type of
        // the event that answers it.
        return ConfRequests::Note<CONFCTRL_E_EVT_SET_CLIENT_REC_MODE_RESULT>(
            oko_confctrl_set_client_record_mode(detail.confHandle, mode));
    });
}

int ConfSDKInterfaceImpl::LocalRecordLayout(const QVOSDK::tagRecordLayoutInfo* layout,
                                            const std::vector<QVOSDK::tagRecordWndInfo>& windows) {
    // The layout goes straight to the recorder without a check for a conference, so the call is
    // also possible between connections.
    LocalRecorder::UpdateLocalRecordLayout(layout, windows);
    return SDKERR_SUCCESS;
}

int ConfSDKInterfaceImpl::EnableAudioLocalRecordFile(uint32_t enable) {
    return LocalRecorder::SetEnableAudioRecordFile(enable);
}

// ---- By the application: it gets the conference's sound ----

int ConfSDKInterfaceImpl::SetAudioRecordState(uint32_t enable, int32_t duration) {
    // This overload needs no conference handle here and passes on the duration.
    return CallConfController::SetAudioRecordState(enable, duration);
}

// Reports a state for the present conference, so it needs the handle. Any state other than 0 is
// reported as true.
int ConfSDKInterfaceImpl::SetAudioRecordState(QVOSDK::tagAudioRecordState state) {
    return WithConfHandle([&](uint32_t confHandle) {
        return CallConfController::ReportAudioRecordState(confHandle, state != 0);
    });
}
