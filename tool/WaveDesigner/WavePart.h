// One line of the wave file as a row of cards, whose places decide the order of the monsters.
#pragma once
#include "engine/ui/PanelBox.h"
#include "tool/WaveDesigner/ElementConnector.h"
#include <map>

class WaveElement;

class WavePart : public PanelBox {
    NODE(WavePart, PanelBox)
public:
    // The order of cards at these places. It begins near the left edge, and then always goes on to the
    // nearest remaining card. Distances in height count twice.
    static std::vector<size_t> chainOf(const std::vector<Vec2>& places);

    void init(const std::string& line); // text that isn't a list of monsters and pauses is kept unchanged
    std::string text() const;           // text for the wave file
    int weight() const;                 // the weights of its monsters added up, see WaveGenerator.h

    void take(WaveElement* card, Vec2 position); // `position`: the card's upper left corner
    void connectElements();                      // must be called after a card was added, removed or moved
    // True if a card that is dropped at `position` belongs to this line.
    bool contains(Vec2 position) const { return shownArea().contains(position); }
    bool isKept() const { return !kept.empty(); }
    Control* cards = nullptr;
    Signal<WaveElement*> newElementCreated; // the designer listens to the new card

    void onBuilt() override;

private:
    std::vector<WaveElement*> chain() const;
    std::vector<std::string> serialize() const;

    std::map<std::pair<std::string, std::string>, int> delays; // pauses between two cards, by their names
    std::string kept;
    Node* links = nullptr;
};
