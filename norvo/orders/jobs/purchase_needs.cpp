/*
 * Works out how much of each article to buy, from stock and customers' orders or from past sales.
 * NeedFinder::collect takes one road according to the basis, and the roads gather quantities in
 * `entries`, by article and, where wanted, by deposit. When all is gathered, settled turns each
 * entry into a quantity to order, and purchase_needs sorts the result for printing and for cutting
 * into orders. The stock of other warehouses has to be read before the first entry is made,
 * because entry_of adds it in. Scans that fail are passed on to the report, not to the caller.
 */
#include "norvo/orders/jobs/purchase_needs.h"

#include "norvo/orders/order.h"
#include "norvo/prints/range_scan.h"
#include "norvo/prints/report.h"
#include "norvo/session/program_options.h"
#include "norvo/session/records.h"
#include "norvo/trade/paid_goods.h"
#include "norvo/trade/stock_tables.h"
#include "records/DBCF.h"
#include "records/TBMA.h"
#include "records/TBTD.h"
#include "rules/document_kind.h"
#include "rules/purchase_need.h"
#include "rules/stock_count.h"

#include <map>
#include <tuple>

namespace norvo {

using GENA::Basis;
using rules::Dec;

std::array<SalesPeriod, 3> periods_of(const GENA::Options& wanted)
{
    // from_periods and the panel's check walk the periods in this order and need it to run from
    // the earliest to the latest.
    return {{{wanted.uses_first, wanted.first, wanted.first_weight},
        {wanted.uses_second, wanted.second, wanted.second_weight},
        {wanted.uses_third, wanted.third, wanted.third_weight}}};
}

// With no choice made, the committed quantity on the article's card stands for all orders, and
// they needn't be read one by one.
bool picks_orders(const GENA::Options& wanted)
{
    return wanted.conditions.any(DBOR::code) || !wanted.numbers.is_open() || !wanted.period.is_open();
}

namespace {

using ArticleView = RecordView<DBMG::Stored>;
using ByDeposit = std::map<std::pair<std::string, std::string>, Dec>;  // of an article and a deposit

std::string supplier_of(ArticleView article)
{
    return article[DBMG::supplier[rules::supplier_in_use(article)]][DBMG::Supplier::party];
}

// Who is marked as deleted gets no more orders: his goods want another supplier.
std::string supplier_to_ask(ArticleView article)
{
    const std::string supplier = supplier_of(article);
    // A blank supplier puts the need among those that can be printed but get no order.
    return find_record(DBCF::by_code(supplier))[any_card::deleted] ? "" : supplier;
}

std::string sort_text_of(ArticleView article, GENA::Order order)
{
    // Any other sort order gives an empty text; such needs then stay by article code, as the map
    // yields them and the stable sort keeps them.
    switch (order) {
    case GENA::Order::description:
        return article[DBMG::description];
    case GENA::Order::category:
        return article[DBMG::category];
    case GENA::Order::alternative_code:
        return article[DBMG::alternative_code];
    default:
        return {};
    }
}

// What a movement adds to the sales: 1, -1 for what customers have returned, else 0. A causal that isn't on
// file counts as a sale's.
int sign_of_sale(RecordView<DBMV::Stored> movement)
{
    using enum rules::MovementType;
    if (movement[DBMV::goods_of_others])
        return 0;
    const rules::MovementType type = MVReadCau(movement[DBMV::causal]).type;
    if (movement[DBMV::kind] != DBMV::unload)
        return type == customer_return ? -1 : 0;
    return type == none || type == sale || type == sale_to_invoice ? 1 : 0;
}

Dec available_of(ArticleView article, const rules::DepositKinds& kinds)
{
    return calcgiac(rules::stock_on_hand(article, rules::StockYear::current), rules::own_deposits, kinds)
        .available;
}

// Collects the needs of one run. collect moves the entries out, so an object serves once.
class NeedFinder {
public:
    NeedFinder(const GENA::Options& wanted, BasicReport& report)
        : wanted(wanted)
        , report(report)
    {
    }

