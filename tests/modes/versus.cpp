// Two teams against each other: who wins, and what the panels of all machines say.
#include "content/gamemode/versus/Versus.h"
#include "content/kolv/Kolv.h"
#include "content/kolv/cellar/RelicMachine.h"
#include "content/kolv/station/KolvStation.h"
#include "content/tarrow/Tarrow.h"
#include "content/view/EventLabel.h"
#include "content/view/PlayerCanvas.h"
#include "content/view/ViewportContainer.h"
#include "content/view/Viewports.h"
#include "content/view/WorldViewport.h"
#include "content/view/actionhint/SeatHint.h"
#include "content/worlds/ParallaxBG.h"
#include "engine/audio/SoundPlayer.h"
#include "game/CameraBase.h"
#include "game/GameMode.h"
#include "game/Listeners.h"
#include "stages/title/TitleStage.h"
#include "systems/audio/Audio.h"
#include "systems/network/Lobby.h"
#include "tests/modes/Arena.h"

namespace {
// The values rely on the order of the fields in Arena::Kind.
Arena::Kind versus(const char* condition) { return {"versus", {{"versus-wincondition", condition}}, 2, 4}; }
// Keeps the key of each change that it is told about, in order and with repeats, so a test can see
// both whom an announcement addressed and how often it came.
class Ear : public Node, public PropertyListener {
    NODE(Ear, Node)
public:
    std::vector<std::string> heard;
    void propertyChanged(const std::string& key, const Value&, const Value&) override {
        heard.push_back(key);
    }
};
REGISTER(Ear, c) {}
} // namespace

TEST_CASE("the team whose Kolv falls first loses, even if both fall in one step and packets are lost") {
    for (std::string loser : {"team1", "team2"}) {
        CAPTURE(loser);
        Arena arena(versus("deathmatch"), {.delay = 0.1, .loss = 0.05});
        size_t guest = arena.come();
        arena[0];
        // No step runs between the two lines, so their order alone decides who loses. Running the
        // test for both teams rules out a winner that depends on the team's number.
        Data->apply(loser, ".kolv.health", 0);
        Data->apply(Versus::otherTeam(loser), ".kolv.health", 0);
        arena.seconds(9);
        std::string winner = loser == "team1" ? "Team 2 has won" : "Team 1 has won";
        // One text per machine is expected, so this also shows that the guest got the same result
        // despite delay and loss.
        CHECK(arena.read("TitleLabel") == std::vector<std::string>{winner, winner});
        checkOnePanelEach(arena);
        for (size_t i : {size_t(0), guest}) {
            arena[i];
            CHECK(GameWorld->won);
            CHECK(Level->getKolv(loser)->collapsed);
            // The winner's health is 0 as well, yet its Kolv must stay up, because the run was
            // decided by then.
            CHECK_FALSE(Level->getKolv(Versus::otherTeam(loser))->collapsed);
            CHECK_FALSE(GameWorld->isUnlocked(Const::MODE_ASSIGNMENTS)); // a versus run unlocks nothing
        }
        arena[0];
        CHECK_FALSE(GameWorld->unlockableElements.empty());
        CHECK(Level->stage->descendant("AnotherRunButton")->as2D()->isVisible());
    }
}

TEST_CASE("a view shows the land of the Kolv at which it looks") {
    Arena arena(versus("deathmatch"));
    arena[0];
    auto view = Level->viewports->getViewportContainer(Tarrows->first());
    for (std::string team : {"team1", "team2"}) {
        view->getCam()->setPosition(Level->getKolv(team)->globalPosition());
        for (std::string land : {"team1", "team2"}) {
            auto backdrop = view->viewport->child<ParallaxBG>("ParallaxBackground" + land);
            // A frame of zero length lets the backdrop react to the camera's new place without any
            // time passing in the level.
            backdrop->frame(0);
            CHECK(backdrop->isVisible() == (land == team));
        }
    }
}

TEST_CASE("twenty loads of iron win, whatever iron costs") {
    for (double price : {1.0, 0.8, 1.1}) {
        CAPTURE(price);
        Arena arena(versus("irondelivery"));
        size_t guest = arena.come();
        arena[0];
        // in the game the price changes before the mode reads it, so here the mode reads it again
        if (price != 1.0) {
            Data->apply("upgrademodifiers.cost.iron", price);
            as<GameMode>(Level->mode.get())->afterInitialized();
        }
        for (int load = 1; load <= 20; ++load) {
            // Checked before each load, the last time after the nineteenth, so a goal that is
            // reached too early fails here.
            CHECK(arena.of("game.ending").isNone());
            arena[0];
            // Sets the stock anew instead of adding to it, so each purchase starts from 20 iron
            // whatever the one before has cost.
            Data->apply("team2.inventory.iron", 20);
            GameWorld->buyUpgrade("team2.versussendiron", "team2", "player2");
            arena.steps(2);
        }
        // The ending names the loser, while the panel on the next lines names the winner.
        CHECK(arena.of("game.ending") == Value("beaten.team1"));
        arena.seconds(9);
        CHECK(arena.read("TitleLabel")[guest] == "Team 2 has won");
        arena[0];
        // A lost race for iron isn't a destroyed Kolv: the loser's must still stand.
        CHECK_FALSE(Level->getKolv("team1")->collapsed);
    }
}

