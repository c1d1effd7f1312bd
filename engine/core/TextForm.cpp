/*
 * Writes values as text and reads such text, or JSON, back into values. Writing is one recursive
 * function that appends to a single string. Reading is a recursive descent: whole asks value for
 * one value, value picks a method by the next characters, and that method takes its part off the
 * front of `rest`, with lists and dictionaries calling value again. The first fault stays in the
 * Reader and ends the loops, and whole then returns an empty value.
 */
#include "engine/core/TextForm.h"
#include "engine/core/Text.h"
#include <algorithm>
#include <charconv>
#include <cmath>

namespace {

// ---- writing ----

std::string realText(auto real) {
    // These words contain an n, by which isReal knows them as reals when they are read again.
    if (std::isnan(real)) return "nan";
    if (std::isinf(real)) return real < 0 ? "-inf" : "inf";
    std::string text;
    if constexpr (std::is_same_v<decltype(real), float>) {
        char shortest[64]; // vectors have 32-bit numbers: as 64 bits, 0.1 would be written with many digits
        text.assign(shortest, std::to_chars(shortest, std::end(shortest), real).ptr);
    } else
        text = decimal(real);
    // The ".0" keeps the kind: 3.0 would otherwise be written "3" and read back as a whole number.
    // "1e+20" has its e and stays.
    return text.find_first_of(".e") == text.npos ? text + ".0" : text;
}

void write(std::string& out, const Value& value, int depth) {
    auto row = [&](char open, auto parts, char close) {
        out += open;
        bool first = true;
        for (auto& part : parts) {
            if (!first) out += ", ";
            first = false;
            if constexpr (requires { part.key; }) {
                write(out, part.key, depth + 1);
                out += ": ";
                write(out, part.value, depth + 1);
            } else
                write(out, part, depth + 1);
        }
        out += close;
    };
    // A list or dictionary at depth 100 is written as null, which ends the recursion of one that
    // contains itself. Simple values at that depth are still written, and the reader still accepts
    // them.
    switch (isTooDeep(value, depth) ? Value::Kind::None : value.kind()) {
    case Value::Kind::None: out += "null"; break;
    case Value::Kind::Bool: out += value ? "true" : "false"; break;
    case Value::Kind::Whole: out += std::to_string(value.whole()); break;
    case Value::Kind::Real: out += realText(value.real()); break;
    case Value::Kind::Text: out += quoted(value.text()); break;
    case Value::Kind::Vec2:
        out += "(" + realText(value.vec2().x) + ", " + realText(value.vec2().y) + ")";
        break;
    case Value::Kind::Vec2i: out += formatted("(%d, %d)", value.cell().x, value.cell().y); break;
    case Value::Kind::Colour: {
        Colour c = value.colour();
        out += "colour(" + realText(c.r) + ", " + realText(c.g) + ", " + realText(c.b) + ", " +
               realText(c.a) + ")";
        break;
    }
    case Value::Kind::List: row('[', value.list(), ']'); break;
    case Value::Kind::Dict: row('{', value.dict(), '}'); break;
    case Value::Kind::Bytes:
        out += "bytes(";
        for (uint8_t byte : value.bytes())
            (out += "0123456789abcdef"[byte >> 4]) += "0123456789abcdef"[byte & 15];
        out += ")";
        break;
    }
}

// ---- reading ----

class Reader {
public:
    Reader(std::string_view text, Grammar grammar) : all(text), rest(text), json(grammar == Grammar::Json) {}
    TextFault fault;

    Value whole() {
        Value read = value(0);
        blanks();
        if (!rest.empty()) fail(END, "nothing may follow the value");
        return fault.code ? Value() : read;
    }

private:
    enum Code { VALUE = 1, NUMBER, TEXT, MARK, KEY, LIMIT, END };

    // `all` stays whole while `rest` shrinks from the front. The difference in length is the
    // position, up to which fail counts the lines.
    std::string_view all, rest;
    bool json;
    size_t count = 0;

