#pragma once

#include <cstddef>
#include <cstdint>

#include "oko_conf_sdk/events.h"

// The records that the messages of the data conference carry. Other messages carry a text or nothing.

/// COMPT_TOKEN_MSG: who holds the right to share.
struct tagCOMPT_TOKEN_INFO {
    uint32_t operation;  ///< 1: a request was answered, 2: another participant got it, 3: released
    uint32_t tokenType;  ///< 1 screen share, 2 whiteboard
    uint32_t reserved1;
    uint32_t userId;
    uint8_t result;  ///< 0 success
};
static_assert(sizeof(tagCOMPT_TOKEN_INFO) == 20);

/// CONF_MSG_ON_JOIN_CONF_CONNECT_STATUS.
struct tagCONF_CONNECT_STATUS {
    uint32_t nodeId;
    char serverIp[128];
    char sbcIp[128];
    alignas(4) uint16_t connectPort;
    alignas(4) uint16_t connectResult;
};
static_assert(sizeof(tagCONF_CONNECT_STATUS) == 268);

/// COMPT_MSG_ANNO_ADD_NAME_DISPLAY: the receiver fills in the name and passes the record back.
struct tagCOMPT_ANNO_NAME_INFO {
    uint64_t userNo;
    char name[256];
    uint64_t reserved1[2];
};
static_assert(sizeof(tagCOMPT_ANNO_NAME_INFO) == 280);

/// CONF_MSG_USER_ON_ENTER_IND, CONF_MSG_USER_ON_LEAVE_IND.
struct tagCONF_USER_INFO {
    uint32_t userId;
    uint8_t deviceType;
    uint32_t capability;  ///< bit 26: other participants can control its screen
    uint32_t reserved1;
    char name[64];
    char number[128];
    char reserved2[264];
};
static_assert(sizeof(tagCONF_USER_INFO) == 472);

/// COMPT_MSG_AS_ON_SCREEN_SIZE.
struct tagCOMPT_SCREEN_SIZE {
    int32_t width;
    int32_t height;
};

/// COMPT_MSG_AS_ON_SHARING_STATE.
struct tagCOMPT_SHARING_STATE {
    uint32_t value;  ///< 512: annotation
    uint8_t flag1;
    uint8_t flag2;
};
static_assert(sizeof(tagCOMPT_SHARING_STATE) == 8);

/// The size of the record that a message carries. 0 if it carries a text.
constexpr size_t DataRecordSize(uint32_t msgId) {
    switch (msgId) {
        case CONF_MSG_ON_COMPONENT_LOAD:
        case CONF_MSG_ON_CONFERENCE_JOIN_RESULT:
        case COMPT_MSG_AS_ON_SCREEN_DATA:
        case COMPT_MSG_AS_ON_SCREEN_KEYFRAME:
        case COMPT_MSG_AS_ON_SCREEN_RENDER_FAIL:
        case COMPT_MSG_AS_ON_SHARING_SESSION:
        case COMPT_MSG_AS_ON_PRIVILEGE:
        case COMPT_MSG_AS_ON_APPSHARINGSTATE:
        case COMPT_MSG_AS_ON_SWITCH_CAPTURE_TYPE:
        case COMPT_MSG_AS_ON_ENABLE_SR_RESULT:
        case COMPT_MSG_AS_ON_OUT_OF_MEMORY:
        case COMPT_MSG_SCREEN_LOCK:
            return sizeof(uint32_t);
        case COMPT_MSG_AS_ON_SCREEN_SIZE:
            return sizeof(tagCOMPT_SCREEN_SIZE);
        case COMPT_MSG_AS_ON_SHARING_STATE:
            return sizeof(tagCOMPT_SHARING_STATE);
        case COMPT_MSG_AS_ON_CAPTURETYPE:
            return 2 * sizeof(uint32_t);
        case COMPT_TOKEN_MSG:
            return sizeof(tagCOMPT_TOKEN_INFO);
        case CONF_MSG_ON_JOIN_CONF_CONNECT_STATUS:
            return sizeof(tagCONF_CONNECT_STATUS);
        case COMPT_MSG_ANNO_ADD_NAME_DISPLAY:
            return sizeof(tagCOMPT_ANNO_NAME_INFO);
        case CONF_MSG_USER_ON_ENTER_IND:
        case CONF_MSG_USER_ON_LEAVE_IND:
            return sizeof(tagCONF_USER_INFO);
        default:
            return 0;
    }
}
