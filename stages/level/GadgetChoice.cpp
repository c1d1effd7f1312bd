/*
 * Fills the card of one offer and switches its look with focus, choice and disabling. fill() finds
 * the upgrade record, if there is one, and derives the texts, picture and plate from it. The focus
 * signals connected in onBuilt() lead to wear(), which picks the panel's style. A click only sends
 * `selected`; whoever listens decides what follows, and calls showChosen() or disable() to show
 * the result.
 */
#include "stages/level/GadgetChoice.h"
#include "content/gadgets/slots/GadgetSlot.h"
#include "engine/core/Text.h"
#include "engine/render/Material.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "engine/ui/Translations.h"
#include "game/GameWorld.h"
#include "game/Offers.h"
#include "game/Tarrows.h"
#include "stages/level/GadgetChoicePopup.h"
#include "systems/data/Data.h"
#include "systems/input/InputSystem.h"

REGISTER(GadgetChoice, c) {}

namespace {
const std::string PLATE_FOLDER = "content/techtree/panels/";
constexpr int ORE_ZOOM = 6;

// The name of a slot. Slots for supplements are named after their gadget: "Shield supplement".
std::string nameOfSlot(const std::string& slot) {
    // translated() is expected to give back the key itself if it has no entry. A slot
    // "shieldsupplement" without its own name then takes the title of "upgrades.shield.title",
    // followed by the word for supplement.
    std::string key = "gadget.slot." + slot, name = translated(key);
    if (name != key) return name;
    return translated("upgrades." + replaced(slot, "supplement", "") + ".title") + " " +
           translated("gadget.slot.supplement");
}
} // namespace

void GadgetChoice::onBuilt() {
    gotFocus.connect(this, [this] { wear("hover"); });
    lostFocus.connect(this, [this] { wear("normal"); });
    // Hovering takes the focus instead of changing the look directly, so pointer and pad share a
    // single highlight.
    pointerEntered.connect(this, [this] {
        if (!hasFocus()) InputSystem->grabFocus(this);
    });
}

void GadgetChoice::fill(const std::string& type, const std::string& id, const std::string& teamId) {
    gadgetId = id;
    setName(id);
    auto icon = descendant<Picture>("IconTextureRect"), frame = descendant<Picture>("IconFrame");
    // Relics and the sand offer are not looked up, so `offer` is null for them and their texts
    // come from the plain id. Everything below must test `offer` before using it.
    UpgradeRecord offer = id == SAND_OFFER || type == Const::RELIC ? nullptr : getOffer(type, id);
    isDangerous = type == Const::RELIC;
    std::string key =
        formatted(isDangerous ? "versus.corruption%s" : "upgrades.%s", offer ? offer->trId : id);
    write("TitleLabel", translated(key + ".title"));
    write("DescriptionLabel",
          GameWorld->iconify(filled(translated(key + ".desc"), {{"amount", SAND_OFFER_PIECES}})));

    std::string plate = isDangerous ? "big_danger" : "big", picture = "content/icons/icon_sand";
    if (offer) {
        picture = "content/icons/" + offer->trId;
        if (type == Const::POWERCORE)
            plate = "big_square";
        else if (!offer->takeslots.empty())
            plate = "big_place";
        fillSlots(*offer);
        // Only a team of more than one Tarrow gets the note on exclusive offers; a lone player has
        // nobody to be exclusive against.
        if (id.starts_with("player") && Tarrows->getAllOfTeam(teamId).size() > 1)
            write("ExclusiveLabel", type == Const::POWERCORE
                                        ? "multiplayer.techtree.tarrowexclusivesupplement"
                                        : "multiplayer.techtree.tarrowexclusivegadget");
    } else if (isDangerous)
        picture = "content/icons/corruptions/" + id;
    frame->setPicture(Texture::load(PLATE_FOLDER + plate));
    icon->setPicture(Data->loadIconOrFallback(picture));
    if (id == SAND_OFFER) icon->setZoom(ORE_ZOOM);
    if (type == Const::POWERCORE && offer) icon->setZoom(2);
    if (plate == "big_place") {
        icon->setAlign(Control::Align::Begin, Control::Align::Centre);
        icon->setMargins({16, 0, 0, 0});
    }
    wear("normal");
}

// Only hides the labels. Their texts stay, as the popup still copies them from here when the card
// gets the focus.
void GadgetChoice::showBriefly() {
    for (auto label : DETAIL_LABELS) descendant<Control>(label)->hide();
    descendant<Control>("Texts")->setAlign(Align::Fill, Align::Centre);
}

void GadgetChoice::write(std::string_view label, const std::string& text) {
    auto shown = descendant<Label>(label);
    shown->setText(text);
    shown->setVisible(!text.empty());
}

// The slot picture needs the type "gadget" and at least one slot, while the text below it appears
// for any offer that takes slots.
void GadgetChoice::fillSlots(const Upgrade& offer) {
    Ids plain, names;
    for (auto& slot : offer.takeslots) {
        plain.emplace_back(plainOf(slot));
        names.push_back(nameOfSlot(plain.back()));
    }
    auto place = descendant<GadgetSlot>("GadgetSlot");
    place->setVisible(offer.type == "gadget" && !plain.empty());
    place->setSlots(plain);
    if (!names.empty())
        write("SlotLabel",
              filled(translated("level.gadgetchoice.slot"), {{"gadget_slot", joined(names, ", ")}}));
}

// ---- the looks of the panel ----

void GadgetChoice::wear(std::string_view state) {
    // `disabled` overrides every requested state, so a late focus signal can't make a greyed card
    // look normal again. A dangerous card has just two looks: hover and pressed give
    // "panel_danger_selected", all else "panel_danger".
    if (disabled) state = "disabled";
    bool isLit = state == "hover" || state == "pressed";
    setLook("panel", isDangerous ? Value(std::string("gui/panels/panel_danger") + (isLit ? "_selected" : ""))
                                 : Value("gui/buttons/button_" + std::string(state)));
}
void GadgetChoice::draw(Canvas& canvas) const {
    Super::draw(canvas);
    if (hasFocus()) look("focus").drawBox(canvas, area());
}
void GadgetChoice::showChosen() { wear("pressed"); }

void GadgetChoice::disable() {
    // The popup may call this again for a card that is already grey; the exchange makes that
    // harmless. The flag must be set before wear().
    if (std::exchange(disabled, true)) return;
    focusable = false;
    setOpacity(0.5);
    descendant<Picture>("IconTextureRect")
        ->setMaterial(Material::load("systems/style/materials/palette_swap_grayscale"));
    wear("disabled");
}

// Press and release are both marked as handled, also on a disabled card, but only the press can
// choose.
void GadgetChoice::onInput(InputEvent& event) {
    if (event.kind != InputEvent::Kind::MouseButton || event.button != MOUSE_LEFT) return;
    event.handled = true;
    if (event.pressed && !disabled) selected();
}
