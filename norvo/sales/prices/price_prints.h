// Prices on paper: of many articles, of kits with their components, and all those of one article.
#pragma once

#include "norvo/prints/panel.h"
#include "panels/LILI.h"

namespace norvo {

class PriceListPanel final : public Panel<LILI::Options> {
public:
    Result run(const Options& wanted) override;

private:
    void rules() override;
    Refusal check() override;
};

void stampa_prezzi(std::string_view article);  // straight to the viewer

}
