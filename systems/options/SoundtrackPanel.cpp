/*
 * Lets the player choose between adaptive music and a fixed set of Tarrows. When the panel opens,
 * the toggles are filled from Options; from then on their handlers just mark changes and switch
 * the boxes on or off. The toggles themselves hold the choice until apply reads them back, saves
 * it and has Audio update its tracks.
 */
#include "systems/options/SoundtrackPanel.h"
#include "engine/ui/Toggle.h"
#include "game/GameWorld.h"
#include "game/stage/StageManager.h"
#include "systems/audio/Audio.h"
#include "systems/input/InputSystem.h"
#include "systems/options/Options.h"
#include "systems/style/Style.h"

REGISTER(SoundtrackPanel, c) {}

static constexpr std::pair<const char*, const char*> TARROWS[] = {{"tarrow1", "CheckTarrow1"},
                                                                  {"tarrow2", "CheckTarrow2"},
                                                                  {"tarrow3", "CheckTarrow3"},
                                                                  {"tarrow4", "CheckTarrow4"}};

void SoundtrackPanel::onReady() {
    for (auto [id, box] : TARROWS) {
        // Locked Tarrows leave the stored list first, so their boxes start off. A box that is
        // disabled but on would still be read by apply.
        if (!GameWorld->isUnlocked(id)) std::erase(Options->fixedOstTracks, id);
        auto check = descendant<Toggle>(box);
        check->setText("upgrades." + std::string(id) + ".title");
        check->setVisible(OptionsService::isPlayable(id));
        check->setOnSilently(holds(Options->fixedOstTracks, id));
        check->changed.connect(this, [this] {
            Audio->sound("gui_toggle");
            hasChanges = true;
        });
    }
    for (auto [name, adaptive] : {std::pair("ButtonAdaptive", true), {"ButtonFixed", false}}) {
        auto button = descendant<Toggle>(name);
        button->setOnSilently(Options->adaptiveOst == adaptive);
        button->pressed.connect(this, [this, adaptive] {
            Audio->sound("gui_select");
            hasChanges = true;
            choose(adaptive);
        });
    }
    // The handlers above run on a press, so the boxes get their first disabled state here.
    choose(Options->adaptiveOst);
    auto apply = descendant<Button>("ButtonApply");
    apply->pressed.connect(this, &SoundtrackPanel::apply);
    descendant<Button>("CancelButton")->pressed.connect(this, [] { Audio->sound("gui_cancel"); });
    Style->init(this);
    InputSystem->grabFocus(apply);
}

void SoundtrackPanel::choose(bool adaptive) {
    for (auto [id, box] : TARROWS)
        descendant<Toggle>(box)->setDisabled(adaptive || !GameWorld->isUnlocked(id));
}

void SoundtrackPanel::apply() {
    Audio->sound("gui_apply");
    Options->adaptiveOst = descendant<Toggle>("ButtonAdaptive")->isOn();
    Options->fixedOstTracks.clear();
    // The boxes are read in adaptive mode too, so the fixed choice is stored either way.
    for (auto [id, box] : TARROWS)
        if (descendant<Toggle>(box)->isOn()) Options->fixedOstTracks.emplace_back(id);
    // An empty choice becomes all four ids, locked ones included; onReady takes those out when the
    // panel is next opened.
    if (Options->fixedOstTracks.empty())
        for (auto [id, box] : TARROWS) Options->fixedOstTracks.emplace_back(id);
    Options->saveOptions();
    Audio->updateTrackList();
    if (!StageManager->isInLevel() && !StageManager->isInLanding())
        Audio->fadeIntro(); // changes the title's music; in a run the present piece plays to its end
    close();
}
