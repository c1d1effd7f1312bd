#include "engine/render/Line.h"
#include "engine/core/CurveForms.h"
#include <algorithm>

constexpr double LONGEST_JOINT = 2;       // in half widths of the line; longer sharp joints are cut off
constexpr double ARC_STEP_ANGLE = PI / 8; // angle between the corners of round joints and ends
constexpr int WIDTH_STEPS = 16;           // pieces along the line if its width changes
constexpr size_t MOST_CORNERS = 65000;    // for each call of `triangles`, whose indices have 16 bits

REGISTER(Line, c) {
    c.field("points", &Line::points)
        .field("closed", &Line::closed)
        .field("width", &Line::width)
        .field("widthCurve", &Line::widthCurve)
        .field("colour", &Line::colour)
        .field("gradient", &Line::gradient)
        .choice("joint", &Line::joint, {"sharp", "bevel", "round"})
        .choice("cap", &Line::cap, {"none", "square", "round"})
        .field("texture", &Line::texture)
        .choice("fill", &Line::fill, {"stretch", "repeat"});
}

namespace {
struct Station {
    Vec2 at;
    double distance; // pixels from the first point
};

// Turns a line into triangles. A station is a place on the line with a corner on the left and the right edge;
// cut and round joints have two corners on the outside.
class Band {
public:
    Band(const Line& line, Canvas& canvas) : line(line), canvas(canvas) {
        collect();
        if (stations.size() < 2) return;
        addCuts();
        corners.reserve(stations.size() * 3);
        indices.reserve(stations.size() * 9);
        for (size_t i = 0; i < stations.size(); ++i) pass(i);
        flush();
    }

private:
    using Index = uint16_t;
    struct Edge {
        Index left, right;
    };

    // Leaves out repeated points, as a piece without length has no direction.
    void collect() {
        auto add = [this](Vec2 point) {
            double way = stations.empty() ? 0 : point.distanceTo(stations.back().at);
            if (stations.empty() || way > 0.001)
                stations.push_back({point, stations.empty() ? 0 : stations.back().distance + way});
        };
        for (Vec2 point : line.points) add(point);
        if (line.closed && stations.size() > 2) {
            add(stations[0].at);
            stations.back().at = stations[0].at;
            loops = stations.size() > 3;
        }
        length = stations.empty() ? 0 : stations.back().distance;
    }

    // Adds stations at the gradient's stops and along the width curve, as colour and width change evenly
    // between stations.
    void addCuts() {
        std::vector<double> cuts;
        if (line.gradient)
            for (auto& stop : line.gradient->stops) cuts.push_back(stop.at * length);
        if (line.widthCurve)
            for (int i = 1; i < WIDTH_STEPS; ++i) cuts.push_back(length * i / WIDTH_STEPS);
        if (cuts.empty()) return;
        std::ranges::sort(cuts);
        std::vector<Station> all{stations[0]};
        auto cut = cuts.begin();
        for (size_t i = 1; i < stations.size(); ++i) {
            const Station &from = stations[i - 1], &to = stations[i];
            for (; cut != cuts.end() && *cut < to.distance; ++cut)
                if (*cut > all.back().distance + 0.001 && *cut < to.distance - 0.001)
                    all.push_back(
                        {from.at.lerp(to.at, (*cut - from.distance) / (to.distance - from.distance)), *cut});
            all.push_back(to);
        }
        stations = std::move(all);
    }

    Vec2 directionBehind(size_t i) const { // direction of the piece that begins at station i
        return (stations[i + 1].at - stations[i].at).normalized();
    }

    void pass(size_t i) {
        size_t last = stations.size() - 1;
        bool first = i == 0, end = i == last;
        Vec2 in = first ? directionBehind(loops ? last - 1 : 0) : directionBehind(i - 1);
        Vec2 out = end ? directionBehind(loops ? 0 : last - 1) : directionBehind(i);

        double share = stations[i].distance / length;
        half = line.width / 2 * (line.widthCurve ? line.widthCurve->at(share) : 1);
        colour = line.gradient ? line.colour * line.gradient->at(share) : line.colour;
        along = share;
        if (line.texture && line.fill == Line::Fill::Repeat && line.width > 0) {
            Vec2 size(line.texture->size().max({1, 1}));
            along = stations[i].distance / (size.x * line.width / size.y);
        }
        at = stations[i].at;
        if (!loops && (first || end) && line.cap == Line::Cap::Square) at += in * (first ? -half : half);

        Edge before, behind;
        joint(i, in, out, before, behind);
        if (!first) {
            triangle(previous.left, previous.right, before.right);
            triangle(previous.left, before.right, before.left);
        }
        if (!loops && line.cap == Line::Cap::Round) {
            if (first) arc(add(at, 0.5), behind.right, behind.left, -in.orthogonal(), PI);
            if (end) arc(add(at, 0.5), before.left, before.right, in.orthogonal(), PI);
        }
        if (corners.size() > MOST_CORNERS) {
            Canvas::Corner left = corners[behind.left], right = corners[behind.right];
            flush();
            corners = {left, right};
            behind = {0, 1};
        }
        previous = behind;
    }

