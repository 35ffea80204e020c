#pragma once

#include "confctrl/NMXNotifyImpl.h"
#include "confctrl/ParticipantUserHelper.h"
#include "conffactory/AuxDataConfMang.h"
#include "engine_double.h"
#include "join/joining_user.h"
#include "nmx_sdk/share.h"

/// An application whose user is in a conference that shares over the auxiliary stream, together with Anna.
class SharingUser : public JoiningUser {
protected:
    SharingUser() {
        OnLogic([] { share().ConfigShareMode(1); });
        conf.emplace(world.AddConference({.id = "123"}));
        anna.emplace(conf->Join("Anna"));
        Enter();
    }

    void Enter() {
        Join("123");
        sim::Settle();
        OnLogic([] { share().SetDataConfParam(7); });
        Told();
        engine::Asked();
    }

    static AuxDataConfMang& share() { return AuxDataConfMang::GetInstance(); }
    /// Does something with the sharing facade, as the API does.
    template <class F>
    auto Share(F f) {
        return OnLogic([&] { return f(share()); });
    }

    /// What the application was told of shares since the last call.
    std::vector<std::string> Told() {
        sim::Settle();
        std::vector<std::string> told = application.Heard();
        std::erase_if(told, [](const std::string& text) {
            const bool isWanted = text.find("Share") != text.npos || text.find("Sharing") != text.npos ||
                                  text.find("WhiteBoard") != text.npos || text.find("Anno") != text.npos ||
                                  text.find("KeyFrame") != text.npos;
            const bool isAboutConf =
                text.find("Support") != text.npos || text.find("Permission") != text.npos ||
                text.find("ShareState") != text.npos || text.find("Enable") != text.npos ||
                text.find("ShareMode") != text.npos || text.find("Changed") != text.npos;
            return !isWanted || isAboutConf;
        });
        return told;
    }

    static uint32_t UserId(const sim::Participant& person) {
        return OnLogic(
            [&] { return ParticipantUserHelper::GetInstance().GetUserIdByRtcUserId(person.RtcUserId()); });
    }
    static std::string Text(const std::string& method, uint32_t value) {
        return method + ' ' + std::to_string(value);
    }
    static std::string Text(const std::string& method, uint32_t value1, uint32_t value2) {
        return Text(method, value1) + ' ' + std::to_string(value2);
    }

    // ---- What the engine tells ----
    void EngineSaysShares(const std::string& rtcUserId, bool isSharing, uint64_t timeStamp = 0) {
        sorvik::nmx::tagSRTCAuxInfoItem item{};
        item.kind = isSharing ? 0 : 1;
        item.width = 1920;
        item.height = 1080;
        item.userNo = engine::NumberOf(rtcUserId);
        item.timeStamp = timeStamp;
        rtcUserId.copy(item.userId, sizeof item.userId - 1);
        OnLogic([&] { NMXNotifyImpl::HandleRtcNotifyAuxNotify(sorvik::nmx::SRTC_AUX_LIST, {1, &item, 0}); });
    }
    void EngineSaysStarted(uint32_t error = 0) {
        OnLogic([&] { NMXNotifyImpl::HandleRtcNotifyAuxResult(sorvik::nmx::SRTC_AUX_OWN_START, error); });
    }

    std::optional<sim::Conference> conf;
    std::optional<sim::Participant> anna;
};
