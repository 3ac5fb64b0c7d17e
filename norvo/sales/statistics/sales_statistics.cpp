/*
 * Prints the sales statistic of a period. SalesStatisticsPanel turns its options into a plan, and
 * statisticheVE walks the documents by date, lets takes_head choose among the confirmed ones and
 * hands them to SoldRows. There count turns rows into signed quantities, values and costs, and
 * take_off handles the advances that have an invoice of their own. Both feed one Statistic through
 * a CountedRow. The rows for a partner's file are gathered on the same walk and written after it,
 * by the functions given to install_sales_files.
 */
#include "norvo/sales/statistics/sales_statistics.h"

#include "kt4/base/text.h"
#include "norvo/prints/range_scan.h"
#include "norvo/prints/selection.h"
#include "norvo/sales/advance_invoices.h"
#include "norvo/sales/deferred_invoicing.h"
#include "norvo/sales/document_print.h"
#include "norvo/session/program_options.h"
#include "norvo/session/session.h"
#include "norvo/trade/returned_goods.h"
#include "norvo/trade/trade_head.h"
#include "norvo/warehouse/statistics/head_selection.h"
#include "norvo/warehouse/statistics/statistic_print.h"
#include "records/DBDF.h"
#include "records/DBRI.h"
#include "rules/document_kind.h"
#include "rules/evasion.h"
#include "rules/journal_parts.h"
#include "rules/stock_value.h"

#include <algorithm>
#include <array>
#include <map>

namespace norvo {

using rules::DocumentKind;
using rules::LireEuro;
using rules::MovementType;
using SalesHead = RecordView<DBDF::Stored>;

static constexpr const StatInfo* sales_groupings[] = {&grouping::category, &grouping::article,
    &grouping::typology, &grouping::customer, &grouping::zone, &grouping::agent, &grouping::party_group,
    &grouping::agreement, &grouping::producer, &grouping::category_group, &grouping::destination};

namespace {

struct OfferedKind {
    STVE::Kinds option;
    DocumentKind kind;
    Code name;
};

constexpr OfferedKind offered_kinds[] = {
    {STVE::Kinds::notes, DocumentKind::delivery_note, id("SDDT")},
    {STVE::Kinds::invoices, DocumentKind::invoice, id("SFTI")},
    {STVE::Kinds::invoices_with_receipt, DocumentKind::invoice_with_receipt, id("SFTR")},
    {STVE::Kinds::debit_notes, DocumentKind::debit_note, id("SNDE")},
    {STVE::Kinds::credit_notes, DocumentKind::credit_note, id("SNCR")},
    {STVE::Kinds::pro_forma, DocumentKind::pro_forma, id("SPRO")},
    {STVE::Kinds::receipts, DocumentKind::fiscal_receipt, id("SRIC")},
};

}

// Until others are installed no file is asked for, so the null writer isn't called: it runs only
// where the answer was PartnerFile::wanted.
static SalesFiles files {[](const STVE::Options&) { return PartnerFile::none; }, nullptr};

void install_sales_files(const SalesFiles& given)
{
    files = given;
}

static const OfferedKind* offered_kind_of(SalesHead head)
{
    const auto found = std::ranges::find(offered_kinds, kind_of(head), &OfferedKind::kind);
    // A null answer stands for a kind that the panel doesn't offer, and callers have to allow for
    // it.
    return found == std::end(offered_kinds) ? nullptr : found;
}

// What a pro forma offers is sold by its invoice: beside other kinds it would count twice.
static bool is_counted(const STVE::Options& wanted, const OfferedKind& offered)
{
    // With pro forma as the only checked kind it counts; with pro forma and invoices checked, only
    // the invoices do.
    const bool is_alone = std::ranges::count(wanted.kinds.checked, true) == 1;
    return wanted.kinds.has(offered.option) && (offered.kind != DocumentKind::pro_forma || is_alone);
}

// A delivery note that has been invoiced, before or after, counts in its invoice; a fiscal receipt doesn't.
static bool ve_tipodoc_ok(const STVE::Options& wanted, SalesHead head)
{
    const OfferedKind* offered = offered_kind_of(head);
    const bool is_in_invoice = head[DBDF::invoice_number] != 0 || head[DBDF::fetched_invoice] != 0;
    if (offered && offered->kind == DocumentKind::delivery_note && is_in_invoice)
        return false;
    // The receipt that this document repeats is among the chosen kinds and would count the same
    // sale again.
    if (head[DBDF::repeats_receipt] && wanted.kinds.has(STVE::Kinds::receipts))
        return false;
    // A document of a kind that isn't offered can't be unchecked in the panel, so it is taken.
    return !offered || is_counted(wanted, *offered);
}

// The panel's types begin with the first unload; no load is kept out.
static bool stv_checktipo(const STVE::Options& wanted, MovementType type)
{
    // The panel has one choice for both types: goods to be fetched follow the choice for sales to
    // invoice.
    if (type == MovementType::sale_to_fetch)
        type = MovementType::sale_to_invoice;
    // The type right after other_load has place 1; other_load itself and those before it get 0 or
    // less and pass.
    const int place = static_cast<int>(type) - static_cast<int>(MovementType::other_load);
    return place < 1 || wanted.types.has(place);
}

static bool takes_head(const STVE::Options& wanted, const StatisticPlan& plan, SalesHead head)
{
    if (!ve_tipodoc_ok(wanted, head))
        return false;
    const auto record = find_record(TBCM::by_code(head[DBDF::causal]));
    const rules::Causal causal = rules::causal_of(record);
    return has_goods(record, static_cast<GoodsOfCausal>(wanted.goods)) && stv_checktipo(wanted, causal.type)
        && moves_through(plan.warehouse, causal, head[DBDF::from_warehouse], head[DBDF::to_warehouse])
        && wanted.conditions.pass(head);
}

// In the year that sold it.
static LireEuro calcola_costo_medio(RecordView<DBMG::Stored> article, rules::StockYear year)
{
    // An average of zero would show the whole price as profit, so the supplier's price stands in
    // for it.
    const LireEuro average = rules::average_cost(rules::stock_on_hand(article, year));
    return average == LireEuro() ? rules::supplier_price(article) : average;
}

namespace {

// Lives for one run of the statistic, so that an article's cost is worked out once for all
// documents. It keeps only references to the statistic and to the sold rows, which must outlive
// it.
class SoldRows {
public:
    // `sold` gets the rows that the statistic has taken, unless nobody wants them.
    SoldRows(Statistic& statistic, std::vector<SoldRow>* sold)
        : statistic(statistic)
        , sold(sold)
    {
    }
    Result count(SalesHead head, bool moves_goods);
    // What the head's document has taken off for an advance was sold by the advance's own invoice.
    Result take_off(SalesHead head, RecordView<DBDF::Advance::Stored> advance, SalesHead invoice);

private:
    LireEuro cost_of(const std::string& article, rules::StockYear year)
    {
        // The year belongs to the key, because the same article can have another average in the
        // previous year. Only a new entry reads the article.
        const auto [cost, is_new] = costs.try_emplace({article, year});
        if (is_new)
            cost->second = calcola_costo_medio(find_record(DBMG::by_code(article)), year);
        return cost->second;
    }

