// What the players choose before a run. Every choice takes one road: whoever wants something asks the host,
// which changes `Level->loadout` and sends it to all, and each machine then shows what the loadout says.
//   panel->select.connect(this, choices->ask(&LoadoutChoices::kolvSelected, id, teamId));
//   choices->changed.connect(this, &LoadoutPanels::mark);
// A further choice is an operation of the third part: its record says who may ask for it, `allows` whether it is
// offered; then it changes the loadout and ends with `updateClientLoadout`.
#pragma once
#include "engine/core/Value.h"
#include "engine/net/Call.h"
#include "systems/data/Upgrade.h"

struct Client;
struct Loadout;
struct LoadoutTarrow;
class Tarrow;

class LoadoutChoices : public Node {
    NODE(LoadoutChoices, Node)
public:
    // ---- on every peer ----
    void onLoadoutChoiceSelected(const Call& choice) const { choice.toHost(); }
    // For a panel: whoever uses it asks for this operation.
    template <class Operation, class... Given> auto ask(Operation operation, Given... given) {
        return [=, this](Tarrow*) { onLoadoutChoiceSelected(remote(this, operation, given...)); };
    }
    Signal<> changed; // `Level->loadout` says something else now
    // Of those that the game knows, what has a record and a scene; the rest comes some day.
    static Ids offered(const Ids& known);
    static Ids offeredModes();
    static Ids skinsOf(const std::string& tarrowId);   // unlocked ones that are painted, the plain one first
    static bool isUnlocked(std::string_view id);       // on the host
    static bool isOpenAssignment(std::string_view id); // badges open them
    static bool isOpenMap(std::string_view id);
    static bool standsIdle(std::string_view gadgetId); // in the chosen mode
    static constexpr size_t MOST_VERSUS_MODIFIERS = 2;
    Signal<std::string> rewardBought;
    std::string sorter;               // the player who sorts the finds now: one at a time
    Signal<std::string> sorterChosen; // nobody: they are settled
    void networkSound(std::string id, std::string teamId = ""); // for all, or for those of one team
    void saveSoon() {} // needless: SaveGame keeps all that is chosen by itself

    // ---- on the host ----
    bool settled = false;         // the run begins: nothing can be chosen any more
    static bool openEmptySides(); // true: there was one, closed by players who have left it
    void begin();                 // as in the last run
    void updateClientLoadout();   // after each change
    void tell(const Client& client);
    void keep(const std::string& key) const;                  // what is chosen now, for later
    bool allows(std::string_view what, bool isOffered) const; // else one line in the log

    // ---- choices ----
    void gameModeSelected(std::string id);
    void prestigeModeVariantSelected(std::string id);
    void kolvSelected(std::string id, std::string teamId);
    void primaryGadgetSelected(std::string id, std::string teamId);
    void petSelected(std::string id, std::string teamId);
    void difficultySelected(int difficulty, std::string teamId);
    void mapSizeSelected(std::string id);

    // ---- what single modes ask: ModeChoices.cpp ----
    void assignmentSelected(std::string id);
    void setChallengeMode(bool isChallenge);
    void requestSelectAdditionalGadget(std::string id, int place); // "": none
    void rewardSelected(std::string id);                           // buys it, then switches it off and on
    void runModifierSelected(std::string id, bool isOn);
    void setFriendlyMode(bool isOn);
    void requestOpenProModePopup(std::string playerId);
    void setServerCustomSettings(Dict settings);
    void setVersusWinCondition(std::string id);
    void setTarrowTeam(std::string playerId, std::string teamId);
    void setColor(std::string colour, std::string teamId);
    void setOpenClosedToggle(bool isOpen, std::string teamId); // to those who come
    void versusModifierSelected(std::string id, bool isOn, std::string teamId);

    void frame(double dt) override;

private:
    void setClientLoadout(Bytes buffer, Dict hostUnlocks, Dict hostOrders);
    void sound(std::string id, std::string teamId);
    void setLoadout(const Loadout& stored) const;
    void chooseMode(const std::string& id) const;
    static void adjust_primary_gadget_for_loadout();
    static void restoreAssignment();
    static void dealTeams();
    void playUnlockRewardAnimation(std::string id);
    void setSorter(std::string playerId);
    void tellSorter(const std::string& playerId);
    template <class Change> void changeKolvs(const std::string& teamId, Change change) const;
    int64_t lastMajorActionTime = -1000;
};
