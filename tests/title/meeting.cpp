// A player in the title joins or hosts a game. Checks the keys, and the messages if that fails.
#include "content/pause/PauseMenu.h"
#include "engine/net/Datagrams.h"
#include "engine/net/Net.h"
#include "engine/ui/TextField.h"
#include "stages/title/TitleMessagePopup.h"
#include "systems/network/Discovery.h"
#include "systems/network/Lobby.h"
#include "tests/Far.h"
#include <thread>

namespace {
// Numbers the two machines that the tests below play side by side. A call of at() with one of them
// makes the globals, such as Network and StageManager, act on that machine, and stepping time can
// change it, so tests enter a machine again before they read its state. Most helpers of Meeting
// act on the guest: openPanel leads to the panel, goTo and type work it by taps, and read takes
// the message that follows.
constexpr size_t HOST_GAME = 0, GUEST = 1;

struct Meeting : Far {
    // The pad has number 0 on both machines, while taps address it as device 1. The search port is
    // changed on the guest.
    explicit Meeting(Weather weather = {}) : Far(2, weather) {
        at(GUEST);
        // a free port, so that real games in the network aren't listed
        Discovery->discoveryPort = Datagrams().port();
        for (size_t i : {HOST_GAME, GUEST}) at(i), input().connectPad(0, "pad");
    }
    // Enters the guest as a side effect, so a test can read the guest's globals right after it.
    // Gives null when there is no such panel, and is looked up anew each time because panels come
    // and go.
    Node* panel(const char* name = "JoinSessionPanel") {
        return at(GUEST), StageManager->currentStage->descendant(name);
    }
    // Starts from the title again, so it works from whatever screen the guest was on. The test
    // ends here if the panel doesn't open.
    void openPanel(int device = 1) {
        toTitle(GUEST);
        tap(GUEST, {"ui_accept", "ui_down", "ui_down", "ui_down", "ui_accept"}, device);
        REQUIRE(panel());
    }
    // Chooses the direction once, from where the focus starts: down from an entry in the list,
    // otherwise up. After 12 taps without a hit the test ends. The name only has to be a
    // beginning, so "BtnDigit" accepts "BtnDigit1".
    void goTo(std::string_view name, int device = 1) {
        bool isAbove = focus(GUEST) == "lobby_entry";
        for (int patience = 12; patience > 0 && !focus(GUEST).starts_with(name); --patience)
            tap(GUEST, {isAbove ? "ui_down" : "ui_up"}, device);
        REQUIRE(focus(GUEST).starts_with(name));
    }
    // Types a code on the panel of digits, which opens when the field for the code gets the focus.
    void type(const std::string& code, int device = 1) {
        goTo(focus(GUEST) == "lobby_entry" ? "BtnDigit" : "JoinWithCode", device);
        // without a code, this button moves the focus to the field
        if (focus(GUEST) == "JoinWithCode") tap(GUEST, {"ui_accept"}, device);
        // The count in from starts at 0 for this button, so a different start would shift each
        // digit that follows.
        REQUIRE(focus(GUEST) == "BtnDigit1");
        int from = 0;
        // The buttons form rows of three, with the index as row × 3 + column. Rows are settled
        // first, so that left and right stay within one row. For the code "50", the 5 has index 4:
        // one down to 3, one right to 4, accept. The 0 has index 10: two down, by way of 7,
        // accept. "OK" at 11 is then one to the right.
        auto go = [&](int to) {
            for (; from / 3 < to / 3; from += 3) tap(GUEST, {"ui_down"}, device);
            for (; from / 3 > to / 3; from -= 3) tap(GUEST, {"ui_up"}, device);
            for (; from < to; ++from) tap(GUEST, {"ui_right"}, device);
            for (; from > to; --from) tap(GUEST, {"ui_left"}, device);
            tap(GUEST, {"ui_accept"}, device);
        };
        // The digits 1 to 9 have the indices 0 to 8, while 0 sits in the middle of the last row.
        for (char digit : code) go(digit == '0' ? 10 : digit - '1');
        go(11); // the button "OK"
    }
    // Waits for a message over the title, and closes it. Nothing of the attempt to join may be left.
    std::string read(double patience = 3) {
        TitleMessagePopup* popup = nullptr;
        // Patience is counted in game time, one STEP per turn.
        for (; !popup && patience > 0; patience -= STEP) {
            step();
            std::this_thread::sleep_for(std::chrono::milliseconds(1)); // for the thread that looks up names
            at(GUEST);
            if (Node* stage = StageManager->currentStage)
                popup = stage->descendant<TitleMessagePopup>("TitleMessagePopup");
        }
        // Returned instead of failing, so the caller's comparison shows that no message came. The
        // checks below are skipped then.
        if (!popup) return "nothing";
        // Copied now, because the popup is closed before the text is returned.
        std::string text = popup->descendant<Label>("MessageLabel")->text();
        seconds(1);
        at(GUEST);
        CHECK(Network->isOfflineMode());
        CHECK(Network->clients.empty());
        CHECK(net().peers().empty());
        CHECK(Lobby->members.empty());
        CHECK(OnlineLobbies->joinCode.empty());
        tap(GUEST, {"ui_accept"}, 1);
        seconds(1.5);
        // After the message is closed some control must have the focus, or a player with a pad
        // would be stuck.
        CHECK(focus(GUEST) != "nothing");
        CHECK_FALSE(panel("TitleMessagePopup"));
        // Takes out the errors that the failed attempt left, so that they don't count against
        // later steps.
        at(GUEST).takeErrors();
        return text;
    }
    // Seconds on the guest's clock. It also enters the guest, which the loop that waits for the
    // hall relies on when it reads StageManager in the same condition.
    double clock() { return double(at(GUEST).milliseconds()) / 1000; }
};
} // namespace

