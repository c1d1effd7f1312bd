/*
 * Draws a scene of texts and compares it with a stored reference picture.
 */
#include "tests/render/Pictures.h"
#include "engine/scene/Scene.h"

TEST_CASE("text in all directions looks like the reference picture") {
    Drawing game({480, 320});
    game.root()->add(makeScene("tests/ui/texts"));
    CHECK(looksLike(game.picture(), "texts"));
}
