/*
 * Queues copies of raised events for the registered callback and keeps track of the heap arrays
 * that their records point to. Raising an event remembers the record's size under the event
 * number; the receiver later hands the record back, and that size tells how far to search it for
 * arrays to free. Without a thread or a callback, the arrays are freed instead of delivered. The
 * Notifier's mutex may be held while InnerMemory takes its own, never the reverse.
 */
#include <algorithm>
#include <atomic>
#include <cstdlib>
#include <cstring>
#include <mutex>
#include <unordered_map>
#include <vector>

#include "confctrl/events.h"
#include "confctrl/request.h"
#include "oko_confctrl/confctrl.h"
#include "sim/activity.h"
#include "sim/confctrl.h"

namespace {

/// The function that receives the library's events, and the thread that raises them.
struct Notifier {
    std::mutex mutex;
    OkoConfctrlNotify callback = nullptr;
    std::unique_ptr<sim::EventThread> thread;
};

// Never destroyed, so threads still running at process exit can use it.
Notifier& GetNotifier() {
    static auto* notifier = new Notifier;
    return *notifier;
}

/// The arrays that raised events point to, until they are given back. To find the arrays of an event, its
/// record is searched for their addresses, and each array is searched for further ones. So no event needs a
/// function of its own.
class InnerMemory {
public:
    static InnerMemory& Get() {
        static auto* memory = new InnerMemory;
        return *memory;
    }

    // Zeroed bytes match no array in a search before they are filled in. Size 0 still gets one
    // byte, so the array has an address of its own.
    void* Allocate(size_t size) {
        void* array = std::calloc(1, std::max<size_t>(size, 1));
        std::lock_guard lock(m_mutex);
        AddArray(array, size);
        return array;
    }

    // Changes the record in place, so it must be a bytewise copy already. Without arrays of its
    // own, it would lose them when the original is released.
    void Copy(void* record, size_t size) {
        std::lock_guard lock(m_mutex);
        CopyInside(record, size);
    }

    /// All records of an event should have the same size. If they do not, only the common part is searched.
    void RememberRecord(uint32_t event, size_t size) {
        // With sizes 40 and then 32, 32 stays: a release gets no length and must not read past the
        // shorter record.
        std::lock_guard lock(m_mutex);
        const auto [record, isNew] = m_recordSizes.emplace(event, size);
        if (!isNew) record->second = std::min(record->second, size);
    }

    void Release(uint32_t event, const void* record) {
        if (m_isEmpty.load(std::memory_order_relaxed)) return;  // most events point to nothing
        std::lock_guard lock(m_mutex);
        const auto size = m_recordSizes.find(event);
        if (size != m_recordSizes.end() && !m_arraySizes.empty()) ReleaseInside(record, size->second);
    }

    void Release(const void* record, size_t size) {
        std::lock_guard lock(m_mutex);
        ReleaseInside(record, size);
    }

    size_t Count() {
        std::lock_guard lock(m_mutex);
        return m_arraySizes.size();
    }

private:
    void AddArray(void* array, size_t size) {
        m_arraySizes.emplace(array, size);
        m_isEmpty.store(false, std::memory_order_relaxed);
        m_lowest = std::min(m_lowest, reinterpret_cast<uintptr_t>(array));
        m_highest = std::max(m_highest, reinterpret_cast<uintptr_t>(array));
    }

    /// Calls `found` for each place in the bytes that contains an array's address.
    template <class Found>
    void Search(const void* bytes, size_t size, Found found) {
        // With 8-byte pointers, a record of 20 bytes is read at offsets 0 and 8; the last 4 bytes
        // cannot hold a pointer. Only the start address of an array matches, not a place inside
        // it.
        for (size_t offset = 0; offset + sizeof(void*) <= size; offset += alignof(void*)) {
            uintptr_t address = 0;
            std::memcpy(&address, static_cast<const char*>(bytes) + offset, sizeof address);
            // A long list consists mostly of texts and numbers, which are far outside of this range.
            if (address < m_lowest || address > m_highest) continue;
            const auto array = m_arraySizes.find(reinterpret_cast<void*>(address));
            if (array != m_arraySizes.end()) found(offset, array);
        }
    }

