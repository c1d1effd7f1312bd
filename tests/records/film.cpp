// The film that shows how a mine was dug.
#include "content/gamemode/summary/MiningSummary.h"
#include "engine/render/Layer.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Picture.h"
#include "engine/ui/Toggle.h"
#include "game/Level.h"
#include "tests/records/Start.h"
#include <gif_lib.h>

namespace {
MapData mineOf(int width, int height) {
    MapData mine;
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) {
            Vec2i cell(x, y);
            mine.setBiomev(cell, 0), mine.setHardnessv(cell, 1);
            mine.setResourcev(cell, x == 3 ? TILE_IRON : TILE_DIRT_START);
        }
    return mine;
}
struct Frame {
    Recti area;
    int hundredths;
    bool operator==(const Frame&) const = default;
};
// Decodes a film from memory with giflib and returns the place and delay of each frame; `size`
// receives the size of the whole picture.
std::vector<Frame> framesOf(const Bytes& film, Vec2i& size) {
    struct Reader {
        const Bytes& bytes;
        size_t at = 0;
    } reader{film};
    // giflib passes the Reader along in UserData. The lambda captures nothing, since it must turn
    // into a plain function pointer. Near the end it copies only the bytes that are left, so a
    // cut-off film can't make it read past the buffer.
    auto read = [](GifFileType* file, GifByteType* into, int count) {
        auto& reader = *static_cast<Reader*>(file->UserData);
        size_t some = std::min(size_t(count), reader.bytes.size() - reader.at);
        std::copy_n(reader.bytes.begin() + long(reader.at), some, into);
        reader.at += some;
        return int(some);
    };
    GifFileType* file = DGifOpen(&reader, read, nullptr);
    REQUIRE(file);
    REQUIRE(DGifSlurp(file) == GIF_OK);
    size = {file->SWidth, file->SHeight};
    std::vector<Frame> frames;
    for (int i = 0; i < file->ImageCount; ++i) {
        GraphicsControlBlock look;
        DGifSavedExtensionToGCB(file, i, &look);
        auto& place = file->SavedImages[i].ImageDesc;
        frames.push_back({{place.Left, place.Top, place.Width, place.Height}, look.DelayTime});
    }
    DGifCloseFile(file, nullptr);
    return frames;
}
MiningFilm filmOf(const MapData& mine) {
    MiningFilm film;
    for (int i = 0; i <= MiningFilm::Transparent; ++i)
        film.colours.push_back(Colour::fromBytes(i * 20, i, 0));
    film.mine = mine;
    film.surface = Image(5, 8), film.frame = Image(96, 96), film.caption = Image(900, 20);
    // Each of the 900 pixels gets a colour of its own, more than the 256 that a GIF palette can
    // hold, so the film has to reduce them.
    for (int x = 0; x < 900; ++x) film.caption.setPixel(x, 3, Colour::fromBytes(x % 256, x / 4, 99));
    return film;
}
} // namespace

TEST_CASE("each burst of digging becomes a frame of the film, and the last frame is shown longest") {
    auto film = filmOf(mineOf(30, 25));
    // The events at 10, 11 and 12.9 dig cells 0, 1 and 2 (2.9 is cut down) and share a frame.
    // Those at 13.5 and 20 dig cells 3 and 10 and share the next.
    for (double time : {10.0, 11.0, 12.9, 13.5, 20.0}) film.events.push_back({time, Vec2(time - 10, 2)});
    film.events.push_back({12, {1e9, 2}}); // an impossible cell, as a broken peer might send
    std::atomic<double> progress = 0;
    std::atomic<bool> aborted = false;
    Vec2i size;
    auto frames = framesOf(film.make(progress, aborted), size);
    // A cell is 8 pixels wide, so 30 cells and a border of 32 on both sides make 304. The height
    // is 25 rows of mine and 8 above them, the caption's 20 pixels and the border: 348.
    CHECK(size == Vec2i(30 * 8 + 64, 33 * 8 + 20 + 64));
    // After the first, a frame covers just the rectangle around its burst: cells 3 to 10 are 8 * 8
    // = 64 pixels wide and start at 32 + 3 * 8 = 56.
    CHECK(frames == std::vector<Frame>{{{{}, size}, 100},
                                       {{32, 32 + 80, 3 * 8, 8}, 5},
                                       {{32 + 24, 32 + 80, 8 * 8, 8}, 300}});
    CHECK(film.colours.size() <= 256);
    aborted = true;
    CHECK(film.make(progress, aborted).empty());
}

TEST_CASE("the mining summary shows the dug mine, saves it as a film, and leaves no half-written file") {
    TemporaryFolder folder;
    Start game(Folder(folder.path));
    Level->teams = {"team1"};
    Recorder->startRecording();
    Recorder->initialMapData = Recorder->finalMapData = mineOf(100, 60);
    // Digs row by row, 100 cells each: event 250 is cell (50, 2) at second 125. The last event is
    // in row 29, so cell (50, 50) stays earth while (0, 0) is dug first.
    for (int i = 0; i < 3000; ++i) Recorder->tileEvents.push_back({i * 0.5, Vec2(i % 100, i / 100)});
    auto open = [&] {
        return game.root()
            ->add(make<Layer>())
            ->add(makeScene<MiningSummary>("content/gamemode/summary/MiningSummary"));
    };
    auto summary = open();
    game.seconds(0.05);
    auto map = summary->descendant<Picture>("MapData");
    CHECK(map->zoom() == 7);
    auto colourAt = [&](int x, int y) {
        return map->picture()->image().pixel(x, y + MiningFilm::HEADER_DRAW_OFFSET);
    };
    Colour earth = colourAt(50, 50), first = colourAt(0, 0);
    summary->setMapToFinal();
    Colour dug = colourAt(0, 0);
    CHECK(dug != first);
    CHECK(colourAt(50, 50) == earth);
    summary->setMapToInitial();
    CHECK(colourAt(0, 0) == first);
    game.seconds(0.2);
    CHECK(colourAt(0, 0) == dug);

    std::string path = folder.path + "/run.gif";
    auto save = summary->descendant<Button>("ButtonSave");
    // Steps the game until the save button is back, which marks the end of a save, whether it
    // worked or not. The sleep gives the work real time: 3000 rounds of 5 ms are at least 15
    // seconds before the test gives up.
    auto finish = [&] {
        for (int i = 0; i < 3000 && !save->isVisible(); ++i) game.steps(1), usleep(5000);
        REQUIRE(save->isVisible());
    };
    summary->save(folder.path + "/missing/run.gif");
    CHECK_FALSE(save->isVisible());
    finish();
    CHECK_FALSE(summary->descendant<Button>("ShowImagesButton")->isVisible());
    summary->save(path);
    finish();
    CHECK(summary->descendant<Button>("ShowImagesButton")->isVisible());
    Vec2i size;
    CHECK(framesOf(*Folder(folder.path).readBytes("run.gif"), size).size() > 400);

    auto second = open();
    second->save(folder.path + "/half.gif");
    game.seconds(0.2);
    // The file is looked for right after this call, so freeing the summary must have ended the
    // save and removed the file by the time it returns.
    second->freeNow();
    CHECK_FALSE(Folder(folder.path).exists("half.gif"));
}
