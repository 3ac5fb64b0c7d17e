/*
 * Adds account balances into the details of a balance sheet, then builds every higher item from
 * those details. Each item is first resolved into a map of details and factors, whether it has a
 * formula or sums what lies below it; the amounts are then worked out from that map alone. So
 * after a rounding difference is booked on a detail, all totals can be worked out again at little
 * cost. The items must stand in sheet order before calculate runs, and none may be added or moved
 * while it does.
 */
#include "rules/balance_sheet.h"

#include "common/ledger.h"
#include "kt4/base/text.h"

#include <algorithm>
#include <map>
#include <optional>
#include <unordered_map>

namespace rules {

// Balances are debit less credit, so a credit is unusual for assets and a debit for liabilities.
// Zero is never unusual.
static bool is_on_unusual_side(const Dec& balance, int kind_of_group)
{
    switch (kind_of_group) {
    case lskt::assets:
    case lskt::costs:
    case lskt::memorandum:
    case lskt::closing:
        return balance.sign() < 0;
    case lskt::liabilities:
    case lskt::revenues:
        return balance.sign() > 0;
    }
    return false;
}

void BalanceSheet::add_account(const SheetAccount& account, const std::string& other_item, int kind_of_group)
{
    const auto item_of = [&](const Dec& balance) {
        return !other_item.empty() && is_on_unusual_side(balance, kind_of_group) ? other_item : account.item;
    };
    const auto add = [&](const std::string& item, const TwoYears& balance) {
        accounts.push_back({item, account.code, account.description, balance});
    };
    const auto& [current, previous] = account.balance;
    // An account with 100 this year and -40 last year may belong to two items. It then becomes two
    // rows, each with zero in the other's year, so that neither year is counted twice.
    if (item_of(current) == item_of(previous))
        return add(item_of(current), account.balance);
    add(item_of(current), {current, {}});
    add(item_of(previous), {{}, previous});
}

std::vector<FormulaTerm> terms_of_formula(std::string_view formula)
{
    std::vector<FormulaTerm> terms;
    int sign = 1;
    while (!formula.empty()) {
        // Signs and blanks both end a code, but a blank leaves the sign alone: "+10 -20 30" adds
        // 10 and subtracts 20 and 30. Separators in a row give no empty term.
        const std::size_t end = std::min(formula.find_first_of("+- "), formula.size());
        if (end > 0)
            terms.push_back({to_capitals(formula.substr(0, end)), sign});
        if (end < formula.size() && formula[end] != ' ')
            sign = formula[end] == '-' ? -1 : 1;
        formula.remove_prefix(std::min(end + 1, formula.size()));
    }
    return terms;
}

std::string place_in_sheet(std::string code)
{
    // '\0' sorts before every other character, whereas '.' sorts after '-' and would put 17-BIS
    // between 17 and 17.1.
    std::ranges::replace(code, '.', '\0');
    return code;
}

namespace {

// The details that an item adds up, by their places, and how many times each; negative where it subtracts.
using Terms = std::map<std::size_t, std::int64_t>;

class Calculation {
public:
    explicit Calculation(BalanceSheet& sheet);

    void calc_saldi_dettaglio();
    void calc_saldi_nondettaglio();
    void book_differences(const SheetRounding& rounding);

private:
    const SheetItem* find(const std::string& code) const;
    const Terms& terms_of(std::size_t place);
    void include(Terms& sum, std::size_t place, int sign);
    Terms terms_in(const std::string& formula);
    Terms terms_below(std::size_t place);
    void book(const std::string& detail, const TwoYears& difference);

