/*
 * Works out the VAT settlement of a period, stores it with what it carries forward, and takes its
 * credits back when it is deleted. calculate_settlement() checks the request, lets sum_period()
 * add up the registers and then the collections of deferred VAT, and settles the balance with what
 * the company status holds. store_settlement() calculates again inside a transaction and writes
 * only what still equals the print. The status is the shared state: its last settled day fixes
 * where the next period starts, and its VAT year decides which of two sets of fields is used.
 */
#include "norvo/accounting/prints/vat_settlement.h"

#include "common/errors-accounting.h"
#include "common/errors.h"
#include "common/ledger.h"
#include "common/lists.h"
#include "common/meanwhile.h"
#include "common/vat.h"
#include "database/transaction.h"
#include "norvo/accounting/prints/statutory.h"
#include "norvo/accounting/reasons.h"
#include "norvo/accounting/unlinking.h"
#include "norvo/accounting/vat_cards/vat_tables.h"
#include "norvo/session/company_records.h"
#include "norvo/session/records.h"
#include "records/TBAI.h"
#include "rules/bounds.h"
#include "rules/vat_settlement.h"

namespace norvo {

using rules::Dec;
using rules::in_account_currency;

static int year_of(DayNumber day)
{
    return calendar_date(day).year;
}

bool ends_year(DayNumber day)
{
    return year_of(day + 1) != year_of(day);
}

// January may be settled before the year before it is closed; the status keeps its figures apart.
static bool is_of_next_year(DayNumber day)
{
    return year_of(day) > company_status()[SYST::vat_year];
}

// After a settlement to 31 March this is 1 April; with no settled day in the status it is 1
// January of the VAT year.
DayNumber first_unsettled_day()
{
    const DayNumber settled = company_status()[SYST::settled_to];
    return settled ? settled + 1 : day_number(company_status()[SYST::vat_year], 1, 1);
}

// Answers the earliest day that waits for settlement, among register entries and collections, or 0
// if there is none up to that year's end. An entry counts by its VAT date and is passed over if
// that is settled already.
DayNumber first_unsettled_entry()
{
    const DayNumber from = first_unsettled_day();
    const Period open {from, Kt2ToDate(year_of(from), 12, 31)};
    DayNumber first = 0;
    for (const VatRegister& book : vat_registers())
        for (const auto& entry : entries_of(book[TBRV::RVCD], open)) {
            // Relies on the entries coming by date: with 14 March found, the walk stops at the
            // first entry of April. This ends one register only; the others are still read.
            if (first && entry[DBPN::date] > EndOfMonth(first))
                break;
            if (const DayNumber day = database::vat_date_of(entry); day >= from)
                first = first ? std::min(first, day) : day;
        }
    for (const auto& collection : scan_between(DBRD::by_date(open.from), DBRD::by_date(open.to))) {
        const DayNumber day = collection[DBRD::date];
        return first ? std::min(first, day) : day;
    }
    return first;
}

// With 1000 in IDCT, 200 in IUCL and 300 in IUCT, 500 is left. The result can be negative, so
// check_settlement() limits it to zero.
Dec available_credit()
{
    const auto status = company_status();
    return in_account_currency(status[SYST::IDCT]) - in_account_currency(status[SYST::IUCL])
        - in_account_currency(status[SYST::IUCT]);
}

// Answers the first rule broken, or 0. The end may lie in the VAT year or the next, but a period
// mustn't span both: with VAT year 2023 settled to 30 November, 31 January 2024 is refused until
// December is settled.
Result check_settlement(const SettlementRequest& request)
{
    if (request.credit_used.sign() < 0 || request.credit_used.compare(not_negative(available_credit())) > 0)
        return refusal::credit_exceeded;
    if (request.to < first_unsettled_day())
        return refusal::wrong_period;
    const int ahead = year_of(request.to) - company_status()[SYST::vat_year];
    if (ahead != 0 && ahead != 1)
        return refusal::settlement_year_not_open;
    return year_of(request.to) == year_of(first_unsettled_day()) ? 0 : refusal::settlement_over_two_years;
}

// ---- The period's own VAT

static Result purchases_for_resale(
    const Period& period, std::map<std::string, Dec>& taxables, PleaseWait& wait)
{
    RegisterSums sums;
    for (const VatRegister& book : vat_registers())
        if (book[TBRV::kind] == lrvt::purchases)
            if (const Result summed = sum_register(book, period, sums, wait); !summed.ok())
                return summed;
    // Replaced only once every purchase register is summed, so a failure leaves it as it was.
    taxables = sums.for_resale;
    return 0;
}

// By the purchases of the year so far; before the first of them, by those of the year before. Once its VAT is
// settled these are kept apart, for its entries may go.
static Result apportion_takings(DayNumber to, RegisterSums& sums, PleaseWait& wait)
{
    std::map<std::string, Dec> taxables;
    const int before = year_of(to) - 1;
    const auto sum_from = [&](int year) {
        return purchases_for_resale({static_cast<DayNumber>(day_number(year, 1, 1)), to}, taxables, wait);
    };
    // Three sources are tried, each only while no purchases are found: this year's entries, the
    // figures kept for the year before, and that year's entries. The kept figures are skipped
    // while that year is still the VAT year, as for January 2024 with 2023 open.
    Result summed = sum_from(before + 1);
    if (summed.ok() && taxables.empty() && before < company_status()[SYST::vat_year])
        summed = read_purchases_for_resale({.year = before}, taxables);
    if (summed.ok() && taxables.empty())
        summed = sum_from(before);
    if (!summed.ok())
        return summed;
    std::vector<rules::RatedAmount> purchases;
    for (const auto& [code, taxable] : taxables) {
        const Dec rate = find_record(TBAI::by_code(code))[TBAI::rate];
        purchases.push_back({rate, taxable, rules::vat_on(rate, taxable, get_valuta_di_conto())});
    }
    const auto shares = rules::apportion(sums.takings_to_apportion, purchases);
    // The shares are matched to codes by position alone, so `purchases` must keep one item for
    // each code, in the map's order. Added to the ordinary sums, they then count like registered
    // VAT.
    auto code = taxables.begin();
    for (const rules::RatedAmount& share : shares)
        sums.ordinary[code++->first].all.add({share.taxable, share.vat});
    return shares.empty() ? refusal::nothing_to_apportion_by : 0;
}

// Adds one row to the figures. Its VAT includes what waits for payment, so that is taken off first
// and gathered apart: 220 with 40 deferred and 30 on a cash basis adds 150 as owed or deducted,
// then 40 and 30.
static void count_row(const VatRegister& book, const VatProgressive& row, SettlementFigures& figures)
{
    using namespace TBLQ;
    const bool bought = book[TBRV::kind] == lrvt::purchases;
    const Dec vat = in_account_currency(row[TBPI::vat]);
    const Dec deferred = in_account_currency(row[TBPI::deferred]);
    const Dec cash_basis = in_account_currency(row[TBPI::cash_basis]);
    figures.add(bought ? deducted : owed, vat - deferred - cash_basis)
        .add(bought ? purchases_deferred : sales_deferred, deferred)
        .add(bought ? cash_purchases_deferred : cash_sales_deferred, cash_basis);
    if (!bought)
        figures.add(split_vat, in_account_currency(row[TBPI::split_vat]));
    if (book[TBRV::kind] == lrvt::apportioned_takings)
        figures.add(apportioned_vat, vat);
}

// Adds one register, by VAT date, to the figures and to the rows to be stored. A failure is
// answered only after amounts have been added, so the settlement mustn't be used then.
static Result count_register(const VatRegister& book, Settlement& settlement, PleaseWait& wait)
{
    RegisterSums sums;
    Result result = sum_register(book, settlement.period(), sums, wait, SummedBy::vat_date);
    // Has to run before the sums are read below, for it spreads the takings over the VAT codes.
    if (result.ok() && sums.takings_to_apportion.sign() != 0)
        result = apportion_takings(settlement.period().to, sums, wait);
    settlement.apportioned_takings = settlement.apportioned_takings + sums.takings_to_apportion;
    for (const auto& [code, taxable] : sums.for_resale)
        settlement.for_resale[code] = settlement.for_resale[code] + taxable;
    Dec& declared
        = book[TBRV::kind] == lrvt::purchases ? settlement.declared_purchases : settlement.declared_sales;
    for (const auto* summary : {&sums.ordinary, &sums.intra_eu})
        for (const auto& [code, of] : *summary)
            declared = declared + of.all.taxable - of.undeclared;
    for (const VatProgressive& row : progressives_of(book, sums)) {
        count_row(book, row, settlement.figures);
        settlement.rows.push_back(row);
    }
    return result;
}

// A payment frees only that share of a purchase's VAT which can be deducted at all: what the payment itself
// has moved in the ledger, where it says so.
static Dec deductible_part(
    const VatRegister& book, const Record<DBFD::Stored>& invoice, const Record<DBRD::Stored>& collection)
{
    database::StoredEntry entry;
    // If neither the ledger nor this entry tells what is deductible, the collected VAT counts in
    // full.
    const std::int32_t number = entry_of_deferred_vat(invoice);
    const bool is_there = number != 0 && read_card(number, entry).ok();
    if (const auto moved = deductible_vat_moved(collection[DBRD::entry], invoice[DBFD::number], entry))
        return *moved;
    const Dec vat = in_account_currency(collection[DBRD::vat]);
    if (!is_there)
        return vat;
    VatSums sums;
    for (const auto& line : vat_lines(book, entry))
        treat_riepil(entry.head, line, sums);
    if (sums.undeductible.sign() == 0)
        return vat;
    const int decimals = rules::settings().account_decimals();
    // Multiplied first and with twice the decimals, so that rounding is left to the division: 110
    // collected on a purchase with 132 deductible and 88 not gives 110 times 132 over 220, which
    // is 66.
    return vat.times(sums.all.vat, 2 * decimals).over(sums.all.vat + sums.undeductible, decimals);
}

// What a credit note takes off an invoice's VAT lowers what waits: its own VAT stands in the register
// already.
static bool stands_in_register(const Record<DBRD::Stored>& collection)
{
    return ReadCausCont(collection[DBRD::reason]) > lcat::general;
}

static Result count_collections(const std::vector<VatRegister>& books, Settlement& settlement)
{
    using namespace TBLQ;
    const auto settled = settlements_of(year_of(settlement.period().to));
    const DayNumber first_day = settled.empty() ? first_unsettled_day() : settled.front()[TBLQ::from];
    return each_collection(settlement.period(), [&](const auto& invoice, const auto& collection) {
        // What an item from other books had been paid before was settled there.
        if (collection.blank(DBRD::entry) && collection[DBRD::date] < first_day)
            return;
        const auto book = std::ranges::find(
            books, invoice[DBFD::vat_register], [](const VatRegister& one) { return one[TBRV::RVCD]; });
        // sum_period() has taken the registers of other activities out of `books`, and their
        // collections drop out here.
        if (book == books.end())
            return;
        const bool cash = invoice[DBFD::kind] == lfdk::cash_basis;
        const bool bought = (*book)[TBRV::kind] == lrvt::purchases;
        const Dec vat = bought ? deductible_part(*book, invoice, collection)
                               : in_account_currency(collection[DBRD::vat]);
        // The VAT becomes owed or deducted in both cases. A payment of 110 then raises what was
        // collected by 110, while a credit note of 22 lowers what was deferred by 22;
        // carry_deferred_vat() subtracts the one from the other, so either lowers what waits.
        settlement.figures.add(bought ? deducted : owed, vat);
        if (stands_in_register(collection))
            settlement.figures.add(bought ? (cash ? cash_purchases_deferred : purchases_deferred)
                                          : (cash ? cash_sales_deferred : sales_deferred),
                -vat);
        else
            settlement.figures.add(bought ? (cash ? cash_purchases_collected : purchases_collected)
                                          : (cash ? cash_sales_collected : sales_collected),
                vat);
    });
}

// Starts from an empty settlement, whatever it held before. An empty `activity` takes in all
// registers.
Result sum_period(const Period& period, std::string_view activity, Settlement& settlement, Waits waits)
{
    settlement = {};
    settlement.activity = activity;
    SettlementFigures& figures = settlement.figures;
    // Set before anything is counted, because the counting below asks the settlement for its
    // period.
    figures.set(TBLQ::from, period.from).set(TBLQ::to, period.to).set(TBLQ::year, year_of(period.to));
    auto books = vat_registers();
    std::erase_if(books, [&](const auto& book) { return !activity.empty() && book[TBRV::RVCA] != activity; });
    PleaseWait wait(MGetString(text_id::SOMR), get_num_in_file(DBPN::code), waits);
    for (const VatRegister& book : books)
        if (const Result counted = count_register(book, settlement, wait); !counted.ok())
            return counted;
    const Result counted = count_collections(books, settlement);
    // Worked out after the collections, which still change both sides. Owed 500 and deducted 700
    // give a debit of 0 and a credit of 200.
    const Dec balance = figures[TBLQ::owed] - figures[TBLQ::deducted];
    figures.set(TBLQ::debit, not_negative(balance)).set(TBLQ::credit, not_negative(-balance));
    return counted;
}

// ---- With what other periods left

static const auto& credit_field(DayNumber to)
{
    // company_basis(), carry_credit() and take_back_credits() all choose the field here, so that a
    // credit is read, written and put back in one place.
    return is_of_next_year(to) ? SYST::next_year_credit : SYST::period_credit;
}

// A positive `carried` is a credit, a negative one a debt. Interest applies only to a quarter; the
// advance belongs to the period that ends the year, the least payment to the others.
static rules::SettlementBasis company_basis(const SettlementRequest& request)
{
    const auto status = company_status();
    rules::SettlementBasis basis {.credit_used = request.credit_used};
    basis.carried = in_account_currency(status[credit_field(request.to)]);
    if (fill_period_liqiva(request.to).quarter != 0)
        basis.interest_rate = status[SYST::quarterly_interest];
    if (ends_year(request.to))
        basis.advance = in_account_currency(status[SYST::december_advance]);
    else
        basis.least_payment = in_account_currency(status[SYST::least_vat_payment]);
    return basis;
}

static const auto& progressive_field(DayNumber to)
{
    return is_of_next_year(to) ? SYST::last_vat_progressive_next_year : SYST::last_vat_progressive;
}

// Fills the figures but stores nothing. The company is refreshed first, since the checks and the
// start of the period read its status.
Result calculate_settlement(const SettlementRequest& request, Settlement& settlement, Waits waits)
{
    Result result = refresh_company();
    if (result.ok())
        result = check_settlement(request);
    if (result.ok())
        result = sum_period({first_unsettled_day(), request.to}, request.activity, settlement, waits);
    if (!result.ok())
        return result;

    using namespace TBLQ;
    SettlementFigures& figures = settlement.figures;
    // A settlement for one activity leaves out the company's carried credit, advance and interest,
    // and the credit requested too; that's why the figures below take credit_used from the basis.
    auto basis = request.activity.empty() ? company_basis(request) : rules::SettlementBasis();
    basis.owed = figures[owed];
    basis.deducted = figures[deducted];
    const rules::SettlementOutcome outcome = rules::settle(basis);
    const auto status = company_status();
    figures.set(description, request.description).set(progressive, status[progressive_field(request.to)] + 1);
    figures.set(previous_credit, not_negative(basis.carried))
        .set(previous_debit, not_negative(-basis.carried));
    figures.set(credit_used, basis.credit_used).set(advance, basis.advance);
    figures.set(total_due, not_negative(outcome.due)).set(total_credit, not_negative(-outcome.due));
    figures.set(interest, outcome.interest).set(to_pay, outcome.to_pay);
    figures.set(IDCT, in_account_currency(status[SYST::IDCT]))
        .set(IUCL, in_account_currency(status[SYST::IUCL]))
        .set(IUCT, in_account_currency(status[SYST::IUCT]) + basis.credit_used);
    return 0;
}

// Answers what the next period starts with, a debt being negative. A credit of 200 stays 200;
// within the year, 20 due with nothing to pay becomes -20, and 500 due and to be paid becomes 0.
// At its end, 200 due with an advance of 300 leaves 100.
Dec carried_forward(const SettlementFigures& figures)
{
    using namespace TBLQ;
    const Dec left = figures[total_credit] - figures[total_due] - figures[interest] + figures[advance];
    // Only a debt too small to pay is left, and none by a year. What was paid may have been corrected since.
    return ends_year(figures[to]) || figures[to_pay].sign() != 0 ? not_negative(left) : left;
}

// ---- Stored

static void carry_deferred_vat(const SettlementFigures& figures)
{
    using namespace TBLQ;
    const bool next = is_of_next_year(figures[to]);
    const Dec sold = figures[sales_deferred] + figures[cash_sales_deferred];
    const Dec collected = figures[sales_collected] + figures[cash_sales_collected];
    const Dec bought = figures[purchases_deferred] + figures[cash_purchases_deferred];
    const Dec paid = figures[purchases_collected] + figures[cash_purchases_collected];
    // The fields of the period are overwritten, while the running ones grow by the difference: 300
    // deferred and 110 collected add 190 to what waits.
    company_status()
        .set(SYST::sales_deferred_in_period, rules::in_both(sold))
        .set(SYST::sales_due_in_period, rules::in_both(collected))
        .add(next ? SYST::sales_deferred_next_year : SYST::sales_deferred, rules::in_both(sold - collected))
        .set(SYST::purchases_deferred_in_period, rules::in_both(bought))
        .set(SYST::purchases_due_in_period, rules::in_both(paid))
        .add(next ? SYST::purchases_deferred_next_year : SYST::purchases_deferred,
            rules::in_both(bought - paid));
}

// What December leaves becomes the credit that the next year may use as it likes.
static void carry_credit(const SettlementFigures& figures)
{
    auto status = company_status();
    const auto& carrier = credit_field(figures[TBLQ::to]);
    status.set(SYST::IUCT, rules::in_both(figures[TBLQ::IUCT]));
    status.set(carrier, rules::in_both(carried_forward(figures)));
    if (!ends_year(figures[TBLQ::to]))
        return;
    status.set(SYST::CAVI, rules::in_both(carried_forward(figures)));
    // Needs the new IUCT set above, and has to come before the fields are emptied: 1000 less 200
    // and 300 leaves 500, and 150 carried forward makes 650. The carrier is emptied as well, or
    // its credit would count twice.
    status.set(SYST::IDCT, rules::in_both(available_credit() + carried_forward(figures)));
    for (const auto& spent : {carrier, SYST::IUCL, SYST::IUCT, SYST::december_advance})
        status.set(spent, rules::in_both({}));
}

// Reads the status, changes it and writes it back once, inside the caller's transaction. From
// `settled_to` and the progressive the next settlement takes its first day and its number.
static Result carry_into_status(const Settlement& settlement)
{
    if (const Result read = ZRTUpdate_Local_Systatus(zrt_udp.status); !read.ok())
        return read;
    const SettlementFigures& figures = settlement.figures;
    const DayNumber to = figures[TBLQ::to];
    carry_credit(figures);
    carry_deferred_vat(figures);
    company_status()
        .set(SYST::settled_to, to)
        .set(progressive_field(to), figures[TBLQ::progressive])
        .set(SYST::apportioned_in_period, rules::in_both(settlement.apportioned_takings))
        .set(SYST::apportioned_period_vat, rules::in_both(figures[TBLQ::apportioned_vat]))
        .add(is_of_next_year(to) ? SYST::apportioned_next_year : SYST::apportioned_in_year,
            rules::in_both(settlement.apportioned_takings));
    return ZRTWrite_Systatus(zrt_udp.status);
}

// The card is added first, because its number owns the progressives and the purchases for resale.
// Each step runs only if the one before succeeded, with commit() last; the answer is the new
// number or the first failure.
Result store_settlement(const SettlementRequest& request, const Settlement& printed)
{
    Transaction transaction;
    Settlement now;
    if (const Result calculated = calculate_settlement(request, now, Waits::to_the_end); !calculated.ok())
        return calculated;
    // Entries may have changed since the print, and what is stored has to agree with the pages.
    if (now != printed)
        return refusal::printed_data_changed;
    const Result number = add_card(now.figures);
    const ProgressiveOwner owner {number.code, printed.figures[TBLQ::year]};
    Result result = number.ok() ? count_progressives(now.rows, owner, Counting::add) : number;
    if (result.ok())
        result = count_purchases_for_resale(now.for_resale, owner, Counting::add);
    if (result.ok())
        result = carry_into_status(now);
    if (result.ok())
        result = transaction.commit();
    return result.ok() ? number : result;
}

// Undoes what carry_credit() did for a deleted settlement. `settled_to` must already lie before
// that settlement's end, and the carrier must still hold what it left; otherwise nothing changes,
// and the answer is 0 all the same.
Result take_back_credits(const SettlementFigures& deleted)
{
    using namespace TBLQ;
    if (const Result read = ZRTUpdate_Local_Systatus(zrt_udp.status); !read.ok())
        return read;
    auto status = company_status();
    const bool has_ended_year = ends_year(deleted[to]);
    const auto& carrier = credit_field(deleted[to]);
    // The end of a year empties the carrier, so zero is what should be found there.
    const Dec left = has_ended_year ? Dec() : carried_forward(deleted);
    if (deleted[to] <= status[SYST::settled_to] || in_account_currency(status[carrier]) != left)
        return 0;
    status.set(carrier, rules::in_both(deleted[previous_credit] - deleted[previous_debit]));
    // With 650 in IDCT, 100 used and 150 carried forward, IDCT goes back to 600: the credit that
    // was free before this settlement.
    if (has_ended_year)  // what was used of its credit since stays used
        status.add(SYST::IDCT, rules::in_both(deleted[credit_used] - carried_forward(deleted)))
            .set(SYST::december_advance, rules::in_both(deleted[advance]));
    else
        status.add(SYST::IUCT, rules::in_both(-deleted[credit_used]));
    return ZRTWrite_Systatus(zrt_udp.status);
}

// Brings back the figures and the rows only; totals such as `declared_sales` and `for_resale` stay
// empty. With an unknown number, `settlement` is left untouched.
Result read_settlement(std::int32_t number, Settlement& settlement)
{
    const auto found = find_record(TBLQ::by_number(number));
    if (!found)
        return found.result;
    settlement = {.figures = found};
    auto rows = scan(TBPI::by_settlement(number));
    for (const auto& row : rows)
        settlement.rows.push_back(row);
    return rows.result();
}

// count_collections() takes the first element as the year's earliest settlement, so the order
// matters.
std::vector<SettlementFigures> settlements_of(int year)
{
    std::vector<SettlementFigures> all;
    for (const auto& figures : scan(TBLQ::by_year(year)))
        all.push_back(figures);
    return all;
}

}
