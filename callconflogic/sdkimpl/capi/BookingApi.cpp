// C functions that create, book, change and end conferences.

#include "qvo/capi/booking.h"

#include "sdkimpl/ApiCall.h"
#include "sdkimpl/ConfSDKInterfaceImpl.h"
#include "util/Bounded.h"
#include "util/LogValues.h"
int qvo_conf_create_conf(const tagQvoCreateConfInfo* createConfInfo) {
    LOG(Info) << "in";
    QVO_REQUIRE(createConfInfo);
    return RunApi([&] { return ConfSDKInterfaceImpl::CreateConf(Bounded(createConfInfo)); });
}

int qvo_conf_create_p2p_conf(const tagQvoCreateConfInfo* createConfInfo) {
    LOG(Info) << "in";
    QVO_REQUIRE(createConfInfo);
    return RunApi([&] { return ConfSDKInterfaceImpl::CreateP2PConf(Bounded(createConfInfo)); });
}

int qvo_conf_book_conf(tagQvoBookConfInfo* bookConfInfo) {
    QVO_REQUIRE(bookConfInfo);
    LOG_VALUES(Info, bookConfInfo->exConfigInfo.isGuestFreePwd, bookConfInfo->exConfigInfo.isSendNotify,
               bookConfInfo->exConfigInfo.isSendSms, bookConfInfo->exConfigInfo.isSendCalendarNotify,
               bookConfInfo->isUseServerAutoInvite);
    return RunApi([&] { return ConfSDKInterfaceImpl::BookConf(Bounded(bookConfInfo)); });
}

int qvo_conf_book_ctd_conf(const tagQvoBookConfInfo* bookConfInfo) {
    QVO_REQUIRE(bookConfInfo);
    LOG_VALUES(Info, bookConfInfo->exConfigInfo.isGuestFreePwd, bookConfInfo->exConfigInfo.isSendNotify,
               bookConfInfo->exConfigInfo.isSendSms, bookConfInfo->isUseServerAutoInvite);
    return RunApi([&] { return ConfSDKInterfaceImpl::BookCtdConf(Bounded(bookConfInfo)); });
}

int qvo_conf_book_cycle_conf(const tagQvoBookCycleConfParam* cycleConfParam) {
    LOG(Info) << "in";
    QVO_REQUIRE(cycleConfParam);
    return RunApi([&] { return ConfSDKInterfaceImpl::BookCycleConf(Bounded(cycleConfParam)); });
}

int qvo_conf_modify_conf(const tagQvoModifyConfInfo* modifyConfInfo) {
    QVO_REQUIRE(modifyConfInfo);
    LOG_VALUES(Info, modifyConfInfo->exConfigInfo.isSendCalendarNotify,
               modifyConfInfo->exConfigInfo.isSendNotify, modifyConfInfo->exConfigInfo.isSendSms,
               modifyConfInfo->isUseServerAutoInvite);
    return RunApi([&] { return ConfSDKInterfaceImpl::ModifyConf(Bounded(modifyConfInfo)); });
}

int qvo_conf_modify_cycle_conf(const tagQvoModifyCycleConfParam* cycleConfParam) {
    LOG(Info) << "in";
    QVO_REQUIRE(cycleConfParam);
    return RunApi([&] { return ConfSDKInterfaceImpl::ModifyCycleConf(Bounded(cycleConfParam)); });
}

int qvo_conf_cancel_conf(const char* confId, unsigned int flag) {
    QVO_REQUIRE(confId);
    return RunApi([&] { return ConfSDKInterfaceImpl::CancelConf(confId, flag); });
}

// ---- Virtual meeting rooms ----

int qvo_conf_change_vmr_info(const tagQvoChangeVmrInfo* vmrInfo) {
    LOG(Info) << "vmrInfo: " << static_cast<const void*>(vmrInfo);
    QVO_REFUSE_IF(!vmrInfo, "vmrInfo is NULL.");
    return RunApi([&] { return ConfSDKInterfaceImpl::ChangeVmrInfo(Bounded(vmrInfo)); });
}

int qvo_conf_get_vmr_list() {
    LOG(Info) << "get vmr by ui";
    return RunApi([] { return ConfSDKInterfaceImpl::GetVmrList(); });
}

// ---- The running conference ----

int qvo_conf_end_conf(tagQvoEndConfMode endMode) {
    LOG(Info) << "start";
    return RunApi(Closing(Closes::All, [&] { return ConfSDKInterfaceImpl::EndConf(endMode); }));
}

int qvo_conf_pause_conf(unsigned int pauseFlag) {
    LOG(Info) << "start";
    return RunApi([&] { return ConfSDKInterfaceImpl::PauseConf(pauseFlag); });
}

void qvo_conf_clear_conf_info() {
    PostApi([] { ConfSDKInterfaceImpl::ClearConfInfo(); });
}

int qvo_conf_do_when_sim_call(unsigned int isSimCallEnd) {
    return RunApi([&] { return ConfSDKInterfaceImpl::DoWhenSimCall(isSimCallEnd); });
}
