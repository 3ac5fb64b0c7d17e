#include "norvo/sales/prepayments.h"

#include "database/records.h"
#include "norvo/session/program_options.h"
#include "norvo/trade/advances.h"
#include "norvo/trade/kept_terms.h"
#include "norvo/trade/trade_head.h"
#include "records/DBMV.h"
#include "records/DBRM.h"
#include "records/DBRO.h"
#include "rules/evasion.h"

#include <algorithm>
#include <set>
#include <vector>

namespace norvo {

using rules::DocumentKind;
using rules::LireEuro;
using Advance = RecordRef<DBDF::Advance::Stored>;
using AdvanceView = RecordView<DBDF::Advance::Stored>;

// ---- What is left

static bool has_prepayments(DocumentHead head)
{
    const auto is_given = [&](const auto& slot) { return !head[slot].blank(DBDF::Advance::taxable); };
    return !head.blank(DBDF::down_payment) || !head.blank(DBDF::cash_on_delivery)
        || std::ranges::any_of(DBDF::advance, is_given);
}

// The order's customer may have been corrected since the first of them.
static std::set<std::string> parties_of(RecordView<DBOR::Stored> order)
{
    std::set<std::string> parties {order[DBOR::party]};
    std::int32_t movement = 0;
    const rules::OrderReference reference {order[DBOR::internal_number], false};
    for (const auto& row : scan(DBRM::by_order(reference.to_store())))
        if (row[DBRM::head] != std::exchange(movement, row[DBRM::head]))
            parties.insert(find_record(DBMV::by_number(movement))[DBMV::party]);
    return parties;
}

// By their rows: the movement of a delivery note that is invoiced no longer leads to it. The open document
// stands for the one that the archive has.
static std::vector<Document> documents_with_prepayments(RecordView<DBOR::Stored> order, const Document& open)
{
    const auto evades = [&](const auto& row) { return row[DBRI::order] == order[DBOR::internal_number]; };
    std::vector<Document> documents;
    if (has_prepayments(open.head) && std::ranges::any_of(open.rows, evades))
        documents.push_back(open);
    const auto add_if_it_evades = [&](const auto& head) {
        const DocumentKind kind = kind_of(head);
        Document document;
        if (kind != DocumentKind::credit_note && kind != DocumentKind::pro_forma && has_prepayments(head)
            && head[DBDF::internal_number] != open.number() && read_card(head.id, document).ok()
            && std::ranges::any_of(document.rows, evades))
            documents.push_back(std::move(document));
    };
    for (const std::string& party : parties_of(order))
        for (const auto& head : scan(DBDF::by_party(party)))
            add_if_it_evades(head);
    return documents;
}

static bool is_same_advance(AdvanceView one, AdvanceView other)
{
    using namespace DBDF::Advance;
    return one[number] == other[number] && one[date] == other[date] && one[vat_code] == other[vat_code];
}

// ---- In two currencies

// What was paid is worth what it was worth then, whatever the rates are by now.
static LireEuro rates_of(RecordView<DBOR::Stored> order)
{
    LireEuro rates = exchange_rates(order[DBOR::currency]);
    if (rules::is_foreign(order[DBOR::currency]) && !order.blank(DBOR::exchange_rate))
        rates.euro = order[DBOR::exchange_rate];
    return rates;
}

static LireEuro into_document(const LireEuro& amount, RecordView<DBOR::Stored> order, DocumentHead head)
{
    return order[DBOR::currency] == head[DBDF::currency]
        ? amount
        : exchanged(amount, rates_of(order), exchange_of(head).rates);
}

// Of what is left for an order, in its currency, a document has taken so much in its own.
static LireEuro less(
    const LireEuro& left, const LireEuro& taken, RecordView<DBOR::Stored> order, DocumentHead head)
{
    if (!exceeds(into_document(left, order, head), taken))
        return {};
    return order[DBOR::currency] == head[DBDF::currency]
        ? sum(left, -taken)
        : sum(left, -exchanged(taken, exchange_of(head).rates, rates_of(order)));
}

// ---- What is left of them

// A document deducts an advance only where it has the advance's VAT code.
static void take_off(Advance left, const Document& document, RecordView<DBOR::Stored> order)
{
    using namespace DBDF::Advance;
    const auto has_code = [&](const auto& row) { return row[DBRI::vat_code] == left[vat_code]; };
    if (std::ranges::none_of(document.rows, has_code))
        return;
    for (const auto& slot : DBDF::advance) {
        const auto taken = document.head[slot];
        if (!is_same_advance(taken, left))
            continue;
        left.set(taxable, less(left[taxable], taken[taxable], order, document.head))
            .set(vat, less(left[vat], taken[vat], order, document.head));
        if (left.blank(taxable))
            std::ranges::fill(left.bytes(), std::byte {});
    }
}

static Record<DBOR::Stored> less_prepayments_taken(RecordView<DBOR::Stored> order, const Document& open)
{
    Record<DBOR::Stored> left(order.bytes());
    const auto is_given = [&](const auto& slot) { return !order[slot].blank(DBOR::Advance::taxable); };
    if (order.blank(DBOR::down_payment) && order.blank(DBOR::cash_on_delivery)
        && std::ranges::none_of(DBOR::advance, is_given))
        return left;
    for (const Document& document : documents_with_prepayments(order, open)) {
        const DocumentHead head = document.head;
        const bool is_note = kind_of(head) == DocumentKind::delivery_note;
        // Of a note and its invoice, the one collects on delivery and the other deducts.
        if (is_note || !head[DBDF::moved_elsewhere])
            left.set(DBOR::cash_on_delivery,
                less(left[DBOR::cash_on_delivery], head[DBDF::cash_on_delivery], order, head));
        if (is_note && is_invoiced(head))
            continue;
        left.set(DBOR::down_payment, less(left[DBOR::down_payment], head[DBDF::down_payment], order, head));
        for (const auto& slot : DBOR::advance)
            take_off(Advance(left[slot].bytes()), document, order);
    }
    return left;
}

std::vector<LireEuro> prepayments_left(std::int32_t number, std::int32_t document)
{
    Document itself;
    itself.head.set(DBDF::internal_number, document);
    const auto left = less_prepayments_taken(find_record(DBOR::by_internal_number(number)), itself);
    std::vector<LireEuro> figures {left[DBOR::down_payment], left[DBOR::cash_on_delivery]};
    for (const auto& slot : DBOR::advance)
        figures.push_back(left[slot][DBOR::Advance::taxable]);
    return figures;
}

// ---- What a document takes

void drop_prepayments(Document& document, RecordView<DBOR::Stored> order)
{
    auto& head = document.head;
    const Record<DBOR::Stored> left = less_prepayments_taken(order, document);
    if (!left.blank(DBOR::down_payment))
        head.set(DBDF::down_payment, {});
    if (!left.blank(DBOR::cash_on_delivery))
        head.set(DBDF::cash_on_delivery, {});
    for (const auto& slot : DBDF::advance) {
        const auto is_of_order = [&](const auto& ordered) {
            return !left[ordered].blank(DBOR::Advance::taxable)
                && is_same_advance(head[slot], AdvanceView(left[ordered].bytes()));
        };
        if (std::ranges::any_of(DBOR::advance, is_of_order))
            std::ranges::fill(head[slot].bytes(), std::byte {});
    }
}

static bool take_advance(RecordRef<DBDF::Stored> head, const Record<DBDF::Advance::Stored>& advance)
{
    using namespace DBDF::Advance;
    const auto is_same = [&](const auto& slot) { return is_same_advance(head[slot], advance); };
    const auto is_free = [&](const auto& slot) { return head[slot].blank(taxable); };
    auto place = std::ranges::find_if(DBDF::advance, is_same);
    if (place == DBDF::advance.end())
        place = std::ranges::find_if(DBDF::advance, is_free);
    if (place == DBDF::advance.end())
        return false;
    Advance taken = head[*place];
    const LireEuro sums[] = {sum(taken[taxable], advance[taxable]), sum(taken[vat], advance[vat])};
    taken.assign(advance);
    taken.set(taxable, sums[0]).set(vat, sums[1]);
    return true;
}

bool take_prepayments(Document& document, RecordView<DBOR::Stored> order)
{
    using namespace DBDF::Advance;
    auto& head = document.head;
    if (order[DBOR::party] != head[DBDF::party])
        return true;  // what one customer has paid stays his
    const auto here = [&](const LireEuro& amount) { return into_document(amount, order, head); };
    const Record<DBOR::Stored> left = less_prepayments_taken(order, document);
    head.add(DBDF::down_payment, here(left[DBOR::down_payment]))
        .add(DBDF::cash_on_delivery, here(left[DBOR::cash_on_delivery]));
    bool has_room = true;
    for (const auto& slot : DBOR::advance) {
        Record<Stored> advance(left[slot].bytes());
        advance.set(taxable, here(advance[taxable])).set(vat, here(advance[vat]));
        if (!is_on(program_option::reseller) && !advance.blank(taxable))
            has_room &= take_advance(head, advance);
    }
    return has_room;
}

// ---- What a part can bear

// Since an invoice is worth too little, or was made with less of it.
static bool is_left_in_part(AdvanceView ordered, AdvanceView left)
{
    using DBDF::Advance::taxable;
    return !left.blank(taxable) && exceeds(ordered[taxable], left[taxable]);
}

static void take_rests(Document& invoice, std::set<std::int32_t>& seen, std::vector<AdvanceRest>& rests)
{
    for (const auto& row : invoice.rows) {
        const std::int32_t number = row[DBRI::order];
        if (number == 0 || !seen.insert(number).second || is_on(program_option::reseller))
            continue;
        const auto order = find_record(DBOR::by_internal_number(number));
        const auto is_given = [&](const auto& slot) { return !order[slot].blank(DBOR::Advance::taxable); };
        if (!order || order[DBOR::party] != invoice.head[DBDF::party]
            || std::ranges::none_of(DBOR::advance, is_given))
            continue;
        const Record<DBOR::Stored> left = less_prepayments_taken(order, {});
        for (const auto& slot : DBOR::advance) {
            Record<DBDF::Advance::Stored> rest(left[slot].bytes());
            if (!is_left_in_part(AdvanceView(order[slot].bytes()), rest))
                continue;
            using namespace DBDF::Advance;
            rest.set(taxable, into_document(rest[taxable], order, invoice.head))
                .set(vat, into_document(rest[vat], order, invoice.head));
            rests.push_back({{number}, invoice.head[DBDF::currency], rest});
        }
    }
    const auto is_taken = [&](const AdvanceRest& rest) {
        const auto bears = [&](const auto& row) {
            return row[DBRI::vat_code] == rest.advance[DBDF::Advance::vat_code]
                && rest.orders.contains(row[DBRI::order]);
        };
        return rest.currency == invoice.head[DBDF::currency] && std::ranges::any_of(invoice.rows, bears)
            && take_advance(invoice.head, rest.advance);
    };
    std::erase_if(rests, is_taken);
}

Result share_advances(Document& invoice, std::set<std::int32_t>& seen, std::vector<AdvanceRest>& rests)
{
    using namespace DBDF::Advance;
    take_rests(invoice, seen, rests);
    const Record<DBDF::Stored> whole(invoice.head.bytes());
    const auto is_given = [&](const auto& slot) { return !whole[slot].blank(taxable); };
    if (std::ranges::none_of(DBDF::advance, is_given))
        return 0;
    rules::Totals totals;
    if (const Result summed = totals_of(invoice, totals); !summed.ok())
        return summed;
    limit_advances(DocumentTrade(invoice).head, totals.summary);
    std::set<std::int32_t> orders;
    for (const auto& row : invoice.rows)
        if (row[DBRI::order] != 0)
            orders.insert(row[DBRI::order]);
    for (const auto& slot : DBDF::advance) {
        const auto taken = invoice.head[slot];
        if (!exceeds(whole[slot][taxable], taken[taxable]))
            continue;
        Record<Stored> rest(whole[slot].bytes());
        rest.set(taxable, rest_of(rest[taxable], taken[taxable])).set(vat, rest_of(rest[vat], taken[vat]));
        rests.push_back({orders, invoice.head[DBDF::currency], rest});
    }
    return total_document(invoice);
}

static bool leaves_goods_behind(
    const Document& document, RecordView<DBOR::Stored> order, std::span<const Record<DBRI::Stored>> stored)
{
    const std::int32_t number = order[DBOR::internal_number];
    rules::Dec behind;
    for (const auto& row : scan(DBRO::by_head(number))) {
        if (!rules::is_description(row[DBRO::article]))
            behind = behind + rules::open_pieces<rules::CustomerOrders>(row);
    }
    const auto evaded = [&](std::span<const Record<DBRI::Stored>> rows) {
        rules::Dec quantity;
        for (const auto& row : rows) {
            if (row[DBRI::order] == number && !rules::is_description(row[DBRI::article]))
                quantity = quantity + rules::pieces_of(row);
        }
        return quantity;
    };
    return (behind + evaded(stored) - evaded(document.rows)).sign() > 0;
}

Result limit_prepayments(
    Document& document, RecordView<DBOR::Stored> order, std::span<const Record<DBRI::Stored>> stored)
{
    if (!leaves_goods_behind(document, order, stored))
        return 0;
    auto& head = document.head;
    const bool is_note = kind_of(head) == DocumentKind::delivery_note;
    rules::Totals totals;
    Result result = total_document(document);
    if (result.ok())
        result = totals_of(document, totals);
    if (result.ok() && !is_note) {
        limit_advances(DocumentTrade(document).head, totals.summary);
        result = total_document(document);
    }
    if (!result.ok())
        return result;
    if (const LireEuro most = rest_of(head[DBDF::total], {});
        !is_note && exceeds(head[DBDF::down_payment], most))
        head.set(DBDF::down_payment, most);
    const LireEuro unpaid = rest_of(head[DBDF::total], head[DBDF::down_payment]);
    if (exceeds(head[DBDF::cash_on_delivery], unpaid))
        head.set(DBDF::cash_on_delivery, unpaid);
    return 0;
}

}
