/*
 * Puts the user of JoinedUser into the role of an interpreter and then plays the servers and the
 * audio engine around the library. Construction marks the conference and its participants,
 * confirms the role and picks the languages; from then on a test pushes events in through Raise
 * and the helpers built on it, and pushes sound in through Frames. What the library did in return
 * is read from the calls that world has recorded. Said and States share that one record and each
 * clears it whole, so reading one also discards what the other would have returned.
 */
#pragma once

#include <algorithm>

#include "joined_user.h"
#include "nmx_sdk/frames.h"
#include "nmxadaptor/NmxFrameObservers.h"
#include "oko_confctrl/event_records.h"
#include "sim/confctrl.h"

// The languages of JoinedUser's conference. 1 is the original.
constexpr uint32_t kGerman = 2;
constexpr uint32_t kFrench = 3;
constexpr uint32_t kSpanish = 4;

/// The user interprets Anna's speech into German. A digital human speaks for the user.
class InterpretingUser : public JoinedUser {
protected:
    using Room = tagCONFCTRL_S_AVATRIX_ROOM_INFO;
    using Interpreter = tagCONFCTRL_S_INTERPRETER_INFO;

    // The member anna is initialised before this body runs, so she has already joined when she
    // gets her account. That account, "anna", is the one that the interpreter, room and speech
    // records below refer to.
    InterpretingUser() {
        conf.Set(&tagCONFCTRL_S_CONF_STATUS::simultaneousInterpretationType, 1);
        anna.Set(&tagCONFCTRL_S_PARTICIPANT::accountId, "anna");
        Interpret();
    }
    // The user's record must carry the interpreter flag, and the library must have settled on it,
    // before the role is confirmed. A language can be chosen only after that. The calls made on
    // the way are dropped last, so that a test sees only its own.
    void Interpret() {
        sim::Participant user = conf.User();
        user.Set(&tagCONFCTRL_S_PARTICIPANT::accountId, "me");
        user.Set(&tagCONFCTRL_S_PARTICIPANT::isInterpreter, 1);
        sim::Settle();
        qvo_conf_interpreter_confirm(1);
        SpeakInto(kGerman);
        world.ClearCalls();
    }

    /// The user interprets into this language, and listens to another one.
    void SpeakInto(uint32_t language) {
        // The language to listen to must differ from the one spoken: SpeakInto(2) gives {1, 3, 2},
        // while SpeakInto(3) falls back to German and gives {1, 2, 3}.
        tagQvoLanguageChannelParam channels{1, language == kFrench ? kGerman : kFrench, language};
        EXPECT_EQ(qvo_conf_set_language_channel(&channels), SDKERR_SUCCESS);
        OutcomesAfter(world.GetNetwork().delay);
    }

    // ---- What the servers send ----
    template <class Record>
    void Raise(uint32_t event, const Record& record) {
        sim::RaiseConfctrlEvent(event, 0, 0, record);
        sim::Settle();
    }
    void TellInterpreters(const std::vector<Interpreter>& interpreters) {
        auto* group = sim::NewInner<tagCONFCTRL_S_INTERPRETER_GROUP>(1);
        *group = {1, static_cast<uint32_t>(interpreters.size()), Inner(interpreters)};
        Raise(CONFCTRL_E_EVT_INTERPRETER_GROUP_NOTIFY, tagCONFCTRL_S_INTERPRETER_GROUP_LIST{1, group});
    }
    void TellRooms(const std::vector<Room>& rooms) {
        Raise(CONFCTRL_E_EVT_AVA_TRIX_ROOMINFO_LIST,
              tagCONFCTRL_S_AVATRIX_ROOM_LIST{static_cast<uint32_t>(rooms.size()), Inner(rooms)});
    }
    static Interpreter UserAsInterpreter(int32_t type = 0) {
        return {.firstId = "",
                .account = "me",
                .type = type,
                .aiDigitalInfo = "voice",
                .mainSpeakerAccount = "anna"};
    }
    static Room RoomFor(uint32_t language, const char* project = "project") {
        Room room{.drivenAccount = "anna", .language = static_cast<int32_t>(language), .zavoRoomId = "room"};
        // The initialiser above zeroes the fields it does not name, and the last byte is never
        // written here, so a project that is too long is cut but still terminated.
        strncpy(room.zavoProjectId, project, sizeof room.zavoProjectId - 1);
        strcpy(room.ttsAddress, "wss://speech.example:8443/tts");
        room.driveType = 1;
        strcpy(room.ttsVoiceAssetId, "voice");
        room.ttsSpeed = 100;
        room.ttsSr = 16000;
        return room;
    }
    // The interpreter comes first and the room second. The room is for German, the language that
    // Interpret has chosen, so the two belong to the same task.
    void StartTask(int32_t type = 0) {
        TellInterpreters({UserAsInterpreter(type)});
        TellRooms({RoomFor(kGerman)});
    }
    /// Anna's words, as the servers recognise them.
    void Recognise(const char* text, uint32_t language = kGerman) {
        // The records nest: one content inside one speech inside a list of one. The text must fit
        // into content.text together with its terminator, as strcpy does not check.
        tagCONFCTRL_S_SPEECH_CONTENT content{static_cast<int32_t>(language), {}};
        strcpy(content.text, text);
        const tagCONFCTRL_S_SPEAKER_SPEECH speech{"", "anna", 1,
                                                  Inner<tagCONFCTRL_S_SPEECH_CONTENT>({content})};
        Raise(CONFCTRL_E_EVT_SPEAKER_SPEECH_CONTENT_RESULT,
              tagCONFCTRL_S_SPEAKER_SPEECH_LIST{1, Inner<tagCONFCTRL_S_SPEAKER_SPEECH>({speech})});
    }

