#pragma once

#include <condition_variable>
#include <cstdint>
#include <deque>
#include <functional>
#include <mutex>
#include <variant>
#include <vector>

#include "confctrl/record/YuvUtil.h"

struct RecordAudioFrame {
    std::vector<int16_t> samples;
    uint32_t sampleRate;
};

struct RecordVideoPacket {
    std::vector<uint8_t> data;
    bool isKeyFrame;
};

enum class RecordControl { kPause, kResume, kEnd };

using RecordCommand = std::variant<RecordControl, RecordAudioFrame, RecordVideoPacket, I420Picture>;

/// What waits to be written, in order. Any thread adds, one thread takes.
class RecordCommandList {
public:
    void PushBack(RecordCommand command);
    /// Waits until there is a command.
    RecordCommand Take();
    /// Removes the composed pictures that `isDropped` picks. Sound and packets stay.
    void RemovePictures(const std::function<bool()>& isDropped);
    void Clear();

    uint64_t GetMemorySize() const;
    /// Waits until the list is empty and the taking thread has finished the last command. Not to be called
    /// after the end.
    void WaitUntilIdle();

private:
    mutable std::mutex m_mutex;
    std::condition_variable m_changed;
    std::deque<RecordCommand> m_commands;
    uint64_t m_memorySize = 0;
    bool m_isBusy = false;
};
