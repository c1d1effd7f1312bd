#include "engine/ui/Interface.h"
#include "engine/render/View.h"
#include "engine/ui/Control.h"
#include "engine/ui/Fonts.h"

// What is told of a new size may change other sizes; what never comes to rest goes on in the next frame.
constexpr int MOST_ROUNDS = 8;

void Interface::add(Control* control) {
    control->number = controls.size();
    controls.push_back(control);
}
void Interface::remove(Control* control) {
    controls.back()->number = control->number;
    controls[control->number] = controls.back();
    controls.pop_back();
    control->number = Control::NOWHERE;
}

void Interface::layout() {
    std::vector<Vec2> sizes;
    for (auto view : View::all()) sizes.push_back(view->logicalSize());
    if (std::exchange(viewSizes, sizes) != sizes)
        for (auto control : controls)
            if (!control->container()) control->ask();
    if (std::exchange(knownText, fonts().changes()) != fonts().changes())
        for (auto control : controls) control->contentChanged();
    for (int round = 0; round < MOST_ROUNDS && !waiting.empty(); ++round)
        for (auto& control : std::exchange(waiting, {})) {
            if (!control) continue;
            control->asked = false;
            if (control->isInTree()) control->layOut();
        }
}
