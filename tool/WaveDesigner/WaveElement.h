// A card of a wave: a monster that comes from one side, or a connector, which the game ignores.
#pragma once
#include "engine/ui/PanelBox.h"

class ItemList;

// All values that the data file lists for a property. A run begins with the first one.
List gamePropertyList(std::string_view key);

class WaveElement : public PanelBox {
    NODE(WaveElement, PanelBox)
public:
    static constexpr std::string_view CONNECTOR = "connector"; // type of a card without a monster

    void init(const std::string& type, const std::string& variant = ""); // variant "": the first one
    std::string type;
    std::string getVariant() const { return variant; }
    std::string serialize() const; // text for the wave file
    void showVariants(bool shown); // cards show them only in a line of the wave file

    // Sent with the place of the pointer inside the card. The card on which a button was pressed gets all
    // events of this button until it is released.
    Signal<WaveElement*, Vec2> selected, copied;
    Signal<WaveElement*> removed;
    Signal<> released;

    void onBuilt() override;

protected:
    void onInput(InputEvent& event) override;

private:
    std::string variant; // kept as it is, even if the data files don't have it
    ItemList* variants = nullptr;
};
