/*
 * Carries what differs in a sheet's document, order or quote onto the open card by typing it, so
 * that the card's own rules work out the rest. type_changes begins from the stored card and
 * type_copy from a copy of it; both go through type_differences, which types the head and the rows
 * in the order of the forms and then reads the card back into `came`. SheetRows pairs the sheet's
 * rows with the card's by the place that each carries. SheetCells deals with cells that have gone
 * stale: note marks the values that were stored otherwise, and follow finds them again in a later
 * reading.
 */
#include "norvo/exchange/cards/typed_changes.h"

#include "common/quotes.h"
#include "database/archive.h"
#include "database/card_header.h"
#include "database/transaction.h"
#include "norvo/cards/card_import.h"
#include "norvo/cards/lost_digits.h"
#include "norvo/cards/open_card.h"
#include "norvo/exchange/cards/card_marks.h"
#include "norvo/exchange/cards/typing.h"
#include "norvo/orders/order.h"
#include "norvo/sales/document.h"
#include "norvo/sales/quotes/quote.h"
#include "norvo/session/program_options.h"
#include "norvo/session/unattended.h"
#include "records/DBMV.h"
#include "records/DBPN.h"
#include "records/DBRM.h"
#include "records/DBRN.h"

#include <algorithm>
#include <functional>
#include <vector>

