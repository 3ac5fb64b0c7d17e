// How the company's labels look, and which code they carry.
#pragma once

#include "norvo/upkeep/settings_panel.h"
#include "panels/ETKF.h"

namespace norvo {

class LabelSettingsPanel final : public SettingsPanel<ETKF::Options> {
    void load() override;
    Result store(const Options& wanted) override;
    void grey() override;
    Refusal check() override;
};

}
