#include "content/view/PlayerCanvas.h"
#include "content/hud/Hud.h"
#include "content/shared/Overlay.h"
#include "content/tarrow/Tarrow.h"
#include "content/tutorials/TutorialManager.h"
#include "content/view/EventLabel.h"
#include "content/view/actionhint/ActionHintPopup.h"
#include "engine/audio/SoundPlayer.h"
#include "engine/input/Input.h"
#include "engine/render/View.h"
#include "engine/scene/Scene.h"
#include "game/Tarrows.h"
#include "systems/style/Style.h"

REGISTER(PlayerCanvas, c) {}

void PlayerCanvas::onBuilt() {
    join("player-canvas");
    areaLimiter = child<Control>("AreaLimiter");
    hud = areaLimiter->child<Hud>("Hud");
    overlay = areaLimiter->child<Overlay>("Overlay");
    tutorialManager = areaLimiter->child<TutorialManager>("TutorialManager");
    actionHints = areaLimiter->child<ActionHintPopup>("ActionHintPopup");
    eventLabel = areaLimiter->child<EventLabel>("EventLabel");
    disruptionSound = child<SoundPlayer>("DisruptionSound");
    corruptionSound = child<SoundPlayer>("CorruptionSound");
    hide();
}
void PlayerCanvas::onReady() {
    Style->init(this);
    View::of(this).sizeChanged.connect(this, &PlayerCanvas::fitArea);
    fitArea();
}

void PlayerCanvas::init(Tarrow* tarrow) {
    if (!playerId.empty() && playerId != tarrow->playerId) {
        hud->freeNow();
        hud = areaLimiter->insert(0, makeScene<Hud>("content/hud/Hud"));
    }
    show();
    playerId = tarrow->playerId;
    teamId = tarrow->teamId;
    for (auto event : {".versus.disruption", ".versus.corruption"}) Data->listen(this, teamId + event);
    updateScaling();
    hud->init(tarrow);
    tutorialManager->init(tarrow);
    showActionHints(*tarrow);
}

void PlayerCanvas::showActionHints(const Tarrow& tarrow) {
    actionHints->init(teamId);
    actionHints->addEntry("ui_down", "level.hint.dig");
    for (std::string verb : {"pickup", "drop"})
        if (std::string action = tarrow.techId + "_" + verb; input().hasAction(action))
            actionHints->addEntry(action, "options.keybindings.action.tarrow." + verb);
}

void PlayerCanvas::add_popup(Node* popup) { areaLimiter->add(popup); }

// ---- what the other team has done to ours ----

void PlayerCanvas::show_event_text(const std::string& text) { eventLabel->start(text); }

void PlayerCanvas::propertyChanged(const std::string& key, const Value&, const Value&) {
    if (key == teamId + ".versus.disruption") {
        show_event_text("versus.message.disruption");
        disruptionSound->play();
    } else if (key == teamId + ".versus.corruption") {
        show_event_text("versus.message.corruption");
        for (double at : {0.0, 0.08, 0.28, 0.58, 1.08}) after(at, [this] { corruptionSound->play(); });
    }
}

// ---- its size ----

void PlayerCanvas::updateScaling() {
    scaling = Tarrows->local.getCount() == 1 ? 1 : 0.75;
    fitArea();
}

// All of its view, in units that are as much larger as the canvas is scaled down.
void PlayerCanvas::fitArea() {
    setScale(Vec2::ONE * scaling);
    areaLimiter->setSize(View::of(this).logicalSize() / scaling);
    hud->updatePosition();
}
