/*
 * Fills in the key and text of one hint, then applies the style to the whole line.
 */
#include "content/view/actionhint/ActionHintEntry.h"
#include "gui/buttons/Action.h"
#include "systems/style/Style.h"

REGISTER(ActionHintEntry, c) {}

void ActionHintEntry::setup(const std::string& action, const std::string& label) {
    child<Action>("Action")->setAction(action);
    child<Label>("Label")->setText(label);
    Style->init(this);
}
