// A conversion in the converter's popup: what goes in, what comes out, and how long it takes.
#pragma once
#include "content/gadgets/GadgetPopup.h"
#include "content/gadgets/converter/Conversion.h"

class ConversionOption : public PopupOption {
    NODE(ConversionOption, PopupOption)
public:
    ConversionType type = ConversionType::NONE;
    void fill(const Conversion& conversion, const std::string& teamId, bool isFree);
};
