// Plays a film whose frames are in one sheet. The game's own films are scenes: see content/tutorials/Film.h.
//   Video: { class: ClipPlayer, film: content/monster/walker/walker, autoplay: true }
#pragma once
#include "engine/render/AnySprite.h"
#include "engine/render/Sheet.h"

class ClipPlayer : public AnySprite {
    NODE(ClipPlayer, AnySprite)
public:
    Shared<Sheet> film; // the sheet whose first animation is played
    bool autoplay = false;
    bool loop = false; // `finished` is sent after each round

    void play(); // starts at the beginning
    void stop(); // goes back to the beginning
    void setPaused(bool paused) { held = paused; }
    bool isPaused() const { return held; }
    bool isPlaying() const { return running && !held; }
    double position() const { return time; } // seconds
    double length() const;
    Signal<> finished;

    Vec2 size() const override { return film ? Vec2(film->frameSize) : Vec2(); }
    void draw(Canvas& canvas) const override;
    void onReady() override;
    void advance(double dt) override;

private:
    const Sheet::Animation* reel() const {
        return film && !film->animations.empty() ? &film->animations[0] : nullptr;
    }
    double time = 0; // seconds from the start
    bool running = false, held = false;
};
