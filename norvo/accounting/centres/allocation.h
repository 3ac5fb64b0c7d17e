// How an amount booked on an account is divided among cost and revenue centres.
#pragma once

#include "kt4/base/date.h"
#include "kt4/base/error.h"
#include "rules/decimal.h"

#include <string>
#include <string_view>
#include <vector>

namespace norvo {

struct CentreShare {
    std::string centre;
    std::string account;  // none: the one that the amount is booked on
    rules::Dec percentage;
    rules::Dec value;
    DayNumber accrual_from = 0;
    DayNumber accrual_to = 0;
    bool off_budget = false;
    bool repeatable = false;
    std::string job;
    bool operator==(const CentreShare&) const = default;
};
using Allocation = std::vector<CentreShare>;

// An amount of a journal entry, as its card states it.
struct Booking {
    std::string account;
    rules::Dec amount;
    DayNumber date = 0;  // proposed shares accrue on it
};

bool date_is_in_gest_cori(DayNumber date);  // the company keeps centres, and did on that day

enum class CentreKind { none, cost, revenue, other };
CentreKind kind_by_ledger_group(std::string_view account);  // never `other`
// Where the company allocates by the accounts' own cards, those that say so are of the kind `other`.
CentreKind kind_to_allocate(std::string_view account);

// ---- Proposals. The largest share takes what rounding leaves.

// Adds a share for each row of the template of that number.
Result splitta_valore_nelle_ripartizioni(Allocation& shares, std::int32_t split, const Booking& booking);
// The same by the first of these that has a code: `split`, the account's template, the account itself. Where
// no template has it, by the company's for costs or for revenues.
Result riempieDDSCostiRicavi(
    Allocation& shares, const Booking& booking, CentreKind kind, std::string_view split = {});
// Where the account's template has divided the amount, the shares get its percentages, to divide another one.
void recall_percentages(Allocation& shares, const Booking& booking);
// Each share keeps its percentage of a new amount; those without an account take this one.
void riempieDDSCostiRicavifromImporto(
    Allocation& shares, const rules::Dec& amount, std::string_view account = {});

// ---- Figures

rules::Dec allocated(const Allocation& shares);
int check_val_cori(const rules::Dec& amount, const Allocation& shares);  // their sum compared with it
// The value in percent of the amount.
rules::Dec calcola_perc(const rules::Dec& value, const rules::Dec& amount);
// Shares that make up the whole amount make up 100 too.
void complete_percentages(Allocation& shares, const rules::Dec& amount);
void take_percentages_from_values(Allocation& shares, const rules::Dec& amount);

}
