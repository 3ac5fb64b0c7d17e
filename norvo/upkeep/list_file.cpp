/*
 * Finds out from a text file how its lines are to be understood before they go into an archive:
 * its separator and titles, whose items, codes and prices it lists, how its numbers are written,
 * and which lines belong to one document. read_names goes first and settles separator, fields,
 * type and heading; learn relies on these and reads the cells for the rest. Both look through the
 * list with separate readers, in each_cell and each_record, so that the place reached in `file`
 * stays as it is. What they find is kept in members, from which party_by_reason, field_of and
 * others answer. Where a doubt is left and a person imports, the person is asked, and leaving the
 * question makes read_names return cancelled or learn return false.
 */
#include "norvo/upkeep/list_file.h"
#include "norvo/exchange/plain_text.h"

#include "common/arrivals.h"
#include "common/spreadsheets.h"
#include "common/upkeep.h"
#include "database/archive.h"
#include "kt4/base/text.h"
#include "kt4/base/typed_amount.h"
#include "kt4/files/delimited.h"
#include "kt4/files/record_values.h"
#include "norvo/cards/lost_digits.h"
#include "norvo/cards/rewritten_cells.h"
#include "norvo/exchange/cards/column_names.h"
#include "norvo/exchange/cards/known_cards.h"
#include "norvo/session/alerts.h"
#include "norvo/session/columns.h"
#include "norvo/upkeep/amounts.h"
#include "norvo/upkeep/bill_text.h"
#include "norvo/upkeep/list_line.h"
#include "norvo/upkeep/opening_stock_text.h"
#include "records/DBCF.h"
#include "records/DBEF.h"
#include "records/DBLP.h"
#include "records/DBMG.h"
#include "records/DBMV.h"
#include "records/DBPA.h"
#include "records/DBRM.h"
#include "records/DBSK.h"

#include <algorithm>
#include <array>
#include <filesystem>
#include <map>
#include <ranges>
#include <utility>

