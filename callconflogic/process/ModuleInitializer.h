#pragma once

#include <cstdint>
#include <string>

#include "qvo/capi/init_records.h"
#include "util/Settings.h"

struct tagQvoNameInfo;

/// Starts the lower libraries in their order, ends them, and applies the settings of the whole process. Logic
/// thread only.
class ModuleInitializer {
public:
    static ModuleInitializer& GetInstance();

    int SetInitParam(const tagQvoConfInitParam* initParam);
    int UnInit();
    /// The application's first start has succeeded.
    void MarkInitialised() { GetSettings().isInitialised = true; }
    /// Every desktop is platform type 0, whatever the record calls it.
    int SetPlatformType(const tagQvoConfInitParam* initParam);

    /// Moves all logs to another folder. Returns false, and changes nothing, if that folder cannot be written
    /// to.
    bool SetLogPath(const std::string& path, tagLoggerLevel level);

    void SetCpuLevel(tagCPU_LEVEL level);

    /// The user's names in the next conference.
    void SetSelfConfName(const tagQvoNameInfo* nameInfo);

    /// A choice of the user (`isUserConfig`) is stored, and takes precedence over a default from the
    /// application.
    void SetUploadKeyLog(uint32_t isUpload, uint32_t isUserConfig);
    /// `period` is in seconds. 0 means 300.
    void SetUploadAudioFrequency(uint32_t isUpload, uint32_t period);

    struct ModelPaths {
        char superResolution[256];
        char backgroundSegmentation[256];
        char backgroundSegmentationCpu[256];
        char segmentationProcess[256];
        char segmentationCoordinator[256];
        char wakeup[256];
    };
    ModelPaths modelPaths{};

private:
    ModuleInitializer();

    int StartLibraries(const tagQvoConfInitParam& initParam);
    void GenerateUploadAudioFrequencyFolder();

    bool m_isRtcUsed = false;
    uint32_t m_uploadAudioFrequencyPeriod = 0;
    std::string m_uploadAudioFrequencyFolder;
};
