#pragma once

#include <cstdint>

// Recognises wake words in speech. The library is loaded at run time.

namespace WAKEUPSDK {

struct WakeUpInitParam {
    char modelPath[512];
    char logPath[512];
    uint32_t mode;
};
static_assert(sizeof(WakeUpInitParam) == 1028);

struct WakeUpAudioBlock {
    const void* data;
    uint32_t length;  ///< in bytes
};

/// Called on a thread of the library.
class IWakeUpNotifyCallback {
public:
    virtual void OnWakeUpInfoNotify(const char* keyword) = 0;

protected:
    ~IWakeUpNotifyCallback() = default;
};

/// Operations return 0 for success. Any thread may deliver sound.
class IWakeUpEngine {
public:
    virtual const char* GetVersion() = 0;
    virtual void RegisterNotifyCallback(IWakeUpNotifyCallback* callback) = 0;
    virtual int32_t Init(const WakeUpInitParam* param) = 0;
    virtual int32_t WriteAudio(const WakeUpAudioBlock* block) = 0;

protected:
    ~IWakeUpEngine() = default;
};

}  // namespace WAKEUPSDK

/// The function that the library exports. Returns the process's engine, or null.
extern "C" WAKEUPSDK::IWakeUpEngine* GetWakeUp();
