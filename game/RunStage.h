// All that things, rules and players' keys ask of the stage that runs: a level, or a small one for a trial.
// It is `Level->stage` from the moment at which it is put up, though a landing may still be what one sees.
#pragma once
#include "game/stage/Stage.h"

class Kolv;
class KolvStation;
class Tarrow;
struct InputEvent;

// The panel that ends a run, each mode's own. It is a Control.
struct EndingPanel {
    virtual ~EndingPanel() = default;
    virtual void moveIn() = 0;
    virtual void updateFocus() = 0;         // something over it has closed
    virtual void focusMineViewButton() = 0; // the players come back from there
};

class RunStage : public Stage {
    NODE(RunStage, Stage)
public:
    // ---- it takes in what upgrades bring ----
    virtual void addTarrow(Tarrow* /*tarrow*/) {}                          // into the players' views
    virtual void addKolv(Kolv* /*kolv*/, const std::string& /*teamId*/) {} // registers, places and starts it
    std::vector<std::string> presentPlayerIds; // whose Tarrows have been there already
    bool is_level_built = false;
    Signal<> level_built;

    // ---- saves, on the host: all of the run but its mines ----
    virtual Dict saveRun() { return {}; }
    virtual void restoreRun(const Dict& /*run*/) {} // into a level that stands

    // ---- players' keys, on their peer ----
    bool pausedByPlayer = false; // such a pause outlasts the pause menu
    virtual void pause(bool /*byPlayer*/) { Super::pause(); }
    virtual void unpause(bool /*byPlayer*/) { Super::unpause(); }
    void pause() override { pause(true); }
    void unpause() override { unpause(true); }
    virtual void openPauseMenu(Tarrow*) {}
    virtual void toggleCheats() {}
    virtual void startStationInput(Tarrow*, KolvStation*) {} // it has sat down
    virtual void startBattleInput(Tarrow*, KolvStation*, bool /*exitStationOnStop*/ = false) {}
    virtual void startUpgradesInput(Tarrow*) {}

    // ---- what it shows for the rules ----
    bool blockMusic = false; // the mode plays music of its own
    virtual void openOverAll(Node* /*popup*/) {}
    // A gadget or power core is on its way to the Kolv: that player may choose among finds.
    virtual void queueChoice(const std::string& /*type*/, const std::string& /*teamId*/,
                             const std::string& /*playerId*/) {}
    virtual void stopTarrowInput() {}
    virtual double playGameLostAnimation() { return 0; } // seconds until all cameras are home
    virtual void showEndingPanel(EndingPanel*) {}
    virtual void startMineView(const InputEvent* /*thatAskedForIt*/ = nullptr) {}
};
