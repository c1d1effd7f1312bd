// A card of a wave: a monster that comes from one of its sides, or a place where lines are joined.
#pragma once
#include "engine/ui/PanelBox.h"

class ItemList;

// All values that the data file has for a property, of which a run begins with the first.
List gamePropertyList(std::string_view key);

class WaveElement : public PanelBox {
    NODE(WaveElement, PanelBox)
public:
    static constexpr std::string_view CONNECTOR = "connector"; // the kind of card without a monster

    void init(const std::string& type, const std::string& variant = ""); // "": its first one
    std::string type;
    std::string getVariant() const { return variant; }
    std::string serialize() const; // as the file has it
    void showVariants(bool shown); // only a card of a line has a choice

    // With the place inside the card. The button that went down on a card is told to it until it is up again.
    Signal<WaveElement*, Vec2> selected, copied;
    Signal<WaveElement*> removed;
    Signal<> released;

    void onBuilt() override;

protected:
    void onInput(InputEvent& event) override;

private:
    std::string variant; // one that the data lacks stays as it is
    ItemList* variants = nullptr;
};
