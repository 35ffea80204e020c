// NMXAdaptor: finding the media server (MRC): which of its addresses are tried, and how.

#include <utility>

#include "nmxadaptor/MediaRelay.h"
#include "nmxadaptor/NMXAdaptor.h"
#include "nmxadaptor/NmxRooms.h"
#include "nmxadaptor/NmxSettings.h"
#include "oko_commonlib/string_helper.h"
#include "oko_os_adapter/vesk.h"
#include "telemetry/UtEventNotify.h"
#include "util/Log.h"

using namespace sorvik::nmx;

// ---- What is tried ----

namespace {

/// Where the user is: inside or outside of the company's network.
enum NetConnectType : uint32_t { kUnknown = 0, kInside = 1, kOutside = 2 };
// Turns every number but 1 and 2 into kUnknown, so that an unexpected setting leads to the list of
// addresses for an unknown place.
NetConnectType ConnectType() {
    const int32_t type = NmxSettings::Get().netConnectType;
    return type == kInside || type == kOutside ? NetConnectType(type) : kUnknown;
}

/// The addresses that the server's name has; both texts may be empty.
struct ResolvedServer {
    // These defaults hold if no name was looked up. RtcOnekeyJoinRoom passes such an empty result
    // for a service on the internet.
    bool isSuccess = true;
    bool isExternal = true;  ///< the IPv4 address is a public one
    std::string ipv4 = {};
    std::string ipv6 = {};
};

bool IsPublicAddress(const std::string& address) {
    return oko_is_public_ipv4(VESK_InetAddr(address));
}

// Collects the addresses in the order in which they are added, all with the same port. The order
// matters, because DetectAndJoin remembers the first one in the join.
class DetectList {
public:
    DetectList(const std::string& sn, uint32_t port) : m_list{.sn = sn, .addrs = {}}, m_port(port) {}

