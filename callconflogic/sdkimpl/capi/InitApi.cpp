// C functions that start, set up and end the library.

#include "qvo/capi/init.h"

#include <json/json.h>

#include "nmxadaptor/AudioChipEncryptUtil.h"
#include "oko_commonlib/zip.h"
#include "sdkimpl/ApiCall.h"
#include "sdkimpl/ConfSDKInterfaceImpl.h"
#include "sdkimpl/Watchdog.h"
#include "util/Bounded.h"
#include "util/Path.h"

// ---- Start and end ----

int qvo_set_init_param(const tagQvoConfInitParam* initParam) {
    QVO_REQUIRE(initParam);
    return RunApi([&] { return ConfSDKInterfaceImpl::SetInitParam(Bounded(initParam)); });
}

int qvo_conf_uninit() {
    // The watchdog's timers post to the logic thread, which is about to end.
    StopWatchdog();
    return RunApi(Closing(Closes::Conf, [] { return ConfSDKInterfaceImpl::Uninit(); }));
}

int qvo_set_platform_type(const tagQvoConfInitParam* initParam) {
    QVO_REQUIRE(initParam);
    LOG(Info) << " platform is " << initParam->terminal_type;
    return RunApi([&] { return ConfSDKInterfaceImpl::SetPlatformType(Bounded(initParam)); });
}

void qvo_set_uinotify_callback(QvoNotifyCallback callback) {
    PostApi([=] { ConfSDKInterfaceImpl::SetUiNotifyCallback(callback); });
}

int qvo_set_ulx_init_callback(QvoNotifyCallback callback) {
    return RunApi([&] { return ConfSDKInterfaceImpl::SetUlxInitCallback(callback); });
}

// ---- Paths ----

int qvo_set_log_path(const char* logPath, tagLoggerLevel level) {
    return RunApi([&] { return ConfSDKInterfaceImpl::SetLogPath(logPath, level); });
}

int qvo_set_local_record_path(const char* path) {
    return RunApi([&] { return ConfSDKInterfaceImpl::SetLocalRecordPath(path); });
}

int qvo_set_bsmodules_path(const char* path) {
    if (path) LOG(Info) << "fileName: " << path::LoggedName(path);
    return RunApi([&] { return ConfSDKInterfaceImpl::SetBsmodulesPath(path); });
}

int qvo_set_bsmodules_cpu_path(const char* path) {
    return RunApi([&] { return ConfSDKInterfaceImpl::SetBsmodulesCpuPath(path); });
}

int qvo_set_segcoord_path(const char* path) {
    if (path) LOG(Info) << "fileName: " << path::LoggedName(path);
    return RunApi([&] { return ConfSDKInterfaceImpl::SetSegCoordPath(path); });
}

int qvo_set_segproc_path(const char* path) {
    if (path) LOG(Info) << "fileName: " << path::LoggedName(path);
    return RunApi([&] { return ConfSDKInterfaceImpl::SetSegProcPath(path); });
}

int qvo_set_srmodules_path(const char* path) {
    return RunApi([&] { return ConfSDKInterfaceImpl::SetSrmodulesPath(path); });
}

int qvo_set_vqa_modules_path(const char* path) {
    return RunApi([&] { return ConfSDKInterfaceImpl::SetVqaModulesPath(path); });
}

int qvo_set_virtual_background_model_path(const tagQvoVirtualBackgroundModelPaths* paths) {
    QVO_REFUSE_IF(!paths, "paths is null");
    return RunApi([&] { return ConfSDKInterfaceImpl::SetVirtualBackGroundProcessModel(Bounded(paths)); });
}

int qvo_set_wakeup_model_path(const char* path) {
    QVO_REFUSE_IF(!path || !*path, "Parm error");
    const std::string folder = path::WithSeparator(path);
    return RunApi([&] { return ConfSDKInterfaceImpl::SetWakeupModelPath(folder.c_str()); });
}

// ---- Process settings ----

void qvo_set_cpu_level(tagCPU_LEVEL level) {
    PostApi([=] { ConfSDKInterfaceImpl::SetCpuLevel(level); });
}

