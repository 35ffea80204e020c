/*
 * Lays out the records for conference chat, documents, nonces and votes. One message record serves
 * for sending, for the latest messages of a group and for the answers to chat queries. Lists are a
 * count followed by a pointer. The records that hold a pointer carry no size check, as their size
 * depends on the pointer width; the others are pinned by a static_assert.
 */
#pragma once

#include <cstdint>

// Chat, and the services around a conference: documents, votes, and the nonces that give access to votes. The
// arrays of an event are valid until it is given back.

struct tagCONFCTRL_S_CHAT_RECEIVER {
    char userUuid[129];
    char name[256];
};
static_assert(sizeof(tagCONFCTRL_S_CHAT_RECEIVER) == 385);

struct tagCONFCTRL_S_CHAT_MESSAGE {
    uint64_t sendTime;
    char senderUuid[129];
    char senderName[256];
    char senderAliasCN[256];
    char senderAliasEN[256];
    char senderText1[256];
    char messageId[128];
    uint32_t isPrivate;
    char content[9001];
    uint32_t reserved1;
    uint32_t receiverSize;
    // In an event this array belongs to the event, while oko_confctrl_send_chat_message takes over
    // the message and its receivers. To send on a message that came with an event, allocate fresh
    // copies of both.
    tagCONFCTRL_S_CHAT_RECEIVER* receivers;
    uint64_t sequence;
    char groupId[128];
    uint32_t messageType;  ///< 0 to 2
};

struct tagCONFCTRL_S_SEND_CHAT_MESSAGE_RESULT {
    uint64_t sendTime;
    char messageId[128];
    char groupId[128];
    uint64_t sequence;
};
static_assert(sizeof(tagCONFCTRL_S_SEND_CHAT_MESSAGE_RESULT) == 272);

struct tagCONFCTRL_S_LATEST_CHAT_MESSAGE_INFO {
    char groupId[128];
    uint64_t sequence;
    uint32_t messageSize;
    tagCONFCTRL_S_CHAT_MESSAGE* messages;
};

struct tagCONFCTRL_S_QUERY_CHAT_MESSAGE_PARAM {
    char groupId[128];
    uint64_t sequence;
    uint32_t isForward;
    uint32_t messageSize;
};
static_assert(sizeof(tagCONFCTRL_S_QUERY_CHAT_MESSAGE_PARAM) == 144);

struct tagCONFCTRL_S_QUERY_CHAT_MESSAGE_RESULT {
    char groupId[128];
    uint32_t messageSize;
    tagCONFCTRL_S_CHAT_MESSAGE* messages;
    uint64_t sequence;
    uint32_t isForward;
    uint32_t hasMore;
};

struct tagCONFCTRL_S_DOC_FILE_INFO {
    uint32_t reserved1;
    uint32_t reserved2;
    char fileGuid[64];
    char fileName[64];
    uint32_t reserved3;
    uint32_t reserved4;
};
static_assert(sizeof(tagCONFCTRL_S_DOC_FILE_INFO) == 144);

struct tagCONFCTRL_S_DOC_FILE_LIST {
    uint32_t numOfDoc;
    tagCONFCTRL_S_DOC_FILE_INFO* docFileInfo;
};

struct tagCONFCTRL_S_NONCE_INFO {
    char nonce[128];  ///< secret
    char returnDesc[512];
    int32_t nonceType;
    uint32_t reserved1;
};
static_assert(sizeof(tagCONFCTRL_S_NONCE_INFO) == 648);

struct tagCONFCTRL_S_VOTE_INFO {
    char returnDesc[512];
    uint32_t voteStatus;
    // Swapping the two fields would keep the size at 512 + 3 * 4 + 256 = 780, so the static_assert
    // below does not notice a wrong order.
    uint32_t reserved1;  ///< before voteType, unlike in the application's record
    uint32_t voteType;
    char voteUrl[256];
};
static_assert(sizeof(tagCONFCTRL_S_VOTE_INFO) == 780);
