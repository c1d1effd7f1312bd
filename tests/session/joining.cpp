// Clients that join a host, and clients that the host refuses. These are told why, and leave nothing behind
// on the host.
#include "engine/core/Text.h"
#include "engine/ui/Translations.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/Version.h"
#include "game/loadout/Loadout.h"
#include "stages/level/LevelStage.h"
#include "stages/title/TitleStage.h"
#include "systems/data/Data.h"
#include "systems/network/Lobby.h"
#include "systems/options/Options.h"
#include "systems/platform/Platform.h"
#include "tests/Session.h"

namespace {
// Lets clients join a host in many situations and checks that they get in, or that they land in
// the title with the right reason while the host keeps no trace of them. Small setups change the
// host or the client before they meet: BareLevel gives a running level at little cost, Console
// decides about players of other systems, and asking replaces the client's request. One table
// lists most refusals, and a single loop plays each row in a session of its own.
class BareLevel : public LevelStage { // a level without anything in it
    NODE(BareLevel, LevelStage)
public:
    void beforeReady() override {}
    void build(const StageData&) override {}
};
REGISTER(BareLevel, c) {}

class Console : public PlatformFacade { // a system that asks its player about users of other systems
    NODE(Console, PlatformFacade)
public:
    std::string id;
    bool allows = false, waits = false;
    Answer waiting; // set while the player decides
    std::string getPlatformId() const override { return id; }
    void checkCrossplayPrivilege(const Answer& answer) override {
        // Either the answer is given at once, or it is kept so that the test can give it later,
        // when the host's situation has changed.
        waits ? void(waiting = answer) : answer(allows);
    }
};
REGISTER(Console, c) {}

Files withBareLevel() {
    // The data file names the class of the level stage, so BareLevel has to be registered under
    // exactly this name.
    return projectWith("joining", {MEETING, {"stages/level/LevelStage.yaml", "class: BareLevel"}});
}
void addMembers(int count) {
    while (count-- > 0) Lobby->add(1, count + 1, "", "dummy", "", "");
}
void startLevel(std::initializer_list<const char*> players) {
    // There is one Tarrow for each name and no other, so the list decides which players have a
    // place in the level. It must be filled before the stage starts.
    Level->loadout->tarrowTemplates.clear();
    for (auto player : players) {
        Level->loadout->tarrowTemplates.push_back(Loadout::createDefaultTarrow());
        Level->loadout->tarrowTemplates.back()->playerId = player;
    }
    StageManager->startStage("stages/level/level");
}
// A request to join as another version of the game might send it.
std::function<void()> asking(const char* call, std::vector<Value> arguments) {
    return [=] {
        // The game's own answer to the connection is taken away first, or the client would send
        // its normal request as well. Everything is captured by value, as the connection comes
        // long after this function has returned.
        net().connected.disconnect(Network.get());
        net().connected.connect(Network, [=] { Call(Network, call, arguments).toHost(); });
    };
}
std::string titleOf(Session& session, size_t client) {
    session[client];
    auto title = as<TitleStage>(StageManager->currentStage);
    return title ? title->messageToShow + "|" + title->additionalMessageToShow : "no title";
}
// Checks that only the host is left, and that nothing refers to other players.
void checkHostAlone(Session& session, size_t members) {
    // The number of members is a parameter because a case may have added some: with seven more,
    // eight must be left and not one.
    session[0];
    CHECK(net().peers().empty());
    CHECK(Network->clients.empty());
    CHECK(Lobby->members.size() == members);
}
} // namespace

TEST_CASE("a host and two clients meet") {
    Session session(2);
    for (size_t i = 0; i < 3; ++i) {
        session[i];
        CAPTURE(i);
        CHECK(StageManager->isInLoadout());
        CHECK(Network->clients.size() == 2);
        CHECK(Network->allClientsIn(LOADOUT_STAGE_SYNC));
        CHECK(Network->localConnectionState == LOADOUT_STAGE_SYNC);
        REQUIRE(Lobby->members.size() == 3);
        // Every machine must list the same players in the same order, numbered from 1.
        for (int k = 0; k < 3; ++k) CHECK(Lobby->members[k]->playerId == k + 1);
        CHECK(Lobby->localMemberCount() == 1);
    }
}

TEST_CASE("seven join a host, and there is no room for an eighth") {
    Session session(0);
    for (int i = 0; i < 8; ++i) {
        session.join();
        session.seconds(0.5);
    }
    session.seconds(2);
    // Machine 0 is the host, so machine 8 is the eighth guest.
    CHECK(titleOf(session, 8) == "multiplayer.error.lobbyfull|");
    session[7];
    CHECK(Network->clients.size() == 7);
    CHECK(Lobby->members.size() == 8);
}

