// The panels of the options, opened from the title and used with keys, pad and mouse.
#include "content/kolv/Kolv.h"
#include "content/kolv/station/KolvStation.h"
#include "content/tarrow/Tarrow.h"
#include "content/weapons/laser/LaserWeapon.h"
#include "engine/audio/SoundPlayer.h"
#include "engine/core/Text.h"
#include "engine/render/Layer.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Toggle.h"
#include "engine/ui/Translations.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/SaveGame.h"
#include "game/Tarrows.h"
#include "gui/buttons/Action.h"
#include "systems/audio/Audio.h"
#include "systems/audio/CrossFader.h"
#include "systems/options/KeyBindingsPanel.h"
#include "systems/options/LanguageSelectPanel.h"
#include "systems/options/OptionRow.h"
#include "systems/options/OptionsPanel.h"
#include "systems/options/SoundtrackPanel.h"
#include "systems/options/TarrowInputPanel.h"
#include "systems/options/TarrowInputSettings.h"
#include "tests/title/Player.h"

namespace {
// Plays the game from the title through the panels of the options, with taps, raw events or a
// button's press. Volume and brightness can be tried at once but are kept only with Apply, while
// the language is kept as soon as it is chosen. Panels lie on one another and several have a
// ButtonApply, so tests often look it up within the panel they mean. To try a restart, a test ends
// one program and starts another on the same TemporaryFolder.
struct Chooser : Player {
    using Player::Player;
    // Goes to the title only if the game isn't there, so a test can call it again after the panel
    // was closed. The three steps let the panel appear.
    OptionsPanel* open() {
        if (!StageManager->isInTitle()) toTitle();
        find("OptionsButton")->press();
        steps(3);
        return panel();
    }
    OptionsPanel* panel() { return find<OptionsPanel>("OptionsPanel"); }
    void press(std::string_view button) {
        find(button)->press();
        steps(3);
    }
    double decibels(std::string_view bus) { return Audio->getBusVolume(bus); }
};
} // namespace

TEST_CASE("every option can be changed by its control, and is kept only if it is applied") {
    TemporaryFolder folder;
    Chooser player(folder);
    // Discarding comes first: it must leave no trace for the round that applies.
    for (bool applied : {false, true}) {
        CAPTURE(applied);
        OptionsPanel* panel = player.open();
        REQUIRE(panel);
        Dict before = Options->saveOptionsToDisk();
        int changed = 0;
        panel->frame(0);
        // A lambda can't name itself, so it gets itself as a parameter, and the recursion needs
        // the stated return type.
        auto visit = [&](auto& self, Node* node) -> void {
            for (auto& child : node->children()) {
                // no row may be hidden, as each setting has an effect
                if (auto row = as<OptionRow>(child.get())) CHECK(row->isVisible());
                // A slider goes to its lowest value, or to the highest if it is there already, so
                // that its value changes in any case.
                if (auto slider = as<Slider>(child.get()))
                    slider->setValue(slider->value() > slider->lowest ? slider->lowest : slider->highest),
                        ++changed;
                // A disabled box isn't counted as a change, and the two named boxes are left
                // alone.
                if (auto box = as<CheckBox>(child.get());
                    box && box->name() != "SystemCursorButton" && box->name() != "ShowTarrowNamesButton")
                    box->press(), changed += !box->isDisabled();
                self(self, child.get());
            }
        };
        visit(visit, panel);
        // These two change a setting each, hence the + 2 in the comparison below.
        player.press("ButtonWindowed"), player.press("ButtonGamepadIconNintendo");
        if (applied)
            player.press("ButtonApply");
        else {
            player.tapAll({"escape"}); // asks before the changes are lost
            CHECK(player.panel());
            CHECK(player.focus() == "CancelButton");
            // The question has been asked by now, so this press closes the panel and drops the
            // changes.
            player.tapAll({"escape"});
        }
        CHECK(!player.panel());
        CHECK(player.focus() == "OptionsButton");
        Dict after = Options->saveOptionsToDisk();
        int different = 0;
        // Counts settings, not controls: a control without effect, or one that changed two
        // settings, would break the equality.
        for (auto& [key, value] : after) different += before.get(key) != value;
        CHECK(different == (applied ? changed + 2 : 0));
        // If nothing was applied, the file must still yield the old values.
        Options->loadOptions(); // reads the settings from the file again
        CHECK(Value(Options->saveOptionsToDisk()) == Value(after));
        // The slider's lowest volume is silence at -80 dB; the default of 0.9 gives -2.4.
        CHECK(player.decibels("Music") == doctest::Approx(applied ? -80 : -2.4));
    }
}

