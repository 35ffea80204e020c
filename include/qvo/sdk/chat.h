#pragma once

// Chat in a conference, in its waiting room and in breakout conferences. IConfCtrl sends messages, and
// IQvoConfCtrlNotifyCallback receives them. Arrays behind pointers are valid until the call returns.

#include "qvo/types.h"

namespace QVOSDK {

enum tagChatMessageType : uint32_t {
    CHAT_MESSAGE_TYPE_0 = 0,
    CHAT_MESSAGE_TYPE_1 = 1,
    CHAT_MESSAGE_TYPE_2 = 2,
};

struct tagChatReceiverInfo {
    char userUuid[129];
    char name[256];
};

struct tagChatMessageInfo {
    uint64_t sendTime;     ///< milliseconds since 1970, as in the records below
    char senderUuid[129];  ///< in a message to send, an empty uuid or name means that of the user
    char senderName[256];
    char senderAliasCN[256];
    char senderAliasEN[256];
    char senderText1[256];
    char messageId[128];
    uint32_t isPrivate;  ///< 1: only for the receivers. A message to send with receivers is always private
    char content[9001];
    uint32_t reserved1;
    uint32_t receiverSize;  ///< how many participants receive a private message; 0 sends to all
    tagChatReceiverInfo* receivers;
    uint64_t sequence;
    char groupId[128];
    tagChatMessageType messageType;
};

/// A message to send. The server fills in its time, id and sequence.
struct tagSendChatMessageInfo : tagChatMessageInfo {};

struct tagSendChatMessageResultInfo {
    uint64_t sendTime;
    char messageId[128];
    char groupId[128];
    uint64_t sequence;
};

/// New messages.
struct tagLatestChatMessageInfo {
    char groupId[128];
    uint64_t sequence;
    uint32_t messageSize;
    tagChatMessageInfo* messages;
};

/// Asks for older or newer messages than one that is known.
struct tagQueryChatMessageInfo {
    char groupId[128];
    uint64_t sequence;   ///< of the known message
    uint32_t isForward;  ///< 0: older messages; 1: newer ones, or with the sequence 0 the first ones
    uint32_t messageSize;
};

struct tagQueryChatMessageResultInfo {
    char groupId[128];
    uint32_t messageSize;
    tagChatMessageInfo* messages;
    uint64_t sequence;
    uint32_t isForward;
    uint32_t hasMore;
};

static_assert(sizeof(tagChatReceiverInfo) == 385);
static_assert(sizeof(tagSendChatMessageResultInfo) == 272);
static_assert(sizeof(tagQueryChatMessageInfo) == 144);

}  // namespace QVOSDK
