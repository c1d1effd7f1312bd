// The panels of the hall: what is offered, what is chosen, and which of them can be seen. What only one mode
// asks stands in ModePanels.cpp.
#pragma once
#include "engine/render/Texture.h"
#include "engine/scene/Node2D.h"
#include "systems/data/Upgrade.h"
#include "systems/options/Options.h"

class Control;
class LoadoutChoice;
class LoadoutChoices;
class MultiplayerLoadoutStage;
class PopupInput;
class StartRunArea;

class LoadoutPanels : public Node2D, public GamepadListener, public LocaleListener {
    NODE(LoadoutPanels, Node2D)
public:
    void fill(MultiplayerLoadoutStage& stage);
    void mark(); // what the loadout says, and what is unlocked by now
    void showSections(const Ids& open, bool isHallKnown);
    void showMoveReminder(); // for somebody new, after a while

    void onBuilt() override { join("gamepadListeners"), join("locale"); }
    void onLocaleChanged() override { mark(); }
    void onInputMethodChanged() override { updateDeviceHints(); }
    void frame(double dt) override;
    void updateDeviceHints(); // the use key of each kind of device that somebody here has in hand

private:
    struct Offer {
        std::string id, title{}, hint{}, lockedHint{}, icon{};
        std::function<bool()> isUnlocked, isChosen;
        std::function<void(Tarrow*)> choose;
        std::string team{};
        Vec2 size{};
        bool hostOnly = false, toggleable = false;
        bool isSurprise = false; // it has no name until it is unlocked
        std::string beside{};    // more of it, on a slate beside the panel
        std::string scene = "stages/loadout/LoadoutChoice";
        std::function<void(LoadoutChoice&)> update{}; // what else it shows
    };
    struct Panel {
        LoadoutChoice* choice;
        Offer offer;
        Shared<Texture> icon;
    };
    LoadoutChoice* put(Node* container, const Offer& offer);
    void fillTarrows(MultiplayerLoadoutStage& stage);
    void fillGameModes(LoadoutChoices& choices);
    void fillPrestige(LoadoutChoices& choices);
    void fillEquipment(LoadoutChoices& choices, const std::string& teamId);
    void fillPets(LoadoutChoices& choices, const std::string& teamId);
    void fillDifficulties(LoadoutChoices& choices, Node* container, const std::string& teamId, bool isTold);
    void fillMapSizes(LoadoutChoices& choices);
    void fillZooms(LoadoutChoices& choices);
    void fillLooks(MultiplayerLoadoutStage& stage); // what rewards can add to
    void refillLooks();

    // ---- ModePanels.cpp ----
    void fillAssignments(LoadoutChoices& choices);
    void fillFreeGadgets();
    PopupInput* open(Control* popup, const Tarrow* tarrow);
    void openFreeGadgets(const Tarrow* tarrow, int place);
    void fillRewards(LoadoutChoices& choices);
    void fillRunModifiers(LoadoutChoices& choices);
    void fillPrestigeOptions(LoadoutChoices& choices);
    void openOrders(const std::string& playerId);
    void fillVersus(LoadoutChoices& choices);
    void fillPlayerColours();
    void fillTeam(LoadoutChoices& choices, const std::string& teamId);
    void fillVersusModifiers(LoadoutChoices& choices, const std::string& teamId);
    void markModes();
    void tellAssignment(std::string_view id);
    void showPointedAssignment();               // where somebody stands; else the chosen one
    void shakeCount(const std::string& teamId); // as many are chosen as there may be
    void celebrate(const std::string& rewardId);

    bool isRead(Vec2 place) const; // does something stand there that a Tarrow would cover?
    void helpToStart();
    std::string openChoice() const; // what the mode still needs, and on which side of the start it stands

    std::vector<Panel> panels;
    const LoadoutChoice* pointedAssignment = nullptr;
    StartRunArea* startArea = nullptr;
    MultiplayerLoadoutStage* hall = nullptr;
    size_t knownLooks = 0;
    int earnedBadges = 0, freeBadges = 0; // as `mark` found them: to ask anew for each panel takes long
};