    void ReleaseInside(const void* bytes, size_t size) {
        Search(bytes, size, [this](size_t, auto knownArray) {
            // Taken out of the map first, so an array that is pointed to twice, or points to
            // itself, is freed once. Inner arrays are found through its bytes and so go before it.
            const auto array = m_arraySizes.extract(knownArray);
            ReleaseInside(array.key(), array.mapped());
            std::free(array.key());
        });
        m_isEmpty.store(m_arraySizes.empty(), std::memory_order_relaxed);
    }

    void CopyInside(void* bytes, size_t size) {
        Search(bytes, size, [&](size_t offset, auto knownArray) {
            const auto [array, length] = *knownArray;
            void* copy = std::malloc(std::max<size_t>(length, 1));
            std::memcpy(copy, array, length);
            AddArray(copy, length);
            std::memcpy(static_cast<char*>(bytes) + offset, &copy, sizeof copy);
            // The copied bytes still hold the addresses of the original inner arrays. An array
            // that is pointed to twice gets two copies.
            CopyInside(copy, length);
        });
    }

    std::mutex m_mutex;
    std::atomic<bool> m_isEmpty{true};
    // Starts reversed, so no address is in range before the first array. Releases do not narrow
    // it.
    uintptr_t m_lowest = UINTPTR_MAX;
    uintptr_t m_highest = 0;
    std::unordered_map<void*, size_t> m_arraySizes;
    std::unordered_map<uint32_t, size_t> m_recordSizes;
};

}  // namespace

int oko_confctrl_init() {
    if (const int refusal = sim::NoteCall("init").refusal) return refusal;
    confctrl::ConnectToWorld();
    Notifier& notifier = GetNotifier();
    std::lock_guard lock(notifier.mutex);
    if (!notifier.thread) notifier.thread = std::make_unique<sim::EventThread>("confctrl");
    return 0;
}

int oko_confctrl_uninit() {
    confctrl::CheckHandles();
    confctrl::ForgetMissed();
    Notifier& notifier = GetNotifier();
    std::unique_ptr<sim::EventThread> thread;
    {
        std::lock_guard lock(notifier.mutex);
        // Queued work locks this mutex to read the callback, so the thread must not be ended under
        // it.
        thread = std::move(notifier.thread);
        notifier.callback = nullptr;
    }
    return 0;  // the thread ends after this line, without the lock
}

void oko_confctrl_register_process_notifiy(OkoConfctrlNotify callback) {
    Notifier& notifier = GetNotifier();
    std::lock_guard lock(notifier.mutex);
    notifier.callback = callback;
}

// The event number must be the one raised, since it selects the size to search. The record itself
// is not freed.
void oko_confctrl_free_msg_inner_mem(uint32_t event, void* record) {
    if (record) InnerMemory::Get().Release(event, record);
}

namespace confctrl {

bool Post(std::function<void()> work) {
    Notifier& notifier = GetNotifier();
    std::lock_guard lock(notifier.mutex);
    if (notifier.thread) notifier.thread->Post(std::move(work));
    return notifier.thread != nullptr;
}

void CopyInnerMemory(void* record, size_t size) {
    InnerMemory::Get().Copy(record, size);
}
void ReleaseInnerMemory(const void* record, size_t size) {
    InnerMemory::Get().Release(record, size);
}

}  // namespace confctrl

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
        // Read at delivery, so a change also reaches events already queued. The lock ends before
        // the call, so the callback may use functions that take it.
        OkoConfctrlNotify callback = nullptr;
        {
            Notifier& current = GetNotifier();
            std::lock_guard callbackLock(current.mutex);
            callback = current.callback;
        }
        void* data = copy.empty() ? nullptr : copy.data();
        callback ? callback(event, param1, param2, data, copy.size())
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
