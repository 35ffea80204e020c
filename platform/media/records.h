/*
 * Converts the room's view of media into the record types of either engine, which the caller
 * passes as template arguments. Most input is a RoomMedia from Room::Look, so a record describes
 * one moment and no lock is needed here. Optional fields are detected at compile time. The frames
 * for sound and pictures only point into the caller's buffers, whereas PictureOf makes a copy of
 * its own.
 */
#pragma once

#include <algorithm>

#include "media/note.h"
#include "media/pictures.h"
#include "media/room.h"

// Records that have the same content in both engines. Each engine has its own types for them.

namespace media {

template <class Stats>
Stats SoundStats(const NetworkQuality& network) {
    return {.bitRate = kSoundBitRate,
            .packetLoss = network.packetLoss,
            .delay = network.delay,
            .jitter = network.jitter};
}

template <class Stats>
Stats PictureStats(const Stream& stream, const NetworkQuality& network) {
    Stats stats{};
    stats.width = stream.width;
    stats.height = stream.height;
    stats.bitRate = stream.BitRate();
    stats.frameRate = stream.frameRate;
    stats.packetLoss = network.packetLoss;
    stats.delay = network.delay;
    stats.jitter = network.jitter;
    // Only some record types have these fields. For the others the line is dropped at compile
    // time, so one template serves both engines.
    if constexpr (requires { stats.codecName; }) Put(stats.codecName, "H264");
    if constexpr (requires { stats.userId; }) Put(stats.userId, stream.person.userId);
    return stats;
}
/// Without shares, which are measured separately.
template <class Stats>
std::vector<Stats> PictureStats(const std::vector<Stream>& streams, const NetworkQuality& network) {
    std::vector<Stats> all;
    for (const Stream& stream : streams) {
        if (!stream.isShare) all.push_back(PictureStats<Stats>(stream, network));
    }
    return all;
}

template <class Info>
Info QualityOf(const RoomMedia& flow, const std::string& userId) {
    // Info must start with the user id, followed by the quality. The id starts out empty and is
    // filled by Put.
    Info info{{}, flow.network.Quality()};
    Put(info.userId, userId);
    return info;
}
/// The quality of each video that the user receives.
template <class Info>
std::vector<Info> ReceivedQualities(const RoomMedia& flow) {
    std::vector<Info> qualities;
    for (const Stream& stream : flow.received) {
        if (!stream.isShare) qualities.push_back(QualityOf<Info>(flow, stream.person.userId));
    }
    return qualities;
}

/// All who can be heard, with the user.
template <class Info>
std::vector<Info> Volumes(const RoomMedia& flow) {
    std::vector<Info> volumes;
    const auto add = [&](const Voice& voice) {
        // The record is created in the list first, so that Put writes into its final place.
        Put(volumes.emplace_back(Info{{}, voice.volume}).userId, voice.userId);
    };
    std::ranges::for_each(flow.voices, add);
    // The user is listed last, and only with a volume above 0 and while not muted.
    if (flow.user.volume && !flow.isMuted) add(flow.user);
    return volumes;
}
template <class Info>
uint32_t Loudest(const std::vector<Info>& volumes) {
    // Stays 0 for an empty list.
    uint32_t loudest = 0;
    for (const Info& info : volumes) loudest = std::max(loudest, info.volume);
    return loudest;
}

template <class Frame>
Frame SoundFrame(Samples& samples, uint32_t sampleRate) {
    // The frame borrows the samples, so they must outlive it and must not be resized meanwhile.
    // Lengths differ in unit: 480 samples of two bytes would give a dataLength of 960.
    return {.samplesPerChannel = static_cast<uint32_t>(samples.size()),
            .sampleRate = sampleRate,
            .bytesPerSample = sizeof samples[0],
            .channels = 1,
            .data = samples.data(),
            .dataLength = static_cast<uint32_t>(samples.size() * sizeof samples[0])};
}

template <class Frame>
Frame PictureFrame(Picture& picture) {
    // Borrows the picture's bytes as well. A later Resize may move them and leave the frame's
    // pointer dangling.
    Frame frame{.format = picture.format,
                .width = picture.width,
                .height = picture.height,
                .data = picture.data.data(),
                .dataLength = static_cast<uint32_t>(picture.data.size())};
    if constexpr (requires { frame.streamWidth; }) {
        frame.streamWidth = picture.width;
        frame.streamHeight = picture.height;
    }
    return frame;
}

/// Copies what the application supplies. Empty if there is no data.
template <class Frame>
Picture PictureOf(const Frame* frame) {
    if (!frame || !frame->data) return {};
    return {frame->format, frame->width, frame->height, {frame->data, frame->data + frame->dataLength}};
}

}  // namespace media
