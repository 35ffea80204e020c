// The chat of a conference, its documents, votes and notices.

#include <algorithm>
#include <cstdlib>

#include "confctrl/people.h"
#include "oko_confctrl/conf_operations.h"
#include "oko_os_adapter/vesk.h"
#include "sim/notices.h"

namespace confctrl {

namespace {

using Message = tagCONFCTRL_S_CHAT_MESSAGE;

// The id depends only on the conference's uuid, so the stored messages and the events about them
// carry the same group: a uuid of 42 gives group-42.
std::string ChatGroupId(const Meeting& conf) {
    return "group-" + conf.uuid;
}

/// Copies messages into the list of an event. The stored messages name no receivers.
Message* NewMessages(const std::vector<Message>& messages) {
    // An empty list becomes null, which goes with a message count of 0 in the event.
    if (messages.empty()) return nullptr;
    Message* list = sim::NewInner<Message>(messages.size());
    std::copy(messages.begin(), messages.end(), list);
    return list;
}

/// A message without receivers is for all participants.
bool IsReceiver(const Member& member, const std::vector<tagCONFCTRL_S_CHAT_RECEIVER>& receivers) {
    // The uuid is compared as text: the string_view makes the comparison look at the characters
    // and not at the address of the array.
    return receivers.empty() || std::any_of(receivers.begin(), receivers.end(), [&](const auto& receiver) {
               return std::string_view(receiver.userUuid) == member.record.userUuid;
           });
}

/// Stores a message in the chat. The message names its sender.
const Message& Store(Scene& at, const Message& message) {
    Message stored = message;
    stored.sendTime = VESK_GetSystemTime();
    // This must be read before the message is appended. The first message gets 1, so the message
    // with sequence n lies at index n - 1, and oko_confctrl_query_chat_message relies on that.
    stored.sequence = at.conf.chat.size() + 1;
    // The pointer would outlive its list: oko_confctrl_send_chat_message has already freed the
    // receivers when the message is stored.
    stored.receivers = nullptr;
    stored.receiverSize = 0;
    Put(stored.groupId, ChatGroupId(at.conf));
    // An id that the sender has chosen is kept. Otherwise the sequence makes one, so the third
    // message becomes message-3.
    if (!*stored.messageId) Put(stored.messageId, "message-" + std::to_string(stored.sequence));
    return at.conf.chat.emplace_back(stored);
}

tagCONFCTRL_S_LATEST_CHAT_MESSAGE_INFO LatestMessage(const Meeting& conf) {
    // The chat must not be empty here. The callers store a message first.
    const Message& stored = conf.chat.back();
    tagCONFCTRL_S_LATEST_CHAT_MESSAGE_INFO info{{}, stored.sequence, 1, NewMessages({stored})};
    Put(info.groupId, ChatGroupId(conf));
    return info;
}

/// Sends a message to all participants, or a private one only to its receivers.
void SendMessage(Scene& at, const Message& message,
                 const std::vector<tagCONFCTRL_S_CHAT_RECEIVER>& receivers) {
    // The message is stored before the loop, because LatestMessage takes its content, time and ids
    // from the end of the chat.
    Store(at, message);
    for (const auto& [handle, member] : at.conf.members) {
        // The sender is left out and learns the time, id and sequence from the answer to the
        // request instead.
        if (member.get() == &at.me || !IsReceiver(*member, receivers)) continue;
        // This is a function and not a finished value, so that each event can get a list of its
        // own from NewMessages instead of sharing one pointer.
        const auto latest = [&] { return LatestMessage(at.conf); };
        if (member->place == sim::Place::Inside) Tell<CONFCTRL_E_EVT_CONF_IM_NOTIFY>(*member, latest);
        // IsReceiver also lets a message without receivers through, so the second condition is
        // what keeps messages for all participants out of the waiting room.
        if (member->place == sim::Place::Waiting && !receivers.empty()) {
            Tell<CONFCTRL_E_EVT_WAITING_ROOM_IM_NOTIFY>(*member, latest);
        }
    }
}

}  // namespace

// Sends the words if there are some, or if the member still has some from an earlier call. When
// the list becomes empty, the member thus gets one empty list that clears the old one, and later
// calls send nothing until there are words again.
void TellSensitiveWords(Member& member) {
    const std::vector<std::string>& words = member.meeting->sensitiveWords;
    if (words.empty() && !member.hasSensitiveWords) return;
    member.hasSensitiveWords = !words.empty();
    Tell<CONFCTRL_E_EVT_SENSITIVE_WORD_UPDATE_IND>(member, [&] {
        tagCONFCTRL_S_SENSITIVE_WORD_LIST list{static_cast<uint32_t>(words.size()), nullptr};
        // Without words the pointer stays null and the count 0, and the loop below does not run.
        if (!words.empty()) list.sensitive_words = sim::NewInner<tagCONFCTRL_S_SENSITIVE_WORD>(words.size());
        for (size_t i = 0; i < words.size(); ++i) Put(list.sensitive_words[i].word, words[i]);
        return list;
    });
}

}  // namespace confctrl

