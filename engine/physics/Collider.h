// Base of bodies and areas, all that physics can touch. Its Shape children give it its form.
#pragma once
#include "engine/core/ClassRecord.h"
#include "engine/scene/Node2D.h"
#include <memory>

struct Presence;

// Layers have the numbers 1 to 32. A set of layers is a bit mask.
constexpr uint32_t ALL_LAYERS = ~0u;
constexpr uint32_t layerBit(int layer) { return layer >= 1 && layer <= 32 ? 1u << (layer - 1) : 0; }

// A set of layers as scene files write it: `mask: [WEAPONS, 12]`. The game gives the names, see Physics.h.
struct LayerSet {
    uint32_t bits = 0;
    operator Value() const; // the numbers of its layers
};
template <> LayerSet Value::as<LayerSet>() const;
template <> bool fits<LayerSet>(const Value& value);
template <> constexpr const char* kindName<LayerSet>() { return "numbers or names of physics layers"; }

class Collider : public Node2D {
    NODE(Collider, Node2D)
public:
    enum class Kind : uint8_t { Area, Fixed, Moved, Rigid, Tile };
    virtual Kind kind() const = 0;
    Collider();
    ~Collider() override;

    // Other colliders find this one by its layers, and it finds them by its mask. Without any layer nothing
    // finds it.
    uint32_t layers() const { return ownLayers; }
    uint32_t mask() const { return ownMask; }
    void setLayers(uint32_t bits);
    void setMask(uint32_t bits);
    bool isOnLayer(int layer) const { return ownLayers & layerBit(layer); }
    bool masksLayer(int layer) const { return ownMask & layerBit(layer); }
    void setOnLayer(int layer, bool on);
    void setMasksLayer(int layer, bool on);

    Rect bounds() const; // the rectangle around all its shapes, in the world; empty without shapes

    // To be called after a jump: otherwise the screen shows the body gliding from the old place to the new
    // one.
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
    LayerSet layerSet() const { return {ownLayers}; }
    LayerSet maskSet() const { return {ownMask}; }
    void setLayerSet(LayerSet layers) { setLayers(layers.bits); }
    void setMaskSet(LayerSet layers) { setMask(layers.bits); }

    std::unique_ptr<Presence> presence; // exists while the node takes part in the physics
    uint32_t ownLayers = 1, ownMask = 1;
    // `watchers`: number of areas that it is in; `seen`: the last search in which an area found it.
    uint32_t watchers = 0, seen = 0;
};
