#pragma once

#include <chrono>
#include <functional>
#include <future>
#include <memory>
#include <optional>
#include <system_error>
#include <thread>
#include <utility>

inline void RunOnNewThread(std::function<void()> task) {
    try {
        std::thread(task).detach();
    } catch (const std::system_error&) {  // no thread can be started
        task();
    }
}

/// How long the logic thread waits for a disk.
inline constexpr std::chrono::milliseconds kDiskAnswerLimit{500};

/// Returns what `look` finds on a disk. Nothing if the disk does not answer: a network drive may have gone
/// away, and the meeting must not wait for it. `look` may still run then, so it must own what it needs.
/// `run` starts it on another thread.
template <class Look>
auto AskDisk(Look look, void (*run)(std::function<void()>) = &RunOnNewThread,
             std::chrono::milliseconds limit = kDiskAnswerLimit) -> std::optional<decltype(look())> {
    const auto task = std::make_shared<std::packaged_task<decltype(look())()>>(std::move(look));
    auto answer = task->get_future();
    run([task] { (*task)(); });
    if (answer.wait_for(limit) != std::future_status::ready) return std::nullopt;
    return answer.get();
}
