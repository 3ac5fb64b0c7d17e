/*
 * Prints customer or purchase orders, as letters or as a list, and can then delete the fully
 * evaded ones among them. Both entry points lead to lista_ordini, which asks for consent, has
 * print_orders print and gather the evaded orders, and purges those only after a whole print.
 * print_each is the one loop behind both layouts; what is done with an order is passed in. With
 * letters, an installed collector may also receive each order, and its refusals are told once the
 * print is finished.
 */
#include "norvo/orders/prints/order_listing.h"

#include "common/order-jobs.h"
#include "layouts/LORD.h"
#include "norvo/orders/jobs/order_purge.h"
#include "norvo/orders/order_print.h"
#include "norvo/orders/prints/order_words.h"
#include "norvo/prints/job.h"
#include "norvo/prints/range_scan.h"
#include "norvo/prints/selection.h"
#include "norvo/sales/prepayments_left.h"
#include "norvo/session/alerts.h"
#include "norvo/session/company_records.h"
#include "norvo/session/program_options.h"
#include "norvo/session/records.h"
#include "norvo/trade/kept_terms.h"
#include "norvo/trade/trade_print.h"
#include "norvo/trade/trade_rows.h"
#include "records/DBAG.h"
#include "records/TBVA.h"

namespace norvo {

namespace page = layouts::LORD;

// ---- Choosing

template <class Side, class Options> static Scan<typename Side::Head> orders_in_order(const Options& wanted)
{
    using Order = decltype(wanted.order);
    // For date and party the wanted range already narrows the scan. takes tests all the ranges
    // again, so the choice of order changes the sequence and not which orders are listed.
    switch (wanted.order) {
    case Order::number:
        return scan(Side::by_number());
    case Order::date:
        return scan_range(Side::by_date, wanted.period);
    case Order::party:
        return scan_range(Side::by_party, wanted.parties);
    default:
        return scan(Side::by_internal_number());
    }
}

template <class Side, class Options>
static bool takes(const Options& wanted, RecordRef<typename Side::Head> order)
{
    const TradeHead head(Side::fields.head, order.bytes());
    // Purchase orders aren't filtered by agent, and print_orders names agents in the selection
    // only for customers' orders.
    if constexpr (!Side::purchases) {
        if (!wanted.agents.holds(head[&OfHead::agent]))
            return false;
    }
    if (!wanted.period.holds(head[&OfHead::date]) || !wanted.numbers.holds(recall_number(order))
        || !wanted.deliveries.holds(order[Side::delivery_date]) || !wanted.parties.holds(head[&OfHead::party])
        || !wanted.conditions.pass(order))
        return false;
    // An order whose party has no card is still listed: zone, group and the conditions on the
    // party can't exclude it.
    const auto party = find_record(DBCF::by_code(head[&OfHead::party]));
    return !party
        || (wanted.zones.holds(party[DBCF::CFZN])
            && (wanted.group.empty() || party[DBCF::CFgr] == wanted.group) && wanted.conditions.pass(party));
}

// Prints each, and answers those that are fully evaded.
template <class Side, class Options, class Print>
static std::vector<PrintedOrder> print_each(const Options& wanted, BasicReport& report, const Print& print)
{
    std::vector<PrintedOrder> evaded;
    auto heads = orders_in_order<Side>(wanted);
    for (auto& head : report.walk(heads)) {
        if (!takes<Side>(wanted, head))
            continue;
        OrderOf<Side> order;
        report.fail(read_card(head.id, order));
        // The fingerprint is taken before the steps below, which may change the order in memory,
        // so that it stands for the order as it was read. purge_order receives it later.
        if (order.head[Side::fully_evaded])
            evaded.push_back({head.id, Fingerprint(order)});
        if (!order.head[Side::confirmed])
            take_corrected_party({Side::fields.head, order.head.bytes()});
        print(order);
    }
    return evaded;
}

// ---- The list

template <class Side> static std::string state_in_words(RecordView<typename Side::Head> order)
{
    // Confirmation is tested first, so an unconfirmed order reads "Da confermare" even if it is
    // marked evaded. After that, fully evaded wins over partly evaded.
    if (!order[Side::confirmed])
        return "Da confermare";
    return order[Side::fully_evaded] ? "Evaso" : order[Side::partly_evaded] ? "Evaso in parte" : "Confermato";
}

template <class Side> static void list_head(Report<page::Stored>& report, OrderOf<Side>& order)
{
    const TradeHead head(Side::fields.head, order.head.bytes());
    report.show_card(order.head);
    report.show_card(DBCF::by_code(head[&OfHead::party]));
    report.show_card(TBVA::by_code(head[&OfHead::currency]));
    report.show_card(DBAG::by_code(head[&OfHead::agent]));
    auto band = report.band(page::TELO);
    band.set(page::heading,
        joined_words(
            {order_in_words(order.number(), head), head[&OfHead::party], head[head.roles.address.name]}));
    band.set(page::details,
        joined_words({state_in_words<Side>(order.head), titled("Tipo", head[&OfHead::type]),
            titled("Consegna", day_in_words(order.head[Side::delivery_date])), terms_in_words(head)}));
    report.print_heading(band, page::RILO, page::RILO);
}

template <class Side> static void list_row(Report<page::Stored>& report, TradeHead head, TradeRow row)
{
    using namespace page;
    // This views the same bytes as `row`, to reach the fields that are named by Side, such as the
    // ordered and evaded quantities.
    const RecordView<typename Side::Row> stored {row.bytes};
    report.show_card(stored);
    report.show_card(DBMG::by_code(row[&OfRow::article]));
    auto line = report.band(RILO);
    // A row that isn't an article sets only its description, so the band must be cleared or the
    // figures of the article above could be repeated beside it.
    line.clear();
    line.set(description, row[&OfRow::description]);
    if (is_article(row)) {
        line.set(article, row[&OfRow::article]).set(unit, row[&OfRow::unit]);
        line.set(delivery, stored[Side::row_delivery_date]).set(ordered, stored[Side::ordered].typed());
        line.set(evaded, stored[Side::evaded].typed()).set(open, rules::open_in_row<Side>(stored).typed());
        line.set(price, row[&OfRow::price]).set(discount, row[&OfRow::discount]);
        line.set(vat_code, row[&OfRow::vat_code]).set(amount, getLorScoNet(head, row).net);
    }
    report.print(line);
}

static void list_payments(
    Report<page::Stored>& report, RecordView<DBOR::Stored> order, const rules::LireEuro& owed)
{
    using namespace page;
    // The payments band is left out when advances and down payment add up to nothing, whatever is
    // still owed.
    if (sum(advances_of(order), order[DBOR::down_payment]) == rules::LireEuro())
        return;
    auto band
        = report.band(FOL2).set(advances, advances_of(order)).set(down_payment, order[DBOR::down_payment]);
    report.print(band.set(due, owed));
}

template <class Side> static void list_order(Report<page::Stored>& report, OrderOf<Side>& order)
{
    // This must come before list_payments, which reads the advances from this same head.
    if constexpr (!Side::purchases)
        leave_out_refunded(order.head);
    OrderTrade<Side> trade(order);
    trade.keeps_rates = order.head[Side::confirmed];
    list_head<Side>(report, order);
    for (std::size_t i = 0; i < trade.row_count(); ++i) {
        // An article is kept on the page with the descriptive row that follows it. For an article,
        // a text and an article, only the first pair is kept together.
        if (i + 1 < trade.row_count() && is_article(trade.row(i)) && !is_article(trade.row(i + 1)))
            report.keep_together(page::RILO, page::RILO);
        list_row<Side>(report, trade.head, trade.row(i));
    }
    rules::Totals totals;
    // The foot is filled from `totals`, so it can be set only after this call; a failure in it
    // goes to the report.
    report.fail(_upd_Castle_and_Tot(trade, totals));
    auto foot = report.band(page::FOLO).set(page::expenses, expenses_of(trade.head).total());
    report.print(
        foot.set(page::taxable, totals.taxable).set(page::vat, totals.vat).set(page::total, totals.total));
    if constexpr (!Side::purchases)
        list_payments(report, order.head, totals.owed);
}

// ---- For the distributor

static CollectOrder collect;

// There is one collector at a time, and a later call replaces it. Until the first call `collect`
// is null, and Collection leaves the orders alone.
void install_order_collector(CollectOrder collector)
{
    collect = collector;
}

namespace {

// Lives for one print of letters: add gathers a line for each order the collector refuses, and
// tell shows them together, so that no message interrupts the printing.
class Collection {
public:
    explicit Collection(std::string_view last_zone)
        : wanted(collect && last_zone == "^^")
    {
    }

