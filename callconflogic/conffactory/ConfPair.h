#pragma once

#include <string>

#include "qvo/result_codes.h"

/// Pairs the client with a room device, which then joins its conferences. Logic thread only.
class ConfPair {
public:
    void ResetPairState();
    /// With the code that the device shows. By force also when it is paired with somebody else.
    tagSDKERR StartQRCodePair(const std::string& pairCode, const std::string& filePath,
                              const std::string& deviceUuid);
    tagSDKERR StartQRCodePairForce(const std::string& pairCode, const std::string& filePath,
                                   const std::string& deviceUuid);
    tagSDKERR EnableCallPairFeature();
    void EndPairWithPeripherals();
    tagSDKERR JoinPairConf(const std::string& confId);
};
