#include "content/gadgets/orchard/Orchard.h"
#include "content/kolv/Kolv.h"
#include "content/kolv/station/BattleInputProcessor.h"
#include "content/monster/Monster.h"
#include "content/monster/diver/Diver.h"
#include "content/tarrow/Tarrow.h"
#include "content/techtree/TechPanel.h"
#include "content/techtree/TechTree.h"
#include "content/techtree/TechTreePopup.h"
#include "content/weapons/artillery/Artillery.h"
#include "content/weapons/artillery/MortarBarrel.h"
#include "content/weapons/sword/SwordWeapon.h"
#include "content/weapons/tesla/Reticle.h"
#include "content/weapons/tesla/Tesla.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/Tarrows.h"
#include "game/loadout/Loadout.h"
#include "systems/input/InputSystem.h"
#include "systems/options/Options.h"
#include "tests/play/robot/Robot.h"
#include <algorithm>
#include <cmath>
#include <deque>

static constexpr std::string_view ROCK = "rock";
static constexpr double CLOSE_PIXELS = 300, // both are distances from the Kolv
    WALL_PIXELS = 140;                      // monsters nearer than this hit the Kolv

// ---- in the seat ----

bool Robot::isWorthIt(const Monster& monster) const {
    bool isSpared = spares && monster.techId == "bloater";
    return monster.alive() && monster.canBeHit() && !monster.invulnerable && !isSpared && !isCovered(monster);
}

bool Robot::isWithin(double pixels, const Monster& monster) const {
    return monster.getCenter().distanceTo(kolv()->globalPosition()) < pixels;
}

// True if another monster's closed shell catches all shots at this one. The shell stays closed as long as it
// is hit.
bool Robot::isCovered(const Monster& monster) const {
    constexpr double SHELL_RADIUS = 50; // pixels
    bool covered = false;
    tree().each<Monster>(tarrow()->teamId + "-monster", [&](Monster& other) {
        covered |= other.invulnerable && other.alive() &&
                   other.getCenter().distanceTo(monster.getCenter()) < SHELL_RADIUS;
    });
    return covered;
}

void Robot::sit() {
    constexpr double SOON_SECONDS = 3;
    if (as<BattleInputProcessor>(InputSystem->getLastChild(tarrow()->deviceId))) return fight();
    if (isCalled(SOON_SECONDS) && !canMend())
        hands.tap("kolv_battle");
    else if (!wish().empty())
        hands.tap("kolv_upgrades");
    else
        hands.tap("ui_cancel");
}

// Takes one monster after the other, the nearest first; those that hit the Kolv count as half as far away.
// Gives up a monster that has leapt away. A worm's rock comes first if the weapon needn't turn far for it:
// it hits hard, but breaks at one hit.
Monster* Robot::nextFoe(Vec2 from) const {
    constexpr double RADIANS_NEAR_BEAM = 0.5;
    constexpr double LEAP_PIXELS = 100; // a monster that has moved farther since the last look has leapt away
    bool keeps = foe && isWorthIt(*foe) && foe->getCenter().distanceTo(foeSeenAt) < LEAP_PIXELS;
    Monster *nearest = keeps ? foe.get() : nullptr, *rock = nullptr;
    bool isBusy = nearest;
    auto way = [&](const Monster& monster) { return monster.getCenter() - from; };
    auto distance = [&](const Monster& monster) {
        return way(monster).length() * (isWithin(WALL_PIXELS, monster) ? 0.5 : 1);
    };
    tree().each<Monster>(tarrow()->teamId + "-monster", [&](Monster& monster) {
        if (!isWorthIt(monster)) return;
        if (!isBusy && (!nearest || distance(monster) < distance(*nearest))) nearest = &monster;
        if (monster.techId == ROCK && foe && std::fabs(way(monster).angleTo(way(*foe))) < RADIANS_NEAR_BEAM)
            rock = &monster;
    });
    return rock && !(nearest && nearest->techId == ROCK) ? rock : nearest;
}