    Value fail(Code code, std::string message) {
        if (fault.code) return {}; // keep the first fault: later ones follow from it
        auto before = all.substr(0, all.size() - rest.size());
        fault = {code, 1 + int(std::count(before.begin(), before.end(), '\n')), std::move(message)};
        return {};
    }
    char blanks() { // skips blanks and returns the next character
        size_t skip = rest.find_first_not_of(" \t\r\n");
        rest.remove_prefix(std::min(skip, rest.size()));
        return rest.empty() ? '\0' : rest[0];
    }
    bool take(std::string_view wanted) {
        blanks();
        if (!rest.starts_with(wanted)) return false;
        rest.remove_prefix(wanted.size());
        return true;
    }
    bool expect(std::string_view mark) {
        // Does nothing after a fault, so callers can go on to the next mark without checking.
        if (fault.code) return false;
        if (!take(mark)) fail(MARK, std::string(mark) + " is missing");
        return !fault.code;
    }

    Value value(int depth) {
        // Keys of dictionaries count as values too. The depth limit bounds the recursion, the
        // count the memory.
        if (depth > DEEPEST_VALUE || ++count > MOST_VALUES) return fail(LIMIT, "too much inside one value");
        char next = blanks();
        if (next == '"') return text();
        if (next == '[') return list(depth);
        if (next == '{') return dict(depth);
        if (next == '(' && !json) return vector();
        if (word("true")) return true;
        if (word("false")) return false;
        if (word("null")) return {};
        if (!json && word("colour")) return colour();
        if (!json && word("bytes")) return bytes();
        return number();
    }
    bool word(std::string_view wanted) {
        // `after` is measured from the start of `rest`, so blanks must be skipped before the call,
        // as value does. A word counts only if a blank, a mark or the end follows: "trueish" isn't
        // true.
        auto after = rest.substr(std::min(wanted.size(), rest.size()));
        bool ends = after.empty() || std::string_view(" \t\r\n,:()[]{}").find(after[0]) != after.npos;
        return ends && take(wanted);
    }

    std::string_view numeral() {
        blanks();
        // Takes letters that no number has, so that "12abc" is one token and fails as a whole
        // instead of leaving "abc" behind.
        size_t end =
            rest.find_first_not_of("+-.0123456789abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ_");
        auto token = rest.substr(0, end);
        if (token.starts_with('+')) token.remove_prefix(1);
        return token;
    }
    template <class T> static bool parse(std::string_view token, T& number) {
        auto [end, error] = std::from_chars(token.data(), token.data() + token.size(), number);
        return error == std::errc() && end == token.data() + token.size();
    }
    bool takeHex(size_t digits, auto& number) {
        auto token = rest.substr(0, digits);
        auto [end, error] = std::from_chars(token.data(), token.data() + token.size(), number, 16);
        // With too few hex digits `rest` stays unchanged, which bytes needs to find its closing
        // mark.
        if (error != std::errc() || end != token.data() + digits) return false;
        rest.remove_prefix(digits);
        return true;
    }
    // Is a number written as a real: with a point or an exponent, or as inf or nan?
    bool isReal(std::string_view token) { return token.find_first_of(".eEn") != token.npos; }
    Value number() {
        auto token = numeral();
        int64_t whole = 0;
        double real = 0;
        // JSON numbers are read as reals and must be finite. In the other grammar the spelling
        // decides: "3" is whole, "3.0" real.
        if (!json && !isReal(token) ? !parse(token, whole)
                                    : !parse(token, real) || (json && !std::isfinite(real)))
            return fail(NUMBER, rest.empty() ? "a value is missing" : "no value begins like this");
        // Measured from the start of `rest`, as numeral may have dropped a plus sign: "+5" has a
        // token of 1 character but takes up 2.
        rest.remove_prefix(size_t(token.data() + token.size() - rest.data()));
        if (json || isReal(token)) return real;
        return whole;
    }
    template <class T> T part() {
        auto token = numeral();
        T number = 0;
        if (!parse(token, number)) fail(NUMBER, "a number is missing");
        rest.remove_prefix(size_t(token.data() + token.size() - rest.data()));
        return number;
    }

