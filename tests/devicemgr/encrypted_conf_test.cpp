// What an engine sends and plays in a conference that is encrypted from end to end.

#include "devicemgr/devices_in_meetings.h"
#include "people/CurrentStay.h"
#include "support/crypt_library.h"
#include "support/packets.h"
#include "util/Copy.h"

namespace {

constexpr const char* kInClear = "ab";
constexpr const char* kDropped = "";

struct Encryptor : QVOSDK::IQvoPrivateE2EENotifyCallback {
    void OnE2EEAudioEncryptNotify(QVOSDK::tagMediaFrameBuffer* packet) override { Turn(*packet); }
    void OnE2EEAudioDecryptNotify(QVOSDK::tagMediaFrameBuffer* packet) override { Turn(*packet); }
    // Flipping the lowest bit is its own inverse, so one function serves both directions. It works
    // in place and keeps the length: "ab", 0x61 0x62, becomes 0x60 0x63, "`c".
    static void Turn(QVOSDK::tagMediaFrameBuffer& packet) {
        for (uint32_t i = 0; i < packet.dataSize; ++i) packet.data[i] ^= 1;
    }
};

// Writes to a separate buffer, as std::reverse_copy needs ranges that do not overlap, and reports
// the length itself. "ab" becomes "ba", and a second pass restores it.
uint32_t Reverse(char* input, int size, char* output, int* outputSize) {
    std::reverse_copy(input, input + size, output);
    *outputSize = size;
    return 0;
}

class EncryptedConf : public DevicesInMeetings {
protected:
    EncryptedConf() { Devices().SetPrivateE2EENotifyCallback(nullptr); }
    // The encryptor is a member and is destroyed after this body, so the pointer to it has to be
    // withdrawn first. Withdrawing it in the constructor too gives each test the same start.
    ~EncryptedConf() override { Devices().SetPrivateE2EENotifyCallback(nullptr); }

    void EnterEncrypted() {
        Join(world.AddConference({.isEncrypted = true}).Id());
        ASSERT_THAT(Outcomes(), testing::ElementsAre("OnJoinConfSuccess"));
        ASSERT_EQ(Last("registerPacketFrameObserver"), "1");
    }
    static tagSDKERR UseLibrary(uint32_t enable) {
        QVOSDK::tagE2EEConfig config{.enable = enable};
        CopyText(config.libName, CryptLibrary());
        CopyText(config.audioEncrtptFuncName, "Encrypt");
        CopyText(config.audioDecrtptFuncName, "Decrypt");
        CopyText(config.videoEncrtptFuncName, "Encrypt");
        CopyText(config.videoDecrtptFuncName, "Decrypt");
        return Devices().SetE2EEConfig(&config);
    }

