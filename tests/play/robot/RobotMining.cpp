#include "content/kolv/Kolv.h"
#include "content/kolv/station/RemoteSeat.h"
#include "content/map/Map.h"
#include "content/map/chamber/Chamber.h"
#include "content/map/chamber/relic/RelicChamber.h"
#include "content/map/drops/Drops.h"
#include "content/map/tile/Tile.h"
#include "content/shared/CarryInfluence.h"
#include "content/shared/Carryable.h"
#include "content/shared/Usable.h"
#include "content/tarrow/Tarrow.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/Tarrows.h"
#include "gui/buttons/Action.h"
#include "systems/options/TarrowInputSettings.h"
#include "tests/play/robot/Robot.h"

namespace {
constexpr double CLOSE_PIXELS = 4;
constexpr float MINE_TOP = 72; // pixels below the Kolv
const Vec2 HALL{0, -30};

// The worth of each thing to a player, not counting the time that it takes.
constexpr double IRON = 4, SAND = 1.5, WATER = 0.7, LOOSE = 6, DELIVERY = 5, RELIC = 60, LEVER = 40,
                 VAULT = 12, DARKNESS = 0.2, DEPTH = 0.05;
double worth(int code) {
    switch (code) {
    case TILE_IRON: return IRON;
    case TILE_SAND: return SAND;
    case TILE_WATER: return WATER;
    case TILE_RELIC: return RELIC;
    case TILE_RELIC_SWITCH: return LEVER;
    case TILE_GADGET: return VAULT;
    default: return 0;
    }
}
} // namespace

static bool isOnItsWay(const Carryable& drop) {
    return drop.isAutoTransported || (drop.getCarryInfluence() && drop.getCarryInfluence()->isBundled());
}

bool Robot::isInMine() const { return tarrow()->position().y > kolv()->globalPosition().y + MINE_TOP; }
// Each further load costs more speed than the one before.
double Robot::lossPerLoad(size_t load) const {
    return hasArms() || hasBlades() ? 0
           : hasSpheres()
               ? 0.0065 * double(load * load * load)
               : 0.005 * Data->real(playerId, ".tarrow1.speedlosspercarry") * double(load * (load + 1));
}
size_t Robot::mostLoad() const {
    if (plan == Plan::Lead) return 0;
    if (hasArms()) return 3;
    if (hasSpheres()) return std::max<size_t>(4, leastLoad);
    if (hasBlades()) return size_t(Data->real(playerId, ".tarrow3.carrylimit"));
    size_t load = 1;
    // share of its speed that the robot gives up; a search has to be quick
    const double mostLoss = isSearching() ? 0.3 : 0.5;
    while (load < 12 && (load < leastLoad || lossPerLoad(load + 1) <= mostLoss)) ++load;
    return load;
}
Vec2i Robot::gate() const { return map()->getTileCoord(kolv()->globalPosition() + Vec2(0, MINE_TOP - 1)); }
// Where the robot takes its ore: home, or to the place from which ore goes home by itself.
Vec2i Robot::delivery(const Ways& ways) const {
    Vec2i place = gate();
    double deepest = place.y + rowsByItself();
    for (Vec2i cell = place; cell.y < deepest && map()->isTileEmpty(cell); cell += Vec2i::DOWN)
        if (ways.to(cell) < ways.to(place)) place = cell;
    return place;
}
double Robot::rowsByItself() const {
    constexpr double SAFE_SHARE = 0.8; // bundles start slowly, so the robot doesn't use the whole distance
    if (usesLift) return Ways::NEVER;
    if (hasBlades()) { // ore flies as high as it is thrown, but a find would fall back
        constexpr double GRAVITY = 98;
        bool hasFind = std::ranges::any_of(tarrow()->carriedCarryables, [](auto& load) {
            return load && load->carryableType != "resource";
        });
        if (hasFind) return 0;
        double speed = Data->real(playerId, ".tarrow3.carrierspeed");
        return SAFE_SHARE * speed * speed / (2 * GRAVITY * Data->real(playerId, ".tarrow3.carriergravity")) /
               TILE_SIZE;
    }
    if (!hasSpheres() || !hasOre()) return 0;
    return SAFE_SHARE * Data->real(playerId, ".tarrow2.bundlespeed") *
           Data->real(playerId, ".tarrow2.bundleduration") / TILE_SIZE;
}
bool Robot::hasOre() const {
    return std::ranges::any_of(tarrow()->carriedCarryables,
                               [](auto& load) { return load && load->carryableType == "resource"; });
}
// True for finds that the robot doesn't want at home. They may still come along when it pulls ore.
bool Robot::isBallast(const Carryable& find) const {
    return find.type == "cavebomb" || (find.type == "relic" && !seeksRelic()) ||
           (hasSpheres() && find.type == "seed");
}
bool Robot::carries(std::string_view type) const {
    return std::ranges::any_of(tarrow()->carriedCarryables,
                               [=](auto& load) { return load && load->type == type; });
}

