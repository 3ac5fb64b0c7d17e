/*
 * Decides which lots each row of a changed or copied card has, from those in the file and those of
 * the stored movement. follow_lots matches each row with its former one by place and article,
 * chooses between the two sets, and reports rows that lack lots, a lot that has expired and lots
 * taken over by a copy. Two ways of counting meet here: lots go by a row's number in the movement,
 * messages by its number on the card.
 */
#include "norvo/exchange/cards/followed_lots.h"

#include "database/card_header.h"
#include "database/records.h"
#include "norvo/session/company_records.h"
#include "norvo/trade/stock_tables.h"
#include "records/DBDF.h"
#include "records/DBLO.h"
#include "records/DBMG.h"
#include "records/DBMV.h"
#include "records/DBRI.h"
#include "records/DBRM.h"
#include "rules/evasion.h"

#include <algorithm>
#include <set>

namespace norvo {

namespace {
struct MovedRow {
    std::string article;
    rules::Dec pieces;
    int place;   // that it had among all of the card's,
    int number;  // and has now
};
}

// In the order of the movement, which has no lines of text.
static std::vector<MovedRow> moved_by(Code archive, Card& card)
{
    std::vector<MovedRow> moved;
    for (int number = 0; const auto& bytes : card.all_rows()) {
        ++number;
        const int place = RecordView<database::RowHeader>(bytes)[database::row_header::place];
        if (archive == DBMV::code) {
            const RecordView<DBRM::Stored> row(bytes);
            moved.push_back({row[DBRM::article], row[DBRM::fiscal_quantity], place, number});
        } else {
            const RecordView<DBRI::Stored> row(bytes);
            moved.push_back({row[DBRI::article], row[DBRI::fiscal_quantity], place, number});
        }
    }
    // Numbers were given before rows without an article fall out. With a text, A and B on the
    // card, A keeps number 2 but is the first of the list, and so row 1 of the movement.
    std::erase_if(moved, [](const MovedRow& row) { return !rules::names_article(row.article); });
    return moved;
}

static DayNumber day_of(Code archive, ConstBytes head)
{
    return archive == DBMV::code ? RecordView<DBMV::Stored>(head)[DBMV::date]
                                 : RecordView<DBDF::Stored>(head)[DBDF::date];
}

static LotUse use_by(Code archive, ConstBytes head)
{
    // Both views lie over the same bytes; only the one of the card's archive may be read.
    const RecordView<DBDF::Stored> document(head);
    const RecordView<DBMV::Stored> movement(head);
    const int kind = archive == DBMV::code ? movement[DBMV::kind]
        : document[DBDF::moved_elsewhere]  ? 0
                                           : tipo_mov_mag(MVReadCau(document[DBDF::causal]));
    return lots_in_use(lot_use_of(kind), day_of(archive, head));
}

static bool refuses_expired_lots(Code archive, ConstBytes head)
{
    const RecordView<DBDF::Stored> document(head);
    const RecordView<DBMV::Stored> movement(head);
    return archive == DBMV::code ? refuses_expired_lots(movement[DBMV::causal], movement[DBMV::party])
                                 : refuses_expired_lots(document[DBDF::causal], document[DBDF::party]);
}

static std::map<int, Lots> lots_of(Code archive, Card& card)
{
    // A document's lots hang on its movement. Without one the map stays empty, and the rows count
    // as having no stored lots.
    const auto movement = archive == DBMV::code ? find_record(DBMV::by_number(card.number()))
                                                : find_record(DBMV::by_document(card.number()));
    std::map<int, Lots> lots;
    if (movement)
        ignore(lotti2dds(movement[DBMV::number], lots), "those that can't be read are told as missing");
    return lots;
}

static Lots lots_in(const std::map<int, Lots>& rows, int number)
{
    const auto found = rows.find(number);
    return found == rows.end() ? Lots() : found->second;
}

// Those of another article say nothing of it.
static Lots lots_in(const std::map<int, RowWithLots>& rows, int number, const std::string& article)
{
    const auto found = rows.find(number);
    return found == rows.end() || found->second.article != article ? Lots() : found->second.lots;
}

static bool covers(const Lots& lots, const MovedRow& row)
{
    return check_qta_lotti(row.pieces, lots) == 0;
}

// Empty: all may leave. What had left before it expired may stay, and any may come back.
static std::string expired_among(
    const std::string& article, const Lots& lots, DayNumber stored_on, DayNumber leave_on)
{
    // Leaving on day 130 what was stored on day 100, a lot that expires on 120 is named; one of 90
    // or of 130 isn't. With stored_on at 0 each one before 130 is. An expiry of 0 means none.
    for (const LotEntry& lot : lots) {
        const DayNumber expires = find_record(DBLO::by_article(article, lot.code))[DBLO::expires];
        if (lot.quantity.sign() > 0 && expires != 0 && expires < leave_on && expires >= stored_on)
            return lot.code;
    }
    return {};
}

FollowedLots follow_lots(
    Code archive, ComesFrom from, Card& former, Card& came, const std::map<int, RowWithLots>& given)
{
    const LotUse use = use_by(archive, came.bytes());
    if (use == LotUse::none)
        return {.rows = given};
    const bool has_former = from != ComesFrom::nowhere;
    const std::vector<MovedRow> before = has_former ? moved_by(archive, former) : std::vector<MovedRow>();
    const std::map<int, Lots> stored = has_former ? lots_of(archive, former) : std::map<int, Lots>();
    const bool are_serials
        = company_status()[SYST::lots_in_documents] == SYST::serial_numbers;  // a piece each
    FollowedLots followed {.are_in_use = true};
    const bool checks_expiry
        = has_former && use == LotUse::unload && refuses_expired_lots(archive, came.bytes());
    // Stays 0 for copied lines, which leave for the first time, and where the former card didn't
    // refuse expired lots: then no earlier day excuses a lot.
    const DayNumber stored_on
        = from == ComesFrom::its_stored_card && refuses_expired_lots(archive, former.bytes())
        ? day_of(archive, former.bytes())
        : 0;
    std::set<int> taken;
    for (int number = 0; const MovedRow& row : moved_by(archive, came)) {
        ++number;
        // A row at the same place with another article counts as new, for the stored lots are of
        // other goods.
        const auto behind = std::ranges::find_if(before,
            [&](const MovedRow& one) { return one.place == row.place && one.article == row.article; });
        const bool is_new = behind == before.end();
        const int number_before = is_new ? 0 : static_cast<int>(behind - before.begin()) + 1;
        // The first row with a place is the stored one; a second with the same place was copied
        // from it within the sheet.
        const bool is_copy = from == ComesFrom::copied_lines || !taken.insert(row.place).second;
        // The file's lots of a known row are found by the number it had in the stored movement,
        // those of a new row by its present one.
        const Lots of_file = lots_in(given, is_new ? number : number_before, row.article);
        // A copy that takes goods out can't take the same lots again; one that brings goods in
        // may.
        const Lots kept
            = is_new || (is_copy && use != LotUse::load) ? Lots() : lots_in(stored, number_before);
        // For 5 pieces, a file's lot of 3 gives way to stored lots of 5. If neither covers the
        // row, the file's count, unless it has none.
        const bool are_of_file = covers(of_file, row) || (!covers(kept, row) && !of_file.empty());
        Lots lots = are_of_file ? of_file : kept;
        if (find_record(DBMG::by_code(row.article))[DBMG::has_lots]) {
            // If 5 pieces in one lot become 8, the lot becomes 8 too. A serial number stands for
            // one piece and can't grow.
            if (lots.size() == 1 && !are_serials)
                lots[0].quantity = row.pieces;
            // A stored row whose pieces haven't changed, and for which the file has no lots, isn't
            // asked for them now.
            const bool lacked_them = !is_new && !is_copy && behind->pieces == row.pieces && of_file.empty();
            if (!covers(lots, row) && !lacked_them)
                followed.uncovered.push_back("Riga " + std::to_string(row.number) + ": " + row.article);
            followed.are_copied |= is_copy && !are_of_file && !lots.empty();
            if (checks_expiry && followed.expired.empty())
                followed.expired = expired_among(row.article, lots, stored_on, day_of(archive, came.bytes()));
        }
        if (!lots.empty())
            followed.rows[number] = {number, row.article, std::move(lots)};
    }
    return followed;
}

}
