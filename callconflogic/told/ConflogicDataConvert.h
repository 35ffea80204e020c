#pragma once

#include <cstdint>
#include <string_view>

#include "qvo/capi/attendee_records.h"
#include "qvo/capi/data_records.h"
#include "qvo/capi/display_qos.h"
#include "qvo/capi/document_records.h"
#include "qvo/capi/join_notify_records.h"
#include "qvo/capi/member_records.h"
#include "qvo/capi/query_records.h"
#include "qvo/sdk/callbacks.h"
#include "util/OwnedRecord.h"

struct ConfInfoRecord;

/// Converts the library's records to those of the C++ interface. Callers pass zeroed targets. A record that
/// points to arrays is returned together with them. A text that does not fit leaves its field empty, which is
/// logged. Any thread.
class ConflogicDataConvert {
    template <class Record>
    using Owned = OwnedRecord<Record>;
    template <class Item>
    using List = QVOSDK::QvoList<Item>;

public:
    /// The number that the text is, or 0 for any other text, such as a date. Milliseconds since 1970 are
    /// converted to seconds, unless `keepMilliseconds` is true.
    static int64_t StringToInt64OrZero(std::string_view text, bool keepMilliseconds = false);

    /// Seconds since 1970 for "2026-12-23 04:51:00", read as local time. 0 for an empty text, -1 for a text
    /// that is no time.
    static int64_t StringToDatetime(std::string_view text);
    /// The same for a text in UTC. 0 for a text that is no time.
    static int64_t ZeroTimeZoneToLocalTimeZone(std::string_view text);

    // ---- Planned and past conferences ----
    static Owned<QVOSDK::tagVmrInfoList> ConfLogicToQvoSDKVmrInfoSet(const tagQvoVmrInfo& source);
    static void ConfLogicToQvoSDKVmrInfo(const tagQvoVmrInfo& source, QVOSDK::tagVmrInfo& target);
    static Owned<QVOSDK::tagConfDetailInfo> ConfLogicToQvoSDKConfDetailInfo(const tagQvoConfInfo& source);
    static Owned<QVOSDK::tagConfListInfo> ConfLogicToQvoSDKConfListResult(const tagQvoConfList& source);
    static Owned<QVOSDK::tagCreateConfResult> ConfLogicToQvoSDKCreateConfResult(
        const tagQvoCreateConfResult& source);
    static Owned<QVOSDK::tagHistoryConfListInfo> ConfLogicToQvoSDKHistoryConfListInfo(
        const tagQvoHistoryConfList& source);
    static Owned<QVOSDK::tagHistoryConfAttendeeResult> ConfLogicToQvoSDKHistoryConfAttendeeResult(
        const tagQvoHistoryConfAttendeeList& source);
    static void ConfLogicToQvoSDKBasicConfInfo(const tagQvoBasicConfInfo& source,
                                               QVOSDK::tagBasicConfInfo& target);
    static void ConfLogicToQvoSDKDocFileListInfo(const tagQvoDocFileList& source,
                                                 List<QVOSDK::tagDocFileInfo>& target);

    // ---- Joining a conference ----
    static void ConfLogicToQvoSDKConfConflictInfo(const tagQvoConflictConfInfo& source,
                                                  QVOSDK::tagJoinConfFailedInfo& target);
    static void ConfLogicToQvoSDKConfConnectedInfo(const ConfInfoRecord& source,
                                                   QVOSDK::tagConfConnectedInfo& target);
    static void ConfLogicToQvoSDKPairedInfo(const tagQvoPairedInfo& source, QVOSDK::tagPairedInfo& target);
    static void ConfLogicToQvoSDKPairReqInfo(const tagQvoPairReqInfo& source, QVOSDK::tagPairReqInfo& target);

    // ---- In a conference ----
    static void ConfLogicToQvoSDKRealTimeSubtitleInfo(const tagQvoSubtitleInfo& source,
                                                      QVOSDK::tagRealTimeSubtitleInfo& target);
    static void ConfLogicToQvoSDKSubtitleInfo(const tagQvoSubtitleInfoEx& source,
                                              QVOSDK::tagSubtitleInfo& target);
    static void ConfLogicToQvoSDKSetCohostResult(const tagQvoSetCohostResult& source,
                                                 QVOSDK::tagSetCohostResult& target);
    static void ConfLogicToQvoSDKStateInfo(const tagQvoShareStateResult& source,
                                           QVOSDK::tagShareStateInfo& target);

    // ---- Shared content ----
    static void QvoSDKToScreenShareInfo(const tagQvoScreenShareInfo& source,
                                        QVOSDK::tagScreenShareInfo& target);
    static void QvoSDKToWhiteBoradInfo(const tagQvoWhiteBoardInfo& source, QVOSDK::tagWhiteBoardInfo& target);
    static void QvoSDKToRemoteControlStatus(const tagQvoRemoteControlStatus& source,
                                            QVOSDK::tagRemoteControlStatus& target);
    static void QvoSDKToDataMemberInfo(const tagQvoDataMemberInfo& source, QVOSDK::tagDataMemberInfo& target);

    // ---- Statistics. Entries are added to the application's lists ----
    static void ConfLogicToQvoSDKRTCAudioQOSInfo(const tagQvoRtcDialogStreamInfo& source,
                                                 List<QVOSDK::tagAudioQOSInfo>* target);
    static void ConfLogicToQvoSDKRTCVideoQOSInfo(const tagQvoRtcDialogStreamInfo& source,
                                                 List<QVOSDK::tagVideoQOSInfo>* target);
    static void CopyDataConfStreamInfo(const tagQvoRtcDialogStreamInfo& source,
                                       List<QVOSDK::tagDataConfStreamInfo>* target);
    static void CopyDataConfQOSInfo(const tagQvoRtcDialogStreamInfo& source,
                                    QVOSDK::tagDataConfQOSInfo* target);
};