bool Robot::isDueHome(const Ways& ways) const {
    constexpr double MARGIN_SECONDS = 5;
    double way = ways.to(gate()) * (hasBlades() ? 1.2 : 1); // climbing up takes longer than falling down
    double slower = 1 / std::max(0.1, 1 - lossPerLoad(tarrow()->carriedCarryables.size()));
    if (plan == Plan::Lead && !wish().empty()) return true;
    return carries("relic") || isCalled(way * slower + (plan == Plan::Learn ? 0 : MARGIN_SECONDS));
}

void Robot::fly() {
    if (!isInMine()) {
        lastWays.reset(); // the next run may have another map
        goesHome = false;
        return rest();
    }
    wasInMine = true;
    constexpr int STEPS_BETWEEN_WAYS = 30;
    Vec2i here = map()->getTileCoord(tarrow()->position());
    size_t loads = tarrow()->carriedCarryables.size();
    bool hasWay = lastWays && (here == waysFrom || lastWays->nextStepTo(heading, here) != here);
    if (!hasWay || loads != loadsThen || ++stepsSinceWays >= STEPS_BETWEEN_WAYS ||
        (hasBlades() && here != waysFrom)) {
        lastWays.emplace(*map(), here, drill());
        lastBest.reset();
        waysFrom = here, loadsThen = loads, stepsSinceWays = 0;
    }
    const Ways& ways = *lastWays;
    if (hasSpheres()) useSpheres();
    constexpr double HOMEWARD_SECONDS = 60; // so long before a wave the robot doesn't turn back once more
    goesHome = plan != Plan::Hide && (isDueHome(ways) || (goesHome && isCalled(HOMEWARD_SECONDS)));
    if (goesHome)
        goHome(ways);
    else
        mine(ways);
}

// In the shaft the robot sends its load up. With free hands it shoots at the rock in front of it.
void Robot::useSpheres() {
    const std::string pull = "tarrow2_gravitycollect", shoot = "tarrow2_gravityball";
    if (tarrow()->inputSettings->useMouse) // the robot has no mouse, so it aims with keys
        tarrow()->inputSettings =
            std::make_shared<TarrowInputSettings>(TarrowInputSettings::standard("tarrow2", false));
    Vec2 at = tarrow()->position(), way = tarrow()->moveDirectionInput;
    auto& loads = tarrow()->carriedCarryables;
    bool isInShaft = std::fabs(at.x - kolv()->globalPosition().x) < CLOSE_PIXELS &&
                     map()->getTileCoord(at).y < gate().y + rowsByItself();
    for (Vec2i cell = map()->getTileCoord(at); isInShaft && cell.y > gate().y; cell += Vec2i::UP)
        isInShaft = map()->isTileEmpty(cell);
    if (hasOre() && isInShaft && way.y < -0.9)
        hands.tap(shoot);
    else if (loads.empty() && way != Vec2() && !map()->isTileEmpty(map()->getTileCoord(at + way * TILE_SIZE)))
        hands.tap(shoot);
    bool isNear = std::ranges::any_of(Level->drops->drops, [&](auto& entry) {
        auto& drop = entry.second;
        return drop && drop->carryableType == "resource" && !drop->isCarried() && !isOnItsWay(*drop) &&
               drop->globalPosition().distanceTo(at) < 2 * TILE_SIZE;
    });
    // A press that begins beside a find only takes the find. So the robot presses the key anew now and then,
    // to pull ore as well.
    constexpr double SECONDS_BETWEEN_PRESSES = 3;
    bool letsGo = std::fmod(GameWorld->runTime, SECONDS_BETWEEN_PRESSES) < 0.1;
    if (isNear && loads.size() < mostLoad() && !letsGo)
        hands.hold(pull);
    else if (!loads.empty() &&
             std::ranges::all_of(loads, [this](auto& load) { return load && isBallast(*load); }))
        hands.tap(shoot);
}

