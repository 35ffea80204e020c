// Usage events about shares, annotation, remote control and the data conference.

#include "qvo/capi/data_records.h"
#include "telemetry/UtContext.h"
#include "telemetry/UtSend.h"
#include "util/Config.h"
#include "util/Copy.h"
#include "util/PublicUtil.h"

using namespace ut;

namespace {

// Builds the usage events about data shares, share capture, the data conference, remote control
// and annotation. Each method pairs an Instant or Timed event with a list of fields and returns
// what UtSend returns; where a part does not apply, an empty Field() takes its place. Values that
// the caller does not pass in come from UtEventNotify::State(), from UtContext or from the sharer
// record under CFG_SHARER. That record links the receive events: it is read when receiving starts
// and overwritten with zeros when receiving stops, so a new record has to be stored before the
// next start.
constexpr int32_t kNmx = 1;

/// The participant who shares, from the last member list.
struct SharerInfo {
    // Text in a fixed buffer, because the whole struct goes through the global configuration as
    // raw bytes. A std::string here would put a pointer into that copy.
    char id[128];
    int32_t clientType;
};
// The record is read and written with its size, so its layout is a contract: 128 bytes of id plus
// 4 bytes of clientType, with no padding, make 132. A changed member stops the build here instead
// of shifting the bytes for others that use CFG_SHARER.
static_assert(sizeof(SharerInfo) == 132);

Field Sharer() {
    // The zeros matter if the call below stores nothing: the id then reads as empty, not as random
    // stack bytes.
    SharerInfo sharer{};
    OkoGetGlobalCfg(CFG_SHARER, &sharer, sizeof sharer);
    // The view refers to the bytes of the local record, so it must not be kept beyond this
    // function.
    const std::string_view id = copying::TextOf(sharer.id);
    // An empty id means that no sharer is known. Both keys are then left out together, so that a
    // clientType of 0 is not reported for nobody.
    return id.empty() ? Field() : Field(Body({{"sharerPid", id}, {"clientType", sharer.clientType}}));
}

// Overwrites the record with zeros instead of removing it. Sharer() then finds an empty id and
// returns an empty field until a new record is stored.
void ForgetSharer() {
    const SharerInfo noSharer{};
    OkoSetGlobalCfg(CFG_SHARER, &noSharer, sizeof noSharer);
}

Field AccessType() {
    return {"accessType", UtEventNotify::State().accessType};
}

// Both events that carry localIp pass it through here, so the full local address does not get into
// an event. A new event with a local address should do the same.
std::string MaskedIp(UtText localIp) {
    return PublicUtil::MaskString(localIp, PublicUtil::MASK_AFTER_LAST_DOT);
}

Field SystemInfo() {
    const bool isNmx = UtEventNotify::State().joinConfServerType == kNmx;
    // The engine is asked for its figures only when the conference was joined through a server of
    // type kNmx. Otherwise a default record is used, so the keys below are still present, but
    // their values say nothing about the computer.
    const auto info = isNmx ? UtContext::Get().SystemInfo() : sorvik::nmx::tagGlobalSysInfo{};
    return Field(Body({{"deviceCpu", info.deviceCpu},
                       {"deviceCpuSpeed", info.usCurrentCpuSpeed},
                       {"appCpuUsageRatio", info.appCpu},
                       {"sysTotalMem", info.ullTotalPhys},
                       {"sysMemUsageRatio", info.uiMemoryUsageRatio},
                       {"appMemUsage", info.ullPrivateUsage},
                       {"appMemWs", info.ullPrivateWS},
                       {"uiGdiNumber", info.uiGdiNumber},
                       {"threadCount", info.threadCount},
                       {"handleCount", info.handleCount}}));
}

// Groups what the events about a received share have in common. Success is derived from the error
// code: 0 gives Flag(true), while 5, for example, gives Flag(false). isAuxMultiShare is not part
// of the record passed in; it is asked from the context at the moment of the call.
Field Received(const UtReceivedShare& share) {
    return Field(Body({{"pid", share.pid},
                       {"userId", share.userId},
                       {"width", share.width},
                       {"height", share.height},
                       {"errorCode", share.errorCode},
                       {"timeStamp", share.timeStamp},
                       {"isAuxMultiShare", Flag(UtContext::Get().Sharing().isAuxMultiShare)},
                       {"isSuccess", Flag(share.errorCode == 0)}}));
}

}  // namespace

