/*
 * Puts the user and Anna into conference "123" and lets a test act for either of them and look at
 * the result from several sides. Heard() tells what reached the application, Asked() and DataOf()
 * what the engine was asked, and IsSeenSharing() what the servers list. Heard() and Asked() return
 * only what is new, so a test calls them once before the step it examines to drop older entries.
 * Asked() remembers its place in the world's list of requests, so a test that uses it must not
 * clear that list.
 */
#pragma once

#include <set>

#include "join/joining_user.h"
#include "nmx_sdk/aux_calls.h"
#include "nmx_sdk/aux_messages.h"
#include "nmx_sdk/share.h"
#include "nmxadaptor/NMXAdaptor.h"
#include "people/ParticipantUserHelper.h"
#include "qvo/capi/data.h"
#include "qvo/sdk/quality_records.h"
#include "qvo/sdk/share_records.h"
#include "qvo/service/conf_ctrl.h"
#include "qvo/service/service.h"
#include "sharing/AuxDataConfMang.h"
#include "sim/nmx.h"

/// The user is in a conference that shares over the engine, together with Anna.
class SharingUser : public JoiningUser {
protected:
    // The order matters: the network loses its delay first, then the conference is created, Anna
    // joins it, and the user enters last and finds her there.
    explicit SharingUser(bool hasRtcEngine = false) : JoiningUser(hasRtcEngine) {
        world.SetNetwork({.delay = std::chrono::milliseconds(0)});
        conf.emplace(world.AddConference({.id = "123", .sharesOverEngine = true}));
        anna.emplace(conf->Join("Anna"));
        Enter();
    }

    void Enter() {
        Join("123");
        Heard();
        Asked();
    }

    static AuxDataConfMang& share() { return AuxDataConfMang::GetInstance(); }
    template <class F>
    auto Share(F f) {
        // Settles first, so that f meets a state in which earlier events have been handled. The
        // plain auto return type gives the caller a copy, even if f returns a reference.
        sim::Settle();
        return OnLogic([&] { return f(share()); });
    }

    /// Two computers with the same names have the same userId at first.
    static void WaitForTwoUserIds() {
        for (int i = 0; i < 12; ++i) {
            sim::Clock::Advance(std::chrono::seconds(1));
            sim::Settle();
        }
    }

    /// What the application was told of shares since the last call.
    std::vector<std::string> Heard() {
        sim::Settle();
        std::vector<std::string> told = application.Heard();
        // A report stays if it contains a word of the first group and none of the second.
        // "OnDataShareStopNotify" stays, while "OnScreenDataChangedNotify 1 2" goes. The search is
        // case-sensitive and covers the arguments too.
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

    /// What the engine was asked about shares since the last call: the operation with its arguments, or
    /// "call" with the number of a function of the auxiliary stream.
    std::vector<std::string> Asked() {
        static const std::set<std::string> kOperations{
            "sendAuxData",         "startScreenShareAux",        "stopScreenShareAux",
            "startCameraShareAux", "StartCastShareParam",        "startWbShareAux",
            "stopWbShareAux",      "startIndependentAnnotation", "stopIndependentAnnotation",
            "remoteControlAction", "enableAudioShare",           "setShareComputerSound",
            "setupAllRemoteAux",   "muteAllRemoteAux",
        };
        sim::Settle();
        const std::vector<sim::Call> calls = world.Calls();
        std::vector<std::string> asked;
        // The index also moves past requests that are not in the set. If 10 requests were read
        // before and there are 13 now, entries 10 to 12 are looked at.
        for (; m_asked < calls.size(); ++m_asked) {
            const sim::Call& call = calls[m_asked];
            if (!kOperations.contains(call.operation)) continue;
            std::string& text = asked.emplace_back(call.operation);
            if (text == "sendAuxData") {
                // Only the function's number is kept, so call.args must not be empty here. The
                // data itself can be read with DataOf().
                text = "call " + call.args[0];
            } else {
                for (const std::string& arg : call.args) text += ' ' + arg;
            }
        }
        return asked;
    }
    /// The data that came with the last call of an operation, or of a function of the auxiliary stream.
    template <class Record>
    Record DataOf(const std::string& operation) {
        sim::Settle();
        const auto call = world.LastCall(operation);
        // Without such a request the result is an empty record, so a test that expects zeros
        // cannot tell this from a request with zeros.
        return call ? call->As<Record>() : Record{};
    }
    template <class Record>
    Record DataOf(sorvik::nmx::AuxNativeSdkFunc function) {
        sim::Settle();
        Record record{};
        // Goes through all requests without stopping, so the last one for this function wins. The
        // function is compared as decimal text.
        for (const sim::Call& call : world.Calls("sendAuxData")) {
            if (call.args[0] == std::to_string(function)) record = call.As<Record>();
        }
        return record;
    }

    // The id is looked up at each call and not stored, since a userId can change after joining.
    static uint32_t UserId(const sim::Participant& person) {
        return OnLogic(
            [&] { return ParticipantUserHelper::GetInstance().GetUserIdByRtcUserId(person.RtcUserId()); });
    }
    uint32_t AnnaId() { return UserId(*anna); }
    uint32_t SelfId() { return UserId(conf->User()); }
    static uint64_t NumberOf(const sim::Participant& person) {
        return OnLogic([&] { return NMXAdaptor::GetUserNoByUserId(person.RtcUserId()); });
    }

    static std::string Text(const std::string& method, uint32_t value) {
        return method + ' ' + std::to_string(value);
    }
    static std::string Text(const std::string& method, uint32_t value1, uint32_t value2) {
        return Text(method, value1) + ' ' + std::to_string(value2);
    }

    // ---- What the user does ----

    void StartScreen(QvoWindowHandle window = 0) {
        EXPECT_EQ(qvo_conf_start_multi_screen_share(window, 1, 0, 0), 0);
    }
    /// Returns when the other participants see the share.
    void ShareScreen(QvoWindowHandle window = 0) {
        StartScreen(window);
        Heard();
        Asked();
    }

    struct Wish {
        uint32_t userId;
        QVOSDK::tagWatchType watchType;
    };
    // Each call passes a new list that holds just these wishes, so a test that wants to watch two
    // shares must name both in one call.
    static void Watch(const std::vector<Wish>& wishes) {
        QVOSDK::QvoListImpl<QVOSDK::tagGeneralWatchItemParam> items;
        for (const Wish& wish : wishes) {
            QVOSDK::tagGeneralWatchItemParam item{};
            item.userId = wish.userId;
            item.watchType = wish.watchType;
            item.render = 1;
            items.push_back(&item);
        }
        qvoconflogic::ConfServiceMgr::GetConfService()->GetConfCtrl()->GeneralWatch(&items);
    }
    /// Anna shares, and the user watches the share.
    void WatchAnna() {
        anna->StartShare();
        // The library must know of Anna's share before the user asks to watch it.
        sim::Settle();
        Watch({{AnnaId(), QVOSDK::WATCH_AUX_SHARE}});
        Heard();
        Asked();
    }

    /// Whether the servers list the user as sharing.
    bool IsSeenSharing() {
        // Settles first, because the servers learn of a start or stop only after the library has
        // handled it.
        sim::Settle();
        return conf->User().Get(&tagCONFCTRL_S_PARTICIPANT::isSharing) != 0;
    }

    std::optional<sim::Conference> conf;
    std::optional<sim::Participant> anna;

private:
    // The number of requests that Asked() has already looked at. It only grows.
    size_t m_asked = 0;
};