    std::vector<PurchaseNeed> collect()
    {
        const bool by_deposit = is_on(program_option::reorders_by_deposit);
        // Comes before any entry is made, because entry_of takes its stock from here and from
        // `elsewhere`. Stock by deposit does without it: there each deposit is set against its own
        // stock.
        if (!by_deposit || wanted.basis == Basis::periods || wanted.basis == Basis::unloads)
            read_other_warehouses();
        if (wanted.basis == Basis::periods)
            from_periods();
        else if (wanted.basis == Basis::unloads)
            from_unloads();
        else if (!by_deposit)
            from_stock_and_orders();
        else if (wanted.basis == Basis::stock)
            from_deposits();
        std::vector<PurchaseNeed> needs;
        for (auto& [place, entry] : entries)
            needs.push_back(settled(std::move(entry)));
        return needs;
    }

private:
    struct Entry {
        PurchaseNeed need;
        // Stock and what is on order, set by require. The bases on sales don't call that, so it
        // stays zero there and the whole required quantity counts as lacking.
        Dec available;
        Dec minimum_stock;
        Dec minimum_purchase;
        std::array<Dec, 3> sold;  // in each period
    };

    bool takes(ArticleView article) const
    {
        // The supplier is the card's, even where another one is forced or where he is marked as
        // deleted, so the range chooses by what the card says.
        return rules::is_normal_article(article) && article[DBMG::kept_in_stock]
            && wanted.articles.holds(article[DBMG::MGCD]) && wanted.suppliers.holds(supplier_of(article));
    }

    // What is obsolete or deleted is bought for the customers who have ordered it, not to have it in stock.
    static bool is_kept_no_more(ArticleView article)
    {
        return article[DBMG::obsolete] || article[any_card::deleted];
    }
    static Dec least_in_stock(ArticleView article, const Dec& least)
    {
        return is_kept_no_more(article) ? Dec() : least;
    }

    // Orders of all warehouses ask for an article, so the stock of all answers them.
    void read_other_warehouses()
    {
        const auto [first, last] = key_range(DBMG::by_code, wanted.articles);
        for (const auto& warehouse : scan(TBMA::by_code())) {
            const rules::Warehouse other = get_magaref_from_code(warehouse[TBMA::MACD]);
            if (other == zrt_udp.warehouse)
                continue;
            auto articles = scan_between(first, last, other);
            // Summed by article over the warehouses: 5 in one and 3 in another give 8. A negative
            // quantity takes away, and zero isn't stored.
            for (const auto& article : articles)
                if (const Dec available = available_of(article, deposit_kinds); available.sign() != 0)
                    elsewhere[article[DBMG::MGCD]] = elsewhere[article[DBMG::MGCD]] + available;
            // A scan that breaks off could make the stock look lower than it is and order too
            // much, so its result goes to the report.
            report.fail(articles.result());
        }
    }

    Dec stock_of(ArticleView article) const
    {
        const auto other = elsewhere.find(article[DBMG::MGCD]);
        const Dec here = available_of(article, deposit_kinds);
        return other == elsewhere.end() ? here : here + other->second;
    }

    // A new one requires nothing yet, and has nothing available.
    Entry& entry_of(ArticleView article, const std::string& deposit = {})
    {
        // Finds or creates in one step. An entry that exists comes back as it is, so the sums
        // already gathered aren't lost.
        const auto [place, is_new] = entries.try_emplace({article[DBMG::MGCD], deposit});
        Entry& entry = place->second;
        if (!is_new)
            return entry;
        entry.need.article = article[DBMG::MGCD];
        entry.need.supplier = wanted.forces_supplier ? wanted.supplier : supplier_to_ask(article);
        entry.need.deposit = deposit;
        entry.need.sort_text = sort_text_of(article, wanted.order);
        entry.need.stock = stock_of(article);
        entry.need.committed = article[DBMG::committed];
        // The card's total is kept twice: from_deposits replaces on_order with the deposit's
        // share, while on_order_anywhere stays for the comparison before orders are written.
        entry.need.on_order = entry.need.on_order_anywhere = article[DBMG::on_order];
        entry.minimum_stock = least_in_stock(article, article[DBMG::minimum_stock]);
        entry.minimum_purchase = article[DBMG::minimum_purchase];
        return entry;
    }

