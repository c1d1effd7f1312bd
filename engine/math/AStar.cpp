/*
 * Keeps a graph of points joined in both directions, and finds ways through it with the A* search.
 * Points live in numbered slots, and edges refer to slots, so a slot never moves; removed ones are
 * reused. The public methods translate ids to slots. path and pathIds both run search and turn its
 * slots into positions or ids.
 */
#include "engine/math/AStar.h"
#include <algorithm>
#include <queue>

void AStar::add(Id id, Vec2 position, double weight) {
    // Adding an id that exists replaces the point, which loses its edges and its block.
    remove(id);
    Slot slot = Slot(points.size());
    if (unused.empty()) {
        points.emplace_back();
    } else {
        slot = unused.back();
        unused.pop_back();
    }
    points[slot] = {.id = id, .position = position, .weight = std::max(0.0, weight)};
    slots[id] = slot;
    // Stays above every id added so far, also after points are removed.
    next = std::max(next, id + 1);
}

void AStar::remove(Id id) {
    auto found = slots.find(id);
    if (found == slots.end()) return;
    Slot slot = found->second;
    // Every edge is stored at both ends. If the neighbours kept theirs, they would lead to
    // whichever point reuses this slot.
    for (const Edge& edge : points[slot].edges)
        std::erase_if(points[edge.to].edges, [=](const Edge& back) { return back.to == slot; });
    points[slot].edges.clear();
    unused.push_back(slot);
    slots.erase(found);
}

void AStar::block(Id id, bool blocked) {
    if (auto found = slots.find(id); found != slots.end()) points[found->second].blocked = blocked;
}

void AStar::join(Id a, Id b) {
    // The default cost is the straight distance, the same measure that search uses for its
    // estimate.
    if (has(a) && has(b)) join(a, b, points[slots[a]].position.distanceTo(points[slots[b]].position));
}

void AStar::join(Id a, Id b, double cost) {
    if (a == b || !has(a) || !has(b)) return;
    // Joining two points again replaces the cost instead of adding a second edge.
    part(a, b);
    // Without negative costs, going round in a circle never makes a way cheaper, so the search
    // ends.
    cost = std::max(0.0, cost);
    points[slots[a]].edges.push_back({slots[b], cost});
    points[slots[b]].edges.push_back({slots[a], cost});
}

void AStar::part(Id a, Id b) {
    // Also returns for unknown ids, for which slots[] below would create entries.
    if (!joined(a, b)) return;
    Slot slotA = slots[a], slotB = slots[b];
    std::erase_if(points[slotA].edges, [=](const Edge& edge) { return edge.to == slotB; });
    std::erase_if(points[slotB].edges, [=](const Edge& edge) { return edge.to == slotA; });
}

bool AStar::joined(Id a, Id b) const {
    auto from = slots.find(a), to = slots.find(b);
    if (from == slots.end() || to == slots.end()) return false;
    const auto& edges = points[from->second].edges;
    return std::any_of(edges.begin(), edges.end(), [&](const Edge& edge) { return edge.to == to->second; });
}

std::vector<Vec2> AStar::path(Id from, Id to) const {
    std::vector<Vec2> positions;
    for (Slot slot : search(from, to)) positions.push_back(points[slot].position);
    return positions;
}

std::vector<AStar::Id> AStar::pathIds(Id from, Id to) const {
    std::vector<Id> ids;
    for (Slot slot : search(from, to)) ids.push_back(points[slot].id);
    return ids;
}

std::vector<AStar::Slot> AStar::search(Id fromId, Id toId) const {
    auto foundFrom = slots.find(fromId), foundTo = slots.find(toId);
    if (foundFrom == slots.end() || foundTo == slots.end()) return {};
    Slot from = foundFrom->second, to = foundTo->second;

    struct Candidate {
        double total, left; // estimated cost from start to goal, and from this point to the goal
        Slot slot;
        // Compares in the order of the members: the lowest total first, and among equal totals the
        // point nearer to the goal.
        auto operator<=>(const Candidate&) const = default;
    };
    std::priority_queue<Candidate, std::vector<Candidate>, std::greater<>> open;
    // Infinity marks points not reached yet, so the first way to them is always cheaper.
    std::vector<double> cost(points.size(), INFINITY);
    std::vector<Slot> cameFrom(points.size(), from);

    auto reach = [&](Slot slot, double itsCost) {
        cost[slot] = itsCost;
        // The straight distance is the estimate. The way found is sure to be the cheapest if no
        // step costs less than the distance it covers, after weighting.
        double left = points[slot].position.distanceTo(points[to].position);
        // The queue can't change an entry, so a point reached more cheaply is put in again.
        open.push({itsCost + left, left, slot});
    };
    reach(from, 0);
    // Stops when the goal comes to the top, not when it is first reached, as a cheaper way to it
    // may still turn up before.
    while (!open.empty() && open.top().slot != to) {
        Candidate here = open.top();
        open.pop();
        // A point with 3 left that was reached at cost 9 and then at 7 has entries of 12 and 10.
        // The 10 comes first; later 12 > 7 + 3 skips the old one.
        if (here.total > cost[here.slot] + here.left) continue; // a cheaper way here was found meanwhile
        for (const Edge& edge : points[here.slot].edges) {
            const Point& point = points[edge.to];
            // The weight of the point being entered counts: an edge of cost 5 into a point of
            // weight 2 costs 10. The start's own weight doesn't matter.
            double itsCost = cost[here.slot] + edge.cost * point.weight;
            // Blocked points can't be entered, so a blocked goal gives no way, but a blocked start
            // can still be left.
            if (point.blocked || itsCost >= cost[edge.to]) continue;
            cameFrom[edge.to] = here.slot;
            reach(edge.to, itsCost);
        }
    }
    // Everything within reach was tried without arriving at the goal.
    if (open.empty()) return {};

    // Follows cameFrom back from the goal and then reverses the result. If start and goal are the
    // same, the way is that one point.
    std::vector<Slot> way{to};
    while (way.back() != from) way.push_back(cameFrom[way.back()]);
    std::reverse(way.begin(), way.end());
    return way;
}
