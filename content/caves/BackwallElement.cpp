#include "content/caves/BackwallElement.h"
#include "engine/render/OnScreen.h"
#include "engine/render/Sprite.h"
#include "engine/scene/Tween.h"

REGISTER(BackwallElement, c) {
    c.field("size", &BackwallElement::size).field("texture", &BackwallElement::texture);
}

void BackwallElement::onReady() {
    if (texture) child<Sprite>("Background")->setTexture(texture);
}

void BackwallElement::place(Vec2i at) {
    coord = at;
    tilesToGo = size.x * size.y;
    hide();
}
void BackwallElement::tileDestroyed(Vec2i) {
    if (--tilesToGo == 0) appear();
}

// A small element fades in. A large one would be too noticeable, so it appears once no player sees its place.
void BackwallElement::appear() {
    constexpr int SMALL_ELEMENT_CELLS = 2;
    constexpr double FADE_SECONDS = 0.5;
    if (size.x * size.y <= SMALL_ELEMENT_CELLS) {
        tween().fromTo(this, "opacity", 0, 1, FADE_SECONDS).ease(Easing::Cubic, Way::In);
        return show();
    }
    auto watcher = make<OnScreen>();
    watcher->area = {{}, Vec2(size * TILE_SIZE)};
    watcher->went.connect(this, [this, watcher] {
        show();
        watcher->free();
    });
    add(watcher);
}
