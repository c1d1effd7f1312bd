/*
 * Splits one translated text at "|" between two child labels, when ready and at each call of
 * `onLocaleChanged`.
 */
#include "content/shared/SplitLabel.h"
#include "engine/core/Text.h"
#include "engine/ui/Label.h"
#include "engine/ui/Translations.h"

REGISTER(SplitLabel, c) { c.field("loc_id", &SplitLabel::locId); }

void SplitLabel::onReady() {
    join("locale");
    onLocaleChanged();
}
void SplitLabel::onLocaleChanged() {
    auto parts = split(translated(locId), "|", false);
    if (!parts.empty()) child<Label>("Label1")->setText(parts[0]);
    // Any other number of parts leaves the second label's text unchanged.
    if (parts.size() == 2) child<Label>("Label2")->setText(parts[1]);
}
