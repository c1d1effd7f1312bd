/*
 * Plays two clips on a Door and compares its fields and the calls that it has heard with the
 * clips' times. The first clip moves and fades the door and calls its operations; the second is
 * queued behind it and loops. Time passes only through game.frame().
 */
#include "engine/scene/Timeline.h"
#include "engine/scene/Node2D.h"
#include "tests/Game.h"

namespace {
struct Door : Node2D {
    NODE(Door, Node2D)
public:
    std::vector<std::string> heard;
    void open() { heard.push_back("open"); }
    void shut() { heard.push_back("shut"); }
};
REGISTER(Door, c) { c.operation("open", &Door::open).operation("shut", &Door::shut); }
} // namespace

TEST_CASE("clips set fields and call operations at their times, one after the other") {
    tests::Game game;
    auto room = game.root()->add(make<Node2D>());
    auto door = room->add(make<Door>());
    door->setName("Door");
    auto timeline = make<Timeline>();
    timeline->clips = Shared(Timeline::Clips::fromValue(
        Dict{{"open", Dict{{"fields", Dict{{"Door.position", Dict{{0, List{0, 0}}, {0.5, List{10, 0}}}},
                                           {"Door.tint:a", Dict{{0, 1}, {1, 0}}}}},
                           {"calls", Dict{{0, List{"Door.open"}}, {0.5, List{"Door.shut"}}}}}},
             {"again", Dict{{"length", 0.5}, {"loop", true}, {"calls", Dict{{0.25, List{"Door.open"}}}}}}}));
    room->add(timeline);
    std::string ended;
    timeline->finished.connect(room, [&](std::string clip) { ended = clip; });

    timeline->play("open");
    timeline->queue("again");
    // A call at time 0 is made by play() itself, before any frame.
    CHECK(door->heard == std::vector<std::string>{"open"});
    game.frame(0.25);
    // After 0.25 s the move from 0 to 10 in 0.5 s is halfway, and the fade over 1 s has lost a
    // quarter.
    CHECK(nearly(door->position().x, 5));
    CHECK(nearly(door->opacity(), 0.75));
    game.frame(0.75);
    CHECK(door->opacity() == 0);
    CHECK(door->heard.size() == 2);
    CHECK(ended == "open");
    // The loop lasts 0.5 s and calls at 0.25, so 1.25 s contain calls at 0.25, 0.75 and 1.25: two
    // heard before and three now.
    game.frame(0.25 + 0.5 + 0.5); // one slow frame, in which "open" is called three times
    CHECK(door->heard.size() == 5);
    CHECK(timeline->current() == "again");
}
