// A sprite that plays the animations of a sheet. Hits, footsteps and deaths depend on its signals, so it
// signals each frame in order, even those that a slow computer never draws.
//   Sprite2D: { class: AnimatedSprite, frames: content/monster/walker/walker, animation: walk }
//
//   sprite->frameShown.connect(this, &Drillbot::showFrame); // void showFrame(int frame)
//   sprite->play("attack");
#pragma once
#include "engine/render/AnySprite.h"
#include "engine/render/Sheet.h"

class AnimatedSprite : public AnySprite {
    NODE(AnimatedSprite, AnySprite)
public:
    // Starts another animation, or one that has ended, at its first frame. The present one isn't restarted;
    // if it was stopped or paused, it goes on from there. Without a name: plays the present one.
    void play(std::string_view name = {});
    void restart(std::string_view name = {}); // always starts at the first frame
    // Plays an animation. Does nothing if it is already the present one, even if that has ended.
    void ensure(std::string_view name);
    void stop();                      // halts at the start of the present frame
    void pause() { playing = false; } // halts in the middle of the frame
    bool isPlaying() const { return playing; }

    // Sent once for each frame that begins: while playing, at the start, and by setFrame. Handlers may play,
    // stop or free the sprite.
    Signal<int> frameShown;
    // One of them is sent after the last frame: `looped` if the animation loops, else `finished`.
    Signal<> looped, finished;

    const std::string& animation() const { return name; } // kept after the animation has ended
    void setAnimation(std::string_view name); // goes to its first frame; doesn't start or stop playing
    int shownFrame() const { return shown; }
    void setFrame(int frame); // goes to the start of the given frame
    double progress() const { return within; }
    void setProgress(double share) { within = clamp(share, 0, 1); } // share of the frame's time
    double speed() const { return pace; }
    void setSpeed(double speed) { pace = speed; } // below 0 plays backwards, from the last frame to the first

    struct State {
        std::string animation;
        int frame = 0;
        double progress = 0, speed = 1;
        bool playing = false;
    };
    State state() const { return {name, shown, within, pace, playing}; }
    void restore(const State& state); // sends no signals: the frame has already had its effect

    const Shared<Sheet>& frames() const { return sheet; }
    void setFrames(Shared<Sheet> sheet); // keeps animation and frame
    bool hasAnimation(std::string_view name) const { return sheet && sheet->animation(name); }
    int frameCount(std::string_view name = {}) const; // 0 if it has no such animation
    std::vector<std::string> animationNames() const;  // names in the order of the sheet

    Vec2 size() const override { return sheet ? Vec2(sheet->frameSize) : Vec2(); }
    void draw(Canvas& canvas) const override;
    void advance(double dt) override;

private:
    const Sheet::Animation* current() const;
    bool choose(std::string_view name);
    void toStart();
    void turnPage(int way);
    void tell();
    bool hasEnded() const;
    double edge() const { return pace < 0 ? 1 : 0; } // the progress at which a frame begins
    void setPlaying(bool plays) { playing = plays; }

    Shared<Sheet> sheet;
    std::string name;
    size_t number = SIZE_MAX; // index of the animation in the sheet
    int shown = 0;
    double within = 0, pace = 1;
    bool playing = false;
    bool told = false; // whether frameShown was sent for this frame; it waits until the sprite is in the tree
};
