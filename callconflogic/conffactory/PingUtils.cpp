/*
 * Pings the cloud and the SBC together and adds the outcome to the usage events of failed
 * conference creations. A start method hands both targets to the utility library, whose thread
 * calls ResultCallback; that turns raw counts into delay and loss and posts them to the logic
 * thread. There OnPingResult clears m_isPinging, which admits the next ping, and reports the
 * waiting creations. With none waiting, the result is only logged.
 */
#include "conffactory/PingUtils.h"

#include <utility>

#include "msgcenter/MsgMainThreadMgr.h"
#include "oko_commonlib/string_helper.h"
#include "qvo_utils/private_manager.h"
#include "qvo_utils/public_util.h"
#include "sipreg/LoginInfo.h"
#include "telemetry/UtEventNotify.h"
#include "util/Copy.h"
#include "util/Log.h"

namespace {

using commonutil::tagQvoPingParam;
using commonutil::tagQvoPingResult;

// The values also index the ping results, so the targets have to be listed in this order.
enum AddressType : uint32_t { kCloud = 0, kSbc = 1 };

tagQvoPingParam Target(AddressType type, const std::string& address) {
    tagQvoPingParam target{.addrType = type, .count = 5, .timeout = 4000, .reserved1 = 1200};
    CopyText(target.address, address);
    LOG(Info) << "pingObjList[" << target.addrType << "].addrType = " << target.addrType << ", pingObjList["
              << target.addrType << "].address = " << target.address;
    return target;
}

constexpr uint32_t kNoDelay = 0xFFFFFFFF;

uint32_t DelayOf(const tagQvoPingResult& result) {
    return result.sentCount == 0 ? kNoDelay : result.delay;
}
// Nothing sent counts as total loss, which also avoids dividing by zero. Otherwise the percentage
// is rounded down: 1 lost of 3 sent gives 33.
uint32_t LossOf(const tagQvoPingResult& result) {
    return result.sentCount == 0 ? 100 : static_cast<uint32_t>(100ull * result.lostCount / result.sentCount);
}

}  // namespace

/// Called on the utility library's thread.
class PingUtils::ResultCallback final : public commonutil::QvoPingCallBack {
    void OnPingResult(uint32_t scene, const tagQvoPingResult* results, uint32_t count) override {
        LOG(Info) << "PingResultCallBack start, ping_scene = " << scene << " , info_num = " << count;
        // Both entries are read below. Zeroed ones stand in for a missing or short array and yield
        // kNoDelay and 100 percent loss. The result must still be posted, or m_isPinging would
        // stay set and block later pings.
        if (!results || count < 2) {
            LOG(Error) << "ping result wrong!";
            static constexpr tagQvoPingResult kNoAnswers[2] = {};
            results = kNoAnswers;
        }
        const UtPingResult result{DelayOf(results[kCloud]), LossOf(results[kCloud]), DelayOf(results[kSbc]),
                                  LossOf(results[kSbc]), scene};
        PostToLogic("PingUtils::OnPingResult", [result] { GetInstance().OnPingResult(result); });
    }
};

PingUtils& PingUtils::GetInstance() {
    static auto& instance = *new PingUtils;
    return instance;
}

bool PingUtils::StartPingCloudAndSBCAddr(Scene scene) {
    if (m_isPinging) {
        LOG(Error) << "ping has not return, can not ping again!";
        return false;
    }
    const std::string sbc = GetLoginInfo().sbcAddress;
    if (sbc.empty()) {
        LOG(Error) << "sbcUrl is empty";
        return false;
    }
    const tagQvoPingParam targets[] = {
        Target(kCloud, commonutil::PublicUtil::GetUrlFromCommonConfig("tzk_domain")),
        Target(kSbc, StringHelper::ParseIpAndPort(sbc).first)};
    static auto& callback = *new ResultCallback;
    const int result = commonutil::CommonUtilPrivateManager::getInst().StartPingAddr(
        targets, std::size(targets), scene, &callback);
    if (result != 0) LOG(Error) << "StartPingAddr error, ret = " << result;
    m_isPinging = result == 0;
    return m_isPinging;
}

bool PingUtils::StartPingForFailedCreation(const tagQvoCreateConfInfo& info) {
    // A ping that is already running serves as well, whatever its scene.
    if (!m_isPinging) StartPingCloudAndSBCAddr(kCreationFailed);
    if (m_isPinging) m_failedCreations.emplace_back(info);
    return m_isPinging;
}

void PingUtils::OnPingResult(const UtPingResult& result) {
    m_isPinging = false;
    LOG(Info) << "pingResult->cloudDelayTime = " << result.cloudDelayTime
              << ", pingResult->cloudLossPacket = " << result.cloudLossPacket
              << ", pingResult->sbcDelayTime = " << result.sbcDelayTime
              << ", pingResult->sbcLossPacket = " << result.sbcLossPacket;
    // Emptied before the loop, so a creation is reported with one result only. Two failures during
    // the same ping share its result.
    for (const auto& creation : std::exchange(m_failedCreations, {})) {
        UtEventNotify::AddUtEventPingResult(*creation, result);
    }
}
