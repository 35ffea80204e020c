#pragma once

#include <cstdint>
#include <optional>
#include <set>
#include <string>

#include "msgcenter/MsgTable.h"

struct tagCONFCTRL_S_SIGNATURE_INFO;

/// Joins that ended before the server had answered. When it does, it has let the user into a conference that
/// nobody here knows of: he leaves it at once. Logic thread only.
class GivenUpJoins {
public:
    static GivenUpJoins& GetInstance();

    void Add(const std::string& confId) { m_confIds.insert(confId); }
    /// Takes an answer that belongs to one of them. `confId` is what is being joined now.
    bool TakeAnswer(const tagCONFCTRL_S_SIGNATURE_INFO* answer, uint32_t confHandle,
                    const std::string& confId);

    // Only while there is no join object, which hears the answers otherwise.
    void StartListening();
    void StopListening() { m_messages.reset(); }

private:
    GivenUpJoins() = default;
    void OnAnswer(const OkoMsgData& msg);

    static const MsgRow<GivenUpJoins> kRows[];

    std::set<std::string> m_confIds;
    std::optional<MsgTable<GivenUpJoins>> m_messages;
};
