/*
 * Builds the panels of the hall and keeps them in step with the loadout. The `fill...` methods
 * here describe each thing on offer as an Offer of text, icon and callbacks; `put` turns it into a
 * LoadoutChoice and stores both in `panels`. A click runs the offer's `choose`, while `mark` asks
 * `isUnlocked` and `isChosen` anew, so a panel shows the game's state and not the click itself.
 * `fill` has to come first, as `mark` and `frame` return at once until it has set `hall`. `frame`
 * reads the same list to find texts under a Tarrow and to name open panels.
 */
#include "stages/loadout/LoadoutPanels.h"
#include "content/tarrow/Tarrow.h"
#include "content/view/Viewports.h"
#include "engine/core/Text.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Tween.h"
#include "engine/ui/GridBox.h"
#include "engine/ui/Label.h"
#include "engine/ui/LineBox.h"
#include "engine/ui/Translations.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/Tarrows.h"
#include "game/loadout/Loadout.h"
#include "stages/loadout/HintContainer.h"
#include "stages/loadout/LoadoutChoice.h"
#include "stages/loadout/LoadoutChoices.h"
#include "stages/loadout/MultiplayerLoadoutStage.h"
#include "stages/loadout/StartRunArea.h"
#include "systems/Const.h"
#include "systems/audio/Audio.h"
#include "systems/data/Data.h"
#include "systems/data/Kinds.h"
#include "systems/style/Style.h"

REGISTER(LoadoutPanels, c) {}

namespace {
const std::string GENERIC_HINT = "unlock.generic", SMALL_PANEL = "stages/loadout/SmallChoice",
                  RULE_PANEL = "stages/loadout/RulePanels";

// Gives a borrowed pointer, or null if the team has no kolv in the loadout, so callers test it
// before they read a field.
const LoadoutKolv* kolvOf(std::string_view teamId) {
    auto& kolvs = Level->loadout->kolvs;
    auto found = std::ranges::find(kolvs, teamId, &LoadoutKolv::teamId);
    return found == kolvs.end() ? nullptr : found->get();
}
// Copies the id into the callback, which outlives the caller's string and is asked again at each
// `mark`.
auto unlocked(const std::string& id) {
    return [id] { return LoadoutChoices::isUnlocked(id); };
}
std::string titleOf(const std::string& id) { return "upgrades." + id + ".title"; }
std::string hintOf(const std::string& id) { return "upgrades." + id + ".desc"; }
std::string iconOf(const std::string& id) { return "content/icons/loadout_" + id; }
} // namespace

// Returns the choice so that callers can set what an Offer has no field for, as `fillTarrows` does
// with `takesHolds`. The offer is copied into `panels`, so its callbacks must capture by value
// whatever is local to the caller.
LoadoutChoice* LoadoutPanels::put(Node* container, const Offer& offer) {
    auto choice = makeScene<LoadoutChoice>(offer.scene);
    choice->setName(offer.id);
    choice->teamExclusive = offer.team;
    choice->hostOnly = offer.hostOnly;
    choice->toggleable = offer.toggleable;
    choice->setMinSize(offer.size);
    choice->select.connect(this, offer.choose);
    container->add(choice);
    panels.push_back(
        {choice, offer, Texture::exists(offer.icon) ? Texture::load(offer.icon) : Shared<Texture>()});
    return choice;
}

