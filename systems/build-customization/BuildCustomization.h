// What differs between the builds of the game: asked by the name of a flag, fixed once at the start.
#pragma once
#include "engine/scene/Service.h"

class BuildCustomizationService : public Node {
    NODE(BuildCustomizationService, Node)
public:
    enum CloudLeaderboardMode { STEAM, CLOUD_SOLO, CLOUD_MULTI, CLOUD_SOLO_MULTI };

    // What decides about them: the name that the system gives itself, and tags compiled into the build.
    struct Inputs {
        std::string platformName = "Linux"; // or "Morvik_" and a console
        bool morvik = false, deliveryBuild = false, finalBuild = false, disableMods = false;
        bool forceCloud = false;
    };
    static Dict featuresFor(const Inputs& inputs);

    Value has_feature(std::string_view tag) const { return features.get(Value(tag), Value(false)); }
    Dict features;

    void onBuilt() override;
};

inline Service<BuildCustomizationService> BuildCustomization;
