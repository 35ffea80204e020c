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
    void Keep(const tagCONFCTRL_S_DATACONF_PARAMS& params);

    tagCONFCTRL_S_DATACONF_PARAMS m_dataConfParams{};  // as the servers have sent them last, …
    uint32_t m_confOfParams = 0;                       // … for this one: he may be in a group by now
    static const MsgRow<MediaNet> kRows[];
    MsgTable<MediaNet> m_messages;
};
