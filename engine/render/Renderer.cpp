/*
 * Turns the scene into one picture for each view to be shown. `record` walks worlds and layers
 * into draw lists, `pick` chooses the batches that each view needs and gathers their indices in
 * one buffer, and `drawPrepared` loads both into the graphics card and draws the pages. The order
 * is fixed, as batches and indices refer to the lists recorded in the same frame. On its way down
 * the tree `Walk` copies the `Frame` before changing it, so siblings don't affect each other. The
 * lists outlive the frame and are filled again in the next.
 */
#include "engine/render/Renderer.h"
#include "engine/render/Camera.h"
#include "engine/render/Gpu.h"
#include "engine/render/Layer.h"
#include "engine/render/View.h"
#include "engine/render/Window.h"
#include <chrono>

namespace {
using Frame = DrawList::Frame;

// Records all nodes of a world or layer in tree order.
class Walk {
public:
    Walk(DrawList& list, double share) : list(list), share(share) {}

    void below(const Node& node, const Frame& frame) {
        eachChild(node, [&](Node& child) { visit(child, frame); });
    }

private:
    static void eachChild(const Node& node, auto call) {
        constexpr size_t FEW_CHILDREN = 8; // with more children, it pays to list those that draw
        if (node.children().size() <= FEW_CHILDREN) {
            for (auto& child : node.children()) call(*child);
            return;
        }
        auto& children = node.picturedChildren();
        for (size_t i = 0; i < children.size(); ++i) {
            fetchAhead(children, i);
            call(*children[i]);
        }
    }
    // Loads a node into the processor's cache some nodes before it is recorded. Otherwise most of the time
    // would be spent waiting for memory, as the thousands of nodes were last used a frame ago.
    static void fetchAhead(const std::vector<Node*>& children, size_t now) {
        constexpr size_t VISITS_AHEAD = 6, LINE_BYTES = 64, LINES = 7;
        // With 9 children, visits 0 to 2 fetch nodes 6 to 8, and from visit 3 on nothing is left
        // ahead. The first six nodes are not fetched early.
        if (now + VISITS_AHEAD >= children.size()) return;
        auto next = reinterpret_cast<const char*>(children[now + VISITS_AHEAD]);
        for (size_t line = 0; line < LINES; ++line) __builtin_prefetch(next + line * LINE_BYTES);
    }

    void visit(Node& node, const Frame& above) {
        switch (node.pictureRole()) {
        case Node::PictureRole::View: // views and layers have draw lists of their own
        case Node::PictureRole::Layer: return;
        case Node::PictureRole::None:
            if (!node.children().empty()) {
                Frame frame = above;
                // A node without a place breaks the chain of transforms: what lies below starts
                // again at the origin, but keeps the tint, clip and order from above.
                frame.place = {};
                below(node, frame);
            }
            return;
        case Node::PictureRole::Place: // draws nothing itself: skip it quickly if it has no children
            if (node.children().empty()) return;
            [[fallthrough]];
        case Node::PictureRole::Item: place(*node.as2D(), above);
        }
    }

