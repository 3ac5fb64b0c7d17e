/*
 * Turns a copied card into one that was not issued yet, by setting back in its head what belongs
 * to the original. The archive's code picks what is reset: number and state for orders and quotes,
 * number and credit state for documents, which may lose their lines about notes too. Other
 * archives are left as they are.
 */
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

#include <vector>

namespace norvo {

static void drop_lines_about_notes(Card& copy)
{
    // The rows to keep are gathered first, so that the list isn't changed while it is walked
    // through.
    std::vector<std::vector<std::byte>> others;
    for (const auto& row : copy.all_rows())
        if (const RecordView<DBRI::Stored> line(row); !is_about_notes(line) && !names_receipt(line))
            others.push_back(row);
    copy.take_rows(others);
}

static void make_draft_document(Card& copy)
{
    RecordRef<DBDF::Stored> head(copy.bytes());
    if (head[DBDF::moved_elsewhere])
        drop_lines_about_notes(copy);
    make_draft(head);
    // The next one after the last issued of its type: 41 gives 42.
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

bool has_number_of_its_own(ConstBytes original, ConstBytes copy)
{
    // An empty number is never its own. Quote 12 in revision 1 copied as 12 in revision 2 has one,
    // since it is enough that either field differs.
    return !stored::is_blank(DBOF::number, copy)
        && (!DBOF::number.is_same(original, copy) || !DBOF::revision.is_same(original, copy));
}

}
