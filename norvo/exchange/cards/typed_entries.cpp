#include "norvo/exchange/cards/typed_entries.h"

#include "common/errors-accounting.h"
#include "common/upkeep.h"
#include "database/archive.h"
#include "database/card_header.h"
#include "norvo/accounting/journal/journal_card.h"
#include "norvo/cards/card_import.h"
#include "norvo/exchange/cards/typing.h"
#include "norvo/session/unattended.h"
#include "norvo/trade/table_values.h"
#include "rules/vat.h"

#include <algorithm>

namespace norvo {

using database::EntryHead;
using EntryRow = RecordView<DBRN::Stored>;
using Line = Record<DBRN::Stored>;  // as the card's table shows it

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

static void take_rows(const std::vector<std::vector<std::byte>>& rows, Card& card)
{
    card.remove_rows();
    for (const auto& row : rows)
        std::ranges::copy(row, card.add_row().begin());
}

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
    take_rows(rows, came);
}

// Of another kind the ledger has other rows, and of a credit note their signs. Those in the sheet are still
// of the former kind.
static void take_kind_of_reason(Card& own, Card& came)
{
    const auto kind_of = [](EntryHead head) {
        return std::tuple(
            database::has_row_of_party(head), bool {head[DBPN::sale]}, bool {head[DBPN::credit_note]});
    };
    const EntryHead head(came.bytes());
    const bool is_as_here
        = DBPN::reason.is_same(own.bytes(), came.bytes()) && kind_of(head) == kind_of(EntryHead(own.bytes()));
    database::StoredEntry made;
    if (is_as_here || head[DBPN::type] == DBPN::general || !to_stored(entry_in(came), made).ok()
        || kind_of(made.head) == kind_of(head))
        return;
    std::vector<int> places;
    for (const int line : lines_of(came))
        places.push_back(place_of(came.row(line)));
    std::vector<std::vector<std::byte>> rows;
    for (const auto& row : made.rows)
        rows.emplace_back(row.bytes().begin(), row.bytes().end());
    take_rows(rows, came);
    DBPN::flags.copy(made.head.bytes(), came.bytes());
    for (std::size_t i = 0; const int line : lines_of(came))
        RecordRef<database::RowHeader>(came.row(line)).set(database::row_header::place, places.at(i++));
}

