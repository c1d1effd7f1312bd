/*
 * Computes the random shapes of lightning bolts and releases them as separate nodes. In both
 * emitters, `pass` advances the clocks, a timer or another trigger starts `createArc`, and that
 * bends a row of points with a `Swing`, calls itself for forks, and hands the bolt to `place`.
 * Forks don't fork again, so the recursion ends after one level. A bolt gets copies of the colours
 * and brightness, so later changes of the emitter reach only new bolts.
 */
#include "content/weapons/tesla/arc/TeslaArc.h"
#include "content/weapons/Battlefield.h"
#include "content/weapons/tesla/arc/Arc.h"
#include "engine/scene/Program.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Tween.h"

REGISTER(ArcEmitter, c) {
    c.field("lightColor", &ArcEmitter::lightColor)
        .field("darkColor", &ArcEmitter::darkColor)
        .field("darkColorAlpha", &ArcEmitter::darkColorAlpha)
        .field("arcTtlFactor", &ArcEmitter::arcTtlFactor)
        .field("spawnInterval", &ArcEmitter::spawnInterval)
        .field("randomInterval", &ArcEmitter::randomInterval)
        .field("arcIntensity", &ArcEmitter::arcIntensity)
        .field("arcWildness", &ArcEmitter::arcWildness);
}
REGISTER(TeslaArc, c) {
    c.field("spawnSparksAtImpact", &TeslaArc::spawnSparksAtImpact)
        .field("onlyManualSpawn", &TeslaArc::onlyManualSpawn)
        .field("showEndFork", &TeslaArc::showEndFork)
        .field("forkSpawnArea", &TeslaArc::forkSpawnArea)
        .field("baseCurvature", &TeslaArc::baseCurvature)
        .field("randomCurvature", &TeslaArc::randomCurvature)
        .field("impactRadius", &TeslaArc::impactRadius)
        .field("target", &TeslaArc::target);
}
REGISTER(ArcGroupFollow, c) {
    c.field("useGlobalPos", &ArcGroupFollow::useGlobalPos)
        .field("timeBaseSpawn", &ArcGroupFollow::timeBaseSpawn)
        .field("lengthBasedSpawnThreshold", &ArcGroupFollow::lengthBasedSpawnThreshold)
        .field("maxPoints", &ArcGroupFollow::maxPoints)
        .field("interval", &ArcGroupFollow::interval)
        .field("pointDieSpeed", &ArcGroupFollow::pointDieSpeed)
        .field("spawnArea", &ArcGroupFollow::spawnArea);
}
REGISTER(ArcFollowOneShot, c) {}

namespace {
// In pixels. ARCING: widest wave. INTERVAL: longest piece. ARC_FACTOR: length of a usual bolt.
constexpr double ARCING = 70, INTERVAL = 30, ARC_FACTOR = 200;
constexpr double FORK_CHANCE = 0.7;
constexpr double TRAIL_SPEED = 2500;
Random& dice() { return Program::current->random; }

// The random sideways waves of one bolt.
struct Swing {
    // `wave` is the height in pixels: a length of 200 with an intensity of 1 gives up to 40, and
    // the cap is 70. `scatter` grows with the length beyond `calm`: with a wildness of 70 and a
    // calm of 20, a bolt of 50 pixels gets 30, so `stray` gives -15 to 15. From 90 pixels on it
    // has the full 70.
    double wave, turns, scatter;
    Swing(double length, const ArcEmitter& by, double calm)
        : wave(std::min(length / ARC_FACTOR * by.arcIntensity * 40 * dice().real(), ARCING)),
          turns(dice().real() + 1),
          scatter(by.arcWildness * clamp((length - calm) / std::max(by.arcWildness, 0.1), 0, 1)) {}
    // `stretch` is drawn again for each point, which makes the sine uneven. A whole bolt shows
    // about 0.6 to 1.5 waves. `bendTime` shifts their start, so that successive bolts differ.
    double at(size_t i, size_t count, double bendTime) const {
        double stretch = dice().real(1.2, 1.5);
        return std::sin(bendTime * 4 + double(i) * 0.5 * stretch / double(count) * TAU * turns) * wave;
    }
    double stray() const { return (dice().real() - 0.5) * scatter; }
};
} // namespace

// ---- common to both emitters ----