// A diver warns before it dives, and the first hit in its dive kills it. Guns turn slowly, so they aim from
// the warning on; a beam aims once the diver falls. In a fight the robot notices only divers on the side
// where it fights.
Monster* Robot::diver(const PrimaryWeapon& weapon) const {
    Diver* found = nullptr;
    bool waits = as<const Artillery>(&weapon), fights = foe && foe->techId != "diver" && isWorthIt(*foe);
    auto isLeft = [&](const Monster& monster) { return monster.getCenter().x < kolv()->globalPosition().x; };
    if (!as<const Tesla>(&weapon)) // a tesla's lightning would come too late
        tree().each<Diver>(tarrow()->teamId + "-monster", [&](Diver& diver) {
            bool isComing =
                     diver.phase == Diver::Phase::DIVE || (waits && diver.phase == Diver::Phase::ANNOUNCE),
                 isNoticed = !fights || isLeft(diver) == isLeft(*foe);
            if (diver.alive() && isComing && isNoticed && (!found || &diver == foe)) found = &diver;
        });
    return found;
}

void Robot::fight() {
    constexpr double SLOW_LOOK_SECONDS = 0.5;
    if (untilWave() > 5 || canMend()) return hands.tap("ui_cancel");
    Node* found = nullptr;
    for (Node* node : tree().group(tarrow()->teamId + "-primaryweapon"))
        if (!found) found = node; // the second weapon moves the other way, so the first one decides
    auto weapon = as<PrimaryWeapon>(found);
    if (!weapon) return;
    double now = GameWorld->runTime;
    if (isNew()) { // turns back late, so that the beam swings far past each monster
        constexpr double LATE_SECONDS = 1;
        foe = nextFoe(weapon->globalPosition());
        if (foe && now > lastLook + LATE_SECONDS) {
            lastLook = now;
            Vec2 beam = Vec2(0, -1).rotated(weapon->globalRotation());
            swingsRight = beam.cross(foe->getCenter() - weapon->globalPosition()) > 0;
        }
        hands.hold(swingsRight ? "ui_right" : "ui_left");
        return hands.hold(kolv()->techId + "_fire");
    }
    foe = diver(*weapon);
    if (!foe) foe = nextFoe(weapon->globalPosition());
    if (!foe) return lieInWait(*weapon);
    constexpr double SECONDS_BETWEEN_PRESSES = 8;
    if (isCrowded() && now > lastAbility + SECONDS_BETWEEN_PRESSES) {
        lastAbility = now;
        for (auto ability : {"kolv_ability1", "kolv_ability2"}) hands.tap(ability);
    }
    if (now >= lastLook + (plan == Plan::Learn ? SLOW_LOOK_SECONDS : reactionSeconds)) {
        Vec2 way = foe->getCenter() - std::exchange(foeSeenAt, foe->getCenter());
        foeSpeed = way / std::max(STEP, now - std::exchange(lastLook, now));
    }
    use(*weapon);
}

// True if several monsters or a heavy one are close: abilities are too rare to be spent on the first walker.
bool Robot::isCrowded() const {
    constexpr double CROWD_WEIGHT = 20;
    double weight = 0;
    tree().each<Monster>(tarrow()->teamId + "-monster", [&](Monster& monster) {
        if (monster.alive() && isWithin(CLOSE_PIXELS, monster))
            weight += Data->ofOr(monster.techId, ".weight", 0).real();
    });
    return weight >= CROWD_WEIGHT;
}

void Robot::use(const PrimaryWeapon& weapon) {
    const std::string& kind = kolv()->primaryWeapon;
    if (kind == "sword") return swing(weapon);
    if (kind == "tesla") return callLightning(weapon);
    if (kind == "artillery") return bombard(weapon);
    shoot(weapon);
}

// Aims while no monster can be hit. A phaser that has struck comes next from the other side. The tesla's mark
// follows any monster, so that it is there when the monster stops.
void Robot::lieInWait(const PrimaryWeapon& weapon) {
    tree().each<Monster>(tarrow()->teamId + "-monster", [&](Monster& monster) {
        bool isPhaser = monster.techId == "phaser";
        if (!monster.alive() || !(isPhaser || as<const Tesla>(&weapon))) return false;
        foeSeenAt = monster.getCenter();
        if (isPhaser) foeSeenAt.x = 2 * kolv()->globalPosition().x - foeSeenAt.x;
        foeSpeed = {};
        use(weapon);
        return true;
    });
}