namespace norvo {

// ---- Cells that have followed

static const TradeFields* fields_of(Code archive)
{
    // Null for the other archives. type_differences and can_be_typed use the result without a
    // test, so is_open or the test in type_copy must have come first.
    return archive == DBDF::code ? &document_fields
        : archive == DBOR::code  ? &customer_order_fields
        : archive == DBAQ::code  ? &purchase_order_fields
        : archive == DBOF::code  ? &quote_fields
                                 : nullptr;
}

// With an empty `as_it_left` both note and follow return at once.
SheetCells::SheetCells(const archinfo& archive, std::int32_t card, std::string as_it_left)
    : archive(archive)
    , card(card)
    , as_it_left(std::move(as_it_left))
{
}

// By which a row is known; none where the cells of an archive aren't noted. The line of a VAT entry is known
// by its own account.
static Field known_by(Code archive, ConstBytes head)
{
    // The party of a sale is on the debit side, so the line's own account is the credit one; of a
    // purchase it is the other way round.
    if (archive == DBPN::code)
        return RecordView<DBPN::Stored>(head)[DBPN::sale] ? DBRN::credit_account : DBRN::debit_account;
    if (archive == DBMV::code)
        return DBRM::article;
    const TradeFields* const fields = fields_of(archive);
    // The empty field has no length, and by that note and follow know that they have nothing to do
    // here.
    return fields ? Field(fields->row.article) : Field();
}

// A spreadsheet may have taken zeros from a text.
static std::string without_zeros(std::string text)
{
    // "00120" becomes "120". Of "000" nothing is left: the search finds no other character, and
    // min turns its "not found" into the whole length.
    return text.erase(0, std::min(text.find_first_not_of('0'), text.size()));
}

// The mark is of one value in one field of one card, as the sheet was left. A row adds its article
// or account but not its number, so it is still recognised after it has moved; two rows of one
// article with the same value in the same field share a mark.
std::string SheetCells::mark_of(const Field& field, ConstBytes record, const Field& known_by) const
{
    MarkSum sum;
    sum.add(static_cast<std::uint64_t>(card));
    sum.add(std::as_bytes(std::span(as_it_left)));
    if (known_by.length > 0)
        sum.add(known_by.in(record));
    sum.add(static_cast<std::uint64_t>(field.offset));
    const bool is_text = field.type == item_type::text || field.type == item_type::characters;
    // Texts go into the sum without their leading zeros, so "0045" that was noted is found again
    // when the sheet brings "45". Other types are summed byte by byte.
    const std::string text = is_text ? without_zeros(stored::text(field.in(record))) : std::string();
    sum.add(is_text ? std::as_bytes(std::span(text)) : field.in(record));
    return mark_of_sum(sum, Kept::nowhere);
}

// The first offset behind the header that a record begins with: that of a card for the archive
// itself, that of a row for its rows. Fields in front of it are neither noted nor followed.
std::size_t SheetCells::header_of(Code of) const
{
    return of == archive.code
        ? database::card_header::rows.offset + std::size_t {database::card_header::rows.length}
        : database::row_header::place.offset + std::size_t {database::row_header::place.length};
}

// The mark is made of the value that came, not of the stored one, since it is the former that a
// later reading meets again. The first note that fails ends the loop and is what the caller gets.
Result SheetCells::note(Code of, ConstBytes came, ConstBytes stored, const Field& known_by) const
{
    Result noted = 0;
    for (const Field& field : database::find_archive(of)->fields)
        if (noted.ok() && field.offset >= header_of(of) && !is_same(field, came, stored)) {
            const std::string mark = mark_of(field, came, known_by);
            noted = note_marked_card(archive.code, number_of_mark(mark), mark);
        }
    return noted;
}

Result SheetCells::note(Card& came, Card& stored) const
{
    const Field article = known_by(archive.code, came.bytes());
    if (as_it_left.empty() || article.length == 0)
        return 0;
    Result noted = note(archive.code, came.bytes(), stored.bytes(), {});
    // Here rows are compared by their number, up to the end of the shorter card, while follow
    // looks for them by their place.
    for (int row = 1; noted.ok() && row <= std::min(came.rows(), stored.rows()); ++row)
        noted = note(archive.definition->rows, came.row(row), stored.row(row), article);
    return noted;
}

void SheetCells::follow(Code of, ConstBytes own, std::span<std::byte> came, const Field& known_by) const
{
    // Tests and marks are made from this copy of what the sheet said. `came` changes during the
    // loop, and what one field has taken from `own` has no part in the next one's mark.
    const std::vector<std::byte> read(came.begin(), came.end());
    std::int32_t number = 0;
    // A cell is stale if it differs from the card and its value was noted. If the sheet said 10,
    // the card stored 12 and 10 was noted, then 10 becomes 12 at the next reading; 11 has no mark
    // and stays as somebody's change.
    for (const Field& field : database::find_archive(of)->fields)
        if (field.offset >= header_of(of) && !is_same(field, own, read)
            && card_of_mark(archive.code, mark_of(field, read, known_by), number) > 0)
            field.copy(own, came);
}

void SheetCells::follow(Card& own, Card& came) const
{
    const Field article = known_by(archive.code, came.bytes());
    if (as_it_left.empty() || article.length == 0)
        return;
    follow(archive.code, own.bytes(), came.bytes(), {});
    // A row follows the one at its place only while both have the same article. A new row, whose
    // place is 0, and one that was given another article stay as the sheet has them.
    for (int row = 1; row <= came.rows(); ++row)
        if (const int place = place_of(came.row(row));
            place > 0 && place <= own.rows() && is_same(article, own.row(place), came.row(row)))
            follow(archive.definition->rows, own.row(place), came.row(row), article);
}

// ---- Which cards

static bool is_open(Code archive, ConstBytes head)
{
    return archive == DBOF::code ? RecordView<DBOF::Stored>(head)[DBOF::state] == lofs::waiting
                                 : fields_of(archive) && !is_final(archive, head);
}

// Advances and instalments stand in tables of their own.
static bool has_other_payments(Code archive, const OfHead& roles, Card& own, Card& came)
{
    // The lengths of whole blocks: two advances, each with its extra record, and twelve
    // instalments. Were these records 20 and 10 bytes long, the advances would take 60, and a
    // field 59 bytes behind the first would still belong to them, one at 60 not.
    constexpr int advances = 2 * (DBDF::Advance::Stored::length + DBDF::Extra::Stored::length);
    constexpr int instalments = 12 * DBDF::Instalment::Stored::length;
    const auto is_in = [](const Field& field, const Field& first, int length) {
        return first.length > 0 && field.offset >= first.offset && field.offset < first.offset + length;
    };
    return std::ranges::any_of(database::find_archive(archive)->fields, [&](const Field& field) {
        return (is_in(field, roles.first_advance, advances)
                   || is_in(field, roles.first_instalment, instalments))
            && !is_same(field, own.bytes(), came.bytes());
    });
}

static bool can_be_typed(Code archive, Card& own, Card& came)
{
    // is_open has to be asked first: it is false where there are no fields, and the right side
    // reads them.
    return is_open(archive, own.bytes()) && !has_other_payments(archive, fields_of(archive)->head, own, came);
}

// ---- Rows

namespace {
// Types the table of one card. type() has to go in its order: pair the rows, remove those that the
// sheet no longer has, then insert and type from the first row down.
class SheetRows {
public:
    SheetRows(const OfRow& roles, OpenCard& open, Card& own, Card& came)
        : roles(roles)
        , rows_of(open.archive.definition->rows)
        , rows(*open.forms().rows())
        , own(own)
        , came(came)
    {
        for (const CardForms::Part& part : open.forms().parts())
            if (part.rows == &rows && columns.empty())
                columns = fields_of_form(part.definition, rows_of);
        for (int number = 1; number <= own.rows(); ++number)
            as_begun.push_back(&rows[number]);
    }

