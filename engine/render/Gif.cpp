/*
 * Writes an animated GIF into memory with giflib. The constructor writes the header and an endless
 * loop, each `add` appends one picture, and `finish` closes the file and hands over the bytes.
 * After a failure `isWhole` stays false, so later pictures are skipped and the result is empty.
 */
#include "engine/render/Gif.h"
#include <algorithm>
#include <cmath>
#include <gif_lib.h>

GifWriter::GifWriter(Vec2i size, const std::vector<Colour>& colours, uint8_t clear) : clear(clear) {
    auto write = [](GifFileType* file, const GifByteType* bytes, int count) {
        auto& written = *static_cast<Bytes*>(file->UserData);
        written.insert(written.end(), bytes, bytes + count);
        return count;
    };
    // giflib keeps the address of `written` as UserData, so the member must stay in place while
    // the file is open.
    file = EGifOpen(&written, write, nullptr);
    auto table = GifMakeMapObject(256, nullptr);
    isWhole = file && table;
    if (isWhole) {
        for (size_t i = 0; i < std::min<size_t>(256, colours.size()); ++i) {
            auto byte = [](float part) {
                return GifByteType(std::lround(std::clamp(part, 0.0f, 1.0f) * 255));
            };
            table->Colors[i] = {byte(colours[i].r), byte(colours[i].g), byte(colours[i].b)};
        }
        // Must come before the screen description, which writes the version into the header.
        EGifSetGifVersion(file, true);
        const GifByteType forEver[] = {1, 0, 0};
        isWhole = EGifPutScreenDesc(file, size.x, size.y, 8, 0, table) == GIF_OK &&
                  EGifPutExtensionLeader(file, APPLICATION_EXT_FUNC_CODE) == GIF_OK &&
                  EGifPutExtensionBlock(file, 11, "NETSCAPE2.0") == GIF_OK &&
                  EGifPutExtensionBlock(file, sizeof forEver, forEver) == GIF_OK &&
                  EGifPutExtensionTrailer(file) == GIF_OK;
    }
    GifFreeMapObject(table);
}
GifWriter::~GifWriter() { finish(); }

void GifWriter::add(std::vector<uint8_t> pixels, const Recti& area, double seconds) {
    if (!isWhole) return;
    // Each picture stays beneath the next, so `area` need only contain what changes, and pixels of
    // `clear` let the old ones show. Delays count in hundredths: 0.04 seconds give 4.
    GraphicsControlBlock look{.DisposalMode = DISPOSE_DO_NOT,
                              .UserInputFlag = false,
                              .DelayTime = int(std::lround(seconds * 100)),
                              .TransparentColor = clear};
    GifByteType block[4];
    EGifGCBToExtension(&look, block);
    isWhole = EGifPutExtension(file, GRAPHICS_EXT_FUNC_CODE, sizeof block, block) == GIF_OK &&
              EGifPutImageDesc(file, area.position.x, area.position.y, area.size.x, area.size.y, false,
                               nullptr) == GIF_OK;
    for (int row = 0; isWhole && row < area.size.y; ++row)
        isWhole = EGifPutLine(file, pixels.data() + size_t(row) * size_t(area.size.x), area.size.x) == GIF_OK;
}

Bytes GifWriter::finish() {
    // Closing writes the end mark into `written`, so it comes before the bytes are moved out. The
    // exchange keeps the destructor from closing the file twice.
    if (file && EGifCloseFile(std::exchange(file, nullptr), nullptr) != GIF_OK) isWhole = false;
    return isWhole ? std::move(written) : Bytes();
}
