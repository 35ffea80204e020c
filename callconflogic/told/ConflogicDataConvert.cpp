/*
 * Fills the records of the C++ interface from the library's records, one function for each kind of
 * record. COPY_FIELDS takes over fields whose value needs no change, while a value that must be
 * translated or limited is set by hand next to it. A field can be left untouched when its source
 * value is unknown, so the functions rely on targets that start out zeroed. The functions for
 * lists add to what the target already holds, and the list of stream statistics is built by way of
 * the record of the same statistics. No state is kept between calls.
 */
#include "told/ConflogicDataConvert.h"

#include <charconv>

#include "people/ConfInfoRecord.h"
#include "util/Copy.h"
#include "util/DataConvert.h"

using namespace QVOSDK;

int64_t ConflogicDataConvert::StringToInt64OrZero(std::string_view text, bool keepMilliseconds) {
    constexpr int64_t kLargestSeconds = 100000000000;  // a larger number is a time in milliseconds
    const char* const end = text.data() + text.size();
    int64_t number = 0;
    // Only a text that is a number from its first to its last character passes: "2026-12-23" stops
    // at the first dash and gives 0, as does a text with a leading space or plus sign. If the
    // number does not fit into int64_t, from_chars leaves `number` at its initial 0, which is then
    // returned.
    if (std::from_chars(text.data(), end, number).ptr != end) return 0;
    // 1700000000000 is above the limit and becomes 1700000000, while 1700000000 is returned as it
    // is. The limit itself still counts as seconds.
    return keepMilliseconds || number <= kLargestSeconds ? number : number / 1000;
}

// ---- Joining a conference ----

void ConflogicDataConvert::ConfLogicToQvoSDKConfConflictInfo(const tagQvoConflictConfInfo& source,
                                                             tagJoinConfFailedInfo& target) {
    COPY_FIELDS(target, source, confId, confPwd, accessNum, isVideoConf, isConflict, conflictConfId,
                conflictConfSubject, conflictConfOwner, isOwnConflictConf);
}

void ConflogicDataConvert::ConfLogicToQvoSDKConfConnectedInfo(const ConfInfoRecord& source,
                                                              tagConfConnectedInfo& target) {
    COPY_FIELDS(target, source.confStatus, confId, vmrConfId, confSubject);
    // The target gets the answer of IsVideoMediaType, not the source's own number, so mediaType
    // must not be added to COPY_FIELDS.
    target.mediaType = IsVideoMediaType(source.confStatus.mediaType);
}

void ConflogicDataConvert::ConfLogicToQvoSDKPairedInfo(const tagQvoPairedInfo& source,
                                                       QVOSDK::tagPairedInfo& target) {
    target.isPaired = source.isPaired;
    target.pairId = 0;
}

void ConflogicDataConvert::ConfLogicToQvoSDKPairReqInfo(const tagQvoPairReqInfo& source,
                                                        QVOSDK::tagPairReqInfo& target) {
    COPY_FIELDS(target, source, pairId, name, number);
}

// ---- In a conference ----

void ConflogicDataConvert::ConfLogicToQvoSDKRealTimeSubtitleInfo(const tagQvoSubtitleInfo& source,
                                                                 tagRealTimeSubtitleInfo& target) {
    COPY_FIELDS(target, source, userId, text, msg, name, aliasCN, aliasEN, extraValue, extraTexts, hasExtra,
                isFinal, reserved1, values2, values1);
    // The language has its own numbering in the C++ interface, so it is converted here and left
    // out of the copied fields.
    target.language = ConvertSubtitleLanguageToQvoSDK(source.language);
}

void ConflogicDataConvert::ConfLogicToQvoSDKSubtitleInfo(const tagQvoSubtitleInfoEx& source,
                                                         tagSubtitleInfo& target) {
    COPY_FIELDS(target, source, userId, text, msg, name, aliasCN, aliasEN, sequence, reserved1, values1,
                extraValue, extraTexts, hasExtra, isFinal, values2);
    target.language = ConvertSubtitleLanguageToQvoSDK(source.language);
}

