// The options of this installation, kept in its configuration.
#pragma once

#include "norvo/upkeep/settings_panel.h"
#include "panels/XPRO.h"

namespace norvo {

class ProgramSettings final : public SettingsPanel<XPRO::Options> {
    std::int32_t may_open() override;
    void load() override;
    void load_printers();
    void grey() override;
    Refusal check() override;
    Result store(const Options& wanted) override;
};

}
