#pragma once

#include <memory>

#include "msgcenter/MsgTable.h"
#include "people/SortConfSet.h"

struct tagQvoConfList;

/// The user's planned conferences, as the servers have listed them since the login. Logic thread only.
class PlannedConfs {
public:
    PlannedConfs();
    std::shared_ptr<const SortConfSet> GetSortConfSet() const { return m_confs; }

private:
    void OnRecvGetConfListResult(const OkoMsgData& msg);
    std::shared_ptr<tagQvoConfList> HandleConfList(const tagQvoConfList& update);

    std::shared_ptr<const SortConfSet> m_confs = std::make_shared<SortConfSet>();
    static const MsgRow<PlannedConfs> kRows[];
    MsgTable<PlannedConfs> m_messages;
};