    void place(const Node2D& node, const Frame& above) {
        if (!node.isVisible()) return;
        Frame frame = above;
        // Bits can only get lost on the way down, so a node is seen by no view that doesn't see
        // its ancestors. With no bit left, the whole subtree is skipped.
        frame.seenBy &= list.seenBy(node.viewBits());
        if (!frame.seenBy) return;
        Transform own = node.shownTransform(share);
        frame.place = node.standsAlone() ? own : node.placeIn(above.place, own);
        frame.tint = above.tint * node.tint();
        // A reach of 50 tests the square from (-50, -50) to (50, 50) around the node. The return
        // skips the children as well, so the reach has to cover what they draw. Zero means no
        // test.
        if (double reach = node.drawReach();
            reach > 0 && !list.sees(frame, {-reach, -reach, 2 * reach, 2 * reach}))
            return;
        // Below a node with order 5, a relative order of 2 gives 7, and one that isn't relative
        // gives 2.
        frame.order = node.isDrawOrderRelative() ? above.order + node.drawOrder() : node.drawOrder();

        auto item =
            node.pictureRole() == Node::PictureRole::Item ? static_cast<const Drawn*>(&node) : nullptr;
        if (item) {
            // Filter and material go into the frame before the children are visited, so they
            // inherit both.
            if (item->filter != Filter::Inherit) frame.filter = item->filter;
            if (!item->usesParentMaterial()) frame.material = &item->material();
        }
        if (node.children().empty()) {
            if (item) record(*item, frame);
            return;
        }
        // The clip goes into a second frame because it holds for the children, while the item
        // itself is drawn with the clip from above.
        Frame inside = frame;
        if (auto area = item ? item->clipsBelow() : std::nullopt) inside.clip = list.clipWithin(frame, *area);
        auto behind = [](Node& child) { return child.as2D() && child.as2D()->drawsBehindParent(); };
        // Two passes over the same children, with the item recorded between them: first those
        // behind it, then the rest. A child that isn't 2D counts as not behind, so each is visited
        // in just one of the passes.
        eachChild(node, [&](Node& child) {
            if (behind(child)) visit(child, inside);
        });
        if (item) record(*item, frame);
        eachChild(node, [&](Node& child) {
            if (!behind(child)) visit(child, inside);
        });
    }

    void record(const Drawn& item, Frame frame) {
        if (auto extent = item.extent(); extent && !list.sees(frame, *extent)) return;
        // `frame` is a copy here, so the item's own tint doesn't reach its children, unlike the
        // tint set in `place`.
        frame.tint = frame.tint * item.selfTint();
        list.record(item, frame);
    }

    DrawList& list;
    double share;
};

double millisecondsSince(std::chrono::steady_clock::time_point start) {
    return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count();
}
} // namespace

// Draws a frame: records all nodes, lets each view pick those that it shows, and has the graphics card draw
// them.
struct Renderer::Picture {
    struct Sheet { // a world or layer as seen by one view
        DrawList* list;
        // Index into the list's sights, which `recordWorld` and `recordLayer` hand to `begin`.
        size_t sight;
        std::vector<DrawList::Batch> batches{};
    };
    struct Page { // everything that one view shows
        View* view;
        std::vector<Sheet> sheets{}; // the lowest first
        Transform worldToPixels{};
        bool begun = false;
    };

    Gpu gpu;
    Atlas atlas;
    std::vector<std::unique_ptr<DrawList>> lists; // reused each frame, to save memory allocations
    // Lists before this index belong to the current frame; those after it wait to be used again.
    size_t listsInUse = 0;
    std::vector<Page> pages;
    std::vector<uint32_t> indices;

    void record(const std::vector<View*>& shown, const std::vector<View*>& all, double share);
    void recordWorld(View& world, const std::vector<View*>& all, double share);
    void recordLayer(Page& page, const Layer& layer, double share);
    void pick();
    void draw(Page& page);
    DrawList& nextList();
};

// Sheets keep plain pointers to the lists. These stay valid when the vector grows, as it holds the
// lists by pointer.
DrawList& Renderer::Picture::nextList() {
    if (listsInUse == lists.size()) lists.push_back(std::make_unique<DrawList>(gpu.shaders, atlas));
    return *lists[listsInUse++];
}

void Renderer::Picture::record(const std::vector<View*>& shown, const std::vector<View*>& all, double share) {
    listsInUse = 0;
    pages.clear();
    for (View* view : shown) pages.push_back({view});

    std::vector<View*> worlds;
    // A world shown by several views is recorded once, with one sight for each of them.
    for (View* view : shown)
        if (std::ranges::find(worlds, &view->world()) == worlds.end()) worlds.push_back(&view->world());
    for (View* world : worlds) recordWorld(*world, all, share);

    for (Page& page : pages) {
        auto layers = page.view->layers;
        // Works on a copy, so the view's own list keeps its order. Layers with the same number
        // follow the order of the tree.
        std::ranges::stable_sort(layers, [](Layer* a, Layer* b) {
            return a->number != b->number ? a->number < b->number : a->isBefore(b);
        });
        auto overWorld = std::ranges::find_if(layers, [](Layer* layer) { return layer->number >= 0; });
        // `recordWorld` has already put the world's sheet on the page. It is taken out and put
        // back between the layers: with numbers -1, 0 and 2, the sheets become -1, world, 0, 2.
        std::vector<Sheet> world = std::move(page.sheets);
        page.sheets.clear();
        for (auto layer = layers.begin(); layer != overWorld; ++layer) recordLayer(page, **layer, share);
        page.sheets.insert(page.sheets.end(), world.begin(), world.end());
        for (auto layer = overWorld; layer != layers.end(); ++layer) recordLayer(page, **layer, share);
    }
}

