// Operations of `Data` beyond reading and writing properties.
#pragma once
#include "engine/core/ClassInfo.h"
#include "engine/math/Random.h"
#include "engine/math/Vec2.h"
#include <string>
#include <vector>

class Node;
class Texture;
struct Loadout;

struct StoreTools {
    // Changes a Kolv's health, only on the host; negative amounts are damage. All changes must go through
    // here, as a resurrection or paid repairs may save the Kolv from destruction, see KolvHealth.cpp.
    void changeKolvHealth(double amount, const std::string& teamId) const;

    // Random numbers without long streaks: the sum of all numbers drawn under one name stays within
    // `threshold` of its mean. Always use the same bounds with a name.
    int stabilizedRandomInt(int minBound, int maxBound, const std::string& deltaPropertyName,
                            int threshold) const;
    double stabilizedRandomFloat(double minBound, double maxBound, const std::string& deltaPropertyName,
                                 double threshold) const;
    // Shuffles a list; the same seed always gives the same order.
    template <class T> static std::vector<T> seedShuffle(std::vector<T> list, int64_t seed) {
        for (size_t left = list.size(); left > 0; ++seed) {
            auto drawn = size_t(Random(uint64_t(seed)).real() * double(left));
            std::swap(list[--left], list[drawn]);
        }
        return list;
    }

    // Replaces or removes choices in a stored loadout that are locked or no longer exist.
    void sanitizeLoadout(Loadout& loadout) const;

    static std::string worldScene(const std::string& worldId);
    static std::string startCaptialized(std::string text);
    // The direction of `v` as a unit vector. If an axis is less than `rad` radians away, returns the axis
    // instead.
    static Vec2 snapVectorToDirections(Vec2 v, double rad);
    static std::string getKeyClass(const std::string& key); // ".kolv.health" of "team1.kolv.health"
    static Shared<Texture> loadIconOrFallback(const std::string& path);
    static bool isDestructable(const Node* node);
};
