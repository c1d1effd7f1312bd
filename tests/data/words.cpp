// Small things that all parts of the game use: ids and names, lines in the log, features of a build.
#include "content/tarrow/Tarrow.h"
#include "engine/core/TextForm.h"
#include "game/Services.h"
#include "game/Tarrows.h"
#include "systems/Utils.h"
#include "systems/build-customization/BuildCustomization.h"
#include "systems/data/Data.h"
#include "systems/logger/Profiling.h"
#include "systems/network/Lobby.h"
#include "systems/network/Network.h"
#include "systems/options/Options.h"
#include "tests/Game.h"
#include <unistd.h>

namespace {
using Lines = std::vector<std::string>;
struct Words : Game {
    Words() { makeServices(*this); }
};
} // namespace

TEST_CASE("ids, names, vectors and stick positions convert as they should") {
    Words game;
    // Must come before the table: its rows call convertGamepadAxisInput while it is being built,
    // and 0.15 gives 0 only because it is below this limit.
    Options->gamepadStickDeadZone = 0.2;
    struct {
        const char* what;
        Value is, wanted;
    } cases[] = {
        {"a player's number", Utils::encodePlayerId("player12"), 12},
        {"a team id without digits", Utils::encodeTeamId("team"), 0},
        {"a player's id from its number", Utils::decodePlayerId(12), "player12"},
        {"a platform", Utils::encodePlatformId("psn"), 3},
        {"an unknown platform", Utils::encodePlatformId("toaster"), -1},
        {"an unknown platform's byte in a packet", Utils::decodePlatformId(255), "dummy"},
        {"a monster", Utils::decodeMonsterType(Utils::encodeMonsterType("bigtick")), "bigtick"},
        {"the other side", Utils::getOtherSide("top"), "right"},
        {"a machine's device", Utils::getPeerDeviceCompositeKey(1, -1), "1--1"},
        {"a long name", Utils::clipText("Wolfeschlegelsteinhausenberger", 24, true),
         "Wolfeschlegelsteinhausen..."},
        {"a Tarrow's upgrade", Utils::getFullUpgradeId("tarrow1.drill", "team1", "player2"),
         "player2.tarrow1.drill"},
        {"a team's upgrade", Utils::getFullUpgradeId("shield", "team1", "player2"), "team1.shield"},
        {"an upgrade with its owner", Utils::getFullUpgradeId("team2.shield", "team1", "player2"),
         "team2.shield"},
        {"a vector from its text", Utils::parseVector("(3, 4.5)"), Vec2(3, 4.5)},
        {"a stick within its dead zone", Utils::convertGamepadAxisInput(0.15), 0.0},
        {"a stick at its end", Utils::convertGamepadAxisInput(-1), -1.0},
        {"a word", strToVar("iron"), "iron"},
        {"a whole number", strToVar("12"), 12},
        {"a real number", strToVar("1.5"), 1.5},
        {"a truth value", strToVar("true"), true},
        {"no value is a word too", strToVar("null"), "null"},
    };
    for (auto& [what, is, wanted] : cases) {
        CAPTURE(what);
        CHECK(toText(is) == toText(wanted));
    }
    // What lies beyond the dead zone is stretched over the whole range, so that a stick doesn't
    // jump when it leaves the zone: (0.6 - 0.2) / (1 - 0.2) = 0.5. Binary fractions don't hit that
    // exactly, hence Approx.
    CHECK(Utils::convertGamepadAxisInput(0.6) == doctest::Approx(0.5));
    // An unknown number falls back to a walker but is reported. The whole list of errors is
    // compared, so an error from one of the rows above would fail here, too.
    CHECK(Utils::decodeMonsterType(99) == "walker");
    CHECK(game.takeErrors() == Lines{"Unknown Monster Type: 99 Data: "});
}

