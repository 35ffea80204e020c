#pragma once

#include <chrono>
#include <future>
#include <memory>
#include <optional>
#include <system_error>
#include <thread>
#include <utility>

/// Returns what `look` finds on the disk with the recordings. Nothing if the disk does not answer: a network
/// drive may have gone away, and the meeting must not wait for it. `look` may still run then, so it must own
/// what it needs.
template <class Look>
auto AskDisk(Look look) -> std::optional<decltype(look())> {
    constexpr std::chrono::milliseconds kLimit{500};
    const auto task = std::make_shared<std::packaged_task<decltype(look())()>>(std::move(look));
    auto answer = task->get_future();
    try {
        std::thread([task] { (*task)(); }).detach();
    } catch (const std::system_error&) {  // no thread can be started
        (*task)();
    }
    if (answer.wait_for(kLimit) != std::future_status::ready) return std::nullopt;
    return answer.get();
}
