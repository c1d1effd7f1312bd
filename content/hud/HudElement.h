// A part of a player's HUD. Its size is given in cells; the HUD finds a place for it and draws the frame. For
// example, a meter for the heat of a forge:
//
//   class HeatMeter : public HudElement {
//       NODE(HeatMeter, HudElement)
//   public:
//       void init() override {
//           Data->follow(this, teamId + ".forge.heat", &HeatMeter::setHeat);
//           resize({5, 2});
//       }
//       void draw(Canvas& canvas) const override;            // the HUD enlarges this four times
//   };
#pragma once
#include "content/hud/HudGrid.h"
#include "engine/ui/Control.h"
#include "game/Owned.h"
#include "systems/data/Data.h"

class HudElement : public Control, public Owned {
    NODE(HudElement, Control)
public:
    Vec2 elementSize; // in cells, rounded down
    // Cost of each cell between the element and the HUD's lower left corner: sideways, and upward.
    Vec2 layoutWeights;
    int layoutPriority = 0; // elements with low numbers get their place first
    Signal<> requestRebuild;

    virtual void init() {} // called once, when the element has a player and is in the tree

protected:
    void resize(Vec2 cells); // asks for a new place if the size has changed

    // Colours of bars. Their pictures are in HudArt.cpp.
    enum class Fill : uint8_t { Edge, Empty, Health, Repair, OverRepair, Resting, Running };
    static void drawBar(Canvas& canvas, const Rect& area, Fill fill, const Colour& tint = {});
    static void drawNumber(Canvas& canvas, int64_t number, Vec2 at, bool fromRight = false);
    static double widthOf(int64_t number);
};
