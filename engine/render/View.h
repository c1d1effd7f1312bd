// A picture drawn beside the window's own: a player's part of a split screen, an interface of its own, a map
// of lights that a shader reads. What hangs below it shows in it, and nothing above it places or hides that.
//
//   auto second = make<View>();
//   second->showWorldOf(first);                 // its nodes hang under the first view and show in both
//   second->viewBits = 1 | 1u << 2;             // what everybody sees, and what only the second player does
//   second->setSize({960, 1080}, {1920, 2160}); // in pixels, and in its own units that are stretched to them
//   second->add(camera);
//   rectangle->texture = second->texture();     // somebody has to show it
//
// The window's picture is a view as well, the only one outside the tree: View::main().
#pragma once
#include "engine/core/Signal.h"
#include "engine/render/Texture.h"
#include "engine/scene/Node2D.h"

class Camera;
class Layer;
class Renderer;

class View : public Node {
    NODE(View, Node)
public:
    View();
    ~View() override;
    PictureRole pictureRole() const override { return PictureRole::View; }

    static View& main();
    static View& of(const Node* node);      // the nearest above it, at the top the window's
    static const std::vector<View*>& all(); // in the order in which they were made, the window's first

    // ---- its picture ----
    enum class Draws : uint8_t { Never, Once, Always, WhileVisible }; // the item it hangs below, that is
    enum class Clears : uint8_t { Never, Once, Always };              // or draws over what is there
    Draws draws = Draws::WhileVisible;
    Clears clears = Clears::Always;
    bool transparent = false;
    Colour background = Colour::BLACK;
    uint32_t viewBits = ~0u;
    bool isShown() const; // will the next picture have it?

    Shared<Texture> texture() const { return picture; } // to draw with and for shaders
    Image image() const;                                // as last drawn; empty without a window

    // ---- sizes ----
    Vec2i size() const { return pixels; }
    Vec2 logicalSize() const { return logical.x > 0 ? logical : Vec2(pixels); }
    void setSize(Vec2i pixels, Vec2 logical = {});                    // none: one unit is one pixel
    Vec2 screenScale() const { return Vec2(pixels) / logicalSize(); } // pixels to a unit
    Signal<> sizeChanged;
    // The least size in that shape which holds the whole reference: other shapes show more, never less.
    static Vec2 fittingSize(Vec2 shape, Vec2 reference = {1920, 1080});

    // ---- the world in it ----
    void showWorldOf(View* other); // none: its own again
    View& world() const;           // under which the nodes of its world hang
    Camera* camera() const;        // the current one; without any, the world's zero point is the upper left
    Transform worldToView() const; // from the world to its own units
    Vec2 toView(Vec2 world) const { return worldToView().toOuter(world); }
    Vec2 toWorld(Vec2 point) const { return worldToView().toInner(point); }
    Rect visibleWorld() const;

private:
    friend class Camera;
    friend class Layer;
    friend class Renderer;
    void setPixels(Vec2i size) { setSize(size, logical); }
    void setLogicalSize(Vec2 size) { setSize(pixels, size); }
    Transform lookFrom(Vec2 middle) const; // through its camera, wherever that stands

    Renderer& renderer;
    Vec2i pixels{512, 512};
    Vec2 logical;
    Shared<Texture> picture;
    Weak<View> worldFrom;
    std::vector<Camera*> cameras; // the first is the current one
    std::vector<Layer*> layers;
    bool cleared = false;
};
