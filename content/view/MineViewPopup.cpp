/*
 * Starts the panel outside the view, slides it in and out, and sets the key pictures for the
 * device in use. basePos must be set before onReady(), which picks the starting edge from it.
 * moveIn() and moveOut() share isIn, so repeated calls change nothing.
 */
#include "content/view/MineViewPopup.h"
#include "engine/scene/Tween.h"
#include "engine/ui/Label.h"
#include "game/GameWorld.h"
#include "gui/buttons/Action.h"
#include "systems/style/Style.h"

REGISTER(MineViewPopup, c) { c.field("basePos", &MineViewPopup::basePos); }

void MineViewPopup::onReady() {
    Vec2 place = shownPlace();
    if (basePos == 0) place.y += size().y;
    if (basePos < 0) place.x = -size().x;
    if (basePos > 0) place.x = outerSize().x + size().x;
    setPosition(place);
    Style->init(this);
}

void MineViewPopup::moveIn() {
    if (!std::exchange(isIn, true)) slideTo(shownPlace(), 0.3, Way::Out);
}
void MineViewPopup::moveOut() {
    // A panel that isn't in must not emit stopMineView, so it stops here.
    if (!std::exchange(isIn, false)) return;
    // It leaves downwards whichever side it came from. The signal follows the slide and a further
    // 0.15 seconds.
    slideTo({position().x, outerSize().y}, 0.3, Way::In).wait(0.15).call([this] { stopMineView(); });
}

void MineViewPopup::updateDevice(const InputEvent& event) {
    std::string device = event.isPad() ? "gamepad" : "keyboard";
    // Walking the whole tree of nodes is only worth it when the device changes, not for each
    // event.
    if (std::exchange(lastDevice, device) == device) return;
    auto update = [&](auto& self, Node* node) -> void {
        if (auto glyph = as<Action>(node)) {
            glyph->forceMode = true;
            glyph->mode = device;
            glyph->updateGlyphs();
        }
        for (auto& child : node->children()) self(self, child.get());
    };
    update(update, this);
}

void MineViewPopup::hideRevealResourcesContainer() {
    descendant<Control>("RevealResourcesContainer")->hide();
}
void MineViewPopup::updateForAutoMove() {
    descendant<Label>("AutoMoveLabel")
        ->setText(GameWorld->autoMoveCameraInMineView ? "level.gameover.automove"
                                                      : "level.gameover.manualmove");
}
