/*
 * Gathers the ids of the relevant hints from all tutorial managers and shows those that the
 * players have already had, grouped under headings. onReady() settles the reader first, because
 * fill() hands it to each hint, and at the end gives the focus to the cancel button. The hints are
 * the same scenes that slide in during play, but here they are placed in a list and moveIn() is
 * not called.
 */
#include "content/tutorials/AllTutorialsPopup.h"
#include "content/tutorials/Tutorial.h"
#include "content/tutorials/TutorialManager.h"
#include "content/tutorials/VideoTutorial.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Button.h"
#include "engine/ui/FlowBox.h"
#include "game/GameWorld.h"
#include "game/Tarrows.h"
#include "systems/audio/Audio.h"
#include "systems/data/Content.h"
#include "systems/input/InputSystem.h"
#include "systems/style/Style.h"

REGISTER(AllTutorialsPopup, c) {}

void AllTutorialsPopup::onReady() {
    if (!tarrow) tarrow = Tarrows->first();
    std::vector<std::string> ids;
    tree().each<TutorialManager>("tutorial-manager", [&](TutorialManager& manager) {
        // Several managers can name the same hint, which must be listed only once.
        for (auto& id : manager.getCurrentlyRelevantTutorialIds())
            if (!holds(ids, id)) ids.push_back(id);
    });
    fill(ids);
    Style->init(this);
    auto cancel = descendant<Button>("CancelButton");
    cancel->pressed.connect(this, [] { Audio->sound("gui_back"); });
    InputSystem->grabFocus(cancel);
}

// Lists the hints in groups, which stand in the order in which their first hints were offered.
void AllTutorialsPopup::fill(const std::vector<std::string>& ids) {
    auto list = descendant("TutorialContainer");
    std::map<std::string, FlowBox*> groups;
    for (auto& id : ids) {
        auto known = GameWorld->tutorialStages.find(id);
        // A hint without a stage, or one that is still being displayed, is left out.
        if (known == GameWorld->tutorialStages.end() || known->second <= Const::TUTORIAL_DISPLAYING) continue;
        auto tutorial = makeScene<Tutorial>(content::find(content::TUTORIAL_SCENES, id));
        if (!tutorial) continue;
        // The setting belongs to the scene, so it can only be read from a finished hint. One that
        // is not wanted has no parent yet and must be freed here.
        if (!tutorial->showOnSummaryPopup) {
            tutorial->free();
            continue;
        }
        // A reference into the map: it is null for a new category, and the assignment below stores
        // the box. As this comes after all checks, no heading stands without hints.
        FlowBox*& group = groups[tutorial->summaryCategory];
        if (!group) {
            auto heading = list->add(make<Label>());
            heading->setText(tutorial->summaryCategory);
            heading->setMinSize({0, 100});
            heading->setTextAlign(Align::Begin, Align::End);
            heading->setLook("font", Value("gui/fontsettings/HeadingFontSettings"));
            group = list->add(make<FlowBox>());
        }
        tutorial->tarrow = tarrow;
        group->add(tutorial);
        if (auto introduction = as<VideoTutorial>(tutorial)) introduction->showAllVideos();
    }
    descendant<Control>("NoneUnlockedLabel")->setVisible(groups.empty());
}