// The laser moves along the Kolv's hull and shoots away from it.
void Robot::shoot(const PrimaryWeapon& laser) {
    constexpr double AIMED_PIXELS = 4, HIT_PIXELS = 14, AHEAD_SECONDS = 0.1;
    Vec2 barrel = Vec2::fromAngle(laser.globalRotation() - PI / 2), way = foeSeenAt - laser.globalPosition();
    if (foe && foe->techId == ROCK) way += foeSpeed * AHEAD_SECONDS;
    double off = barrel.cross(way);      // pixels between the monster and the beam
    bool isBehind = barrel.dot(way) < 0; // true if the laser must move over the top first
    if (isBehind || std::fabs(off) > AIMED_PIXELS)
        hands.hold((isBehind ? way.x : off) < 0 ? "ui_left" : "ui_right");
    if (!isBehind && std::fabs(off) < HIT_PIXELS) hands.hold(kolv()->techId + "_fire");
}

// Swings over the whole rail, so that the blade meets monsters at full speed. If the blade points at a
// monster, the robot stabs and steers the blade there.
void Robot::swing(const PrimaryWeapon& weapon) {
    constexpr double BLADE_LENGTH = 38, THROW_DISTANCE = 500, RAIL_END_Y = -32, STAB_RADIANS = 0.4,
                     AIMED_RADIANS = 0.05;
    auto& sword = *as<const SwordWeapon>(&weapon);
    const std::string &team = tarrow()->teamId, fire = kolv()->techId + "_fire";
    bool throws = Data->flag(team, ".sword.javelin");
    double reach = throws ? THROW_DISTANCE
                          : Data->real(team, ".sword.stabrange") - sword.bladeExtension + BLADE_LENGTH,
           off = PI;
    tree().each<Monster>(tarrow()->teamId + "-monster", [&](Monster& monster) {
        Vec2 way = sword.blade->toLocal(monster.getCenter());
        double angle = Vec2::UP.angleTo(way);
        if (isWorthIt(monster) && way.length() < reach && std::fabs(angle) < std::fabs(off)) off = angle;
    });
    double place = sword.globalPosition().y - kolv()->globalPosition().y;
    if (place > RAIL_END_Y) swingsRight = sword.globalPosition().x < kolv()->globalPosition().x;
    bool isReady = sword.javelinCharge >= SwordWeapon::javelinMaxCharge,
         stabs = !throws && std::fabs(off) < (sword.extending ? PI / 2 : STAB_RADIANS);
    if (stabs || (throws && !(isReady && std::fabs(off) < AIMED_RADIANS))) hands.hold(fire);
    if (!sword.extending)
        hands.hold(swingsRight ? "ui_right" : "ui_left");
    else if (std::fabs(off) > AIMED_RADIANS)
        hands.hold(off > 0 ? "ui_right" : "ui_left");
}

// Steers the tesla's aiming mark onto the monster. Without steering the mark rolls on, except at a pad, so the
// robot stops steering early. It holds the key "fire" until the charge is full and the mark is on the monster.
void Robot::callLightning(const PrimaryWeapon& weapon) {
    constexpr double AIMED_PIXELS = 6, HIT_PIXELS = 18;
    const double rolling = Options->useGamepad(tarrow()->deviceId) ? 0 : 50; // pixels
    auto& tesla = *as<const Tesla>(&weapon);
    Vec2 way = foeSeenAt - tesla.reticle->globalPosition(),
         left = way - tesla.reticle->currentMoveDirection * rolling;
    if (std::fabs(left.x) > AIMED_PIXELS) hands.hold(left.x < 0 ? "ui_left" : "ui_right");
    if (std::fabs(left.y) > AIMED_PIXELS) hands.hold(left.y < 0 ? "ui_up" : "ui_down");
    if (!foe || tesla.shotCharge < tesla.maxCharge || way.length() > HIT_PIXELS)
        hands.hold(kolv()->techId + "_fire");
}

