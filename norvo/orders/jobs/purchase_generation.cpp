/*
 * Prints a proposal of what to buy and, if the person agrees, writes purchase orders from the very
 * needs that were printed. The panel fills and checks the options, then gen_ord_acquisto checks
 * the orders' type, has print_proposal collect and print the needs, and hands them to
 * write_orders. Both print and writing cut the list with first_group, which relies on needs sorted
 * by supplier and deposit. Each group is written by genera_acq in its own transaction, so some
 * orders may be written and others refused. A map of quantities on order, shared by the groups,
 * shows whether somebody else has ordered since the proposal.
 */
#include "norvo/orders/jobs/purchase_generation.h"

#include "common/documents.h"
#include "common/errors-sales.h"
#include "common/errors.h"
#include "common/meanwhile.h"
#include "common/order-jobs.h"
#include "database/records.h"
#include "database/transaction.h"
#include "layouts/GENA.h"
#include "norvo/orders/jobs/purchase_needs.h"
#include "norvo/orders/jobs/purchase_writer.h"
#include "norvo/orders/prints/order_words.h"
#include "norvo/prints/job.h"
#include "norvo/prints/report.h"
#include "norvo/prints/selection.h"
#include "norvo/sales/document.h"
#include "norvo/session/alerts.h"
#include "norvo/session/first_lines.h"
#include "norvo/session/program_options.h"
#include "norvo/session/session.h"
#include "records/TBDE.h"
#include "rules/money.h"

#include <map>