    // The table's rows as the sheet has them; none where the card doesn't take them so.
    std::vector<Row*> type()
    {
        leave_out_dropped();
        for (int number = 1; number <= came.rows(); ++number) {
            // In a card of two rows the places 1, 2, 2 and 0 give its rows 1 and 2 and then twice
            // none: a place that is repeated, unknown or 0 makes a new row.
            const int place = place_of(came.row(number));
            Row* const row
                = place > 0 && place <= own.rows() ? as_begun[static_cast<std::size_t>(place) - 1] : nullptr;
            taken.push_back(std::ranges::count(taken, row) == 0 ? row : nullptr);  // else it was copied
        }
        // Removed before anything is inserted, because insert counts in the table as it stands
        // then.
        for (Row* const row : as_begun)
            if (std::ranges::count(taken, row) == 0)
                rows.remove(*row);
        for (int number = 1; number <= came.rows(); ++number) {
            Row*& row = taken[static_cast<std::size_t>(number) - 1];
            const bool is_new = !row;
            if (is_new)
                row = &rows.insert(number);
            const ConstBytes typed = came.row(number);
            const bool is_copy = place_of(typed) > 0 && place_of(typed) <= own.rows();
            // A new row without a place is typed as a copy of the one most like it, so that only
            // the differences are left to type. With 0 there is no such row, and it is typed
            // column by column.
            const int place = is_copy ? place_of(typed) : likest_row(rows_of, own, typed);
            if (is_new && place != 0)
                copy_row(*row, own.row(place), typed);
            // An empty list stands for a refusal, and type_differences takes it so. A sheet
            // without any row ends in the same way.
            if (!(place == 0 ? type_new(*row, typed) : type_changed(*row, own.row(place), typed)))
                return {};
        }
        return taken;
    }

private:
    // A copy has no lines about what the original has delivered.
    void leave_out_dropped()
    {
        // Begins with the head alone and takes back the rows that stay: new ones, and those whose
        // original still has a number in the table. A row that start_copy has dropped has number
        // 0.
        Card kept = came;
        kept.remove_rows();
        for (const auto& row : came.all_rows())
            if (const int place = place_of(row); place < 1 || place > own.rows()
                || as_begun[static_cast<std::size_t>(place) - 1]->number() != 0)
                std::ranges::copy(row, kept.add_row().begin());
        if (kept.rows() < came.rows())
            came.take_rows_of(kept);
    }

    // What it says of orders is the other's own.
    void copy_row(Row& row, ConstBytes from, ConstBytes typed)
    {
        // The copy takes the local fields from the sheet's row, except the article's id, which has
        // to go with the article copied from `from`.
        std::vector<std::byte> copy(from.begin(), from.end());
        const database::Archive& known = *database::find_archive(rows_of);
        for (const Field& field : known.local)
            if (field.offset != roles.article_id.offset)
                field.copy(typed, copy);
        row.assign(copy);
        rows.rules.run(row, RowRules::Moment::shown);
        rows.rules.run(row, RowRules::Moment::copied);
    }

    // Another article has brought its own terms and no quantity.
    bool type_changed(Row& row, ConstBytes before, ConstBytes typed)
    {
        // The first column is the article's. If it changes, each quantity is typed again even
        // where the sheet has the same one: 5 before and 5 now must still be typed, since the new
        // article came without it.
        const bool has_other_article = !is_same(columns.front(), before, typed);
        for (const Field& column : columns) {
            const bool is_typed = !is_same(column, before, typed);
            const bool is_quantity = column.type == item_type::fixed;
            if ((is_typed || (has_other_article && is_quantity)) && !type_alone(row, column, typed))
                return false;
        }
        // Done after the columns, so that the sheet's details are the last to be written.
        take_details(row, before, typed);
        return true;
    }

    // They have a window of their own, without rules.
    void take_details(Row& row, ConstBytes before, ConstBytes typed) const
    {
        bool has_others = false;
        for (const Field& detail :
            std::initializer_list<Field> {roles.account, roles.reference, roles.agent, roles.surcharge,
                roles.agreement, roles.fixed_commission, roles.variable_commission, roles.printed_on})
            if (detail.length > 0 && !is_same(detail, before, typed)) {
                detail.copy(typed, row.values.data);
                has_others = true;
            }
        // The details were written straight into the row. Reporting the quantity as typed, though
        // it is the same, lets the row's rules run once with them.
        if (has_others)
            ignore(row.typed(roles.quantity), "it stays as it is");
    }

    bool type_new(Row& row, ConstBytes typed)
    {
        // Columns that already hold the wanted value, perhaps because the article brought it, are
        // passed over. The first one refused ends the row.
        return std::ranges::all_of(columns, [&](const Field& column) {
            return holds_the_same(column, row.value(column.id), column.in(typed))
                || type_alone(row, column, typed);
        });
    }

