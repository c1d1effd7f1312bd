/*
 * Plays the animations of a sheet and signals their frames in order. advance spends the time of a
 * step frame by frame, turnPage goes on to the next frame, loops or ends, and tell sends
 * frameShown, with `told` guarding against repeats. Progress runs from 0 to 1 in a frame, or from
 * 1 to 0 at negative speed, so starts and ends depend on the direction. Signal handlers may change
 * the sprite, so state is settled before a signal is sent.
 */
#include "engine/render/AnimatedSprite.h"
#include "engine/scene/Program.h"

constexpr int MOST_FRAMES_IN_A_STEP = 1000; // another peer may send any speed

REGISTER(AnimatedSprite, c) {
    c.field("frames", &AnimatedSprite::frames, &AnimatedSprite::setFrames)
        .field("animation", &AnimatedSprite::animation, &AnimatedSprite::setAnimation)
        .field("frame", &AnimatedSprite::shownFrame, &AnimatedSprite::setFrame)
        .field("speed", &AnimatedSprite::speed, &AnimatedSprite::setSpeed)
        .field("playing", &AnimatedSprite::isPlaying, &AnimatedSprite::setPlaying);
}

// ---- choosing an animation ----

const Sheet::Animation* AnimatedSprite::current() const {
    // `number` is SIZE_MAX while no animation of this sheet is chosen, which the range check
    // covers.
    return sheet && number < sheet->animations.size() ? &sheet->animations[number] : nullptr;
}

// Chooses an animation. If the sheet lacks it, logs an error and changes nothing.
bool AnimatedSprite::choose(std::string_view wanted) {
    // Without a sheet the name is only kept; setFrames looks it up later.
    if (sheet) {
        auto found = sheet->animation(wanted);
        if (!found) {
            Program::current->log.error(treePath() + " has no animation " + std::string(wanted));
            return false;
        }
        number = size_t(found - sheet->animations.data());
    }
    name = wanted;
    return true;
}

void AnimatedSprite::setFrames(Shared<Sheet> frames) {
    sheet = std::move(frames);
    // The old index means nothing in the new sheet. If that lacks the animation, the name stays
    // but nothing is drawn.
    number = SIZE_MAX;
    if (!sheet || sheet->animations.empty()) return;
    choose(name.empty() ? sheet->animations[0].name : name);
    if (auto now = current()) shown = std::min(shown, now->count - 1);
}

int AnimatedSprite::frameCount(std::string_view wanted) const {
    auto found = wanted.empty() ? current() : sheet ? sheet->animation(wanted) : nullptr;
    return found ? found->count : 0;
}

std::vector<std::string> AnimatedSprite::animationNames() const {
    std::vector<std::string> names;
    if (sheet)
        for (auto& animation : sheet->animations) names.push_back(animation.name);
    return names;
}

// ---- playing ----

void AnimatedSprite::play(std::string_view wanted) {
    if (hasEnded() || (!wanted.empty() && wanted != name)) return restart(wanted);
    playing = true;
    tell();
}

void AnimatedSprite::restart(std::string_view wanted) {
    if (!wanted.empty() && wanted != name && !choose(wanted)) return;
    playing = true;
    toStart();
}

void AnimatedSprite::ensure(std::string_view wanted) {
    if (wanted != name) play(wanted);
}

void AnimatedSprite::stop() {
    // A sprite that was already paused keeps its progress.
    if (std::exchange(playing, false)) within = edge();
}

void AnimatedSprite::toStart() {
    // Backwards, an animation of 6 frames starts at 5. Without an animation the count is 0, and
    // the frame stays 0.
    shown = pace < 0 ? std::max(frameCount() - 1, 0) : 0;
    within = edge();
    told = false;
    tell();
}

bool AnimatedSprite::hasEnded() const {
    if (playing) return false;
    // Exact comparison works because turnPage sets the progress to exactly 0 or 1 at the end.
    return pace < 0 ? shown == 0 && within == 0 : shown == frameCount() - 1 && within == 1;
}

void AnimatedSprite::setAnimation(std::string_view wanted) {
    if (wanted != name && choose(wanted)) toStart();
}

void AnimatedSprite::setFrame(int frame) {
    auto now = current();
    frame = std::max(now ? std::min(frame, now->count - 1) : frame, 0);
    within = edge();
    // Setting the same frame again only rewinds it and sends no second signal.
    if (std::exchange(shown, frame) != frame) told = false;
    tell();
}

void AnimatedSprite::restore(const State& state) {
    if (state.animation != name && !choose(state.animation)) return;
    auto now = current();
    shown = std::max(now ? std::min(state.frame, now->count - 1) : state.frame, 0);
    setProgress(state.progress);
    pace = state.speed;
    playing = state.playing;
    told = true;
}

void AnimatedSprite::tell() {
    if (told || !isInTree()) return;
    // Set before sending, so that a handler which calls play or setFrame doesn't get the same
    // frame again. Outside the tree it stays false, and advance sends the signal later.
    told = true;
    frameShown(shown);
}

void AnimatedSprite::advance(double dt) {
    if (!playing || isDying()) return;
    tell();
    // Checked anew for each frame, as a handler may have stopped or freed the sprite. Time left
    // after the most frames is dropped.
    for (int passed = 0; playing && dt > 0 && passed < MOST_FRAMES_IN_A_STEP && !isDying(); ++passed) {
        auto now = current();
        double rate = now ? now->fps * pace : 0; // frames a second
        if (rate == 0) return;
        // At 10 frames a second and speed 2 the rate is 20; from progress 0.25, 0.75 / 20 = 0.0375
        // seconds are left.
        double left = (rate > 0 ? 1 - within : within) / std::abs(rate);
        // The tolerance keeps rounding from leaving a sliver of the frame for the next step.
        if (dt < left - 1e-9) {
            within += dt * rate;
            return;
        }
        dt -= left;
        turnPage(rate > 0 ? 1 : -1);
    }
}

void AnimatedSprite::turnPage(int way) {
    int count = frameCount(), next = shown + way;
    bool over = next < 0 || next >= count;
    if (over && !current()->loop) {
        // Settled before the signal, so that play in a handler sees an ended animation and
        // restarts it.
        playing = false;
        within = way > 0 ? 1 : 0;
        finished();
        return;
    }
    shown = over ? (way > 0 ? 0 : count - 1) : next;
    within = way > 0 ? 0 : 1;
    told = false;
    if (over) looped();
    if (!isDying()) tell(); // a handler may have freed the sprite
}

void AnimatedSprite::draw(Canvas& canvas) const {
    if (auto now = current()) show(canvas, sheet->texture, sheet->frameRect(now->first + shown));
}
