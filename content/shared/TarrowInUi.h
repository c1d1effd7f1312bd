// A Tarrow's portrait in menus.
#pragma once
#include "engine/render/Sheet.h"
#include "engine/ui/Control.h"

class Tarrow;

class TarrowInUi : public Control {
    NODE(TarrowInUi, Control)
public:
    // Reads the frames from the Tarrow's sprite, so the Tarrow must not be null.
    void setTarrow(const Tarrow* tarrow);
    void setSpriteFrames(const Shared<Sheet>& frames);
};
