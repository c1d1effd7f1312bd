// What all controls of a program share.
#pragma once
#include "engine/core/Object.h"
#include "engine/math/Vec2.h"
#include "engine/scene/Program.h"

class Control;

class Interface : public Room {
public:
    void layout() override;

private:
    friend class Control;
    void add(Control* control);
    void remove(Control* control);
    void settleLater(Control* control) { waiting.emplace_back(control); }

    std::vector<Control*> controls; // that stand in the tree
    std::vector<Weak<Control>> waiting;
    uint32_t knownText = 0;
    std::vector<Vec2> viewSizes; // when they were last laid out
};
