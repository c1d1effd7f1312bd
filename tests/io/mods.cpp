// The game reads the whole folder of mods at each start, also those that are off. It must start with any
// content, and list it.
#include "systems/modding/Mods.h"
#include "engine/render/Image.h"
#include "tests/io/temporary.h"
#include <functional>
#include <sys/stat.h>

TEST_CASE("no content of the mods folder keeps the game from starting, and broken mods are named") {
    // Each line names the one before twice, so a0 holds 2 items, a1 holds 4 and a59 holds 2^60,
    // all from less than 2 kB of text.
    std::string doubles = "a0: &a0 [x, x]\n";
    for (int i = 1; i < 60; ++i) {
        std::string last = std::to_string(i - 1), own = std::to_string(i);
        doubles += "a" + own + ": &a" + own + " [*a" + last + ", *a" + last + "]\n";
    }
    // The length 24 is given because the text contains zeros. The header claims 0x4000 = 16384
    // pixels each way, at 4 bytes each, which makes 2^30 bytes.
    std::string picture = std::string("\x89PNG\r\n\x1a\n\0\0\0\rIHDR\0\0\x40\0\0\0\x40\0", 24) + "\x08\x06";
    Bytes damaged = Image(8, 8).toPng();
    damaged[damaged.size() / 2] ^= 1;
    const std::string manifest = R"({"id": "anna-bad"})", deep(1'000'000, '[');
    auto mod = [](const std::string& told, const char* file, const std::string& text) {
        // Copies the texts, since this function runs only later, in the loop over the cases. Of
        // `file` only the pointer is copied, so it must be a literal or live as long.
        return [=](const Folder& player) {
            player.makeFolder("mods/bad/content");
            player.writeText("mods/bad/manifest.json", told);
            player.writeText("mods/bad/" + std::string(file), text);
        };
    };
    struct {
        const char* what;
        std::function<void(const Folder&)> lay;
    } cases[] = {
        {"a scene that contains itself",
         mod(manifest, "content/a.yaml", "class: Node\nchildren: &all [*all]\n")},
        {"a scene that doubles 60 times", mod(manifest, "content/a.yaml", doubles)},
        {"an endlessly deep scene", mod(manifest, "content/a.yaml", deep)},
        {"an endlessly deep table", mod(manifest, "content/a.json", deep)},
        {"an endlessly deep manifest", mod(deep, "content/a.yaml", "class: Node")},
        {"a picture that would take a gigabyte", mod(manifest, "content/a.png", picture)},
        {"a damaged picture", mod(manifest, "content/a.png", std::string(damaged.begin(), damaged.end()))},
        {"an empty archive", [](const Folder& player) { player.writeText("mods/bad.zip", ""); }},
        {"a pipe", [](const Folder& player) { mkfifo(player.fullPath("mods/bad.zip").c_str(), 0644); }},
        {"a link to itself",
         [](const Folder& player) {
             // The folder then contains itself: mods/bad/bad/bad goes on without end for a reader
             // that follows links.
             std::filesystem::create_directory_symlink(player.fullPath("mods"), player.fullPath("mods/bad"));
         }},
    };
    for (auto& each : cases) {
        CAPTURE(std::string(each.what));
        // Each case gets a new folder, so that exactly one mod is found.
        TemporaryFolder folder;
        Folder player(folder.path);
        player.makeFolder("mods");
        each.lay(player);
        Mods mods(player);
        REQUIRE(mods.all.size() == 1);
        CHECK(mods.all[0].errors.size() == 1);
        // Only a manifest that could be read gives the id "anna-bad". Otherwise the name is that
        // of the folder or archive, without ".zip".
        CHECK(mods.all[0].name == (mods.all[0].id == "anna-bad" ? "anna-bad" : "bad"));
        // A mod with errors stays off even when it is switched on.
        mods.setActive(mods.all[0].id, true);
        CHECK(mods.active().empty());
    }
}
