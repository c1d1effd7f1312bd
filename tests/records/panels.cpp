// The numbers that players read at the end of a run.
#include "content/gamemode/shared/RunFinishedPopup.h"
#include "content/gamemode/stats/DetailedStats.h"
#include "engine/render/Layer.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Label.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/RunStage.h"
#include "systems/data/Data.h"
#include "systems/recorder/Recorder.h"
#include "tests/Trip.h"

namespace {
// Compares the text in the labels of the end panels with numbers that the tests put into the
// game's services. `textsBelow` walks a node's descendants depth first and notes each label before
// the labels inside it, so its result also shows the order of rows; the node itself is left out.
// The first test reads the popup on two machines after one has set the numbers, the second builds
// the details alone from hand-made tables. The last sends a recording from one guest to another
// and expects the receiver's own to stay. Indexing a `Trip` or `Session` chooses the machine that
// the global services then stand for.
std::vector<std::string> textsBelow(const Node* node) {
    std::vector<std::string> texts;
    for (auto& child : node->children()) {
        if (auto label = as<Label>(child.get())) texts.push_back(label->shownText());
        std::ranges::copy(textsBelow(child.get()), std::back_inserter(texts));
    }
    return texts;
}
bool holdsText(const std::vector<std::string>& texts, const std::string& wanted) {
    return std::ranges::find(texts, wanted) != texts.end();
}
} // namespace

TEST_CASE("host and client show the same numbers at the end of a run") {
    Trip party(1);
    party.setOff();
    party.seconds(4);
    // The loop ends on machine 0, so the numbers below are set there alone. Machine 1 can show
    // them only if they reach it.
    for (size_t i : {1, 0}) {
        party[i];
        GameWorld->removeAvailableUpgradeLimit("team1.hostile");
    }
    // 125 seconds are two full minutes and five seconds, which the panel shows as "2 min".
    GameWorld->runTime = 125;
    GameWorld->runStats["team1.travelledDistance"] = 50'000;
    GameWorld->incrementRunStat("tiles_destroyed", "team1", 17);
    Recorder->recordMonsterKilled("flyer", "team1");
    Data->apply("team1.inventory.relic", 1);
    party.seconds(9);

    std::vector<std::string> read[2];
    for (size_t i : {0, 1}) {
        party[i];
        auto panel = Level->stage->descendant<RunFinishedPopup>("RunFinishedPopup");
        REQUIRE(panel);
        read[i] = textsBelow(panel->descendant("Grids"));
        REQUIRE(Recorder->monsterEventsByTeamId["team1"].size() == 1);
        CHECK(Recorder->monsterEventsByTeamId["team1"][0].monsterId == "flyer");
        CHECK(panel->descendant("GridContainerRight")->children().size() == 8); // four rows of two labels
        CHECK(panel->descendant("GridContainerLeft")->children().size() == 8);
    }
    // Compares whole lists, so the number and the order of the labels must agree too, not just the
    // values.
    CHECK(read[0] == read[1]);
    for (auto text : {"2 min", "6.0 km", "17", "Small", "Medium"}) {
        CAPTURE(std::string(text));
        // Looking at one machine is enough here, as the two lists have just been compared.
        CHECK(holdsText(read[1], text));
    }
}

TEST_CASE("the details of a run list kinds of monsters in the order of their first kill or hit") {
    Game game;
    makeServices(game);
    Level->teams = {"team1"};
    Recorder->startRecording();
    for (auto kind : {"walker", "flyer", "walker", "walker"}) Recorder->recordMonsterKilled(kind, "team1");
    // The walker's 12.6 is shown rounded as 13. `HARMFUL_DROP` gets no row and isn't in the total
    // either: 12.6 + 2 = 14.6 gives 15, while with the drop it would be 55.
    GameWorld->trackedDamageReceivedByTeamId["team1"] = {
        {"walker", 12.6}, {"beast", 2}, {"HARMFUL_DROP", 40}};
    // The entry `nothing` is left out of the total, which is 300 and not 305.
    GameWorld->trackedDamageDealtByTeamId["team1"] = {{"laser", 300.2}, {"nothing", 5}};
    Data->apply("team1.postrun.showmonstercount", true);
    // Listening starts after the setup, so a line logged while the details are built and filled
    // fails the test.
    game.log.listen([](Log::Level, std::string_view line) { FAIL_CHECK(line); }, true);
    auto details = makeScene<DetailedStats>("content/gamemode/stats/DetailedStats");
    details->init("team1");
    game.root()->add(make<Layer>())->add(details);
    auto kinds = textsBelow(details->descendant("MonstersKilledContainer"));
    // The walker was killed first and three times in all, so its count precedes the flyer's single
    // kill.
    CHECK(kinds == std::vector<std::string>{"3", "1"});
    auto harm = textsBelow(details->descendant("MonsterDamageReceivedContainer"));
    CHECK(harm == std::vector<std::string>{"13", "2"}); // in the order of their first hits
    CHECK(details->descendant<Label>("KilledLabel")->shownText() == "Monsters killed: 4");
    CHECK(details->descendant<Label>("DamageReceivedLabel")->shownText() == "Damage taken: 15");
    CHECK(details->descendant<Label>("DamageDealtLabel")->shownText() == "Damage dealt: 300");
    CHECK(details->descendant<Control>("PanelMonstersKilled")->isVisible());
    // The panel is hidden although its label has its text: `showmonstercount` was the one setting
    // switched on above.
    CHECK_FALSE(details->descendant<Control>("PanelDamageDealt")->isVisible());
}

TEST_CASE("nobody but the host may replace a recording") {
    Session session(2);
    session[2];
    Recorder->recordTileDestroyed({3, 7});
    Bytes own = Recorder->toBytes(), empty{0, 0, 0, 0, 0};
    int victim = session.id(2);
    // Machine 1 is a guest as well, so the call below reaches the victim from a peer that isn't
    // the host.
    session[1];
    remote(Recorder.get(), &RecorderService::remoteSetRecorderData, empty).to(victim);
    session.seconds(1);
    session[2];
    // Comparing the bytes would also reveal a recording that was replaced in part.
    CHECK(Recorder->toBytes() == own);
}
