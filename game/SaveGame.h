// What is kept in the player's folder: the run that can be continued, progress, tutorials. Runs and progress
// are sealed and kept three times over, see SaveSlots.h.
//
//   SaveGame.cpp       a run is saved, on the host and only while no monsters are there
//   LoadGame.cpp       the players go on with it
//   ProgressFiles.cpp  what lasts from run to run
//
// It also sees to it that nothing is lost when the program is killed: each change of the progress is on the
// disk half a second later, without a call; a new run is saved as soon as it stands; and a run is deleted
// only after the progress that it has brought was written.
#pragma once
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
    static constexpr int SAVE_VERSION = 4; // a new field needs no new one
    std::string phrase;                    // opens all sealed files

    // ---- a run: "singleplayer" for who plays alone, "multiplayer" for all others ----
    bool allow_saving = true;                         // not once a run is decided
    void saveRollingSavegame(bool immediate = false); // else once no monsters are there
    void saveGame(const std::string& folder, int slot = 0, bool immediate = false);
    std::string get_run_folder() const;
    bool has_autosave(bool singleplayer) { return !runs(singleplayer ? ALONE : TOGETHER).present().empty(); }
    void delete_autosave(std::string folder = "");
    void putAsideUnsupportedRuns(); // of another format

    // ---- going on with it ----
    enum class Result { OK, FAILED, CANCELED, ALLOW_MULTIPLAYER_ERROR };
    bool currentLoadingSavegame = false;          // effects wait while state is restored
    Task loadRollingSavegame(std::string folder); // the newest that can be read
    Task loadGame(std::string folder, int slot = 0);
    Result loadResult = Result::OK; // of the last one
    bool isCurrentlyLoadingLocalSave() const { return currentLoadingSavegame && isLocalSave; }
    // Whoever listens lets the players take their places, and answers; else each device gets its old one.
    Signal<> tarrow_data_loaded;
    Signal<bool> continue_loading_save; // true: they don't want to

    // ---- progress ----
    void loadRollingMetaState();
    // At once, for what players win or buy for good: it is written before they see it. False if it can't
    // be written.
    bool saveRollingMetaState();
    Signal<> progressAsked; // it is about to be compared with the file: puts choices of the hall into it
    std::vector<std::string>
        openChoice;            // a win has brought one of these, and the players have not chosen yet
    void deleteAllMetaState(); // the player begins anew
    void loadTutorialStages();
    void persistTutorialStages();

    void onReady() override;
    void frame(double dt) override;

private:
    static constexpr const char *ALONE = "singleplayer", *TOGETHER = "multiplayer";

    SaveSlots& runs(const std::string& folder);
    static bool canSave(); // a run stands, goes on, and no monsters are there
    bool isRunBeginning() const;
    void saveScheduledRun();
    void write(const std::string& folder, int slot);
    Dict readAndParseSaveFile(const std::string& folder, int slot);

    struct Saved { // a run that was read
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
    std::string scheduledFolder; // "": nothing is to be saved
    int scheduledSlot = 0;
    std::string knownRun; // the id of the last run that was saved or loaded
    bool wasLost = false;
    bool hasReadProgress = false; // until then there is nothing that could be written
    std::string writtenProgress;  // what the newest file says
    double untilNextLook = 0;     // at the progress, in seconds
    bool isLocalSave = false;
};

inline Service<SaveGameService> SaveGame;
