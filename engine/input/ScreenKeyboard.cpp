/*
 * Tells SDL where a text field lies and switches text input on and off for it.
 */
#include "engine/input/ScreenKeyboard.h"
#include "engine/input/Input.h"
#include <SDL.h>

bool openScreenKeyboard(const Rect& field) {
    // `fromWindow` leads from the window to the main view, so its inverse leads back.
    Rect shown = input().fromWindow.inverse().toOuter(field);
    SDL_Rect place{int(shown.position.x), int(shown.position.y), int(shown.size.x), int(shown.size.y)};
    SDL_SetTextInputRect(&place);
    SDL_StartTextInput();
    return SDL_HasScreenKeyboardSupport();
}
// With a real keyboard, text input always stays on.
void closeScreenKeyboard() {
    if (SDL_HasScreenKeyboardSupport()) SDL_StopTextInput();
}
bool isTextHeard() { return SDL_IsTextInputActive(); }
