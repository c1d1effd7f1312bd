// What players on other machines learn of each other, and what they can't do by mistake.
#include "content/gamemode/shared/RunFinishedPopup.h"
#include "content/kolv/Kolv.h"
#include "content/kolv/station/KolvStation.h"
#include "engine/core/Text.h"
#include "engine/ui/Button.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/Tarrows.h"
#include "stages/level/OfferQueue.h"
#include "stages/loadout/StartRunArea.h"
#include "stages/title/TitleStage.h"
#include "systems/data/Data.h"
#include "systems/network/PlayerNews.h"
#include "tests/Trip.h"

TEST_CASE("players hear who is silent, back, gone or lost") {
    Session session(2);
    std::string heard[2];
    for (size_t i : {0, 1}) {
        // Indexing makes that program the current one, so PlayerNews is a different object in each
        // round.
        session[i];
        PlayerNews->told.connect(PlayerNews.get(),
                                 [&heard, i](const std::string& text) { heard[i] += text + " "; });
    }
    auto check = [&](const std::string& wanted) {
        // Exchange empties what was heard, so each check covers only the news since the one
        // before.
        for (auto& each : heard) CHECK(std::exchange(each, "") == wanted);
    };
    auto third = std::move(session.games[2]); // gets no frames, as if its line were broken
    // Long enough for the silence to be noticed, too short for the player to count as lost.
    session.seconds(4.5);
    check("No connection to Player 3 at the moment ");
    session.games[2] = std::move(third);
    session.seconds(2);
    check("Player 3 is back ");
    SUBCASE("the player leaves") {
        session[2];
        Network->closeSession();
        session.seconds(8);
        check("Player 3 has left the game ");
    }
    SUBCASE("the program dies") {
        // Destroyed without closeSession, so the others can't say that the player left. They
        // report the loss alone, with no line about a silent connection before it.
        session.games[2].reset();
        session.seconds(8);
        check("Player 3 has lost the connection ");
    }
}

TEST_CASE("a guest whose own line is broken misses the host alone") {
    Session session(2);
    // The other guest says half a second after the host that it is there.
    auto other = std::move(session.games[2]);
    session.seconds(0.5);
    session.games[2] = std::move(other);
    // Goes on until the host's clock is 100 to 300 ms into a second, so that the lines break at a
    // known point between the two signals: 1250 ms leaves 250 and ends the loop.
    do session.steps(1);
    while (session[0].milliseconds() % 1000 < 100 || session[0].milliseconds() % 1000 > 300);
    std::string heard;
    session[1];
    PlayerNews->told.connect(PlayerNews.get(), [&heard](const std::string& text) { heard += text + " "; });
    // With both others standing still, the guest hears nobody, just as if its own line were cut.
    // Two silent players must still give one message.
    auto host = std::move(session.games[0]);
    other = std::move(session.games[2]);
    session.seconds(5);
    CHECK(heard == "No connection to Player 1 at the moment ");
    session.games[0] = std::move(host), session.games[2] = std::move(other);
}

TEST_CASE("guests of a host who goes home read that the run is kept") {
    Trip party(1);
    party.setOff();
    party[0];
    Network->closeSession();
    party.seconds(3);
    party[1];
    auto title = as<TitleStage>(StageManager->currentStage);
    REQUIRE(title);
    CHECK(title->messageToShow == "Player 1 has ended the game. The run is kept there.");
}

TEST_CASE("a find is offered to a player at the weapons only after the fight") {
    Trip party(1);
    party.setOff();
    // Both helpers also switch the program: isOffered leaves the guest current, attack the host.
    // Whoever uses Level or Data after them must choose the program again.
    auto isOffered = [&] { return party[1], Level->stage->child<OfferQueue>()->isChoosing(); };
    auto attack = [&](bool isAttacked) { party[0], Data->apply("team1.monsters.wavepresent", isAttacked); };
    attack(true);
    party[1];
    std::string player = Tarrows->local.first()->playerId;
    Level->getKolv("team1")->stations[0]->useHit(Tarrows->local.first());
    party.seconds(1), party[0];
    Level->stage->queueChoice("gadget", "team1", player);
    party.seconds(2);
    CHECK_FALSE(isOffered());
    attack(false);
    party.seconds(1);
    CHECK(isOffered());
}

TEST_CASE("after a run, a guest leaves only if it confirms that") {
    Trip party(1);
    party.setOff();
    party.seconds(4);
    party[0];
    // Brings the end about from the host without playing: the relic is put straight into the
    // inventory.
    GameWorld->removeAvailableUpgradeLimit("team1.hostile");
    Data->apply("team1.inventory.relic", 1);
    party.seconds(9);
    party[1];
    auto panel = Level->stage->descendant<RunFinishedPopup>("RunFinishedPopup");
    REQUIRE(panel);
    auto leave = panel->descendant<Button>("ClientDisconnectButton");
    leave->press(), leave->press(); // a double click isn't an answer
    party.seconds(2), party[1];
    REQUIRE(StageManager->isInLevel());
    // Now two seconds lie between this press and the last, so it counts as the answer.
    leave->press();
    party.seconds(2), party[1];
    CHECK(StageManager->isInTitle());
}

TEST_CASE("a player who joins late sets off from the ground, too") {
    Trip party(1);
    party.setOff();
    // Must be set before join, so that the late program stays where devices and Tarrows are chosen
    // and the test can choose itself.
    party.takesAnyTarrow = false;
    // Host and guest are 0 and 1, so this is 2, and its player is player3.
    size_t late = party.join();
    party.seconds(3), party[late];
    auto room = as<DeviceSelectionStage>(StageManager->currentStage);
    REQUIRE(room);
    room->changeTarrow(Tarrows->first(), "player3");
    party.seconds(1), party[late];
    auto sign = room->descendant<StartRunArea>("StartRunChoiceGroup");
    Tarrows->first()->teleport(sign->child<Usable>("Usable")->globalPosition());
    party[late].press("ui_down");
    party.seconds(3);
    party[late].release("ui_down");
    party[late].tap("ui_accept");
    party.seconds(1), party[late];
    CHECK_FALSE(StageManager->isInDeviceSelection());
}