void LoadoutPanels::fill(MultiplayerLoadoutStage& stage) {
    LoadoutChoices& choices = *stage.choices;
    // Set before anything is filled: the `mark` at the end does nothing without `hall`, and
    // `frame` uses `startArea` whenever `hall` is set.
    hall = &stage;
    startArea = descendant<StartRunArea>("StartRunChoiceGroup");
    choices.rewardBought.connect(this, &LoadoutPanels::celebrate);
    choices.sorterChosen.connect(this, &LoadoutPanels::openOrders);
    Ids modes = LoadoutChoices::offeredModes();
    fillLooks(stage);
    fillGameModes(choices);
    fillEquipment(choices, "team1");
    fillDifficulties(choices, descendant("DifficultyContainersRelicHunt"), "team1", true);
    fillMapSizes(choices);
    fillRunModifiers(choices);
    fillPlayerColours();
    fillZooms();
    if (holds(modes, Const::MODE_PRESTIGE)) fillPrestige(choices), fillPrestigeOptions(choices);
    if (holds(modes, Const::MODE_ASSIGNMENTS))
        fillAssignments(choices), fillFreeGadgets(), fillRewards(choices);
    if (holds(modes, Const::MODE_VERSUS)) fillEquipment(choices, "team2"), fillVersus(choices);
    // Follows the last `fill...` call, so that all panels are in the tree; `refillLooks` repeats
    // it for those that it adds.
    Style->init(this);
    mark();
}

// ---- Tarrows and pets: a reward may bring new ones ----

static size_t countLooks() {
    // Adds the pets to the skins of all Tarrows: 2 pets and two Tarrows with 3 and 1 skins make 6.
    // `mark` compares this sum with `knownLooks` to notice new looks.
    size_t count = GameWorld->unlocks->getUnlockedPets().size();
    for (auto& [tarrow, skins] : GameWorld->unlocks->getUnlockedSkins()) count += skins.size();
    return count;
}
void LoadoutPanels::fillLooks(MultiplayerLoadoutStage& stage) {
    // Renewed here for both `fill` and `refillLooks`; otherwise `mark` would rebuild the looks at
    // each call after the first new one.
    knownLooks = countLooks();
    fillTarrows(stage);
    fillPets(*stage.choices, "team1");
    if (holds(LoadoutChoices::offeredModes(), Const::MODE_VERSUS)) fillPets(*stage.choices, "team2");
}
void LoadoutPanels::refillLooks() {
    for (auto name : {"TarrowContainers", "PetContainersTeam1", "PetContainersTeam2"}) {
        Node* container = descendant(name);
        // The records must go before the nodes: they hold plain pointers to the choices, and this
        // test itself reads the choices' parents. Pets are direct children of their container,
        // while suits are one level deeper, in the GridBox of their Tarrow.
        std::erase_if(panels, [=](auto& panel) {
            return panel.choice->parent() == container || panel.choice->parent()->parent() == container;
        });
        while (!container->children().empty()) container->children().back()->freeNow();
    }
    fillLooks(*hall);
    Style->init(this);
}

void LoadoutPanels::mark() {
    // A change of language can call this before `fill` has run.
    if (!hall) return;
    // Stands before the loop because a refill erases from `panels` and appends to it, which would
    // break the iteration.
    if (countLooks() != knownLooks) refillLooks();
    earnedBadges = GameWorld->unlocks->getAssignmentProgress();
    freeBadges = GameWorld->unlocks->getAvailableBadges();
    for (auto& [choice, offer, icon] : panels) {
        bool isOpen = offer.isUnlocked();
        // Only a locked surprise loses its title; other locked offers keep theirs and change just
        // the hint.
        choice->setChoice(isOpen || !offer.isSurprise ? offer.title : "", offer.id, icon,
                          isOpen ? offer.hint : offer.lockedHint);
        // `disabled` and `isOpen` are opposites when the panel is right, so equal values mean that
        // it has to switch. A panel that is already right is not touched.
        if (choice->disabled == isOpen) choice->setEnabled(isOpen);
        // A locked thing is not shown as chosen, even if the loadout names it.
        choice->selected = isOpen && offer.isChosen();
        // Comes last, so an offer can override what was set above; equipment uses it to hide
        // panels that stand idle.
        if (offer.update) offer.update(*choice);
    }
    markModes();
}

// ---- what is offered ----

