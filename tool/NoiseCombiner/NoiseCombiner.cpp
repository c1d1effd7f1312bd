/*
 * Draws the large and the small viability noise of a default MapArchetype as one grey picture, at
 * the start and at each press of AnewButton or F2, and keeps the picture for export.
 */
#include "tool/NoiseCombiner/NoiseCombiner.h"
#include "engine/render/Texture.h"
#include "engine/ui/Picture.h"
#include "game/mine/MapArchetype.h"

REGISTER(NoiseCombiner, c) {}

constexpr int PICTURE_SIZE = 256;

void NoiseCombiner::onBuilt() {
    Super::onBuilt();
    press("AnewButton", [this] { combine(); });
    onKey("f2", [this] { combine(); });
    press("ExportButton", [this] {
        Bytes png = image.toPng();
        save(OUT, std::string(png.begin(), png.end()));
    });
}
void NoiseCombiner::onReady() {
    Super::onReady();
    combine();
}

void NoiseCombiner::combine() {
    MapArchetype plan;
    plan.ensureNoiseExists();
    Noise large = plan.viabilityLargeNoise.noise, small = plan.viabilitySmallNoise.noise;
    large.seed = Program::current->random.whole(), small.seed = Program::current->random.whole();
    double ofLarge = plan.viabilityLargeNoiseStrength, ofSmall = plan.viabilitySmallNoiseStrength;
    image = Image(PICTURE_SIZE, PICTURE_SIZE, Image::Format::Rgb);
    for (int y = 0; y < PICTURE_SIZE; ++y)
        for (int x = 0; x < PICTURE_SIZE; ++x) {
            // The weighted mean stays between the two noises. With strengths 3 and 1, heights of 1
            // and -1 give 0.5, which becomes a grey of 0.75; a height of -1 is black.
            double height = (large.at(x, y) * ofLarge + small.at(x, y) * ofSmall) / (ofLarge + ofSmall);
            image.setPixel(x, y, Colour(1, 1, 1) * (0.5 + height / 2));
        }
    // The texture gets a copy, as the export still needs image.
    descendant<Picture>("Noise")->setPicture(Texture::of(Image(image)));
    tell("Both noises, as strong as they are in mines");
}
