// Names of the protocols that a network is probed with.

#include "oko_nettools.h"

// Both functions return string literals, which stay valid for as long as the program runs. A value
// outside the listed ones gives "unknown" and never null, so the result can be printed without a
// check.
const char* oko_get_detect_protocol_type_str(uint8_t detectProtocol) {
    switch (detectProtocol) {
        case DETECT_PROTOCOL_STUN:
            return "STUN";
        case DETECT_PROTOCOL_STUN_CUSTOM:
            return "STUN_CUSTOM";
        case DETECT_PROTOCOL_ICE:
            return "ICE";
        default:
            return "unknown";
    }
}

const char* oko_get_trans_protocol_type_str(uint8_t transProtocol) {
    switch (transProtocol) {
        case TRANS_PROTOCOL_TCP:
            return "TCP";
        case TRANS_PROTOCOL_UDP:
            return "UDP";
        default:
            return "unknown";
    }
}