void LoadoutPanels::fillTarrows(MultiplayerLoadoutStage& stage) {
    constexpr int SUITS_IN_ROW = 6;
    Node* container = descendant("TarrowContainers");
    for (auto& id : LoadoutChoices::offered(Data->loadoutTarrows)) {
        auto heading = container->add(makeScene("stages/loadout/TarrowHeading"));
        heading->child<Label>("LabelTitle")->setText(titleOf(id));
        heading->child<Label>("LabelDesc")
            ->setText(LoadoutChoices::isUnlocked(id) ? hintOf(id) : GENERIC_HINT);
        auto suits = container->add(make<GridBox>());
        auto skins = LoadoutChoices::skinsOf(id);
        suits->setColumns(SUITS_IN_ROW);
        suits->setLook("separation", Value(6));
        for (auto& skin : skins) {
            std::string look = id + "-" + skin;
            // A suit without an icon of its own falls back to the icon of its Tarrow.
            bool isPainted = Texture::exists(iconOf(look));
            put(suits, {.id = look,
                        .title = "",
                        .icon = iconOf(isPainted ? look : id),
                        .isUnlocked = unlocked(id),
                        .isChosen =
                            [id, skin] {
                                // Several local Tarrows may wear different suits, so more than one
                                // suit can be marked.
                                return std::ranges::any_of(Tarrows->local.getAll(), [&](Tarrow* tarrow) {
                                    return tarrow->techId == id && tarrow->skinId == skin;
                                });
                            },
                        .choose = [&stage, look](Tarrow* tarrow) { stage.networkChangeTarrow(tarrow, look); },
                        .scene = "stages/loadout/SuitChoice"})
                ->takesHolds = true;
        }
    }
}

void LoadoutPanels::fillGameModes(LoadoutChoices& choices) {
    for (auto& id : LoadoutChoices::offeredModes())
        put(descendant("GameModeContainers"), {.id = id,
                                               .title = titleOf(id),
                                               .hint = hintOf(id),
                                               .lockedHint = GENERIC_HINT,
                                               .icon = iconOf(id),
                                               .isUnlocked = unlocked(id),
                                               .isChosen = [id] { return Level->loadout->modeId == id; },
                                               .choose = choices.ask(&LoadoutChoices::gameModeSelected, id),
                                               .size = {280, 0},
                                               .hostOnly = true});
}

void LoadoutPanels::fillPrestige(LoadoutChoices& choices) {
    for (auto& id : Data->loadoutPrestigeModeVariants) {
        // An id `a-b` gives the title `loadout.a.b` and the hint `loadout.a.b.description`.
        std::string key = "loadout." + replaced(id, "-", ".");
        put(descendant("PrestigeModeVariantContainer"),
            {.id = id,
             .title = key,
             .hint = key + ".description",
             .lockedHint = GENERIC_HINT,
             .icon = "",
             .isUnlocked = unlocked(id),
             .isChosen =
                 [id] {
                     return Level->loadout->modeConfig.get(Const::MODE_CONFIG_PRESTIGE_VARIANT).text() == id;
                 },
             .choose = choices.ask(&LoadoutChoices::prestigeModeVariantSelected, id),
             .size = {260, 0}});
    }
}

