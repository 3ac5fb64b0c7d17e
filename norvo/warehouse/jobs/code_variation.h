// Puts one code in the place of another, in one field of many cards.
#pragma once

#include "norvo/prints/panel.h"
#include "panels/VARC.h"

namespace norvo {

// A field that holds the code of a card of another archive.
struct CodedField {
    std::string title;
    Field field;
    Code refers_to = 0;
};
std::vector<CodedField> coded_fields(Code archive);  // as the panel offers them

class CodeVariationPanel final : public Panel<VARC::Options> {
public:
    Result run(const Options& wanted) override;

private:
    void start() override;
    void rules() override;
    Refusal check() override;
};

}
