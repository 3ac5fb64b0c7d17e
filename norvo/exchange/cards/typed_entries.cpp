/*
 * Types an accounting entry from a sheet, changed, copied or new, into the card of entries. For
 * the first two find_lines has to run before: it orders the sheet's rows and gives each line the
 * place of its line in `own`, or 0. EntryCard then reads both sides as journal entries, `before`
 * and `stated`, types what differs into the head, the lines and the instalments, has the card
 * checked and writes the result into `came`. Warnings and the first refusal gather in `said`, and
 * after a refusal `came` is left as it was.
 */
#include "norvo/exchange/cards/typed_entries.h"

#include "common/errors-accounting.h"
#include "common/upkeep.h"
#include "database/archive.h"
#include "database/card_header.h"
#include "norvo/accounting/journal/journal_card.h"
#include "norvo/accounting/reasons.h"
#include "norvo/cards/card_import.h"
#include "norvo/exchange/cards/typing.h"
#include "norvo/session/company_records.h"
#include "norvo/session/unattended.h"
#include "norvo/trade/table_values.h"
#include "rules/due_dates.h"
#include "rules/settings.h"
#include "rules/vat.h"

#include <algorithm>

namespace norvo {

using database::EntryHead;
using EntryRow = RecordView<DBRN::Stored>;
using Line = Record<DBRN::Stored>;  // as the card's table shows it
using rules::Dec;

// Head and rows are copied into the image of a stored card, so the sheet's entry is read by the
// same conversion as one from the ledger.
JournalEntry entry_in(Card& card)
{
    return from_stored(database::StoredEntry(database::CardImage {
        {card.bytes().begin(), card.bytes().end()}, {card.all_rows().begin(), card.all_rows().end()}}));
}

// ---- Which line is which

static bool is_row_of_party(EntryHead head, int row)
{
    return row == 1 && database::has_row_of_party(head);
}

// The rows that the card shows; the ledger has others before and behind them.
static std::vector<int> lines_of(Card& card)
{
    // Row numbers from 1, in their order. With the party in row 1, lines in 2 and 3 and a row of
    // the ledger's own in 4 it gives 2 and 3, which are the first and second row of the card's
    // table.
    std::vector<int> lines;
    for (int row = 1; row <= card.rows(); ++row)
        if (!is_row_of_party(EntryHead(card.bytes()), row) && !EntryRow(card.row(row))[DBRN::no_vat_line])
            lines.push_back(row);
    return lines;
}

static bool names_the_same_accounts(ConstBytes one, ConstBytes other)
{
    return DBRN::debit_account.is_same(one, other) && DBRN::credit_account.is_same(one, other);
}

// The party's row goes first, then the lines, then the ledger's other rows. The party's is known
// by its place, as somebody may have sorted the sheet: places 3, 1, 4, 2, with 4 one of the
// ledger's, become 1, 3, 2, 4. Lines keep the order that the sheet gives them.
static void put_in_order(Card& came)
{
    std::vector<std::vector<std::byte>> rows(came.all_rows().begin(), came.all_rows().end());
    const auto rank = [&](const std::vector<std::byte>& row) {
        return is_row_of_party(EntryHead(came.bytes()), place_of(row)) ? 0
            : EntryRow(row)[DBRN::no_vat_line]                         ? 2
                                                                       : 1;
    };
    if (std::ranges::is_sorted(rows, {}, rank))
        return;
    std::ranges::stable_sort(rows, {}, rank);
    came.take_rows(rows);
}

// Of another kind the ledger has other rows, and of a credit note their signs. Those in the sheet are still
// of the former kind.
static void take_kind_of_reason(Card& own, Card& came)
{
    // What decides which rows the ledger has, and on which side: a row of the party, sale or
    // purchase, credit note or not.
    const auto kind_of = [](EntryHead head) {
        return std::tuple(
            database::has_row_of_party(head), bool {head[DBPN::sale]}, bool {head[DBPN::credit_note]});
    };
    const EntryHead head(came.bytes());
    const bool is_as_here
        = DBPN::reason.is_same(own.bytes(), came.bytes()) && kind_of(head) == kind_of(EntryHead(own.bytes()));
    database::StoredEntry made;
    // The entry is converted on trial, to learn which kind its reason gives it. If that fails or
    // the kind is the one it has, the sheet's rows stay.
    if (is_as_here || head[DBPN::type] == DBPN::general || !to_stored(entry_in(came), made).ok()
        || kind_of(made.head) == kind_of(head))
        return;
    // The converted rows don't know where the sheet's lines came from, so the places are kept here
    // and given back line by line. This counts on no more lines afterwards than before.
    std::vector<int> places;
    for (const int line : lines_of(came))
        places.push_back(place_of(came.row(line)));
    std::vector<std::vector<std::byte>> rows;
    for (const auto& row : made.rows)
        rows.emplace_back(row.bytes().begin(), row.bytes().end());
    came.take_rows(rows);
    // Before lines_of is asked again, since that judges by the head whether row 1 is the party's.
    DBPN::flags.copy(made.head.bytes(), came.bytes());
    for (std::size_t i = 0; const int line : lines_of(came))
        RecordRef<database::RowHeader>(came.row(line)).set(database::row_header::place, places.at(i++));
}

void find_lines(Card& own, Card& came)
{
    // Taken before take_kind_of_reason may change the head, because the sheet's places still count
    // the rows of the former kind. If the sheet has a row of the party and `own` has none, place 3
    // means row 2 there.
    const int rows_before = database::has_row_of_party(EntryHead(came.bytes()));
    put_in_order(came);
    take_kind_of_reason(own, came);
    const std::vector<int> here = lines_of(own);
    const std::vector<int> there = lines_of(came);
    // If both have equally many lines with the same accounts in the same order, they are matched
    // one by one and the places aren't looked at.
    const bool came_before = std::ranges::equal(here, there,
        [&](int one, int other) { return names_the_same_accounts(own.row(one), came.row(other)); });
    std::vector<int> taken;
    for (std::size_t i = 0; i < there.size(); ++i) {
        RecordRef<database::RowHeader> row(came.row(there[i]));
        int place = came_before
            ? here[i]
            : place_of(row.bytes()) - rows_before + database::has_row_of_party(EntryHead(own.bytes()));
        // A place that is no line of `own`, or that an earlier line has taken, becomes 0 and makes
        // a new line: 2 and 2 give 2 and 0.
        if (std::ranges::count(here, place) == 0 || std::ranges::count(taken, place) > 0)
            place = 0;
        taken.push_back(place);
        row.set(database::row_header::place, place);
    }
}

// ---- What the sheet states

// Where he stands in every line, one that was changed tells.
static std::string party_in(Card& came, const std::string& before)
{
    // Gives the first party that differs from the former one, since the lines that nobody touched
    // still name him: of A, B, A with A before it is B. The mark for other rows counts as an
    // emptied cell.
    const EntryHead head(came.bytes());
    if (head[DBPN::type] == DBPN::general)
        return before;
    const auto& account = head[DBPN::sale] ? DBRN::debit_account : DBRN::credit_account;
    // Where the party has a row of his own only that one is read; min covers a card without rows.
    const int rows = database::has_row_of_party(head) ? std::min(1, came.rows()) : came.rows();
    for (int row = 1; row <= rows; ++row)
        if (const EntryRow line(came.row(row)); !line[DBRN::no_vat_line] || is_row_of_party(head, row))
            if (const std::string party = line[account]; party != before)
                return party == database::other_rows ? "" : party;
    return before;
}

// The card of takings has each with its VAT, which stands as it was where somebody has changed the taxable
// amount. With another rate alone the money stays the same.
static void follow_taxable(VatRow& takings, const VatRow& before)
{
    // At a rate of 10, a taxable amount changed from 100 to 200 with its VAT still 10 gets 20. If
    // somebody typed the VAT as well, it stays as typed.
    if (takings.taxable != before.taxable && takings.vat == before.vat)
        takings.vat = rules::vat_on(vat_terms(takings.vat_code).rate, takings.taxable, get_valuta_di_conto());
}

// ---- What somebody has typed there of a new one

static bool is_vat_account(const std::string& account)
{
    return std::ranges::any_of(std::array {TBXF::sales_vat, TBXF::purchases_vat, TBXF::deferred_vat,
                                   TBXF::takings_vat, TBXF::intra_eu_sales_vat, TBXF::intra_eu_purchases_vat},
        [&](const auto& fixed) { return fixed_codes()[fixed] == account; });
}

namespace {

// On the sides of the ledger, which has the party's amount in a row of its own.
struct TypedLine {
    std::string party;
    std::string account;
    Dec amount;
    Dec taxable;
    EntryRow row;

