/*
 * Checks the ways in which media packets get encrypted: by functions from a library named in the
 * configuration, by functions set for the audio chip, and by the application's own callbacks. Pass
 * sends the text "ab" through a packet observer in a buffer of the given size and returns what
 * comes out, where an empty text means that the packet was dropped. The settings belong to the
 * process and not to a fixture, so the tests switch on what they need, and the order of these
 * calls matters.
 */
#include <gmock/gmock.h>

#include <atomic>
#include <thread>

#include "msgcenter/MsgMainThreadMgr.h"
#include "nmxadaptor/AudioChipEncryptUtil.h"
#include "nmxadaptor/E2EEUtil.h"
#include "nmxadaptor/NMXAdaptor.h"
#include "qvo/capi/init.h"
#include "sim/world.h"
#include "support/crypt_library.h"
#include "support/packets.h"
#include "told/UIDispatcher.h"
#include "util/Copy.h"

namespace {

using QVOSDK::tagE2EEConfig;
using QVOSDK::tagMediaFrameBuffer;

// Names the same pair of functions for audio and video, so a single pair decides the result.
tagE2EEConfig Config(const char* library, const char* encrypt, const char* decrypt) {
    tagE2EEConfig config{};
    config.enable = 1;
    CopyText(config.libName, library);
    CopyText(config.audioEncrtptFuncName, encrypt);
    CopyText(config.audioDecrtptFuncName, decrypt);
    CopyText(config.videoEncrtptFuncName, encrypt);
    CopyText(config.videoDecrtptFuncName, decrypt);
    return config;
}

TEST(E2EE, AcceptsOnlyFunctionsThatPassTheSelfTest) {
    struct Case {
        const char* library;
        const char* encrypt;
        const char* decrypt;
        tagSDKERR result;
    } const cases[] = {{"", "Leave", "Leave", SDKERR_INVALID_ARGUMENT},
                       {"libcrypt_library.so", "Leave", "Leave", SDKERR_INVALID_ARGUMENT},
                       {"/etc/hostname", "Leave", "Leave", SDKERR_INVALID_ARGUMENT},
                       {CryptLibrary(), "Leave", "", SDKERR_INVALID_ARGUMENT},
                       {CryptLibrary(), "Leave", "Missing", SDKERR_INVALID_ARGUMENT},
                       {CryptLibrary(), "Encrypt", "Shorten", SDKERR_E2EE_SELF_TEST},
                       // The first library's functions stay in use, whatever is named later.
                       {CryptLibrary(), "Leave", "Leave", SDKERR_E2EE_SELF_TEST}};
    // The order of the rows matters: Encrypt and Shorten are found and fail the self-test, and the
    // last row gets the same error although it names another pair.
    for (const Case& c : cases) {
        const tagE2EEConfig config = Config(c.library, c.encrypt, c.decrypt);
        EXPECT_EQ(E2EEUtil::SetE2EEConfig(&config), c.result) << c.library << c.encrypt << c.decrypt;
    }
    EXPECT_EQ(E2EEUtil::SetE2EEConfig(nullptr), SDKERR_INVALID_ARGUMENT);
    EXPECT_EQ(E2EEUtil::EnableE2EE(1), SDKERR_INVALID_ARGUMENT) << "there is no function that encrypts";
}

TEST(E2EE, RefusesAFunctionThatReportsTooLargeAFrame) {
    const tagE2EEConfig config = Config(CryptLibrary(), "Overflow", "Leave");
    EXPECT_EQ(E2EEUtil::SetE2EEConfig(&config), SDKERR_E2EE_SELF_TEST);
}

TEST(E2EE, AcceptsAPairOfFunctions) {
    // This pair has to be the first one loaded in the process, because functions found earlier
    // stay in use.
    const tagE2EEConfig config = Config(CryptLibrary(), "Encrypt", "Decrypt");
    EXPECT_EQ(E2EEUtil::SetE2EEConfig(&config), SDKERR_SUCCESS);
}

class ChipEncryption : public testing::Test {
protected:
    // On entry outputSize holds the room in output, on return the length written; any result but 0
    // is a failure. The added '!' shows that the function ran: "ab" needs room for at least 3
    // bytes and becomes "ab!".
    static uint32_t Grow(char* input, int size, char* output, int* outputSize) {
        if (*outputSize <= size) return 1;  // no room
        std::memcpy(output, input, static_cast<size_t>(size));
        output[size] = '!';
        *outputSize = size + 1;
        return 0;
    }
    static uint32_t Fail(char*, int, char*, int*) { return 1; }
    // Reports success with 8 bytes and no terminating zero, so a packet dropped after it was
    // dropped for its content and not for an error.
    static uint32_t Marker(char*, int, char* output, int* size) {
        std::memcpy(output, "xdsndata", 8);
        *size = 8;
        return 0;
    }
};

TEST_F(ChipEncryption, NeverSendsUnencryptedSound) {
    AudioChipEncryptUtil::SetEncDecrFunc(&Grow, &Marker);
    ASSERT_EQ(AudioChipEncryptUtil::EnableChipEncrypt(true), 0u);
    EXPECT_TRUE(AudioChipEncryptUtil::IsEnabled());
    EXPECT_EQ(E2EEUtil::EnableE2EE(1), SDKERR_FAILED) << "the application cannot encrypt while the chip does";

    // 1999 is the largest buffer size that still works; the next line shows 2000 being refused.
    EXPECT_EQ(Pass(1999), "ab!");
    EXPECT_EQ(Pass(2000), "") << "the buffer is larger than the chip accepts";
    EXPECT_EQ(Pass(2), "") << "no room for the result";
    EXPECT_EQ(Pass(100, &PacketObserver::onRecvAudioPacket), "") << "the marker is not sound";
    EXPECT_EQ(Pass(100, &PacketObserver::onSendVideoPacket), "ab") << "the chip encrypts only sound";
    // Replaces the functions while encryption stays on. A failure must give an empty packet, since
    // "ab" would mean that plain sound got out.
    AudioChipEncryptUtil::SetEncDecrFunc(&Fail, &Fail);
    EXPECT_EQ(Pass(100), "");
    EXPECT_EQ(Pass(100, &PacketObserver::onRecvAudioPacket), "") << "forged sound is not played";

    EXPECT_EQ(AudioChipEncryptUtil::EnableChipEncrypt(false), 0u);
    EXPECT_EQ(Pass(100), "ab") << "the application does not want encryption any more";
}

/// Without its functions, the user would neither be heard nor hear anything in an encrypted conference.
TEST_F(ChipEncryption, NeedsBothFunctions) {
    EXPECT_NE(qvo_switch_audio_chip_encrypt(1), 0);
    // One function without the other does not count as a pair, so switching on is still refused.
    qvo_set_voip_encrypt_decrypt_function(&Grow, nullptr);
    EXPECT_NE(qvo_switch_audio_chip_encrypt(1), 0);
    qvo_set_voip_encrypt_decrypt_function(&Grow, &Grow);
    EXPECT_EQ(qvo_switch_audio_chip_encrypt(1), 0);
    EXPECT_EQ(qvo_switch_audio_chip_encrypt(0), 0);
    EXPECT_NE(qvo_switch_audio_chip_encrypt(1), 0) << "switching it off has removed the functions";
}

TEST_F(ChipEncryption, IsOnEvenIfConferenceControlRefuses) {
    // The simulated conference control refuses the next request. Switching on must succeed all the
    // same, and the '!' proves that packets are encrypted.
    sim::World::Get().RefuseNext("enable_chip_encrypt", 1);
    AudioChipEncryptUtil::SetEncDecrFunc(&Grow, &Grow);
    EXPECT_EQ(AudioChipEncryptUtil::EnableChipEncrypt(true), 0u);
    EXPECT_EQ(Pass(100), "ab!");
    AudioChipEncryptUtil::EnableChipEncrypt(false);
}

TEST_F(ChipEncryption, AllowsTheApplicationsEncryptionAfterwards) {
    // Changes the frame in place and keeps its length. Flipping the lowest bit turns 'a' (0x61)
    // into '`' (0x60) and 'b' (0x62) into 'c' (0x63).
    struct : QVOSDK::IQvoPrivateE2EENotifyCallback {
        void OnE2EEAudioEncryptNotify(tagMediaFrameBuffer* frame) override { Turn(*frame); }
        void OnE2EEAudioDecryptNotify(tagMediaFrameBuffer* frame) override { Turn(*frame); }
        static void Turn(tagMediaFrameBuffer& frame) {
            for (uint32_t i = 0; i < frame.dataSize; ++i) frame.data[i] ^= 1;
        }
    } own;
    UIDispatcher::GetInstance().E2EESlot().Set(&own);
    AudioChipEncryptUtil::SetEncDecrFunc(&Grow, &Grow);
    ASSERT_EQ(AudioChipEncryptUtil::EnableChipEncrypt(true), 0u);
    // The chip has to be off before EnableE2EE, which fails while the chip encrypts.
    AudioChipEncryptUtil::EnableChipEncrypt(false);
    ASSERT_EQ(E2EEUtil::EnableE2EE(1), SDKERR_SUCCESS);
    EXPECT_EQ(Pass(100), "`c");

    AudioChipEncryptUtil::EnableChipEncrypt(false);  // the chip was not on, so nothing changes
    EXPECT_EQ(NMXAdaptor::GetE2EEEnable(), 1u);
    // Besides preparing the next check, this removes the pointer to own before own goes out of
    // scope.
    UIDispatcher::GetInstance().E2EESlot().Set(nullptr);
    EXPECT_EQ(Pass(100), "") << "without the application's callbacks, a packet must be dropped";
}

TEST_F(ChipEncryption, CanBeReplacedByTheApplicationsLibrary) {
    const tagE2EEConfig config = Config(CryptLibrary(), "Encrypt", "Decrypt");
    // Setting the configuration is enough here: no EnableE2EE follows, and packets are converted
    // in both directions for sound and video.
    ASSERT_EQ(E2EEUtil::SetE2EEConfig(&config), SDKERR_SUCCESS);
    for (const auto method : {&PacketObserver::onSendAudioPacket, &PacketObserver::onRecvAudioPacket,
                              &PacketObserver::onSendVideoPacket, &PacketObserver::onRecvVideoPacket}) {
        EXPECT_EQ(Pass(100, method), ";8") << "the application's library must convert the packet";
    }
}

TEST_F(ChipEncryption, FunctionsMayCallTheApiWhileTheyAreReplaced) {
    // Static, because a lambda with captures could not be passed as a plain function pointer.
    static std::atomic<bool> isInside{false};
    static std::atomic<bool> mayCall{false};
    qvo_set_voip_encrypt_decrypt_function(
        [](char*, int, char*, int*) -> uint32_t {
            isInside = true;
            while (!mayCall) std::this_thread::yield();
            // Needs the logic thread while another thread is switching encryption off. If that
            // call held the logic thread until this function returned, both would wait for ever.
            RunOnLogic("a waiting call", [] {});
            isInside = false;
            return 1;
        },
        &Grow);
    ASSERT_EQ(qvo_switch_audio_chip_encrypt(1), 0);
    // The packet needs its own thread, since the function stays inside until mayCall is set.
    std::thread media([] { Pass(100); });
    while (!isInside) std::this_thread::yield();
    std::thread caller([] {
        // Must not return before the running function has left; isInside is cleared as its last
        // step before returning.
        qvo_switch_audio_chip_encrypt(0);
        EXPECT_FALSE(isInside) << "the application may unload the function now";
    });
    while (AudioChipEncryptUtil::IsEnabled()) std::this_thread::yield();
    // Set after IsEnabled has turned false, so the function makes its call when switching off is
    // already under way.
    mayCall = true;
    caller.join();
    media.join();
}

TEST_F(ChipEncryption, CanBeSwitchedOffWhileSoundIsSent) {
    AudioChipEncryptUtil::SetEncDecrFunc(&Grow, &Grow);
    ASSERT_EQ(AudioChipEncryptUtil::EnableChipEncrypt(true), 0u);
    std::atomic<int> sent{0};
    std::thread media([&] {
        // Sends until a result differs from "ab!", which happens once encryption is off. Starting
        // out with "ab!" lets the first packet through.
        for (std::string out = "ab!"; out == "ab!"; ++sent) out = Pass(100);
    });
    while (sent < 1000) std::this_thread::yield();
    AudioChipEncryptUtil::EnableChipEncrypt(false);
    media.join();
}

}  // namespace
