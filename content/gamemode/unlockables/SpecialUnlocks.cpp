/*
 * Turns the unlocks of a won run into medals that pop up in turn. On entering, the row hides
 * itself, lets Rewards work out what is new, then fills one child panel per medal, found by the
 * medal's panel name. All panels are filled and scheduled at once; the rising delay alone puts
 * them in sequence. Without a win or medals the row stays hidden, as popUp is what shows it.
 */
#include "content/gamemode/unlockables/SpecialUnlocks.h"
#include "content/gamemode/shared/RunMode.h"
#include "engine/core/Text.h"
#include "engine/render/Sprite.h"
#include "engine/scene/Tween.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "systems/achievements/Achievements.h"
#include "systems/audio/Audio.h"
#include "systems/data/Data.h"
#include "systems/style/Style.h"

REGISTER(SpecialUnlocks, c) {}

void SpecialUnlocks::onEnter() {
    // A pop-up takes 0.5 + 0.15 seconds, so a medal is at rest before the next one starts: at 1,
    // 2.05, 3.1 seconds and so on.
    constexpr double FIRST_MEDAL_SECONDS = 1, SECONDS_BETWEEN_MEDALS = 1.05;
    hide();
    if (!GameWorld->won) return;
    auto mode = as<RunMode>(Level->mode);
    // This is a copy. Medals found at victory come along and make reckon take its shorter path,
    // and the copied bringsChoice keeps a noted choice from being noted twice.
    Rewards rewards = mode ? mode->rewards : Rewards();
    rewards.reckon();
    double delay = FIRST_MEDAL_SECONDS;
    for (auto& medal : rewards.medals) {
        medal.panel == Rewards::LAND_PANEL ? showLand(medal.icons[0]) : showIcons(medal.panel, medal.icons);
        popUp(medal.panel, delay);
        delay += SECONDS_BETWEEN_MEDALS;
    }
}

void SpecialUnlocks::showIcons(const std::string& panel, const std::vector<std::string>& icons) {
    auto pictures = child(panel)->descendant("Pictures");
    for (size_t i = 0; i < icons.size(); ++i) {
        // The first icon uses the picture that the panel already has; a medal without icons leaves
        // the panel as it is.
        auto picture = i == 0 ? pictures->child<Picture>("Picture") : pictures->add(make<Picture>());
        picture->setPicture(Data->loadIconOrFallback("content/icons/" + icons[i]));
        picture->setZoom(icons[i].starts_with("loadout_")
                             ? 3
                             : 1); // icons of the upgrade tree are larger than those of the hall
        picture->setAlign(Control::Align::Centre);
    }
}

// Shows a land as a postcard, from the sky down to the grass, in its own colours.
void SpecialUnlocks::showLand(const std::string& world) {
    constexpr double WIDTH = 170, HEIGHT = 96;
    const double left = world == "world2"   ? 820
                        : world == "world7" ? 380
                                            : 680; // x where the landscape looks best
    struct Part {
        const char* picture;
        double high; // pixels of the picture above the card's lower edge
    };
    Achievements->reactOnUnlock(world);
    auto panel = child(Rewards::LAND_PANEL);
    auto view = panel->descendant<Picture>("Picture");
    view->setMinSize({WIDTH, HEIGHT});
    for (Part part : {Part{"bg", 352}, {"far", 174}, {"middle", 122}, {"near", 78}}) {
        // A layer lower than the card is moved down and cut: "near" starts at 18 and shows 78 rows
        // from its top, while "bg" starts at 0 and shows its rows 256 to 352.
        double above = std::max(0.0, HEIGHT - part.high);
        auto sprite = view->add(make<Sprite>());
        sprite->setTexture(Texture::load("content/worlds/" + world + "/" + part.picture));
        sprite->centred = false;
        sprite->scroll = {left, part.high - HEIGHT + above};
        sprite->regionSize = {WIDTH, HEIGHT - above};
        sprite->setPosition({0, above});
    }
    // Cuts off "world", so "world2" gives "palette_2_1"; substr throws if the id has fewer than
    // five characters.
    Style->init(view, "palette_" + world.substr(5) + "_1");
    panel->descendant<Label>("Text")->setText("level.gameover.unlock." + world);
}

void SpecialUnlocks::popUp(const std::string& panel, double delay) {
    constexpr double GROWTH_SECONDS = 0.5, SETTLING_SECONDS = 0.15;
    show();
    auto medal = child<Control>(panel);
    medal->show();
    medal->setOpacity(0);
    // The sound falls on the moment when the medal is largest: 1.5 seconds from now for the first
    // one.
    after(delay + GROWTH_SECONDS, [] { Audio->sound("unlock_event"); });
    medal->after(delay, [medal] {
        medal->setOpacity(1);
        medal->setScale({});
        medal->tween()
            .to(medal, "scale", Vec2::ONE * medalScale, GROWTH_SECONDS)
            .ease(Easing::Cubic, Way::Out)
            .to(medal, "scale", Vec2::ONE, SETTLING_SECONDS)
            .ease(Easing::Cubic, Way::In);
    });
}
