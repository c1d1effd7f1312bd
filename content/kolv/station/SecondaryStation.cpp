/*
 * Puts a shutter on the station and switches its visibility and use together.
 */
#include "content/kolv/station/SecondaryStation.h"

REGISTER(SecondaryStation, c) {}

void SecondaryStation::onBuilt() {
    KolvStation::onBuilt();
    shutter.belongTo(*this);
}

void SecondaryStation::setEnabled(bool on) {
    setVisible(on);
    usable->setDetects(on);
    usable->setDetectable(on);
}
