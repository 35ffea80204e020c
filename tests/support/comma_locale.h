#pragma once

#include <locale>

/// Makes the process write 1234.5 as "1.234,5", as a user interface may. In some countries, `separator` is a
/// space.
inline void UseCommaLocale(char separator = '.') {
    class Numbers final : public std::numpunct<char> {
    public:
        explicit Numbers(char separator) : m_separator(separator) {}

    private:
        char do_decimal_point() const override { return ','; }
        char do_thousands_sep() const override { return m_separator; }
        std::string do_grouping() const override { return "\3"; }
        const char m_separator;
    };
    std::locale::global(std::locale(std::locale::classic(), new Numbers(separator)));
}
