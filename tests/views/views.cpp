// One screen for several players: the place of each view, what it shows, and whose keys it gets.
#include "engine/audio/Mixer.h"
#include "engine/render/Window.h"
#include "engine/ui/Button.h"
#include "engine/ui/Surface.h"
#include "game/stage/Stage.h"
#include "gui/platform/gamertag/GamerTagLabel.h"
#include "gui/platform/gamertag/TarrowTag.h"
#include "systems/style/Style.h"
#include "tests/views/Screen.h"

namespace {
// The place is in coordinates of the whole screen, so views can be compared with each other.
Rect placeOf(ViewportContainer* view) { return {view->globalPosition(), view->size()}; }
Colour frameOf(ViewportContainer* view) {
    return view->child<Control>("ViewportBorder")->look("panel").box()->borderColour;
}
// The counter is shared with the button's handler, which keeps it alive. The reference returned is
// therefore good only as long as the button and its connection exist. The button takes the focus,
// so that ui_accept reaches it.
int& presses(Node* parent) { // counts the presses of a new button in this view
    auto button = parent->add(make<Button>());
    button->setSize({200, 100});
    auto count = std::make_shared<int>(0);
    button->pressed.connect(button, [count] { ++*count; });
    button->grabFocus();
    return *count;
}

// Stands for whatever listens in the stage behind the interface. It counts presses but not
// releases, and returns false so that others can hear the event too.
struct Miner : InputProcessor {
    NODE(Miner, InputProcessor)
public:
    int heard = 0;
    bool buttonEvent(const InputEvent& event) override { return heard += event.pressed, false; }
};
REGISTER(Miner, c) {}
} // namespace

TEST_CASE("the screen is divided by the number of players") {
    struct Case {
        int players;
        std::vector<Rect> places;
        // A shared view is drawn smaller, so it has more units than pixels. With two players 960
        // pixels are 1097 units, a scale of 0.875, and 1080 pixels are 1234 units. With five the
        // scale is about 0.583: 640 pixels are again 1097 units, and 540 are 925.
        Vec2 units; // size of the first view, in its own units
    };
    // The upper row is filled first, and the lower row shares the full width. So the third of
    // three players has 1920 pixels, and the last two of five have 960 each, while the three above
    // have 640.
    const Case cases[] = {
        {1, {{0, 0, 1920, 1080}}, {1920, 1080}},
        {2, {{0, 0, 960, 1080}, {960, 0, 960, 1080}}, {1097, 1234}},
        {3, {{0, 0, 960, 540}, {960, 0, 960, 540}, {0, 540, 1920, 540}}, {1097, 617}},
        {4, {{0, 0, 960, 540}, {960, 0, 960, 540}, {0, 540, 960, 540}, {960, 540, 960, 540}}, {1097, 617}},
        {5,
         {{0, 0, 640, 540},
          {640, 0, 640, 540},
          {1280, 0, 640, 540},
          {0, 540, 960, 540},
          {960, 540, 960, 540}},
         {1097, 925}},
    };
    for (auto& c : cases) {
        Screen screen(c.players);
        INFO(c.players);
        // The comparison with 1 comes first: a split screen is expected exactly when there is more
        // than one player.
        CHECK(Tarrows->isSplitScreen == c.players > 1);
        for (int i = 0; i < c.players; ++i) CHECK(placeOf(screen.view(i + 1)) == c.places[size_t(i)]);
        CHECK(screen.view(1)->viewport->logicalSize() == c.units);
        CHECK(screen.view(1)->getUISubViewport()->logicalSize() == c.units);
    }
}

TEST_CASE("the views of a hidden stage have the right size once the stage shows again") {
    Screen screen(2);
    // The options change while the views are hidden, and that must not leave them with a wrong
    // size.
    screen.views->hide();
    Data->localEvent("options.changed");
    screen.steps(2);
    screen.views->show();
    CHECK(screen.view(1)->viewport->logicalSize() == Vec2(1097, 1234));
    CHECK(screen.view(2)->viewport->logicalSize() == Vec2(1097, 1234));
}

