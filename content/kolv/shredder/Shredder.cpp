/*
 * Collects drops that come near, shreds those that have arrived one by one, and shows it to all
 * players. Only the server decides: frame() picks the nearest piece, sets the power level and
 * calls shredDrop(), which hands the piece to the subclass through processDrop() and sends the
 * pictures and sounds out as remote calls. The power level ties it together, since it sets the
 * pause between pieces, the speed of the rollers and the looping sound.
 */
#include "content/kolv/shredder/Shredder.h"
#include "content/drop/Drop.h"
#include "content/kolv/shredder/Gain.h"
#include "content/map/drops/Drops.h"
#include "content/shared/WeakList.h"
#include "engine/net/Limits.h"
#include "engine/render/AnimatedSprite.h"
#include "engine/scene/Scene.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/stage/StageManager.h"
#include "systems/Const.h"
#include "systems/audio/Sound.h"
#include "systems/data/Data.h"
#include "systems/network/Network.h"
#include "systems/style/Style.h"
#include <cmath>

REGISTER(Shredder, c) {
    c.field("distanceWeights", &Shredder::distanceWeights)
        .remote("update_power_level", &Shredder::updatePowerLevel, FromHost)
        .accepts(between(IDLE, UBERDRIVE))
        .remote("playShredVisuals", &Shredder::playShredVisuals, FromHost)
        .remote("showGain", &Shredder::showGain, FromHost)
        .remote("playHarmfulShredAudio", &Shredder::playHarmfulShredAudio, FromHost);
}

namespace {
constexpr size_t OVERDRIVE_ABOVE = 6, UBERDRIVE_ABOVE = 20; // number of pieces that arrive or wait
constexpr double OUT_OF_REACH_DISTANCE = 9999;

void tellAll(const Call& call) { Network->rpcIfState(call, Network->localConnectionState, HERE_TOO); }
} // namespace

void Shredder::onBuilt() {
    Intake::onBuilt();
    shredPoint = child<Node2D>("ShredPoint");
    rollers = child<AnimatedSprite>("Sprite");
}

Vec2 Shredder::dropTarget() const { return shredPoint->globalPosition(); }
// With weights, the axes count separately: an offset of (3, 4) is 5 away without weights, but 3 *
// 1 + 4 * 2 = 11 with weights (1, 2).
double Shredder::getDistance(const Drop& drop) const {
    Vec2 way = drop.globalPosition() - dropTarget();
    if (distanceWeights == Vec2()) return way.length();
    return std::fabs(way.x) * distanceWeights.x + std::fabs(way.y) * distanceWeights.y;
}
// Caught pieces pass through other drops on their way: many at once would block each other.
void Shredder::caught(Drop& drop) {
    // Entered once only, because the size of this list decides the power level.
    addOnce(dropsInRange, &drop);
    drop.setMasksLayer(Const::LAYER_DROP_COLLISION, false);
}
void Shredder::arrived(Drop* drop) { addOnce(dropsArrived, drop); }

void Shredder::frame(double dt) {
    // Clears out drops that no longer exist. It comes before the server check, so the lists stay
    // short on clients too, and before next(), which dereferences each entry.
    forget<Drop>(dropsArrived, nullptr);
    forget<Drop>(dropsInRange, nullptr);
    if (!Network->isServer() || StageManager->isSwitchingStage()) return;
    if (coolDown > 0) coolDown -= dt;
    if (coolDown > 0) return;

    if (dropsArrived.empty()) {
        if (powerlevel != IDLE) tellAll(remote(this, &Shredder::updatePowerLevel, IDLE));
        return;
    }
    Drop* drop = next();
    // Everything that arrived may be carried or absorbed. No pause is set then, so the next frame
    // looks again.
    if (!drop) return;
    size_t crowd = dropsInRange.size();
    // The crowd counts pieces still on their way: 6 give NORMAL, 7 OVERDRIVE, 21 UBERDRIVE.
    int level = crowd > UBERDRIVE_ABOVE ? UBERDRIVE : crowd > OVERDRIVE_ABOVE ? OVERDRIVE : NORMAL;
    // The level never falls while pieces are left, even as the crowd thins out. Only an empty list
    // of arrivals takes it back to IDLE.
    tellAll(remote(this, &Shredder::updatePowerLevel, std::max(level, powerlevel)));
    // Uses the level that the call above has just set on this machine too, so that call must come
    // first. The higher the level, the shorter the pause.
    coolDown = 1.0 / powerlevel;
    shredDrop(*drop);
}