void Robot::flyTo(Vec2 place) {
    if (hasBlades()) return walkTo(place);
    Vec2 way = place - tarrow()->position();
    if (std::fabs(way.x) > CLOSE_PIXELS) hands.hold(way.x < 0 ? "ui_left" : "ui_right");
    if (std::fabs(way.y) > CLOSE_PIXELS) hands.hold(way.y < 0 ? "ui_up" : "ui_down");
}
// Gets in line with the next cell first, then flies straight to it, so that the robot only drills what it
// wants to.
void Robot::stepTo(Vec2i cell) {
    Vec2 at = tarrow()->position(), here = map()->getTilePos(map()->getTileCoord(at)),
         there = map()->getTilePos(cell);
    bool across = there.x != here.x;
    double off = across ? at.y - here.y : at.x - here.x;
    if (std::fabs(off) > CLOSE_PIXELS) return flyTo(across ? Vec2(at.x, here.y) : Vec2(here.x, at.y));
    flyTo(across ? Vec2(there.x, at.y) : Vec2(at.x, there.y));
}

// A relic easily hangs behind a corner, until its line breaks. So the robot turns back to it, straight
// through the rock, which cuts the corner off.
bool Robot::fetchesRelic() {
    constexpr double SHORT_PIXELS = 20, LONG_PIXELS = 80;
    auto& loads = tarrow()->carriedCarryables;
    auto relic = std::ranges::find_if(loads, [](auto& load) { return load && load->type == "relic"; });
    if (relic == loads.end() || hasArms() || hasBlades() || hasSpheres()) return false;
    const Vec2 way = (*relic)->globalPosition() - tarrow()->position();
    turnsBack = way.length() > (turnsBack ? SHORT_PIXELS : LONG_PIXELS);
    if (!turnsBack) return false;
    // Rock only breaks if the robot keeps to one direction. After some seconds it tries the other one.
    constexpr double SECONDS_EACH_WAY = 3;
    bool sidewaysFirst = std::fmod(GameWorld->runTime, 2 * SECONDS_EACH_WAY) < SECONDS_EACH_WAY;
    if (std::fabs(sidewaysFirst ? way.x : way.y) < CLOSE_PIXELS) sidewaysFirst = !sidewaysFirst;
    if (sidewaysFirst)
        hands.hold(way.x < 0 ? "ui_left" : "ui_right");
    else
        hands.hold(way.y < 0 ? "ui_up" : "ui_down");
    return true;
}

void Robot::goHome(const Ways& ways) {
    // With the relic, the robot drops its other loads. If monsters come before it can be home, it leaves the
    // relic in the mine, too.
    constexpr double NEAR_HOME_SECONDS = 4;
    bool isLate = ways.to(gate()) > NEAR_HOME_SECONDS && isCalled(ways.to(gate()));
    if (carries("relic") && (isLate || tarrow()->carriedCarryables.size() > 1))
        hands.hold(Action::actionOf(tarrow()->techId, "drop"));
    if (fetchesRelic()) return;
    heading = gate();
    Vec2i here = map()->getTileCoord(tarrow()->position()), next = ways.nextStepTo(heading, here);
    if (hasBlades()) return next == here ? kickUp(-1) : climbTo(ways, gate());
    if (next == here)
        hands.hold("ui_up");
    else
        stepTo(next);
}

bool Robot::hasPulledLevers() const {
    bool all = true;
    tree().each<Chamber>("chamber", [&](Chamber& chamber) {
        all &= chamber.getTileType() != TILE_RELIC_SWITCH || chamber.currentState == Chamber::EMPTY;
    });
    return all;
}

