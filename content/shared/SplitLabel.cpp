#include "content/shared/SplitLabel.h"
#include "engine/core/Text.h"
#include "engine/ui/Label.h"
#include "engine/ui/Translations.h"

REGISTER(SplitLabel, c) { c.field("loc_id", &SplitLabel::loc_id); }

void SplitLabel::onReady() {
    join("locale");
    onLocaleChanged();
}
void SplitLabel::onLocaleChanged() {
    auto parts = split(translated(loc_id), "|", false);
    if (!parts.empty()) child<Label>("Label1")->setText(parts[0]);
    if (parts.size() == 2) child<Label>("Label2")->setText(parts[1]);
}
