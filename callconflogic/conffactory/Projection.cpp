/*
 * Starts a projection to a device in two steps. StartProjection sends the code to conference
 * control; the answer brings the device's address, token and number, with which
 * HandleStartProjectionResult asks the device itself. HandleLocalProjectionResult then tells the
 * application of success or failure. m_answers remembers the open questions between the steps, the
 * first under its code and the second under an empty one.
 */
#include "conffactory/Projection.h"

#include "oko_confctrl/events.h"
#include "oko_confctrl/operations.h"
#include "people/ConfRecords.h"
#include "qvo/sdk/mgr_records.h"
#include "qvo_utils/common_util.h"
#include "telemetry/UtEventNotify.h"
#include "told/CallbackToQvosdkHelper.h"
#include "util/Copy.h"
#include "util/Settings.h"

const MsgRow<Projection> Projection::kRows[] = {
    {CONFCTRL_E_EVT_START_PROJECTION_RESULT, &Projection::HandleStartProjectionResult},
    {CONFCTRL_E_EVT_LOCAL_PROJECTION_RESULT, &Projection::HandleLocalProjectionResult},
};

Projection::Projection() : m_answers(*this, kRows) {}

tagSDKERR Projection::StartProjection(const QVOSDK::tagStartProjectionParam* param) {
    if (!param) return SDKERR_INVALID_ARGUMENT;
    // The answer to an earlier code may be lost. Then the answer to this code would be taken for it, so the
    // earlier search ends here.
    const std::string_view wanted = param->projectionCode;
    // Questions to a device have an empty code and are left alone, as is a search for the same
    // code. With "111" pending, a start with "222" ends the search for "111".
    m_answers.Refuse(SDKERR_TIMEOUT,
                     [&](const std::string& code) { return !code.empty() && code != wanted; });
    UtEventNotify::StartUtEvent("ut_index_event_start_projection_result");
    tagCONFCTRL_S_START_PROJECTION_PARAM request{};
    COPY_FIELDS(request, *param, projectionCode, projectionText2, projectionText3);
    CopyText(request.localIp, GetSettings().localIp);
    commonutil::CommonUtil::getInst().GetDeviceGuid(request.deviceId, sizeof request.deviceId);
    CopyText(request.projectionType, "projection");
    // The request is captured by value, so the lambda doesn't depend on this call's local
    // variables or on param.
    return m_answers.AskForList(CONFCTRL_E_EVT_START_PROJECTION_RESULT, param->projectionCode,
                                [=] { return oko_confctrl_start_projection(request); });
}

void Projection::HandleLogout() {
    // Matches every open question, including those to a device, which StartProjection spares.
    m_answers.Refuse(SDKERR_NOT_LOGGED_IN, [](const std::string&) { return true; });
}

void Projection::HandleStartProjectionResult(const OkoMsgData& msg) {
    const std::optional<std::string> code = m_answers.Take(msg);
    if (!code) return;
    const auto* device = Payload<tagCONFCTRL_S_START_PROJECTION_RESULT>(msg);
    if (msg.param1 == 0 && device) {
        WipedRecord<tagCONFCTRL_S_LOCAL_PROJECTION_PARAM> request;
        COPY_FIELDS(*request, *device, deviceAddress, deviceToken, deviceNumber);
        // The code comes from the remembered question, not from the answer.
        CopyText(request->projectionCode, *code);
        // The lambda refers to the local request, so it may only run before this block ends.
        const tagSDKERR refusal = m_answers.Ask(CONFCTRL_E_EVT_LOCAL_PROJECTION_RESULT, {},
                                                [&] { return oko_confctrl_loacl_projection(*request); });
        // A refused question is reported to the application right here.
        if (refusal) Fail(static_cast<int>(refusal));
        return;
    }
    QVOSDK::tagStartProjectionFailedInfo info{};
    if (device) CopyText(info.reason, device->reason);
    // A device record gets here only if param1 is not 0. Its own non-zero result goes first, since
    // it belongs to the reason above; otherwise ResultOf decides.
    const int result = device && device->result ? device->result : ResultOf(msg, device);
    CallbackToQvosdkHelper::OnStartProjectionResult(result, "", &info);
}

void Projection::HandleLocalProjectionResult(const OkoMsgData& msg) {
    if (!m_answers.Take(msg)) return;
    const auto* conf = Payload<tagCONFCTRL_S_LOCAL_PROJECTION_RESULT>(msg);
    const int result = ResultOf(msg, conf);
    // The fields of conf are read below, which relies on ResultOf giving an error when the payload
    // is missing.
    if (result) return Fail(result);
    UtEventNotify::FinishUtEventStartProjectionResult(result);
    QVOSDK::tagStartProjectionResult info{};
    COPY_FIELDS(info, *conf, confId, random);
    CallbackToQvosdkHelper::OnStartProjectionSuccess(&info);
}

/// The device has been found, but does not let the user in.
void Projection::Fail(int result) {
    UtEventNotify::FinishUtEventStartProjectionResult(result);
    const QVOSDK::tagStartProjectionFailedInfo none{};
    CallbackToQvosdkHelper::OnStartProjectionResult(result, "", &none);
}
