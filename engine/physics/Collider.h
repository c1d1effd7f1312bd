// Base of bodies and areas, all that physics can touch. Its Shape children give it its form.
#pragma once
#include "engine/scene/Node2D.h"
#include <memory>
#include <vector>

struct Presence;

// Layers have the numbers 1 to 32. A set of layers is a bit mask.
constexpr uint32_t ALL_LAYERS = ~0u;
constexpr uint32_t layerBit(int layer) { return layer >= 1 && layer <= 32 ? 1u << (layer - 1) : 0; }
std::vector<int> layerNumbers(uint32_t bits); // as scene files write them
uint32_t layerBits(const std::vector<int>& numbers);

class Collider : public Node2D {
    NODE(Collider, Node2D)
public:
    enum class Kind : uint8_t { Area, Fixed, Moved, Rigid, Tile };
    virtual Kind kind() const = 0;
    Collider();
    ~Collider() override;

    // Others find it by its layers; it finds others by its mask. Without any layer nothing finds it.
    uint32_t layers() const { return ownLayers; }
    uint32_t mask() const { return ownMask; }
    void setLayers(uint32_t bits);
    void setMask(uint32_t bits);
    bool isOnLayer(int layer) const { return ownLayers & layerBit(layer); }
    bool masksLayer(int layer) const { return ownMask & layerBit(layer); }
    void setOnLayer(int layer, bool on);
    void setMasksLayer(int layer, bool on);

    Rect bounds() const; // the rectangle around all its shapes, in the world; empty without shapes

    // Call it after a jump: otherwise the screen shows the body gliding from the old place to the new one.
    void showAtOnce();
    Transform shownTransform(double share) const override;

protected:
    void onPlaced() override;
    void onPresence() override;
    virtual void onLayersChanged();
    Presence* present() const { return presence.get(); }

private:
    friend class Shape;
    friend class Space;
    void shapesChanged();
    std::vector<int> ownLayerNumbers() const { return layerNumbers(ownLayers); }
    std::vector<int> ownMaskNumbers() const { return layerNumbers(ownMask); }
    void setLayerNumbers(std::vector<int> layers) { setLayers(layerBits(layers)); }
    void setMaskNumbers(std::vector<int> layers) { setMask(layerBits(layers)); }

    std::unique_ptr<Presence> presence; // what the physics keeps about it while it is in the tree
    uint32_t ownLayers = 1, ownMask = 1;
    uint32_t watchers = 0, seen = 0; // number of areas that it is in; the look in which an area last saw it
};
