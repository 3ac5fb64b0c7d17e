// The running totals of the VAT registers, and of the purchases by which takings are apportioned. Those of
// settlement 0 hold what the definitive registers of the year have printed; each settlement has its own. Of
// the last closed VAT year the purchases stay, whole: the takings of January may go by them.
#pragma once

#include "norvo/accounting/prints/vat_sums.h"
#include "records/TBPI.h"

namespace norvo {

using VatProgressive = Record<TBPI::Stored>;

struct ProgressiveOwner {
    std::int32_t settlement = 0;
    int year = 0;
};

// A record for each VAT code, in their order; none is stored.
std::vector<VatProgressive> progressives_of(const VatRegister& book, const RegisterSums& sums);

enum class Counting { add, take_back };

Result count_progressives(const std::vector<VatProgressive>& rows, ProgressiveOwner owner, Counting counting);
Result read_purchases_for_resale(ProgressiveOwner owner, std::map<std::string, rules::Dec>& taxables);
Result count_purchases_for_resale(
    const std::map<std::string, rules::Dec>& taxables, ProgressiveOwner owner, Counting counting);
Result remove_totals_of(std::int32_t settlement);

// Ends at the first change that fails.
Result change_each(auto&& records, const auto& change)
{
    for (auto& record : records)
        if (const Result changed = change(record); !changed.ok())
            return changed;
    return records.result();
}

}
