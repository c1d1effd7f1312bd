// Mods that replace the game's own files, and the messages about bad ones.
#include "systems/modding/Mods.h"
#include "engine/core/Text.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Toggle.h"
#include "engine/ui/Translations.h"
#include "systems/data/Data.h"
#include "systems/modding/ModdingPopup.h"
#include "tests/records/Start.h"
#include "tests/title/Player.h"
#include <filesystem>
#include <zip.h>

namespace {
using Parts = std::initializer_list<std::pair<const char*, std::string>>;
// Several mods below share this manifest and so its id, "anna-gold", which is the name by which a
// mod is switched on.
const std::string MANIFEST = R"({"id": "anna-gold", "name": "Gold", "version": "1.0", "authors": ["Anna"]})";

// A temporary folder that serves as the player's folder, with helpers that lay mods into it,
// either as folders or as archives. `player` is made from `path`, which the base class has set up
// by then.
struct ModFolder : TemporaryFolder {
    Folder player{path};
    void put(const std::string& mod, Parts files) const {
        for (auto& [name, text] : files) {
            std::string file = "mods/" + mod + "/" + name;
            player.makeFolder(std::filesystem::path(file).parent_path().string());
            player.writeText(file, text);
        }
    }
    // Packs the files into an archive in the folder of mods. With `asLink` each entry is marked as
    // a symbolic link, and its text becomes the target of the link.
    void zip(const std::string& name, Parts files, bool asLink = false) const {
        player.makeFolder("mods");
        zip_t* archive = zip_open(player.fullPath("mods/" + name).c_str(), ZIP_CREATE, nullptr);
        for (auto& [file, text] : files) {
            // The last 0 tells libzip not to take over the text. It reads the text only in
            // zip_close, so `files` has to stay alive until then.
            auto at = zip_uint64_t(zip_file_add(
                archive, file, zip_source_buffer(archive, text.data(), text.size(), 0), ZIP_FL_ENC_UTF_8));
            // The upper 16 bits of the attributes hold the Unix mode: octal 0120000 is a symbolic
            // link, 0777 are its permissions.
            if (asLink) zip_file_set_external_attributes(archive, at, 0, ZIP_OPSYS_UNIX, 0120777u << 16);
        }
        REQUIRE(zip_close(archive) == 0);
    }
};

// Takes the place of the platform's facade and notes the address of a page instead of opening it.
class Browser : public PlatformFacade {
    NODE(Browser, PlatformFacade)
public:
    std::string page;
    void openWebPage(Id address) override { page = address; }
};
REGISTER(Browser, c) {}
} // namespace

TEST_CASE("an active mod replaces pictures, sounds, texts and rules; an inactive one changes nothing") {
    ModFolder folder;
    Files own = withPlayer(folder.player);
    // The mod gives the lift the game's own picture of the condenser, a valid image that differs
    // from the one it replaces.
    std::string png = own.made.readText("art/content/icons/condenser.png").value();
    folder.put("gold", {{"manifest.json", MANIFEST},
                        {"content/icons/lift.png", png},
                        {"sound/gui_select.ogg", "OggS of a mod"},
                        {"properties.yaml", "kolv:\n  goldrush: 7\n"},
                        {"upgrades.yaml", "drill1:\n  predecessors: [tarrow1]\n  cost: iron=77\n"},
                        {"systems/localization/translations/localization_en_US.csv",
                         "keys,en_US\ntitle.quit,\"Leave\"\n"}});
    // The same folder is started twice, with the mod on and then off. The checks of the form (a ==
    // b) == on demand the mod's value in the first round and forbid it in the second.
    for (bool on : {true, false}) {
        Mods mods(folder.player);
        REQUIRE(mods.all.size() == 1);
        REQUIRE(mods.all[0].errors.empty());
        mods.setActive("anna-gold", on);
        CHECK(mods.active() == (on ? "anna-gold 1.0" : ""));
        Game game(1, mods.over(own));
        makeServices(game);
        CHECK((game.settings.files.made.readText("art/content/icons/lift.png") == png) == on);
        CHECK((game.settings.files.made.readText("sound/gui_select.ogg") == "OggS of a mod") == on);
        CHECK(game.settings.files.made.exists("art/content/icons/orchard.png"));
        CHECK(bool(Data->gameProperties.find("kolv.goldrush")) == on);
        CHECK((*Data->find(Data->upgrades, "drill1")->costOf("iron") == 77) == on);
        CHECK(translated("title.quit") == (on ? "Leave" : "Quit"));
        // The mod's table has only one key, so the other texts must still come from the game.
        CHECK(translated("title.newgame") == "New game");
        // Reports that this start went well. Otherwise the next call of `over` would take it for a
        // failed one and leave the mods out, as the next test shows.
        Mods::reachedTitle(folder.player);
    }
}