// How near to the monster a grenade passes that is fired now, at the given angle.
double Robot::passesBy(const Artillery& artillery, double angle) const {
    constexpr double STEP_SECONDS = 0.05, HIGHEST_SPEED = 1e4;
    const double gravity = Data->real(tarrow()->teamId, ".artillery.grenadegravity");
    Vec2 muzzle = artillery.joint->child<MortarBarrel>()->getSpawnPoint();
    Vec2 at = artillery.joint->toLocal(muzzle).rotated(angle),
         flight = Vec2::UP.rotated(angle) * artillery.getGrenadeVelocity(),
         foe = foeSeenAt - artillery.joint->globalPosition();
    double nearest = foe.length();
    while ((flight.y < 0 || at.y < foe.y) && flight.y < HIGHEST_SPEED) {
        at += flight * STEP_SECONDS;
        foe += foeSpeed * STEP_SECONDS;
        flight.y += gravity * STEP_SECONDS;
        nearest = std::min(nearest, at.distanceTo(foe));
    }
    return nearest;
}

// Shoots flying monsters with the guns and walking ones with grenades: at an angle at which an uncharged
// grenade hits, or else at 45 degrees with a charged one, fired once its arc meets the monster.
void Robot::bombard(const PrimaryWeapon& weapon) {
    constexpr double GRENADE_ANGLE = PI / 4, AIMED_RADIANS = 0.03, HIT_RADIANS = 0.08, HIT_PIXELS = 15,
                     MOST_GUN_ANGLE = 1.55;
    auto& artillery = *as<const Artillery>(&weapon);
    const Vec2 way = foeSeenAt - artillery.joint->globalPosition();
    const double angle = artillery.joint->globalRotation(),
                 flight = way.length() / Data->real(tarrow()->teamId, ".artillery.machinegunbulletspeed"),
                 straight = Vec2::UP.angleTo(way + foeSpeed * flight);
    const bool byGun = std::fabs(straight) < MOST_GUN_ANGLE;
    double wanted = byGun ? straight : way.x < 0 ? -GRENADE_ANGLE : GRENADE_ANGLE;
    if (!byGun && artillery.mortarChargeProgression == 0)
        for (double share : {1.0, 0.9, 0.8, 0.7, 0.6, 0.5, 0.4, 0.3, 0.2, 0.1, 1.3, 1.6, 1.9})
            if (passesBy(artillery, wanted * share) < HIT_PIXELS) {
                wanted *= share;
                break;
            }
    const double off = wanted - angle;
    if (std::fabs(off) > AIMED_RADIANS) hands.hold(off < 0 ? "ui_left" : "ui_right");
    if (byGun) {
        if (std::fabs(off) < HIT_RADIANS) hands.hold(kolv()->techId + "_special");
        return;
    }
    bool letsGo = artillery.mortarChargeProgression >= 1 || passesBy(artillery, angle) < HIT_PIXELS;
    if (!letsGo || artillery.mortarPressedValue == 0) hands.hold(kolv()->techId + "_fire");
}

// ---- in the upgrade tree ----

