/*
 * Lets players stack fuel on a furnace and burns it wave by wave to delay the monsters. A choice
 * in the popup comes to `fuelSelected`, which sends it to the host; `serverApplyFuel` checks it
 * and moves a lump from the stock to the stack. With each new wave, the host calls `burn` for each
 * fuel. The state of the fuel lies in the team's properties, and the pictures follow these instead
 * of the calls.
 */
#include "content/gadgets/furnace/FurnaceStation.h"
#include "content/gadgets/furnace/FurnacePopup.h"
#include "content/shared/StateSynchronizer.h"
#include "content/tarrow/Tarrow.h"
#include "engine/net/Net.h"
#include "engine/render/AnimatedSprite.h"
#include "engine/render/Sprite.h"
#include "engine/scene/Tween.h"
#include "game/SaveGame.h"
#include "game/Tarrows.h"
#include "systems/audio/Sound.h"
#include "systems/network/Network.h"
#include "systems/network/Rights.h"
#include "systems/style/Style.h"
#include <algorithm>

REGISTER(FurnaceStation, c) {
    c.remote("serverApplyFuel", &FurnaceStation::serverApplyFuel, FromMember)
        .accepts(sendersPlayer)
        .remote("playFuelSound", &FurnaceStation::playFuelSound, FromHost);
}

namespace {
constexpr const char* PILES[] = {"IronStack", "WaterStack"};
constexpr double LUMP_HEIGHT = 4, LUMP_SHIFT = 5, GROWTH_SECONDS = 0.2;
} // namespace

void FurnaceStation::onReady() {
    Style->init(this);
    // These sounds also play in a pause, as a game for one player stands still while the fuel is chosen.
    for (auto sound : {"IronSound", "WaterSound"}) child(sound)->setAwake(true);
    for (int i = 0; i < int(FUELS.size()); ++i) {
        const Fuel& fuel = FUELS[size_t(i)];
        Data->follow(this, teamId + fuel.maxStack, &FurnaceStation::setPlaces, i);
        Data->follow(this, teamId + fuel.stack, &FurnaceStation::showStack, i);
        Data->follow(this, teamId + fuel.isBurning, &FurnaceStation::showFire);
    }
    Data->follow(this, teamId + ".monsters.cycle", &FurnaceStation::waveCame);
}

// ---- players at the furnace ----

bool FurnaceStation::canFocusUse(Tarrow*) { return FUELS[0].of(teamId, FUELS[0].maxStack) > 0; }
bool FurnaceStation::useHit(Tarrow* tarrow) {
    return canFocusUse(tarrow) && FurnacePopup::open(this, tarrow);
}

void FurnaceStation::fuelSelected(Tarrow* tarrow, const std::string& resource) {
    child<StateSynchronizer>()->rpcServer(
        remote(this, &FurnaceStation::serverApplyFuel, tarrow->playerId, resource));
}

// Adds fuel. This also works in a pause, as a game for one player stands still while the fuel is chosen.
void FurnaceStation::serverApplyFuel(std::string playerId, std::string resource) {
    if (!Network->isServer()) return;
    Tarrow* tarrow = Tarrows->getTarrow(playerId);
    if (tarrow && tarrow->teamId != teamId) return net().refuse("fuel", "it is not the sender's furnace");
    auto fuel = std::ranges::find(FUELS, resource, &Fuel::resource);
    if (fuel == FUELS.end()) return net().refuse("fuel", "that doesn't burn");
    if (!fuel->canBeAdded(teamId)) return; // another player may have used the last lump
    // Both must hold. While the last lump delays its final wave, `remaining` is already 0 but the
    // fuel still counts as burning, and a new lump then waits on the stack for the next wave.
    bool isCold = fuel->of(teamId, fuel->remaining) == 0 && !Data->ofOr(teamId, fuel->isBurning, false);
    child<StateSynchronizer>()->networkRpc(remote(this, &FurnaceStation::playFuelSound, resource), HERE_TOO);
    Data->changeByInt(teamId + fuel->inventory, -1);
    Data->changeByInt(teamId + fuel->stack, 1);
    // Comes after the stack has grown, as `burn` takes its lump from there. Thus the new fuel
    // already delays the next wave.
    if (isCold) burn(*fuel);
}
void FurnaceStation::playFuelSound(std::string resource) {
    child<Sound>(resource == "iron" ? "IronSound" : "WaterSound")->startSound();
}

