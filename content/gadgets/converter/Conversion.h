// The conversions that a converter offers. Peers send only the number of a conversion, as each of them knows
// its rate from the team's properties.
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
inline constexpr std::array OFFERED_CONVERSIONS{// in the order in which the popup shows them
                                                ConversionType::WATER_TO_IRON, ConversionType::IRON_PER_WATER,
                                                ConversionType::IRON_PER_COBALT,
                                                ConversionType::COBALT_TO_IRON, ConversionType::IRON_TO_IRON};

struct Conversion {
    std::string from, to; // names of resources
    int resourcesIn = 0, resourcesOut = 0;
    double time = 0; // as a share of the break between two waves
    double seconds(const std::string& teamId) const;

    static Conversion of(ConversionType type, const std::string& teamId);
    bool isOffered() const { return resourcesIn > 0 && resourcesOut > 0; }
    bool enoughResources(const std::string& teamId) const;
};
