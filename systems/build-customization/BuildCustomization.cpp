/*
 * Turns a few facts about the build into one table of named flags. onBuilt fills the table through
 * featuresFor, whose result depends on nothing but its inputs, and hasFeature reads from it
 * afterwards. Nothing here computes the table again, so a later change of GameWorld->forceCloud
 * doesn't reach the flags.
 */
#include "systems/build-customization/BuildCustomization.h"
#include "game/GameWorld.h"

REGISTER(BuildCustomizationService, c) {}

// Inputs that aren't named here keep their defaults, so platformName is "Linux" and the
// leaderboard mode comes out as STEAM.
void BuildCustomizationService::onBuilt() { features = featuresFor({.forceCloud = GameWorld->forceCloud}); }

// "Morvik_Desktop" counts as xbox and therefore as porting, but not as console: modding is
// disabled there, while the PC options and input rebinding stay. A name that matches none of the
// comparisons leaves all the system groups false.
Dict BuildCustomizationService::featuresFor(const Inputs& inputs) {
    const std::string& name = inputs.platformName;
    bool desktop = name == "Morvik_Desktop", nintendo = name == "Morvik_Switch";
    bool xbox = name == "Morvik_XboxSeries" || name == "Morvik_XboxOne" || desktop;
    bool ps4 = name == "Morvik_PS4", ps5 = name == "Morvik_PS5", ps = ps4 || ps5;
    bool porting = xbox || nintendo || ps;
    bool console = porting && !desktop;
    bool multi = true; // set it to false for a build without multiplayer
    bool qa = inputs.morvik && (inputs.deliveryBuild || !inputs.finalBuild);
    auto leaderboards = xbox ? (multi ? CLOUD_SOLO_MULTI : CLOUD_SOLO) : porting ? CLOUD_MULTI : STEAM;

    return {
        {"disable_modding", porting || inputs.disableMods},
        {"disable_update_menu", porting},
        {"disable_lan_multiplayer", porting || inputs.forceCloud},
        {"disable_pc_options", console},
        {"disable_deadzone_option", nintendo || ps},
        {"disable_input_rebinding", console},
        {"disable_multi", !multi},
        {"disable_quit_on_save_error", porting},
        {"disable_allow_online_option", console || !multi},
        {"enable_qa_menu", qa},
        {"enable_cheats", qa},
        {"enable_gamer_tag", xbox},
        {"enable_invite_friend_button", porting},
        {"enable_player_list", xbox},
        {"enable_see_profile_buttons", xbox},
        {"enable_gamertag_platform_logo", porting},
        {"enable_multiple_local_account", ps5},
        {"force_xbox_controller_layout", xbox},
        {"force_switch_controller_layout", nintendo},
        {"force_ps_controller_layout", ps},
        {"force_ps5_controller_layout", ps5},
        {"light_language_support", porting},
        {"system_crossplay_option", xbox || inputs.forceCloud},
        {"recent_player_update", xbox || ps},
        {"porting_credits_splashscreen", porting},
        {"cloud_leaderboard_setup", int(leaderboards)},
    };
}
