/*
 * Keeps the list of controls in the tree, lays them out once a frame and leads events to surfaces
 * and popups. layout compares view sizes, scales and the count of Fonts with those it saw last,
 * asks for new layouts where they differ, and then works off `waiting`. Events from the input
 * enter at the surface of the main view; popups get them through pushIntoPopups, from the top one
 * down.
 */
#include "engine/ui/Interface.h"
#include "engine/input/Input.h"
#include "engine/render/Layer.h"
#include "engine/render/View.h"
#include "engine/render/Window.h"
#include "engine/ui/Fonts.h"
#include "engine/ui/Popup.h"

// A handler of `resized` may change other sizes, so the layout is repeated.
constexpr int MOST_LAYOUTS_PER_FRAME = 8;

Interface::Interface() {
    input().controls = [this](InputEvent& event) { event.handled = surfaceOf(nullptr).push(event); };
    auto& window = Program::current->room<Window>();
    window.focusLost.connect(&View::main(), [this] {
        for (Popup* popup : std::vector(popups)) popup->close();
    });
    auto placePointer = [] { // lets the input convert window coordinates to units of the main view
        Vec2 pixels = View::main().screenScale();
        input().fromWindow = Transform({1 / pixels.x, 0}, {0, 1 / pixels.y}, {});
    };
    View::main().sizeChanged.connect(&View::main(), placePointer);
    placePointer();
}

void Interface::add(Control* control) {
    control->number = controls.size();
    controls.push_back(control);
    // While a control was outside the tree, forgetSizes couldn't reach it.
    if (control->knownText != fonts().changes()) control->knownText = 0;
    if (leastLetters(control) > 0) control->contentChanged(); // in a small view letters grow
}
void Interface::remove(Control* control) {
    // The last control takes the freed place, so nothing is searched: if number 2 of 5 leaves,
    // number 4 becomes 2. The order of `controls` isn't kept.
    controls.back()->number = control->number;
    controls[control->number] = controls.back();
    controls.pop_back();
    control->number = Control::NOWHERE;
    for (auto& surface : surfaces) {
        if (surface->focus == control) surface->setFocus(nullptr);
        if (surface->under == control) surface->pointerLeaves();
        if (surface->held == control) surface->held = nullptr;
    }
}

void Interface::forgetSizes() {
    for (auto control : controls) control->knownText = 0;
}

// ---- letters in small views ----

// Capitals need at least 9 pixels on a screen 720 pixels high, or 7 if there are more than two views.
double Interface::leastLetters(bool isCrowded) {
    constexpr double CAPITAL_HEIGHT = 0.72; // height of capitals, as a share of the font size
    // On a screen 720 high, 9 / 0.72 gives a font size of 12.5 pixels.
    return View::main().size().y * (isCrowded ? 7 : 9) / 720.0 / CAPITAL_HEIGHT;
}

static double leastLettersOn(const Layer& layer) {
    auto& view = View::of(&layer);
    bool isLow = view.size().y < View::main().size().y * 3 / 4;
    double shrunk = double(layer.scale().y * view.screenScale().y);
    // From screen pixels to units of the control: 12.5 pixels in a layer drawn at half size are 25
    // units. A scale of 0 gives no limit instead of a division by zero.
    return shrunk > 0 ? Interface::leastLetters(isLow) / shrunk : 0;
}

double Interface::leastLetters(const Control* control) {
    const Node* above = control;
    while (above && above->pictureRole() != Node::PictureRole::Layer) above = above->parent();
    auto layer = above && above->isInTree() ? as<const Layer>(above) : nullptr;
    if (!layer || &View::of(layer) == &View::main()) return 0;
    auto known = std::ranges::find(sheets, layer, [](auto& sheet) { return sheet.layer.get(); });
    if (known == sheets.end())
        known = sheets.insert(known, {const_cast<Layer*>(layer), leastLettersOn(*layer)});
    return known->leastLetters;
}

void Interface::followScales() {
    std::erase_if(sheets, [](auto& sheet) { return !sheet.layer; });
    bool isOther = false;
    for (auto& [layer, least] : sheets) {
        double now = leastLettersOn(*layer);
        // `|=` doesn't stop at the first difference, so each sheet stores its new value.
        isOther |= std::exchange(least, now) != now;
    }
    if (isOther) fonts().noteChange();
}

void Interface::layout() {
    std::erase_if(surfaces, [](auto& surface) { return !surface->root; });
    for (size_t i = 0; i < surfaces.size(); ++i) surfaces[i]->checkFocus(), surfaces[i]->repeatPad();

    auto& views = View::all();
    bool resized = views.size() != viewSizes.size();
    viewSizes.resize(views.size());
    for (size_t i = 0; i < views.size(); ++i) {
        Vec2 size = views[i]->logicalSize();
        resized |= std::exchange(viewSizes[i], size) != size;
    }
    if (resized)
        for (auto control : controls)
            if (!control->container()) control->ask();
    // Must come before the next comparison, as it may raise the count of Fonts.
    followScales();
    if (std::exchange(knownText, fonts().changes()) != fonts().changes())
        for (auto control : controls) control->contentChanged();
    // Each round takes the whole queue, so controls that ask during it wait for the next round, or
    // for the next frame after 8 rounds.
    for (int round = 0; round < MOST_LAYOUTS_PER_FRAME && !waiting.empty(); ++round)
        for (auto& control : std::exchange(waiting, {})) {
            if (!control) continue;
            // Cleared first, so that the control can ask again while it is laid out.
            control->asked = false;
            if (control->isInTree()) control->layOut();
        }
}

// ---- surfaces ----

Surface& Interface::surfaceOf(const Node* node) {
    while (node && node->pictureRole() != Node::PictureRole::View && !as<const Popup>(node))
        node = node->parent();
    Node* root = node ? const_cast<Node*>(node) : &View::main();
    for (auto& surface : surfaces)
        if (surface->root == root) return *surface;
    return *surfaces.emplace_back(std::make_unique<Surface>(root));
}

bool Interface::pushIntoPopups(Surface& below, InputEvent& event) {
    for (size_t i = popups.size(); i-- > 0;) {
        // The list may have shrunk by more than one popup after a close, so the index is checked
        // again.
        if (i >= popups.size() || &popups[i]->surfaceBelow() != &below) continue;
        Popup* popup = popups[i];
        Surface& own = surfaceOf(popup);
        // Keys go to the top popup. The mouse does if it is over the popup or held by it; a press
        // elsewhere closes the popup and goes on to the next one, and at last to the controls
        // below.
        if (!event.isMouse() || own.reaches(popup, event.position) || own.held) {
            event.handled = own.push(event); // keys never reach the controls below
            return true;
        }
        own.pointerLeaves();
        if (event.pressed) popup->close();
    }
    return false;
}

void Interface::closePopupsOver(Surface& surface) {
    for (size_t i = popups.size(); i-- > 0;)
        if (i < popups.size() && &popups[i]->surfaceBelow() == &surface) popups[i]->close();
}
