// A list of items to choose with the pointer. They fill one row after the other.
//   Roots: { class: ItemList, keeps: one }
#pragma once
#include "engine/ui/FlowBox.h"

class Texture;
class Toggle;

class ItemList : public FlowBox {
    NODE(ItemList, FlowBox)
public:
    enum class Keeps : uint8_t { None, One, Several }; // how many stay chosen; None: items are plain buttons
    Keeps keeps = Keeps::None;

    Toggle* addItem(const std::string& text, const Shared<Texture>& icon = {});
    void clear();
    Toggle* item(size_t index) const;             // the button of an item, to disable it, for example
    std::vector<std::string> chosenTexts() const; // texts in the order of the list
    Signal<size_t> chosen;                        // sent at each press, with the item's index

private:
    void take(const Toggle* item);
};
