// Shows hints to one player, one at a time and each at the right moment. The progress of hints is saved for
// all players and later runs.
//   Level->addTutorial(this, "tarrow1_pickup", playerId);
#pragma once
#include "engine/ui/Control.h"
#include "game/Places.h"
#include "systems/Const.h"

class Tarrow;
class Tutorial;

class TutorialManager : public Control, public HintPlace {
    NODE(TutorialManager, Control)
public:
    Weak<Tarrow> tarrow;
    void init(Tarrow* tarrow); // called again if the view passes to another player
    void addIfOpen(Node* parent, const std::string& id) override;
    void activate() override { active = true; }
    void deactivate() override;
    // All hints that were offered in this level, for the list in the pause menu.
    const std::vector<std::string>& getCurrentlyRelevantTutorialIds() const {
        return currentlyRelevantTutorialIds;
    }

    void freeHeld(); // frees the shown hint and all that wait
    bool isShowing() const { return currentTutorial; }
    bool somebodyReads() const; // true if a player at this machine reads an introduction

    void onBuilt() override { join("tutorial-manager"); }
    void frame(double dt) override;

private:
    void addTutorial(Node* parent, const std::string& id);
    void makeRoom(double dt);
    void lookForNext(double dt);
    bool mayTriggerNow(Tutorial& tutorial, double dt) const;
    void makeWayForWave();
    void watch(double dt);
    void leave(Const::TutorialState state);
    void setStage(const Tutorial& tutorial, Const::TutorialState state, bool persist = false);

    std::vector<Tutorial*> tutorials; // waiting hints, in the order in which they are checked
    Weak<Tutorial> currentTutorial;
    std::vector<std::string> currentlyRelevantTutorialIds;
    bool active = false;
};
