// What many parts of the game ask of `Data` beside its values.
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
    // The one writer of a Kolv's health, on the host: negative is damage. What would destroy the Kolv may be
    // met by a resurrection or by repairs that the team pays for, see KolvHealth.cpp.
    void changeKolvHealth(double amount, const std::string& teamId) const;

    // Chance without long streaks: over all draws under one name, the results never stray further than the
    // threshold from their mean. A name always goes with the same bounds.
    int stabilizedRandomInt(int minBound, int maxBound, const std::string& deltaPropertyName,
                            int threshold) const;
    double stabilizedRandomFloat(double minBound, double maxBound, const std::string& deltaPropertyName,
                                 double threshold) const;
    // Another order, the same for the same seed.
    template <class T> static std::vector<T> seedShuffle(std::vector<T> list, int64_t seed) {
        for (size_t left = list.size(); left > 0; ++seed) {
            auto drawn = size_t(Random(uint64_t(seed)).real() * double(left));
            std::swap(list[--left], list[drawn]);
        }
        return list;
    }

    // What a stored loadout names and the game no longer has, or has not unlocked, gives way to the default.
    void sanitizeLoadout(Loadout& loadout) const;

    static std::string worldScene(const std::string& worldId);
    static std::string startCaptialized(std::string text);
    static Vec2 snapVectorToDirections(Vec2 v, double rad); // to one of four, if it is that close
    static std::string getKeyClass(const std::string& key); // ".kolv.health" of "team1.kolv.health"
    static Shared<Texture> loadIconOrFallback(const std::string& path);
    static bool isDestructable(const Node* node);
};
