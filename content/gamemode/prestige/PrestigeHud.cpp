/*
 * Mirrors three values of the team's data as digits drawn from pictures. Changes of base and
 * factor appear at once with a short pulse, while a change of the score waits and then runs as one
 * chain of tween steps that rewrite the text. Those steps only alter `score`, `base` and
 * `multiplier`, which draw() reads.
 */
#include "content/gamemode/prestige/PrestigeHud.h"
#include "engine/audio/SoundPlayer.h"
#include "engine/core/Text.h"
#include "engine/render/Canvas.h"
#include "engine/scene/Tween.h"
#include "game/SaveGame.h"
#include "game/Tarrows.h"

REGISTER(PrestigeHud, c) {}

namespace {
constexpr double SHOW_DELAY_SECONDS = 2.3, STEP_SECONDS = 0.08;
std::string padded(int64_t number) { return formatted("%05d", number); }
// From 100,000 on the score has a sixth digit and gets a ninth cell of width.
Vec2 cellsFor(int64_t score) { return {score > 99'999 ? 9.0 : 8.0, 4}; }
} // namespace

void PrestigeHud::onBuilt() {
    kaching = child<SoundPlayer>("Kaching");
    ping = child<SoundPlayer>("Ping");
}

void PrestigeHud::init() {
    shown = Data->ofOr(teamId, ".prestige.score", 0)
                .whole(); // points from before this player joined are shown without animation
    resize(cellsFor(shown));
    score.text = padded(shown);
    Data->follow(this, teamId + ".prestige.score", &PrestigeHud::setScore);
    Data->follow(this, teamId + ".prestige.baseperwave", &PrestigeHud::setBase);
    Data->follow(this, teamId + ".prestige.multiplier", &PrestigeHud::setMultiplier);
}

// Does nothing once the Kolv has taken off, as the panel at the end of the run shows the score then.
void PrestigeHud::setScore(int64_t now, int64_t) {
    if (now == shown || Data->ofOr(teamId, ".upgrade.gameover", false)) return;
    // `shown` moves to the new score before the digits do. If 100 becomes 150 and then 180 during
    // the animation, the first chain is killed and the second one shows a gain of 30.
    int64_t from = std::exchange(shown, now);
    // The old number is still on screen until it is wiped, so the width must fit the larger of the
    // two.
    resize(cellsFor(std::max(from, now)));
    if (SaveGame->currentLoadingSavegame) return void(score.text = padded(now)); // no new gain
    if (showing) showing->kill();
    showing = &tween().wait(SHOW_DELAY_SECONDS).call([=, this] { updateToNewScore(now - from, from, now); });
}
void PrestigeHud::setBase(int64_t now, Value before) {
    base.text = std::to_string(now);
    // A former value below 1 counts as 1, so going from 0 to 3 is a gain of 2.
    if (before != Value(now) && now > 1) pingLabel(base, double(now - std::max<int64_t>(1, before.whole())));
}
void PrestigeHud::setMultiplier(int64_t now, Value before) {
    multiplier.text = std::to_string(now);
    if (before != Value(now) && now > 0)
        pingLabel(multiplier, double(now - std::max<int64_t>(1, before.whole())));
}

// Only the HUD of the team's first local player makes the sound.
void PrestigeHud::ring(SoundPlayer* sound) {
    auto here = Tarrows->local.getAllFromTeam(teamId);
    if (!here.empty() && here[0]->playerId == playerId) sound->play();
}
// The tween keeps a reference, so `number` must be a member of this HUD and not a local variable.
void PrestigeHud::pulse(Number& number, double from, double time) {
    tween().feed(from, 1, time, [&number](double size) { number.size = size; }).ease(Easing::Quad, Way::Out);
}
// Enlarges a number for a moment, but not so much that it covers the other numbers.
void PrestigeHud::pingLabel(Number& number, double magnitude) {
    // A gain of 1 gives a size of 1.9, gains from 2 on stay at 2.4, and a loss never goes below
    // 0.9.
    pulse(number, clamp(1.4 + 0.5 * magnitude, 0.9, 2.4), 0.1);
}

void PrestigeHud::updateToNewScore(int64_t gain, int64_t from, int64_t to) {
    Tween& show = tween();
    showing = &show;
    auto write = [this, &show](std::string text) { show.call([this, text] { score.text = text; }); };
    std::string old = padded(from);
    // Wipes from the left: "00120" becomes "0120", then "120", until nothing is left.
    for (size_t gone = 1; gone <= old.size(); ++gone) {
        write(old.substr(gone));
        show.wait(STEP_SECONDS);
    }
    show.wait(0.4).call([=, this] {
        score.text = (gain >= 0 ? "+" : "") + std::to_string(gain);
        pulse(score, 1.6, 0.2);
        ring(kaching);
    });
    show.wait(1.6);
    write("");
    show.wait(0.4);
    // Brings the old number back from the right: "0", "20", "120" and so on.
    for (size_t back = 1; back <= old.size(); ++back) {
        write(old.substr(old.size() - back));
        show.wait(STEP_SECONDS);
    }
    show.wait(0.2);
    double waited = 0; // seconds since the last number shown; numbers that follow too soon are skipped
    for (int64_t i = 0; i < gain; ++i) {
        // The pauses grow towards the end. With a gain of 100 the first is 0.01 seconds and the
        // last about half a second. The final number is left to the step after the loop, which
        // also serves a loss, for which the loop never runs.
        waited += 1 / (double(gain) - 0.99 * double(i));
        if (waited <= 0.01 || from + i + 1 >= to) continue;
        show.wait(std::exchange(waited, 0));
        show.call([=, this] {
            score.text = padded(from + i + 1);
            ring(ping);
        });
    }
    show.wait(waited).call([=, this] {
        score.text = padded(to);
        pulse(score, 1.6, 0.2);
        ring(kaching);
    });
}

void PrestigeHud::draw(Canvas& canvas) const {
    struct Face {
        const char* picture;
        std::string_view signs;
        Vec2 digit;
    };
    static const Face FAT{"content/gamemode/prestige/digits", "0123456789+x-", {8, 12}},
        SMALL{"content/hud/digits", "0123456789", {4, 6}};
    auto write = [&](const Number& number, Vec2 middle, const Face& face) {
        // The text is centred: five fat digits of size 1 have a pitch of 9 and so start 22.5 left
        // of the middle.
        double pitch = (face.digit.x + 1) * number.size,
               x = middle.x - pitch * double(number.text.size()) / 2;
        for (char sign : number.text) {
            // The position of a sign in `signs` is its column in the picture, so both must keep
            // the same order, and a text may hold only signs of its face.
            canvas.picture(Texture::load(face.picture),
                           {Vec2(x, middle.y - face.digit.y * number.size / 2), face.digit * number.size},
                           {Vec2(double(face.signs.find(sign)) * face.digit.x, 0), face.digit});
            x += pitch;
        }
    };
    Vec2 middle = size() / 2;
    write(score, {middle.x, 8}, FAT);
    write(base, {middle.x - 12, 19}, SMALL);
    write({"x", 0.5}, {middle.x, 19}, FAT);
    write(multiplier, {middle.x + 12, 19}, SMALL);
}
