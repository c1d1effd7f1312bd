// Items to choose from, for the pointer: one behind the other, with as many in a row as there is room for.
//   Roots: { class: ItemList, keeps: one }
#pragma once
#include "engine/ui/FlowBox.h"

class Texture;
class Toggle;

class ItemList : public FlowBox {
    NODE(ItemList, FlowBox)
public:
    enum class Keeps : uint8_t { None, One, Several }; // that stay chosen; none: items are plain buttons
    Keeps keeps = Keeps::None;

    Toggle* addItem(const std::string& text, const Shared<Texture>& icon = {});
    void clear();
    Toggle* item(size_t index) const;             // to disable it, say
    std::vector<std::string> chosenTexts() const; // in the list's order
    Signal<size_t> chosen;                        // at each press

private:
    void take(const Toggle* item);
};
