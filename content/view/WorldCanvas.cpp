#include "content/view/WorldCanvas.h"
#include "engine/ui/ColourRect.h"

REGISTER(WorldCanvas, c) {}

void WorldCanvas::onBuilt() {
    mainControl = child<Control>("MainControl");
    teleport = mainControl->child<ColourRect>("TeleportScreenSpaceEffect");
    updateVisibility();
}

void WorldCanvas::addPopup(Node* popup) {
    mainControl->add(popup);
    updateVisibility(); // at once: a popup on a hidden canvas can't take the focus
}

void WorldCanvas::updateVisibility() {
    setVisible(std::ranges::any_of(mainControl->children(),
                                   [](auto& child) { return child->as2D() && child->as2D()->isVisible(); }));
}
