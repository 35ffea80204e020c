#include <gmock/gmock.h>

#include <atomic>
#include <thread>

#include "msgcenter/UIDispatcher.h"
#include "support/crypt_library.h"
#include "util/AudioChipEncryptUtil.h"
#include "util/Copy.h"
#include "util/E2EEUtil.h"

namespace {

using QVOSDK::tagE2EEConfig;
using QVOSDK::tagMediaFrameBuffer;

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

TEST(E2EE, SwitchesOnOnlyWhatPassesTheTest) {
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
                       // The first library's functions stay, whatever is named now.
                       {CryptLibrary(), "Leave", "Leave", SDKERR_E2EE_SELF_TEST}};
    for (const Case& c : cases) {
        const tagE2EEConfig config = Config(c.library, c.encrypt, c.decrypt);
        EXPECT_EQ(E2EEUtil::SetE2EEConfig(&config), c.result) << c.library << c.encrypt << c.decrypt;
    }
    EXPECT_EQ(E2EEUtil::SetE2EEConfig(nullptr), SDKERR_INVALID_ARGUMENT);
    EXPECT_EQ(E2EEUtil::EnableE2EE(1), SDKERR_INVALID_ARGUMENT) << "nobody could encrypt";
}

TEST(E2EE, RefusesAFrameThatSaysItIsLargerThanItsBuffer) {
    const tagE2EEConfig config = Config(CryptLibrary(), "Overflow", "Leave");
    EXPECT_EQ(E2EEUtil::SetE2EEConfig(&config), SDKERR_E2EE_SELF_TEST);
}

TEST(E2EE, AcceptsAPairOfFunctions) {
    const tagE2EEConfig config = Config(CryptLibrary(), "Encrypt", "Decrypt");
    EXPECT_EQ(E2EEUtil::SetE2EEConfig(&config), SDKERR_SUCCESS);
}

class ChipEncryption : public testing::Test {
protected:
    static uint32_t Grow(char* input, int size, char* output, int* outputSize) {
        std::memcpy(output, input, static_cast<size_t>(size));
        output[size] = '!';
        *outputSize = size + 1;
        return 0;
    }
    static uint32_t Fail(char*, int, char*, int*) { return 1; }
    static uint32_t Marker(char*, int, char* output, int* size) {
        std::memcpy(output, "xdsndata", 8);
        *size = 8;
        return 0;
    }

    /// What goes out for "ab", in a buffer of this size.
    std::string Send(uint32_t bufferSize,
                     void (QVOSDK::IQvoPrivateE2EENotifyCallback::*method)(tagMediaFrameBuffer*) =
                         &QVOSDK::IQvoPrivateE2EENotifyCallback::OnE2EEAudioEncryptNotify) {
        unsigned char data[3000] = "ab";
        tagMediaFrameBuffer frame{data, 2, bufferSize};
        UIDispatcher::GetInstance().E2EESlot().Call(method, &frame);
        return {reinterpret_cast<char*>(data), frame.dataSize};
    }
};

TEST_F(ChipEncryption, NeverLetsAClearFrameOutWhileItIsOn) {
    AudioChipEncryptUtil::SetEncDecrFunc(&Grow, &Marker);
    ASSERT_EQ(AudioChipEncryptUtil::EnableChipEncrypt(true), 0u);
    EXPECT_TRUE(AudioChipEncryptUtil::IsEnabled());
    EXPECT_EQ(E2EEUtil::EnableE2EE(1), SDKERR_FAILED) << "the two exclude each other";

    EXPECT_EQ(Send(1999), "ab!");
    EXPECT_EQ(Send(2000), "") << "more than the chip takes";
    EXPECT_EQ(Send(2), "") << "no room for the result";
    EXPECT_EQ(Send(100, &QVOSDK::IQvoPrivateE2EENotifyCallback::OnE2EEAudioDecryptNotify), "");
    AudioChipEncryptUtil::SetEncDecrFunc(&Fail, &Fail);
    EXPECT_EQ(Send(100), "");
    EXPECT_EQ(Send(100, &QVOSDK::IQvoPrivateE2EENotifyCallback::OnE2EEAudioDecryptNotify), "ab");

    EXPECT_EQ(AudioChipEncryptUtil::EnableChipEncrypt(false), 0u);
    EXPECT_EQ(Send(100), "ab");
}

TEST_F(ChipEncryption, CanBeSwitchedOffUnderLoad) {
    AudioChipEncryptUtil::SetEncDecrFunc(&Grow, &Grow);
    ASSERT_EQ(AudioChipEncryptUtil::EnableChipEncrypt(true), 0u);
    std::atomic<int> sent{0};
    std::thread media([&] {
        for (std::string out = "ab!"; out == "ab!"; ++sent) out = Send(100);
    });
    while (sent < 1000) std::this_thread::yield();
    AudioChipEncryptUtil::EnableChipEncrypt(false);
    media.join();
}

}  // namespace