    void Add(const std::string& address, bool useProxy, bool isDomain = false) {
        // Lets the callers add every address they know of without a check. Duplicates are kept,
        // since AddPrivate adds some addresses once without and once with the proxy.
        if (address.empty()) return;
        m_list.addrs.push_back({.addr = address, .port = m_port, .useProxy = useProxy, .isDomain = isDomain});
    }
    // Moves the list out, so this has to be the last call.
    QvoMrcDetectMrcList Take() { return std::move(m_list); }

private:
    QvoMrcDetectMrcList m_list;
    uint32_t m_port;
};

using Address = std::string MrcAddresses::*;

/// Adds the addresses of a service on the internet.
void AddPublic(DetectList& list, const MrcAddresses& mrc, const ResolvedServer& server) {
    static constexpr Address kOtherAddresses[] = {
        &MrcAddresses::mrcExternalIp,       &MrcAddresses::mrcIp,
        &MrcAddresses::backupMrcDomain,     &MrcAddresses::backupMrcExternalIp,
        &MrcAddresses::backupMrcInternalIp, &MrcAddresses::extraMrcAddr1,
        &MrcAddresses::backupMrcIp,         &MrcAddresses::extraMrcAddr2};
    const bool useProxy = NmxSettings::Get().isProxySet;
    // Without IPv6 or without a resolved address, the name itself is tried.
    if (!IsIpv6Used() || (server.ipv4.empty() && server.ipv6.empty())) {
        list.Add(mrc.mrcDomain, useProxy, true);
    } else {
        list.Add(StringHelper::Ipv6AddrCheckAndAddBrackets(server.ipv6), useProxy, true);
        // One of the two addresses stands for the name: the IPv6 address, or the IPv4 address if
        // there is no other.
        list.Add(server.ipv4, useProxy, server.ipv6.empty());
    }
    for (const Address address : kOtherAddresses) list.Add(mrc.*address, useProxy);
}

/// Adds the addresses of a company's own service, if it is not known where the user is.
void AddPrivate(DetectList& list, const MrcAddresses& mrc, const ResolvedServer& server) {
    // kDirect avoids the proxy, and kProxy uses it if there is one. kBoth tries the address
    // without and with it. kAsResolved uses it if the main server's name led to a public address.
    enum ProxyUse { kDirect, kProxy, kBoth, kAsResolved };
    static constexpr std::pair<Address, ProxyUse> kAddressRows[] = {
        {&MrcAddresses::mrcExternalIp, kProxy},
        {&MrcAddresses::mrcInternalIp, kDirect},
        {&MrcAddresses::mrcIp, kBoth},
        {&MrcAddresses::backupMrcDomain, kAsResolved},
        {&MrcAddresses::backupMrcExternalIp, kProxy},
        {&MrcAddresses::backupMrcInternalIp, kDirect},
        {&MrcAddresses::extraMrcAddr1, kProxy},
        {&MrcAddresses::backupMrcIp, kBoth},
        {&MrcAddresses::extraMrcAddr2, kProxy}};
    const bool hasProxy = NmxSettings::Get().isProxySet;
    const bool useProxyAsResolved = hasProxy && server.isExternal;
    // A name that could not be resolved is left out, but the other addresses are still tried.
    if (server.isSuccess) list.Add(mrc.mrcDomain, useProxyAsResolved, true);
    // Without a proxy, each row adds its address once, directly. With a proxy, the two kBoth rows
    // add theirs twice, so nine filled rows give eleven entries.
    for (const auto& [address, proxyUse] : kAddressRows) {
        if (!hasProxy || proxyUse != kProxy)
            list.Add(mrc.*address, proxyUse == kAsResolved && useProxyAsResolved);
        if (hasProxy && (proxyUse == kProxy || proxyUse == kBoth)) list.Add(mrc.*address, true);
    }
}

/// Adds the addresses of a company's own service, if it is known whether the user is inside the company's
/// network. Leaves out the addresses that do not work from there.
void AddPrivateFrom(bool isInside, DetectList& list, const MrcAddresses& mrc, const ResolvedServer& server) {
    // From inside the company's network, the proxy is not used even if one is set.
    const bool useProxy = !isInside && NmxSettings::Get().isProxySet;
    // Keeps the address only if it fits the place: a public one for a user outside, an internal
    // one for a user inside. For example, `isInside` true and `isExternal` true are equal, so the
    // address is left out. The check of `mrcIp` below works in the same way.
    if (server.isExternal != isInside) list.Add(server.ipv4, useProxy);
    list.Add(isInside ? mrc.mrcInternalIp : mrc.mrcExternalIp, useProxy);
    list.Add(isInside ? mrc.backupMrcInternalIp : mrc.backupMrcExternalIp, useProxy);
    if (IsPublicAddress(mrc.mrcIp) != isInside) list.Add(mrc.mrcIp, useProxy);
    for (const Address address :
         {&MrcAddresses::extraMrcAddr1, &MrcAddresses::backupMrcIp, &MrcAddresses::extraMrcAddr2}) {
        list.Add(mrc.*address, useProxy);
    }
}

// A service on the internet ignores where the user is. For a company's own service, the place
// decides whether addresses are left out.
QvoMrcDetectMrcList AddressesToTry(const std::string& sn, const RoomJoin& join,
                                   const ResolvedServer& server) {
    const NmxSettings& settings = NmxSettings::Get();
    LOG(Info) << "dnsSuccess: " << server.isSuccess << ",bExternal: " << server.isExternal
              << ",m_isSetProxy: " << settings.isProxySet << ",m_isPublicMeida: " << settings.isPublicMedia;
    DetectList list(sn, join.room.mrcPort);
    const NetConnectType connectType = ConnectType();
    if (settings.isPublicMedia) {
        AddPublic(list, join.room.mrc, server);
    } else if (connectType == kUnknown) {
        AddPrivate(list, join.room.mrc, server);
    } else {
        AddPrivateFrom(connectType == kInside, list, join.room.mrc, server);
    }
    return list.Take();
}

/// Joins with the address that answers. If the join does not wait for that (IsDetectingWhileJoining), it uses
/// `address`, and the engine gets a better one later. The join may be over when this returns.
void DetectAndJoin(const std::string& sn, const RoomJoin& join, const ResolvedServer& server,
                   const std::string& address) {
    const QvoMrcDetectMrcList list = AddressesToTry(sn, join, server);
    if (list.addrs.empty()) {
        LOG(Error) << "no addr";
        return NMXAdaptor::OnJoinRoomFailed(sn);
    }
    // `join` is a copy, so the entry itself is looked up to keep the address.
    if (RoomJoin* current = NmxRooms::Get().Find(sn)) current->firstAddress = list.addrs.front().addr;
    const bool isDetectingWhileJoining = IsDetectingWhileJoining();
    LOG(Info) << "isAsynDetectMrcAddress: " << isDetectingWhileJoining;
    // This comes before the search starts, so that no result of the search can reach the engine
    // earlier.
    if (isDetectingWhileJoining) Nmx().Call(&ISRTCEngine::startMrcDetect);
    const int result = MediaRelay::GetInstance().StartMrcAddressDetect(list);
    // If the join does not wait, a search that cannot start does no harm to it, and its result is
    // only ignored. If the join does wait, nothing else would ever continue it, so the failure has
    // to be reported.
    if (isDetectingWhileJoining) {
        NMXAdaptor::JoinRoom(address, sn, false);
    } else if (result != 0) {
        NMXAdaptor::OnJoinRoomFailed(sn);
    }
}

}  // namespace

// ---- The steps ----

