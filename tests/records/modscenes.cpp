// Mods that change scenes. Whatever they contain, the game must be able to make all its scenes.
#include "systems/modding/ModScenes.h"
#include "engine/io/Yaml.h"
#include "engine/scene/Scene.h"
#include "tests/records/Start.h"
#include <csignal>
#include <sys/wait.h>
#include <unistd.h>

// Feeds scene texts to `ModScenes::change`, which tells whether it accepts a mod's text for a path
// and leaves the merged YAML in `changed[path]`. The tests give it the scenes under `content` as
// they are, then a partial edit of one scene, then a small scene for each registered class. In the
// last test, accepted results are written into the project's files, and a forked child process
// builds the scene from there and runs it.
TEST_CASE("a mod may contain each scene of the game as it is, but not with another class") {
    Game game;
    const Folder& files = game.settings.files.game;
    ModScenes scenes(files);
    for (auto& scene : scenesIn("content")) {
        CAPTURE(scene);
        std::string path = scene + ".yaml", text = files.readText(path).value();
        REQUIRE(scenes.change(path, text));
        CHECK(fromYaml(scenes.changed[path]) == fromYaml(text));
        CHECK_FALSE(scenes.change(path, "class: LoadingStage"));
    }
}

TEST_CASE("a mod changes a field, and adds a picture and a part; all else of the scene stays") {
    Game game;
    ModScenes scenes(game.settings.files.game);
    std::string path = "content/monster/walker/Walker.yaml";
    Dict own = fromYaml(game.settings.files.game.readText(path).value()).dict();
    REQUIRE(scenes.change(
        path, "children: { Sprite2D: { opacity: 0.5 }, Hat: { class: Sprite, texture: my/hat } }"));
    Dict now = fromYaml(scenes.changed[path]).dict();
    CHECK(now.get("class") == own.get("class"));
    Dict children = now.get("children").dict();
    // One more than before: `Sprite2D` is merged into the child of that name, and `Hat` is new.
    CHECK(children.size() == own.get("children").dict().size() + 1);
    CHECK(children.get("Sprite2D").dict().get("opacity") == Value(0.5));
    CHECK(children.get("Sprite2D").dict().get("class") ==
          own.get("children").dict().get("Sprite2D").dict().get("class"));
    REQUIRE(scenes.change(path, "children: { Hat: { opacity: 0.1 } }")); // as another mod might do
    // `class` and `texture` come from the first change and `opacity` from the second, so a change
    // builds on the earlier result for its path. Replacing it would leave one field.
    CHECK(fromYaml(scenes.changed[path]).dict().get("children").dict().get("Hat").dict().size() == 3);
}

TEST_CASE("no class that a mod may add to a scene crashes the game") {
    TemporaryFolder folder;
    Files files = projectWith("modscenes", {{"content/mods/none.yaml", "class: Node2D"}});
    files.player = Folder(folder.path);
    Game game(1, files);
    makeServices(game);
    Options->init();
    ModScenes scenes(files.game);
    Folder written(files.game.root());
    int accepted = 0;
    for (auto info : ClassInfo::all()) {
        std::string scene = "content/mods/" + std::string(info->name), path = scene + ".yaml";
        std::string node = "class: " + std::string(info->name);
        // The class is first tried as a child of a Control, and as the root only if that is
        // refused. A class refused in both places is skipped.
        if (!scenes.change(path, "class: Control\nchildren: { Added: { " + node + " } }") &&
            !scenes.change(path, node))
            continue;
        ++accepted;
        CAPTURE(node);
        written.writeText(path, scenes.changed[path]);
        // A crash ends only the child process. The parent never adds the scene to its own game, so
        // the next class starts from the same state.
        pid_t child = fork();
        if (child == 0) {
            // The child inherits the parent's signal handlers. With the default ones, a crash
            // kills it and shows in `state`.
            for (int ending : {SIGSEGV, SIGABRT}) signal(ending, SIG_DFL);
            game.root()->add(makeScene(scene));
            game.steps(5);
            // `_exit` skips destructors and exit handlers, and keeps the child from going on with
            // the loop or reporting test results.
            _exit(0);
        }
        int state = 0;
        waitpid(child, &state, 0);
        // Zero means a normal exit with code 0; death by a signal gives another value.
        CHECK(state == 0);
    }
    // Without this, the test would also pass if `change` refused every class.
    CHECK(accepted > 10);
}
