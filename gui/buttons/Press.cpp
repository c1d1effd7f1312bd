/*
 * Plays "gui_select" and then runs the given function each time the named button is pressed.
 */
#include "gui/buttons/Press.h"
#include "engine/ui/Button.h"
#include "systems/audio/Audio.h"

void onPress(Node* screen, std::string_view button, std::function<void()> act) {
    screen->descendant<Button>(button)->pressed.connect(screen, [act = std::move(act)] {
        Audio->sound("gui_select");
        act();
    });
}
