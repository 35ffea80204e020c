#pragma once

#include <optional>
#include <string>

#include "qvo/result_codes.h"

// What an engine has opened, as far as its answers tell. An engine may refuse to open what is open already;
// that counts as success.

class EngineCamera {
public:
    /// Returns the result of a request to open this camera, which the engine has answered.
    tagSDKERR Open(const std::string& deviceId, tagSDKERR answer) {
        if (answer == SDKERR_SUCCESS) {
            m_open = deviceId;
        } else if (m_open != deviceId) {
            m_open.reset();
        }
        m_mayFilm = true;
        return m_open ? tagSDKERR{SDKERR_SUCCESS} : answer;
    }
    void Close() { *this = {}; }  ///< the engine has accepted to close the camera
    /// False if the engine has closed the camera. It may film although it has refused to open a camera.
    bool MayFilm() const { return m_mayFilm; }

private:
    std::optional<std::string> m_open;
    bool m_mayFilm = false;
};

/// The microphone or the speaker.
class EngineMute {
public:
    /// `ask` asks the engine to mute or unmute.
    template <class Ask>
    tagSDKERR Set(bool isMute, Ask ask) {
        tagSDKERR result = ask(isMute);
        // It is not known yet whether the engine is muted. Muted once, it has to unmute.
        if (result != SDKERR_SUCCESS && !isMute && !m_isMuted.has_value() && ask(true) == SDKERR_SUCCESS) {
            m_isMuted = true;
            result = ask(false);
        }
        if (result == SDKERR_SUCCESS) m_isMuted = isMute;
        return !isMute && m_isMuted == false ? tagSDKERR{SDKERR_SUCCESS} : result;
    }

private:
    std::optional<bool> m_isMuted;
};
