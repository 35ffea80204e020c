#pragma once

#include <locale>
#include <sstream>

/// For texts with numbers. Other streams write them as the application's C++ locale says, for example
/// "1.280".
class TextStream : public std::ostringstream {
public:
    TextStream() { imbue(std::locale::classic()); }
};