TEST_CASE("language, music and a key can be changed by pad or keyboard alone, and survive a restart") {
    for (int device : {0, 1}) {
        CAPTURE(device);
        TemporaryFolder folder;
        std::string action;
        // The list stores a key by its physical place, so this kind is expected and not Kind::Key.
        Binding wanted{Binding::Kind::Physical, 'k'};
        if (device == 1) wanted = {Binding::Kind::PadButton, PAD_Y};
        {
            // The block around this program ends it before the next one starts on the same folder.
            Chooser player(folder);
            if (device == 1) input().connectPad(0, "Pad");
            player.toTitle();
            auto go = [&](std::initializer_list<const char*> actions) { player.tapAll(actions, device); };
            auto until = [&](std::string_view name, const char* way) {
                // Gives up after 60 presses, so a control that can't be reached fails the check
                // instead of looping for ever.
                for (int patience = 60; patience > 0 && player.focus() != name; --patience) go({way});
                CHECK(player.focus() == name);
            };
            until("OptionsButton", "ui_down");
            // Opens the options, goes down to the language button, opens the list of languages and
            // takes the entry to the right.
            go({"ui_accept", "ui_down", "ui_accept", "ui_right", "ui_accept"});
            CHECK(translations().language() == "de_DE");
            CHECK(player.find("LanguageSelectButton")->shownText() == "Deutsch");
            // The decimal comma shows that numbers follow the language as well.
            CHECK(player.find<Label>("GamepadDeadZoneLabel")->shownText() == "0,20");
            go({"ui_tab_right", "ui_tab_right"});
            until("MusicVolumeSlider", "ui_down");
            // Four steps of 0.1 take the volume from 0.9 to 0.5, which is -12 dB. The last action
            // goes on to the next category.
            go({"ui_left", "ui_left", "ui_left", "ui_left", "ui_tab_right"});
            // heard at once while the slider moves
            CHECK(Audio->getBusVolume("Music") == doctest::Approx(-12));
            until("KeybindingsButton", "ui_down");
            go({"ui_accept", "ui_up"});
            until(device == 1 ? "GamepadButton1" : "KeyboardButton1", "ui_left");
            // The test doesn't fix which row the focus lands on, so it reads the action from the
            // row of the focused slot.
            action = as<KeyBinding>(Surface::of(StageManager->currentStage).focused()->parent())->actionName;
            go({"ui_accept"});
            // Pushed as a raw event, since the slot waits for the press of a device rather than
            // for an action.
            device == 1
                ? input().push({.kind = InputEvent::Kind::PadButton, .pressed = true, .button = PAD_Y})
                : input().push({.pressed = true, .key = Key('k'), .physical = Key('k')});
            player.steps(5);
            go({"ui_accept"}); // confirms the new key
            // Enough presses to reach the end of the list, from where its buttons are found to the
            // right.
            for (int line = 0; line < 60; ++line) go({"ui_down"});
            until("ButtonApply", "ui_right");
            go({"ui_accept"});
            // This is the Apply of the options below; the one pressed before belonged to the list.
            until("ButtonApply", "ui_down");
            go({"ui_accept"});
            CHECK(player.focus() == "OptionsButton");
        }
        Chooser again(folder);
        again.toTitle();
        CHECK(translations().language() == "de_DE");
        CHECK(Options->musicVolume == doctest::Approx(0.5));
        // Exactly one, so a binding that is stored twice fails as well.
        CHECK(std::ranges::count(input().bindings(action), wanted) == 1);
    }
}

