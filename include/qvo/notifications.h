#ifndef QVO_NOTIFICATIONS_H
#define QVO_NOTIFICATIONS_H

/** The notifications that the C notification function receives: their numbers and names, and the methods by
 * which C++ callback objects receive the same.
 *
 * `data` points to a record of qvo/capi/; the comment at the record names the notification. If no record
 * names it, `data` is the record or text that the method receives. Failures, empty lists and some others come
 * without data, so check the pointer before you read it. Two are different: with
 * UIMSG_NOTIFY_DATACONF_APPSHARINGSTATE `data` is the state itself, not a pointer, and the data of
 * UIMSG_NOTIFY_EACH_WND_NET_QUALITY_CHANGE is only for the library. Reports that are not listed here are made
 * only to C++ objects.
 *
 * `result` is 0 or a code of qvo/result_codes.h. `param` is the value that was asked for, or 0. If the method
 * receives a state, a level or a type, that is the `result`. These have other values (names without
 * UIMSG_NOTIFY_):
 *
 *     DATACONF_SHOW_CONTROL, DATACONF_SHOW_WB  result: 1 begun, or failed if there is no record; 0 ended
 *                                              param after a failure: the reason; for a whiteboard 2 means
 *                                              SDKERR_START_WHITEBOARD_BUSY, and 8
 *                                              SDKERR_START_WHITEBOARD
 *                                              param at the end: for a whiteboard 1 means the user's own,
 *                                              and 0 another participant's. For a share 0 and 1 mean
 *                                              nothing; other values are the reason why the library has
 *                                              ended it: SDKERR_SHARE_SCREEN_LOCKED or
 *                                              SDKERR_SHARE_NOT_ENCRYPTED
 *     DATACONF_START_ANNOTATION_RESULT         result: a tagStartAnnotationResult; param: a
 *                                              tagStartAnnotationResultRole
 *     AUX_START_ANNOTATION_RESULT              result: a tagStartAnnotationResult; param: a userId
 *     START_SHARE_RESULT_NOTIFY                param: the same code as the result
 *     CREATE_VIDEO_PREVIEW_WND                 result: always 1, which is no failure
 *     IS_SRTP_MODE_NOTIFY                      result: always 1, which is no failure
 *     ANONY_ENTER_CONF_WITH_CONFID_RESULT      result: 0 while a guest's join goes on
 *     DEVICES_STATE                            result: a device type; param: 1 open, 0 closed, -1 no camera
 *                                              or one that fails. It also stands for OnMicStateNotify and
 *                                              OnSpeakerStateNotify, whoever has changed these devices
 *     AUDIO_SYSAPI_ERR                         result: the system's code, or 0 when the device works again;
 *                                              param: a device type
 *     CAMERA_START_ERR                         result: a tagCameraStartErrorType; param: 1 for a failed test
 *                                              of the camera, which C++ objects get by OnCameraCheckNotify
 *     CONF_SERVER_TYPE_NOTIFY                  result: the media engine, 1 or 5
 *     MOBILE_CONF_CONNECTED                    result: the media engine, 1 or 5
 *     AUDIENCELIST_UPDATE, WAITINGLIST_UPDATE  result: the number of records
 *     AUX_RECEIVE_DATA_SHARE                   result: the number of records
 *     GET_CONF_LIST_RESULT                     param: the number of conferences
 *     SPEAKERS_LIST_NOTIFY, SWITCH_ROLE_NOTIFY result: has no meaning
 *     DATACONF_SCREEN_SIZE_INFO                result: the width; param: the height
 *     AUX_SCREEN_SIZE_INFO                     result: the width; param: the height
 *     DATA_SHARE_RECONNECT_RESULT              result: 0 the connection is broken, 1 it is restored
 *     CONF_NOSTREAM                            param: for how many seconds
 *     STOP_LOCAL_RECORD_REASON                 param: the reason
 *     LOCAL_RECORD_STATE_NOTIFY                param: 0 begun, 1 ended, 2 paused, 3 resumed
 *     LOCAL_NET_QUALITY_CHANGE                 param: the quality. On the first media engine AUDIO_QUALITY
 *                                              comes instead, unless GetQualityPromptEnable is 0
 *     INVITE_SHARE, ANSWER_SHARE               param: the other participant's userId
 *     ANSWER_SHARE                             result: 0 accepted, otherwise refused
 *     DATACONF_SCREEN_DATA_CHANGED             result, param: the two values that the method receives
 *     CONF_PAIR_RESULT, ENTER_PAIR_CONF_RESULT param: the reason, a code
 *     CONF_ENDED_IND                           result: the reason, or 0. It is SDKERR_CONF_ENDED where the
 *                                              method receives another code because of `endType`, and
 *                                              910000010 instead of SDKERR_ENGINE_LEFT_ROOM
 *     AUDIO_START_PLAY_RESULT                  result: 0, or a number of the media engine
 *
 * These also stand for a second report to C++ objects:
 *
 *     BOOKCONF_RESULT                          OnBookCtdConfResult
 *     CONF_ENDED_RESULT                        OnEndProjectionConfResult
 *     ALLOW_WAITING_ATTENDEE_ENTER_RESULT      OnAllowAllWaitingAttendeeEnterResult
 *     REMOVE_WAITING_ATTENDEE_RESULT           OnRemoveAllWaitingAttendeeResult
 *     CHECK_NEED_SLIDER_AUTH_RESULT            OnCheckNeedSliderAuthResultForAnonymous
 *     CONF_PAIR_RESULT                         OnStartQrCodePairForceResult
 *
 * These come only to the C notification function:
 *
 *     CALL_ATTENDEE_RESULT                     the result of calling a person; the text is the participantId
 *     CREATE_VIDEO_PREVIEW_WND                 a guest has logged in, and joins now
 *     DATA_START_SHARE_RESULT                  the user's share has not begun in time; DATACONF_SHOW_CONTROL
 *                                              or DATACONF_SHOW_WB follows
 *     DEL_CONF_RESULT                          0 before a failed CREATECONF_RESULT: qvo_conf_end_conf has
 *                                              given up a creation. No booked conference was cancelled
 *
 * Joins that fail: the last notification is ONE_KEY_ENTER_CONF_FAILED; wait for it before you join again.
 * Other notifications that stand for OnJoinConfFailed may come before it, with details. It also comes
 * - if moving to a breakout conference or back fails. The user then stays in the current conference. If the
 *   user has already left it, the library brings the user back to the main conference, and
 *   UPDATE_CONFINFO_NOTIFY follows;
 * - instead of CONF_ENDED_IND, if the servers refuse the user immediately after UPDATE_CONFINFO_NOTIFY. Then
 *   qvo_conf_is_inconf returns 0.
 *
 * Joins that succeed: the last notification is UPDATE_CONFINFO_NOTIFY, or WAITING_ROOM_INFO in the waiting
 * room. They come again when the library has rejoined after a break, when the user is let in from the waiting
 * room, and when the user is sent back there. While the user waits for the host, no notification comes until
 * the conference begins. For a user who watches a webinar as a live stream, only
 * CONF_INFO_WHEN_MEMBER_LIST_CHANGE comes. qvo_conf_is_inconf returns 1 for both. */