    // ---- What the library does ----
    /// The texts that the digital human was told to say since the last call.
    std::vector<std::string> Said() {
        // Work that is still queued may yet make calls, so it has to finish before the record is
        // read and cleared.
        sim::Settle();
        std::vector<std::string> texts;
        for (const sim::Call& call : world.Calls("tts_text_drive")) {
            texts.push_back(call.As<tagCONFCTRL_S_TTS_TEXT_DRIVE_PARAM>().text);
        }
        world.ClearCalls();
        return texts;
    }
    /// Lets the engine record or play `count` frames of sound. Returns how many of them are unchanged,
    /// silent, or speech of the digital human.
    struct Heard {
        int own = 0;
        int silent = 0;
        int speech = 0;
        bool operator==(const Heard&) const = default;
    };
    // Neither zero nor likely in generated speech throughout a frame, so an untouched frame can be
    // told from a silenced one.
    static constexpr int16_t kOwnSound = 1234;
    static Heard Frames(bool (SNMXAudioFrameObserver::*event)(sorvik::nmx::SRTCAudioFrame*), int count,
                        uint32_t rate = 16000) {
        Heard heard;
        for (int i = 0; i < count; ++i) {
            // A frame holds 10 ms of mono sound with 16 bits a sample: at 16000 Hz that is 160
            // samples and 320 bytes. The observer changes the samples in place, which is why they
            // are compared after the call.
            std::vector<int16_t> samples(rate / 100, kOwnSound);
            sorvik::nmx::SRTCAudioFrame frame{.samplesPerChannel = rate / 100,
                                              .sampleRate = rate,
                                              .bytesPerSample = 2,
                                              .channels = 1,
                                              .data = samples.data(),
                                              .dataLength = rate / 100 * 2};
            (NmxFrameObservers::Get().audio.*event)(&frame);
            const auto isAll = [&](int16_t value) {
                return std::ranges::all_of(samples, [=](int16_t sample) { return sample == value; });
            };
            // Only a frame that is uniform counts as own or silent. One that was changed in part
            // counts as speech, so the three numbers add up to `count`.
            ++(isAll(kOwnSound) ? heard.own : isAll(0) ? heard.silent : heard.speech);
        }
        return heard;
    }
    static Heard Record(int count, uint32_t rate = 16000) {
        return Frames(&SNMXAudioFrameObserver::onRecordAudioFrame, count, rate);
    }
    static Heard Play(int count) { return Frames(&SNMXAudioFrameObserver::onPlaybackAudioFrame, count); }
    /// What the servers were told since the last call: 0 if the digital human speaks, 1 if it has stopped.
    std::vector<int> States() {
        sim::Settle();
        std::vector<int> states;
        for (const sim::Call& call : world.Calls("report_zavo_job_state")) {
            states.push_back(call.As<tagCONFCTRL_S_ZAVO_JOB_STATE_PARAM>().state);
        }
        world.ClearCalls();
        return states;
    }

    sim::Participant anna = conf.Join("Anna");

private:
    // The records hold raw pointers, while the vectors passed in are often temporaries. The items
    // are therefore copied into storage from sim::NewInner instead of being pointed to where they
    // are.
    template <class Item>
    static Item* Inner(const std::vector<Item>& items) {
        Item* inner = sim::NewInner<Item>(items.size());
        std::ranges::copy(items, inner);
        return inner;
    }
};
