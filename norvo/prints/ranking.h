// The best entries of a statistic, best first: it is filled during the scan and printed after it.
#pragma once

#include "norvo/prints/report.h"

#include <algorithm>
#include <functional>
#include <vector>

namespace norvo {

template <class Entry> class Ranking {
public:
    using Above = std::function<bool(const Entry& entry, const Entry& other)>;

    explicit Ranking(Above ranks_above, std::size_t places = 48)
        : ranks_above(std::move(ranks_above))
        , places(places)
    {
    }

    // Of equal entries the earlier one stays ahead; the last one falls out of a full list.
    void add(Entry entry)
    {
        const auto below
            = std::ranges::find_if(entries, [&](const Entry& other) { return ranks_above(entry, other); });
        entries.insert(below, std::move(entry));
        if (entries.size() > places)
            entries.pop_back();
    }

    auto begin() const { return entries.begin(); }
    auto end() const { return entries.end(); }
    std::size_t size() const { return entries.size(); }

private:
    Above ranks_above;
    std::size_t places;
    std::vector<Entry> entries;
};

// Has `print` put each entry on the page, with a progress bar of its own, and answers their sum by `+=`. The
// caller prints that, unless the report has stopped.
template <class Entry, class Print>
Entry printhits(BasicReport& report, const Ranking<Entry>& ranking, const Print& print)
{
    Entry totals {};
    report.phase(static_cast<std::int32_t>(ranking.size()));
    for (const Entry& entry : report.walk(ranking)) {
        print(entry);
        totals += entry;
    }
    return totals;
}

}
