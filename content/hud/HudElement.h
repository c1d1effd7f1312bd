// A part of a player's HUD, so many cells large. The HUD finds its place and draws the frame around it.
//
//   class HeatMeter : public HudElement {                    // content/gadgets/forge/HeatMeter.h
//       NODE(HeatMeter, HudElement)
//   public:
//       void init() override {
//           Data->follow(this, teamId + ".forge.heat", &HeatMeter::setHeat);
//           resize({5, 2});
//       }
//       void draw(Canvas& canvas) const override;            // in pixels of its own, shown four times as large
//   };
#pragma once
#include "content/hud/HudGrid.h"
#include "engine/ui/Control.h"
#include "game/Owned.h"
#include "systems/data/Data.h"

class HudElement : public Control, public Owned {
    NODE(HudElement, Control)
public:
    Vec2 element_size;      // in cells; only whole ones count
    Vec2 layoutWeights;     // how much it minds to stand right of the corner, and above it
    int layoutPriority = 0; // low ones choose first
    Signal<> request_rebuild;

    virtual void init() {} // once, when it has its player and stands in the tree

protected:
    void resize(Vec2 cells); // asks for a new place if that is another size

    // Pictures of the HUD, see HudArt.cpp.
    enum class Fill : uint8_t { Edge, Empty, Health, Repair, OverRepair, Resting, Running };
    static void drawBar(Canvas& canvas, const Rect& area, Fill fill, const Colour& tint = {});
    static void drawNumber(Canvas& canvas, int64_t number, Vec2 at, bool fromRight = false);
    static double widthOf(int64_t number);
};
