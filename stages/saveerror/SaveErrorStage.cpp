/*
 * Shows the title and text from the stage data and the folder of the player's files; going on
 * quits the program unless a build feature forbids it.
 */
#include "stages/saveerror/SaveErrorStage.h"
#include "engine/scene/Program.h"
#include "engine/ui/Label.h"
#include "systems/build-customization/BuildCustomization.h"

REGISTER(SaveErrorStage, c) {}

void SaveErrorStage::onReady() {
    descendant<Label>("Folder")->setText(Program::current->settings.files.player.root());
}

void SaveErrorStage::build(const StageData& data) {
    // With fewer than two values, both labels keep their texts.
    if (data.values.size() < 2) return;
    descendant<Label>("Title")->setText(data.value(0).text());
    descendant<Label>("Text")->setText(data.value(1).text());
}

void SaveErrorStage::goOn() {
    if (BuildCustomization->hasFeature("disable_quit_on_save_error"))
        Super::goOn();
    else
        Program::current->quit();
}
