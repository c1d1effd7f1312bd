/*
 * Shows a name as label text with an optional picture in front. setGamerTag() stores the icon's
 * path and the text, and spans() joins them when the label asks for its content. If onReady()
 * finds a Tarrow among the ancestors, it adds a TarrowTag beside the label and makes draw()
 * enlarge the name.
 */
#include "gui/platform/gamertag/GamerTagLabel.h"
#include "engine/core/Text.h"
#include "engine/render/Canvas.h"
#include "engine/ui/Interface.h"
#include "engine/ui/Translations.h"
#include "game/Tarrows.h"
#include "gui/platform/gamertag/TarrowTag.h"
#include "systems/build-customization/BuildCustomization.h"
#include "systems/platform/Platform.h"

REGISTER(GamerTagLabel, c) { c.field("icon_size", &GamerTagLabel::iconSize); }

void GamerTagLabel::onReady() {
    auto tarrow = ancestor<Tarrow>();
    if (!tarrow) return;
    isOverTarrow = true;
    parent()->add(make<TarrowTag>())->follow(tarrow, this);
}

// Over a Tarrow, the name is enlarged if the camera is too far away to read it.
void GamerTagLabel::draw(Canvas& canvas) const {
    if (!isOverTarrow) return Super::draw(canvas);
    double letters = look("font").font()->size() * canvas.sharpness();
    double larger = std::max(1.0, Interface::leastLetters(Tarrows->local.getCount() > 2) / letters);
    Vec2 foot = size() * Vec2(0.5, 1);
    // Letters 8 high that need 12 are drawn 1.5 times as large, and never smaller than normal. The
    // shift keeps the middle of the lower edge in place: at a foot of (50, 20) it is (-25, -10),
    // so the name grows upwards and to both sides.
    canvas.setTransform(Transform({larger, 0}, {0, larger}, foot - foot * larger));
    Super::draw(canvas);
    canvas.setTransform({});
}

void GamerTagLabel::setGamerTag(const std::string& gamerTag, const std::string& platformId) {
    icon = getIcon(platformId);
    setText(shown(gamerTag));
    // The icon can change while the text stays the same, so the change is reported here in any
    // case.
    contentChanged();
}

std::string GamerTagLabel::shown(const std::string& name) {
    constexpr std::string_view UNNAMED = "Player ";
    // Just one character may follow: "Player 2" is translated, but "Player 12" and "Player Anna"
    // stay as they are.
    bool isUnnamed = name.starts_with(UNNAMED) && name.size() == UNNAMED.size() + 1;
    return isUnnamed ? translated("player.unnamed") + " " + name.back() : name;
}

std::string GamerTagLabel::onBoard(const std::string& name, bool isOwn) {
    constexpr size_t LONGEST_NAME_LETTERS = 24;
    return name.empty() && isOwn ? translated("leaderboard.you") : firstOf(name, LONGEST_NAME_LETTERS);
}

// The icon of a player's system. Systems other than this machine's own get a neutral one.
std::string GamerTagLabel::getIcon(std::string_view platformId) {
    if (!BuildCustomization->hasFeature("enable_gamertag_platform_logo")) return "";
    static constexpr std::pair<std::string_view, const char*> SIGNS[] = {
        {"XBL", "Xbox"}, {"psn", "PlayStation"}, {"switch", "Switch"}, {"steam", "Steam"}};
    std::string name = "non_defined";
    for (auto& [id, sign] : SIGNS)
        if (platformId == id && Platform->getPlatformId() == id) name = sign;
    return "gui/platform/Platform_icon_" + name;
}

std::vector<TextSpan> GamerTagLabel::spans() const {
    auto all = Super::spans();
    if (icon.empty()) return all;
    // The copy takes over the settings of the first piece of text, whose font size serves when
    // iconSize is 0. The space added below parts the icon from the name.
    TextSpan sign = all.front();
    sign.text.clear();
    sign.picture = Texture::load(icon);
    sign.pictureSize = Vec2::ONE * (iconSize > 0 ? iconSize : sign.settings->size());
    all.front().text.insert(0, " ");
    all.insert(all.begin(), sign);
    return all;
}
