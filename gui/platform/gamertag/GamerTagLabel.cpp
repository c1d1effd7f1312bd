#include "gui/platform/gamertag/GamerTagLabel.h"
#include "engine/core/Text.h"
#include "engine/ui/Translations.h"
#include "systems/build-customization/BuildCustomization.h"
#include "systems/platform/Platform.h"

REGISTER(GamerTagLabel, c) { c.field("icon_size", &GamerTagLabel::icon_size); }

void GamerTagLabel::set_gamer_tag(const std::string& gamer_tag, const std::string& platform_id) {
    icon = get_icon(platform_id);
    setText(gamer_tag);
    contentChanged();
}

std::string GamerTagLabel::onBoard(const std::string& name, bool isOwn) {
    constexpr size_t LONGEST = 24;
    return name.empty() && isOwn ? translated("leaderboard.you") : firstOf(name, LONGEST);
}

// Who plays on another system has the plain sign: what that is called there is not ours to show.
std::string GamerTagLabel::get_icon(std::string_view platform_id) {
    if (!BuildCustomization->has_feature("enable_gamertag_platform_logo")) return "";
    static constexpr std::pair<std::string_view, const char*> SIGNS[] = {
        {"XBL", "Xbox"}, {"psn", "PlayStation"}, {"switch", "Switch"}, {"steam", "Steam"}};
    std::string name = "non_defined";
    for (auto& [id, sign] : SIGNS)
        if (platform_id == id && Platform->get_platform_id() == id) name = sign;
    return "gui/platform/Platform_icon_" + name;
}

std::vector<TextSpan> GamerTagLabel::spans() const {
    auto all = Super::spans();
    if (icon.empty()) return all;
    TextSpan sign = all.front();
    sign.text.clear();
    sign.picture = Texture::load(icon);
    sign.pictureSize = Vec2::ONE * (icon_size > 0 ? icon_size : sign.settings->size());
    all.front().text.insert(0, " ");
    all.insert(all.begin(), sign);
    return all;
}
