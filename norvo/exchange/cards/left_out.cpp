/*
 * Merges a card that was read from a file with the stored one, so that `came` can take the place
 * of `own`. Rows are paired through the place in the header of each row that came: 1 to own.rows()
 * names a stored row, and anything outside that is a new one. keep_what_is_here() first sets the
 * places right, then copies fields from row to row, and last puts back stored rows that the file
 * doesn't bring. left_out.of_rows runs parallel to the rows of `came`, entry row - 1 for each row,
 * so rows may only be dropped from both together, as drop_rows_of_others() does.
 */
#include "norvo/exchange/cards/left_out.h"

#include "database/archive.h"
#include "database/card_header.h"
#include "norvo/cards/card_import.h"
#include "norvo/cards/rewritten_cells.h"
#include "norvo/exchange/cards/card_lines.h"
#include "norvo/exchange/cards/local_fields.h"
#include "norvo/exchange/cards/typing.h"
#include "records/DBAQ.h"
#include "records/DBDF.h"
#include "records/DBFD.h"
#include "records/DBMG.h"
#include "records/DBML.h"
#include "records/DBMV.h"
#include "records/DBOF.h"
#include "records/DBOR.h"
#include "records/DBPN.h"
#include "records/DBRD.h"
#include "records/DBRP.h"
#include "records/DBRT.h"
#include "records/DBSK.h"

#include <algorithm>
#include <iterator>
#include <map>
#include <ranges>
#include <set>

