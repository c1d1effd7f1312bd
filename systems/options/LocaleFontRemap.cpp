#include "systems/options/LocaleFontRemap.h"
#include "engine/ui/Fonts.h"

REGISTER(LocaleFontRemap, c) {}

void LocaleFontRemap::remapFontsToLanguage(std::string_view newLanguageCode) {
    // Language and font (see gui/fonts/fonts.yaml). The normal fonts lack the letters of these languages.
    static constexpr std::pair<std::string_view, std::string_view> REPLACEMENTS[] = {
        {"he_IL", "hebrew"}, {"ja_JP", "gothic"},  {"ko_KR", "chinese"},
        {"th_TH", "thai"},   {"zh_CN", "chinese"}, {"zh_TW", "chinese"}};
    for (std::string_view family : {"main", "small"}) {
        std::string_view font = family;
        for (auto& [language, replacement] : REPLACEMENTS)
            if (language == newLanguageCode) font = replacement;
        fonts().exchange(family, font);
    }
}
