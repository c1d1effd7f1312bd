// Cameras must stay steady on a busy machine, where a frame may take long.
#include "game/CameraBase.h"
#include "systems/input/InputSystem.h"
#include "tests/level/Night.h"

TEST_CASE("after a long frame the camera is at its goal, not beyond it") {
    Night night;
    night.start();
    night.seconds(6);
    auto camera = InputSystem->getCamera("player1");
    REQUIRE(camera);
    const Vec2 rest = camera->position();
    camera->setPosition(rest - Vec2(0, 120));
    night.frame(0.5);
    CHECK(camera->position().y > rest.y - 120);
    CHECK(camera->position().y <= rest.y + 1);
}
