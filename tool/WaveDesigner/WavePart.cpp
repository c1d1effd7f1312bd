/*
 * Reads a line of the wave file into cards and writes it back from the places of the cards. The
 * order isn't stored: `chain` works it out from the positions whenever it is needed. Pauses are
 * stored by pairs of card names, and `connectElements` gives each pair of neighbours an entry, on
 * which `serialize` relies. A line that doesn't come out of this exactly as it went in is kept as
 * text instead.
 */
#include "tool/WaveDesigner/WavePart.h"
#include "content/monster/waves/Wave.h"
#include "engine/core/Text.h"
#include "engine/core/TextForm.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Button.h"
#include "gui/panels/SmallControls.h"
#include "systems/style/Style.h"
#include "tool/WaveDesigner/WaveElement.h"
#include <algorithm>

REGISTER(WavePart, c) {}

namespace {
constexpr float FIRST_X = 20, CARD_DISTANCE = 250, CARD_Y = 0; // places of cards that were read from the file
constexpr float EMPTY_LINE_HEIGHT = 132;
} // namespace

void WavePart::onBuilt() {
    cards = descendant<Control>("Cards");
    links = descendant("Links");
    descendant<Button>("DeleteButton")->pressed.connect(this, &Node::freeNow);
    // The first line stays where it is, since 0 - 0 = 0. From index 2 the line moves to 1.
    descendant<Button>("UpButton")->pressed.connect(this, [this] { moveToIndex(index() - (index() > 0)); });
    descendant<Button>("DownButton")->pressed.connect(this, [this] {
        moveToIndex(std::min(index() + 1, parent()->children().size() - 1));
    });
}

void WavePart::init(const std::string& line) {
    auto entries = fromText(trimmed(line));
    WaveElement* last = nullptr;
    int pause = ElementConnector::NO_PAUSE;
    // Text that isn't a list makes no cards. The comparison further down then decides whether it
    // is kept.
    for (auto& entry : entries && entries->isList() ? entries->list() : List()) {
        auto words = split(entry.text(), ".");
        if (words[0] == "wait") {
            // Holds for the next card only. Of two pauses in a row the last one counts, so the
            // text differs and the line is kept.
            pause = int(digitsOf(words.back()));
            continue;
        }
        auto card = makeScene<WaveElement>("tool/WaveDesigner/WaveElement");
        bool isMonster = words[0] == "add" && words.size() > 2;
        card->init(isMonster ? words[1] : std::string(WaveElement::CONNECTOR), isMonster ? words[2] : "");
        newElementCreated(card);
        cards->add(card);
        card->showVariants(true);
        card->setPosition({FIRST_X + CARD_DISTANCE * float(card->index()), CARD_Y});
        // A pause before the first card has no pair to belong to and is dropped here, which also
        // leads to a kept line.
        if (last) delays[{last->name(), card->name()}] = pause;
        last = card;
        pause = ElementConnector::NO_PAUSE;
    }
    // Must come before `text`, which looks up a pause for each pair of neighbours.
    connectElements();
    // Any loss shows here, such as an entry with additional words or one that became a connector
    // by mistake. Without this check, saving would change such lines.
    if (text() == line) return;
    while (!cards->children().empty()) cards->children().back()->freeNow();
    // Removes the links to the cards that were just freed.
    connectElements();
    kept = line;
    auto label = cards->add(make<Label>());
    label->setTranslates(false);
    label->setText("Stays as it is: " + line);
}

std::vector<size_t> WavePart::chainOf(const std::vector<Vec2>& places) {
    std::vector<size_t> chain, open;
    for (size_t i = 0; i < places.size(); ++i) open.push_back(i);
    // The first step starts at the corner and counts width three times: a card at (20, 0) is 60
    // away and one at (0, 50) only 50, so the second begins. Later steps count height twice: a
    // card 250 to the right comes before one 130 below, which counts as 260.
    Vec2 here, weight(3, 1);
    while (!open.empty()) {
        auto next = std::ranges::min_element(
            open, {}, [&](size_t card) { return ((places[card] - here) * weight).length(); });
        chain.push_back(*next);
        here = places[*next], weight = {1, 2};
        open.erase(next);
    }
    return chain;
}
std::vector<WaveElement*> WavePart::chain() const {
    std::vector<WaveElement*> all, sorted;
    std::vector<Vec2> places;
    // The label of a kept line is a child too, and is skipped.
    for (auto& child : cards->children())
        if (auto card = as<WaveElement>(child.get())) all.push_back(card), places.push_back(card->position());
    for (size_t card : chainOf(places)) sorted.push_back(all[card]);
    return sorted;
}

void WavePart::connectElements() {
    while (!links->children().empty()) links->children().back()->freeNow();
    WaveElement* last = nullptr;
    // Room for all cards with their variants, and for one more behind them.
    Vec2 room(CARD_DISTANCE, EMPTY_LINE_HEIGHT);
    for (auto card : chain()) {
        room = room.max(card->position() + Vec2(CARD_DISTANCE, card->leastSize().y));
        if (last) {
            std::pair pair{last->name(), card->name()};
            auto link = makeScene<ElementConnector>("tool/WaveDesigner/ElementConnector");
            links->add(link);
            // `try_emplace` leaves a known pause alone, so two cards that are parted and become
            // neighbours again get their old pause back. New neighbours start with the usual one.
            link->init(last, card, delays.try_emplace(pair, ElementConnector::USUAL_PAUSE).first->second);
            // The names are captured by value, so the link can store its pause without touching
            // the cards.
            link->timeIndexChanged.connect(this, [this, pair](int index) { delays[pair] = index; });
            makeSmall(*link);
            Style->init(link);
        }
        last = card;
    }
    cards->setMinSize(room);
    descendant<Label>("Weight")->setText("weight " + std::to_string(weight()));
}

void WavePart::take(WaveElement* card, Vec2 position) {
    card->giveTo(cards);
    // Keeps the card from lying beyond the left or upper edge.
    card->setPosition(position.max({}));
    card->showVariants(true);
    connectElements();
}

std::vector<std::string> WavePart::serialize() const {
    std::vector<std::string> entries;
    const WaveElement* last = nullptr;
    for (auto card : chain()) {
        // `at` throws for neighbours without an entry, so `connectElements` must have run since
        // the last change of the cards.
        int pause = last ? delays.at({last->name(), card->name()}) : ElementConnector::NO_PAUSE;
        if (pause != ElementConnector::NO_PAUSE) entries.push_back("wait." + std::to_string(pause));
        entries.push_back(card->serialize());
        last = card;
    }
    return entries;
}
std::string WavePart::text() const { return isKept() ? kept : toText(Value(serialize())); }
int WavePart::weight() const {
    WaveSnippet snippet;
    for (auto& entry : serialize()) snippet.addEntry(WaveEntry(entry));
    return snippet.getWeight();
}