namespace {
// The list of keys, which opens over the options. Tests choose a slot, then press the new key for it.
struct KeyList : Chooser {
    // Without inTitle, list stays unset until the test calls openList itself, as it does from
    // within a level.
    explicit KeyList(const TemporaryFolder& folder, bool inTitle = true) : Chooser(folder) {
        if (!inTitle) return;
        open();
        openList();
    }
    void openList() {
        press("KeybindingsButton");
        list = find<KeyBindingsPanel>("KeyBindingsPanel");
        REQUIRE(list);
    }
    // Children that aren't rows are skipped; the result is null if no row has this action.
    KeyBinding* row(std::string_view action) {
        KeyBinding* found = nullptr;
        for (auto& each : list->descendant("List")->children())
            if (auto line = as<KeyBinding>(each.get()); line && line->actionName == action) found = line;
        return found;
    }
    // Slots 0 and 1 take keys, 2 and 3 a pad, 4 the mouse. After this the list waits for a press.
    void ask(size_t slot) {
        row("kolv1_fire")->child<Button>(KeyBinding::controls[slot])->press();
        steps(3);
    }
    void send(InputEvent event) {
        input().push(event);
        steps(3);
    }
    // Works on a copy. Keys and buttons are let go by pressed, sticks and triggers by the value 0.
    void letGo(InputEvent event) {
        event.pressed = false, event.value = 0;
        send(event);
    }
    // These controls are hidden as long as a press is awaited.
    bool isCapturing() { return !list->descendant<Control>("CaptureKeyControls")->isVisible(); }
    KeyBindingsPanel* list;
};
} // namespace

TEST_CASE("a slot for a key takes the next press of its own kind of device") {
    using Kind = InputEvent::Kind;
    TemporaryFolder folder;
    KeyList player(folder);
    struct Press {
        const char* what;
        InputEvent event;
        size_t fits; // number of the slot that takes it: 0 key, 2 pad, 4 mouse; 9: none does
        // If set, the event is sent once before the question opens and again after it, the second
        // time as a repeat.
        bool wasHeld = false;
    };
    // The first entry has to stay a plain key, as it is also used to end the waiting where nothing
    // else was taken.
    const Press PRESSES[] = {
        {"a key", {.pressed = true, .key = Key('k'), .physical = Key('k')}, 0},
        {"Escape", {.pressed = true, .key = Key::Escape, .physical = Key::Escape}, 0},
        {"a key that is still held", {.pressed = true, .key = Key('i'), .physical = Key('i')}, 9, true},
        {"a pad's button", {.kind = Kind::PadButton, .pressed = true, .button = PAD_X}, 2},
        {"a trigger", {.kind = Kind::PadAxis, .axis = AXIS_RT, .value = 0.9}, 2},
        {"a stick", {.kind = Kind::PadAxis, .axis = AXIS_RIGHT_Y, .value = -0.9}, 2},
        {"a stick on its way back", {.kind = Kind::PadAxis, .axis = AXIS_LEFT_Y, .value = 0.6}, 9, true},
        {"the right mouse button",
         {.kind = Kind::MouseButton, .pressed = true, .button = MOUSE_RIGHT, .position = {900, 500}},
         4},
        {"the wheel",
         {.kind = Kind::MouseButton, .pressed = true, .button = WHEEL_UP, .position = {900, 500}},
         9},
    };
    for (auto& [what, event, fits, wasHeld] : PRESSES)
        for (size_t slot : {0, 2, 4}) {
            CAPTURE(what);
            CAPTURE(slot);
            if (wasHeld) player.send(event);
            player.ask(slot);
            CHECK(player.isCapturing());
            InputEvent now = event;
            now.repeat = wasHeld;
            player.send(now);
            // A press of the wrong device ends the waiting too; only those marked 9 are passed
            // over.
            CHECK(player.isCapturing() == (fits == 9));
            player.letGo(event);
            // While a press is awaited the controls of the question are hidden, so a key is sent
            // to bring them back before Cancel is used.
            if (fits == 9) player.send(PRESSES[0].event), player.letGo(PRESSES[0].event);
            // A pad's button (2) leaves Apply disabled in slot 0 and enables it in slot 2. For the
            // wheel (9) the key sent instead counts, which fits slot 0 alone.
            CHECK(player.find("ApplyInputButton")->isDisabled() == (slot != (fits == 9 ? 0 : fits)));
            player.press("CancelInputButton");
            CHECK(player.focus() == KeyBinding::controls[slot]);
        }
}

