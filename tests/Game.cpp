#include "tests/Game.h"
#include <filesystem>
#include <unistd.h>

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
    for (auto& entry : project.game.list(""))
        if (!fs::exists(root / entry))
            fs::create_symlink(fs::path(project.game.root()) / entry, root / entry);
    project.game = Folder(root, true);
    return project;
}
