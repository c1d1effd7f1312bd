/*
 * Edits the file of waves as a list of lines, each a `WavePart` with cards in it. `load` makes one
 * part per line and `work` joins their texts again for `save`. A card is dragged in three steps:
 * `drag` puts it into the hand, `frame` keeps it under the pointer, and `drop` gives it to a part
 * or frees it. `draggedElement` and `dragOffset` carry the state between these steps. Cards from
 * the palette and cards made by a part get the same connections in `initNewElement`.
 */
#include "tool/WaveDesigner/WaveDesigner.h"
#include "engine/core/Text.h"
#include "engine/input/Input.h"
#include "engine/scene/Scene.h"
#include "engine/ui/ScrollBox.h"
#include "systems/audio/Audio.h"
#include "systems/data/Data.h"
#include "tool/WaveDesigner/WaveElement.h"
#include "tool/WaveDesigner/WavePart.h"

REGISTER(WaveDesigner, c) {}

void WaveDesigner::onBuilt() {
    Super::onBuilt();
    list = descendant("Parts");
    press("NewButton", [this] {
        reveal(addPart());
        tell("A new line stands below all others");
    });
    press("LoadButton", [this] {
        if (mayLoseWork()) load();
    });
    press("SaveButton", [this] { save(); });
}

void WaveDesigner::onReady() {
    Data->reset();
    Super::onReady();
    std::vector<std::string> types{std::string(WaveElement::CONNECTOR)};
    constexpr std::string_view ENDING = ".variants";
    // Each key that ends in ".variants" names a type: "abc.variants" gives a card "abc".
    for (auto [key, value] : Data->gameProperties)
        if (key.ends_with(ENDING)) types.push_back(key.substr(0, key.size() - ENDING.size()));
    for (auto& type : types) {
        auto card = makeScene<WaveElement>("tool/WaveDesigner/WaveElement");
        card->init(type);
        dressed(descendant("Palette")->add(card));
        // The palette's card stays where it is; a press on it puts a fresh card of the same type
        // into the hand.
        card->selected.connect(this, [this, type](WaveElement*, Vec2 at) { drag(newElement(type), at); });
        card->released.connect(this, &WaveDesigner::drop);
        card->removed.connect(this, [this](WaveElement*) { // the card in the list on the left stays
            if (draggedElement) draggedElement->freeNow();
        });
    }
    load();
}

// Scrolls to a new control. It has its place only after the layout at the end of this frame.
Task WaveDesigner::reveal(Weak<Control> added) {
    co_await nextFrames(2);
    // The control may have been freed during the two frames, which the weak pointer shows.
    if (added) descendant<ScrollBox>("Work")->reveal(added.get());
}

// ---- the file ----

std::vector<WavePart*> WaveDesigner::parts() const {
    std::vector<WavePart*> all;
    for (auto& part : list->children()) all.push_back(as<WavePart>(part.get()));
    return all;
}

WavePart* WaveDesigner::addPart(const std::string& line) {
    auto part = makeScene<WavePart>("tool/WaveDesigner/WavePart");
    // Connected before `init`, so that cards the part announces while it reads its line are given
    // their names and connections too.
    part->newElementCreated.connect(this, &WaveDesigner::initNewElement);
    list->add(part);
    part->init(line);
    return dressed(part);
}

void WaveDesigner::load() {
    auto& project = Program::current->settings.files.game;
    auto text = project.readText(FILE_NAME);
    // True only for a file that exists but can't be read. `save` then refuses, so that the emptied
    // list doesn't overwrite it. If there is no file at all, saving may create one.
    isFileUnread = !text && project.exists(FILE_NAME);
    while (!list->children().empty()) list->children().back()->freeNow();
    if (!text) return refuse(std::string(FILE_NAME) + " can't be read");
    // Blank lines and lines of a single character make no part.
    for (auto& line : split(*text, "\n"))
        if (trimmed(line).size() > 1) addPart(line);
    workIsSafe();
    tell("Loaded " + std::to_string(parts().size()) + " lines");
}

void WaveDesigner::save() {
    if (isFileUnread) return refuse("Not saved: what stands in the file could not be read");
    // The work counts as safe only once it has been written, so a failed save leaves it marked as
    // before.
    if (Super::save(FILE_NAME, work())) workIsSafe();
}
std::string WaveDesigner::work() const {
    std::string text;
    for (auto part : parts()) text += part->text() + "\n";
    return text;
}

// ---- cards ----

void WaveDesigner::initNewElement(WaveElement* card) {
    // `made` only grows, so a name isn't given out again after its card is removed.
    card->setName("Card" + std::to_string(++made)); // a line stores each pause by the names of two cards
    card->selected.connect(this, &WaveDesigner::drag);
    card->copied.connect(this, [this](WaveElement* from, Vec2 at) {
        if (from->type != WaveElement::CONNECTOR) drag(newElement(from->type), at);
    });
    card->released.connect(this, &WaveDesigner::drop);
    card->removed.connect(this, &WaveDesigner::remove);
}
WaveElement* WaveDesigner::newElement(const std::string& type) {
    auto card = makeScene<WaveElement>("tool/WaveDesigner/WaveElement");
    card->init(type);
    initNewElement(card);
    return card;
}

void WaveDesigner::drag(WaveElement* card, Vec2 offset) {
    // The release of the button may be missing, as when the window was left. Then the card is still in the hand.
    if (card == draggedElement) return void(dragOffset = offset);
    // Puts down an earlier card first. This must happen before `dragOffset` changes, because
    // `drop` places that card by its own offset.
    drop();
    auto part = card->ancestor<WavePart>();
    auto hand = descendant("Hand");
    if (part)
        card->giveTo(hand), part->connectElements();
    else
        hand->add(card);
    card->showVariants(false);
    draggedElement = dressed(card);
    dragOffset = offset;
    Audio->sound("gui_select");
}
void WaveDesigner::frame(double) {
    // Keeps the grabbed point under the pointer: pointer (500, 300) and offset (20, 10) put the
    // card at (480, 290).
    if (draggedElement) draggedElement->setPosition(input().pointer() - dragOffset);
}

// Adds the dragged card to the line below the pointer. Outside of all lines the card is removed.
void WaveDesigner::drop() {
    WaveElement* card = draggedElement;
    // Cleared first, so a second release finds nothing to drop and `frame` stops moving the card.
    draggedElement = nullptr;
    if (!card) return;
    Vec2 at = input().pointer();
    // Parts that are scrolled out of view can still lie below the pointer, so the visible area is
    // tested first.
    if (descendant<Control>("Work")->shownArea().contains(at))
        for (auto part : parts())
            if (part->contains(at) && !part->isKept()) {
                // Turns the pointer into the card's place within the part: (500, 300) less offset
                // (20, 10) less an area at (100, 250) gives (380, 40).
                part->take(card, at - dragOffset - part->cards->shownArea().position);
                return void(reveal(card)); // the card's variants have appeared, perhaps below the edge
            }
    card->freeNow();
}
void WaveDesigner::remove(WaveElement* card) {
    // Has to be found before the card is freed; afterwards the part links the cards that are left.
    auto part = card->ancestor<WavePart>();
    card->freeNow();
    if (part) part->connectElements();
}
