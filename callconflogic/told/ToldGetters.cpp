// Answers to the application's questions about the conference: the rows of ConfStateValues.h.

#include "people/CurrentConf.h"
#include "told/ConflogicDataConvert.h"
#include "told/Told.h"
#include "util/DataConvert.h"
#include "util/Settings.h"

using namespace QVOSDK;

namespace qvoconflogic {
namespace {

// Answers the application's questions from the state that Told keeps, which these getters read and
// leave unchanged. Lists of names and value expressions are expanded by macros into getters, and
// the small functions here work out values that need more than one field. The getters at the end
// return atomics instead. Those hold 0 until PublishValues copies the current values into them, so
// they are only as fresh as its last run.
tagMeetingInfo MeetingInfoForApplication() {
    tagMeetingInfo info = GetTold().meetingInfo;
    // Overwrites the media type in the copy only, so the record in Told keeps its own.
    if (CallbackToQvosdkHelper::GetAsked().isAcceptedAsAudio) info.mediaType = 0;
    return info;
}

tagConfHandupInfo HandupInfo() {
    tagConfHandupInfo info{};
    COPY_FIELDS(info, GetTold().Status(), handsupCount, memberHandsupCount, audienceHandsupCount, handupName,
                handupUserId);
    return info;
}

tagLocalRecordInfo LocalRecordForApplication() {
    const ConfStatus& status = GetTold().Status();
    // In an RTC conference local recording counts as unsupported, whatever the status says.
    return {status.isLocalRecording, status.clientRecordMode,
            GetTold().IsRtc() ? 0 : status.supportLocalRecord};
}

tagRecordTaskInfo LayoutAbilities(uint32_t mask) {
    // One bit per field, lowest first: mask 5 (binary 0101) gives {1, 0, 1, 0}.
    return {mask & 1, mask >> 1 & 1, mask >> 2 & 1, mask >> 3 & 1};
}

tagConfConnectedInfo ConnectedInfo() {
    tagConfConnectedInfo info{};
    ConflogicDataConvert::ConfLogicToQvoSDKConfConnectedInfo(GetTold().detail, info);
    return info;
}

uint32_t IsQualityPromptEnabled() {
    const ConfInfoRecord* conf = CurrentConf();
    // Without a conference the answer is 0, and the setting is not read.
    return conf && conf->m_confServerType != CONF_SERVER_RTC ? GetSettings().qualityPromptEnable : 0;
}

}  // namespace

// The value expressions may use the local names declared here, so renaming one breaks the rows
// that mention it.
#define QVO_DEFINE_GETTER(type, name, otherwise, value)            \
    type CallbackToQvosdkHelper::name() {                          \
        [[maybe_unused]] Told& told = GetTold();                   \
        [[maybe_unused]] const ConfStatus& status = told.Status(); \
        [[maybe_unused]] const SelfInfo& self = told.Self();       \
        [[maybe_unused]] const bool isRtc = told.IsRtc();          \
        [[maybe_unused]] const bool isMcu = told.IsMcu();          \
        [[maybe_unused]] const bool isNmx = told.IsNmx();          \
        return static_cast<type>(value);                           \
    }
QVO_CONF_STATE_VALUES(QVO_DEFINE_GETTER)

AnnotationPermission CallbackToQvosdkHelper::GetAnnotationPermission(uint32_t isConfLevel) {
    const ConfStatus& status = GetTold().Status();
    return static_cast<AnnotationPermission>(isConfLevel ? status.confLevelAnnotationPermission
                                                         : status.annotationPermission);
}

tagConfServerType CallbackToQvosdkHelper::GetConfServerType() {
    return GetTold().confServerType;
}
uint32_t CallbackToQvosdkHelper::GetMaxSpeakerUserId() {
    return GetTold().maxSpeakerUserId;
}

// ---- Getters that do not wait for the logic thread ----

#define QVO_AT_ONCE(X)               \
    QVO_CONF_STATE_VALUES_AT_ONCE(X) \
    X(GetSelfArAssistState, told.Self().arAssistState) X(GetConfArAssistState, told.Status().arAssistState)

#define QVO_DEFINE_AT_ONCE(name, value)       \
    static std::atomic<uint32_t> s_##name{0}; \
    uint32_t CallbackToQvosdkHelper::name() { \
        return s_##name;                      \
    }
QVO_AT_ONCE(QVO_DEFINE_AT_ONCE)

void PublishValues() {
    // The expressions refer to this variable by name. Each atomic is stored separately, so a
    // concurrent reader may see some new values next to old ones.
    Told& told = GetTold();
#define QVO_PUBLISH(name, value) s_##name = value;
    QVO_AT_ONCE(QVO_PUBLISH)
#undef QVO_PUBLISH
}

}  // namespace qvoconflogic
