/*
 * Fills a message popup with one or two texts, each clipped at the same limit, and gives its
 * cancel button the focus once the popup is ready.
 */
#include "stages/title/TitleMessagePopup.h"
#include "engine/ui/Button.h"
#include "systems/Utils.h"
#include "systems/input/InputSystem.h"
#include "systems/style/Style.h"

REGISTER(TitleMessagePopup, c) {}

void TitleMessagePopup::onReady() {
    Style->init(this);
    InputSystem->grabFocus(descendant<Button>("CancelButton"));
}

void TitleMessagePopup::setMessage(const std::string& message, const std::string& additionalMessage) {
    constexpr size_t MOST_LETTERS = 600;
    auto second = descendant<Label>("AdditionalMessageLabel");
    descendant<Label>("MessageLabel")->setText(Utils::clipText(message, MOST_LETTERS, true));
    second->setText(Utils::clipText(additionalMessage, MOST_LETTERS, true));
    // Decided by the text as given, before clipping.
    second->setVisible(!additionalMessage.empty());
}