// Records a world, also its nodes below other views that show it, such as a background for each player.
void Renderer::Picture::recordWorld(View& world, const std::vector<View*>& all, double share) {
    DrawList& list = nextList();
    std::vector<DrawList::Sight> sights;
    for (Page& page : pages) {
        View& view = *page.view;
        // A world takes at most 32 sights. A further view gets no sheet of the world, just its
        // layers.
        if (&view.world() != &world || sights.size() == 32) continue;
        Camera* camera = view.camera();
        Transform toView = camera ? view.lookFrom(camera->shownGlobalTransform(share).position) : Transform();
        Vec2 stretch = view.screenScale();
        // The camera's transform applies first, then the stretch: with a stretch of 2, a point at
        // (10, 5) in the view lands on pixel (20, 10).
        Transform toPixels = Transform({stretch.x, 0}, {0, stretch.y}, {}) * toView;
        // The picture's rectangle carried back into the world. At 800 by 600 pixels, a stretch of
        // 2 and a camera that merely shifts, it is 400 by 300 units large.
        Rect area = toPixels.inverse().toOuter(Rect({}, Vec2(view.size())));
        // Has to come before the sight is added, as the present size is the index that the new
        // sight will get.
        page.sheets.push_back({&list, sights.size()});
        page.worldToPixels = toPixels;
        sights.push_back({toPixels, area, view.viewBits, toPixels.x.length()});
    }
    list.begin(std::move(sights));
    Walk walk(list, share);
    // Goes through all views, not just the shown ones, since a hidden view may hold nodes of a
    // world that another one shows. The main view is made outside the tree, so its walk starts at
    // the root.
    for (View* view : all)
        if (&view->world() == &world) walk.below(view == &View::main() ? *tree().root() : *view, {});
    list.finish();
}

// Gives each pair of view and layer a list with a single sight, hence the sheet's index 0. The
// camera plays no part, so layers stay in place when it moves.
void Renderer::Picture::recordLayer(Page& page, const Layer& layer, double share) {
    if (!layer.isVisibleInTree()) return;
    DrawList& list = nextList();
    View& view = *page.view;
    Vec2 stretch = view.screenScale();
    list.begin({{Transform({stretch.x, 0}, {0, stretch.y}, {}), Rect({}, view.logicalSize()), view.viewBits,
                 stretch.x}});
    Frame frame;
    frame.place = layer.shownTransform(share);
    frame.tint = layer.tint();
    Walk(list, share).below(layer, frame);
    list.finish();
    page.sheets.push_back({&list, 0});
}

void Renderer::Picture::pick() {
    indices.clear();
    std::vector<uint32_t> firstCorner;
    // The corners of all lists count as one long row: lists with 100, 40 and 60 corners start at
    // 0, 100 and 140. `drawPrepared` has to load the lists in this same order, or the indices
    // would point to wrong corners.
    uint32_t corners = 0;
    for (size_t i = 0; i < listsInUse; ++i) {
        firstCorner.push_back(corners);
        corners += uint32_t(lists[i]->allCorners().size());
    }
    for (Page& page : pages)
        for (Sheet& sheet : page.sheets) {
            auto number =
                std::ranges::find(lists, sheet.list, &std::unique_ptr<DrawList>::get) - lists.begin();
            sheet.list->pick(sheet.sight, firstCorner[size_t(number)], indices, sheet.batches);
        }
}

