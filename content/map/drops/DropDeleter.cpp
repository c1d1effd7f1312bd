/*
 * A Drop that enters the area shrinks for team1; any other body is freed.
 */
#include "content/map/drops/DropDeleter.h"
#include "content/drop/Drop.h"

REGISTER(DropDeleter, c) {}

void DropDeleter::onBuilt() {
    bodyEntered.connect(this, [](Body* body) {
        auto drop = as<Drop>(body);
        drop ? drop->shrink("team1") : body->free();
    });
}