// How much more a dark place is worth because a cable may lead there. Cables run between the relic and its
// switches, so they lead from a known end to a hidden one.
double Robot::hunch(Vec2 place) const {
    const double most = isSearching() ? 30 : 3; // how much more a place at a cable's hidden end is worth
    std::vector<Vec2> found, hidden;
    tree().each<Chamber>("chamber", [&](Chamber& chamber) {
        if (chamber.getTileType() != TILE_RELIC && chamber.getTileType() != TILE_RELIC_SWITCH) return;
        (chamber.isRevealed() ? found : hidden).push_back(chamber.toGlobal(chamber.getCenter()));
    });
    double factor = 1;
    for (Vec2 end : found)
        for (Vec2 other : hidden)
            factor = std::max(factor, most * (1 - place.distanceTo(other) / end.distanceTo(other)));
    return factor;
}

// True for a vault with a power core that still needs its water.
static bool isThirsty(const Chamber& chamber) {
    return chamber.dropType == "powercore" && chamber.currentState == Chamber::REVEALED &&
           std::ranges::all_of(chamber.cover(), [](auto& cell) { return cell.second < 0; });
}

bool Robot::isSearching() const {
    bool hasRelic = false;
    if (seeksRelic() && diary.purchases.size() >= upgradesBeforeRelic &&
        (diary.purchases.empty() || diary.time < diary.purchases.back().time + searchSeconds))
        tree().each<Chamber>("chamber",
                             [&](Chamber& chamber) { hasRelic |= chamber.getTileType() == TILE_RELIC; });
    return hasRelic;
}

// How promising a cell is, from 0 to 1. The relic lies about two thirds down. A team splits up: each player
// searches in a part of the mine's width.
double Robot::relicIsNear(Vec2i cell) const {
    constexpr double ROW = 0.65, SPREAD = 0.15; // shares of the mine's depth
    constexpr double LEAST = 0.05, IN_ANOTHERS_PART = 0.2;
    const Recti mine = map()->getTileData().getUsedRect();
    const auto team = Tarrows->getAllOfTeam(tarrow()->teamId);
    const auto own = std::ranges::find(team, tarrow()) - team.begin();
    const double off = (double(cell.y) / mine.end().y - ROW) / SPREAD,
                 part = double(cell.x - mine.position.x) / mine.size.x * double(team.size());
    return std::max(LEAST, std::exp(-off * off)) * (long(part) == own ? 1 : IN_ANOTHERS_PART);
}

