/*
 * Evades many orders in one run: plans the documents, prints them as a list and, as the options
 * ask, prints labels and writes documents, movements or picking rows. evasione_ordini drives it:
 * it opens the picking list if there is one, lets plan_evasion fill the plan, then takes each
 * planned document through EvasionList, the labels and the writing, in that order. Rows that wait
 * are printed but neither labelled nor written. What the user has to know is gathered in Written
 * and said at the end. The panel sets the defaults, enables its fields and refuses a run before it
 * starts.
 */
#include "norvo/orders/jobs/batch_evasion.h"

#include "common/errors-sales.h"
#include "common/errors.h"
#include "common/order-jobs.h"
#include "database/records.h"
#include "kt4/base/text.h"
#include "layouts/EVOR.h"
#include "norvo/orders/jobs/evasion_plan.h"
#include "norvo/orders/jobs/picking_list.h"
#include "norvo/orders/order.h"
#include "norvo/orders/prints/order_words.h"
#include "norvo/prints/job.h"
#include "norvo/prints/report.h"
#include "norvo/prints/selection.h"
#include "norvo/sales/from_order.h"
#include "norvo/sales/repeated_expenses.h"
#include "norvo/session/alerts.h"
#include "norvo/session/company_records.h"
#include "norvo/session/program_options.h"
#include "norvo/session/records.h"
#include "norvo/session/session.h"
#include "norvo/trade/returned_goods.h"
#include "norvo/trade/trade_head.h"
#include "norvo/trade/trade_print.h"
#include "norvo/trade/year_question.h"
#include "norvo/warehouse/labels/article_labels.h"
#include "norvo/warehouse/movement_card.h"
#include "records/TBVA.h"
#include "rules/due_dates.h"

#include <set>

namespace norvo {

namespace {

using namespace layouts::EVOR;

std::vector<RowToEvade> leaving_rows(std::span<const EvasionCandidate> document)
{
    std::vector<RowToEvade> rows;
    for (const EvasionCandidate& candidate : document) {
        // Waiting candidates remain in the printed list with their quantity, but nothing of them
        // goes to the labels, the picking list or Genera_doc.
        if (!candidate.waits)
            rows.push_back({*candidate.order, candidate.row, candidate.quantity});
    }
    return rows;
}

class EvasionList {
public:
    explicit EvasionList(Report<Stored>& report)
        : report(report)
    {
        report.ends_with(FOEO, FOE2);
    }

    void print(std::span<const EvasionCandidate> document, std::span<const RowToEvade> leaving)
    {
        // The first candidate's order gives the heading, the currency, the discount and the
        // exchange rates for the whole document, so the document must not be empty.
        const auto& first = *document.front().order;
        report.show_card(first);
        report.show_card(DBCF::by_code(first[DBOR::party]));
        report.show_card(TBVA::by_code(first[DBOR::currency]));
        report.print_heading(
            report.band(REO1).set(heading, party_in_words(first)).set(details, details_in_words(first)), RET2,
            REO2);
        // These two belong to one document and start anew with it; grand_total and has_foreign run
        // on through the whole list.
        total.clear();
        undiscounted = {};
        const Record<DBOR::Stored>* named = nullptr;
        for (const EvasionCandidate& candidate : document) {
            // A heading is printed whenever the order changes from one candidate to the next, so
            // the candidates of an order must stand together or it would be headed twice.
            if (std::exchange(named, candidate.order) != candidate.order)
                print_ret2(*named);
            print_row(candidate);
        }
        print_total(document, leaving);
    }

    void finish(std::span<const EvasionPlan::LeftOut> left_out)
    {
        // has_foreign is settled only after the last document, which is why the grand total
        // decides about its currency symbol here.
        if (report.has_printed())
            report.print(grand_total.set(label,
                joined_words({MGetString(text_id::DEGO), has_foreign ? own_symbol(report) : ""}, " ")));
        report.end_groups();
        if (!left_out.empty())
            report.print_heading(report.band(LEFT), LEF2);
        for (const auto& [order, why] : left_out) {
            report.print(report.band(LEF2)
                             .set(heading, joined_words({order_in_words(order), order[DBOR::name]}))
                             .set(details, failure_in_words(why)));
        }
    }

private:
    static std::string order_in_words(Record<DBOR::Stored> order)
    {
        // The qualified name reaches the free function; without it the member of the same name
        // would hide it.
        return norvo::order_in_words(order[DBOR::internal_number], {Selling::fields.head, order.bytes()});
    }
    static std::string party_in_words(OrderHead order)
    {
        return joined_words({order[DBOR::party], order[DBOR::name], order[DBOR::town]});
    }
    static std::string details_in_words(Record<DBOR::Stored> order)
    {
        const bool goes_elsewhere = order[DBOR::destination_address] != order[DBOR::address];
        return joined_words({order[DBOR::evasion] == DBOR::into_movement
                ? "Movimento"
                : titled("Documento", order[DBOR::evasion_type]),
            terms_in_words({Selling::fields.head, order.bytes()}),
            titled("Destinazione:",
                goes_elsewhere ? order[DBOR::destination_name] + " " + order[DBOR::destination_town] : "")});
    }

