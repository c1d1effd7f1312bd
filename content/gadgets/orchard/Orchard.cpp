/*
 * Grows a fruit between battles, buffs the player who eats it, and spends battle uses on roots or
 * shields. The host advances growth and buff time and keeps them in properties that peers follow
 * for display. The plant's state and the lists of roots and shields go through `keep`, and
 * `changed` reports to the synchronizer that they differ. Fresh and received roots and shields
 * both enter through `take`, which matches them by UID, so a record that arrives twice makes no
 * second copy.
 */
#include "content/gadgets/orchard/Orchard.h"
#include "content/kolv/Kolv.h"
#include "content/monster/Monster.h"
#include "content/shared/StateSynchronizer.h"
#include "content/tarrow/Tarrow.h"
#include "content/view/Viewports.h"
#include "content/worlds/Worldd.h"
#include "engine/render/AnimatedSprite.h"
#include "engine/render/Particles.h"
#include "engine/scene/Program.h"
#include "engine/scene/Scene.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/Tarrows.h"
#include "systems/achievements/Achievements.h"
#include "systems/audio/Sound.h"
#include "systems/data/Data.h"
#include "systems/network/Network.h"
#include "systems/network/Rights.h"
#include "systems/style/Style.h"
#include "systems/telemetry/Backend.h"
#include <algorithm>

REGISTER(Orchard, c) {
    constexpr double MOST_MINED_PER_HIT = 3; // reached by a sphere of the second Tarrow
    // The range matters because `wearOff` subtracts the amount: a negative one would lengthen the
    // buff. The host's own call for flying does not come through this message.
    c.remote("wearOff", &Orchard::wearOff, FromMember)
        .accepts(sendersPlayer, between(0, MOST_MINED_PER_HIT))
        .remote("explodeRoot", &Orchard::explodeRoot, FromHost);
}

namespace {
// Each pair names the team's property with the amount and the player's property to which it is
// added.
constexpr std::pair<const char*, const char*> BUFFS[] = {{".orchard.speedbuff", ".tarrow.speedbuff"},
                                                         {".orchard.drillbuff", ".tarrow.drillbuff"}};
constexpr double SHIELD_DISTANCE = 50; // along the hull

template <class T> std::vector<T*> living(const std::vector<Weak<T>>& all) {
    std::vector<T*> alive;
    // A handle is empty once its object is freed; objects that are done or dying are left out even
    // before that.
    for (auto& each : all)
        if (each && !each->done && !each->isDying()) alive.push_back(each.get());
    return alive;
}
} // namespace

void Orchard::onBuilt() {
    plant = child<AnimatedSprite>("Plant");
    fruit = child<AnimatedSprite>("Fruit");
}

void Orchard::onReady() {
    hang();
    Super::onReady();
    for (auto key : {".orchard.battleroots", ".orchard.battleshields"})
        Data->follow(this, teamId + key, &Orchard::learn);
    Data->follow(this, teamId + ".orchard.battleabilityuses", &Orchard::setUses);
    Data->follow(this, teamId + ".monsters.wavepresent", &Orchard::changeWave);
    Data->follow(this, teamId + ".orchard.overcharged", &Orchard::show);
    // Until here `setUses` and `changeWave` ignore what they are told, so values that existed
    // before the setup do not count as a purchase or a new wave. `learn` has no such test, so an
    // ability already owned takes effect.
    isSetUp = true;
    join("tarrows-changed-listener");
    // Called by hand for the Tarrows that are already there.
    tarrowsChanged();
    Level->addTutorial(this, "orchard", teamId);
    Level->addTutorial(this, "overcharge", teamId);
    Achievements->addIfOpen(this, "ORCHARD_LONG", teamId);
    Style->init(this);
    show();
}

void Orchard::remove() {
    // The buffs must go before the orchard does, because `addedBuffs` alone knows how much to take
    // back.
    for (Tarrow* tarrow : Tarrows->getAllOfTeam(teamId)) removeBuff(tarrow->playerId);
    free();
}

void Orchard::play(std::string_view sound) const { child<Sound>(sound)->startSound(); }
void Orchard::changed() { child<StateSynchronizer>()->changed(); }

