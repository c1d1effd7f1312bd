/*
 * Turns the drawing of many nodes into few batches. After `begin`, each `record` runs a node's
 * `draw`, which adds corners in world or layer coordinates, indices, and pieces that each have a
 * look. `finish` then sorts the pieces by order and packs them into batches, and `pick` copies out
 * the indices that one view needs. `pick` relies on the sequence and batch numbers from `finish`,
 * so the calls must keep this order. Piece, look and clip numbers are positions in lists that
 * `begin` resets, so they hold for one round only.
 */
#include "engine/render/DrawList.h"
#include "engine/render/Shaders.h"
#include <algorithm>
#include <array>
#include <numeric>

namespace {
constexpr int LOWEST_ORDER = -4096, HIGHEST_ORDER = 4095;
constexpr uint32_t NONE = ~0u;

// Sorts numbers by key; those with equal keys keep their order.
void sortByKey(std::vector<uint32_t>& numbers, size_t keys, auto keyOf) {
    std::vector<uint32_t> next(keys + 1), sorted(numbers.size());
    // A counting sort: after the sums, next[k] is the first place for key k. Keys 2, 0, 2 give the
    // sums 0, 1, 1, 3, so key 0 goes to place 0 and the others to 1 and 2. Each key must be less
    // than `keys`.
    for (uint32_t number : numbers) ++next[keyOf(number) + 1];
    std::partial_sum(next.begin(), next.end(), next.begin());
    for (uint32_t number : numbers) sorted[next[keyOf(number)]++] = number;
    numbers.swap(sorted);
}
} // namespace

// ---- what the views see ----

void DrawList::begin(std::vector<Sight> given) {
    sights = std::move(given);
    areas.clear();
    sharpest = 0;
    for (auto& sight : sights) {
        areas.push_back(Bounds::of(sight.area));
        sharpest = std::max(sharpest, sight.sharpness);
    }
    // Bits of 0 match no sight, so this pair is a correct first entry for the cache in `seenBy`.
    lastBits = lastSeenBy = 0;
    cornerCount = 0;
    indices.clear();
    pieces.clear();
    covers.clear();
    looks.clear();
    choices.clear();
    lastKey = {};
    clips.assign(1, {}); // number 0: no clip
}

// The last answer is kept for calls in a row with the same bits. The result has 32 bits, so there
// may be at most 32 sights.
uint32_t DrawList::seenBy(uint32_t viewBits) {
    if (viewBits == lastBits) return lastSeenBy;
    uint32_t seen = 0;
    for (size_t i = 0; i < sights.size(); ++i)
        if (sights[i].bits & viewBits) seen |= 1u << i;
    lastBits = viewBits;
    return lastSeenBy = seen;
}

bool DrawList::sees(const Frame& frame, const Rect& area) const {
    Bounds bounds = Bounds::of(frame.place.toOuter(area));
    for (size_t i = 0; i < areas.size(); ++i)
        if (frame.seenBy & 1u << i && bounds.meets(areas[i])) return true;
    return false;
}

int DrawList::clipWithin(const Frame& frame, const Rect& area) {
    Rect outer = frame.place.toOuter(area);
    // Clip areas are kept in outer coordinates and already cut by the one around them, so a single
    // number stands for the whole nesting.
    clips.push_back(frame.clip ? outer.intersection(clips[size_t(frame.clip)]) : outer);
    return int(clips.size()) - 1;
}

// ---- recording ----

void DrawList::record(const Drawn& item, const Frame& frame) {
    now = frame;
    itemPlace = frame.place;
    // Marks where this node's pieces start: `addIndices` merges only from here on, because a piece
    // has just one order and one `seenBy`.
    itemPieces = pieces.size();
    outerClips.clear();
    item.draw(*this);
}

void DrawList::beginClip(const Rect& area) {
    outerClips.push_back(now.clip);
    now.clip = clipWithin(now, area);
}
void DrawList::endClip() {
    if (outerClips.empty()) return;
    now.clip = outerClips.back();
    outerClips.pop_back();
}

DrawList::Corner* DrawList::addCorners(size_t count) {
    // Growing may move the list, so the returned pointer holds only until the next call.
    if (cornerCount + count > corners.size()) corners.resize((cornerCount + count) * 2);
    return &corners[std::exchange(cornerCount, cornerCount + count)];
}

