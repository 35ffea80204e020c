#pragma once

#include <atomic>
#include <cstdint>
#include <string>

#include "qvo/capi/init_records.h"

struct tagQvoNameInfo;

/// Brings the lower libraries up in their order and takes them down again, and keeps what the application
/// sets for the whole process. The logic thread only, but for MarkInitialised and IsInitialised.
class ModuleInitializer {
public:
    static ModuleInitializer& GetInstance();

    int SetInitParam(const tagQvoConfInitParam* initParam);
    int UnInit();
    /// The application's first start has succeeded.
    void MarkInitialised() { m_isInitialised.store(true); }
    bool IsInitialised() const { return m_isInitialised.load(); }
    /// Every desktop is platform type 0, whatever the record calls it.
    int SetPlatformType(const tagQvoConfInitParam* initParam);
    const std::string& GetAppVersion() const { return m_appVersion; }
    const std::string& GetOsName() const { return m_osName; }

    /// Moves all logs to another folder.
    bool SetLogPath(const std::string& path,
                    tagLoggerLevel level);  ///< false: cannot be written to, and nothing changes
    const std::string& GetLogPath() const { return m_logPath; }

    void SetLocalIp(const std::string& localIp) { m_localIp = localIp; }
    const std::string& GetLocalIp() const { return m_localIp; }

    /// A tagCPU_LEVEL.
    void SetCpuLevel(int32_t level);
    int32_t GetCpuLevel() const { return m_cpuLevel; }

    /// The user's names in the next conference.
    void SetSelfConfName(const tagQvoNameInfo* nameInfo);
    void KeepSelfConfName(std::string name) {
        m_selfConfName = std::move(name);
    }  ///< the server has it already
    const std::string& GetSelfConfName() const { return m_selfConfName; }
    void ClearSelfConfName() { m_selfConfName.clear(); }

    /// What the user has chosen himself holds over a default from elsewhere, and is remembered.
    void SetUploadKeyLog(uint32_t isUpload, uint32_t isUserConfig);
    bool IsKeyLogUploaded() const { return m_isKeyLogUploaded; }
    /// In seconds; a period of 0 is 300.
    void SetUploadAudioFrequency(uint32_t isUpload, uint32_t period);
    uint32_t GetUploadAudioFrequency() const { return m_uploadAudioFrequency; }

    struct ModelPaths {
        char superResolution[256];
        char backgroundSegmentation[256];
        char backgroundSegmentationCpu[256];
        char segmentationProcess[256];
        char segmentationCoordinator[256];
        char wakeup[256];
    };
    ModelPaths modelPaths{};

    /// The application brings its own pictures and sound.
    struct ExternalCapture {
        uint32_t video = 0;
        uint32_t audio = 0;
        uint32_t audioParams[2] = {};
    };
    ExternalCapture externalCapture;

private:
    ModuleInitializer();

    int StartLibraries(const tagQvoConfInitParam& initParam);
    void GenerateUploadAudioFrequencyFolder();

    std::atomic<bool> m_isInitialised{false};
    bool m_isRtcUsed = false;
    std::string m_appVersion;
    std::string m_osName;
    std::string m_logPath;
    std::string m_localIp;
    std::string m_selfConfName;
    int32_t m_cpuLevel = CPU_LEVEL_LOW;
    std::atomic<bool> m_isKeyLogUploaded{false};
    uint32_t m_uploadAudioFrequency = 0;
    uint32_t m_uploadAudioFrequencyPeriod = 0;
    std::string m_uploadAudioFrequencyFolder;
};
