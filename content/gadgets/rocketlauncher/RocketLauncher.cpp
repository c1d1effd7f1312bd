/*
 * Runs a rack of rockets that recharge one by one during a wave. Each slot holds a delay, a height
 * and a restock time; handlers for the team's data set these, and `frame` turns them into sprites
 * that rise and sink. On a press the host picks an armed slot and a target and sends shootRocket,
 * by which every peer builds its own copy of the rocket. Later targets also come from the host,
 * through setRocketTarget, and find the copy by its UID.
 */
#include "content/gadgets/rocketlauncher/RocketLauncher.h"
#include "content/gadgets/rocketlauncher/Rocket.h"
#include "content/kolv/Kolv.h"
#include "content/shared/StateSynchronizer.h"
#include "content/weapons/Battlefield.h"
#include "engine/net/Limits.h"
#include "engine/net/Net.h"
#include "engine/render/Sprite.h"
#include "engine/scene/Scene.h"
#include "systems/audio/Sound.h"
#include "systems/data/Data.h"
#include "systems/data/Kinds.h"
#include "systems/network/Network.h"
#include "systems/style/Style.h"

// shootRocket uses the index on `slots` without a test of its own, so the range is checked here.
REGISTER(RocketLauncher, c) {
    c.remote("shoot_rocket", &RocketLauncher::shootRocket, FromHost)
        .accepts(between(0, MOST_ROCKETS - 1))
        .remote("setRocketTarget", &RocketLauncher::setRocketTarget, FromHost);
}

namespace {
constexpr double RISE_SECONDS = 0.1;
// The pause between two rockets that rise one after the other is drawn from this range.
constexpr double LEAST_PAUSE_SECONDS = 0.01, MOST_PAUSE_SECONDS = 0.2;
const std::string FOLDER = "content/gadgets/rocketlauncher/";
} // namespace

void RocketLauncher::onBuilt() {
    // The sprites count from 1, the slots from 0. They have to be found before onReady, as
    // setStage uses them.
    for (size_t i = 0; i < slots.size(); ++i)
        slots[i].rocket = descendant<Sprite>("Rocket" + std::to_string(i + 1));
}
void RocketLauncher::onReady() {
    Style->init(this);
    Data->follow(this, teamId + ".rocketlauncher.rockets", &RocketLauncher::setCount);
    Data->follow(this, teamId + ".rocketlauncher.rocketstage", &RocketLauncher::setStage);
    Data->follow(this, teamId + ".rocketlauncher.rechargetime", &RocketLauncher::setRechargeTime);
    Data->follow(this, teamId + ".monsters.wavepresent", &RocketLauncher::setWave);
    join(teamId + "-kolv_ability2");
}
// Moves the launcher to where the Kolv's weapon doesn't hide the rockets.
void RocketLauncher::mountedOn(Kolv& kolv) {
    Value place = traitOf(kolv.techId, "launcher");
    // The shift is added to the present position, so a second call would move the launcher again.
    setPosition(position() + Vec2(place.dict().get("x").real(), 0));
}

// ---- the rack ----

// Lets the rockets rise or sink one after the other. Returns the seconds after which all have done so.
double RocketLauncher::inTurn(int from, int to) {
    double wait = 0;
    for (int i = from; i < to; ++i) {
        slots[size_t(i)].delay = wait;
        // A rocket waits 0.11 to 0.3 seconds longer than the one before it, so ten take between
        // 1.1 and 3 seconds. An empty range returns 0.
        wait += RISE_SECONDS + Program::current->random.real(LEAST_PAUSE_SECONDS, MOST_PAUSE_SECONDS);
    }
    return wait;
}

void RocketLauncher::setCount(int number) {
    int before = std::exchange(count, clamp(number, 0, int(slots.size())));
    child<Sprite>("Rack")->setFrame(count >= 10 ? 3 : count >= 6 ? 2 : count >= 3 ? 1 : 0);
    if (!active) return;
    // When the number falls, this range and the next one are empty; `frame` then lowers the
    // surplus rockets, which are no longer below `count`.
    inTurn(before, count);
    // New rockets can't be fired before they have risen. With a delay of 0.5 the restock is 0.6,
    // and it gets down to the 0.1 needed for rising just as the delay ends.
    for (int i = before; i < count; ++i) slots[size_t(i)].restock = slots[size_t(i)].delay + RISE_SECONDS;
}
void RocketLauncher::setStage(int stage) {
    for (auto& slot : slots) slot.rocket->setFrame(stage - 1);
}
void RocketLauncher::setRechargeTime(double seconds) {
    // Slots that are loading start over with the new time, however long they have waited. Loaded
    // ones stay loaded.
    for (auto& slot : slots)
        if (slot.restock > 0) slot.restock = seconds + RISE_SECONDS;
}
void RocketLauncher::setWave(bool isPresent) {
    // A repeated value has to be ignored, as the next line loads every slot.
    if (std::exchange(active, isPresent) == isPresent) return;
    for (auto& slot : slots) slot.restock = 0;
    // At the start of a wave the rockets that the team owns rise; at its end the delays cover the
    // whole rack.
    inTurn(0, isPresent ? count : int(slots.size()));
}