TEST_CASE("a wide window shows more of the world, and half the resolution doesn't show less") {
    Screen screen;
    // The height stays at 1080 units, and the extra width shows more of the world.
    screen.room<Window>().setSize({2560, 1080});
    // Half resolution halves the pixels of the world, 2560 x 1080 to 1280 x 540, but not its
    // units. The interface keeps all its pixels.
    Options->renderHalfRes = true;
    Data->localEvent("options.changed");
    screen.steps(2);
    CHECK(screen.view(1)->viewport->logicalSize() == Vec2(2560, 1080));
    CHECK(screen.view(1)->viewport->size() == Vec2i(1280, 540));
    CHECK(screen.view(1)->getUISubViewport()->size() == Vec2i(2560, 1080));
}

TEST_CASE("each player sees their own backdrop, darkness and marks") {
    Screen screen(2);
    screen.tarrow(1)->setPosition({0, 1000}), screen.tarrow(2)->setPosition({0, 2000});
    screen.steps(2);
    CHECK(screen.view(1)->getVignette()->darkness() == doctest::Approx(0.35));
    CHECK(screen.view(2)->getVignette()->darkness() == doctest::Approx(0.7));

    // All players hear echoes while one of them is in deep darkness.
    auto echoes = [] { return mixer().bus("Sounds").effects[1].on; };
    CHECK(!echoes());
    // With the higher limit the second Tarrow, at depth 2000, is in darkness deep enough for
    // echoes. The first one at 1000 isn't: the echoes end as soon as the second rises to 600.
    Data->apply("world.vignetteMaxAlpha", 0.9);
    screen.steps(1);
    CHECK(echoes());
    screen.tarrow(2)->setPosition({0, 600});
    screen.steps(1);
    CHECK(!echoes());

    auto mark = make<Node2D>();
    screen.views->addElement(mark);
    screen.views->hideForAllLocalPlayersExcept({screen.tarrow(2)}, mark);
    // An item is seen in a view if the two share at least one bit.
    auto seenBy = [&](int player, Node2D* item) {
        return bool(item->viewBits() & screen.view(player)->viewport->viewBits);
    };
    auto backdrop = [&](int player) {
        return screen.view(player)->viewport->child<ParallaxBG>("ParallaxBackgroundteam1");
    };
    CHECK(!seenBy(1, mark));
    CHECK(seenBy(2, mark));
    // Each backdrop must be seen by its own player and not by the other, so all four pairs are
    // tried.
    for (int player : {1, 2})
        for (int other : {1, 2}) CHECK(seenBy(player, backdrop(other)) == (player == other));
}

TEST_CASE("darkness grows with depth") {
    Screen screen;
    auto vignette = screen.view(1)->getVignette();
    // The darkness doesn't grow evenly. Depth 750 is halfway between 500 and 1000, but has only a
    // sixteenth of the 0.35 reached at 1000. From 1500 on it stays at 0.7.
    for (auto [depth, darkness] :
         {std::pair(400.0, 0.0), {500, 0.0}, {750, 0.021875}, {1000, 0.35}, {1500, 0.7}, {3000, 0.7}}) {
        screen.tarrow(1)->setPosition({0, depth});
        screen.steps(1);
        INFO(depth);
        CHECK(vignette->darkness() == doctest::Approx(darkness));
        // At exactly 500 the vignette is visible already, though its darkness is still 0.
        CHECK(vignette->isVisible() == depth >= 500);
    }
    Data->apply("game.over", "lost");
    screen.steps(1);
    CHECK(!vignette->isVisible());
    // A forced vignette shows even after the game is over, which hid it a moment before.
    vignette->forceShow();
    screen.steps(1);
    CHECK(vignette->isVisible());
}