TEST_CASE("every slot of every action can get a new key, which survives a restart") {
    using Kind = InputEvent::Kind;
    // One press for each slot, in the order of KeyBinding::controls, and all different so that no
    // two slots of an action get the same binding.
    const InputEvent PRESSES[] = {
        {.pressed = true, .key = Key('k'), .physical = Key('k')},
        {.pressed = true, .key = Key('l'), .physical = Key('l')},
        {.kind = Kind::PadButton, .pressed = true, .button = PAD_LEFT_STICK},
        {.kind = Kind::PadAxis, .axis = AXIS_RIGHT_Y, .value = -0.9},
        {.kind = Kind::MouseButton, .pressed = true, .button = MOUSE_MIDDLE, .position = {900, 500}}};
    TemporaryFolder folder;
    std::map<std::string, std::vector<Binding>> wanted;
    auto check = [&] {
        for (auto& [action, bindings] : wanted)
            for (auto& binding : bindings)
                CHECK_MESSAGE(std::ranges::count(input().bindings(action), binding) == 1, action);
    };
    {
        KeyList player(folder);
        for (auto& line : player.list->descendant("List")->children()) {
            auto row = as<KeyBinding>(line.get());
            // For a child that isn't a row, row is null and the loop ends before it starts.
            for (size_t slot = 0; row && slot < KeyBinding::controls.size(); ++slot) {
                auto place = row->child<Button>(KeyBinding::controls[slot]);
                // A disabled slot can't be changed, so nothing is expected of it.
                if (place->isDisabled()) continue;
                place->press();
                player.steps(1);
                player.send(PRESSES[slot]), player.letGo(PRESSES[slot]);
                player.press("ApplyInputButton");
                wanted[row->actionName].push_back(*OptionsService::bindingOf(PRESSES[slot]));
            }
        }
        // The list's own Apply is enough to keep the keys: the options below it are never applied
        // here.
        player.list->descendant<Button>("ButtonApply")->press();
        player.steps(3);
        CHECK(wanted.size() > 25);
        // ui_accept has the bindings of ui_select, so the same ones are expected of it.
        wanted["ui_accept"] = wanted["ui_select"];
        check();
    }
    Chooser again(folder);
    check();
}

TEST_CASE("a key that is changed during a run works and shows at once, and survives a restart") {
    TemporaryFolder folder;
    InputEvent k{.pressed = true, .key = Key('k'), .physical = Key('k')};
    // The first round changes the key; the second starts on the same folder and must find it.
    for (bool restarted : {false, true}) {
        CAPTURE(restarted);
        KeyList player(folder, false);
        player.toTitle();
        player.tapAll({"ui_accept", "ui_accept"});
        REQUIRE(player.reachLevel());
        player.seconds(5);
        auto kolv = Level->getKolv("team1");
        kolv->stations[0]->useHit(Tarrows->first());
        player.seconds(0.5);
        player.tap("kolv_battle");
        player.seconds(1);
        auto glyph = player.find<Action>("ActionShoot");
        REQUIRE(glyph);
        // Before anything is changed in this round, the label shows K only after the restart.
        CHECK((glyph->labelText == "K") == restarted);
        if (!restarted) {
            player.tapAll({"escape"});
            player.press("ButtonOptions");
            player.press("InputCategoryButton");
            player.openList();
            player.ask(0);
            player.send(k);
            player.letGo(k);
            player.press("ApplyInputButton");
            player.list->descendant<Button>("ButtonApply")->press();
            player.steps(1);
            // The same glyph that was on the screen before must change its label, within a single
            // step and with the options still open.
            CHECK(glyph->labelText == "K");
            player.tapAll({"escape", "escape"});
            player.seconds(1);
        }
        auto laser = as<LaserWeapon>(kolv->getWeapons().at(0));
        REQUIRE(laser);
        // Checked first, so that the firing below can be put down to k, which is pushed next and
        // not let go.
        CHECK_FALSE(laser->firing);
        player.send(k);
        player.seconds(0.5);
        CHECK(laser->firing);
    }
}