void LoadoutPanels::fillEquipment(LoadoutChoices& choices, const std::string& teamId) {
    constexpr Vec2 KOLV_PANEL_SIZE{330, 0}, GADGET_PANEL_SIZE{440, 0};
    // Turns `team1` into `Team1`, so that the nodes are `KolvContainersTeam1` and
    // `PrimaryGadgetContainersTeam1`.
    std::string suffix = upperCamel(teamId);
    // Makes a check for one field of the team's kolv. It looks the kolv up at each call and
    // answers false while there is none.
    auto chosen = [teamId](std::string LoadoutKolv::* field, const std::string& id) {
        return [=] {
            auto kolv = kolvOf(teamId);
            return kolv && kolv->*field == id;
        };
    };
    // `field` serves twice: `isChosen` reads the kolv through it, and it picks the width, 330 for
    // a kolv and 440 for a gadget.
    auto offer = [&](const std::string& container, const std::string& id, std::string LoadoutKolv::* field,
                     void (LoadoutChoices::*select)(std::string, std::string)) {
        put(descendant(container + suffix),
            {.id = id,
             .title = titleOf(id),
             .hint = hintOf(id),
             .lockedHint = GENERIC_HINT,
             .icon = iconOf(id),
             .isUnlocked = unlocked(id),
             .isChosen = chosen(field, id),
             .choose = choices.ask(select, id, teamId),
             .team = teamId,
             .size = field == &LoadoutKolv::kolvId ? KOLV_PANEL_SIZE : GADGET_PANEL_SIZE,
             .isSurprise = true,
             .scene = "stages/loadout/EquipmentPanels",
             .update = [id](LoadoutChoice& choice) { choice.setVisible(!LoadoutChoices::standsIdle(id)); }});
    };
    for (auto& id : LoadoutChoices::offered(Data->loadoutKolvs))
        offer("KolvContainers", id, &LoadoutKolv::kolvId, &LoadoutChoices::kolvSelected);
    Node* kolvs = descendant("KolvContainers" + suffix);
    // A second pass, since the panels must exist before a hint can be put into them; `child(id)`
    // relies on the name given by `put`. A kolv without a primary weapon gets no hint.
    for (auto& id : LoadoutChoices::offered(Data->loadoutKolvs))
        if (std::string weapon = traitOf(id, "primaryweapon").text(); !weapon.empty())
            kolvs->child(id)
                ->add(makeScene<HintContainer>("stages/loadout/HintContainer"))
                ->tell(hintOf(weapon));
    for (auto& id : LoadoutChoices::offered(Data->loadoutGadgets))
        offer("PrimaryGadgetContainers", id, &LoadoutKolv::primaryGadgetId,
              &LoadoutChoices::primaryGadgetSelected);
}

// Offers the unlocked pets, and no pet.
void LoadoutPanels::fillPets(LoadoutChoices& choices, const std::string& teamId) {
    Ids pets = GameWorld->unlocks->getUnlockedPets();
    // Without an unlocked pet there is no row at all, not even the entry for no pet.
    if (pets.empty()) return;
    // `pet0` stands for no pet and comes first. The check below also marks it while the kolv's
    // `petId` is empty.
    pets.insert(pets.begin(), "pet0");
    for (auto& id : pets) {
        put(descendant("PetContainers" + upperCamel(teamId)),
            {.id = id,
             .title = "",
             .hint = "",
             .lockedHint = GENERIC_HINT,
             .icon = iconOf(id),
             .isUnlocked = [] { return true; },
             .isChosen =
                 [id, teamId] {
                     auto kolv = kolvOf(teamId);
                     return kolv && (kolv->petId == id || (kolv->petId.empty() && id == "pet0"));
                 },
             .choose = choices.ask(&LoadoutChoices::petSelected, id, teamId),
             .team = teamId,
             .size = {72, 0},
             .scene = "stages/loadout/EquipmentChoice"});
    }
}

// Adds the difficulties, the easiest first. `isTold`: with icons and descriptions, for which there is no room
// if two teams choose.
void LoadoutPanels::fillDifficulties(LoadoutChoices& choices, Node* container, const std::string& teamId,
                                     bool isTold) {
    // Numbers the icons by position and not by difficulty: -2, -1, 0 and 2 get `diff0` to `diff3`,
    // so difficulty 2 shows `diff3`. Without `isTold` the increment is skipped along with the
    // icon.
    int sign = 0;
    for (int difficulty : {-2, -1, 0, 2}) {
        // The key serves three texts: itself as title, with `.description` as hint, and with
        // `loadout` replaced by `unlock` as the hint while locked.
        std::string key(Const::find(Const::difficultyStringByInt, difficulty));
        put(container,
            {.id = std::to_string(difficulty),
             .title = key,
             .hint = isTold ? key + ".description" : "",
             .lockedHint = isTold ? replaced(key, "loadout", "unlock") : "",
             .icon = isTold ? iconOf("diff" + std::to_string(sign++)) : "",
             .isUnlocked = unlocked(std::string(Const::find(Const::difficultyIdByInt, difficulty))),
             .isChosen = [=] { return Level->difficulty(teamId) == difficulty; },
             .choose = choices.ask(&LoadoutChoices::difficultySelected, difficulty, teamId),
             .team = teamId,
             .size = {isTold ? 264.0 : 117.0, 0},
             .scene = isTold ? RULE_PANEL : SMALL_PANEL});
    }
}

