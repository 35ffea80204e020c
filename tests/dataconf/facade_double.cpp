#include "conffactory/AuxDataConfMang.h"
#include "dataconf/DataLogicManager.h"

// The sharing facade, as far as the data conference is told of its own time-out through it.

void AuxDataConfMang::HandleStartShareTimerOutNotify() {
    DataLogicManager::GetInstance().HandleStartShareTimerOutNotify();
}