void ArcEmitter::onEnter() {
    join("customStyle");
    // A random start keeps emitters that enter together from firing in step.
    waited = dice().real();
    updateStyleColor();
}
void ArcEmitter::updateStyleColor() {
    styledLightColor = Style->mapColor(lightColor), styledDarkColor = Style->mapColor(darkColor);
}
void ArcEmitter::pass(double dt) {
    time = wrap(time + dt * 10, 0.0, 1.0), bendTime = wrap(bendTime + dt, 0.0, 1.0);
    waited += dt;
}
// Starts a new wait even if the roll fails, so the next try comes after 70 to 100 % of
// `spawnInterval`. With a `randomInterval` of 0.7, the chance is 30 % when `time` is 0, and
// certain once `time` is above 0.7.
bool ArcEmitter::isTime() {
    if (waited < spawnInterval) return false;
    waited = dice().real() * spawnInterval * 0.3;
    return dice().real() > randomInterval - time;
}
void ArcEmitter::place(Arc* bolt, bool fork) const {
    auto bright = [this](Colour colour) {
        // Only the alpha is capped at 1; the colour itself may get brighter than that.
        return (colour * extraPower).withAlpha(std::min(colour.a * extraPower, 1.0));
    };
    bolt->fork = fork;
    bolt->lightColor = bright(styledLightColor), bolt->darkColor = bright(styledDarkColor);
    bolt->darkColorMod = darkColorAlpha, bolt->alphaMod = opacity(), bolt->ttlFactor = arcTtlFactor;
    // Comes last, because the bolt reads `fork` and its points when it enters the tree.
    Battlefield::addEffect(bolt);
}

// ---- bolts to a target ----

void TeslaArc::strike(Vec2 from, Vec2 to) {
    // The emitter stays at `from` and keeps the target, so later timed bolts take this path too.
    setGlobalPosition(from);
    target = to;
    forceCreateArc();
}
void TeslaArc::forceCreateArc() {
    if (!isVisibleInTree()) return;
    curvature = dice().real(-randomCurvature, randomCurvature);
    // The bolt ends on a circle around the target, not at its centre, so repeated strikes hit
    // different spots.
    createArc(globalPosition(), target + Vec2::fromAngle(dice().real(0, TAU)) * impactRadius);
}
void TeslaArc::frame(double dt) {
    if (!isVisibleInTree()) return;
    pass(dt);
    if (!onlyManualSpawn && isTime()) forceCreateArc();
}

void TeslaArc::createArc(Vec2 pos, Vec2 tar, bool fork) {
    double length = pos.distanceTo(tar), radius = length / 2, turn = (tar - pos).angle();
    if (length < 1) return;
    // At least 5 pieces, so that even a short bolt has enough points for its forks. A length of
    // 100 gives 5 pieces of 20 pixels.
    auto count = size_t(std::max(std::floor(length / INTERVAL), 5.0));
    double piece = std::min(length / double(count), INTERVAL);
    Swing swing(length, *this, 20);
    if (fork) swing.wave *= -1.5, swing.turns *= 0.5;

    auto bolt = make<Arc>();
    auto& points = bolt->points;
    points.emplace_back();
    for (size_t i = 1; i < count; ++i) {
        // `bow` is the height of a half circle over the bolt: for a length of 100, it is 49 at x =
        // 40. `max` keeps rounding errors from giving the root a negative number.
        double x = length * double(i) / double(count),
               bow = std::sqrt(std::max(0.0, radius * radius - (x - radius) * (x - radius)));
        double aside =
            swing.at(i, count, bendTime) + swing.stray() + (fork ? 0 : bow * (curvature + baseCurvature));
        points.emplace_back(double(i) * piece, aside);
    }
    auto inWorld = [&](Vec2 point) { return pos + point.rotated(turn); };
    for (int more = fork ? 0 : dice().whole(1, 2); more > 0; --more) {
        // The first three points are left out. With 12 pieces, `from` is 3 to 7, so a start fork
        // joins the bolt there, and an end fork at point 5 to 9. The end point isn't in the list
        // yet, and the indices rely on that.
        size_t from = std::max<size_t>(size_t(dice().whole(0, int(double(count) / 1.5) - 1)), 3);
        from = std::min(from, points.size() - 1);
        if (dice().chance(FORK_CHANCE))
            createArc(inWorld(forkSpawnArea * dice().real(-1, 1)), inWorld(points[from]), true);
        if (showEndFork && dice().chance(FORK_CHANCE))
            createArc(tar, inWorld(points[points.size() - from]), true);
    }
    if (!fork && spawnSparksAtImpact) {
        auto sparks = makeScene<Node2D>("content/weapons/tesla/OrbImpactSparks");
        sparks->setPosition(tar);
        Battlefield::addEffect(sparks);
    }
    // Added without any swing, so that the bolt ends exactly at `tar`.
    points.emplace_back(length, 0);
    bolt->setPosition(pos), bolt->setRotation(turn);
    place(bolt, fork);
}

