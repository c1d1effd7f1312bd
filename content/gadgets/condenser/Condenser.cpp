#include "content/gadgets/condenser/Condenser.h"
#include "content/gadgets/PrimaryGadget.h"
#include "content/map/drops/Drops.h"
#include "content/shared/StateSynchronizer.h"
#include "engine/render/AnimatedSprite.h"
#include "engine/render/Particles.h"
#include "game/GameWorld.h"
#include "systems/achievements/Achievements.h"
#include "systems/audio/Sound.h"
#include "systems/data/Data.h"
#include "systems/network/Network.h"
#include "systems/style/Style.h"
#include "systems/telemetry/Backend.h"

REGISTER(Condenser, c) {}

namespace {
// The time from a finished unit to its collection, once the team has the upgrade that collects water by
// itself.
constexpr double COLLECTION_DELAY_SECONDS = 1;
constexpr int MOST_UNITS = 255;
} // namespace

void Condenser::onBuilt() { sprite = child<AnimatedSprite>("Sprite"); }
void Condenser::onReady() {
    Style->init(this);
    child<Sound>("AmbienceSound")->startSound();
    show();
    Data->follow(this, teamId + ".condenser.waterstorage", &Condenser::setStorage);
    Data->follow(this, teamId + ".condenser.growthtime", &Condenser::setGrowthTime);
    Achievements->addIfOpen(this, "CONDENSER_USE", teamId);
}

double Condenser::shareOfWave(std::string_view key) const {
    return value(key) * GameWorld->getTimeBetweenWaves(teamId);
}

// ---- on the host: making water, and collecting it ----

void Condenser::frame(double dt) {
    if (!Network->isServer() || GameWorld->softPaused(teamId)) return;
    collect(dt);
    produce(dt * GameWorld->cycleSpeed);
    if (value(".condenser.autoovercharge") != 0) overchargeOthers();
}

void Condenser::collect(double dt) {
    if (resourceCount == 0 || value(".condenser.autocollect") == 0) return;
    if ((autoCollectDelay += dt) < COLLECTION_DELAY_SECONDS) return;
    Drops::credit(teamId, "water", resourceCount);
    resourceCount = 0;
    changed();
}

void Condenser::setStorage(int units) { child<Node2D>("Flask2")->setVisible(units > 1); }
// A shorter time also counts for the unit of water that is being made, and speeds up the coil's animation.
void Condenser::setGrowthTime(double share) {
    grownAfter = shareOfWave(".condenser.growthtime");
    sprite->setSpeed(Data->default_("condenser.growthtime").real() / std::max(share, 0.1));
}

void Condenser::produce(double dt) {
    if (!producing) {
        if (resourceCount >= std::min<double>(value(".condenser.waterstorage"), MOST_UNITS)) return;
        producing = true;
        growth = 0, grownAfter = shareOfWave(".condenser.growthtime");
        return changed();
    }
    if (additionalGrownAfter > 0)
        additionalGrownAfter -= dt;
    else if ((growth += dt) >= grownAfter) {
        producing = false;
        ++resourceCount;
        autoCollectDelay = 0;
        changed();
    }
}

// Overcharges the team's primary gadget. Before that it gives the team the unit of water that this takes, so
// the team pays nothing. The condenser's next unit comes later.
void Condenser::overchargeOthers() {
    tree().each<PrimaryGadget>("overchargable", [this](PrimaryGadget& gadget) {
        if (gadget.teamId != teamId || !gadget.canOvercharge()) return false;
        Data->changeByInt(teamId + ".inventory.water", 1);
        gadget.overchargeForAll();
        additionalGrownAfter = shareOfWave(".condenser.overchargedelay");
        return true;
    });
}

void Condenser::changed() {
    show();
    child<StateSynchronizer>()->changed();
}

// ---- on every peer ----

void Condenser::used(Tarrow* tarrow, int) {
    for (int unit = 0; unit < resourceCount; ++unit) handOut("water", tarrow);
    resourceCount = 0;
    show();
    if (Network->isServer()) Backend->event("gadget_used", {{"gadget", "condenser"}});
}

void Condenser::show() {
    bool isNew = shownCount < 0;
    int more = resourceCount - std::exchange(shownCount, resourceCount);
    if (!isNew && more != 0) child<Sound>(more > 0 ? "WaterSound" : "CollectSound")->startSound();
    sprite->play(producing ? "active" : "idle");
    child<Node2D>("Water1")->setVisible(resourceCount > 0);
    child<Node2D>("Water2")->setVisible(resourceCount > 1);
    child<Particles>("Damp")->setEmitting(producing);
    child<Particles>("Glints")->setEmitting(!producing && resourceCount > 0); // all flasks are full
    auto working = child<Sound>("WorkingSound");
    producing ? working->startIfNotPlaying() : working->stopIfPlaying();
}

void Condenser::keep(SaveRecord& save) {
    CellarGadget::keep(save);
    save("producing", producing)("resourceCount", resourceCount);
    save.forSaves("growth", growth).forSaves("grownAfter", grownAfter);
    save.forSaves("additionalGrownAfter", additionalGrownAfter)
        .forSaves("autoCollectDelay", autoCollectDelay);
    if (save.isReading() && isInTree()) show();
}