using namespace confctrl;

// ---- Chat ----

void sim::Announce(const Participant& host, const std::string& text) {
    Access world;
    Member* me = world.FindMember(host.Handle());
    // An announcement by somebody who is in no conference is dropped without an error.
    if (!me) return;
    Scene at{world, *me->meeting, *me};
    // The message starts zeroed, so it has no id and Store makes one. The sender must be filled in
    // here, since Store leaves those fields alone.
    Message message{};
    Put(message.content, text);
    Put(message.senderUuid, me->record.userUuid);
    Put(message.senderName, me->record.name);
    Store(at, message);
    for (const auto& [handle, member] : at.conf.members) {
        // Participants inside and those waiting get the same event here, whereas SendMessage gives
        // those waiting a different one and only for messages with receivers.
        const bool isInsideOrWaiting = member->place == Place::Inside || member->place == Place::Waiting;
        if (member.get() == me || !isInsideOrWaiting) continue;
        Tell<CONFCTRL_E_EVT_BROADCAST_IM_NOTIFY>(*member, [&] { return LatestMessage(at.conf); });
    }
}

// Takes over the message and its list of receivers and releases both with free. They must come
// from malloc or be null, and the caller must not use them after the call.
int oko_confctrl_send_chat_message(uint32_t confHandle, tagCONFCTRL_S_CHAT_MESSAGE* given) {
    // A null message counts as an empty one. The later calls of free accept null.
    const Message message = given ? *given : Message{};
    // The receivers are copied into a vector, since the work below captures them by value and uses
    // them after the given list is freed.
    auto receivers =
        Entries(static_cast<const tagCONFCTRL_S_CHAT_RECEIVER*>(message.receivers), message.receiverSize);
    // Receivers count only for a private message. An emptied list means that it goes to all
    // participants.
    if (!message.isPrivate) receivers.clear();
    std::free(message.receivers);
    std::free(given);
    return Request("send_chat_message", confHandle, message)
        .AnswerWith<CONFCTRL_E_EVT_SEND_CHAT_MESSAGE_RESULT>([=](Scene& at, auto& result) {
            // If the chat permission is 0, only hosts and cohosts can write.
            const bool isAllowed = at.conf.status.chatPermission || at.me.IsHost() || at.me.record.isCohost;
            if (!isAllowed) return sim::kNoPermission;
            SendMessage(at, message, receivers);
            // SendMessage has just appended this message, so the end of the chat holds the time,
            // ids and sequence that Store assigned.
            const Message& stored = at.conf.chat.back();
            result.sendTime = stored.sendTime;
            Put(result.messageId, stored.messageId);
            Put(result.groupId, stored.groupId);
            result.sequence = stored.sequence;
            // The lambda's return type is deduced, so this zero needs the same type as the error
            // code returned above.
            return uint32_t{0};
        });
}

/// Returns the messages after a place in the chat (forward), or those before it.
int oko_confctrl_query_chat_message(uint32_t confHandle,
                                    const tagCONFCTRL_S_QUERY_CHAT_MESSAGE_PARAM& param) {
    return Request("query_chat_message", confHandle, param)
        .AnswerWith<CONFCTRL_E_EVT_QUERY_CHAT_MESSAGE_RESULT>([=](Scene& at, auto& result) {
            const auto& chat = at.conf.chat;
            // The first message has the sequence 1.
            const size_t after = std::min<size_t>(param.sequence, chat.size());
            // The sequence is raised to 1 before the subtraction, because 0 - 1 would wrap around
            // to a huge number. Sequence 0 therefore finds nothing before it, and one past the end
            // starts at the newest message.
            const size_t before = std::min<size_t>(std::max<uint64_t>(param.sequence, 1) - 1, chat.size());
            // With 10 messages, sequence 4 and size 2, forward gives begin 4 and end 6, which are
            // the messages 5 and 6. Backward gives before 3, begin 1 and end 3, which are the
            // messages 2 and 3. The inner minimum stops begin from falling below 0.
            const size_t begin =
                param.isForward ? after : before - std::min<size_t>(before, param.messageSize);
            const size_t end = param.isForward ? std::min(after + param.messageSize, chat.size()) : before;
            Put(result.groupId, ChatGroupId(at.conf));
            result.messageSize = end - begin;
            result.messages = NewMessages({chat.begin() + begin, chat.begin() + end});
            result.sequence = param.sequence;
            result.isForward = param.isForward;
            // Tells whether more messages follow in the direction asked for, not in the chat as a
            // whole.
            result.hasMore = param.isForward ? end < chat.size() : begin > 0;
            return 0u;
        });
}