// Serves several events, and the event name steers the details: it selects the index of a timed
// event, decides whether the sharer is forgotten and decides whether the sharer is added. A
// changed name must therefore be changed in these comparisons too.
int UtEventNotify::AddUtEventDataShare(const UtDataShare& share) {
    // For timed events this name selects ut_index_data_share. Any other timed name, such as that
    // of a stop, gets ut_index_data_close_share.
    constexpr std::string_view kStart = "ut_event_sdk_start_data_share";
    // One copy is taken for the whole event, so isAux and isAuxMultiShare come from the same
    // reading.
    const UtContext::Share sharing = UtContext::Get().Sharing();
    const UtContext::Network network = UtContext::Get().MediaNetwork();
    Event event = share.isTimed
                      ? Timed(share.eventName == kStart ? "ut_index_data_share" : "ut_index_data_close_share",
                              share.eventName, share.reason)
                      : Instant(share.eventName, share.reason);
    // Set for timed and instant events alike, and before UtSend receives the event.
    event.addsConfKeys = true;
    // The stop event itself does not use the record, since Sharer() is called below for the start
    // of receiving only. Clearing it before the send therefore loses nothing from this event.
    if (share.eventName == "ut_event_sdk_stop_recv_data_share") ForgetSharer();
    // An empty confId falls back to the one in the state; the UtText around it gives both branches
    // of the choice one type. isSender is not a 0/1 flag: a sender is reported as 1 and a receiver
    // as 2.
    return UtSend(event, {{"confId", share.confId.empty() ? UtText(State().confId) : share.confId},
                          {"isSuccess", Flag(share.isSuccess)},
                          {"shareType", share.shareType},
                          {"reason", share.reason},
                          {"reasonDesc", share.reasonDesc},
                          ConfMode(),
                          IsWebinar(),
                          {"sbcIp", network.sbcAddress},
                          {"msIp", network.msAddr},
                          {"isSender", share.isSender ? 1 : 2},
                          {"localIp", MaskedIp(share.localIp)},
                          {"isAux", Flag(sharing.isAux)},
                          {"isAuxMultiShare", Flag(sharing.isAuxMultiShare)},
                          {"captureType", share.captureType},
                          AccessType(),
                          {"shareStrategy", State().shareStrategy},
                          share.eventName == "ut_event_sdk_start_recv_data_share" ? Sharer() : Field()});
}

int UtEventNotify::AddUtEventDataconfShareInitFail(uint32_t moduleType, uint32_t errCode) {
    // SystemInfo() is taken at the moment of the failure, so the event shows the load under which
    // the share could not be set up.
    return UtSend(Instant("ut_event_sdk_dataconf_share_init_fail"),
                  {ConfId(), {"errCode", errCode}, SystemInfo(), {"moduleType", moduleType}});
}

// Has the same fields as the event for a failed initialisation, apart from moduleType.
int UtEventNotify::AddUtEventDataconfStartShareFail(uint32_t errCode) {
    return UtSend(Instant("ut_event_sdk_dataconf_start_share_fail"),
                  {ConfId(), {"errCode", errCode}, SystemInfo()});
}

int UtEventNotify::AddUtEventDataShareReconnect(UtText confId, bool isInDataConf, uint32_t state,
                                                int32_t portType) {
    return UtSend(Instant("ut_event_sdk_data_share_reconnect"), {{"confId", confId},
                                                                 {"isInDataConf", Flag(isInDataConf)},
                                                                 {"state", state},
                                                                 {"portType", portType},
                                                                 AccessType()});
}