    // Though there is enough of it.
    bool is_shown_anyway(const Dec& required) const { return wanted.prints_all && required.sign() > 0; }

    static void require(Entry& entry, const Dec& more)
    {
        // Reads the need's stock and on_order as they are now, so these must be final before the
        // call. Stock 4 and 6 on order make 10 available, however often more is required: after 8
        // and 5, required is 13 and available still 10.
        entry.available = entry.need.stock + entry.need.on_order;
        entry.need.required = entry.need.required + more;
    }

    // A reseller orders what all customers wait for, whichever orders have named the article.
    PurchaseNeed settled(Entry entry) const
    {
        PurchaseNeed& need = entry.need;
        need.to_order = rules::quantity_to_order(need.required, entry.available, entry.minimum_purchase);
        // If picked orders require 5 while all customers wait for 12, the reseller's quantity is
        // measured against 12, not 5. Only to_order changes; the required figure stays as it was
        // gathered.
        if (is_on(program_option::reseller) && (need.to_order.sign() > 0 || wanted.prints_all)) {
            const Dec minimum = wanted.basis == Basis::stock ? entry.minimum_stock : Dec();
            need.to_order = rules::quantity_to_order(
                minimum + need.committed, need.stock + need.on_order, entry.minimum_purchase);
        }
        return std::move(need);
    }

    template <class Use> void each_article(const Use& use)
    {
        report.phase(get_num_in_file(DBMG::code));
        auto articles = scan_range(DBMG::by_code, wanted.articles);
        for (const auto& article : report.walk(articles)) {
            if (takes(article) && wanted.conditions.pass(article))
                use(article);
        }
    }

    // ---- Stock and orders

    void from_stock_and_orders()
    {
        // Two passes may run. With picked orders, the first looks at the minimum stock alone,
        // since from_orders then adds the orders row by row and the card's committed total would
        // count them twice.
        const bool are_picked = picks_orders(wanted);
        if (wanted.basis == Basis::stock || !are_picked) {
            each_article([&](ArticleView article) {
                const Dec least = least_in_stock(article, article[DBMG::minimum_stock]);
                const Dec required = (wanted.basis == Basis::stock ? least : Dec())
                    + (are_picked ? Dec() : article[DBMG::committed]);
                const bool is_short = required.compare(stock_of(article) + article[DBMG::on_order]) > 0;
                if (is_short || (!are_picked && is_shown_anyway(required)))
                    require(entry_of(article), required);
            });
        }
        if (are_picked)
            from_orders();
    }

    void from_orders()
    {
        report.phase(get_num_in_file(DBOR::code));
        auto orders = scan(DBOR::by_internal_number());
        for (const auto& order : report.walk(orders)) {
            if (!order[DBOR::confirmed] || order[DBOR::fully_evaded]
                || !wanted.numbers.holds(recall_number(order)) || !wanted.period.holds(order[DBOR::date])
                || !wanted.conditions.pass(order))
                continue;
            auto rows = scan(DBRO::by_head(order[DBOR::internal_number]));
            for (const auto& row : rows)
                from_order_row(order, row);
            report.fail(rows.result());
        }
    }

    void from_order_row(RecordView<DBOR::Stored> order, RecordView<DBRO::Stored> row)
    {
        const Dec open = rules::awaited_pieces<Selling>(row);
        if (open.sign() == 0)
            return;
        const auto article = find_record(DBMG::by_code(row[DBRO::article]));
        // With horizon 100 and 10 reorder days, a delivery on day 111 can wait for a later
        // purchase, one on day 110 can't.
        const bool can_wait = wanted.horizon != 0
            && wanted.horizon + article[DBMG::planned_reorder_days] < row[DBRO::delivery_date];
        if (!article || !takes(article) || can_wait)
            return;
        // Asked before entry_of creates the entry. On the stock basis a missing one means that the
        // minimum hasn't been required yet: minimum 10, stock 12 and an order of 5 require 15, not
        // 5. The article's next row finds the entry and adds only its own pieces.
        const bool has_enough_so_far = !entries.contains({article[DBMG::MGCD], ""});
        Entry& entry = entry_of(article);
        if (has_enough_so_far && wanted.basis == Basis::stock)
            require(entry, entry.minimum_stock);
        require(entry, open);
        if (is_on(program_option::reseller))
            entry.need.demands.push_back(
                {order[DBOR::internal_number], order[DBOR::number], order[DBOR::party], open});
    }

