/*
 * Works out which open rows of the chosen orders can leave, and in which documents. plan_evasion
 * walks the orders, and add_open_rows turns their rows into candidates that point to the order's
 * copy in the plan. When the stock counts, share_stock cuts their quantities and marks what waits.
 * Only then are they sorted and grouped, because the holding back relies on the rows of an order
 * lying together. `quantity` and `waits` carry the outcome from one step to the next.
 */
#include "norvo/orders/jobs/evasion_plan.h"

#include "common/orders.h"
#include "norvo/orders/order.h"
#include "norvo/prints/range_scan.h"
#include "norvo/prints/report.h"
#include "norvo/sales/from_order.h"
#include "norvo/sales/ordered_due_dates.h"
#include "norvo/session/program_options.h"
#include "norvo/trade/trade_rows.h"
#include "rules/allocation.h"
#include "rules/bounds.h"
#include "rules/crate_deposits.h"
#include "rules/stock.h"

#include <map>
#include <set>
#include <tuple>
#include <utility>

namespace norvo {

using rules::Dec;
using Candidates = std::vector<EvasionCandidate>;

// ---- Choosing

static bool is_evaded_as_wanted(const EVAS::Options& wanted, OrderHead order)
{
    if (wanted.into == EVAS::Into::movements)
        return order[DBOR::evasion] == DBOR::into_movement;
    return order[DBOR::evasion] == DBOR::into_document
        && (wanted.types == EVAS::Types::all || order[DBOR::evasion_type] == wanted.type);
}

static bool takes_customer(const EVAS::Options& wanted, const std::string& code)
{
    // Spares reading the customer when nothing is asked of him.
    if (wanted.zone.empty() && !wanted.conditions.any())
        return true;
    const auto customer = find_record(DBCF::by_code(code));
    // A customer that isn't found doesn't shut his orders out, whatever zone or conditions are
    // wanted.
    return !customer
        || ((wanted.zone.empty() || customer[DBCF::CFZN] == wanted.zone) && wanted.conditions.pass(customer));
}

static bool takes_order(const EVAS::Options& wanted, OrderHead order)
{
    // How the order is to be evaded matters only when something is generated; a mere list takes
    // both kinds. The customer's record comes last, so it is read only for orders that have passed
    // all else.
    return order[DBOR::confirmed] && !order[DBOR::fully_evaded] && wanted.period.holds(order[DBOR::date])
        && wanted.customers.holds(order[DBOR::party])
        && (!wanted.generates || is_evaded_as_wanted(wanted, order))
        && (wanted.selection_code.empty() || order[DBOR::selection_code] == wanted.selection_code)
        && wanted.conditions.pass(order) && takes_customer(wanted, order[DBOR::party]);
}

static bool takes_row(const EVAS::Options& wanted, RecordView<DBRO::Stored> row)
{
    // The period's end bounds the delivery date, its beginning doesn't: with a period from the 5th
    // to the 10th, a row due on the 3rd is taken and one due on the 12th is not.
    return row[DBRO::counts] && !row[DBRO::fully_evaded]
        && (row[DBRO::on_picking_list] || is_for_document(row))
        && !wanted.period.ends_before(row[DBRO::delivery_date]);
}

static bool leaves(const EvasionCandidate& candidate)
{
    return candidate.quantity.sign() > 0;
}

static bool comes_back(const EvasionCandidate& candidate)
{
    return candidate.quantity.sign() < 0;
}

// A text lies where the article does that takes it along, so that no sorting parts them; one at the head
// comes first. What comes back waits for goods of its order that leave later, but not where it goes into a
// credit note without them. Rows of another day are another delivery, also of an order that denies parts.
static Result add_open_rows(const EVAS::Options& wanted, const Record<DBOR::Stored>& order, Candidates& all)
{
    Candidates all_rows;
    // `all_rows`, `lines` and `goes` run in parallel, one entry for each row read, also for those
    // that stay behind: the takers are found by position among all of them.
    std::vector<GoodsLine> lines;
    std::vector<bool> goes;
    bool is_awaited = false;
    const bool leaves_goods = gives_back(order);
    bool has_left = false, returns_later = false;
    auto rows = scan(DBRO::by_head(order[DBOR::internal_number]));
    for (const auto& row : rows) {
        const GoodsLine line = line_of(row);
        const bool is_article = line == GoodsLine::article;
        const rules::RowQuantity quantity
            = is_article ? rules::open_in_row<Selling>(row) : rules::RowQuantity();
        // In an order that gives back, article rows of positive quantity are not candidates.
        // `has_left` remembers that some are still open, which decides below whether the order is
        // refused.
        const bool is_left = leaves_goods && is_article && row[DBRO::quantity].sign() > 0;
        has_left |= is_left && quantity.sign() > 0;
        lines.push_back(line);
        goes.push_back(!is_left && takes_row(wanted, row));
        all_rows.push_back({&order, row, quantity, {}});
        // Open goods that stay behind for another reason are noted by sign: positive ones may keep
        // returns waiting, negative ones mean that there will be something to give back later.
        if (!goes.back() && !is_left) {
            is_awaited |= quantity.sign() > 0;
            returns_later |= quantity.sign() < 0;
        }
        if (is_article && goes.back())
            all_rows.back().location = find_record(DBMG::by_code(row[DBRO::article]))[DBMG::location];
    }
    Candidates open;
    const auto takers = takers_of(lines, goes);
    // The position of the first article, or the number of rows if there is none.
    const auto first = std::ranges::find(lines, GoodsLine::article) - lines.begin();
    for (std::size_t i = 0; i < lines.size(); ++i) {
        if (!goes[i] || !takers[i])
            continue;
        // A text after the first article takes the location of its taker, and one before it keeps
        // a blank location, which sorts first. Text, article at B, text of that article: the
        // locations become blank, B, B. The title of a kit follows its taker even at the head.
        if (std::cmp_greater(i, first) || lines[i] == GoodsLine::title_of_kit)
            all_rows[i].location = all_rows[*takers[i]].location;
        open.push_back(all_rows[i]);
    }
    // With -2 due now and +5 due later, nothing leaves and goods are awaited, so no row is added
    // and the return waits. With the -2 alone, it goes. The refusal needs a scan that was read to
    // its end; otherwise the failure to read is answered.
    if (std::ranges::any_of(open, leaves) || (!is_awaited && std::ranges::any_of(open, comes_back)))
        all.insert(all.end(), open.begin(), open.end());
    else if (has_left && !returns_later && rows.result().ok())
        return refusal::nothing_to_give_back;
    return rows.result();
}

// ---- The stock

namespace {

// The stocks that are claimed, each read once.
class Shelves {
public:
    // None for what isn't kept in stock, nor for a deposit: it goes with its crates, whatever its card says.
    std::optional<rules::Claim> claim_of(const EvasionCandidate& candidate)
    {
        const OrderHead order = *candidate.order;
        const auto& row = candidate.row;
        if (is_excluded_from_vat(row[DBRO::vat_code]))
            return {};
        const std::string deposit = deposit_of(order);
        const Shelf& shelf = shelf_of({row[DBRO::article], get_magaref_from_code(order[DBOR::from_warehouse]),
            deposit.empty() ? 0 : get_offset_from_code_deposito(deposit)});
        if (!shelf.is_kept)
            return {};
        const bool only_whole = order.denies(DBOR::partial_evasion);
        return rules::Claim {order[DBOR::internal_number], shelf.stock, row[DBRO::delivery_date],
            candidate.quantity, only_whole, rules::unit_of<Selling>(row)};
    }

