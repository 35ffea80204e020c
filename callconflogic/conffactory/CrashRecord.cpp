#include "conffactory/CrashRecord.h"

#include <chrono>
#include <condition_variable>
#include <mutex>
#include <system_error>
#include <thread>
#include <utility>

#include "conffactory/IConfFactory.h"
#include "qvo_utils/private_manager.h"
#include "util/ConstTables.h"
#include "util/Log.h"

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
    const int result = settings.BatchAddConfigCache(entries.data(), static_cast<uint32_t>(entries.size()));
    if (result) LOG(Error) << "the conference cannot be stored for a rejoin after a crash: " << result;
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

/// Writes one record after the other, so that the latest one stays. Its thread runs until the process ends.
class Writer {
public:
    static Writer& Get() {
        static auto& writer = *new Writer;
        return writer;
    }

    void Write(PublicConfParam param) {
        const std::lock_guard lock(m_mutex);
        m_next = std::move(param);
        if (!m_isStarted) Start();
        m_changed.notify_all();
    }
    /// Returns false if the disk does not answer.
    bool WaitUntilWritten() {
        constexpr std::chrono::milliseconds kLimit{500};
        std::unique_lock lock(m_mutex);
        return m_changed.wait_for(lock, kLimit, [this] { return !m_next && !m_isWriting; });
    }

private:
    void Start() {
        try {
            std::thread([this] { Run(); }).detach();
            m_isStarted = true;
        } catch (const std::system_error& error) {
            LOG(Error) << "no thread can be started: " << error.what();
            m_next.reset();
        }
    }

    [[noreturn]] void Run() {
        std::unique_lock lock(m_mutex);
        while (true) {
            m_changed.wait(lock, [this] { return m_next.has_value(); });
            const PublicConfParam param = *std::exchange(m_next, std::nullopt);
            m_isWriting = true;
            lock.unlock();
            WriteCache(param);
            lock.lock();
            m_isWriting = false;
            m_changed.notify_all();
        }
    }

    std::mutex m_mutex;
    std::condition_variable m_changed;
    std::optional<PublicConfParam> m_next;
    bool m_isWriting = false;
    bool m_isStarted = false;
};

}  // namespace

void CrashRecord::Write(PublicConfParam param) {
    Writer::Get().Write(std::move(param));
}

std::optional<PublicConfParam> CrashRecord::Read() {
    return Writer::Get().WaitUntilWritten() ? ReadCache() : std::nullopt;
}

void CrashRecord::WaitUntilWritten() {
    Writer::Get().WaitUntilWritten();
}
