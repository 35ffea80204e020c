#ifndef QVO_CAPI_CLIENT_RECORDS_H
#define QVO_CAPI_CLIENT_RECORDS_H

/** Types for client.h. */

#include "qvo/types.h"

/** How server certificates are checked. */
typedef struct tagQvoTlsParam {
    char rootCertPath[512]; /**< file with the trusted root certificates (PEM); empty: those of the system */
    int32_t verifyMode;     /**< 1: the certificates are checked; pairing with a display always does that */
    int32_t verifyServerMode;
} tagQvoTlsParam;

/** The kind of network access, for usage reports and the media engine. */
typedef struct tagQvoUtilPublicParam {
    char access[16];
    char text2[48];         /**< passed to the media engine; up to 31 characters */
    char accessSubtype[64]; /**< must not be empty; up to 15 characters */
} tagQvoUtilPublicParam;

/** What the application supports: 1 for each function that it has. The server offers nothing else to it. */
typedef struct tagQvoSupportCapability {
    uint32_t isSupportCohosts;
    uint32_t isSupportInviteSharing;
    uint32_t isSupportSwitchGuestAudience;
    uint32_t isSupportWaitingRoom;
    uint32_t isSupportInviteTurnOnMicrophone;
    uint32_t isSupportInviteOpenCamera;
    uint32_t isSupportPrivateChat;
    uint32_t isSupportClientLocalRecording;
    uint32_t isSupportChairmanCloseCamera;
    uint32_t isSupportGuestWaiting;
    uint32_t isSupportRequestAnnotation;
    uint32_t isSupportBreakoutConf;
    uint32_t isSupportIvrPlay;
    uint32_t isSupportNmxInterpret;
    uint32_t isSupportWaitingRoomChat;
    uint32_t isSupportRequestCloudRecord;
    uint32_t isSupportRequestLocalRecordAbility;
    uint32_t reserved1;
    uint32_t isSupportForbidScreenShot;
    uint32_t isSupportConfIM;
    uint32_t isSupportForbiddenMobileViewShare;
    uint32_t isSupportAudienceInterpret;
    uint32_t isSupportCustomErrorCode;
    uint32_t isSupportVoiceCtrlParticipantView;
    uint32_t isSupportEnableWaterMarkInConf;
    uint32_t isSupportEnableForbidScreenShotInConf;
    uint32_t isSupportParticipantCarouselByServer;
    uint32_t isSupportIntelligentVoiceAssistant;
    uint32_t isSupportDataGuardAudio;
    uint32_t isSupportDataGuardVideo;
    uint32_t isSupportModifyCustomInfoInConf;
    uint32_t isSupportP2pForPstnNotPlayedLocalRingback;
    uint32_t isSupportThirdAudioRecordControl;
} tagQvoSupportCapability;

/** The user's settings. The fields of each group are used only if the `has…` field before them is 1. */
typedef struct tagQvoUserSettingParam {
    uint32_t hasMonitorSetting;
    uint32_t enableDualMonitor;
    uint32_t monitorNumber;
    uint32_t hasHowlingSetting;
    uint32_t enableDeviceHowlingDetection;
    uint32_t hasViewModeSetting;
    uint32_t defaultViewMode; /**< has no effect */
} tagQvoUserSettingParam;

/** What the server allows for the media of the current conference. */
typedef struct tagQvoConfExtendConfig {
    uint32_t maxBitrateValue;
    uint32_t enableDetectMaxBWE; /**< 1: the available bandwidth is measured */
    uint32_t reserved1[4];
} tagQvoConfExtendConfig;

/** The kind of client computer. */
typedef enum tagQvoWinClientType QVO_32BIT {
    QVO_CLIENT_UNKNOWN = 0,
    QVO_CLIENT_ORDINARY = 1,
    QVO_CLIENT_VIRTUAL_DESKTOP = 2, /**< an application can set only this kind and the next */
    QVO_CLIENT_VIRTUAL_APPLICATION = 3,
    QVO_CLIENT_REMOTE_DESKTOP = 4
} tagQvoWinClientType;

#ifdef __cplusplus
static_assert(sizeof(tagQvoTlsParam) == 520);
static_assert(sizeof(tagQvoSupportCapability) == 33 * 4);
static_assert(sizeof(tagQvoConfExtendConfig) == 24);
#endif

#endif
