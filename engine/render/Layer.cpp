/*
 * Enters a layer in the list of the view above it when it joins the tree, and takes it out when it
 * leaves.
 */
#include "engine/render/Layer.h"
#include "engine/render/View.h"

REGISTER(Layer, c) { c.field("number", &Layer::number); }

Layer::Layer() {
    setStandsAlone(true);
    setAwake(true); // interfaces keep running in a pause
}

void Layer::onPresence() {
    if (isInTree() == bool(shownBy)) return;
    if (shownBy) std::erase(shownBy->layers, this);
    shownBy = isInTree() ? &View::of(this) : nullptr;
    if (shownBy) shownBy->layers.push_back(this);
}
