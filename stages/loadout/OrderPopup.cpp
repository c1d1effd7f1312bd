/*
 * Lets players arrange gadgets, supplements and caves in an order of their own. All three lists
 * share the same code: an entry of LISTS names the tab, the function that finds all ids, and the
 * two fields of Progress for the order and its use. Changes go into draft, while former keeps the
 * settings from the opening of the popup, and settings() combines both. open fills the rows for
 * one list, and the buttons of a row go through press and move, which change the draft and redraw
 * the rows concerned.
 */
#include "stages/loadout/OrderPopup.h"
#include "content/caves/Cave.h"
#include "engine/render/AnySprite.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Button.h"
#include "engine/ui/ColourRect.h"
#include "engine/ui/GridBox.h"
#include "engine/ui/Picture.h"
#include "game/GameWorld.h"
#include "systems/audio/Audio.h"
#include "systems/data/Content.h"
#include "systems/data/Data.h"
#include "systems/input/InputSystem.h"
#include "systems/style/Style.h"

REGISTER(OrderPopup, c) {}

namespace {
Ids allGadgets() {
    Ids all;
    for (auto [id, record] : Data->gadgets)
        if (record->type == "gadget") all.emplace_back(id);
    return all;
}
Ids allSupplements() {
    Ids all;
    for (auto [id, record] : Data->supplements) all.emplace_back(id);
    return all;
}
Ids allCaves() {
    Ids all;
    // Caves without a scene are left out, as showCave takes its pictures from there.
    for (auto& [id, scene] : content::CAVE_SCENES)
        if (sceneExists(scene)) all.emplace_back(id);
    return all;
}

// Takes the pictures out of the cave's scene, as the cave itself works only inside a mine.
void showCave(Control* place, const std::string& id) {
    while (!place->children().empty()) place->children().back()->freeNow();
    auto cave = makeScene<Cave>(Cave::sceneOf(id));
    if (!cave) return;
    constexpr double ZOOM = 1.5;
    place->setMinSize(cave->getPixelSize() * ZOOM);
    auto pictures = place->add(make<Node2D>());
    pictures->setScale({ZOOM, ZOOM});
    // A part must leave its old parent before it is added to the new one. What is taken this way
    // survives the freeing of the cave at the end.
    auto take = [pictures](Node2D* part, Vec2 position) {
        part->detach();
        pictures->add(part)->setPosition(position);
    };
    auto sprites = cave->child<Node2D>("Sprites");
    if (auto rock = sprites->child<Node2D>("Far")) rock->hide(); // the rock behind is larger than the cave
    take(sprites, {});
    // The parts are collected first, as taking one out changes the list of children that this loop
    // walks through.
    std::vector<Node2D*> parts;
    for (auto& child : cave->children())
        if (Node2D* part = child->as2D(); part && part->isVisible()) parts.push_back(part);
    // A piece loses the offset of its parent when it is taken out, so both positions are added: a
    // part at (10, 4) with a piece at (2, -1) gives (12, 3).
    for (Node2D* part : parts)
        if (auto piece = part->child<AnySprite>("Piece")) // a piece of ore that players can pick there
            take(piece, part->position() + piece->position());
        else if (as<AnySprite>(part))
            take(part, part->position());
    cave->free();
}
} // namespace

const OrderPopup::List OrderPopup::LISTS[3] = {
    {"Gadgets", allGadgets, &Progress::customGadgetOrder, &Progress::useCustomGadgetOrderSetting},
    {"Supplements", allSupplements, &Progress::customSupplementOrder,
     &Progress::useCustomSupplementOrderSetting},
    {"Caves", allCaves, &Progress::customCaveOrder, &Progress::useCustomCaveOrderSetting}};

// Returns each existing id once: first those in the given order, then the rest. With a, b, c, d
// and the order c, x, a, c, the result is c, a, b, d. The unknown x is dropped, and so is the
// second c, as it was already removed from the remaining ids.
Ids OrderPopup::listed(const List& list, const Ids& order) {
    Ids all = list.all(), sorted;
    for (auto& id : order)
        if (dropOne(all, id)) sorted.push_back(id);
    sorted.insert(sorted.end(), all.begin(), all.end());
    return sorted;
}
Dict OrderPopup::cleaned(const Dict& settings) {
    Progress known;
    known.deserializeCustomSettings(settings);
    // An empty order stays empty, as listed would turn it into a full one.
    for (auto& list : LISTS)
        if (!(known.*list.order).empty()) known.*list.order = listed(list, known.*list.order);
    return known.serializeCustomSettings();
}

Dict OrderPopup::settings() const {
    Progress chosen = draft;
    // open completes the order in the draft even if a list is only looked at. For a list whose own
    // order is off, the former order is therefore returned.
    for (auto& list : LISTS)
        if (!(draft.*list.isUsed)) chosen.*list.order = former.*list.order;
    return chosen.serializeCustomSettings();
}

