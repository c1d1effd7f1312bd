#include "content/gamemode/unlockables/Rewards.h"
#include "engine/core/ClassInfo.h"
#include "engine/core/Text.h"
#include "engine/math/Shuffle.h"
#include "engine/render/Texture.h"
#include "engine/scene/Program.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/SaveGame.h"
#include "game/Tarrows.h"
#include "game/loadout/Loadout.h"
#include "systems/achievements/Achievements.h"
#include "systems/build-customization/BuildCustomization.h"
#include "systems/data/Data.h"
#include "systems/data/Kinds.h"
#include "systems/network/Network.h"
#include <algorithm>

namespace {
// Unlocks a mode, land or the like. False if the game doesn't have it yet, or if it is unlocked already.
bool unlock(const std::string& id) {
    return !id.empty() && GameWorld->isInGame(id) && !GameWorld->unlockElement(id).empty();
}

Ids newPets() {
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

// New skins of the first player's Tarrow: those that the mode has queued, and those for achievements and
// upgrades.
Ids newSkins() {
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

Ids newGadgets() {
    Ids icons;
    for (auto [id, record] : Data->gadgets) {
        bool wasThere = std::ranges::any_of(GameWorld->boughtUpgrades,
                                            [&](auto& bought) { return plainOf(bought) == id; });
        if (record->type == "gadget" && wasThere && !GameWorld->unlockElement(id).empty())
            icons.push_back(id);
    }
    return icons;
}
} // namespace

// Runs when a run is won, and again for its last panel, as players may have earned something in between. If
// `medals` isn't empty, modes and lands have already been handled.
void Rewards::reckon() {
    if (GameWorld->buildType == Const::EXHIBITION) return;
    if (medals.empty()) {
        unlockModes();
        if (hasChosenMine(Level->loadout->modeId) && Level->difficulty("team1") == 0)
            award("NewDifficultyUnlockedPanel", unlock(std::string(Const::DIFFICULTY_YAFI)));
        award("NewPetUnlockedPanel", newPets());
        unlockLands();
        award("ModifiersUnlockedPanel", unlockModifier());
    } else
        award("NewPetUnlockedPanel", newPets()); // eggs also hatch once the relic is home
    award("SkinUnlockPanel", newSkins());
    award("ProModeUnlockPanel",
          !Achievements->isOpen("PRESTIGE_WIN") && unlock(std::string(Const::MODE_PRESTIGE_PRO)));
    award("NewGadgetPanel", newGadgets());
    if (Network->isServer() && teamsIn(Level->loadout->modeId) == 1 && !std::exchange(bringsChoice, true) &&
        !GameWorld->unlockableElements.empty())
        SaveGame->openChoices.push_back(GameWorld->unlockableElements);
    SaveGame->saveRollingMetaState();
}

void Rewards::keepSkins() {
    newSkins();
    SaveGame->saveRollingMetaState();
}

void Rewards::award(std::string_view panel, bool isNew, const Ids& icons) {
    if (!isNew) return;
    auto medal = std::ranges::find(medals, panel, &Medal::panel);
    if (medal == medals.end()) medal = medals.insert(medal, {std::string(panel), {}});
    medal->icons.insert(medal->icons.end(), icons.begin(), icons.end());
}

// ---- new modes, lands and special rules ----

// The first win unlocks assignments, the next one versus.
void Rewards::unlockModes() {
    bool isFirst = !GameWorld->isUnlocked(Const::MODE_ASSIGNMENTS);
    if (isFirst && GameWorld->isInGame(std::string(Const::MODE_ASSIGNMENTS)))
        award("AssignmentPanel", unlock(std::string(Const::MODE_ASSIGNMENTS)));
    else if (!BuildCustomization->hasFeature("disable_multi"))
        award("VersusPanel", unlock(std::string(Const::MODE_VERSUS)));
}

void Rewards::unlockLands() {
    const Loadout& loadout = *Level->loadout;
    std::string land = GameWorld->nextUnlock(loadout.worldId),
                mine = GameWorld->nextUnlock(loadout.modeConfig.get(Const::MODE_CONFIG_MAP_ARCHETYPE).text());
    if (unlock(land) && teamsIn(loadout.modeId) == 1) award(LAND_PANEL, Ids{land});
    award("NewMapSizeUnlockedPanel", unlock(mine) && hasChosenMine(loadout.modeId));
}

// Unlocks one modifier, a special rule for runs: one that the run has earned, or any other if the win brought
// little else.
bool Rewards::unlockModifier() {
    constexpr size_t FEW_MEDALS = 2;
    Ids candidates = GameWorld->runModifiersToUnlock;
    if (medals.size() <= FEW_MEDALS && traitOf(Level->loadout->modeId, "runmodifiers")) {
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