TEST_CASE("the key that leads to the field for an address or a code writes nothing there") {
    Meeting friends;
    friends.openPanel();
    for (auto [button, field] : {std::pair("JoinButton", "Address"), {"JoinWithCode", "JoinCode"}}) {
        friends.panel()->descendant<Button>(button)->grabFocus();
        friends.seconds(0.2);
        friends.at(GUEST);
        // One press of the space bar arrives as key, text and release with no frame between them.
        // The key moves the focus into the field, and the text that follows must not be typed
        // there.
        input().push({.pressed = true, .key = Key(' '), .physical = Key(' ')});
        input().push({.kind = InputEvent::Kind::Text, .text = " "});
        input().push({.pressed = false, .key = Key(' '), .physical = Key(' ')});
        friends.seconds(0.3);
        CHECK(friends.panel()->descendant<TextField>(field)->text() == "");
    }
}

TEST_CASE("a player finds a distant friend's game by its code, with a gamepad alone") {
    Meeting friends({.delay = 0.05, .loss = 0.025});
    friends.toTitle(HOST_GAME);
    friends.tap(HOST_GAME, {"ui_accept", "ui_down", "ui_down", "ui_accept"}, 1);
    friends.tap(HOST_GAME, {"ui_accept"}, 1);
    friends.seconds(2);
    friends.tap(HOST_GAME, {"escape"}, 1);
    friends.seconds(0.3);
    friends.at(HOST_GAME);
    auto menu = tree().first<PauseMenu>("pauseMenu");
    REQUIRE(menu);
    auto shown = menu->descendant<Label>("JoinCode");
    REQUIRE(shown->isVisibleInTree());
    std::string code = shown->text();
    // The label shows the code with spaces, but the panel of digits has none.
    std::erase(code, ' ');
    REQUIRE(code.size() == 6);

    friends.toTitle(GUEST);
    double start = friends.clock();
    friends.tap(GUEST, {"ui_accept", "ui_down", "ui_down", "ui_down", "ui_accept"}, 1);
    friends.type(code, 1);
    // Waits up to 30 s although 20 s is the limit checked below, so that a slow connection still
    // reports the time it took.
    while (friends.clock() < start + 30 &&
           !(StageManager->isInLoadout() && !StageManager->isSwitchingStage()))
        friends.seconds(0.1);
    MESSAGE("in the friend's hall after ", friends.clock() - start, " s");
    CHECK(friends.clock() - start < 20);
    friends.at(HOST_GAME);
    CHECK(Network->clients.size() == 1);
}

