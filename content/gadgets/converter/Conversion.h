// What a converter can make of a team's stock. Upgrades set the rates; the number of a trade is all that
// others need to be told.
#pragma once
#include <array>
#include <cstdint>
#include <string>

enum class ConversionType : uint8_t {
    NONE,
    WATER_TO_IRON,
    IRON_PER_WATER,
    COBALT_TO_IRON,
    IRON_PER_COBALT,
    IRON_TO_IRON
};
inline constexpr std::array OFFERED_CONVERSIONS{// as they are listed
                                                ConversionType::WATER_TO_IRON, ConversionType::IRON_PER_WATER,
                                                ConversionType::IRON_PER_COBALT,
                                                ConversionType::COBALT_TO_IRON, ConversionType::IRON_TO_IRON};

struct Conversion {
    std::string from, to; // resources
    int resourcesIn = 0, resourcesOut = 0;
    double time = 0; // in breaks between two waves

    static Conversion of(ConversionType type, const std::string& teamId);
    bool isOffered() const { return resourcesIn > 0 && resourcesOut > 0; }
    bool enoughResources(const std::string& teamId) const;
};
