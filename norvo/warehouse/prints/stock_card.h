// The warehouse card of an article: its opening stock, and its movements by date.
#pragma once

#include "norvo/prints/panel.h"
#include "panels/SCHE.h"

#include <string_view>

namespace norvo {

class StockCardPanel final : public Panel<SCHE::Options> {
public:
    Result run(const Options& wanted) override;

private:
    void rules() override;
    Refusal check() override;
};

// Of its own goods in the session's warehouse, straight to the viewer.
void mgscheda_from_form(std::string_view article);

}