    // The amount is taken from the side of the line's account, opposite the party: the credit of a
    // sale, the debit of a purchase.
    TypedLine(EntryRow row, bool sale)
        : party(row[sale ? DBRN::debit_account : DBRN::credit_account])
        , account(row[sale ? DBRN::credit_account : DBRN::debit_account])
        , amount(row[sale ? DBRN::credit : DBRN::debit])
        , taxable(row[DBRN::taxable])
        , row(row)
    {
    }

    // Neither the party's row nor that of the VAT, which the card makes.
    bool is_vat_line() const
    {
        if (account == database::other_rows)
            return false;
        // A VAT code or a taxable amount makes it a line whatever its account is. Without either,
        // it needs an account that isn't one of those for VAT.
        const bool has_terms = !row.blank(DBRN::vat_code) || taxable.sign() != 0;
        return has_terms || (!account.empty() && !is_vat_account(account));
    }
};

}

static VatRow vat_row_of(const TypedLine& line, int type)
{
    const std::string code = line.row[DBRN::vat_code];
    const std::string description = line.row[DBRN::description];
    // Takings stated by their amount alone have the VAT in it, so the amount can't be used as the
    // taxable one as it is below.
    if (type == DBPN::takings && line.taxable.sign() == 0) {
        VatRow row = takings_row(line.account, line.amount, code);
        row.description = description;
        return row;
    }
    VatRow row {.account = line.account,
        .taxable = line.taxable.sign() != 0 ? line.taxable : line.amount,
        .vat_code = code,
        .vat = line.row[DBRN::vat],
        .taxable_in_currency = line.row[DBRN::taxable_in_currency],
        .description = description};
    // Against an empty row any taxable amount is new and a missing VAT unchanged, so it is worked
    // out: 200 at a rate of 10 gives 20.
    if (type == DBPN::takings && row.vat.sign() == 0)
        follow_taxable(row, {});
    return row;
}

// Whoever types a credit note has its customer on the side where it books him.
static bool has_sale_sides(Card& card, const Reason& reason)
{
    const bool sale = !is_purchase(reason);
    const auto names_party = [&](const auto& account) {
        return std::ranges::any_of(
            card.all_rows(), [&](const auto& row) { return database::is_party(EntryRow(row)[account]); });
    };
    // The sides are turned only if no row names a party where the reason has him and some row does
    // on the other side. A credit note of a sale with its customer in credit is then read with the
    // sides of a purchase.
    const bool is_turned = is_credit_note(reason)
        && !names_party(sale ? DBRN::debit_account : DBRN::credit_account)
        && names_party(sale ? DBRN::credit_account : DBRN::debit_account);
    return sale != is_turned;
}

static JournalEntry typed_entry_in(Card& card)
{
    JournalEntry entry = entry_in(card);
    const int type = entry.head[DBPN::type];
    if (type == DBPN::general)
        return entry;
    // What the conversion made of party and VAT rows is dropped and read again from the rows as
    // they were typed; a general entry has been returned before.
    entry.party.clear();
    entry.vat_rows.clear();
    const Reason reason = find_record(TBCC::by_code(entry.head[DBPN::reason]));
    const bool sale = has_sale_sides(card, reason);
    for (int number = 1; number <= card.rows(); ++number) {
        const TypedLine line(EntryRow(card.row(number)), sale);
        // The first line that names a party decides, and likewise the first open item that isn't
        // blank.
        if (entry.party.empty() && line.party != database::other_rows)
            entry.party = line.party;
        if (entry.open_item.empty())
            entry.open_item = line.row[DBRN::open_item];
        if (line.is_vat_line())
            entry.vat_rows.push_back(vat_row_of(line, type));
    }
    if (type == DBPN::apportioned_takings && entry.head[DBPN::taxable].sign() == 0)
        entry.head.set(DBPN::taxable, taxable_of(entry));        // which its card has there
    // The total decides and then all rows are turned: -100 and 20 become 100 and -20.
    if (is_credit_note(reason) && taxable_of(entry).sign() < 0)  // as the ledger has it
        for (VatRow& row : entry.vat_rows) {
            row.taxable = -row.taxable;
            row.vat = -row.vat;
            row.taxable_in_currency = -row.taxable_in_currency;
        }
    return entry;
}

// ---- The card

namespace {

// Good for one entry and one call of type(), as what was typed and said stays in it.
class EntryCard {
public:
    enum class Does { change, copy, start };