// ---- Documents ----

static Meeting* FindWithDocument(Access& world, const std::string& id) {
    // The request names only a document, so all conferences are searched for it. Ids made by
    // oko_confctrl_create_conf_doc contain the conference's uuid, which keeps those of different
    // conferences apart.
    for (Meeting* conf : world.Meetings()) {
        if (conf->documents.contains(id)) return conf;
    }
    return nullptr;
}

int oko_confctrl_create_conf_doc(const tagCONFCTRL_S_CREATE_CONF_DOC_PARAM& param) {
    return Request::OfUser("create_conf_doc", param)
        .AnswerUser<CONFCTRL_E_EVT_CREATE_FOLDER_RESULT>([=](Access& world, std::string& id) {
            Meeting* conf = world.FindMeeting(param.confId);
            if (!conf) return sim::kNoSuchConference;
            id = "document-" + conf->uuid + "-" + std::to_string(conf->documents.size() + 1);
            conf->documents[id] = param.name;
            return uint32_t{0};
        });
}

// The id is copied into the lambda, so the work does not depend on how long the caller keeps the
// text. Null becomes an empty id.
int oko_confctrl_app_doc_delete_folder(const char* folderGuid) {
    return Request::OfUser("app_doc_delete_folder", folderGuid)
        .AnswerUser<CONFCTRL_E_EVT_DOC_DEL_FOLDER_RESULT>(
            [id = std::string(folderGuid ? folderGuid : "")](Access& world, auto&) {
                Meeting* conf = FindWithDocument(world, id);
                if (!conf) return sim::kNoSuchEntry;
                conf->documents.erase(id);
                return uint32_t{0};
            });
}

int oko_confctrl_app_doc_operate_right(uint32_t confHandle,
                                       const tagCONFCTRL_S_DOC_OPERATE_RIGHT_PARAM& param) {
    // The answer is built from the conference's uuid alone; the parameters do not influence it.
    return Request("app_doc_operate_right", confHandle, param)
        .AnswerWith<CONFCTRL_E_EVT_APPLY_DOC_OPER_RIGHT_RESULT>([](Scene& at, std::string& right) {
            right = "https://docs.qvo.example/" + at.conf.uuid;
            return 0u;
        });
}

int oko_confctrl_app_doc_query_file_list(const tagCONFCTRL_S_DOC_QUERY_FILE_LIST_PARAM& param) {
    return Request::OfUser("app_doc_query_file_list", param)
        .AnswerUser<CONFCTRL_E_EVT_DOC_QUERY_FILE_LIST_RESULT>([=](Access& world, auto& list) {
            const Meeting* conf = FindWithDocument(world, param.folderGuid);
            if (!conf) return sim::kNoSuchEntry;
            // The id given selects the conference, and then all of its documents are listed,
            // including that one. So there is at least one entry to allocate.
            list.docFileInfo = sim::NewInner<tagCONFCTRL_S_DOC_FILE_INFO>(conf->documents.size());
            for (const auto& [id, name] : conf->documents) {
                // numOfDoc is both the next free index and the final count, so it has to start at
                // 0.
                tagCONFCTRL_S_DOC_FILE_INFO& file = list.docFileInfo[list.numOfDoc++];
                Put(file.fileGuid, id);
                Put(file.fileName, name);
            }
            return uint32_t{0};
        });
}

// ---- Votes and notices ----

int oko_confctrl_init_vote_after_switch_role(uint32_t confHandle) {
    // Only the participant who asks gets the event, and the request has no result event besides
    // it.
    return Request("init_vote_after_switch_role", confHandle)
        .Do([](Scene& at) {
            tagCONFCTRL_S_VOTE_INFO info{};
            Put(info.voteUrl, "https://votes.qvo.example/" + at.conf.uuid);
            Tell<CONFCTRL_E_EVT_CONFERENCE_VOTE_INFO_NOTIFY>(at.me, info);
        })
        .Accept();
}

int oko_confctrl_submit_conf_notice_info(const tagCONFCTRL_S_SUBMIT_CONF_NOTICE_PARAM& param) {
    // The request is accepted, but its work is empty: the notice changes nothing in the world.
    return Request::OfUser("submit_conf_notice_info", param).AcceptUser([](Access&) {});
}