    Statistic& statistic;
    std::vector<SoldRow>* sold;
    std::map<std::pair<std::string, rules::StockYear>, LireEuro> costs;  // of a piece
};

}

static CountedRow row_of(SalesHead head)
{
    const OfferedKind* offered = offered_kind_of(head);
    return {.date = head[DBDF::date],
        .document = (offered ? MGetString(offered->name) + " " : "") + reference_in_words(head),
        .party = head[DBDF::party],
        .destination = head[DBDF::destination],
        .agent = head[DBDF::agent],
        .zone = head[DBDF::zone]};
}

static void name_goods(CountedRow& counted, RecordView<DBRI::Stored> row)
{
    counted.article = row[DBRI::article];
    counted.agreement = row[DBRI::agreement];
    counted.category = row[DBRI::category];
    counted.typology = row[DBRI::typology];
}

static LireEuro value_of(
    const rules::Dec& quantity, RecordView<DBRI::Stored> row, const rules::ExchangeRates& exchange)
{
    return do_changeval(
        exchange, rules::amount_of(quantity, counted_price(row[DBRI::net_price], row[DBRI::price_with_vat])));
}

// What of it is VAT, where statistics are to have it.
static LireEuro vat_of(
    const rules::Dec& quantity, RecordView<DBRI::Stored> row, const rules::ExchangeRates& exchange)
{
    if (!is_on(program_option::statistics_with_vat))
        return {};
    // The counted value less the net one: where two pieces count at 122 and their net price is
    // 100, 244 less 200 leaves 44.
    return sum(value_of(quantity, row, exchange),
        -do_changeval(exchange, rules::amount_of(quantity, row[DBRI::net_price])));
}

static bool has_goods_above_zero(SalesHead head)
{
    for (const auto& row : scan(DBRI::by_head(head[DBDF::internal_number])))
        if (row[DBRI::quantity].sign() > 0)
            return true;
    return false;
}

// Counts the rows of one document. Its kind, its causal and its quantities settle beforehand
// whether rows bring value, quantity or both, and with which sign; the loop then only applies
// this. One CountedRow serves for all rows, so whatever differs from row to row must be set anew
// each time.
Result SoldRows::count(SalesHead head, bool moves_goods)
{
    const OfferedKind* offered = offered_kind_of(head);
    const bool is_credit = offered && offered->kind == DocumentKind::credit_note;
    // Without goods a note only changes the price of those that were sold.
    const bool is_price_alone
        = !moves_goods && offered && (is_credit || offered->kind == DocumentKind::debit_note);
    const bool is_note = offered && offered->kind == DocumentKind::delivery_note;
    const bool brings_back = is_note && is_return(head[DBDF::causal]);
    // The value needs no sign of its own, as it is worked out from the signed quantity: a credit
    // note for 3 pieces at 10 counts -3 and -30.
    const auto with_sign
        = [&](const rules::Dec& quantity) { return is_credit || brings_back ? -quantity : quantity; };
    // Its credit note has the value, unless the note comes off an invoice. A job's parts are in its lump sum.
    const bool is_goods_alone = is_note && !head[DBDF::to_invoice]
        && (brings_back || head[DBDF::work_invoice] != 0 || !has_goods_above_zero(head));
    // The document's own mark decides which year's stock gives the cost, whatever year is current
    // when the statistic is printed.
    const auto year = head[DBDF::previous_year] ? rules::StockYear::previous : rules::StockYear::current;
    CountedRow counted = row_of(head);
    // The cost is worked out only when it is called for. The function refers to counted, so it
    // gives the cost of the row that stands there at that moment.
    if (!is_price_alone && statistic.plan.has_costs())
        counted.cost
            = [&] { return rules::amount_of(counted.figures.quantity, cost_of(counted.article, year)); };
    // Destinations are looked up only where a grouping or the partner's file uses them; otherwise
    // the map stays empty and the head's destination holds.
    std::map<std::string, std::string> destinations;
    if (sold
        || std::ranges::count(
            std::array {statistic.plan.first, statistic.plan.second}, &grouping::destination))
        if (const Result found = destinations_of_notes(head, destinations); !found.ok())
            return found;
    const rules::ExchangeRates exchange = exchange_of(head);
    auto rows = scan(DBRI::by_head(head[DBDF::internal_number]));
    for (const auto& row : rows) {
        // A row whose description is found here sets the destination for itself and for those
        // after it, until another does. This has to stand before the check for zero, since such a
        // row may have no quantity.
        if (const auto note = destinations.find(row[DBRI::description]); note != destinations.end())
            counted.destination = note->second;
        const rules::Dec typed = with_sign(row[DBRI::quantity].typed());
        if (typed.sign() == 0)
            continue;
        name_goods(counted, row);
        // Clears what the row before has left: a row of goods alone would otherwise keep that
        // one's value.
        counted.figures = {};
        if (!is_goods_alone)
            counted.figures = {.value = value_of(typed, row, exchange), .vat = vat_of(typed, row, exchange)};
        // The value above goes by the quantity as typed, the statistic's quantity by pieces. Price
        // notes leave it at zero.
        if (!is_price_alone)
            counted.figures.quantity = with_sign(rules::pieces_of(row));
        // count answers whether the statistic has taken the row, so the partner's file gets no row
        // that the conditions keep out. Price notes are left out as well, having no pieces.
        if (statistic.count(counted) && sold && !is_price_alone)
            sold->push_back({head[DBDF::number], counted.date, counted.party, counted.destination,
                counted.article, counted.agreement, counted.figures.quantity});
    }
    return rows.result();
}

// Spreads the advance over the rows of its own invoice, so that each article and category gets its
// share. Date, party and agent are those of the document that takes the advance off, the goods
// those of the invoice. Quantity and cost aren't set, as no goods move here.
Result SoldRows::take_off(SalesHead head, RecordView<DBDF::Advance::Stored> advance, SalesHead invoice)
{
    CountedRow counted = row_of(head);
    auto rows = scan(DBRI::by_head(invoice[DBDF::internal_number]));
    for (const auto& row : rows) {
        name_goods(counted, row);
        const auto part_of = [&](const LireEuro& sold) {
            return part_taken_off(rules::in_account_currency(sold), head, advance, invoice);
        };
        const rules::Dec quantity = row[DBRI::quantity].typed();
        // The rows are priced in the invoice's currency, so its rates apply and not those of the
        // head.
        const rules::ExchangeRates exchange = exchange_of(invoice);
        counted.figures = {.value = part_of(value_of(quantity, row, exchange)),
            .vat = part_of(vat_of(quantity, row, exchange))};
        if (counted.figures.value != LireEuro())
            statistic.count(counted);
    }
    return rows.result();
}

static std::string kinds_in_words(const STVE::Options& wanted)
{
    // Unchanged choices are called all documents, although is_counted may still leave out the pro
    // forma.
    if (wanted.kinds == STVE::Options().kinds)
        return "Tutti i documenti";
    std::string words;
    // Asks the same function as the count does, so a pro forma checked beside other kinds isn't
    // named either.
    for (const OfferedKind& offered : offered_kinds)
        if (is_counted(wanted, offered))
            add_to_list(words, MGetString(offered.name));
    return words.empty() ? words : "Documenti: " + words;
}

static void statisticheVE(const STVE::Options& wanted, const StatisticPlan& plan, PartnerFile file)
{
    std::vector<SoldRow> sold;
    const bool is_sent = file == PartnerFile::wanted;
    const auto whole = print_statistic(plan, DBDF::code, [&](BasicReport& report, Statistic& statistic) {
        SoldRows rows(statistic, is_sent ? &sold : nullptr);
        auto heads = scan_range(DBDF::by_date, wanted.period);
        for (const auto& head : report.walk(heads))
            if (head[DBDF::confirmed] && takes_head(wanted, plan, head)) {
                // A blank causal means that the document moves no goods, which makes a credit or
                // debit note a mere change of price.
                report.fail(rows.count(head, !head.blank(DBDF::causal)));
                for (const auto& slot : DBDF::advance) {
                    // Each slot may hold one advance; those without a taxable amount are passed
                    // over.
                    if (head[slot].blank(DBDF::Advance::taxable) || was_taken_over(head))
                        continue;
                    const auto invoice
                        = find_record(DBDF::by_internal_number(head[slot][DBDF::Advance::document]));
                    // The advance's invoice has to pass the same choices as the document: if they
                    // leave it out, nothing is taken off for it.
                    if (invoice && takes_head(wanted, plan, invoice))
                        report.fail(rows.take_off(head, head[slot], invoice));
                }
            }
    });
    // A statistic that didn't come to its end writes no file, as sold would hold only a part of
    // the rows.
    if (whole && is_sent)
        files.write(wanted, std::move(sold));
}

// Without the lines of their articles the totals still say what each group has earned.
static bool can_hide_lines(const StatisticPlan& plan)
{
    return plan.second == &grouping::article && plan.lines == StatisticPlan::Lines::groups;
}

SalesStatisticsPanel::SalesStatisticsPanel()
    : StatisticPanel(sales_groupings)
{
}

Result SalesStatisticsPanel::run(const Options& wanted)
{
    // Asked before anything is printed, so that a refusal cancels the whole run.
    const PartnerFile file = files.asked_for(wanted);
    if (file == PartnerFile::refused)
        return database::code::cancelled;
    StatisticPlan plan = plan_of(wanted, "Statistiche di vendita");
    plan.counts_costs = true;
    // The option may still be checked after the grouping has changed, so it is tested again here
    // and not only in rules().
    if (wanted.totals_only && can_hide_lines(plan))
        plan.lines = StatisticPlan::Lines::none;
    // Loads pass stv_checktipo whatever is chosen. The comparison with other_load keeps them out
    // of the words, which name only types that the panel offers.
    plan.selection
        = joined_words({plan.selection, kinds_in_words(wanted), types_in_words([&](MovementType type) {
                            return type > MovementType::other_load && stv_checktipo(wanted, type);
                        })});
    statisticheVE(wanted, plan, file);
    return 0;
}

void SalesStatisticsPanel::start()
{
    StatisticPanel::start();
    // Only an open period is replaced; one that the options already have stays.
    if (options.period.is_open())
        options.period = fiscal_year();
}

void SalesStatisticsPanel::rules()
{
    StatisticPanel::rules();
    // Goes by a plan made from the current options, so the choice follows the groupings as they
    // change.
    enable(options.totals_only, can_hide_lines(plan_of(options, {})));
}

}