// Saves for the upgrade that helps most, and repairs the Kolv before it is too late.
std::string Robot::wish() const {
    static const Ids FIRST{"tarrow3kunaidamage1",  "tarrow3kunaicooldown1",
                           "tarrow2drill1",        "tarrow2spheres1",
                           "tarrow2reload1",       "tarrow2speed1",
                           "tarrow2spheres2",      "drill1",
                           "tarrow4punch1",        "laserstrength1",
                           "swordblade",           "teslapower1",
                           "artillerygrenade1",    "artillerygun1",
                           "tarrow3kunaidamage2",  "tarrow3carry1",
                           "teslacharge1",         "swordmove1",
                           "tarrow4speed1",        "jetpackspeed1",
                           "jetpackstrength1",     "drill2",
                           "tarrow4punch2",        "lasermove1",
                           "laserstrength2",       "teslapower2",
                           "teslacharge2",         "teslamove1",
                           "artillerymove1",       "artilleryreload",
                           "swordwide1",           "swordstab1",
                           "shieldstrength1",      "drill3",
                           "tarrow3kunaidamage3",  "tarrow3kunaicooldown2",
                           "droneyarddrone1",      "droneyardbattlegrid",
                           "orchardbattlerooting", "jetpackspeed2",
                           "artillerysplash",      "artillerygun2",
                           "laserstrength3",       "teslaorb1",
                           "teslapower3",          "teslacharge3",
                           "teslaautoaim",         "swordwide2",
                           "jetpackstrength2",     "shieldstrength2",
                           "tarrow4speed2",        "tarrow4punch3",
                           "tarrow2reload2",       "tarrow2spheres3"};
    static const Ids LEADING{"tarrow4punch1",   "tarrow4goblins1", "laserstrength1",       "tarrow4speed1",
                             "tarrow4punch2",   "lasermove1",      "tarrow4goblins2",      "laserstrength2",
                             "shieldstrength1", "tarrow4speed2",   "tarrow4goblinmining1", "tarrow4punch3",
                             "tarrow4goblins3", "laserstrength3",  "tarrow4squad1"};
    static const Ids LATER{"laserbend",        "jetpackspeed3",   "drill4",         "lasermove2",
                           "jetpackstrength3", "shieldstrength3", "laserstrength4", "jetpackspeed4",
                           "jetpackstrength4", "shieldovercharge"};
    constexpr double SEAT_IS_NEEDED_SECONDS = 10, // before a wave the seat is needed for fighting
        PATIENCE_SECONDS = 210; // after so long without a purchase the robot stops saving up
    if (!buys || isNew() || (!isGunner() && untilWave() < SEAT_IS_NEEDED_SECONDS)) return "";
    const std::string& team = tarrow()->teamId;
    auto canBuy = [&](const std::string& id) {
        auto found = GameWorld->upgrades.find(id);
        return found && GameWorld->canAfford((*found)->cost, team);
    };
    auto hasWaterFor = [&](const std::string& id) { // the robot saves up iron, but not water
        auto& cost = (*GameWorld->upgrades.find(id))->cost;
        return std::ranges::all_of(
            cost, [&](auto& price) { return price.first != "water" || stock("water") >= price.second; });
    };
    auto isOffered = [&](const std::string& id) {
        return GameWorld->upgrades.find(id) && GameWorld->isUpgradeAddable(id, team);
    };
    std::string repair = team + ".kolvsandrepair";
    if (canMend()) return repair;
    auto isOfMode = [root = team + "." + Level->loadout->modeId](const Upgrade& upgrade) {
        return holds(upgrade.predecessors, root);
    };
    for (auto [id, upgrade] : GameWorld->upgrades)
        if (ownerOf(id) == team && isOfMode(*upgrade) && isCheapLoad(*upgrade) && isOffered(id) && canBuy(id))
            return id;
    bool isInDanger = GameWorld->isUpgradeLimitAvailable(team + ".hostile"),
         saves =
             diary.purchases.empty() || GameWorld->runTime < diary.purchases.back().time + PATIENCE_SECONDS;
    Ids order = plan == Plan::Lead ? LEADING : FIRST;
    order.insert(order.end(), LATER.begin(), LATER.end());
    // Each player of a team makes nights heavier, so the Kolv's upgrades come before further ones for
    // players.
    if (Tarrows->getAllOfTeam(team).size() > 1)
        std::stable_partition(std::ranges::find(order, "laserstrength1"), order.end(), [&](auto& plain) {
            return bool(GameWorld->upgrades.find(team + "." + plain));
        });
    for (auto& plain : order)
        for (auto& id : {playerId + "." + plain, team + "." + plain})
            if (isOffered(id) && hasWaterFor(id) && (isInDanger || ownerOf(id) == playerId)) {
                if (canBuy(id)) return id;
                if (saves) return "";
            }
    for (auto [id, upgrade] : GameWorld->upgrades) {
        bool isUseful = ownerOf(id) == playerId || (ownerOf(id) == team && isInDanger != isOfMode(*upgrade));
        if (isUseful && id != repair && !upgrade->cost.empty() && isOffered(id) && canBuy(id)) return id;
    }
    return "";
}

