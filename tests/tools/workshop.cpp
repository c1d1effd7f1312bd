// A mod is uploaded to the workshop, and friends can install it.
#include "engine/core/Text.h"
#include "engine/ui/Button.h"
#include "engine/ui/TextField.h"
#include "systems/modding/Mods.h"
#include "systems/platform/StoreFacade.h"
#include "systems/platform/TrialStore.h"
#include "tests/io/temporary.h"
#include "tests/tools/Bench.h"
#include "tool/ModUploader/ModUploader.h"

namespace {
struct Author : Bench<ModUploader> { // the author of a mod, or a friend
    Author(const std::string& folder, const std::string& name) : Bench("tool/ModUploader/ModUploader") {
        // Authors given the same folder share one workshop, and the name tells them apart.
        tool->use(std::make_unique<TrialStore>(folder, name));
    }
    void type(const char* field, const std::string& text) const {
        tool->descendant<TextField>(field)->setText(text);
    }
    std::string id() const { return tool->descendant<TextField>("WorkshopId")->text(); }
    std::string upload() {
        tool->descendant<Button>("UploadButton")->press();
        // The output is read after five steps, to give the upload time to report its outcome.
        steps(5);
        return output();
    }
    std::string output() const { return tool->descendant<Label>("Output")->text(); }
};
} // namespace

TEST_CASE("an uploaded mod is in a friend's list, and so is its next version; others can't change it") {
    TemporaryFolder store, drafts;
    Folder own(drafts.path);
    own.writeText("gold.zip", "first");
    Author anna(store.path, "Anna");
    anna.type("ModPath", own.fullPath("gold.zip"));
    CHECK(anna.upload().ends_with("Mod successfully updated."));
    // The uploader has put the new item's id into the WorkshopId field. The same id names the
    // record in the store and the zip in a friend's mods.
    std::string id = anna.id(), file = "mods/" + id + ".zip";
    CHECK(wholeOf(id).value_or(0) > 0);
    // No title was typed: "gold" is the name of gold.zip without its ending.
    CHECK(Folder(store.path).readText(id + ".item")->find("\"gold\"") != std::string::npos);
    {
        // Ben is created after the upload and finds the mod among his files without doing
        // anything. The block ends his bench before Anna goes on.
        Author ben(store.path, "Ben");
        CHECK(ben.settings.files.player.readText(file) == "first");
        CHECK(Mods(ben.settings.files.player).all.size() == 1);
        ben.type("ModPath", own.fullPath("gold.zip"));
        ben.type("WorkshopId", id);
        CHECK(ben.upload().ends_with("Mod update failed. (Result Code 15)"));
    }
    // Another bench was in use meanwhile, so Anna's is entered again before she uploads.
    anna.enter();
    own.writeText("gold.zip", "second");
    // The id field is still filled from the first upload, so this press updates that item instead
    // of creating one.
    CHECK(anna.upload().starts_with("Updating..\nUploading workshop item with ID " + id));
    CHECK(Author(store.path, "Cleo").settings.files.player.readText(file) == "second");

    anna.enter();
    anna.type("WorkshopId", "");
    // The store's answer is given directly, without an upload. Id 7 must not get into the emptied
    // field while the terms are still to be accepted.
    anna.tool->store->API->itemCreated(StoreClient::ITEM_DONE, 7, true);
    CHECK(anna.output() == "You need to accept the Workshop TOS.");
    CHECK(anna.id().empty());
    anna.tool->store->API->itemCreated(3, 0, false);
    CHECK(anna.output() == "Workshop item could not be created. Result: 3");
}

TEST_CASE("without a mod nothing is uploaded, and a mod gets its title also at the second try") {
    TemporaryFolder store, drafts;
    Folder own(drafts.path), shared(store.path);
    own.writeText("gold.zip", "a mod");
    Bench<ModUploader> anna("tool/ModUploader/ModUploader");
    anna.tool->use(std::make_unique<TrialStore>(store.path, "Anna"));
    auto upload = [&] { anna.tool->descendant<Button>("UploadButton")->press(), anna.steps(5); };
    upload(); // nothing was chosen yet
    auto items = [&] {
        return std::ranges::count_if(shared.list(), [](auto& file) { return file.ends_with(".item"); });
    };
    CHECK(items() == 0);
    anna.tool->descendant<TextField>("ModPath")->setText(own.fullPath("gold.zip"));
    // The same uploader is used again, so anything left over from the first, empty try would show
    // here.
    upload();
    REQUIRE(items() == 1);
    std::string id = anna.tool->descendant<TextField>("WorkshopId")->text();
    CHECK(shared.readText(id + ".item")->find("\"gold\"") != std::string::npos);
}
