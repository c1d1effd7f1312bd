/*
 * Holds the monsters of a team with beams and then kills them. The phases are operations
 * registered by name, and the end of the Timeline removes the bomb. `monsters` links them: scan
 * fills it, frame draws the beams and stuns whatever is in it, and explode gives each entry its
 * time of death. The scan therefore has to run before the explosion, which spares monsters that
 * are not in the list.
 */
#include "content/gadgets/cobaltbomb/CobaltBomb.h"
#include "content/gadgets/cobaltbomb/CobaltEffect.h"
#include "content/monster/Monster.h"
#include "content/monster/MonsterProjectile.h"
#include "engine/render/Line.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Timeline.h"
#include "engine/scene/Timer.h"
#include "systems/audio/Sound.h"
#include "systems/input/InputSystem.h"
#include "systems/style/Style.h"

REGISTER(CobaltBomb, c) {
    c.operation("start_monster_scan", &CobaltBomb::startMonsterScan)
        .operation("ground_bursts", &CobaltBomb::groundBursts)
        .operation("explode", &CobaltBomb::explode);
}

namespace {
const std::string SOURCE = "cobaltbomb", FOLDER = "content/gadgets/cobaltbomb/";
const Colour DIM_BEAM = Colour::fromHex("804B6B");
// While a beam holds a monster: the damage per second, and the strength of the stun.
constexpr double HOLD_DAMAGE = 0.001, HOLD_STUN = 10;
// The bomb must not get an icon in content/icons: the statistics count all damage whose source has one, and
// would add this number.
constexpr double LETHAL_DAMAGE = 100000;
// Each monster dies at a random time in this range after the explosion. A flash shows on it HIT_LEAD_SECONDS
// before that.
constexpr double FIRST_DEATH_SECONDS = 0.2, LAST_DEATH_SECONDS = 1;
// Must stay below FIRST_DEATH_SECONDS, as explode subtracts it from the delay.
constexpr double HIT_LEAD_SECONDS = 0.1;
} // namespace

void CobaltBomb::onBuilt() {
    orbs = child<Node2D>("Orbs");
    scanTimer = child<Timer>("ScanTimer");
    scanTimer->timeout.connect(this, &CobaltBomb::scan);
    child<Timeline>()->finished.connect(this, &CobaltBomb::end);
}
void CobaltBomb::onReady() {
    child<Sound>("BombSound")->startSound();
    Style->init(this);
}

// The sound goes on after the bomb has ended, so it moves to the parent.
void CobaltBomb::end() {
    child("BombSound")->giveTo(parent());
    free();
}

// ---- beams ----

void CobaltBomb::startMonsterScan() { scanTimer->start(); }

void CobaltBomb::scan() {
    // This runs at each timeout of the timer, so monsters that appear later are caught, too. Those
    // that already have a beam are skipped.
    for (Node* node : tree().group(teamId + "-monster")) {
        auto monster = as<Monster>(node);
        if (!monster ||
            std::ranges::any_of(monsters, [=](auto& target) { return target.monster.get() == monster; }))
            continue;
        auto line = add(make<Line>());
        // frame overwrites these two points by index, so both have to exist from the start.
        line->points = {toLocal(orbs->globalPosition()), toLocal(monster->globalPosition())};
        line->cap = Line::Cap::Round;
        // The flash is a child of the line, so hiding the line hides both.
        auto flash = line->add(makeScene<CobaltEffect>(FOLDER + "CobaltFlash"));
        monsters.push_back({monster, line, flash});
    }
}

void CobaltBomb::frame(double dt) {
    // Flips with each frame, which makes the beams flicker between wide white and narrow dim.
    bright = !bright;
    Vec2 from = orbs->position();
    for (auto& [monster, line, flash] : monsters) {
        // The monster is gone. Its entry stays in the list, so its beam has to be hidden.
        if (!monster) {
            line->hide();
            continue;
        }
        Vec2 to = toLocal(monster->globalPosition());
        line->points[0] = from, line->points[1] = to;
        line->width = bright ? 4 : 2;
        line->colour = bright ? Colour::WHITE : DIM_BEAM;
        flash->setPosition(to);
        flash->setRotation((to - from).angle());
        // The damage is next to nothing; this hit is there for the stun, which has to be renewed
        // in each frame.
        monster->hit(SOURCE, HOLD_DAMAGE * dt, HOLD_STUN);
    }
}

// ---- the end ----

CobaltEffect* CobaltBomb::showEffect(const char* name, Vec2 at) {
    auto effect = makeScene<CobaltEffect>(FOLDER + name);
    effect->setPosition(at);
    return add(effect);
}

void CobaltBomb::groundBursts() {
    constexpr int PAIRS = 5;
    constexpr double FIRST_DISTANCE = 75, PAIR_DISTANCE = 80, GROUND_Y = -64, PAUSE_SECONDS = 0.1;
    // The bursts run outward: the first pair is at 75 to either side, the last at 75 + 4 * 80 =
    // 395, 0.4 seconds later.
    for (int pair = 0; pair < PAIRS; ++pair)
        after(pair * PAUSE_SECONDS, [=, this] {
            for (double side : {1.0, -1.0})
                showEffect("GroundBurst", {side * (FIRST_DISTANCE + PAIR_DISTANCE * pair), GROUND_Y});
        });
}

void CobaltBomb::explode() {
    InputSystem->shake(400, 10, 8, globalPosition());
    // A later scan would add monsters with visible beams that get no time of death.
    scanTimer->stop();
    for (auto& target : monsters) {
        target.line->hide();
        // With a delay of 0.5 the flash shows at 0.4 and the monster dies at 0.5. Until then frame
        // goes on stunning it, though its beam is hidden. Each call below checks the monster
        // again, as it may be gone by then.
        double delay = Program::current->random.real(FIRST_DEATH_SECONDS, LAST_DEATH_SECONDS);
        after(delay - HIT_LEAD_SECONDS, [this, monster = target.monster] {
            if (monster) showEffect("CobaltHit", toLocal(monster->globalPosition()));
        });
        after(delay, [this, monster = target.monster] {
            if (monster) killMonster(monster);
        });
    }
}

void CobaltBomb::killMonster(Monster* monster) {
    // A monster can be in a state in which it takes no hits, so both locks are opened before the
    // deadly one.
    monster->invulnerable = false;
    monster->setHittable(true);
    monster->hit(SOURCE, LETHAL_DAMAGE, LETHAL_DAMAGE);
    // This clears the shots of the whole team at each death, so those fired by monsters that are
    // still waiting for theirs vanish as well.
    tree().each<MonsterProjectile>(teamId + "-projectile",
                                   [](MonsterProjectile& shot) { shot.deactivate(); });
}