    template <class Side> void add(OrderOf<Side>& order)
    {
        std::string about;
        const Result added = wanted ? collect(Side::Head::code, order.number(), about) : Result();
        if (added.ok())
            return;
        // A refusal doesn't stop the print; the order is only noted, with the failure in words and
        // whatever the collector wrote in `about`.
        const TradeHead head(Side::fields.head, order.head.bytes());
        left_out += "\n"
            + joined_words({order_in_words(order.number(), head), titled("Tipo", head[&OfHead::type]),
                failure_in_words(added), about});
    }
    void tell() const
    {
        if (!left_out.empty())
            say_outcome(MGetString(text_id::LOdi) + left_out);
    }

private:
    const bool wanted;
    std::string left_out;
};

}

// ---- The run

// False when the print wasn't whole.
template <class Side, class Options>
static bool print_orders(const Options& wanted, std::vector<PrintedOrder>& evaded)
{
    PrintOrder how {.steps = get_num_in_file(Side::Head::code), .action = Options::code};
    if (wanted.kind == decltype(wanted.kind)::letters) {
        // A customer order's layout is chosen by the program, while purchase orders pass 0. The
        // report must be tested before printing, as it may not have been opened.
        how.layout = Side::purchases ? 0 : customer_order_layout();
        TradePrint letters(find_record(TBTD::by_code(proposed_type<Side>())), how);
        if (!letters.report())
            return false;
        Collection collection(wanted.zones.to);
        evaded = print_each<Side>(wanted, letters.report(), [&](auto& order) {
            add_order(letters, order);
            collection.add<Side>(order);
        });
        // The answer is kept while tell speaks, so refused orders are told even when the print
        // wasn't whole.
        const bool is_whole = letters.finish();
        collection.tell();
        return is_whole;
    }
    how.layout = Side::purchases ? id("LACQ") : id("LORD");
    Report report(page::layout, how);
    if (!report)
        return false;
    report.set_title(Side::purchases ? "Ordini a fornitori" : "Ordini clienti");
    Selection selection;
    selection.add("Codice", wanted.parties)
        .add("Numero", wanted.numbers)
        .add("Ordini", wanted.period)
        .add("Consegne", wanted.deliveries);
    if constexpr (!Side::purchases)
        selection.add("Agenti", wanted.agents);
    report.set_selection(selection.add("Zone", wanted.zones)
                             .add("Gruppo " + wanted.group, !wanted.group.empty())
                             .add(wanted.conditions));
    report.ends_with(page::FOLO, page::FOL2);
    // Returned by reference parameter, the evaded orders are filled in even if finish then answers
    // false; lista_ordini leaves them alone in that case.
    evaded = print_each<Side>(wanted, report, [&](auto& order) { list_order<Side>(report, order); });
    return report.finish();
}

static bool may_purge(Code archive)
{
    return get_permission(archive, right::remove) != 0 && !is_on(program_option::reseller);
}

template <class Side, class Options> static Result lista_ordini(const Options& wanted)
{
    // The panel's rules only enable the option, so the right to delete is tested again here, where
    // `wanted` may come with `purges` set.
    const bool purges = wanted.purges && may_purge(Side::Head::code);
    std::vector<PrintedOrder> evaded;
    // Consent is asked before printing, and a refusal gives up the print as well. Without a purge
    // the question is skipped.
    if ((purges && !work_is_agreed(MGetString(text_id::LOel), "&Stampa ed elimina"))
        || !print_orders<Side>(wanted, evaded))
        return database::code::cancelled;
    if (!purges)
        return 0;
    int purged = 0, delivered_by_drafts = 0;
    // One DocumentsOwing serves all the purges of the run.
    DocumentsOwing owing;
    for (const PrintedOrder& order : evaded) {
        const std::string number = std::to_string(order.internal_number);
        const Result gone = purge_order<Side>(order, owing);
        // Orders delivered by a draft are expected here, so they are only counted and told at the
        // end. Other failures are told one by one with the order's number. Of 5 evaded orders with
        // 1 such draft and 1 failure, `purged` ends at 3.
        if (gone == refusal::delivery_is_draft)
            ++delivered_by_drafts;
        else
            purged += tell_failure(gone, MGetString(text_id::LOno, {number})).ok();
    }
    say_outcome(MGetString(text_id::LOok, {std::to_string(purged)})
        + (delivered_by_drafts == 0
                ? ""
                : " " + MGetString(text_id::LObz, {std::to_string(delivered_by_drafts)})));
    // Orders that couldn't be deleted don't make the run fail; the outcome has already been told.
    return 0;
}

Result lista_ord_cli(const LIOR::Options& wanted)
{
    return lista_ordini<Selling>(wanted);
}

Result lista_ord_acq(const LIAQ::Options& wanted)
{
    return lista_ordini<Buying>(wanted);
}

// Where the company recalls customer orders by something other than the internal number, the list
// starts sorted by number; otherwise the option keeps its value.
void CustomerOrderListPanel::start()
{
    if (company_status()[SYST::customer_order_recall] != SYST::by_internal_number)
        options.order = LIOR::Order::number;
}

void CustomerOrderListPanel::rules()
{
    enable(options.purges, may_purge(DBOR::code));
}

// Suppliers' orders have a recall setting of their own, so the two lists may start in different
// orders.
void PurchaseOrderListPanel::start()
{
    if (company_status()[SYST::supplier_order_recall] != SYST::by_internal_number)
        options.order = LIAQ::Order::number;
}

void PurchaseOrderListPanel::rules()
{
    enable(options.purges, may_purge(DBAQ::code));
}

}
