/*
 * Moves an extractor off its place while it attaches itself to a single tile of iron, and checks
 * that it still reaches its working phase.
 */
#include "content/gadgets/extractor/Extractor.h"
#include "tests/gadgets/Quarry.h"

TEST_CASE("an extractor that is pushed around the corner of its ore still gets to work") {
    using Phase = Extractor::Phase;
    Quarry seam(Quarry::field({{{-1, 12}, TILE_IRON}}), "extractor");
    auto extractor = seam.carried<Extractor>("extractor", {0, 12});
    seam.letGo(extractor);
    // Steps singly, so that the push lands right at the start of Attaching; patience bounds the
    // wait at 600 steps.
    for (int patience = 600; patience > 0 && extractor->phase != Phase::Attaching; --patience) seam.steps(1);
    REQUIRE(extractor->phase == Phase::Attaching);
    extractor->teleport(Quarry::at({-1, 12}) + Vec2(16.6, 19)); // as a lump does that falls on it
    for (int patience = 1800; patience > 0 && extractor->phase != Phase::Working; --patience) seam.steps(1);
    CHECK(extractor->phase == Phase::Working);
}
