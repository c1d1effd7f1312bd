// Shows pictures that aren't painted in index colours.
#pragma once
#include "engine/io/Files.h"
#include "engine/render/Texture.h"
#include "engine/ui/Picture.h"

inline std::optional<Image> readPicture(const Folder& folder, std::string_view path,
                                        FileError* error = nullptr) {
    auto png = folder.readBytes(path, error);
    return png ? Image::fromPng(*png) : std::nullopt;
}

// A picture whose colours the world's palette doesn't change.
inline Picture* inTrueColours(Image image, double zoom) {
    auto picture = make<Picture>();
    picture->join("unstyled");
    picture->setPicture(Texture::of(std::move(image)));
    picture->setZoom(zoom);
    return picture;
}
