// A part of a player's HUD, so many cells large. The HUD finds its place and draws the frame around it.
//
//   class HeatMeter : public HudElement {                    // content/gadgets/forge/HeatMeter.h
//       NODE(HeatMeter, HudElement)
//   public:
//       void init() override { follow(teamId + ".forge.heat"); resize({5, 2}); }
//       void propertyChanged(const std::string& key, const Value& oldValue, const Value& newValue) override;
//       void draw(Canvas& canvas) const override;            // in pixels of its own, shown four times as large
//   };
#pragma once
#include "content/hud/HudGrid.h"
#include "engine/ui/Control.h"
#include "game/Owned.h"
#include "systems/data/Data.h"

class HudElement : public Control, public Owned, public PropertyListener {
    NODE(HudElement, Control)
public:
    Vec2 element_size;      // in cells; only whole ones count
    Vec2 layoutWeights;     // how much it minds to stand right of the corner, and above it
    int layoutPriority = 0; // low ones choose first
    Signal<> request_rebuild;

    virtual void init() {} // once, when it has its player and stands in the tree
    void propertyChanged(const std::string&, const Value&, const Value&) override {}

protected:
    void resize(Vec2 cells); // asks for a new place if that is another size
    // Tells propertyChanged what it is now, each change, and what a client knows anew once it has the host's
    // whole store.
    void follow(std::string key);

    // Pictures of the HUD, see HudArt.cpp.
    enum class Fill : uint8_t { Edge, Empty, Health, Repair, OverRepair, Resting, Running };
    static void drawBar(Canvas& canvas, const Rect& area, Fill fill, const Colour& tint = {});
    static void drawNumber(Canvas& canvas, int64_t number, Vec2 at, bool fromRight = false);
    static double widthOf(int64_t number);

private:
    void readAgain();
    std::vector<std::string> followed;
};