int UtEventNotify::AddUtEventIsShareAudio(bool isShareAudio) {
    return UtSend(Instant("ut_event_sdk_is_share_audio"),
                  {{"isShareAuido", isShareAudio}, ConfId(), ConfServerType()});
}

int UtEventNotify::AddUtEventPrepareDataShare(const tagQvoPrepareDataShareInfo& info) {
    // The members of the nested display record are put on the same level as the other keys. They
    // appear as plain id, width and height, so a further key of the event must not reuse these
    // names.
    const tagQvoDisplayInfo& display = info.displayInfo;
    return UtSend(Instant("ut_event_sdk_prepare_data_share"), {ConfId(),
                                                               {"bQualityFirst", info.bQualityFirst},
                                                               {"bShareAudio", info.bShareAudio},
                                                               {"bUseSurfaceMode", info.bUseSurfaceMode},
                                                               {"id", display.id},
                                                               {"width", display.width},
                                                               {"height", display.height},
                                                               {"rotation", display.rotation},
                                                               {"densityDPI", display.densityDPI},
                                                               {"foldState", display.foldState},
                                                               {"pickerStyle", info.pickerStyle},
                                                               {"bSelectDisplay", info.bSelectDisplay}});
}

int UtEventNotify::AddUtEventShareCaptureFallback() {
    // The caller does not say which stream is concerned; isAux reflects the share as the context
    // knows it when the fallback is reported.
    return UtSend(Instant("ut_event_sdk_share_capture_fallback"),
                  {ConfId(), {"isAux", Flag(UtContext::Get().Sharing().isAux)}});
}

int UtEventNotify::AddUtEventSharemodeChange(UtText confId, UtText pid, int32_t shareMode) {
    return UtSend(Instant("ut_event_sdk_sharemode_change"),
                  {{"confId", confId}, {"pid", pid}, {"shareMode", shareMode}});
}

// ---- Joining the data conference ----

int UtEventNotify::AddUtEventJoinDataConf(const UtJoinDataConf& join) {
    // One constant serves both branches below, so a timed and an instant join cannot end up under
    // different event names.
    constexpr char kEvent[] = "ut_event_sdk_join_data_conf";
    Event event =
        join.isTimed ? Timed("ut_index_join_data_conf", kEvent, join.reason) : Instant(kEvent, join.reason);
    event.addsConfKeys = true;
    // The addresses and the firewall mode go only with a timed join. An instant join gets an empty
    // field here and so lacks these keys.
    const Field addresses = join.isTimed ? Field(Body({{"sbcAddress", join.sbcAddress},
                                                       {"msAddress", join.msAddress},
                                                       {"firewallMode", join.firewallMode}}))
                                         : Field();
    // IsSuccess() works from join.reason, so reason must hold the result code of the join even
    // when the join succeeded.
    return UtSend(event, {{"confId", join.confId},
                          IsSuccess(join.reason),
                          {"reason", join.reason},
                          {"reasonDesc", join.reasonDesc},
                          ConfMode(),
                          IsWebinar(),
                          AccessType(),
                          {"isSupportSpecialDeviceConfig", join.isSupportSpecialDeviceConfig},
                          {"cpuLevel", join.cpuLevel},
                          addresses});
}

int UtEventNotify::AddUtEventJoinDataConfCtrlConnectStatus(const UtDataConfConnection& connection) {
    // The braces in int32_t{...} reject a narrowing conversion. If connectPort or connectResult
    // became a wider type, this would stop compiling instead of cutting off the value.
    return UtSend(Instant("ut_event_sdk_join_data_conf_ctrl_connect_status"),
                  {{"confId", connection.confId},
                   {"nodeId", connection.nodeId},
                   {"serverIp", connection.serverIp},
                   {"sbcIp", connection.sbcIp},
                   {"connectPort", int32_t{connection.connectPort}},
                   {"connectResult", int32_t{connection.connectResult}},
                   AccessType()});
}

