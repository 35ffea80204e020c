// Recognises the words of sim::SayWakeWord in the next sound.

#include "wakeup_sdk/wakeup.h"

#include <atomic>

#include "sim/activity.h"
#include "sim/wakeup.h"
#include "sim/world_state.h"

namespace {

// Refusals from sim::NoteCall are returned through the same int32_t, so a caller may also see
// other numbers.
enum Result : int32_t { kOk = 0, kNotInitialised = -1, kInvalidArgument = -3 };

class Engine final : public WAKEUPSDK::IWakeUpEngine {
public:
    const char* GetVersion() override { return "1.0"; }
    void RegisterNotifyCallback(WAKEUPSDK::IWakeUpNotifyCallback* callback) override {
        m_callback = callback;
    }

    int32_t Init(const WAKEUPSDK::WakeUpInitParam* param) override {
        const int refusal = sim::NoteCall("initWakeUp").refusal;
        // Worked out afresh by each call, so a failed Init also ends an earlier successful one.
        // The model's path must not be empty, but whether the file exists is not checked.
        m_isInitialised = refusal == 0 && param && param->modelPath[0] != '\0';
        if (refusal) return refusal;
        return m_isInitialised ? kOk : kInvalidArgument;
    }

    int32_t WriteAudio(const WAKEUPSDK::WakeUpAudioBlock* block) override {
        if (!m_isInitialised) return kNotInitialised;
        if (!block || !block->data || block->length == 0) return kInvalidArgument;
        // The samples are not examined: any valid block delivers all the words waiting at that
        // moment, one event for each.
        for (std::string& word : sim::TakeSpokenWords()) {
            m_thread.Post([this, word = std::move(word)] {
                // The callback is looked up when the event runs, so one registered after
                // WriteAudio can still receive the word.
                if (auto* callback = m_callback.load()) callback->OnWakeUpInfoNotify(word.c_str());
            });
        }
        return kOk;
    }

private:
    std::atomic<WAKEUPSDK::IWakeUpNotifyCallback*> m_callback{nullptr};
    std::atomic<bool> m_isInitialised{false};
    sim::EventThread m_thread{"wakeup"};  // ends first, when the library is unloaded
};

}  // namespace

extern "C" WAKEUPSDK::IWakeUpEngine* GetWakeUp() {
    static Engine engine;
    return &engine;
}