namespace norvo {

using GENA::Basis;
using Lines = std::span<const PurchaseNeed>;

static bool is_enough(const PurchaseNeed& need)
{
    return need.to_order.sign() <= 0;
}

// Those at the beginning that go to one supplier, for one deposit.
static Lines first_group(Lines needs)
{
    // Only neighbours are compared, so the needs must be sorted by supplier and deposit, as
    // purchase_needs leaves them. Suppliers F1, F1, F2 for one deposit give a group of two.
    const auto end = std::ranges::find_if(needs, [&](const PurchaseNeed& need) {
        return need.supplier != needs.front().supplier || need.deposit != needs.front().deposit;
    });
    return {needs.begin(), end};
}

// ---- The print

static std::string group_in_words(const PurchaseNeed& need)
{
    const std::string deposit = need.deposit + " " + find_record(TBDE::by_code(need.deposit))[TBDE::DEDE];
    return joined_words({need.supplier.empty() ? "Senza fornitore" : need.supplier,
        find_record(DBCF::by_code(need.supplier))[DBCF::CFDE], titled("Deposito", deposit)});
}

static void print_need(Report<layouts::GENA::Stored>& report, const PurchaseNeed& need, DayNumber date)
{
    using namespace layouts::GENA;
    const auto article = find_record(DBMG::by_code(need.article));
    auto line = report.band(ROGN);
    // Stock, committed and ordered quantities come from the need, not from the article's card,
    // because a need of one deposit has figures of its own.
    line.fill(article).set(stock, need.stock).set(MGQI, need.committed).set(MGQO, need.on_order);
    line.set(required, need.required).set(to_order, need.to_order).set(enough, is_enough(need) ? "**" : "");
    // The orders' date plus the planned reorder days: day 1000 and 15 days give day 1015.
    report.print(line.set(delivery, static_cast<DayNumber>(date + article[DBMG::planned_reorder_days])));
    if (article[DBMG::obsolete])
        report.print(OBSO);
    // Only a reseller's needs have demands, and only where orders were picked and read row by row.
    for (const PurchaseNeed::Demand& demand : need.demands) {
        auto detail = report.band(ROOD);
        detail.set(order, demand.order).set(order_number, demand.order_number);
        report.print(detail.set(customer, demand.customer).set(required, demand.quantity));
    }
}

// Numbers and dates choose the customers' orders, or the movements of what was sold. Where each deposit has
// its own needs, all orders count.
static Selection selection_of(const GENA::Options& wanted)
{
    const bool by_unloads = wanted.basis == Basis::unloads;
    Selection selection;
    selection.add(range_in_words("Fornitori", wanted.suppliers))
        .add(range_in_words("Articoli", wanted.articles));
    if (wanted.basis == Basis::periods) {
        for (const SalesPeriod& period : periods_of(wanted))
            if (period.counts)
                selection.add("Venduto", period.days);
    } else if (by_unloads || !is_on(program_option::reorders_by_deposit)) {
        // The horizon is named only where orders are picked, because it is applied to the rows of
        // picked orders alone.
        selection.add(by_unloads ? "Movimenti" : "Ordini clienti", wanted.period)
            .add(by_unloads ? "Movimenti n." : "Ordini clienti n.", wanted.numbers)
            .add("Deposito " + wanted.deposit, by_unloads && wanted.deposits == GENA::Deposits::one)
            .add("Consegne entro il " + day_in_words(wanted.horizon),
                !by_unloads && picks_orders(wanted) && wanted.horizon != 0);
    }
    return selection.add(wanted.conditions).add("Ordini del " + day_in_words(wanted.date));
}

// True when the print is whole.
static bool print_proposal(const GENA::Options& wanted, std::vector<PurchaseNeed>& needs)
{
    using namespace layouts::GENA;
    constexpr Code titles[] = {text_id::GEOS, text_id::GEOC, text_id::GEVE, text_id::GEVP};
    Report report(layout);
    if (!report)
        return false;
    report.set_title(MGetString(titles[static_cast<std::size_t>(wanted.basis) - 1]));
    report.set_selection(selection_of(wanted));
    report.ends_with(NOTE);
    needs = purchase_needs(wanted, report);
    // Done before the count for the progress and before grouping, so a supplier of whom nothing is
    // needed gets no heading.
    if (!wanted.prints_all)
        std::erase_if(needs, is_enough);
    report.phase(static_cast<std::int32_t>(needs.size()));
    for (Lines rest = needs; !rest.empty() && !report.stopped();) {
        const Lines group = first_group(rest);
        report.show_card(DBCF::by_code(group.front().supplier));
        report.print_heading(report.band(RNFO).set(heading, group_in_words(group.front())), ROGN);
        for (const PurchaseNeed& need : report.walk(group))
            print_need(report, need, wanted.date);
        rest = rest.subspan(group.size());
    }
    report.end_groups();
    if (std::ranges::any_of(needs, is_enough))
        report.print(NOTE);
    return report.finish();
}

// ---- The orders

// What each article has on order, as the proposal saw it and with the orders that it has made since.
using OnOrder = std::map<std::string, rules::Dec>;

static rules::Dec on_order_now(const std::string& article)
{
    return find_record(DBMG::by_code(article))[DBMG::on_order];
}

namespace {

struct Written {
    Result result;
    std::string currency;  // that lacks a rate
};

}

static void name_articles_without_price(std::int32_t order, std::vector<std::string>& articles)
{
    for (const auto& row : scan(DBRA::by_head(order)))
        if (!row.blank(DBRA::article) && rules::in_account_currency(row[DBRA::price]).sign() == 0)
            articles.push_back(row[DBRA::article]);
}

static Written genera_acq(
    const GENA::Options& wanted, Lines needs, OnOrder& on_order, std::vector<std::string>& without_price)
{
    Transaction transaction;
    // The needs rest on what was on order when the proposal was made. If somebody else's order has
    // since raised an article from 10 to 15, ordering as proposed would buy too much, so the whole
    // group is refused.
    for (const PurchaseNeed& need : needs)
        if (on_order_now(need.article) != on_order[need.article])
            return {refusal::ordered_meanwhile, {}};
    PurchaseDraft draft(needs.front().supplier, wanted.type, wanted.date, needs.front().deposit);
    for (const PurchaseNeed& need : needs)
        draft.ro_to_acq(need.article, need.to_order);
    const Result result = draft.genera_dbaq_from_rowlist();
    // Has to happen before the next group is checked: if this order raised an article from 10 to
    // 15, the group for another deposit must expect 15, or it would be refused because of our own
    // order.
    for (const PurchaseNeed& need : needs)
        on_order[need.article] = on_order_now(need.article);
    const Result written = result.ok() ? transaction.commit() : result;
    // The code of the ok result is the number of the new order, under which its rows are found.
    if (written.ok())
        name_articles_without_price(result.code, without_price);
    return {written, draft.currency_without_rate()};
}

static Result tell_refused(const Written& order, const std::string& supplier)
{
    std::string what = MGetString(text_id::GOno, {supplier});
    if (order.result == refusal::currency_without_rate)
        what += " " + MGetString(text_id::GOva, {currency_in_words(order.currency)});
    return tell_failure(order.result, what);
}

static std::string counted(Code text, std::size_t count)
{
    // Each part brings its own leading space, and a count of 0 gives nothing, so parts can simply
    // be joined; write_orders then cuts off the first space.
    return count == 0 ? "" : " " + MGetString(text, {std::to_string(count)});
}

// The person has chosen it in the panel, and drafts can be deleted: Return creates them.
static bool are_wanted()
{
    const std::string question = MGetString(text_id::GOAF);
    constexpr std::string_view verb = "&Crea gli ordini";
    return unattended() ? work_is_agreed(question, verb) : confirmed(question, verb);
}

static void write_orders(const GENA::Options& wanted, std::vector<PurchaseNeed> needs)
{
    // A longer group is split over several orders: 250 needs of one supplier on the periods basis
    // make orders of 100, 100 and 50 rows.
    const std::size_t most_rows = wanted.basis == Basis::periods ? 100 : 300;
    std::erase_if(needs, is_enough);
    const std::size_t without_supplier
        = std::erase_if(needs, [](const PurchaseNeed& need) { return need.supplier.empty(); });
    // With nothing to order there is no question; the work then goes on only to tell how many
    // needs lack a supplier.
    if (needs.empty() ? without_supplier == 0 : !are_wanted())
        return;
    OnOrder on_order;
    // The total of the article's card, since that is what on_order_now reads; need.on_order may be
    // of one deposit only.
    for (const PurchaseNeed& need : needs)
        on_order[need.article] = need.on_order_anywhere;
    std::size_t written = 0;
    std::size_t refused = 0;
    std::vector<std::string> without_price;
    for (Lines rest = needs; !rest.empty();) {
        const Lines rows = first_group(rest.first(std::min(rest.size(), most_rows)));
        const Written order = genera_acq(wanted, rows, on_order, without_price);
        // A refused group doesn't stop those after it, which have transactions of their own.
        ++(tell_refused(order, rows.front().supplier).ok() ? written : refused);
        rest = rest.subspan(rows.size());
    }
    // The text can't be empty, as substr(1) needs: either a group was counted as written or
    // refused, or some needs had no supplier.
    say_outcome((counted(text_id::GOok, written) + counted(text_id::GOri, refused)
        + counted(text_id::GOsf, without_supplier)
        + (without_price.empty() ? "" : " " + MGetString(text_id::GOsp, {first_lines(without_price)})))
                    .substr(1));
}

Result gen_ord_acquisto(const GENA::Options& wanted)
{
    // The type is checked before anything is printed, and only if orders are to be made.
    if (const Result fit = wanted.generates ? check_purchase_type(wanted.type) : Result(); !fit.ok())
        return fit;
    std::vector<PurchaseNeed> needs;
    // No order is made from a print that isn't whole, because the person hasn't seen all of the
    // proposal.
    if (!print_proposal(wanted, needs))
        return database::code::cancelled;
    if (wanted.generates)
        write_orders(wanted, std::move(needs));
    return 0;
}

// ---- The panel

void PurchaseGenerationPanel::start()
{
    constexpr int quarter = 90;
    options.type = proposed_type<Buying>();
    options.date = proposed_date();
    // Both ends count, so the 90 days include today: on day 1000 they begin with day 911.
    options.first = {static_cast<DayNumber>(today() - quarter + 1), today()};
}

void PurchaseGenerationPanel::rules()
{
    const bool by_periods = options.basis == Basis::periods;
    const bool by_unloads = options.basis == Basis::unloads;
    enable(options.type, options.generates);
    enable(options.supplier, options.forces_supplier);
    enable({options.numbers, options.period}, !by_periods);
    enable(options.horizon, !by_periods && !by_unloads && picks_orders(options));
    enable(options.deposits, by_unloads);
    enable(options.deposit, by_unloads && options.deposits == GENA::Deposits::one);
    enable({options.days_to_cover, options.uses_first, options.uses_second, options.uses_third}, by_periods);
    for (const SalesPeriod& period : periods_of(options))
        enable({period.days, period.weight}, by_periods && period.counts);
}

Refusal PurchaseGenerationPanel::check()
{
    const Refusal refused = cfp_gene();
    return refused.code == 0 && options.basis == Basis::periods ? cfp_peri() : refused;
}

Refusal PurchaseGenerationPanel::cfp_gene() const
{
    if (options.forces_supplier && !options.supplier.empty() && !options.supplier.starts_with('F'))
        return {refusal::supplier_needed, options.supplier};
    if (options.date == 0)
        return {refusal::wrong_period, options.date};
    if (const Result fit = options.generates ? check_purchase_type(options.type) : Result(); !fit.ok())
        return {fit, options.type};
    return {};
}

// A period begins after the ends of those before it, also of one that doesn't count.
Refusal PurchaseGenerationPanel::cfp_peri() const
{
    if (options.days_to_cover.sign() == 0)
        return {refusal::days_missing, options.days_to_cover};
    // The loop doesn't stop at the first refusal: if several periods are wrong, the last of them
    // is the one that is told.
    Refusal last;
    DayNumber latest_end = 0;
    for (const auto& [counts, days, weight] : periods_of(options)) {
        if (counts && days.from == 0)
            last = {refusal::period_start_missing, days.from};
        else if (counts && (latest_end > days.from || days.from > days.to))
            last = {refusal::periods_overlap, latest_end > days.from ? days.from : days.to};
        // Sharing a day is allowed: after an end on day 100 a period may begin on 100, but not on
        // 99. from_periods relies on this order when it counts backwards.
        latest_end = std::max(latest_end, days.to);
    }
    return last;
}

}