void DrawList::quad(const Shared<Texture>& texture, const Rect& to, const Rect& uv, const Colour& colour) {
    if (texture && texture->size().x == 0) return;
    uint32_t first = uint32_t(cornerCount);
    Corner* corner = addCorners(4);
    Vec2 start = now.place.toOuter(to.position);
    Vec2 across = now.place.x * to.size.x, down = now.place.y * to.size.y;
    Vec2 from = uv.position, end = uv.end();
    Colour shown = colour * now.tint;
    corner[0] = {start, from, shown};
    corner[1] = {start + across, {end.x, from.y}, shown};
    corner[2] = {start + across + down, end, shown};
    corner[3] = {start + down, {from.x, end.y}, shown};
    if (uint32_t* index = addIndices(texture, {corner, 4}, 6))
        for (uint32_t i : {0, 1, 2, 0, 2, 3}) *index++ = first + i;
}

void DrawList::triangles(const Shared<Texture>& texture, std::span<const Corner> given,
                         std::span<const uint16_t> order) {
    if (given.empty() || order.size() < 3 || (texture && texture->size().x == 0)) return;
    uint32_t first = uint32_t(cornerCount);
    Corner* corner = addCorners(given.size());
    for (size_t i = 0; i < given.size(); ++i)
        corner[i] = {now.place.toOuter(given[i].position), given[i].uv, given[i].colour * now.tint};
    if (uint32_t* index = addIndices(texture, {corner, given.size()}, order.size()))
        for (uint16_t i : order) *index++ = first + i;
}

// True for an upright rectangle that nothing shines through.
static bool isSolid(std::span<const Canvas::Corner> corners) {
    return corners.size() == 4 && corners[0].position.y == corners[1].position.y &&
           corners[0].position.x == corners[3].position.x &&
           std::ranges::all_of(corners, [](auto& corner) { return corner.colour.a >= 1; });
}

// Returns nullptr if the whole shape lies outside the clip area.
uint32_t* DrawList::addIndices(const Shared<Texture>& texture, std::span<Corner> own, size_t count) {
    Bounds bounds = Bounds::around(own, &Corner::position), uv = Bounds::around(own, &Corner::uv);
    int clip = now.clip;
    if (clip) {
        Bounds area = Bounds::of(clips[size_t(clip)]);
        if (!bounds.meets(area)) return nullptr;
        // A shape wholly inside needs no clipping. With number 0 it can share a look, and so a
        // batch, with unclipped shapes.
        if (bounds.isWithin(area)) clip = 0;
    }
    constexpr float TOLERANCE = 1e-5f; // for rounding errors
    auto leaves = [](float low, float high) { return low < -TOLERANCE || high > 1 + TOLERANCE; };
    // Must be measured before the atlas seat changes the uv values. A uv from 0 to 2 across and 0
    // to 1 down gives 1.
    int repeats = leaves(uv.left, uv.right) + 2 * leaves(uv.top, uv.bottom);
    auto [look, seat] = lookOf(texture, repeats, clip);
    if (seat)
        for (Corner& corner : own) corner.uv = seat->of(corner.uv);

    uint32_t first = uint32_t(indices.size());
    indices.resize(first + count);
    if (pieces.size() > itemPieces && pieces.back().look == look) {
        Piece& piece = pieces.back();
        piece.count += uint32_t(count);
        piece.bounds.add({bounds.left, bounds.top});
        piece.bounds.add({bounds.right, bounds.bottom});
    } else
        pieces.push_back({first, uint32_t(count), look, now.seenBy, now.order, 0, bounds});
    // The cover takes the bounds of this rectangle alone, since those of a merged piece may
    // contain gaps.
    if (looks[look].shader->isOpaque && !clip && isSolid(own))
        covers.push_back({uint32_t(pieces.size() - 1), bounds});
    return &indices[first];
}

// True if two looks can be drawn in one batch. Many nodes have a material of their own that is only different
// at times, such as while a monster is hurt.
static bool isAlike(const DrawList::Look& a, const DrawList::Look& b) {
    if (a.texture != b.texture || a.shader != b.shader || a.filter != b.filter || a.repeats != b.repeats ||
        a.clip != b.clip)
        return false;
    const Material *one = a.material.get(), *other = b.material.get();
    return one == other || (one && other && one->blend == other->blend && one->inputs == other->inputs);
}

