#include "engine/render/Layer.h"
#include "engine/render/View.h"

REGISTER(Layer, c) { c.field("number", &Layer::number); }

Layer::Layer() {
    setStandsAlone(true);
    entered.connect(this, &Layer::comeIn);
    leaving.connect(this, &Layer::goOut);
}
void Layer::comeIn() {
    shownBy = &View::of(this);
    shownBy->layers.push_back(this);
}
void Layer::goOut() {
    if (shownBy) std::erase(shownBy->layers, this);
    shownBy = nullptr;
}
