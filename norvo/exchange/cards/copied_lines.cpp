#include "norvo/exchange/cards/copied_lines.h"

#include "common/quotes.h"
#include "common/stock.h"
#include "database/records.h"
#include "norvo/cards/card_import.h"
#include "norvo/exchange/cards/card_marks.h"
#include "norvo/exchange/cards/issued_numbers.h"
#include "norvo/orders/order.h"
#include "norvo/sales/deferred_invoicing.h"
#include "norvo/sales/from_receipt.h"
#include "norvo/sales/quotes/quote.h"
#include "norvo/sales/quotes/revision.h"
#include "norvo/trade/trade_head.h"
#include "records/DBPN.h"

#include <algorithm>

namespace norvo {

// ---- The head

static void drop_lines_about_notes(Card& copy)
{
    Card others = copy;
    others.remove_rows();
    for (const auto& row : copy.all_rows())
        if (const RecordView<DBRI::Stored> line(row); !is_about_notes(line) && !names_receipt(line))
            std::ranges::copy(row, others.add_row().begin());
    copy.take_rows_of(others);
}

static void make_draft_document(Card& copy)
{
    RecordRef<DBDF::Stored> head(copy.bytes());
    if (head[DBDF::moved_elsewhere])
        drop_lines_about_notes(copy);
    make_draft(head);
    head.set(DBDF::number, last_issued(head[DBDF::type]).number + 1);
    head.set(DBDF::credit_state, DBDF::within_credit);
}

template <class Side> static void make_draft_order(Card& copy)
{
    RecordRef<typename Side::Head> head(copy.bytes());
    TradeHead(Side::fields.head, copy.bytes()).set(&OfHead::number, 0);
    head.set(Side::marks, 0u).set(Side::state, lors::to_confirm);
}

static void make_new_quote(Card& copy)
{
    RecordRef<DBOF::Stored>(copy.bytes())
        .set(DBOF::number, 0)
        .set(DBOF::revision, first_revision)
        .set(DBOF::state, lofs::waiting)
        .set(DBOF::flags, 0u);
}

void make_draft(Code archive, Card& copy)
{
    switch (archive) {
    case DBDF::code:
        return make_draft_document(copy);
    case DBOR::code:
        return make_draft_order<Selling>(copy);
    case DBAQ::code:
        return make_draft_order<Buying>(copy);
    case DBOF::code:
        return make_new_quote(copy);
    default:
        return;
    }
}

static const TradeFields* fields_of(Code archive)
{
    return archive == DBDF::code ? &document_fields
        : archive == DBOR::code  ? &Selling::fields
        : archive == DBAQ::code  ? &Buying::fields
        : archive == DBOF::code  ? &quote_fields
                                 : nullptr;
}

// Who has typed others has them.
static void forget_payments(const TradeFields& fields, ConstBytes original, std::span<std::byte> copy)
{
    const auto is_as_there = [&](const OfHead::Amount& paid) {
        return holds_the_same(paid, paid.in(original), paid.in(ConstBytes(copy)));
    };
    if (!std::ranges::all_of(fields.payments, is_as_there))
        return;
    for (const OfHead::Amount& paid : fields.payments)
        TradeHead(fields.head, copy).set(paid, {});
    if (&fields == &document_fields) {
        const RecordRef<DBDF::Stored> head(copy);
        for (const auto& advance : DBDF::advance)
            head[advance].assign(Record<DBDF::Advance::Stored>());
        for (const auto& extra : DBDF::extra)
            head[extra].assign(Record<DBDF::Extra::Stored>());
    } else if (&fields == &Selling::fields) {
        for (const auto& advance : DBOR::advance)
            RecordRef<DBOR::Stored>(copy)[advance].assign(Record<DBOR::Advance::Stored>());
    }
}

// ---- The rows

static constexpr struct {
    Code archive;
    Field field;
} of_original[] = {{DBRI::code, DBRI::order_number}, {DBRO::code, DBRO::evaded},
    {DBRO::code, DBRO::not_evadable}, {DBRO::code, DBRO::carried_over}, {DBRO::code, DBRO::evaded_difference},
    {DBRA::code, DBRA::evaded}, {DBRA::code, DBRA::not_evadable}, {DBRA::code, DBRA::carried_over},
    {DBRA::code, DBRA::evaded_difference}};

static void forget_deliveries(Code rows, Card& copy)
{
    for (int number = 1; number <= copy.rows(); ++number)
        for (const auto& one : of_original)
            if (one.archive == rows)
                std::ranges::fill(one.field.in(copy.row(number)), std::byte {});
}

void start_copy(Code archive, Card& original, Card& copy)
{
    forget_deliveries(getnamedarchinfo(archive)->definition->rows, copy);
    if (archive == DBPN::code && DBPN::protocol.is_same(original.bytes(), copy.bytes()))
        RecordRef<DBPN::Stored>(copy.bytes()).set(DBPN::protocol, 0);
    const TradeFields* const fields = fields_of(archive);
    if (!fields)
        return;
    forget_payments(*fields, original.bytes(), copy.bytes());
    const TradeHead head(fields->head, copy.bytes());
    const TradeHead before(fields->head, original.bytes());
    if (head[&OfHead::currency] == before[&OfHead::currency]
        && head[&OfHead::exchange_rate] == before[&OfHead::exchange_rate])
        take_rate_of_day(head);
    const bool is_quote_of_its_own = archive == DBOF::code  // or a revision of the one that its customer has
        && (head[&OfHead::number] != before[&OfHead::number]
            || !DBOF::revision.is_same(original.bytes(), copy.bytes()))
        && !lacks_its_number(archive, copy.bytes());
    if (is_final(archive, copy.bytes()) && !is_quote_of_its_own)
        make_draft(archive, copy);
}

}