    BalanceSheet& sheet;
    std::vector<SheetItem>& items;
    std::unordered_map<std::string, std::size_t> places;
    // Empty until an item is first asked for. The vector keeps its size, so references that
    // terms_of hands out stay good while other items are expanded.
    std::vector<std::optional<Terms>> terms;
    // The path from the item first asked for down to the one at hand; meeting one of these again
    // means a circle.
    std::vector<std::size_t> being_expanded;
};

}

static TwoYears in_whole_euros(const TwoYears& amounts)
{
    return {amounts.current.at(0), amounts.previous.at(0)};
}

static TwoYears times(const TwoYears& amounts, std::int64_t factor)
{
    const auto& [current, previous] = amounts;
    return {current.times(factor, current.decimals()), previous.times(factor, previous.decimals())};
}

// A cost of 100 in debit is shown as -100, and an asset of 100 in debit as 100.
static TwoYears as_shown_by(const SheetItem& item, const TwoYears& debit_less_credit)
{
    return item.section == SheetSection::assets ? debit_less_credit : -debit_less_credit;
}

Calculation::Calculation(BalanceSheet& sheet)
    : sheet(sheet)
    , items(sheet.items)
    , terms(items.size())
{
    // An item takes the section of the last section line before it, whatever it held itself;
    // before the first one it has none.
    SheetSection section = SheetSection::none;
    for (std::size_t place = 0; place < items.size(); ++place) {
        if (items[place].level == SheetLevel::section)
            section = items[place].section;
        items[place].section = section;
        places[items[place].code] = place;
    }
}

const SheetItem* Calculation::find(const std::string& code) const
{
    const auto found = places.find(code);
    return found == places.end() ? nullptr : &items[found->second];
}

// A link that would close a circle is left out.
void Calculation::include(Terms& sum, std::size_t place, int sign)
{
    // The path is written from where the circle starts: with A and B being expanded, A met again
    // gives "A > B > A". As finished terms are kept, working out the totals again doesn't report
    // it twice.
    if (auto again = std::ranges::find(being_expanded, place); again != being_expanded.end()) {
        std::string codes;
        for (; again != being_expanded.end(); ++again)
            codes += items[*again].code + " > ";
        sheet.cycles.push_back(codes + items[place].code);
        return;
    }
    constexpr std::int64_t most = 1'000'000;  // formulas that double each other must not overflow
    for (const auto& [detail, factor] : terms_of(place))
        sum[detail] = std::clamp(sum[detail] + sign * factor, -most, most);
}

// A code that names no item counts for nothing.
Terms Calculation::terms_in(const std::string& formula)
{
    Terms sum;
    for (const FormulaTerm& term : terms_of_formula(formula))
        if (const auto named = places.find(term.code); named != places.end())
            include(sum, named->second, term.sign);
    return sum;
}

Terms Calculation::terms_below(std::size_t place)
{
    const SheetItem& item = items[place];
    if (item.level == SheetLevel::detail)
        return {{place, 1}};
    const auto next_level = static_cast<SheetLevel>(static_cast<int>(item.level) + 1);
    Terms sum;
    // The first item of the same or a higher level ends the range. Deeper items are passed over
    // here, since they come in through the level between and would otherwise count twice.
    for (std::size_t below = place + 1; below < items.size() && items[below].level > item.level; ++below) {
        if (items[below].level != next_level)
            continue;
        if (next_level == SheetLevel::detail)
            ++sum[below];
        else
            include(sum, below, 1);
    }
    return sum;
}

const Terms& Calculation::terms_of(std::size_t place)
{
    if (!terms[place]) {
        being_expanded.push_back(place);
        terms[place] = items[place].computed ? terms_in(items[place].formula) : terms_below(place);
        being_expanded.pop_back();
    }
    return *terms[place];
}

// Each detail is rounded by itself; one with a formula stays zero.
void Calculation::calc_saldi_dettaglio()
{
    for (const SheetAccount& account : sheet.accounts) {
        const auto place = places.find(account.item);
        if (place == places.end())
            continue;
        SheetItem& detail = items[place->second];
        if (detail.level == SheetLevel::detail && !detail.computed) {
            // The balance is added to what is there already, so a sheet is to be calculated once.
            // Rounding starts anew from the whole exact sum, which keeps the roundings of single
            // accounts from piling up.
            detail.exact = detail.exact + as_shown_by(detail, account.balance);
            detail.rounded = in_whole_euros(detail.exact);
        }
    }
}

void Calculation::calc_saldi_nondettaglio()
{
    for (std::size_t place = 0; place < items.size(); ++place) {
        SheetItem& item = items[place];
        if (item.level == SheetLevel::detail)
            continue;
        // Totals start from zero each time, as this runs again after each booking.
        item.exact = item.rounded = {};
        for (const auto& [detail, factor] : terms_of(place)) {
            item.exact = item.exact + times(items[detail].exact, factor);
            // Rounded totals add up rounded details, so that the column agrees with itself: two
            // details of 1.40 give 2, though their exact 2.80 rounds to 3.
            item.rounded = item.rounded + times(items[detail].rounded, factor);
        }
    }
}

// The item must be a detail: on any other, the difference would be wiped when the totals are
// worked out again. The code must exist, or at() throws.
void Calculation::book(const std::string& detail, const TwoYears& difference)
{
    SheetItem& item = items[places.at(detail)];
    item.exact = item.exact + difference;
    item.rounded = item.rounded + difference;
    calc_saldi_nondettaglio();
}

// The result first: the liabilities may include it.
void Calculation::book_differences(const SheetRounding& rounding)
{
    // These point into the items themselves, so after each booking they show the new totals.
    const SheetItem* const assets = find(rounding.assets);
    const SheetItem* const liabilities = find(rounding.liabilities);
    const SheetItem* const reserves = find(rounding.reserves);
    const SheetItem* const result = find(rounding.result);
    if (assets && liabilities)
        sheet.imbalance = liabilities->exact + -assets->exact;
    TwoYears of_result;
    if (result && find(rounding.extraordinary)) {
        // What the rounded result lacks against the exact one, rounded: 3 - 2 = 1 for the two
        // details of 1.40.
        of_result = in_whole_euros(result->exact) + -result->rounded;
        book(rounding.extraordinary, of_result);
    }
    TwoYears of_sides;
    if (assets && liabilities && reserves) {
        of_sides = liabilities->rounded + -assets->rounded;
        // The difference is taken as debit less credit. With liabilities of 101 against assets of
        // 100 it is 1, which reserves among the liabilities show as -1, and both sides come to
        // 100.
        book(rounding.reserves, as_shown_by(*reserves, of_sides));
    }
    // Added after the accounts have gone into their details, so these rows show the differences
    // without counting them again. They are there even when nothing was booked.
    sheet.accounts.push_back({rounding.reserves, "9999999999", "Differenza calcolata", of_sides});
    sheet.accounts.push_back({rounding.extraordinary, "8888888888", "Differenza calcolata", of_result});
}

void BalanceSheet::calculate(const SheetRounding* rounding)
{
    Calculation calculation(*this);
    calculation.calc_saldi_dettaglio();
    calculation.calc_saldi_nondettaglio();
    if (rounding)
        calculation.book_differences(*rounding);
}

}