    // `was`: what the sheet has said of the stored `own`, and what differs from it is typed. Of a new entry
    // both are blank.
    EntryCard(Card& own, Card& was, Card& came, Does what)
        : own(own)
        , was(was)
        , came(came)
        , what(what)
        , before(entry_in(was))
        , stated(what == Does::start ? typed_entry_in(came) : entry_in(came))
        , year(what == Does::change ? day_in_books_of(before.head) : day_of(stated.head))
        , open(*getnamedarchinfo(DBPN::code))
    {
        // For a new entry typed_entry_in has found the party already.
        if (what != Does::start)
            stated.party = party_in(came, before.party);
    }

    TypedEntry type();

private:
    // Without one it is of the day that the card proposes.
    static DayNumber day_of(database::EntryHead head)
    {
        return head.blank(DBPN::date) ? rules::proposed_day() : DayNumber {head[DBPN::date]};
    }
    // An entry of April may have been typed into last year's books.
    static DayNumber day_in_books_of(database::EntryHead entry)
    {
        const rules::Settings& company = rules::settings();
        return entry[DBPN::previous_year] ? company.previous_year.end : company.this_year.start;
    }

    Result begin();
    void type_all();
    void type_head();
    void type_form(const forms::Form& form);
    void type_text(const auto& field, const std::string& was, const std::string& wanted);
    void type_value(FieldId field, ConstBytes wanted);
    void type_lines(const forms::Form& form);
    void type_new_lines(const forms::Form& form);
    void type_line(Row& row, const Line& wanted, const Line* was);
    void type_instalments();
    void listen(std::int32_t answer, Code field);
    void check();
    void take();
    void tell_of_kept_cells(Card& made);
    void tell_of_lost_cells(Card& made);