    // ---- Deposit by deposit, in the session's warehouse

    template <class Side>
    ByDeposit fill_ord_lists(const TypedField<typename Side::Head, std::string>& warehouse)
    {
        ByDeposit open;
        report.phase(get_num_in_file(Side::Row::code));
        auto rows = scan_range(Side::rows_by_article, wanted.articles);
        for (const auto& row : report.walk(rows)) {
            if (!row[Side::row_counts] || row[Side::row_fully_evaded] || row.blank(Side::ordered))
                continue;
            const auto order = find_record(Side::by_internal_number(row[Side::row_head]));
            // An order that names no warehouse counts for the session's.
            if (!order.blank(warehouse) && get_magaref_from_code(order[warehouse]) != zrt_udp.warehouse)
                continue;
            Dec& sum = open[{row[Side::article], deposit_of(order)}];
            sum = sum + rules::awaited_pieces<Side>(row);
        }
        return open;
    }

    // What is paid and still here is owed as what is ordered. Its invoice may name no deposit: the notes of
    // who fetches it do.
    void add_paid_goods(ByDeposit& committed)
    {
        Record<TBCM::Stored> fetching;
        MVReadCau(
            find_record(TBTD::by_code(get_indirect_tdcd(rules::DocumentKind::delivery_note)))[TBTD::TDCM],
            &fetching);
        report.fail(each_paid_row([&](const auto& sale, const std::string& article, const Dec& pieces) {
            if (!wanted.articles.holds(article)
                || (!sale.blank(DBDF::from_warehouse)
                    && get_magaref_from_code(sale[DBDF::from_warehouse]) != zrt_udp.warehouse))
                return;
            const std::string deposit
                = sale.blank(DBDF::from_deposit) ? fetching[TBCM::from_deposit] : sale[DBDF::from_deposit];
            Dec& sum = committed[{article, deposit}];
            sum = sum + pieces;
        }));
    }

    void from_deposits()
    {
        const ByDeposit on_order = fill_ord_lists<Buying>(DBAQ::to_warehouse);
        ByDeposit committed = fill_ord_lists<Selling>(DBOR::from_warehouse);
        add_paid_goods(committed);
        each_article([&](ArticleView article) {
            const rules::Stock here = rules::stock_on_hand(article, rules::StockYear::current);
            for (int place = rules::own_deposits.first; place < rules::own_deposits.end; ++place) {
                const std::pair key {article[DBMG::MGCD], depocode_from_index(place)};
                const auto in = [&](const ByDeposit& all) { return all.contains(key) ? all.at(key) : Dec(); };
                const Dec stock = here[DBMG::Stock::in_deposit[place]];
                const auto minimum = article[rules::stock_with_minimum(
                    article, place, rules::StockYear::current)][DBMG::Stock::counted[place]];
                const Dec required = least_in_stock(article, minimum) + in(committed);
                // With minimum 5, 3 committed, 4 in stock and 2 on order, 8 stands against 6 and
                // there is an entry. Exactly enough gives none, unless everything is to be
                // printed.
                if (required.compare(stock + in(on_order)) <= 0 && !is_shown_anyway(required))
                    continue;
                Entry& entry = entry_of(article, key.second);
                // Less what is committed, this is the minimum again, or zero for an article kept
                // no more; settled adds the committed quantity itself.
                entry.minimum_stock = required - in(committed);
                // entry_of has filled in the card's totals; the deposit's own figures have to
                // replace them before require reads them.
                entry.need.stock = stock;
                entry.need.committed = in(committed);
                entry.need.on_order = in(on_order);
                require(entry, required);
            }
        });
    }

    // ---- What was sold, in the article's first unit

