// Saves and loads runs, progress and seen tutorials in the player's folder. Runs, apart from their mines, and
// progress are encrypted, and their last three versions are kept, see SaveSlots.h.
//
//   SaveGame.cpp       saves a run, only on the host and without monsters
//   LoadGame.cpp       continues a saved run
//   ProgressFiles.cpp  progress and tutorials
//
// Nothing may be lost if the program is killed. So each change of the progress is written within half a
// second, without a call; a new run is saved as soon as its level is complete; and a finished run is deleted
// only after its rewards were written.
#pragma once
#include "engine/io/SharedRecord.h"
#include "engine/scene/Service.h"
#include "engine/scene/Task.h"
#include "game/SaveSlots.h"
#include "game/mine/MapData.h"
#include <map>

struct LevelStartData;

class SaveGameService : public Node {
    NODE(SaveGameService, Node)
public:
    static constexpr std::string_view DEV_STATE_FILE = "dev.txt", TUTORIALS_FILE = "tutorials.txt",
                                      VERSION_STATE_FILE = "version.txt";
    static constexpr int SAVE_VERSION = 4; // new fields don't need a new version
    std::string phrase;                    // pass phrase of the encrypted files

    // ---- runs: in the folder "singleplayer" or "multiplayer" ----
    bool allowSaving = true;                          // false once the ending of a run has begun
    void saveRollingSavegame(bool immediate = false); // not immediate: waits until there are no monsters
    bool isKept = true;                               // false if the last attempt to save a run failed
    Signal<> notSaved;                                // the run or new progress couldn't be written
    void saveGame(const std::string& folder, int slot = 0, bool immediate = false);
    std::string getRunFolder() const;
    bool hasAutosave(bool singleplayer) {
        return !runs(singleplayer ? SINGLEPLAYER_FOLDER : MULTIPLAYER_FOLDER).present().empty();
    }
    void deleteAutosave(std::string folder = "");
    void putAsideUnsupportedRuns(); // renames files of runs in another format

    // ---- continuing a run ----
    enum class Result { OK, FAILED, CANCELED, ALLOW_MULTIPLAYER_ERROR };
    bool currentLoadingSavegame = false;          // true while a run loads: changed values aren't events then
    Task loadRollingSavegame(std::string folder); // loads the newest undamaged version
    Task loadGame(std::string folder, int slot = 0);
    Result loadResult = Result::OK; // result of the last attempt
    bool isCurrentlyLoadingLocalSave() const { return currentLoadingSavegame && isLocalSave; }
    // Lets a screen ask who plays which Tarrow; it must then send continueLoadingSave. If nothing is
    // connected, each device gets its old Tarrow.
    Signal<> tarrowDataLoaded;
    Signal<bool> continueLoadingSave; // true: the players have cancelled it

    // ---- progress ----
    void loadRollingMetaState();
    // Saves progress at once. Call it before showing a reward or permanent purchase. False if it fails.
    bool saveRollingMetaState();
    Signal<> progressAsked; // sent before progress is saved, so that the hall can add its choices
    // For each win whose reward hasn't been chosen yet: what the players may choose from.
    std::vector<Ids> openChoices;
    void deleteAllMetaState(); // deletes all progress
    void loadTutorialStages();
    void persistTutorialStages();

    void onReady() override;
    void frame(double dt) override;

private:
    static constexpr const char *SINGLEPLAYER_FOLDER = "singleplayer", *MULTIPLAYER_FOLDER = "multiplayer";

    SaveSlots& runs(const std::string& folder);
    static bool canSave(); // true on the host while a run goes on and no wave is present
    bool isRunBeginning() const;
    void saveScheduledRun();
    void write(const std::string& folder, int slot);
    Dict readAndParseSaveFile(const std::string& folder, int slot);

    struct Saved { // a run read from files
        Dict run;
        std::shared_ptr<LevelStartData> start;
        std::optional<MapData> mineAtStart;
    };
    std::optional<Saved> read(const std::string& folder, int slot);
    Result openSession(const Dict& run);
    static void seatPlayers(const Saved& saved);
    Task load(std::string folder, int slot);

    SaveSlots& progress();
    Dict readProgress(const std::string& path);
    void takeProgress(const Dict& state);
    std::string progressText() const;

    std::map<std::string, SaveSlots> slots;
    SharedRecord tutorials;
    std::string scheduledFolder; // "": no save is waiting
    int scheduledSlot = 0;
    std::string knownRun;         // the id of the last run that was saved or loaded
    bool hasReadProgress = false; // progress may not be written before it was read
    std::string writtenProgress;  // content of the newest file, to notice changes
    double untilNextLook = 0;     // seconds until progress is checked for changes
    bool isLocalSave = false, isProgressKept = true;
};

inline Service<SaveGameService> SaveGame;