void RocketLauncher::frame(double dt) {
    for (int i = 0; i < int(slots.size()); ++i) {
        Slot& slot = slots[size_t(i)];
        if (active && slot.restock > 0) slot.restock -= dt;
        // A rocket comes up during the last 0.1 seconds of its restock. With a recharge time of 5,
        // a shot sets 5.1, so the slot stays empty for 5 seconds and is armed when the rocket
        // stands at full height.
        bool isUp = active && i < count && slot.restock <= RISE_SECONDS;
        if ((slot.delay -= dt) <= 0) slot.height = moveToward(slot.height, isUp, dt / RISE_SECONDS);
        slot.rocket->setVisible(slot.height > 0);
        slot.rocket->setScale({1, slot.height});
    }
}

// ---- a press: only the host launches, and tells the others from which place ----

int RocketLauncher::armedSlot() const {
    // Takes the first loaded slot, or -1 outside a wave or while all are loading. A rocket that is
    // still rising doesn't count.
    for (int i = 0; active && i < count; ++i)
        if (slots[size_t(i)].restock <= 0) return i;
    return -1;
}

bool RocketLauncher::executeBattle2() {
    if (canShoot())
        child<Sound>("PressSound")->startSound();
    else if (net().sender() == net().ownId()) // only the player who pressed hears the refusal
        child<Sound>("CannotFireSound")->startSound();
    // Other peers stop at the sound; the slot, the UID and the target are chosen by the host, so
    // that all copies agree.
    if (canShoot() && Network->isServer()) {
        int64_t uid = Program::current->random.whole();
        child<StateSynchronizer>()->networkRpc(
            remote(this, &RocketLauncher::shootRocket, armedSlot(), uid, findRocketTarget()), HERE_TOO);
    }
    return false;
}

void RocketLauncher::shootRocket(int index, int64_t rocketUID, int64_t targetUID) {
    Slot& slot = slots[size_t(index)];
    // Each peer restarts the slot's time itself, which keeps the racks alike without further
    // messages.
    slot.restock = value(".rocketlauncher.rechargetime") + RISE_SECONDS;
    slot.height = 0;
    child<Sound>("FireSound")->startSound();

    Vec2 place = slot.rocket->globalPosition();
    auto smoke = makeScene<Node2D>(FOLDER + "rocket_fire_effects");
    smoke->setPosition(place);
    Battlefield::addEffect(smoke);

    auto rocket = makeScene<Rocket>(FOLDER + "Rocket");
    rocket->teamId = teamId;
    rocket->UID = rocketUID;
    rocket->setPosition(place);
    // Holds the UID and not the pointer, as the host's answer has to name the rocket to the other
    // peers.
    rocket->requestNewTarget.connect(this, [this, rocketUID] { retarget(rocketUID); });
    std::erase_if(rockets, [](auto& each) { return !each; });
    rockets.emplace_back(rocket);
    // Has to come after the rocket is in `rockets`, since setRocketTarget searches there. A target
    // of -1 leaves it without one.
    setRocketTarget(rocketUID, targetUID);
    Battlefield::add(rocket);
}

// ---- targets ----

std::vector<Rocket*> RocketLauncher::flying() const {
    std::vector<Rocket*> all;
    for (auto& rocket : rockets)
        if (rocket && !rocket->done) all.push_back(rocket.get());
    return all;
}

// The monster with the most health when unhurt. Monsters without a rocket on its way to them come first.
int64_t RocketLauncher::findRocketTarget() const {
    auto inTheAir = flying();
    auto isTargeted = [&](const Monster& monster) {
        return std::ranges::any_of(inTheAir,
                                   [&](Rocket* rocket) { return rocket->target.get() == &monster; });
    };
    int64_t best = -1;
    std::pair<bool, double> most;
    tree().each<Monster>(teamId + "-monster", [&](Monster& monster) {
        if (!monster.canBeHit() || monster.invulnerable || !monster.alive()) return;
        // Pairs compare the flag first: an untargeted monster with 50 health beats a targeted one
        // with 900. Health decides between equals, and on a tie the first one found stays.
        std::pair<bool, double> rank{!isTargeted(monster), monster.maxHealth};
        if (best >= 0 && rank <= most) return;
        best = monster.UID, most = rank;
    });
    return best;
}
void RocketLauncher::retarget(int64_t rocketUID) {
    // Rockets without a target ask in each step on every peer, but the host alone answers. If it
    // finds no monster it sends nothing, and the next step asks again.
    int64_t targetUID = Network->isServer() ? findRocketTarget() : -1;
    if (targetUID >= 0)
        child<StateSynchronizer>()->networkRpc(
            remote(this, &RocketLauncher::setRocketTarget, rocketUID, targetUID), HERE_TOO);
}
void RocketLauncher::setRocketTarget(int64_t rocketUID, int64_t targetUID) {
    auto director = WaveDirector::of(teamId);
    auto monster = director ? as<Monster>(director->getMonster(targetUID)) : nullptr;
    // -1 is a valid message for no target; just an unknown UID from 0 up is refused.
    if (!monster && targetUID >= 0) net().refuse("a rocket's target", "there is no such monster");
    for (auto rocket : flying())
        if (monster && rocket->UID == rocketUID) rocket->target = monster;
}

void RocketLauncher::keep(SaveRecord& save) {
    std::vector<double> left;
    for (auto& slot : slots) left.push_back(slot.restock);
    save.as("station", 200)("restock", left);
    // When reading, `left` now holds the saved times. They are used only if their number fits the
    // rack; otherwise the slots keep what they have.
    if (!save.isReading() || left.size() != slots.size()) return;
    for (size_t i = 0; i < slots.size(); ++i) slots[i].restock = left[i];
}