    // Claims name their stock by its index here, which stays right while the vector grows.
    std::vector<Dec> stocks;

private:
    using Place = std::tuple<std::string, rules::Warehouse, int>;
    struct Shelf {
        std::size_t stock;
        bool is_kept;
    };

    const Shelf& shelf_of(const Place& place)
    {
        // The reference that is answered stays good when more places are added, since a map
        // doesn't move its entries.
        if (const auto known = shelves.find(place); known != shelves.end())
            return known->second;
        const auto& [code, warehouse, deposit] = place;
        const auto article = find_record(DBMG::by_code(code), warehouse);
        const rules::Stock stock = rules::stock_on_hand(article);
        // An entry is added even without a deposit or for an article that isn't kept in stock, so
        // that the index below is that of the last one. No claim refers to the stock of an article
        // that isn't kept.
        stocks.push_back(deposit == rules::no_deposit ? Dec() : stock[DBMG::Stock::in_deposit[deposit]]);
        return shelves[place] = {stocks.size() - 1, article[DBMG::kept_in_stock]};
    }

    std::map<Place, Shelf> shelves;
};

}

// An order that can't go whole though it must, or of which nothing goes, waits with all its rows.
static void hold_back_orders(Candidates& candidates, const std::set<const Record<DBOR::Stored>*>& incomplete)
{
    std::set<const Record<DBOR::Stored>*> leaving, waiting;
    for (const EvasionCandidate& candidate : candidates) {
        if (leaves(candidate))
            leaving.insert(candidate.order);
        else if (candidate.waits)
            waiting.insert(candidate.order);
    }
    // A second pass, because it needs `waiting` complete. Returns alone let an order go only if
    // none of its rows waits: -2 beside a +5 that got nothing is held back, but goes along if
    // another row of the order leaves.
    for (const EvasionCandidate& candidate : candidates)
        if (comes_back(candidate) && !waiting.contains(candidate.order))
            leaving.insert(candidate.order);
    // Comes after both passes, so that one missing row outweighs whatever else of the order could
    // leave.
    for (const auto& order : incomplete)
        leaving.erase(order);
    for (EvasionCandidate& candidate : candidates) {
        if (!leaving.contains(candidate.order)) {
            candidate.quantity = {};
            candidate.waits = true;
        }
    }
}

// Of one order
static void hold_back_texts(std::span<EvasionCandidate> candidates)
{
    std::vector<GoodsLine> lines;
    std::vector<bool> goes;
    for (const EvasionCandidate& candidate : candidates) {
        lines.push_back(line_of(candidate.row));
        goes.push_back(!candidate.waits);
    }
    // Found anew, since an article that was to go may have got no stock: its texts must then wait
    // with it.
    const auto takers = takers_of(lines, goes);
    for (std::size_t i = 0; i < lines.size(); ++i)
        candidates[i].waits = !takers[i];
}

// Crates are charged with the goods that leave in them. `claimed` is what each row had wanted of the stock.
static void hold_back_deposits(Candidates& candidates, const std::map<const EvasionCandidate*, Dec>& claimed)
{
    const Record<DBOR::Stored>* order = nullptr;
    rules::GoodsInCrates goods;
    for (EvasionCandidate& candidate : candidates) {
        // The goods are counted for each order by itself, which works only while its rows lie
        // together.
        if (std::exchange(order, candidate.order) != candidate.order)
            goods = {};
        const auto known = claimed.find(&candidate);
        const bool is_kept = known != claimed.end();
        const Dec leaving = candidate.quantity.typed();
        const Dec open = is_kept ? known->second : leaving;
        // Rows with a claim add what they wanted and what they got. A deposit makes no claim, so
        // for it `open` and `leaving` are both its own quantity, and it is cut to what the goods
        // counted before it allow, at most that quantity.
        if (!is_excluded_from_vat(candidate.row[DBRO::vat_code])) {
            if (is_kept)
                goods.add(open, leaving);
        } else if (open.sign() > 0) {
            candidate.quantity = rules::RowQuantity(lesser(leaving, goods.charged(open)));
            candidate.waits = !leaves(candidate);
        }
    }
}

static void share_stock(Candidates& candidates)
{
    Shelves shelves;
    std::vector<rules::Claim> claims;
    std::vector<EvasionCandidate*> claimants;
    // Keyed by address: the candidates must be neither moved nor erased before hold_back_deposits
    // has looked them up.
    std::map<const EvasionCandidate*, Dec> claimed;
    for (EvasionCandidate& candidate : candidates) {
        if (const auto claim = leaves(candidate) ? shelves.claim_of(candidate) : std::nullopt) {
            claims.push_back(*claim);
            claimants.push_back(&candidate);
            claimed[&candidate] = candidate.quantity.typed();
        }
    }
    const std::vector<rules::RowQuantity> shares = rules::allocate(claims, shelves.stocks);
    std::set<const Record<DBOR::Stored>*> incomplete;
    for (std::size_t i = 0; i < claims.size(); ++i) {
        // Shares come in the order of the claims. Of 10 wanted, a share of 4 makes the quantity 4
        // and the row leaves; a share of 0 makes it wait, and marks the order as incomplete if the
        // claim was all or nothing.
        claimants[i]->quantity = shares[i];
        claimants[i]->waits = shares[i].sign() == 0;
        if (claimants[i]->waits && claims[i].all_or_nothing)
            incomplete.insert(claimants[i]->order);
    }
    // The order of these steps counts. A deposit that isn't cut yet would make its order seem to
    // leave without goods, and texts can follow their articles only once whole orders have been
    // held back.
    hold_back_deposits(candidates, claimed);
    hold_back_orders(candidates, incomplete);
    const auto is_of_other = [](const auto& one, const auto& next) { return one.order != next.order; };
    for (auto begin = candidates.begin(); begin != candidates.end();) {
        // adjacent_find answers the last row before the order changes, hence the one added: for
        // orders A, A, B it finds the second A, and the first run is both of A.
        const auto last = std::adjacent_find(begin, candidates.end(), is_of_other);
        const auto end = last == candidates.end() ? last : last + 1;
        hold_back_texts({begin, end});
        begin = end;
    }
}

// ---- Documents

// What was paid beforehand belongs to one order, and a document has room for one order's. So do the days on
// which the customer has agreed to pay.
static bool may_be_grouped(OrderHead order)
{
    return order[DBOR::groups_orders] && order.blank(DBOR::down_payment)
        && advances_of(order) == rules::LireEuro() && !has_typed_days(order);
}

static bool needs_bank(OrderHead order)
{
    const auto terms = payment_of(order[DBOR::payment]);
    // Terms that aren't found count as not needing a bank.
    return terms && rules::is_collected_by_bank(terms->kind);
}

int cambio(OrderHead one, OrderHead other)
{
    using namespace DBOR;
    const auto same = [&](const auto&... fields) { return ((one[fields] == other[fields]) && ...); };
    constexpr std::size_t of_agent = 2;  // each row has its own
    // Later conditions lean on earlier ones. Traceability and office code are equal by the time
    // the reference is compared, and so is the payment when the bank is, so asking `one` is
    // enough. Agents "01A" and "01B" may share, as only the first two characters count.
    const bool share = !is_on(program_option::supplier_service) && may_be_grouped(one)
        && may_be_grouped(other)
        && same(party, evasion, evasion_type, discount, charges_expenses, payment, currency, to_invoice)
        && rates_of(one) == rates_of(other)
        && one[agent].substr(0, of_agent) == other[agent].substr(0, of_agent) && same(carried_by)
        && (one[carried_by] != DBDF::by_carrier || same(carrier_text))
        && same(reason, traceability, office_code, delivery_terms, delivery_text)
        && (same(their_reference) || (one.blank(traceability) && one.blank(office_code)))
        && same(causal, transport_reason, from_warehouse, to_warehouse, from_deposit, to_deposit)
        && same(destination_name, destination_more_name, destination_address, destination_town)
        // Credit that was granted for one would let the other's goods leave, too.
        && (same(credit_state)
            || (one[credit_state] != DBDF::credit_granted && other[credit_state] != DBDF::credit_granted))
        && (same(bank) || !needs_bank(one));
    return share ? 0 : -1;
}

// They come by order and row, and stay so where nothing else tells them apart.
static void sort(Candidates& candidates, const EVAS::Options& wanted)
{
    const bool by_location = !wanted.by_date && is_on(program_option::picks_by_location);
    // A key that isn't wanted is the same for all, and leaves the order to the others. By
    // location, rows of several orders of a customer may come mixed.
    std::ranges::stable_sort(candidates, {}, [&](const EvasionCandidate& candidate) {
        return std::tuple(wanted.by_date ? (*candidate.order)[DBOR::date] : 0,
            candidate.order->characters(DBOR::party),
            by_location ? std::string_view(candidate.location) : "");
    });
}

// An order joins the document of the one before it where it may; all its rows stay in one.
static std::vector<Candidates> group_documents(const Candidates& candidates)
{
    std::vector<Candidates> documents;
    std::map<const Record<DBOR::Stored>*, std::size_t> places;
    for (const EvasionCandidate& candidate : candidates) {
        // Only an order's first row chooses a document; later rows find it again through `places`,
        // even if other orders lie between. For rows of A, B, A where the two can't share, A gets
        // the first document, B the second, and A's last row goes back to the first.
        if (!places.contains(candidate.order)) {
            if (documents.empty() || cambio(*candidate.order, *documents.back().front().order) != 0)
                documents.emplace_back();
            places[candidate.order] = documents.size() - 1;
        }
        documents[places[candidate.order]].push_back(candidate);
    }
    return documents;
}

void plan_evasion(const EVAS::Options& wanted, BasicReport& report, EvasionPlan& plan)
{
    Candidates candidates;
    auto orders = scan_range(DBOR::by_internal_number, wanted.internal_numbers);
    for (const auto& order : report.walk(orders)) {
        if (!takes_order(wanted, order))
            continue;
        Result fit = wanted.generates ? check_evasion(order) : Result();
        if (fit.ok()) {
            // The copy in the plan is what candidates point to; a deque doesn't move its elements
            // when it grows at the end.
            fit = add_open_rows(wanted, plan.orders.emplace_back(order), candidates);
            // An order with nothing to give back is listed as left out, like one that
            // check_evasion refuses. Any other outcome goes to the report, success included.
            if (fit != refusal::nothing_to_give_back) {
                report.fail(fit);
                continue;
            }
        }
        plan.left_out.push_back({order, fit});
    }
    if (wanted.within_stock)
        share_stock(candidates);
    // Before the grouping, so that a row that waits neither opens a document nor stands in one.
    if (!wanted.shows_missing)
        std::erase_if(candidates, [](const EvasionCandidate& candidate) { return candidate.waits; });
    sort(candidates, wanted);
    plan.documents = group_documents(candidates);
}

}
