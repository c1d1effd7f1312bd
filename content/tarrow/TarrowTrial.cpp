/*
 * Builds a small mine from rows of letters and, if a flight is prepared, steers the first player's
 * Tarrow through it. onReady() digs the mine first, because the start cell and the map that the
 * later steps need are set there, and then adds the pilot, the camera and the drops. From then on
 * each physics step advances `time`, fly() picks the leg for that moment and steer() turns it into
 * input.
 */
#include "content/tarrow/TarrowTrial.h"
#include "content/map/Map.h"
#include "content/map/drops/Drops.h"
#include "content/shared/Carryable.h"
#include "content/shared/LightLineOfSight.h"
#include "content/tarrow/Tarrow.h"
#include "content/tarrow/TarrowInputProcessor.h"
#include "engine/input/Input.h"
#include "engine/render/Camera.h"
#include "engine/scene/Scene.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/Tarrows.h"
#include "systems/data/Data.h"
#include "systems/network/Network.h"
#include <algorithm>

REGISTER(TarrowTrial, c) {
    c.field("tarrowId", &TarrowTrial::tarrowId)
        .field("mine", &TarrowTrial::mine)
        .field("lamps", &TarrowTrial::lamps)
        .field("cargo", &TarrowTrial::cargo)
        .field("flight", &TarrowTrial::flight)
        .field("values", &TarrowTrial::values)
        .field("towsAll", &TarrowTrial::towsAll);
}

void TarrowTrial::addTarrow(Tarrow* tarrow) { add(tarrow); }
void TarrowTrial::onReady() {
    Level->stage = this;
    Node::join("world"); // so that the trial stands still in a pause
    GameWorld->prepareCleanData();
    digMine();
    // Without a flight, only the mine is set up: no pilot, camera or cargo.
    if (flight.empty()) return;
    pilot = join("player1", Network->peerId(), firstPlace());
    for (auto& [key, value] : values) Data->apply("player1." + key.text(), value);
    // Any key press ends the prepared flight. From then on the player steers.
    input().unhandled.connect(this, [this](InputEvent& event) {
        // Releases return before the exchange, so they don't end the flight. The first press
        // empties `flight`; later presses find it empty and return, so the input processor is made
        // once.
        if (!event.pressed || std::exchange(flight, {}).empty()) return;
        TarrowInputProcessor::makeFor(pilot)->integrate(this);
    });
    auto camera = add(make<Camera>());
    camera->setPosition(map->getTilePos({0, int(mine.size()) / 2}));
    camera->setZoom({4, 4});
    Random& dice = Program::current->random;
    for (auto& type : cargo) {
        double x = dice.real(-25, 25), y = dice.real(0, 15);
        if (auto drop = Level->drops->networkSpawn({.type = type, .position = firstPlace() + Vec2(x, y)});
            drop && towsAll)
            drop->later([this, drop] { pilot->attachCarry(drop); });
    }
}

void TarrowTrial::digMine() {
    MapData grid;
    // Column 0 is the middle: 7 letters give columns -3 to 3, and 6 letters give -3 to 2. The
    // first row sets the width, so no other row may be shorter.
    int width = int(mine.empty() ? 0 : mine[0].size()), left = width / 2;
    auto cell = [&](int x, int y, int hardness, int resource) {
        grid.setBiomev({x, y}, 0);
        grid.setHardnessv({x, y}, hardness);
        grid.setResourcev({x, y}, resource);
    };
    for (int y = -1; y <= int(mine.size()); ++y)
        for (int x = -1 - left; x <= width - left; ++x) {
            bool inside = y >= 0 && y < int(mine.size()) && x >= -left && x < width - left;
            // Cells outside the rows count as '5', which makes the border around the mine.
            char sign = inside ? mine[size_t(y)][size_t(x + left)] : '5';
            // The place in this string is the resource number: i is 0, w is 1, s is 2.
            constexpr std::string_view ORES = "iws";
            if (sign == 'T') startCell = {x, y};
            if (sign == '.' || sign == 'T')
                cell(x, y, 0, TILE_EMPTY);
            else if (size_t ore = ORES.find(sign); ore != ORES.npos)
                cell(x, y, HARDNESS_SOFT, int(ore));
            else
                cell(x, y, sign - '0', sign == '5' ? TILE_BORDER : TILE_DIRT_START);
        }
    map = add(makeScene<Map>("content/map/Map"));
    Level->map = map;
    Level->drops = as<Drops>(map->dropSystem);
    map->biomes = {"grey"};
    map->setTileData(std::move(grid));
    map->init();
    map->revealInitialState(startCell);
    for (Vec2i cell : lamps) {
        auto lamp = make<LightLineOfSight>();
        lamp->lightSize = 128;
        lamp->setPosition(map->getTilePos(cell));
        map->add(lamp);
    }
}

Vec2 TarrowTrial::firstPlace() const { return map->getTilePos(startCell); }

Tarrow* TarrowTrial::makeTarrow(const std::string& playerId) {
    return as<Tarrow>(GameWorld->addUpgrade(tarrowId, playerId)["tarrow"]);
}
Tarrow* TarrowTrial::join(const std::string& playerId, int peerId, Vec2 place) {
    Tarrow* tarrow = makeTarrow(playerId);
    if (!tarrow) return nullptr;
    tarrow->setName(playerId);
    tarrow->playerId = playerId;
    tarrow->setTeam("team1");
    tarrow->peerId = peerId;
    tarrow->setAuthority(peerId);
    tarrow->setPosition(place);
    Tarrows->registerTarrow(tarrow);
    // Must come after the fields above: Tarrow1::init(), for example, builds its data path from
    // playerId.
    tarrow->init();
    return tarrow;
}

void TarrowTrial::physicsStep(double dt) {
    time += dt;
    if (pilot) fly(*pilot, time);
}
void TarrowTrial::fly(Tarrow& tarrow, double time) {
    // Finds the first leg that is still to come; the one before it applies, so legs must be sorted
    // by time. With legs at 0, 1.5 and 3, time 2 gives the leg at 1.5. Past the last leg, that one
    // stays in force.
    auto next = std::ranges::find_if(flight, [=](auto& leg) { return leg.list()[0].real() > time; });
    if (next != flight.begin()) steer(tarrow, std::prev(next)->list());
}
void TarrowTrial::steer(Tarrow& tarrow, const List& leg) {
    tarrow.moveDirectionInput = Vec2(leg[1].real(), leg[2].real()).limitLength();
}
