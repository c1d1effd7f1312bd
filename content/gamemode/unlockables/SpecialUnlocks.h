// What a won run opens by itself, told on the panel at its end: the next land, with a view of it.
#pragma once
#include "engine/ui/LineBox.h"

class SpecialUnlocks : public ColumnBox {
    NODE(SpecialUnlocks, ColumnBox)
public:
    void onEnter() override;

private:
    void show(const std::string& world);
};
