// The cards from which a player chooses what a find becomes.
#include "game/Offers.h"
#include "engine/ui/Label.h"
#include "stages/level/GadgetChoice.h"
#include "stages/level/GadgetChoicePopup.h"
#include "tests/views/Screen.h"

namespace {
// Gives the ids of all things that may be offered for a type. Relics have a fixed list. The others
// come from Data and get the prefix "team1.", to suit the teamId that the tests give the popup.
std::vector<std::string> idsOf(const std::string& type) {
    std::vector<std::string> ids;
    if (type == Const::RELIC)
        return {"bigwave",       "fastmonsters",  "fastprojectiles",
                "monsterhealth", "monsterdamage", "stunresistance"};
    // Any type but a power core reads the gadgets here. Records without slots and primary weapons
    // are left out.
    for (auto [id, record] : type == Const::POWERCORE ? Data->supplements : Data->gadgets)
        if (!record->takeslots.empty() && !record->more.get("primaryweapon"))
            ids.push_back("team1." + std::string(id));
    return ids;
}
} // namespace

TEST_CASE("the cards of all offers fit into each view, in German too") {
    // Ids are shown in batches of five. Twelve ids would make batches of 5, 5 and 2, so the last
    // one may be smaller.
    constexpr size_t MOST_AT_ONCE = 5;
    for (int players : {1, 2, 4}) {
        Screen screen(players);
        Options->transitionToLocale("de_DE");
        auto canvas = screen.view(1)->getPlayerUICanvas();
        for (std::string type : {"gadget", "powercore", "relic"}) {
            auto shown = makeScene<GadgetChoicePopup>("stages/level/GadgetChoicePopup");
            shown->teamId = "team1";
            canvas->addPopup(shown);
            auto all = idsOf(type);
            REQUIRE(all.size() >= MOST_AT_ONCE);
            for (size_t i = 0; i < all.size(); i += MOST_AT_ONCE) {
                OfferSet offers{type, {}, true, 1};
                for (size_t k = i; k < std::min(all.size(), i + MOST_AT_ONCE); ++k)
                    offers.ids.push_back(all[k]);
                // Except for relics the sand card comes on top, so a full batch has six cards.
                if (type != Const::RELIC) offers.ids.push_back(SAND_OFFER);
                shown->onOffersGenerated(offers);
                screen.steps(2);
                // Names the batch in a failure by its first id.
                CAPTURE(offers.ids[0]);
                Vec2 room = as<Control>(shown->parent())->size();
                CHECK(shown->size().x <= room.x);
                CHECK(shown->size().y <= room.y);
            }
            // Each type gets a popup of its own, so the old one must go before the next is added.
            shown->free();
        }
    }
}

TEST_CASE("in a small view the chosen card is described below all of them") {
    Screen screen(2);
    auto shown = makeScene<GadgetChoicePopup>("stages/level/GadgetChoicePopup");
    shown->teamId = "team1";
    shown->onOffersGenerated({"gadget", {"team1.lift", "team1.condenser", SAND_OFFER}});
    screen.view(1)->getPlayerUICanvas()->addPopup(shown);
    shown->moveIn();
    shown->focus();
    screen.seconds(1);
    auto details = shown->descendant("Details")->descendant<Label>("DescriptionLabel");
    std::string first = details->text();
    // The height is kept to show that another description doesn't resize the popup when the focus
    // moves.
    double height = shown->size().y;
    CHECK_FALSE(first.empty());
    screen.tap("ui_right");
    screen.steps(3);
    CHECK(details->text() != first);
    CHECK(shown->size().y == height);

    screen.leave(screen.tarrow(2)); // a larger view has room for all texts
    screen.seconds(0.5);
    CHECK_FALSE(shown->descendant<Control>("Details")->isVisible());
    // The focus must stay on the card chosen with ui_right when the layout changes.
    CHECK(shown->descendant<GadgetChoice>("team1.condenser")->hasFocus());
}
