/*
 * Builds forms, cuts polygons into convex pieces and passes changes of a shape on to the collider
 * above it. A setter makes a new Form, stores it as shared and calls tellOwner(). Polygons are cut
 * once, when their Form is made; addPieces() later only brings the finished pieces into the body's
 * coordinates, with scale. All this relies on corners that run clockwise on the screen, which
 * Form::polygon establishes and addPieces restores after mirroring.
 */
#include "engine/physics/Shape.h"
#include "engine/core/TextForm.h"
#include "engine/math/Triangles.h"
#include "engine/physics/Presence.h"
#include "engine/physics/Space.h"
#include "engine/scene/Program.h"
#include <algorithm>

REGISTER(Shape, c) {
    // `form` must come after the other fields that set the form: when a Shape is copied, it replaces what
    // they have set.
    c.field("circle", &Shape::radius, &Shape::setCircle)
        .field("halfSize", &Shape::halfSize, &Shape::setHalfSize)
        .field("rect", &Shape::size, &Shape::setSize)
        .field("polygon", &Shape::polygon, &Shape::setPolygon)
        .field("form", &Shape::sharedForm, &Shape::setSharedForm)
        .field("off", &Shape::isOff, &Shape::setOff);
}

// ---- forms ----

namespace {
// Above 0 for a turn to the right on the screen, where y points down: (0, 0), (10, 0), (10, 10)
// gives 10 * 10 = 100. Below 0 is a dent in a clockwise polygon.
double turn(Vec2 a, Vec2 b, Vec2 c) { return (b - a).cross(c - b); }

// Expects clockwise points. The small tolerance lets corners on a straight side pass.
bool bendsOutward(const std::vector<Vec2>& points) {
    size_t count = points.size();
    for (size_t i = 0; i < count; ++i)
        if (turn(points[i], points[(i + 1) % count], points[(i + 2) % count]) < -1e-3) return false;
    return true;
}

// Joins two convex pieces at their common side; empty if they have none.
std::vector<Vec2> joined(const std::vector<Vec2>& a, const std::vector<Vec2>& b) {
    for (size_t i = 0; i < a.size(); ++i)
        for (size_t k = 0; k < b.size(); ++k) {
            // Two clockwise neighbours run along their common side in opposite directions, so the
            // ends are compared crosswise. Exact comparison works because the pieces copy their
            // corners from the same list.
            if (a[i] != b[(k + 1) % b.size()] || a[(i + 1) % a.size()] != b[k]) continue;
            std::vector<Vec2> whole;
            // Takes all of `a`, beginning after the common side's first corner, then the corners
            // of `b` that aren't on that side. ABC and CBD share BC and become C, A, B, D: 3 + 3 -
            // 2 = 4 corners.
            for (size_t n = 1; n <= a.size(); ++n) whole.push_back(a[(i + n) % a.size()]);
            for (size_t n = 2; n < b.size(); ++n) whole.push_back(b[(k + n) % b.size()]);
            return whole;
        }
    return {};
}

std::vector<std::vector<Vec2>> convexPieces(const std::vector<Vec2>& points) {
    // The limit on corners must hold for each piece made here, since addPieces() copies them into
    // a Convex without counting again.
    if (points.size() <= Convex::MOST_CORNERS && bendsOutward(points)) return {points};
    std::vector<std::vector<Vec2>> pieces;
    auto corners = triangulate(points);
    // `corners` holds indices into `points`, three for each triangle. Each triangle is joined with
    // earlier pieces as long as the result stays convex and within the limit, which leaves fewer
    // pieces for the physics to test.
    for (size_t i = 0; i + 2 < corners.size(); i += 3) {
        std::vector<Vec2> piece{points[corners[i]], points[corners[i + 1]], points[corners[i + 2]]};
        if (turn(piece[0], piece[1], piece[2]) < 1e-3) continue; // too thin: only a line
        for (size_t n = 0; n < pieces.size(); ++n) {
            auto whole = joined(pieces[n], piece);
            if (whole.empty() || whole.size() > Convex::MOST_CORNERS || !bendsOutward(whole)) continue;
            piece = std::move(whole);
            pieces.erase(pieces.begin() + long(n));
            // The loop's ++n wraps this around to 0. It comes to an end because each join removes
            // a piece from the list.
            n = size_t(-1); // start again, as the larger piece may now fit to others
        }
        pieces.push_back(std::move(piece));
    }
    return pieces;
}
} // namespace

Form Form::circle(double radius) { return {.kind = Kind::Circle, .radius = radius}; }
Form Form::rectangle(Vec2 halfSize) { return {.kind = Kind::Rectangle, .halfSize = halfSize}; }
Form Form::capsule(double radius, double height) {
    // The half height is never less than the radius, so a capsule that is too short becomes a
    // circle.
    return {.kind = Kind::Capsule, .radius = radius, .halfSize = {radius, std::max(radius, height / 2)}};
}
Form Form::segment(Vec2 from, Vec2 to) { return {.kind = Kind::Segment, .points = {from, to}}; }
Form Form::polygon(std::vector<Vec2> points) {
    // `points` keeps what was given, for polygon() to return; the cleaned corners go to `outline`.
    Form form{.kind = Kind::Polygon, .points = std::move(points)};
    std::vector<Vec2> outline; // clockwise on the screen, without repeated points
    for (Vec2 point : form.points)
        if (point.isFinite() && (outline.empty() || outline.back().distanceTo(point) > 0.2))
            outline.push_back(point);
    while (outline.size() > 1 && outline.back().distanceTo(outline.front()) <= 0.2) outline.pop_back();
    // This sum is twice the area, with a sign for the direction: a clockwise square with sides of
    // 10 gives 200, the same square the other way round -200.
    double area = 0;
    for (size_t i = 0; i < outline.size(); ++i) area += outline[i].cross(outline[(i + 1) % outline.size()]);
    if (area < 0) std::ranges::reverse(outline);
    // A polygon with fewer than three corners or almost no area gets no pieces, so addPieces()
    // adds nothing for it.
    if (outline.size() > 2 && std::fabs(area) > 0.1) form.pieces = convexPieces(outline);
    form.outline = std::move(outline);
    return form;
}