TEST_CASE("a player who can't join reads why, and can go on") {
    Meeting friends;
    std::string code = friends.host();
    friends.openPanel();
    // Picks a wrong code even if the real one happens to be 111111.
    friends.type(code == "111111" ? "111112" : "111111");
    CHECK(friends.read() == "multiplayer.error.joincodefailed");
    CHECK(friends.panel()->descendant<TextField>("JoinCode")->text().size() == 6);
    CHECK(friends.focus(GUEST) == "JoinWithCode");

    // Opens the panel only if the last attempt didn't leave it open, and sets the code directly,
    // as typing by pad is covered above.
    auto joinByCode = [&] {
        if (!friends.panel()) friends.openPanel();
        friends.panel()->descendant<TextField>("JoinCode")->setText(code);
        friends.panel()->descendant<Button>("JoinWithCode")->press();
    };
    friends.at(HOST_GAME);
    // Seven more players fill the host's lobby. They are removed in reverse, with a second number
    // one above the device, from (7, 8) to (1, 2), so that the next attempt fails for its own
    // reason.
    for (int device = 1; device < 8; ++device) Lobby->simpleAdd(device);
    joinByCode();
    CHECK(friends.read() == "multiplayer.error.lobbyfull");
    friends.at(HOST_GAME);
    for (int device = 7; device > 0; --device) Lobby->remove(device, device + 1);

    friends.at(GUEST);
    // Set on the guest alone, so that it differs from the host. It is cleared afterwards, or the
    // later attempts would fail for this reason too.
    Network->activeMods = "anna-gold 1.0";
    joinByCode();
    CHECK(friends.read() == "multiplayer.error.modsmismatched");
    friends.at(GUEST);
    Network->activeMods.clear();

    friends.openPanel();
    friends.seconds(10); // until the next search
    friends.goTo("lobby_entry");
    friends.at(HOST_GAME);
    // The host leaves while the guest still has the focus on the entry, so the guest picks a game
    // that has just gone.
    Network->closeSession();
    friends.seconds(1);
    friends.tap(GUEST, {"ui_accept"}, 1);
    CHECK(friends.read() == "multiplayer.error.lobby.join");

    friends.at(GUEST);
    Discovery->typedAddress = "192.0.2.1"; // an address without a machine
    friends.openPanel();
    friends.tap(GUEST, {"ui_right", "ui_accept"}, 1);
    friends.seconds(1);
    friends.at(GUEST);
    CHECK(StageManager->isInLoading());
    friends.tap(GUEST, {"ui_cancel"}, 1); // the player stops waiting
    friends.seconds(3);
    REQUIRE(friends.panel());
    CHECK(friends.focus(GUEST) == "Address");
    CHECK(Network->isOfflineMode());

    auto address = friends.panel()->descendant<TextField>("Address");
    address->setText("");
    address->insert("no-such-machine.invalid");
    friends.tap(GUEST, {"ui_right", "ui_accept"}, 1);
    CHECK(friends.read() == "multiplayer.error.address"); // at once, not after the time for an answer
    REQUIRE(friends.panel());                             // the player can correct the address
    CHECK(friends.panel()->descendant<TextField>("Address")->text() == "no-such-machine.invalid");

    // Comes last, because joining by code needs this server. The longer patience of 7 s leaves
    // time for the attempt to give up.
    friends.server.reset();
    joinByCode();
    CHECK(friends.read(7) == "network.error.offline");
}

TEST_CASE("a player who can't host online reads why, and can still host in the local network") {
    Meeting friends;
    friends.server.reset();
    friends.toTitle(GUEST);
    friends.tap(GUEST, {"ui_accept", "ui_down", "ui_down", "ui_accept", "ui_accept"}, 1);
    CHECK(friends.read(7) == "network.error.offline");
    REQUIRE(friends.panel("HostSessionPanel"));
    // Opens the window again if the last attempt closed it, then picks the local network before it
    // starts.
    auto hostNearby = [&] {
        if (!friends.panel("HostSessionPanel"))
            friends.toTitle(GUEST), friends.tap(GUEST, {"ui_accept", "ui_down", "ui_down", "ui_accept"}, 1);
        friends.panel("HostSessionPanel")->descendant<Button>("LANButton")->press();
        friends.panel("HostSessionPanel")->descendant<Button>("StartButton")->press();
    };
    {
        // Holds the port that a host needs, so hosting must fail. The block ends its life, which
        // frees the port for the second attempt.
        Datagrams taken(NetworkService::ENET_LISTEN_PORT);
        hostNearby();
        CHECK(friends.read() == "multiplayer.error.lobby.host");
    }
    // This temporary object is gone at the end of the condition, so the test itself doesn't keep
    // the port.
    if (!Datagrams(NetworkService::ENET_LISTEN_PORT).isOpen()) return; // another test uses the port
    hostNearby();
    friends.seconds(2);
    friends.at(GUEST);
    CHECK(Network->multiplayerMode == ONLINE_ENET);
    CHECK(StageManager->isInLoadout());
}

TEST_CASE("a host who turns to the local network in time doesn't play online") {
    Meeting slow({.delay = 0.6});
    slow.toTitle(GUEST);
    slow.tap(GUEST, {"ui_accept", "ui_down", "ui_down", "ui_accept"});
    slow.seconds(1);
    // The turn to the local network comes 0.2 s after the start. With a delay of 0.6 on the line,
    // the online answer is still on its way then.
    for (auto button : {"CloudButton", "StartButton", "LANButton"}) {
        slow.at(GUEST);
        StageManager->currentStage->descendant<Button>(button)->press();
        slow.seconds(0.2);
    }
    // Leaves time for late answers, which must not turn the session into an online one.
    slow.seconds(6);
    slow.at(GUEST);
    CHECK(Network->multiplayerMode != ONLINE_CROSSPLAY);
}
