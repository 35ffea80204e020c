/*
 * Passes on the results of requests about members, follows who is sharing, and hands over the list
 * of sensitive words. Results arrive in msg.param2 and go to the UI, with details from the payload
 * where the handler uses one. News about sharing comes in two ways, by user id through
 * DealShareState and by list entry through FollowShare. Both lead to KeepSharer, which maintains
 * the single sharer in MemberLists.
 */
#include "confctrl/ConfInfoRecord.h"
#include "confctrl/ConfMemberManager.h"
#include "confctrl/CurrentConf.h"
#include "confctrl/ParticipantUserHelper.h"
#include "confctrl/SortedContainer.h"
#include "msgcenter/CallbackToQvosdkHelper.h"
#include "oko_confctrl/event_payloads.h"
#include "qvo/notifications.h"
#include "qvo/sdk/ctrl_records.h"
#include "util/Copy.h"
#include "util/Log.h"
#include "util/OwnedRecord.h"
#include "util/UtEventNotify.h"

// What became of requests about members, who shares, and words that nobody is to write.

// ---- Inviting and removing ----

void ConfMemberManager::HandleAddAttendeeResult(const OkoMsgData& msg) {
    const int result = static_cast<int>(msg.param2);
    MsgCenter::NotifyUI(UIMSG_NOTIFY_ADD_ATTENDEE_RESULT, result);
    UtEventNotify::AddUtEventAddAttendee(result, Detail().confStatus.confId);
}

void ConfMemberManager::HandleAsynAddAttendeeResult(const OkoMsgData& msg) {
    // The overall result goes out first, so the UI hears of it even when there are no results for
    // single attendees.
    MsgCenter::NotifyUI(UIMSG_NOTIFY_ASYN_ADD_ATTENDEE_RESULT, static_cast<int>(msg.param2));
    const auto* results = Payload<tagCONFCTRL_S_ADD_ATTENDEE_RESULT>(msg);
    if (!results || !results->attendees || results->count == 0) {
        LOG(Error) << "attendeeSize is 0";
        return;
    }
    const OwnedRecord<QVOSDK::tagAddAttendeeResultList> list;
    list->count = results->count;
    list->attendees = list.NewArray<QVOSDK::tagAddAttendeeResultInfo>(results->count);
    for (uint32_t i = 0; i < results->count; ++i) {
        COPY_FIELDS(list->attendees[i], results->attendees[i], number, accountId, orgId, result);
        // COPY_FIELDS pairs fields of the same name. These two differ in name, so the text is
        // copied by itself.
        CopyText(list->attendees[i].extendedField, results->attendees[i].returnDesc);
    }
    CallbackToQvosdkHelper::OnAsyncAddAttendeeResult(list.Share());
}

void ConfMemberManager::HandleDelAttendeeResult(const OkoMsgData& msg) {
    MsgCenter::NotifyUI(UIMSG_NOTIFY_DEL_ATTENDEE_RESULT, static_cast<int>(msg.param2));
}

// ---- Invitations to share ----

template <uint32_t msgId>
static void TellShareResult(const OkoMsgData& msg) {
    // Without a payload this stays zero and the UI still gets the result code. It is a local
    // variable, so the pointer passed below is good only until this function returns.
    tagQvoShareStateResult outcome{};
    if (const auto* answer = Payload<tagCONFCTRL_S_INVITE_SHARE_INFO>(msg)) {
        const ParticipantId pid(copying::TextOf(answer->participantId));
        outcome = {answer->isShare, ParticipantUserHelper::GetInstance().GetUserIdByPid(pid)};
    }
    MsgCenter::NotifyUI<msgId>(static_cast<int>(msg.param2), 0, &outcome);
}

void ConfMemberManager::HandleInviteShareResult(const OkoMsgData& msg) {
    TellShareResult<UIMSG_NOTIFY_INVITE_SHARE_RESULT>(msg);
}
void ConfMemberManager::HandleAnswerShareResult(const OkoMsgData& msg) {
    TellShareResult<UIMSG_NOTIFY_ANSWER_SHARE_RESULT>(msg);
}

// ---- Who shares ----

