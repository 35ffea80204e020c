#include "conffactory/CrashRecord.h"

#include <utility>

#include "conffactory/IConfFactory.h"
#include "qvo_utils/private_manager.h"
#include "util/ConstTables.h"
#include "util/LockedSharedPtr.h"
#include "util/Log.h"
#include "util/UserDisk.h"

using commonutil::CommonUtilPrivateManager;

namespace {

struct CacheRow {
    const char* key;
    std::string PublicConfParam::*text;  // null for the password
};
constexpr CacheRow kCacheRows[] = {
    {tables::kPublicConfParamConfUuid, &PublicConfParam::confUuid},
    {tables::kPublicConfParamConfId, &PublicConfParam::confId},
    {tables::kPublicConfParamConfPwd, nullptr},
    {tables::kPublicConfParamPid, &PublicConfParam::pid},
    {tables::kPublicConfParamTime, &PublicConfParam::time},
    {tables::kPublicConfParamUuid, &PublicConfParam::userUuid},
    {tables::kPublicConfParamThirdUserid, &PublicConfParam::thirdUserId},
    {tables::kPublicConfParamQuickAnonymous, &PublicConfParam::quickAnonymous},
};

void WriteCache(const PublicConfParam& param) {
    auto& settings = CommonUtilPrivateManager::getInst();
    std::vector<commonutil::QvoConfigCache> entries;
    for (const CacheRow& row : kCacheRows) {
        entries.push_back(
            {row.key, row.text ? param.*row.text : settings.EncryptThenBase64Encode(param.confPwd.view())});
    }
    int result = 0;
    const bool isWritten = UserDisk::TryToWrite([&] {
        result = settings.BatchAddConfigCache(entries.data(), static_cast<uint32_t>(entries.size()));
        return result == 0;
    });
    if (!isWritten) LOG(Error) << "the conference cannot be stored for a rejoin after a crash: " << result;
}

SecretText Decrypted(const std::string& stored) {
    struct Buffer {
        char text[192];
    };
    WipedRecord<Buffer> buffer;
    CommonUtilPrivateManager::getInst().Base64DecodeThenDecrypt(stored, buffer->text, sizeof buffer->text);
    return SecretText(buffer->text);
}

std::optional<PublicConfParam> ReadCache() {
    auto& settings = CommonUtilPrivateManager::getInst();
    PublicConfParam param;
    for (const CacheRow& row : kCacheRows) {
        std::string value;
        const bool isFound = settings.queryConfigInfoByKey(row.key, value);
        if (!isFound && &row == kCacheRows) return std::nullopt;
        if (isFound && row.text) param.*row.text = value;
        if (isFound && !row.text) param.confPwd = Decrypted(value);
        if (param.confUuid.empty()) break;  // no conference is stored
    }
    return param;
}

/// The record that is to be written next.
LockedSharedPtr<PublicConfParam>& Next() {
    static auto& next = *new LockedSharedPtr<PublicConfParam>;
    return next;
}

}  // namespace

void CrashRecord::Write(PublicConfParam param) {
    const bool isPosted = Next().Set(std::make_shared<PublicConfParam>(std::move(param))) != nullptr;
    if (!isPosted) UserDisk::Post([] { WriteCache(*Next().Set(nullptr)); });
}

std::optional<PublicConfParam> CrashRecord::Read() {
    return UserDisk::Ask(&ReadCache).value_or(std::nullopt);
}
