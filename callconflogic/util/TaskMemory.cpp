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
constexpr size_t kMaxPieces = 1024;
#if defined(__SANITIZE_ADDRESS__)
constexpr bool kIsReused = false;  // so that the sanitizer finds uses of a freed task
#else
constexpr bool kIsReused = true;
#endif

struct PiecePool;

struct alignas(std::max_align_t) Piece {
    PiecePool* pool;  // null if the piece comes from malloc
    Piece* next;
};

/// The pieces of one thread.
struct PiecePool {
    Piece* free = nullptr;
    size_t count = 0;
    PiecePool* nextUnused = nullptr;
    // Pieces that other threads have returned; this thread takes all of them at once.
    alignas(kLine) std::atomic<Piece*> returned{nullptr};
};

std::mutex g_mutex;
// Pools whose threads have ended. Other threads may still return pieces to them.
PiecePool* g_unusedPools = nullptr;

/// Gives the running thread a pool. When the thread ends, a later thread gets this pool.
class PoolOfThread {
public:
    constexpr PoolOfThread() = default;
    ~PoolOfThread() {
        m_isThreadEnding = true;
        if (!m_pool) return;
        const std::lock_guard lock(g_mutex);
        m_pool->nextUnused = std::exchange(g_unusedPools, m_pool);
        m_pool = nullptr;
    }

    PiecePool* GetPool() const { return m_pool; }
    PiecePool* GetOrTakePool() {
        if (m_pool || m_isThreadEnding) return m_pool;
        const std::lock_guard lock(g_mutex);
        m_pool = g_unusedPools ? std::exchange(g_unusedPools, g_unusedPools->nextUnused) : new PiecePool;
        return m_pool;
    }

private:
    PiecePool* m_pool = nullptr;
    bool m_isThreadEnding = false;
};
constinit thread_local PoolOfThread t_poolOfThread;

Piece* TakeFrom(PiecePool& pool) {
    if (!pool.free) pool.free = pool.returned.exchange(nullptr, std::memory_order_acquire);
    if (pool.free) return std::exchange(pool.free, pool.free->next);
    if (pool.count == kMaxPieces) return nullptr;
    ++pool.count;
    return new (::operator new(kPieceSize, std::align_val_t(kLine))) Piece{&pool, nullptr};
}

}  // namespace

void* taskmemory::Allocate(size_t size) {
    PiecePool* pool =
        kIsReused && size <= kPieceSize - sizeof(Piece) ? t_poolOfThread.GetOrTakePool() : nullptr;
    Piece* piece = pool ? TakeFrom(*pool) : nullptr;
    if (!piece) piece = new (::operator new(sizeof(Piece) + size)) Piece{nullptr, nullptr};
    return piece + 1;
}

void taskmemory::Free(void* memory) {
    Piece* piece = static_cast<Piece*>(memory) - 1;
    PiecePool* pool = piece->pool;
    if (!pool) return ::operator delete(piece);
    if (pool == t_poolOfThread.GetPool()) {
        piece->next = std::exchange(pool->free, piece);
        return;
    }
    piece->next = pool->returned.load(std::memory_order_relaxed);
    while (!pool->returned.compare_exchange_weak(piece->next, piece, std::memory_order_release,
                                                 std::memory_order_relaxed)) {
    }
}
