// A picture on the wall behind the rock. It appears after all its cells have been dug out.
//   class: BackwallElement
//   size: [2, 1]
//   children: { Background: { class: Sprite, centred: false } }
#pragma once
#include "content/map/Map.h"
#include "engine/render/Texture.h"

class BackwallElement : public Node2D, public TileDestroyedListener {
    NODE(BackwallElement, Node2D)
public:
    Vec2i size{1, 1};        // in cells
    Shared<Texture> texture; // replaces the background's picture, if it is set
    Vec2i coord;
    int tilesToGo = 1;

    void place(Vec2i at);
    void tileDestroyed(Vec2i coord) override;
    void onReady() override;

private:
    void appear();
};
