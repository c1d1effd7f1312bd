#include "tests/Game.h"
#include <atomic>
#include <filesystem>
#include <unistd.h>

namespace {
// The folders of all players in the tests. They are deleted when the process ends.
struct Players {
    std::string root = std::filesystem::temp_directory_path() / "kolv-players-XXXXXX";
    std::atomic<int> count = 0;
    Players() { REQUIRE(mkdtemp(root.data())); }
    ~Players() { std::filesystem::remove_all(root); }
};
} // namespace

Files withNewPlayer(Files files) {
    static Players players;
    if (!files.player.root().ends_with("/kolv-tests")) return files;
    files.player = Folder(players.root + "/" + std::to_string(++players.count));
    files.player.makeFolder("");
    return files;
}

Files projectWith(std::string_view name, std::initializer_list<std::pair<std::string, std::string>> files) {
    namespace fs = std::filesystem;
    Files project = Files::besideProgram("kolv-tests");
    fs::path root =
        fs::temp_directory_path() / ("kolv-" + std::string(name) + "-" + std::to_string(getpid()));
    fs::remove_all(root);
    for (auto& [path, text] : files) {
        fs::create_directories((root / path).parent_path());
        Folder(root).writeText(path, text);
    }
    // Links to all other files and folders of the project. A folder in which a file was replaced can't be
    // linked as a whole, so its other files are linked one by one.
    auto fill = [&](auto& fill, const fs::path& folder) -> void {
        for (auto& entry : project.game.list(folder.string())) {
            if (!fs::exists(root / folder / entry))
                fs::create_symlink(fs::path(project.game.root()) / folder / entry, root / folder / entry);
            else if (!fs::is_symlink(root / folder / entry) && fs::is_directory(root / folder / entry))
                fill(fill, folder / entry);
        }
    };
    fill(fill, "");
    project.game = Folder(root, true);
    return project;
}
