/*
 * Holds one shared pointer to the current conference, null until set and not owned here.
 */
#include "confctrl/CurrentConf.h"

namespace {

ConfInfoRecord* g_current = nullptr;

}  // namespace

ConfInfoRecord* CurrentConf() {
    return g_current;
}
void SetCurrentConf(ConfInfoRecord* conf) {
    g_current = conf;
}
