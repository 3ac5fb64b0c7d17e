// Lots on paper: their list, those of an article, the history of one, and their verification.
#pragma once

#include "norvo/prints/panel.h"
#include "panels/LILO.h"
#include "panels/VERL.h"

namespace norvo {

class LotListPanel final : public Panel<LILO::Options> {
public:
    Result run(const Options& wanted) override;
};

class LotVerificationPanel final : public Panel<VERL::Options> {
public:
    Result run(const Options& wanted) override;
};

// Both straight to the viewer.
void lista_lotti_from_form(std::string_view article);
void loscheda_from_form(std::int32_t lot);  // all that has moved it

}
