/*
 * Fills the final panel of a versus run from `losingTeam`, which must be set before `init`. `init`
 * writes the title, lets `showTeam` fill one column for each team, and only then links the profile
 * buttons that `showTeam` has collected. The statistics come separately through `onStatsSet`,
 * which also moves a single timelapse button into the common row. Child controls are found by
 * names built from the team's id, such as "LabelTeam1Title".
 */
#include "content/gamemode/versus/VersusPopup.h"
#include "content/gamemode/stats/RunStats.h"
#include "content/shared/TarrowInUi.h"
#include "engine/core/Text.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Tween.h"
#include "engine/ui/Button.h"
#include "engine/ui/GridBox.h"
#include "engine/ui/Translations.h"
#include "game/Tarrows.h"
#include "gui/platform/gamertag/GamerTagLabel.h"
#include "systems/audio/Audio.h"
#include "systems/build-customization/BuildCustomization.h"
#include "systems/network/Lobby.h"
#include "systems/platform/Platform.h"

REGISTER(VersusPopup, c) {}

namespace {
constexpr std::string_view TEAMS[] = {"team1", "team2"};
// "team2" becomes "Team2". An id with fewer than four characters makes `substr` throw.
std::string capital(std::string_view team) { return "Team" + std::string(team.substr(4)); }
} // namespace

void VersusPopup::init(bool isHost) {
    std::string winner = losingTeam == "team1" ? "2" : "1";
    write("TitleLabel", formatted(translated("level.gameover.win.team"), winner));
    descendant<Control>("SubtitleLabel")->hide();
    descendant<Control>("RunStats")->hide(); // each team has statistics of its own
    for (auto team : TEAMS) showTeam(std::string(team));
    setupProfileButtons();
    bringsRewards = false; // versus unlocks nothing, as one team always wins
    Super::init(isHost);
}

void VersusPopup::moveIn() {
    // Checked before the base class runs, so a call on a panel that is already in doesn't start
    // the sound again.
    if (!isIn) after(0.9, [] { Audio->sound("versus_won"); });
    Super::moveIn();
}

void VersusPopup::showTeam(const std::string& team) {
    write("Label" + capital(team) + "Title", formatted(translated("loadout.team"), team.substr(4)));
    bool hasWon = team != losingTeam;
    descendant<Control>("Laurel" + capital(team))->setVisible(hasWon);
    if (!hasWon) descendant<Control>("Column" + capital(team))->setOpacity(0.55);
    auto names = descendant<GridBox>("TarrowNameContainer" + capital(team));
    bool showsProfiles = bool(BuildCustomization->hasFeature("enable_see_profile_buttons"));
    // Each player takes an icon and a name, plus a button cell if profiles are shown, and one
    // empty cell separates the pair: 2 * 3 + 1 = 7 or 2 * 2 + 1 = 5.
    names->setColumns(showsProfiles ? 7 : 5); // two players side by side
    auto& tarrows = Tarrows->getAllOfTeam(team);
    for (size_t i = 0; i < tarrows.size(); ++i) {
        if (i % 2 == 1) names->add(make<Control>())->setMinSize({40, 0});
        auto member = Lobby->getMemberByPlayerId(tarrows[i]->playerId);
        names->add(makeScene<TarrowInUi>("content/shared/TarrowInUi"))->setTarrow(tarrows[i]);
        auto name = names->add(make<GamerTagLabel>());
        name->iconSize = 60;
        name->setTranslates(false);
        name->setGamerTag(tarrows[i]->playerName, member ? member->platformId : "");
        constexpr Vec2 WIDEST_NAME{270, 0}; // both teams must fit side by side
        // Measured once the name is set. A shorter name keeps its natural width and stays on one
        // line.
        if (name->leastSize().x > WIDEST_NAME.x) name->setWraps(true), name->setMinSize(WIDEST_NAME);
        if (!showsProfiles) continue;
        // The button is only for somebody on the same platform as this machine, and not for the
        // local user. Others get an empty control, because a missing cell would shift all later
        // ones.
        if (!member || member->platformId != Platform->getPlatformId() ||
            member->platformUserId == Platform->getUserId()) {
            names->add(make<Control>());
            continue;
        }
        auto profile = names->add(make<Button>());
        profile->setText("level.gameover.win.team.profile");
        // The handler has its own copy of the id, so it doesn't need the lobby member when the
        // button is pressed.
        profile->pressed.connect(this,
                                 [user = member->platformUserId] { Platform->showPlayerProfileCard(user); });
        profileButtons[team].push_back(profile);
    }
}

// Connects the buttons of both columns for keys and gamepads. If one column is longer, its extra buttons lead
// to the last one of the other.
void VersusPopup::setupProfileButtons() const {
    auto left = profileButtons.find("team1"), right = profileButtons.find("team2");
    // `showTeam` creates an entry only when it adds a button, so the lists found here aren't empty
    // and `size - 1` can't wrap around. With three buttons on the left and one on the right, all
    // three lead to right[0], which leads back to left[0].
    if (left == profileButtons.end() || right == profileButtons.end()) return;
    size_t lefts = left->second.size(), rights = right->second.size();
    for (size_t i = 0; i < lefts; ++i) left->second[i]->focusRight = right->second[std::min(i, rights - 1)];
    for (size_t i = 0; i < rights; ++i) right->second[i]->focusLeft = left->second[std::min(i, lefts - 1)];
}

void VersusPopup::onStatsSet() {
    for (auto team : TEAMS) {
        auto stats = descendant<RunStats>("RunStats" + capital(team));
        stats->init(this, std::string(team), isServer, true);
        auto button = stats->popTimelapseButton();
        if (!button) continue;
        if (timelapseButton) {
            button->free(); // one button serves both teams
            continue;
        }
        timelapseButton = descendant("Buttons")->add(button);
        // Moves this button to the end again, behind the one just added.
        anotherRunButton->moveToIndex(SIZE_MAX);
    }
}
