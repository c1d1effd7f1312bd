// Panels of single modes: assignments and their rewards, special rules, two teams.
#include "content/tarrow/Tarrow.h"
#include "engine/core/Text.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Tween.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "engine/ui/Translations.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/Tarrows.h"
#include "game/loadout/Sides.h"
#include "gui/platform/gamertag/GamerTagLabel.h"
#include "stages/loadout/AdditionalGadgetChoice.h"
#include "stages/loadout/AdditionalGadgetPopup.h"
#include "stages/loadout/AssignmentDisplay.h"
#include "stages/loadout/AssignmentLeaderboard.h"
#include "stages/loadout/LoadoutChoice.h"
#include "stages/loadout/LoadoutChoices.h"
#include "stages/loadout/LoadoutPanels.h"
#include "stages/loadout/MultiplayerLoadoutStage.h"
#include "stages/loadout/OrderPopup.h"
#include "stages/loadout/RewardChoice.h"
#include "systems/Utils.h"
#include "systems/audio/Audio.h"
#include "systems/data/Data.h"
#include "systems/data/Kinds.h"
#include "systems/input/PopupInput.h"
#include "systems/network/Lobby.h"
#include "systems/network/Network.h"

namespace {
// Ends in a slash because file names are appended to it directly.
constexpr std::string_view ICON_FOLDER = "content/icons/";
// Panels are built for this many places up front, and each one's update hides it while fewer
// gadgets are free. If more were free than this, the extra ones would have no panel.
constexpr int MOST_FREE_GADGETS = 2;
const std::string SMALL_PANEL = "stages/loadout/SmallChoice";

bool always() { return true; }
// Looks the value up in the current Level's loadout on each call. The conditions below call it
// when they run, so they follow a change of the settings without being built again.
const Value& setting(std::string_view key) { return Level->loadout->modeConfig.get(key); }
// The returned function holds its own copy of the value, but of the key only a view. The key's
// characters must therefore outlive the panel, as the constants passed here do.
auto isSetting(std::string_view key, const Value& value) {
    return [=] { return setting(key) == value; };
}
// Each team has a list of its own, stored under the common prefix followed by the team's id.
Ids versusModifiers(std::string_view teamId) {
    return setting(std::string(Const::MODE_CONFIG_VERSUSMODIFIERS) + std::string(teamId)).as<Ids>();
}
std::string areaOf(const std::string& teamId) { return "TeamSelection" + upperCamel(teamId); }
} // namespace

// ---- assignments ----

void LoadoutPanels::fillAssignments(LoadoutChoices& choices) {
    std::vector<std::shared_ptr<Assignment>> all;
    // Skips ids that have no data record, and hidden assignments.
    for (auto& id : GameWorld->unlocks->getUnlockedAssignments())
        if (auto known = Data->find(Data->assignments, id); known && !known->hidden) all.push_back(known);
    // The stable sort keeps assignments of the same tier in the order in which they were unlocked
    // in the list above.
    std::ranges::stable_sort(all, {}, [](auto& assignment) { return assignment->tier; });
    for (auto& assignment : all) {
        std::string id = assignment->id;
        // The tier is the number of earned badges needed. With tier 5 and 3 badges earned the
        // panel is locked and 2 are missing. The functions read earnedBadges through `this`, so
        // the panel opens when the number grows.
        put(descendant("AssignmentsContainer"),
            {.id = id,
             .title = "assignment." + id + ".title",
             .isUnlocked = [this, tier = assignment->tier] { return tier <= earnedBadges; },
             .isChosen = isSetting(Const::MODE_CONFIG_ASSIGNMENT, id),
             .choose = choices.ask(&LoadoutChoices::assignmentSelected, id),
             .size = {200, 84},
             .scene = "stages/loadout/AssignmentChoice",
             .update =
                 [this, id, tier = assignment->tier, isMod = assignment->isMod](LoadoutChoice& choice) {
                     constexpr double MISSING_BADGE_OPACITY = 0.2;
                     // Two different counts: `earned` is the progress in this one assignment,
                     // while `missing` compares its tier with the badges earned altogether.
                     int earned = GameWorld->unlocks->getAssignmentProgressById(id),
                         missing = tier - earnedBadges;
                     // Badges and Missing share one condition, so exactly one of them is visible.
                     // Having more badges than needed makes `missing` negative, which counts as
                     // open.
                     choice.descendant<Control>("Badges")->setVisible(missing <= 0);
                     choice.descendant<Control>("Missing")->setVisible(missing > 0);
                     choice.descendant<Control>("ModIcon")->setVisible(isMod);
                     // With a progress of 1 the first badge is opaque and the second stays at the
                     // low opacity.
                     for (int badge : {1, 2})
                         choice.descendant<Control>("Badge" + std::to_string(badge))
                             ->setOpacity(earned >= badge ? 1 : MISSING_BADGE_OPACITY);
                     if (missing > 0)
                         choice.setDescription(
                             formatted(translated("level.assignment.badges.unlock"), missing));
                 }});
    }
    // Both panels compare the same setting with their own flag, so choosing one takes the mark
    // from the other.
    for (bool isChallenge : {false, true}) {
        std::string id = isChallenge ? "challenge" : "regular";
        put(descendant("AssignmentModes"),
            {.id = id,
             .title = "assignment.mode." + id,
             .isUnlocked = always,
             .isChosen = isSetting(Const::MODE_CONFIG_ASSIGNMENT_CHALLENGE_MODE, isChallenge),
             .choose = choices.ask(&LoadoutChoices::setChallengeMode, isChallenge),
             .size = {240, 0},
             .scene = SMALL_PANEL});
    }
}

