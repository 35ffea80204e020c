/*
 * Draws a name, centred on grey, into an I420 picture.
 */
#pragma once

#include <string>

#include "confctrl/record/YuvUtil.h"

bool DrawNamePicture(const std::string& name, const I420View& target);
