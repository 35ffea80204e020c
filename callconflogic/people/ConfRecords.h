#pragma once

#include "msgcenter/OkoMsgData.h"
#include "oko_confctrl/chat_records.h"
#include "oko_confctrl/conf_records.h"
#include "qvo/capi/booking_records.h"
#include "qvo/capi/document_records.h"
#include "qvo/capi/join_notify_records.h"
#include "qvo/capi/query_records.h"
#include "qvo/result_codes.h"
#include "qvo/sdk/chat.h"
#include "util/OwnedRecord.h"

// Converts records about conferences from the application's form to that of conference control, and back. A
// text that does not fit leaves its field empty, which is logged. A number that is unknown on the other side
// becomes 0. Arrays are copied with their record.

/// The result of a query. An answer without its record is a failure. For lists, see ListOf.
inline int ResultOf(const OkoMsgData& answer, const void* record) {
    return answer.param1 == 0 && !record ? SDKERR_FAILED : static_cast<int>(answer.param1);
}

/// The list in an answer. An empty list may come without a record. Null if the query has failed.
template <class List>
const List* ListOf(const OkoMsgData& answer) {
    static constexpr List kEmpty{};
    const List* list = Payload<List>(answer);
    return list || answer.param1 != 0 ? list : &kEmpty;
}

// ---- For conference control ----

tagCONFCTRL_S_ATTENDEE ToOko(const tagQvoAttendeeInfo& attendee);
OwnedRecord<tagCONFCTRL_S_CREATE_CONF_INFO> ToOko(const tagQvoCreateConfInfo& info);
OwnedRecord<tagCONFCTRL_S_BOOK_CONF_INFO> ToOko(const tagQvoBookConfInfo& info);
OwnedRecord<tagCONFCTRL_S_MODIFY_CONF_INFO> ToOko(const tagQvoModifyConfInfo& info);
OwnedRecord<tagCONFCTRL_S_BOOK_CYCLE_CONF_INFO> ToOko(const tagQvoBookCycleConfParam& param);
OwnedRecord<tagCONFCTRL_S_MODIFY_CYCLE_CONF_INFO> ToOko(const tagQvoModifyCycleConfParam& param);

// ---- For the application ----

tagQvoAttendeeInfo ToLocal(const tagCONFCTRL_S_ATTENDEE& attendee);
OwnedRecord<tagQvoCreateConfResult> ToLocal(const tagCONFCTRL_S_CREATE_CONF_RESULT& result);
OwnedRecord<tagQvoCreateConfResult> ToLocal(const tagCONFCTRL_S_BOOK_CYCLE_CONF_RESULT& result);
OwnedRecord<tagQvoConfInfo> ToLocal(const tagCONFCTRL_S_CONF_INFO& info, bool withAttendees = true);
OwnedRecord<tagQvoConfList> ToLocal(const tagCONFCTRL_S_CONF_LIST& list);
OwnedRecord<tagQvoHistoryConfList> ToLocal(const tagCONFCTRL_S_HISTORY_CONF_LIST& list);
OwnedRecord<tagQvoHistoryConfAttendeeList> ToLocal(const tagCONFCTRL_S_HISTORY_CONF_ATTENDEE& list);
OwnedRecord<tagQvoVmrInfo> ToLocal(const tagCONFCTRL_S_VMR_INFO& info);
OwnedRecord<tagQvoBasicConfInfo> ToLocal(const tagCONFCTRL_S_BASIC_CONF_INFO& info);
/// Without the handle and the call id, which are parameters of the event.
tagQvoConfIncomingInfo ToLocal(const tagCONFCTRL_S_CONF_INCOMING_INFO& info);

OwnedRecord<tagQvoDocFileList> ToLocal(const tagCONFCTRL_S_DOC_FILE_LIST& list);
OwnedRecord<tagQvoNonceInfo> ToLocal(const tagCONFCTRL_S_NONCE_INFO& nonce);
tagQvoVoteInfo ToLocal(const tagCONFCTRL_S_VOTE_INFO& vote);
OwnedRecord<QVOSDK::tagLatestChatMessageInfo> ToLocal(const tagCONFCTRL_S_LATEST_CHAT_MESSAGE_INFO& info);
OwnedRecord<QVOSDK::tagQueryChatMessageResultInfo> ToLocal(
    const tagCONFCTRL_S_QUERY_CHAT_MESSAGE_RESULT& result);
QVOSDK::tagSendChatMessageResultInfo ToLocal(const tagCONFCTRL_S_SEND_CHAT_MESSAGE_RESULT& result);