// The best cell for the time that it takes: loose ore, ore in the rock, a switch, or else a dark place.
std::optional<Vec2i> Robot::bestCell(const Ways& ways) const {
    std::optional<Vec2i> best;
    double most = 0, load = double(tarrow()->carriedCarryables.size()), room = double(mostLoad()) - load;
    const Vec2i outlet = delivery(ways);
    // the new goal must be this much better, as a change of mind is costly on foot
    constexpr double CHANGE_FACTOR = 1.4;
    const bool isSearching = this->isSearching();
    // Added to the time of each way: the more it is, the less distance counts. A search for the relic leads
    // far, and farther still in a team, whose players divide the mine among them.
    const bool isAlone = Tarrows->getAllOfTeam(tarrow()->teamId).size() == 1;
    const double extraSeconds = !isSearching ? 1 : isAlone ? 8 : 20;
    auto offer = [&](Vec2i cell, double gain, double seconds) {
        if (hasBlades() && cell == lastGoal) gain *= CHANGE_FACTOR;
        auto until = shunned.find(cell);
        if (cell != outlet && until != shunned.end() && GameWorld->runTime < until->second) return;
        if (seconds >= Ways::NEVER || gain / (seconds + extraSeconds) <= most) return;
        most = gain / (seconds + extraSeconds);
        best = cell;
    };
    // A factor for the worth of ore. In a search it is only worth a short detour.
    auto appetite = [&](double seconds) {
        constexpr double DETOUR_SECONDS = 4;
        return !isSearching ? 1 : seconds < DETOUR_SECONDS ? 2 : 0.1;
    };
    constexpr double ENOUGH_SAND = 6; // for the repairs of a bad night
    const bool lacksSand = isHurt(HURT_SHARE) && stock("sand") < ENOUGH_SAND;
    const double sandWorth = isHurt(HURT_SHARE) ? IRON : SAND; // as it mends the Kolv
    bool needsWater = false, hasRelic = false, gathers = room > 0 || plan == Plan::Lead;
    tree().each<Chamber>("chamber", [&](Chamber& chamber) {
        needsWater |= isThirsty(chamber) && !carries("water");
        hasRelic |= seeksRelic() && chamber.getTileType() == TILE_RELIC;
    });
    // With a full load the robot explores the dark only if it wants the relic or leads goblins. To such a
    // robot a dark place is worth more the deeper it lies.
    double depth = (plan == Plan::Lead ? 0.3 : 1) * DEPTH * std::min(1.0, double(diary.purchases.size()) / 4),
           darkness = hasRelic || gathers ? DARKNESS : 0;
    if (!hasRelic && plan != Plan::Lead) depth = 0;
    // With few upgrades the robot looks around near home, instead of digging far into the dark.
    constexpr double FAR_AWAY_FACTOR = 0.3, SEARCH_FACTOR = 20;
    // how far from home places count as near, in cells
    const double familiar = 8 + 4 * double(diary.purchases.size());
    for (auto& [cell, seconds] : ways.all()) {
        auto seen = map()->getVisibleTileCoords().find(cell);
        if (seen == map()->getVisibleTileCoords().end() || seen->second == TILE_EMPTY) continue;
        double unknown = Ways::darkNeighbours(*map(), cell) * darkness;
        if (unknown > 0) unknown *= hunch(map()->getTilePos(cell));
        if (isSearching)
            unknown *= SEARCH_FACTOR * relicIsNear(cell);
        else if (Vec2(cell - gate()).length() > familiar)
            unknown *= FAR_AWAY_FACTOR;
        bool isOre = seen->second <= TILE_SAND;
        offer(cell,
              (!isOre                                   ? 1
               : !gathers                               ? 0
               : lacksSand && seen->second == TILE_SAND ? 2
                                                        : appetite(seconds)) *
                      ((seen->second == TILE_WATER && needsWater) ||
                               (seen->second == TILE_SUPPLEMENT && seeksCores)
                           ? VAULT
                       : seen->second == TILE_SAND ? sandWorth
                                                   : worth(seen->second)) +
                  unknown * (1 + cell.y * depth),
              seconds);
    }
    if (load > 0)
        offer(outlet, (isSearching ? 0.1 : 1) * DELIVERY * load * load / double(mostLoad()),
              ways.to(outlet) * (usesLift             ? 2
                                 : rowsByItself() > 0 ? 1
                                                      : 3)); // the way home, slowly with the loads, and back
    for (auto& [uid, drop] : Level->drops->drops)
        if (drop && !isBallast(*drop) && !drop->isCarried() && !isOnItsWay(*drop) && drop->canFocusCarry()) {
            Vec2i cell = map()->getTileCoord(drop->globalPosition());
            offer(cell,
                  drop->type == "relic"                                ? (seeksRelic() ? RELIC : 0)
                  : (plan == Plan::Lead ? lacksHole(*drop) : room > 0) ? appetite(ways.to(cell)) * LOOSE
                                                                       : 0,
                  ways.to(cell));
        }
    if (!seeksRelic()) return best;
    tree().each<Chamber>("chamber", [&](Chamber& chamber) {
        bool isBare = chamber.cover().empty();
        bool opensForVisitors = chamber.getTileType() == TILE_RELIC &&
                                chamber.currentState == Chamber::REVEALED && isBare && hasPulledLevers();
        bool opensForWater = isThirsty(chamber) && carries("water");
        if (chamber.currentState != Chamber::OPEN && !opensForVisitors && !opensForWater) return;
        Vec2i cell = map()->getTileCoord(chamber.toGlobal(chamber.getCenter()));
        offer(cell, RELIC, ways.to(cell));
    });
    return best;
}

