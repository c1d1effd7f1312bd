/*
 * Drives an AnimatedSprite through single game frames and checks which frames, loops and ends it
 * reports, and in which order. Stage gathers the signals in one string, which take() returns and
 * empties; pass() advances the game once and then takes. Whatever play() or restart() reports at
 * once must therefore be taken first, or it shows up in the next pass. The clips walk and hit run
 * at 10 frames a second, so 0.1 seconds is one frame.
 */
#include "engine/render/AnimatedSprite.h"
#include "tests/Game.h"
#include "tests/sprites/Record.h"

namespace {
// A sprite whose signals are noted: "walk0 walk1 looped walk0".
struct Stage {
    Game game;
    AnimatedSprite* sprite = game.root()->add(make<AnimatedSprite>());
    std::string told;

    Stage() {
        sprite->setFrames(
            sheetOf({{"walk", 0, 4, 10, true}, {"hit", 4, 3, 10, false}, {"one", 7, 1, 10, true}}));
        sprite->frameShown.connect(sprite,
                                   [this](int frame) { add(sprite->animation() + std::to_string(frame)); });
        sprite->looped.connect(sprite, [this] { add("looped"); });
        sprite->finished.connect(sprite, [this] { add("finished"); });
    }
    void add(const std::string& what) { told += told.empty() ? what : " " + what; }
    std::string take() { return std::exchange(told, {}); }
    std::string pass(double seconds) {
        game.frame(seconds);
        return take();
    }
};
} // namespace

TEST_CASE("an animation reports each frame that passes once and in order, however slow the picture") {
    Stage s;
    s.sprite->play("walk");
    CHECK(s.take() == "walk0");
    CHECK(s.pass(0.05) == "");
    CHECK(s.pass(0.05) == "walk1");
    // The clip stands at 0.1 seconds and goes on to 0.45. It passes 0.2, 0.3 and the loop at 0.4,
    // and is then halfway through frame 0, hence the progress of 0.5.
    CHECK(s.pass(0.35) == "walk2 walk3 looped walk0");
    CHECK(s.sprite->progress() == doctest::Approx(0.5));

    s.sprite->play("hit");
    CHECK(s.take() == "hit0");
    // The clip ends after 0.3 seconds; the remaining time is dropped and the name stays.
    CHECK(s.pass(1) == "hit1 hit2 finished");
    CHECK_FALSE(s.sprite->isPlaying());
    CHECK(s.sprite->animation() == "hit");
    CHECK(s.pass(1) == "");

    // At the animation's own speed, the screen always shows the frame that is due.
    s.sprite->restart("walk");
    s.take();
    for (int i = 0; i < 60; ++i) {
        s.game.frame(STEP);
        // A frame lasts six steps: i = 5 gives 6 / 6 = 1, and i = 23 gives 24 / 6 % 4 = 0, the
        // first frame again.
        CHECK(s.sprite->shownFrame() == (i + 1) / 6 % 4);
    }
}

TEST_CASE("playing an animation continues it after a pause, and restarts it after its end") {
    struct Case {
        const char* what;
        std::function<void(AnimatedSprite&)> before;
        std::string told;
        int frame;
    };
    // An empty told means that play() went on without reporting the current frame anew. Advancing
    // by 0.15 leads into frame 1.
    const Case cases[] = {
        {"another animation runs", [](auto& s) { s.play("walk"), s.setFrame(2); }, "hit0", 0},
        {"the animation runs", [](auto& s) { s.play("hit"), s.setFrame(1); }, "", 1},
        {"the animation has ended", [](auto& s) { s.play("hit"), s.advance(1); }, "hit0", 0},
        {"the animation was paused", [](auto& s) { s.play("hit"), s.advance(0.15), s.pause(); }, "", 1},
        {"the animation was stopped", [](auto& s) { s.play("hit"), s.advance(0.15), s.stop(); }, "", 1},
        {"only a frame was set", [](auto& s) { s.setAnimation("hit"), s.setFrame(2); }, "", 2},
    };
    for (auto& c : cases) {
        CAPTURE(c.what);
        Stage s;
        c.before(*s.sprite);
        // Drops what the preparation reported, so that told covers play() alone.
        s.take();
        s.sprite->play("hit");
        CHECK(s.take() == c.told);
        CHECK(s.sprite->shownFrame() == c.frame);
        CHECK(s.sprite->isPlaying());

        s.sprite->restart("hit");
        CHECK(s.take() == "hit0");
        s.sprite->advance(1);
        s.take();
        s.sprite->ensure("hit"); // a clip that has ended isn't started again
        CHECK_FALSE(s.sprite->isPlaying());
    }
}