// Shows the details of an assignment. Only the chosen one offers difficulties and gadgets.
void LoadoutPanels::tellAssignment(std::string_view id) {
    // The challenge setting applies to the chosen assignment. One that is merely pointed at is
    // therefore shown without it.
    bool isChosen = setting(Const::MODE_CONFIG_ASSIGNMENT).text() == id;
    descendant<AssignmentDisplay>("AssignmentDisplay")
        ->setAssignment(Data->find(Data->assignments, id),
                        isChosen && bool(setting(Const::MODE_CONFIG_ASSIGNMENT_CHALLENGE_MODE)),
                        int(Tarrows->getAll().size()));
    for (auto part : {"AssignmentModes", "FreeGadgets"}) descendant<Control>(part)->setVisible(isChosen);
}

// Finds the assignment panel that glows most and shows its details. If none glows, the display
// returns to the chosen assignment.
void LoadoutPanels::showPointedAssignment() {
    auto container = descendant("AssignmentsContainer");
    const LoadoutChoice* pointed = nullptr;
    // `panels` also holds panels from elsewhere, hence the check of the parent. Of two with equal
    // glow the earlier one wins, as only a greater glow replaces it.
    for (auto& panel : panels)
        if (panel.choice->parent() == container && panel.choice->glow() > 0 &&
            (!pointed || panel.choice->glow() > pointed->glow()))
            pointed = panel.choice;
    // Stores the new panel and compares it with the previous one, so the display is filled only
    // when the pointed panel changes and not on each call.
    if (std::exchange(pointedAssignment, pointed) != pointed)
        tellAssignment(pointed ? pointed->id : setting(Const::MODE_CONFIG_ASSIGNMENT).text());
}

// These panels open a popup instead of holding a state, so they never appear chosen. The gadget
// they show is looked up in their update.
void LoadoutPanels::fillFreeGadgets() {
    for (int place = 0; place < MOST_FREE_GADGETS; ++place)
        put(descendant("FreeGadgets"),
            {.id = "freegadget" + std::to_string(place),
             .isUnlocked = always,
             .isChosen = [] { return false; },
             .choose = [this, place](Tarrow* tarrow) { openFreeGadgets(tarrow, place); },
             .size = {220, 84},
             .scene = "stages/loadout/AdditionalGadgetChoice",
             .update =
                 [place](LoadoutChoice& choice) {
                     // The gadgets in use are kept per assignment, so choosing another assignment
                     // changes what the panels show.
                     Ids used = GameWorld->unlocks->getUsedAssignmentGadgets()[std::string(
                         setting(Const::MODE_CONFIG_ASSIGNMENT).text())];
                     bool isThere = place < GameWorld->unlocks->getAssignmentFreeGadgets();
                     choice.setVisible(isThere);
                     // The list can be shorter than the number of free places. With two places and
                     // one gadget in use, place 0 shows it and place 1 is visible with an empty
                     // id. The size check must come before the index.
                     static_cast<AdditionalGadgetChoice&>(choice).setGadget(
                         isThere && size_t(place) < used.size() ? used[size_t(place)] : "");
                 }});
}

