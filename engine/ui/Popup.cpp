/*
 * Keeps the list of open popups in step with their visibility in the tree. Several events lead to
 * checkOpen, which acts only when the state has really changed.
 */
#include "engine/ui/Popup.h"
#include "engine/render/View.h"
#include "engine/ui/Interface.h"

REGISTER(Popup, c) {}

constexpr int POPUP_DRAW_ORDER = 4000; // above everything else in its view

Popup::Popup() {
    mouse = Mouse::Take;
    setVisible(false);
    setDrawOrderRelative(false);
    setDrawOrder(POPUP_DRAW_ORDER);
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
    // Leaves the list and drops its focus before `closed` is sent, so handlers find it gone.
    std::erase(open, this);
    Surface::of(this).setFocus(nullptr);
    closed();
}

Surface& Popup::surfaceBelow() const { return Surface::of(&View::of(this)); }