// ---- the fruit ----

void Orchard::frame(double dt) {
    if (!Level->stage || GameWorld->softPaused(teamId)) return; // no fruit grows in a battle or pause
    if (plantReady && (untilShine -= dt) <= 0) {
        untilShine = Program::current->random.real(2, 4);
        fruit->restart("shine");
    }
    if (plantReady && (untilRustle -= dt) <= 0) {
        untilRustle = Program::current->random.real(4, 6);
        plant->restart();
    }
    // What comes before is only for show and runs on each peer; what follows changes shared
    // values.
    if (!Network->isServer()) return;
    wearByFlying(dt * GameWorld->cycleSpeed);
    if (!plantReady) grow(dt * GameWorld->cycleSpeed);
}

// The first call only fixes the growing time, so a later change of the wave interval does not
// affect a fruit under way. With 90 seconds between waves and a `growthtime` of 0.5, it takes 45
// seconds. Only the start and the ripening reach `show` and `changed`; the steps between return
// early.
void Orchard::grow(double dt) {
    if (!producing) {
        producing = true;
        grownAfter = GameWorld->getTimeBetweenWaves(teamId) * value(".orchard.growthtime");
    } else if (!GameWorld->runStarted)
        return;
    else {
        // The larger divisor covers a growing time of 0: the step is then dt / dt = 1, and the
        // fruit is ripe at once.
        double growth = value(".orchard.currentgrowth") + dt / std::max(grownAfter, dt);
        write(".orchard.currentgrowth", growth);
        if (growth < 1) return;
        plantReady = true, producing = false;
    }
    show();
    changed();
}

bool Orchard::canUse(Tarrow* tarrow, int what) const {
    return what == EAT ? plantReady : Super::canUse(tarrow, what);
}
void Orchard::used(Tarrow* tarrow, int what) {
    if (what == OVERCHARGE) return overcharge();
    // Cleared first, so that `canUse` turns away the next player.
    plantReady = false;
    play("EatSound");
    show();
    write(".orchard.currentgrowth", 0);
    if (tarrow && Network->isServer()) eat(*tarrow);
}
void Orchard::refused(Tarrow* tarrow, int what) {
    // A player who comes too late for the fruit hears no refusal, but sees that the fruit is gone.
    if (what == OVERCHARGE) Super::refused(tarrow, what);
}

// ---- the fruit's effect on a player: the host counts it down ----

void Orchard::eat(const Tarrow& eater) {
    const std::string& playerId = eater.playerId;
    double cycles = value(".orchard.buffduration");
    // A second fruit replaces the first buff instead of adding to it: 20 goes off and 20 comes on,
    // which leaves 20 and not 40.
    removeBuff(playerId);
    for (auto [amount, buff] : BUFFS)
        Data->changeByInt(playerId + buff, addedBuffs[playerId + buff] = value(amount));
    // The buff is measured in wave intervals: 2 cycles of 90 seconds make 180.
    Data->apply(playerId, ".orchard.remainingbuffduration", GameWorld->getTimeBetweenWaves(teamId) * cycles);
    Data->changeByInt(teamId + ".orchard.buffedcycles", cycles);
    Backend->event("gadget_used", {{"gadget", "orchard"}});
}
void Orchard::removeBuff(const std::string& playerId) {
    if (!Network->isServer()) return;
    for (auto [amount, buff] : BUFFS)
        if (auto added = addedBuffs.extract(playerId + buff)) Data->changeByInt(added.key(), -added.mapped());
    Data->apply(playerId, ".orchard.remainingbuffduration", 0);
}

