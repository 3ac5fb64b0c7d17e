// The framework agreements of a period on paper: one after the other, or under their articles.
#pragma once

#include "norvo/prints/panel.h"
#include "panels/LIAC.h"

namespace norvo {

class AgreementsPanel final : public Panel<LIAC::Options> {
public:
    Result run(const Options& wanted) override;

private:
    void rules() override;
};

}
