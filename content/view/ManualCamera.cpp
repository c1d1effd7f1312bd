/*
 * Starts at the rest position with zoom 4, and seeds the shake at random.
 */
#include "content/view/ManualCamera.h"
#include "engine/scene/Program.h"

REGISTER(ManualCamera, c) {}

void ManualCamera::init() {
    zoomStagePx = 4;
    setPosition(cameraRestPositionInKolv);
    setZoom(Vec2::ONE * zoomStagePx);
    shakeNoise = Noise{.seed = Program::current->random.whole()};
}
