#include "content/map/Landmark.h"
#include "content/map/drops/Drops.h"
#include "engine/core/TextForm.h"
#include "game/Level.h"
#include "game/Tarrows.h"
#include "systems/network/Network.h"

REGISTER(Landmark, c) {}

void Landmark::place(Vec2i at) {
    coord = at;
    setPosition(Vec2(at * TILE_SIZE) - Vec2(TILE_SIZE, TILE_SIZE) / 2);
    hide();
}

void Landmark::freeParts(std::initializer_list<const char*> names) {
    for (auto name : names)
        if (Node* part = child(name)) part->free();
}

Carryable* Landmark::handOut(const std::string& dropType, Vec2 from, const std::string& playerId) {
    if (!Network->is_server() || !Level->drops) return nullptr;
    DropSpawn find{.type = dropType, .position = from};
    if (Tarrow* tarrow = Tarrows->getTarrow(playerId)) {
        find.team = tarrow->teamId;
        find.carriers = {playerId};
    }
    return Level->drops->network_spawn(find);
}

std::vector<Vec2i> Landmark::cellsFrom(const Value& saved) {
    Value list = saved.isText() ? fromText(saved.text()).value_or(Value()) : saved;
    std::vector<Vec2i> cells;
    for (auto& cell : list.list()) cells.push_back(cell.cell());
    return cells;
}