TEST_CASE("if a start with mods never reached the title, the next one runs without them and says so") {
    ModFolder folder;
    folder.put("gold", {{"manifest.json", MANIFEST}, {"properties.yaml", "kolv:\n  goldrush: 7\n"}});
    Files own = withPlayer(folder.player);
    Mods(folder.player).setActive("anna-gold", true);
    // Counts as a start that never reaches the title, since reachedTitle isn't called after it.
    // Each Mods object here is new and knows only what the folder holds.
    CHECK(Mods(folder.player).over(own).game.root() != own.game.root());
    Mods next(folder.player);
    CHECK(next.over(own).game.root() == own.game.root());
    CHECK(next.active().empty());
    CHECK(Mods::wereSwitchedOff(folder.player));
    // The first question also clears the mark, so the player is told once and not at each start.
    CHECK_FALSE(Mods::wereSwitchedOff(folder.player));
}

TEST_CASE("each bad mod is listed with its fault, can't be activated and writes no file") {
    ModFolder folder;
    // 70 MiB of zeros shrink to a small archive, so it is the unpacked size that has to be
    // noticed.
    std::string large(70 << 20, '0');
    folder.zip("leadsout.zip", {{"manifest.json", MANIFEST}, {"../../evil.yaml", "x"}});
    folder.zip("link.zip", {{"content/a.png", "/etc/passwd"}}, true);
    folder.zip("toolarge.zip", {{"manifest.json", MANIFEST}, {"content/a.png", large}});
    folder.zip("manifest.zip", {{"content/a.png", "\x89PNG"}});
    folder.put("damaged", {{"manifest.json", MANIFEST}, {"upgrades.yaml", "lift:\n  nonsense\n"}});
    folder.player.writeText("mods/unreadable.zip", "PK no archive");
    std::filesystem::create_directory_symlink("/etc", folder.player.fullPath("mods/damaged/etc"));
    std::filesystem::remove(folder.player.fullPath("mods/damaged/etc"));
    Mods mods(folder.player);
    // Four archives, the file that is no archive, and the folder "damaged".
    CHECK(mods.all.size() == 6);
    for (auto& mod : mods.all) {
        CAPTURE(mod.id);
        REQUIRE(mod.errors.size() == 1);
        // A bad archive is listed under its file name, even if its manifest says "anna-gold". Only
        // the folder "damaged" goes by the id in its manifest, so that id is turned back into the
        // folder's name to find the expected message.
        std::string wanted = mod.id == "anna-gold" ? "damaged" : mod.id;
        CHECK(mod.errors[0].key == "modding.error." + wanted);
        // Activating a bad mod must have no effect: afterwards none is active, and `over` returns
        // the game's own files.
        mods.setActive(mod.id, true);
    }
    CHECK(mods.active().empty());
    Files own = withPlayer(folder.player);
    CHECK(mods.over(own).game.root() == own.game.root());
    CHECK_FALSE(std::filesystem::exists(folder.path + "/../evil.yaml"));
}