// ---- once a wave, on the host ----

void FurnaceStation::waveCame(int cycle) {
    // `lastCycle` is updated before the checks, so a peer that isn't the host, or is loading,
    // keeps up too. As long as it was negative, the new value is only remembered.
    int before = std::exchange(lastCycle, cycle);
    if (before < 0 || before == cycle || !Network->isServer() || SaveGame->currentLoadingSavegame) return;
    for (auto& fuel : FUELS) burn(fuel);
    holdBack(Data->ofOr(teamId, ".furnace.wavedelay", 0).real());
}
// Uses up one wave of a fuel. With a duration of 3, one lump and nothing burning, the first call
// empties the stack and leaves `remaining` at 2, the next two leave 1 and 0, and each of the three
// adds a delay. The fourth finds nothing and puts the fire out.
void FurnaceStation::burn(const Fuel& fuel) const {
    if (fuel.of(teamId, fuel.remaining) == 0) {
        bool hasMore = fuel.of(teamId, fuel.stack) > 0;
        Data->apply(teamId, fuel.isBurning, hasMore);
        if (!hasMore) return;
        Data->changeByInt(teamId + fuel.stack, -1);
        Data->changeByInt(teamId + fuel.remaining, fuel.of(teamId, fuel.duration));
    }
    Data->changeByInt(teamId + fuel.remaining, -1);
    holdBack(Data->ofOr(teamId, fuel.delay, 0).real());
}
void FurnaceStation::holdBack(double seconds) const {
    if (seconds != 0) Data->changeByInt(teamId + ".monsters.wavedelay", seconds);
}

// ---- pictures ----

void FurnaceStation::flip() {
    Super::flip();
    side = -side;
}

// Stacks lumps one above the other, a little untidily.
void FurnaceStation::setPlaces(int fuel, int count) {
    auto& stack = stacks[size_t(fuel)];
    auto pile = child<Node2D>(PILES[fuel]);
    for (; int(stack.size()) > count; stack.pop_back()) stack.back()->free();
    while (int(stack.size()) < count) {
        int i = int(stack.size());
        auto lump = pile->add(make<Sprite>());
        lump->setTexture(
            Texture::load(std::string("content/gadgets/furnace/lump_") + FUELS[size_t(fuel)].resource));
        // Every second lump is shifted: the one at index 3 lies 12 pixels up, and 4 to 6 times
        // `side` across.
        lump->setPosition(
            {side * (Program::current->random.whole(-1, 1) + (i % 2 ? LUMP_SHIFT : 0)), -LUMP_HEIGHT * i});
        lump->hide();
        stack.push_back(lump);
    }
    Style->init(pile);
    showStack(fuel);
    showFire();
}

void FurnaceStation::showStack(int fuel) {
    int64_t count = FUELS[size_t(fuel)].of(teamId, FUELS[size_t(fuel)].stack);
    for (size_t i = 0; i < stacks[size_t(fuel)].size(); ++i) {
        Sprite* lump = stacks[size_t(fuel)][i];
        bool lies = int64_t(i) < count;
        // A shrinking lump is still visible, so its mark tells that it no longer counts as lying.
        if (lies == (lump->isVisible() && !lump->hasMark("leaves"))) continue;
        lies ? lump->removeMark("leaves") : lump->setMark("leaves", Value(true));
        if (lies) lump->show(), lump->setScale({});
        lump->tween()
            .to(lump, "scale", lies ? Vec2::ONE : Vec2(), GROWTH_SECONDS)
            .ease(Easing::Quad)
            .call([lump] {
                // The lump may have come back while it shrank; then the mark is gone, and it must
                // stay.
                if (lump->hasMark("leaves")) lump->hide();
            });
    }
}

void FurnaceStation::showFire() {
    // Room for water gives the stove its second pipe, even while nothing burns.
    bool isDouble = FUELS[1].of(teamId, FUELS[1].maxStack) > 0;
    bool burnsIron = bool(Data->ofOr(teamId, FUELS[0].isBurning, false)),
         burnsWater = bool(Data->ofOr(teamId, FUELS[1].isBurning, false));
    std::string fire = burnsIron && burnsWater ? "both" : burnsIron ? "iron" : burnsWater ? "water" : "cold";
    child<AnimatedSprite>("Sprite")->ensure((isDouble ? "double_" : "single_") + fire);
}