// Opens a popup for one player. Pauses the hall if nobody else is there.
PopupInput* LoadoutPanels::open(Control* popup, const Tarrow* tarrow) {
    Audio->sound("gui_select");
    // Only the device of the player who opened the popup controls it. Without a Tarrow any device
    // may.
    auto keys = PopupInput::makeFor(popup, tarrow ? tarrow->deviceId : ANY_DEVICE);
    // Undoes the opening once the input stops: the popup is freed and the unpause matches the
    // pause below. Callers get `keys` back, to close the popup themselves or to react to its end.
    keys->stopping.connect(this, [this, popup] {
        Audio->sound("gui_back");
        popup->free();
        hall->unpause(false);
    });
    hall->openOverAll(popup);
    hall->pause(false);
    keys->integrate(hall);
    return keys;
}

// The popup only reports an id. The handler adds the place, sends the request and then closes the
// input, which also removes the popup through the handler set in open().
void LoadoutPanels::openFreeGadgets(const Tarrow* tarrow, int place) {
    auto popup = makeScene<AdditionalGadgetPopup>("stages/loadout/AdditionalGadgetPopup");
    popup->place = place;
    auto keys = open(popup, tarrow);
    popup->selected.connect(keys, [this, keys, place](const std::string& id) {
        // ask() returns a function for a panel to call later. Here it is called at once, without a
        // Tarrow.
        hall->choices->ask(&LoadoutChoices::requestSelectAdditionalGadget, id, place)(nullptr);
        keys->close();
    });
}

// ---- what badges buy ----

void LoadoutPanels::fillRewards(LoadoutChoices& choices) {
    for (auto& id : GameWorld->unlocks->getUnlockedRewards()) {
        auto reward = Data->find(Data->rewards, id);
        if (!reward) continue;
        // Asked anew on each call, because buying or switching a reward changes its status while
        // the panel stays. The id is copied, as the function outlives the loop.
        auto status = [id] { return GameWorld->unlocks->getRewardStatus(id); };
        // Rewards that have an icon, such as skins and pets, have no description.
        std::string text = "reward." + id, icon = reward->more.get("icon").text(),
                    hint = icon.empty() ? text + ".desc" : "";
        // Unlocked here means bought or affordable. A reward for 3 badges is locked with 2 free
        // badges and can be bought with 3. Once bought it stays available, however few badges are
        // left. The locked hint equals the normal one, so players can read what they are saving
        // for.
        put(descendant("AssignmentRewardsContainer"),
            {.id = id,
             .title = text + ".title",
             .hint = hint,
             .lockedHint = hint,
             .icon = icon.empty() ? "" : std::string(ICON_FOLDER) + icon,
             .isUnlocked = [=, this] { return status() != Unlocks::LOCKED || reward->badges <= freeBadges; },
             .isChosen = [=] { return status() == Unlocks::ENABLED; },
             .choose = choices.ask(&LoadoutChoices::rewardSelected, id),
             .size = {252, 128},
             .toggleable = true,
             .scene = "stages/loadout/RewardChoice",
             .update =
                 [=](LoadoutChoice& choice) {
                     // Bought covers both enabled and switched off. The cost is shown before the
                     // purchase, the tick after it.
                     bool isBought = status() != Unlocks::LOCKED;
                     choice.hostOnly = !isBought; // only the host spends badges
                     choice.descendant<Label>("CostLabel")->setText(std::to_string(reward->badges));
                     choice.descendant<Control>("CostContainer")->setVisible(!isBought);
                     auto tick = choice.descendant<Picture>("CheckIcon");
                     // Rewards with `disable_toggle` get no tick, even when bought.
                     tick->setVisible(isBought && !reward->more.get("disable_toggle", false));
                     tick->setPicture(
                         Texture::load(choice.selected ? "content/icons/tick_on" : "content/icons/tick_off"));
                     choice.child<Control>("LockIcon")->hide(); // the reward isn't locked, only too expensive
                 }});
    }
}
// The sound is played even if there is no panel for this reward. Only the animation needs one.
void LoadoutPanels::celebrate(const std::string& rewardId) {
    Audio->sound("guild_reward_unlocked");
    if (auto panel = descendant<RewardChoice>(rewardId)) panel->playUnlockAnimation();
}

