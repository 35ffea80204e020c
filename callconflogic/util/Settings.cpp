/*
 * Holds the one Settings object of the process, created on first use and never destroyed, and
 * picks texts by its language.
 */
#include "util/Settings.h"

#include "oko_os_adapter/vesk.h"

Settings& GetSettings() {
    static auto& settings = *new Settings;
    return settings;
}

bool Settings::IsEnglish() const {
    return VESK_StriCmp(localLanguage, "en-us") == 0;
}

std::string Settings::TextInLocalLanguage(const std::string& defaultText, const std::string& zhText,
                                          const std::string& enText) const {
    // Any language but "en-us" gets the Chinese text.
    const std::string& text = IsEnglish() ? enText : zhText;
    return text.empty() ? defaultText : text;
}
