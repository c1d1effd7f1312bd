/*
 * Fills printf-like patterns and named placeholders, cuts and joins texts, rebuilds names from
 * their words and converts between UTF-8, code points and numbers. A pattern runs through
 * formattedWith, which has a Place parse each placeholder and then write the next value with it.
 * UTF-8 is decoded in one place, takeCharacter, so counting, cutting and converting agree on what
 * one character is. The one thing kept between calls is the locale in isLetter.
 */
#include "engine/core/Text.h"
#include "engine/core/TextForm.h"
#include <algorithm>
#include <charconv>
#include <cmath>
#include <cwctype>
#include <locale.h>

namespace {

bool isDigit(char c) { return c >= '0' && c <= '9'; }
bool isLower(char c) { return c >= 'a' && c <= 'z'; }
bool isUpper(char c) { return c >= 'A' && c <= 'Z'; }
char lower(char c) { return isUpper(c) ? char(c + 32) : c; }
char upper(char c) { return isLower(c) ? char(c - 32) : c; }

// ---- patterns, such as "%s: %5.1f" ----

struct Place {
    bool left = false, zeros = false;
    char plus = 0; // the sign to write before numbers that aren't negative
    // -1 means that the pattern gave no precision: reals then use 6 and texts aren't cut.
    int width = 0, digits = -1;
    char kind = 0;

    // Reads a placeholder without its '%'. Returns its length, or 0 if it isn't valid.
    size_t read(std::string_view text) {
        size_t at = 0;
        auto next = [&] { return at < text.size() ? text[at] : '\0'; };
        auto number = [&] {
            int all = 0;
            // The cap keeps `all` from overflowing and bounds the length of a real: 309 digits, a
            // point and 200 decimals fit the 600 bytes in write. "%999d" goes 9, 99, 200.
            for (; isDigit(next()); ++at) all = std::min(all * 10 + next() - '0', 200);
            return all;
        };
        for (;; ++at) {
            if (next() == '-')
                left = true;
            else if (next() == '0')
                zeros = true;
            else if (next() == '+' || next() == ' ')
                plus = next();
            else
                break;
        }
        width = number();
        if (next() == '.') ++at, digits = number();
        kind = next();
        return kind && std::string_view("%diuxXfFeEgGsc").find(kind) != std::string_view::npos ? at + 1 : 0;
    }

    std::string padded(std::string sign, const std::string& body, bool number) const {
        // The width counts characters, not bytes. The sizes are unsigned, so they are subtracted
        // only where the result can't fall below zero.
        size_t have = sign.size() + lengthOf(body), missing = size_t(width) > have ? size_t(width) - have : 0;
        if (left) return sign + body + std::string(missing, ' ');
        // Zeros go between sign and digits: "%05d" with -42 has 3 characters, misses 2 and gives
        // "-0042". The '-' flag is tested first and wins over '0'.
        if (zeros && number) return sign + std::string(missing, '0') + body;
        return std::string(missing, ' ') + sign + body;
    }

