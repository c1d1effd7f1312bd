// The panel that shows a player at a station which keys the weapon has.
#include "content/kolv/Battle.h"
#include "content/weapons/PrimaryWeapon.h"
#include "engine/ui/Label.h"
#include "gui/buttons/Action.h"
#include "stages/level/BattlePopup.h"
#include "tests/views/Screen.h"

namespace {
// A weapon whose key names are plain fields, so that a test can change them while it runs. The
// empty special stands for a weapon without one: the panel then lists no key for it.
struct Arm : PrimaryWeapon, BattleAbility {
    NODE(Arm, PrimaryWeapon)
public:
    std::string fire = "Shoot", special, ability = "Shield";
    void onBuilt() override {
        teamId = "team1";
        // Through this group the test below reaches every Arm at once to empty its ability.
        join("team1-kolv_ability1");
    }
    std::string getFireName() const override { return fire; }
    std::string getSpecialName() const override { return special; }
    std::string getBattleAbilityName() const override { return ability; }
};
REGISTER(Arm, c) {}

// Stores the weapon under the same gadget name at each call, replacing the last one, and then
// opens a panel that is initialised with that name. The panel goes to the first player's canvas
// whatever the device. Sliding it in is left to the caller.
BattlePopup* open(Screen& screen, const std::string& weapon, int device = 0) {
    Upgrade kolv;
    kolv.more["primaryweapon"] = weapon;
    Data->gadgets.set("kolv3", std::make_shared<Upgrade>(kolv));
    auto popup = makeScene<BattlePopup>("stages/level/BattlePopup");
    popup->init("kolv3", "team1", device);
    screen.view(1)->getPlayerUICanvas()->addPopup(popup);
    return popup;
}
std::string shown(BattlePopup* popup) { // names of the visible parts, in their order
    std::string names;
    // A lambda can't name itself, so it receives itself as the first argument to go down the tree.
    // Children of a hidden node are not visited, even if they are visible themselves.
    auto gather = [&](auto& self, Node* node) -> void {
        for (auto& child : node->children()) {
            if (!child->as2D() || !child->as2D()->isVisible()) continue;
            bool isGlyph = as<Action>(child.get());
            if (isGlyph || as<Label>(child.get()) || child->name() == "VSeparator")
                names += child->name() + " ";
            // What lies inside a key's glyph is left out, or labels within it would mix with those
            // of the panel.
            if (!isGlyph) self(self, child.get());
        }
    };
    gather(gather, popup);
    return names;
}
} // namespace

TEST_CASE("the battle panel lists what this Kolv can do, with the keys of the player's device") {
    Screen screen;
    Options->useMouseKolvGameplay = false;
    Data->apply("team1.monsters.wavepresent", true);
    auto arm = screen.root()->add(make<Arm>());
    auto popup = open(screen, "laser");
    popup->moveIn();
    // Three groups between separators: moving the weapon, shooting, and the ability. There is none
    // for a special, as its name is empty.
    CHECK(shown(popup) ==
          "ActionWeaponMoveLeft ActionWeaponMoveRight LeftRightLabel VSeparator ActionShoot UpLabel "
          "VSeparator Action Label ");
    CHECK(popup->descendant<Action>("ActionShoot")->picture()->path() == "gui/icons/key_leer");

    screen.root()->add(make<Arm>())->ability = "Rocket"; // both abilities have the same key
    auto both = open(screen, "laser");
    both->moveIn();
    CHECK(both->descendant<Control>("Battle1Container")->child<Label>("Label")->shownText() ==
          "Shield + Rocket");
    // With both abilities emptied, the next panel has to do without its last group while the wave
    // is on.
    tree().each<Arm>("team1-kolv_ability1", [](Arm& each) { each.ability = ""; });

    arm->special = "Reload";
    Options->useMouseKolvGameplay = true; // the pointer aims the weapon
    auto other = open(screen, "tesla");
    other->moveIn();
    CHECK(shown(other) == "ActionShoot UpLabel VSeparator ActionSpecial SpecialLabel ");
    // The sword is swung with keys even then, unless the player has chosen the mouse for that, too.
    CHECK(shown(open(screen, "sword")).starts_with("ActionWeaponMoveLeft"));
    CHECK(shown(open(screen, "turrets")).starts_with("ActionShoot"));
    // The panel that is already open follows the data without a step in between: once the wave is
    // off, the group with Action and Label appears, although the abilities are still empty.
    Data->apply("team1.monsters.wavepresent", false);
    CHECK(shown(other) ==
          "ActionShoot UpLabel VSeparator ActionSpecial SpecialLabel VSeparator Action Label ");
    // The second device on a split screen gets four directions to aim with, instead of left and
    // right.
    Network->multiplayerMode = OFFLINE_SPLITSCREEN, Options->enableSplitScreen = true;
    CHECK(shown(open(screen, "tesla", 1))
              .starts_with(
                  "ActionWeaponMoveUp ActionWeaponMoveLeft ActionWeaponMoveDown ActionWeaponMoveRight"));
}

TEST_CASE("the battle panel fits beside the HUD in a narrow view") {
    Screen screen(2);
    screen.seconds(0.1);
    Data->apply("team1.monsters.wavepresent", true);
    auto arm = screen.root()->add(make<Arm>());
    // Long names in every group make the panel as wide as it is likely to get.
    arm->fire = arm->special = arm->ability = "Quite a long name";
    auto popup = open(screen, "artillery");
    popup->moveIn();
    // Long enough for the slide to end, so that the resting place is measured and not a point on
    // the way.
    screen.seconds(1);
    double hud = screen.view(1)->getPlayerUICanvas()->getHud()->width();
    CHECK(hud > 0);
    CHECK(popup->position().x >= hud);
    CHECK(popup->position().x + popup->size().x <= as<Control>(popup->parent())->size().x);
}

TEST_CASE("the battle panel slides in once, and stays if it is called back before it has gone") {
    Screen screen;
    // Weak turns empty once the panel is freed, which is how the last check can tell that it has
    // gone.
    Weak<BattlePopup> popup = open(screen, "laser");
    popup->moveIn();
    screen.seconds(0.2);
    Vec2 underWay = popup->position();
    // A second call during the slide must neither start it over nor make the panel jump to its
    // end.
    popup->moveIn(true);
    CHECK(popup->position() == underWay);
    screen.seconds(0.2);
    Vec2 place = popup->position();
    popup->moveOut(-1);
    screen.seconds(0.2);
    // Called back while it is still on its way out: it has to survive and return to exactly the
    // same place.
    popup->moveIn();
    screen.seconds(1);
    REQUIRE(popup);
    CHECK(popup->position() == place);
    popup->moveOut();
    screen.seconds(0.6);
    CHECK(!popup);
}