Form Form::fromValue(const Value& value) {
    // The first key found in the order below decides the form; others in the same value are
    // ignored.
    auto part = [&](const char* name) { return value.dict().find(name); };
    if (auto radius = part("circle")) return circle(radius->real());
    if (auto size = part("rect")) return rectangle(size->as<Vec2>() / 2);
    if (auto points = part("polygon")) return polygon(points->as<std::vector<Vec2>>());
    if (auto sizes = part("capsule")) return capsule(sizes->as<Vec2>().x, sizes->as<Vec2>().y);
    if (auto ends = part("segment"); ends && ends->list().size() == 2)
        return segment(ends->list()[0].as<Vec2>(), ends->list()[1].as<Vec2>());
    // A segment without exactly two ends also arrives here. The empty form has no pieces.
    Program::current->log.error("no form is called " + toText(value));
    return {};
}

void addPieces(const Form& form, const Transform& place, std::vector<Piece>& pieces,
               std::vector<std::vector<Vec2>>& outlines) {
    // A radius can't follow an uneven scale, so it grows by the root of the change in area: a
    // scale of 2 by 8 makes it 4 times as large. Corners take the full scale.
    double grown = std::sqrt(std::fabs(place.x.cross(place.y)));
    // Written as a negation so that NaN is refused along with 0.
    if (!(grown > 0) || !place.position.isFinite()) return;
    auto add = [&](std::span<const Vec2> corners, double radius, bool outlined = false) {
        Convex convex;
        convex.count = int(corners.size());
        convex.radius = float(radius * grown);
        for (int i = 0; i < convex.count; ++i) convex.corners[i] = place.toOuter(corners[size_t(i)]);
        // Mirroring turns clockwise corners the other way round; reversing them restores the
        // order.
        if (place.mirrored()) std::reverse(convex.corners, convex.corners + convex.count);
        pieces.push_back({convex, {}, {}, outlined});
    };
    Vec2 half = form.halfSize;
    switch (form.kind) {
    case Form::Kind::None: break;
    case Form::Kind::Circle:
        if (form.radius > 0) add(std::array{Vec2()}, form.radius);
        break;
    case Form::Kind::Rectangle:
        if (half.x > 0 && half.y > 0)
            add(std::array{-half, Vec2(half.x, -half.y), half, Vec2(-half.x, half.y)}, 0);
        break;
    case Form::Kind::Capsule: {
        // From the middle to the centre of a round end: radius 4 and height 20 give 10 - 4 = 6. At
        // 0 both centres coincide, and a single circle is added.
        Vec2 end(0, half.y - form.radius);
        if (form.radius > 0)
            end.y > 0 ? add(std::array{-end, end}, form.radius) : add(std::array{Vec2()}, form.radius);
        break;
    }
    case Form::Kind::Segment:
        if (form.points[0] != form.points[1]) add(form.points, 0);
        break;
    case Form::Kind::Polygon:
        for (auto& piece : form.pieces) add(piece, 0, form.pieces.size() > 1);
        // A single piece is its own outline, so only a polygon that was cut needs one.
        if (form.pieces.size() > 1) {
            outlines.emplace_back();
            for (Vec2 point : form.outline) outlines.back().push_back(place.toOuter(point));
            if (place.mirrored()) std::ranges::reverse(outlines.back());
        }
    }
}

// ---- the node ----

const Form& Shape::form() const {
    // Static, because the caller gets a reference that must outlive this call.
    static const Form NOTHING;
    return shared ? *shared : NOTHING;
}
void Shape::tellOwner() {
    // Only a direct parent counts: a shape below another kind of node tells nobody.
    if (auto owner = as<Collider>(parent())) owner->shapesChanged();
}
void Shape::onPlaced() { tellOwner(); }
void Shape::onPresence() { tellOwner(); }

void Shape::setForm(Form form) { setSharedForm(std::move(form)); }
void Shape::setSharedForm(Shared<Form> form) {
    // Other shapes that share the old Form keep it; only this shape changes.
    shared = std::move(form);
    tellOwner();
}
void Shape::setCircle(double radius) { setForm(Form::circle(radius)); }
void Shape::setHalfSize(Vec2 halfSize) { setForm(Form::rectangle(halfSize)); }
void Shape::setPolygon(std::vector<Vec2> points) { setForm(Form::polygon(std::move(points))); }
void Shape::setOff(bool value) {
    if (std::exchange(off, value) != value) tellOwner();
}
