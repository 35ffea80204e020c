#pragma once

#include "oko_commonlib/log_stream.h"

/// Writes a line of the stand-ins to the log: PLATFORM_LOG(Error) << "why".
#define PLATFORM_LOG(level) LogStream("native_sdk", LogStream::level, __FILE__, __func__, __LINE__)
