// The pause menu shows the keys, and says what happens to a run that the player leaves.
#include "content/pause/HelpCard.h"
#include "content/pause/PauseMenu.h"
#include "engine/core/Text.h"
#include "engine/ui/Button.h"
#include "game/SaveGame.h"
#include "game/Tarrows.h"
#include "gui/buttons/Action.h"
#include "systems/data/Data.h"
#include "tests/level/Night.h"
#include <filesystem>

namespace {
// Opens the pause menu in a running level, for a chosen Tarrow and with or without a gamepad, and
// keeps a pointer to it for the tests. The device is chosen before the menu opens, so that the
// menu is built for it. The tests then press a button or read the rows, and expect text keys, not
// translated words.
struct Break : Night {
    PauseMenu* menu = nullptr;
    explicit Break(const std::string& tarrowId = "tarrow1", bool withPad = false) {
        // Set before start(), so that the level begins with this Tarrow. The lambda holds a copy
        // of the id, as spoil outlives the constructor's parameter.
        spoil = [=](LevelStartData& data) { data.loadout->tarrows[0]->tarrowId = tarrowId; };
        LevelStage* stage = start();
        seconds(3);
        Options->setUseGamepad(withPad);
        stage->openPauseMenu(Tarrows->first());
        seconds(0.5);
        menu = tree().first<PauseMenu>("pauseMenu");
        REQUIRE(menu);
    }
};
} // namespace

TEST_CASE("a player who leaves a run is told what becomes of it") {
    struct Case {
        std::string text;
        std::function<void()> before;
    };
    for (auto& [text, before] : std::initializer_list<Case>{
             {"pause.reallyquit.kept", [] {}},
             {"pause.reallyquit.wave", [] { Data->apply("team1.monsters.wavepresent", true); }},
             {"pause.reallyquit", [] { SaveGame->allowSaving = false; }}}) {
        Break pause;
        // Runs with the menu already open, so the text has to fit the state at the press of the
        // button, such as a wave that has come since.
        before();
        pause.menu->descendant<Button>("ButtonBackToTitle")->press();
        CHECK(pause.menu->descendant("ReallyQuitToTitlePopup")->child<Label>("Label")->text() == text);
    }
}

TEST_CASE("the pause menu lists the keys that this Tarrow has on this device") {
    struct Case {
        std::string tarrow;
        bool withPad;
        std::string aim;
        Ids others; // actions besides moving, picking up and dropping
    };
    for (auto& [tarrow, withPad, aim, others] : std::initializer_list<Case>{
             {"tarrow1", false, "", {}},
             {"tarrow2", false, "options.input.usemouse", {}},
             {"tarrow3", false, "options.input.usemouse", {"tarrow3_rope", "tarrow3_jump"}},
             {"tarrow3", true, "options.input.twinstick", {"tarrow3_rope", "tarrow3_jump"}},
             {"tarrow4", true, "", {}}}) {
        CAPTURE(tarrow);
        CAPTURE(withPad);
        Break pause(tarrow, withPad);
        auto card = pause.menu->descendant<HelpCard>("SupportBox");
        auto aims = card->descendant<Control>("Aim");
        // An empty aim means that the row must be hidden. Its label is read only if it is visible.
        CHECK((aims->isVisible() ? aims->child<Label>()->text() : "") == aim);
        Ids listed;
        // Rows that are about to go are still among the children, so they are left out.
        for (auto& row : card->descendant("Others")->children())
            if (!row->isDying()) listed.push_back(row->child<Action>("Action")->action());
        // Compares the order of the actions as well.
        CHECK(joined(listed, " ") == joined(others, " "));
    }
}

TEST_CASE("a player who leaves a run that can't be saved is told so") {
    Night night;
    LevelStage* stage = night.start();
    night.seconds(3);
    const Folder& own = night.settings.files.player;
    // The folder has to go first, since a file can't take a name that a folder still holds.
    std::filesystem::remove_all(own.fullPath("singleplayer"));
    own.writeText("singleplayer", "in the way"); // so that saving fails, as on a full disk
    stage->openPauseMenu(Tarrows->first());
    night.seconds(0.5);
    auto menu = tree().first<PauseMenu>("pauseMenu");
    REQUIRE(menu);
    menu->descendant<Button>("ButtonBackToTitle")->press();
    CHECK(menu->descendant("ReallyQuitToTitlePopup")->child<Label>("Label")->text() !=
          "pause.reallyquit.kept");
    night.takeErrors();
}
