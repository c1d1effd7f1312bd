// Sounds whose names the code makes while it runs, or needs very rarely, must exist.
#include "engine/audio/Mixer.h"
#include "engine/audio/SoundPlayer.h"
#include "engine/input/Input.h"
#include "engine/render/Texture.h"
#include "engine/scene/Scene.h"
#include "game/Services.h"
#include "systems/audio/Audio.h"
#include "systems/audio/SoundTable.h"
#include "systems/options/Options.h"
#include "tests/Game.h"

// A wrong name of a sound or picture would show up only when the game needs it, so these tests go
// through the names in advance. The first puts names together in the same patterns as the game and
// asks the mixer, the textures and the input for each. The second builds the scenes of the project
// one after the other and walks through their nodes to find the sound players. Missing names are
// reported with CHECK, which lets the test go on, so one run lists them all.
TEST_CASE("every sound, piece of music, button icon and action that the code names exists") {
    Game game;
    makeServices(game);
    auto heard = [](const std::string& name) { CHECK_MESSAGE(mixer().has(name), name); };
    for (auto name : SOUND_TABLE) heard(std::string(name));
    // Four families, two parts and four Tarrows make 32 names, such as m_ending_2_loop_tarrow3.
    for (std::string family : {"m_intro_", "m_ending_", "m_ending_2_", "m_game_over_"})
        for (std::string part : {"", "loop_"})
            for (std::string tarrow : {"tarrow1", "tarrow2", "tarrow3", "tarrow4"})
                heard(family + part + tarrow);
    heard("m_intro_christmas"), heard("m_intro_loop_christmas");
    // The tracks count from 1 to 12 for each Tarrow, which makes 48 names, from m_mining_tarrow1_1
    // to m_mining_tarrow4_12.
    for (std::string tarrow : {"tarrow1", "tarrow2", "tarrow3", "tarrow4"})
        for (int i = 1; i <= 12; ++i) heard("m_mining_" + tarrow + "_" + std::to_string(i));

    auto seen = [](const std::string& path) { CHECK_MESSAGE(Texture::exists(path), path); };
    // The icon's path comes from the same function that the options use, so a change in its naming
    // is tested as well: 14 keys for three families make 42 icons.
    for (std::string family : {"xbox", "playstation", "nintendo"})
        for (auto key : {"0", "1", "2", "3", "4", "6", "9", "10", "11", "12", "13", "14", "axis4", "axis5"})
            seen(OptionsService::GamepadButtonAxisToIcon(key, family));
    for (auto name : {"key_links",          "key_rechts",   "key_oben",  "key_unten",    "key_leer",
                      "key_back",           "key_enter",    "key_tab",   "key_esc",      "key_shift",
                      "key_control",        "key_capslock", "blank_key", "blank_button", "mouse_lmb",
                      "mouse_rmb",          "mouse_mmb",    "mouse_x1",  "mouse_x2",     "gamepad_stick_left",
                      "gamepad_stick_right"})
        seen("gui/icons/" + std::string(name));
    for (auto name : {"", "_ps4", "_ps5"}) seen("gui/gamepad_controller" + std::string(name));
    for (auto name : {"non_defined", "PlayStation", "Steam", "Switch", "Xbox"})
        seen("gui/platform/Platform_icon_" + std::string(name));
    for (int i = 0; i < 4; ++i) seen("content/monster/walker/monster1_stun" + std::to_string(i));

    // The groups come from the options at run time, so an action that is added to a group is
    // checked without a change here.
    for (auto& group : OptionsService::inputGroups())
        for (auto& [action, title] : group.actions) CHECK_MESSAGE(input().hasAction(action), action);
}

TEST_CASE("every sound that a scene plays exists") {
    Game game;
    makeServices(game);
    // A lambda can't call itself by name while its type is still being deduced, so it gets itself
    // as the first argument.
    auto check = [](auto& self, Node* node, const std::string& scene) -> void {
        if (auto player = as<SoundPlayer>(node)) {
            // The cast also accepts classes derived from SoundPlayer, so the exact class name is
            // compared to find the plain players, which have no place in the world.
            bool everywhere = player->classInfo().name == std::string_view("SoundPlayer");
            for (auto bus : {"World", "Shield", "Mine"}) // sounds on these buses need a place in the world
                CHECK_MESSAGE(!(everywhere && scene.starts_with("content") && player->bus() == bus),
                              (scene + ": " + player->name()));
            // A player can have a list of sounds, a single one, or both. The list is copied, so
            // adding the single one leaves the player as it was.
            auto names = player->streams;
            if (!player->stream().empty()) names.push_back(player->stream());
            for (auto& name : names) CHECK_MESSAGE(mixer().has(name), (scene + ": " + name));
        }
        for (auto& child : node->children()) self(self, child.get(), scene);
    };
    // A path that gives no node is skipped. The scenes are never added to a tree, so each one is
    // freed by hand after its check.
    for (auto folder : {"content", "stages", "systems", "gui", "tool", "sandbox"})
        for (auto& path : scenesIn(folder))
            if (Node* made = makeScene(path)) check(check, made, path), made->free();
}
