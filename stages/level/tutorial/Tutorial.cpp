/*
 * Registers the scene settings of tutorials and splits one translated text over two labels.
 */
#include "stages/level/tutorial/Tutorial.h"
#include "engine/core/Text.h"
#include "engine/ui/Label.h"
#include "engine/ui/Translations.h"
#include "systems/logger/Logger.h"

REGISTER(Tutorial, c) {
    c.field("isFullscreen", &Tutorial::isFullscreen)
        .field("showOnSummaryPopup", &Tutorial::showOnSummaryPopup)
        .field("triggerDuringWave", &Tutorial::triggerDuringWave)
        .field("summaryCategory", &Tutorial::summaryCategory)
        .field("moveOutAfter", &Tutorial::moveOutAfter)
        .field("moveInDelay", &Tutorial::moveInDelay)
        .field("listeningDelay", &Tutorial::listeningDelay)
        .field("minTimeToWave", &Tutorial::minTimeToWave);
}

void Tutorial::splitTutorialText(std::string_view textId, std::string_view label1, std::string_view label2) {
    std::string text = translated(textId);
    size_t bar = text.find('|');
    // Exactly one bar is required. With none, or with two or more, the text is logged as an error
    // and both labels keep what they had.
    if (bar == text.npos || text.find('|', bar + 1) != text.npos)
        return Logger->error("tutorial string is not formatted as expected", name() + ".splitTutorialText",
                             text);
    auto show = [this](std::string_view label, std::string part) {
        auto shown = descendant<Label>(label);
        if (!shown) return;
        // The part is already translated, so the label must not look it up as a key again.
        shown->setTranslates(false);
        shown->setText(std::move(part));
    };
    // For "Press|to pick up" bar is 5: the first label gets characters 0 to 4, the second those
    // from 6 on.
    show(label1, text.substr(0, bar));
    show(label2, text.substr(bar + 1));
}
