// The panels that unlink open items, or deferred VAT, from the journal entries of a period.
#pragma once

#include "common/errors.h"
#include "norvo/prints/panel.h"
#include "panels/UIVD.h"
#include "panels/UPAP.h"

namespace norvo {

// They ask first, and say how many entries it were.
Result do_unlink_paperte(const Range<DayNumber>& period);  // open items
Result do_unlink_ivadiff(const Range<DayNumber>& period);  // deferred VAT

template <class Given, auto unlink> class UnlinkingPanel final : public Panel<Given> {
public:
    Result run(const Given& wanted) override
    {
        const Result result = unlink(wanted.period);
        if (result.ok())
            this->close();
        return result;
    }

private:
    Refusal check() override
    {
        const Range<DayNumber>& period = this->options.period;
        if (period.from && period.to)
            return {};
        return {refusal::wrong_period, period.from ? period.to : period.from};
    }
};

using ItemUnlinkingPanel = UnlinkingPanel<UPAP::Options, do_unlink_paperte>;
using DeferredVatUnlinkingPanel = UnlinkingPanel<UIVD::Options, do_unlink_ivadiff>;

}
