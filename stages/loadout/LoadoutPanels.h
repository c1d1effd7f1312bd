// The panels of the hall: what is offered, what is chosen, and which of them can be seen.
#pragma once
#include "engine/render/Texture.h"
#include "engine/scene/Node2D.h"
#include "systems/data/Upgrade.h"
#include "systems/options/Options.h"

class Control;
class LoadoutChoice;
class LoadoutChoices;
class MultiplayerLoadoutStage;

class LoadoutPanels : public Node2D, public GamepadListener {
    NODE(LoadoutPanels, Node2D)
public:
    void fill(MultiplayerLoadoutStage& stage);
    void mark(); // what the loadout says, and what is unlocked by now
    void showSections(const Ids& open, bool isHallKnown);
    void showMoveReminder(); // for somebody new, after a while

    void onBuilt() override { join("gamepadListeners"); }
    void onInputMethodChanged() override { updateDeviceHints(); }
    void updateDeviceHints(); // the use key of each kind of device that somebody here has in hand

private:
    struct Offer {
        std::string id, title, hint, lockedHint, icon;
        std::function<bool()> isUnlocked, isChosen;
        std::function<void(Tarrow*)> choose;
        std::string team{};
        Vec2 size{};
    };
    struct Panel {
        LoadoutChoice* choice;
        Offer offer;
    };
    LoadoutChoice* put(Node* container, const Offer& offer);
    void fillTarrows(MultiplayerLoadoutStage& stage);
    void fillGameModes(LoadoutChoices& choices);
    void fillPrestige(LoadoutChoices& choices);
    void fillEquipment(LoadoutChoices& choices, const std::string& teamId);
    void fillPets(LoadoutChoices& choices, const std::string& teamId);
    void fillDifficulties(LoadoutChoices& choices);
    void fillMapSizes(LoadoutChoices& choices);
    std::vector<Panel> panels;
};
