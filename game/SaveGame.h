// What is kept in the player's folder: progress, tutorials, and the run that can be continued.
#pragma once
#include "engine/scene/Service.h"

class SaveGameService : public Node {
    NODE(SaveGameService, Node)
public:
    static constexpr std::string_view DEV_STATE_FILE = "dev.txt", TUTORIALS_FILE = "tutorials.txt";

    bool allow_saving = true;            // not once a run is decided
    bool currentLoadingSavegame = false; // effects wait while state is restored
    void delete_autosave() {}
    bool has_autosave(bool /*singleplayer*/) const { return false; } // runs are not kept yet
    void loadRollingSavegame(const std::string& /*folder*/) {}
    Signal<bool> continue_loading_save; // the players have taken their places; true: they don't want to

    void loadRollingMetaState(); // the player's progress; the first elements are always unlocked
    void saveRollingMetaState() {}
    void loadTutorialStages();
    void persistTutorialStages();
};

inline Service<SaveGameService> SaveGame;
