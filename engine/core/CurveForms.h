// How fields in scene files describe a ValueCurve or a Gradient. A Path has a form of its own, see
// scene/Path.h.
//   widthCurve: [0, 1, 0]                     at even distances, easing from value to value
//   widthCurve: { 0: 0, 0.2: [1, -1], 1: 0 }  by place. A list is [value, slope], or [value, slope before the
//                                             place, slope behind it].
//   gradient: ["#ffffff", "#ffffff00"]        or { 0: "#ffffff", 0.3: "#ffaa5e", 1: "#ffaa5e00" }
#pragma once
#include "engine/core/ClassRecord.h"
#include "engine/math/Gradient.h"
#include "engine/math/ValueCurve.h"

template <> struct FileForm<ValueCurve> {
    static ValueCurve read(const Value& value);
};
template <> struct FileForm<Gradient> {
    static Gradient read(const Value& value);
};
