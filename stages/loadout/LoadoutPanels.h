// Makes the panels of the hall, marks the chosen ones, and shows or hides them. Panels that only one mode has
// are in ModePanels.cpp.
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

class LoadoutPanels : public Node2D, public LocaleListener {
    NODE(LoadoutPanels, Node2D)
public:
    void fill(MultiplayerLoadoutStage& stage);
    void mark(); // shows on each panel whether it is unlocked, and whether it is chosen
    void showSections(const Ids& open, bool isHallKnown);
    void showMoveReminder(); // shows a new player the keys that move the Tarrow, after a moment

    void onBuilt() override { join("locale"); }
    void onLocaleChanged() override { mark(); }
    void frame(double dt) override;

private:
    struct Offer {
        std::string id, title{}, hint{}, lockedHint{}, icon{};
        std::function<bool()> isUnlocked, isChosen;
        std::function<void(Tarrow*)> choose;
        std::string team{};
        Vec2 size{};
        bool hostOnly = false, toggleable = false;
        bool isSurprise = false; // true: the name is hidden until the thing is unlocked
        std::string scene = "stages/loadout/LoadoutChoice";
        std::function<void(LoadoutChoice&)> update{}; // called to update the rest of the panel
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
    void fillZooms();
    void fillLooks(MultiplayerLoadoutStage& stage); // Tarrows and pets: rewards may bring new ones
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
    void showPointedAssignment(); // that of the panel at which a player is, or else the chosen one
    void shakeCount(const std::string& teamId); // shakes the number of chosen rules, as no more can be chosen
    void celebrate(const std::string& rewardId);

    std::vector<Rect> textAreas() const; // of all texts that are shown
    // What the start area says about a missing choice or player: names the panels, and points to them.
    std::string openChoice() const;

    std::vector<Panel> panels;
    const LoadoutChoice* pointedAssignment = nullptr;
    StartRunArea* startArea = nullptr;
    MultiplayerLoadoutStage* hall = nullptr;
    size_t knownLooks = 0;
    int earnedBadges = 0, freeBadges = 0; // kept by `mark`, as asking for each panel would be slow
};