void LoadoutPanels::fillMapSizes(LoadoutChoices& choices) {
    for (auto& [size, key] : Const::mapSizesStringsById) {
        std::string id(size), title(key);
        put(descendant("MapsizeContainers"),
            {.id = id,
             .title = title,
             .hint = title + ".description",
             .lockedHint = replaced(title, "loadout", "unlock"),
             .icon = "",
             .isUnlocked = [id] { return LoadoutChoices::isOpenMap(id); },
             .isChosen =
                 [id] {
                     return Level->loadout->modeConfig.get(Const::MODE_CONFIG_MAP_ARCHETYPE).text() == id;
                 },
             .choose = choices.ask(&LoadoutChoices::mapSizeSelected, id),
             .size = {264, 0},
             .scene = RULE_PANEL});
    }
}

// Adds the zooms of the hall, which each machine chooses for itself.
void LoadoutPanels::fillZooms() {
    for (int zoom : {4, 3}) {
        std::string id = "zoom" + std::to_string(zoom);
        put(descendant("CameraZooms"),
            {.id = id,
             .icon = iconOf(id),
             .isUnlocked = [] { return true; },
             .isChosen = [zoom] { return GameWorld->goalCameraZoomLoadout == zoom; },
             .choose =
                 [this, zoom](Tarrow*) {
                     // Nothing is asked of `LoadoutChoices` here, so the callback does the whole
                     // work and calls `mark` itself. The zoom must be stored first, as `isChosen`
                     // reads it during `mark`.
                     GameWorld->goalCameraZoomLoadout = zoom;
                     Level->viewports->updateAndNetworkViewportSizes(Vec2::ONE * zoom);
                     Audio->sound("gui_confirm");
                     mark();
                 },
             .size = {64, 0},
             .scene = SMALL_PANEL});
    }
}

// ---- visible parts of the hall ----

void LoadoutPanels::showSections(const Ids& open, bool isHallKnown) {
    descendant<Node2D>("UI")->setVisible(isHallKnown);
    static constexpr std::pair<std::string_view, std::string_view> BLOCKS[] = {
        {"relichunt", "BlockRelicHuntLoadout"},     {"prestige", "BlockPrestigeLoadout"},
        {"assignments", "BlockAssignmentsLoadout"}, {"versus", "BlockVersusLoadout"},
        {"loadout", "BlockKolvLoadoutTeam1"},       {"guildrewards", "BlockGuildReward"}};
    // A section that is not in `open` is hidden, so callers pass the full list each time.
    for (auto& [section, block] : BLOCKS) descendant<Node2D>(block)->setVisible(holds(open, section));
    auto reminder = descendant<Control>("MoveReminder");
    // Once the reminder is hidden, later calls start no further fade.
    if (isHallKnown && reminder->isVisible()) {
        constexpr double FADE_SECONDS = 0.5;
        tween().to(reminder, "opacity", 0, FADE_SECONDS).call([reminder] { reminder->hide(); });
    }
}

void LoadoutPanels::showMoveReminder() {
    constexpr double DELAY_SECONDS = 2.8, FADE_IN_SECONDS = 0.5;
    auto reminder = descendant<Control>("MoveReminder");
    reminder->show();
    // Starts transparent, so nothing flashes up during the delay. The text is fully shown after
    // 2.8 + 0.5 = 3.3 seconds.
    reminder->setOpacity(0);
    tween().to(reminder, "opacity", 1, FADE_IN_SECONDS).delay(DELAY_SECONDS);
}

// ---- while players fly about ----

