/*
 * Gathers the calls that bring a user into a conference in two tables, so that a test can run the
 * same steps over each of them. An entry hides the call's own parameter struct behind a function
 * that takes a conference's id and returns the call's immediate result. The entries that need a
 * link first get its random value from the simulated login servers through LinkTo. Whether the
 * user really gets in shows later, in the reports to the application.
 */
#pragma once

#include <ostream>
#include <string>

#include "qvo/capi.h"
#include "sim/activity.h"
#include "sim/login.h"
#include "util/Copy.h"

/// A function by which the user joins a conference, or creates one. Most of them need a ClientLogin.
struct JoinFunction {
    const char* name;
    // A plain pointer, so the lambdas below must not capture anything; this also lets the tables
    // be constexpr.
    int (*join)(const std::string& confId);
};
// GoogleTest finds this by the type of its argument, so it has to stay in the namespace of
// JoinFunction. Failures then show the name instead of raw bytes.
inline void PrintTo(const JoinFunction& function, std::ostream* out) {
    *out << function.name;
}

/// What a link holds in place of the conference's id.
inline tagQvoLinkConfInfo LinkTo(const std::string& confId) {
    tagQvoLinkConfInfo link{};
    sim::LoginServers::Authorise(confId, "",
                                 [&](uint32_t, const std::string& random) { CopyText(link.random, random); });
    // The callback writes into the local link, so it has to have run before the link is returned.
    sim::Settle();
    CopyText(link.siteUrl, "meeting.qvo.example");
    return link;
}

inline constexpr JoinFunction kEveryJoin[] = {
    {"join_by_confid",
     [](const std::string& confId) {
         const tagQvoConfAdvanceSet devices{};
         return qvo_conf_join_by_confid(confId.c_str(), "", &devices);
     }},
    {"join_one_key_ex",
     [](const std::string& confId) {
         tagQvoOneKeyEnterConfParamEx param{};
         CopyText(param.confId, confId);
         param.confServerType = 1;
         return qvo_conf_join_one_key_ex(&param);
     }},
    {"join_cascading_conf",
     [](const std::string& confId) {
         const tagQvoConfAdvanceSet devices{};
         return qvo_conf_join_cascading_conf("ab", confId.c_str(), "", &devices);
     }},
    {"join_conf_with_nonce",
     [](const std::string& confId) {
         tagQvoNonceConfInfo nonce{};
         CopyText(nonce.confId, confId);
         return qvo_conf_join_conf_with_nonce(&nonce);
     }},
    {"link_enter_conf",
     [](const std::string& confId) {
         const tagQvoLinkConfInfo link = LinkTo(confId);
         return qvo_conf_link_enter_conf(&link);
     }},
    {"link_enter_conf_with_verifycode",
     [](const std::string& confId) {
         const tagQvoLinkConfInfo link = LinkTo(confId);
         return qvo_conf_link_enter_conf_with_verifycode(&link);
     }},
    {"link_enter_conf_with_password_value",
     [](const std::string& confId) {
         // Unlike the two entries above, this one carries the conference's id itself and needs no
         // LinkTo.
         tagQvoRandomConfInfo link{};
         CopyText(link.confId, confId);
         return qvo_conf_link_enter_conf_with_password_value(&link);
     }},
    {"anonymous_enter_conf_with_confid",
     [](const std::string& confId) {
         tagQvoAnonymousConfInfo guest{};
         CopyText(guest.confId, confId);
         return qvo_conf_anonymous_enter_conf_with_confid(&guest);
     }},
    {"anonymous_quick_enter_conf",
     [](const std::string& confId) {
         tagQvoAnonymousConfInfo guest{};
         CopyText(guest.confId, confId);
         return qvo_conf_anonymous_quick_enter_conf(&guest);
     }},
};
// The id is ignored here. The parameter exists so that both tables share one type and one test can
// take entries from either.
inline constexpr JoinFunction kEveryCreation[] = {
    {"create_conf",
     [](const std::string&) {
         tagQvoCreateConfInfo creation{};
         CopyText(creation.subject, "Now");
         creation.mediaType = 17;
         return qvo_conf_create_conf(&creation);
     }},
    {"create_p2p_conf",
     [](const std::string&) {
         tagQvoCreateConfInfo creation{};
         CopyText(creation.subject, "Now");
         creation.mediaType = 17;
         return qvo_conf_create_p2p_conf(&creation);
     }},
};
