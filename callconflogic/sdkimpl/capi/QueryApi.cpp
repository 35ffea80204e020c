// C functions that ask about conferences which are planned or over.

#include "qvo/capi/query.h"

#include "sdkimpl/ApiCall.h"
#include "sdkimpl/ConfSDKInterfaceImpl.h"
#include "util/Bounded.h"
// Passes questions about one conference, or about the lists, attendees and record files of past
// ones, to the implementation through RunApi. Null pointers are refused first, and the functions
// that take a confUuid also refuse an empty one. No function has an output parameter, so the
// caller gets only a result code here.
int qvo_conf_get_conf_info(const tagQvoGetConfInfoParam* getConfInfoParam) {
    LOG(Info) << "in";
    QVO_REQUIRE(getConfInfoParam);
    return RunApi([&] { return ConfSDKInterfaceImpl::GetConfInfo(Bounded(getConfInfoParam)); });
}

// The two times are passed on as given; neither their order nor their unit is checked.
int qvo_conf_query_history_conflist(unsigned long long beginTime, unsigned long long endTime) {
    LOG(Info) << "start";
    return RunApi([&] { return ConfSDKInterfaceImpl::QueryHistoryConflist(beginTime, endTime); });
}

int qvo_conf_query_local_history_conflist(unsigned long long beginTime, unsigned long long endTime) {
    LOG(Info) << "start";
    return RunApi([&] { return ConfSDKInterfaceImpl::QueryLocalHistoryConflist(beginTime, endTime); });
}

int qvo_conf_query_history_conf_attendee(const char* confUuid) {
    LOG(Info) << "start";
    QVO_REFUSE_IF(!confUuid || !*confUuid, "Parm error");
    return RunApi([&] { return ConfSDKInterfaceImpl::QueryHistoryConfAttendee(confUuid); });
}

int qvo_conf_query_history_conf_record_file(const char* confUuid) {
    LOG(Info) << "start";
    QVO_REFUSE_IF(!confUuid || !*confUuid, "Parm error");
    return RunApi([&] { return ConfSDKInterfaceImpl::QueryHistoryConfRecordFile(confUuid); });
}