    template <class Count> void each_sold_row(RecordView<DBMV::Stored> movement, const Count& count)
    {
        const int sign = sign_of_sale(movement);
        if (sign == 0)
            return;
        auto rows = scan(DBRM::by_head(movement[DBMV::number]));
        for (const auto& row : rows) {
            const auto article = find_record(DBMG::by_code(row[DBRM::article]));
            if (article && !is_kept_no_more(article) && takes(article) && wanted.conditions.pass(article))
                count(entry_of(article), sign < 0 ? -row[DBRM::fiscal_quantity] : row[DBRM::fiscal_quantity]);
        }
        report.fail(rows.result());
    }

    void from_unloads()
    {
        report.phase(get_num_in_file(DBMV::code));
        // The scan narrows by one range only, the dates if they have a beginning and else the
        // numbers, so the loop has to test both.
        auto movements = wanted.period.from != 0 ? scan_range(DBMV::by_date, wanted.period)
                                                 : scan_range(DBMV::by_number, wanted.numbers);
        for (const auto& movement : report.walk(movements)) {
            // Returned goods come in with a load, so their deposit is the one they arrive in, not
            // one they leave.
            const auto& deposit = movement[DBMV::kind] == DBMV::load ? DBMV::to_deposit : DBMV::from_deposit;
            if (!wanted.numbers.holds(movement[DBMV::number]) || !wanted.period.holds(movement[DBMV::date])
                || (wanted.deposits == GENA::Deposits::one && movement[deposit] != wanted.deposit))
                continue;
            each_sold_row(movement,
                [](Entry& entry, const Dec& sold) { entry.need.required = entry.need.required + sold; });
        }
    }

    // A day that two periods share belongs to the later.
    void from_periods()
    {
        const auto periods = periods_of(wanted);
        DayNumber counted_from = 0;
        // Goes from the last period to the first; counted_from is where the next later one begins.
        // With periods 100 to 120 and 120 to 150, day 120 is counted in the second, and the first
        // takes only days before 120.
        for (std::size_t i = periods.size(); i-- > 0;) {
            if (!periods[i].counts)
                continue;
            report.phase(get_num_in_file(DBMV::code));
            auto movements = scan_range(DBMV::by_date, periods[i].days);
            for (const auto& movement : report.walk(movements)) {
                if (counted_from == 0 || movement[DBMV::date] < counted_from)
                    each_sold_row(movement,
                        [&](Entry& entry, const Dec& sold) { entry.sold[i] = entry.sold[i] + sold; });
            }
            counted_from = periods[i].days.from;
        }
        for (auto& [place, entry] : entries) {
            std::vector<rules::PastPeriod> past;
            for (std::size_t i = 0; i < periods.size(); ++i) {
                // Periods that don't count are left out, not passed as periods without sales. Both
                // ends belong to the length: days 1 to 90 make 90.
                if (periods[i].counts)
                    past.push_back(
                        {entry.sold[i], periods[i].days.to - periods[i].days.from + 1, periods[i].weight});
            }
            entry.need.required = rules::forecast(past, wanted.days_to_cover);
        }
    }

    const GENA::Options& wanted;
    BasicReport& report;
    const rules::DepositKinds deposit_kinds = update_tbde_stuff().kinds;
    std::map<std::string, Dec> elsewhere;  // available in the other warehouses, by article
    // By article and deposit; the deposit is empty unless needs are worked out deposit by deposit.
    // A reference to an entry stays valid while others are added, as std::map guarantees.
    std::map<std::pair<std::string, std::string>, Entry> entries;
};

}

std::vector<PurchaseNeed> purchase_needs(const GENA::Options& wanted, BasicReport& report)
{
    std::vector<PurchaseNeed> needs = NeedFinder(wanted, report).collect();
    // Supplier and deposit come first because the list is cut into orders where they change. The
    // sort is stable, so ties stay by article code.
    std::ranges::stable_sort(needs, [&](const PurchaseNeed& a, const PurchaseNeed& b) {
        const auto order
            = std::tie(a.supplier, a.deposit, a.sort_text) <=> std::tie(b.supplier, b.deposit, b.sort_text);
        // The quantity decides only within one supplier and deposit, the largest first; sort_text
        // is empty in that sort order.
        if (order != 0 || wanted.order != GENA::Order::quantity)
            return order < 0;
        return a.required.compare(b.required) > 0;
    });
    return needs;
}

}
