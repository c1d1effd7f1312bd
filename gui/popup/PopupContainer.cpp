/*
 * Adds a popup unless it is the one already found.
 */
#include "gui/popup/PopupContainer.h"

REGISTER(PopupContainer, c) {}

void PopupContainer::setPopup(Node* popup) {
    if (popup != getPopup()) descendant("PopupContainer")->add(popup);
}
