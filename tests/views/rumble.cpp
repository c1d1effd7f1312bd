// Pads shake when their player is hit.
#include "tests/Pad.h"
#include "tests/views/Screen.h"

TEST_CASE("a blow shakes the pad of the player whom it meets") {
    Program program({.files = Files::besideProgram("kolv-tests"), .window = true, .seed = 1});
    Input& devices = program.room<Input>(); // pads are noticed from now on
    program.frame(STEP);
    Pad pads[2];
    // A frame after each pad lets it be noticed before the next one comes, so pads[0] gets number
    // 0 and pads[1] number 1.
    for (Pad& pad : pads) {
        REQUIRE(pad.plugIn());
        program.frame(STEP);
    }
    REQUIRE(devices.pads() == std::vector{0, 1});

    makeServices(program);
    Network->multiplayerMode = OFFLINE_SPLITSCREEN;
    Scenery scene;
    scene.build();
    // Device 0 is the keyboard, so device 1 is pads[0] and device 2 is pads[1].
    Tarrow* players[] = {scene.join(1, 0), scene.join(2, 1), scene.join(3, 2)};
    scene.start();
    program.frame(STEP);
    // Tells which pads a blow to this player shakes. Both are reset first and read at once, and 60
    // frames then pass before the next blow.
    auto shaken = [&](Tarrow* player) {
        pads[0].strong = pads[1].strong = 0;
        InputSystem->shakeTarget(player, 100);
        std::pair felt(pads[0].strong > 0, pads[1].strong > 0);
        for (int i = 0; i < 60; ++i) program.frame(STEP);
        return felt;
    };
    CHECK(shaken(players[0]) == std::pair(false, false)); // this player uses the keyboard
    CHECK(shaken(players[1]) == std::pair(true, false));
    CHECK(shaken(players[2]) == std::pair(false, true));
    Options->vibrationStrength = 0;
    CHECK(shaken(players[2]) == std::pair(false, false));
}
