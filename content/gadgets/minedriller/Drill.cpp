/*
 * Sets up a team's drilling rig from its properties and saves and restores where its parts stand.
 * The first shaft is registered before the properties are followed, and later changes add shafts,
 * add or remove side drillers, or pass the magnetic switch on to the shafts. The middle shaft has
 * to stay first in `shafts`, because its length limits how deep side drillers go and keep()
 * matches saved heads to shafts by their place in the list.
 */
#include "content/gadgets/minedriller/Drill.h"
#include "content/gadgets/minedriller/DrillShaft.h"
#include "content/gadgets/minedriller/SideDriller.h"
#include "content/gadgets/minedriller/TileToucher.h"
#include "content/shared/StateSynchronizer.h"
#include "engine/scene/Scene.h"
#include "game/GameWorld.h"
#include "systems/data/Data.h"
#include "systems/network/Network.h"
#include "systems/style/Style.h"

REGISTER(Drill, c) {}

namespace {
constexpr std::pair<const char*, int> BESIDE[] = {{"DrillLeft", -1}, {"DrillRight", 1}};
constexpr double FIRST_SIDE_DEPTH = 60, SIDE_DISTANCE = 48;
} // namespace

void Drill::onReady() {
    addShaft(child<DrillShaft>());
    Style->init(this);
    Data->follow(this, teamId + ".drill.widetunnel", &Drill::setWide);
    Data->follow(this, teamId + ".drill.sides", &Drill::setSides);
    Data->follow(this, teamId + ".drill.magnetic", &Drill::setMagnetic);
}

double Drill::sideMaxDepth() const { return shafts[0]->length(); }

// The host sends the drills' places after each tile that a drill head destroys, so that they stand alike on
// all machines.
void Drill::addShaft(DrillShaft* shaft) {
    shafts.push_back(shaft);
    shaft->head->teamId = teamId;
    if (Network->isServer())
        shaft->head->tileDestroyed.connect(this, [this] { child<StateSynchronizer>()->changed(); });
}

void Drill::setWide(bool isWide) {
    // Widening works in one direction: false doesn't take the outer shafts away, and a second true
    // adds none.
    if (!isWide || shafts.size() > 1) return;
    for (auto [name, side] : BESIDE) {
        auto shaft = makeScene<DrillShaft>("content/gadgets/minedriller/DrillShaft");
        shaft->setName(name);
        shaft->setPosition(Vec2::RIGHT * side * GameWorldService::TILE_SIZE);
        // A new head may start in rock that it can't drill; with this flag it moves on through it
        // until it meets an open or drillable cell.
        shaft->head->setMotion({.passThroughIndestructibleRock = true});
        insert(0, shaft);
        Style->init(shaft);
        addShaft(shaft);
    }
    // The new shafts missed earlier calls of setMagnetic(), so the current value is applied again.
    setMagnetic(bool(Data->ofOr(teamId, ".drill.magnetic", false)));
}
void Drill::setMagnetic(bool on) {
    for (DrillShaft* shaft : shafts) shaft->setMagnetic(on);
}

// When the team loses side drillers, the newest ones are removed first.
void Drill::setSides(int count) {
    while (int(sideDrillers.size()) > count) sideDrillers.back()->free(), sideDrillers.pop_back();
    while (int(sideDrillers.size()) < count) {
        auto driller = makeScene<SideDriller>("content/gadgets/minedriller/SideDriller");
        driller->setName("SideDriller" + std::to_string(sideDrillers.size() + 1));
        driller->teamId = teamId;
        auto number = double(sideDrillers.size());
        // The higher value wins. With a shaft of 400 pixels, the first two go to max(60, 120) =
        // 120 and max(108, 240) = 240, before placeAt() moves them to the middle of a cell.
        driller->placeAt(
            std::max(FIRST_SIDE_DEPTH + SIDE_DISTANCE * number, sideMaxDepth() * 0.3 * (1 + number)));
        sideDrillers.push_back(driller);
        add(driller);
    }
}

// The numbers of heads and side drillers follow from properties, which are loaded first.
void Drill::keep(SaveRecord& save) {
    save.as("station", 200);
    std::vector<TileToucher::Motion> heads;
    for (DrillShaft* shaft : shafts) heads.push_back(shaft->head->motion());
    save("heads", heads);
    List drillers;
    for (SideDriller* driller : sideDrillers) drillers.push(driller->serialize());
    Value saved = drillers;
    save.forSaves("sideDrillerData", saved);
    if (!save.isReading()) return;
    // The shorter list sets the limit, so surplus records or shafts are passed over.
    for (size_t i = 0; i < std::min(heads.size(), shafts.size()); ++i) shafts[i]->head->setMotion(heads[i]);
    // Between peers, each side driller reports its own state through its own synchronizer.
    if (save.isForPeers()) return;
    for (size_t i = 0; i < std::min(saved.list().size(), sideDrillers.size()); ++i)
        sideDrillers[i]->deserialize(saved.list()[i].dict());
}
