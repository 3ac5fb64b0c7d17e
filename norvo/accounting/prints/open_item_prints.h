// The panel of all prints of open items.
#pragma once

#include "norvo/prints/panel.h"
#include "panels/LIPA.h"

namespace norvo {

void list_paperte(LIPA::Options wanted);
void scadenzario_from_form(std::string_view party);  // the schedule of one customer or supplier

class OpenItemPrintsPanel final : public Panel<LIPA::Options> {
public:
    Result run(const Options& wanted) override { return list_paperte(wanted), 0; }

private:
    void rules() override;

    bool is_without_end = false;
    Range<std::string> other_parties;  // summaries have their own
};

}