TEST_CASE("aiming options for mouse and pad can be set by keys alone, and hold once they are applied") {
    TemporaryFolder folder;
    Chooser player(folder);
    GameWorld->unlockEverything();
    struct {
        const char *category, *opener, *record, *slider;
    } kinds[] = {
        {"InputCategoryButton", "OpenMouseTarrowInputSettingsButton", "tarrow2.Mouse", "Aim1SnapSlider"},
        {"GamepadCategoryButton", "OpenGamepadTarrowInputSettingsButton", "tarrow1.Gamepad",
         "MovementSnapSlider"}};
    for (auto& [category, opener, record, slider] : kinds)
        for (bool applied : {false, true}) {
            CAPTURE(std::string(record));
            CAPTURE(applied);
            auto until = [&](std::string_view name, const char* way) {
                for (int patience = 40; patience > 0 && player.focus() != name; --patience)
                    player.tapAll({way});
                CHECK(player.focus() == name);
            };
            player.open();
            player.press(category);
            until(opener, "ui_down");
            player.tapAll({"ui_accept"});
            REQUIRE(player.find<TarrowInputPanel>("TarrowInputPanel"));
            // The sum serves both kinds of device, as each slider changes just one of the two
            // values.
            auto snap = [&] {
                auto& settings = *Options->tarrowInputSettings.at(record);
                return settings.aim1Snap + settings.movementSnap;
            };
            double before = snap();
            until(slider, "ui_down");
            player.tapAll({"ui_right"});
            if (applied) until("ButtonApply", "ui_down");
            // The first Escape asks about the change, the second drops it.
            applied ? player.tapAll({"ui_accept"}) : player.tapAll({"escape", "escape"});
            CHECK_FALSE(player.find<TarrowInputPanel>("TarrowInputPanel"));
            CHECK(player.focus() == opener);
            // One press to the right moves either slider by 4.
            CHECK(snap() - before == (applied ? 4 : 0));
            // One press is enough, as the options themselves have no change to ask about.
            player.tapAll({"escape"});
            CHECK_FALSE(player.panel());
        }
}

TEST_CASE("every aiming option that is applied survives a restart") {
    TemporaryFolder folder;
    Dict wanted;
    int changed = 0;
    {
        Chooser player(folder);
        player.open();
        Dict before = Options->saveOptionsToDisk();
        for (auto opener : {"OpenMouseTarrowInputSettingsButton", "OpenGamepadTarrowInputSettingsButton"}) {
            player.press(opener);
            auto panel = player.find<TarrowInputPanel>("TarrowInputPanel");
            REQUIRE(panel);
            auto visit = [&](auto& self, Node* node) -> void {
                for (auto& child : node->children()) {
                    // A hidden row is skipped with all that lies in it, so its controls aren't
                    // counted.
                    if (auto row = as<OptionRow>(child.get()); row && !row->isVisible()) continue;
                    if (auto slider = as<Slider>(child.get()))
                        slider->setValue(slider->value() > slider->lowest ? slider->lowest : slider->highest),
                            ++changed;
                    if (auto box = as<CheckBox>(child.get())) box->press(), ++changed;
                    self(self, child.get());
                }
            };
            visit(visit, panel);
            panel->descendant<Button>("ButtonApply")->press();
            player.steps(3);
        }
        player.press("ButtonApply");
        wanted = Options->saveOptionsToDisk();
        int different = 0;
        // Aiming options are stored as a Dict for each record, such as "tarrow1.Mouse"; plain
        // settings are passed over.
        for (auto& [key, value] : wanted)
            if (value.isDict())
                for (auto& [name, setting] : value.dict())
                    different += before.get(key).dict().get(name) != setting;
        CHECK(different == changed);
        CHECK(changed > 20);
    }
    Chooser again(folder);
    Dict read = Options->saveOptionsToDisk();
    for (auto& [key, value] : wanted)
        if (value.isDict()) CHECK(read.get(key) == value);
}

