// All mods that lie in the player's folder are read at each start, also those that are off.
#include "systems/modding/Mods.h"
#include "tests/io/temporary.h"

TEST_CASE_FIXTURE(TemporaryFolder,
                  "a scene that contains itself is a damaged one, and one that doubles 60 times too") {
    std::string doubles = "a0: &a0 [x, x]\n";
    for (int i = 1; i < 60; ++i) {
        std::string last = std::to_string(i - 1), own = std::to_string(i);
        doubles += "a" + own + ": &a" + own + " [*a" + last + ", *a" + last + "]\n";
    }
    for (auto& text : {std::string("class: Node\nchildren: &all [*all]\n"), doubles}) {
        Folder player(path);
        player.makeFolder("mods/bad/content");
        player.writeText("mods/bad/manifest.json", R"({"id": "anna-bad"})");
        player.writeText("mods/bad/content/loop.yaml", text);
        Mods mods(player); // SIGSEGV; the second one takes all memory
        REQUIRE(mods.all.size() == 1);
        CHECK(mods.all[0].errors.size() == 1);
    }
}
