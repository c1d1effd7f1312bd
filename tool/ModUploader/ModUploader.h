// Uploads a mod, or a new version of it, to the store's workshop: `./play tool/ModUploader/ModUploader
// --store FOLDER NAME`.
#pragma once
#include "tool/shared/Tool.h"

class StoreClient;
class StoreFacade;

class ModUploader : public Tool {
    NODE(ModUploader, Tool)
public:
    void use(std::unique_ptr<StoreClient> client);
    StoreFacade* store = nullptr; // nullptr until `use` is called
    std::string communitySite;    // the store's site with its user agreement

    void onBuilt() override;
    void onReady() override;

private:
    void browse(const char* button, const char* field, const char* ending);
    std::string typed(const char* field) const;
    void show(const std::string& text);
    void append(const std::string& line);
    void askForAgreement();

    void upload();
    void created(int result, int64_t id, bool needsAgreement);
    void update();
    void updated(int result, bool needsAgreement);
    void tellProgress();
    int pollsLeft = 0;
    bool needsTitle = false; // the item is new, and nothing has been uploaded into it yet
};