    Card& own;
    Card& was;
    Card& came;
    const Does what;
    const JournalEntry before;
    JournalEntry stated;
    const Unattended nobody;
    // Members are initialised in the order of their declaration: the day comes from `before` or
    // `stated`, which stand above, and the year has to be set before `open` is made.
    const YearAtWork year;
    OpenCard open;
    std::vector<Field> columns;
    bool is_last_turn = false;  // of what was refused
    // Also true once a line was removed. While it is false, a change is neither checked nor read
    // back from the card.
    bool has_typed = false;
    TypedEntry said;
};

}

void EntryCard::listen(std::int32_t answer, Code field)
{
    // Each warning is kept, but of the refusals only the first, since later ones may merely follow
    // from it.
    has_typed = true;
    if (warns(answer))
        said.warnings.push_back({answer, field});
    else if (answer != 0 && said.refusal.code == 0)
        said.refusal = {answer, field};
}

// ---- The head

void EntryCard::type_text(const auto& field, const std::string& was, const std::string& wanted)
{
    // Brought to the field's stored length, because type_value compares bytes with those on the
    // card.
    std::vector<std::byte> text(field.length);
    stored::put_text(text, wanted);
    if (was != wanted)
        type_value(field, text);
}

void EntryCard::type_value(FieldId field, ConstBytes wanted)
{
    // Passed over without a word: a field whose size on the card is another, one that has the
    // value already and one that is locked. tell_of_kept_cells later compares the result with the
    // sheet and warns of it.
    const std::span<std::byte> place = open.logic->value(field);
    if (place.size() != wanted.size() || std::ranges::equal(place, wanted) || !open.logic->allowed(field))
        return;
    const std::vector<std::byte> former(place.begin(), place.end());
    std::ranges::copy(wanted, place.begin());
    const std::int32_t answer = open.field_changed(field);
    // In the first turn a refused value is taken out again and nothing is said, so that the second
    // turn can try it when the other fields are in. In the last turn it stays and its refusal
    // counts.
    if (answer == 0 || warns(answer) || is_last_turn)
        return listen(answer, field);
    std::ranges::copy(former, place.begin());
}

void EntryCard::type_form(const forms::Form& form)
{
    const ConstBytes head = stated.head.bytes();
    for (std::size_t i = 0; i < form.fields.size(); ++i) {
        const Code id = form.items[i].id;
        if (!can_be_reached(form.fields[i]))
            continue;
        // Party, open item and the first line's description are fields of the card but stand in
        // the entry's rows, so they are typed from what was read there and not by the loop over
        // the head's fields.
        if (id == journal::MOCF.id)
            type_text(journal::MOCF, before.party, stated.party);
        if (id == journal::MOAP.id)
            type_text(journal::MOAP, before.open_item, stated.open_item);
        if (id == DBPN::VENH::RNDE.id && !stated.vat_rows.empty())
            type_text(DBPN::VENH::RNDE, before.vat_rows.empty() ? "" : before.vat_rows[0].description,
                stated.vat_rows[0].description);
        for (const Field& field : database::find_archive(DBPN::code)->fields)
            if (field.id == id
                && (!is_same(field, before.head.bytes(), head)
                    || (what == Does::copy && id == DBPN::date.id)))  // which a copy has of its own
                type_value(field, field.in(head));
    }
}

// What a field depends on may stand behind it: who is refused has a second turn.
void EntryCard::type_head()
{
    for (const CardForms::Part& part : open.forms().parts())
        if (!part.rows)
            type_form(part.definition);
}

// ---- Its lines

static std::vector<Line> lines_in(const JournalEntry& entry)
{
    // Line i here has to be row i + 1 of the card's table, as type_lines and type_new_lines find
    // them by that number.
    std::vector<Line> lines;
    for (const GeneralRow& row : entry.rows)
        lines.push_back(stored_row(row));
    for (const VatRow& line : entry.vat_rows)
        lines.push_back(journal::as_on_card(line));
    return lines;
}

void EntryCard::type_line(Row& row, const Line& wanted, const Line* was)
{
    // Without `was` each column is typed that the row doesn't hold yet; with it only those in
    // which the sheet's line differs from it. A refused cell stays in the row and is told at once,
    // there being no second turn for lines.
    for (const Field& column : columns) {
        const std::span<std::byte> place = row.value(column.id);
        const ConstBytes typed = column.in(wanted.bytes());
        // A proposal follows the amount, and what the sheet says doesn't.
        const bool names_item = column.id == DBRN::open_item.id && !stored::is_blank(column, wanted.bytes());
        if ((was && is_same(column, was->bytes(), wanted.bytes())) || place.size() != typed.size()
            || (!names_item && holds_the_same(column, place, typed)))
            continue;
        std::ranges::copy(typed, place.begin());
        listen(row.typed(column.id), column.id);
    }
}

// A new line was copied from that which says most of the same.
void EntryCard::type_lines(const forms::Form& form)
{
    columns = fields_of_form(form, DBRN::code);
    Rows& rows = *open.forms().rows();
    const std::vector<int> here = lines_of(own);
    const std::vector<int> there = lines_of(came);
    const std::vector<Line> former = lines_in(before);
    // For a row that isn't among them this is the size of `here`, and the comparisons with
    // former.size() below take that as a line without a model.
    const auto index_of = [&](int row) {
        return std::ranges::find(here, row) - here.begin();  // that of the end: none
    };
    std::vector<std::size_t> behind;
    std::vector<Row*> shown;
    for (std::size_t i = 0; i < here.size(); ++i)
        shown.push_back(&rows[static_cast<int>(i) + 1]);
    std::vector<Row*> left = shown;
    for (const int row : there) {
        const int place = place_of(came.row(row));
        behind.push_back(static_cast<std::size_t>(
            index_of(place != 0 ? place : likest_row(DBRN::code, own, came.row(row)))));
        // find_lines leaves as places only 0 and lines of `own`, so the index is within `shown`.
        // What remains in `left` the sheet has no longer.
        if (place != 0)
            std::erase(left, shown[behind.back()]);
    }
    // Has to be done before `wanted` is made of the same rows, or the lines would still show the
    // former VAT.
    for (std::size_t i = 0; stated.head[DBPN::type] == DBPN::takings && i < stated.vat_rows.size(); ++i)
        follow_taxable(stated.vat_rows[i], behind[i] < former.size() ? before.vat_rows[behind[i]] : VatRow());
    const std::vector<Line> wanted = lines_in(stated);
    // Removed before any insertion, so that i + 1 is the number at which a new line belongs.
    for (Row* const row : left) {
        rows.remove(*row);
        has_typed = true;
    }
    for (std::size_t i = 0; i < there.size(); ++i) {
        const Line* const copied = behind[i] < former.size() ? &former[behind[i]] : nullptr;
        const bool is_new = place_of(came.row(there[i])) == 0;
        Row& row = is_new ? rows.insert(static_cast<int>(i) + 1) : *shown[behind[i]];
        // The model is typed in full first and then what differs from it, so a copied line with
        // another amount gets the account and the VAT code of its model before that amount.
        if (is_new && copied)
            type_line(row, *copied, nullptr);
        const Line blank;  // an empty cell leaves what the others propose
        type_line(row, wanted[i], copied ? copied : &blank);
    }
}

// The reason may have proposed more accounts than the entry has lines.
void EntryCard::type_new_lines(const forms::Form& form)
{
    columns = fields_of_form(form, DBRN::code);
    Rows& rows = *open.forms().rows();
    const std::vector<Line> wanted = lines_in(stated);
    // With three proposed rows and two lines the third is removed; with one proposed row the
    // second line gets a row of its own below. Only the filled cells are typed, as each line is
    // compared with a blank one.
    while (rows.count() > std::ssize(wanted))
        rows.remove(rows[rows.count()]);
    const Line blank;
    for (int number = 1; const Line& line : wanted) {
        type_line(number <= rows.count() ? rows[number] : rows.add(), line, &blank);
        ++number;
    }
}

// ---- Its instalments

void EntryCard::type_instalments()
{
    // Only the day and the amount in euro count; another difference leaves the table as it is.
    const auto alike = [](const rules::Instalment& one, const rules::Instalment& other) {
        return one.due == other.due && one.amount.euro.compare(other.amount.euro) == 0;
    };
    Rows& table = open.logic->rows_of(journal::SCDT);
    if (std::ranges::equal(before.instalments, stated.instalments, alike) || table.lock_reason() != 0)
        return;
    if (stated.instalments.empty())  // he wants those of its terms
        return listen(open.field_changed(DBPN::terms.id), DBPN::terms.id);
    // Built anew as a whole, each day before its amount, and each is reported to the rules as soon
    // as it is set.
    table.clear();
    for (const rules::Instalment& instalment : stated.instalments) {
        Row& row = table.add();
        row.set(journal::SCDT, instalment.due);
        listen(row.typed(journal::SCDT), journal::SCDT.id);
        row.set(journal::SCIM, instalment.amount);
        listen(row.typed(journal::SCIM), journal::SCIM.id);
    }
}

// ---- The whole

void EntryCard::type_all()
{
    if (open.logic->has(journal::MOCF) && stated.party != before.party
        && stated.head[DBPN::reason] != before.head[DBPN::reason])
        open.logic->clear(journal::MOCF);  // each may suit the other one's former value alone
    // Two turns over the same forms. A field that was taken in the first is passed over in the
    // second, unless the rules of another have changed it since; then it is typed again.
    type_head();
    is_last_turn = true;
    type_head();
    for (const CardForms::Part& part : open.forms().parts())
        if (part.rows && part.rows == open.forms().rows())
            what == Does::start ? type_new_lines(part.definition) : type_lines(part.definition);
    // After head and lines, so that nothing typed there comes later than the instalments of the
    // sheet.
    if (open.forms().part_with(journal::SCDT.id))
        type_instalments();
    open.settle();
}

// The sheet has its shares of the cost centres in lines of their own, and they follow once it is written.
void EntryCard::check()
{
    const std::int32_t answer = open.check([this](std::int32_t warning) {
        // True lets the check go on, so a warning is kept and doesn't stop the entry.
        said.warnings.push_back({warning, open.logic->wrong_field});
        return true;
    });
    if (answer != 0 && answer != refusal::centres_incomplete)
        said.refusal = {answer, open.logic->wrong_field};
}

// What the card works out by itself has its own value.
void EntryCard::tell_of_kept_cells(Card& made)
{
    // Warns if the sheet asked for a change and the card ended with something else: 100 changed to
    // 120 gives a warning if the card has 100 or 110, none if it has 120.
    const auto tell
        = [this](std::span<const Field> fields, ConstBytes was, ConstBytes wanted, ConstBytes is) {
              for (const Field& field : fields)
                  if (!is_same(field, was, wanted) && !is_same(field, is, wanted))
                      said.warnings.push_back({warning::field_is_locked, field.id});
          };
    tell(database::find_archive(DBPN::code)->fields, was.bytes(), came.bytes(), made.bytes());
    static constexpr Field cells[]
        = {DBRN::debit_account, DBRN::credit_account, DBRN::debit, DBRN::credit, DBRN::open_item,
            DBRN::vat_code, DBRN::description, DBRN::taxable, DBRN::vat, DBRN::taxable_in_currency};
    // The row's place finds what the sheet said before, its number what the card has made. New
    // lines, and pairs of which only one is a line of the card, aren't compared.
    for (int row = 1; row <= std::min(came.rows(), made.rows()); ++row)
        if (const int place = place_of(came.row(row)); place > 0 && place <= was.rows()
            && EntryRow(was.row(place))[DBRN::no_vat_line] == EntryRow(came.row(row))[DBRN::no_vat_line])
            tell(cells, was.row(place), came.row(row), made.row(row));
}

// The card works out the rows of a new entry, and each figure that was typed stands in one of them.
void EntryCard::tell_of_lost_cells(Card& made)
{
    // Either side will do, since the card may book on the other one: 50 typed in debit is found if
    // any row has 50 in credit.
    const auto is_in = [](ConstBytes row, const Field& one, const Field& other, ConstBytes typed) {
        return holds_the_same(one, one.in(row), typed) || holds_the_same(other, other.in(row), typed);
    };
    const auto tell = [&](const Field& one, const Field& other) {
        for (const auto& row : came.all_rows())
            if (const ConstBytes typed = one.in(ConstBytes(row)); !stored::is_blank(one, row)
                && std::ranges::none_of(
                    made.all_rows(), [&](const auto& there) { return is_in(there, one, other, typed); }))
                said.warnings.push_back({warning::field_is_locked, one.id});
    };
    for (const auto& [one, other] : {std::pair<Field, Field> {DBRN::debit_account, DBRN::credit_account},
             std::pair<Field, Field> {DBRN::debit, DBRN::credit}}) {
        tell(one, other);
        tell(other, one);
    }
}

void EntryCard::take()
{
    // A change begins from the stored entry, so that it comes back as it is stored if nothing was
    // typed.
    Card made = what == Does::change ? own : came;
    if (has_typed || what != Does::change)
        take_as_saved(open, {}, made);
    if (what == Does::start) {
        if (stored::is_blank(DBPN::protocol, came.bytes()))
            RecordRef<DBPN::Stored>(made.bytes()).set(DBPN::protocol, 0);
        tell_of_lost_cells(made);
    }
    if (what == Does::copy && DBPN::protocol.is_same(own.bytes(), came.bytes()))
        RecordRef<DBPN::Stored>(made.bytes()).set(DBPN::protocol, 0);  // the write gives it its own
    // Places now count the rows of the result, no longer those of `own`.
    for (int row = 1; row <= made.rows(); ++row)
        RecordRef<database::RowHeader>(made.row(row)).set(database::row_header::place, row);
    // Before the copy below, because it still needs what the sheet said in `came`.
    tell_of_kept_cells(made);
    std::ranges::copy(made.bytes(), came.bytes().begin());
    came.take_rows_of(made);
}

Result EntryCard::begin()
{
    if (what == Does::start) {
        open.start_new(stated.head[DBPN::type]);
        return 0;
    }
    const Result shown = open.show(own.number());
    // The copy begins from the card as it is shown, so a failed show ends it here.
    if (shown.ok() && what == Does::copy)
        open.start_copy();
    return shown;
}

TypedEntry EntryCard::type()
{
    if (const Result begun = begin(); !begun.ok())
        return {{begun.code, 0}};
    type_all();
    // A change that typed nothing isn't checked, so an entry that nobody touched isn't refused for
    // what it has long had.
    if ((has_typed || what != Does::change) && said.refusal.code == 0)
        check();
    if (said.refusal.code == 0)
        take();
    return said;
}

TypedEntry type_changed_entry(Card& own, Card& came, Card* left)
{
    // Lines are looked up in `left` by their places in `own`, which works only with as many rows;
    // otherwise the stored entry itself is what the sheet is compared with.
    const bool has_the_same_lines = left && left->rows() == own.rows();
    return EntryCard(own, has_the_same_lines ? *left : own, came, EntryCard::Does::change).type();
}

TypedEntry type_copied_entry(Card& original, Card& came)
{
    return EntryCard(original, original, came, EntryCard::Does::copy).type();
}

TypedEntry type_new_entry(Card& came)
{
    // A blank card is both the stored entry and what the sheet said before, so each filled cell
    // counts as a difference.
    Card blank(*getnamedarchinfo(DBPN::code));
    return EntryCard(blank, blank, came, EntryCard::Does::start).type();
}

}