void OrderPopup::onReady() {
    child<ColourRect>("Overlay")->colour = Style->OVERLAY_COLOR_IN;
    grid = descendant<GridBox>("Rows");
    former.deserializeCustomSettings(GameWorld->serializeCustomSettings());
    draft = former;
    auto on = [this](const char* name, auto act) {
        descendant<Button>(name)->pressed.connect(this, [act] {
            Audio->sound("gui_confirm");
            act();
        });
    };
    for (auto& list : LISTS) on(list.tab, [this, &list] { open(list); });
    on("ButtonNoOrder", [this] { use(false); });
    on("ButtonApplyOrder", [this] { use(true); });
    open(LISTS[0]);
    InputSystem->grabFocus(descendant<Button>(LISTS[0].tab));
}

void OrderPopup::open(const List& list) {
    // Set first, as addRow, show and use work on the list that is shown.
    shown = &list;
    for (auto& each : LISTS) descendant<Button>(each.tab)->looksPressed = &each == shown;
    // The rows point to children of the grid, so they are forgotten before these are freed.
    rows.clear();
    while (!grid->children().empty()) grid->children().back()->freeNow();
    // Completed before the rows are built, so that row numbers and positions in the order are the
    // same.
    draft.*list.order = listed(list, draft.*list.order);
    for (size_t row = 0; row < (draft.*list.order).size(); ++row) addRow(row);
    Style->init(this);
    use(draft.*list.isUsed);
}
void OrderPopup::use(bool isOwnOrder) {
    draft.*shown->isUsed = isOwnOrder;
    descendant<Button>("ButtonNoOrder")->looksPressed = !isOwnOrder;
    descendant<Button>("ButtonApplyOrder")->looksPressed = isOwnOrder;
    descendant<Control>("ScrollContainer")->setVisible(isOwnOrder);
    for (auto& list : LISTS) // a tick marks the lists that have an order of their own
        descendant<Button>(list.tab)->setIcon(draft.*list.isUsed ? Texture::load("content/icons/tick_on")
                                                                 : Shared<Texture>());
}

// ---- rows ----

void OrderPopup::addRow(size_t row) {
    // Indexed by Way, from the top to the bottom. press relies on this symmetry too.
    static constexpr const char* ICONS[] = {"up2", "up", "down", "down2"};
    auto number = grid->add(make<Label>());
    number->setText(std::to_string(row + 1));
    bool isCave = shown->tab == std::string_view("Caves");
    Row cells{.picture = isCave ? grid->add(make<Control>()) : grid->add(make<Picture>()),
              .name = grid->add(make<Label>()),
              .buttons = {}};
    cells.name->setExpand({1, 0});
    size_t last = (draft.*shown->order).size() - 1;
    for (int way = TO_TOP; way <= TO_BOTTOM; ++way) {
        auto button = cells.buttons[size_t(way)] = grid->add(make<Button>());
        button->setIcon(Texture::load(std::string("gui/icons/") + ICONS[way]));
        button->setIconScale(2);
        button->setDisabled(row == (way <= UP ? 0 : last));
        // A button belongs to a row, not to an entry. Moving an entry changes only what the rows
        // show, so these connections stay right.
        button->pressed.connect(this, [this, row, way] { press(row, Way(way)); });
    }
    rows.push_back(cells);
    show(row);
}
void OrderPopup::show(size_t row) {
    const std::string& id = (draft.*shown->order)[row];
    auto picture = as<Picture>(rows[row].picture);
    // Rows of caves were given a plain Control, so the cast fails for them and the cave's scene is
    // drawn instead.
    if (!picture) {
        rows[row].name->setText("loadout.cave." + id);
        return showCave(rows[row].picture, id);
    }
    picture->setPicture(Data->loadIconOrFallback("content/icons/" + id));
    rows[row].name->setText("upgrades." + id + ".title");
}

void OrderPopup::move(size_t row, size_t to) {
    Ids& order = draft.*shown->order;
    if (row >= order.size() || to >= order.size()) return;
    std::string id = order[row];
    order.erase(order.begin() + int64_t(row));
    order.insert(order.begin() + int64_t(to), id);
    // Only the rows between the two places change. Moving row 0 to 2 turns a, b, c, d into b, c,
    // a, d: rows 0 to 2 are drawn again, and row 3 stays.
    for (size_t each = std::min(row, to); each <= std::max(row, to); ++each) show(each);
}
// The focus follows the entry, so that further presses move it again.
void OrderPopup::press(size_t row, Way way) {
    // The steps of one stay within the list because the upward buttons are disabled in the first
    // row and the downward ones in the last.
    size_t last = rows.size() - 1, to = way == TO_TOP ? 0
                                        : way == UP   ? row - 1
                                        : way == DOWN ? row + 1
                                                      : last;
    Audio->sound("gui_confirm");
    move(row, to);
    auto& buttons = rows[to].buttons;
    Button* same = buttons[size_t(way)];
    // At the end of the list the same button is disabled, so the focus goes to its mirror image.
    // UP from row 1 leads to row 0, where UP is disabled, and 3 - 1 = 2 selects DOWN.
    InputSystem->grabFocus(same->isDisabled() ? buttons[size_t(TO_BOTTOM - way)] : same);
}
