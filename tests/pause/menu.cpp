// The pause menu for one player, for two at one machine, and for a host with a client.
#include "content/pause/HelpCard.h"
#include "content/pause/PauseMenu.h"
#include "engine/audio/Mixer.h"
#include "engine/audio/SoundPlayer.h"
#include "engine/render/View.h"
#include "engine/ui/Button.h"
#include "engine/ui/Translations.h"
#include "game/Tarrows.h"
#include "game/loadout/Loadout.h"
#include "systems/audio/Audio.h"
#include "systems/network/Network.h"
#include "tests/Trip.h"
#include "tests/level/Night.h"

namespace {
// Looks the menu up anew at each call and gives null once it has left the tree, which is how the
// tests see that it has closed. press() and shows() use the result unchecked and need an open
// menu.
PauseMenu* menu() { return tree().first<PauseMenu>("pauseMenu"); }
// Presses the button directly, without a key or the focus, so this also works on a button that the
// focus isn't on.
void press(std::string_view button) { menu()->descendant<Button>(button)->press(); }
// Starts a run for one player and opens the menu without a key. The last half second lets the menu
// finish opening before a test presses anything.
LevelStage* openIn(Night& night) {
    LevelStage* stage = night.start();
    night.seconds(3);
    stage->openPauseMenu(Tarrows->first());
    night.seconds(0.5);
    return stage;
}
bool shows(std::string_view button) { return menu()->descendant<Button>(button)->isVisible(); }
} // namespace

TEST_CASE("the pause menu of one of two players stops both, and closing it lets both go on") {
    Night night;
    LevelStage* stage = night.startForTwo();
    REQUIRE(stage);
    // The second player's device opens the menu, so the menu must belong to device 1 and not
    // simply to the first player.
    night.tap("escape", 1);
    night.seconds(0.5);
    REQUIRE(stage->pauseMenuOpen);
    CHECK(menu()->deviceId == 1);
    CHECK(menu()->descendant<Button>("ButtonResume")->hasFocus());
    CHECK(shows("ButtonDisconnect"));
    CHECK(mixer().effect("Sounds", 0).volume == -60);

    std::vector<Vec2> before;
    for (Tarrow* tarrow : Tarrows->local.getAll()) before.push_back(tarrow->position());
    // Both players push to the right while the menu is open. Their positions must stay exactly
    // equal, not just close, to those taken before.
    night.press("ui_right", 0), night.press("ui_right", 1);
    night.seconds(0.5);
    for (size_t i : {0, 1}) CHECK(Tarrows->local.getAll()[i]->position() == before[i]);
    // Let go before the menu closes, so that the walk measured at the end comes from a fresh
    // press.
    night.release("ui_right", 0), night.release("ui_right", 1);

    night.tap("ui_cancel", 1);
    night.seconds(0.5);
    CHECK(!stage->pauseMenuOpen);
    CHECK(!menu());
    // Compared approximately, since the volume has come back up from -60 and need not land on
    // exactly 0.
    CHECK(mixer().effect("Sounds", 0).volume == doctest::Approx(0));
    night.press("ui_right", 0), night.press("ui_right", 1);
    night.seconds(0.3);
    for (size_t i : {0, 1}) CHECK(Tarrows->local.getAll()[i]->position().x > before[i].x + 2);
}

TEST_CASE("a button that is pressed while the pause menu closes opens nothing") {
    Night night;
    LevelStage* stage = openIn(night);
    stage->queueChoice("powercore", "team1", "player1"); // the offer waits behind the menu
    // Fetched while the menu is still there; the press below comes when the menu is already
    // closing.
    auto options = menu()->descendant<Button>("ButtonOptions");
    night.tap("escape");
    // Three steps are enough for the closing to begin, but not to end: the button still exists and
    // can be pressed.
    night.steps(3);
    options->press();
    night.seconds(1.5);
    CHECK(!menu());
    // If the late press had opened the options, this key would go to them. One chosen powercore
    // shows that it reached the waiting offer instead.
    night.tap("ui_accept");
    night.seconds(0.5);
    CHECK(GameWorld->runStats["team1.powercores_chosen"] == 1);
    CHECK_FALSE(GameWorld->paused);
}

TEST_CASE("the pause menu tells in words what the keys of each Tarrow do") {
    for (auto kind : {"tarrow1", "tarrow2", "tarrow3", "tarrow4"}) {
        CAPTURE(kind);
        Night night;
        // Has to be set before openIn(), which starts the run. The lambda copies the kind, so it
        // doesn't depend on the loop variable.
        night.spoil = [=](LevelStartData& data) { data.loadout->tarrows[0]->tarrowId = kind; };
        openIn(night);
        for (auto row : {"Pickup", "Drop"}) {
            std::string key = menu()->descendant(row)->child<TarrowLabel>("Label")->text();
            // The label holds a translation key. A key that comes back unchanged has no words in
            // the current language, and the message then names it.
            CHECK_MESSAGE(translated(key) != key, key);
        }
    }
}