void Orchard::wearByFlying(double dt) {
    for (Tarrow* tarrow : Tarrows->getAllOfTeam(teamId))
        wearOff(tarrow->playerId, dt * tarrow->moveDirectionInput.length());
}
// Only the player's own machine knows what that player digs.
void Orchard::tarrowsChanged() {
    for (Tarrow* tarrow : Tarrows->getAllOfTeam(teamId)) {
        if (tarrow->isPlayedHere()) tarrow->mined.connect(this, &Orchard::onTarrowMined, tarrow);
        Data->follow(this, tarrow->playerId + ".orchard.remainingbuffduration", &Orchard::showPower,
                     tarrow->playerId);
    }
}
void Orchard::showPower(std::string playerId, double left) {
    Tarrow* eater = Tarrows->getTarrow(playerId);
    auto trail = eater ? eater->child<Particles>("FruitTrail") : nullptr;
    // The trail is made at the first buff and found by its name later. When the buff ends it only
    // stops emitting and stays for the next fruit.
    if (eater && !trail && left > 0) {
        trail = eater->add(makeScene<Particles>("content/gadgets/orchard/FruitTrail"));
        trail->setName("FruitTrail");
    }
    if (trail) trail->setEmitting(left > 0);
}
void Orchard::onTarrowMined(double amount, Tarrow* tarrow) {
    // Digging without a buff sends no message.
    if (Data->ofOr(tarrow->playerId, ".orchard.remainingbuffduration", 0).real() > 0)
        Network->rpcServer(remote(this, &Orchard::wearOff, tarrow->playerId, amount));
}
void Orchard::wearOff(std::string playerId, double amount) {
    double left = Data->ofOr(playerId, ".orchard.remainingbuffduration", 0).real();
    if (left <= 0 || amount == 0) return;
    // The wear is shared out over the team, so a buff lasts longer in a larger one: mining 3 costs
    // each of two players' buffs 1.5 for their own digging. The lower bound of 1 prevents a
    // division by zero.
    left -= amount / double(std::max<size_t>(1, Tarrows->getAllOfTeam(teamId).size()));
    left > 0 ? void(Data->apply(playerId, ".orchard.remainingbuffduration", left)) : removeBuff(playerId);
}

// ---- overcharging ----

bool Orchard::canOvercharge() const {
    return !isOvercharged() && value(".orchard.overchargeabilitystrength") > 0;
}
int Orchard::strengthened(double amount) const {
    // Only the bonus is rounded: an amount of 3 with a strength of 0.5 gets round(1.5) = 2 and
    // becomes 5.
    return int(amount +
               std::round(isOvercharged() ? amount * value(".orchard.overchargeabilitystrength") : 0));
}
void Orchard::overcharge() {
    Super::overcharge();
    // `changeWave` hands out the extra uses when a wave begins, so an overcharge during the battle
    // has to add them itself.
    if (isNight())
        write(".orchard.remainingbattleuses",
              value(".orchard.remainingbattleuses") + value(".orchard.overchargeabilityuses"));
}

// ---- battle ----

Orchard::Mode Orchard::mode() const {
    // Roots win if a team has both abilities.
    return value(".orchard.battleroots") > 0     ? Mode::ROOTS
           : value(".orchard.battleshields") > 0 ? Mode::SHIELD
                                                 : Mode::NOTHING;
}
std::string Orchard::getBattleAbilityName() const {
    return mode() == Mode::ROOTS ? "upgrades.orchardbattlerooting.title"
                                 : "upgrades.orchardbattleshield.title";
}
void Orchard::learn(int bought) {
    if (bought > 0) join(teamId + "-kolv_ability1");
}
void Orchard::setUses(int uses, int before) {
    // Only the difference is added, so uses already spent stay spent: going from 2 to 3 in a
    // battle gives one more.
    if (isSetUp && uses > before && isNight())
        write(".orchard.remainingbattleuses", value(".orchard.remainingbattleuses") + uses - before);
}
void Orchard::changeWave(bool isPresent, bool wasPresent) {
    if (!isSetUp || (!isPresent && !wasPresent)) return;
    double more = isOvercharged() ? value(".orchard.overchargeabilityuses") : 0;
    // With 2 uses and 1 from overcharging, a wave starts with 3. Its end sets 0, so unused ones do
    // not carry over.
    write(".orchard.remainingbattleuses", isPresent ? value(".orchard.battleabilityuses") + more : 0);
}