#define QVO_NOTIFICATIONS(X)                                                                                 \
    X(0, UIMSG_SWITCH_UITHREAD)                 /* never sent */                                             \
    X(1, UIMSG_NOTIFY_CREATECONF_RESULT)        /* OnCreateConfResult */                                     \
    X(2, UIMSG_NOTIFY_BOOKCONF_RESULT)          /* OnBookConfResult; the text is the conference's id */      \
    X(3, UIMSG_NOTIFY_LEAVECONF_RESULT)         /* never sent */                                             \
    X(4, UIMSG_NOTIFY_JOINCONF_NEEDPWD_NOTIFY)  /* whether a password is missing */                          \
    X(5, UIMSG_NOTIFY_GET_CONFINFO_FAIL_NOTIFY) /* never sent */                                             \
    X(6, UIMSG_NOTIFY_CALL_INCOMMING_NOTIFY)    /* never sent */                                             \
    X(7, UIMSG_NOTIFY_CONF_INCOMING_NOTIFY)     /* OnConfIncommingNotify */                                  \
    X(8, UIMSG_NOTIFY_SPK_DEV_SELECT_NOTIFY)    /* never sent */                                             \
    X(9, UIMSG_NOTIFY_IS_SRTP_MODE_NOTIFY)      /* tells nothing of encryption */                            \
    X(10, UIMSG_NOTIFY_NO_CAMERA_NOTIFY)        /* never sent */                                             \
    X(11, UIMSG_NOTIFY_GET_DEVICE_INFO_RESULT)  /* never sent */                                             \
    X(12, UIMSG_NOTIFY_UPDATE_CONFINFO_NOTIFY)  /* the conference that was joined */                         \
    X(13, UIMSG_NOTIFY_REQ_CHAIRMAN_RESULT)     /* OnRequestChairmanResult */                                \
    X(14, UIMSG_NOTIFY_RELEASE_CHAIRMAN_RESULT) /* OnReleaseChairmanResult */                                \
    X(15, UIMSG_NOTIFY_CALL_ATTENDEE_RESULT)                                                                 \
    X(16, UIMSG_NOTIFY_HANGUP_ATTENDEE_RESULT)      /* OnHangupAttendeeResult */                             \
    X(17, UIMSG_NOTIFY_MUTE_CONF_RESULT)            /* OnMuteConfResult */                                   \
    X(18, UIMSG_NOTIFY_MUTE_ATTENDEE_RESULT)        /* OnMuteAttendeeResult */                               \
    X(19, UIMSG_NOTIFY_ADD_ATTENDEE_RESULT)         /* OnAddAttendeeResult */                                \
    X(20, UIMSG_NOTIFY_DEL_ATTENDEE_RESULT)         /* OnDeleteAttendeeResult */                             \
    X(21, UIMSG_NOTIFY_ATTENDEELIST_UPDATE)         /* never sent */                                         \
    X(22, UIMSG_NOTIFY_GET_CONF_LIST_RESULT)        /* OnConfListInfoChanged */                              \
    X(23, UIMSG_NOTIFY_GET_VMR_LIST_RESULT)         /* OnGetVmrListResult */                                 \
    X(24, UIMSG_NOTIFY_GET_CONF_INFO_RESULT)        /* OnQueryConfInfoResult */                              \
    X(25, UIMSG_NOTIFY_DEL_CONF_RESULT)             /* OnCancelConfResult */                                 \
    X(26, UIMSG_NOTIFY_REGISTER_SIP_RESULT)         /* never sent */                                         \
    X(27, UIMSG_NOTIFY_START_CALL_RESULT)           /* never sent */                                         \
    X(28, UIMSG_NOTIFY_ADD_VIDEO_NOTIFY)            /* never sent */                                         \
    X(29, UIMSG_NOTIFY_DEL_VIDEO_NOTIFY)            /* never sent */                                         \
    X(30, UIMSG_NOTIFY_MODIFY_VIDEO_RESULT)         /* never sent */                                         \
    X(31, UIMSG_NOTIFY_REFRESH_VIEW_NOTIFY)         /* never sent */                                         \
    X(32, UIMSG_NOTIFY_SIP_KICK_OFF_NOTIFY)         /* never sent */                                         \
    X(33, UIMSG_NOTIFY_SET_SITE_NAME_NOTIFY)        /* never sent */                                         \
    X(34, UIMSG_NOTIFY_SVC_DESTROY_WND_NOTIFY)      /* never sent */                                         \
    X(35, UIMSG_NOTIFY_SVC_ADD_WND_NOTIFY)          /* never sent */                                         \
    X(36, UIMSG_NOTIFY_SVC_UPDATE_WND_NOTIFY)       /* never sent */                                         \
    X(37, UIMSG_NOTIFY_CALL_CONNECTED_NOTIFY)       /* never sent */                                         \
    X(38, UIMSG_NOTIFY_CALL_ENDED_NOTIFY)           /* never sent */                                         \
    X(39, UIMSG_NOTIFY_CALL_SESSION_MODIFY)         /* never sent */                                         \
    X(40, UIMSG_NOTIFY_SVC_UPDATE_MODE_LIST_NOTIFY) /* never sent */                                         \
    X(41, UIMSG_NOTIFY_SVC_SET_VIEW_MODE_NOTIFY)    /* never sent */                                         \
    X(42, UIMSG_NOTIFY_SVC_PAGENUM_NOTIFY)          /* never sent */                                         \
    X(43, UIMSG_NOTIFY_CALL_TRANS_TO_CONF_RESULT)   /* never sent */                                         \
    X(44, UIMSG_NOTIFY_CALL_TRANS_TO_CONF_NOTIFY)   /* never sent */                                         \
    X(45, UIMSG_NOTIFY_DATACONF_JOINRESULT)         /* OnShareConfJoinNotify */                              \
    X(46, UIMSG_NOTIFY_DATACONF_SHOW_CONTROL)       /* OnStartDataShareNotify, OnDataShareStopNotify */      \
    X(47, UIMSG_NOTIFY_DATACONF_SHOW_RECV)          /* OnDataSharingNotify, OnDataShareStopNotify */         \
    X(48, UIMSG_NOTIFY_DATACONF_ANNO_STATUS)        /* never sent */                                         \
    X(49, UIMSG_NOTIFY_DATACONF_SHOW_WB)            /* OnStartWhiteBoardNotify, OnReceiveWhiteBoardNotify */ \
    X(50, UIMSG_NOTIFY_DECODE_SUCCESS_NOTIFY)       /* never sent */                                         \
    X(51, UIMSG_NOTIFY_ONEKEY_JOIN_CONF_NOTIFY)     /* OnJoinConfFailed */                                   \
    X(52, UIMSG_NOTIFY_MOBILE_ONLINE_MEM_INFO)      /* never sent */                                         \
    X(53, UIMSG_NOTIFY_MOBILE_ALL_MEM_INFO)         /* never sent */                                         \
    X(54, UIMSG_NOTIFY_MOBILE_CONF_BE_TRANSTOCONF)  /* never sent */                                         \
    X(55, UIMSG_NOTIFY_MOBILE_CONF_CONNECTED)       /* OnConfConnectedNotify */                              \
    X(56, UIMSG_NOTIFY_MOBILE_WATCH_IND)            /* never sent */                                         \
    X(57, UIMSG_NOTIFY_TRANSFER_CHAIRMAN_RESULT)    /* OnTransferChairmanResult */                           \
    X(58, UIMSG_NOTIFY_BROADCAST_RESULT)            /* OnBroadcastAttendeeResult */                          \
    X(59, UIMSG_NOTIFY_CANCEL_BROADCAST_RESULT)     /* OnBroadcastAttendeeResult */                          \
    X(60, UIMSG_NOTIFY_HANDS_UP_OR_DOWN_RESULT)     /* OnHandsUpResult */                                    \
    X(61, UIMSG_NOTIFY_HANDS_DOWN_ATTENDEE_RESULT)  /* OnHandsUpResult */                                    \
    X(62, UIMSG_NOTIFY_SPEAKERS_LIST_NOTIFY)        /* OnSpeakerListChanged */                               \
    X(63, UIMSG_NOTIFY_BROADCAST_STATUS_NOTIFY)     /* never sent */                                         \
    X(64, UIMSG_NOTIFY_BIG_CONF_PARAMS_NOTIFY)      /* OnJoinShareConfParamNotify */                         \
    X(65, UIMSG_NOTIFY_DATACONF_REMOTECONTROL_STATUS) /* OnShareRemoteControlStatusNotify */                 \
    X(66, UIMSG_NOTIFY_REFRESH_WINDOW_CELL)           /* no participant speaks any more */                   \
    X(67, UIMSG_NOTIFY_CONF_ENDED_IND)                /* OnConfEndedNotify */                                \
    X(68, UIMSG_NOTIFY_WATCHED_ATTEND_LEAVE)          /* never sent */                                       \
    X(69, UIMSG_NOTIFY_CONF_STATE_INFO_NOTIFY)        /* never sent */                                       \
    X(70, UIMSG_NOTIFY_DEVICES_STATE)             /* OnCameraStateNotify, unless the user has changed it */  \
    X(71, UIMSG_NOTIFY_CONF_ENDED_RESULT)         /* OnEndConfResult */                                      \
    X(72, UIMSG_NOTIFY_DEVICES_HOWL_STATUS)       /* OnDevicesHowlStatusNotify */                            \
    X(73, UIMSG_NOTIFY_RECONNECT_STATUS_NOTIFY)   /* never sent */                                           \
    X(74, UIMSG_NOTIFY_RECORD_PERMISSION)         /* never sent */                                           \
    X(75, UIMSG_NOTIFY_RECORD_STATUS)             /* never sent */                                           \
    X(76, UIMSG_NOTIFY_RECORD_TYPE)               /* never sent */                                           \
    X(77, UIMSG_NOTIFY_OPERATE_RECORD_ERROR)      /* never sent */                                           \
    X(78, UIMSG_NOTIFY_RECORD_WHEN_END_CONF)      /* OnRecordWhenEndConfNotify */                            \
    X(79, UIMSG_NOTIFY_DATACONF_NAME_CHANGE)      /* OnShareMemberNameChangeNotify */                        \
    X(80, UIMSG_NOTIFY_CHANGE_VMR_INFO_RESULT)    /* OnModifyVmrInfoResult */                                \
    X(81, UIMSG_NOTIFY_MOBILE_BROADCAST_CHANGE)   /* never sent */                                           \
    X(82, UIMSG_NOTIFY_ONE_KEY_ENTER_CONF_FAILED) /* OnJoinConfFailed */                                     \
    X(83, UIMSG_NOTIFY_ANONY_JOINCONF_NEEDPWD)    /* OnJoinConfFailed */                                     \
    X(84, UIMSG_NOTIFY_ANONY_JOINCONF_FAIL)       /* OnJoinConfFailed */                                     \
    X(85, UIMSG_NOTIFY_ANONY_JOINCONF_LOGINSUCCESS)  /* a guest has logged in */                             \
    X(86, UIMSG_NOTIFY_LOCAL_NET_QUALITY_CHANGE)     /* OnVideoNetQualityChanged */                          \
    X(87, UIMSG_NOTIFY_VIDEO_BW_SWITCH_CAMERA)       /* never sent */                                        \
    X(88, UIMSG_NOTIFY_CORP_CAN_RECORD_CONF)         /* never sent */                                        \
    X(89, UIMSG_NOTIFY_ANONY_JOINCONF_LOGOUT_RESULT) /* OnAnonyJoinConfLogoutNotify */                       \
    X(90, UIMSG_NOTIFY_ADD_ATTENDEE_WITH_PWD_RESULT) /* OnAddAttendeeWithPwdResult */                        \
    X(91, UIMSG_NOTIFY_CREATE_VIDEO_PREVIEW_WND)                                                             \
    X(92, UIMSG_NOTIFY_CONF_PAIR_RESULT)                          /* OnStartQrCodePairResult */              \
    X(93, UIMSG_NOTIFY_CONF_PAIR_CANCEL)                          /* never sent */                           \
    X(94, UIMSG_NOTIFY_ENTER_PAIR_CONF_RESULT)                    /* OnJoinPairConfResult */                 \
    X(95, UIMSG_NOTIFY_STOP_CALL_RINGING)                         /* never sent */                           \
    X(96, UIMSG_NOTIFY_CONF_NOSTREAM)                             /* OnConfNoStreamNotify */                 \
    X(97, UIMSG_NOTIFY_START_CTD_CALL_RESULT)                     /* never sent */                           \
    X(98, UIMSG_NOTIFY_MEDIA_TRACELOG)                            /* never sent */                           \
    X(99, UIMSG_NOTIFY_SERVER_DNSDOMAIN_IP_CHANGE)                /* never sent */                           \
    X(100, UIMSG_NOTIFY_CONF_INFO_WHEN_MEMBER_LIST_CHANGE)        /* more about the joined conference */     \
    X(101, UIMSG_NOTIFY_CALL_INIT_FINISH)                         /* never sent */                           \
    X(102, UIMSG_NOTIFY_PAIR_UNIVERSAL_INFO)                      /* never sent */                           \
    X(103, UIMSG_NOTIFY_UPLOAD_CHR_FILE)                          /* never sent */                           \
    X(104, UIMSG_NOTIFY_PAIRED_OR_CANCELED)                       /* never sent */                           \
    X(105, UIMSG_NOTIFY_CANCEL_PAIRING_REQ)                       /* never sent */                           \
    X(106, UIMSG_NOTIFY_MODIFYCONF_RESULT)                        /* OnModifyConfResult */                   \
    X(107, UIMSG_NOTIFY_LOCK_CONF_RESULT)                         /* OnLockConfResult */                     \
    X(108, UIMSG_NOTIFY_LOCK_SHARE_RESULT)                        /* OnLockShareResult */                    \
    X(109, UIMSG_NOTIFY_AUDIO_SYSAPI_ERR)                         /* OnAudioDeviceSysApiErrorNotify */       \
    X(110, UIMSG_NOTIFY_SVC_ALL_WND_COUNT_NOTIFY)                 /* never sent */                           \
    X(111, UIMSG_NOTIFY_AI_CONF_RECORD_RESULT)                    /* OnAiConfRecordResult */                 \
    X(112, UIMSG_NOTIFY_AI_CONF_RECORD_STATE)                     /* never sent */                           \
    X(113, UIMSG_NOTIFY_AUDIO_END_FILE_NOTIFY)                    /* never sent */                           \
    X(114, UIMSG_NOTIFY_MIC_INPUT_LEVEL_CHANGE)                   /* OnMicInputLevelChanged */               \
    X(115, UIMSG_NOTIFY_EACH_WND_NET_QUALITY_CHANGE)              /* OnVideoNetQualityChanged */             \
    X(116, UIMSG_NOTIFY_LOW_NET_QUALITY_NOTIFY)                   /* never sent */                           \
    X(117, UIMSG_NOTIFY_ANONY_ENTER_CONF_WITH_CONFID_RESULT)      /* OnJoinConfFailed */                     \
    X(118, UIMSG_NOTIFY_DATACONF_LEAVE)                           /* never sent */                           \
    X(119, UIMSG_NOTIFY_SPK_OUTPUT_LEVEL_CHANGE)                  /* OnSpkOutputLevelChanged */              \
    X(120, UIMSG_NOTIFY_IS_SYS_MUTE_NOTIFY)                       /* never sent */                           \
    X(121, UIMSG_NOTIFY_JOIN_CONF_BY_ID_NOTIFY)                   /* never sent */                           \
    X(122, UIMSG_NOTIFY_REQUEST_VERIFYCODE_RESULT)                /* OnRequestVerifycodeResult */            \
    X(123, UIMSG_NOTIFY_CHECK_NEED_SLIDER_AUTH_RESULT)            /* OnCheckNeedSliderAuthResult */          \
    X(124, UIMSG_NOTIFY_JOIN_ANONYMOUS_CONF_BY_VERIFYCODE_RESULT) /* OnJoinConfFailed */                     \
    X(125, UIMSG_NOTIFY_GET_RTC_SIGNATURE_RESULT)                 /* never sent */                           \
    X(126, UIMSG_NOTIFY_CONF_SERVER_TYPE_NOTIFY)                  /* the media engine of the conference */   \
    X(127, UIMSG_NOTIFY_DATACONF_APPSHARINGSTATE)                 /* OnShareConfAppSharingStateNotify */     \
    X(128, UIMSG_NOTIFY_MODIFY_UNMUTE_RESULT)                     /* OnModifyUnmuteResult */                 \
    X(129, UIMSG_NOTIFY_RENAME_SITE_RESULT)                       /* OnRenameAttendeeResult */               \
    X(130, UIMSG_NOTIFY_SET_CHAT_PERMISSION_RESULT)               /* OnSetChatPermissionResult */            \
    X(131, UIMSG_NOTIFY_REINVITE_RESULT_NOTIFY)                   /* never sent */                           \
    X(132, UIMSG_NOTIFY_DATA_START_SHARE_RESULT)                                                             \
    X(133, UIMSG_NOTIFY_DATA_SHARE_RECONNECT_RESULT)            /* OnShareReconnectResult */                 \
    X(134, UIMSG_NOTIFY_AUDIENCELIST_UPDATE)                    /* OnAudienceListChanged */                  \
    X(135, UIMSG_NOTIFY_DATA_RECV_SHARE_FAILED)                 /* OnRecvDataShareFailed */                  \
    X(136, UIMSG_NOTIFY_DATACONF_RECV_WBDATA)                   /* OnWhiteBoardRenderNotify */               \
    X(137, UIMSG_NOTIFY_CONF_SELF_INFO_NOTIFY)                  /* never sent */                             \
    X(138, UIMSG_NOTIFY_HIGH_CPU_CAMERA_CLOSE_NOTIFY)           /* never sent */                             \
    X(139, UIMSG_NOTIFY_ALLOW_AUDIENCE_SPEAK_RESULT)            /* OnAllowAudienceSpeakResult */             \
    X(140, UIMSG_NOTIFY_ALLOW_AUDIENCE_JOIN_RESULT)             /* OnAllowAudienceJoinResult */              \
    X(141, UIMSG_NOTIFY_CONF_WAIT_NOTIFY)                       /* never sent */                             \
    X(142, UIMSG_NOTIFY_CONF_PAUSE_RESULT)                      /* OnPauseConfResult */                      \
    X(143, UIMSG_NOTIFY_VOICE_DETECT_NOTIFY)                    /* OnVoiceDetectNotify */                    \
    X(144, UIMSG_NOTIFY_OPEN_SUBTITLE_RESULT)                   /* OnOpenSubtitleResult */                   \
    X(145, UIMSG_NOTIFY_SUBTITLE_MSG_IND)                       /* OnRealTimeSubtitleNotify */               \
    X(146, UIMSG_NOTIFY_SET_LANGUAGE_CAHANNEL_RESULT)           /* never sent */                             \
    X(147, UIMSG_NOTIFY_INTERPRETER_CONFIRM_RESULT)             /* OnInterpreterConfirmResult */             \
    X(148, UIMSG_NOTIFY_LINK_JOIN_CONF_RESULT)                  /* OnJoinConfFailed */                       \
    X(149, UIMSG_NOTIFY_SUBTITLE_MSG_EX_IND)                    /* OnSubtitleNotify */                       \
    X(150, UIMSG_NOTIFY_SET_AUDIENCE_LAYOUT_RESULT)             /* OnSetAudienceLayoutResult */              \
    X(151, UIMSG_NOTIFY_PROCESS_CIRCLE_NOTIFY)                  /* never sent */                             \
    X(152, UIMSG_NOTIFY_CAPTURE_TYPE_CHANGED_NOTIFY)            /* never sent */                             \
    X(153, UIMSG_NOTIFY_CALL_RINGBACK_NOTIFY)                   /* never sent */                             \
    X(154, UIMSG_NOTIFY_ASYN_ADD_ATTENDEE_RESULT)               /* OnAsyncAddAttendeeResult */               \
    X(155, UIMSG_NOTIFY_CAMERA_START_ERR)                       /* OnCameraStartErrorNotify */               \
    X(156, UIMSG_NOTIFY_CHAIRMAN_RENAME_RESULT)                 /* OnRenameAttendeeResult */                 \
    X(157, UIMSG_NOTIFY_SET_COHOST_RESULT)                      /* OnSetCohostResult */                      \
    X(158, UIMSG_NOTIFY_LOCAL_RECORD_MODE_CHANGE)               /* OnSetLocalRecordModeResult */             \
    X(159, UIMSG_NOTIFY_LOCAL_RECORD_GRANT_ATTENDEE_RESULT)     /* OnGrantLocalRecordPermissionResult */     \
    X(160, UIMSG_NOTIFY_LOCAL_RECORD_GRANT_ALL_ATTENDEE_RESULT) /* never sent */                             \
    X(161, UIMSG_NOTIFY_LOCAL_RECORD_TRANSCODE_NOTIFY)          /* never sent */                             \
    X(162, UIMSG_NOTIFY_SWITCH_ROLE_BY_CHAIRMAN_RESULT)         /* OnSwitchRoleByChairmanResult */           \
    X(163, UIMSG_NOTIFY_SWITCH_ROLE_NOTIFY)                     /* OnSwitchRoleNotify */                     \
    X(164, UIMSG_NOTIFY_QUERY_HISTORY_CONFLIST_RESULT)          /* OnQueryHistoryConflistResult */           \
    X(165, UIMSG_NOTIFY_JOIN_VMR_CONF_CONFLICT)                 /* OnJoinConfFailed */                       \
    X(166, UIMSG_NOTIFY_QUERY_HISTORY_CONF_ATTENDEE_RESULT)     /* OnQueryHistoryConfAttendeeResult */       \
    X(167, UIMSG_NOTIFY_QUERY_HISTORY_CONF_RECORD_FILE_RESULT)  /* OnQueryHistoryConfRecordFileResult */     \
    X(168, UIMSG_NOTIFY_QUERY_LOCAL_HISTORY_CONFLIST_RESULT)    /* OnQueryLocalHistoryConflistResult */      \
    X(169, UIMSG_NOTIFY_INVITE_SHARE)                           /* OnInviteShareNotify */                    \
    X(170, UIMSG_NOTIFY_ANSWER_SHARE)                           /* OnAnswerShareNotify */                    \
    X(171, UIMSG_NOTIFY_INVITE_SHARE_RESULT)                    /* OnInviteShareResult */                    \
    X(172, UIMSG_NOTIFY_ANSWER_SHARE_RESULT)                    /* OnAnswerShareResult */                    \
    X(173, UIMSG_NOTIFY_QUERY_ATTENDEE_NUMBER_NOTIFY)           /* OnAudienceInfoSizeChanged */              \
    X(174, UIMSG_NOTIFY_ALLOW_WAITING_ATTENDEE_ENTER_RESULT)    /* OnAllowWaitingAttendeeEnterResult */      \
    X(175, UIMSG_NOTIFY_MOVE_TO_WAITING_ROOM_RESULT)            /* OnMoveToWaitingRoomResult */              \
    X(176, UIMSG_NOTIFY_OPEN_WAITING_ROOM_RESULT)               /* OnOpenWaitingRoomResult */                \
    X(177, UIMSG_NOTIFY_SET_CALL_IN_RESTRICTION_RESULT)         /* OnSetCallInRestrictionResult */           \
    X(178, UIMSG_NOTIFY_REMOVE_WAITING_ATTENDEE_RESULT)         /* OnRemoveWaitingAttendeeResult */          \
    X(179, UIMSG_NOTIFY_WAITINGLIST_UPDATE)                     /* OnWaitingListChanged */                   \
    X(180, UIMSG_NOTIFY_WAITING_ROOM_INFO)                      /* OnWaitingRoomInfoNotify */                \
    X(181, UIMSG_NOTIFY_ENTER_WAITING_ROOM_NOTIFY)              /* never sent */                             \
    X(182, UIMSG_NOTIFY_UPLOAD_KEY_LOG_NOTIFY)                  /* OnUploadKeyLogNotify */                   \
    X(183, UIMSG_NOTIFY_ROLL_CALL_CHANGE_NOTIFY)                /* never sent */                             \
    X(184, UIMSG_NOTIFY_STOP_LOCAL_RECORD_REASON)               /* OnLocalRecordStopNotify */                \
    X(185, UIMSG_NOTIFY_DATA_SHARE_OUT_OF_MEMORY)               /* never sent */                             \
    X(186, UIMSG_NOTIFY_COMMERCIAL_STATUS_CHANGE)               /* OnCommercialStatusChanged */              \
    X(187, UIMSG_NOTIFY_BP_RESULT_NOTIFY)                       /* OnVirtualBackgroundErrorNotify */         \
    X(188, UIMSG_NOTIFY_AUDIO_FRAME_NOTIFY)                     /* OnAudioFrameNotify */                     \
    X(189, UIMSG_NOTIFY_ALLOW_ATTENDEERENAME_RESULT)            /* OnAllowAttendeeRenameResult */            \
    X(190, UIMSG_NOTIFY_LOCAL_RECORD_AUDIO_NOTIFY)              /* never sent */                             \
    X(191, UIMSG_NOTIFY_LOCAL_RECORD_VIDEO_NOTIFY)              /* never sent */                             \
    X(192, UIMSG_NOTIFY_LOCAL_RECORD_DATA_NOTIFY)               /* never sent */                             \
    X(193, UIMSG_NOTIFY_LOCAL_RECORD_IMAGE_NOTIFY)              /* never sent */                             \
    X(194, UIMSG_NOTIFY_LOCAL_RECORD_STATE_NOTIFY)              /* OnLocalRecordStateNotify */               \
    X(195, UIMSG_NOTIFY_CONF_NOSTREAM_RECOVER)                  /* sound and pictures arrive again */        \
    X(196, UIMSG_NOTIFY_DATACONF_START_ANNOTATION_RESULT)       /* OnStartAnnotationNotify */                \
    X(197, UIMSG_NOTIFY_SITE_INFO_NOTIFY)                       /* OnSiteInfoNotify */                       \
    X(198, UIMSG_NOTIFY_RETRIEVE_CHAIRMAN_RESULT)               /* OnRetrieveChairmanResult */               \
    X(199, UIMSG_NOTIFY_REQUEST_LOCAL_RECORD_PERMISSION_RESULT) /* OnRequestLocalRecordPermissionResult */   \
    X(200, UIMSG_NOTIFY_REQUEST_STAET_CLOUD_RECORD_RESULT)      /* OnRequestStartCloudRecordResult */        \
    X(201, UIMSG_NOTIFY_AUDIO_QUALITY)                          /* OnAudioQualityNotify */                   \
    X(202, UIMSG_NOTIFY_AUDIO_ECHO_DETECTED)                    /* OnAudioEchoDetectedNotify */              \
    X(203,                                                                                                   \
      UIMSG_NOTIFY_MODIFY_INTERRUPT_SHARE_PERMISSION_RESULT) /* OnModifyInterruptSharePermissionResult */    \
    X(204, UIMSG_NOTIFY_AUDIO_BGM_DETECT)                    /* OnAudioBGMDetectResult */                    \
    X(205, UIMSG_NOTIFY_AUDIO_RECV_SHARE_SOUND)              /* never sent */                                \
    X(206, UIMSG_NOTIFY_DATACONF_IND_ANNOTATION_NOTIFY)      /* never sent */                                \
    X(207, UIMSG_NOTIFY_DATACONF_SCREEN_DATA_CHANGED)        /* OnScreenDataChangedNotify */                 \
    X(208, UIMSG_NOTIFY_DATACONF_SCREEN_SIZE_INFO)           /* OnScreenSizeChangedNotify */                 \
    X(209, UIMSG_NOTIFY_SHARING_CODEC_TYPE_NOTIFY)           /* OnSharingCodecTypeNotify */                  \
    X(210, UIMSG_NOTIFY_START_SHARE_RESULT_NOTIFY)           /* OnStartDataShareNotify */                    \
    X(211, UIMSG_NOTIFY_LOAD_WINDOW)                         /* OnDataShareLoadWindowNotify */               \
    X(212, UIMSG_NOTIFY_AUX_RECEIVE_DATA_SHARE)              /* OnAuxDataSharingListNotify */                \
    X(213, UIMSG_NOTIFY_AUX_START_ANNOTATION_RESULT)         /* OnAuxStartAnnotationNotify */                \
    X(214, UIMSG_NOTIFY_DATACONF_SWITCH_CAPTURE_TYPE_NOTIFY) /* OnShareCaptureTypeNeedSwitchNotify */        \
    X(215, UIMSG_NOTIFY_RECV_KEY_FRAME)                      /* OnRecvKeyFrameNotify */                      \
    X(216, UIMSG_NOTIFY_LOCK_SHARE_EX_RESULT)                /* OnLockShareExResult */                       \
    X(217, UIMSG_NOTIFY_QOS_INFO_CHANGE_NOTIFY)              /* OnConfVideoResolutionChanged */              \
    X(218, UIMSG_NOTIFY_AUDIO_START_PLAY_RESULT)             /* OnAudioStartPlayResult */                    \
    X(219, UIMSG_NOTIFY_AUX_SCREEN_SIZE_INFO)                /* OnAuxScreenSizeChangedNotify */              \
    X(220, UIMSG_NOTIFY_CAPTURE_FALLBACK_NOTIFY)             /* never sent */                                \
    X(221, UIMSG_NOTIFY_INVALID)                             /* never sent */

enum {
#define QVO_NOTIFICATION_ID(id, name) name = id,
    QVO_NOTIFICATIONS(QVO_NOTIFICATION_ID)
#undef QVO_NOTIFICATION_ID
};

#endif
