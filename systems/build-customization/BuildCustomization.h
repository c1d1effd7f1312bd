// The differences between builds of the game, as named flags. They are fixed when the program starts.
#pragma once
#include "engine/scene/Service.h"

class BuildCustomizationService : public Node {
    NODE(BuildCustomizationService, Node)
public:
    enum CloudLeaderboardMode { STEAM, CLOUD_SOLO, CLOUD_MULTI, CLOUD_SOLO_MULTI };

    // What the flags are derived from: the name of the system, tags of the build, and GameWorld::forceCloud.
    struct Inputs {
        std::string platformName = "Linux"; // or "Morvik_" and a name, mostly that of a console
        bool morvik = false, deliveryBuild = false, finalBuild = false, disableMods = false;
        bool forceCloud = false;
    };
    static Dict featuresFor(const Inputs& inputs);

    Value hasFeature(std::string_view tag) const { return features.get(Value(tag), Value(false)); }
    Dict features;

    void onBuilt() override;
};

inline Service<BuildCustomizationService> BuildCustomization;
