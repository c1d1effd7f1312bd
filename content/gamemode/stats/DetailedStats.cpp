/*
 * Builds the detailed statistics of one team: monsters killed, damage received from each kind of
 * monster, and damage dealt by each weapon. `onReady` fills the three panels from the recorder and
 * from the damage that the game world has tracked, so `teamId` has to be set before. Each part
 * turns its records into tiles with an icon and a number, and `finish` then writes the heading and
 * decides whether the panel is visible. A panel is filled even if it stays hidden.
 */
#include "content/gamemode/stats/DetailedStats.h"
#include "engine/core/Text.h"
#include "engine/render/AnimatedSprite.h"
#include "engine/ui/Button.h"
#include "engine/ui/ColourRect.h"
#include "engine/ui/LineBox.h"
#include "engine/ui/Picture.h"
#include "engine/ui/Translations.h"
#include "game/GameWorld.h"
#include "systems/data/Content.h"
#include "systems/data/Data.h"
#include "systems/input/InputSystem.h"
#include "systems/recorder/Recorder.h"
#include "systems/style/Style.h"

REGISTER(DetailedStats, c) {}

namespace {
constexpr double ICON_SCALE = 2;

// Gives null for a kind that isn't in the table. The search is in lower case, so the ids in the
// table have to be, too.
const content::MonsterIcon* iconOf(const std::string& monster) {
    auto icon = std::ranges::find(content::monsterIcons, std::string_view(lowerCase(monster)),
                                  &content::MonsterIcon::id);
    return icon == content::monsterIcons.end() ? nullptr : icon;
}
// For kills, where an unknown kind is unexpected and worth a warning. Damage received uses
// `iconOf` directly, as it also has sources that are no monsters.
bool isKnown(const std::string& monster) {
    if (iconOf(monster)) return true;
    Logger->warn(formatted("Could not find id %s in monster icon list.", monster));
    return false;
}
// Halves go away from zero, so 2.5 becomes "3".
std::string rounded(double number) { return std::to_string(int64_t(std::round(number))); }

Label* caption(const std::string& text) {
    auto label = make<Label>();
    // The text is final, with numbers and perhaps an id in it, and must not be looked up as a
    // translation key.
    label->setTranslates(false);
    label->setText(text);
    label->setTextAlign(Control::Align::Centre);
    label->setAlign(Control::Align::Centre, Control::Align::End);
    return label;
}
} // namespace

void DetailedStats::onReady() {
    descendant<ColourRect>("ColorRect")->colour = Style->OVERLAY_COLOR_IN;
    showKills();
    showDamageReceived();
    showDamageDealt();
    // Comes after the three parts, so that the tiles they add are styled as well.
    Style->init(this);
    InputSystem->grabFocus(descendant<Button>("CancelButton"));
}

void DetailedStats::finish(std::string_view panel, std::string_view label, std::string_view title,
                           double total, std::string_view property) {
    auto heading = descendant<Label>(label);
    // The title is translated by hand in the next line, because the number is appended to it. The
    // label must not translate the result again.
    heading->setTranslates(false);
    heading->setText(translated(title) + ": " + rounded(total));
    // A panel stays hidden unless the team's property is set, as the default is false.
    descendant<Control>(panel)->setVisible(bool(Data->ofOr(teamId, property, false)));
}

void DetailedStats::showKills() {
    const auto& kills = Recorder->monsterEventsByTeamId[teamId];
    std::vector<std::pair<std::string, int>> counts; // in the order in which the kinds first fell
    for (auto& kill : kills) {
        // Looks for the kind among those counted so far. For the kills a, b, a this gives a: 2 and
        // b: 1, in that order.
        auto known = std::ranges::find(counts, kill.monsterId, &std::pair<std::string, int>::first);
        if (known == counts.end())
            counts.emplace_back(kill.monsterId, 1);
        else
            ++known->second;
    }
    auto tiles = descendant("MonstersKilledContainer");
    for (auto& [kind, count] : counts)
        if (isKnown(kind)) tiles->add(getMonsterContainerWithLabel(kind, std::to_string(count)));
    // The heading counts every kill, including those of kinds that got no tile.
    finish("PanelMonstersKilled", "KilledLabel", "level.gameover.stats.monsterskilled", double(kills.size()),
           ".postrun.showmonstercount");
}