void Robot::mine(const Ways& ways) {
    if (plan == Plan::Lead && punchesHole()) return hands.hold("tarrow4_drop");
    Usable* thing = tarrow()->focussedUsable;
    Carryable* load = tarrow()->focussedCarryable;
    bool liesInMine = thing && thing->globalPosition().y > kolv()->globalPosition().y + MINE_TOP;
    bool isSeat = thing && as<RemoteSeat>(thing->parent()); // not used, as the robot has a seat at home
    bool isUnwanted = thing && !seeksRelic() && as<RelicChamber>(thing->parent());
    Vec2i here = map()->getTileCoord(tarrow()->position());
    if (isUnwanted)
        shunned[here] = INFINITY; // the robot never returns here, as it could take the relic by mistake
    else if (liesInMine && !isSeat)
        use();
    // dropped on purpose, as this bomb opens the rock around it
    else if (carries("cavebomb") && !hasSpheres())
        hands.hold(Action::actionOf(tarrow()->techId, "drop"));
    else if (load && !isBallast(*load) && !isOnItsWay(*load) &&
             (load->type == "relic" || tarrow()->carriedCarryables.size() < mostLoad()))
        hands.tap(Action::actionOf(tarrow()->techId, "pickup"));
    if (rowsByItself() > 0 && here == delivery(ways) && !tarrow()->carriedCarryables.empty()) return letGo();
    if (!lastBest) lastBest = bestCell(ways);
    auto best = lastBest;
    if (!best) return;
    lastGoal = heading = *best;
    if (*best == gate())
        goHome(ways);
    else if (hasBlades())
        climbTo(ways, *best);
    else if (*best == here)
        flyTo(map()->getTilePos(here));
    else
        stepTo(ways.nextStepTo(*best, here));
}

// Lets go once all loads behind the Tarrow are in the shaft as well. The second Tarrow only flies up:
// `useSpheres` then shoots its bundle ahead.
void Robot::letGo() {
    if (hasBlades()) {
        constexpr double SECONDS_BETWEEN_THROWS = 1; // a second press too soon would throw something else
        hands.hold("ui_up");
        aim(Vec2::UP);
        if (GameWorld->runTime > lastSent + SECONDS_BETWEEN_THROWS && GameWorld->runTime > holdsUntil)
            lastSent = GameWorld->runTime, hands.tap("tarrow3_throw");
        return;
    }
    Vec2 up(kolv()->globalPosition().x, tarrow()->position().y - TILE_SIZE);
    if (hasSpheres()) return flyTo(up);
    bool isInside = std::ranges::all_of(tarrow()->carriedCarryables,
                                        [](auto& load) { return load && load->isAutoTransported; });
    if (isInside)
        hands.tap(Action::actionOf(tarrow()->techId, "drop"));
    else
        flyTo(up);
}

void Robot::use() { hands.tap(hasBlades() ? "tarrow3_pickup" : "ui_select"); }

// In the Kolv's hall loads are delivered by themselves. Then the robot sits down or flies out again.
void Robot::rest() {
    constexpr double REST_SECONDS = 6;
    Vec2 home = kolv()->globalPosition(), at = tarrow()->position() - home;
    if (std::exchange(wasInMine, false)) homecoming = GameWorld->runTime;
    bool isLoaded = !tarrow()->carriedCarryables.empty() && GameWorld->runTime < homecoming + REST_SECONDS;
    bool isNeeded =
        plan != Plan::Hide && (isCalled(REST_SECONDS) || !wish().empty() || (isHasty && isLoaded));
    if (isHasty) isLoaded = false;
    auto throughShaft = [&](Vec2 place) {
        if (std::fabs(at.x) > CLOSE_PIXELS)
            flyTo({home.x, tarrow()->position().y});
        else
            flyTo(place);
    };
    bool usesGadget = plan != Plan::Hide && !isLoaded && !isCalled(REST_SECONDS) && wantsGadget();
    if (isNeeded || isLoaded || usesGadget) {
        if (at.y > 0) return throughShaft(home + HALL);
        if (isLoaded) return flyTo(home + HALL);
        if (usesGadget) return useGadget();
        constexpr Vec2 SEAT{-22, -18};
        flyTo(home + SEAT);
        if (tarrow()->focussedUsable) use();
    } else
        throughShaft(home + Vec2(0, MINE_TOP + 12));
}
