// A remittance pays the tax office what was withheld from the fees paid in one month.
#pragma once

#include "database/filed.h"
#include "kt4/base/error.h"
#include "norvo/accounting/fees/fee.h"
#include "norvo/session/fingerprint.h"
#include "records/DBRE.h"

#include <optional>
#include <span>
#include <string>
#include <vector>

namespace norvo {

using Remittance = WholeCard<DBPM::Stored, DBRE::Stored>;
using RemittanceRow = Record<DBRE::Stored>;

inline constexpr std::size_t most_tributes = 6;

struct TributeTotal {
    std::string code;
    rules::LireEuro amount;
    rules::LireEuro interest;
    rules::LireEuro total;
};
// In the order in which their codes first come. Lire go to the thousand, row after row.
std::vector<TributeTotal> ricalcola(std::span<const RemittanceRow> rows);
rules::LireEuro total_of(std::span<const TributeTotal> tributes);

// 0, or why the fee can't stand in that remittance.
std::int32_t check_fee_for_remittance(std::int32_t fee, int month, std::int32_t remittance);
// 0, or why the row can't be paid as it stands: its fee may have been corrected since it was saved.
Result check_row_for_remittance(RecordView<DBRE::Stored> row, int month, std::int32_t remittance);
// Of the fee of a consultant under the flat-rate scheme there is nothing to remit, and no tribute for it.
bool is_withheld_from(RecordView<DBPM::Stored> fee);
// Those paid in that month whose withholding is in no remittance, by date of payment.
Result fees_to_remit(int year, int month, std::vector<Fee>& fees);

// It and its fees.
Result read_content(const Remittance& remittance, Fingerprint& content);
// Its fees take its number, slip and date, and it is marked: all of that, or nothing. Refused when it isn't
// what was printed any more.
Result confirm_remittance(std::int32_t number, const std::optional<Fingerprint>& printed = {});
// The fees of `before` that `rows` don't name any more can be remitted again.
Result release_fees(const Remittance& before, std::span<const RemittanceRow> rows);
// Those that were confirmed with it take its slip and date, which may have been corrected since.
Result correct_fees(RecordView<DBPM::Stored> remittance, std::span<const RemittanceRow> rows);

}