bool Orchard::executeBattle1() {
    // Roots that hold a monster explode first, and that costs no use. Only if none does are new
    // roots planted.
    if (mode() == Mode::ROOTS && value(".orchard.battlerootexplosion") > 0 && explodeRoots()) return true;
    bool hasRoots = mode() == Mode::ROOTS;
    if (!spendUse(".orchard.remainingbattleuses", hasRoots ? "ROOTS" : "SHIELD")) return false;
    play(hasRoots ? "RootsSound" : "ShieldsSound");
    // The other peers get the new roots and shields as records through `keep`.
    if (Network->isServer()) hasRoots ? spawnRoots() : spawnShields();
    return true;
}

// ---- roots: only the host's copies catch monsters, and the others hear of it ----

std::vector<OrchardRoot*> Orchard::liveRoots() const { return living(roots); }

void Orchard::spawnRoots() {
    Random& dice = Program::current->random;
    auto world = Worldd::of(teamId);
    std::vector<Path*> ways;
    for (auto side : {Const::LEFT, Const::RIGHT})
        for (Path* way : world ? world->getPaths("walk_medium", side) : ways) ways.push_back(way);
    if (ways.empty()) return;
    // A shuffle, after which the modulo below uses each path once before any repeats: 5 roots on 3
    // paths fall as 2, 2 and 1.
    for (size_t last = ways.size() - 1; last > 0; --last)
        std::swap(ways[last], ways[size_t(dice.whole(0, int(last)))]);
    double delay = 0;
    for (int i = 0, count = strengthened(value(".orchard.battleroots")); i < count; ++i) {
        constexpr double START_DEPTH = 2; // pixels below the path, so that the roots come out of the ground
        Path* way = ways[size_t(i) % ways.size()];
        // The place lies between 50 and 80 percent of the way along the path.
        Vec2 place = way->toGlobal(way->curve->at(way->curve->length() * dice.real(0.5, 0.8)));
        RootRecord root{.UID = dice.whole(), .position = place + Vec2(0, START_DEPTH)};
        // The record is copied into the task, so UID and place are settled now although the root
        // appears later. The first has no delay, the third comes after 0.4 to 0.7 seconds.
        after(delay, [=, this] { take(root), changed(); });
        delay += dice.real(0.2, 0.35);
    }
}

void Orchard::take(const RootRecord& record) {
    auto alive = liveRoots();
    auto known = std::ranges::find(alive, record.UID, &OrchardRoot::UID);
    OrchardRoot* root = known == alive.end() ? nullptr : *known;
    // A known root keeps its node and place; only its catch is brought up to date below.
    if (!root) {
        if (!Level->viewports) return;
        root = makeScene<OrchardRoot>("content/gadgets/orchard/OrchardRoot");
        root->teamId = teamId, root->UID = record.UID;
        root->setPosition(record.position);
        root->changed.connect(this, &Orchard::changed);
        std::erase_if(roots, [](auto& each) { return !each; });
        roots.emplace_back(root);
        Level->viewports->addMonster(root);
    }
    // A monster number of 0 stands for an empty root.
    if (auto director = WaveDirector::of(teamId); director && record.monster != 0)
        root->catchMonster(as<Monster>(director->getMonster(record.monster)), record.left);
}

// The count includes only roots with a catch and gives each its turn in the row. Peers count as
// well, so that `executeBattle1` gets its answer there, but only the host sends the explosions,
// with the strength it has worked out.
bool Orchard::explodeRoots() {
    int index = 0;
    for (OrchardRoot* root : liveRoots()) {
        if (!root->hasCatch()) continue;
        double strength = isOvercharged() ? value(".orchard.overchargeabilitystrength") : 0;
        if (Network->isServer())
            child<StateSynchronizer>()->networkRpc(
                remote(this, &Orchard::explodeRoot, root->UID, index, strength), HERE_TOO);
        ++index;
    }
    return index > 0;
}
void Orchard::explodeRoot(int64_t uid, int index, double strength) {
    for (OrchardRoot* root : liveRoots())
        if (root->UID == uid) root->explode(index, strength);
}

// ---- shields, in one row or two ----

std::vector<OrchardShield*> Orchard::liveShields() const { return living(shields); }