    void joint(size_t i, Vec2 in, Vec2 out, Edge& before, Edge& behind) {
        Vec2 sideIn = in.orthogonal(), sideOut = out.orthogonal(); // the left sides of both pieces
        double turn = in.cross(out), straight = in.dot(out);
        if (std::abs(turn) < 0.0001 && straight > 0) {
            before = behind = {add(at + sideIn * half, 0), add(at - sideIn * half, 1)};
            return;
        }
        double outer = turn > 0 ? 1 : -1; // 1: the line turns right, so the left edge is outside
        // How far the outer corner of a sharp joint lies from the line's point, in half widths of the line.
        double reach = std::sqrt(2 / std::max(1 + straight, 1e-6));
        Vec2 corner = (sideIn + sideOut).normalized() * (reach * half);

        // The inner edges meet in one point, unless a piece is too short.
        double back = std::sqrt(std::max(reach * reach - 1, 0.0)) * half;
        bool meets = back <= std::min(pieceLength(i, -1), pieceLength(i, 1));
        Index innerIn = add(at - (meets ? corner : sideIn * half) * outer, outer > 0 ? 1 : 0);
        Index innerOut = meets ? innerIn : add(at - sideOut * (half * outer), outer > 0 ? 1 : 0);

        double across = outer > 0 ? 0 : 1;
        Index outerIn, outerOut;
        if (line.joint == Line::Joint::Sharp && reach <= LONGEST_JOINT)
            outerIn = outerOut = add(at + corner * outer, across);
        else {
            outerIn = add(at + sideIn * (half * outer), across);
            outerOut = add(at + sideOut * (half * outer), across);
            if (i > 0) { // the first joint of a closed line is made at its end
                Index hub = meets ? innerIn : add(at, 0.5);
                if (line.joint == Line::Joint::Round)
                    arc(hub, outerIn, outerOut, sideIn * outer, std::atan2(turn, straight));
                else
                    triangle(hub, outerIn, outerOut);
            }
        }
        before = outer > 0 ? Edge{outerIn, innerIn} : Edge{innerIn, outerIn};
        behind = outer > 0 ? Edge{outerOut, innerOut} : Edge{innerOut, outerOut};
    }

    double pieceLength(size_t i, int way) const {
        size_t last = stations.size() - 1;
        size_t from = way < 0 ? (i == 0 ? last - 1 : i - 1) : (i == last ? 0 : i);
        return stations[from + 1].distance - stations[from].distance;
    }

    // Fills a round joint or end: triangles from `hub` to an arc between the corners `from` and `to`.
    void arc(Index hub, Index from, Index to, Vec2 side, double angle) {
        int steps = int(std::ceil(std::abs(angle) / ARC_STEP_ANGLE));
        float across = corners[from].uv.y, goal = corners[to].uv.y;
        for (int i = 1; i < steps; ++i) {
            double share = double(i) / steps;
            Index next = add(at + side.rotated(angle * share) * half, lerp(across, goal, share));
            triangle(hub, from, next);
            from = next;
        }
        triangle(hub, from, to);
    }

    Index add(Vec2 position, double across) {
        corners.push_back({position, {along, across}, colour});
        return Index(corners.size() - 1);
    }
    void triangle(Index a, Index b, Index c) { indices.insert(indices.end(), {a, b, c}); }
    void flush() {
        canvas.triangles(line.texture, corners, indices);
        corners.clear();
        indices.clear();
    }

    const Line& line;
    Canvas& canvas;
    std::vector<Station> stations;
    std::vector<Canvas::Corner> corners;
    std::vector<Index> indices;
    double length = 0;
    bool loops = false;

    // Values of the Station that is being drawn.
    Vec2 at;
    double half = 0, along = 0;
    Colour colour;
    Edge previous{};
};
} // namespace

double Line::length() const {
    double sum = 0;
    for (size_t i = 1; i < points.size(); ++i) sum += points[i].distanceTo(points[i - 1]);
    return closed && points.size() > 2 ? sum + points.back().distanceTo(points[0]) : sum;
}

std::optional<Rect> Line::extent() const {
    if (points.empty()) return Rect();
    Vec2 least = points[0], most = points[0];
    for (Vec2 point : points) least = least.min(point), most = most.max(point);
    return Rect(least, most - least).grown(width * LONGEST_JOINT / 2);
}

void Line::draw(Canvas& canvas) const { Band(*this, canvas); }