TEST_CASE("players come and leave: the first has the view that holds the world") {
    Screen screen;
    screen.leave(screen.tarrow(1));
    screen.steps(1);
    // With nobody else there, player 2 gets the first view, the one with the original viewport.
    screen.join(2, 1);
    ViewportContainer* original = screen.view(2);
    screen.tarrow(2)->colorId = "color1";
    CHECK(original->viewport == screen.views->originalViewport);
    screen.join(1, 0); // the player with the keyboard has the first view
    screen.join(3, 2);
    screen.steps(2);
    // The view with the world passes to player 1, and player 2 moves to a view on the right.
    CHECK(screen.view(1) == original);
    CHECK(placeOf(screen.view(2)).position == Vec2(960, 0));

    // Keys must follow the player into the new view, so device 1 has to press a button there.
    int& pressed = presses(screen.view(2)->getUISubViewport());
    screen.tap("ui_accept", 1);
    screen.steps(2);
    CHECK(pressed == 1);

    // Now the way back: player 2 takes over the original view, and with it the camera, the frame's
    // colour and the keys.
    screen.leave(screen.tarrow(1));
    screen.steps(2);
    CHECK(screen.view(2) == original);
    CHECK(original->camera->target == screen.tarrow(2));
    // green, the colour of the player who has this view now
    CHECK(frameOf(original) == Style->getColor({17, 2}));
    screen.tarrow(2)->colorId = "color2"; // as when a player changes colour in the hall
    screen.steps(1);
    CHECK(frameOf(original) == Style->getColor({23, 2}));
    CHECK(placeOf(screen.view(3)) == Rect(960, 0, 960, 1080));
    // The world lives in the original view, so it would be gone if that view were removed along
    // with its player.
    CHECK(screen.world->isInTree());
    // A new button is needed, since the first one was put into the view that player 2 had before.
    int& again = presses(original->getUISubViewport());
    screen.tap("ui_accept", 1);
    screen.steps(2);
    CHECK(again == 1);

    screen.leave(screen.tarrow(3));
    screen.steps(2);
    CHECK(!Tarrows->isSplitScreen);
    CHECK(placeOf(original) == Rect(0, 0, 1920, 1080));
}

TEST_CASE("a press goes to the button in its player's view, and to nobody else") {
    Screen screen(2);
    // The miner listens in a stage to device 1, the same device that steers the second view.
    // Button and miner therefore compete for one press.
    auto stage = screen.root()->add(make<Stage>());
    auto miner = make<Miner>();
    miner->deviceId = 1;
    miner->integrate(stage);
    screen.steps(1);
    // Both buttons have the focus at once, each in its own view.
    int &first = presses(screen.view(1)->getUISubViewport()),
        &second = presses(screen.view(2)->getUISubViewport());
    screen.tap("ui_accept", 1);
    screen.steps(2);
    CHECK(first == 0);
    CHECK(second == 1);
    CHECK(miner->heard == 0); // the Tarrow must not dig as well

    auto click = [&](Vec2 at) {
        for (bool down : {true, false})
            input().push({.kind = InputEvent::Kind::MouseButton,
                          .pressed = down,
                          .button = MOUSE_LEFT,
                          .position = at});
        screen.steps(2);
    };
    click({100, 50}); // both views have a button there, but the mouse belongs to the first player
    // This is 140 pixels into the second view, and the button there is 200 units or 175 pixels
    // wide. So the click is on the button, and yet it must not count.
    click({1100, 50});
    CHECK(first == 1);
    CHECK(second == 1);
    // Without a focused button nothing in the view takes the press, and it goes through to the
    // miner. Its release isn't counted, so one tap makes 1.
    Surface::of(screen.view(2)->getUISubViewport()).focused()->releaseFocus();
    screen.tap("ui_accept", 1);
    screen.steps(2);
    CHECK(miner->heard == 1);
}

