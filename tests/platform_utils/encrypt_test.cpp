/*
 * Checks that secrets survive encryption and decryption, that changed texts are refused, and how
 * the key file is handled. The key belongs to the current user data folder, so tests switch that
 * path to change the key or to have it read again. Encrypt and Decrypt wrap the manager's two
 * methods, and Decrypt also checks that the buffer is emptied on failure.
 */
#include <gmock/gmock.h>
#include <sys/stat.h>

#include <filesystem>
#include <fstream>
#include <set>
#include <thread>

#include "qvo_utils/common_util.h"
#include "qvo_utils/private_manager.h"
#include "qvo_utils/public_util.h"
#include "support/temp_folder.h"

namespace {

using commonutil::CommonUtil;

constexpr size_t kFieldSize = 192;

std::string Encrypt(std::string_view secret) {
    return commonutil::CommonUtilPrivateManager::getInst().EncryptThenBase64Encode(secret);
}

/// The text in the field afterwards, or "(failed)".
std::string Decrypt(std::string_view stored) {
    char secret[kFieldSize] = "old";
    const bool isGiven = commonutil::CommonUtilPrivateManager::getInst().Base64DecodeThenDecrypt(
        stored, secret, sizeof secret);
    EXPECT_TRUE(isGiven || *secret == '\0');
    return isGiven ? secret : "(failed)";
}

TEST(Encrypt, DecryptsWhatItHasEncrypted) {
    // Padded Base64 turns 3 bytes into 4 characters, so a field of 192 with its zero holds at most
    // 188 characters, or 141 bytes. With a secret of 113 bytes, 28 are left for what the
    // encryption adds.
    for (const std::string& secret :
         {std::string(), std::string("p"), std::string("p\xC3\xA4ss word"), std::string(113, 'x')}) {
        const std::string stored = Encrypt(secret);
        EXPECT_LT(stored.size(), kFieldSize);
        EXPECT_EQ(Decrypt(stored), secret);
    }
    // 192 characters and the zero do not fit into the buffer, so the secret must be withheld
    // rather than cut off.
    EXPECT_EQ(Decrypt(Encrypt(std::string(kFieldSize, 'x'))), "(failed)");
    // Equal secrets must not be recognizable by equal stored texts.
    EXPECT_NE(Encrypt("same"), Encrypt("same"));
}

TEST(Encrypt, RefusesATextThatWasChanged) {
    const std::string stored = Encrypt("a password");
    for (size_t i = 0; i < stored.size(); ++i) {
        std::string changed = stored;
        changed[i] = changed[i] == 'A' ? 'g' : 'A';  // differs in the first of the six bits
        EXPECT_EQ(Decrypt(changed), "(failed)") << i;
        // Nothing stored means an empty secret and is no failure; each other shortened text is
        // refused.
        EXPECT_EQ(Decrypt(stored.substr(0, i)), i == 0 ? "" : "(failed)") << i;
    }
    // "AAAA" is valid Base64 for three bytes, but not something that Encrypt has made.
    for (const char* text : {"plain", "====", "a===", "????????", "AAAA"})
        EXPECT_EQ(Decrypt(text), "(failed)");
}

TEST(Encrypt, KeyIsReadableByTheUserAlone) {
    const TempFolder own, others;
    CommonUtil::getInst().SetUserDataPath(own.Path());
    const std::string stored = Encrypt("a password");
    struct stat state {};
    EXPECT_EQ(stat((own.Path() + "/secret.key").c_str(), &state), 0);
    EXPECT_EQ(state.st_mode & 0777, 0600U);

    CommonUtil::getInst().SetUserDataPath(others.Path());
    // The other folder has a key of its own. Back in the first folder the old key must be in use
    // again.
    EXPECT_EQ(Decrypt(stored), "(failed)");
    CommonUtil::getInst().SetUserDataPath(own.Path());
    EXPECT_EQ(Decrypt(stored), "a password");
}

TEST(Encrypt, WorksUntilTheProcessEndsWithoutAKeyFile) {
    const TempFolder folder;
    // A folder in the place of the key file keeps it from being read or written, so the key can
    // exist in memory alone.
    std::filesystem::create_directory(folder.Path() + "/secret.key");
    CommonUtil::getInst().SetUserDataPath(folder.Path());
    EXPECT_EQ(Decrypt(Encrypt("a password")), "a password");
}

TEST(Encrypt, ReplacesAKeyFileThatIsTooShort) {
    const TempFolder folder, elsewhere;
    std::ofstream(folder.Path() + "/secret.key") << "short";
    CommonUtil::getInst().SetUserDataPath(folder.Path());
    const std::string stored = Encrypt("a password");
    // Leaving the folder and coming back shows that the new key was stored in place of the short
    // one and not just kept in memory.
    CommonUtil::getInst().SetUserDataPath(elsewhere.Path());
    EXPECT_EQ(Decrypt(stored), "(failed)");
    CommonUtil::getInst().SetUserDataPath(folder.Path());
    EXPECT_EQ(Decrypt(stored), "a password");
}

}  // namespace
