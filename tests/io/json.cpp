/*
 * Turns values into JSON, settings and the engine's own text and byte forms, reads them back and
 * compares. JSON loses something on the way, such as the type of a key, and the expected values
 * spell out what remains. Broken text must yield no value, and a `TextFault` that names the line.
 */
#include "engine/io/Json.h"
#include "engine/core/ByteForm.h"
#include "engine/io/Settings.h"
#include <doctest/doctest.h>

TEST_CASE("JSON is written compact, sorted or indented, and keeps its order when read") {
    Value save = Dict{{"version", 4},
                      {"b", List{4294967295, 1.5, true, Value(), "é\n\xff"}},
                      {"a", Dict{{3, "three"}, {Vec2i(1, 2), Vec2i(3, 4)}}},
                      {"none", List()}};
    // The byte 0xff isn't valid UTF-8 and becomes U+FFFD, the bytes ef bf bd. Keys that aren't
    // text are written as text, since JSON allows no others.
    CHECK(toJson(save) == "{\"version\":4,\"b\":[4294967295,1.5,true,null,\"é\\n\xef\xbf\xbd\"],"
                          "\"a\":{\"3\":\"three\",\"(1, 2)\":\"(3, 4)\"},\"none\":[]}");
    // Sorting reaches nested dictionaries too. NaN, for which JSON has no number, becomes text.
    CHECK(toJson(Dict{{"b", Dict{{"d", 1}, {"c", NAN}}}, {"a", 1.0}}, JsonLook::Sorted) ==
          R"({"a":1.0,"b":{"c":"nan","d":1}})");
    CHECK(toJson(Dict{{"a", List{1, Dict()}}}, JsonLook::Indented) ==
          "{\n\t\"a\": [\n\t\t1,\n\t\t{}\n\t]\n}");

    for (auto look : {JsonLook::Compact, JsonLook::Indented}) {
        Value back = fromJson(toJson(save, look));
        CHECK(back.dict().keys() == List{"version", "b", "a", "none"});
        // Numbers come back as reals, even a whole 4.
        CHECK(back.dict().get("version").isReal());
        CHECK(back.dict().get("b").list()[0].whole() == 4294967295);
        CHECK(back.dict().get("a") == Dict{{"3", "three"}, {"(1, 2)", "(3, 4)"}});
    }
    CHECK(fromJson(R"(["\u00e9\ud83d\ude00\/", -1.5e3])") == List{"é\xF0\x9F\x98\x80/", -1500});
}

TEST_CASE("what is nested too deeply is cut off, and the rest can still be read") {
    List deep{1};
    // Each turn wraps the list so far, so the outermost list holds 299 and lies farthest from the
    // cut.
    for (int i = 0; i < 300; ++i) deep = List{Value(deep), i};
    CHECK(fromJson(toJson(deep)).list()[1] == 299);
    CHECK(fromText(toText(deep)).value_or(Value()).list()[1] == 299);
    CHECK(fromBytes(toBytes(deep)).list()[1] == 299);
}

TEST_CASE("a fault in JSON is told with its line") {
    struct Case {
        std::string text;
        int line;
    };
    for (auto& [text, line] : std::vector<Case>{{"", 1},
                                                {"{\"a\": 1,\n\"b\" 2}", 2},
                                                {"[1,\n2,\n]", 3},
                                                {"{1: 2}", 1},
                                                {"[(1, 2)]", 1},
                                                {"[nan]", 1},
                                                {"[1]\n\nx", 3},
                                                {"[\"\\ud800\\u0041\"]", 1},
                                                {"{\"a\": \"b", 1}}) {
        CAPTURE(text);
        TextFault fault;
        // `toJson` writes an empty value as null, so an empty result alone wouldn't prove a fault;
        // the code does.
        CHECK(fromJson(text, &fault).isNone());
        CHECK(fault.code != 0);
        CHECK(fault.line == line);
        CHECK_FALSE(fault.message.empty());
    }
}

TEST_CASE("settings keep their sections and lists, and may be typed by hand") {
    Dict bindings{{"move", Dict{{"left", List{"keyboard:A", "a=\"b\"", Value()}}, {"right", List()}}},
                  {"drill", Dict{{"dig", 2.5}}}};
    std::string text = toSettings(bindings);
    CHECK(text.starts_with("[move]\nleft=[\"keyboard:A\", \"a=\\\"b\\\"\", null]\n"));
    auto back = fromSettings(text);
    REQUIRE(back);
    CHECK(*back == bindings);
    // Compares the keys as lists, so that their order counts as well.
    CHECK(back->keys() == bindings.keys());

    // A key before the first section lands in the section "", and the second [a] adds to the first
    // instead of replacing it.
    auto typed = fromSettings("; by hand\r\nname = Kolv\r\n\r\n[a]\n x= 1 \n[b]\n[a]\ny=null");
    REQUIRE(typed);
    CHECK(*typed == Dict{{"", Dict{{"name", "Kolv"}}}, {"a", Dict{{"x", 1}, {"y", Value()}}}, {"b", Dict()}});
    TextFault fault;
    CHECK_FALSE(fromSettings("[a]\nx=1\nbroken", &fault));
    CHECK(fault.line == 3);
}