/// Keeps in mind who began last. `member` is null for somebody who is in none of the lists.
static void KeepSharer(const std::string& participantId, bool isSharing, const tagQvoMemberInfo* member) {
    // Say A is the sharer. If B begins, B takes A's place. A's later stop then no longer matches
    // and is ignored, and only B's stop empties the record.
    SharingParticipant& sharer = MemberLists::Get().sharer;
    // An empty record has an empty id, so an empty id would pass for the known sharer.
    if (participantId.empty()) return;
    const bool isKnown = sharer.participantId == participantId;
    if (isKnown == isSharing) return;  // shares on, or another one does not share
    if (isKnown) {
        sharer = {};
        return;
    }
    sharer.participantId = participantId;
    sharer.isSharing = 1;
    // With a null `member` both flags become false, but the sharer is still remembered by id.
    sharer.isSelf = member && member->isSelf;
    sharer.hasRequestAnnotationCapability = member && member->hasRequestAnnotationCapability;
    LOG(Info) << "m_stShareingPart.hasRequesiAnnoCapability = " << sharer.hasRequestAnnotationCapability
              << ", m_stShareingPart.share = " << sharer.isSharing
              << ", m_stShareingPart.participantId = " << sharer.participantId;
}

void ConfMemberManager::DealShareState(uint32_t userId, bool isSharing, bool notify) {
    MemberLists& lists = MemberLists::Get();
    // The audio list is asked only if the video list does not have the user.
    SortMemberMap::Ptr member = lists.video.Share(userId);
    if (!member) member = lists.audio.Share(userId);
    if (member && member->isSharing != static_cast<uint32_t>(isSharing)) {
        // The lists share their records with others, so a changed copy is made and the old record
        // stays as it was.
        const auto changed = std::make_shared<tagQvoMemberInfo>(*member);
        changed->isSharing = isSharing;
        member = changed;
        // Every list that already has the user gets the same new record, so they agree. A list
        // without the user is not given one.
        for (SortMemberMap* list : {&lists.video, &lists.audio, &lists.realAudio, &lists.handsUp}) {
            if (list->IsExistMem(userId)) list->Add(member);
        }
        if (lists.all.IsExistMem(userId)) CallbackToQvosdkHelper::NotifyAttendeeListChanged({member});
    }
    // Does not depend on a change: with `notify` set, the callbacks run even if the member already
    // had this state.
    if (member && notify) {
        CallbackToQvosdkHelper::OnAttendeeListChanged(true);
        if (ConfInfoRecord* conf = CurrentConf()) {
            SelfInfo& self = conf->m_selfInfo;
            LOG(Info) << "pConf->GetConfDetail().m_selfInfo.isShare = " << self.isSharing
                      << ", share = " << isSharing << ", selfUserId: " << self.userId
                      << ", sharedId: " << userId;
            if (self.userId == userId) {
                self.isSharing = isSharing;
                CallbackToQvosdkHelper::OnSelfStateInfoChanged(*conf);
            }
        }
    }
    // Runs in every case, also without `notify` or when no list has the user.
    KeepSharer(ParticipantUserHelper::GetInstance().GetPidByUserId(userId), isSharing, member.get());
}

/// What an attendee list says of somebody's share. Only shares of others count as changes.
void ConfMemberManager::FollowShare(const tagQvoMemberInfo& member, ShareChanges& changes) {
    // Comes before the check for oneself, so one's own share is remembered although it is no
    // change for the caller. For others, take A as the previous sharer: A no longer sharing sets
    // hasChanged, B sharing sets both flags, and A still sharing or B not sharing sets nothing.
    KeepSharer(member.participantId, member.isSharing != 0, &member);
    if (member.isSelf) return;
    if (changes.previousSharer == member.participantId) {
        // Only ever adds to the flag, so a change found in an earlier entry is kept.
        changes.hasChanged |= !member.isSharing;
    } else if (member.isSharing) {
        changes.isAnotherSharing = true;
        changes.hasChanged = true;
    }
}

// ---- Sensitive words ----

void ConfMemberManager::HandleSensitiveWordUpdate(const OkoMsgData& msg) {
    const auto* list = Payload<tagCONFCTRL_S_SENSITIVE_WORD_LIST>(msg);
    if (!list) {
        LOG(Error) << "param is null!";
        return;
    }
    if (!list->sensitive_words) LOG(Warn) << "empty sensitive_words";
    // A null array gives an empty list whatever the count says, and the callback still runs with
    // it.
    std::vector<QVOSDK::tagSensitiveWordInfo> words(list->sensitive_words ? list->count : 0);
    for (size_t i = 0; i < words.size(); ++i) {
        COPY_FIELDS(words[i], list->sensitive_words[i], word, wordType);
    }
    CallbackToQvosdkHelper::OnSensitiveWordChanged(std::move(words));
}
