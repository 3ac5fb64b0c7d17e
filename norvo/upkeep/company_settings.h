// The options of the open company, kept in its status record and in the common data.
#pragma once

#include "norvo/upkeep/settings_panel.h"
#include "panels/XAZI.h"

namespace norvo {

class CompanySettings final : public SettingsPanel<XAZI::Options> {
    void load() override;
    void grey() override;
    Refusal check() override;
    Result store(const Options& wanted) override;
};

}
