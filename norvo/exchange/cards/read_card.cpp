/*
 * Writes what belongs beside a card that was read from text: lots, shares of cost centres, goods
 * movements, deliveries and marks. write_with_it takes these steps in a fixed order and goes on
 * only while the result is ok; they work with the number of the card, which it must have by then.
 * The mark of the shares ties two calls together: note_shares leaves it behind, and
 * forget_known_shares finds it when the same lines come again.
 */
#include "norvo/exchange/cards/read_card.h"

#include "common/arrivals.h"
#include "database/card_header.h"
#include "database/exchanged_cards.h"
#include "norvo/accounting/centres/centre_movement.h"
#include "norvo/exchange/cards/card_lines.h"
#include "norvo/exchange/cards/invoiced_notes.h"
#include "norvo/exchange/cards/issued_numbers.h"
#include "norvo/exchange/cards/moved_goods.h"
#include "norvo/exchange/cards/returned_document.h"
#include "norvo/exchange/cards/typing.h"
#include "norvo/sales/quotes/quote.h"
#include "norvo/session/company_records.h"
#include "norvo/session/program_options.h"
#include "records/DBDF.h"
#include "records/DBLO.h"
#include "records/DBMV.h"
#include "records/DBOF.h"

#include <algorithm>
#include <functional>

