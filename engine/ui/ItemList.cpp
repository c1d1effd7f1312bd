/*
 * Fills the list with Toggle buttons as children, so that an item's index is its place among them.
 * A press runs take, which switches the toggles and then sends `chosen`.
 */
#include "engine/ui/ItemList.h"
#include "engine/ui/Toggle.h"

REGISTER(ItemList, c) { c.choice("keeps", &ItemList::keeps, {"none", "one", "several"}); }

Toggle* ItemList::addItem(const std::string& text, const Shared<Texture>& icon) {
    auto item = add(make<Toggle>());
    item->setTranslates(false);
    item->setText(text);
    item->setIcon(icon);
    // If the list has these looks of its own, its items use them.
    for (auto name : {"font", "normal", "hover", "pressed", "disabled"})
        if (hasOwnLook(name)) item->setLook(name, look(name));
    item->focusable = false;
    item->pressed.connect(this, [this, item] { take(item); });
    return item;
}
void ItemList::clear() {
    while (!children().empty()) children().back()->freeNow();
}
Toggle* ItemList::item(size_t index) const { return as<Toggle>(children()[index].get()); }

std::vector<std::string> ItemList::chosenTexts() const {
    std::vector<std::string> texts;
    for (size_t i = 0; i < children().size(); ++i)
        if (item(i)->isOn()) texts.push_back(item(i)->text());
    return texts;
}

void ItemList::take(const Toggle* taken) {
    // With None the pressed item is switched off again, so it acts as a plain button; with One it
    // stays on even if pressed twice. With Several the toggles keep their own states.
    if (keeps != Keeps::Several)
        for (size_t i = 0; i < children().size(); ++i)
            item(i)->setOnSilently(keeps == Keeps::One && item(i) == taken);
    chosen(taken->index());
}
