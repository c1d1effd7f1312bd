// Shows the host's offers to a player. They wait while the pause menu is open or the player fights.
#include "content/kolv/Kolv.h"
#include "content/tarrow/HangsOn.h"
#include "content/view/PlayerCanvas.h"
#include "engine/core/Text.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Translations.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/Offers.h"
#include "game/Tarrows.h"
#include "stages/level/GadgetChoiceInputProcessor.h"
#include "stages/level/LevelStage.h"
#include "stages/level/OfferQueue.h"
#include "systems/audio/Audio.h"
#include "systems/data/Data.h"
#include "systems/data/Kinds.h"
#include "systems/network/Network.h"

// Creates the player's panel on the first offer; frame() then opens its popup as soon as open()
// allows it. After a reroll the popup is already there and gets the new offers in place.
void OfferQueue::remoteSetOffers(std::string playerId, std::string type, Ids offers, bool canReroll,
                                 int freeRerolls) {
    Panel& panel = panels[playerId];
    panel.offers = {type, offers, canReroll, freeRerolls};
    if (panel.popup) panel.popup->onOffersGenerated(panel.offers);
}

// A panel counts only once it has keys. Offers that still wait for the pause menu or a battle
// don't.
bool OfferQueue::isChoosing() const {
    return std::ranges::any_of(panels, [](auto& panel) { return bool(panel.second.keys); });
}
bool OfferQueue::isChoosing(const std::string& playerId) const {
    auto panel = panels.find(playerId);
    return panel != panels.end() && panel->second.keys;
}

// True if the panel would take the keys of a battle that goes on behind it.
static bool isFighting(Tarrow* tarrow) {
    // All three must hold: the Tarrow is at a station, a wave is there, and the game can't pause.
    // Where it can pause, the choice may open in the middle of a wave.
    return tarrow->getStation() && Data->flag(tarrow->teamId, ".monsters.wavepresent") &&
           !GameWorld->canPauseGame();
}

// Returning early leaves the panel without keys, so frame() tries again on its next call. No offer
// is lost while it waits.
void OfferQueue::open(Tarrow* tarrow, Panel& panel) {
    auto stage = as<LevelStage>(parent());
    if (!stage->tarrowInputStarted || stage->pauseMenuOpen || isFighting(tarrow)) return;
    std::string playerId = tarrow->playerId;
    auto popup = makeScene<GadgetChoicePopup>("stages/level/GadgetChoicePopup");
    popup->teamId = tarrow->teamId;
    popup->onOffersGenerated(panel.offers);
    // Both handlers only ask the server. The panel stays until acceptGadgetSelection() arrives, or
    // gets new offers through remoteSetOffers(). The player's id is captured as a copy, since the
    // panel may be erased before a button is pressed.
    popup->chosen.connect(this, [=, this](const std::string& id) {
        Network->rpcServer(remote(this, &OfferQueue::addGadgetUpgrade, playerId, id));
    });
    popup->rerolled.connect(
        this, [=, this] { Network->rpcServer(remote(this, &OfferQueue::rerollOffers, playerId)); });
    stage->showPopup(popup, tarrow);
    auto keys = make<GadgetChoiceInputProcessor>();
    keys->deviceId = tarrow->deviceId;
    keys->popup = popup;
    panel.popup = popup;
    // From here on isChoosing() is true for this player, and frame() doesn't open a second popup.
    panel.keys = keys;
    // If the game can't pause for the choice, a Tarrow that jumps has to hang on, or it would fall.
    if (auto jumper = as<HangsOn>(tarrow); jumper && !GameWorld->canPauseGame()) jumper->autoHookHang();
    keys->integrate(stage);
}

// `available` lists what can still be taken, not what is gone. Without a popup nothing happens
// here; the host checks the slot again in addGadgetUpgrade() anyway.
void OfferQueue::notifyGadgetSelected(std::string playerId, Ids available) {
    auto panel = panels.find(playerId);
    if (panel != panels.end() && panel->second.popup) panel->second.popup->disableChoicesForSlots(available);
}

// Tells a player's team mates what was chosen, as they see the new gadget, too.
void OfferQueue::hearOfChoice(std::string playerId, std::string type, std::string id) {
    Tarrow* chooser = Tarrows->getTarrow(playerId);
    UpgradeRecord chosen = getOffer(type, id);
    if (!chooser || !chosen) return;
    std::string text = filled(
        translated("level.event.chosen"),
        {{"player", chooser->playerName}, {"gadget", translated("upgrades." + chosen->trId + ".title")}});
    // One machine can show several players, so each view is checked: the chooser's own view and
    // those of other teams stay without the text.
    tree().each<PlayerCanvas>("player-canvas", [&](PlayerCanvas& view) {
        if (view.teamId == chooser->teamId && view.playerId != playerId) view.showEventText(text);
    });
}

// The host's answer when refuse() turns down a choice or a reroll. The offers stay the same, and
// `available` then rules out those whose slot is taken.
void OfferQueue::chooseAgain(std::string playerId, Ids available) {
    auto panel = panels.find(playerId);
    if (panel != panels.end() && panel->second.popup) panel->second.popup->chooseAgain();
    notifyGadgetSelected(playerId, available);
}

void OfferQueue::acceptGadgetSelection(std::string playerId, std::string id) {
    // Taking the panel out of the map keeps frame() from opening the same offers again, while the
    // local handle still gives access to its type and keys. A repeated call finds no panel and
    // does nothing.
    auto panel = panels.extract(playerId);
    if (!panel) return;
    Tarrow* tarrow = Tarrows->getTarrow(playerId);
    if (tarrow && panel.mapped().offers.type == Const::RELIC)
        if (std::string skin = traitOf(tarrow->techId, "relicskin").text(); !skin.empty())
            GameWorld->newSkinsToUnlock.push_back(skin);
    Audio->sound(id == SAND_OFFER ? "cobaltscavenge" : "gadgetinsert");
    if (panel.mapped().keys) panel.mapped().keys->desintegrate();
}

// Runs on each synced machine, not just the chooser's, so that the relic is deactivated for all of
// them.
void OfferQueue::remoteSelectCorruption(std::string teamId) {
    if (Kolv* kolv = Level->getKolv(teamId)) kolv->deactivateRelic();
}
