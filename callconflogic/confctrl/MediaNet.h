#pragma once

#include <cstdint>

#include "msgcenter/MsgTable.h"
#include "oko_confctrl/join_payloads.h"

/// The networks on which a conference's media and data travel: the normal one, or an accelerated one (ADN)
/// where the conference has it. Logic thread only.
class MediaNet {
public:
    MediaNet();
    void Close() { m_messages.Close(); }  ///< observes nothing from now on

    /// Back to the normal network, when the accelerated one does not do.
    void LeaveAdn(const char* reason);
    void RejoinDataConf();

private:
    bool IsOfThisConf(const OkoMsgData& msg) const;
    void SwitchMediaNetPrivate(uint32_t mode);
    void HandleMediaNetNotify(const OkoMsgData& msg);
    void OnBigParamNotify(const OkoMsgData& msg);
    void HandleNMXMediaReJoin(const OkoMsgData& msg);

    tagCONFCTRL_S_DATACONF_PARAMS m_dataConfParams{};  // as the servers have sent them last
    static const MsgRow<MediaNet> kRows[];
    MsgTable<MediaNet> m_messages;
};
