#include <algorithm>
#include <cstdlib>
#include <cstring>
#include <mutex>
#include <unordered_map>
#include <vector>

#include "oko_confctrl/confctrl.h"
#include "sim/activity.h"
#include "sim/confctrl.h"

namespace {

/// The library's connection upwards: who hears its events, and the thread that raises them.
struct Notifier {
    std::mutex mutex;
    OkoConfctrlNotify entry = nullptr;
    std::unique_ptr<sim::EventThread> thread;
};

Notifier& GetNotifier() {
    static auto* notifier = new Notifier;
    return *notifier;
}

/// What raised events point to, until it is given back. A record is searched for the addresses of these
/// arrays, and so are the arrays for further ones: no event needs a function of its own.
class InnerMemory {
public:
    static InnerMemory& Get() {
        static auto* memory = new InnerMemory;
        return *memory;
    }

    void* Allocate(size_t size) {
        void* array = std::calloc(1, std::max<size_t>(size, 1));
        std::lock_guard lock(m_mutex);
        m_sizes.emplace(array, size);
        return array;
    }

    /// An event's records are all of one size; should they differ, only the common part is searched.
    void RememberRecord(uint32_t event, size_t size) {
        std::lock_guard lock(m_mutex);
        const auto [record, isNew] = m_recordSizes.emplace(event, size);
        if (!isNew) record->second = std::min(record->second, size);
    }

    void Release(uint32_t event, const void* record) {
        std::lock_guard lock(m_mutex);
        const auto size = m_recordSizes.find(event);
        if (size != m_recordSizes.end() && !m_sizes.empty()) ReleaseInside(record, size->second);
    }

    size_t Count() {
        std::lock_guard lock(m_mutex);
        return m_sizes.size();
    }

private:
    void ReleaseInside(const void* bytes, size_t size) {
        for (size_t at = 0; at + sizeof(void*) <= size; at += alignof(void*)) {
            void* address = nullptr;
            std::memcpy(&address, static_cast<const char*>(bytes) + at, sizeof address);
            if (const auto array = m_sizes.extract(address)) {
                ReleaseInside(address, array.mapped());
                std::free(address);
            }
        }
    }

    std::mutex m_mutex;
    std::unordered_map<void*, size_t> m_sizes;
    std::unordered_map<uint32_t, size_t> m_recordSizes;
};

}  // namespace

int oko_confctrl_init() {
    Notifier& notifier = GetNotifier();
    std::lock_guard lock(notifier.mutex);
    if (!notifier.thread) notifier.thread = std::make_unique<sim::EventThread>("confctrl");
    return 0;
}

int oko_confctrl_uninit() {
    Notifier& notifier = GetNotifier();
    std::unique_ptr<sim::EventThread> thread;
    {
        std::lock_guard lock(notifier.mutex);
        thread = std::move(notifier.thread);
        notifier.entry = nullptr;
    }
    return 0;  // and the thread ends here, without the lock
}

void oko_confctrl_register_process_notifiy(OkoConfctrlNotify entry) {
    Notifier& notifier = GetNotifier();
    std::lock_guard lock(notifier.mutex);
    notifier.entry = entry;
}

void oko_confctrl_free_msg_inner_mem(uint32_t event, void* record) {
    if (record) InnerMemory::Get().Release(event, record);
}

namespace sim {

void RaiseConfctrlEvent(uint32_t event, uint32_t param1, uint32_t param2, const void* record,
                        uint32_t length) {
    const auto* bytes = static_cast<const char*>(record);
    std::vector<char> copy(bytes, bytes + (record ? length : 0));
    if (!copy.empty()) InnerMemory::Get().RememberRecord(event, copy.size());
    Notifier& notifier = GetNotifier();
    std::lock_guard lock(notifier.mutex);
    if (!notifier.thread) return oko_confctrl_free_msg_inner_mem(event, copy.data());
    notifier.thread->Post([=, copy = std::move(copy)]() mutable {
        OkoConfctrlNotify entry = nullptr;
        {
            Notifier& current = GetNotifier();
            std::lock_guard entryLock(current.mutex);
            entry = current.entry;
        }
        void* data = copy.empty() ? nullptr : copy.data();
        entry ? entry(event, param1, param2, data, copy.size())
              : oko_confctrl_free_msg_inner_mem(event, data);
    });
}

void* NewInnerBytes(size_t size) {
    return InnerMemory::Get().Allocate(size);
}
size_t InnerMemoryInUse() {
    return InnerMemory::Get().Count();
}

}  // namespace sim
