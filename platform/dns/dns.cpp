// Finds the addresses of servers by their names.

#include <arpa/inet.h>
#include <netdb.h>

#include <cstring>
#include <map>
#include <optional>
#include <string_view>

#include "media/servers.h"
#include "oko_dns.h"
#include "oko_os_adapter/vesk.h"
#include "sim/activity.h"
#include "sim/dns.h"

namespace {

// Looks up server names without blocking the caller. Addresses set by hand, media relays and the
// simulated service are tried first; any other name goes to the system's resolver on its own
// thread, with an optional time-out. Every outcome passes through LookUp::Answer, which lets only
// the first one through and posts it to the event thread, where the callback runs.
constexpr int kRefused = 1;
// Passed to the callback, while kRefused is returned by the call itself, so the equal values do
// not clash.
constexpr uint32_t kNotFound = 1;
constexpr uint32_t kTimedOut = 2;

// The simulated service. All names below it have this address, except those of the media relays.
constexpr std::string_view kService = ".qvo.example";
constexpr char kServiceAddress[] = "192.0.2.20";

struct Names {
    // Entries in addresses come first and so override relays and the service. An entry with an
    // empty list still counts as known, and the system is then not asked.
    std::optional<std::vector<std::string>> Find(const std::string& name) {
        const std::lock_guard guard(lock);
        if (const auto known = addresses.find(name); known != addresses.end()) return known->second;
        if (const media::Server* relay = media::FindServer(name)) {
            return std::vector<std::string>{relay->externalIp};
        }
        // The leading dot in kService keeps out the bare domain and names that merely end alike,
        // such as "myqvo.example".
        if (name.ends_with(kService)) return std::vector<std::string>{kServiceAddress};
        return std::nullopt;
    }

    std::mutex lock;
    std::map<std::string, std::vector<std::string>, std::less<>> addresses;
};
Names& TheNames() {
    static Names& names = *new Names;
    return names;
}

/// All results are reported from this thread, one at a time.
sim::EventThread& Events() {
    // Never deleted, as a detached resolver thread may still post while the program exits.
    static auto& thread = *new sim::EventThread("dns");
    return thread;
}

// Tries IPv4, then IPv6. family stays 0 for IPv4 and is 1 for IPv6; text that is neither gives
// nothing.
std::optional<GlxDnsAddress> Parse(const std::string& text) {
    GlxDnsAddress address{};
    if (inet_pton(AF_INET, text.c_str(), address.address) == 1) return address;
    address.family = 1;
    if (inet_pton(AF_INET6, text.c_str(), address.address) == 1) return address;
    return std::nullopt;
}

std::vector<GlxDnsAddress> AskSystem(const std::string& name) {
    addrinfo hints{};
    // Without a socket type, getaddrinfo would list the same address once for each type.
    hints.ai_socktype = SOCK_STREAM;
    addrinfo* found = nullptr;
    std::vector<GlxDnsAddress> addresses;
    if (getaddrinfo(name.c_str(), nullptr, &hints, &found) != 0) return addresses;
    for (const addrinfo* info = found; info; info = info->ai_next) {
        GlxDnsAddress address{};
        if (info->ai_family == AF_INET) {
            std::memcpy(address.address, &reinterpret_cast<sockaddr_in*>(info->ai_addr)->sin_addr, 4);
        } else if (info->ai_family == AF_INET6) {
            address.family = 1;
            std::memcpy(address.address, &reinterpret_cast<sockaddr_in6*>(info->ai_addr)->sin6_addr, 16);
        } else {
            continue;
        }
        addresses.push_back(address);
    }
    freeaddrinfo(found);
    return addresses;
}

/// One look-up. Its answer comes from the resolver or from the time-out, whichever is first.
class LookUp {
public:
    LookUp(GlxDnsCallback callback, void* userData, bool isIpv4Only)
        : m_callback(callback), m_userData(userData), m_isIpv4Only(isIpv4Only) {}

    void Answer(uint32_t result, std::vector<GlxDnsAddress> addresses) {
        if (m_isAnswered.exchange(true)) return;
        // Filtering comes before the check for an empty list, so a name with only IPv6 addresses
        // is reported as kNotFound to a caller wanting IPv4.
        if (m_isIpv4Only)
            std::erase_if(addresses, [](const GlxDnsAddress& address) { return address.family != 0; });
        if (result == 0 && addresses.empty()) result = kNotFound;
        // The event holds its own copies because the look-up may be gone when it runs. The
        // callback may use the addresses only until it returns.
        Events().Post(
            [callback = m_callback, userData = m_userData, result, addresses = std::move(addresses)] {
                callback(result, 0, result ? nullptr : addresses.data(),
                         result ? 0 : static_cast<uint32_t>(addresses.size()), 0, userData);
            });
    }

private:
    GlxDnsCallback m_callback;
    void* m_userData;
    bool m_isIpv4Only;
    std::atomic<bool> m_isAnswered{false};
    sim::Activity m_activity;
};

void StartTimeout(const std::shared_ptr<LookUp>& lookUp, uint32_t seconds) {
    using WeakLookUp = std::weak_ptr<LookUp>;  // weak: the timer must not keep an answered look-up, which
                                               // would count as work
    auto* weakLookUp = new WeakLookUp(lookUp);
    const auto expired = [](void* userData) {
        // Takes over the heap object, so it is freed whether or not the look-up still exists.
        const std::unique_ptr<WeakLookUp> lookUp(static_cast<WeakLookUp*>(userData));
        if (const auto late = lookUp->lock()) late->Answer(kTimedOut, {});
    };
    const VESK_TIMER timer = VESK_CreateRelTimerM(expired, VESK_TIMER_SELF_FREE, "dns");
    // Without a running timer nothing else would free weakLookUp. The look-up then goes on with no
    // time limit.
    if (!timer || VESK_StartRelTimer(timer, seconds * 1000, weakLookUp) != 0) delete weakLookUp;
}

}  // namespace

// Returning 0 means only that the callback will bring the result; after kRefused it is not called.
int GLX_NETB_DnsGetIpByAsynResolve(const char* domain, uint32_t ipMode, uint32_t timeout,
                                   GlxDnsCallback callback, void* userData, uint32_t) {
    if (!domain || !*domain || !callback) return kRefused;
    const auto lookUp = std::make_shared<LookUp>(callback, userData, ipMode == 0);
    const std::string name = domain;
    if (const auto known = TheNames().Find(name)) {
        std::vector<GlxDnsAddress> addresses;
        for (const std::string& text : *known) {
            if (const auto address = Parse(text)) addresses.push_back(*address);
        }
        // Known names take the same path, so the callback runs on the event thread for them too.
        lookUp->Answer(0, std::move(addresses));
        return 0;
    }
    if (timeout) StartTimeout(lookUp, timeout);
    // getaddrinfo cannot be interrupted, so the thread is detached and keeps the look-up alive; an
    // answer after the time-out is dropped.
    std::thread([lookUp, name] { lookUp->Answer(0, AskSystem(name)); }).detach();
    return 0;
}

void sim::SetAddresses(const std::string& name, std::vector<std::string> addresses) {
    Names& names = TheNames();
    const std::lock_guard guard(names.lock);
    // Replaces the whole list for the name.
    names.addresses[name] = std::move(addresses);
}
