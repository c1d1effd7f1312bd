// Lets the player choose a file to open, or a name to save under.
//   auto dialog = FileDialog::toSave(folder, "run.gif");      // shows folders and files with the same ending
//   dialog->chosen.connect(this, &MiningSummary::save);       // gets the full path
//   add(dialog);
//   dialog->open(saveButton);                                 // the button gets the focus back afterwards
#pragma once
#include "engine/io/Files.h"
#include "engine/ui/Control.h"
#include "gui/buttons/ReadingTime.h"

class Button;
class TextField;

class FileDialog : public Control {
    NODE(FileDialog, Control)
public:
    static FileDialog* toSave(const std::string& folder, const std::string& name);
    static FileDialog* toOpen(const std::string& folder, const std::string& ending); // such as ".zip"
    void open(Control* opener);
    Signal<std::string> chosen;

    void onBuilt() override;

private:
    static FileDialog* make(const std::string& folder, const std::string& ending, bool saves);
    void show(const std::string& folder);
    void addEntry(const std::string& name, std::function<void()> press);
    void choose();

    Folder folder;
    std::string ending;
    bool saves = true, mayReplace = false;
    ReadingTime reading;
    TextField* name = nullptr;
    Button* confirm = nullptr;
    Weak<class PopupInput> keys;
};
