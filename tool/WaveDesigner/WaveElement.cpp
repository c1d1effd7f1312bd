/*
 * Turns a type and a variant into a card with a picture and toggles, and turns mouse buttons on
 * the card into signals. The card moves and deletes nothing itself: whoever listens to the signals
 * decides. `init` must come after `onBuilt`, which finds the list that `init` fills.
 */
#include "tool/WaveDesigner/WaveElement.h"
#include "engine/render/AnimatedSprite.h"
#include "engine/ui/ItemList.h"
#include "engine/ui/Toggle.h"
#include "systems/data/Content.h"
#include "systems/data/Data.h"
#include "systems/style/Style.h"

REGISTER(WaveElement, c) {}

constexpr double LARGEST_PICTURE = 44; // pixels of the interface

// An unknown key gives an empty list and a single value a list of one, so callers needn't tell
// these cases apart.
List gamePropertyList(std::string_view key) {
    auto known = Data->gameProperties.find(key);
    return !known ? List() : known->isList() ? known->list() : List{*known};
}

void WaveElement::onBuilt() {
    mouse = Mouse::Take;
    variants = descendant<ItemList>("Variants");
    // The item number is used as an index into the property list, so `init` must add the items in
    // the order of that list, without gaps.
    variants->chosen.connect(
        this, [this](size_t item) { variant = gamePropertyList(type + ".variants")[item].text(); });
    pointerEntered.connect(this, [this] { setTint(Style->FOCUS_MODULATE); });
    pointerLeft.connect(this, [this] { setTint(Colour::WHITE); });
}

void WaveElement::init(const std::string& itsType, const std::string& wanted) {
    type = itsType;
    descendant<Label>("Title")->setText(type);
    List all = gamePropertyList(type + ".variants");
    // A wanted variant that the data doesn't list is kept, but then no toggle is on. Without any
    // variants the text stays empty.
    variant = wanted.empty() && all.size() > 0 ? all[0].text() : wanted;
    for (auto& one : all) variants->addItem(one.text())->setOnSilently(one.text() == variant);

    auto icon = std::ranges::find(content::monsterIcons, std::string_view(type), &content::MonsterIcon::id);
    if (icon == content::monsterIcons.end()) return;
    auto sprite = descendant("Icon")->add(make<AnimatedSprite>());
    sprite->setFrames(Sheet::load("content/monster/" + type + "/" + type));
    sprite->play(icon->animation);
    sprite->setPosition(descendant<Control>("Icon")->minSize() / 2);
    // A picture of 20 x 40 pixels is scaled by 44 / 40 = 1.1. One of 11 x 11 would get 4, but
    // stops at 2.
    sprite->setScale(Vec2::ONE * std::min(2.0, LARGEST_PICTURE / std::max(icon->width, icon->height)));
}

std::string WaveElement::serialize() const {
    // `WavePart::init` splits this text at the dots, so type and variant must not contain one.
    return type == CONNECTOR ? "snippet" : "add." + type + "." + variant;
}
void WaveElement::showVariants(bool shown) { variants->setVisible(shown && type != CONNECTOR); }

void WaveElement::onInput(InputEvent& event) {
    if (event.kind != InputEvent::Kind::MouseButton) return;
    if (event.button == MOUSE_RIGHT && event.pressed)
        removed(this);
    else if (event.button == MOUSE_LEFT && !event.pressed)
        released();
    else if (event.button == MOUSE_LEFT)
        (event.command ? copied : selected)(this, event.position);
    else
        return; // the wheel must scroll the list that holds the card
    event.handled = true;
}
