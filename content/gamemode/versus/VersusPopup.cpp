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
std::string capital(std::string_view team) { return "Team" + std::string(team.substr(4)); }
} // namespace

void VersusPopup::init(bool isHost) {
    std::string winner = losingTeam == "team1" ? "2" : "1";
    write("TitleLabel", formatted(translated("level.gameover.win.team"), winner));
    descendant<Control>("SubtitleLabel")->hide();
    descendant<Control>("RunStats")->hide(); // each team has statistics of its own
    for (auto team : TEAMS) showTeam(std::string(team));
    setup_profile_buttons();
    bringsRewards = false; // versus unlocks nothing, as one team always wins
    Super::init(isHost);
}

void VersusPopup::moveIn() {
    if (!isIn) after(0.9, [] { Audio->sound("versus_won"); });
    Super::moveIn();
}

void VersusPopup::showTeam(const std::string& team) {
    write("Label" + capital(team) + "Title", formatted(translated("loadout.team"), team.substr(4)));
    bool hasWon = team != losingTeam;
    descendant<Control>("Laurel" + capital(team))->setVisible(hasWon);
    if (!hasWon) descendant<Control>("Column" + capital(team))->setOpacity(0.55);
    auto names = descendant<GridBox>("TarrowNameContainer" + capital(team));
    bool showsProfiles = bool(BuildCustomization->has_feature("enable_see_profile_buttons"));
    names->setColumns(showsProfiles ? 7 : 5); // two players side by side
    auto& tarrows = Tarrows->getAllOfTeam(team);
    for (size_t i = 0; i < tarrows.size(); ++i) {
        if (i % 2 == 1) names->add(make<Control>())->setMinSize({40, 0});
        auto member = Lobby->get_member_by_player_id(tarrows[i]->playerId);
        names->add(makeScene<TarrowInUi>("content/shared/TarrowInUi"))->set_tarrow(tarrows[i]);
        auto name = names->add(make<GamerTagLabel>());
        name->icon_size = 60;
        name->setTranslates(false);
        name->set_gamer_tag(tarrows[i]->playerName, member ? member->platform_id : "");
        constexpr Vec2 WIDEST_NAME{270, 0}; // both teams must fit side by side
        if (name->leastSize().x > WIDEST_NAME.x) name->setWraps(true), name->setMinSize(WIDEST_NAME);
        if (!showsProfiles) continue;
        if (!member || member->platform_id != Platform->get_platform_id() ||
            member->platform_user_id == Platform->get_user_id()) {
            names->add(make<Control>());
            continue;
        }
        auto profile = names->add(make<Button>());
        profile->setText("level.gameover.win.team.profile");
        profile->pressed.connect(
            this, [user = member->platform_user_id] { Platform->show_player_profile_card(user); });
        profile_buttons[team].push_back(profile);
    }
}

// Connects the buttons of both columns for keys and gamepads. If one column is longer, its extra buttons lead
// to the last one of the other.
void VersusPopup::setup_profile_buttons() const {
    auto left = profile_buttons.find("team1"), right = profile_buttons.find("team2");
    if (left == profile_buttons.end() || right == profile_buttons.end()) return;
    size_t lefts = left->second.size(), rights = right->second.size();
    for (size_t i = 0; i < lefts; ++i) left->second[i]->focusRight = right->second[std::min(i, rights - 1)];
    for (size_t i = 0; i < rights; ++i) right->second[i]->focusLeft = left->second[std::min(i, lefts - 1)];
}

void VersusPopup::on_stats_set() {
    for (auto team : TEAMS) {
        auto stats = descendant<RunStats>("RunStats" + capital(team));
        stats->init(this, std::string(team), is_server, true);
        auto button = stats->pop_timelapse_button();
        if (!button) continue;
        if (timelapse_button) {
            button->free(); // one button serves both teams
            continue;
        }
        timelapse_button = descendant("Buttons")->add(button);
        anotherRunButton->moveToIndex(SIZE_MAX);
    }
}
