// If four players share a screen, each hint must fit into a quarter of it.
#include "content/tarrow/Tarrow.h"
#include "content/tutorials/Tutorial.h"
#include "engine/scene/Scene.h"
#include "game/Tarrows.h"
#include "systems/data/Content.h"
#include "systems/options/Options.h"
#include "tests/level/Night.h"

// Shows each hint that isn't fullscreen in a running level, in both languages, and measures it
// there.
TEST_CASE("no hint is wider than the view of one of four players, in English and German") {
    // 1920 / 1.75 / 0.75 is about 1463, so with the margin a hint must stay below about 1439.
    constexpr double NARROWEST_VIEW = 1920 / 1.75 / 0.75, MARGIN = 24;
    Night night;
    LevelStage* stage = night.start();
    for (auto language : {"en_US", "de_DE"}) {
        Options->transitionToLocale(language);
        for (auto& [id, scene] : content::TUTORIAL_SCENES) {
            auto made = makeScene<Tutorial>(std::string(scene));
            if (made->isFullscreen) continue;
            Tutorial* hint = made;
            hint->tarrow = Tarrows->first();
            stage->showPopup(hint);
            // The size is read only after two steps, so that the layout can follow the text.
            night.steps(2);
            CHECK_MESSAGE(hint->size().x < NARROWEST_VIEW - MARGIN, std::string(id), " in ", language);
            hint->free();
        }
    }
    Options->transitionToLocale("en_US");
}
