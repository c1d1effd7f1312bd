// Pads shake in the hands of those whom a blow meets. SDL alone believes in these.
#include "tests/views/Screen.h"
#include <SDL.h>

TEST_CASE("a blow shakes the pad of the player whom it meets") {
    Program program({.files = Files::besideProgram("kolv-tests"), .window = true, .seed = 1});
    Input& devices = program.room<Input>(); // listens from now on
    program.frame(STEP);
    int motors[2] = {};
    for (int& motor : motors) {
        SDL_VirtualJoystickDesc model{
            .version = SDL_VIRTUAL_JOYSTICK_DESC_VERSION,
            .type = SDL_JOYSTICK_TYPE_GAMECONTROLLER,
            .naxes = 6,
            .nbuttons = 15,
            .button_mask = 0x7fff,
            .axis_mask = 0x3f,
            .name = "Test Pad",
            .userdata = &motor,
            .Rumble = [](void* to, Uint16 low, Uint16) { return *static_cast<int*>(to) = low, 0; }};
        REQUIRE(SDL_JoystickAttachVirtualEx(&model) >= 0);
        program.frame(STEP);
    }
    REQUIRE(devices.pads() == std::vector{0, 1});

    makeServices(program);
    Network->multiplayer_mode = OFFLINE_SPLITSCREEN;
    Scenery scene;
    scene.build();
    Tarrow* players[] = {scene.join(1, 0), scene.join(2, 1), scene.join(3, 2)};
    scene.start();
    program.frame(STEP);
    auto shaken = [&](Tarrow* player) {
        motors[0] = motors[1] = 0;
        InputSystem->shakeTarget(player, 100);
        std::pair felt(motors[0] > 0, motors[1] > 0);
        for (int i = 0; i < 60; ++i) program.frame(STEP);
        return felt;
    };
    CHECK(shaken(players[0]) == std::pair(false, false)); // has the keyboard
    CHECK(shaken(players[1]) == std::pair(true, false));
    CHECK(shaken(players[2]) == std::pair(false, true));
    Options->vibrationStrength = 0;
    CHECK(shaken(players[2]) == std::pair(false, false));
}
