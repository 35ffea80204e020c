/*
 * Keeps the list of planned conferences up to date and passes it on. Each answer from conference
 * control is converted, merged into m_confs and turned into a complete list, which goes to the UI
 * as a notice and to the application through a callback. A failed answer leaves m_confs as it was,
 * and only the UI hears of it.
 */
#include "conffactory/PlannedConfs.h"

#include "msgcenter/NoticeRecords.h"
#include "oko_confctrl/events.h"
#include "people/ConfRecords.h"
#include "qvo/notifications.h"
#include "told/CallbackToQvosdkHelper.h"
#include "util/Log.h"

namespace {

/// The list that the application gets. It always contains all conferences, also if the server has sent only
/// changes.
std::shared_ptr<tagQvoConfList> ToConfList(std::shared_ptr<const SortConfSet> confs,
                                           const tagQvoConfList& update) {
    struct Content {
        std::shared_ptr<const SortConfSet> confs;
        tagQvoConfList list;
    };
    // The update is copied for its other fields, so update_type still tells what the server sent,
    // while count and pointer are replaced. One new conference on top of 10 known ones gives a
    // current_count of 11, not 1.
    const auto content = std::make_shared<Content>(Content{std::move(confs), update});
    const std::vector<tagQvoConfListInfo>& all = content->confs->Confs();
    content->list.current_count = static_cast<uint32_t>(all.size());
    content->list.confListInfo = all.empty() ? nullptr : const_cast<tagQvoConfListInfo*>(all.data());
    // Points to the list but shares ownership of the whole Content, so the conference array lives
    // as long as anyone holds the list.
    return {content, &content->list};
}

}  // namespace

const MsgRow<PlannedConfs> PlannedConfs::kRows[] = {
    {CONFCTRL_E_EVT_GET_CONF_LIST_RESULT, &PlannedConfs::OnRecvGetConfListResult},
};

PlannedConfs::PlannedConfs() : m_messages(*this, kRows) {}

void PlannedConfs::OnRecvGetConfListResult(const OkoMsgData& msg) {
    static constexpr tagCONFCTRL_S_CONF_LIST kNothingNew{.update_type = SortConfSet::kAddedOrChanged};
    const auto* okoList = Payload<tagCONFCTRL_S_CONF_LIST>(msg);
    // Success without a payload counts as an empty addition: the known conferences stay and are
    // announced again. This has to come before ResultOf, which also judges the payload.
    if (!okoList && msg.param1 == 0) okoList = &kNothingNew;
    const int result = ResultOf(msg, okoList);
    if (result) {
        LOG(Info) << "OnRecvGetConfListResult in";
        MsgCenter::NotifyUI(UIMSG_NOTIFY_GET_CONF_LIST_RESULT, result);
        return;
    }
    LOG(Info) << "okoConfList->total_count = " << okoList->total_count
              << ", okoConfList->current_count = " << okoList->current_count
              << ", okoConfList->update_type = " << okoList->update_type;
    const OwnedRecord<tagQvoConfList> update = ToLocal(*okoList);
    const auto list = HandleConfList(*update);
    MsgCenter::NotifyUI<UIMSG_NOTIFY_GET_CONF_LIST_RESULT>(SDKERR_SUCCESS, list->current_count, list);
    CallbackToQvosdkHelper::OnConfListInfoChanged(list.get());
}

std::shared_ptr<tagQvoConfList> PlannedConfs::HandleConfList(const tagQvoConfList& update) {
    // Without an array the count is ignored and the update is taken as empty.
    const auto confs = update.confListInfo ? std::span(update.confListInfo, update.current_count)
                                           : std::span<const tagQvoConfListInfo>();
    // The pointer is replaced and the old set left alone, so lists handed out earlier keep their
    // content.
    m_confs = m_confs->Updated(update.update_type, confs);
    const char* updateText = update.update_type == SortConfSet::kWholeList        ? "after allinsert,size :"
                             : update.update_type == SortConfSet::kAddedOrChanged ? "after addinsert,size :"
                             : update.update_type == SortConfSet::kRemoved        ? "after erase,size:"
                                                                                  : "m_sortConfSet.size(): ";
    LOG(Info) << updateText << m_confs->Confs().size();
    return ToConfList(m_confs, update);
}
