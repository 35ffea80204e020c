/*
 * Decides which pictures a recording leaves out, judging by the frame rate, by the bytes that wait
 * to be written, and by a rule that grows stricter as memory fills. MemoryThrottle only picks that
 * rule; FrameDropper applies it. FrameRateThrottle and FrameDropper count their calls, so they
 * must be asked once per picture.
 */
#include "confctrl/record/FrameThrottle.h"

#include <iterator>
#include <utility>

#include "util/Log.h"

namespace {

constexpr uint32_t kMeasuredFrames = 30;

constexpr FrameDropRule kRules[] = {{0, 0}, {1, 4}, {1, 2}, {3, 4}, {1, 1}};
constexpr uint32_t kLastPurge = 3;

uint32_t DropIntervalOf(uint32_t framesPerSecond) {
    if (framesPerSecond >= 24) return 2;
    if (framesPerSecond >= 21) return 3;
    if (framesPerSecond >= 18) return 4;
    return framesPerSecond >= 16 ? 6 : 0;
}

}  // namespace

bool FrameRateThrottle::IsNeedDropCurrentFrame(uint64_t now) {
    if (++m_count == 1) m_lastFrameRateTime = now;
    // The time check also prevents a division by zero. 30 pictures in 1000 ms give a rate of 30,
    // so every second one is dropped.
    if (m_count % kMeasuredFrames == 0 && now > m_lastFrameRateTime) {
        const auto rate = static_cast<uint32_t>(kMeasuredFrames * 1000 / (now - m_lastFrameRateTime));
        m_lastFrameRateTime = now;
        if (const uint32_t interval = DropIntervalOf(rate); interval != m_dropFrameInterval) {
            m_dropFrameInterval = interval;
            LOG(Info) << "dropFrameInterval = " << interval;
        }
    }
    if (m_dropFrameInterval == 0 || ++m_dropFrameCount % m_dropFrameInterval != 0) return false;
    m_dropFrameCount = 0;
    return true;
}

bool FrameDropper::IsNeedDrop(const FrameDropRule& rule) {
    if (rule.count == 0) return false;
    const uint32_t step = rule.period / rule.count;
    ++m_counter;
    // For {3, 4} the step is 4 / 3 = 1: frames 1 to 3 are dropped, and the second condition keeps
    // frame 4.
    const bool isDropped = m_counter % step == 0 && m_counter <= rule.count * step;
    if (m_counter >= rule.period) m_counter = 0;
    return isDropped;
}

bool SlowEncoderThrottle::IsNeedDrop(uint64_t waitingBytes, uint64_t now, uint64_t lastWriteTime) {
    if (waitingBytes < kMaxWaitingBytes || now > lastWriteTime + kWriteStalled) return false;
    if (!std::exchange(m_hasLogged, true)) {
        LOG(Warn) << "the computer encodes too slowly for this recording, pictures are left out";
    }
    return true;
}

MemoryThrottle::Action MemoryThrottle::HandleMemorySize(uint64_t bytes) {
    const uint32_t type = m_dropFrameType;
    if (bytes >= kTooMuch) {
        LOG(Warn) << "m_dropFrameType = " << type;
        m_dropFrameType = (type + 1) % std::size(kRules);
        // From rule 0 on, successive calls with too much data give three purges, then kNone, then
        // kGiveUp, and the index is back at 0.
        return type < kLastPurge ? kPurge : type == kLastPurge ? kNone : kGiveUp;
    }
    if (bytes <= kLowMemory && type != 0) {
        m_dropFrameType = 0;
        LOG(Info) << "m_dropFrameType = " << 0;
    }
    return kNone;
}

FrameDropRule MemoryThrottle::GetRule() const {
    return kRules[m_dropFrameType];
}