namespace norvo {

std::vector<Field> fields_without(Code archive, const std::vector<Code>& told)
{
    const auto fields = database::find_archive(archive)->fields;
    std::vector<Field> left_out;
    std::ranges::copy_if(fields, std::back_inserter(left_out),
        [&](const Field& field) { return std::ranges::count(told, field.id) == 0; });
    return left_out;
}

// An archive that isn't listed here never lacks a column for missing_columns().
static constexpr struct {
    Code archive;
    Field field;
} needed[] = {{DBDF::code, DBDF::kind}, {DBDF::code, DBDF::flags}, {DBMV::code, DBMV::kind},
    {DBMV::code, DBMV::flags}, {DBPN::code, DBPN::flags}, {DBOR::code, DBOR::flags},
    {DBAQ::code, DBAQ::flags}, {DBOF::code, DBOF::flags}, {DBFD::code, DBFD::register_kind},
    // Who has made a row: that comes with him
    {DBRP::code, DBRP::entry}, {DBRD::code, DBRD::entry}, {DBRT::code, DBRT::movement}};

// Answers in the order of the table: for a DBDF whose file has the kind but not the flags, it
// gives the id of DBDF::flags alone.
std::vector<Code> missing_columns(Code archive, std::span<const Field> left_out)
{
    std::vector<Code> missing;
    for (const auto& one : needed)
        if (one.archive == archive && std::ranges::count(left_out, one.field.id, &Field::id) > 0)
            missing.push_back(one.field.id);
    return missing;
}

// Compares offsets and not ids, so that a reference, which is matched by its offset, can be asked
// for as well.
bool has_column(std::size_t offset, std::span<const Field> left_out)
{
    return std::ranges::count(left_out, offset, &Field::offset) == 0;
}

// Of the article of a row, or of its accounts where it has none.
static std::vector<Field> told_codes(Code archive, std::span<const Field> left_out)
{
    const auto references = database::find_archive(archive)->references;
    const bool has_article = std::ranges::count(references, DBMG::code, &database::Reference::archive) > 0;
    const Code named = has_article ? DBMG::code : DBSK::code;
    std::vector<Field> told;
    // The callers need whole fields to compare and copy, so each reference is looked up by its
    // offset among the fields of the archive. Codes without a column are passed over, and the list
    // may end up empty.
    for (const database::Reference& one : references)
        for (const Field& field : database::find_archive(archive)->fields)
            if (one.archive == named && field.offset == one.offset && has_column(one.offset, left_out))
                told.push_back(field);
    return told;
}

// A code that the file leaves out is no other.
static bool is_same_row(Code archive, ConstBytes own, ConstBytes came, std::span<const Field> left_out)
{
    // Where the file tells no code at all, this is true of any two rows. column_of_places() finds
    // out when that would pair the wrong ones.
    return std::ranges::all_of(
        told_codes(archive, left_out), [&](const Field& field) { return is_same(field, own, came); });
}

// Each row gets the place of the next one here that has its article; none has that of a new row.
static void find_places(Code of_rows, Card& own, Card& came, const LeftOut& left_out)
{
    // The last place that was given away. Each search starts behind it, so places only rise. With
    // A, B, C here and A, X, C in the file, A gets 1, X finds nothing and gets 4, and C is sought
    // from 2 again and gets 3.
    int last = 0;
    for (int row = 1; row <= came.rows(); ++row) {
        const auto& without = left_out.of_rows[static_cast<std::size_t>(row) - 1];
        int place = last + 1;
        // Rows that others have made are stepped over, since the file doesn't have them.
        while (place <= own.rows()
            && (is_made_by_another(of_rows, own.row(place))
                || !is_same_row(of_rows, own.row(place), came.row(row), without)))
            ++place;
        // A row without a match must not move this on, or none of the following rows would find
        // its own any more.
        last = place <= own.rows() ? place : last;
        RecordRef<database::RowHeader>(came.row(row)).set(database::row_header::place, place);
    }
}

Code column_of_places(const archinfo& archive, Card& own, Card& came, const LeftOut& left_out)
{
    const Code of_rows = archive.definition->rows;
    const auto is_ours = [&](const auto& row) { return !is_made_by_another(of_rows, row); };
    // With as many rows as are ours here, they can be paired in their order, and no column is
    // needed.
    if (left_out.of_rows.empty() || std::ranges::count_if(own.all_rows(), is_ours) == came.rows())
        return 0;
    const std::vector<Field>& without = left_out.of_rows[0];
    const auto place = std::ranges::find(without, database::row_header::place.offset, &Field::offset);
    // One told code is enough, as find_places() can then tell rows apart by it. Only the columns
    // of the first row are looked at.
    return place == without.end() || !told_codes(of_rows, without).empty() ? 0 : place->id;
}

// A spreadsheet inserts copied rows above those that they come from, with their places. One with another
// article is a new row.
static void leave_places_to_originals(Code of_rows, Card& own, Card& came, const LeftOut& left_out)
{
    // From the last row up, because the original stands below its copies. If rows 2 and 3 both
    // have place 2 and only row 3 still has the article of that place, row 3 is met first and row
    // 2 becomes a new row. Without such an original below, a row with another article keeps its
    // place: somebody has changed its article.
    std::set<int> originals;
    for (int row = came.rows(); row >= 1; --row) {
        const int place = place_of(came.row(row));
        if (place < 1 || place > own.rows())
            continue;
        if (is_same_row(
                of_rows, own.row(place), came.row(row), left_out.of_rows[static_cast<std::size_t>(row) - 1]))
            originals.insert(place);
        else if (originals.contains(place))
            RecordRef<database::RowHeader>(came.row(row)).set(database::row_header::place, 0);
    }
}

// A file from which somebody has taken rows, or into which he has copied some, may come a second time. By
// then each has the place here that it has there.
static void find_places_again(Code of_rows, Card& own, Card& came, const LeftOut& left_out)
{
    // All rows are compared before the first place is changed, so that either all are numbered
    // anew or none. A file with places 1, 3 and 4, from which row 2 was taken, finds three rows
    // here the second time. Place 4 would then be a new row and 3 the wrong one; they become 1, 2
    // and 3.
    bool is_the_same = own.rows() == came.rows();
    for (int row = 1; is_the_same && row <= came.rows(); ++row)
        is_the_same = is_same_row(
            of_rows, own.row(row), came.row(row), left_out.of_rows[static_cast<std::size_t>(row) - 1]);
    for (int row = 1; is_the_same && row <= came.rows(); ++row)
        RecordRef<database::RowHeader>(came.row(row)).set(database::row_header::place, row);
}

bool names_another_article(Code head, ConstBytes own, ConstBytes came)
{
    const TradeFields* const fields = trade_fields_of(head);
    // A code that is only written differently counts as another article when the description was
    // changed too, and is exactly the one that the code in the file has here. Archives without
    // trade fields never get that far.
    if (!fields || !is_rewritten(fields->row.article, came, own)
        || fields->row.description.is_same(own, came))
        return false;
    const auto article = find_record(DBMG::by_code(stored::text(fields->row.article.in(came))));
    return article && article[DBMG::description] == stored::text(fields->row.description.in(came));
}

// The rows that came for stored ones, each with the place of its own. Of two that name the same the first has
// it.
static std::map<int, int> rows_with_places(Card& own, Card& came)
{
    std::map<int, int> known;
    std::set<int> taken;
    // Places that were set to 0 or to own.rows() + 1 fall out here, and so does the second row
    // with the same place. The callers treat a row that isn't in the map as new.
    for (int row = 1; row <= came.rows(); ++row)
        if (const int place = place_of(came.row(row));
            place >= 1 && place <= own.rows() && taken.insert(place).second)
            known.emplace(row, place);
    return known;
}

bool keep_texts(std::span<const Field> fields, ConstBytes own, std::span<std::byte> came)
{
    bool has_kept = false;
    for (const Field& field : fields)
        if (is_rewritten(field, came, own)) {
            field.copy(own, came);
            has_kept = true;
        }
    return has_kept;
}

int count_rewritten(const archinfo& archive, Card& own, Card& came)
{
    const auto count = [](Code of, ConstBytes here, ConstBytes there) {
        return static_cast<int>(std::ranges::count_if(database::find_archive(of)->fields,
            [&](const Field& field) { return is_rewritten(field, there, here); }));
    };
    int texts = count(archive.code, own.bytes(), came.bytes());
    // Rows that name another article were changed on purpose, so their cells don't count.
    for (const auto& [row, place] : rows_with_places(own, came))
        if (!names_another_article(archive.code, own.row(place), came.row(row)))
            texts += count(archive.definition->rows, own.row(place), came.row(row));
    return texts;
}

void keep_codes(const archinfo& archive, Card& own, Card& came, const LeftOut& left_out)
{
    const Code rows_of = archive.definition->rows;
    for (const auto& [row, place] : rows_with_places(own, came)) {
        const auto& without = left_out.of_rows[static_cast<std::size_t>(row) - 1];
        // The number of the article had been found by the rewritten code, so it is looked up again
        // once the stored code is back.
        if (!names_another_article(archive.code, own.row(place), came.row(row))
            && keep_texts(told_codes(rows_of, without), own.row(place), came.row(row)))
            find_article(archive.code, came.row(row));
    }
}

void keep_what_is_here(const archinfo& archive, Card& own, Card& came, const LeftOut& left_out)
{
    const auto keep = [](const std::vector<Field>& fields, ConstBytes from, std::span<std::byte> to) {
        for (const Field& field : fields)
            field.copy(from, to);
    };
    keep_local(archive.code, own.bytes(), came.bytes());
    // Here the stored value wins even over one that came, while keep_local() only fills local
    // fields that are blank.
    keep(left_out.of_head, own.bytes(), came.bytes());
    keep_texts(database::find_archive(archive.code)->fields, own.bytes(), came.bytes());
    const Code rows_of = archive.definition->rows;
    const bool has_places
        = left_out.of_rows.empty() || has_column(database::row_header::place.offset, left_out.of_rows[0]);
    if (!has_places)
        find_places(rows_of, own, came, left_out);
    else
        find_places_again(rows_of, own, came, left_out);
    // Has to come after the places are set and before rows_with_places(), which gives a place to
    // the first row that names it. That would be the copy and not its original.
    leave_places_to_originals(rows_of, own, came, left_out);
    const std::map<int, int> known = rows_with_places(own, came);
    for (const auto& [row, place] : known) {
        const auto& without = left_out.of_rows[static_cast<std::size_t>(row) - 1];
        // Worked out before anything is copied, since the copies below may change the very codes
        // that it compares.
        const bool is_same = is_same_row(rows_of, own.row(place), came.row(row), without);
        keep_local(rows_of, own.row(place), came.row(row));
        if (is_same)
            keep_texts(database::find_archive(rows_of)->fields, own.row(place), came.row(row));
        for (const Field& field : without)  // nobody has typed them; another article has no quantity yet
            if (is_same || (can_be_typed(archive.code) && field.type != item_type::fixed))
                field.copy(own.row(place), came.row(row));
        // The code of the article may be among the fields that were just copied, so its number can
        // only be found now.
        if (!without.empty())
            find_article(archive.code, came.row(row));
    }
    std::vector<std::vector<std::byte>> rows(came.all_rows().begin(), came.all_rows().end());
    // Puts back the rows of others, and those with a moved asset that no row of the file stands
    // for. Each goes before the first row with a higher place: if place 3 is made by others and
    // the file has 1, 2 and 4, it lands before 4. New rows with place 0 never stop the search.
    for (int place = 1; place <= own.rows(); ++place)
        if (is_made_by_another(rows_of, own.row(place))
            || (has_moved_asset(rows_of, own.row(place))
                && std::ranges::count(std::views::values(known), place) == 0)) {
            const auto next
                = std::ranges::find_if(rows, [&](const auto& row) { return place_of(row) > place; });
            rows.insert(next, own.all_rows()[static_cast<std::size_t>(place) - 1]);
        }
    // From here on `came` may have more rows than left_out.of_rows has entries.
    if (std::ssize(rows) > came.rows())
        came.take_rows(rows);
}

bool drop_rows_of_others(const archinfo& archive, Card& card, LeftOut& left_out)
{
    std::vector<std::vector<std::byte>> rows;
    std::vector<std::vector<Field>> without;
    for (std::size_t i = 0; i < card.all_rows().size(); ++i) {
        const bool is_of_others = is_made_by_another(archive.definition->rows, card.all_rows()[i]);
        // Gets an entry for every row that was read, while of_rows below keeps entries only for
        // those that stay.
        left_out.rows_of_others.push_back(is_of_others);
        if (!is_of_others) {
            rows.push_back(card.all_rows()[i]);
            without.push_back(std::move(left_out.of_rows[i]));
        }
    }
    left_out.of_rows = std::move(without);
    const bool has_dropped = std::ssize(rows) < card.rows();
    if (has_dropped)
        card.take_rows(rows);
    // A card that had no rows to begin with isn't meant: some must have been dropped, and none
    // left.
    return archive.code == DBML::code && has_dropped && rows.empty();
}

}