TEST_CASE("the usual keys come back with the next Apply, and with nothing else") {
    TemporaryFolder folder;
    KeyList player(folder);
    player.ask(0);
    player.send({.pressed = true, .key = Key('k'), .physical = Key('k')});
    player.press("ApplyInputButton");
    // the old key holds until "Apply" is pressed
    CHECK(input().bindings("kolv1_fire").front().code == int(Key::Space));
    player.list->descendant<Button>("ButtonApply")->press();
    player.steps(3);
    // The first round resets and cancels, the second resets and applies. The check at the start of
    // the second shows that Cancel kept k.
    for (auto leave : {"CancelButton", "ButtonApply"}) {
        CAPTURE(leave);
        CHECK(input().bindings("kolv1_fire").front().code == 'k');
        player.press("KeybindingsButton");
        player.list = player.find<KeyBindingsPanel>("KeyBindingsPanel");
        player.list->descendant<Button>("ResetButton")->press();
        player.list->descendant<Button>(leave)->press();
        player.steps(3);
    }
    CHECK(input().bindings("kolv1_fire").front().code == int(Key::Space));
}

TEST_CASE("testers can reset their progress, which lasts after a restart") {
    TemporaryFolder folder;
    {
        Chooser player(folder);
        GameWorld->unlockEverything();
        // Saves the unlocked state first, so that the reset has to outlast it on disk.
        SaveGame->saveRollingMetaState();
        GameWorld->qaOptions = true;
        player.open();
        player.press("ResetProgressButton");
        CHECK_FALSE(GameWorld->isUnlocked("tarrow2"));
    }
    Chooser again(folder);
    CHECK_FALSE(GameWorld->isUnlocked("tarrow2"));
    CHECK(GameWorld->isUnlocked("kolv1"));
}

TEST_CASE("a language that isn't fit to be seen yet has no entry") {
    const std::string folder = "systems/localization/translations/", text = "key,text\ntitle.quit,X\n";
    // Both languages have the same text and differ only in their rate: -1 keeps one out, 40 lets
    // the other in.
    Game game(1, projectWith("rates", {{folder + "localization_it_IT.csv", text},
                                       {folder + "localization_pl_PL.csv", text},
                                       {folder + "completion_rates.json", R"({"it_IT": -1, "pl_PL": 40})"}}));
    makeServices(game);
    auto panel = game.root()->add(makeScene<LanguageSelectPanel>("systems/options/LanguageSelectPanel"));
    auto entries = panel->descendant("CommunityTranslations")->children();
    REQUIRE(entries.size() == 1);
    CHECK(as<Button>(entries[0].get())->text() == LanguageSelectPanel::nameOf("pl_PL"));
}

TEST_CASE("the music of some Tarrows can be chosen, but not that of locked ones") {
    TemporaryFolder folder;
    Chooser player(folder);
    player.toTitle();
    GameWorld->unlockedElements = {"tarrow1", "tarrow3"};
    // tarrow2 is chosen here although it is locked; applying below must drop it.
    Options->fixedOstTracks = {"tarrow1", "tarrow2"};
    player.open()->showCategory("Audio");
    player.press("SoundtrackButton");
    auto panel = player.find<SoundtrackPanel>("SoundtrackPanel");
    REQUIRE(panel);
    // tarrow3 is unlocked, but can't be chosen until ButtonFixed is pressed.
    CHECK(panel->descendant<Toggle>("CheckTarrow3")->isDisabled());
    panel->descendant<Button>("ButtonFixed")->press();
    CHECK(panel->descendant<Toggle>("CheckTarrow2")->isDisabled());
    // Turns tarrow1 off and tarrow3 on, so with the locked tarrow2 dropped only tarrow3 is left.
    panel->descendant<Toggle>("CheckTarrow1")->press(), panel->descendant<Toggle>("CheckTarrow3")->press();
    auto music = Audio->child<CrossFader>("Music");
    double before = music->getPlaybackPosition();
    panel->descendant<Button>("ButtonApply")->press();
    player.steps(3);
    CHECK(!Options->adaptiveOst);
    CHECK(Options->fixedOstTracks == std::vector<std::string>{"tarrow3"});
    CHECK(player.focus() == "SoundtrackButton");
    player.seconds(3);
    CHECK(music->sounding()->stream() == "m_intro_tarrow3"); // the new music goes on at the same place
    // The tolerance takes in the three steps that ran before the three seconds.
    CHECK(music->getPlaybackPosition() == doctest::Approx(before + 3).epsilon(0.02));
}

