// The journal's entries with their rows, for checking: no book, and nothing is stored.
#pragma once

#include "norvo/prints/panel.h"
#include "panels/LIPN.h"

namespace norvo {

void list_primanota(LIPN::Options wanted);
void list_primanota_from_form(std::int32_t entry);  // one entry alone

class JournalListingPanel final : public Panel<LIPN::Options> {
public:
    Result run(const Options& wanted) override { return list_primanota(wanted), 0; }

private:
    void start() override;
    void rules() override;
    Refusal check() override;
    bool command_key(char32_t letter) override;
};

}