    // The sheet shows the other rows, too: an article's lines of text are among them. A kit, whose parts
    // would take its place, isn't typed, nor an article about which the card has a window of its own.
    bool type_alone(Row& row, const Field& column, ConstBytes typed)
    {
        const bool is_article = column.id == roles.article.id;
        if (is_article && (is_on(program_option::offers_alternatives) || is_on(program_option::area_rows)))
            return false;
        const int before = rows.count();
        if (!type_into(row, column, typed)
            || (is_article && !holds_the_same(column, row.value(column.id), column.in(typed))))
            return false;
        // If the article in row 2 of 4 brings two lines of text, the count is 6 and row 3 is
        // removed twice. Rows that stood behind it before are left.
        while (rows.count() > before && row.number() < rows.count())
            rows.remove(rows[row.number() + 1]);
        return true;
    }

    const OfRow& roles;
    const Code rows_of;
    Rows& rows;
    Card& own;
    Card& came;
    std::vector<Field> columns;
    std::vector<Row*> as_begun;  // by their places in `own`
    // Number n of the sheet is at n - 1; null until its row is inserted.
    std::vector<Row*> taken;
};
}

// ---- The card

// What is left of the former party's numbers is no other number.
static Card with_zeros(Code archive, Card& own, Card& came)
{
    // A copy is changed, as `came` must stay as it was if the card refuses.
    Card typed = came;
    if (!fields_of(archive)->head.party.is_same(own.bytes(), came.bytes()))
        keep_zeros(database::find_archive(archive)->fields, own.bytes(), typed.bytes(),
            [](const Field&) { return false; });
    return typed;
}

static bool type_head(OpenCard& open, const forms::Form& form, Card& own, Card& typed)
{
    // Compared with `own`, not with what the card holds by now: a field that nobody changed keeps
    // what the rules of an earlier one have put there.
    return std::ranges::all_of(fields_of_form(form, open.archive.code), [&](const Field& field) {
        return is_same(field, own.bytes(), typed.bytes()) || type_into(*open.logic, field, typed.bytes());
    });
}

// `begin`: what a person does before he types the differences.
static bool type_differences(
    const archinfo& archive, Card& own, Card& came, const std::function<bool(OpenCard&)>& begin)
{
    // Both stand before `open`, so the card is destroyed first and the transaction ends after it.
    const Unattended nobody;
    const Transaction undone;  // a price that is typed may go into its customer's class, too
    Card typed = with_zeros(archive.code, own, came);
    OpenCard open(archive);
    if (!open.show(own.number()).ok())
        return false;
    // Made before `begin`, while the card still shows the rows of `own` in their order: start_copy
    // may drop some, and the places in the sheet count them all.
    SheetRows sheet(fields_of(archive.code)->row, open, own, typed);
    if (!begin(open))
        return false;
    std::vector<Row*> rows;
    for (const CardForms::Part& part : open.forms().parts()) {
        if (!part.rows && !type_head(open, part.definition, own, typed))
            return false;
        // Several forms may show the table; its rows are typed at the first of them only.
        if (part.rows == open.forms().rows() && rows.empty()) {
            rows = sheet.type();
            if (rows.empty())
                return false;
        }
    }
    open.settle();
    if (!std::ranges::all_of(rows, &Row::filled))
        return false;  // a person who has made one of them blank has none there
    // The first write to `came` in this function, so each refusal above leaves it alone.
    take_as_saved(open, rows, came);
    return true;
}

bool type_changes(const archinfo& archive, Card& own, Card& came)
{
    return can_be_typed(archive.code, own, came)
        && type_differences(archive, own, came, [](OpenCard&) { return true; });
}

bool type_copy(const archinfo& archive, Card& original, Card& copy)
{
    const TradeFields* const fields = fields_of(archive.code);
    // With the original's number type_head sees no difference there and doesn't type an empty one.
    if (fields && stored::is_blank(fields->head.number, copy.bytes()))  // it gets its own
        fields->head.number.copy(original.bytes(), copy.bytes());
    // Unlike a change, a copy doesn't ask whether the original is still open.
    return fields && !has_other_payments(archive.code, fields->head, original, copy)
        && type_differences(archive, original, copy, [&](OpenCard& open) {
               open.start_copy();
               const bool is_revision
                   = archive.code == DBOF::code && !is_same(DBOF::revision, original.bytes(), copy.bytes());
               // The date is typed here even if it equals the original's, which type_head would
               // pass over while the copy has a day of its own. The number of a quote's revision
               // is typed for the same reason.
               return type_into(*open.logic, fields->head.date, copy.bytes())
                   && (!is_revision || type_into(*open.logic, DBOF::number, copy.bytes()));
           });
}

}
