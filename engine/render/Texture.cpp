/*
 * Provides textures from PNG files or from images made in the program. `load` reads just the size,
 * and `pixelsOf` decodes the file when the pixels are needed. Both `update` methods change the
 * pixels, note the changed area in `stale` and give up the texture's `seat`.
 */
#include "engine/render/Texture.h"
#include "engine/render/Pixels.h"
#include "engine/render/Shelf.h"

static std::optional<Bytes> readPng(std::string_view path) {
    auto& files = Program::current->settings.files;
    std::string name = std::string(path) + ".png";
    auto png = files.made.readBytes("art/" + name);
    return png ? png : files.game.readBytes(name);
}
static void logDamaged(std::string_view path) {
    Program::current->log.error(std::string(path) + ".png is no picture");
}

Image pixelsOf(const Texture& texture) {
    Vec2i size = texture.size();
    // Pixels already held go first; without a size or a path there is no file to read, and the
    // image held is returned as it is.
    if (!texture.image().empty() || size == Vec2i() || texture.path().empty()) return texture.image();
    auto png = readPng(texture.path());
    auto image = png ? Image::fromPng(*png) : std::nullopt;
    if (image && image->size() == size) return *std::move(image);
    logDamaged(texture.path());
    return Image(size.x, size.y); // as large as `Texture::load` has promised
}

Shared<Texture> Texture::load(std::string_view path) {
    return Shelf<Texture>::take(path, [path] {
        Texture texture;
        texture.from = path;
        texture.still = true;
        auto png = readPng(path);
        if (!png)
            Program::current->log.error("there is no picture " + texture.from + ".png");
        else if (auto size = sizeOfPng(*png))
            texture.extent = *size;
        else
            logDamaged(path);
        return texture;
    });
}

bool Texture::exists(std::string_view path) {
    auto& files = Program::current->settings.files;
    std::string name = std::string(path) + ".png";
    return files.made.exists("art/" + name) || files.game.exists(name);
}

Shared<Texture> Texture::of(Image image) {
    Texture texture;
    texture.update(std::move(image));
    return texture;
}

void Texture::update(Image image) {
    source = std::move(image);
    extent = source.size();
    stale = {{}, extent};
    still = false, seat = nullptr;
}

void Texture::update(const Image& part, Vec2i at) {
    // A texture from a file may hold no pixels yet. They have to be there before the part is
    // copied in, and before `still` is cleared.
    if (still) source = pixelsOf(*this);
    source.copyFrom(part, {{}, part.size()}, at);
    // A part that reaches over the edge marks just what lies within the texture.
    Recti changed = Recti(at, part.size()).intersection({{}, extent});
    stale = stale.empty() ? changed : stale.merged(changed);
    still = false, seat = nullptr;
}
