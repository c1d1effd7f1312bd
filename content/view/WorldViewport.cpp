/*
 * Finds the container around a view, and exchanges a team's backdrop under a name made from its
 * ID.
 */
#include "content/view/WorldViewport.h"
#include "content/view/ViewportContainer.h"
#include "content/worlds/ParallaxBG.h"

REGISTER(WorldViewport, c) {}

ViewportContainer* WorldViewport::getViewportContainer() const { return ancestor<ViewportContainer>(); }

void WorldViewport::addParallaxBackground(ParallaxBG* background, const std::string& teamId) {
    std::string name = std::string(PARALLAX_BACKGROUND_NAME) + teamId;
    if (Node* old = child(name)) {
        // Gives up the name first, so that the new backdrop can take it.
        old->setName("_" + name);
        old->free();
    }
    background->setName(name);
    add(background);
}
