// When and in what parts a document is paid, by its payment terms; and whether a date suits the fiscal year.
#pragma once

#include "kt4/base/date.h"
#include "kt4/base/error.h"
#include "rules/money.h"

#include <array>
#include <optional>
#include <span>
#include <vector>

namespace rules {

inline constexpr int most_instalments = 12;

enum class DueDay { any = 0, fixed = 2, end_of_month = 3, middle_or_end = 4 };

// Where the VAT goes, and whether the terms name percentages.
namespace vat_split {
inline constexpr int over_all = 1;
inline constexpr int on_first = 2;
inline constexpr int over_two = 3;
inline constexpr int first_is_vat = 4;         // the first instalment carries nothing else
inline constexpr int first_two_carry_vat = 5;  // the first nothing else
inline constexpr int on_first_by_percentages = 6;
inline constexpr int over_two_by_percentages = 7;
inline constexpr int over_all_by_percentages = 8;
}

struct PaymentTerms {
    int instalments = 1;
    bool own_intervals = false;  // one for each instalment; else that of the second holds for all others
    std::array<int, most_instalments> intervals {};  // days since the instalment before
    DueDay due_day = DueDay::any;
    int fixed_day = 0;
    std::array<int, 2> excluded_months {};
    int vat = vat_split::over_all;
    std::array<Dec, most_instalments> percentages;
};

struct Instalment {
    DayNumber due = 0;
    LireEuro amount;
};

}

rules::PaymentTerms payment_terms(std::span<const std::byte> record);  // of 'TBPG'
// The instalments of a document: their amounts add up to taxable and VAT, to the cent. `day` is the company's
// due day after an excluded month.
std::vector<rules::Instalment> fill_scadenze(DayNumber document, const rules::LireEuro& taxable,
    const rules::LireEuro& vat, const rules::PaymentTerms& terms, int day = rules::settings().due_day);

// ---- One due date, and its steps

// Multiples of 30 days count as months; then the fixed day, then the excluded months.
DayNumber CalcScadenza(
    DayNumber date, int days, rules::DueDay kind, int fixed_day, int month1, int month2, int day);
DayNumber addmonths(DayNumber date, int months);  // 31 January and a month is the last of February
DayNumber GiornoFisso(rules::DueDay kind, int fixed_day, DayNumber date);
DayNumber MeseEscluso(int month1, int month2, DayNumber date, int day);
int nextmonth(int month);

// ---- Dates and the fiscal year

Result check_data_in_esercizio_attivo(DayNumber date);     // -4033 outside the session's year
int date_is_in_gestione(DayNumber start, DayNumber date);  // -1 from `start` on, unless that is 0
int cdtsys(DayNumber date);                                // -1 before today, 0 today, 1 after

namespace rules {

DayNumber proposed_day();  // today; while working on the previous year, no later than its end

LireEuro sum_of(std::span<const Instalment> due);
// What somebody has typed over the terms' due dates of `former_day` holds for another day and sum, too: his
// days, and his shares. All else of `proposed` stays; so do the shares where the terms give the VAT a place
// of its own and nobody says how much of `former` it was.
void keep_typed(std::vector<Instalment>& proposed, const std::vector<Instalment>& former,
    DayNumber former_day, const PaymentTerms& terms, const std::optional<LireEuro>& former_vat = {});
// The same due dates for another sum.
std::vector<Instalment> in_their_shares(std::vector<Instalment> typed, const LireEuro& asked);

}
