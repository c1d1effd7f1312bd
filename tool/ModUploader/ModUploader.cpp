/*
 * Sends a mod's file to the workshop of a store and shows the answers as text. Nothing can be
 * uploaded until use has set up the store and connected its signals. With an empty WorkshopId
 * field, upload asks for a new item and the work goes on in created, which fills in the id and
 * calls update; with an id, update runs at once. Meanwhile the Poll timer calls tellProgress,
 * until updated ends the polling.
 */
#include "tool/ModUploader/ModUploader.h"
#include "engine/core/Text.h"
#include "engine/scene/Timer.h"
#include "engine/ui/Button.h"
#include "engine/ui/TextField.h"
#include "gui/filedialog/FileDialog.h"
#include "systems/platform/StoreFacade.h"
#include "systems/platform/TrialStore.h"
#include <filesystem>

REGISTER(ModUploader, c) { c.field("communitySite", &ModUploader::communitySite); }

void ModUploader::onBuilt() {
    Super::onBuilt();
    press("BrowseButton", [this] { browse("BrowseButton", "ModPath", ".zip"); });
    press("PreviewButton", [this] { browse("PreviewButton", "PreviewPath", ""); });
    press("UploadButton", [this] { upload(); });
    child<Timer>("Poll")->timeout.connect(this, &ModUploader::tellProgress);
}
void ModUploader::onReady() {
    Super::onReady();
    // upload works through store, which is nullptr until use runs, so the button stays off until
    // then.
    descendant<Button>("UploadButton")->setDisabled(true);
    if (auto client = TrialStore::ofCommandLine())
        use(std::move(client));
    else
        tell("There is no store: start with --store FOLDER NAME");
}
void ModUploader::use(std::unique_ptr<StoreClient> client) {
    descendant<Button>("UploadButton")->setDisabled(false);
    store = make<StoreFacade>();
    store->API = std::move(client);
    add(store);
    store->init();
    store->API->itemCreated.connect(this, &ModUploader::created);
    store->API->itemUpdated.connect(this, &ModUploader::updated);
}

void ModUploader::browse(const char* button, const char* field, const char* ending) {
    // The dialog starts in the folder of the path already typed: "mods/a.zip" gives "mods". An
    // empty field or a bare file name has no parent, so the player's folder is taken.
    std::string known = std::filesystem::path(typed(field)).parent_path().string();
    auto dialog =
        FileDialog::toOpen(known.empty() ? Program::current->settings.files.player.root() : known, ending);
    dialog->chosen.connect(
        this, [this, field](const std::string& path) { descendant<TextField>(field)->setText(path); });
    child("Interface")->add(dialog);
    dialog->open(descendant<Control>(button));
}
std::string ModUploader::typed(const char* field) const {
    return trimmed(descendant<TextField>(field)->text());
}
void ModUploader::show(const std::string& text) { descendant<Label>("Output")->setText(text); }
void ModUploader::append(const std::string& line) { show(descendant<Label>("Output")->text() + "\n" + line); }
void ModUploader::askForAgreement() {
    if (!communitySite.empty()) store->openWebPage(communitySite + "/sharedfiles/workshoplegalagreement");
    show("You need to accept the Workshop TOS.");
}

// ---- uploading: a new item first gets its id, then its content ----

void ModUploader::upload() {
    std::error_code fault;
    // With an error code, a path that can't be examined counts as no file instead of throwing.
    if (!std::filesystem::is_regular_file(typed("ModPath"), fault)) return refuse("Choose a mod first");
    bool isNew = typed("WorkshopId").empty();
    show(isNew ? "Uploading.." : "Updating..");
    isNew ? store->API->createItem() : update();
}
void ModUploader::created(int result, int64_t id, bool needsAgreement) {
    if (result != StoreClient::ITEM_DONE)
        return show("Workshop item could not be created. Result: " + std::to_string(result));
    if (needsAgreement) return askForAgreement();
    show("Workshop item created successfully.\n Take note of the generated workshop ID: \n" +
         std::to_string(id));
    // update reads the id from this field, so it must be filled in first.
    descendant<TextField>("WorkshopId")->setText(std::to_string(id));
    needsTitle = true;
    update();
}
void ModUploader::update() {
    std::string id = typed("WorkshopId"), preview = typed("PreviewPath");
    append(formatted("Uploading workshop item with ID %s...", id));
    std::filesystem::path content(typed("ModPath"));
    std::error_code fault;
    // A new item is named after its file: "mods/Drill.zip" becomes "Drill". The preview stays
    // empty unless its path names a file, and an id that isn't a whole number is sent as 0.
    store->API->updateItem({.id = wholeOf(id).value_or(0),
                            .title = needsTitle ? content.stem().string() : "",
                            .preview = std::filesystem::is_regular_file(preview, fault) ? preview : "",
                            .content = std::filesystem::absolute(content, fault).string()});
    constexpr int MOST_POLLS = 1000;
    // Each update gets a full count of polls. At 0 tellProgress stops the timer, even if no answer
    // has come.
    pollsLeft = MOST_POLLS;
    child<Timer>("Poll")->start();
}
void ModUploader::updated(int result, bool needsAgreement) {
    child<Timer>("Poll")->stop();
    if (needsAgreement) return askForAgreement();
    // After a failure needsTitle stays set, so the next try still sends the title.
    if (result == StoreClient::ITEM_DONE) needsTitle = false;
    append(result == StoreClient::ITEM_DONE ? "Mod successfully updated."
                                            : formatted("Mod update failed. (Result Code %s)", result));
}
void ModUploader::tellProgress() {
    auto [sent, all] = store->API->updateProgress();
    // A total of 0 would divide by zero, so nothing is shown for it. 50 of 200 is shown as 0.25.
    if (all != 0) append(formatted("Progress: %.02f", double(sent) / double(all)));
    if (--pollsLeft == 0) child<Timer>("Poll")->stop();
}