void ConflogicDataConvert::ConfLogicToQvoSDKSetCohostResult(const tagQvoSetCohostResult& source,
                                                            tagSetCohostResult& target) {
    COPY_FIELDS(target, source, isSet, userId);
}

void ConflogicDataConvert::ConfLogicToQvoSDKStateInfo(const tagQvoShareStateResult& source,
                                                      tagShareStateInfo& target) {
    target.userId = source.userId;
    // States 0 to 3 are passed on. For a larger one, such as 5, the target keeps the 0 that it was
    // zeroed with.
    if (source.state <= 3) target.state = source.state;
}

// ---- Shared content ----

void ConflogicDataConvert::QvoSDKToScreenShareInfo(const tagQvoScreenShareInfo& source,
                                                   tagScreenShareInfo& target) {
    COPY_FIELDS(target, source, confHandle, selfUserId, isAppShare, sharingStateFlag1, sharingStateFlag2,
                isSupportShareStrategy, name, clientDeviceType, number, shareUserId, shareUserNo, timeStamp,
                width, height, hasAnnotation, shareHwnd, isRemoteControlUnsupported);
    // Types 0, 1 and 3 are passed on. The gap matters: 2 becomes 0, like 4 and above.
    const bool isTypeKnown = source.shareType <= 1 || source.shareType == 3;
    target.shareType = isTypeKnown ? source.shareType : 0;
}

void ConflogicDataConvert::QvoSDKToWhiteBoradInfo(const tagQvoWhiteBoardInfo& source,
                                                  tagWhiteBoardInfo& target) {
    COPY_FIELDS(target, source, confHandle, docId, pageId, selfUserId, isSender, number, name, shareUserId,
                shareUserNo, timeStamp, clientDeviceType);
}

void ConflogicDataConvert::QvoSDKToRemoteControlStatus(const tagQvoRemoteControlStatus& source,
                                                       tagRemoteControlStatus& target) {
    COPY_FIELDS(target, source, status, number, name, isGrantedToSelf, isSelf, userId);
}

void ConflogicDataConvert::QvoSDKToDataMemberInfo(const tagQvoDataMemberInfo& source,
                                                  tagDataMemberInfo& target) {
    COPY_FIELDS(target, source, dataUserId, userId, clientDeviceType, name, number, isSelf,
                isRemoteController, isRemoteControlUnsupported);
}

// ---- Lists ----

void ConflogicDataConvert::ConfLogicToQvoSDKDocFileListInfo(const tagQvoDocFileList& source,
                                                            List<tagDocFileInfo>& target) {
    // A null array gives no entries, whatever numOfDoc says. Entries are added behind those
    // already in the target.
    for (uint32_t i = 0; source.docFileInfo && i < source.numOfDoc; ++i) {
        tagDocFileInfo file{};
        COPY_FIELDS(file, source.docFileInfo[i], reserved1, reserved2, fileGuid, fileName, reserved3,
                    reserved4);
        target.push_back(&file);
    }
}

void ConflogicDataConvert::CopyDataConfStreamInfo(const tagQvoRtcDialogStreamInfo& source,
                                                  List<tagDataConfStreamInfo>* target) {
    tagDataConfQOSInfo info{};
    // Goes through a zeroed record so that the copied fields and the limit on the count are
    // defined in one place. The loop below can use shareCount as it is, because
    // CopyDataConfQOSInfo has already limited it.
    CopyDataConfQOSInfo(source, &info);
    for (uint32_t i = 0; i < info.shareCount; ++i) target->push_back(&info.share[i]);
}

void ConflogicDataConvert::CopyDataConfQOSInfo(const tagQvoRtcDialogStreamInfo& source,
                                               tagDataConfQOSInfo* target) {
    // The reported count can be larger than the array. With an array of 4 entries, a count of 6
    // would become 4, and the target states the limited number too.
    target->shareCount = std::min<uint32_t>(source.shareCount, std::size(source.share));
    for (uint32_t i = 0; i < target->shareCount; ++i) {
        COPY_FIELDS(target->share[i], source.share[i], isRecvShare, userId, name, width, height, frameRate,
                    reserved1, byteRate, codecVersion, reserved2, packetLoss, delay, jitter, aliasCN,
                    aliasEN);
    }
}