namespace norvo {

ListFile::ListFile(const TextImport& wish, const FileSpec& path)
    : fields(wish.fields)
    , wish(wish)
    , path(path)
{
}

// Needs what read_names has left in `type`, `fields` and `has_titles`. False means that a person
// was asked something and didn't want to go on.
bool ListFile::learn()
{
    // A line is whole once it has a cell for each field: five fields need four separators. It
    // looks at `type` and `fields` when it is called, not as they are now, and the readers in
    // each_cell and each_record take it over from here.
    file.is_whole = [this](std::string_view line) {
        return std::ranges::count(line, type.separator) + 1 >= std::ssize(fields);
    };
    // The fields are settled by now; an entry made before the last change of `type` would belong
    // to another column.
    find_fields();
    if (has_cards())
        learn_columns();
    else
        learn_whose_codes();
    // Has to come before goes_on_rounding and has_unclear_numbers, which count on the decimal sign
    // learnt here.
    learn_numbers();
    // Where a title or the file's name has told the letter, the codes needn't be looked at.
    if (wish.archive->code == DBCF::code && letter == 0 && has_column(fields, DBCF::CFCD.id))
        each_record([this](ConstBytes party) {
            // "ROSSI" shows that codes are made of names; "C12" and "12" don't, nor does "FERRI",
            // whose F might be the letter of a supplier.
            const std::string code = utf8_to_capitals(RecordView<DBCF::Stored>(party)[DBCF::CFCD]);
            has_codes_of_names |= !code.empty() && code[0] != 'C' && code[0] != 'F' && !is_digit(code[0]);
        });
    if (wish.archive->code == DBPA::code && !learn_documents())
        return false;
    // The question about rounding comes last and only to a person who stores: an import by the
    // clock has nobody to answer, and a deletion writes no amounts.
    return wish.by != ImportedBy::person || wish.does != TextImport::Does::store || goes_on_rounding();
}

bool ListFile::has_cards() const
{
    return wish.archive->code != DBLP::code && !has_stock();
}

bool ListFile::has_stock() const
{
    return wish.archive->code == opening_stock().code;
}

bool ListFile::deletes_cards() const
{
    return wish.does == TextImport::Does::remove;
}

// Whether a line that comes in twice finds its earlier record. Apart from the two archives named
// first, this takes a column with the key field and a first key that doesn't repeat; DBEF must
// also look like an exported archive. is_exported comes from learn_columns, so the answer holds
// after learn.
bool ListFile::is_known_again() const
{
    const Code archive = wish.archive->code;
    return archive == DBLP::code || archive == DBPA::code
        || (has_column(fields, key_field(*wish.archive).id) && (archive != DBEF::code || is_exported)
            && !database::key_of(*database::find_archive(archive), 1).repeats);
}

// Titles that nobody knows would become a card, and all columns go by the archive's own order. Who has
// chosen that order knows it.
bool ListFile::agrees_without_names(std::string_view line) const
{
    const auto same
        = [](const IndexColumn& one, const IndexColumn& other) { return one.item.id == other.item.id; };
    // Only the ids are compared. A single column can't be in a wrong order, and fields that differ
    // from the archive's own order were chosen by somebody.
    if (fields.size() < 2 || !std::ranges::equal(fields, all_text_fields(*wish.archive), same))
        return true;
    constexpr std::size_t told = 3;
    std::string columns;
    for (const IndexColumn& field : fields | std::views::take(told))
        add_to_list(columns, field.title);
    std::string cells;
    // next_field takes the cell off the front of `line`, which is what ends the loop. Empty cells
    // are left out of the example.
    while (!line.empty())
        if (const std::string cell = next_field(line, type.separator); !trim(cell).empty())
            add_to_list(cells, trim(cell));
    // Cut outside UTF-8, because a cut at a byte of UTF-8 could go through the middle of a letter
    // such as "à".
    constexpr std::size_t longest = 100;
    const std::string letters = from_utf8(cells);
    if (letters.size() > longest)
        cells = to_utf8(letters.substr(0, longest)) + "…";
    return agreed(MGetString(text_id::XQNT, {cells, columns + "…"}), "&Importa così");
}

// So a column is called in the logs that has it beside its items.
static constexpr std::string_view account_balance = "Saldo del conto";

// Without what is left the whole invoice would be owed again.
static bool names_paid_amount(std::string_view title)
{
    // The end of the title decides: "Importo pagato" is such a column, "Pagato il" isn't.
    const std::string name = plain_title(title);
    return name.ends_with("PAGATO") || name.ends_with("INCASSATO") || name.ends_with("SALDATO");
}

// Expects `file` to be open at its beginning and leaves it before the first card. Returns 0 or
// what the file gave, a refusal if separator or price list can't be told, and cancelled if the
// person leaves a question.
Result ListFile::read_names()
{
    // Made with the usual separator just to get at the first line; the real one is known after
    // looking into it.
    type = create_iemspec(fields);
    Result found = file.next(type);
    const bool names_separator = found.ok() && file.record().starts_with("sep=");  // to one spreadsheet
    if (names_separator)
        found = file.next(type);
    if (!found.ok())
        return found;
    std::string line = to_utf8(file.record());
    const auto has = [&](char separator) { return line.find(separator) != line.npos; };
    // A tab wins over a semicolon, which often stands within a text. With neither of them the tab
    // stays, and a list of one column needs no separator.
    char separator = !has('\t') && has(';') ? ';' : '\t';
    auto named = named_fields(*wish.archive, line, separator);
    // Commas are tried last, as they are also found in amounts and names. They are taken if they
    // give known titles, even where the line was already named without its separator being in it.
    if ((!named || !has(separator)) && has(',')) {  // the id of the first title names them all
        if (auto with_commas = named_fields(*wish.archive, line, ',')) {
            named = std::move(with_commas);
            separator = ',';
        } else if (!named && !has(separator) && fields.size() > 1) {
            return refusal::separator_unknown;
        }
    }
    type = create_iemspec(fields, separator);
    // Set before the steps below, since each_record skips the line of titles by it.
    has_titles = named.has_value();
    has_ids = line.find(before_title) != line.npos;
    if (named) {
        fields = std::move(*named);
        // find_sides may rename a column in `line` as well, and `heading` is made from `line`
        // further down, so both stay alike.
        if (wish.archive->code == DBPA::code) {
            leave_own_number(line, separator);
            find_sides(line, separator);
        }
        if (wish.archive->code == DBMG::code && !has_ids && !learn_whose_prices(line, separator))
            return database::code::cancelled;
        // Sets `letter`, which learn_what_lines_are hands on with its question; find_kinds must
        // come before that one too, for `kinds`.
        learn_from_titles(line, separator);
        if (wish.archive->code == DBCF::code)
            find_kinds();
        if (wish.archive->code == DBCF::code && !has_ids && !learn_what_lines_are())
            return database::code::cancelled;
        // The steps above may have given columns another field or none, so `type` is built again
        // from what they left.
        type = create_iemspec(fields, separator);
        find_unknown();
        // A price needs its list. To delete a line the list is enough, without the price.
        if (wish.archive->code == DBLP::code
            && !(has_column(fields, DBLP::price_list.id)
                && (deletes_cards() || has_column(fields, DBLP::price.id))))
            return refusal::price_list_missing;
        // A list of names without codes gets a column for them in front: "Nome;Telefono" becomes
        // "Codice;Nome;Telefono". From then on `heading` has one column more than `fields`, which
        // for_spreadsheets makes up for.
        lacks_code = wish.archive->code == DBCF::code && !has_column(fields, DBCF::CFCD.id);
        heading = lacks_code ? "Codice" + std::string(1, separator) + line : line;
        file.finish();
    } else if (wish.by == ImportedBy::person && !agrees_without_names(line)) {
        return database::code::cancelled;
    } else {
        heading = names_line(*wish.archive, fields, separator);
        // Opening again goes back to the beginning, as the first line was read in search of
        // titles. A "sep=" line is there again too and is passed over once more.
        found = file.open(path);  // that line is a card
        if (found.ok() && names_separator)
            found = file.next(type);
        file.finish();
        return found;
    }
    return 0;
}

// Gathers the titles to be told to the person as not understood, with a hint where another column
// would do. Columns that merely repeat what is known otherwise are left out.
void ListFile::find_unknown()
{
    const archinfo& archive = *wish.archive;
    const bool has_balance = has_column(fields, DBPA::balance.id);
    for (int column = 0; const IndexColumn& field : fields) {
        const std::string& title = field.title;
        // The counting stands first in the condition so that it happens for skipped columns too.
        // `kinds` counts from 1, and 0 stands for no such column.
        if (++column == kinds || title.empty() || !steps_of(field).empty())
            continue;
        // What was paid is needless beside a balance. Without one it can't be made out what is
        // left, so the person is told to write that.
        const bool is_paid = archive.code == DBPA::code && names_paid_amount(title);
        const bool is_side = archive.code == DBPA::code
            && (plain_title(title) == debit_title || plain_title(title) == credit_title);
        const bool is_state = names_state_of_bill(archive, title);
        // says_other_states reads the list, and is reached only for a column that names a bill's
        // state.
        const bool is_needless = repeats_code(archive, title) || (is_state && !says_other_states())
            || (has_column(fields, DBMV::party.id) && repeats_party(archive, title))
            || names_unit_of_price(archive, title) || (is_paid && has_balance)
            || (archive.code == DBLP::code && names_price_with_vat(title))
            || names_side_of_item(archive, title) || title == account_balance;
        // The hints are tried in this order, so a title gets the first that fits and otherwise the
        // general text.
        if (!is_needless)
            unknown.push_back(is_paid ? title + " (scrivi quanto resta, nella colonna «Saldo»)"
                    : is_side
                    ? title + " (scrivi quanto resta nella colonna «Saldo», col meno ciò che toglie)"
                    : is_state ? title + " (Norvo capisce solo Presentato e Da presentare)"
                               : unknown_column(archive, title));
    }
}

// Writes a line so that a spreadsheet keeps its texts as they are. Cells that need no change are
// copied as they stood, quotes included, and the others are written anew with as_field.
std::string ListFile::for_spreadsheets(std::string_view line) const
{
    if (const std::size_t end = line.find('\r'); end != line.npos)  // a document's other lines follow
        return for_spreadsheets(line.substr(0, end)) + '\r' + for_spreadsheets(line.substr(end + 1));
    std::string kept;
    for (std::size_t column = 0; !line.empty(); ++column) {
        const std::string_view rest = line;
        const std::string text = next_field(line, type.separator);
        const std::string_view cell = rest.substr(0, rest.size() - line.size());
        // With a code column in front, column 0 would be field -1; being unsigned it becomes the
        // greatest number, fails the test against fields.size(), and the cell is left alone.
        // Column 1 is then field 0.
        const std::size_t field = column - lacks_code;  // whose column they have first
        const bool is_text = field < fields.size() && fields[field].item.type == item_type::text;
        const bool is_letter_c = names_documents && field < fields.size()
            && fields[field].item.id == DBPA::reason.id && to_capitals(trim(text)) == "C";
        const std::string whole = is_letter_c ? letter_c_alone() : is_text ? kept_as_text(text) : text;
        // `cell` includes its separator, except at the end of the line. It is put back just where
        // it was, so the number of columns stays the same.
        if (whole != text)
            kept.append(as_field(whole, type.separator))
                .append(cell.ends_with(type.separator) ? 1 : 0, type.separator);
        else
            kept += cell;
    }
    return kept;
}

// It is given here; another program's would be that of another item, or the document's.
void ListFile::leave_own_number(std::string_view titles, char separator)
{
    // The column becomes the document's number if the list has ids nowhere and no other column for
    // it. Otherwise it keeps its title and loses its field, so nothing is stored from it.
    const TextFields all = all_text_fields(*wish.archive);
    const auto document = find_column(all, DBPA::document.id);
    const bool is_documents = !has_ids && !has_column(fields, DBPA::document.id);
    for (IndexColumn& field : fields) {
        // Taken for each field, also those that stay, or the titles would fall out of step with
        // `fields`.
        const std::string title = next_field(titles, separator);
        if (field.item.id == DBPA::number.id)
            field = is_documents ? *document : IndexColumn {.title = std::string(trim(title))};
    }
}

// Of an account from line to line. What is left of an item is never more than the item.
bool ListFile::has_running_balance() const
{
    // Items of 100 and 50 with balances 100 and 150: the second step is 50, the item's own amount,
    // and 150 is more than 50, so it runs on. With 40 left of the 100, neither the step nor what
    // is left is 100, and `goes_on` is lost. If everything is still owed in full, `goes_on` holds
    // but `is_more` doesn't.
    std::string party;
    rules::LireEuro so_far;
    bool is_more = false;
    bool goes_on = true;
    each_record([&](ConstBytes line) {
        const RecordView<DBPA::Stored> item(line);
        const rules::LireEuro balance = item[DBPA::balance], total = item[DBPA::total],
                              due = item[DBPA::instalments.front()][DBPA::Instalment::amount];
        // A line without a total is measured by its first instalment. Signs are dropped, as a
        // payment lowers the balance by its amount.
        const rules::Dec amount = (is_zero(total) ? due : total).euro.absolute();
        if (std::exchange(party, item[DBPA::party]) != item[DBPA::party])
            so_far = {};
        // `so_far` is replaced before the return below, so that a line with just an opening
        // balance still counts for the step after it.
        const rules::LireEuro step = rules::sum(balance, -std::exchange(so_far, balance));
        if (amount.sign() == 0)
            return;  // what the account begins with, or a total
        const rules::Dec left = balance.euro.absolute();
        goes_on &= step.euro.absolute() == amount || left == amount;  // another one's account, called alike
        is_more |= left.compare(amount) > 0;
    });
    return goes_on && is_more;
}

static void rename_column(std::string& titles, char separator, std::ptrdiff_t column, std::string_view name)
{
    // `column` counts from 0 and goes down with each title until it meets its own; a number
    // outside the line renames nothing. The other titles are written again with as_field too.
    const std::string before = std::exchange(titles, {});
    for (std::string_view rest = before; !rest.empty(); --column) {
        const std::string title = next_field(rest, separator);
        titles += as_field(column == 0 ? name : title, separator);
        if (!rest.empty())
            titles += separator;
    }
}

// An account's statement has its amounts in two columns, or says beside them on which side they stand, and
// its "Saldo" is no item's.
void ListFile::find_sides(std::string& titles, char separator)
{
    // These point into `fields`, which therefore mustn't grow or be replaced before the end of
    // this method.
    std::vector<IndexColumn*> sides;
    IndexColumn* balance = nullptr;
    std::string_view rest = titles;
    for (IndexColumn& field : fields) {
        const std::string title = plain_title(next_field(rest, separator));
        if (title == debit_title || title == credit_title)
            sides.push_back(&field);
        else if (title.starts_with("SALDO"))
            balance = &field;
        else if (field.item.id == DBPA::balance.id)
            return;  // it says what is left
    }
    // has_running_balance reads the records by `type`, which still has the fields from before the
    // titles were known.
    type = create_iemspec(fields, separator);
    // Two columns with the same title are not two sides.
    has_sides = sides.size() == 2 && plain_title(sides[0]->title) != plain_title(sides[1]->title);
    // Without its field the column isn't stored. Its new name is one that find_unknown passes
    // over, and the line of titles gets it too.
    if (balance && (has_sides || has_running_balance())) {
        *balance = {.title = std::string(account_balance)};
        rename_column(titles, separator, balance - fields.data(), account_balance);
    }
    if (!has_sides)
        return;
    const TextFields all = all_text_fields(*wish.archive);
    const auto amount = find_column(all, DBPA::balance.id);
    // Both columns go to the same field, the balance. Their titles are put back, being all that
    // still tells the one side from the other.
    for (IndexColumn* const field : sides) {
        std::string title = field->title;
        *field = *amount;
        field->title = std::move(title);
    }
}

// False: the person leaves the list.
bool ListFile::learn_whose_prices(std::string& titles, char separator)
{
    // Nobody can be asked in an import by the clock, and to delete cards it doesn't matter whose
    // prices these are.
    if (wish.by != ImportedBy::person || deletes_cards())
        return true;
    type = create_iemspec(fields, separator);
    const ListedPrices seem = whose_prices(
        fields, titles, separator, path, [this](const auto& visit) { each_record(visit); }, articles,
        supplier);
    // What the cells seem to say is a proposal; the answer decides. If the person leaves, the
    // fields are changed as well, but read_names stops there.
    const ListedPrices whose = ask_whose_prices(seem, fields, supplier);
    is_of_supplier = whose == ListedPrices::of_supplier;
    if (is_of_supplier)
        take_as_suppliers(fields, titles, separator);
    else
        take_as_ours(fields);
    return whose != ListedPrices::left;
}

// "Clienti" gives C and "Cod. fornitore" F. "Clienti e fornitori" names both and gives 0, like a
// title that names neither.
char ListFile::letter_in(std::string_view title)
{
    const std::string name = to_capitals(title);
    const bool has_customers = name.find("CLIENT") != name.npos;
    const bool has_suppliers = name.find("FORNITOR") != name.npos;
    return has_customers == has_suppliers ? 0 : has_customers ? 'C' : 'F';
}

// "c" and "Cliente" give C. Something else, such as "M", gives 0, which find_kinds keeps among
// what it found, so that the column isn't taken for one of kinds.
char ListFile::kind_in(std::string_view cell)
{
    const std::string kind = to_capitals(trim(cell));
    return kind == "C" || kind == "F" ? kind[0] : letter_in(kind);
}

// Both have to be there: F alone may be a woman, or a natural person.
void ListFile::find_kinds()
{
    static constexpr auto may_say_kind = [](const IndexColumn& field) {
        const std::string title = plain_title(field.title);
        return steps_of(field).empty() && (title.starts_with("TIPO") || title == "C/F");
    };
    type = create_iemspec(fields, type.separator);
    // Keyed by the place in `fields`, from which the column's number is worked out below.
    std::map<const IndexColumn*, std::set<char>> found;
    each_cell(may_say_kind, [&](const IndexColumn& field, std::string_view text, const RecordText&) {
        // each_cell brings the line of titles too; a cell that is just the title says nothing.
        if (!trim(text).empty() && to_utf8(trim(text)) != field.title)
            found[&field].insert(kind_in(text));
    });
    // The set must hold C and F and nothing else: one cell with another word is enough to rule the
    // column out. Counted from 1, so that 0 can mean none.
    for (const auto& [field, said] : found)
        if (said == std::set {'C', 'F'})
            kinds = static_cast<int>(field - fields.data()) + 1;
}

// Than whether the bank has a bill already.
bool ListFile::says_other_states() const
{
    bool says_others = false;
    each_cell(
        [](const IndexColumn& field) {
            return names_state_of_bill(*getnamedarchinfo(DBEF::code), field.title);
        },
        [&](const IndexColumn& field, std::string_view text, const RecordText&) {
            // The title itself is no state and comes by as a cell, so it is left out.
            says_others |= state_of_bill(text) == ListedState::unknown && to_utf8(trim(text)) != field.title;
        });
    return says_others;
}

// False: the person leaves the list.
bool ListFile::learn_what_lines_are()
{
    const bool has_customers_and_suppliers = kinds != 0;  // who may have the same numbers
    if (wish.by != ImportedBy::person || deletes_cards() || has_customers_and_suppliers)
        return true;
    // Collected by the line's number, as the cells of a line come one by one. Where a list has
    // both code columns, the later one is kept, even if its cell is empty.
    std::map<int, ListedParty> lines;
    static const std::map<Code, std::string ListedParty::*> told {{DBCF::CFCD.id, &ListedParty::code},
        {DBCF::CFCA.id, &ListedParty::code}, {DBCF::CFDE.id, &ListedParty::name},
        {DBCF::CFCM.id, &ListedParty::surname}, {DBCF::CFNM.id, &ListedParty::first_name},
        {DBCF::CFin.id, &ListedParty::address}, {DBCF::CFlo.id, &ListedParty::town}};
    each_cell([](const IndexColumn& field) { return told.contains(field.item.id); },
        [&](const IndexColumn& field, std::string_view text, const RecordText& all) {
            lines[all.number()].*told.at(field.item.id) = text;
        },
        lines_that_tell);
    lines_are = ask_what_lines_are(lines, fields, letter);
    // Sites and contacts belong to a party and need other fields than parties do; read_names
    // builds `type` again afterwards.
    if (lines_are == PartyLines::sites || lines_are == PartyLines::contacts)
        take_as(lines_are, fields);
    return lines_are != PartyLines::left;
}

void ListFile::learn_from_titles(std::string_view titles, char separator)
{
    // The file's name is a first guess, such as "Fornitori.csv" for F. A title that names a side
    // overrules it below, and of several such titles the last one counts.
    if (wish.archive->code == DBCF::code || wish.archive->code == DBPA::code)
        letter = letter_in(std::filesystem::path(path).stem().string());
    for (const IndexColumn& field : fields) {
        const std::string title = next_field(titles, separator);
        const char named = letter_in(title);
        const Code id = field.item.id;
        names_documents |= id == DBPA::reason.id && plain_title(title).starts_with("TIPO");
        has_prices_with_vat |= id == DBLP::price.id && names_price_with_vat(title);
        if (named != 0 && (id == DBCF::CFDE.id || id == DBCF::CFCD.id || id == DBPA::party.id))
            letter = named;
        // Kept apart from `letter`, as it tells about the party named in a line and not about the
        // list's own cards.
        if (id == DBMV::party.id)
            holders_letter = named;
    }
}

// An exported archive has nearly all of them.
void ListFile::learn_columns()
{
    // The archive's local fields are counted apart: they don't make a list an exported one, but
    // has_all_figures wants them complete.
    const auto local = database::find_archive(wish.archive->code)->local;
    int all = 0;
    int named = 0;
    has_all_figures = true;
    for (const IndexColumn& field : all_text_fields(*wish.archive)) {
        const bool is_here = has_column(fields, field.item.id);
        if (std::ranges::count(local, field.item.id, &Field::id) > 0) {
            has_all_figures &= is_here;
        } else {
            ++all;
            named += is_here;
        }
    }
    // More than half of the other fields: of 20 it takes 11, and 10 are not enough.
    is_exported = 2 * named > all;
}

// Asks `goes_on` at line numbers that 100 divides, and without such a function reading simply
// continues. To each_cell and each_record a no looks like the end of the list.
bool ListFile::goes_on_from(const RecordText& all) const
{
    constexpr int lines_of_a_turn = 100;
    return !goes_on || all.number() % lines_of_a_turn != 0 || goes_on(all.position());
}

// Before anything is taken: `visit` gets each cell in a column that `concerns` it, of so many lines.
template <class Visit>
void ListFile::each_cell(bool (*concerns)(const IndexColumn&), const Visit& visit, int lines) const
{
    // Begins at the file's first line, so the visitors get titles as cells too and have to tell
    // them apart. `concerns` is a plain function pointer, and a lambda given for it can't capture
    // anything.
    RecordText all;
    if (std::ranges::none_of(fields, concerns) || !all.open(path).ok())
        return;  // nothing to learn, or as the import will find out
    all.is_whole = file.is_whole;
    IEMField cell;
    for (; lines > 0 && goes_on_from(all) && all.next(type).ok(); --lines)
        for (const IndexColumn& field : fields) {
            // A short line ends here; its missing columns are not visited, not even as empty ones.
            if (!all.next_field(cell))
                break;
            // `cell` is filled again for the next column, so a visitor has to copy the text it
            // wants to keep.
            if (concerns(field))
                visit(field, cell.text, all);
        }
}

std::vector<std::byte> ListFile::blank_record() const
{
    std::vector<std::byte> record(static_cast<std::size_t>(wish.archive->record_length));
    ZeroKt2Image({wish.archive->layout, record});
    return record;
}

void ListFile::each_record(const std::function<void(std::span<const std::byte>)>& visit) const
{
    RecordText all;
    if (!all.open(path).ok())
        return;
    all.is_whole = file.is_whole;
    // Passes over the titles and a "sep=" line before them: after such a line the loop goes round
    // once more.
    for (bool is_title = has_titles; is_title && all.next(type).ok();)
        is_title = all.record().starts_with("sep=");
    all.finish();
    std::vector<std::byte> record = blank_record();
    const Kt2Image image {wish.archive->layout, record};
    // For DBMG, texts written with hyphens are stored without them. 1 tells that the value has
    // been put into the record here, 0 leaves the cell to the usual way, also where there was
    // nothing to take out.
    const auto take_code = [&](std::int32_t, const IEMColumn* column, const IEMField* cell) {
        const Field* const field = cell && wish.archive->code == DBMG::code ? stored_in(*column) : nullptr;
        const std::string code = field && field->type == item_type::text ? without_hyphens(cell->text) : "";
        if (code.empty() || code == cell->text)
            return 0;
        stored::put_characters(field->in(std::span(record)), code);
        return 1;
    };
    // The record is made blank after each visit, or a cell missing in one line would show the
    // value of the line before. The bytes are copied into the same buffer because `image` refers
    // to it, so a visitor mustn't keep the span.
    for (const auto blank = record; goes_on_from(all) && IEMCopyType(type, all, image, take_code) >= 0;
         std::ranges::copy(blank, record.begin()))
        visit(record);
}

template <class Visit> void ListFile::each_number(const Visit& visit) const
{
    each_cell(
        [](const IndexColumn& field) { return field.item.type == item_type::fixed || shows_amount(field); },
        [&](const IndexColumn& field, std::string_view text, const RecordText&) { visit(field, text); });
}

bool ListFile::has_unclear_numbers() const
{
    bool is_unclear = false;
    // Once a decimal sign has been learnt, no number is in doubt and the list needn't be read
    // again.
    if (!type.decimals.comma && !type.decimals.point)
        each_number(
            [&](const IndexColumn&, std::string_view text) { is_unclear |= is_unclear_number(text); });
    return is_unclear;
}

void ListFile::learn_numbers()
{
    const Code archive = wish.archive->code;
    const auto local = database::find_archive(archive)->local;
    const bool has_figures = archive == DBCF::code || archive == DBMG::code || archive == DBSK::code;
    each_number([&](const IndexColumn& field, std::string_view text) {
        // A figure other than zero is wanted: "0,00" doesn't count, "0,50" does.
        has_figures_of_company |= has_figures && std::ranges::count(local, field.item.id, &Field::id) > 0
            && text.find_first_of("123456789") != text.npos;
        type.decimals.learn(text);
        if (std::ranges::any_of(text, is_digit))  // no title
            with_figures.insert(field.item.id);
    });
}

// The first lines tell. A single code that isn't ours is rather mistyped, though a supplier may have it for
// something else.
void ListFile::learn_whose_codes()
{
    constexpr int enough = 50;
    // The line of titles is visited with the codes, and -1 makes up for it. With titles, two codes
    // of ours and three of a supplier, `ours` ends at 1 against 3. When both are equal, the codes
    // are taken for ours.
    int ours = has_titles ? -1 : 0;
    int suppliers = 0;
    each_cell([](const IndexColumn& field) { return names_article(field.item.id); },
        [&](const IndexColumn&, std::string_view text, const RecordText&) {
            ++(articles.code_of(text) == text ? ours : suppliers);
        },
        enough);
    has_suppliers_codes = suppliers > ours;
}

bool ListFile::names_article(Code field)
{
    return field == DBLP::article.id || field == DBRM::article.id;
}

// In a log of refused lines the column is enough, even if the figures in it were all in lines that
// aren't there any more.
bool ListFile::has_figures_in(const Field& field) const
{
    // The others have come in.
    const bool is_log_of_refused = path.ends_with(".err") && has_column(fields, field.id);
    return with_figures.contains(field.id) || is_log_of_refused;
}

// "2024" becomes "24", so that it matches a year written short. What isn't four digits, such as
// "24/25", comes back unchanged, with its blanks.
std::string two_digits_of_year(std::string_view text)
{
    constexpr std::size_t whole = 4, kept = 2;
    const std::string_view year = trim(text);
    return std::string(year.size() == whole && has_only_digits(year) ? year.substr(kept) : text);
}

// A lone C has no meaning of its own here: learn_letters sets `letter_c` from the whole list, and
// must have run before.
ListedDocument ListFile::document_in(std::string_view text) const
{
    return to_capitals(trim(text)) == "C" ? letter_c : norvo::document_in(text);
}

// The refused lines come in again without the others, which tell what it means.
std::string ListFile::letter_c_alone() const
{
    // "C?" is no longer a lone C to document_in, so the doubt found in the whole list isn't
    // decided anew from the few lines left.
    return letter_c == ListedDocument::credit_note ? "NC" : letter_c == ListedDocument::unknown ? "C?" : "C";
}

// False if the person doesn't say whose the items are. Otherwise `letter`, the meaning of C and F
// and the documents in several lines are settled, in this order, as each needs the one before.
bool ListFile::learn_documents()
{
    ItemLines lines;
    static constexpr auto calls_party = [](const IndexColumn& field) {
        return steps_of(field).empty() && repeats_party(*getnamedarchinfo(DBPA::code), field.title);
    };
    each_cell(
        [](const IndexColumn& field) {
            const Code id = field.item.id;
            return id == DBPA::party.id || id == DBPA::document.id || id == DBPA::document_date.id
                || id == DBPA::year.id || id == DBPA::reason.id || calls_party(field);
        },
        [&](const IndexColumn& field, std::string_view text, const RecordText& all) {
            ItemLine& line = lines[all.number()];
            // An item without a number gets that of its line. Otherwise two such items of one
            // party and day would pass for instalments of one document.
            const bool has_no_number = field.item.id == DBPA::document.id && text.empty();
            // Appended and not replaced, since several columns may call the party, such as name
            // and surname.
            if (calls_party(field))
                line.called += text;
            else if (field.item.id == DBPA::party.id)
                line.party = text;
            else if (field.item.id == DBPA::document_date.id)
                line.date = text;
            else if (field.item.id == DBPA::year.id)
                line.year = two_digits_of_year(text);
            else if (field.item.id == DBPA::reason.id)
                line.type = text;
            else
                line.document = has_no_number ? std::to_string(all.number()) : std::string(text);
        });
    // Must be known before has_numbers_of_both, which asks party_by_reason. If some type opens
    // customers' items without being a document known by name, sales have a word of their own in
    // this list.
    names_sales_apart = !names_documents || std::ranges::any_of(lines, [](const auto& one) {
        const std::string& type = one.second.type;
        return norvo::document_in(type) == ListedDocument::unknown && opens_items_of('C', type);
    });
    if (names_documents)
        learn_letters(lines);
    if (letter == 0 && wish.by == ImportedBy::person && has_numbers_of_both(lines)) {
        // The numbers of the buttons in the alert. Another answer leaves the import.
        constexpr std::int32_t suppliers = 2, customers = 3;
        const std::int32_t answer = GenericAlert(MGetString(text_id::TXPF), 1, id("focl"));
        if (answer != suppliers && answer != customers)
            return false;
        letter = answer == suppliers ? 'F' : 'C';
        if (has_titles)
            say_letter_in_heading();
        // A second time, because party_of now answers with the chosen letter and the test of C and
        // F becomes strict.
        if (names_documents)
            learn_letters(lines);
    }
    if (has_column(fields, DBPA::document.id))
        find_documents_in_parts(lines);
    return true;
}

// The refused lines come in again without the others, for which the person was asked.
void ListFile::say_letter_in_heading()
{
    // On the way back in, learn_from_titles reads F out of "Codice fornitore", and the question
    // isn't asked again.
    const auto party = find_column(fields, DBPA::party.id);
    rename_column(heading, type.separator, party - fields.cbegin(),
        letter == 'F' ? "Codice fornitore" : "Codice cliente");
}

// Nothing but its number says whose an item is, and that stands for a customer and for a supplier.
bool ListFile::has_numbers_of_both(const ItemLines& lines) const
{
    std::set<char> told;
    bool is_doubtful = false;
    for (const auto& [number, line] : lines) {
        // A copy, as find_named_card writes into it the codes it found; a C and an F among them
        // show that both sides have this number. Once one doubt is found, no more cards are looked
        // up.
        std::string codes = line.party;
        if (const char party = party_by_reason(line.type))
            told.insert(party);
        else if (!is_doubtful && has_only_digits(trim(codes)) && trim(line.called).empty())
            is_doubtful = find_named_card(DBPA::code, DBPA::party, 0, codes) == refusal::several_called_so
                && codes.find('C') != codes.npos && codes.find('F') != codes.npos;
    }
    // If the reasons name customers in some lines and suppliers in others, the list does tell them
    // apart, and nobody is asked.
    return is_doubtful && told.size() < 2;
}

// 0: it isn't sure.
char ListFile::party_of(const ItemLine& line) const
{
    if (letter != 0)
        return letter;
    // Copies again: the search turns the name into a code, and the code's first letter is the
    // answer. The party's column is tried first, then what the party is called.
    for (std::string name : {line.party, line.called}) {
        const std::int32_t refused = has_only_digits(trim(name))
            ? find_numbered_party(line.called, name)
            : find_named_card(DBPA::code, DBPA::party, 0, name);
        if (refused == 0 && has_card_with_code(DBCF::code, to_capitals(name)))
            return to_capitals(name)[0];
    }
    return 0;
}

// "C" and "F" say whose an item is, or they are credit notes and invoices: then customers have "F", too.
void ListFile::learn_letters(const ItemLines& lines)
{
    struct Items {
        int all = 0;
        int others = 0;  // whose they aren't
    };
    // Invoices written out count under F, as they would stand beside a C for credit notes. A
    // letter whose parties aren't known is entered too, with no items.
    std::map<char, Items> letters;
    std::set<char> parties;
    bool names_invoices = false;
    for (const auto& [number, line] : lines) {
        const std::string type = to_capitals(trim(line.type));
        const bool is_invoice = document_in(type) == ListedDocument::invoice;
        if (type != "C" && type != "F" && !is_invoice)
            continue;
        names_invoices |= is_invoice;
        const char says = type == "C" ? 'C' : 'F';
        Items& items = letters[says];
        if (const char party = party_of(line)) {
            parties.insert(party);
            ++items.all;
            items.others += party != says;
        }
    }
    const auto says_whose = [&](const auto& one) {
        constexpr int seldom = 10;  // a supplier may be known here as a customer alone
        const Items& items = one.second;
        // One in ten may belong to the other side: of 20 items 2 are let pass, 3 are not. Once
        // `letter` is chosen, a single one is too many.
        return letter == 0 ? items.others * seldom <= items.all : items.others == 0;
    };
    // With no party known, C and F are believed if a C occurs and no line names an invoice.
    letters_say_whose = parties.empty() ? letters.contains('C') && !names_invoices
                                        : std::ranges::all_of(letters, says_whose);
    // In a list of customers alone, lines with F are contradicted by their parties, so F is an
    // invoice and C a credit note. With parties of both sides, or no F beside it, C stays unknown.
    if (!parties.empty() && !letters_say_whose)
        letter_c = parties.size() == 1 && letters.contains('F') ? ListedDocument::credit_note
                                                                : ListedDocument::unknown;
}

char ListFile::party_in(std::string_view type) const
{
    // If the letters don't say whose an item is, a lone "C" goes on to letter_in and gives 0,
    // while "Fattura cliente" still gives C.
    const std::string code = to_capitals(trim(type));
    return letters_say_whose && (code == "C" || code == "F") ? code[0] : letter_in(code);
}

char ListFile::party_by_reason(std::string_view type) const
{
    if (const char party = party_in(type))
        return party;
    // Without a word of their own for sales, an invoice may be a customer's or a supplier's, and
    // opens_items_of would settle it for the customer, who is asked about first.
    if (!names_sales_apart && norvo::document_in(type) == ListedDocument::invoice)
        return 0;
    return opens_items_of('C', type) ? 'C' : opens_items_of('F', type) ? 'F' : 0;
}

bool ListFile::is_day(std::string_view text) const
{
    // Read on trial into bytes that are thrown away, by the same rules of `type` as the list.
    std::array<std::byte, sizeof(DayNumber)> day {};
    return record_values::read_value(text, {day, item_type::date}, IEMColumn(), type).ok();
}

// Lists of what is due have a line for each instalment. One whose date can't be read may belong to any of the
// same number, which wait for it.
void ListFile::find_documents_in_parts(const ItemLines& lines)
{
    static constexpr auto unreadable = "?";
    std::map<std::string, std::map<std::string, std::vector<int>>> documents;  // by their dates
    for (const auto& [number, line] : lines) {
        const ListedDocument listed = names_documents ? document_in(line.type) : ListedDocument::unknown;
        // Known types are brought to one spelling, so that instalments of one invoice stay
        // together if its type is written in two ways. An unknown type keeps its own text.
        const std::string type = listed == ListedDocument::unknown ? line.type
            : listed == ListedDocument::credit_note                ? "NC"
                                                                   : "";
        const std::string& date = line.date.empty() ? line.year : line.date;
        // Capitals make "12/a" and "12/A" one number, and the tabs keep number, type and party
        // from running into each other. Without a date the year takes its place.
        documents[to_capitals(
            line.document + '\t' + type + '\t' + (line.party.empty() ? line.called : line.party))]
                 [line.date.empty() || is_day(line.date) ? date : unreadable]
                     .push_back(number);
    }
    for (auto& [document, dated] : documents) {
        if (dated.contains(unreadable)) {
            std::vector<int> all;
            for (const auto& [date, its_lines] : dated)
                all.insert(all.end(), its_lines.begin(), its_lines.end());
            // They were gathered date by date; the first line of the list has to stand in front,
            // as it stands for the document below.
            std::ranges::sort(all);
            dated = {{unreadable, all}};
        }
        for (const auto& [date, its_lines] : dated)
            if (its_lines.size() > 1)
                for (const int line : its_lines)
                    parts.emplace(line, Document {its_lines.front(), static_cast<int>(its_lines.size())});
    }
}

// A screw costs 0,0245: to the cent it would be a fifth cheaper, and one for 0,004 would be a present.
bool ListFile::goes_on_rounding()
{
    std::map<Code, int> kept;
    // How many decimals remain in each field once it is stored; columns not entered here are
    // passed over below.
    for (const IndexColumn& field : fields)
        if (shows_amount(field))
            kept[field.item.id] = kept_decimals(field.item.type, field.shown, field.item.length);
        else if (wish.archive->code == DBMG::code && field.item.id == DBMG::conversion.id)
            kept[field.item.id] = rules::settings().quantity_decimals;  // a board of 0,015 leaves as 0,02
    std::set<std::string> titles;
    std::string example;
    std::string rounded;
    each_number([&](const IndexColumn& field, std::string_view text) {
        const auto known = kept.find(field.item.id);
        // With two decimals kept, 0,0245 has four and is told; 0,50 isn't.
        if (known == kept.end() || decimals_in(text, type.decimals) <= known->second)
            return;
        titles.insert(field.title);
        // One example for the whole question, the first that is found, while the titles are
        // collected from the entire list, each once.
        if (example.empty()) {
            example = to_utf8(trim(text));
            rounded = rules::Dec::typed(text).at(known->second).text();
        }
    });
    std::string columns;
    for (const std::string& title : titles)
        add_to_list(columns, title);
    // If nothing is lost there is no question, and the import goes on.
    return titles.empty()
        || agreed(MGetString(text_id::TXDC, {columns, example, rounded}), "&Importa arrotondando");
}

const Field* ListFile::stored_in(const IEMColumn& column) const
{
    const auto known = wish.archive->definition->fields;
    // The last step of the path is the field itself. A column without a path, or whose field isn't
    // in the archive's definition, gives null.
    const auto field = column.path.empty()
        ? known.end()
        : std::ranges::find(known, static_cast<Code>(column.path.back()), &Field::id);
    return field == known.end() ? nullptr : &*field;
}

void ListFile::find_fields()
{
    // One entry for each column, null where nothing is stored, so that the places match the
    // columns of `type`. It adds at the end, and learn calls it once.
    for (const IEMColumn& column : type.columns)
        stored.push_back(stored_in(column));
}

// Columns count from 1, and the entries are there after find_fields. Null is an answer too, for a
// column that isn't stored.
const Field* ListFile::field_of(int column) const
{
    return stored[static_cast<std::size_t>(column) - 1];
}

const Field* ListFile::field_at(std::size_t offset) const
{
    const auto stored = wish.archive->definition->fields;
    // Only the offset at which a field begins finds it; one in the middle of a field gives null.
    const auto field = std::ranges::find(stored, offset, &Field::offset);
    return field == stored.end() ? nullptr : &*field;
}

}
