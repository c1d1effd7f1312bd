/*
 * Shows worms that fade in one after the other and then idle. `play` sends one off, and from then
 * on each finished turn starts the turn of another worm through `turnOver`, until `playing` is
 * cleared. The dice make the choices, and their state is saved with the overlay.
 */
#include "content/gadgets/extractor/WormOverlay.h"
#include "engine/render/AnimatedSprite.h"
#include "engine/scene/Tween.h"
#include "systems/data/Data.h"
#include "systems/style/Style.h"

REGISTER(WormOverlay, c) {}

static constexpr double FADE_SECONDS = 0.15;

// The lower limit of 0.1 keeps the divisions by the pace finite.
double WormOverlay::pace() const {
    return std::max(0.1, Data->ofOr(teamId, ".extractor.wormanimationspeed", 1).real());
}

// Removes one of the five worms, chosen at random. The others appear one after the other.
void WormOverlay::onReady() {
    Style->init(this);
    dice.setSeed(uint64_t(s));
    for (auto& node : children()) worms.push_back(as<AnimatedSprite>(node.get()));
    auto absent = worms.begin() + dice.whole(0, int(worms.size()) - 1);
    (*absent)->free();
    // Slots are counted after the removal, so those left play pos1 to pos4, whichever worm went.
    worms.erase(absent);
    double delay = 0;
    for (size_t slot = 0; slot < worms.size(); ++slot) {
        AnimatedSprite* worm = worms[slot];
        worm->flipX = dice.chance(0.5);
        worm->setOpacity(0);
        worm->setSpeed(pace());
        perform(slot, "idle");
        worm->finished.connect(this, &WormOverlay::turnOver, slot);
        delay += dice.real(0.01, 1) / pace();
        worm->tween().wait(delay).to(worm, "opacity", 1, FADE_SECONDS / pace());
    }
}

void WormOverlay::perform(size_t slot, std::string_view turn) {
    worms[slot]->restart("pos" + std::to_string(slot + 1) + "_" + std::string(turn));
}
void WormOverlay::play() {
    playing = true;
    perform(size_t(dice.whole(0, int(worms.size()) - 1)), "pass");
}
void WormOverlay::turnOver(size_t slot) {
    perform(slot, "idle");
    if (!playing) return;
    // The step of at least 1 never leads back to the same worm: from slot 3 of 4, a step of 2
    // gives slot 1.
    size_t other = (slot + size_t(dice.whole(1, int(worms.size()) - 1))) % worms.size();
    perform(other, dice.chance(0.5) ? "pass" : "peek");
}

void WormOverlay::removeFromTile() {
    playing = false;
    // The worms share one tween here, so `free` waits for the last to fade.
    Tween& leaving = tween();
    for (AnimatedSprite* worm : worms)
        leaving.wait(dice.real(0.2, 2) / pace()).to(worm, "opacity", 0, FADE_SECONDS / pace());
    leaving.call([this] { free(); });
}

void WormOverlay::keep(SaveRecord& save) {
    auto state = int64_t(dice.state());
    save("dice", state)("playing", playing);
    if (!save.isReading()) return;
    dice.setState(uint64_t(state));
    if (playing) play();
}