    std::string write(const Value& value) const {
        if (kind == 's' || kind == 'c' || value.isText()) {
            std::string text = kind == 'c' && value.isNumber()
                                   ? textOf(std::u32string(1, char32_t(value.whole())))
                                   : toPlain(value);
            return padded("", digits >= 0 ? firstOf(text, size_t(digits)) : text, false);
        }
        char body[600]; // the largest real has 309 digits before the point
        char* end = body;
        bool negative = false, finite = true;
        if (kind == 'x' || kind == 'X')
            end = std::to_chars(body, std::end(body), uint64_t(value.whole()), 16).ptr;
        else if (kind == 'd' || kind == 'i' || kind == 'u') {
            negative = value.whole() < 0;
            // Negating as unsigned also works for -2^63, whose size doesn't fit a signed number.
            uint64_t size = negative ? 0 - uint64_t(value.whole()) : uint64_t(value.whole());
            end = std::to_chars(body, std::end(body), size).ptr;
        } else {
            auto way = lower(kind) == 'f'   ? std::chars_format::fixed
                       : lower(kind) == 'e' ? std::chars_format::scientific
                                            : std::chars_format::general;
            negative = std::signbit(value.real());
            finite = std::isfinite(value.real());
            end = std::to_chars(body, std::end(body), std::fabs(value.real()), way, digits < 0 ? 6 : digits)
                      .ptr;
        }
        std::string sign = negative ? "-" : plus ? std::string(1, plus) : "";
        std::string text(body, end);
        // `finite` keeps "inf" and "nan" from being filled up with zeros.
        return padded(sign, isUpper(kind) ? upperCase(text) : text, finite);
    }
};

// ---- words of a name ----

std::vector<std::string> words(std::string_view name, bool apartFromDigits) {
    std::vector<std::string> all(1);
    for (size_t i = 0; i < name.size(); ++i) {
        char c = name[i], before = i ? name[i - 1] : '\0', after = i + 1 < name.size() ? name[i + 1] : '\0';
        bool blank = c == '_' || c == ' ';
        // An upper-case letter begins a word after a lower-case letter or a digit, or as the last
        // of several capitals before a lower-case letter: "HTTPServer" gives "http" and "server".
        bool begins =
            (isUpper(c) && (isLower(before) || isDigit(before) || (isUpper(before) && isLower(after)))) ||
            (apartFromDigits && isDigit(c) && !isDigit(before));
        // Only the last word can be empty, so leading or repeated blanks add none. The check after
        // the loop drops the empty word that a trailing blank or an empty name leaves; capitalised
        // relies on this when it uses word[0].
        if ((blank || begins) && !all.back().empty()) all.emplace_back();
        if (!blank) all.back() += lower(c);
    }
    if (all.back().empty()) all.pop_back();
    return all;
}

// Removes the first character from `text` and returns it.
char32_t takeCharacter(std::string_view& text) {
    // `text` mustn't be empty, as at least one byte is removed below. Reads past the end give 0,
    // which can't continue a character, so one that is cut off counts as invalid.
    auto byte = [&](size_t i) { return i < text.size() ? uint8_t(text[i]) : 0; };
    uint8_t first = byte(0);
    size_t length = first < 0x80                    ? 1
                    : first >= 0xc2 && first < 0xe0 ? 2
                    : first >= 0xe0 && first < 0xf0 ? 3
                                                    : 4;
    // The shifted mask leaves the payload of the first byte: 5, 4 or 3 bits for 2, 3 or 4 bytes.
    // "é" is c3 a9: 0xc3 gives 3, then 3 << 6 | 0x29 is 0xe9.
    char32_t c = length == 1 ? first : first & (0x7f >> length);
    bool valid = first < 0x80 || (first >= 0xc2 && first < 0xf5);
    for (size_t i = 1; i < length; ++i) {
        valid = valid && (byte(i) & 0xc0) == 0x80;
        c = c << 6 | (byte(i) & 0x3f);
    }
    // A character is invalid if it was written with too many bytes, is half of a surrogate pair, or lies
    // above the last code point.
    if ((length == 3 && c < 0x800) || (length == 4 && (c < 0x10000 || c > 0x10ffff)) ||
        (c >= 0xd800 && c < 0xe000))
        valid = false;
    // Of an invalid character only one byte goes, so that reading can resume at the next valid
    // one. Something is always removed, so the callers' loops end.
    text.remove_prefix(valid ? length : 1);
    return valid ? c : 0xfffd;
}

} // namespace

std::string formattedWith(std::string_view pattern, const List& values) {
    std::string out;
    size_t used = 0;
    while (!pattern.empty()) {
        size_t mark = std::min(pattern.find('%'), pattern.size());
        out += pattern.substr(0, mark);
        pattern.remove_prefix(mark);
        if (pattern.empty()) break;
        Place place;
        size_t length = place.read(pattern.substr(1));
        // "%%" uses up no value. An invalid placeholder has length 0, so just its '%' is written
        // and reading goes on behind it: "50% off" stays as it is. Values left over are ignored.
        if (place.kind == '%' && length)
            out += '%';
        else if (length && used < values.size())
            out += place.write(values[used++]);
        else
            out += pattern.substr(0, length + 1);
        pattern.remove_prefix(length + 1);
    }
    return out;
}

std::string filled(std::string_view pattern, const Dict& places) {
    return replacedBetween(pattern, "{", "}", [&](std::string_view name) {
        auto value = places.find(name);
        return value ? toPlain(*value) : "{" + std::string(name) + "}";
    });
}

std::vector<std::string> split(std::string_view text, std::string_view separator, bool keepEmpty) {
    std::vector<std::string> pieces;
    for (bool more = true; more;) {
        size_t end = separator.empty() ? text.npos : text.find(separator);
        more = end != text.npos;
        // What follows the last separator is a piece too: "a," gives "a" and "". With an empty
        // separator the whole text is one piece.
        if (auto piece = text.substr(0, end); keepEmpty || !piece.empty()) pieces.emplace_back(piece);
        if (more) text.remove_prefix(end + separator.size());
    }
    return pieces;
}
std::string joined(const std::vector<std::string>& parts, std::string_view separator) {
    std::string all;
    for (auto& part : parts) {
        if (&part != &parts.front()) all += separator;
        all += part;
    }
    return all;
}
std::string trimmed(std::string_view text) {
    // The cast matters where char is signed: UTF-8 bytes from 0x80 up would be negative there and
    // count as blank.
    auto isBlank = [](char c) { return uint8_t(c) <= ' '; };
    while (!text.empty() && isBlank(text.front())) text.remove_prefix(1);
    while (!text.empty() && isBlank(text.back())) text.remove_suffix(1);
    return std::string(text);
}
std::string replaced(std::string_view text, std::string_view what, std::string_view with) {
    return what.empty() ? std::string(text) : joined(split(text, what), with);
}
std::string lowerCase(std::string_view text) {
    std::string all(text);
    for (char& c : all) c = lower(c);
    return all;
}
std::string upperCase(std::string_view text) {
    std::string all(text);
    for (char& c : all) c = upper(c);
    return all;
}