void Orchard::spawnShields() {
    // A new use replaces the shields that still stand instead of adding to them.
    for (OrchardShield* old : liveShields()) old->dissolve();
    // A hull of 300 gives ceil(6) - 1 = 5 shields, one of 320 gives 6. A second row has one more
    // and reaches a little further to both sides.
    int count = int(std::ceil(ancestor<Kolv>()->getCupolaLength() / SHIELD_DISTANCE)) - 1;
    spawnRow(std::max(count, 1), 0.17, 0.66, false);
    if (value(".orchard.battleshields") >= 2) spawnRow(std::max(count, 1) + 1, 0.15, 0.7, true);
    changed();
}
void Orchard::spawnRow(int count, double first, double width, bool outer) {
    auto kolv = ancestor<Kolv>();
    Vec2 middle(kolv->globalPosition().x, 0);
    for (int i = 0; i < count; ++i) {
        // Three shields of the inner row stand at 0.17, 0.5 and 0.83. A single one goes to the
        // middle, which also avoids dividing by zero.
        auto spot = kolv->getCupolaPosition(count > 1 ? first + width * i / (count - 1) : 0.5);
        take(ShieldRecord{.UID = Program::current->random.whole(),
                          .position = spot.position - middle + Vec2(0, outer ? -18 : -5).rotated(spot.angle),
                          .rotation = spot.angle,
                          .remainingHp = strengthened(value(".orchard.battleshieldhp")),
                          .outer = outer});
    }
}

void Orchard::take(const ShieldRecord& record) {
    // Unlike a root, a shield that is already known takes nothing from the record.
    for (OrchardShield* known : liveShields())
        if (known->record.UID == record.UID) return;
    auto shield = makeScene<OrchardShield>("content/gadgets/orchard/OrchardShield");
    shield->teamId = teamId;
    shield->record = record;
    shield->exhausted.connect(this, &Orchard::changed);
    std::erase_if(shields, [](auto& each) { return !each; });
    shields.emplace_back(shield);
    ancestor<Kolv>()->add(shield);
    // The UID is the seed, so each peer gets the same value for the same shield without sending
    // it.
    shield->init(Random(uint64_t(record.UID)).real(0, 0.8));
}

// ---- state for peers and saves ----

void Orchard::keep(SaveRecord& save) {
    // The lists start with what stands here. Writing stores them; reading replaces them with what
    // the record holds, and the rest of the method brings the nodes into line.
    std::vector<RootRecord> rootsThere;
    std::vector<ShieldRecord> shieldsThere;
    for (OrchardRoot* root : liveRoots()) rootsThere.push_back(root->record());
    for (OrchardShield* shield : liveShields()) shieldsThere.push_back(shield->record);
    save.as("station", 200)("plantReady", plantReady)("producing", producing);
    save("roots", rootsThere)("shields", shieldsThere);
    // Peers do without these two, because only the host grows fruit and removes buffs.
    save.forSaves("grownAfter", grownAfter).forSaves("addedBuffs", addedBuffs);
    if (!save.isReading() || !isInTree()) return;
    auto isGone = [](auto& there, int64_t uid) {
        return std::ranges::none_of(there, [=](auto& each) { return each.UID == uid; });
    };
    // What the record no longer lists dissolves first; then `take` adds what is new and skips or
    // updates the rest.
    for (OrchardRoot* root : liveRoots())
        if (isGone(rootsThere, root->UID)) root->dissolve();
    for (OrchardShield* shield : liveShields())
        if (isGone(shieldsThere, shield->record.UID)) shield->dissolve();
    for (auto& root : rootsThere) take(root);
    for (auto& shield : shieldsThere) take(shield);
    show();
}

void Orchard::show() {
    // A ripe fruit goes before overcharging in the choice of look, and a kolv without a look of
    // its own borrows that of `kolv1`.
    plant->ensure((plantReady        ? "fruit_"
                   : isOvercharged() ? "overcharged_"
                                     : "growing_") +
                  (plant->hasAnimation("fruit_" + kolvId) ? kolvId : "kolv1"));
    fruit->setVisible(plantReady);
    // `show` runs on many occasions, so the last state is kept and the sound comes only when the
    // fruit turns ripe.
    if (std::exchange(wasReady, plantReady) != plantReady && plantReady) play("FruitSound");
    auto growing = child<Sound>("GrowingSound");
    producing ? growing->startIfNotPlaying() : growing->stopIfPlaying();
}