DrawList::Choice DrawList::lookOf(const Shared<Texture>& texture, int repeats, int clip) {
    const Material* material = now.material ? now.material->get() : nullptr;
    Filter filter = texture && texture->isSmooth() ? Filter::Linear : now.filter;
    // Repeats (0 to 3) and filter fill the values 0 to 7 below the clip, so the number is unique.
    // Clip 2, repeats 1 and Linear give 16 + 2 + 1 = 19.
    LookKey key{texture.get(), material, clip * 8 + repeats * 2 + (filter == Filter::Linear)};
    // After `begin` the empty lastKey can equal the key of a plain shape, so the last choice
    // counts only once there are looks.
    if (!looks.empty() && key == lastKey) return lastChoice;
    auto [found, isNew] = choices.try_emplace(key);
    Choice& choice = found->second;
    if (isNew) {
        const Shader& shader = shaders.get(material ? material->shader : std::string_view());
        const AtlasSeat* seat = atlas.seat(texture.get(), repeats || shader.wantsWholePicture);
        // The nested call finds the look of the sheet, so pictures on one sheet can share a batch.
        // It adds to `choices`, but references into an unordered_map stay valid when it grows. It
        // also changes lastKey, which is set again below.
        if (seat)
            choice = {lookOf(seat->sheet, false, clip).look, seat};
        else {
            Look look{texture, material ? *now.material : Shared<Material>(), &shader, filter, repeats, clip};
            auto known = std::ranges::find_if(looks, [&](auto& other) { return isAlike(look, other); });
            choice = {uint32_t(known - looks.begin()), nullptr};
            if (known == looks.end()) looks.push_back(std::move(look));
        }
    }
    lastKey = key;
    return lastChoice = choice;
}

size_t DrawList::LookKey::operator()(const LookKey& key) const {
    size_t hash = reinterpret_cast<size_t>(key.texture) * 31 + reinterpret_cast<size_t>(key.material);
    return (hash >> 4) * 1021 + size_t(key.rest);
}

void DrawList::Bounds::add(Vec2 point) {
    left = std::min(left, point.x), right = std::max(right, point.x);
    top = std::min(top, point.y), bottom = std::max(bottom, point.y);
}
bool DrawList::Bounds::meets(const Bounds& o) const {
    return left < o.right && o.left < right && top < o.bottom && o.top < bottom;
}
bool DrawList::Bounds::isWithin(const Bounds& o) const {
    return left >= o.left && top >= o.top && right <= o.right && bottom <= o.bottom;
}
DrawList::Bounds DrawList::Bounds::common(const Bounds& o) const {
    return {std::max(left, o.left), std::max(top, o.top), std::min(right, o.right),
            std::min(bottom, o.bottom)};
}
DrawList::Bounds DrawList::Bounds::around(std::span<const Corner> corners, Vec2 Corner::* point) {
    Vec2 least = corners[0].*point, most = least;
    for (auto& corner : corners.subspan(1)) least = least.min(corner.*point), most = most.max(corner.*point);
    return {least.x, least.y, most.x, most.y};
}
DrawList::Bounds DrawList::Bounds::of(const Rect& rect) {
    Vec2 end = rect.end();
    return {rect.position.x, rect.position.y, end.x, end.y};
}

// ---- batches ----

// Sorts pieces into batches. For each spot of the picture it remembers the last batch that drew there. A
// piece goes into the first batch of its look that isn't drawn before any of those at the spots it covers.
class DrawList::Pile {
public:
    Pile(double spot, size_t looks) : spot(spot), looks(uint32_t(looks)) {}
    size_t size() const { return top + 1; }

