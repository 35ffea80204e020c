/*
 * Queues commands for one writing thread and counts the bytes they hold. The taking thread and the
 * callers of WaitUntilIdle wait on the same condition variable, so notify_one could wake the wrong
 * one.
 */
#include "confctrl/record/RecordCommandList.h"

namespace {

constexpr uint64_t kCommandSize = 208;  // besides its data

// A command must give the same size when it comes and when it leaves, or m_memorySize drifts. 480
// samples count as 208 + 960 = 1168 bytes, a control as 0.
uint64_t SizeOf(const RecordCommand& command) {
    if (const auto* sound = std::get_if<RecordAudioFrame>(&command)) {
        return kCommandSize + sound->samples.size() * sizeof(int16_t);
    }
    if (const auto* packet = std::get_if<RecordVideoPacket>(&command))
        return kCommandSize + packet->data.size();
    if (const auto* picture = std::get_if<I420Picture>(&command))
        return kCommandSize + picture->Data().size();
    return 0;
}

}  // namespace

void RecordCommandList::PushBack(RecordCommand command) {
    const std::lock_guard lock(m_mutex);
    m_memorySize += SizeOf(command);
    m_commands.push_back(std::move(command));
    m_changed.notify_all();
}

RecordCommand RecordCommandList::Take() {
    std::unique_lock lock(m_mutex);
    // Coming back for more is the sign that the previous command is finished. Until then
    // WaitUntilIdle keeps waiting, even if the list is empty.
    m_isBusy = false;
    m_changed.notify_all();
    m_changed.wait(lock, [this] { return !m_commands.empty(); });
    m_isBusy = true;
    RecordCommand command = std::move(m_commands.front());
    m_commands.pop_front();
    m_memorySize -= SizeOf(command);
    return command;
}

// `isDropped` is asked once per picture, with the lock held, so it must not call this list.
void RecordCommandList::RemovePictures(const std::function<bool()>& isDropped) {
    const std::lock_guard lock(m_mutex);
    std::erase_if(m_commands, [&](const RecordCommand& command) {
        if (!std::holds_alternative<I420Picture>(command) || !isDropped()) return false;
        m_memorySize -= SizeOf(command);
        return true;
    });
}

void RecordCommandList::Clear() {
    const std::lock_guard lock(m_mutex);
    m_commands.clear();
    m_memorySize = 0;
}

uint64_t RecordCommandList::GetMemorySize() const {
    const std::lock_guard lock(m_mutex);
    return m_memorySize;
}

void RecordCommandList::WaitUntilIdle() {
    std::unique_lock lock(m_mutex);
    m_changed.wait(lock, [this] { return !m_isBusy && m_commands.empty(); });
}