// ---- special rules ----

void LoadoutPanels::fillRunModifiers(LoadoutChoices& choices) {
    // The names from the unlocks lack the prefix that the data and the setting use, so the id is
    // put together first. Names without a record in the data get no panel.
    for (auto& name : GameWorld->unlocks->getUnlockedRunModifiers()) {
        std::string id = "worldmodifier" + name, text = "loadout.mode." + name;
        if (!Data->worldModifiers.find(id)) continue;
        auto isOn = [id] { return holds(setting(Const::MODE_CONFIG_WORLDMODIFIERS).as<Ids>(), id); };
        put(descendant("ModifiersBox"),
            {.id = id,
             .title = text,
             .hint = text + ".desc",
             .isUnlocked = always,
             .isChosen = isOn,
             .choose =
                 [=, &choices](Tarrow* tarrow) {
                     // The new state is worked out at the moment of the press. Passing !isOn() to
                     // ask() while building the panel would fix it at the value of that time, and
                     // the panel could switch in one direction only.
                     choices.ask(&LoadoutChoices::runModifierSelected, id, !isOn())(tarrow);
                 },
             .size = {264, 0},
             .toggleable = true,
             .scene = "stages/loadout/RulePanels",
             .update = [id](LoadoutChoice& choice) { choice.setVisible(!LoadoutChoices::standsIdle(id)); }});
    }
}

// Adds one switch and one button. The switch sends the opposite of its present state, while the
// button asks for the popup that openOrders() shows.
void LoadoutPanels::fillPrestigeOptions(LoadoutChoices& choices) {
    auto isOn = [] { return bool(setting(Const::MODE_CONFIG_PRESTIGE_FRIENDLY_MODE)); };
    put(descendant("PrestigeOptions"),
        {.id = "friendly",
         .title = "loadout.prestige.friendly",
         .hint = "loadout.prestige.friendly.description",
         .isUnlocked = always,
         .isChosen = isOn,
         .choose = [=, &choices](
                       Tarrow* tarrow) { choices.ask(&LoadoutChoices::setFriendlyMode, !isOn())(tarrow); },
         .size = {536, 0},
         .toggleable = true});
    auto isKnown = [] { return LoadoutChoices::isUnlocked(Const::MODE_PRESTIGE_PRO); };
    // Locked for either of two reasons: the mode isn't unlocked yet, or `sorter` is already set.
    // It is never shown as chosen, because it only opens something.
    put(descendant("PrestigeOptions"),
        {.id = "orders",
         .title = "loadout.prestige.pro",
         .hint = "loadout.prestige.pro.description",
         .lockedHint = "unlock.prestige.promode",
         .isUnlocked = [=, &choices] { return isKnown() && choices.sorter.empty(); },
         .isChosen = [] { return false; },
         .choose =
             [&choices](Tarrow* tarrow) {
                 // The request names the player, so a press without a Tarrow does nothing.
                 if (tarrow) choices.ask(&LoadoutChoices::requestOpenProModePopup, tarrow->playerId)(tarrow);
             },
         .size = {536, 0},
         .update =
             [=, &choices](LoadoutChoice& choice) {
                 // Handles only the second reason for the lock. The usual locked text would tell
                 // players to unlock a mode they already have, so a busy text replaces it and the
                 // lock icon goes.
                 if (!isKnown() || choices.sorter.empty()) return;
                 choice.setDescription("loadout.prestige.pro.busy");
                 choice.child<Control>("LockIcon")->hide();
             }});
}

// Opens the popup only on this player's machine, where it covers all views.
void LoadoutPanels::openOrders(const std::string& playerId) {
    // Comes before the check below, so the panels are marked on the other players' machines too.
    mark();
    Tarrow* tarrow = Tarrows->getTarrow(playerId);
    // The player may be gone by the time the request arrives, so the Tarrow can be null.
    if (!tarrow || !tarrow->isPlayedHere()) return;
    auto popup = makeScene<OrderPopup>("stages/loadout/OrderPopup");
    open(popup, tarrow)->stopping.connect(this, [this, popup] {
        hall->choices->ask(&LoadoutChoices::setServerCustomSettings, popup->settings())(nullptr);
    });
}

