/*
 * Looks up the owner among the ancestors unless one is already set, and narrows the overlapping
 * bodies to the undestroyed spheres that this peer simulates.
 */
#include "content/tarrow/tarrow2/BallHandlerArea.h"
#include "content/tarrow/tarrow2/Pinball.h"
#include "content/tarrow/tarrow2/Tarrow2.h"

REGISTER(BallHandlerArea, c) {}

void BallHandlerArea::onEnter() {
    if (!tarrow) tarrow = ancestor<Tarrow2>();
}

std::vector<Pinball*> BallHandlerArea::spheresInside() const {
    std::vector<Pinball*> inside;
    for (Body* body : bodies())
        if (auto sphere = as<Pinball>(body); sphere && sphere->isSimulatedHere() && !sphere->isDestroyed)
            inside.push_back(sphere);
    return inside;
}
