// Before some joins, the server wants to know that a person is joining. It sends a code to the user's phone,
// if necessary after the user has slid a piece of a picture into place.

#include <cerrno>
#include <cstring>
#include <utility>

#include "conffactory/AnonymousJoinConf.h"
#include "msgcenter/NoticeRecords.h"
#include "qvo/login_events.h"
#include "qvo/notifications.h"
#include "qvo_utils/common_util.h"
#include "telemetry/JoinTiming.h"
#include "telemetry/UtState.h"
#include "told/CallbackToQvosdkHelper.h"
#include "util/Copy.h"
#include "util/Path.h"
#include "util/ResultCodes.h"

using qvoconflogic::CallbackToQvosdkHelper;

namespace {

bool WriteDataToFile(const char* name, const std::string& path, const unsigned char* bytes, uint32_t length) {
    if (bytes && length && path::ReplaceFile(path, {reinterpret_cast<const char*>(bytes), length}))
        return true;
    LOG(Error) << "[annomous] write " << name << " file failed. file name:" << path
               << ", error: " << std::strerror(errno);
    return false;
}

}  // namespace

// ---- The login's answers, which do not name their question ----

template <class Record>
void AnonymousJoinConf::AskToVerify(uint32_t event, const Record& request, void (*tell)(uint32_t result)) {
    constexpr uint32_t kLongestWait = 30000;  // ms
    m_tellVerification = tell;
    ++m_verificationsDue;
    m_verificationLimit.Start(kLongestWait);
    AskLogin(event, request);
}

/// Returns false for an answer that is not awaited any more.
bool AnonymousJoinConf::TakeVerification() {
    if (m_verificationsDue == 0) {
        LOG(Warn) << "[annomous] this answer comes too late";
        return false;
    }
    if (--m_verificationsDue == 0) m_verificationLimit.Stop();
    m_tellVerification = nullptr;
    return true;
}

/// The login has not answered in time, so a time-out is reported for each open question. Nothing is reported
/// if the last question was answered: then the user does not wait for the earlier answers any more.
void AnonymousJoinConf::HandleNoVerification() {
    const uint32_t due = std::exchange(m_verificationsDue, 0);
    for (uint32_t i = 0; m_tellVerification && i < due; ++i) m_tellVerification(SDKERR_TIMEOUT);
}

// ---- The code ----

int AnonymousJoinConf::RequestVerifycodeOrGetSlider(const char* phoneNumber, const char* extraText) {
    m_isSliderPassed = false;
    m_phoneNumber = copying::TextOf(phoneNumber);
    m_verifyParam = copying::TextOf(extraText);
    RequestVerifyCode("");
    return SDKERR_SUCCESS;
}

void AnonymousJoinConf::RequestVerifyCode(const char* checkToken) {
    WipedRecord<tagQvoVerifyCodeRequest> request;
    CopyText(request->random, m_random.view());
    CopyText(request->phoneNumber, m_phoneNumber);
    CopyText(request->verifyParam, m_verifyParam);
    CopyText(request->checkToken, checkToken);
    AskToVerify(LOGIC_EVENT_SEND_VERIFY_CODE, *request, m_isSliderPassed ? TellCode : TellNoSlider);
}

void AnonymousJoinConf::TellCode(uint32_t result) {
    MsgCenter::NotifyUI(UIMSG_NOTIFY_REQUEST_VERIFYCODE_RESULT, static_cast<int>(result));
    CallbackToQvosdkHelper::OnRequestVerifycodeResult(static_cast<int>(result));
}

void AnonymousJoinConf::OnAnonymousSendSmsNotify(uint32_t result) {
    if (!TakeVerification()) return;
    if (result == SERVER_SLIDER_NEEDED) {
        RefreshSlider();
    } else {
        m_isSliderPassed ? TellCode(result) : TellNoSlider(result);
    }
    UtEventNotify::AddUtEventAnonySendSms(static_cast<int32_t>(result), m_request->confId);
}

// ---- The slider ----

