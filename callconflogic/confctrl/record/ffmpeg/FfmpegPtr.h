/*
 * Gives each kind of FFmpeg object used here one owner, a unique_ptr that releases it with the
 * function for its type.
 */
#pragma once

extern "C" {
#include <libavcodec/avcodec.h>
#include <libavformat/avformat.h>
#include <libavutil/audio_fifo.h>
#include <libswresample/swresample.h>
}

#include <memory>

struct FfmpegFree {
    void operator()(AVAudioFifo* fifo) const { av_audio_fifo_free(fifo); }
    void operator()(AVCodecContext* encoder) const { avcodec_free_context(&encoder); }
    void operator()(AVFormatContext* file) const {
        /* Only a context for writing has an oformat. One for reading must go through
           avformat_close_input, which also closes the input. */
        file->oformat ? avformat_free_context(file) : avformat_close_input(&file);
    }
    void operator()(AVFrame* frame) const { av_frame_free(&frame); }
    void operator()(AVPacket* packet) const { av_packet_free(&packet); }
    void operator()(SwrContext* resampler) const { swr_free(&resampler); }
};
template <class T>
using FfmpegPtr = std::unique_ptr<T, FfmpegFree>;