    Value vector() {
        expect("(");
        auto before = rest;
        // Looks ahead to the closing mark, because one real makes both parts real: in "(3, 4.5)"
        // the 3 must already be read as a float.
        bool reals = isReal(before.substr(0, before.find(')')));
        if (reals) {
            float x = part<float>(), y = expect(",") ? part<float>() : 0;
            return expect(")") ? Value(Vec2(x, y)) : Value();
        }
        int x = part<int>(), y = expect(",") ? part<int>() : 0;
        return expect(")") ? Value(Vec2i(x, y)) : Value();
    }
    Value colour() {
        float parts[4] = {};
        expect("(");
        for (int i = 0; i < 4 && !fault.code; ++i)
            if (i == 0 || expect(",")) parts[i] = part<float>();
        return expect(")") ? Value(Colour(parts[0], parts[1], parts[2], parts[3])) : Value();
    }
    Value bytes() {
        if (!expect("(")) return {};
        Bytes all;
        // takeHex skips no blanks and fails at the first pair that isn't hex. "0aff)" gives 0a and
        // ff, then expect finds the mark; a single digit left over is reported as a missing mark.
        for (uint8_t byte = 0; takeHex(2, byte);) all.push_back(byte);
        return expect(")") ? Value(all) : Value();
    }

    Value list(int depth) {
        List made;
        expect("[");
        // The loop below needs at least one value, so the empty list is dealt with first. For the
        // same reason a comma just before the closing mark is a fault.
        if (take("]")) return made;
        do made.push(value(depth + 1));
        while (!fault.code && take(","));
        return expect("]") ? Value(made) : Value();
    }
    Value dict(int depth) {
        Dict made;
        expect("{");
        if (take("}")) return made;
        do {
            if (json && blanks() != '"') return fail(KEY, "a key in quotes is missing");
            Value key = value(depth + 1);
            if (expect(":")) made.set(key, value(depth + 1));
        } while (!fault.code && take(","));
        return expect("}") ? Value(made) : Value();
    }

    Value text() {
        std::string made;
        rest.remove_prefix(1);
        while (true) {
            size_t plain = rest.find_first_of("\"\\");
            if (plain == rest.npos) return fail(TEXT, "a text has no end");
            made += rest.substr(0, plain);
            bool ends = rest[plain] == '"';
            rest.remove_prefix(plain + 1);
            if (ends) return made;
            if (!escape(made)) return fail(TEXT, "no character is written like this");
        }
    }
    bool escape(std::string& made) {
        // Both texts have the same order: 'n' is at 5 in NAMES and the line break at 5 in
        // MEANINGS.
        constexpr std::string_view NAMES = "\"\\/bfnrt", MEANINGS = "\"\\/\b\f\n\r\t";
        if (rest.empty()) return false;
        char name = rest[0];
        rest.remove_prefix(1);
        if (size_t at = NAMES.find(name); at != NAMES.npos) return made += MEANINGS[at], true;
        uint16_t code = 0, second = 0;
        if (name != 'u' || !takeHex(4, code)) return false;
        char32_t character = code;
        if (code >= 0xd800 && code < 0xdc00 && rest.starts_with("\\u")) { // a surrogate pair
            rest.remove_prefix(2);
            if (!takeHex(4, second) || second < 0xdc00 || second >= 0xe000) return false;
            // Each half carries 10 bits: d83d and de00 give 0x10000 + (0x3d << 10) + 0x200, which
            // is 0x1f600.
            character = 0x10000 + (char32_t(code - 0xd800) << 10) + (second - 0xdc00);
        }
        // Half a pair on its own arrives here unchanged, and textOf turns it into U+FFFD.
        made += textOf({&character, 1});
        return true;
    }
};

} // namespace

std::string toText(const Value& value) {
    std::string out;
    write(out, value, 0);
    return out;
}
// Only a text by itself loses its quotes; texts inside a list keep theirs.
std::string toPlain(const Value& value) { return value.isText() ? value.text() : toText(value); }

Value readLiteral(std::string_view text, Grammar grammar, TextFault& fault) {
    Reader reader(text, grammar);
    Value read = reader.whole();
    // Set on success too, so that no earlier fault remains. A none can come from "null" or from a
    // fault, and fault.code tells which.
    fault = reader.fault;
    return read;
}
std::optional<Value> fromText(std::string_view text) {
    TextFault fault;
    Value read = readLiteral(text, Grammar::Values, fault);
    if (read.isNone()) return {};
    return read;
}
