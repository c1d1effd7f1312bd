// The players' choices before a run. All work alike: a player's machine asks the host, the host changes
// `Level->loadout` and sends it to all, and each machine shows the new loadout.
//   panel->select.connect(this, choices->ask(&LoadoutChoices::kolvSelected, id, teamId));
//   choices->changed.connect(this, &LoadoutPanels::mark);
// To add a choice, add an operation under "choices" below, and name it in REGISTER together with those who
// may call it. The operation must check `allows`, change the loadout and call `updateClientLoadout`.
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
    // Connect the result with a panel: using the panel then asks the host for this operation.
    template <class Operation, class... Given> auto ask(Operation operation, Given... given) {
        return [=, this](Tarrow*) { onLoadoutChoiceSelected(remote(this, operation, given...)); };
    }
    Signal<> changed; // sent after each change of `Level->loadout`
    // Leaves out ids without a record or scene, which aren't in the game yet.
    static Ids offered(const Ids& known);
    static Ids offeredModes();
    static Ids skinsOf(const std::string& tarrowId);   // unlocked skins, the normal one first
    static bool isUnlocked(std::string_view id);       // decided by the host's progress
    static bool isOpenAssignment(std::string_view id); // the host has unlocked it and won enough badges
    static bool isOpenMap(std::string_view id);
    static bool standsIdle(std::string_view id); // a gadget or special rule that has no use in this run
    static constexpr size_t MOST_VERSUS_MODIFIERS = 2;
    Signal<std::string> rewardBought;
    std::string sorter;               // the player who changes the order of finds now; "": nobody
    Signal<std::string> sorterChosen; // with the player's id; "": nobody
    static std::string soundOf(const std::string& id, const Ids& kind); // heard when `id` is chosen
    // plays a sound for all players, or for one team
    void networkSound(std::string id, std::string teamId = "");

    // ---- on the host ----
    bool settled = false;         // true once the run begins: choices are refused
    static bool openEmptySides(); // reopens teams whose players have closed them and left
    void begin();                 // restores the choices of the last run
    void updateClientLoadout();   // call it after each change
    void tell(const Client& client);
    void keep(const std::string& key) const;                  // remembers the present choices
    bool allows(std::string_view what, bool isOffered) const; // false once `settled`, or if it isn't offered

    // ---- choices ----
    void gameModeSelected(std::string id);
    void prestigeModeVariantSelected(std::string id);
    void kolvSelected(std::string id, std::string teamId);
    void primaryGadgetSelected(std::string id, std::string teamId);
    void petSelected(std::string id, std::string teamId);
    void difficultySelected(int difficulty, std::string teamId);
    void mapSizeSelected(std::string id);

    // ---- choices of single modes: ModeChoices.cpp ----
    void assignmentSelected(std::string id);
    void setChallengeMode(bool isChallenge);
    void requestSelectAdditionalGadget(std::string id, int place); // id "": no gadget
    void rewardSelected(std::string id);                           // buys it; later switches it on and off
    void runModifierSelected(std::string id, bool isOn);
    void setFriendlyMode(bool isOn);
    void requestOpenProModePopup(std::string playerId);
    void setServerCustomSettings(Dict settings);
    void setVersusWinCondition(std::string id);
    void setTarrowTeam(std::string playerId, std::string teamId);
    void setColor(std::string colour, std::string teamId);
    // `isOpen` false: newcomers and players of the other team can't choose this team
    void setOpenClosedToggle(bool isOpen, std::string teamId);
    void versusModifierSelected(std::string id, bool isOn, std::string teamId);

    void frame(double dt) override;

private:
    void setClientLoadout(Bytes buffer, Dict hostUnlocks, Dict hostOrders);
    void sound(std::string id, std::string teamId);
    void setLoadout(const Loadout& stored) const;
    void chooseMode(const std::string& id) const;
    static void dropIdleChoices();
    static void restoreAssignment();
    static void dealTeams();
    void playUnlockRewardAnimation(std::string id);
    void setSorter(std::string playerId);
    void tellSorter(const std::string& playerId);
    template <class Change> void changeKolvs(const std::string& teamId, Change change) const;
    int64_t lastMajorActionTime = -1000;
};
