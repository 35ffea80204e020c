/*
 * Uses the library from plain C with a notify callback, and expects leaving without a conference
 * to be refused.
 */
#include <qvo/capi.h>
#include <stdio.h>

static void on_notify(unsigned int id, int result, unsigned int param, const void* data, unsigned int extra) {
    printf("%u: %d %u %d %u\n", id, result, param, data != NULL, extra);
}

int main(void) {
    qvo_set_uinotify_callback(on_notify);
    return qvo_conf_leave_conf() == SDKERR_CONF_NOT_EXIST ? qvo_conf_uninit() : 1;
}