namespace norvo {

ReadCard::ReadCard(const archinfo& archive)
    : archive(archive)
    , card(archive)
{
}

std::int32_t ReadCard::missing_beside(std::string* which) const
{
    std::int32_t missing = 0;
    // Of a lot just the article is tested: the record handed over is blank but for that, so a lot
    // that isn't stored yet is no reason to refuse. The first missing code ends both loops.
    for (auto row = lots.begin(); missing == 0 && row != lots.end(); ++row)
        missing = missing_code(
            DBLO::code, Record<DBLO::Stored>().set(DBLO::article, row->second.article).bytes(), which);
    if (company_status()[SYST::uses_cost_centres])
        for (auto share = shares.begin(); missing == 0 && share != shares.end(); ++share)
            missing = missing_code(DBRB::code, share->bytes(), which);
    return missing;
}

bool ReadCard::has_what_is_beside()
{
    // Without `before` there is no entry to compare with, so shares that came count as different.
    // Empty lots or shares pass untested.
    return (lots.empty() || has_stored_lots())
        && (shares.empty() || (before && has_shares(*before, entry_in(card), shares)));
}

void ReadCard::forget_known_shares()
{
    std::int32_t number = 0;
    // The number of the card is part of the mark, so nothing is found unless it is the one that
    // note_shares had. Once cleared, the shares aren't noted again either.
    if (!shares.empty() && card_of_mark(archive.code, mark_of_shares(), number) > 0)
        shares.clear();
}

Result ReadCard::note_shares() const
{
    const std::string mark = shares.empty() || sum_of_lines.empty() ? "" : mark_of_shares();
    // Filed under a number made from the mark itself, not under the card's, which `mark` and
    // `typed_mark` use.
    return mark.empty() ? Result(0) : note_marked_card(archive.code, number_of_mark(mark), mark);
}

void ReadCard::take_typed(const TypedEntry& typed)
{
    if (typed.refusal.code != 0)
        refuse(typed.refusal.code, typed.refusal.field);
    of_card.insert(of_card.end(), typed.warnings.begin(), typed.warnings.end());
}

Result ReadCard::write_with_it()
{
    const ConstBytes head = card.bytes();
    Result result = wait_for_cards(archive.code, card.number(), missing);
    // With follows_lots an empty list counts too: write_lots then hands over no rows for the
    // stored movement. Lots that are stored alike aren't written again.
    if (result.ok() && (follows_lots || !lots.empty()) && !has_stored_lots())
        result = write_lots();
    if (result.ok() && archive.code == DBPN::code && company_status()[SYST::uses_cost_centres])
        result = write_shares();
    if (result.ok() && moves_goods)
        result = move_goods();
    if (result.ok() && !own && archive.code == DBDF::code)
        result = join_document();
    if (result.ok() && !deliveries.empty())
        result = deliver_again();
    // After join_document, since both get the same warnings and this one looks through those
    // already there before it adds its own.
    if (result.ok() && returns && archive.code == DBDF::code)
        result = make_again_what_it_had(card.number(), warnings);
    if (result.ok())
        result = count_on_behind(number_given(archive.code, head));
    if (result.ok() && takes_quote_number)
        result = number_quote(card.number(), RecordView<DBOF::Stored>(head)[DBOF::number]);
    if (result.ok())
        result = note_shares();
    // The mark of the deleted card goes over to the new number, and this return passes by
    // `typed_mark` and `mark`.
    if (result.ok() && was_deleted != 0)
        return move_mark(archive.code, was_deleted, card.number());
    if (result.ok() && !typed_mark.empty())
        return note_marked_card(archive.code, -card.number(), typed_mark);
    // The sign tells them apart: card 57 is noted as -57 if it was made here, otherwise as 57.
    const std::int32_t known_as = is_made_here ? -card.number() : card.number();
    return result.ok() && !mark.empty() ? note_marked_card(archive.code, known_as, mark) : result;
}

std::string ReadCard::mark_of_shares() const
{
    MarkSum sum;
    sum.add(static_cast<std::uint64_t>(card.number()));
    sum.add(std::as_bytes(std::span(sum_of_lines)));
    for (const Record<DBRB::Stored>& share : shares)
        sum.add(share.bytes());
    return mark_of_sum(sum, Kept::nowhere);
}

Result ReadCard::deliver_again()
{
    const Result open = keep_deliveries(archive.code, card.number(), deliveries);
    if (open > 0)
        warnings.push_back(warning::order_open_again);
    return open;
}

Result ReadCard::join_document()
{
    // A result that is ok need not be 0, and moved_elsewhere keeps the difference: 0 sets it,
    // anything else clears it. It has to stand in the bytes before mark_moved_goods gets its head
    // from them.
    if (left_behind != 0) {
        const Result taken = take_movement_back(card.number(), left_behind, mark);
        if (!taken.ok())
            return taken;
        RecordRef<DBDF::Stored>(card.bytes()).set(DBDF::moved_elsewhere, taken == 0);
    }
    const Result marked = mark.empty() ? Result(0) : mark_moved_goods(DocumentHead(card.bytes()), mark);
    return marked.ok() ? join_notes_and_invoices(card.number(), text, warnings) : marked;
}

// A receipt that has no number at its till has no mark before it is stored.
Result ReadCard::move_goods()
{
    // give_marks makes one under the number of the card, and mark_of reads it back into the
    // receipt before let_goods_leave gets that.
    if (receipt.mark.empty()) {
        const std::int32_t number = card.number();
        Result marked = give_marks(archive.code, {&number, 1});
        if (marked.ok())
            marked = mark_of(archive.code, number, receipt.mark);
        if (!marked.ok())
            return marked;
    }
    return let_goods_leave(card.number(), receipt);
}

// A card of DBMV is the movement itself; for other archives it is the one that names the card as
// its document.
static auto movement_of_goods(Code archive, std::int32_t card)
{
    return archive == DBMV::code ? find_record(DBMV::by_number(card)) : find_record(DBMV::by_document(card));
}

bool ReadCard::has_stored_lots() const
{
    std::map<int, Lots> stored;
    const auto movement = movement_of_goods(archive.code, card.number());
    // No movement and no lots agree, so follows_lots alone doesn't make write_lots fail for a card
    // that has no movement.
    if (movement.missing() && lots.empty())
        return true;
    if (!movement || !lotti2dds(movement[DBMV::number], stored).ok())
        return false;
    const auto is_same = [](const LotEntry& one, const LotEntry& other) {
        return one.number == other.number && one.quantity == other.quantity && one.produced == other.produced
            && one.expires == other.expires;
    };
    // Rows have to agree one by one, the lots of a row in any order: 5 and 7 equal 7 and 5.
    // `known` is a copy whose lots get the numbers that their article and code have here, as the
    // stored ones are compared by number.
    return std::ranges::equal(lots, stored, [&](const auto& came, const auto& here) {
        Lots known = came.second.lots;
        for (LotEntry& lot : known)
            lot.number = find_record(DBLO::by_article(came.second.article, lot.code))[DBLO::number];
        return came.first == here.first && std::ranges::is_permutation(known, here.second, is_same);
    });
}

Result ReadCard::write_lots() const
{
    const auto movement = movement_of_goods(archive.code, card.number());
    if (!movement)
        return movement.result;
    std::vector<RowWithLots> rows;
    for (const auto& [number, row] : lots)
        rows.push_back(row);
    return manage_mv2lotti(movement, rows);
}

// An entry that was only handed over has none yet.
Result ReadCard::write_shares() const
{
    JournalEntry entry;
    if (const Result read = read_entry(card.number(), entry); !read.ok())
        return read;
    if (const std::int32_t missing = missing_beside())
        return missing;
    // Also where `shares` is empty: an entry with a former one follows that, and isn't given
    // shares made from itself.
    if (before)
        return follow_changed_entry(*before, entry, shares);
    if (shares.empty())
        return dfpn2movcentricr(entry);
    CentreMovement movement;
    fill_mc_head_from_pn(movement.head, entry);
    for (const Record<DBRB::Stored>& share : shares) {
        // Just the copy gets the number of the stored entry. `shares` has to stay as it was read:
        // note_shares makes its mark from these bytes later, and forget_known_shares must come to
        // the same one.
        movement.rows.push_back(share);
        movement.rows.back().set(DBRB::entry, entry.number());
    }
    return add_card(movement);
}

std::size_t hash_of(const ReadCard& came)
{
    return std::hash<std::string>()(came.text);
}

bool is_untouched(const ReadCard& came)
{
    // Lines that came without a sum count as touched.
    return !came.sum_of_lines.empty() && came.sum_of_lines == sum_of_lines(came.text);
}

bool has_emptied_number(const ReadCard& came)
{
    const Field number = key_field(came.archive);
    // A number of 0 isn't enough: a text without that column says nothing about it, so has_column
    // is asked as well.
    return is_numbered(number) && came.number == 0 && has_column(number.offset, came.left_out.of_head);
}

}
