// One line of the wave file as a row of cards. Where they stand says who comes after whom.
#pragma once
#include "engine/ui/PanelBox.h"
#include "tool/WaveDesigner/ElementConnector.h"
#include <map>

class WaveElement;

class WavePart : public PanelBox {
    NODE(WavePart, PanelBox)
public:
    // The order in which cards at these places follow each other: from the one on the left always to the
    // nearest that is left, where height counts twice.
    static std::vector<size_t> chainOf(const std::vector<Vec2>& places);

    void init(const std::string& line); // what is no list of monsters and pauses is kept as it stands
    std::string text() const;           // the line
    int weight() const;                 // as waves count it

    void take(WaveElement* card, Vec2 position); // with its upper left corner there
    void connectElements();                      // after a card came, went or moved
    bool contains(Vec2 position) const { return shownArea().contains(position); } // and takes cards
    bool isKept() const { return !kept.empty(); }
    Control* cards = nullptr;
    Signal<WaveElement*> newElementCreated; // it listens to the designer

    void onBuilt() override;

private:
    std::vector<WaveElement*> chain() const;
    std::vector<std::string> serialize() const;

    std::map<std::pair<std::string, std::string>, int> delays; // between cards, by their names
    std::string kept;
    Node* links = nullptr;
};