TEST_CASE("a screen over the menu goes back to the button that opened it") {
    Night night;
    LevelStage* stage = openIn(night);
    for (auto [opener, closer] :
         {std::pair("ButtonPlayerList", "BackButton"), {"ButtonTutorials", "CancelButton"}}) {
        // Made visible by hand, whatever the menu has decided for a lone player, because the focus
        // is expected back on this button later.
        menu()->descendant<Button>(opener)->show();
        press(opener);
        night.steps(5);
        REQUIRE(menu()->descendant<Button>(closer));
        CHECK(menu()->descendant<Button>(closer)->hasFocus());
        press(closer);
        night.steps(5);
        // The screen was found below the menu while it was open, so its closing button must have
        // gone from there before the focus is checked.
        CHECK(!menu()->descendant<Button>(closer));
        CHECK(menu()->descendant<Button>(opener)->hasFocus());
    }
    CHECK(stage->pauseMenuOpen);
}

TEST_CASE("the pause menu asks only once before the player leaves, to the title or altogether") {
    Night night;
    openIn(night);
    press("ButtonBackToTitle");
    night.seconds(0.5);
    auto notice = menu()->descendant<Control>("ReallyQuitToTitlePopup");
    CHECK(notice->isVisible());
    for (Vec2i window : {Vec2i(1280, 720), Vec2i(1600, 720)}) { // it stays beside its button
        View::main().setSize(window);
        night.steps(3);
        // From the right edge of the menu to the left edge of the notice. The gap must be 24 at
        // both window widths, so the notice has to follow when the window is resized.
        double distance =
            notice->shownArea().position.x - menu()->child<Control>("Menu")->shownArea().end().x;
        CHECK(distance == doctest::Approx(24));
    }
    // Another button than the one that raised the notice. The player has already been asked, so
    // this press must quit without a second question.
    press("ButtonQuitGame");
    // Quitting waits a moment: not yet after 0.35 seconds, but certainly after 0.45.
    night.seconds(0.35);
    CHECK(!night.isQuitting());
    night.seconds(0.1);
    CHECK(night.isQuitting());
}

TEST_CASE("a client leaves the run alone, and the host restarts it for everybody") {
    Trip party(2);
    party.setOff();
    party.seconds(4);
    // Chooses the machine again after the wait, since running the whole party may leave another
    // one chosen and menu() would then look in the wrong game.
    auto open = [&](size_t who) {
        party[who];
        as<LevelStage>(StageManager->currentStage)->openPauseMenu(Tarrows->first());
        party.seconds(0.5);
        party[who];
    };
    open(1);
    CHECK(menu()->child("Menu")->descendant<Label>("Title")->text() == "pause.title.goeson");
    CHECK(!shows("ButtonRestartRun"));
    // The first press raises the question and the second, half a second later, confirms it.
    press("ButtonBackToTitle"), party.seconds(0.5), party[1], press("ButtonBackToTitle");
    party.seconds(2);
    party[1];
    CHECK(StageManager->isInTitle());
    // Another client, which must still be playing after machine 1 has left.
    party[2];
    CHECK(StageManager->isInLevel());
    // Removes the game that has gone to the title. The remaining client moves from place 2 to
    // place 1, so the loop over 0 and 1 at the end covers the host and this client.
    party.games.erase(party.games.begin() + 1);

    open(0);
    press("ButtonBackToTitle");
    // The host's question must begin with the warning about the others, unlike a client's
    // departure, which leaves the run going.
    CHECK(menu()
              ->child("ReallyQuitToTitlePopup")
              ->child<Label>("Label")
              ->text()
              .starts_with(translated("pause.reallyquit.others")));
    // Kept from before the restart: a different seed on both machines proves that each of them is
    // in a new run.
    int64_t seed = Level->levelSeed;
    press("ButtonRestartRun"), party.seconds(0.5), party[0], press("ButtonRestartRun");
    party.seconds(1);
    REQUIRE(party.reach(LEVEL_STAGE_SYNC));
    for (size_t who : {0, 1}) {
        party[who];
        CHECK(Level->levelSeed != seed);
    }
}

TEST_CASE("closing the pause menu doesn't sound as if the focus moved") {
    Night night;
    night.start();
    night.seconds(4);
    night.tap("escape"), night.seconds(2);
    night.tap("escape");
    // Looks after every single step, because a short sound could begin and end between two rarer
    // checks.
    for (int step = 0; step < 90; ++step) {
        night.steps(1);
        for (auto& node : Audio->children())
            if (auto player = as<SoundPlayer>(node.get()))
                REQUIRE_FALSE((player->isPlaying() && player->stream() == "gui_hover"));
    }
}

TEST_CASE("a double click in the pause menu neither restarts nor leaves the run") {
    for (auto name : {"ButtonRestartRun", "ButtonBackToTitle"}) {
        CAPTURE(std::string(name));
        Night night;
        LevelStage* stage = openIn(night);
        // The presses are 0.12 seconds apart. The same two presses half a second apart count as
        // question and confirmation, so the second one here must be ignored as too early.
        for (int click = 0; click < 2; ++click) press(name), night.seconds(0.12);
        CHECK(!stage->stageEnding);
        CHECK(StageManager->pendingStageName.empty());
    }
}
