// Sums by source, such as damage by weapon, in the order in which the sources first appeared.
#pragma once
#include <algorithm>
#include <string>
#include <string_view>
#include <vector>

struct Tally : std::vector<std::pair<std::string, double>> {
    using vector::vector;
    double& operator[](std::string_view source) {
        auto known = std::ranges::find(*this, source, &value_type::first);
        return known == end() ? emplace_back(source, 0).second : known->second;
    }
};
