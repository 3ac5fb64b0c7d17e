/*
 * Keeps goods from being moved twice when one installation has a document and the other only the
 * movement of stock it made. Both work out the same mark for the movement from the mark of the
 * document, so either can recognise what arrives. Where no mark helps, candidates are found by
 * date, party and reference. Throughout, a positive result is the number of a movement, 0 means
 * none, and a failure is handed on as it is. A movement found without its document can finally be
 * tied to it again, after stricter comparisons.
 */
#include "norvo/exchange/cards/moved_goods.h"

#include "database/exchanged_cards.h"
#include "database/records.h"
#include "database/transaction.h"
#include "norvo/exchange/cards/card_marks.h"
#include "norvo/exchange/cards/saved_cards.h"
#include "norvo/sales/deferred_invoicing.h"
#include "norvo/session/session.h"
#include "records/DBRM.h"
#include "rules/evasion.h"
#include "rules/exposure.h"

#include <algorithm>

namespace norvo {

// The mark depends on nothing but the archive code and the document's mark, so two installations
// get the same one without telling each other. A change to what goes into the sum would part new
// marks from those already stored.
static std::string mark_of_goods(const std::string& document)
{
    MarkSum sum;
    sum.add(DBDF::code);
    sum.add(std::as_bytes(std::span(document)));
    return mark_of_sum(sum, Kept::where_made);
}

// A mark under the positive number belongs to a movement that arrived, one under the negative
// number to a movement made here. Either way the movement already has one of its own.
static Result leaves_by_itself(std::int32_t movement)
{
    const Result came = mark_of_card(DBMV::code, movement);
    return came == 0 ? mark_of_card(DBMV::code, -movement) : came;
}

// `known` is the one that has the mark.
static Result movement_of(DocumentHead document, Result known)
{
    // The movement tied to the document comes first, then the one that has the mark, if it still
    // exists. Only then is a loose one with the same data considered, and it is refused with 0 if
    // it already has a mark.
    const auto own = find_record(DBMV::by_document(document[DBDF::internal_number]));
    if (!own.missing())
        return own ? Result(own.id) : own.result;
    if (known > 0)
        return has_record(DBMV::by_number(known.code)) ? known : Result(0);
    const Result left = movement_left_by(document);
    const Result leaves = left > 0 ? leaves_by_itself(left) : Result(0);
    return leaves == 0 ? left : Result(std::min(leaves.code, 0));
}

Result mark_moved_goods(DocumentHead document, const std::string& mark)
{
    const std::string of_goods = mark_of_goods(mark);
    const Result known = card_with_mark(DBMV::code, of_goods);
    const Result movement = known.ok() ? movement_of(document, known) : known;
    if (movement <= 0 || movement == known)
        return movement;
    // If the mark lies on movement 12 but the document now has 15, it moves from 12 to 15. A new
    // mark is noted under the negative number, as for anything made here.
    const Result noted = known > 0 ? move_mark(DBMV::code, known, movement)
                                   : note_marked_card(DBMV::code, -movement.code, of_goods);
    return noted.ok() ? movement : noted;
}

Result mark_moved_goods(std::span<const std::int32_t> documents)
{
    Transaction transaction;
    // Documents that no longer exist are passed over, while a failure ends the whole run before
    // its commit.
    for (const std::int32_t number : documents) {
        const auto document = record_by_id<DBDF::Stored>(number);
        std::string mark;
        Result marked = document.failed() ? document.result : mark_of(DBDF::code, number, mark);
        if (marked.ok() && document)
            marked = mark_moved_goods(document, mark);
        if (!marked.ok())
            return marked;
    }
    return transaction.commit();
}

Result find_moved_goods(RecordView<DBMV::Stored> came, const std::string& mark)
{
    if (const Result known = card_with_mark(DBMV::code, mark); known != 0)
        return known;
    auto documents = scan(DBDF::by_date(came[DBMV::date]));
    // A mark can't be turned back into its document, so the marks of all documents with the same
    // date and party are worked out and compared.
    for (const auto& document : documents) {
        if (document[DBDF::party] != came[DBMV::party])
            continue;
        std::string of_document;
        if (const Result marked = mark_of(DBDF::code, document.id, of_document); !marked.ok())
            return marked;
        if (mark_of_goods(of_document) == mark)
            return mark_moved_goods(document, of_document);
    }
    return documents.result();
}

static bool stands_by_itself(RecordView<DBMV::Stored> movement)
{
    return movement[DBMV::sales_document] == 0 && !movement[DBMV::automatic];
}

Result movement_without(const std::string& document)
{
    const Result movement = card_with_mark(DBMV::code, mark_of_goods(document));
    if (movement <= 0)
        return movement;
    const auto stored = find_record(DBMV::by_number(movement.code));
    if (stored.failed())
        return stored.result;
    // A movement that is still tied to a document isn't there without it, and counts as none.
    return stored && stored[DBMV::sales_document] == 0 ? movement : Result(0);
}

// As the document had written it.
static bool is_movement_of(DocumentHead document, RecordView<DBMV::Stored> movement)
{
    // A delivery note is referred to in another field of the movement than the other kinds of
    // document, so the kind decides which number has to agree.
    const bool is_note = kind_of(document) == rules::DocumentKind::delivery_note;
    return stands_by_itself(movement) && movement[DBMV::date] == document[DBDF::date]
        && movement[DBMV::party] == document[DBDF::party] && movement[DBMV::causal] == document[DBDF::causal]
        && movement[is_note ? DBMV::note_number : DBMV::invoice_number] == reference_of(document);
}

Result movement_left_behind(DocumentHead came)
{
    // Only a confirmed document that hasn't left the movement to others can have moved goods here.
    if (!came[DBDF::confirmed] || came[DBDF::moved_elsewhere])
        return 0;
    auto movements = scan(DBMV::by_date(came[DBDF::date]));
    for (const auto& movement : movements)
        if (is_movement_of(came, movement))
            return movement.id;
    return movements.result();
}

// Both in pieces.
static std::vector<std::string> goods_in(auto&& rows, const auto& article)
{
    // Gives one text for each row with an article, in the order of the rows; rows without one are
    // left out. Callers compare the lists as they are, so the same articles in another order count
    // as different.
    std::vector<std::string> goods;
    for (const auto& row : rows)
        if (rules::names_article(row[article]))
            goods.push_back(row[article] + ' ' + rules::pieces_of(row).text());
    return goods;
}

bool has_rows_of(std::int32_t movement, std::int32_t document)
{
    return goods_in(scan(DBRM::by_head(movement)), DBRM::article)
        == goods_in(scan(DBRI::by_head(document)), DBRI::article);
}

static bool is_same_place(DocumentHead document, RecordView<DBMV::Stored> movement)
{
    // Needed besides is_movement_of, which doesn't look at warehouses or deposits: goods moved
    // elsewhere must not be taken for those of the document.
    return movement[DBMV::from_warehouse] == document[DBDF::from_warehouse]
        && movement[DBMV::from_deposit] == document[DBDF::from_deposit]
        && movement[DBMV::to_warehouse] == document[DBDF::to_warehouse]
        && movement[DBMV::to_deposit] == document[DBDF::to_deposit];
}

// The other installation has it by the document's mark, or not at all.
static Result is_known_by_document(std::int32_t movement, const std::string& mark)
{
    // A movement that arrived from there gives 0. One marked here gives 1 only if the mark follows
    // from this document. One without a mark gives 1 if movements aren't exchanged, or if it has
    // yet to leave.
    std::string own;
    const Result came = has_arrived(DBMV::code, movement);
    const Result marked = came == 0 ? mark_of_card(DBMV::code, -movement, &own) : came;
    if (!marked.ok() || came > 0)
        return std::min(marked.code, 0);
    return marked > 0 ? own == mark_of_goods(mark)
                      : !is_exchanged(DBMV::code) || leaves_later(DBMV::code, movement);
}

// An order that was delivered by it stays so.
static void name_orders_of(std::int32_t movement, Document& document)
{
    auto row = document.rows.begin();
    for (const auto& moved : scan(DBRM::by_head(movement))) {
        // The search goes on behind the last row found, so two rows with the same article each get
        // their own order, and rows without an article are stepped over unchanged.
        row = std::find_if(row, document.rows.end(),
            [](const auto& other) { return rules::names_article(other[DBRI::article]); });
        if (row == document.rows.end())
            return;
        row->set(DBRI::order, moved[DBRM::order]).set(DBRI::order_row, moved[DBRM::order_row]);
        ++row;
    }
}

// Who takes in new cards needn't be allowed that.
static bool may_change(Code archive)
{
    return get_permission(archive, right::modify) != 0;
}

// Takes the movement back only if the person may change both archives, nobody has altered date,
// party, reference, place or rows, and the other installation can't have it as a movement of its
// own. Anything that speaks against it gives 0 and leaves both records as they are.
Result take_movement_back(std::int32_t number, std::int32_t movement, const std::string& mark)
{
    if (!may_change(DBDF::code) || !may_change(DBMV::code))
        return 0;
    const auto document = record_by_id<DBDF::Stored>(number);
    auto goods = find_record(DBMV::by_number(movement));
    // A missing record gives 0 and a failed read its negative code, as the smallest of the three
    // numbers is returned.
    if (!document || !goods)
        return std::min({document.result.code, goods.result.code, 0});
    if (!is_movement_of(document, goods) || !is_same_place(document, goods) || !has_rows_of(movement, number))
        return 0;
    if (const Result known = is_known_by_document(movement, mark); known <= 0)
        return known;
    // The comparisons have to come before this: once tied to a document, the movement no longer
    // passes as one that stands by itself.
    goods.set(DBMV::sales_document, number).set(DBMV::automatic);
    const Result taken = store_record(goods);
    return taken.ok() ? change_card<DBDF::Stored, DBRI::Stored>(number,
               [&](Document& whole) {
                   name_orders_of(movement, whole);
                   whole.head.set(DBDF::moved_elsewhere, false);
                   return 0;
               })
                      : taken;
}

}