TEST_CASE("mods and profiles are chosen in the popup, whose button restarts the game") {
    ModFolder folder;
    folder.put("gold", {{"manifest.json", MANIFEST}});
    folder.put("bad", {{"manifest.json", "{"}});
    Player player(folder);
    input().connectPad(0, "pad");
    player.toTitle();
    player.tapAll({"ui_left", "ui_accept"}, 1);
    auto popup = player.find<ModdingPopup>("ModdingPopup");
    REQUIRE(popup);
    auto close = popup->descendant<Button>("CancelButton");
    player.tapAll({"ui_up", "ui_accept", "ui_down"}, 1); // switches the mod on, then moves to the button
    CHECK(close->hasFocus());
    CHECK(close->text() == "modding.restart");
    // Switches the mod off again, so the popup is back at the state it was opened with.
    player.tapAll({"ui_up", "ui_accept"}, 1);
    // The bad mod's entry hides its switch, so the one visible box belongs to the intact mod.
    auto toggle = [&] { // the switch of the intact mod
        CheckBox* found = nullptr;
        for (auto& entry : popup->descendant("Mods")->children())
            if (auto box = entry->descendant<CheckBox>("Toggle"); box->isVisible()) found = box;
        REQUIRE(found);
        found->press();
        player.steps(2);
    };
    toggle();
    CHECK(close->text() == "modding.restart");
    // The mod is on now, unlike at the start of the game. While such a change waits for a restart,
    // cancelling doesn't close the popup.
    player.tapAll({"ui_cancel"});
    CHECK(player.find<ModdingPopup>("ModdingPopup"));
    // The mod is off once more, as the running game has it, so nothing is left to restart for.
    toggle();
    CHECK(close->text() == "modding.close");

    // Reads the profiles through a new Mods object, so it sees what was written to the folder and
    // not what the popup remembers. Each name is followed by a space.
    auto profiles = [&] {
        std::string all;
        for (auto& each : Mods(folder.player).profiles) all += each.name + " ";
        return all;
    };
    auto erase = popup->descendant<Button>("EraseProfileButton");
    // At first there is only the profile "default", which can't be erased.
    CHECK(erase->isDisabled());
    // Twelve presses make only ten profiles: the last two must do nothing.
    for (int i = 0; i < 12; ++i) popup->descendant<Button>("NewProfileButton")->press(), player.steps(2);
    // the profile "default", ten new ones, and an empty text after the last space
    CHECK(split(profiles(), " ").size() == 12);
    CHECK_FALSE(erase->isDisabled());
    erase->press();
    player.steps(2);
    CHECK(split(profiles(), " ").size() == 11);
    // What stands before the first hyphen doesn't decide the order: "z-Apple" comes first although
    // z follows a.
    CHECK(ModdingPopup::sortModIdByName("z-Apple", "a-apple"));
    // All that follows the first hyphen counts, not just the last part: "b-z" comes before "c-a"
    // although z follows a.
    CHECK(ModdingPopup::sortModIdByName("a-b-z", "a-c-a"));
    // Makes a change again, so that the button restarts the game instead of just closing the
    // popup. The exit code tells whoever started the program to start it anew.
    toggle();
    close->press();
    player.steps(2);
    CHECK(player.isQuitting());
    CHECK(player.exitCode == Mods::RESTART_EXIT_CODE);
}

TEST_CASE("the popup for mods has a button that opens the store's workshop page") {
    ModFolder folder;
    Player player(folder);
    player.toTitle();
    auto browser = make<Browser>();
    Platform->setFacade(browser);
    auto popup = makeScene<ModdingPopup>("systems/modding/ModdingPopup");
    popup->workshopPage = "https://store.example/app/1/workshop/";
    StageManager->currentStage->add(popup);
    auto button = popup->descendant<Button>("WorkshopButton");
    CHECK(button->text() == "modding.workshop");
    button->press();
    CHECK(browser->page == popup->workshopPage);
}

TEST_CASE("mods that find no room are left out, and the game keeps all its files") {
    TemporaryFolder home;
    Folder own(home.path);
    own.makeFolder("mods/gold");
    own.writeText("mods/gold/manifest.json", R"({"id": "anna-gold"})");
    own.writeText("mods/gold/upgrades.yaml", "drill1:\n  cost: iron=7\n");
    // The choice is stored while the folder can still be written, so the read-only Mods below
    // finds an active mod to lay over the game.
    Mods(own).setActive("anna-gold", true);

    Mods mods(Folder(home.path, true)); // nothing can be written, as on a full disk
    Files laid = mods.over(withPlayer(own));
    CHECK(laid.game.exists("upgrades.yaml"));
    // The mod is dropped for this start only. The stored choice stays as it was, which a new Mods
    // object on the same folder confirms.
    CHECK(mods.active().empty());
    CHECK(!Mods(own).active().empty()); // the next start tries again
}