bool Robot::isHurt(double share) const {
    const std::string& team = tarrow()->teamId;
    return Data->real(team, ".kolv.health") < share * Data->real(team, ".kolv.maxhealth");
}

// The robot can't shoot while it repairs the Kolv, so during a wave it waits for worse damage.
bool Robot::canMend() const {
    const std::string &team = tarrow()->teamId, repair = team + ".kolvsandrepair";
    double enough = untilWave() == 0 ? 0.35 : HURT_SHARE;
    auto record = GameWorld->upgrades.find(repair);
    return buys && !isNew() && record && isHurt(enough) && GameWorld->isUpgradeAddable(repair, team) &&
           GameWorld->canAfford((*record)->cost, team);
}

// True if an upgrade of the game mode leaves the robot enough ore for others, as its price rises each time.
// The robot never buys the take-off in prestige, which would end the run.
bool Robot::isCheapLoad(const Upgrade& upgrade) const {
    return plainOf(upgrade.id) != "prestigetakeoff" && std::ranges::all_of(upgrade.cost, [&](auto& price) {
               return price.second * price.second <=
                      Data->ofOr(tarrow()->teamId, ".inventory.total" + price.first, 0).whole();
           });
}

// The key to press next on the way from one panel of the upgrade tree to another. A step back to the side
// returns to the panel before, so no way contains one.
std::string Robot::pressToward(const TechPanel* from, const TechPanel* to) {
    struct Step {
        const Control* panel;
        std::string first, last; // keys
    };
    std::deque<Step> waiting{{from, "", ""}};
    std::set<const Control*> seen{from};
    while (!waiting.empty()) {
        auto [panel, first, last] = waiting.front();
        waiting.pop_front();
        if (panel == to) return first;
        for (auto& [side, press, opposite] : {std::tuple(panel->focusLeft.get(), "ui_left", "ui_right"),
                                              std::tuple(panel->focusRight.get(), "ui_right", "ui_left"),
                                              std::tuple(panel->focusUp.get(), "ui_up", "ui_down"),
                                              std::tuple(panel->focusDown.get(), "ui_down", "ui_up")})
            if (side && last != opposite && seen.insert(side).second)
                waiting.push_back({side, first.empty() ? press : first, press});
    }
    return "";
}

void Robot::shop(TechTreePopup& tree) {
    std::string wanted = wish();
    TechPanel* focussed = tree.getFocussedTechPanel();
    if (wanted.empty()) return hands.tap("ui_cancel");
    if (!tree.animationDone || !focussed) return;
    if (focussed->techId == wanted) return hands.tap("ui_accept");
    TechPanel* goal = nullptr;
    auto search = [&](auto& search, const Node& node) -> void {
        auto panel = as<TechPanel>(const_cast<Node*>(&node));
        if (panel && panel->techId == wanted) goal = panel;
        for (auto& child : node.children()) search(search, *child);
    };
    search(search, tree);
    std::string press = goal ? pressToward(focussed, goal) : "";
    hands.tap(press.empty() ? "ui_cancel" : press);
}

// ---- in the Kolv's hall ----

PrimaryGadget* Robot::gadget() const {
    PrimaryGadget* found = nullptr;
    tree().each<PrimaryGadget>("overchargable", [&](PrimaryGadget& each) {
        if (!found && each.teamId == tarrow()->teamId) found = &each;
    });
    return found;
}
// The robot eats the fruit of an orchard before it flies down, and overcharges the gadget with spare water
// when a night is near.
bool Robot::wantsGadget() const {
    constexpr double SOON_SECONDS = 40, SPARE_WATER = 2;
    auto gadget = this->gadget();
    if (!gadget || isNew()) return false;
    bool isFed = Data->ofOr(playerId, ".orchard.remainingbuffduration", 0).real() > 0;
    if (auto orchard = as<Orchard>(gadget); orchard && orchard->plantReady && !isFed) return true;
    return gadget->canOvercharge() && stock("water") > SPARE_WATER && isCalled(SOON_SECONDS);
}
void Robot::useGadget() {
    flyTo(gadget()->globalPosition());
    if (tarrow()->focussedUsable && tarrow()->focussedUsable->parent() == gadget()) use();
}
