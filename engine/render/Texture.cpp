#include "engine/render/Texture.h"
#include "engine/render/Pixels.h"
#include "engine/render/Shelf.h"

static Image fromFile(std::string_view path) { // empty if there is none
    auto& files = Program::current->settings.files;
    std::string name = std::string(path) + ".png";
    auto png = files.made.readBytes("art/" + name);
    if (!png) png = files.game.readBytes(name);
    auto image = png ? Image::fromPng(*png) : std::nullopt;
    if (!image) Program::current->log.error(png ? name + " is no picture" : "there is no picture " + name);
    return image.value_or(Image());
}

Image pixelsOf(const Texture& texture) {
    bool isForgotten = texture.image().empty() && texture.size() != Vec2i() && !texture.path().empty();
    return isForgotten ? fromFile(texture.path()) : texture.image();
}

Shared<Texture> Texture::load(std::string_view path) {
    return Shelf<Texture>::take(path, [path] {
        Texture texture;
        texture.update(fromFile(path));
        texture.from = path;
        texture.still = true;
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
    source.copyFrom(part, {{}, part.size()}, at);
    Recti changed = Recti(at, part.size()).intersection({{}, extent});
    stale = stale.empty() ? changed : stale.merged(changed);
    still = false, seat = nullptr;
}
