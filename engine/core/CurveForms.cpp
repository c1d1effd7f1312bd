#include "engine/core/CurveForms.h"
#include <algorithm>

namespace {
// Calls `take` with each entry of a curve and its place from 0 to 1: the key of a dictionary, or even
// distances for a list. A single value is a curve that never changes.
template <class Take> void eachPlace(const Value& value, Take take) {
    if (value.isDict()) {
        for (auto& [at, entry] : value.dict()) take(at.real(), entry);
    } else if (value.isList()) {
        List list = value.list();
        for (size_t i = 0; i < list.size(); ++i)
            take(list.size() > 1 ? double(i) / double(list.size() - 1) : 0, list[i]);
    } else if (!value.isNone())
        take(0, value);
}
} // namespace

ValueCurve FileForm<ValueCurve>::read(const Value& value) {
    ValueCurve curve;
    eachPlace(value, [&](double at, const Value& entry) {
        if (entry.isNumber()) return curve.points.push_back({at, entry.real()});
        auto parts = entry.as<std::vector<double>>(); // [value, slope] or [value, slope before, slope behind]
        parts.resize(std::max(parts.size(), size_t(2)));
        curve.points.push_back({at, parts[0], parts[1], parts.size() > 2 ? parts[2] : parts[1]});
    });
    std::ranges::stable_sort(curve.points, {}, &ValueCurve::Point::at);
    return curve;
}

Gradient FileForm<Gradient>::read(const Value& value) {
    Gradient gradient;
    eachPlace(value, [&](double at, const Value& entry) { gradient.stops.push_back({at, entry.colour()}); });
    return gradient;
}
