// The turnover index of articles in the session's warehouse, worked out from their movements up to today.
#pragma once

#include "norvo/prints/panel.h"
#include "panels/CIDR.h"

#include <functional>
#include <string_view>

namespace norvo {

using TurnoverProgress = std::function<void(int days_counted, int days)>;

// Stores it in the article, for the year in view. Answers 1, or 0 for one without movements in its period,
// which keeps the index that it has.
Result calcola_indice_di_rotazione(
    std::string_view article, DayNumber last_day = today(), const TurnoverProgress& progress = {});
void turnover_from_form(std::string_view article);  // the same; a failure is told

class TurnoverPanel final : public Panel<CIDR::Options> {
public:
    Result run(const Options& wanted) override;
};

}
