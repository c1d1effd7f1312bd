// How fields in scene files describe a ValueCurve, a Gradient or a Curve. A Path has a form of its own, see
// scene/Path.h.
//   widthCurve: [0, 1, 0]                     at even distances, easing from value to value
//   widthCurve: { 0: 0, 0.2: [1, -1], 1: 0 }  with a slope, or one before and one behind the point
//   gradient: ["#ffffff", "#ffffff00"]        or { 0: "#ffffff", 0.3: "#ffaa5e", 1: "#ffaa5e00" }
//   way: [[0, 0], [40, 0, -10, 0, 10, 0]]     a Curve: points, with their handles if they have any
#pragma once
#include "engine/core/ClassRecord.h"
#include "engine/math/Curve.h"
#include "engine/math/Gradient.h"
#include "engine/math/ValueCurve.h"

template <> struct FileForm<ValueCurve> {
    static ValueCurve read(const Value& value);
};
template <> struct FileForm<Gradient> {
    static Gradient read(const Value& value);
};
template <> struct FileForm<Curve> {
    static Curve read(const Value& value);
};
