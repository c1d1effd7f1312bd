// The player's mods and profiles. What changes shows after a restart, which the popup's own button does.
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
    std::string workshopPage; // of the build's store; without one the player's own folder opens
    static bool sortModIdByName(std::string_view id, std::string_view other);

private:
    void refresh();
    void listProfiles();
    void listMods();
    void createProfile();
    void updateButtons();
    void leadToMods();
    bool shouldRestart();

    Mods mods{Program::current->settings.files.player};
    Mods::Active initialModList;
    Weak<PopupInput> keys;
    Button *close = nullptr, *erase = nullptr;
};