void Renderer::Picture::draw(Page& page) {
    // Marked before the views it depends on are drawn, which ends the recursion when two views
    // show each other. The one reached second then uses the other's picture as it was before this
    // drawing.
    if (std::exchange(page.begun, true)) return;
    auto drawFirst = [&](const View* view) { // a view that shows another one's picture is drawn after it
        for (Page& other : pages)
            if (other.view == view) draw(other);
    };
    for (Sheet& sheet : page.sheets)
        for (auto& batch : sheet.batches) {
            if (batch.look->texture) drawFirst(batch.look->texture->view());
            if (!batch.look->material) continue;
            for (auto& [name, input] : batch.look->material->inputs) {
                if (auto view = std::get_if<Weak<View>>(&input)) drawFirst(*view);
                if (auto texture = std::get_if<Shared<Texture>>(&input); texture && *texture)
                    drawFirst((*texture)->view());
            }
        }

    View& view = *page.view;
    // Comes after the loop above, because drawing another view makes that view's texture the
    // target.
    gpu.begin(*view.texture(), page.worldToPixels, view.seconds());
    if (view.clears == View::Clears::Always || (view.clears == View::Clears::Once && !view.cleared))
        gpu.clear(view.transparent ? Colour::CLEAR : view.background);
    view.cleared = true;
    for (Sheet& sheet : page.sheets)
        gpu.draw(*sheet.list, sheet.batches, sheet.list->allSights()[sheet.sight].toPixels);
}

// ---- Renderer ----

Renderer::Renderer() : window(Program::current->room<Window>()) {}
Renderer::~Renderer() = default;

View& Renderer::main() {
    if (mainView) return *mainView;
    mainView = std::make_unique<View>();
    // Counts on the new view having added itself at the end of `views`, and moves it to the front:
    // a, b, main becomes main, a, b.
    std::ranges::rotate(views, views.end() - 1);
    auto fit = [this] { mainView->setSize(window.size(), View::fittingSize(Vec2(window.size()))); };
    window.sizeChanged.connect(mainView.get(), fit);
    // The signal tells of later changes only, so the first size is set by hand.
    fit();
    return *mainView;
}

Image Renderer::read(const Texture& texture) {
    // Buffers and card access are made by the first `draw` with an open window and a view to show;
    // before that the image is empty.
    if (!picture) return {};
    window.use();
    return picture->gpu.read(texture);
}

void Renderer::drawPrepared() {
    auto start = std::chrono::steady_clock::now();
    Gpu& gpu = picture->gpu;
    // The card's count runs on from frame to frame, so the frame's figure is a difference.
    int calls = gpu.calls;
    std::vector<const DrawList*> lists;
    for (size_t i = 0; i < picture->listsInUse; ++i) lists.push_back(picture->lists[i].get());
    gpu.load(lists, picture->indices);
    for (auto& page : picture->pages) picture->draw(page);
    gpu.show(*main().texture(), window.size());
    last.drawCalls = gpu.calls - calls;
    // Taken before the window shows the picture, so a wait for the screen isn't counted as
    // drawing.
    last.drawing = millisecondsSince(start);
    window.show();
}

void Renderer::draw(double share) {
    main(); // creates the view of the window
    std::vector<View*> shown;
    for (View* view : views)
        if (view->isShown() && (!onlyOnce || view->draws == View::Draws::Once)) shown.push_back(view);

    if (window.isOpen() && !shown.empty()) {
        window.use();
        if (!picture) picture = std::make_unique<Picture>();
        auto start = std::chrono::steady_clock::now();
        picture->record(shown, views, share);
        picture->pick();
        // Sets the whole record anew, so the drawing figures are zero when the card isn't used.
        last = {.views = int(shown.size()), .preparing = millisecondsSince(start)};
        if (usesCard) drawPrepared();
    }
    for (View* view : shown)
        if (usesCard && view->draws == View::Draws::Once) view->draws = View::Draws::Never;
}
