/*
 * Writes small scenes as YAML into a temporary folder, loads them and checks the nodes that come
 * out. Lantern is the class that these scenes fill: it has a plain field, a reference to another
 * node, and a count of the children present when onBuilt ran. The tests cover inheritance between
 * scenes, copying and the reporting of faults. The last one loads the project's own scenes
 * instead.
 */
#include "engine/scene/Node2D.h"
#include "engine/scene/Scene.h"
#include "game/Services.h"
#include "tests/Game.h"
#include "tests/io/temporary.h"
#include <filesystem>

namespace {
struct Lantern : Node2D {
    NODE(Lantern, Node2D)
public:
    Weak<Node2D> flame;
    double glow = 1;
    int childrenWhenBuilt = -1;
    void onBuilt() override { childrenWhenBuilt = int(children().size()); }
};
REGISTER(Lantern, c) { c.field("flame", &Lantern::flame).field("glow", &Lantern::glow); }

// The folder is shared by all calls and emptied by each, so the files of an earlier call are gone
// after the next.
Files filesWith(std::initializer_list<std::pair<std::string, std::string>> scenes) {
    static TemporaryFolder place;
    auto folder = place.path + "/scenes";
    std::filesystem::remove_all(folder);
    std::filesystem::create_directories(folder);
    Folder out(folder);
    for (auto& [name, text] : scenes) out.writeText(name + ".yaml", text);
    return {.game = Folder(folder, true)};
}
} // namespace

TEST_CASE("a scene builds on another, changes its nodes and refers to them") {
    Program program({.files = filesWith({{"Lantern", R"(
class: Lantern
groups: [light]
flame: Holder/Flame
children:
  Holder:
    class: Node2D
    children:
      Flame: { class: Node2D, position: [3, -4], tint: "#ff0000" }
)"},
                                         {"Big", R"(
scene: Lantern
glow: 2
groups: [big]
children:
  Holder: { children: { Flame: { rotation: 1 } } }
  Ring: { scene: Lantern, name: Second }
)"}})});
    auto big = makeScene<Lantern>("Big");
    REQUIRE(big);
    CHECK(big->name() == "Big");
    CHECK(big->glow == 2);
    CHECK(big->groups() == std::vector<std::string>{"light", "big"});
    // Holder comes from Lantern and Ring from Big: onBuilt must run after both scenes have added
    // their children.
    CHECK(big->childrenWhenBuilt == 2);
    REQUIRE(big->flame);
    CHECK(big->flame->position() == Vec2(3, -4));
    // Only the rotation is set in Big. Position and tint still come from Lantern, so a change to a
    // node keeps its other fields.
    CHECK(big->flame->rotation() == 1);
    CHECK(big->flame->tint() == Colour(1, 0, 0));
    CHECK(big->flame->sceneRoot() == big);

    big->glow = 5;
    // The copy takes the present value 5, not the 2 of the scene, and its reference must lead to
    // its own flame.
    auto copy = as<Lantern>(copyOf(big));
    CHECK(copy->glow == 5);
    CHECK(copy->flame);
    CHECK(copy->flame != big->flame);
    CHECK(copy->flame->sceneRoot() == copy);
    CHECK(copy->flame->position() == Vec2(3, -4));
}

TEST_CASE("an error in a scene is reported with its file and line") {
    Program program({.files = filesWith({{"Faulty", R"(class: Lantern
glow: much
shine: 3
flame: Nowhere
children:
  Other: { class: Lamp }
  Third: { scene: Missing }
)"}})});
    std::vector<std::string> lines;
    program.log.listen([&](Log::Level, std::string_view line) { lines.emplace_back(line); }, true);
    // One load must report all five faults, so none of them may stop the reading.
    makeScene("Faulty");
    CHECK(makeScene("Missing") == nullptr);
    for (auto start : {"Faulty.yaml:2: ", "Faulty.yaml:3: ", "Faulty.yaml:4: ", "Faulty.yaml:6: ",
                       "Faulty.yaml:7: ", "there is no scene Missing"})
        CHECK_MESSAGE(std::ranges::any_of(lines, [&](auto& line) { return line.starts_with(start); }), start);
}

TEST_CASE("every scene of the project loads") {
    Game game;
    // The services are made before any scene of the project is built.
    makeServices(game);
    for (auto folder : {"content", "stages", "systems", "gui", "game", "tool", "sandbox"})
        for (auto& path : scenesIn(folder)) {
            Node* made = makeScene(path);
            CHECK_MESSAGE(made, path);
            if (made) made->free();
        }
}
