#include "norvo/orders/jobs/purchase_needs.h"

#include "norvo/orders/order.h"
#include "norvo/prints/range_scan.h"
#include "norvo/prints/report.h"
#include "norvo/session/program_options.h"
#include "norvo/session/records.h"
#include "norvo/trade/stock_tables.h"
#include "rules/purchase_need.h"

#include <map>
#include <tuple>

namespace norvo {

using GENA::Basis;
using rules::Dec;

std::array<SalesPeriod, 3> periods_of(const GENA::Options& wanted)
{
    return {{{wanted.uses_first, wanted.first, wanted.first_weight},
        {wanted.uses_second, wanted.second, wanted.second_weight},
        {wanted.uses_third, wanted.third, wanted.third_weight}}};
}

namespace {

using ArticleView = RecordView<DBMG::Stored>;
using ByDeposit = std::map<std::pair<std::string, std::string>, Dec>;  // of an article and a deposit

constexpr auto this_year = rules::live_stock(rules::StockYear::current);

std::string supplier_of(ArticleView article)
{
    return article[DBMG::supplier[rules::supplier_in_use(article)]][DBMG::Supplier::party];
}

std::string sort_text_of(ArticleView article, GENA::Order order)
{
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

// A causal that isn't on file counts as a sale's.
bool is_sale(RecordView<DBMV::Stored> movement)
{
    using enum rules::MovementType;
    if (movement[DBMV::goods_of_others] || movement[DBMV::kind] != DBMV::unload)
        return false;
    const rules::MovementType type = MVReadCau(movement[DBMV::causal]).type;
    return type == none || type == sale || type == sale_to_invoice;
}

class NeedFinder {
public:
    NeedFinder(const GENA::Options& wanted, BasicReport& report)
        : wanted(wanted)
        , report(report)
    {
    }

    std::vector<PurchaseNeed> collect()
    {
        if (wanted.basis == Basis::periods)
            from_periods();
        else if (wanted.basis == Basis::unloads)
            from_unloads();
        else if (!is_on(program_option::reorders_by_deposit))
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
        Dec available;
        Dec minimum_stock;
        Dec minimum_purchase;
        std::array<Dec, 3> sold;  // in each period
    };

    bool takes(ArticleView article) const
    {
        return rules::is_normal_article(article) && article[DBMG::kept_in_stock]
            && wanted.articles.holds(article[DBMG::MGCD]) && wanted.suppliers.holds(supplier_of(article));
    }

    Dec stock_of(ArticleView article) const
    {
        return calcgiac(article[this_year], rules::own_deposits, deposit_kinds).available;
    }

    // A new one requires nothing yet, and has nothing available.
    Entry& entry_of(ArticleView article, const std::string& deposit = {})
    {
        const auto [place, is_new] = entries.try_emplace({article[DBMG::MGCD], deposit});
        Entry& entry = place->second;
        if (!is_new)
            return entry;
        entry.need.article = article[DBMG::MGCD];
        entry.need.supplier = wanted.forces_supplier ? wanted.supplier : supplier_of(article);
        entry.need.deposit = deposit;
        entry.need.sort_text = sort_text_of(article, wanted.order);
        entry.need.stock = stock_of(article);
        entry.need.committed = article[DBMG::committed];
        entry.need.on_order = entry.need.on_order_anywhere = article[DBMG::on_order];
        entry.minimum_stock = article[DBMG::minimum_stock];
        entry.minimum_purchase = article[DBMG::minimum_purchase];
        return entry;
    }

    static void require(Entry& entry, const Dec& more)
    {
        entry.available = entry.need.stock + entry.need.on_order;
        entry.need.required = entry.need.required + more;
    }

    // A reseller orders what all customers wait for, whichever orders have named the article.
    PurchaseNeed settled(Entry entry) const
    {
        PurchaseNeed& need = entry.need;
        need.to_order = rules::quantity_to_order(need.required, entry.available, entry.minimum_purchase);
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
        const bool picks_orders
            = wanted.conditions.any(DBOR::code) || !wanted.numbers.is_open() || !wanted.period.is_open();
        if (wanted.basis == Basis::stock || !picks_orders) {
            each_article([&](ArticleView article) {
                const Dec required = (wanted.basis == Basis::stock ? article[DBMG::minimum_stock] : Dec())
                    + (picks_orders ? Dec() : article[DBMG::committed]);
                if (required.compare(stock_of(article) + article[DBMG::on_order]) > 0)
                    require(entry_of(article), required);
            });
        }
        if (picks_orders)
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
        if (row[DBRO::fully_evaded])
            return;
        const auto article = find_record(DBMG::by_code(row[DBRO::article]));
        const bool can_wait = wanted.horizon != 0
            && wanted.horizon + article[DBMG::planned_reorder_days] < row[DBRO::delivery_date];
        if (!article || !takes(article) || can_wait)
            return;
        const Dec open = rules::open_pieces<Selling>(row);
        Entry& entry = entry_of(article);
        require(entry, open);
        if (is_on(program_option::reseller))
            entry.need.demands.push_back(
                {order[DBOR::internal_number], order[DBOR::number], order[DBOR::party], open});
    }

    // ---- Deposit by deposit

    template <class Side>
    ByDeposit fill_ord_lists(const TypedField<typename Side::Head, std::string>& deposit)
    {
        ByDeposit open;
        report.phase(get_num_in_file(Side::Row::code));
        auto rows = scan_range(Side::rows_by_article, wanted.articles);
        for (const auto& row : report.walk(rows)) {
            if (!row[Side::row_counts] || row[Side::row_fully_evaded] || row.blank(Side::ordered))
                continue;
            const auto order = find_record(Side::by_internal_number(row[Side::order_of_row]));
            Dec& sum = open[{row[Side::article], order[deposit]}];
            sum = sum + rules::open_pieces<Side>(row);
        }
        return open;
    }

    void from_deposits()
    {
        const ByDeposit on_order = fill_ord_lists<Buying>(DBAQ::to_deposit);
        const ByDeposit committed = fill_ord_lists<Selling>(DBOR::from_deposit);
        each_article([&](ArticleView article) {
            for (int place = rules::own_deposits.first; place < rules::own_deposits.end; ++place) {
                const std::pair key {article[DBMG::MGCD], depocode_from_index(place)};
                const auto in = [&](const ByDeposit& all) { return all.contains(key) ? all.at(key) : Dec(); };
                const Dec stock = article[this_year][DBMG::Stock::in_deposit[place]];
                const Dec required = article[this_year][DBMG::Stock::counted[place]] + in(committed);
                if (required.compare(stock + in(on_order)) <= 0)
                    continue;
                Entry& entry = entry_of(article, key.second);
                entry.minimum_stock = required - in(committed);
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
        if (!is_sale(movement))
            return;
        auto rows = scan(DBRM::by_head(movement[DBMV::number]));
        for (const auto& row : rows) {
            const auto article = find_record(DBMG::by_code(row[DBRM::article]));
            if (article && takes(article) && wanted.conditions.pass(article))
                count(entry_of(article), row[DBRM::fiscal_quantity]);
        }
        report.fail(rows.result());
    }

    void from_unloads()
    {
        report.phase(get_num_in_file(DBMV::code));
        auto movements = wanted.period.from != 0 ? scan_range(DBMV::by_date, wanted.period)
                                                 : scan_range(DBMV::by_number, wanted.numbers);
        for (const auto& movement : report.walk(movements)) {
            if (!wanted.numbers.holds(movement[DBMV::number]) || !wanted.period.holds(movement[DBMV::date])
                || (wanted.deposits == GENA::Deposits::one && movement[DBMV::from_deposit] != wanted.deposit))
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
    std::map<std::pair<std::string, std::string>, Entry> entries;
};

}

std::vector<PurchaseNeed> purchase_needs(const GENA::Options& wanted, BasicReport& report)
{
    std::vector<PurchaseNeed> needs = NeedFinder(wanted, report).collect();
    std::ranges::stable_sort(needs, [&](const PurchaseNeed& a, const PurchaseNeed& b) {
        const auto order
            = std::tie(a.supplier, a.deposit, a.sort_text) <=> std::tie(b.supplier, b.deposit, b.sort_text);
        if (order != 0 || wanted.order != GENA::Order::quantity)
            return order < 0;
        return a.required.compare(b.required) > 0;
    });
    return needs;
}

}