// Fades Tarrows that cover a text.
void LoadoutPanels::frame(double dt) {
    // At 4 per second, the way from 1 to 0.5 takes 0.125 seconds, whatever the frame rate.
    constexpr double TARROW_RADIUS = 6, FADED_OPACITY = 0.5, FADING_PER_SECOND = 4;
    if (!hall) return;
    std::vector<Rect> texts = textAreas();
    for (Tarrow* tarrow : Tarrows->getAll()) {
        // The area is grown by the radius because the position is a single point: a Tarrow 5
        // outside the edge still counts as covering the text, one 7 outside does not.
        bool coversText = std::ranges::any_of(texts, [place = tarrow->position()](const Rect& text) {
            return text.grown(TARROW_RADIUS).contains(place);
        });
        if (double wanted = coversText ? FADED_OPACITY : 1; tarrow->opacity() != wanted)
            tarrow->setOpacity(moveToward(tarrow->opacity(), wanted, FADING_PER_SECOND * dt));
    }
    showPointedAssignment();
    // An enabled start area needs no explanation, so its note is emptied.
    startArea->setNote(startArea->disabled ? openChoice() : "");
}

std::vector<Rect> LoadoutPanels::textAreas() const {
    std::vector<Rect> areas;
    auto add = [&](const Control* control) {
        // Closed sections keep their panels, so hidden controls must be skipped, or Tarrows would
        // fade over empty space.
        if (control->isVisibleInTree()) areas.push_back(control->shownArea());
    };
    for (auto text : {"MoveReminder", "TarrowContainers", "PickOption", "AssignmentDisplay"})
        add(descendant<Control>(text));
    add(startArea->descendant<Control>("Texts"));
    for (auto& panel : panels) add(panel.choice);
    return areas;
}

std::string LoadoutPanels::openChoice() const {
    constexpr size_t MOST_NAMES = 3;
    // Where the panels for a missing choice are: by the hint that the start area shows, or by the setting
    // that the mode still needs.
    static constexpr std::pair<std::string_view, std::string_view> PANELS_OF_HINT[] = {
        {"loadout.hint.gamemode", "GameModeContainers"},
        {"loadout.hint.kolv", "KolvContainersTeam1"},
        {"loadout.hint.loadout", "PrimaryGadgetContainersTeam1"},
        {Const::MODE_CONFIG_MAP_ARCHETYPE, "MapsizeContainers"},
        {Const::MODE_CONFIG_PRESTIGE_VARIANT, "PrestigeModeVariantContainer"},
        {Const::MODE_CONFIG_ASSIGNMENT, "AssignmentsContainer"},
        {Const::MODE_CONFIG_VERSUS_WINCONDITION, "VersusModeWinConditions"}};
    // The label holds a translation key and not the shown words, so it can be compared with the
    // keys here.
    const std::string& hint = startArea->descendant<Label>("LabelTitle")->text();
    if (hint == "loadout.hint.friend" || hint == "loadout.hint.multiplayer.playerminimum")
        return translated(hint + ".note");
    // This hint does not name the choice itself. The mode's trait `needs` then gives the setting,
    // which the lower rows of the table map to a container.
    bool isOfMode = hint == "loadout.hint.gamemodecompletion";
    std::string missing = isOfMode ? traitOf(Level->loadout->modeId, "needs").text() : hint;
    auto place = Const::find(PANELS_OF_HINT, std::string_view(missing));
    if (place.empty()) return "";
    auto container = descendant<Control>(place);
    std::string names;
    size_t count = 0;
    for (auto& panel : panels) {
        // Only direct children of the container count, and disabled ones are passed over, as they
        // cannot be chosen.
        if (panel.choice->parent() != container || panel.choice->disabled) continue;
        // Counting goes on past the third name, which tells the line below whether to add dots:
        // five open panels give `A, B, C ...`.
        if (++count <= MOST_NAMES) names += (names.empty() ? "" : ", ") + translated(panel.offer.title);
    }
    if (count > MOST_NAMES) names += " ...";
    // Compares the centres along x, so the arrow stands on the side where the panels are: `← A, B`
    // if they are left of the start area, otherwise `A, B →`.
    bool isLeft = container->shownArea().centre().x < startArea->shownArea().centre().x;
    return isLeft ? "← " + names : names + " →";
}