// ---- colours: each player's own, or a team's ----

void LoadoutPanels::fillPlayerColours() {
    // The number goes over the network, while the id made from it names the icon and is compared
    // with the Tarrow's colour.
    for (int colour = 0; colour < 4; ++colour) {
        std::string id = Utils::decodeColorId(colour);
        put(descendant("ColorPickerCoop"),
            {.id = "own-" + id,
             .icon = std::string(ICON_FOLDER) + "team_" + id,
             .isUnlocked = always,
             .isChosen =
                 [id] {
                     // Looks at all players on this machine, so several colours can be marked at
                     // once on a shared screen.
                     return std::ranges::any_of(Tarrows->local.getAll(),
                                                [&](Tarrow* tarrow) { return tarrow->colorId == id; });
                 },
             .choose =
                 [this, colour](Tarrow* tarrow) {
                     if (!tarrow) return;
                     Audio->sound("gui_select");
                     // Calls the lobby directly instead of going through `choices`. The panels are
                     // marked afterwards, so that they are compared with the colour after the
                     // call.
                     remote(Lobby.get(), &LobbyService::updateColor, Utils::encodePlayerId(tarrow->playerId),
                            colour)
                         .hereAndAll();
                     mark();
                 },
             .size = {64, 0},
             .scene = SMALL_PANEL});
    }
}

// ---- two teams ----

void LoadoutPanels::fillVersus(LoadoutChoices& choices) {
    for (auto condition :
         {Const::MODE_VERSUS_WINCONDITION_IRONDELIVERY, Const::MODE_VERSUS_WINCONDITION_DEATHMATCH}) {
        // The condition's id serves as the panel's id, as part of the text keys and as the value
        // of the setting.
        std::string id(condition), text = "loadout.versus.condition." + id;
        put(descendant("VersusModeWinConditions"),
            {.id = id,
             .title = text,
             .hint = text + ".desc",
             .isUnlocked = always,
             .isChosen = isSetting(Const::MODE_CONFIG_VERSUS_WINCONDITION, id),
             .choose = choices.ask(&LoadoutChoices::setVersusWinCondition, id),
             .size = {500, 0}});
    }
    for (std::string team : {"team1", "team2"}) fillTeam(choices, team);
}

// Fills the area of one team. Both teams have child nodes of the same names, so each lookup starts
// at `area` and not at the whole stage.
void LoadoutPanels::fillTeam(LoadoutChoices& choices, const std::string& teamId) {
    Node* area = descendant(areaOf(teamId));
    auto isClosed = [teamId] { return isSideClosed(*Level->loadout, teamId); };
    // Joining is an action, so the panel is never marked as chosen. Its text lists the members
    // instead, and it locks while the side is closed.
    put(area->descendant("Join"),
        {.id = teamId,
         .isUnlocked = [=] { return !isClosed(); },
         .isChosen = [] { return false; },
         .choose =
             [=, &choices](Tarrow* tarrow) {
                 if (tarrow) choices.ask(&LoadoutChoices::setTarrowTeam, tarrow->playerId, teamId)(tarrow);
             },
         .size = {500, 0},
         .update =
             [teamId](LoadoutChoice& choice) {
                 std::string names;
                 // The separator is put before each name but the first, giving "A, B" for two
                 // members. A team without members shows a dash.
                 for (Tarrow* tarrow : Tarrows->getAllOfTeam(teamId))
                     names += (names.empty() ? "" : ", ") + GamerTagLabel::shown(tarrow->playerName);
                 // Takes the number from the last character, so "team2" gives 2. This works for
                 // ids that end in a single digit.
                 auto team = formatted(translated("loadout.team"), teamId.back() - '0');
                 choice.setChoiceNoTr(formatted(translated("loadout.team.selection"), team),
                                      names.empty() ? "-" : names);
             }});
    // The ids of the colours are the same for both teams. The team's id passed along tells whose
    // colour is meant.
    for (std::string colour : {"color0", "color1", "color2", "color3"})
        put(area->descendant("ColorPicker"),
            {.id = colour,
             .icon = std::string(ICON_FOLDER) + "team_" + colour,
             .isUnlocked = always,
             .isChosen = [=] { return sideColour(*Level->loadout, teamId) == colour; },
             .choose = choices.ask(&LoadoutChoices::setColor, colour, teamId),
             .team = teamId,
             .size = {64, 0},
             .scene = SMALL_PANEL});
    put(area->descendant("ColorPicker"), {.id = "closed",
                                          .title = "loadout.team.closed",
                                          .isUnlocked = always,
                                          .isChosen = isClosed,
                                          .choose =
                                              [=, &choices](Tarrow* tarrow) {
                                                  choices.ask(&LoadoutChoices::setOpenClosedToggle,
                                                              isClosed(), teamId)(tarrow);
                                              },
                                          .team = teamId,
                                          .size = {196, 0},
                                          .toggleable = true,
                                          .scene = SMALL_PANEL});
    fillDifficulties(choices, area->descendant("Difficulties"), teamId, false);
    fillVersusModifiers(choices, teamId);
}

