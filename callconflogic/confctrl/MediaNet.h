#pragma once

#include <cstdint>

#include "msgcenter/MsgTable.h"
#include "oko_confctrl/join_payloads.h"

/// The networks on which a conference's media and data travel: the normal one, or an accelerated one (ADN)
/// where the conference has it. Logic thread only.
class MediaNet {
public:
    MediaNet();
    void Close() { m_messages.Close(); }  ///< handles no more events

    /// Returns to the normal network, because the accelerated one does not work well.
    void LeaveAdn(const char* reason);
    void RejoinDataConf();

private:
    bool IsOfThisConf(const OkoMsgData& msg) const;
    void SwitchMediaNetPrivate(uint32_t mode);
    void HandleMediaNetNotify(const OkoMsgData& msg);
    void OnBigParamNotify(const OkoMsgData& msg);
    void HandleNMXMediaReJoin(const OkoMsgData& msg);
    void Keep(const tagCONFCTRL_S_DATACONF_PARAMS& params);

    tagCONFCTRL_S_DATACONF_PARAMS m_dataConfParams{};  // as last sent by the servers
    uint32_t m_dataConfParamsHandle = 0;  // their conference; the user may be in a breakout conference by now
    static const MsgRow<MediaNet> kRows[];
    MsgTable<MediaNet> m_messages;
};
