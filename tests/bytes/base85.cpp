/*
 * Checks encoding and decoding against one table in both directions, and then two texts that
 * decode to nothing, of which only the second reports an error.
 */
#include "systems/network/Base85.h"
#include "tests/Game.h"

TEST_CASE("bytes become Base85 text and come back, and invalid text is reported") {
    Game game;
    struct Case {
        Bytes bytes;
        std::string text;
    };
    // A last group of n bytes gives n + 1 characters: "Man" gives the first four of the five that
    // "Man " gives.
    for (auto& [bytes, text] : std::vector<Case>{{{'M', 'a', 'n', ' '}, "9jqo^"},
                                                 {{'M', 'a', 'n'}, "9jqo"},
                                                 {{'x', 'y', 'z'}, "G^4T"},
                                                 {{255}, "rr"},
                                                 {{0, 0, 0, 0}, "!!!!!"},
                                                 {{255, 255, 255, 255, 1, 2}, "s8W-!!<N"},
                                                 {{}, ""}}) {
        CHECK(Base85::encode(bytes) == text);
        CHECK(Base85::decode(text) == bytes);
    }
    // One character is too short to hold a byte.
    CHECK(Base85::decode("a").empty());
    CHECK(game.errors.empty());
    CHECK(Base85::decode("ab c").empty());
    CHECK(game.takeErrors() == std::vector<std::string>{"Invalid base85 character:  "});
}