int UtEventNotify::AddUtEventJoinDataConfMspConnected(UtText confId) {
    return UtSend(Instant("ut_event_sdk_join_data_conf_msp_connected"), {{"confId", confId}, AccessType()});
}

// ---- Received shares ----

int UtEventNotify::AddUtEventStartRecvAuxDataShare(UtText confId, const UtReceivedShare& share,
                                                   int32_t shareType) {
    // An application share is reported as this type whatever the caller passed: with isAppShare
    // set and a shareType of 1, the event carries 3. Otherwise shareType goes out unchanged.
    constexpr int32_t kApplication = 3;
    return UtSend(Instant("ut_event_sdk_start_recv_data_share"),
                  {{"confId", confId},
                   Received(share),
                   {"isAux", 1},
                   {"shareType", share.isAppShare ? kApplication : shareType}});
}

// Sends the same event name as AddUtEventStartRecvAuxDataShare, but takes the conference from
// ConfId(), passes shareType on as it is and adds the sharer from the stored record.
int UtEventNotify::AddUtEventStartRecvAuxWbShare(const UtReceivedShare& share, int32_t shareType) {
    return UtSend(Instant("ut_event_sdk_start_recv_data_share"),
                  {ConfId(), Received(share), {"isAux", 1}, {"shareType", shareType}, Sharer()});
}

int UtEventNotify::AddUtEventStopRecvDataShare(UtText confId, const UtReceivedShare& share,
                                               int32_t shareType) {
    // Without this, the next event that calls Sharer() could name the participant of the share
    // that has just ended. The pid in this event comes from the share passed in, so it is not
    // affected.
    ForgetSharer();
    return UtSend(Instant("ut_event_sdk_stop_recv_data_share"),
                  {{"confId", confId}, Received(share), {"shareType", shareType}});
}

int UtEventNotify::AddUtEventRecvShareTimeout(UtText confId, bool inDataConf, UtText sharerPid,
                                              UtText localIp) {
    // The reason is fixed, since this event stands for one outcome. The sharer is named by the
    // caller and not taken from the stored record, which stays as it is because no stop is
    // reported here.
    return UtSend(Instant("ut_event_sdk_recv_share_timeout", SDKERR_TIMEOUT),
                  {{"confId", confId},
                   {"inDataConf", Flag(inDataConf)},
                   {"reasonDesc", "time out"},
                   {"sharerPid", sharerPid},
                   {"localIp", MaskedIp(localIp)},
                   {"isAux", Flag(UtContext::Get().Sharing().isAux)}});
}

// ---- Remote control and annotation ----

int UtEventNotify::AddUtEventRemoteControl(int32_t controlType, UtText confId) {
    // The control type is passed twice: in the position where other events give their reason, and
    // as a field under its own key.
    return UtSend(Instant("ut_event_sdk_remote_control", controlType, confId),
                  {IsWebinar(), {"confId", confId}, {"controlType", controlType}});
}

int UtEventNotify::AddUtEventRequestAnnotation(UtText confId, int32_t result, int32_t type, UtText from,
                                               UtText to) {
    // The result goes into the event itself and not into the list of fields, so there is no
    // separate key for it here.
    return UtSend(Instant("ut_event_sdk_request_annotation", result), {{"confId", confId},
                                                                       Role(),
                                                                       IsWebinar(),
                                                                       ConfServerType(),
                                                                       {"from", from},
                                                                       {"to", to},
                                                                       {"type", type}});
}

// The role comes from the caller's record, unlike in AddUtEventRequestAnnotation, which uses
// Role().
int UtEventNotify::AddUtEventSetAnnotationPermission(const UtAnnotationPermission& permission) {
    return UtSend(Instant("ut_event_sdk_set_annotation_permission"),
                  {{"confId", permission.confId},
                   {"pid", permission.pid},
                   {"permission", permission.permission},
                   {"isSharer", permission.isSharer},
                   {"role", permission.role},
                   {"isConfLevel", permission.isConfLevel}});
}
