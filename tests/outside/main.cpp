/*
 * Calls the library's C interface from C++ and succeeds if the incomplete parameters are refused
 * and uninit returns 0.
 */
#include <qvo/capi.h>

#include <cstdio>

int main() {
    tagQvoConfInitParam param{};  // is refused without a log path
    const int refused = qvo_set_init_param(&param);
    std::printf("refused with %d, in a conference: %d\n", refused, qvo_conf_is_inconf());
    return qvo_conf_uninit() == 0 && refused == SDKERR_INVALID_ARGUMENT ? 0 : 1;
}
