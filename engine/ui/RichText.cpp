/*
 * Turns marked text into a flat list of spans in one pass. The last entry of `looks` is the style
 * in force. A known mark first writes out the text before it, then changes the style or adds a
 * picture.
 */
#include "engine/ui/RichText.h"
#include "engine/core/Text.h"

REGISTER(RichText, c) {}

namespace {
// The value after "name=" in a mark, up to the next blank.
std::string_view partOf(std::string_view mark, std::string_view name) {
    // For "wave amp=20 freq=6" and "amp" this gives "20"; a missing name gives an empty view.
    size_t at = mark.find(std::string(name) + "=");
    if (at == mark.npos) return {};
    mark.remove_prefix(at + name.size() + 1);
    return mark.substr(0, mark.find(' '));
}

TextSpan picture(TextSpan look, std::string path, std::string_view height) {
    if (path.ends_with(".png")) path.resize(path.size() - 4);
    look.picture = Texture::load(path);
    double letter = std::max(look.size, look.settings ? look.settings->size() : FontSettings().size());
    Vec2 size(look.picture->size());
    // The width follows the height: a 64x32 picture at height 16 becomes 32x16. The check avoids
    // dividing by zero.
    if (size.y > 0) look.pictureSize = size * (double(wholeOf(height).value_or(int64_t(letter))) / size.y);
    return look;
}
} // namespace

std::vector<TextSpan> RichText::spans() const {
    // `looks` begins with the label's own look. Each opening mark adds one, which its closing mark removes.
    std::vector<TextSpan> made, looks{Super::spans().front()};
    // Takes the text out of the base look, as picture spans copy a look and would carry the whole
    // text too.
    const std::string text = std::exchange(looks.front().text, "");
    size_t written = 0; // the text before this index is done
    auto writeUpTo = [&](size_t end) {
        if (end <= written) return;
        made.push_back(looks.back());
        made.back().text = text.substr(written, end - written);
    };
    for (size_t open = text.find('['); open != text.npos; open = text.find('[', open)) {
        size_t close = text.find(']', open);
        if (close == text.npos) break;
        std::string_view mark = std::string_view(text).substr(open + 1, close - open - 1);
        std::string_view name = mark.substr(0, mark.find_first_of("= "));
        size_t end = close + 1; // index after the whole mark
        if (name == "color" || name == "wave") {
            writeUpTo(open);
            looks.push_back(looks.back());
            if (name == "color") looks.back().colour = Colour::fromHex(partOf(mark, "color"));
            if (name == "wave") {
                looks.back().wave = double(digitsOf(partOf(mark, "amp"))) / 10;
                looks.back().waveSpeed = double(digitsOf(partOf(mark, "freq")));
            }
        } else if ((name == "/color" || name == "/wave") && looks.size() > 1) {
            // The base look is never removed: a closing mark with nothing open fails the size
            // check and stays visible as text.
            writeUpTo(open);
            looks.pop_back();
        } else if (size_t last = text.find("[/img]", close); name == "img" && last != text.npos) {
            writeUpTo(open);
            made.push_back(picture(looks.back(), text.substr(end, last - end), partOf(mark, "img")));
            end = last + std::string_view("[/img]").size();
        } else {
            // Steps over the bracket alone, so that in "[[wave]" the second bracket still begins a
            // mark.
            ++open; // an unknown mark: show it as text
            continue;
        }
        open = written = end;
    }
    writeUpTo(text.size());
    // The result has at least one span, even for an empty text.
    if (made.empty()) made.push_back(looks.front());
    return made;
}