void qvo_set_cpu_threshold(unsigned int above, unsigned int belowSlow, unsigned int belowQuick) {
    PostApi([=] { ConfSDKInterfaceImpl::SetCpuThreshold(above, belowSlow, belowQuick); });
}

void qvo_set_cpu_usage(unsigned int enable) {
    PostApi([=] { ConfSDKInterfaceImpl::SetCpuUsage(enable); });
}

void qvo_set_track_info(tagTrackInfo info) {
    PostApi([=] { ConfSDKInterfaceImpl::SetTrackInfo(info); });
}

int disable_voice_prompts(const tagQvoVoicePrompts* prompts) {
    QVO_REQUIRE(prompts);
    return RunApi([&] { return ConfSDKInterfaceImpl::DisableVoicePrompts(*prompts); });
}

// ---- Audio encryption by a chip ----

int qvo_set_voip_encrypt_decrypt_function(QvoAudioCryptFunc encrypt, QvoAudioCryptFunc decrypt) {
    LOG(Info) << "encrypt-decrypt:" << reinterpret_cast<void*>(encrypt) << " - "
              << reinterpret_cast<void*>(decrypt);
    const int result = RunApi([&] { return ConfSDKInterfaceImpl::SetVoipEncDecrFunc(encrypt, decrypt); });
    AudioChipEncryptUtil::WaitForFormerFunctions();
    return result;
}

int qvo_switch_audio_chip_encrypt(unsigned int isOpen) {
    LOG(Info) << "isOpen : " << isOpen;
    const int result = RunApi([&] { return ConfSDKInterfaceImpl::SwitchAudioChipEncrypt(isOpen); });
    AudioChipEncryptUtil::WaitForFormerFunctions();
    return result;
}

// ---- Pairing with a display ----

int qvo_init_pair_server(tagQvoPairRoleType role, unsigned int, unsigned int detail) {
    LOG(Info) << "start";
    return RunApi([&] { return ConfSDKInterfaceImpl::InitPairServer(role, detail); });
}

int qvo_uninit_pair_server() {
    return RunApi([] { return ConfSDKInterfaceImpl::UninitPairServer(); });
}

int qvo_accept_pair_request(const tagQvoCallPairAcceptInfo* acceptInfo) {
    LOG(Info) << "start";
    return RunApi([&] { return ConfSDKInterfaceImpl::AcceptPairRequest(acceptInfo); });
}

int qvo_cancel_pair(unsigned int pairId, tagQvoCallPairReasonType reason) {
    LOG(Info) << "start";
    return RunApi([&] { return ConfSDKInterfaceImpl::CancelPair(pairId, reason); });
}

int qvo_pair_send_joinconf_info(unsigned int pairId, unsigned int result) {
    LOG(Info) << "start";
    Json::Value message;
    message["description"] = "pair_join_conf_result";
    message["command_rsp"] = "WEB_JoinConfAPI";
    message["param"]["result"] = result;
    return RunApi(
        [&] { return ConfSDKInterfaceImpl::PairSendJoinConfInfo(pairId, message.toStyledString()); });
}

// ---- Within the current conference ----

int qvo_conf_is_inconf() {
    return ConfSDKInterfaceImpl::IsInConf();
}

int qvo_invite_share(unsigned int userId, unsigned int isShare) {
    LOG(Info) << "in";
    QVO_REFUSE_IF(userId == 0, "param userId is 0");
    return RunApi([&] { return ConfSDKInterfaceImpl::QvoConfInviteShare(userId, isShare); });
}

int qvo_answer_share(unsigned int isAccept, unsigned int rejectReason) {
    LOG(Info) << "isAccept: " << isAccept << ", RejectReason" << rejectReason;
    return RunApi([&] { return ConfSDKInterfaceImpl::QvoConfAnswerShare(isAccept, rejectReason); });
}

int qvo_start_ar_assist(unsigned int arAssistType) {
    LOG(Info) << "arAssistType: " << arAssistType;
    return RunApi([&] { return ConfSDKInterfaceImpl::QvoConfStartArAssist(arAssistType); });
}

// ---- Archives ----

int qvo_compress_zip_file(const char* source, const char* target) {
    return ZipCompressFile(source, target);
}

int qvo_decompress_zip_file(const char* source, const char* target) {
    return ZipDecompressFile(source, target);
}
