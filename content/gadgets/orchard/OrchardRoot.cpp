/*
 * Runs a root from growing, through waiting and holding a monster, to its end by dissolve() or
 * explode(). The host alone looks for monsters and decides when the hold is over, and it emits
 * `changed` after a catch and after dissolving. `done` is set by whichever end comes first and
 * shuts out the other.
 */
#include "content/gadgets/orchard/OrchardRoot.h"
#include "content/monster/Monster.h"
#include "content/shared/explosions/Explosion.h"
#include "engine/render/AnimatedSprite.h"
#include "engine/scene/Scene.h"
#include "systems/audio/Sound.h"
#include "systems/data/Data.h"
#include "systems/network/Network.h"
#include "systems/style/Style.h"

REGISTER(OrchardRoot, c) {}

void OrchardRoot::onBuilt() {
    sprite = child<AnimatedSprite>("Sprite");
    sprite->finished.connect(this, [this] {
        if (sprite->animation() == "shrink") free();
    });
}
void OrchardRoot::onReady() {
    join(teamId + "-orchard-root"), join("lostL");
    // A root may be given its monster before it enters the tree; "grow" would then overwrite the
    // "catch" that catchMonster() has started.
    if (!caught) sprite->restart("grow");
    Style->init(this);
}

RootRecord OrchardRoot::record() const { return {UID, caught ? caught->UID : 0, position(), holdsFor}; }

// ---- waiting for a monster ----

void OrchardRoot::physicsStep(double dt) {
    if (done) return;
    // No time left means that the root is still waiting. On a peer whose hold has run out this
    // leads to lookForCatch(), which does nothing there.
    if (holdsFor <= 0) return lookForCatch();
    holdsFor -= dt;
    if (!caught || caught->dead || holdsFor <= 0) {
        if (Network->isServer()) dissolve(); // also tells the other peers
        return;
    }
    constexpr double PULL_PER_SECOND = 5;
    Vec2 way = globalPosition() - caught->globalPosition();
    // The pull weakens as the monster comes closer: from 20 pixels away, a step of 0.01 s moves it
    // by 1 pixel. Within one pixel it is left alone, which avoids a zero distance.
    if (way.length() > 1) caught->setGlobalPosition(caught->globalPosition() + way * PULL_PER_SECOND * dt);
}

void OrchardRoot::lookForCatch() {
    if (!Network->isServer()) return;
    for (Area* area : areas()) {
        auto monster = as<Monster>(foeOf(teamId, area));
        // The monster must already be stunned to some degree. One that isn't is passed over and
        // looked at again in the next step.
        if (!monster || monster->size != Const::MONSTER_MEDIUM || monster->stunLevel() <= 0) continue;
        catchMonster(monster, Data->ofOr(teamId, ".orchard.battlerootcatchduration", 0).real());
        return changed();
    }
}
void OrchardRoot::catchMonster(Monster* monster, double time) {
    // A repeated call for the monster already held changes nothing, so its time and animation
    // don't start anew.
    if (!monster || caught.get() == monster) return;
    caught = monster;
    holdsFor = time;
    monster->sustainStun(Monster::STUN_LVL, time);
    sprite->restart("catch");
    if (isInTree()) child<Sound>("CatchSound")->startSound();
}

// ---- end ----

void OrchardRoot::dissolve() {
    if (std::exchange(done, true)) return;
    if (caught) caught->clearStun();
    caught = nullptr;
    sprite->restart("shrink");
    child<Sound>("BreakSound")->startSound();
    if (Network->isServer()) changed();
}

void OrchardRoot::explode(int index, double strength) {
    if (std::exchange(done, true)) return;
    // The UID seeds the delay, so it comes out the same on each peer. Index 0 bursts without
    // delay, index 2 after 0.24 to 0.36 seconds.
    double delay = Random(uint64_t(UID)).real(0.12, 0.18) * index;
    after(delay, [=, this] { burst(strength); });
}
void OrchardRoot::burst(double strength) {
    auto blast = makeScene<Explosion>("content/gadgets/orchard/OrchardRootExplosion");
    blast->teamId = teamId;
    // A strength of 1 gives one and a half times the damage.
    blast->damage = Data->ofOr(teamId, ".orchard.battlerootexplosion", 0).real() * (1 + strength / 2);
    blast->setPosition(position());
    parent()->add(blast);
    // The monster may have gone during the delay, hence the second look at `caught`.
    if (caught && Network->isServer())
        caught->hit("orchardbattlerootingexplosion", caught->deadlyDamage(), 0);
    free();
}
