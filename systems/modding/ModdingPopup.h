// Shows the player's mods and profiles; a profile says which mods are on. Changes need a restart, for which
// the popup has a button.
#pragma once
#include "engine/ui/PanelBox.h"
#include "systems/input/PopupInput.h"
#include "systems/modding/Mods.h"

class Button;

class ModdingPopup : public PanelBox, public PopupWithKeys {
    NODE(ModdingPopup, PanelBox)
public:
    PopupInput* makeKeys(int deviceId) override;
    void onBuilt() override;
    void onReady() override;
    std::string workshopPage; // page for mods in the build's store; empty: opens the mods folder
    static bool sortModIdByName(std::string_view id, std::string_view other);

private:
    void refresh();
    void listProfiles();
    void listMods();
    void createProfile();
    void updateButtons();
    void leadToMods();
    bool shouldRestart();

    Mods mods{Program::current->settings.files.player, Program::current->room<KnownMods>().all};
    Mods::Active initialModList;
    Weak<PopupInput> keys;
    Button *close = nullptr, *erase = nullptr;
};
