/*
 * Mirrors the team's shield values from Data in a glass that fills and drains. onReady loads the
 * Kolv's look, then follows the stage, the maximum strength and the overcharge flag. The strength
 * itself is read again in each frame, which moves currentFilling towards it. Both a new stage and
 * a frame end in showFilling, which cuts the texture to the current share.
 */
#include "content/gadgets/shield/ShieldBattery.h"
#include "engine/render/AnimatedSprite.h"
#include "engine/render/Sprite.h"
#include "game/Level.h"
#include "systems/audio/Sound.h"
#include "systems/network/Network.h"
#include "systems/style/Style.h"

REGISTER(ShieldBattery, c) {}

namespace {
const std::string FOLDER = "content/gadgets/shield/";
// The shown charge follows the real one: each second it changes by this many times their difference.
constexpr double FILLING_PER_SECOND = 2;
constexpr double GLASS_BOTTOM_Y = 8; // from the middle of the battery's picture
constexpr int STAGES = 3;
} // namespace

void ShieldBattery::onBuilt() {
    background = child<Sprite>("Background");
    filling = background->child<Sprite>("Filling");
    overchargeSprite = child<AnimatedSprite>("Overcharge");
    ambience = child<Sound>("OverchargeAmbienceSound");
}

void ShieldBattery::onReady() {
    // This has to come before setStage, which returns early while the texture prefix is empty.
    Dict look = hang(); // the battery's pictures depend on the Kolv
    background->setFrames(Sheet::load(FOLDER + look.get("sheet").text()));
    batteryTextureNamePrefix = look.get("filling").text();

    setStage(1);
    // Only the server writes the default, and not over a value that is already there.
    if (Network->isServer() && !Data->has(teamId, ".shield.overcharged"))
        Data->apply(teamId, ".shield.overcharged", false);
    Data->follow(this, teamId + ".shield.stage", &ShieldBattery::setStage);
    Data->follow(this, teamId + ".shield.maxstrength", &ShieldBattery::setMaxCharge);
    Data->follow(this, teamId + ".shield.overcharged", &ShieldBattery::showOvercharge);
    Super::onReady();
    Level->addTutorial(this, "overcharge", teamId);
    Style->init(this);
}

void ShieldBattery::setStage(int stage) {
    if (batteryTextureNamePrefix.empty()) return; // the battery isn't on a Kolv yet
    // The stage can be 0, as remove writes it, and then shows picture 1. Frames count from 0,
    // textures and animations from 1.
    int level = std::clamp(stage, 1, STAGES);
    background->setFrame(level - 1);
    filling->setTexture(Texture::load(FOLDER + batteryTextureNamePrefix + std::to_string(level)));
    overchargeSprite->play(std::to_string(level));
    showFilling();
}
void ShieldBattery::remove() {
    free();
    if (Network->isServer()) Data->apply(teamId, ".shield.stage", 0);
}

// ---- overcharging ----

bool ShieldBattery::canOvercharge() const {
    return !isOvercharged() && Data->ofOr(teamId, ".shield.overchargestrength", 0).real() > 0;
}
void ShieldBattery::showOvercharge(bool on) {
    overchargeSprite->setVisible(on);
    on ? ambience->startIfNotPlaying() : ambience->stopIfPlaying();
}

// ---- filling ----

void ShieldBattery::frame(double dt) {
    // Without a maximum the glass drains to empty instead of dividing by zero.
    double target = maxCharge > 0 ? Data->ofOr(teamId, ".shield.strength", 0).real() / maxCharge : 0;
    double way = clamp(target - currentFilling, -1, 1);
    // The steps get smaller near the target: from 0 towards 1 with dt = 0.1, the share goes to
    // 0.2, then to 0.36.
    currentFilling = clamp(currentFilling + way * dt * FILLING_PER_SECOND, 0, 1);
    showFilling();
}

// Cuts off the picture of the filling at the height of the shown charge.
void ShieldBattery::showFilling() {
    if (!filling->texture()) return;
    Vec2 all(filling->texture()->size());
    double shown = std::round(currentFilling * all.y);
    filling->setVisible(shown > 0);
    // The top is cut off and the lower edge stays put. With a texture 40 high and a share of 0.25,
    // shown is 10, the region starts at y = 30, and the sprite moves to y = 8 - 10 = -2.
    filling->scroll = {0, all.y - shown};
    filling->regionSize = {all.x, shown};
    filling->setPosition({-all.x / 2, GLASS_BOTTOM_Y - shown});
}

// ---- saves ----

void ShieldBattery::keep(SaveRecord& save) {
    auto stage = int(Data->ofOr(teamId, ".shield.stage", 0).whole());
    save.as("station", 200)("currentFilling", currentFilling)("maxCharge", maxCharge)("stage", stage);
    // On writing, the work ends here. On reading, the loaded share is brought into range and the
    // loaded stage chooses the pictures.
    if (!save.isReading()) return;
    currentFilling = clamp(currentFilling, 0, 1);
    setStage(stage);
}
