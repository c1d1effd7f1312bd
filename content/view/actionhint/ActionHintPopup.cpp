#include "content/view/actionhint/ActionHintPopup.h"
#include "content/view/actionhint/ActionHintEntry.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Tween.h"
#include "game/GameWorld.h"
#include "game/Tarrows.h"
#include "systems/options/Options.h"

REGISTER(ActionHintPopup, c) {}

void ActionHintPopup::onReady() {
    Data->listen(this, "options.changed");
    updateVisibility(false);
}
void ActionHintPopup::init(const std::string& team) {
    teamId = team;
    for (auto& old : child("Container")->children()) old->free();
    Data->listen(this, teamId + ".event.tarrows.insidestation");
    Data->listen(this, "game.over");
}
void ActionHintPopup::addEntry(const std::string& action, const std::string& label) {
    auto entry = makeScene<ActionHintEntry>("content/view/actionhint/action_hint_entry");
    entry->setup(action, label);
    child("Container")->add(entry);
    updateVisibility(false);
}

void ActionHintPopup::propertyChanged(const std::string& key, const Value&, const Value&) {
    updateVisibility(key != "options.changed");
}

void ActionHintPopup::updateVisibility(bool fade) {
    bool hasHints = !child("Container")->children().empty();
    bool wanted =
        hasHints && !GameWorld->gameover && !Tarrows->oneInsideStation() && !Options->hideActionHints;
    if (wanted == isVisible()) return;
    if (fading) fading->kill();
    setVisible(wanted);
    setOpacity(wanted && fade ? 0 : 1);
    if (wanted && fade) fading = &tween().wait(1).to(this, "opacity", 1.0, 0.3).ease(Easing::Cubic, Way::Out);
}