// The nearest piece that can be shredded. Pieces that have arrived may have been picked up again.
Drop* Shredder::next() const {
    Drop* nearest = nullptr;
    double least = OUT_OF_REACH_DISTANCE;
    for (auto& drop : dropsArrived)
        if (!drop->isCarried() && !drop->absorbed && getDistance(*drop) < least) {
            nearest = drop;
            least = getDistance(*drop);
        }
    return nearest;
}

void Shredder::shredDrop(Drop& drop) {
    processDrop(drop);
    Level->drops->networkShred(&drop, team());
    // Taken off both lists at once, or the next turn could choose the same piece again and the
    // crowd would count it.
    forget(dropsArrived, &drop);
    forget(dropsInRange, &drop);
    tellAll(remote(this, &Shredder::playShredVisuals, drop.type));
    // A pack shows a gain for each piece inside it, so three of one ore add up to "+3". Other
    // drops get theirs from playShredVisuals(), which leaves packs out.
    for (auto& piece : drop.contents())
        if (drop.type == Const::PACK) tellAll(remote(this, &Shredder::showGain, piece));
    if (Data->ofOr(team(), ".harmfuldrops." + drop.type, 0).real() != 0)
        tellAll(remote(this, &Shredder::playHarmfulShredAudio));
}

// ---- pictures and sounds ----

void Shredder::updatePowerLevel(int level) {
    // The server sends the level with each piece. Without this return the loops would start anew
    // each time.
    if (level == powerlevel) return;
    auto sound = [this](std::string_view name) { return child<Sound>(name); };
    bool rises = level > powerlevel;
    if (powerlevel == OVERDRIVE) sound("LoopOverdrive")->stop();
    if (powerlevel == UBERDRIVE) sound("LoopUberdrive")->stop();
    if (level == IDLE) sound("ShredStop")->startSound();
    if (level == OVERDRIVE) sound("LoopOverdrive")->startSound();
    if (level == UBERDRIVE) sound("LoopUberdrive")->startSound();
    if (rises && level == OVERDRIVE) sound("transitionOverdrive")->startSound();
    if (rises && level == UBERDRIVE) sound("transitionUberdrive")->startSound();
    // Set last, because the tests above compare the new level with the old one.
    powerlevel = level;
}

void Shredder::playShredVisuals(std::string type) {
    rollers->setSpeed(powerlevel);
    rollers->restart("running");
    showIntake();
    playOnce("ShredSound");
    if (type != Const::PACK) showGain(type);
}

void Shredder::showGain(std::string type) {
    constexpr double SAME_RUN_SECONDS = 2; // pieces that follow within this time sound higher and higher
    constexpr int HIGHEST_TONE = 8;
    double now = GameWorld->runTime;
    // The exchange stores the new time and hands back the previous one. In a quick run the tone
    // climbs by one per piece up to 8; a pause of 2 seconds or more starts again at 0.
    tone = now - std::exchange(lastGain, now) < SAME_RUN_SECONDS ? std::min(tone + 1, HIGHEST_TONE) : 0;
    // Six tones make an octave: tone 3 plays at about 1.41 times the normal pitch, tone 6 at
    // twice.
    playOnce("ArrivalSound", std::exp2(tone / 6.0));
    // Another type of ore begins a number of its own; the old one fades out by itself.
    if (!gain || gain->type != type) {
        auto next = make<Gain>();
        next->type = type;
        next->setPosition({0, -16});
        next->setDrawOrder(8); // in front of the hull
        gain = add(std::move(next));
        gain->setMaterial(Style->spriteMaterial);
    }
    gain->countOne();
}

// Plays a sound to its end, however soon the next one follows.
void Shredder::playOnce(std::string_view name, double pitch) {
    // A copy is played, so a sound still running isn't cut off. Each copy removes itself
    // afterwards, which keeps them from piling up under the shred point.
    auto sound = as<Sound>(copyOf(shredPoint->child(name)));
    sound->removeAfterPlaying = true;
    sound->setPitch(pitch);
    shredPoint->add(sound);
    sound->startSound();
}