TEST_CASE("each player has a name and a free colour, and each machine knows its teams") {
    Words game;
    CHECK(Utils::getPlayerName("player2", 1, 0) == "Player 2"); // offline players have no other name
    // From here on names come from the lobby. Machine 1 has two players, at devices 0 and 2, both
    // on one account; machine 7 has one.
    Network->multiplayerMode = ONLINE_ENET;
    Lobby->add(1, 0, "", "dummy", "anna", "Anna");
    Lobby->add(7, 0, "", "dummy", "bob", "Bob");
    Lobby->add(1, 2, "", "dummy", "anna", "Anna");
    CHECK(Utils::getPlayerName("player1", 1, 0) == "Anna");
    CHECK(Utils::getPlayerName("player3", 1, 2) == "Anna 1"); // the second player on one account
    CHECK(Utils::getPlayerName("player4", 9, 9) == "Player 4");
    CHECK(Utils::getLocalTeamId(1) == "team1");
    // The third member added is the second player at machine 1. With one player in each team, that
    // machine has no single team any more.
    Lobby->members[2]->teamId = 2;
    CHECK(Utils::getLocalTeamId(1) == "mixed");
    CHECK(Utils::getLocalTeams(1) == Lines{"team1", "team2"});
    CHECK(Utils::getLocalTeamId(3) == "");

    // Each call leaves its Tarrow registered, so the checks below build on each other and their
    // order matters.
    auto wear = [&](const char* colour) {
        auto tarrow = game.root()->add(make<Tarrow>());
        tarrow->colorId = colour;
        Tarrows->registerTarrow(tarrow);
        return Utils::getNextPlayerColor();
    };
    CHECK(wear("color0") == 1);
    // The lowest free number is wanted, not the one after the last: with 0 and 2 worn that is 1.
    // Once 0 to 3 are all worn, it starts again at 0.
    CHECK(wear("color2") == 1);
    CHECK(wear("color1") == 3);
    CHECK(wear("color3") == 0);
}

TEST_CASE("a log line holds its source, its message and its data as JSON") {
    Words game;
    Lines lines;
    game.log.listen([&](Log::Level, std::string_view line) { lines.emplace_back(line); }, true);
    Logger->info("x");
    // An empty Dict and, in the next call, the number 0 both count as no data, and an empty source
    // gets no colon.
    Logger->info("x", "Data.apply", Dict());
    Logger->info("x", "", 0);
    Logger->warn("x", "", Dict{{"b", 1}, {"a", Vec2(1, 2)}});
    // Unlike info, error writes the word Data even when there is none.
    Logger->error("x");
    Profiling->start("work");
    // Starts are counted, not stops: two starts and one stop make 2.
    Profiling->start("work");
    Profiling->stop("work");
    CHECK(Profiling->getOrCreate("work").counter == 2);
    Profiling->logInfo("rest");
    // The raw string needs the delimiter x, because the JSON itself contains a bracket followed by
    // a quote, which would end a plain one.
    const char* wanted[] = {"x",        "Data.apply: x",
                            "x",        R"x(x Data: {"a":"(1.0, 2.0)","b":1})x",
                            "x Data: ", "rest: 0.0 sec - 0 calls"};
    REQUIRE(lines.size() == std::size(wanted));
    for (size_t i = 0; i < lines.size(); ++i) CHECK(lines[i] == wanted[i]);
}

TEST_CASE("four threads at once: only whole lines reach the output") {
    Words game;
    const std::string message(200, 'm');
    std::FILE* caught = std::tmpfile();
    // Text still in the buffer must go to the real output before the descriptor is turned to the
    // file.
    std::fflush(stdout);
    // Keeps the real output open under another number, so that it can be put back below.
    int output = dup(STDOUT_FILENO);
    dup2(fileno(caught), STDOUT_FILENO);
    std::vector<std::thread> workers;
    for (int i = 0; i < 4; ++i)
        workers.push_back(game.thread([&, i] {
            for (int k = 0; k < 500; ++k) Logger->info(message, "worker", i + 1);
        }));
    // All workers must be done before the output is put back, or their last lines would miss the
    // file.
    for (auto& worker : workers) worker.join();
    dup2(output, STDOUT_FILENO);
    close(output);

    // Descriptors made by dup2 share one position, which stands at the end after the writing.
    std::rewind(caught);
    std::map<std::string, int> lines;
    // Counts equal lines, newline included. The buffer of 1000 holds a line of little more than
    // 200 characters in one piece.
    for (char line[1000]; std::fgets(line, sizeof line, caught);) ++lines[line];
    std::fclose(caught);
    // A torn or mixed line would be a fifth key, and would be missing from the 500 of its worker.
    CHECK(lines.size() == 4);
    for (int i = 1; i <= 4; ++i)
        CHECK(lines["worker: " + message + " Data: " + std::to_string(i) + "\n"] == 500);
}