// Adds a switch for each modifier in the data. A team may have only a limited number of them on at
// once.
void LoadoutPanels::fillVersusModifiers(LoadoutChoices& choices, const std::string& teamId) {
    for (auto [key, record] : Data->versusModifiers) {
        std::string id(key), text = "loadout.versusmod." + id;
        auto isOn = [=] { return holds(versusModifiers(teamId), id); };
        put(descendant(areaOf(teamId))->descendant("Modifiers"),
            {.id = id,
             .title = text,
             .hint = text + ".desc",
             .isUnlocked = always,
             .isChosen = isOn,
             .choose =
                 [=, this, &choices](Tarrow* tarrow) {
                     // The limit concerns switching on only. A team that has reached it can still
                     // switch one off, and a further one shakes the counter without sending a
                     // request.
                     if (!isOn() && versusModifiers(teamId).size() >= LoadoutChoices::MOST_VERSUS_MODIFIERS)
                         return shakeCount(teamId);
                     choices.ask(&LoadoutChoices::versusModifierSelected, id, !isOn(), teamId)(tarrow);
                 },
             .team = teamId,
             .size = {245, 0},
             .toggleable = true,
             .scene = SMALL_PANEL});
    }
}

// Points the player to the label that shows the number of modifiers and their limit.
void LoadoutPanels::shakeCount(const std::string& teamId) {
    auto count = descendant(areaOf(teamId))->descendant<Control>("CountLabel");
    Audio->sound("gui_err");
    // Grows almost at once, holds, then shrinks. The last step aims at a fixed scale of 1, so the
    // label regains its size even when it is shaken again midway.
    tween().to(count, "scale", Vec2(1.7, 1.7), 0.02).wait(0.2).to(count, "scale", Vec2(1, 1), 0.1);
}

// ---- texts made of several parts ----

void LoadoutPanels::markModes() {
    // Modes with more than one team count as versus. There colours belong to teams, so the picker
    // for players' own colours is hidden.
    bool isVersus = teamsIn(Level->loadout->modeId) > 1;
    descendant<Control>("ColorPickerCoop")
        ->setVisible(!isVersus && Network->multiplayerMode != NetworkService::OFFLINE_SINGLEPLAYER);
    // With two teams each headline ends in its team's number. Otherwise both labels get the plain
    // title.
    for (std::string number : {"1", "2"})
        descendant<Label>("HeadlineTeam" + number)
            ->setText(translated("loadout.title") +
                      (isVersus ? " " + formatted(translated("loadout.team"), number) : ""));
    if (Level->loadout->modeId == Const::MODE_ASSIGNMENTS)
        descendant<AssignmentLeaderboard>("AssignmentLeaderboard")->start();
    // Forgets the pointed panel, as the chosen assignment is shown next. If a panel still glows,
    // showPointedAssignment() sees a change and shows that one again.
    pointedAssignment = nullptr;
    tellAssignment(setting(Const::MODE_CONFIG_ASSIGNMENT).text());
    descendant<Label>("AvailableBadgesLabel")
        ->setText(formatted(translated("level.assignment.badges.available"), freeBadges));
    // Updates both counters in every mode, from the same lists that the limit is checked against.
    for (std::string team : {"team1", "team2"})
        descendant(areaOf(team))
            ->descendant<Label>("CountLabel")
            ->setText(formatted(translated("loadout.versus.modifiers.limit"), versusModifiers(team).size(),
                                LoadoutChoices::MOST_VERSUS_MODIFIERS));
}
