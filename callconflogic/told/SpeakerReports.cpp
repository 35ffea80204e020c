// Reports about speakers, and about participants that roll calls and broadcasts show to all others.

#include "people/People.h"
#include "people/SortedContainer.h"
#include "qvo_utils/public_util.h"
#include "told/Told.h"
#include "util/DataConvert.h"
#include "util/OwnedRecord.h"

using namespace QVOSDK;

namespace qvoconflogic {
namespace {

/// The speaker's window, or without one what is known of the speaker.
SvcVideoViewInfo SpeakerView(uint32_t userId) {
    SvcVideoViewInfo view = CallbackToQvosdkHelper::GetVideoViewInfoByUserid(userId);
    tagQvoMemberInfo member{};
    if ((view.render && view.userId) || !GetMemberOrAudienceInfo(userId, &member)) return view;
    view.userId = userId;
    view.pid = member.participantId;
    view.name = member.name;
    view.streamType =
        member.cameraState == 1 || member.cameraState == 2 ? STREAM_TYPE_VIDEO : STREAM_TYPE_NONE;
    return view;
}

std::vector<tagConfSpeaker> Convert(const tagQvoSpeakerInfoList& list) {
    std::vector<tagConfSpeaker> speakers;
    const size_t count = std::min<size_t>(list.speakerSize, std::size(list.speakers));
    if (count == 0 || list.speakers[0].userId == 0) return speakers;
    for (size_t i = 0; i < count; ++i) {
        tagConfSpeaker& speaker = speakers.emplace_back();
        COPY_FIELDS(speaker, list.speakers[i], userId, number, name, aliasCN, aliasEN, reserved1, volume);
        speaker.clientDeviceType = ConvertClientDeviceTypeToQvoSDK(list.speakers[i].clientDeviceType);
    }
    return speakers;
}

}  // namespace

void CallbackToQvosdkHelper::OnSpeakerListChanged(const tagQvoSpeakerInfoList& speakers) {
    Told& told = GetTold();
    const auto markSpeakers = [&told] {  // the lists of participants show who speaks
        const MemberLists& lists = MemberLists::Get();
        for (const tagConfSpeaker& speaker : *told.speakers) {
            if (lists.all.Find(speaker.userId)) told.attendees.Touch(speaker.userId);
            if (lists.video.Find(speaker.userId)) told.videoAttendees.Touch(speaker.userId);
            if (lists.audience.Find(speaker.userId)) told.audience.Touch(speaker.userId);
        }
    };
    std::vector<tagConfSpeaker> now = Convert(speakers);
    const bool isKnown =  // both the media engine and the conference server report speakers
        std::ranges::equal(*told.speakers, now, {}, &tagConfSpeaker::userId, &tagConfSpeaker::userId);
    markSpeakers();
    told.speakers.Replace(std::move(now));
    markSpeakers();
    if (isKnown) return;

    told.maxSpeakerUserId = told.speakers->empty() ? 0 : told.speakers->front().userId;
    if (told.maxSpeakerUserId != 0) {
        LOG(Info) << "userId:" << told.maxSpeakerUserId;
        told.maxSpeakerView = SpeakerView(told.maxSpeakerUserId);
        PublishViews();
    }
    for (const tagConfSpeaker& speaker : *told.speakers) TellListWith(speaker.userId);
    NotifyMaxSpeakerToViews(told.maxSpeakerUserId);
    if (told.speakers->size() > MemberLists::Get().all.Size()) {
        LOG(Warn) << "list size wrong,speakerSet.speakerSize:" << told.speakers->size()
                  << ",m_attendeeList.attendeeSize:" << MemberLists::Get().all.Size();
    }
    NoteIfMissed();
    Tell(&IQvoConfStateNotifyCallback::OnSpeakerListChanged,
         SharedList<tagSpeakerList>(told.speakers.Share()));
}

void CallbackToQvosdkHelper::NotifyMaxSpeakerToViews(uint32_t userId) {
    constexpr VideoView kViews[] = {VideoView::Local, VideoView::Major, VideoView::Normal};
    for (const VideoView view : kViews) {
        if (!Callback(view).Get()) return;
    }
    for (const VideoView view : kViews) {
        TellView(view, &IQvoVideoInfoNotifyCallback::OnVideoMaxSpeakerChanged, userId);
    }
}

CallbackToQvosdkHelper::List<tagConfSpeaker> CallbackToQvosdkHelper::GetSpeakerList() {
    return GetTold().speakers.Share();
}

// ---- What all participants see ----

void CallbackToQvosdkHelper::OnConfModeTypeChanged(tagConfModeType mode) {
    LOG(Info) << "conf mode type changed: " << mode;
    GetTold().confModeType = mode;
    NoteIfMissed();
    Tell(&IQvoConfStateNotifyCallback::OnConfModeTypeChanged, mode);
}

// ---- One participant is shown to all others. Roll calls and broadcasts end each other ----

void CallbackToQvosdkHelper::OnRollCallInfoChanged(uint32_t isRollCalling, uint32_t userId,
                                                   uint32_t watchUserId) {
    Told& told = GetTold();
    const std::string name = GetMemberNameByUserId(userId);
    LOG(Info) << "OnRollCallInfoChanged, isRollCalling = " << isRollCalling
              << ", userName = " << commonutil::PublicUtil::FilterSensitiveWord(name)
              << ", userId = " << userId << ", watchUserId = " << watchUserId;
    TellListWith(userId);
    told.rollCall = {isRollCalling, userId, {}, watchUserId};
    CopyText(told.rollCall.userName, name);
    Tell(&IQvoConfStateNotifyCallback::OnConfRollCallInfoChanged, &told.rollCall);
    if (!isRollCalling || !told.broadcast.isBroadcasting) return;
    told.broadcast = {};
    Tell(&IQvoConfStateNotifyCallback::OnConfBroadcastInfoChanged, &told.broadcast);
}

void CallbackToQvosdkHelper::OnBroadcastInfoChanged(uint32_t isBroadcasting, uint32_t userId,
                                                    uint32_t watchUserId) {
    Told& told = GetTold();
    const std::string name = GetMemberNameByUserId(userId);
    LOG(Info) << "OnConfBroadcastInfoChanged, isBroadcasting = " << isBroadcasting
              << ", userName = " << commonutil::PublicUtil::FilterSensitiveWord(name)
              << ", userId = " << userId << ", watchUserId = " << watchUserId;
    TellListWith(userId);
    told.broadcast = {isBroadcasting, userId, {}, watchUserId};
    CopyText(told.broadcast.userName, name);
    Tell(&IQvoConfStateNotifyCallback::OnConfBroadcastInfoChanged, &told.broadcast);
    if (!isBroadcasting || !told.rollCall.isRollCalling) return;
    told.rollCall = {};
    Tell(&IQvoConfStateNotifyCallback::OnConfRollCallInfoChanged, &told.rollCall);
}

void CallbackToQvosdkHelper::OnBroadcastAuxPicInfoChanged(uint32_t isBroadcastingAuxPic, uint32_t userId,
                                                          uint32_t watchUserId) {
    tagBroadcastAuxPicInfo& told = GetTold().broadcastAuxPic;
    LOG(Info) << "OnConfBroadcastAuxPicInfoChanged, isBroadcastingAuxPic = " << isBroadcastingAuxPic
              << ", userId = " << userId << ", watchUserId = " << watchUserId;
    TellListWith(userId);
    told = {isBroadcastingAuxPic, userId, {}};
    CopyText(told.userName, GetMemberNameByUserId(userId));
    Tell(&IQvoConfStateNotifyCallback::OnConfBroadcastAuxPicInfoChanged, &told);
}

}  // namespace qvoconflogic
