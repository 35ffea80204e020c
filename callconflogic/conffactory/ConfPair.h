#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "msgcenter/MsgCenter.h"
#include "qvo/result_codes.h"

struct tagCONFCTRL_S_GET_CONF_INFO_PARAM;

/// Pairs the client with a room device by the code that the device shows, and has it join conferences. Logic
/// thread only.
class ConfPair {
public:
    /// Returns 0 if the arguments are complete. Each failure after that is reported to the application; a
    /// success is not.
    tagSDKERR StartQRCodePair(const std::string& pairCode, const std::string& filePath,
                              const std::string& deviceUuid);
    /// The same, also if the device is paired with another client.
    tagSDKERR StartQRCodePairForce(const std::string& pairCode, const std::string& filePath,
                                   const std::string& deviceUuid);
    tagSDKERR EnableCallPairFeature();
    void EndPairWithPeripherals();
    /// `ask` sends the question about the conference, whose answer comes to OnConfInfo.
    using AskConfInfo = std::function<tagSDKERR(const tagCONFCTRL_S_GET_CONF_INFO_PARAM& request)>;
    tagSDKERR JoinPairConf(const std::string& confId, const AskConfInfo& ask);
    void OnConfInfo(const OkoMsgData& msg);

private:
    static constexpr uint32_t kIdle = 0;
    static constexpr uint32_t kPairing = 1;

    void Start(const std::string& pairCode, const std::string& filePath, const std::string& deviceUuid,
               bool isForced);
    void ResetPairState();
    int QueryPairInfo(const std::string& pairCode);
    void BuildUniCode();
    void HttpUtilCallback(int32_t result, uint32_t status, const std::string& answer);
    bool ParsePairCode(const std::string& answer) const;
    bool WritePubKey(std::string_view base64) const;
    static void ReportFailure(tagSDKERR result, tagSDKERR reason);

    std::string m_certFolder;  // for the device's public key
    std::string m_deviceUuid;
    std::string m_uniCode;  // the name of this client for the pairing service
    uint32_t m_query = 0;   // number of the last query; answers to earlier ones are dropped
    bool m_isJoiningPairConf = false;
};