    Encryptor encryptor;
};

/// If its packets were dropped, the user would neither hear the participants nor be heard, without any
/// report.
TEST_F(EncryptedConf, IsOpenToAnApplicationThatDoesNotEncrypt) {
    EnterEncrypted();
    for (const auto method : {&PacketObserver::onSendAudioPacket, &PacketObserver::onRecvAudioPacket,
                              &PacketObserver::onSendVideoPacket, &PacketObserver::onRecvVideoPacket}) {
        EXPECT_EQ(Pass(100, method), kInClear);
    }
}

/// Otherwise the network between the user and the media server could listen.
TEST_F(EncryptedConf, IsEncryptedByTheTransportUnlessTheApplicationEncrypts) {
    // The object must be set before the request: EnableE2EE(1) without functions is refused, as
    // the row "refused" expects.
    const auto useObject = [this] {
        Devices().SetPrivateE2EENotifyCallback(&encryptor);
        return int(Devices().EnableE2EE(1));
    };
    struct Case {
        const char* name;
        std::function<int()> begin;
        bool isAccepted;
        // True only if a request was accepted and its functions are still there. The transport
        // then leaves the encryption to the application and enableSrtp is "0"; in the other rows
        // it is "1".
        bool isLeftToApplication;
    } const cases[] = {
        {"never asked", [] { return 0; }, true, false},
        {"object without a request",
         [this] {
             Devices().SetPrivateE2EENotifyCallback(&encryptor);
             return 0;
         },
         true, false},
        {"refused", [] { return int(Devices().EnableE2EE(1)); }, false, false},
        {"object", useObject, true, true},
        {"object that is gone",
         [&] {
             const int result = useObject();
             Devices().SetPrivateE2EENotifyCallback(nullptr);
             return result;
         },
         true, false},
        {"library", [] { return int(UseLibrary(1)); }, true, true},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        EXPECT_EQ(c.begin() == 0, c.isAccepted);
        EnterEncrypted();
        const std::string transport = c.isLeftToApplication ? "0" : "1";
        EXPECT_EQ(Last("enableSrtp"), transport);
        // The record is emptied so that the value checked after the break comes from the rejoin
        // and not from the first entry.
        world.ClearCalls();
        OnLogic([] { CurrentRejoin().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
        OutcomesAfter(std::chrono::seconds(10));
        EXPECT_EQ(Last("enableSrtp"), transport) << "after a break";
        Leave();
        Devices().SetPrivateE2EENotifyCallback(nullptr);
        EXPECT_EQ(Devices().EnableE2EE(0), SDKERR_SUCCESS);
        EXPECT_EQ(Last("enableSrtp"), "1") << "the engine may still be leaving the room";
    }
}

TEST_F(EncryptedConf, SendsNothingInClearOnceTheApplicationEncrypts) {
    // The callback object, the chip and the library each turn "ab" into a different text, so the
    // result shows whose function has run. A null end or removeFunctions means that the way has no
    // such step, and the loop passes over it.
    struct Case {
        const char* name;
        std::function<int()> begin;
        std::function<int()> end;
        std::function<void()> removeFunctions;
        const char* encrypted;
    } const cases[] = {
        {"callback object",
         [this] {
             Devices().SetPrivateE2EENotifyCallback(&encryptor);
             return int(Devices().EnableE2EE(1));
         },
         [] { return int(Devices().EnableE2EE(0)); }, [] { Devices().SetPrivateE2EENotifyCallback(nullptr); },
         "`c"},
        {"callback object alone",
         [this] {
             Devices().SetPrivateE2EENotifyCallback(&encryptor);
             return 0;
         },
         nullptr, [] { Devices().SetPrivateE2EENotifyCallback(nullptr); }, "`c"},
        {"chip",
         [] {
             qvo_set_voip_encrypt_decrypt_function(&Reverse, &Reverse);
             return qvo_switch_audio_chip_encrypt(1);
         },
         [] { return qvo_switch_audio_chip_encrypt(0); },
         [] { qvo_set_voip_encrypt_decrypt_function(nullptr, nullptr); }, "ba"},
        {"library", [] { return int(UseLibrary(1)); }, [] { return int(UseLibrary(0)); }, nullptr, ";8"},
    };
    for (const Case& c : cases) {
        for (const bool isBegunInside : {false, true}) {
            SCOPED_TRACE(c.name + std::string(isBegunInside ? ", begun inside" : ""));
            if (!isBegunInside) {
                EXPECT_EQ(c.begin(), 0);
            }
            EnterEncrypted();
            if (isBegunInside) {
                EXPECT_EQ(c.begin(), 0);
            }
            EXPECT_EQ(Pass(100), c.encrypted);
            if (c.end) {
                // Ending is refused during the conference, and the packets after the refusal must
                // still be encrypted.
                EXPECT_EQ(c.end(), SDKERR_FAILED) << "the others rely on it";
            }
            EXPECT_EQ(Pass(100), c.encrypted);
            if (c.removeFunctions) {
                c.removeFunctions();
                // With the functions gone, packets are dropped and not sent in clear, since the
                // application has begun to encrypt in this conference. Asking again cannot help
                // without a function and must not let clear packets through.
                EXPECT_EQ(Pass(100), kDropped);
                EXPECT_NE(Devices().EnableE2EE(1), SDKERR_SUCCESS) << "there is no function";
                EXPECT_EQ(Pass(100), kDropped) << "a refusal changes nothing";
            }
            Leave();
            if (c.end) {
                EXPECT_EQ(c.end(), SDKERR_SUCCESS);
            }

            // The rule against clear packets ends with the conference. In a new one, with the
            // encryption ended or its functions removed, packets pass unchanged again.
            EnterEncrypted();
            EXPECT_EQ(Pass(100), kInClear) << "the application does not encrypt any more";
            Leave();
        }
    }
}

}  // namespace
