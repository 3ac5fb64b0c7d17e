/*
 * Recognises a receipt that comes again by a sum over its contents, and keeps its goods from being
 * moved twice. From the receipt's mark those of its movements are calculated: one for the goods
 * sold, one for those taken back, and for a single row one that follows later and one which notes
 * that its article was unknown. goods_to_move only looks them up and tells what would happen;
 * let_goods_leave makes the movements and notes their marks. Both have to derive and judge the
 * marks alike, or what is announced isn't what is done.
 */
#include "norvo/exchange/cards/till_receipts.h"

#include "common/errors-warehouse.h"
#include "database/records.h"
#include "kt4/base/format.h"
#include "kt4/base/text.h"
#include "norvo/sales/from_receipt.h"
#include "norvo/sales/receipt_movements.h"
#include "norvo/session/fresh_status.h"
#include "norvo/trade/table_values.h"
#include "records/DBMV.h"
#include "records/DBRM.h"
#include "records/DBRS.h"
#include "records/DBSN.h"

#include <algorithm>
#include <charconv>
#include <set>

namespace norvo {

static void add(MarkSum& sum, const std::string& text)
{
    sum.add(std::as_bytes(std::span(text)));
    // The zero parts one text from the next: without it "AB" and "C" would add the same bytes as
    // "A" and "BC".
    sum.add(std::uint64_t {0});
}

// The customer isn't the till's: he may have been corrected.
std::string mark_of_receipt(Code archive, Card& receipt, Kept kept)
{
    if (archive != DBSN::code)
        return {};
    const RecordView<DBSN::Stored> head(receipt.bytes());
    if (head[DBSN::number] == 0)
        return {};
    // Fields, order and decimals are all part of the mark: change one, and receipts marked before
    // are no longer recognised.
    MarkSum sum;
    for (const std::int64_t value : {std::int64_t {head[DBSN::till]}, std::int64_t {head[DBSN::number]},
             std::int64_t {head[DBSN::date]}, std::int64_t {head[DBSN::time]}})
        sum.add(static_cast<std::uint64_t>(value));
    for (int number = 1; number <= receipt.rows(); ++number) {
        const RecordView<DBRS::Stored> row(receipt.row(number));
        sum.add(static_cast<std::uint64_t>(row[DBRS::kind]));
        add(sum, row[DBRS::article]);
        add(sum, row[DBRS::quantity].at(3).text());
        add(sum, row[DBRS::value].euro.at(2).text());
    }
    return mark_of_sum(sum, kept);
}

Result receipt_like(Code archive, Card& receipt)
{
    // The receipt here may have been marked either way. An error, below 0, ends the search as a
    // find does, so that it isn't taken for a new receipt.
    for (const Kept kept : {Kept::where_made, Kept::nowhere})
        if (const std::string mark = mark_of_receipt(archive, receipt, kept); !mark.empty())
            if (const Result here = card_with_mark(DBSN::code, mark); here != 0)
                return here;
    return 0;
}

// ---- Its goods

std::string mark_of_stored_receipt(std::int32_t receipt)
{
    std::string mark;
    // The mark may stand under the number or its negative. Without the record the answer is empty,
    // whatever marks are still kept.
    if (find_record(DBSN::by_internal_number(receipt)))
        for (const std::int32_t known_as : {receipt, -receipt})
            if (mark_of_card(DBSN::code, known_as, &mark) > 0)
                return mark;
    return {};
}

// The direction goes into the sum, so that goods sold and goods taken back on one receipt are two
// movements with different marks.
static std::string mark_of_movement(const std::string& receipt, bool taken_back)
{
    const std::string of_receipt = as_kept_where_made(receipt);
    MarkSum sum;
    sum.add(std::as_bytes(std::span(of_receipt)));
    sum.add(taken_back);
    return mark_of_sum(sum, Kept::where_made);
}

static constexpr int most_rows = 250;  // up to here no two of the steps below make a third one

// One that follows for this row alone. The same step leads back to the first one's mark.
static std::string mark_behind(const std::string& movement, int row)
{
    // The first eight characters stay; the hex number behind them is XORed with row times step, in
    // 32 bits. For row 1 an ending of 00000000 becomes C2B2AE35, and a second call makes it
    // 00000000 again; for row 2 it becomes 85655C6A. An empty mark must not come here.
    constexpr std::size_t half = 8;
    constexpr std::uint32_t step = 0xC2B2AE35;
    std::uint32_t number = 0;
    std::from_chars(movement.data() + half, movement.data() + movement.size(), number, 16);
    return movement.substr(0, half) + formatted("%08X", number ^ static_cast<std::uint32_t>(row) * step);
}

// No movement has this mark: it remembers that the row's article was unknown when the others
// moved.
static std::string mark_of_unknown(const std::string& movement, int row)
{
    MarkSum sum;
    sum.add(std::as_bytes(std::span(movement)));
    sum.add(static_cast<std::uint64_t>(row));
    return mark_of_sum(sum, Kept::where_made);
}

static bool was_unknown(const std::string& movement, int row)
{
    return card_with_mark(DBMV::code, mark_of_unknown(movement, row)) > 0;
}

enum class Movement { none, deleted, there };

// Where nobody can tell it counts as made.
static Movement state_of(const Result& made)
{
    if (made == 0)
        return Movement::none;
    // A mark outlasts its movement, so a number without a record means a deleted one. Errors,
    // below 0, end up as there.
    return made > 0 && find_record(DBMV::by_number(made.code)).missing() ? Movement::deleted
                                                                         : Movement::there;
}

static Movement movement_with(const std::string& mark)
{
    return state_of(card_with_mark(DBMV::code, mark));
}

// Movements of days that were consolidated are gone, and what they moved counts on without them.
static bool is_consolidated(DayNumber date)
{
    DayNumber start = 0;
    DayNumber end = 0;
    get_inizio_fine_esercizio(start, end, false);
    // A day before the current year is measured by the previous year's consolidation; the last
    // consolidated day itself is included.
    return date <= fresh_status()[date < start ? SYST::previous_year_consolidated_to : SYST::consolidated_to];
}

// A file that comes again by itself doesn't undo what somebody has deleted.
static bool may_be_made(Movement before, const ComingReceipt& receipt)
{
    return before == Movement::none || (before == Movement::deleted && receipt.by_hand);
}

TillGoods goods_to_move(Card& card, const ComingReceipt& receipt)
{
    TillGoods found;
    std::set<std::string> unknown;
    found.have_moved = receipt.mark.empty() && !receipt.is_new;
    if (found.have_moved)
        return found;
    const rules::ReceiptGoods goods = goods_on(card);
    const DayNumber date = RecordView<DBSN::Stored>(card.bytes())[DBSN::date];
    const bool is_final = stock_is_final(date);
    // In consolidated days a missing record doesn't show that somebody deleted it. It counts as
    // there, and not even a receipt brought by hand moves its goods again.
    const Movement gone = is_consolidated(date) ? Movement::there : Movement::deleted;
    const auto look_for = [gone](const std::string& mark) {
        const Movement made = movement_with(mark);
        return made == Movement::deleted ? gone : made;
    };
    for (const bool taken_back : {false, true}) {
        const std::string first = receipt.mark.empty() ? "" : mark_of_movement(receipt.mark, taken_back);
        const Movement made = first.empty() ? Movement::none : look_for(first);
        for (const rules::ReceiptRow& row : taken_back ? goods.taken_back : goods.sold) {
            const auto article = article_of_till(row.article);
            // A row goes by its own mark if the joint movement was made without it: it was noted
            // as unknown, or the receipt is new here and the article is still missing. Otherwise a
            // row whose article was created since would count as moved. Testing `made` first also
            // keeps an empty mark from mark_behind.
            const bool follows = made != Movement::none
                && ((receipt.is_new && article.missing()) || was_unknown(first, row.number));
            const Movement before = follows ? look_for(mark_behind(first, row.number)) : made;
            found.have_moved |= before == Movement::there;
            if (!may_be_made(before, receipt))
                continue;
            if (article && article[DBMG::kind] != DBMG::associated)  // a kit moves what it is made of
                (is_final ? found.are_of_final_day : found.leave) = true;
            else if (article.missing() && !row.article.empty() && unknown.insert(row.article).second)
                add_to_list(found.unknown, row.article);
        }
    }
    return found;
}

using MoveRows = std::function<Result(const TillRows&)>;

static Result move_once(
    const std::string& mark, const TillRows& rows, const ComingReceipt& receipt, const MoveRows& move)
{
    const Result before = card_with_mark(DBMV::code, mark);
    // A movement that is there gives 0 and not its number, so that above 0 means newly made; an
    // error is passed on.
    if (!before.ok() || !may_be_made(state_of(before), receipt))
        return std::min(before.code, 0);
    const Result made = move(rows);
    if (made <= 0)
        return made;
    // Noted only once the movement exists. One that replaces a deleted movement takes over its
    // mark; a first one is noted under its negative number.
    const Result noted
        = before > 0 ? move_mark(DBMV::code, before, made) : note_marked_card(DBMV::code, -made.code, mark);
    return noted.ok() ? made : noted;
}

static Result note_unknown(const std::string& movement, const TillRows& rows)
{
    for (const rules::ReceiptRow& row : rows) {
        if (row.article.empty() || !article_of_till(row.article).missing())
            continue;
        const std::string mark = mark_of_unknown(movement, row.number);
        // There is no movement to hang it on, so the number comes from the mark itself.
        if (const Result noted = note_marked_card(DBMV::code, number_of_mark(mark), mark); !noted.ok())
            return noted;
    }
    return 0;
}

Result let_goods_leave(std::int32_t number, const ComingReceipt& receipt)
{
    // Rows noted as unknown move one by one under their own marks, the others together under the
    // first. An error ends it before the joint movement is tried.
    const auto move_rest = [&](bool taken_back, const TillRows& goods, const MoveRows& move) -> Result {
        const std::string first = mark_of_movement(receipt.mark, taken_back);
        TillRows together;
        for (const rules::ReceiptRow& row : goods) {
            if (!was_unknown(first, row.number))
                together.push_back(row);
            else if (const Result moved = move_once(mark_behind(first, row.number), {row}, receipt, move);
                     !moved.ok())
                return moved;
        }
        const Result made = move_once(first, together, receipt, move);
        // The second case is a movement that was here before its receipt: nothing is made now, but
        // the rows with missing articles must be noted to follow later.
        const bool lacks_unknown
            = made > 0 || (made == 0 && receipt.is_new && movement_with(first) != Movement::none);
        return lacks_unknown ? note_unknown(first, together) : made;
    };
    const Result moved = crea_mv_da_sn(number, move_rest);
    // A final day is no failure of the receipt: its goods just don't move.
    return moved == refusal::movements_final ? Result(0) : moved;
}

Result movement_with_goods_of(Card& came, const std::string& mark)
{
    if (came.rows() != 1 || !is_causal_of_tills(RecordView<DBMV::Stored>(came.bytes())[DBMV::causal]))
        return 0;
    const RecordView<DBRM::Stored> goods(came.row(1));
    // mark_behind undoes itself, so trying each row number on the mark that came leads back to the
    // joint movement, if there is one.
    for (int row = 1; row <= most_rows; ++row) {
        const Result first = card_with_mark(DBMV::code, mark_behind(mark, row));
        if (first == 0)
            continue;
        for (const auto& moved : scan(DBRM::by_head(first.code)))
            if (moved[DBRM::article] == goods[DBRM::article]
                && moved[DBRM::fiscal_quantity] == goods[DBRM::fiscal_quantity])
                return first;
        // The joint movement was found but lacks this article in this quantity: 0, or the error,
        // and no further row is tried.
        return std::min(first.code, 0);
    }
    return 0;
}

}