std::string replacedBetween(std::string_view text, std::string_view open, std::string_view close,
                            const std::function<std::string(std::string_view)>& with, Match match) {
    std::string out;
    while (true) {
        size_t from = text.find(open), inside = from + open.size();
        size_t to = from == text.npos          ? text.npos
                    : match == Match::Shortest ? text.find(close, inside)
                                               : text.rfind(close);
        // Without a complete pair the rest is kept as it stands. rfind can also return a closing
        // mark before the opening one, or the opening mark itself if both marks are the same; `to
        // < inside` catches both.
        if (to == text.npos || to < inside) return out.append(text);
        out.append(text.substr(0, from)).append(with(text.substr(inside, to - inside)));
        text.remove_prefix(to + close.size());
    }
}

int64_t digitsOf(std::string_view text) {
    int64_t number = 0;
    for (char c : text)
        if (isDigit(c) &&
            (__builtin_mul_overflow(number, 10, &number) || __builtin_add_overflow(number, c - '0', &number)))
            return INT64_MAX;
    return number;
}
std::optional<int64_t> wholeOf(std::string_view text) {
    if (text.starts_with('+') && text.size() > 1 && isDigit(text[1])) text.remove_prefix(1);
    int64_t number = 0;
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    // Text left over, as in "3.5" or "12 ", is refused like an empty text or a number beyond 64
    // bits.
    if (error != std::errc() || end != text.data() + text.size()) return {};
    return number;
}
std::string decimal(double number) {
    char text[40];
    double size = std::fabs(number);
    // Fixed notation is kept to sizes where it stays short and fits `text`: 0.00001 is written
    // out, 1e17 becomes "1e+17". NaN fails these comparisons and takes the other path.
    bool plain = size == 0 || (size >= 1e-5 && size < 1e17);
    auto end = plain ? std::to_chars(text, std::end(text), number, std::chars_format::fixed).ptr
                     : std::to_chars(text, std::end(text), number).ptr;
    return {text, end};
}

std::string capitalised(std::string_view id) {
    auto all = words(id, true);
    for (auto& word : all) word[0] = upper(word[0]);
    return joined(all, " ");
}
std::string upperCamel(std::string_view id) { return replaced(capitalised(id), " ", ""); }
std::string snakeCase(std::string_view name) { return joined(words(name, false), "_"); }

std::string quoted(std::string_view text) {
    std::string out = "\"";
    for (char c : text) {
        if (c == '"' || c == '\\')
            (out += '\\') += c;
        else if (c == '\n')
            out += "\\n";
        else if (c == '\t')
            out += "\\t";
        else if (uint8_t(c) < ' ')
            out += formatted("\\u%04x", c);
        else
            out += c;
    }
    return out += '"';
}

std::u32string characters(std::string_view text) {
    std::u32string all;
    while (!text.empty()) all += takeCharacter(text);
    return all;
}
std::string textOf(std::u32string_view characters) {
    std::string text;
    for (char32_t c : characters) {
        if (c > 0x10ffff || (c >= 0xd800 && c < 0xe000)) c = 0xfffd;
        int more = c < 0x80 ? 0 : c < 0x800 ? 1 : c < 0x10000 ? 2 : 3;
        // `more` is the number of bytes that follow. The shifted 0xf00 gives the leading marks c0,
        // e0 or f0. U+20AC has more = 2: e0 | 2 is e2, then come 82 and ac.
        text += char(more == 0 ? c : (0xf00 >> (more + 1) & 0xff) | c >> (6 * more));
        while (more--) text += char(0x80 | (c >> (6 * more) & 0x3f));
    }
    return text;
}
size_t lengthOf(std::string_view text) {
    size_t count = 0;
    for (; !text.empty(); ++count) takeCharacter(text);
    return count;
}
std::string firstOf(std::string_view text, size_t most) {
    // The kept length is what decoding used up, so the cut falls between characters, and invalid
    // bytes in the kept part stay unchanged.
    std::string_view rest = text;
    while (most-- && !rest.empty()) takeCharacter(rest);
    return std::string(text.substr(0, text.size() - rest.size()));
}
bool isLetter(char32_t character) {
    // Made on the first call and kept. Naming the locale makes the result independent of the one
    // the program has set.
    static const locale_t ANY = newlocale(LC_CTYPE_MASK, "C.UTF-8", nullptr);
    return iswalpha_l(wint_t(character), ANY);
}
