#include "util/TaskMemory.h"

#include <atomic>
#include <mutex>
#include <new>
#include <utility>

namespace {

// An odd number of cache lines, so that the beginnings of many pieces spread over the whole cache.
constexpr size_t kLine = 64;
constexpr size_t kPieceSize = 5 * kLine;
// The number of free pieces that a thread keeps. Without a limit, a thread that has once sent very many tasks
// would keep all their memory.
constexpr size_t kMostPieces = 1024;
#if defined(__SANITIZE_ADDRESS__)
constexpr bool kIsReused = false;  // so that the sanitizer finds uses of a freed task
#else
constexpr bool kIsReused = true;
#endif

struct Home;

struct alignas(std::max_align_t) Piece {
    Home* home;  // null if the piece comes from malloc
    Piece* next;
};

/// The pieces of one thread.
struct Home {
    Piece* free = nullptr;
    size_t count = 0;
    Home* nextEmpty = nullptr;
    // Pieces that other threads have returned; this thread takes all of them at once.
    alignas(kLine) std::atomic<Piece*> returned{nullptr};
};

std::mutex g_mutex;
// Homes whose threads have ended; other threads may still return pieces to them.
Home* g_emptyHomes = nullptr;

/// Gives the running thread a home. When the thread ends, a later thread gets this home.
class Resident {
public:
    constexpr Resident() = default;
    ~Resident() {
        m_hasLeft = true;
        if (!m_home) return;
        const std::lock_guard lock(g_mutex);
        m_home->nextEmpty = std::exchange(g_emptyHomes, m_home);
        m_home = nullptr;
    }

    Home* GetHome() const { return m_home; }
    Home* MoveIn() {
        if (m_home || m_hasLeft) return m_home;
        const std::lock_guard lock(g_mutex);
        m_home = g_emptyHomes ? std::exchange(g_emptyHomes, g_emptyHomes->nextEmpty) : new Home;
        return m_home;
    }

private:
    Home* m_home = nullptr;
    bool m_hasLeft = false;
};
constinit thread_local Resident t_resident;

Piece* TakeFrom(Home& home) {
    if (!home.free) home.free = home.returned.exchange(nullptr, std::memory_order_acquire);
    if (home.free) return std::exchange(home.free, home.free->next);
    if (home.count == kMostPieces) return nullptr;
    ++home.count;
    return new (::operator new(kPieceSize, std::align_val_t(kLine))) Piece{&home, nullptr};
}

}  // namespace

void* taskmemory::Allocate(size_t size) {
    Home* home = kIsReused && size <= kPieceSize - sizeof(Piece) ? t_resident.MoveIn() : nullptr;
    Piece* piece = home ? TakeFrom(*home) : nullptr;
    if (!piece) piece = new (::operator new(sizeof(Piece) + size)) Piece{nullptr, nullptr};
    return piece + 1;
}

void taskmemory::Free(void* memory) {
    Piece* piece = static_cast<Piece*>(memory) - 1;
    Home* home = piece->home;
    if (!home) return ::operator delete(piece);
    if (home == t_resident.GetHome()) {
        piece->next = std::exchange(home->free, piece);
        return;
    }
    piece->next = home->returned.load(std::memory_order_relaxed);
    while (!home->returned.compare_exchange_weak(piece->next, piece, std::memory_order_release,
                                                 std::memory_order_relaxed)) {
    }
}