// ---- bolts along the emitter's own trail ----

void ArcGroupFollow::onBuilt() {
    // The trail isn't updated while hidden. Without this, the first bolt after showing would
    // stretch from the old place to the new one.
    visibilityChanged.connect(this, [this] {
        if (isVisibleInTree()) targetHistory.clear();
    });
}
void ArcGroupFollow::cut(double least, double most) {
    // Drops the oldest points, as they are at the end.
    targetHistory.resize(size_t(double(targetHistory.size()) * dice().real(least, most)));
}

void ArcGroupFollow::frame(double dt) {
    if (!isVisibleInTree()) return;
    Vec2 here = useGlobalPos ? globalPosition() : position();
    if (targetHistory.empty())
        targetHistory.push_back(here);
    else if (here.distanceTo(targetHistory[0]) > interval)
        targetHistory.insert(targetHistory.begin(), here + spawnArea.rotated(dice().real(0, TAU)));
    if (int(targetHistory.size()) > maxPoints) targetHistory.pop_back();
    pass(dt);
    // `isTime` is asked last, so that a trail too short for a bolt doesn't use up the wait.
    bool byTime = timeBaseSpawn && targetHistory.size() > 1 && isTime();
    if (byTime || int(targetHistory.size()) > lengthBasedSpawnThreshold) {
        createArc(targetHistory);
        // The rest of the trail stays, so the next bolt overlaps this one. After a bolt by length,
        // 9 points become 6 to 8.
        byTime ? cut(0.3, 0.8) : cut(0.7, 0.9);
    }
    // The trail loses up to about 20 points a second. With points 20 pixels apart, it grows only
    // if the emitter moves faster than roughly 400 pixels a second.
    if ((sinceLoss += dt) <= pointDieSpeed) return;
    sinceLoss = 0;
    if (!targetHistory.empty()) targetHistory.pop_back();
}

void ArcGroupFollow::createArc(std::vector<Vec2> points, bool fork) {
    size_t count = points.size();
    if (count < 2) return;
    // The directions need the unbent trail, as `points[i - 1]` has already been moved when point i
    // is bent.
    const std::vector<Vec2> straight = points;
    double turn = (points.back() - points[0]).angle();
    Swing swing(points[0].distanceTo(points.back()), *this, 10);
    if (fork) swing.wave *= -1.2, swing.turns *= 0.5, swing.scatter *= 2;
    for (size_t i = 1; i < count; ++i) {
        // The second sine is 0 at both ends and 1 in the middle, so the wave doesn't pull the ends
        // off the trail.
        double wave = swing.at(i, count, bendTime) * std::sin(double(i) / double(count - 1) * PI);
        points[i] += Vec2(0, wave + swing.stray()).rotated((straight[i] - straight[i - 1]).angle());
    }
    for (int more = fork ? 0 : dice().whole(1, 2); more > 0; --more) {
        if (!dice().chance(FORK_CHANCE)) continue;
        // A fork follows the newest 40 to 80 % of the bent trail, and swings up to 20 pixels to
        // one side and then to the other. If fewer than two points remain, the call returns
        // without a bolt.
        auto part = size_t(double(count) * dice().real(0.4, 0.8));
        Vec2 off = Vec2(0, dice().real(-0.1, 1) * 20 * dice().pick({-1, 1})).rotated(turn);
        std::vector<Vec2> branch(points.begin(), points.begin() + std::ptrdiff_t(part));
        for (size_t j = 0; j < part; ++j) branch[j] += off * std::sin(double(j) / double(part) * TAU);
        createArc(branch, true);
    }
    auto bolt = make<ArcFollow>();
    // Moved only now, because the forks copy from these points.
    bolt->points = std::move(points);
    place(bolt, fork);
}

// Needs `start` and `target` beforehand. 1000 pixels take 0.4 seconds, or 0.8 with a `speed` of 2.
// Bolts already released live on after this node is freed.
void ArcFollowOneShot::onReady() {
    auto trail = child<ArcGroupFollow>();
    trail->setGlobalPosition(start);
    tween()
        .feed(0, 1, start.distanceTo(target) / TRAIL_SPEED * speed,
              [this, trail](double share) { trail->setGlobalPosition(start.lerp(target, share)); })
        .call([this] { free(); });
}
