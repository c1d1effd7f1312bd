// The things that a won run unlocks, and the rewards from which its players choose.
#include "content/gamemode/relichunt/RelichuntPopup.h"
#include "content/gamemode/unlockables/SpecialUnlocks.h"
#include "content/gamemode/unlockables/UnlockablesPopup.h"
#include "engine/render/Layer.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Surface.h"
#include "game/Level.h"
#include "game/SaveGame.h"
#include "game/loadout/Loadout.h"
#include "game/stage/StageManager.h"
#include "systems/achievements/Achievements.h"
#include "systems/data/Data.h"
#include "tests/records/Start.h"

namespace {
// Each call starts from a new default loadout, so mode, land, mine and difficulty describe just
// this run. What GameWorld has unlocked stays, and so later wins build on earlier ones.
void win(const std::string& mode, const std::string& land, const std::string& mine, int difficulty = 0) {
    Level->loadout = Loadout::default_();
    Level->loadout->loadTarrows();
    Level->loadout->modeId = mode;
    Level->loadout->worldId = land;
    Level->loadout->modeConfig.set("mapsize", mine);
    Level->loadout->difficultyByTeamId["team1"] = difficulty;
    Level->teams = {"team1"};
    GameWorld->won = true;
}
// Lets the row play for the given number of seconds, then returns the names of the medals that are
// visible and not fully transparent. A short time catches the row halfway: 1.1 seconds show a
// single medal.
Ids medals(Game& game, double after = 12) {
    auto layer = game.root()->add(make<Layer>());
    auto row = layer->add(makeScene<SpecialUnlocks>("content/gamemode/unlockables/SpecialUnlocks"));
    game.seconds(after);
    Ids shown;
    for (auto& medal : row->children())
        if (medal->as2D()->isVisible() && medal->as2D()->tint().a > 0) shown.push_back(medal->name());
    layer->freeNow();
    return shown;
}
} // namespace

TEST_CASE("a first win unlocks a land, a mine and a difficulty at once, and shows them one by one") {
    TemporaryFolder place;
    {
        // The first game must end before the second opens the same folder, so that whatever the
        // second knows has come from the save.
        Start game{Folder(place.path)};
        win("relichunt", "world1", "regular-small");
        CHECK(medals(game, 1.1).size() == 1);
    } // the program ends before all medals are shown
    Start game{Folder(place.path)};
    // Only one medal was seen, yet all three unlocks must have been saved: they can't depend on
    // the display.
    for (auto id : {"difficulty-yafi", "world2", "regular-medium"}) CHECK(GameWorld->isUnlocked(id));
    // With the modifiers and modes unlocked beforehand, the cases can expect medals for lands and
    // mine sizes alone.
    GameWorld->unlockedRunModifiers = Data->RUN_MODIFIERS;
    for (auto mode : {"assignments", "versus", "prestige-pro"}) GameWorld->unlockElement(mode);
    // An empty list of medals means that the win announces nothing. The opened element may then
    // date from an earlier win: world2 is already unlocked when the first case runs.
    struct {
        const char *mode, *land, *mine;
        Ids medals;
        const char* opened;
    } cases[] = {
        {"relichunt", "world1", "regular-small", {}, "world2"},
        {"versus", "world2", "regular-medium", {}, "world3"},
        {"relichunt", "world3", "regular-medium", {"NewWorldUnlockedPanel"}, "world4"},
        {"relichunt", "world7", "regular-huge", {}, "world4"},
        {"relichunt",
         "world4",
         "regular-large",
         {"NewWorldUnlockedPanel", "NewMapSizeUnlockedPanel"},
         "regular-huge"},
    };
    // The cases share one GameWorld and depend on their order. The fourth, for example, finds
    // world4 unlocked because the third has opened it.
    for (auto& test : cases) {
        CAPTURE(test.land);
        win(test.mode, test.land, test.mine);
        CHECK(medals(game) == test.medals);
        CHECK(GameWorld->isUnlocked(test.opened));
    }
}

TEST_CASE("a winner chooses one of three rewards, and finds the same three after backing out") {
    TemporaryFolder place;
    std::string wanted;
    {
        Start game{Folder(place.path)};
        win("relichunt", "world1", "regular-small");
        Data->apply("postrun.showmine", true);
        // Five candidates, from which the popup has to draw three.
        GameWorld->unlockableElements = {"tarrow2", "orchard", "shield-battle2", "kolv2", "kolv3"};
        auto layer = game.root()->add(make<Layer>());
        auto panel = makeScene<RelichuntPopup>("content/gamemode/relichunt/RunFinishedPopup");
        panel->init(true);
        layer->add(panel);
        panel->moveIn();
        game.seconds(3);
        auto focus = [&] {
            auto control = Surface::of(layer).focused();
            return control ? control->name() : "";
        };
        // The half second after the tap lets popups open or close and the focus move before the
        // next check.
        auto tap = [&](const char* action) {
            game.tap(action, 1); // device 1 is a pad
            game.seconds(0.5);
        };
        // Looks the popup up anew each time, so a null result tells that it has closed.
        auto popup = [&] { return layer->child<UnlockablesPopup>("UnlockablesPopup"); };
        CHECK(focus() == "UnlockElementButton");
        tap("ui_accept");
        REQUIRE(popup());
        // This is a copy, because GameWorld's own list is compared with it after the popup has
        // been opened a second time.
        Ids offered = GameWorld->unlockableElements;
        CHECK(offered.size() == 3);
        // The game offers these again if it ends before the choice.
        CHECK(SaveGame->openChoices == std::vector<Ids>{offered});
        tap("ui_cancel");
        CHECK_FALSE(popup());
        CHECK(focus() == "UnlockElementButton");
        tap("ui_accept");
        REQUIRE(popup());
        CHECK(GameWorld->unlockableElements == offered);
        // The focus starts on the first reward, so one step to the right leads to offered[1].
        tap("ui_right");
        tap("ui_accept");
        wanted = offered[1];
        CHECK(popup()->child<UnlockablesPanel>("UnlockablesPanel")->selectedUnlockable == wanted);
        // Accepting a reward merely selects it. The unlock is checked after ProceedButton has been
        // pressed.
        tap("ui_down");
        CHECK(focus() == "ProceedButton");
        tap("ui_accept");
        CHECK(GameWorld->isUnlocked(wanted));
        tap("ui_cancel"); // too late: the choice can't be repeated
        CHECK(popup());
        game.seconds(3);
        CHECK(StageManager->currentStage); // the game has gone on to the next stage
        game.takeErrors();
    }
    // A new game on the same folder proves that the choice was saved.
    Start again{Folder(place.path)};
    CHECK(GameWorld->isUnlocked(wanted));
}

TEST_CASE("a Tarrow's record says which achievements bring it a skin") {
    TemporaryFolder place;
    Start game{Folder(place.path)};
    // The first pass triggers five achievements, which must not be enough for the skin. The second
    // adds the sixth, and just then skin2 must appear.
    for (bool isLast : {false, true}) {
        win("relichunt", "world1", "regular-small");
        Level->loadout->tarrows[0]->tarrowId = "tarrow2";
        for (auto deed : {"REFLECTIONS", "SPHEREDURATION", "BIGBUNDLE", "SPLITS", "EXPLODE"})
            Achievements->triggerIfOpen("TARROW2_" + std::string(deed));
        if (isLast) Achievements->triggerIfOpen("TARROW2_AMMO");
        // Called for the row that it builds and the twelve seconds that it runs; the names don't
        // matter here.
        medals(game);
        CHECK(holds(GameWorld->unlockedSkins["tarrow2"], "skin2") == isLast);
    }
}