void DetailedStats::showDamageReceived() {
    double total = 0;
    auto tiles = descendant("MonsterDamageReceivedContainer");
    for (auto& [kind, damage] : GameWorld->trackedDamageReceivedByTeamId[teamId]) {
        if (!iconOf(kind)) continue; // acid rain and harmful ore are no monsters
        // Adds the exact damage and rounds only for display, so the heading may differ from the
        // sum of the tiles: 1.4 and 1.4 show as 1 and 1, but their total of 2.8 shows as 3.
        total += damage;
        tiles->add(getMonsterContainerWithLabel(kind, rounded(damage)));
    }
    finish("PanelDamageReceived", "DamageReceivedLabel", "level.gameover.stats.damagereceived", total,
           ".postrun.showdamagereceivedpermonster");
}

void DetailedStats::showDamageDealt() {
    double total = 0;
    auto tiles = descendant("DamageDealtContainer");
    for (auto& [id, damage] : GameWorld->trackedDamageDealtByTeamId[teamId]) {
        // Damage from a source without an icon gets no tile and is left out of the total, too. The
        // check also ensures that `weaponTile` finds its texture.
        if (!Texture::exists("content/icons/" + id)) continue;
        total += damage;
        tiles->add(weaponTile(id, damage));
    }
    finish("PanelDamageDealt", "DamageDealtLabel", "level.gameover.stats.damagedealt", total,
           ".postrun.showdamagedealttomonsters");
}

// ---- tiles ----

Control* DetailedStats::getMonsterContainerWithLabel(const std::string& id, const std::string& txt) const {
    // Some monsters reach lower than their size says.
    constexpr double SPACE_BELOW_FEET = 48;
    auto outer = make<Control>();
    auto icon = iconOf(id);
    std::string sheet = icon ? "content/monster/" + std::string(icon->id) + "/" + std::string(icon->id) : "";
    // Without a picture, the tile falls back to text and names the monster by its id, as the
    // number alone would say nothing.
    if (!Texture::exists(sheet)) {
        outer->setMinSize({50, 50});
        outer->add(caption(id + ": " + txt));
        return outer;
    }
    // An icon of 20 by 15 is drawn at 40 by 30, and its tile is at least 40 by 78. The caption
    // sits at the lower end, in the space below the feet.
    Vec2 size = Vec2(icon->width, icon->height) * ICON_SCALE;
    outer->setMinSize({size.x, size.y + SPACE_BELOW_FEET});
    auto sprite = outer->add(make<AnimatedSprite>());
    sprite->setFrames(Sheet::load(sheet));
    sprite->play(icon->animation);
    // Half the drawn size is the centre of the area above that space.
    sprite->setPosition(size / 2);
    sprite->setScale(Vec2::ONE * ICON_SCALE);
    outer->add(caption(txt));
    return outer;
}

// The frame depends on the icon's width, as each kind of upgrade has icons of its own size.
Control* DetailedStats::weaponTile(const std::string& id, double damage) const {
    auto sign = Texture::load("content/icons/" + id);
    // Stays in use if the width matches none of the three below. They are compared exactly, so an
    // icon of 45 gets this frame.
    std::string frame = "zero_bright";
    for (auto [width, name] : {std::pair{44, "zero_dark"}, {46, "big_square_dark"}, {72, "big_dark"}})
        if (sign->size().x == width) frame = name;
    auto tile = make<ColumnBox>();
    auto plate = tile->add(make<Picture>());
    plate->setPicture(Texture::load("content/techtree/panels/" + frame));
    plate->setZoom(1);
    // A child of the plate, so that it is centred on the frame, while the number goes into the
    // column below.
    auto icon = plate->add(make<Picture>());
    icon->setPicture(sign);
    icon->setZoom(1);
    icon->setAlign(Align::Centre);
    tile->add(caption(rounded(damage)));
    return tile;
}
