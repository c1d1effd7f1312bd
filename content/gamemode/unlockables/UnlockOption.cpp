/*
 * Fills the card of one unlockable thing and animates it. From the id, init derives the icon and
 * the text keys, then makes the card tall enough for its texts. Afterwards choose sets isSelected,
 * which frame reads each time to move and tint the card. The tweens change only the scale, which
 * frame leaves alone, so the two kinds of animation don't overwrite each other.
 */
#include "content/gamemode/unlockables/UnlockOption.h"
#include "engine/core/Text.h"
#include "engine/scene/Tween.h"
#include "engine/ui/Picture.h"
#include "systems/Const.h"
#include "systems/data/Data.h"
#include <cmath>

REGISTER(UnlockOption, c) {}

namespace {
// Abilities of gadgets, each with the key of its texts.
constexpr std::pair<std::string_view, std::string_view> ABILITIES[] = {
    {"shield-battle2", "shieldbattlereflect"},
    {"shield-battle3", "shieldbattleinvulnerable"},
    {"repellent-battle2", "repellentbattlehealthreduction"},
    {"repellent-battle3", "repellentbattleslowdownstun1"},
    {"orchard-battle2", "orchardbattleshield"},
    {"droneyard-battle2", "droneyardparasites"},
    {"droneyard-battle3", "droneyardbattlegridquick1"}};

// All but the icon are keys of texts, not the texts themselves.
struct Words {
    std::string icon, kind, title, text;
};
Words wordsFor(const std::string& id) {
    // An id without a hyphen stays whole, as find then gives npos. "shield-battle2" becomes
    // "shield", so an ability shows the icon of its gadget.
    std::string first = id.substr(0, id.find('-'));
    auto of = [&](const char* kind, std::string_view record) {
        std::string key = "upgrades." + std::string(record);
        return Words{first, kind, key + ".title", key + ".desc"};
    };
    // Abilities have to be tested before variants: their ids contain a hyphen too and would
    // otherwise get keys such as "loadout.shield.battle2".
    for (auto& [ability, record] : ABILITIES)
        if (id == ability) return of("level.gameover.unlock.gadgetability", record);
    if (first != id) { // ids with a variant, such as "prestige-endless"
        std::string key = "loadout." + replaced(id, "-", ".");
        return {first, "level.gameover.unlock.gamemodevariant", key, key + ".description"};
    }
    // Whatever matches none of the tests counts as a gadget.
    return of(id.starts_with("kolv")              ? "level.gameover.unlock.kolv"
              : id.starts_with("tarrow")          ? "level.gameover.unlock.tarrow"
              : holds(Data->loadoutGameModes, id) ? "level.gameover.unlock.gamemode"
                                                  : "level.gameover.unlock.gadget",
              id);
}
} // namespace

void UnlockOption::onBuilt() {
    front = child<Control>("Front");
    back = child<Control>("Back");
}

void UnlockOption::init(const std::string& id) {
    element = id;
    Words words = wordsFor(id);
    front->descendant<Picture>("IconRect")
        ->setPicture(Data->loadIconOrFallback("content/icons/loadout_" + words.icon));
    front->descendant<Label>("TypeTitleLabel")->setText(words.kind);
    front->descendant<Label>("TitleLabel")->setText(words.title);
    front->descendant<Label>("DescriptionLabel")->setText(words.text);

    Vec2 card = minSize(); // some languages need more lines
    const Sides& around = front->margins();
    // Measured after the texts are set, at the width that the margins leave for them. The 0 below
    // keeps the card's width, and max lets its height grow but not shrink.
    Vec2 texts = front->leastSize(card.x - around.left - around.right);
    setMinSize(card.max({0, texts.y + around.top + around.bottom}));
}

// Only the content moves, as the row sets the position of the card itself.
void UnlockOption::frame(double dt) {
    time += dt;
    // The glow swings between 1 and 1.3. Blue gets its square, up to 1.69, so the brightest moment
    // is tinted. An unselected card has the plain colour.
    double glow = isSelected ? 1.15 + 0.15 * std::sin(time * 2.5) : 1;
    front->setPosition({front->position().x, 22 + (isSelected ? 4 * std::sin(time * 5) : 0)});
    setTint(isSelected ? Colour(float(glow), float(glow), float(glow * glow)) : Colour());
}

void UnlockOption::choose(bool chosen) {
    looksPressed = chosen;
    // The exchange yields the previous state, so the card flips only when it becomes selected, not
    // when it is chosen again or loses the selection.
    if (std::exchange(isSelected, chosen) != chosen && chosen) flip([] {});
}
// Calls `halfway` when the card has no width, so that its content can be swapped unseen.
void UnlockOption::flip(std::function<void()> halfway) {
    constexpr double HALF_TURN_SECONDS = 0.1;
    tween()
        .to(this, "scale", Vec2(0, 1), HALF_TURN_SECONDS)
        .call(std::move(halfway))
        .to(this, "scale", Vec2::ONE, HALF_TURN_SECONDS);
}
void UnlockOption::highlight() {
    tween().to(this, "scale", Vec2::ONE * 1.05, 0.3).ease(Easing::Sine, Way::Out);
}
void UnlockOption::reject() {
    flip([this] {
        front->hide();
        back->show();
    });
}