    uint32_t put(const Piece& piece, bool readsBehind) {
        // The clamp keeps huge coordinates within what int64_t can hold.
        auto spotOf = [this](float at) { return int64_t(std::floor(clamp(at / spot, -1e9, 1e9))); };
        int64_t left = spotOf(piece.bounds.left), right = spotOf(piece.bounds.right);
        int64_t above = spotOf(piece.bounds.top), below = spotOf(piece.bounds.bottom);
        bool everywhere = readsBehind || right - left >= TABLE_SIDE || below - above >= TABLE_SIDE;
        auto eachSpot = [&](auto call) {
            for (int64_t y = above; y <= below; ++y)
                for (int64_t x = left; x <= right; ++x)
                    call(last[size_t((y & (TABLE_SIDE - 1)) * TABLE_SIDE + (x & (TABLE_SIDE - 1)))]);
        };

        // A piece that reads what is behind it must follow all pieces so far. One that is too
        // large for the table is treated as if it covered every spot.
        uint32_t lowest = everywhere ? top : floor;
        if (!everywhere) eachSpot([&](uint32_t spot) { lowest = std::max(lowest, spot); });
        // Batch numbers run through all looks, level by level. With 3 looks and batch 1 last at
        // the spots, look 2 stays on level 0 as batch 2, while look 0 must go to level 1 as batch
        // 3. A piece that reads behind always starts a new level.
        uint32_t level = lowest / looks + (readsBehind || piece.look < lowest % looks);
        uint32_t batch = level * looks + piece.look;
        if (!everywhere) eachSpot([&](uint32_t& spot) { spot = batch; });
        // After a piece that reads behind, all later ones start at least a level higher, so none
        // can join its batch: with 3 looks, batch 7 sets the floor to 9.
        if (everywhere) floor = readsBehind ? (level + 1) * looks : batch;
        top = std::max(top, batch);
        return batch;
    }

private:
    // The table `last` has this many rows and columns, with an entry for each spot of the picture. Spots that
    // are this many rows or columns apart share one. That may add batches, but the picture stays correct.
    static constexpr int TABLE_SIDE = 128;
    double spot;
    uint32_t looks, floor = 0, top = 0;
    std::array<uint32_t, TABLE_SIDE * TABLE_SIDE> last{};
};

void DrawList::finish() {
    sequence.resize(pieces.size());
    std::iota(sequence.begin(), sequence.end(), 0u);
    // Without pieces there may be no looks, and `Pile` divides by their number.
    if (pieces.empty()) return;
    if (!std::ranges::is_sorted(pieces, {}, &Piece::order))
        sortByKey(sequence, HIGHEST_ORDER - LOWEST_ORDER + 1, [this](uint32_t i) {
            return size_t(clamp(pieces[i].order, LOWEST_ORDER, HIGHEST_ORDER) - LOWEST_ORDER);
        });

    constexpr int SPOTS_ACROSS_VIEW = 96;
    Vec2 view = sights.empty() ? Vec2::ONE : sights[0].area.size;
    // A view of 960 by 540 gets spots of size 10. It is then about 96 spots wide and fits the 128
    // columns of the table without sharing entries.
    Pile pile(std::max({1.0f, view.x / SPOTS_ACROSS_VIEW, view.y / SPOTS_ACROSS_VIEW}), looks.size());
    for (uint32_t i : sequence)
        pieces[i].batch = pile.put(pieces[i], looks[pieces[i].look].shader->readsBehind);
    // Equal keys keep their order, so pieces within a batch are still drawn in the order of the
    // first sort.
    sortByKey(sequence, pile.size(), [this](uint32_t i) { return pieces[i].batch; });
}

void DrawList::pick(size_t sight, uint32_t firstCorner, std::vector<uint32_t>& out,
                    std::vector<Batch>& batches) const {
    uint32_t bit = 1u << sight, batch = NONE;
    auto isCovered = [&](const Piece& piece) {
        return std::ranges::any_of(covers, [&](const Cover& cover) {
            const Piece& above = pieces[cover.piece];
            // The cover must be drawn later and be shown by this view too. Only the part of the
            // piece inside the view has to be hidden, which is why the caller first checks that
            // the piece meets the view.
            return piece.batch < above.batch && above.seenBy & bit &&
                   piece.bounds.common(areas[sight]).isWithin(cover.area);
        });
    };
    for (uint32_t i : sequence) {
        const Piece& piece = pieces[i];
        if (!(piece.seenBy & bit) || !piece.bounds.meets(areas[sight]) || isCovered(piece)) continue;
        // NONE differs from the batch numbers in use, so the first piece shown opens a batch. A
        // batch whose pieces are all skipped doesn't appear.
        if (piece.batch != std::exchange(batch, piece.batch))
            batches.push_back({&looks[piece.look], uint32_t(out.size()), 0});
        batches.back().count += piece.count;
        size_t at = out.size();
        out.resize(at + piece.count);
        // The recorded indices count from this list's own first corner; firstCorner shifts them to
        // where the caller puts those corners.
        for (uint32_t n = 0; n < piece.count; ++n) out[at + n] = indices[piece.first + n] + firstCorner;
    }
}
