#include "sdkimpl/ConflogicDataConvert.h"
#include "util/Pending.h"

// clang-format off
QVO_PENDING void ConflogicDataConvert::ConfLogicToQvoSDKVmrInfo(const tagQvoVmrInfo&, QVOSDK::tagVmrInfo&) {}
QVO_PENDING OwnedRecord<QVOSDK::tagVmrInfoList> ConflogicDataConvert::ConfLogicToQvoSDKVmrInfoSet(const tagQvoVmrInfo&) { return {}; }
QVO_PENDING OwnedRecord<QVOSDK::tagConfDetailInfo> ConflogicDataConvert::ConfLogicToQvoSDKConfDetailInfo(const tagQvoConfInfo&) { return {}; }
QVO_PENDING OwnedRecord<QVOSDK::tagConfListInfo> ConflogicDataConvert::ConfLogicToQvoSDKConfListResult(const tagQvoConfList&) { return {}; }
QVO_PENDING OwnedRecord<QVOSDK::tagCreateConfResult> ConflogicDataConvert::ConfLogicToQvoSDKCreateConfResult(const tagQvoCreateConfResult&) { return {}; }
QVO_PENDING OwnedRecord<QVOSDK::tagHistoryConfListInfo> ConflogicDataConvert::ConfLogicToQvoSDKHistoryConfListInfo(const tagQvoHistoryConfList&) { return {}; }
QVO_PENDING OwnedRecord<QVOSDK::tagHistoryConfAttendeeResult> ConflogicDataConvert::ConfLogicToQvoSDKHistoryConfAttendeeResult(const tagQvoHistoryConfAttendeeList&) { return {}; }
QVO_PENDING void ConflogicDataConvert::ConfLogicToQvoSDKBasicConfInfo(const tagQvoBasicConfInfo&, QVOSDK::tagBasicConfInfo&) {}
QVO_PENDING void ConflogicDataConvert::ConfLogicToQvoSDKRTCAudioQOSInfo(const tagQvoRtcDialogStreamInfo&, QVOSDK::QvoList<QVOSDK::tagAudioQOSInfo>*) {}
QVO_PENDING void ConflogicDataConvert::ConfLogicToQvoSDKRTCVideoQOSInfo(const tagQvoRtcDialogStreamInfo&, QVOSDK::QvoList<QVOSDK::tagVideoQOSInfo>*) {}
