#pragma once

#include <string>

#include "people/ConfInfoRecord.h"

/// The record of the conference that the user is in, or null. Do not keep the pointer over a call that may
/// end the conference. Logic thread only.
ConfInfoRecord* CurrentConf();
/// Whether the user may be heard and seen by the participants. In the audience of a webinar, a host has to
/// allow it. False without a conference.
bool MaySpeak();
/// Whether the user is in the audience of a paused webinar, and sees and hears nothing until it goes on.
bool IsAudienceInPause();
/// The user's participant id in the conference, or an empty text.
std::string SelfPid();

/// Called by the conference factory.
void SetCurrentConf(ConfInfoRecord* conf);
