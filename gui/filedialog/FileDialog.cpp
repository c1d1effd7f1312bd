/*
 * Lists the subfolders and matching files of one folder and hands the chosen path to the caller.
 * toSave() and toOpen() share make(), which loads the scene, and show() refills the list on each
 * change of folder. open() needs the dialog to have a parent already, since the key handling is
 * added there. Confirming, or pressing a file when opening, leads to choose(), which checks the
 * name, closes the dialog and emits the path.
 */
#include "gui/filedialog/FileDialog.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Button.h"
#include "engine/ui/TextField.h"
#include "systems/audio/Audio.h"
#include "systems/input/InputSystem.h"
#include "systems/input/PopupInput.h"
#include "systems/style/Style.h"
#include <filesystem>

REGISTER(FileDialog, c) {}

FileDialog* FileDialog::make(const std::string& folder, const std::string& ending, bool saves) {
    auto dialog = makeScene<FileDialog>("gui/filedialog/FileDialog");
    dialog->ending = ending;
    dialog->saves = saves;
    dialog->descendant<Control>("NameContainer")->setVisible(saves);
    dialog->show(folder);
    return dialog;
}
FileDialog* FileDialog::toSave(const std::string& folder, const std::string& name) {
    auto dialog = make(folder, std::filesystem::path(name).extension().string(), true);
    dialog->name->setText(name);
    return dialog;
}
FileDialog* FileDialog::toOpen(const std::string& folder, const std::string& ending) {
    return make(folder, ending, false);
}

void FileDialog::onBuilt() {
    name = descendant<TextField>("Name");
    confirm = descendant<Button>("ConfirmButton");
    confirm->pressed.connect(this, &FileDialog::choose);
    name->confirmed.connect(this, &FileDialog::choose);
    name->changed.connect(this, [this] {
        // A changed name has not been confirmed yet, so it needs both presses again.
        mayReplace = false;
        confirm->setText("file.save");
    });
}
void FileDialog::open(Control* opener) {
    Style->init(this);
    keys = PopupInput::makeFor(this);
    keys->stopping.connect(this, [this, opener] {
        free();
        InputSystem->grabFocus(opener);
    });
    keys->integrate(parent()); // not to a stage, as tools have none
    InputSystem->grabFocus(saves ? confirm : descendant<Control>("CancelButton"));
}

// ---- the list of files ----

void FileDialog::show(const std::string& path) {
    folder = Folder(path);
    descendant<Label>("Path")->setText(path);
    for (auto& entry : descendant("Entries")->children()) entry->free();
    auto above = std::filesystem::path(path).parent_path().string();
    // The parent of "/" is "/" itself, so the topmost folder gets no "..".
    if (above != path) addEntry("..", [this, above] { show(above); });
    auto all = folder.list();
    // Two passes over the same list put the folders before the files.
    for (auto& each : all)
        if (folder.isFolder(each))
            addEntry(each + "/",
                     [this, each] { show((std::filesystem::path(folder.root()) / each).string()); });
    for (auto& each : all)
        if (each.ends_with(ending) && !folder.isFolder(each))
            addEntry(each, [this, each] {
                name->setText(each);
                // Emitted here so that a picked name withdraws mayReplace just as a typed one
                // does.
                name->changed(each);
                saves ? InputSystem->grabFocus(confirm) : choose();
            });
}
void FileDialog::addEntry(const std::string& text, std::function<void()> press) {
    auto button = descendant("Entries")->add(::make<Button>());
    button->setTranslates(false);
    button->setText(text);
    button->setTextAlign(Align::Begin, Align::Centre);
    button->pressed.connect(this, [this, press = std::move(press)] {
        Audio->sound("gui_select");
        later([this, press] { // later, as it deletes the pressed button
            press();
            Style->init(this);
        });
    });
}

// An existing file is only replaced after a second press.
void FileDialog::choose() {
    std::string file = name->text();
    if (file.empty() || file.find('/') != file.npos) return InputSystem->grabFocus(name);
    // "run" becomes "run.gif" when the ending is ".gif".
    if (!file.ends_with(ending)) file += ending;
    if (saves && folder.exists(file)) {
        // The first press gets false back, starts the reading time and changes the button's text.
        // A later press gets past this line but is ignored until that time is over, while
        // mayReplace stays set.
        if (!std::exchange(mayReplace, true)) return reading.begin(), confirm->setText("file.replace");
        if (!reading.isOver()) return;
    }
    std::string path = (std::filesystem::path(folder.root()) / file).string();
    keys->close();
    chosen(path);
}
