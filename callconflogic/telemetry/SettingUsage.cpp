// Usage events about muting, the audience, and the settings of a conference.

#include "qvo/capi/media_records.h"
#include "telemetry/UtSend.h"
#include "util/Copy.h"

using namespace ut;

namespace {

/// Reports the result of a request about the audience, and so ends its timed event.
int SendAudience(const char* index, const char* event, int32_t result, UtText confId, Field value) {
    return UtSend(Timed(index, event, result),
                  {{"confId", confId}, value, IsSuccess(result), Role(), IsWebinar(), ConfServerType()});
}

Field Allowed(uint32_t isAllow) {
    return {"isAllow", isAllow ? "allow" : "unAllow"};
}

}  // namespace

int UtEventNotify::AddUtEventMuteAttendee(UtText indexName, int32_t result, const UtMute& mute) {
    const tagQvoDeviceInfoNotify& microphones = mute.microphones;
    const uint32_t count = std::min<uint32_t>(microphones.deviceCount, std::size(microphones.devices));
    const uint32_t usedIndex = microphones.curUsingIndex;
    const bool isMobile = IsMobilePlatform();
    const std::string_view name =
        usedIndex < count ? copying::TextOf(microphones.devices[usedIndex].name) : std::string_view();
    constexpr char kEvent[] = "ut_event_sdk_conf_mute_attendee";
    Event event = indexName.empty() ? Instant(kEvent, result) : Timed(indexName, kEvent, result);
    event.addsConfKeys = true;
    return UtSend(event, {{"confId", mute.confId},
                          {"deviceCount", count},
                          {"deviceIndex", isMobile ? 0 : usedIndex},
                          When(mute.isSelf, {"currDevName", isMobile ? "mobile" : name}),
                          {"deviceState", mute.isMute ? "mute" : "unmute"},
                          IsSuccess(result),
                          Role(),
                          IsWebinar(),
                          ConfServerType(),
                          {"errorCode", result},
                          {"number", Masked(mute.number)},
                          {"name", Masked(mute.name)}});
}

int UtEventNotify::FinishUtEventMuteAttendee(int32_t result, const UtMute& mute) {
    return AddUtEventMuteAttendee("ut_index_conf_mute_attendee", result, mute);
}

int UtEventNotify::AddUtEventMuteSelf(int32_t result, const UtMute& mute) {
    return AddUtEventMuteAttendee({}, result, mute);
}

int UtEventNotify::AddUtEventMuteConf(UtMuteTarget target, UtText confId, int32_t isMute, int32_t result,
                                      UtText reason, bool isTimed) {
    const bool isConf = target == UtMuteTarget::Conf;
    const char* name = isConf ? "ut_event_sdk_mute_conf" : "ut_event_sdk_mute_chat";
    Event event = isTimed ? Timed(isConf ? "ut_index_mute_conf" : "ut_index_mute_chat_conf", name, result)
                          : Instant(name, result);
    event.addsConfKeys = true;
    return UtSend(event, {{"isMute", isMute},
                          {"confId", confId},
                          IsSuccess(result),
                          {"reason", reason},
                          Role(),
                          IsWebinar(),
                          ConfServerType()});
}

int UtEventNotify::FinishUtEventAllowAudienceJoin(int32_t result, UtText confId, uint32_t isAllow) {
    return SendAudience("ut_index_allow_audience_join", "ut_event_sdk_allow_audience_join", result, confId,
                        Allowed(isAllow));
}

int UtEventNotify::FinishUtEventAllowAudienceSpeak(int32_t result, UtText confId, uint32_t isAllow) {
    Event event = Timed("ut_index_allow_audience_speak", "ut_event_sdk_allow_audience_speak", result);
    event.addsConfKeys = true;
    return UtSend(
        event,
        {{"confId", confId}, Allowed(isAllow), IsSuccess(result), Role(), IsWebinar(), ConfServerType()});
}

int UtEventNotify::FinishUtEventSetAudienceVideoLayout(int32_t result, UtText confId, uint32_t viewMode) {
    Event event =
        Timed("ut_index_set_audience_video_layout", "ut_event_sdk_set_audience_video_layout", result);
    event.addsConfKeys = true;
    return UtSend(event, {{"confId", confId},
                          {"viewMode", viewMode},
                          IsSuccess(result),
                          Role(),
                          IsWebinar(),
                          ConfServerType()});
}

int UtEventNotify::AddUtEventConfBroadcastMultiPic(UtText confId, int32_t picNum, int32_t picMode,
                                                   int32_t activeIndex) {
    return UtSend(Instant("ut_index_conf_broadcast_multi_pic"), {{"confId", confId},
                                                                 {"picnum", picNum},
                                                                 {"picmode", picMode},
                                                                 {"activeIndex", activeIndex},
                                                                 ConfMode(),
                                                                 IsWebinar()});
}

int UtEventNotify::AddUtEventServerMultipicState(uint32_t state, UtText pid) {
    return UtSend(Instant("ut_event_sdk_server_multipic_state"), {{"state", state}, {"pid", pid}, ConfId()});
}

int UtEventNotify::AddUtEventConfModeTypeChange(UtText confId, int32_t modeType, int32_t preModeType,
                                                UtText watchInfo, int32_t isLocked) {
    return UtSend(Instant("ut_event_sdk_conf_mode_type_change"), {{"confId", confId},
                                                                  {"modeType", modeType},
                                                                  {"preModeType", preModeType},
                                                                  {"watchInfo", watchInfo},
                                                                  {"isLocked", isLocked}});
}

int UtEventNotify::AddUtEventImTypeChange(int32_t oldType, int32_t newType, UtText notifyName) {
    if (oldType == newType) return SDKERR_SUCCESS;
    return UtSend(
        Instant("ut_event_sdk_im_type_change"),
        {ConfId(), {"breakoutId", State().subConfId}, {"imType", newType}, {"notifyName", notifyName}});
}

int UtEventNotify::AddUtEventSetCustomInfo(int32_t result) {
    return UtSend(Instant("ut_event_sdk_set_custom_info"), {ConfId(), {"result", result}});
}

int UtEventNotify::AddUtEventSetForbiddenScreenShots(int32_t setValue, int32_t result) {
    return UtSend(Instant("ut_event_sdk_set_forbidden_screen_shots"),
                  {ConfId(), {"setValue", setValue}, {"result", result}});
}

int UtEventNotify::AddUtEventSetWaterMark(int32_t setValue, int32_t result, int32_t waterMarkType) {
    return UtSend(Instant("ut_event_sdk_set_water_mark"),
                  {ConfId(), {"setValue", setValue}, {"result", result}, {"waterMarkType", waterMarkType}});
}

int UtEventNotify::AddUtEventSetDevicePermission(UtText confId, UtText pid, int32_t permission, int32_t role,
                                                 int32_t isCall) {
    return UtSend(
        Instant("ut_event_sdk_set_device_permission"),
        {{"confId", confId}, {"pid", pid}, {"permission", permission}, {"role", role}, {"isCall", isCall}});
}

int UtEventNotify::AddUtEventSetLanguageChannel(int32_t result, int32_t channelType) {
    return UtSend(Instant("ut_event_sdk_set_language_channel", result),
                  {{"setLanguageChannelType", channelType}, Role()});
}

int UtEventNotify::AddUtEventForbiddenMobileViewShare(UtText confId) {
    const std::string& knownConfId = State().confId;
    return UtSend(Instant("ut_event_sdk_forbidden_mobile_view_share"),
                  {{"confId", knownConfId.empty() ? confId : UtText(knownConfId)}});
}
