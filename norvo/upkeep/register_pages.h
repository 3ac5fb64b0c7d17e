// The firm's name and a number on blank sheets, on which a fiscal register is printed later.
#pragma once

#include "norvo/prints/panel.h"
#include "panels/INTE.h"

namespace norvo {

class RegisterPages final : public Panel<INTE::Options> {
public:
    Result run(const Options& wanted) override;

private:
    void start() override;
    Refusal check() override;
};

}
