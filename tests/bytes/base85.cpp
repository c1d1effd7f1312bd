#include "systems/network/Base85.h"
#include <doctest/doctest.h>

TEST_CASE("bytes as text and back") {
    Log log;
    std::string heard;
    log.listen([&](Log::Level, std::string_view line) { heard = line; }, true);
    struct Case {
        Bytes bytes;
        std::string text;
    };
    for (auto& [bytes, text] : std::vector<Case>{{{'M', 'a', 'n', ' '}, "9jqo^"},
                                                 {{'M', 'a', 'n'}, "9jqo"},
                                                 {{'x', 'y', 'z'}, "G^4T"},
                                                 {{255}, "rr"},
                                                 {{0, 0, 0, 0}, "!!!!!"},
                                                 {{255, 255, 255, 255, 1, 2}, "s8W-!!<N"},
                                                 {{}, ""}}) {
        CHECK(Base85::encode(bytes) == text);
        CHECK(Base85::decode(text, log) == bytes);
    }
    CHECK(Base85::decode("a", log).empty());
    CHECK(log.errors() == 0);
    CHECK(Base85::decode("ab c", log).empty());
    CHECK(heard == "Invalid base85 character:  ");
}