TEST_CASE("each build has the features of its platform, and no others") {
    using Inputs = BuildCustomizationService::Inputs;
    const char* porting[] = {"disable_modding",
                             "disable_update_menu",
                             "disable_lan_multiplayer",
                             "disable_quit_on_save_error",
                             "enable_invite_friend_button",
                             "enable_gamertag_platform_logo",
                             "light_language_support",
                             "porting_credits_splashscreen"};
    const Ids console{"disable_pc_options", "disable_input_rebinding", "disable_allow_online_option"};
    const Ids xbox{"enable_gamer_tag",           "enable_player_list",
                   "enable_see_profile_buttons", "force_xbox_controller_layout",
                   "system_crossplay_option",    "recent_player_update"};
    const Ids playstation{"disable_deadzone_option", "force_ps_controller_layout", "recent_player_update"};
    // A feature must not occur in two groups of one row: both would stay in the list and the
    // comparison would fail. PS4 gets 8 + 3 + 3 = 14.
    auto together = [&](std::initializer_list<Ids> groups) {
        Ids all(std::begin(porting), std::end(porting));
        for (auto& group : groups) all.insert(all.end(), group.begin(), group.end());
        return all;
    };
    struct {
        const char* name;
        Inputs inputs;
        Ids on; // features that are on; all others are off
        int leaderboards;
    } cases[] = {
        {"a desktop", {}, {}, 0},
        {"a build without mods", {.disableMods = true}, {"disable_modding"}, 0},
        {"a build with the online service alone",
         {.forceCloud = true},
         {"disable_lan_multiplayer", "system_crossplay_option"},
         0},
        {"a test build", {.morvik = true}, {"enable_qa_menu", "enable_cheats"}, 0},
        {"the final build", {.morvik = true, .finalBuild = true}, {}, 0},
        {"the store's desktop", {.platformName = "Morvik_Desktop"}, together({xbox}), 3},
        {"XboxOne", {.platformName = "Morvik_XboxOne"}, together({console, xbox}), 3},
        {"Switch",
         {.platformName = "Morvik_Switch"},
         together({console, {"disable_deadzone_option", "force_switch_controller_layout"}}),
         2},
        {"PS4", {.platformName = "Morvik_PS4"}, together({console, playstation}), 2},
        {"PS5",
         {.platformName = "Morvik_PS5"},
         together({console, playstation, {"force_ps5_controller_layout", "enable_multiple_local_account"}}),
         2},
    };
    for (auto& [name, inputs, wanted, leaderboards] : cases) {
        CAPTURE(name);
        Ids on;
        // Takes only truth values that are set; the leaderboard setup is a number and is checked
        // apart. A feature too many fails just as a missing one does.
        for (auto& [flag, value] : BuildCustomizationService::featuresFor(inputs))
            if (value.isBool() && value) on.push_back(flag.text());
        Ids sorted = wanted;
        std::ranges::sort(on);
        std::ranges::sort(sorted);
        CHECK(on == sorted);
        CHECK(BuildCustomizationService::featuresFor(inputs).get("cloud_leaderboard_setup") ==
              Value(leaderboards));
    }
    // The table needs no game, as featuresFor is static; hasFeature belongs to the service and
    // does.
    Words game;
    CHECK(!BuildCustomization->hasFeature("disable_moding")); // a misspelt feature
}
