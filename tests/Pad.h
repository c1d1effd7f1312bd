// A virtual gamepad, made by SDL. It remembers how strongly its motors shake.
#pragma once
#include <SDL.h>

struct Pad {
    int strong = 0, weak = 0; // strength of the motors, up to 0xffff
    int index = -1;           // SDL's number for the pad

    bool plugIn() { // SDL keeps the address of this object, so don't move it; the next frame finds the pad
        SDL_VirtualJoystickDesc model{.version = SDL_VIRTUAL_JOYSTICK_DESC_VERSION,
                                      .type = SDL_JOYSTICK_TYPE_GAMECONTROLLER,
                                      .naxes = 6,
                                      .nbuttons = 15,
                                      .button_mask = 0x7fff,
                                      .axis_mask = 0x3f,
                                      .name = "Test Pad",
                                      .userdata = this,
                                      .Rumble = [](void* pad, Uint16 low, Uint16 high) {
                                          static_cast<Pad*>(pad)->strong = low;
                                          static_cast<Pad*>(pad)->weak = high;
                                          return 0;
                                      }};
        return (index = SDL_JoystickAttachVirtualEx(&model)) >= 0;
    }
};
