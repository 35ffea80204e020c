// Usage events about local recordings.

#include "telemetry/UtSend.h"

using namespace ut;

namespace {

constexpr int32_t kStop = 2;

Field RecordPolicy(bool isFfmpeg) {
    return {"recordPolicy", isFfmpeg ? "FfmpegPolicy" : "WinApiPolicy"};
}

Field ServerType(int32_t serverType) {
    return {"confServerType", UtEventNotify::GetConfServerTypeStr(serverType)};
}

}  // namespace

int UtEventNotify::AddUtEventLocalRecord(const UtLocalRecord& record) {
    return UtSend(Instant("ut_event_sdk_local_record", record.result),
                  {RecordPolicy(record.isFfmpegPolicy),
                   {"videoCodec", record.isH264 ? "H264" : "MPEG4"},
                   {"confId", record.confId},
                   IsSuccess(record.result),
                   ServerType(record.serverType),
                   {"type", record.type},
                   {"reason", record.reason},
                   {"returnDesc", record.returnDesc},
                   {"fileSize", std::to_string(record.fileSize)},
                   {"duration", record.duration},
                   {"ioDelayCount", record.ioDelayCount},
                   {"hasSubject", State().hasSubject},
                   {"allocMemoryFailed", State().allocMemoryFailed},
                   When(record.type == kStop, {"saveTempRecordFile", State().saveTempRecordFile})});
}

int UtEventNotify::AddUtEventLocalRecordFileControl(UtText confId, int32_t serverType, int32_t type,
                                                    UtText fileSizeArray, bool fileExist) {
    return UtSend(Instant("ut_event_sdk_local_record_file_control"), {{"confId", confId},
                                                                      ServerType(serverType),
                                                                      {"fileSizeArray", fileSizeArray},
                                                                      {"fileExist", fileExist},
                                                                      {"type", type}});
}

int UtEventNotify::AddUtEventLocalRecordFirstAudioFrameHandleTime(int32_t result, bool isFfmpegPolicy,
                                                                  UtText confId, int32_t serverType,
                                                                  int32_t type, UtText handleTime) {
    return UtSend(Instant("ut_event_sdk_local_record_first_audio_frame_handle_time", result),
                  {RecordPolicy(isFfmpegPolicy),
                   {"confId", confId},
                   ServerType(serverType),
                   {"type", type},
                   {"handleTime", handleTime}});
}

int UtEventNotify::AddUtEventLocalRecordLayoutInfo(const std::string& body) {
    return AddUtEvent("ut_event_sdk_local_record_layout_info", 0, {}, body);
}

int UtEventNotify::AddUtEventLocalRecordLayoutMode(uint32_t mode) {
    return UtSend(Instant("ut_event_sdk_local_record_layout_mode"), {ConfId(), {"mode", mode}});
}

int UtEventNotify::AddUtEventFfmpegInitTime(const UtFfmpegInitTime& time) {
    return UtSend(Instant("ut_event_sdk_local_record_ffmpeg_init_time"),
                  {ConfId(),
                   {"swr_init_time", std::to_string(time.swrInit)},
                   {"avio_open_time", std::to_string(time.avioOpen)},
                   {"av_dump_format_time", std::to_string(time.avDumpFormat)},
                   {"av_dict_set_time", std::to_string(time.avDictSet)},
                   {"avformat_write_header_time", std::to_string(time.avformatWriteHeader)}});
}

int UtEventNotify::AddUtEventLocalRecordTransCode(const UtLocalRecordTransCode& info) {
    return UtSend(Instant("ut_event_sdk_local_record_transcode"),
                  {{"confId", info.confId},
                   ServerType(info.serverType),
                   {"reason", info.reason},
                   {"startTime", std::to_string(info.startTime)},
                   {"endTime", std::to_string(info.endTime)},
                   {"ffmpeg_output", info.ffmpegOutput},
                   {"type", info.type},
                   {"isFileDamaged", info.isFileDamaged},
                   {"g_fileDuration", info.fileDuration},
                   {"g_recordDuration", info.recordDuration}});
}

int UtEventNotify::AddUtEventSpecialCharstrInMakedirFail(UtText specialChar) {
    return UtSend(Instant("ut_event_sdk_special_charstr_in_makedir_fail"),
                  {{"specialChar", specialChar}, ConfId()});
}