    void print_ret2(const Record<DBOR::Stored>& order)
    {
        report.show_card(order);
        report.keep_together(RET2, REO2);
        report.print(report.band(RET2).set(heading, order_in_words(order)));
    }

    // Gross, net and VAT are those of all that was ordered; the value is that of what leaves now.
    void print_row(const EvasionCandidate& candidate)
    {
        const auto& row = candidate.row;
        report.show_card(row);
        report.show_card(DBMG::by_code(row[DBRO::article]));
        auto line = report.band(REO2);
        line.clear();
        if (rules::is_description(row[DBRO::article])) {
            // A description is printed if it is flagged for the picking list or has a quantity. It
            // returns before the amounts, so it never touches the totals.
            if (row[DBRO::on_picking_list] || !row.blank(DBRO::quantity))
                report.print(line.set(RODE, row[DBRO::description]));
            return;
        }
        const auto amounts = rules::row_amounts(
            {row[DBRO::quantity], row[DBRO::price], row[DBRO::discount], row[DBRO::surcharge]});
        line.fill(row).set(location, candidate.location).set(evading, candidate.quantity.typed());
        // With 4 pieces evaded before, 6 open and 3 leaving now, this line gives 7 evaded and the
        // next a residual of 3.
        line.set(evaded_after, row[DBRO::evaded].typed() + candidate.quantity.typed());
        line.set(residual, rules::open_in_row<Selling>(row).typed() - candidate.quantity.typed());
        line.set(gross, amounts.gross).set(reduction, amounts.discount).set(net, amounts.net);
        const std::string discount
            = whole_discount_for(row[DBRO::typed_terms], (*candidate.order)[DBOR::discount]);
        const rules::LireEuro reduced = discount_of(amounts.net, discount);
        // Rows that the order's discount doesn't reach are summed apart, so that print_total can
        // leave them out when it takes the discount off.
        if (discount.empty())
            undiscounted = sum(undiscounted, amounts.net);
        // VAT is reckoned on the net amount less the row's share of the order's discount, although
        // the net column itself is printed without that reduction.
        line.set(vat, rules::vat_on(row[DBRO::vat_rate], sum(amounts.net, -reduced)));
        line.set(value, candidate.quantity.at(row[DBRO::net_price]));
        report.print(line);
        total.add_up(line, gross, reduction, net, vat, value);
    }

    void print_total(std::span<const EvasionCandidate> document, std::span<const RowToEvade> rows)
    {
        const OrderHead first = *document.front().order;
        const rules::LireEuro discounted = sum(total[net], -undiscounted);
        // With a net total of 100, 20 of it undiscounted, and a discount of 10%, the discount is
        // taken from 80 and the taxable amount is 92.
        total.set(taxable, sum(total[net], -discount_of(discounted, first[DBOR::discount], 1)));
        std::set<const Record<DBOR::Stored>*> leaving;
        for (const EvasionCandidate& candidate : document) {
            // Expenses belong to an order, not to its rows, so the set lets each order in once.
            // The test for waiting comes first: a waiting row mustn't use up the place of a later
            // row that leaves, and an order that waits altogether adds no expenses.
            if (!candidate.waits && leaving.insert(candidate.order).second)
                add_spese_to_tot(*candidate.order);
        }
        // add_spese_to_tot leaves the transport out of the value for such orders, so it enters the
        // value once, from the document worked out for the leaving rows.
        if (!rows.empty() && has_transport_of_rows(first)) {
            // Of this part, which may be less.
            total.add(value, document_of(rows, {first[DBOR::date]}).head[DBDF::transport]);
        }
        const std::string foreign = foreign_symbol(Selling::fields, first.bytes());
        has_foreign |= !foreign.empty();
        report.print(total.set(label, joined_words({MGetString(text_id::DELO), foreign}, " ")));
        const rules::ExchangeRates exchange {.rates = rates_of(first)};
        // Documents may be in different currencies, so the figures are converted with the rates of
        // the document's first order before they are added to the grand total.
        for (const auto& figure : {gross, reduction, net, taxable, vat, value})
            grand_total.add(figure, do_changeval(exchange, total[figure]));
    }

