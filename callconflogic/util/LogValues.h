/*
 * Turns a list of expressions into one log line that shows each expression's source text before
 * its value.
 */
#pragma once

#include "util/Copy.h"
#include "util/Log.h"

/// LOG_VALUES(Info, userId, param->isHanding) writes "userId = 3, param->isHanding = 1".
#define LOG_VALUES(level, first, ...) \
    LOG(level) << #first " = " << (first)QVO_FOR_EACH(QVO_LOG_FURTHER_VALUE, __VA_ARGS__)
#define QVO_LOG_FURTHER_VALUE(value) << ", " #value " = " << (value)
