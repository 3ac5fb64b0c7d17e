// The verification of stock as a person runs it: with a print of the articles that differ.
#pragma once

#include "norvo/prints/panel.h"
#include "panels/VERG.h"

#include <string_view>

namespace norvo {

class StockVerificationPanel final : public Panel<VERG::Options> {
public:
    Result run(const Options& wanted) override;
};

// One article of the session's warehouse; it is always corrected.
void verif_giacenza_singolo(std::string_view article);

}
