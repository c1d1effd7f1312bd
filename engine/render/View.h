// Draws the nodes below it into a picture of their own: a player's part of a split screen, or a map of lights
// for a shader. Nodes above the view don't move, tint or hide them.
//
//   auto second = make<View>();
//   second->showWorldOf(first);                 // both show the nodes below the first view
//   second->viewBits = 1 | 1u << 2;             // nodes for everybody, and those only for the second player
//   second->setSize({960, 1080}, {1920, 2160}); // size in pixels, and in units of its coordinates
//   second->add(camera);
//   picture->setPicture(second->texture());     // to show it on the screen, see ui/Picture.h
//
// The window has a view as well, which isn't in the tree: View::main().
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
    static View& of(const Node* node);      // the nearest view above the node, or the window's
    static const std::vector<View*>& all(); // views in order of creation; the window's is first

    // ---- the view's picture ----
    // WhileVisible: only while the node above the view is visible.
    enum class Draws : uint8_t { Never, Once, Always, WhileVisible };
    enum class Clears : uint8_t { Never, Once, Always }; // Never: draws over the last picture
    Draws draws = Draws::WhileVisible;
    Clears clears = Clears::Always;
    bool transparent = false;
    Colour background = Colour::BLACK;
    uint32_t viewBits = ~0u;
    bool isShown() const; // will it be drawn in the next frame?

    Shared<Texture> texture() const { return picture; } // the view's picture, to draw with or for shaders
    Image image() const;                                // the last picture drawn; empty without a window

    // ---- sizes ----
    Vec2i size() const { return pixels; }
    Vec2 logicalSize() const { return logical.x > 0 ? logical : Vec2(pixels); }
    void setSize(Vec2i pixels, Vec2 logical = {});                    // logical zero: one unit is one pixel
    Vec2 screenScale() const { return Vec2(pixels) / logicalSize(); } // pixels for each unit
    Signal<> sizeChanged;
    // The smallest size with the proportions of `shape` that contains `reference`: no screen shows less.
    static Vec2 fittingSize(Vec2 shape, Vec2 reference = {1920, 1080});

    // ---- the world in the view ----
    void showWorldOf(View* other); // nullptr: its own world again
    View& world() const;           // the view whose nodes it shows
    Camera* camera() const;        // nullptr: the world's origin is in the upper left corner
    Transform worldToView() const; // leads from world coordinates to the view's units
    Vec2 toView(Vec2 world) const { return worldToView().toOuter(world); }
    Vec2 toWorld(Vec2 point) const { return worldToView().toInner(point); }
    Rect visibleWorld() const;

private:
    friend class Camera;
    friend class Layer;
    friend class Renderer;
    void setPixels(Vec2i size) { setSize(size, logical); }
    void setLogicalSize(Vec2 size) { setSize(pixels, size); }
    // The time that shaders see in this view: that of the program, without the pauses in which the view stood still.
    double seconds();
    Transform lookFrom(Vec2 middle) const; // worldToView, if the camera were at `middle`

    Renderer& renderer;
    Vec2i pixels{512, 512};
    Vec2 logical;
    Shared<Texture> picture;
    Weak<View> worldFrom;
    std::vector<Camera*> cameras; // the first is the current one
    std::vector<Layer*> layers;
    bool cleared = false;
    int64_t time = 0, timeOfLastPicture = 0; // microseconds, see `seconds`
};
