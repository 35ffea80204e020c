// C functions for recordings and live streams.

#include "qvo/capi/record.h"

#include "sdkimpl/ApiCall.h"
#include "sdkimpl/ConfSDKInterfaceImpl.h"

// ---- In the cloud ----

int qvo_conf_cloud_record(tagQvoCloudRecordType cloudRecordType, unsigned int openSummary) {
    LOG(Info) << "cloudRecordType:" << cloudRecordType << "openSummary: " << openSummary;
    // Both values go on together, so openSummary is passed even when cloudRecordType is not one
    // that starts a recording.
    return RunApi([&] { return ConfSDKInterfaceImpl::CloudRecord(cloudRecordType, openSummary); });
}

int qvo_conf_cloud_live(tagQvoCloudLiveType cloudLiveType) {
    LOG(Info) << "cloudLiveType:" << cloudLiveType;
    return RunApi([&] { return ConfSDKInterfaceImpl::CloudLive(cloudLiveType); });
}

int qvo_conf_request_start_cloud_record() {
    LOG(Info) << "request start cloud record start";
    return RunApi([] { return ConfSDKInterfaceImpl::RequestStartCloudRecord(); });
}

int qvo_conf_answer_start_cloud_record_request(tagQvoAnswerParam* answerParam) {
    LOG(Info) << "answer start cloud record request";
    // The record goes on as the caller's own and is not const, so the implementation could write
    // to it. It is neither copied nor passed through Bounded here.
    QVO_REQUIRE(answerParam);
    return RunApi([&] { return ConfSDKInterfaceImpl::AnswerStartCloudRecordRequest(answerParam); });
}

int qvo_conf_ai_conf_record(unsigned int isOpen) {
    LOG(Info) << "isOpen: " << isOpen;
    return RunApi([&] { return ConfSDKInterfaceImpl::AiConfRecord(isOpen); });
}

int qvo_conf_has_ai_conf_record_privilege() {
    // RunApi gets 0 as its second argument because the result is a yes or no and not an SDKERR
    // code. A nonzero error code would be read as having the privilege.
    return RunApi([] { return ConfSDKInterfaceImpl::HasAiConfRecordPrivilege(); }, 0);
}

// ---- On this computer ----

int qvo_conf_start_local_record() {
    LOG(Info) << "start";
    // Start, suspend, resume and end do not test here whether a recording is running or suspended.
    // The implementation has to deal with calls in an unexpected order.
    return RunApi([] { return ConfSDKInterfaceImpl::StartLocalRecord(); });
}

int qvo_conf_end_local_record() {
    LOG(Info) << "start";
    return RunApi([] { return ConfSDKInterfaceImpl::EndLocalRecord(); });
}

int qvo_conf_suspend_local_record() {
    LOG(Info) << "start";
    return RunApi([] { return ConfSDKInterfaceImpl::SuspendLocalRecord(); });
}

int qvo_conf_resume_local_record() {
    LOG(Info) << "start";
    return RunApi([] { return ConfSDKInterfaceImpl::ResumeLocalRecord(); });
}

int qvo_conf_local_record_set_mode(tagQvoClientRecordMode mode) {
    LOG(Info) << "start";
    return RunApi([&] { return ConfSDKInterfaceImpl::LocalRecordSetMode(mode); });
}

int qvo_conf_request_local_record_permission() {
    LOG(Info) << "request local record permission start";
    return RunApi([] { return ConfSDKInterfaceImpl::RequestLocalRecordPermission(); });
}

int qvo_conf_answer_local_record_permission_request(tagQvoAnswerParam* answerParam) {
    LOG(Info) << "answer local record permission request";
    // Only the pointer is tested; the answer within the record is not looked at before the
    // implementation gets it.
    QVO_REQUIRE(answerParam);
    return RunApi([&] { return ConfSDKInterfaceImpl::AnswerLocalRecordPermissionRequest(answerParam); });
}

int qvo_conf_local_record_grant_attendee(unsigned int userId, unsigned int enable) {
    LOG(Info) << "start";
    // The permission is given with a nonzero enable and withdrawn with 0, for one userId at a
    // time.
    return RunApi([&] { return ConfSDKInterfaceImpl::LocalRecordGrantAttendee(userId, enable); });
}

int qvo_conf_local_record_grant_all_attendee() {
    // Reports success without granting anything. Permission for a participant goes through
    // qvo_conf_local_record_grant_attendee.
    return SDKERR_SUCCESS;
}

int qvo_conf_enable_audio_local_record_file(unsigned int enable) {
    LOG(Info) << "start";
    return RunApi([&] { return ConfSDKInterfaceImpl::EnableAudioLocalRecordFile(enable); });
}
