/*
 * Lets the player pick one of the offered elements and makes the pick permanent. The popup's
 * onReady has the panel build its cards; pressing a card selects it, and the proceed button leads
 * to leave, which applies and saves the choice, plays the farewell and emits proceed, which the
 * popup passes on. The offer lives in GameWorld->unlockableElements, and the last entry of
 * SaveGame->openChoices stands for it until the choice is applied.
 */
#include "content/gamemode/unlockables/UnlockablesPopup.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Tween.h"
#include "engine/ui/ColourRect.h"
#include "game/GameWorld.h"
#include "game/SaveGame.h"
#include "systems/achievements/Achievements.h"
#include "systems/audio/Audio.h"
#include "systems/input/InputSystem.h"
#include "systems/network/Network.h"
#include "systems/style/Style.h"

REGISTER(UnlockablesPanel, c) {}
REGISTER(UnlockablesPopup, c) {}

// ---- the cards ----

void UnlockablesPanel::init() {
    constexpr size_t MOST_CARDS = 3;
    // A reference, so the cards dropped below also vanish from the world's own list.
    Ids& offered = GameWorld->unlockableElements;
    while (offered.size() > MOST_CARDS) dropOne(offered, Program::current->random.pick(offered));
    if (!SaveGame->openChoices.empty()) { // a player who starts the game anew gets the same cards again
        // Rewards::reckon has noted the whole list; here it is narrowed to the cards on show.
        SaveGame->openChoices.back() = offered;
        SaveGame->saveRollingMetaState();
    }
    for (auto& id : offered) {
        auto option =
            descendant("Options")->add(makeScene<UnlockOption>("content/gamemode/unlockables/UnlockOption"));
        option->init(id);
        option->pressed.connect(this, [this, option] {
            Audio->sound("gui_select");
            unlockableSelected(option);
            InputSystem->grabFocus(descendant<Button>("ProceedButton"));
        });
        options.push_back(option);
    }
    setVisible(!options.empty());
    // The first card is selected from the start. With no cards this passes null, which leaves the
    // selection empty.
    unlockableSelected(getFirstPanel());
    descendant<Button>("ProceedButton")->pressed.connect(this, &UnlockablesPanel::leave);
}

void UnlockablesPanel::unlockableSelected(UnlockOption* chosen) {
    selectedUnlockable = chosen ? chosen->element : "";
    // Each selection starts the reading time anew, and leave does nothing until it is over.
    reading.begin();
    for (auto option : options) option->choose(option == chosen);
}

void UnlockablesPanel::leave() {
    if (!reading.isOver()) return;
    // From here the choice is final. The disabled proceed button is also the sign by which
    // makeKeys recognises that.
    for (auto name : {"ProceedButton", "CancelButton"}) descendant<Button>(name)->setDisabled(true);
    for (auto option : options) {
        option->setDisabled(true);
        // Has to come before applyUnlockable, which empties selectedUnlockable; after it, the
        // chosen card would be turned over like the others.
        option->element == selectedUnlockable ? option->highlight() : option->reject();
    }
    Audio->sound("gui_unlock_upgrade");
    applyUnlockable(); // before the animation, as the game may be closed during it
    Vec2 place = position();
    tween()
        .to(this, "position", place - Vec2(0, 25), 1)
        .ease(Easing::Quad, Way::Out)
        .to(this, "position", place + Vec2(0, 1000), 0.5)
        .ease(Easing::Back, Way::In)
        .call([this] { proceed(); });
}

void UnlockablesPanel::applyUnlockable() {
    // Emptying the selection makes a second call return early, so only one entry is taken from
    // openChoices. Without a selection the entry stays, and the choice remains open.
    std::string id = std::exchange(selectedUnlockable, "");
    if (id.empty()) return;
    GameWorld->unlockElement(id);
    if (!SaveGame->openChoices.empty()) SaveGame->openChoices.pop_back();
    Achievements->reactOnUnlock(id);
    SaveGame->saveRollingMetaState();
}

// ---- the popup around the cards ----

void UnlockablesPopup::onReady() {
    constexpr double FADE_IN_SECONDS = 0.1;
    descendant<ColourRect>("Overlay")->colour = Style->OVERLAY_COLOR_IN;
    auto panel = child<UnlockablesPanel>("UnlockablesPanel");
    panel->init();
    panel->proceed.connect(this, [this] { proceed(); });
    Style->init(this);
    setOpacity(0);
    tween().to(this, "opacity", 1, FADE_IN_SECONDS).call([panel] {
        InputSystem->grabFocus(panel->getFirstPanel());
    });
}

PopupInput* UnlockablesPopup::makeKeys(int) {
    auto keys = make<PopupInput>();
    auto proceed = descendant<Button>("ProceedButton");
    proceed->pressed.connect(keys, [=] { // an early press, which chooses nothing, leaves the way back open
        // Postponed so that leave, which listens to the same button, has run by then, whichever of
        // the two was connected first.
        keys->later([=] { keys->canClose = !proceed->isDisabled(); });
    });
    return keys;
}

void UnlockablesPopup::goOn() {
    Audio->stopMusic();
    Network->returnPartyToLoadout();
}
