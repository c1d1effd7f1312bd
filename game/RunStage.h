// What objects, rules and input can ask of the running stage: the level, a room before it such as the hall,
// or a small stage for trials. It is `Level->stage` as soon as it is in the tree, even while the landing is
// still visible.
#pragma once
#include "game/stage/Stage.h"

class Kolv;
class KolvStation;
class Tarrow;
struct InputEvent;

// Ability of the panel shown at the end of a run; each mode has its own. It must be a Control.
struct EndingPanel {
    virtual ~EndingPanel() = default;
    virtual void moveIn() = 0;
    virtual void updateFocus() = 0;         // called when a panel over this one has closed
    virtual void focusMineViewButton() = 0; // called after the view of the mine has closed
};

class RunStage : public Stage {
    NODE(RunStage, Stage)
public:
    // ---- adding what upgrades bring ----
    virtual void addTarrow(Tarrow* /*tarrow*/) {}                          // adds it to the players' views
    virtual void addKolv(Kolv* /*kolv*/, const std::string& /*teamId*/) {} // adds, places and starts a Kolv
    std::vector<std::string> presentPlayerIds; // players whose Tarrows have been in this level before
    bool isLevelBuilt = false;
    Signal<> levelBuilt;

    // ---- saving, only on the host: the whole run except the mine's cells ----
    virtual Dict saveRun() { return {}; }
    virtual void restoreRun(const Dict& /*run*/) {} // only call it when the level is complete

    // ---- input of players, on their own peer ----
    bool pausedByPlayer = false; // true: the pause began before the pause menu opened, and goes on after it
    virtual void pause(bool /*byPlayer*/) { Super::pause(); }
    virtual void unpause(bool /*byPlayer*/) { Super::unpause(); }
    void pause() override { pause(true); }
    void unpause() override { unpause(true); }
    virtual void openPauseMenu(Tarrow*) {}
    virtual void toggleCheats() {}
    virtual void startStationInput(Tarrow*, KolvStation*) {} // called when the Tarrow has sat down
    virtual void startBattleInput(Tarrow*, KolvStation*, bool /*exitStationOnStop*/ = false) {}
    virtual void startUpgradesInput(Tarrow*) {}

    // ---- called by the rules of the mode ----
    bool blockMusic = false; // true if the mode plays its own music
    virtual void openOverAll(Node* /*popup*/) {}
    // Lets a player choose what a gadget or power core becomes, once it has reached the Kolv.
    virtual void queueChoice(const std::string& /*type*/, const std::string& /*teamId*/,
                             const std::string& /*playerId*/) {}
    virtual void stopTarrowInput() {}
    // Moves all cameras to the Kolv. Returns the seconds until they are there.
    virtual double playGameLostAnimation() { return 0; }
    virtual void showEndingPanel(EndingPanel*) {}
    virtual void startMineView(const InputEvent* /*thatAskedForIt*/ = nullptr) {}
};
