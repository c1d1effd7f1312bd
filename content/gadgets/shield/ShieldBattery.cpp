#include "content/gadgets/shield/ShieldBattery.h"
#include "engine/net/Net.h"
#include "engine/render/AnimatedSprite.h"
#include "engine/render/Sprite.h"
#include "game/Level.h"
#include "systems/Utils.h"
#include "systems/audio/Sound.h"
#include "systems/data/Kinds.h"
#include "systems/network/Network.h"
#include "systems/network/Synchronizer.h"
#include "systems/style/Style.h"
#include "systems/telemetry/Backend.h"

REGISTER(ShieldBattery, c) {
    c.field("synchronizer", &ShieldBattery::synchronizer)
        .remote("registerHit", &ShieldBattery::registerHit, FromMember);
}

namespace {
const std::string FOLDER = "content/gadgets/shield/";
constexpr double FILLING_SPEED = 2; // of what is missing, each second
constexpr double FILLING_FOOT = 8;  // pixels from the middle of the cell down to where its glass ends
constexpr int STAGES = 3;
} // namespace

void ShieldBattery::onBuilt() {
    background = child<Sprite>("Background");
    filling = background->child<Sprite>("Filling");
    overchargeSprite = child<AnimatedSprite>("Overcharge");
    ambience = child<Sound>("OverchargeAmbienceSound");
}

void ShieldBattery::onReady() {
    // Each Kolv has a cell in the style of its weapon, in the place that its hall leaves for it.
    Value look = traitOf(kolvId, "shieldbattery");
    if (look.isNone()) look = traitOf("kolv1", "shieldbattery");
    auto told = [&](const char* name) { return look.dict().get(name); };
    background->setFrames(Sheet::load(FOLDER + told("sheet").text()));
    batteryTextureNamePrefix = told("filling").text();
    setPosition(position() + Vec2(told("x").real(), told("y").real()));

    setStage(1);
    Data->follow(this, teamId + ".shield.stage", &ShieldBattery::setStage);
    Data->follow(this, teamId + ".shield.maxstrength", &ShieldBattery::setMaxCharge);
    if (Network->is_server()) Data->apply(teamId, ".shield.overcharged", false);
    Data->follow(this, teamId + ".shield.overcharged", &ShieldBattery::showOvercharge);
    Level->addTutorial(this, "overcharge", teamId);
    Style->init(this);
}

void ShieldBattery::setStage(int stage) {
    int level = std::clamp(stage, 1, STAGES);
    background->setFrame(level - 1);
    filling->setTexture(Texture::load(FOLDER + batteryTextureNamePrefix + std::to_string(level)));
    overchargeSprite->play(std::to_string(level));
    showFilling();
}
void ShieldBattery::remove() {
    free();
    if (Network->is_server()) Data->apply(teamId, ".shield.stage", 0);
}

// ---- overcharging ----

bool ShieldBattery::canOvercharge() const {
    return !Data->ofOr(teamId, ".shield.overcharged", false) &&
           Data->ofOr(teamId, ".shield.overchargestrength", 0).real() > 0;
}
bool ShieldBattery::useHit(Tarrow* tarrow) {
    if (!canFocusUse(tarrow)) return false;
    synchronizer->network_rpc(remote(this, &ShieldBattery::registerHit), HERE_TOO);
    return true;
}
void ShieldBattery::registerHit() {
    auto teams = Utils::get_local_teams(net().sender());
    if (std::ranges::find(teams, teamId) == teams.end())
        return net().refuse("a press on a battery", "its sender plays for no such team");
    tryOvercharge();
}
void ShieldBattery::overcharge() {
    child<Sound>("OverchargeSound")->startSound();
    if (!Network->is_server()) return;
    Data->apply(teamId, ".shield.overcharged", true);
    Data->changeByInt(teamId + ".inventory.water", -1);
    Backend->event("gadget_overcharged", {{"gadget", "shield"}});
}
void ShieldBattery::showOvercharge(bool on) {
    overchargeSprite->setVisible(on);
    on ? ambience->startIfNotPlaying() : ambience->stopIfPlaying();
}

// ---- how full it is ----

void ShieldBattery::frame(double dt) {
    double target = maxCharge > 0 ? Data->ofOr(teamId, ".shield.strength", 0).real() / maxCharge : 0;
    double way = clamp(target - currentFilling, -1, 1);
    currentFilling = clamp(currentFilling + way * dt * FILLING_SPEED, 0, 1);
    showFilling();
}

// The lower rows of its picture, so many as it is full.
void ShieldBattery::showFilling() {
    if (!filling->texture()) return;
    Vec2 all(filling->texture()->size());
    double shown = std::round(currentFilling * all.y);
    filling->setVisible(shown > 0);
    filling->scroll = {0, all.y - shown};
    filling->regionSize = {all.x, shown};
    filling->setPosition({-all.x / 2, FILLING_FOOT - shown});
}

// ---- saves ----

Dict ShieldBattery::serialize() const {
    return {{"meta.priority", 200},
            {"meta.kind", "station"},
            {"currentFilling", currentFilling},
            {"goalFilling", 0.0},
            {"offY", 0},
            {"maxCharge", maxCharge},
            {"stage", Data->ofOr(teamId, ".shield.stage", 0)}};
}
void ShieldBattery::deserialize(const Dict& data) {
    currentFilling = clamp(data.get("currentFilling").real(), 0, 1);
    maxCharge = data.get("maxCharge").real();
    setStage(int(data.get("stage").real()));
}
