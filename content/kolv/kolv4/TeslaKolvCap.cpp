/*
 * Opens and closes the two halves of the cap as the team's weapons start and stop, and dresses
 * them for the level bought. start() and stop() keep isOpen and work out a time from the present
 * rotation; turn() then moves mounts and followers and lets showOpen() swap the pictures on the
 * way. init() has to come first, since it sets the team that stop() asks about.
 */
#include "content/kolv/kolv4/TeslaKolvCap.h"
#include "content/kolv/Kolv.h"
#include "engine/render/Sprite.h"
#include "engine/scene/Path.h"

REGISTER(TeslaKolvCap, c) {}

namespace {
constexpr double OPEN_ANGLE = 65 * DEGREE, WHOLE_WAY_ANGLE = 69 * DEGREE;
constexpr double WHOLE_WAY_SECONDS = 0.375;
constexpr int HIGHEST_LEVEL = 4;
} // namespace

Sprite* TeslaKolvCap::part(std::string_view name) const { return descendant<Sprite>(name); }

void TeslaKolvCap::init(const std::string& team) {
    teamId = team;
    for (auto name : {"FollowLeft", "FollowRight"}) descendant<PathFollower>(name)->setShare(0);
    Data->follow(this, teamId + ".tesla.schnabelsprite", &TeslaKolvCap::setLevel);
}

void TeslaKolvCap::setLevel(int64_t bought) {
    // Keeps the number within the pictures that exist: 7 loads cap4. Level 0 borrows the glow of
    // level 1.
    int level = int(clamp<int64_t>(bought, 0, HIGHEST_LEVEL));
    const std::string folder = "content/kolv/kolv4/";
    auto cap = Texture::load(folder + "cap" + std::to_string(level));
    auto glow = Texture::load(folder + "cap_glow" + std::to_string(std::max(level, 1)));
    for (auto name : {"CapLeft", "CapLeftOpen", "CapRight", "CapRightOpen"}) part(name)->setTexture(cap);
    for (auto name : {"CapLeftGlow", "CapRightGlow"}) part(name)->setTexture(glow);
}

// ---- opening and closing: each begins where the cap is now ----

void TeslaKolvCap::start() {
    if (std::exchange(isOpen, true)) return; // another weapon has already opened it
    // Measured on the left mount, which turns to negative angles. From 0 the time is 0.375
    // seconds, so the mounts wait 0.75 seconds and the pictures change after about 0.84; from
    // halfway all of this is shorter.
    double time = remap(descendant<Node2D>("MountL")->rotation(), 0, -WHOLE_WAY_ANGLE, WHOLE_WAY_SECONDS, 0);
    turn(OPEN_ANGLE, time, 2 * time, 2.25 * time, 1, 2.2 * time);
}
void TeslaKolvCap::stop() {
    // The weapons are asked first: while one still runs, isOpen stays true, so that a later stop()
    // can close the cap.
    if (Kolv::weaponsStarted(teamId, 1) || !std::exchange(isOpen, false)) return;
    double time = remap(descendant<Node2D>("MountL")->rotation(), -WHOLE_WAY_ANGLE, 0, WHOLE_WAY_SECONDS, 0);
    turn(0, time, time, time, 0, 0.5 * time);
}

void TeslaKolvCap::turn(double angle, double time, double wait, double switchAfter, double follow,
                        double followWait) {
    // Otherwise the old tween would go on pulling at the same fields, and its pending showOpen()
    // could still bring back the wrong pictures.
    if (capTween) capTween->kill();
    Tween& moves = tween();
    auto move = [&](std::string_view name, const char* field, double goal, double delay) {
        moves.to(descendant<Node2D>(name), field, goal, time)
            .ease(Easing::Expo, Way::Out)
            .delay(delay)
            .withIt();
    };
    move("MountL", "rotation", -angle, wait);
    move("MountR", "rotation", angle, wait);
    move("FollowLeft", "share", follow, followWait);
    move("FollowRight", "share", follow, followWait);
    // Runs beside the moves, so its delay counts from the same moment as theirs.
    moves.call([this, open = angle > 0] { showOpen(open); }).delay(switchAfter);
    capTween = &moves;
}

void TeslaKolvCap::showOpen(bool open) {
    for (auto name : {"CapLeftOpen", "CapRightOpen", "CapLeftGlow", "CapRightGlow"})
        part(name)->setVisible(open);
    for (auto name : {"CapLeft", "CapRight"}) part(name)->setVisible(!open);
    for (auto name : {"MountL", "MountR"}) part(name)->setSelfTint(Colour::WHITE.withAlpha(open ? 0 : 1));
}
