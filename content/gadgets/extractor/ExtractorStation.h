// A station that breeds worms and hands out extractors.
#pragma once
#include "content/gadgets/PackStation.h"

class ExtractorStation : public PackStation {
    NODE(ExtractorStation, PackStation)
public:
    ExtractorStation() : PackStation("extractor", ".extractor.units", ".extractor.buildcycles") {}
    void onReady() override;

protected:
    void showState() override;
    void showProgress() override;
    void present() override;
};
