// How this computer exchanges files: with another branch, by the clock, and with a supplier's service.
#pragma once

#include "norvo/exchange/link_settings.h"
#include "norvo/upkeep/settings_panel.h"
#include "panels/XQVL.h"

namespace norvo {

class LinkPanel final : public SettingsPanel<XQVL::Options> {
    void load() override;
    void grey() override;
    Refusal check() override;
    Result store(const Options& wanted) override;
    Result run_second(const Options& wanted) override;  // a trial with what the window shows

    std::string XQVL::Options::*hour_of_two_steps() const;
    bool sets_exchange_up(const Options& wanted) const;
    LinkSettings changed_by(const Options& wanted) const;
};

}
