/*
 * Runs the postings that belong to a card's archive, one after the other, when the card is written
 * or deleted. Functions for many kinds of card stand in one table, each wrapped in a `Posting`
 * that turns the untyped card images into the types it expects. `post` picks those of the archive
 * at hand and passes them the same `after`, so what one completes the next one sees. Company
 * records come as plain bytes and take their own way, past the table.
 */
#include "database/postings/postings.h"

#include "database/calls.h"
#include "database/postings/documents.h"
#include "database/postings/identity.h"
#include "database/postings/ledger.h"
#include "database/postings/lots.h"
#include "database/postings/movements.h"
#include "database/postings/notes_of_work.h"
#include "database/postings/orders.h"
#include "database/postings/tables.h"
#include "records/DBMC.h"
#include "records/SYST.h"

namespace database {

namespace {

// The constructors convert implicitly, so the table can list bare function names. The function's
// parameter types choose the constructor and, through `Head::code`, the archive. A missing card
// reaches the function as a null pointer, not as an empty card.
struct Posting {
    Code archive;
    std::function<void(Books&, const CardImage*, CardImage*)> post;

    template <class Head, class Row>
    Posting(void (*typed)(Books&, const WholeCard<Head, Row>*, WholeCard<Head, Row>*))
        : archive(Head::code)
        , post([typed](Books& books, const CardImage* before, CardImage* after) {
            using Card = WholeCard<Head, Row>;
            const Card old = before ? Card(*before) : Card();
            Card now = after ? Card(*after) : Card();
            typed(books, before ? &old : nullptr, after ? &now : nullptr);
            // The function worked on a copy, so what it completed has to be put back into the
            // caller's image.
            if (after)
                *after = now.image();
        })
    {
    }

    // Of a head alone.
    template <class Head>
    Posting(void (*typed)(Books&, const Record<Head>*, Record<Head>*))
        : archive(Head::code)
        , post([typed](Books& books, const CardImage* before, CardImage* after) {
            // Only the head is copied out and back; the function doesn't see the image's rows, and
            // they stay as they are.
            const Record<Head> old = before ? Record<Head>(before->head) : Record<Head>();
            Record<Head> now = after ? Record<Head>(after->head) : Record<Head>();
            typed(books, before ? &old : nullptr, after ? &now : nullptr);
            if (after)
                std::ranges::copy(now.bytes(), after->head.begin());
        })
    {
    }
};

}

static void post_centre_movement(
    Books& books, const Record<DBMC::Stored>* /*before*/, Record<DBMC::Stored>* after)
{
    // A deletion leaves the noted date alone.
    if (after)
        books.note_last_date(SYST::last_centre_movement_date, (*after)[DBMC::date]);
}

// Those of one archive run in this order.
static const std::vector<Posting> postings = {
    // The ledger
    post_entry,
    post_open_item,
    post_deferred_vat,
    post_asset,
    post_fee,
    post_payee,
    post_party,
    post_centre_movement,

    // The warehouse
    post_movement,
    post_declared_movement,
    post_lot,
    post_lot_movement,
    post_customer_order,
    post_purchase_order,

    // Sales and orders
    note_identity<DBDF::Stored, DBRI::Stored>,
    note_identity<DBOR::Stored, DBRO::Stored>,
    note_identity<DBOF::Stored, DBRY::Stored>,
    note_identity<DBAQ::Stored, DBRA::Stored>,
    post_document_goods,
    post_goods_to_fetch,
    post_document_credit,
    post_notes_of_work,
    post_declared_document,
    post_document_number,
    post_bills_of_document,
    post_commissions_of_document,
    post_bill,

    // Tables that the others rest on
    post_accounting_reason,
    post_vat_register,
    post_stock_reason,
    post_article,
    post_payment_terms,
    post_branch,
};

// The company is given, not taken from the call, because the books opened here are those of that
// company. An archive other than the two compared does nothing.
void post_company_record(
    Call& call, Code archive, std::int32_t company, stored::ConstPlace before, stored::ConstPlace after)
{
    const auto post_with = [&](const auto& follow) { Books::of_company(call, company, follow); };
    if (archive == TBXF::code)
        post_with([&](Books& books) {
            follow_summary_accounts(books, RecordView<TBXF::Stored>(before), RecordView<TBXF::Stored>(after));
        });
    if (archive == TBUT::code)
        post_with([&](Books& books) {
            follow_activities(books, RecordView<TBUT::Stored>(before), RecordView<TBUT::Stored>(after));
        });
}

bool has_postings(Code archive)
{
    return std::ranges::find(postings, archive, &Posting::archive) != postings.end();
}

void post(Call& call, const CardImage* before, CardImage* after)
{
    std::optional<Books> first;  // has read the company's settings for all
    // A call has one archive, so the order of the table matters only among lines of the same
    // archive.
    for (const Posting& posting : postings)
        if (posting.archive == call.owned.archive->code) {
            if (!first)
                first.emplace(call);
            Books books(*first);
            posting.post(books, before, after);
        }
}

}