    static bool has_transport_of_rows(OrderHead order)
    {
        return order[DBOR::evasion] == DBOR::into_document && charges_transport_by_rows();
    }

    void add_spese_to_tot(OrderHead order)
    {
        // An order that gives goods back adds no expenses, neither to the taxable amount nor to
        // the value.
        if (gives_back(order))
            return;
        for (const auto& expense : {DBOR::packing, DBOR::collection, DBOR::other_expenses, DBOR::stamps})
            total.add(taxable, order[expense]).add(value, order[expense]);
        total.add(taxable, order[DBOR::transport]);
        if (!has_transport_of_rows(order))
            total.add(value, order[DBOR::transport]);
    }

    // Must be declared before the two bands: members are initialised in the order of their
    // declaration, and the bands are made from it.
    Report<Stored>& report;
    Band<Stored> total = report.band(FOEO);
    Band<Stored> grand_total = report.band(FOE2);
    rules::LireEuro undiscounted;  // of the document's net amounts
    bool has_foreign = false;      // then each total names its currency
};

// False from the first that doesn't come out.
bool print_labels(std::span<const RowToEvade> rows)
{
    return std::ranges::all_of(rows, [](const RowToEvade& leaving) {
        // Goods that come back need no label and count as done, as does a row whose article isn't
        // found; neither ends the printing for the rows that follow.
        if (leaving.quantity.sign() < 0)
            return true;
        const auto article = find_record(DBMG::by_code(leaving.row[DBRO::article]));
        return !article || stampa_etichette_brek(leaving.order, article, leaving.quantity.typed());
    });
}

// Their numbers. To be asked before they leave: the document takes the advance off.
std::vector<std::string> orders_with_vat_of_advance(std::span<const RowToEvade> rows)
{
    std::vector<std::string> numbers;
    std::int32_t last = 0;
    for (const auto& [order, row, quantity] : rows) {
        // The number is remembered only once an order has been named, so its rows are tried one
        // after the other until one fits, and the rest are then skipped. This needs the rows of an
        // order to stand together.
        if (order[DBOR::evasion] == DBOR::into_movement || order[DBOR::internal_number] == last
            || vat_code_without_effect(row).empty())
            continue;
        last = order[DBOR::internal_number];
        numbers.push_back(reference_of(order));
    }
    return numbers;
}

// Whose expenses another document has charged, as these will.
std::vector<std::string> orders_charged_before(std::span<const RowToEvade> rows)
{
    std::vector<std::string> numbers;
    std::int32_t last = 0;
    for (const auto& [order, row, quantity] : rows) {
        const std::int32_t number = order[DBOR::internal_number];
        // These tests depend on the order alone, so its first row decides for it. The exchange has
        // to come first, to remember the number even if a later test fails.
        if (std::exchange(last, number) != number && order[DBOR::evasion] == DBOR::into_document
            && !gives_back(order)
            && !charged_before(order, agreed_expenses(order), order[DBOR::party]).documents.empty())
            numbers.push_back(reference_of(order));
    }
    return numbers;
}

bool may_be_elsewhere(OrderHead order, RecordView<DBRO::Stored> row)
{
    const std::string deposit = order[DBOR::from_deposit];
    const auto article = find_record(DBMG::by_code(row[DBRO::article]));
    // Without a deposit on the order the answer is yes for a known article. Otherwise the
    // deposit's stock is set against the stock asked for without a deposit: 10 and 10 give false,
    // 10 and 12 give true.
    return article && (deposit.empty() || stock_in(article, deposit) != stock_in(article, {}));
}

// Others leave the shelf, though the customer may have ordered what he has.
std::vector<std::string> orders_of_goods_on_trial(std::span<const RowToEvade> rows)
{
    std::vector<std::string> numbers;
    std::map<std::string, Lent> lent;
    std::int32_t last = 0;
    for (const auto& [order, row, quantity] : rows) {
        if (order[DBOR::internal_number] == last || quantity.sign() <= 0 || is_transfer(order[DBOR::causal])
            || !may_be_elsewhere(order, row))
            continue;
        // Read when the first row needs it, for that row's customer, so the rows must all be of
        // one customer. If the reading fails, nothing has been named yet and the warning is simply
        // left out.
        if (lent.empty() && !read_lent_goods(order[DBOR::party], Lending::on_trial, lent).ok())
            return numbers;
        // The lookup leaves an entry even for an article that isn't lent. The map is then no
        // longer empty, so the lent goods aren't read again for the next row.
        const Lent& his = lent[row[DBRO::article]];
        // If the order takes its goods from the very deposit where the customer's trial goods are,
        // those are what leaves, and there is nothing to point out.
        if (his.pieces.sign() <= 0 || his.to == order[DBOR::from_deposit])
            continue;
        last = order[DBOR::internal_number];
        numbers.push_back(reference_of(order));
    }
    return numbers;
}

Selection selection_of(const EVAS::Options& wanted)
{
    return Selection()
        .add(range_in_words("Clienti", wanted.customers))
        .add("Numero interno", wanted.internal_numbers)
        .add("Ordini", wanted.period)
        .add(titled("Zona", wanted.zone))
        .add(titled("Sigla", wanted.selection_code))
        .add(wanted.conditions)
        .add("Nei limiti della giacenza", wanted.within_stock)
        .add(wanted.generates ? "Evasione del " + day_in_words(wanted.date) : "Solo stampa");
}

struct Written {
    int cards = 0;
    AssignedLots lots;
    std::vector<std::string> orders_with_vat_of_advance;
    std::vector<std::string> orders_charged_before;
    std::vector<std::string> orders_of_goods_on_trial;
};

void say_written(const EVAS::Options& wanted, const Written& written, std::size_t left_out)
{
    const Code text = wanted.into == EVAS::Into::documents ? text_id::EVdc : text_id::EVmc;
    std::string outcome = written.cards > 0 ? MGetString(text, {std::to_string(written.cards)}) : "";
    if (written.lots.rows > 0)
        outcome += " " + MGetString(text_id::EVla, {std::to_string(written.lots.rows)});
    if (written.lots.waiting > 0)
        outcome += " " + MGetString(text_id::EVlo, {std::to_string(written.lots.waiting)});
    // Adds a sentence naming the orders, or nothing when there are none.
    const auto name = [&](Code said, const std::vector<std::string>& orders) {
        std::string numbers;
        for (const std::string& number : orders)
            add_to_list(numbers, number);
        if (!numbers.empty())
            outcome += " " + MGetString(said, {numbers});
    };
    name(text_id::EViv, written.orders_with_vat_of_advance);
    name(text_id::EVsp, written.orders_charged_before);
    name(wanted.into == EVAS::Into::documents ? text_id::EVpr : text_id::EVpm,
        written.orders_of_goods_on_trial);
    if (left_out > 0)
        add_to_list(outcome, MGetString(text_id::EVfu, {std::to_string(left_out)}), " ");
    // A run that only prints or fills a picking list writes no cards and assigns no lots, so it
    // stays silent here unless orders were left out.
    if (!outcome.empty())
        say_outcome(outcome);
}

}

static std::unique_ptr<PickingList> picking_list_for(const EVAS::Options& wanted)
{
    // Null in two cases: the run makes no documents, or new_picking_list has none to give.
    // evasione_ordini then writes the cards itself, if it is to write at all.
    return wanted.generates && wanted.into == EVAS::Into::documents ? new_picking_list() : nullptr;
}

static Result finish_pickings(PickingList& pickings, bool is_whole)
{
    const std::string none = MGetString(text_id::EVpn);
    // A run that was stopped has passed on only part of the rows, so the picking list isn't closed
    // and the run counts as cancelled.
    if (!is_whole) {
        say_outcome(none);
        return database::code::cancelled;
    }
    std::string said;
    const Result written = tell_failure(pickings.zqx_close_esportazione_prelievi(said), none);
    if (written.ok() && !said.empty())
        say_outcome(said);
    return written;
}

Result evasione_ordini(const EVAS::Options& wanted)
{
    const std::unique_ptr<PickingList> pickings = picking_list_for(wanted);
    // Opened before the report and the plan, so that a picking list that can't be written ends the
    // run before anything is printed.
    if (std::string about; pickings) {
        const Result ready = pickings->zqx_open_esportazione_prelievi(about);
        if (!tell_failure(ready, MGetString(text_id::EVpn) + "\n" + about).ok())
            return ready;
    }
    Report report(layout, {.steps = get_num_in_file(DBOR::code), .action = EVAS::Options::code});
    if (!report)
        return database::code::cancelled;
    report.set_selection(selection_of(wanted));
    EvasionPlan plan;
    plan_evasion(wanted, report, plan);
    // Up to here the steps were the orders to be looked through; from now on they are the
    // documents of the plan.
    report.phase(static_cast<std::int32_t>(plan.documents.size()));
    EvasionList list(report);
    Written written;
    bool labels_lack = false;
    Result result;
    std::string refused;
    for (const auto& document : report.walk(plan.documents)) {
        if (wanted.page_each)
            report.new_page();
        const std::vector<RowToEvade> rows = leaving_rows(document);
        list.print(document, rows);
        // After the first failure no more labels are tried. The documents are still written, and
        // the user is told once, at the end.
        if (wanted.labels && !labels_lack && !report.stopped())
            labels_lack = !print_labels(rows);
        if (!wanted.generates || rows.empty() || report.stopped())
            continue;
        // Picking rows take the place of the document: nothing is generated for them, and the
        // warnings below aren't gathered.
        if (pickings) {
            pickings->zqx_esportazione_prelievi(rows);
            continue;
        }
        // The three lists are asked before Genera_doc, as the new document would itself count
        // among what they look at, but they are kept only if it succeeds.
        const auto with_vat_of_advance = orders_with_vat_of_advance(rows);
        const auto already_charged = orders_charged_before(rows);
        const auto on_trial = orders_of_goods_on_trial(rows);
        AssignedLots lots;
        result = Genera_doc(rows, {wanted.date, wanted.departure_date, wanted.departure_time}, &lots);
        // The first failure ends the loop. Documents written before it stay and are still counted
        // in say_written. The text is made here, while the rows that name the order exist.
        if (!result.ok()) {
            const OrderHead order = rows.front().order;
            refused = MGetString(text_id::EVno, {std::to_string(order[DBOR::number]), order[DBOR::name]});
            break;
        }
        ++written.cards;
        written.lots.rows += lots.rows;
        written.lots.waiting += lots.waiting;
        std::ranges::copy(with_vat_of_advance, std::back_inserter(written.orders_with_vat_of_advance));
        std::ranges::copy(already_charged, std::back_inserter(written.orders_charged_before));
        std::ranges::copy(on_trial, std::back_inserter(written.orders_of_goods_on_trial));
    }
    // Reached after a stop or a failure as well, so the list still ends with its totals and the
    // orders left out.
    list.finish(plan.left_out);
    const bool is_whole = !report.stopped();
    report.finish();
    // With a picking list the loop has generated nothing and result is still untouched, so closing
    // the list decides the outcome.
    result = pickings ? finish_pickings(*pickings, is_whole) : tell_failure(result, refused);
    if (labels_lack)
        say_outcome(MGetString(text_id::EVet));
    say_written(wanted, written, plan.left_out.size());
    return result;
}

// ---- The panel

Result BatchEvasionPanel::run(const Options& wanted)
{
    // Failures of the writing have been told by now, so the caller learns only that the run didn't
    // succeed, not why.
    return evasione_ordini(wanted).ok() ? 0 : database::code::cancelled;
}

void BatchEvasionPanel::start()
{
    options.date = proposed_date();
    options.within_stock = company_status()[SYST::delivers_within_stock];
}

void BatchEvasionPanel::rules()
{
    const bool makes_documents = options.generates && options.into == EVAS::Into::documents;
    enable({options.into, options.date}, options.generates);
    enable({options.types, options.departure_date, options.departure_time}, makes_documents);
    // The single type matters only if documents are made and all are to have that one type; the
    // field needs both conditions.
    enable(options.type, makes_documents && options.types == EVAS::Types::one);
    enable(options.shows_missing, options.within_stock);
    // The picking list made here is dropped at once: what counts is whether there is one, since
    // the panel's text then speaks of picking.
    const bool picks = makes_documents && new_picking_list();
    set_text(MGetString(picks   ? text_id::EVpi
            : makes_documents   ? text_id::EVdo
            : options.generates ? text_id::EVmo
                                : text_id::EVst));
}

Refusal BatchEvasionPanel::check()
{
    // A run that only prints changes no records, so it needs neither the permission nor a date.
    if (!options.generates)
        return {};
    if (!may_deliver())
        return {refusal::not_permitted, options.generates};
    if (options.date == 0)
        return {refusal::document_date_missing, options.date};
    if (options.into == EVAS::Into::documents)
        return {check_year(options.date), options.date};
    const std::int32_t refused = check_day_of_movement(options.date);
    // Movements pass two checks of the date, and the second is made only if the first gives 0.
    // Either refusal points the user to the date field.
    return {refused != 0 ? refused : check_data_in_esercizio_attivo(options.date).code, options.date};
}

}
