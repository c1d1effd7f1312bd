// The lines from which waves are put together, as cards: monsters come from the left, a press takes one up,
// and where it is let go it joins that line. With Control held a press takes a copy; the right button ends a
// card.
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
    WavePart* addPart(const std::string& line = "[]"); // below all others
    void load();
    void save(); // all lines, in the order of the screen
    std::vector<WavePart*> parts() const;

    void onBuilt() override;
    void onReady() override;
    void frame(double dt) override;

private:
    void initNewElement(WaveElement* card);
    WaveElement* newElement(const std::string& type);
    void drag(WaveElement* card, Vec2 offset);
    void drop();
    Task reveal(Weak<Control> added);
    void remove(WaveElement* card);

    Weak<WaveElement> draggedElement;
    Vec2 dragOffset; // the point inside the card at which it is held
    Node* list = nullptr;
    int made = 0; // cards
    bool isFileUnread = false;
};