int AnonymousJoinConf::RefreshSlider() {
    WipedRecord<tagQvoSliderRequest> request;
    CopyText(request->random, m_random.view());
    CopyText(request->clientType, m_clientType);
    AskToVerify(LOGIC_EVENT_GET_SLIDER, *request, TellNoSlider);
    return SDKERR_SUCCESS;
}

void AnonymousJoinConf::OnAnonymousGetSliderNotify(uint32_t result,
                                                   const tagQvoAnonymousGetSliderResult& info) {
    if (!TakeVerification()) return;
    UtEventNotify::AddUtEventAnonyGetSlider(
        m_request->confId, static_cast<int32_t>(result), static_cast<int32_t>(info.shadowImageLen),
        static_cast<int32_t>(info.cutImageLen), static_cast<int32_t>(info.pointY), info.expire);
    if (result) return TellNoSlider(result);
    m_sliderKey = copying::TextOf(info.sliderKey);
    const std::string folder =
        m_dataFolder.empty() ? commonutil::CommonUtil::getInst().GetUserDataPath() : m_dataFolder;
    const std::string shadowPath = path::Join(folder, "shadowImage.data");
    const std::string sliderPath = path::Join(folder, "sliderImage.data");
    const bool isShadowWritten =
        WriteDataToFile("shadowImage", shadowPath, info.shadowImage, info.shadowImageLen);
    const bool isSliderWritten = WriteDataToFile("sliderImage", sliderPath, info.cutImage, info.cutImageLen);
    tagQvoSliderInfo slider{};
    CopyText(slider.shadowImagePath, shadowPath);
    CopyText(slider.sliderImagePath, sliderPath);
    slider.pointY = info.pointY;
    TellSlider(isShadowWritten && isSliderWritten ? SDKERR_SUCCESS : SDKERR_WRITE_SLIDER_IMAGE, &slider);
}

void AnonymousJoinConf::TellSlider(uint32_t result, const tagQvoSliderInfo* slider) {
    MsgCenter::NotifyUI<UIMSG_NOTIFY_CHECK_NEED_SLIDER_AUTH_RESULT>(static_cast<int>(result), 0, slider);
    CallbackToQvosdkHelper::OnCheckNeedSliderAuthResult(static_cast<int>(result), "", slider);
}

void AnonymousJoinConf::TellNoSlider(uint32_t result) {
    TellSlider(result, nullptr);
}

int AnonymousJoinConf::CheckSliderAndRequestVerifycode(uint32_t pointX, uint32_t slideTime) {
    WipedRecord<tagQvoSliderCheck> request;
    CopyText(request->sliderKey, m_sliderKey);
    request->pointX = pointX;
    request->slideTime = slideTime;
    CopyText(request->random, m_random.view());
    AskToVerify(LOGIC_EVENT_CHECK_SLIDER, *request, TellCode);
    return SDKERR_SUCCESS;
}

void AnonymousJoinConf::OnAnonymousCheckSliderNotify(uint32_t result,
                                                     const tagQvoAnonymousCheckSliderResult& info) {
    if (!TakeVerification()) return;
    UtEventNotify::AddUtEventAnonyCheckSlider(m_request->confId, static_cast<int32_t>(result), info.expire);
    if (result) return TellCode(result);
    m_isSliderPassed = true;
    RequestVerifyCode(info.token);
}

// ---- Joining with the code ----

int AnonymousJoinConf::JoinAnonymousConfByVerifycode(const char* verifyCode, uint32_t autoRegMode) {
    CallbackToQvosdkHelper::GetAsked().origin = JoinOrigin::AnonymousByCode;
    UtEventNotify::StartJoinConfTiming(UT_JOIN_ANONYMOUS);
    UtEventNotify::SetConfId(m_request->confId);
    jointiming::Begin(jointiming::kLocal);
    m_autoRegMode = autoRegMode;
    m_isVerifyCodeRoute = true;
    SetServerParams(*m_request);  // the failure before has removed the proxy
    return RequestAnonymousConfInfo(verifyCode ? verifyCode : "", "", autoRegMode);
}