TEST_CASE("trouble that a team sends is announced to the other team, and makes its next wave heavier") {
    Arena arena(versus("deathmatch"));
    arena[0];
    auto ear = tree().root()->add(make<Ear>());
    // One listener hears both teams, so an announcement sent to the buyer by mistake would show up
    // in the list.
    for (auto team : {"team1", "team2"}) Data->listen(ear, std::string(team) + ".versus.disruption");
    auto weight = [](const char* team) { return as<GameMode>(Level->mode.get())->getRunWeight(team); };
    Data->apply("team1.monsters.cycle", 5), Data->apply("team2.monsters.cycle", 5);
    CHECK(weight("team2") == doctest::Approx(91));
    Data->apply("team1.inventory.water", 10), Data->apply("team1.inventory.sand", 10);
    GameWorld->buyUpgrade("team1.versusdisturb", "team1", "player1");
    GameWorld->buyUpgrade("team1.versusincite", "team1", "player1");
    CHECK(ear->heard == std::vector<std::string>(2, "team2.versus.disruption"));
    CHECK(weight("team1") == doctest::Approx(91));
    // The order of the two effects matters: adding 15 first gives 106 * 1.1 = 116.6, while adding
    // it last would give 91 * 1.1 + 15 = 115.1.
    CHECK(weight("team2") == doctest::Approx((91 + 15) * 1.1));
}

TEST_CASE("an unknown way to win is logged once, and then the last Kolv wins") {
    Arena arena(versus("longest hair"));
    // Checked before anything else happens, so the one message stems from the start of the run.
    CHECK(arena[0].takeErrors().size() == 1);
    arena.apply("team2.kolv.health", 0);
    arena.seconds(9);
    CHECK(arena.read("TitleLabel")[0] == "Team 1 has won");
}

TEST_CASE("a race for iron begins with its own aim") {
    // Being a set, it ends with two entries only if the two conditions show different texts.
    std::set<std::string> aims;
    for (auto condition : {"deathmatch", "irondelivery"}) {
        Arena arena(versus(condition));
        arena[0];
        auto canvas = Level->viewports->getViewportContainer(Tarrows->first())->getPlayerUICanvas();
        aims.insert(canvas->descendant<EventLabel>("EventLabel")->shownText());
    }
    CHECK(aims.size() == 2);
}

TEST_CASE("a relic at home ends no versus run: its team's nights go on, and its machine rests for "
          "latecomers, too") {
    Arena arena(versus("deathmatch"));
    arena[0];
    Data->apply("team1.monsters.cycle", 3);
    // The carrier is named before the relic is counted, so whatever reacts to the relic already
    // finds out who brought it.
    Data->apply("team1.lastreliccarrier.playerid", "player1"), Data->apply("team1.inventory.relic", 1);
    arena.seconds(4);
    arena[0].tap("ui_select"); // takes the first curse
    // Selects the host again, because Level, Data and Tarrows stand for the machine that was
    // selected last.
    arena.seconds(6), arena[0];
    Tarrow* tarrow = Tarrows->first();
    tarrow->teleport(Level->getKolv("team1")->stations[0]->getTarrowPosition());
    arena.seconds(8), arena[0];
    // Declares a wave by hand, so that the hint and the battle music can be checked without
    // waiting for one.
    Data->apply("team1.monsters.wavepresent", true);
    arena.seconds(1), arena[0];
    auto canvas = Level->viewports->getViewportContainer(tarrow)->getPlayerUICanvas();
    CHECK(canvas->descendant<SeatHint>("SeatHint")->isVisible());
    CHECK(Audio->child<SoundPlayer>("BattleMusic")->isPlaying());
    // The guest joins here, long after the relic came home, so it must learn the machine's resting
    // state from the host instead of seeing it happen.
    for (size_t machine : {size_t(0), arena.come()}) {
        arena[machine];
        CHECK(Level->getKolv("team1")->child<RelicMachine>("Cellar/RelicActivation")->animation() == "none");
    }
}

TEST_CASE("a jumper who has brought a relic home in versus keeps the suit for it") {
    auto kind = versus("deathmatch");
    kind.tarrow = "tarrow3";
    Arena arena(kind);
    arena[0];
    // Removes what the profile may already own, so that only this run can put the skin back.
    GameWorld->unlockedSkins["tarrow3"].clear();
    Data->apply("team1.lastreliccarrier.playerid", "player1"), Data->apply("team1.inventory.relic", 1);
    arena.seconds(2);
    arena[0].tap("ui_select"); // takes the first curse
    arena.seconds(2);
    // During the run the skin only waits in this list. The check at the end proves that the end of
    // the run moves it to the unlocked ones.
    REQUIRE(holds(GameWorld->newSkinsToUnlock, "skin3"));
    arena.apply("team2.kolv.health", 0);
    arena.seconds(10);
    arena[0];
    CHECK(holds(GameWorld->unlockedSkins["tarrow3"], "skin3"));
}
