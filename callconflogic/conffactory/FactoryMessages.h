#pragma once

#include "oko_confctrl/events.h"

/// Every message that the factory handles: its method, and whether the factory observes it always, or only
/// while an answer to a request of its own is due.
// clang-format off
#define QVO_FACTORY_MESSAGES(X) \
    X(CONFCTRL_E_EVT_END_CONF_IND, OnConfEnded, Always) \
    X(CONFCTRL_E_EVT_CONF_INCOMING_IND, OnConfInComingResult, Always) \
    X(CONFCTRL_E_EVT_CREATE_CONF_RESULT, OnCreateConfResult, Always) \
    X(CONFCTRL_E_EVT_BE_TRANS_TO_CONF_IND, OnBeTransToConfInd, Always) \
    X(CONFCTRL_E_EVT_END_CONF_RESULT, OnEndConfResult, Always) \
    X(CONFCTRL_E_EVT_CONF_LIST_BREAK_RESULT, HandleWebsocketFail, Always) \
    X(CONFCTRL_E_EVT_CONF_CONNECTED_IND, OnConfConnected, Always) \
    X(CONFCTRL_E_EVT_TRANS_TO_CONF_RESULT, OnTransToConfResult, Always) \
    X(CONFCTRL_E_EVT_SUBSCRIBE_CONFINFO_RESULT, OnSubscribeConfResult, Always) \
    X(CONFCTRL_E_EVT_REPORT_JOIN_CONF_RESULT, OnReportJoinConfResult, Always) \
    X(CONFCTRL_E_EVT_CONFERENCE_STATE_NOTIFY, OnConferenceStateNotify, Always) \
    X(CONFCTRL_E_EVT_CONF_AUTHINFO, OnRecvAuthInfoResult, OnRequest) \
    X(CONFCTRL_E_EVT_WSS_RECONNER_WITH_REFRESH_TOKEN, OnWebSocketReconnerWithRefreshToken, Always) \
    X(CONFCTRL_E_EVT_WSS_RECONNER_WITH_REFRESH_USERDATA, OnWebSocketReconnerWithRefreshUserData, Always) \
    X(CONFCTRL_E_EVT_PARTICIPANT_REACH_MAX_NUM_CONF_NOTIFY, OnParticipantReachMaxNumNotify, Always) \
    X(CONFCTRL_E_EVT_CONF_OPERATE_TIMEOUT, OnConfOperateTimeOut, Always) \
    X(QVOLOGIN_E_EVT_NOTIFY, OnQvoLoginNotify, Always) \
    X(CONFCTRL_E_EVT_CONFCTRL_INVITE_INCOMMING, OnInviteIncommingNotify, Always) \
    X(CONFCTRL_E_EVT_WEBSOCKET_AUTH_FAIL, HandleWebsocketAuthFail, Always) \
    X(CONFCTRL_E_EVT_INCOMING_HANGUP, HandleIncomingHangup, Always) \
    X(CONFCTRL_E_EVT_SCAN_JOIN_CONF_BY_PROXY_RESULT, OnScanJoinConfByProxyResult, Always) \
    X(CONFCTRL_E_EVT_TRANSFER_CHAIRMAN_NOTIFY, HandleTransferChairManNotify, Always) \
    X(CONFCTRL_E_EVT_CONFCTRL_WEBSOCKT_CREATE_INFO_NOTIFY, HandleCreateWssInfoNotify, Always) \
    X(CONFCTRL_E_EVT_CONFCTRL_JOIN_CONF_ACTION_NOTIFY, HandleJoinConfActionNotify, Always) \
    X(CONFCTRL_E_EVT_PARTICIPANT_IN_CONF_RESULT, HandleParticipantInConfResult, Always) \
    X(JOIN_CONF_YEL_MNG_LINK_TIMER_TIME_OUT, HandleJoinConfYelMngLinkTimerTimeout, Always) \
    X(CONFCTRL_E_EVT_YEL_MNG_LINK_STATUS_CHANGE, HandleYelMngLinkStatusChange, Always) \
    X(DIGITAL_HUMAN_ERROR_LEAVE_CONF, LeaveConfForDigitalHumanError, Always) \
    X(CONFCTRL_E_EVT_CONFCTRL_BC_MOVE_ATTENDEE_NOTIFY, OnMoveBreakoutConfAttendeeNotify, Always) \
    X(CONFCTRL_E_EVT_WEBINAR_STATES_RESULT, OnWebinarAudienceIsPaused, Always) \
    X(CONFCTRL_E_EVT_HANGUP_ATTENDEE_RESULT_NO_CONF, HandleHangupAttendeeResult, Always) \
    X(CONFCTRL_E_EVT_RECV_CORP_SERVICE_TP_CHANGE, HandleSwitchServiceTemplate, Always) \
    X(CONFCTRL_E_EVT_INVITE_HANGUP_INFO, HandleInviteHangupInfo, Always) \
    X(CONFCTRL_E_EVT_SEND_P2P_CONF_RECORD_NOTIFY, HandleSendP2PConfRecordNotify, Always)
// clang-format on