TEST_CASE("during a teleport the camera flies behind a cover, and then follows the Tarrow as before") {
    Screen screen;
    auto tarrow = screen.tarrow(1);
    tarrow->setPosition({0, 1000});
    // Gives the camera time to come to rest at the Tarrow before the teleport.
    screen.seconds(10);
    auto camera = as<TarrowCamera>(screen.views->getPlayerCam("player1"));
    screen.views->startTeleportAnimation(tarrow, 0.5, {0, 1000}, {0, 400}, 0.2);
    // The test moves the Tarrow itself, just after the animation has begun.
    tarrow->setPosition({0, 400});
    // The cover is looked at while it is leaving but still visible. After another 0.8 seconds it
    // must be gone.
    screen.seconds(0.7);
    auto cover = screen.view(1)->descendant<Drawn>("TeleportScreenSpaceEffect");
    CHECK(cover->isVisibleInTree());
    CHECK(cover->getDynamicField("speed") == Value(-1)); // the cover moves up
    screen.seconds(0.8);
    CHECK(!cover->isVisibleInTree());
    CHECK(camera->position().distanceTo({0, 400}) < 20);
    // The teleport must not leave its mark on the camera's zoom speed either.
    CHECK(camera->zoomSpeed == 2);
}

TEST_CASE("small texts can be read in every view: capitals of 9 pixels of 720, or of 7 in four views") {
    // About 0.527, so a line of 17 pixels has capitals of 8.96 pixels, just enough for the limit
    // of 8.9.
    constexpr double CAPITAL = 0.72 / 1.366; // height of a capital letter, as a share of the line's
    for (int players : {1, 2, 4}) {
        Screen screen(players);
        auto canvas = screen.view(1)->getPlayerUICanvas();
        auto label = make<Label>();
        label->setLook("font", Value("gui/fontsettings/SmallFontSettings"));
        label->setText("Small print");
        canvas->addPopup(label);
        screen.steps(2);
        auto& view = View::of(label);
        // Turns units of the label into pixels of a screen 720 high. If the main view is 1080
        // high, the last factor is 2/3.
        double shrunk = double(canvas->scale().y * view.screenScale().y) * 720 / View::main().size().y;
        CAPTURE(players);
        // The limits are 0.1 below the 9 and 7 pixels wanted, to leave room for rounding.
        CHECK(label->size().y * CAPITAL * shrunk >= (players < 4 ? 8.9 : 6.9));
    }
}

TEST_CASE("a player in a colour that is taken has a number, and names are hidden from players close by") {
    Screen screen(3);
    for (int player : {1, 2, 3}) {
        auto name = make<GamerTagLabel>();
        name->setName("NameLabel");
        screen.tarrow(player)->add(name);
        // Players 1 and 3 share a colour. Only the later one gets a number, and player 2, who is
        // alone in a colour, needs none.
        screen.tarrow(player)->colorId = player == 2 ? "color1" : "color0";
        // Players 1 and 2 stand on the same spot, and player 3 stands 300 to the side.
        screen.tarrow(player)->setPosition({player == 3 ? 300.0 : 0.0, 100});
    }
    screen.steps(2);
    // A hidden tag counts as no number, whatever text it still holds.
    auto numberOf = [&](int player) {
        auto tag = screen.tarrow(player)->descendant<TarrowTag>("TarrowTag");
        return tag->isVisible() ? tag->text() : "";
    };
    CHECK(numberOf(1) == "");
    CHECK(numberOf(2) == "");
    CHECK(numberOf(3) == "3");
    auto isRead = [&](int player, int reader) {
        auto bits = screen.tarrow(player)->descendant<GamerTagLabel>("NameLabel")->viewBits();
        // The shift comes before the "and": the reader's layer number becomes a single bit, which
        // is then looked for in the name's bits.
        return bool(bits & 1u << ViewportContainer::layerBitOf(screen.tarrow(reader)));
    };
    CHECK_FALSE(isRead(1, 1));
    CHECK_FALSE(isRead(1, 2)); // a player who stands beside the other one needs no name
    CHECK(isRead(1, 3));
    CHECK(isRead(3, 1));
}
