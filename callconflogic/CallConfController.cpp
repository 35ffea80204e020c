/*
 * Creates the controller on first use; it is never destroyed.
 */
#include "CallConfController.h"

CallConfController& CallConfController::GetInstance() {
    static auto& instance = *new CallConfController;
    return instance;
}
