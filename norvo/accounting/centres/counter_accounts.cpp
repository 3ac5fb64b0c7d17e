/*
 * Works out the shares of one place in an entry from the accounts on the opposite side. Each
 * counter-account is first turned into an origin: the account itself, the cost or revenue booked
 * by the invoice behind an open item, or what the party's card states. Each origin then divides
 * its amount into shares, and these are joined into one list whose percentages are worked out
 * again at the end. The caller's shares are replaced after all rows have been read without
 * failure.
 */
#include "norvo/accounting/centres/counter_accounts.h"

#include "database/records.h"
#include "records/DBCF.h"
#include "records/DBSK.h"
#include "rules/account_code.h"

#include <optional>

namespace norvo {

namespace {

// Whose template is proposed.
struct Origin {
    std::string account;
    CentreKind kind;
    std::string split = {};
};

}

std::string account_behind(std::string_view code)
{
    if (database::is_party(code))
        return find_record(DBCF::by_code(code))[DBCF::CFsk];
    return rules::is_sub_account(code) ? std::string(code) : "";
}

static std::optional<Origin> origin_in_account(const std::string& account)
{
    if (!rules::is_sub_account(account) || !has_record(DBSK::by_code(account)))
        return {};
    // An account that isn't a cost counts as revenue here, also where its group is neither.
    const bool is_cost = kind_by_ledger_group(account) == CentreKind::cost;
    return Origin {account, is_cost ? CentreKind::cost : CentreKind::revenue};
}

// The cost or revenue of the invoice that opened an item.
static std::string account_booked_by(std::int32_t entry)
{
    const auto first = find_record(DBRN::by_entry(entry, 1));
    const auto second = find_record(DBRN::by_entry(entry, 2));
    // Row 1 comes before row 2. The last candidate is returned untested, as origin_in_account()
    // tests whatever it gets.
    for (const std::string& account :
        {first[DBRN::debit_account], first[DBRN::credit_account], second[DBRN::credit_account]})
        if (rules::is_sub_account(account))
            return account;
    return second[DBRN::debit_account];
}

static std::optional<Origin> origin_of(const std::string& account, const std::string& open_item)
{
    if (!database::is_party(account))
        return origin_in_account(account);
    // An item of the former program names no entry, nor does one whose journal is printed.
    const std::int32_t invoice
        = open_item.empty() ? 0 : find_record(database::item_key(account, open_item))[DBPA::entry];
    // Once the item names an entry, that entry decides. If its account gives no origin, the
    // party's card isn't tried instead.
    if (invoice != 0)
        return origin_in_account(account_booked_by(invoice));
    const auto party = find_record(DBCF::by_code(account));
    if (!party)
        return {};
    const bool is_supplier = rules::account_kind(account) == rules::AccountKind::supplier;
    return Origin {
        party[DBCF::CFsk], is_supplier ? CentreKind::cost : CentreKind::revenue, party[DBCF::CFrp]};
}

Result propose_by_counter_accounts(const JournalEntry& entry, EntryPlace place, Allocation& shares)
{
    const Booking own = booking_at(entry, place);
    const int other_side = place.side == DBRB::first_account ? DBRB::second_account : DBRB::first_account;
    const bool in_own_row = !booking_at(entry, {place.row, other_side}).account.empty();
    std::optional<Allocation> proposed;
    for (int row = 1; const GeneralRow& stated : entry.rows) {
        const Booking counter = booking_at(entry, {row, other_side});
        // With a counter-account in its own row, place row 2 takes row 2 alone; without one it
        // takes every row but 2. The row number is raised here, so the booking above must be read
        // first.
        const bool counts = (row++ == place.row) == in_own_row;
        const auto origin = counts ? origin_of(counter.account, stated.open_item) : std::nullopt;
        if (!origin)
            continue;
        Allocation part;
        // Within one row both sides share the amount of the place. Across rows each
        // counter-account divides its own.
        const Booking booking {origin->account, in_own_row ? own.amount : counter.amount, own.date};
        if (const Result read = riempieDDSCostiRicavi(part, booking, origin->kind, origin->split); !read.ok())
            return read;
        if (!proposed)
            proposed.emplace();
        for (CentreShare& share : part) {
            share.account = origin->account;
            proposed->push_back(share);
        }
    }
    if (proposed) {
        shares = *proposed;
        // Each part was divided by its own amount, so the percentages must be restated on the
        // whole: single shares of 300 and 100 become 75 and 25.
        take_percentages_from_values(shares, allocated(shares));
    } else if (in_own_row) {
        // No origin was found: the shares that came in stay, and name the account of the place
        // itself.
        for (CentreShare& share : shares)
            share.account = own.account;
    }
    return 0;
}

}
