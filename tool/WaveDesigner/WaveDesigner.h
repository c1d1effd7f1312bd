// Edits the lines from which waves are made, as rows of cards. Cards with monsters are dragged from the left
// into a line. With Control held a card is copied; the right button removes it.
#pragma once
#include "engine/scene/Task.h"
#include "tool/shared/Tool.h"

class Control;
class WaveElement;
class WavePart;

class WaveDesigner : public Tool {
    NODE(WaveDesigner, Tool)
public:
    static constexpr const char* FILE_NAME = "wavepart.txt";
    WavePart* addPart(const std::string& line = "[]"); // adds a line below all others
    void load();
    void save(); // saves all lines, in the order on the screen
    std::vector<WavePart*> parts() const;

    void onBuilt() override;
    void onReady() override;
    void frame(double dt) override;

protected:
    std::string work() const override; // all lines

private:
    void initNewElement(WaveElement* card);
    WaveElement* newElement(const std::string& type);
    void drag(WaveElement* card, Vec2 offset);
    void drop();
    Task reveal(Weak<Control> added);
    void remove(WaveElement* card);

    Weak<WaveElement> draggedElement;
    Vec2 dragOffset; // where the pointer holds the card
    Node* list = nullptr;
    int made = 0; // number of cards made so far
    bool isFileUnread = false;
};
