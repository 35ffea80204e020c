#pragma once

#include <string>

#include "msgcenter/AnswerTable.h"

namespace QVOSDK {
struct tagStartProjectionParam;
}

/// Projects to a room device. The server finds the device by the code that it shows, then the device lets the
/// user in. Logic thread only.
class Projection {
public:
    Projection();

    tagSDKERR StartProjection(const QVOSDK::tagStartProjectionParam* param);
    /// Fails the requests that are not answered yet. Otherwise the next account would be let in where this
    /// one has asked.
    void HandleLogout();

private:
    void HandleStartProjectionResult(const OkoMsgData& msg);
    void HandleLocalProjectionResult(const OkoMsgData& msg);
    static void Fail(int result);

    static const MsgRow<Projection> kRows[];
    AnswerTable<Projection, std::string> m_answers;  // each search for a device with its code
};
