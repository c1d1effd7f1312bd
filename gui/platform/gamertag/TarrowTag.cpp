#include "gui/platform/gamertag/TarrowTag.h"
#include "game/Tarrows.h"
#include "gui/platform/gamertag/GamerTagLabel.h"
#include "systems/Const.h"
#include "systems/Utils.h"

REGISTER(TarrowTag, c) {}

void TarrowTag::follow(const Tarrow* owner, GamerTagLabel* label) {
    constexpr double NUMBER_SCALE = 0.25;
    tarrow = owner, name = label;
    setTranslates(false);
    setLook("font", Value("gui/fontsettings/HudPixelartMonospacedFontSettings"));
    setScale(Vec2::ONE * NUMBER_SCALE);
    hide();
}

void TarrowTag::frame(double) {
    if (name->isVisible()) name->setViewBits(viewsOfName());
    bool isShown = sharesColour();
    if (isShown != isVisible()) setVisible(isShown);
    if (!isShown) return;
    constexpr Vec2 FOOT{5, 2}; // where the player's number stands, from the Tarrow's middle
    setText(std::to_string(Utils::encodePlayerId(tarrow->playerId)));
    setGlobalPosition(tarrow->globalPosition() + FOOT);
}

bool TarrowTag::sharesColour() const {
    return std::ranges::any_of(Tarrows->getAll(), [this](Tarrow* other) {
        return other->colorId == tarrow->colorId && other->playerId < tarrow->playerId;
    });
}

// The views that show the name: not that of the Tarrow's own player, nor those of players whose Tarrow is
// close. But a view that players share shows all names, and players look for themselves while they have no
// Tarrow yet.
uint32_t TarrowTag::viewsOfName() const {
    constexpr double BESIDE_PIXELS = 30;
    bool isViewShared = Tarrows->isLocalMultiplayer() && !Tarrows->isSplitScreen;
    if (isViewShared || tarrow->isMovementDummy) return 1u << Const::CANVAS_LAYER_BIT_ALL;
    uint32_t views = 0;
    auto& local = Tarrows->local.getAll();
    for (size_t i = 0; i < local.size(); ++i)
        if (local[i] != tarrow && local[i]->position().distanceTo(tarrow->position()) > BESIDE_PIXELS)
            views |= 1u << (Const::CANVAS_LAYER_BIT_FIRST_LOCAL_PLAYER + i);
    return views;
}