TEST_CASE("a listener of an animation may start another one or free the sprite") {
    Stage s;
    s.sprite->finished.connect(s.sprite, [&] { s.sprite->play("walk"); });
    s.sprite->play("hit");
    s.take();
    // The clip hit uses 0.3 of the 0.42 seconds. The other 0.12 show walk0, then walk1, and leave
    // 0.02 for the next pass.
    CHECK(s.pass(0.42) == "hit1 hit2 finished walk0 walk1"); // the rest of the time counts for the new clip
    s.sprite->looped.connect(s.sprite, [&] { s.sprite->restart("walk"); });
    CHECK(s.pass(0.3) == "walk2 walk3 looped walk0"); // the first frame is reported only once

    s.sprite->frameShown.connect(s.sprite, [&](int frame) {
        // Frees the sprite in the middle of a long advance, after which nothing more may be
        // reported.
        if (frame == 2) s.sprite->free(); // as when a monster dies by its own attack
    });
    CHECK(s.pass(2) == "walk1 walk2");
}

TEST_CASE("an animation can stand still, run slower or run backwards") {
    Stage s;
    s.sprite->play("hit");
    s.take();
    s.sprite->setSpeed(0);
    CHECK(s.pass(9) == "");
    s.sprite->setSpeed(0.5);
    // At half speed, 0.2 seconds count as 0.1, exactly one frame.
    CHECK(s.pass(0.2) == "hit1");
    s.sprite->setSpeed(-1);
    // The clip had just entered hit1, so the smallest step back leads to hit0.
    CHECK(s.pass(0.01) == "hit0");
    CHECK(s.pass(0.2) == "finished");
    // Played backwards, a clip that has ended starts again from its last frame.
    s.sprite->play("hit");
    CHECK(s.take() == "hit2");
    s.sprite->play("walk");
    CHECK(s.pass(0.4) == "walk3 walk2 walk1 walk0 looped walk3");
}

TEST_CASE("a restored animation reports no frame until the next one") {
    Stage s;
    // Frame 1 is half over. The other half takes 0.05 seconds, or 0.025 at speed 2, so 0.01 isn't
    // enough and 0.01 + 0.02 is.
    s.sprite->restore({"hit", 1, 0.5, 2, true});
    CHECK(s.sprite->speed() == 2);
    CHECK(s.pass(0.01) == "");
    CHECK(s.pass(0.02) == "hit2");

    auto state = s.sprite->state();
    // a clip that has ended, with a frame that this sheet doesn't have
    s.sprite->restore({"hit", 99, 1, 1, false});
    // Frame 99 is limited to the last frame of the clip.
    CHECK(s.sprite->shownFrame() == 2);
    s.sprite->play();
    CHECK(s.take() == "hit0");
    s.sprite->restore(state);
    CHECK(s.sprite->state().frame == 2);

    s.sprite->restore({"fly", 1, 0, 1, true});
    s.sprite->play("fly");
    CHECK(s.sprite->animation() == "hit");
    // One error each for restore() and play() with the unknown name; the sprite keeps its old
    // clip.
    CHECK(s.game.takeErrors().size() == 2);
    CHECK(s.take() == "");
}

TEST_CASE("an animation goes on at the same frame when its sprite gets another sheet") {
    Stage s;
    s.sprite->play("walk");
    s.sprite->setFrame(3);
    s.take();
    // The clip walk now begins at sheet frame 1, so its frame 3 is sheet frame 4. With four
    // columns that is the start of the second row, at 8 / 32 = 0.25 of the height.
    s.sprite->setFrames(sheetOf({{"hit", 0, 1}, {"walk", 1, 4}}));
    Record canvas;
    s.sprite->draw(canvas);
    REQUIRE(canvas.quads.size() == 1);
    CHECK(canvas.quads[0].uv == Rect(0, 0.25, 0.25, 0.25)); // the fifth frame
    CHECK(s.pass(0.1) == "looped walk0");
    CHECK(s.sprite->animationNames() == std::vector<std::string>{"hit", "walk"});
    CHECK(s.sprite->frameCount("walk") == 4);
    CHECK(s.sprite->frameCount("fly") == 0);
}

TEST_CASE("an animation that a scene starts reports its first frame with the first picture") {
    Stage s;
    auto made = make<AnimatedSprite>();
    // Sets the field directly, without a call to play() that would report a frame before anyone
    // listens.
    setField(*made, "playing", true);
    made->setFrames(s.sprite->frames());
    s.game.root()->add(made);
    std::vector<int> frames;
    made->frameShown.connect(made, [&](int frame) { frames.push_back(frame); });
    s.game.frame(0.1);
    CHECK(frames == std::vector<int>{0, 1});
    // No clip was named, so the sprite took the first one of the sheet.
    CHECK(made->animation() == "walk");
}
