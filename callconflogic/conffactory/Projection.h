#pragma once

#include <string>

#include "msgcenter/AnswerTable.h"

namespace QVOSDK {
struct tagStartProjectionParam;
}

/// Projection to a room device: the server finds it by the code that it shows, then the device lets the user
/// in. Logic thread only.
class Projection {
public:
    Projection();

    tagSDKERR StartProjection(const QVOSDK::tagStartProjectionParam* param);
    /// The next account is not let in where this one has asked. Whoever waits for that has a failure.
    void HandleLogout();

private:
    void HandleStartProjectionResult(const OkoMsgData& msg);
    void HandleLocalProjectionResult(const OkoMsgData& msg);
    static void Fail(int result);

    static const MsgRow<Projection> kRows[];
    AnswerTable<Projection, std::string> m_answers;  // each search for a device with its code
};
