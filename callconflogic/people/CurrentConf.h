#pragma once

#include <string>

#include "people/ConfInfoRecord.h"

/// The record of the conference that the user is in, or null. Ask again after whatever may end the
/// conference. Logic thread only.
ConfInfoRecord* CurrentConf();
/// A webinar is paused, and the user in its audience: he sees and hears nobody until it goes on.
bool IsAudienceInBreak();
/// The user's participant id there, or an empty text.
std::string SelfPid();

/// For its owner, the conference factory.
void SetCurrentConf(ConfInfoRecord* conf);
