#include "engine/ui/Popup.h"
#include "engine/render/View.h"
#include "engine/ui/Interface.h"

REGISTER(Popup, c) {}

constexpr int ABOVE_ALL = 4000; // in the order of drawing

Popup::Popup() {
    mouse = Mouse::Take;
    setVisible(false);
    setDrawOrderRelative(false);
    setDrawOrder(ABOVE_ALL);
    visibilityChanged.connect(this, &Popup::checkOpen);
}

void Popup::open() {
    show();
    checkOpen();
}
void Popup::onPresence() {
    Super::onPresence();
    checkOpen();
}

void Popup::checkOpen() {
    bool now = isVisibleInTree();
    if (std::exchange(opened, now) == now) return;
    auto& open = ui().popups;
    if (now) {
        open.push_back(this);
        return;
    }
    std::erase(open, this);
    Surface::of(this).setFocus(nullptr);
    closed();
}

Surface& Popup::surfaceBelow() const { return Surface::of(&View::of(this)); }
