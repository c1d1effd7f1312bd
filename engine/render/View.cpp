/*
 * Manages a view's size, time and place in the world; the drawing itself is left to the Renderer,
 * in whose list each view enters itself when created and from which it removes itself at its end.
 * The texture is made once and follows the view's size. Coordinates come from the first camera in
 * the list, or are those of the world if there is none.
 */
#include "engine/render/View.h"
#include "engine/render/Camera.h"
#include "engine/render/Renderer.h"

REGISTER(View, c) {
    c.choice("draws", &View::draws, {"never", "once", "always", "whileVisible"})
        .choice("clears", &View::clears, {"never", "once", "always"})
        .field("transparent", &View::transparent)
        .field("background", &View::background)
        .field("viewBits", &View::viewBits)
        .field("size", &View::size, &View::setPixels)
        .field("logicalSize", &View::logicalSize, &View::setLogicalSize);
}

View::View() : renderer(Program::current->room<Renderer>()), picture(Texture()) {
    picture->shows = this;
    picture->extent = pixels;
    renderer.views.push_back(this);
}
View::~View() { std::erase(renderer.views, this); }

View& View::main() { return Program::current->room<Renderer>().main(); }

View& View::of(const Node* node) {
    // Starts at the parent, so for a view this gives the view above it, not itself.
    for (node = node->parent(); node; node = node->parent())
        if (node->pictureRole() == PictureRole::View)
            return const_cast<View&>(static_cast<const View&>(*node));
    return main();
}

const std::vector<View*>& View::all() { return main().renderer.views; }

bool View::isShown() const {
    if (draws != Draws::WhileVisible) return draws != Draws::Never;
    // The window's view isn't in the tree, so it must be handled before the next test.
    if (this == &main()) return true;
    if (!isInTree()) return false;
    // The nearest 2D node between this view and the next view above decides; without one, the view
    // counts as shown.
    for (Node* node = parent(); node && node->pictureRole() != PictureRole::View; node = node->parent())
        if (auto item = node->as2D()) return item->isVisibleInTree();
    return true;
}

Image View::image() const { return renderer.read(*picture); }

void View::setSize(Vec2i size, Vec2 units) {
    size = size.max({1, 1});
    if (size == pixels && units == logical) return;
    pixels = size;
    logical = units;
    // Everything is up to date before the signal, so listeners can already read the new size.
    picture->extent = pixels;
    sizeChanged();
}

Vec2 View::fittingSize(Vec2 shape, Vec2 reference) {
    if (shape.x <= 0 || shape.y <= 0) return reference;
    double aspect = shape.x / shape.y;
    // A shape of 2560 x 1080 gives 2560 x 1080, as it is wider than the reference; 1024 x 768
    // gives 1920 x 1440.
    return aspect > reference.x / reference.y ? Vec2(reference.y * aspect, reference.y).round()
                                              : Vec2(reference.x, reference.x / aspect).round();
}

double View::seconds() {
    int64_t now = Program::current->microseconds();
    // While the view is still, only the time of the last call moves on, so the pause isn't added
    // later.
    if (!isStill()) time += now - timeOfLastPicture;
    timeOfLastPicture = now;
    return double(time) / 1e6;
}

// ---- the world in the view ----

void View::showWorldOf(View* other) { worldFrom = other == this ? nullptr : other; }

View& View::world() const {
    // This view may show the world of another one, which shows that of a third one, and so on. Stops after 8
    // views, in case they form a circle.
    auto view = const_cast<View*>(this);
    for (int i = 0; view->worldFrom && i < 8; ++i) view = view->worldFrom;
    return *view;
}

Camera* View::camera() const { return cameras.empty() ? nullptr : cameras.front(); }

Transform View::worldToView() const {
    return cameras.empty() ? Transform() : lookFrom(cameras.front()->globalPosition());
}

// Needs a camera. Puts `middle` plus the offset at the centre: with zoom 2, size 1920 x 1080, no
// offset and middle {100, 50}, the origin is {760, 440}, and 100 * 2 + 760 = 960.
Transform View::lookFrom(Vec2 middle) const {
    Vec2 zoom = camera()->zoom();
    return {{zoom.x, 0}, {0, zoom.y}, logicalSize() / 2 - (middle + camera()->offset()) * zoom};
}

Rect View::visibleWorld() const { return worldToView().inverse().toOuter(Rect({}, logicalSize())); }
