/*
 * Asks CallbackToQvosdkHelper the listed questions inside a single RunOnLogic call and returns the
 * answers as one map of texts. The macro lists are expanded with QVO_ASK, which is defined anew
 * for each shape of answer: values and records go to Write, lists go through addList, and two
 * records are filled through pointers first.
 */
#include "meeting/answers.h"

#include "msgcenter/MsgMainThreadMgr.h"
#include "told/CallbackToQvosdkHelper.h"

Texts Answers() {
    return RunOnLogic("test", [] {
        Texts answers;
        // The length gets a name of its own, such as "GetSpeakerList.count". A comparison by names
        // found in both maps would otherwise miss that a list has grown or shrunk.
        const auto addList = [&](const char* question, const auto& list) {
            answers[question + std::string(".count")] = std::to_string(list->size());
            for (size_t i = 0; i < list->size(); ++i) {
                Write(answers, question + ('[' + std::to_string(i) + ']'), (*list)[i]);
            }
        };
#define QVO_ASK(type, name, otherwise, value) Write(answers, #name, CallbackToQvosdkHelper::name());
        QVO_CONF_STATE_VALUES(QVO_ASK)
#undef QVO_ASK
#define QVO_ASK(name, value) Write(answers, #name, CallbackToQvosdkHelper::name());
        QVO_CONF_STATE_VALUES_AT_ONCE(QVO_ASK)
#undef QVO_ASK
#define QVO_ASK(name) addList(#name, CallbackToQvosdkHelper::name());
        QVO_ASK(GetConfSimuInterpret)
        QVO_ASK(GetConfSubtitleLanguageSrc)
        QVO_ASK(GetConfSubtitleLanguageDst)
        QVO_ASK(GetConfPermissionMode)
        QVO_ASK(GetLiveAddrTypeList)
        QVO_ASK(GetSensitiveWordInfo)
        QVO_ASK(GetSpeakerList)
        QVO_ASK(GetSubConfListBeforeBreakoutConf)
        QVO_ASK(GetSubConfListInBreakoutConf)
        QVO_ASK(GetAttendeeListInBreakoutConf)
#undef QVO_ASK
        QVOSDK::tagWaitingRoomInfo waitingRoom{};
        CallbackToQvosdkHelper::GetWaitingRoomInfo(&waitingRoom);
        Write(answers, "GetWaitingRoomInfo", waitingRoom);
        QVOSDK::tagServerMultiPicInfo picture{};
        CallbackToQvosdkHelper::GetServerMultiPictureInfo(&picture);
        Write(answers, "GetServerMultiPictureInfo", picture);
        // Both levels are kept, as "GetAnnotationPermission0" and "GetAnnotationPermission1".
        for (const uint32_t isConfLevel : {0, 1}) {
            Write(answers, "GetAnnotationPermission" + std::to_string(isConfLevel),
                  CallbackToQvosdkHelper::GetAnnotationPermission(isConfLevel));
        }
        return answers;
    });
}
