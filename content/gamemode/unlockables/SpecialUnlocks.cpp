#include "content/gamemode/unlockables/SpecialUnlocks.h"
#include "engine/core/ClassInfo.h"
#include "engine/core/Text.h"
#include "engine/render/Sprite.h"
#include "engine/scene/Tween.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/SaveGame.h"
#include "game/Tarrows.h"
#include "game/loadout/Loadout.h"
#include "systems/Utils/Shuffle.h"
#include "systems/achievements/Achievements.h"
#include "systems/audio/Audio.h"
#include "systems/build-customization/BuildCustomization.h"
#include "systems/data/Data.h"
#include "systems/data/Kinds.h"
#include "systems/style/Style.h"

REGISTER(SpecialUnlocks, c) {}

namespace {
bool isHunt() { return Level->loadout->modeId == Const::MODE_RELICHUNT; }
// What the game lacks is announced once it stands.
bool unlock(const std::string& id) {
    return !id.empty() && GameWorld->isInGame(id) && !GameWorld->unlockElement(id).empty();
}
} // namespace

void SpecialUnlocks::onEnter() {
    hide();
    if (!GameWorld->won || GameWorld->buildType == Const::EXHIBITION) return;
    medals.clear();
    unlockModes();
    if (isHunt() && Level->difficulty("team1") == 0)
        award("NewDifficultyUnlockedPanel", unlock(std::string(Const::DIFFICULTY_YAFI)));
    award("NewPetUnlockedPanel", newPets());
    unlockLands();
    award("ModifiersUnlockedPanel", unlockModifier());
    award("SkinUnlockPanel", newSkins());
    award("ProModeUnlockPanel",
          !Achievements->isOpen("PRESTIGE_WIN") && unlock(std::string(Const::MODE_PRESTIGE_PRO)));
    award("NewGadgetPanel", newGadgets());
    SaveGame->saveRollingMetaState();
    popUp();
}

// ---- by what was won ----

// The first win opens one, the next the other.
void SpecialUnlocks::unlockModes() {
    bool isFirst = !GameWorld->isUnlocked(Const::MODE_ASSIGNMENTS);
    if (isFirst && GameWorld->isInGame(std::string(Const::MODE_ASSIGNMENTS)))
        award("AssignmentPanel", unlock(std::string(Const::MODE_ASSIGNMENTS)));
    else if (!BuildCustomization->has_feature("disable_multi"))
        award("VersusPanel", unlock(std::string(Const::MODE_VERSUS)));
}

void SpecialUnlocks::unlockLands() {
    const Loadout& loadout = *Level->loadout;
    std::string land = GameWorld->nextUnlock(loadout.worldId),
                mine = GameWorld->nextUnlock(loadout.modeConfig.get(Const::MODE_CONFIG_MAP_ARCHETYPE).text());
    if (unlock(land) && (isHunt() || loadout.modeId == Const::MODE_ASSIGNMENTS)) {
        Achievements->triggerIfOpen(upperCase(land) + "_UNLOCK");
        showLand(land);
        award("NewWorldUnlockedPanel", true);
    }
    award("NewMapSizeUnlockedPanel", unlock(mine) && isHunt());
}

// What the run has earned comes first; when little else was won, there may be another one.
bool SpecialUnlocks::unlockModifier() {
    constexpr size_t LITTLE = 2;
    Ids candidates = GameWorld->runModifiersToUnlock;
    if (medals.size() <= LITTLE && isHunt()) {
        Ids all = Data->RUN_MODIFIERS;
        Random dice{uint64_t(Level->levelSeed)};
        shuffle(all, dice);
        candidates.insert(candidates.end(), all.begin(), all.end());
    }
    for (auto& id : candidates)
        if (!holds(GameWorld->unlockedRunModifiers, id) && Data->worldModifiers.find("worldmodifier" + id)) {
            GameWorld->unlockedRunModifiers.push_back(id);
            return true;
        }
    return false;
}

std::vector<std::string> SpecialUnlocks::newPets() {
    Ids icons;
    for (Node* pet : tree().group("pets")) {
        std::string id = getField(*pet, "id").text();
        if (id.empty() || holds(GameWorld->unlockedPets, id) || !getField(*pet, "hatchedThisRun")) continue;
        std::erase(GameWorld->unlockablePets, id);
        GameWorld->unlockPet(id);
        icons.push_back("loadout_" + id);
    }
    return icons;
}