void NMXAdaptor::RtcOnekeyJoinRoom(const std::string& sn) {
    UtEventNotify::SetIsAsynDetectMrcAddress(IsDetectingWhileJoining());
    NmxRooms& rooms = NmxRooms::Get();
    // From here, a join goes through an optional DNS lookup, the list of addresses and the search
    // for one that answers. Each step finds the join again by its serial number and stops if it
    // has been removed since.
    const RoomJoin* join = rooms.Find(sn);
    if (!join) return;
    rooms.userNumbers.clear();  // each room has numbers of its own

    const std::string address = join->room.mrc.mrcDomain;
    // For a company's own service, the address behind the name must be known, because it decides
    // on the proxy and on what is left out. An empty name counts as a failed lookup and an IPv4
    // address as a finished one, so both skip the DNS. A service on the internet needs the lookup
    // only for IPv6.
    if (!NmxSettings::Get().isPublicMedia) {
        if (address.empty()) return HandleMrcDomainDnsSolve(false, "", sn, "");
        if (VESK_IsIpv4(address)) return HandleMrcDomainDnsSolve(true, address, sn, "");
        return MediaRelay::GetInstance().StartDnsMrcDomainResolve(address, sn);
    }
    if (IsIpv6Used() && VESK_IsDomain(address)) {
        LOG(Info) << "dns domain resolve";
        return MediaRelay::GetInstance().StartDnsMrcDomainResolve(address, sn);
    }
    // The join is copied because it may be removed while DetectAndJoin runs, and the pointer would
    // then be invalid.
    DetectAndJoin(sn, RoomJoin(*join), {}, address);
}

void NMXAdaptor::HandleMrcDomainDnsSolve(bool isSuccess, const std::string& ipv4, const std::string& sn,
                                         const std::string& ipv6) {
    LOG(Info) << "resultAddr: " << LogStream::FilterWord(ipv4) << " bSuccess: " << isSuccess;
    // The lookup takes time, and the user may have left the room before its answer arrives.
    const RoomJoin* join = NmxRooms::Get().Find(sn);
    if (!join) return;
    const ResolvedServer server{
        .isSuccess = isSuccess, .isExternal = IsPublicAddress(ipv4), .ipv4 = ipv4, .ipv6 = ipv6};
    // The last argument matters only if the join does not wait for the search. It prefers IPv6 if
    // that is used and the name has such an address.
    DetectAndJoin(sn, RoomJoin(*join), server, IsIpv6Used() && !ipv6.empty() ? ipv6 : ipv4);
}

void NMXAdaptor::SetMrcDetectResult(const std::string& result, const std::string& sn) {
    Nmx().Call(&ISRTCEngine::setMrcDetectResult, result.c_str(), sn.c_str());
}

void NMXAdaptor::SetMrcServerAddressAndBackupIp(const std::string& address, const std::string& sn) {
    RoomJoin* join = NmxRooms::Get().Find(sn);
    if (!join) return;
    // RtcJoinRoomForInterpreter reads this to join further rooms on the same server without
    // another search.
    join->mrcAddrInUse = address;
    const MrcAddresses& mrc = join->room.mrc;
    // This is the case in which AddPrivateFrom has put plain addresses in the list instead of the
    // main server's name.
    const bool isPrivateAndKnown = ConnectType() != kUnknown && !NmxSettings::Get().isPublicMedia;
    // Tells whether the address that answered belongs to this name. If it equals the external
    // address of the main server, for example, the URL gets the main name, and the address itself
    // becomes the first backup IP.
    const auto isAddressOf = [&](const std::string& domain, const std::string& external,
                                 const std::string& internal) {
        return isPrivateAndKnown && !domain.empty() && (address == external || address == internal);
    };
    // The server's certificate is for its name, so the connection uses the name and not the address.
    if (isAddressOf(mrc.mrcDomain, mrc.mrcExternalIp, mrc.mrcInternalIp)) {
        RtcSetRtcUrl(mrc.mrcDomain);
        RtcSetBackupIp(address, "", "");
    } else if (isAddressOf(mrc.backupMrcDomain, mrc.backupMrcExternalIp, mrc.backupMrcInternalIp)) {
        RtcSetRtcUrl(mrc.backupMrcDomain);
        RtcSetBackupIp(address, "", "");
    } else {
        // The address is used as it is, for example because it is a name itself or because no name
        // is known for it.
        RtcSetRtcUrl(address);
    }
}

// Tells whether no packet was counted since the last call, which is also assumed without an engine
// or with a count of 0. After 100, a count of 150 gives false, and another 150 gives true. Each
// call replaces the remembered count, so a second caller would shorten the period that the first
// one measures.
bool NMXAdaptor::CheckPacketCountUnchanged() {
    const auto engine = Nmx();
    if (!engine) return true;
    const uint64_t count = engine->getTotalPacketCount();
    const uint64_t lastCount = std::exchange(NmxRooms::Get().packetCount, count);
    Track_AddTraceApiLog(0, 3, "GetTotalPacketCount. packet: %llu, m_udpPacket: %llu",
                         static_cast<unsigned long long>(count), static_cast<unsigned long long>(lastCount));
    return count == lastCount || count == 0;
}
