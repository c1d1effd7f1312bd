// Short ways to add bodies with one shape each, and mines of tiles.
#pragma once
#include "engine/physics/Area.h"
#include "engine/physics/MovedBody.h"
#include "engine/physics/Physics.h"
#include "engine/physics/RayNode.h"
#include "engine/physics/RigidBody.h"
#include "engine/physics/Shape.h"
#include "engine/physics/TileGrid.h"
#include "tests/Game.h"

template <class T> T* place(Form form, Vec2 at) {
    auto node = make<T>();
    node->add(make<Shape>())->setForm(std::move(form));
    node->setPosition(at);
    return Program::current->root()->add(node);
}
template <class T> Shape* shapeOf(T* node) { return node->template child<Shape>(); }

// A mine drawn in letters: '#' is a tile. The first letter is cell (0, 0), whose middle is the origin.
inline TileGrid* mine(std::initializer_list<std::string_view> rows) {
    auto grid = Program::current->root()->add(make<TileGrid>());
    int y = 0;
    for (auto row : rows) {
        for (int x = 0; x < int(row.size()); ++x)
            if (row[size_t(x)] == '#') {
                auto tile = make<TileBody>();
                tile->setPosition(Vec2(x, y) * 24);
                grid->add(tile);
            }
        ++y;
    }
    return grid;
}
