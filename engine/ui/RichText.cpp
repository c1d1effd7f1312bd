#include "engine/ui/RichText.h"
#include "engine/core/Text.h"

REGISTER(RichText, c) {}

std::vector<TextSpan> RichText::spans() const {
    TextSpan usual = Super::spans().front();
    std::string text = std::exchange(usual.text, "");
    std::vector<TextSpan> made;
    std::vector<std::optional<Colour>> colours{usual.colour}; // the innermost is last
    auto write = [&](std::string_view part) {
        if (part.empty()) return;
        made.push_back(usual);
        made.back().text = part;
        made.back().colour = colours.back();
    };
    size_t done = 0;
    for (size_t open = text.find('['); open != text.npos; open = text.find('[', open + 1)) {
        size_t close = text.find(']', open);
        if (close == text.npos) break;
        std::string_view mark = std::string_view(text).substr(open + 1, close - open - 1);
        std::string_view name = mark.substr(0, mark.find('=')),
                         value = mark.substr(std::min(mark.size(), name.size() + 1));
        auto upToHere = [&] { write(std::string_view(text).substr(done, open - done)); };
        if (name == "color") {
            upToHere();
            colours.push_back(Colour::fromHex(value));
        } else if (name == "/color" && colours.size() > 1) {
            upToHere();
            colours.pop_back();
        } else if (name == "img") {
            size_t end = text.find("[/img]", close);
            if (end == text.npos) break;
            upToHere();
            made.push_back(usual);
            std::string path = text.substr(close + 1, end - close - 1);
            if (path.ends_with(".png")) path.resize(path.size() - 4);
            auto& picture = made.back().picture = Texture::load(path);
            double height = wholeOf(value).value_or(int64_t(usual.settings ? usual.settings->size() : 24));
            Vec2 size(picture->size());
            made.back().pictureSize = size.y > 0 ? size * (height / size.y) : Vec2();
            close = end + 5;
        } else
            continue; // not one of ours
        done = close + 1;
        open = close;
    }
    write(std::string_view(text).substr(done));
    if (made.empty()) made.push_back(usual);
    return made;
}
