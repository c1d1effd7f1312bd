/*
 * Checks the two readers behind the look tool: one turns command line arguments into an order, the
 * other turns a text of timed key presses into a list of deeds. Both give an empty result for
 * wrong input and take a string for the fault.
 */
#include "tool/look/Look.h"
#include <doctest/doctest.h>

TEST_CASE("./look reads its arguments, and refuses wrong ones") {
    std::string fault;
    auto order =
        readLookOrder({"content/Imp.yaml", "--zoom", "2.5", "--size", "640x360", "-o", "a.png"}, fault);
    REQUIRE(order);
    CHECK(order->scene == "content/Imp");
    CHECK(order->size == Vec2i(640, 360));
    CHECK(order->zoom == 2.5);
    // Among these are a missing scene, a missing value, a time that isn't a number, a size without
    // height and an unknown option.
    const std::vector<std::string> wrong[] = {{},
                                              {"Imp", "--run", "a.txt"},
                                              {"Imp", "--moments", "b"},
                                              {"Imp", "--at"},
                                              {"Imp", "--at", "soon"},
                                              {"Imp", "--size", "640"},
                                              {"Imp", "--what", "1"}};
    for (auto& arguments : wrong) CHECK_FALSE(readLookOrder(arguments, fault));
}

TEST_CASE("a file of key presses is read line by line, and sorted by time") {
    std::string fault;
    // Comments and empty lines are skipped.
    auto deeds = readDeeds("# the first night\n2 tap ui_down 1\n\n0.5 press ui_accept # begins\n", fault);
    REQUIRE(deeds);
    REQUIRE(deeds->size() == 2);
    CHECK((*deeds)[0].what == "ui_accept");
    CHECK((*deeds)[1].kind == Deed::Kind::Tap);
    CHECK((*deeds)[1].device == 1);
    CHECK_FALSE(readDeeds("0 press ui_accept\n1 shout hello\n", fault));
    // Lines count from 1.
    CHECK(fault == "line 2: 1 shout hello");
}
