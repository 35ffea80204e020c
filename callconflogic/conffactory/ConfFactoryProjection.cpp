// Projection to a room device: the server finds it by the code that it shows, then the device lets the user
// in.

#include "conffactory/ConfFactory.h"
#include "conffactory/OfflineJoin.h"
#include "msgcenter/CallbackToQvosdkHelper.h"
#include "oko_confctrl/operations.h"
#include "qvo/sdk/mgr_records.h"
#include "qvo_utils/common_util.h"
#include "util/Copy.h"
#include "util/Log.h"
#include "util/UtEventNotify.h"

// Projection takes two requests, one to the server and one for the device. StartProjection sends
// the code and queues it in m_login.projectionCodes; HandleStartProjectionResult pairs the
// server's answer with the oldest code and uses the returned address and token for the second
// request; HandleLocalProjectionResult reports how that went. Answers are matched by order alone,
// so they must come in the order of the requests.
tagSDKERR ConfFactory::StartProjection(const QVOSDK::tagStartProjectionParam* param) {
    if (!param) return SDKERR_INVALID_ARGUMENT;
    UtEventNotify::StartUtEvent("ut_index_event_start_projection_result");
    tagCONFCTRL_S_START_PROJECTION_PARAM request{};
    COPY_FIELDS(request, *param, projectionCode, projectionText2, projectionText3);
    CopyText(request.localIp, OfflineJoin::GetInstance().GetLocalIp());
    commonutil::CommonUtil::getInst().GetDeviceGuid(request.deviceId, sizeof request.deviceId);
    CopyText(request.projectionType, "projection");
    const int result = oko_confctrl_start_projection(request);
    // Only an accepted request queues its code. A refused one left in the queue would shift the
    // pairs: the next answer would take the wrong code.
    if (result == 0) m_login.projectionCodes.emplace_back(param->projectionCode);
    return static_cast<tagSDKERR>(result);
}

void ConfFactory::HandleStartProjectionResult(const OkoMsgData& msg) {
    const auto* device = Payload<tagCONFCTRL_S_START_PROJECTION_RESULT>(msg);
    std::string code;
    // The code is taken off before the result is looked at, so a failed answer uses up its code
    // too. With A and B queued, a failure removes A and the next answer gets B.
    if (auto& codes = m_login.projectionCodes; !codes.empty()) {
        code = std::move(codes.front());
        codes.pop_front();
    }
    if (msg.param1 == 0 && device) {
        WipedRecord<tagCONFCTRL_S_LOCAL_PROJECTION_PARAM> request;
        COPY_FIELDS(*request, *device, deviceAddress, deviceToken, deviceNumber);
        CopyText(request->projectionCode, code);
        // Zero means that the outcome comes later, in HandleLocalProjectionResult. If the request
        // could not even be made, the event and the callback are settled here.
        if (const int result = oko_confctrl_loacl_projection(*request)) {
            UtEventNotify::FinishUtEventStartProjectionResult(result);
            const QVOSDK::tagStartProjectionFailedInfo none{};
            CallbackToQvosdkHelper::OnStartProjectionResult(result, "", &none);
        }
        return;
    }
    QVOSDK::tagStartProjectionFailedInfo info{};
    if (device) CopyText(info.reason, device->reason);
    // The device record's own result is preferred; param1 is used when no record came.
    CallbackToQvosdkHelper::OnStartProjectionResult(device ? device->result : static_cast<int>(msg.param1),
                                                    "", &info);
}

void ConfFactory::HandleLocalProjectionResult(const OkoMsgData& msg) {
    const int result = static_cast<int>(msg.param1);
    UtEventNotify::FinishUtEventStartProjectionResult(result);
    const auto* conf = Payload<tagCONFCTRL_S_LOCAL_PROJECTION_RESULT>(msg);
    if (result == 0 && conf) {
        QVOSDK::tagStartProjectionResult info{};
        COPY_FIELDS(info, *conf, confId, random);
        return CallbackToQvosdkHelper::OnStartProjectionSuccess(&info);
    }
    const QVOSDK::tagStartProjectionFailedInfo none{};
    CallbackToQvosdkHelper::OnStartProjectionResult(result, "", &none);
}