void find_lines(Card& own, Card& came)
{
    const int rows_before = database::has_row_of_party(EntryHead(came.bytes()));
    put_in_order(came);
    take_kind_of_reason(own, came);
    const std::vector<int> here = lines_of(own);
    const std::vector<int> there = lines_of(came);
    const bool came_before = std::ranges::equal(here, there,
        [&](int one, int other) { return names_the_same_accounts(own.row(one), came.row(other)); });
    std::vector<int> taken;
    for (std::size_t i = 0; i < there.size(); ++i) {
        RecordRef<database::RowHeader> row(came.row(there[i]));
        int place = came_before
            ? here[i]
            : place_of(row.bytes()) - rows_before + database::has_row_of_party(EntryHead(own.bytes()));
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
    const EntryHead head(came.bytes());
    if (head[DBPN::type] == DBPN::general)
        return before;
    const auto& account = head[DBPN::sale] ? DBRN::debit_account : DBRN::credit_account;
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
    if (takings.taxable != before.taxable && takings.vat == before.vat)
        takings.vat = rules::vat_on(vat_terms(takings.vat_code).rate, takings.taxable, get_valuta_di_conto());
}

// ---- The card

namespace {

class EntryCard {
public:
    enum class Does { change, copy };

    // `was`: what the sheet has said of the stored `own`, and what differs from it is typed.
    EntryCard(Card& own, Card& was, Card& came, Does what)
        : own(own)
        , was(was)
        , came(came)
        , what(what)
        , before(entry_in(was))
        , stated(entry_in(came))
        , year((what == Does::copy ? stated : before).head[DBPN::date])
        , open(*getnamedarchinfo(DBPN::code))
    {
        stated.party = party_in(came, before.party);
    }

    TypedEntry type();

private:
    void type_all();
    void type_head();
    void type_form(const forms::Form& form);
    void type_text(const auto& field, const std::string& was, const std::string& wanted);
    void type_value(FieldId field, ConstBytes wanted);
    void type_lines(const forms::Form& form);
    void type_line(Row& row, const Line& wanted, const Line* was);
    void type_instalments();
    void listen(std::int32_t answer, Code field);
    void check();
    void take();
    void tell_of_kept_cells(Card& made);

    Card& own;
    Card& was;
    Card& came;
    const Does what;
    const JournalEntry before;
    JournalEntry stated;
    const Unattended nobody;
    const YearAtWork year;
    OpenCard open;
    std::vector<Field> columns;
    bool is_last_turn = false;  // of what was refused
    bool has_typed = false;
    TypedEntry said;
};

}

void EntryCard::listen(std::int32_t answer, Code field)
{
    has_typed = true;
    if (warns(answer))
        said.warnings.push_back({answer, field});
    else if (answer != 0 && said.refusal.code == 0)
        said.refusal = {answer, field};
}

// ---- The head

void EntryCard::type_text(const auto& field, const std::string& was, const std::string& wanted)
{
    std::vector<std::byte> text(field.length);
    stored::put_text(text, wanted);
    if (was != wanted)
        type_value(field, text);
}

void EntryCard::type_value(FieldId field, ConstBytes wanted)
{
    const std::span<std::byte> place = open.logic->value(field);
    if (place.size() != wanted.size() || std::ranges::equal(place, wanted) || !open.logic->allowed(field))
        return;
    const std::vector<std::byte> former(place.begin(), place.end());
    std::ranges::copy(wanted, place.begin());
    const std::int32_t answer = open.field_changed(field);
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
        if (id == journal::MOCF.id)
            type_text(journal::MOCF, before.party, stated.party);
        if (id == journal::MOAP.id)
            type_text(journal::MOAP, before.open_item, stated.open_item);
        if (id == DBPN::VENH::RNDE.id && !before.vat_rows.empty() && !stated.vat_rows.empty())
            type_text(DBPN::VENH::RNDE, before.vat_rows[0].description, stated.vat_rows[0].description);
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

template <class Stated> static std::vector<Line> on_card(const std::vector<Stated>& rows)
{
    std::vector<Line> lines;
    for (const Stated& row : rows)
        lines.push_back(journal::as_on_card(row));
    return lines;
}

static std::vector<Line> lines_in(const JournalEntry& entry)
{
    return entry.head[DBPN::type] == DBPN::general ? on_card(entry.rows) : on_card(entry.vat_rows);
}

void EntryCard::type_line(Row& row, const Line& wanted, const Line* was)
{
    for (const Field& column : columns) {
        const std::span<std::byte> place = row.value(column.id);
        const ConstBytes typed = column.in(wanted.bytes());
        if ((was && is_same(column, was->bytes(), wanted.bytes())) || place.size() != typed.size()
            || holds_the_same(column, place, typed))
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
        if (place != 0)
            std::erase(left, shown[behind.back()]);
    }
    for (std::size_t i = 0; stated.head[DBPN::type] == DBPN::takings && i < stated.vat_rows.size(); ++i)
        follow_taxable(stated.vat_rows[i], behind[i] < former.size() ? before.vat_rows[behind[i]] : VatRow());
    const std::vector<Line> wanted = lines_in(stated);
    for (Row* const row : left) {
        rows.remove(*row);
        has_typed = true;
    }
    for (std::size_t i = 0; i < there.size(); ++i) {
        const Line* const copied = behind[i] < former.size() ? &former[behind[i]] : nullptr;
        const bool is_new = place_of(came.row(there[i])) == 0;
        Row& row = is_new ? rows.insert(static_cast<int>(i) + 1) : *shown[behind[i]];
        if (is_new && copied)
            type_line(row, *copied, nullptr);
        const Line blank;  // an empty cell leaves what the others propose
        type_line(row, wanted[i], copied ? copied : &blank);
    }
}

// ---- Its instalments

void EntryCard::type_instalments()
{
    const auto alike = [](const rules::Instalment& one, const rules::Instalment& other) {
        return one.due == other.due && one.amount.euro.compare(other.amount.euro) == 0;
    };
    Rows& table = open.logic->rows_of(journal::SCDT);
    if (std::ranges::equal(before.instalments, stated.instalments, alike)
        || !open.logic->allowed(journal::SCDT))
        return;
    if (stated.instalments.empty())  // he wants those of its terms
        return listen(open.field_changed(DBPN::terms.id), DBPN::terms.id);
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
    type_head();
    is_last_turn = true;
    type_head();
    for (const CardForms::Part& part : open.forms().parts())
        if (part.rows && part.rows == open.forms().rows())
            type_lines(part.definition);
    if (open.forms().part_with(journal::SCDT.id))
        type_instalments();
    open.settle();
}

// The sheet has its shares of the cost centres in lines of their own, and they follow once it is written.
void EntryCard::check()
{
    const std::int32_t answer = open.check([this](std::int32_t warning) {
        said.warnings.push_back({warning, open.logic->wrong_field});
        return true;
    });
    if (answer != 0 && answer != refusal::centres_incomplete)
        said.refusal = {answer, open.logic->wrong_field};
}

// What the card works out by itself has its own value.
void EntryCard::tell_of_kept_cells(Card& made)
{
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
    for (int row = 1; row <= std::min(came.rows(), made.rows()); ++row)
        if (const int place = place_of(came.row(row)); place > 0 && place <= was.rows())
            tell(cells, was.row(place), came.row(row), made.row(row));
}

void EntryCard::take()
{
    Card made = what == Does::change ? own : came;
    if (has_typed || what == Does::copy)
        take_as_saved(open, {}, made);
    if (what == Does::copy && DBPN::protocol.is_same(own.bytes(), came.bytes()))
        RecordRef<DBPN::Stored>(made.bytes()).set(DBPN::protocol, 0);  // the write gives it its own
    for (int row = 1; row <= made.rows(); ++row)
        RecordRef<database::RowHeader>(made.row(row)).set(database::row_header::place, row);
    tell_of_kept_cells(made);
    std::ranges::copy(made.bytes(), came.bytes().begin());
    came.take_rows_of(made);
}

TypedEntry EntryCard::type()
{
    if (const Result shown = open.show(own.number()); !shown.ok())
        return {{shown.code, 0}};
    if (what == Does::copy)
        open.start_copy();
    type_all();
    if ((has_typed || what == Does::copy) && said.refusal.code == 0)
        check();
    if (said.refusal.code == 0)
        take();
    return said;
}

TypedEntry type_changed_entry(Card& own, Card& came, Card* left)
{
    const bool has_the_same_lines = left && left->rows() == own.rows();
    return EntryCard(own, has_the_same_lines ? *left : own, came, EntryCard::Does::change).type();
}

TypedEntry type_copied_entry(Card& original, Card& came)
{
    return EntryCard(original, original, came, EntryCard::Does::copy).type();
}

}
