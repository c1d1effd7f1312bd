#include "content/gamemode/unlockables/SpecialUnlocks.h"
#include "engine/core/ClassInfo.h"
#include "engine/render/Sprite.h"
#include "engine/scene/Tween.h"
#include "engine/ui/Label.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/SaveGame.h"
#include "game/loadout/Loadout.h"
#include "systems/achievements/Achievements.h"
#include "systems/audio/Audio.h"
#include "systems/style/Style.h"

REGISTER(SpecialUnlocks, c) {}

void SpecialUnlocks::onEnter() {
    hide();
    if (!GameWorld->won || GameWorld->buildType == Const::EXHIBITION) return;
    std::string next = GameWorld->nextUnlock(Level->loadout->worldId);
    if (next.empty() || GameWorld->unlockElement(next).empty()) return;
    SaveGame->saveRollingMetaState();
    const std::string& mode = Level->loadout->modeId;
    if (mode != "relichunt" && mode != "assignments") return;
    std::string achievement = next + "_UNLOCK";
    std::ranges::transform(achievement, achievement.begin(),
                           [](unsigned char c) { return char(std::toupper(c)); });
    Achievements->triggerIfOpen(achievement);
    show(next);
}

// A postcard: its landscape, from the sky down to the grass. Then it pops up like a medal.
void SpecialUnlocks::show(const std::string& world) {
    constexpr double WIDTH = 330, HEIGHT = 110, ENLARGED = 2;
    // Where its sky has most to show, and no rock is cut in two.
    const double left = world == "world2" ? 740 : world == "world7" ? 300 : 600;
    struct Part {
        const char* picture;
        double high; // so much of it stands over the lower edge
    };
    auto view = descendant<Control>("View");
    for (Part part : {Part{"bg", 352}, {"far", 174}, {"middle", 122}, {"near", 78}}) {
        double above = std::max(0.0, HEIGHT - part.high);
        auto sprite = view->add(make<Sprite>());
        sprite->setTexture(Texture::load("content/worlds/" + world + "/" + part.picture));
        sprite->centred = false;
        sprite->scroll = {left, part.high - HEIGHT + above};
        sprite->regionSize = {WIDTH, HEIGHT - above};
        sprite->setPosition({0, above * ENLARGED});
        sprite->setScale(Vec2::ONE * ENLARGED);
    }
    Style->init(view, "palette_" + world.substr(5) + "_1"); // in its own colours, whatever lies outside
    descendant<Label>("NewWorldLabel")->setText("level.gameover.unlock." + world);
    Node2D::show();
    auto panel = child<Control>("NewWorldUnlockedPanel");
    panel->setPivot({0.5, 0.5});
    panel->setScale({});
    after(1.5, [] { Audio->sound("unlock_event"); });
    panel->after(1, [panel] {
        panel->tween()
            .to(panel, "scale", Vec2::ONE * 1.25, 0.5)
            .ease(Easing::Cubic, Way::Out)
            .to(panel, "scale", Vec2::ONE, 0.15)
            .ease(Easing::Cubic, Way::In);
    });
}