TEST_CASE("brightness and volume can be tried, and are restored unless they are applied") {
    TemporaryFolder folder;
    Chooser player(folder);
    input().connectPad(0, "Pad");
    // Leaves the panel open with both changes unapplied, so the caller can choose how it is
    // closed.
    auto tryOut = [&] {
        player.open();
        player.find<Slider>("BrightnessSlider")->setValue(1.5);
        player.find<Slider>("MusicVolumeSlider")->setValue(0.5);
        CHECK(player.decibels("Music") == doctest::Approx(-12));
    };
    tryOut();
    auto layer = StageManager->child<Layer>("GammaLayer");
    // Tries one way of closing the panel: the layer must be hidden again and the music back at
    // -2.4 dB, its level at the default volume.
    auto leaves = [&](auto way) {
        CHECK(layer->isVisible());
        way();
        player.steps(3);
        CHECK(!player.panel());
        CHECK(!layer->isVisible());
        CHECK(player.decibels("Music") == doctest::Approx(-2.4));
    };
    leaves([&] { player.tapAll({"escape", "escape"}); }); // the first press asks about the changes
    tryOut();
    leaves([&] { player.tapAll({"ui_cancel", "ui_cancel"}, 1); });
    tryOut();
    leaves([&] { player.panel()->descendant<Button>("CancelButton")->press(); });
    tryOut();
    player.press("ButtonApply");
    CHECK(layer->isVisible());
    CHECK(player.decibels("Music") == doctest::Approx(-12));
}

TEST_CASE("language, music and a key can be changed by mouse alone") {
    TemporaryFolder folder;
    Chooser player(folder);
    player.toTitle();
    // along is the part of the width at which the click lands: 0 is the left edge, 0.5 the middle.
    auto click = [&](const Control* control, double along = 0.5) {
        Rect area = control->shownArea();
        Vec2 at = area.position + area.size * Vec2(along, 0.5);
        // The pointer moves first and gets two steps, so that it already rests on the control when
        // the button goes down.
        input().movePointer(at);
        player.steps(2);
        for (bool pressed : {true, false}) {
            input().push({.kind = InputEvent::Kind::MouseButton,
                          .pressed = pressed,
                          .button = MOUSE_LEFT,
                          .position = at});
            player.steps(3);
        }
    };
    click(player.find("OptionsButton"));
    REQUIRE(player.panel());
    click(player.find("LanguageSelectButton"));
    click(as<Control>(player.find<Control>("ProfessionalTranslations")->children()[1].get()));
    CHECK(translations().language() == "de_DE");
    // The language is in the file before any Apply has been pressed.
    CHECK(Program::current->settings.files.player.readText("options.txt")->find("de_DE") !=
          std::string::npos);
    click(player.find("AudioCategoryButton"));
    click(player.find<Slider>("MusicVolumeSlider"), 0.43);
    CHECK(Audio->getBusVolume("Music") == doctest::Approx(-12));
    click(player.find("InputCategoryButton"));
    click(player.find("KeybindingsButton"));
    auto list = player.find<KeyBindingsPanel>("KeyBindingsPanel");
    REQUIRE(list);
    click(list->descendant<Control>("MouseButton")); // the slot of the first action
    // This click is itself the press that the slot waits for, and becomes its binding.
    click(list->descendant<Control>("CaptureOverlay"), 0.9);
    click(list->descendant<Control>("ApplyInputButton"));
    CHECK(!list->descendant<Control>("CaptureOverlay")->isVisible());
    // The list is applied first, as the options with their own Apply lie beneath it.
    click(list->descendant<Control>("ButtonApply"));
    click(player.panel()->descendant<Control>("ButtonApply"));
    CHECK(!player.panel());
    CHECK(Options->musicVolume == doctest::Approx(0.5));
}
