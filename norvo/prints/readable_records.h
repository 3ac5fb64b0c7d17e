// The records of a plain list, in the order of a key. Those that can't be read are left out, and told at its
// end. Where totals would be wrong without them, a report walks a scan, which fails.
#pragma once

#include "norvo/prints/range_scan.h"
#include "norvo/prints/report.h"
#include "norvo/session/session.h"

#include <functional>

namespace norvo {

class ReadableRecords {
public:
    explicit ReadableRecords(BasicReport& report)
        : report(report)
    {
    }

    using Take = std::function<void(std::span<const std::byte> record)>;
    // Every one is a step. After a damaged one come those beyond `last` too: `take` tells them apart.
    void each(
        const archinfo& archive, int key, const Take& take, ConstBytes first = {}, ConstBytes last = {});
    template <class Of> void each(const KeyRange<Of>& range, const Take& take)
    {
        const auto& [first, last] = range;
        each(*getnamedarchinfo(Of::code), first.number, take, first.bytes(), last.bytes());
    }
    bool finish();  // of the report

private:
    BasicReport& report;
    const archinfo* damaged = nullptr;
    int left_out = 0;
};

}