// For the kind of the first Tarrow: those that the mode has queued, and those for patience.
std::vector<std::string> SpecialUnlocks::newSkins() {
    auto first = Level->loadout->tarrow();
    if (!first) return {};
    const std::string& kind = first->tarrowId;
    Ids& queued = GameWorld->newSkinsToUnlock;
    Ids deeds = AchievementsService::forSkinOf(kind);
    if (!deeds.empty() && std::ranges::none_of(deeds, [](auto& id) { return Achievements->isOpen(id); }))
        queued.push_back(traitOf(kind, "achievementskin").text());
    for (Tarrow* tarrow : Tarrows->local.getAll())
        for (auto& [key, wanted] : traitOf(tarrow->techId, "upgradesforskin").as<Dict>())
            if (Data->ofOr(tarrow->playerId + ".", key.text(), 0) == wanted)
                queued.push_back(traitOf(tarrow->techId, "upgradeskin").text());
    Ids icons;
    for (auto& skin : queued) {
        bool isPainted = Texture::exists("content/tarrow/" + kind + "/spriteframes-" + skin + "-color0");
        if (!isPainted || holds(GameWorld->unlockedSkins[kind], skin)) continue;
        GameWorld->unlockSkin(kind, skin);
        std::string icon = "loadout_" + kind, own = icon + "-" + skin;
        icons.push_back(Texture::exists("content/icons/" + own) ? own : icon);
    }
    return icons;
}

std::vector<std::string> SpecialUnlocks::newGadgets() {
    Ids icons;
    for (auto [id, record] : Data->gadgets) {
        bool wasThere = std::ranges::any_of(GameWorld->boughtUpgrades,
                                            [&](auto& bought) { return plainOf(bought) == id; });
        if (record->type == "gadget" && wasThere && !GameWorld->unlockElement(id).empty())
            icons.push_back(id);
    }
    return icons;
}

// ---- what one sees ----

void SpecialUnlocks::award(const std::string& panel, const std::vector<std::string>& icons) {
    auto pictures = child(panel)->descendant("Pictures");
    for (size_t i = 0; i < icons.size(); ++i) {
        auto picture = i == 0 ? pictures->child<Picture>("Picture") : pictures->add(make<Picture>());
        picture->setPicture(Data->loadIconOrFallback("content/icons/" + icons[i]));
        picture->setZoom(icons[i].starts_with("loadout_") ? 3 : 1); // those of the tree are twice as large
        picture->setAlign(Control::Align::Centre);
    }
    award(panel, !icons.empty());
}

// A postcard of its landscape, from the sky down to the grass, in its own colours.
void SpecialUnlocks::showLand(const std::string& world) {
    constexpr double WIDTH = 170, HEIGHT = 96;
    const double left = world == "world2" ? 820 : world == "world7" ? 380 : 680; // where it has most to show
    struct Part {
        const char* picture;
        double high; // so much of it stands over the lower edge
    };
    auto panel = child("NewWorldUnlockedPanel");
    auto view = panel->descendant<Picture>("Picture");
    view->setMinSize({WIDTH, HEIGHT});
    for (Part part : {Part{"bg", 352}, {"far", 174}, {"middle", 122}, {"near", 78}}) {
        double above = std::max(0.0, HEIGHT - part.high);
        auto sprite = view->add(make<Sprite>());
        sprite->setTexture(Texture::load("content/worlds/" + world + "/" + part.picture));
        sprite->centred = false;
        sprite->scroll = {left, part.high - HEIGHT + above};
        sprite->regionSize = {WIDTH, HEIGHT - above};
        sprite->setPosition({0, above});
    }
    Style->init(view, "palette_" + world.substr(5) + "_1");
    panel->descendant<Label>("Text")->setText("level.gameover.unlock." + world);
}

void SpecialUnlocks::popUp() {
    constexpr double FIRST = 1, APART = 1.05, GROWTH = 0.5, SETTLING = 0.15;
    setVisible(!medals.empty());
    double delay = FIRST;
    for (auto& name : medals) {
        auto medal = child<Control>(name);
        medal->show();
        medal->setOpacity(0);
        after(delay + GROWTH, [] { Audio->sound("unlock_event"); });
        medal->after(delay, [medal] {
            medal->setOpacity(1);
            medal->setScale({});
            medal->tween()
                .to(medal, "scale", Vec2::ONE * medalScale, GROWTH)
                .ease(Easing::Cubic, Way::Out)
                .to(medal, "scale", Vec2::ONE, SETTLING)
                .ease(Easing::Cubic, Way::In);
        });
        delay += APART;
    }
}