TEST_CASE("a client that may not join is told why, and leaves nothing behind") {
    using Setup = std::function<void()>;
    Setup nothing = [] {};
    auto crossplayOff = [] { Options->enableCrossplay = false; };
    // Returns a setup and doesn't act itself: the console must be made while the client's game is
    // the current one, which is only so when join runs the setup.
    auto on = [](std::string platform, bool crossplay, bool allows = false) {
        return [=] {
            auto console = make<Console>();
            console->id = platform, console->allows = allows;
            Platform->setFacade(console);
            Options->enableCrossplay = crossplay;
        };
    };
    struct Case {
        std::string name;
        Setup host, client;
        std::string title; // title of the message; "": the client may join
    };
    const std::string full = "multiplayer.error.lobbyfull|";
    // Titles are written as message, bar and additional text, just as titleOf returns them. The
    // version's text needs a translation, and no session exists yet, so "{version}" keeps its
    // place until the comparison. Mods must agree in their order too: "a,b" and "b,a" don't match,
    // and the client is shown the host's list.
    const Case cases[] = {
        {"other mods", [] { Network->activeMods = "a,b"; }, [] { Network->activeMods = "b,a"; },
         "multiplayer.error.modsmismatched|a\nb"},
        {"the host has no mods", nothing, [] { Network->activeMods = "a"; },
         "multiplayer.error.modsmismatched|multiplayer.error.nomods"},
        {"the host plays with its own system alone",
         [] { Options->enableCrossplay = false, Network->multiplayerMode = ONLINE_PLATFORM; },
         on("steam", true), "multiplayer.error.hostcrossplaydisabled|"},
        {"by address players of all systems may join", crossplayOff, on("steam", true), ""},
        {"eight members", [] { addMembers(7); }, nothing, full},
        {"the host goes to another stage", [] { StageManager->queueStage("stages/title/title"); }, nothing,
         full},
        {"a level without a free Tarrow", [] { startLevel({"player1"}); }, nothing, full},
        {"a level that is over", [] { startLevel({"player2", "player3"}), GameWorld->gameover = true; },
         nothing, "multiplayer.error.gameresolved|"},
        {"a Tarrow that somebody else has taken meanwhile", [] { startLevel({"player1", "player2"}); },
         nothing, "multiplayer.error.tarrowtaken|"},
        {"another version", nothing,
         asking("client_handshake_request", {Bytes{uint8_t(Version::NETWORK_VERSION + 1), 0}}), "{version}|"},
        {"a much older version", nothing,
         asking("set_handshake_info", {true, "", "dummy", "", "", "", "v3.2"}), "{version}|"},
        {"the client wants no other systems", nothing, on("steam", false),
         "multiplayer.error.clientcrossplaydisabled|"},
        {"the client's player is asked, and refuses", nothing, on("XBL", false, false),
         "multiplayer.error.clientcrossplaydisabled|"},
        {"the client's player is asked, and agrees", nothing, on("XBL", false, true), ""},
    };
    auto files = withBareLevel();
    for (auto& [name, host, client, title] : cases) {
        CAPTURE(name);
        Session session(0, {}, files);
        session[0];
        // This comes before the host's setup, which may switch it off again.
        Options->enableCrossplay = true;
        host();
        session.seconds(1);
        // Counted after the host's setup and before the client comes, so it is the number that
        // must be left after a refusal.
        size_t members = Lobby->members.size();
        session.join(client);
        session.seconds(3);
        if (title.empty()) {
            session[0];
            CHECK(Network->clients.size() == 1);
        } else {
            std::string version =
                replaced(translated("multiplayer.error.versionmismatch"), "{}", Version::VERSION);
            // A title without the placeholder passes through unchanged.
            CHECK(titleOf(session, 1) == replaced(title, "{version}", version));
            checkHostAlone(session, members);
        }
    }
}

TEST_CASE("a player who is asked about other systems for long finds the last place taken") {
    Session session(0, {}, withBareLevel());
    session[0];
    Options->enableCrossplay = true;
    Console* console = nullptr;
    session.join([&] {
        console = make<Console>();
        console->id = "XBL", console->waits = true;
        Platform->setFacade(console);
        Options->enableCrossplay = false;
    });
    session.seconds(2);
    // The question must have reached the player by now, otherwise the test would answer one that
    // was never asked.
    REQUIRE(console->waiting);
    session[0];
    // While the question is open, the host starts a level that has a Tarrow for player1 alone.
    startLevel({"player1"});
    session.seconds(1);
    session[1];
    // The player agrees, but too late. What counts is the room at this moment and not when the
    // client first asked.
    console->waiting(true);
    session.seconds(2);
    CHECK(titleOf(session, 1) == "multiplayer.error.lobbyfull|");
    checkHostAlone(session, 1);
}
