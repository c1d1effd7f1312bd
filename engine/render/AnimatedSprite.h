// A sprite that plays the animations of a painted sheet. Hits, steps and deaths hang on its signals, so
// every frame that passes is told, in order, also when a slow picture skips several.
//   Sprite2D: { class: AnimatedSprite, frames: content/monster/walker/walker, animation: walk }
//
//   sprite->frameShown.connect(this, &Walker::onFrame); // void onFrame(int frame)
//   sprite->play("attack");
#pragma once
#include "engine/render/AnySprite.h"
#include "engine/render/Sheet.h"

class AnimatedSprite : public AnySprite {
    NODE(AnimatedSprite, AnySprite)
public:
    // Another animation starts at its first frame, and so does one that has ended. The one that runs goes
    // on untouched; one that stands still goes on from where it stands. Without a name: the present one.
    void play(std::string_view name = {});
    void restart(std::string_view name = {}); // from the first frame in any case
    void ensure(std::string_view name);       // leaves the present one as it is, ended or not
    void stop();                              // stands still at the start of its frame
    void pause() { playing = false; }         // in the middle of it
    bool isPlaying() const { return playing; }

    // Each frame once whenever it comes up: while playing, at the start, and when code sets it. Handlers
    // may play, stop, free; what they start takes the rest of the time.
    Signal<int> frameShown;
    Signal<> looped, finished; // behind the last frame, as the animation wants it

    const std::string& animation() const { return name; } // stays after the end
    void setAnimation(std::string_view name);             // from its first frame, playing or still as before
    int shownFrame() const { return shown; }
    void setFrame(int frame); // from its start
    double progress() const { return within; }
    void setProgress(double share) { within = clamp(share, 0, 1); } // within the frame
    double speed() const { return pace; }
    void setSpeed(double speed) { pace = speed; } // 0 holds; below 0 backwards, then the last frame is first

    struct State {
        std::string animation;
        int frame = 0;
        double progress = 0, speed = 1;
        bool playing = false;
    };
    State state() const { return {name, shown, within, pace, playing}; }
    void restore(const State& state); // tells nothing: the frame it shows had its effect elsewhere

    const Shared<Sheet>& frames() const { return sheet; }
    void setFrames(Shared<Sheet> sheet); // the animation and its frame stay
    bool hasAnimation(std::string_view name) const { return sheet && sheet->animation(name); }
    int frameCount(std::string_view name = {}) const; // 0 if it has no such animation
    std::vector<std::string> animationNames() const;  // in the order of their recipe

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
    double edge() const { return pace < 0 ? 1 : 0; } // where a frame begins
    void setPlaying(bool plays) { playing = plays; }

    Shared<Sheet> sheet;
    std::string name;
    size_t number = SIZE_MAX; // of the animation in the sheet
    int shown = 0;
    double within = 0, pace = 1;
    bool playing = false;
    bool told = false; // the present frame; outside the tree nobody sees it
};
