/*
 * Turns one line of a list into a record of the archive it is meant for, and notes which fields
 * the line gave, which it left empty and what is wrong with it. `read()` takes the cells in the
 * order of their columns. What depends on other cells, as VAT numbers, postcodes and names of
 * other cards, is set aside in lists and settled once the whole line is there, in an order where
 * the later steps rely on the earlier ones. `complete()` then fills in what follows from the
 * description or the stored card. The remaining questions tell lines that are no cards, as totals,
 * from those that are.
 */
#include "norvo/upkeep/list_line.h"
#include "norvo/exchange/plain_text.h"

#include "common/arrivals.h"
#include "common/errors.h"
#include "common/lists.h"
#include "common/spreadsheets.h"
#include "common/upkeep.h"
#include "database/archive.h"
#include "database/entry_facts.h"
#include "kt4/base/text.h"
#include "kt4/files/delimited.h"
#include "kt4/files/record_values.h"
#include "norvo/accounting/reasons.h"
#include "norvo/cards/field_checks.h"
#include "norvo/cards/rewritten_cells.h"
#include "norvo/exchange/cards/column_names.h"
#include "norvo/exchange/cards/known_cards.h"
#include "norvo/exchange/cards/typed_text.h"
#include "norvo/session/columns.h"
#include "norvo/trade/nations.h"
#include "norvo/upkeep/amounts.h"
#include "norvo/upkeep/archive_import.h"
#include "norvo/upkeep/open_item_text.h"
#include "norvo/upkeep/party_text.h"
#include "norvo/upkeep/payment_days.h"
#include "records/DBCF.h"
#include "records/DBEF.h"
#include "records/DBLI.h"
#include "records/DBLP.h"
#include "records/DBMG.h"
#include "records/DBMV.h"
#include "records/DBPA.h"
#include "records/DBPE.h"
#include "records/DBRM.h"
#include "records/TBAI.h"
#include "records/TBCC.h"
#include "records/TBPG.h"
#include "records/TBSC.h"
#include "records/TBVA.h"
#include "rules/account_code.h"
#include "rules/long_name.h"
#include "rules/tax_code.h"
#include "rules/vat_number.h"

#include <algorithm>

namespace norvo {

// A field that gets its value afterwards is no longer an empty one, so the two lists don't
// contradict each other.
void ListCells::add(const Field& field)
{
    add_once(given, field);
    std::erase_if(empty, [&](const Field& one) { return one.id == field.id; });
}

// Only the note that the line gave it goes. The record keeps its value, so whoever wants that gone
// has to clear or replace it himself.
void ListCells::leave_out(const Field& field)
{
    std::erase_if(given, [&](const Field& one) { return one.id == field.id; });
}

// `blank` is a copy of the record before any line is read, so `record` has to be initialised
// before it.
ListLine::ListLine(const TextImport& wish, ListFile& list, CardImport& cards)
    : record(list.blank_record())
    , wish(wish)
    , list(list)
    , cards(cards)
    , blank(record)
{
}

// A bottle's price may have more decimals than a list shows, so that a crate costs what it is to.
static bool is_shown_as(const Field& field, ConstBytes says, ConstBytes left)
{
    using Price = stored::As<rules::LireEuro>;
    // With two decimals a stored 0.104 shows as 0.10. A list that says 0.10 has then changed
    // nothing, and `read()` keeps the stored 0.104.
    return is_price(field)
        && Price::read(field.in(left)).euro.at(rules::settings().euro_price_decimals)
        == Price::read(field.in(says)).euro;
}

Result ListLine::read()
{
    // The same record serves line after line, so the values of the one before have to go before a
    // cell is copied.
    const Kt2Image image = LockCard(*wish.archive, record);
    std::ranges::copy(blank, record.begin());
    // Empties `given`, `empty` and whatever else `ListCells` holds in one go.
    ListCells::operator=({});
    const Result read = IEMCopyType(list.type, list.file, image,
        [this](std::int32_t number, const IEMColumn* column, const IEMField* cell) {
            // 0 leaves the cell to the copying, which reads it by the type of its column; 1 says
            // that it is dealt with.
            return cell ? take_cell(number, *column, cell->text) : 0;
        });
    if (read < 0)
        return read;
    // Taken before the steps below rewrite fields of the record. It is empty where there is
    // nothing to compare with.
    const std::vector<std::byte> left = as_it_left(record);
    // A tax code has to leave the column of VAT numbers first, or `find_countries()` would look
    // for a country in its first letters. The country in turn has to stand before
    // `take_countries_off()` asks for it.
    find_tax_code();
    find_countries();
    // What the line says, before prefixes go, zeros are added and names become codes: the
    // comparison at the end needs the values as they were listed.
    const std::vector<std::byte> says = record;
    take_countries_off();
    complete_postcodes();
    // The steps that follow tell a supplier by the F at the start of the party's code, which
    // stands there only once a name has been replaced by its code.
    find_named_cards();
    if (!document.empty())
        find_reason();
    if (wish.archive->code == DBPA::code) {
        turn_sides();
        find_known_number();
    }
    // After this, fields in which the line says nothing new get the stored value again. That comes
    // last, so that no step above changes it afterwards.
    find_shortened_numbers();
    for (const Field& field : given)
        if (!left.empty() && (field.is_same(says, left) || is_shown_as(field, says, left)))
            field.copy(left, record);
    return read;
}

// The number of the only price list that has this name, or 0.
static std::int32_t price_list_called(std::string_view name)
{
    // Both names are compared folded, so that capitals make no difference.
    std::int32_t number = 0;
    for (const auto& list : scan(DBLI::by_number())) {
        if (folded(list.characters(DBLI::description)) != folded(trim(name)))
            continue;
        // Two lists of one name: neither can be meant for sure, so the answer is the same as for
        // none.
        if (number != 0)
            return 0;
        number = list[DBLI::LINR];
    }
    return number;
}

// 1: it stands in the record, or has no place there.
std::int32_t ListLine::take_cell(std::int32_t number, const IEMColumn& column, std::string_view text)
{
    // Once one cell has text this stays true, whatever the later ones have.
    has_text |= !text.empty();
    // A column that is no field of the archive. Some of them still say whose the line is, its
    // unit, its state or its side, which is kept beside the record.
    if (column.path.empty()) {
        if (number == list.kinds)
            letter = ListFile::kind_in(text);
        // Columns count from 1. A text counts as behind the titles if neither its own column nor a
        // later one has a field or a title: with five titles, a text in the sixth cell.
        const auto behind = list.fields.begin() + number - 1;
        is_behind_titles |= !text.empty()
            && std::ranges::all_of(behind, list.fields.end(),
                [](const IndexColumn& field) { return steps_of(field).empty() && field.title.empty(); });
        // The first such column that isn't empty gives the name: an empty cell leaves the place to
        // the next one.
        if (called.empty() && repeats_party(*wish.archive, behind->title)) {
            called = text;
            letter = ListFile::letter_in(behind->title);
        }
        if (names_unit_of_price(*wish.archive, behind->title))
            unit = text;
        if (names_state_of_bill(*wish.archive, behind->title))
            state = state_of_bill(text);
        if (names_side_of_item(*wish.archive, behind->title))
            take_side(text);
        return 1;
    }
    // No field is known for it, so the copying goes on by itself.
    const Field* const known = list.field_of(number);
    if (!known)
        return 0;
    // To delete a card the line needs its key, and its name is taken beside it. Other cells are
    // passed over before they are checked, so an error in one of them stops nothing.
    if (list.deletes_cards() && !is_in_key(*known)) {
        if (list.has_cards() && known == name_field(*wish.archive)) {
            stored::put_text(known->in(std::span(record)), to_utf8(text));
            given.push_back(*known);
        }
        return 1;  // whatever else it says, the same card goes
    }
    // Refused before the text can get into a field or be looked up as a name.
    if (is_formula_error(text)) {
        wrong = {refusal::cell_is_formula_error, known->id};
        return 1;
    }
    if (list.has_sides && known->id == DBPA::balance.id)
        return take_from_side(number, column, text);
    if (text.empty() && is_tick(*known))
        return 1;  // neither yes nor no: it stays
    // An empty cell is noted in both lists: the column was there, and it said nothing.
    // `was_exported()` and `lacks_balance()` depend on the second.
    given.push_back(*known);
    if (text.empty())
        empty.push_back(*known);
    // They wait for province and country, whose columns may come later in the line.
    if (list.fields[static_cast<std::size_t>(number) - 1].title == "CAP")
        postcodes.push_back(*known);
    if (known->type == item_type::text)
        return take_text(*known, text);
    // 0 means that no entry has been found so far, and each of the next steps tries only then:
    // first the field's own list, then countries, kinds of payment and names of price lists.
    std::int32_t entry = is_place_in_list(*known) ? cards.named_entry(known->id, text) : 0;
    if (entry == 0 && list.has_cards())
        entry = take_country(*known, text);
    // Digits alone aren't looked up as words; the copying reads them as a number.
    if (entry == 0 && !text.empty() && known->id == TBPG::CPtp.id && !has_only_digits(text)) {
        entry = static_cast<std::int32_t>(payment_kind_in(text));
        if (entry == 0) {  // the description or the stored card may say it
            // In other lists `complete_payment_terms()` looks for the kind in the description, and
            // warns itself if it isn't there either.
            if (list.is_exported || list.has_ids)
                cards.warn(warning::payment_kind_missing, known->id);
            // Takes back what was added above, so that the field counts as not given. Nothing may
            // be added to `given` in between.
            given.pop_back();
            return 1;
        }
    }
    const bool is_price_list = known->id == DBCF::CFli.id || known->id == DBLP::price_list.id;
    if (entry == 0 && is_price_list && !text.empty() && !has_only_digits(text)) {
        entry = price_list_called(text);
        // A text that begins with a digit, such as "2,0", may still be a number, so the copying
        // gets to read it. Anything else is a name that no single price list has, and is refused
        // with its text.
        if (entry == 0 && !is_digit(text.front())) {
            wrong = {refusal::not_in_archive, known->id, MGetString(text_id::TXLN)};
            missing.push_back({title_of(*known), to_utf8(trim(text))});
            return 1;
        }
    }
    if (entry > 0)
        stored::put_number(known->in(std::span(record)), entry);
    // Without an entry the cell is left to the copying, as a plain number.
    return entry > 0 ? 1 : 0;
}

void ListLine::take_side(std::string_view text)
{
    // An empty cell leaves the side unsaid, and `turn_sides()` then doesn't turn the amounts on
    // its account. Another word is refused, since the sign of the amount would depend on it.
    const std::string name = to_capitals(trim(text));
    if (name == "D" || name == debit_title)
        side = 'D';
    else if (name == "A" || name == credit_title)
        side = 'A';
    else if (!name.empty())
        wrong = {refusal::not_in_table, DBPA::balance.id, MGetString(text_id::TXDA)};
}

// What stands in one of the two columns the other takes away. Answers as take_cell does.
std::int32_t ListLine::take_from_side(std::int32_t number, const IEMColumn& column, std::string_view text)
{
    // The amount is read into a record of its own: the item's balance may already hold that of the
    // other column, and both are to be added up.
    RecordRef<DBPA::Stored> item {std::span(record)};
    Record<DBPA::Stored> cell;
    if (text.empty()) {
        // The balance ends up empty only if both columns are. Whichever has an amount takes it out
        // of `empty` through `add()`, and an empty one after it finds the field there already.
        if (!has(DBPA::balance))
            empty.push_back(DBPA::balance);
        add_once(given, DBPA::balance);
        return 1;
    }
    add(DBPA::balance);
    if (!record_values::read_value(
            text, {DBPA::balance.in(cell.bytes()), DBPA::balance.type}, column, list.type)
             .ok())
        return 0;  // which the caller finds, too
    // The title tells which of the two columns this is. 100 under "Dare" and 30 under "Avere" make
    // 70, in whichever order they stand.
    const bool is_credit
        = plain_title(list.fields[static_cast<std::size_t>(number) - 1].title) == credit_title;
    const rules::LireEuro amount = cell[DBPA::balance];
    item.set(DBPA::balance, rules::sum(item[DBPA::balance], is_credit ? -amount : amount));
    return 1;
}

// What raises a customer's account lowers that of a supplier.
void ListLine::turn_sides()
{
    RecordRef<DBPA::Stored> item {std::span(record)};
    // A party without a code, or with one that doesn't begin with F, is treated as a customer.
    const bool is_of_supplier = utf8_to_capitals(item[DBPA::party]).starts_with('F');
    if (list.has_sides) {
        // The sum of both columns counts for a customer. 500 under "Avere" alone is -500 there,
        // and becomes 500 for a supplier.
        const rules::LireEuro amount = item[DBPA::balance];
        item.set(DBPA::balance, is_of_supplier ? -amount : amount);
        item[DBPA::instalments.front()].set(
            DBPA::Instalment::amount, item[DBPA::balance]);  // that of the line
    }
    // "Avere" lowers the item of a customer, "Dare" that of a supplier; the other two pairs stay.
    // If the number names a credit note as well, the amounts are lowered once, not twice.
    if (gives_back || (side != 0 && is_of_supplier == (side == 'D')))
        lower_amounts(item);
}

// Without what other programs write around it, or in its place.
std::string ListLine::own_code(const Field& field, std::string_view text) const
{
    // The currency of a price is asked for by its field, since `names_one_of()` answers only in
    // lists that have cards.
    const bool is_of_price = wish.archive->code == DBLP::code && field.id == DBLP::currency.id;
    if (is_of_price || names_one_of(TBVA::code, field))
        return currency_in(text);
    if (names_one_of(TBSC::code, field))
        return discount_code_in(text);
    if (field.id == DBPA::year.id)
        return two_digits_of_year(text);
    if (names_one_of(TBAI::code, field))
        return std::string(vat_code_in(text));
    // Wherever an article is named, its code goes through the same change, so that prices,
    // movements and the article itself agree on it.
    const bool is_of_article = field.id == DBMG::MGCD.id || field.id == DBMG::alternative_code.id
        || field.id == DBLP::article.id || field.id == DBRM::article.id;
    if (is_of_article)
        return with_typed_blanks(std::string(text));
    // Hyphens go only in lists of articles, and only from these two fields; elsewhere they may
    // belong to the text.
    const bool is_on_goods = wish.archive->code == DBMG::code
        && (field.id == DBMG::barcode.id || field.id == of_supplier(DBMG::Supplier::own_code).id);
    return is_on_goods ? without_hyphens(text) : std::string(text);
}

// Firms without a code for electronic invoices have 0000000, of which a spreadsheet leaves 0, and those
// abroad
// XXXXXXX.
static bool names_nobody(std::string_view office)
{
    // So "0", "0000000" and "XXXXXXX" all name nobody. An empty text would as well, which is why
    // `take_text()` asks for that first.
    const std::string code = to_capitals(trim(office));
    return code.find_first_not_of('0') == code.npos || code.find_first_not_of('X') == code.npos;
}

// 1: it stands in the record, or has no place there.
std::int32_t ListLine::take_text(const Field& field, std::string_view text)
{
    // The field counts as empty, and nothing is written into the record.
    if (field.id == DBCF::CFuu.id && !text.empty() && names_nobody(text)) {
        empty.push_back(field);
        return 1;
    }
    // An IBAN in this column is kept apart for later, and the field stays as it is. Any other text
    // goes on below.
    if (field.id == DBCF::CFCC.id) {
        iban = iban_in(text);
        if (!iban.empty())
            return 1;
    }
    if (field.id == DBPA::reason.id) {
        // The column may have the kind of document instead of a reason. That is kept in
        // `document`, and `find_reason()` chooses the reason once the party is known.
        const ListedDocument listed = document_in(text);
        const bool is_document = listed == ListedDocument::invoice || listed == ListedDocument::credit_note;
        // In a column not known to name documents, a code that is in the table of reasons wins
        // over the reading as invoice or credit note.
        if (list.names_documents || (is_document && !has_record(TBCC::by_code(to_capitals(text))))) {
            document = trim(text);
            given.pop_back();
            return 1;
        }
    }
    // In stock lists the unit is kept beside the record and not written into it.
    if (list.has_stock() && field.id == DBRM::unit.id) {
        unit = text;
        return 1;
    }
    // Written at once, and so without the check of length further down.
    if (list.is_of_supplier && field.id == DBMG::unit.id) {  // which the article has already
        stored::put_characters(field.in(std::span(record)), text);
        return 1;
    }
    // The number loses its country where `without_country()` finds one, and is joined into one
    // piece. Letters still before it are the business of `find_countries()` and
    // `take_countries_off()`.
    const bool is_vat_number = list.has_cards() && cards.holds_vat_number(field.id);
    std::string code
        = is_vat_number ? vat_number_in_one(rules::without_country(text)) : own_code(field, text);
    // A code of discounts that the table lacks is refused here, and also noted in `missing`, which
    // `missing_cards()` hands on.
    if (!code.empty() && names_one_of(TBSC::code, field)
        && !has_card_with_code(TBSC::code, to_capitals(code))) {
        wrong = {refusal::not_in_table, field.id, MGetString(text_id::TXSC)};
        missing.push_back({title_of(field), to_utf8(code)});
        return 1;
    }
    // The number alone may show a credit note, and `turn_sides()` then lowers the amounts. With
    // two columns of sides, or a column of reasons, that is said elsewhere, and doing it here too
    // would turn the sign twice.
    if (field.id == DBPA::document.id)
        gives_back
            = numbers_credit_note(text) && !list.has_sides && !has_column(list.fields, DBPA::reason.id);
    // What is written around the number goes first. If it is still too long its end is kept, and a
    // warning tells that the beginning is gone.
    if (names_document(field) && is_too_long(code, field.length)) {
        code = std::string(document_number_in(code, field.length));
        if (code.size() > field.length)
            cards.warn(warning::number_without_beginning, field.id);
        code = std::string(end_of_number(code, field.length));
    }
    // Its whole form may be in a stored card, which can be found only when the rest of the line
    // has been read.
    if (is_shortened(code))
        shortened.emplace_back(field, code);
    // Neither of these is measured here: `take_countries_off()` checks the number when its letters
    // are off, and `find_named_cards()` may put a short code in the place of a long name.
    if (is_vat_number)
        vat_numbers.emplace_back(field, code);
    else if (names_other_cards(wish.archive->code, field))
        named_cards.emplace_back(field, code);
    else if (is_too_long(code, field.length) && !may_cut(field, code))
        return 1;
    // Nothing had to be changed, so the copying takes the cell as it stands.
    if (code == text)
        return 0;
    stored::put_characters(field.in(std::span(record)), code);
    return 1;
}

// False: what is left of it would be another's code.
bool ListLine::may_cut(const Field& field, std::string_view text)
{
    // Kept whole beside the record, and no refusal is noted here. The field isn't written, since a
    // cut code could be that of another card.
    if (field.id == DBCF::CFCD.id && is_long_code_of_other_program(trim(text))) {
        long_code = trim(text);
        return false;
    }
    // The field takes what fits. The whole name is kept, since `complete_name()` may carry it on
    // in a second field.
    if (field.id == DBCF::CFDE.id || field.id == DBMG::description.id) {
        long_name = trim(text);
        return true;
    }
    // The whole description is kept as well, because `complete_payment_terms()` reads kind and
    // days from it. Whether the field may be cut is still decided below.
    if (field.id == TBPG::CPDE.id)
        long_name = trim(text);
    // A cut code would name another card, so the line is refused. So is any other text that is too
    // long where the lines are no cards.
    if (!list.has_cards() || names_card(wish.archive->code, field.offset)) {
        wrong = {refusal::code_too_long, field.id};
        return false;
    }
    constexpr std::size_t letters_of_province = 2;  // Parma isn't PA
    const bool is_office = field.id == DBCF::CFuu.id;
    const bool is_cut = !is_office && field.length != letters_of_province;
    // A text that isn't cut isn't taken at all, and its field must not count as given. It is the
    // last in `given`, as `take_cell()` has just put it there.
    if (!is_cut)
        given.pop_back();
    const auto left_out = is_office ? warning::code_of_no_office : warning::letters_alone_fit;
    cards.warn(is_cut ? warning::text_was_cut : left_out, field.id);
    return is_cut;
}

bool ListLine::is_tick(const Field& field) const
{
    // A field of yes and no is known by its list, which has an entry for "si".
    return list.has_cards() && is_place_in_list(field) && cards.named_entry(field.id, "si") > 0;
}

bool ListLine::is_in_key(const Field& field) const
{
    // A price is known by its list and its article together.
    if (wish.archive->code == DBLP::code)
        return field.id == DBLP::price_list.id || field.id == DBLP::article.id;
    const database::Key& key = database::key_of(*database::find_archive(wish.archive->code), 1);
    if (key.repeats)
        return true;  // all that a card has tells it from its equals
    // True if field and part of the key share a byte. Bytes 0 to 7 and a part at 4 to 5 do; a part
    // that begins at 8 only touches the field and doesn't count.
    return std::ranges::any_of(key.segments, [&](const database::Segment& part) {
        return part.offset < field.offset + field.length && field.offset < part.offset + part.length;
    });
}

bool ListLine::names_document(const Field& field) const
{
    // A bill has several documents in a row, so a field is known by lying between the first and
    // the end of the last, not by its id.
    const std::size_t invoices = DBEF::document.front().offset;
    return cards.holds_document_number(field.id)
        || (wish.archive->code == DBEF::code && field.offset >= invoices
            && field.offset < invoices + DBEF::document.size() * DBEF::Document::Stored::length);
}

bool ListLine::names_one_of(Code table, const Field& field) const
{
    // A reference belongs to a field if both begin at the same offset. Without cards the answer is
    // false for every field.
    return list.has_cards()
        && std::ranges::any_of(
            database::find_archive(wish.archive->code)->references, [&](const database::Reference& one) {
                return one.archive == table && one.offset == field.offset;
            });
}

// The place in the field's own list of a country as the world spells it; 0: it is none.
std::int32_t ListLine::take_country(const Field& field, std::string_view text)
{
    const bool is_nation = field.id == DBCF::CFNA.id || field.id == DBMG::origin_country.id;
    constexpr std::size_t letters = 2;
    // In the fields of country codes only two letters are looked up here. For anything longer the
    // answer is 0, and the cell is read in the usual way.
    const bool is_code
        = (field.id == DBCF::CFCI.id || field.id == DBPE::PECI.id) && trim(text).size() == letters;
    const std::int32_t nation = is_nation || is_code ? nation_called(text) : 0;
    if (nation == 0 || is_nation)
        return nation;
    // The field holds a place in the list of ISO codes and not the nation itself, so both are
    // kept.
    nation_of_code = nation;
    return iso_place(nation);
}

// A list of changes may leave the country out, which the stored card has.
std::string ListLine::country_of(Code number) const
{
    if (number == DBCF::CFPI.id) {
        // Only a line that names neither code nor nation falls back on the stored card. If one of
        // the two is there, the line's own country counts.
        const RecordView<DBCF::Stored> party(record);
        const auto known = find_record(DBCF::by_code(utf8_to_capitals(party[DBCF::CFCD])));
        if (known && party[DBCF::CFCI] == 0 && party[DBCF::CFNA] == 0)
            return country_letters(number, known.bytes());
    }
    if (number == DBPE::PEPI.id) {
        const RecordView<DBPE::Stored> payee(record);
        const auto known = find_record(DBPE::by_code(utf8_to_capitals(payee[DBPE::PECD])));
        if (known && payee[DBPE::PECI] == 0)
            return country_letters(number, known.bytes());
    }
    return country_letters(number, record);
}

// So is whoever names no country, neither in his line nor in his card.
bool ListLine::is_italian() const
{
    // For a payee, no country at all is enough. A party with a nation for which `country_of()` has
    // no letters is not taken for Italian below.
    if (wish.archive->code == DBPE::code) {
        const std::string country = country_of(DBPE::PEPI.id);
        return country.empty() || country == "IT";
    }
    // Other archives have no country to ask for.
    if (wish.archive->code != DBCF::code)
        return true;
    const auto names_none
        = [](const auto& party) { return party[DBCF::CFCI] == 0 && party[DBCF::CFNA] == 0; };
    const RecordView<DBCF::Stored> party(record);
    const auto known = find_record(DBCF::by_code(utf8_to_capitals(party[DBCF::CFCD])));
    // The line counts together with the card: a line without a country for a card that has a
    // foreign one is not Italian.
    return (names_none(party) && names_none(known)) || country_of(DBCF::CFPI.id) == "IT";
}

// A new card's country is Italy unless the line says otherwise; so are the provinces whose postcodes
// begin so.
void ListLine::complete_postcodes()
{
    for (const Field& field : postcodes) {
        // For customers and suppliers the province is the field right behind the postcode. Null if
        // the list has no column for it, and the postcode is then judged without.
        const auto province = wish.archive->code == DBCF::code
            ? list.field_at(static_cast<std::size_t>(field.offset) + field.length)
            : nullptr;
        const std::string whole = postcode_with_zeros(stored::text(field.in(ConstBytes(record))),
            province ? stored::text(province->in(ConstBytes(record))) : "");
        // A spreadsheet makes 184 of 00184. Abroad a short postcode may be right as it is, so it
        // stays.
        if (!whole.empty() && is_italian())
            stored::put_text(field.in(std::span(record)), whole);
    }
}

// A sole trader's may stand in the column of VAT numbers.
void ListLine::find_tax_code()
{
    const bool is_payee = wish.archive->code == DBPE::code;
    const Field of_vat = is_payee ? Field(DBPE::PEPI) : Field(DBCF::CFPI);
    const Field of_taxes = is_payee ? Field(DBPE::PECF) : Field(DBCF::CFcf);
    const auto listed
        = std::ranges::find(vat_numbers, of_vat.id, [](const auto& one) -> Code { return one.first.id; });
    // Empty if the line has no VAT number; the check below then ends it, as an empty code isn't
    // too long.
    const std::string code = listed == vat_numbers.end() ? "" : to_capitals(trim(listed->second));
    // The same code in both columns is no contradiction.
    const bool has_other
        = says(of_taxes) && utf8_to_capitals(stored::text(of_taxes.in(ConstBytes(record)))) != code;
    // Moved only if it can't be a VAT number for its length, passes the check of tax codes and
    // meets no other code in the column meant for it.
    if (!is_too_long(code, of_vat.length) || rules::check_tax_code(code) != rules::TaxCode::good || has_other)
        return;
    // Both entries go and one comes back, so that the code isn't handled twice when it stood in
    // both columns.
    std::erase_if(vat_numbers,
        [&](const auto& one) { return one.first.id == of_vat.id || one.first.id == of_taxes.id; });
    vat_numbers.emplace_back(of_taxes, code);
    // Record, `vat_numbers` and `given` have to change together: the steps that follow read all
    // three.
    stored::put_text(of_vat.in(std::span(record)), "");
    stored::put_text(of_taxes.in(std::span(record)), code);
    leave_out(of_vat);
    add(of_taxes);
}

// "SM12345" in a list that names no countries, or Italy for all. What this program has exported with its
// country is meant so, and so is a number that the card has already.
void ListLine::find_countries()
{
    // Lines of sites or contacts leave the party's country alone.
    if (wish.archive->code != DBCF::code || list.lines_are != PartyLines::cards)
        return;
    RecordRef<DBCF::Stored> party {std::span(record)};
    // What an earlier call took from the number is undone first, or it would pass for a country
    // that the line itself says.
    if (has_country_of_number) {
        party.set(DBCF::CFNA, 0).set(DBCF::CFCI, 0);
        leave_out(DBCF::CFNA);
        leave_out(DBCF::CFCI);
        has_country_of_number = false;
    }
    const auto number
        = std::ranges::find(vat_numbers, DBCF::CFPI.id, [](const auto& one) -> Code { return one.first.id; });
    const bool says_country = says(DBCF::CFNA) || says(DBCF::CFCI);
    // Nothing to do without a VAT number, nor where an exported line names its country.
    if (number == vat_numbers.end() || !has(DBCF::CFPI) || (says_country && was_exported()))
        return;
    const std::int32_t nation = nation_of_vat_number(number->second);
    if (nation == 0)
        return;
    const auto known = find_record(DBCF::by_code(utf8_to_capitals(party[DBCF::CFCD])));
    const bool is_known_so = !says_country && known[DBCF::CFNA] == nation;  // an empty cell takes nothing
    // For "SM12345" of a new party without a country, `is_italian()` holds and San Marino is
    // taken. With Germany in the country column it doesn't, and what the line says stays. A card
    // that has this very number already is left as it is.
    if ((known && known[DBCF::CFPI] == number->second) || (!is_known_so && !is_italian()))
        return;
    // `country_of()` answers with this from now on, so `take_countries_off()` can part the letters
    // from the number.
    party.set(DBCF::CFNA, nation).set(DBCF::CFCI, iso_place(nation));
    add(DBCF::CFNA);
    add(DBCF::CFCI);
    has_country_of_number = true;
}

// "DE811907980" where another column says "DE". What this program has exported stays as it was.
void ListLine::take_countries_off()
{
    for (const auto& [field, text] : vat_numbers) {
        const std::string country = country_of(field.id);
        const std::string_view typed = text;
        // Zeros that an Italian number has lost are put back first; such a number has no letters
        // to take off.
        if (const std::string whole = vat_number_with_zeros(text); !whole.empty() && is_italian()) {
            stored::put_text(field.in(std::span(record)), whole);
            continue;
        }
        const std::string_view number = list.is_exported ? typed : number_without(country, typed);
        // Measured only now, because the letters of the country would have counted before.
        if (is_too_long(number, field.length))
            wrong = {refusal::vat_number_too_long, field.id};
        else
            stored::put_characters(field.in(std::span(record)), number);
    }
}

std::string ListLine::title_of(const Field& field) const
{
    // Empty if the list has no column for the field.
    const auto shown = find_column(list.fields, field.id);
    return shown == list.fields.end() ? std::string() : std::string(shown->title);
}

// Which customers or suppliers a field means; `otherwise` where neither its title nor the reason tells.
char ListLine::letter_of(const Field& field, char otherwise) const
{
    // The title of the column goes before the kind of document, and that before the reason in the
    // record. `find_named_cards()` comes before `find_reason()`, so a reason found here stood in
    // the line itself.
    const std::string title = title_of(field);
    if (title == "Cliente")
        return 'C';
    if (title.starts_with("Fornitore") || title.starts_with("Produttore"))
        return 'F';
    if (const char party = list.party_in(document))
        return party;
    Reason reason;
    const bool has_reason = wish.archive->code == DBPA::code
        && ReadCausCont(utf8_to_capitals(RecordView<DBPA::Stored>(record)[DBPA::reason]), &reason) != 0;
    // A reason that isn't a purchase means a customer. `otherwise` is left for lines without a
    // known reason.
    return !has_reason ? otherwise : is_purchase(reason) ? 'F' : 'C';
}

// 72 may be who was 0072 in the program before. The name beside it tells.
bool ListLine::is_anothers_but_for_zeros(const std::string& listed, const std::string& found) const
{
    // Without a name beside the number there is nothing to doubt it by, and the card found is
    // accepted.
    if (!has_only_digits(trim(listed)) || trim(called).empty())
        return false;
    const auto party = find_record(DBCF::by_code(found));
    // It is another's only if neither CFCA nor the name speaks for the card that was found.
    return party && party[DBCF::CFCA] != trim(listed) && !is_called(found, called);
}

// Where a customer and a supplier are called the same, a reason of ours may tell which one is meant.
std::int32_t ListLine::find_card(const Field& field, char of_kind, std::string& text) const
{
    // A bare number could be a customer's or a supplier's. With a name beside it, both are looked
    // up together; otherwise only the kind of document can tell.
    if (of_kind == 0 && field.id == DBPA::party.id && has_only_digits(trim(text))) {
        if (!trim(called).empty())
            return find_numbered_party(called, text);
        of_kind = list.party_by_reason(document);
    }
    // The search replaces the text by a code or by what it found, so every further attempt has to
    // start from what was typed.
    const std::string typed = text;
    const std::int32_t refused = find_named_card(wish.archive->code, field, of_kind, text);
    const std::string code = to_capitals(trim(text));
    // What this program wrote itself isn't doubted, nor is a code that `is_numbered_party()`
    // recognises. Any other may exist here under the other kind.
    const bool may_be_others
        = of_kind != 0 && !rules::is_numbered_party(code) && !list.is_exported && !list.has_ids;
    const bool owes = is_party_of_item(field.id);
    if (refused == 0 && owes && may_be_others && has_card_with_code(DBCF::code, code) && code[0] != of_kind)
        return refusal::nobody_called_so;  // a customer's code there, and a supplier's here
    if (refused == 0 && owes && is_anothers_but_for_zeros(typed, code)) {
        text = typed;
        return refusal::nobody_called_so;
    }
    // Several cards fit and no kind was known. For goods held by someone the name beside it
    // decides, unless the titles say which kind the holder is.
    const bool is_doubtful = of_kind == 0 && refused == refusal::several_called_so;
    if (is_doubtful && field.id == DBMV::party.id && list.holders_letter == 0 && !trim(called).empty()) {
        text = typed;
        return find_numbered_party(called, text);
    }
    const char kind = !is_doubtful   ? char()
        : field.id == DBMV::party.id ? list.holders_letter
                                     : list.party_by_reason(document);
    // No further hint: the first answer stands, and if that is 0, `text` already has the code.
    if (kind == 0)
        return refused;
    text = typed;
    // The same search again, now among cards of one kind only.
    return find_named_card(wish.archive->code, field, kind, text);
}

// A list of open items has the names of customers beside their codes, which may be missing, or those that
// they had before and that no card here has.
bool ListLine::find_by_name(const Field& field, std::string& code) const
{
    std::string name = called;
    const bool has_code = !trim(code).empty();
    // The name is tried only if the code is missing or no card has it, and it has to lead to one
    // card without doubt. A code that exists always goes before the name.
    if (!is_party_of_item(field.id) || name.empty()
        || (has_code && has_card_with_code(DBCF::code, to_capitals(code)))
        || find_card(field, letter_of(field, letter_of_kind()), name) != 0)
        return false;
    const auto party = find_record(DBCF::by_code(name));
    // If the line has a code, a card with something in CFCA isn't taken by its name alone.
    if (!party || (has_code && !party.blank(DBCF::CFCA)))
        return false;
    code = name;
    return true;
}

// The old program's list of bills to be sent has the bank that was to get them, which is ours: `text` names
// none of the customer's, then.
void ListLine::find_bank_of_bill(std::string& text)
{
    RecordRef<DBEF::Stored> bill {std::span(record)};
    // The search needs the customer's code, so his column has to be settled first, as the order in
    // `find_named_cards()` makes sure.
    const ListedBank bank = find_bank(text, utf8_to_capitals(bill[DBEF::party]));
    if (bank.is_ours) {
        leave_out(DBEF::bank);  // his card has his own
        // `missing_cards()` would otherwise look for our bank among those of the customer.
        text.clear();
        // A column of its own for our bank goes before what is found here.
        if (!bank.ours.empty() && !says(DBEF::our_bank)) {
            bill.set(DBEF::our_bank, bank.ours);
            add(DBEF::our_bank);
        }
    } else if (!bank.of_customer.empty()) {
        bill.set(DBEF::bank, bank.of_customer);
        text = bank.of_customer;
    } else {
        wrong = {refusal::named_card_missing, DBEF::bank.id,
            title_of(DBEF::bank) + " «" + to_utf8(trim(text)) + "»"};
    }
}

// By what lists call them; the record gets their codes.
void ListLine::find_named_cards()
{
    // Whose bill it is tells the bank, wherever their columns stand.
    std::ranges::stable_partition(named_cards, [](const auto& one) { return one.first.id != DBEF::bank.id; });
    for (auto& [field, text] : named_cards) {
        // A list that has the ids of its columns takes the usual way below, as it has codes of
        // banks.
        if (field.id == DBEF::bank.id && !trim(text).empty() && !list.has_ids) {
            find_bank_of_bill(text);
            continue;
        }
        const std::string typed = text;
        // The maker's code becomes ours before the search, which knows only ours.
        if (list.has_suppliers_codes && ListFile::names_article(field.id))
            text = list.articles.code_of(text);
        // What holds for the whole list goes before what the line at hand says.
        const char of_kind = letter_of(field, list.letter ? list.letter : letter);
        const std::int32_t refused = find_card(field, of_kind, text);
        // Tried even after a search that failed, since the name may still give the card that the
        // code didn't.
        const bool is_called_so = find_by_name(field, text);
        if (refused == refusal::named_card_missing)
            wrong = {refused, field.id, title_of(field) + " «" + to_utf8(trim(typed)) + "»"};
        else if (refused && !is_called_so) {
            // The search may have left other cards in `text`; they go into the message.
            wrong = {refused, field.id, text == typed ? "" : "Schede: " + text};
            // `missing_cards()` looks at this text later and names it, so it has to be what the
            // list says.
            text = typed;
        } else if (text != typed) {
            // Only a text that has become another is written, and its field then counts as given.
            stored::put_text(field.in(std::span(record)), text);
            add(field);
        }
    }
}

std::vector<UnknownName> ListLine::missing_cards() const
{
    // Names that failed while the cells were read come first, then cards named by the line that
    // aren't there.
    std::vector<UnknownName> all = missing;
    for (const auto& [field, text] : named_cards)
        if (names_missing_card(wish.archive->code, field, text))
            all.push_back({title_of(field), to_utf8(trim(text))});
    // A price list given by number wasn't looked up in `take_cell()`. 0 stands for none and isn't
    // missed.
    if (wish.archive->code == DBCF::code)
        if (const std::int32_t price_list = RecordView<DBCF::Stored>(record)[DBCF::CFli];
            price_list != 0 && !has_record(DBLI::by_number(price_list)))
            all.push_back({title_of(DBCF::CFli), std::to_string(price_list)});
    return all;
}

// An invoice needs none. What may be a credit note is refused.
void ListLine::find_reason()
{
    RecordRef<DBPA::Stored> item {std::span(record)};
    const char kind = utf8_to_capitals(item[DBPA::party]).starts_with('F') ? 'F' : 'C';
    // A reason that opens items of this kind of party is taken by its own code, even where the
    // text also reads as a kind of document.
    const bool is_ours = opens_items_of(kind, document);
    const ListedDocument listed = list.document_in(document);
    if (!is_ours && (listed == ListedDocument::invoice || listed == ListedDocument::unsaid))
        return;
    std::string reason;
    if (is_ours)
        reason = to_capitals(document);
    else if (listed == ListedDocument::credit_note)
        reason = reason_of_credit_note(kind);
    // No reason could be found: the line is refused, with a further hint only if the kind of
    // document is unknown.
    if (reason.empty())
        wrong = {refusal::not_in_table, DBPA::reason.id,
            listed == ListedDocument::unknown ? MGetString(text_id::TXFN) : ""};
    item.set(DBPA::reason, reason);
    given.push_back(DBPA::reason);
}

// A barcode that its card has whole can't have been changed there.
void ListLine::find_shortened_numbers()
{
    // Looked up only if there is something to repair. The value that was there before is
    // preferred, then that of a card; with neither the line is refused, as the lost digits can't
    // be told.
    const std::vector<std::byte> left = shortened.empty() ? std::vector<std::byte>() : as_it_left(record);
    for (const auto& [field, text] : shortened)
        if (!left.empty() && is_short_for(text, stored::text(field.in(ConstBytes(left)))))
            field.copy(left, record);
        else if (const std::string whole = list.has_cards()
                     ? number_behind(*wish.archive, record, field, text, cards.last_known_card())
                     : std::string();
                 !whole.empty())
            stored::put_text(field.in(std::span(record)), whole);
        else
            wrong = {refusal::number_shortened, field.id};
}

// A spreadsheet makes 123 of the invoice 000123, and mar-26 of 3/2026: it's that one of the same day.
void ListLine::find_known_number()
{
    RecordRef<DBPA::Stored> item {std::span(record)};
    const std::string listed = item[DBPA::document];
    // Without party and date there is nothing to compare with, and a number that no spreadsheet
    // would have written so needs no search.
    if (item.blank(DBPA::party) || item.blank(DBPA::document_date) || as_rewritten(listed).empty())
        return;
    const std::string year = database::item_reference(item[DBPA::document_date], {});
    std::vector<std::string> found;
    for (const auto& known : scan(DBPA::by_document(utf8_to_capitals(item[DBPA::party]), year))) {
        const std::string number = known[DBPA::document];
        if (known[DBPA::document_date] != item[DBPA::document_date])
            continue;
        // The number exists on that day exactly as listed, so it is right.
        if (number == listed)
            return;
        // Asked in both directions, because either the list or the stored item may have the
        // rewritten form.
        if (is_rewritten(listed, number) || is_rewritten(number, listed))
            found.push_back(number);
    }
    // With 000123 as the only match, 123 becomes 000123. If that day also has 0123, neither can be
    // chosen and 123 stays.
    if (found.size() == 1)
        item.set(DBPA::document, found.front());
}

bool ListLine::lacks_balance() const
{
    // An empty balance matters only if other lines have one; otherwise the whole column is bare.
    return is_among(empty, DBPA::balance) && list.has_figures_in(DBPA::balance);
}

// What an earlier list had to write in the second field, since its next word had no room in the first.
bool ListLine::is_end_of_name(ConstBytes card, const Field& name, const Field& more) const
{
    // Both are needed: the second field must read on from a full first one, and must have come
    // from a list. What a person wrote there himself isn't an end.
    return rules::goes_on(stored::characters(name.in(card)), name.length, stored::characters(more.in(card)))
        && was_listed(more, card);
}

void ListLine::complete_name(ConstBytes card, const Field& name, const Field& more)
{
    if (!has(name))
        return;
    // An earlier call has spread the name over both fields. That is put back, so that the name is
    // divided anew against this card.
    if (name_goes_on) {  // as it would on a new card
        stored::put_characters(name.in(std::span(record)), long_name);
        stored::put_text(more.in(std::span(record)), "");
        leave_out(more);
    }
    const bool has_new_name = !stored::is_blank(name, record) && !is_same(name, record, card);
    // A new, shorter name would leave the end of the old one standing in the second field.
    // Counting that field as given, though blank, lets it go.
    const bool loses_end = has_new_name && stored::is_blank(more, record) && is_end_of_name(card, name, more);
    if (loses_end)
        add(more);
    // The name fitted into its field, so there is nothing to divide.
    if (long_name.empty())
        return;
    const bool had_no_more = stored::is_blank(more, record);
    // If the old end goes, the name is divided as if the card's second field were blank; otherwise
    // what the card has there is taken into account.
    if (const std::int32_t answer
        = take_long_name(record, loses_end ? ConstBytes(blank) : card, name, more, long_name))
        cards.warn(answer, name.id);
    // Remembered only if the second field was filled by this step, since a later call would
    // otherwise clear what the line itself says there.
    name_goes_on = had_no_more && !stored::is_blank(more, record);
    if (!stored::is_blank(more, record))
        add(more);
}

bool ListLine::complete()
{
    // Articles are asked first, whatever the lines are. Parties and payment terms are completed
    // without a way to refuse the line; the other two may answer false.
    if (wish.archive->code == DBMG::code)
        return complete_article();
    if (list.lines_are != PartyLines::cards)
        return complete_site_or_contact();
    if (wish.archive->code == DBCF::code)
        complete_party();
    if (wish.archive->code == TBPG::code)
        complete_payment_terms();
    return true;
}

void ListLine::complete_payment_terms()
{
    RecordRef<TBPG::Stored> terms {std::span(record)};
    const auto known = find_record(TBPG::by_code(utf8_to_capitals(terms[TBPG::CPCD])));
    // The whole description if it was too long for its field, since kind or days may stand in the
    // part cut off.
    const std::string description = long_name.empty() ? terms[TBPG::CPDE] : long_name;
    // Lines that this program wrote, or whose earlier state is known, are taken as they stand:
    // what is empty there is meant so.
    const bool is_from_here = was_exported() || !as_it_left(record).empty();
    const bool lacks_kind = terms.blank(TBPG::CPtp) && !is_from_here;
    // The stored kind stands in the record for what follows, but doesn't count as given by the
    // line.
    if (lacks_kind && !known.blank(TBPG::CPtp)) {
        leave_out(TBPG::CPtp);
        terms.set(TBPG::CPtp, known[TBPG::CPtp]);
    } else if (lacks_kind) {
        const rules::PaymentKind kind = payment_kind_in(description);
        if (kind == rules::PaymentKind::none) {
            cards.warn(warning::payment_kind_missing, TBPG::CPtp.id);
        } else {
            terms.set(TBPG::CPtp, static_cast<std::int32_t>(kind));
            add(TBPG::CPtp);
        }
    }
    if (is_from_here || !terms.blank(TBPG::CPTI))
        return;
    // "TRA LE RATE" in the heading says that the columns have the days between instalments.
    // Otherwise titles without ids mean that each is counted from the invoice.
    const bool names_distance = to_capitals(list.heading).find("TRA LE RATE") != std::string::npos;
    const bool has_each = list.has_titles && !list.has_ids && !names_distance;
    if (!complete_payment_days(
            description, terms, known, *this, has_each ? DayColumns::from_invoice : DayColumns::as_on_card))
        cards.warn(warning::payment_days_unclear);
}

bool ListLine::left_from_here() const
{
    return list.is_exported || list.has_ids || !as_it_left(record).empty();
}

// Such a line has all its figures, and one that was typed below hasn't.
bool ListLine::was_exported() const
{
    // One empty figure is enough to make it a typed line, which `complete_payment_terms()` then
    // completes like one of another program.
    return list.is_exported && std::ranges::none_of(empty, [](const Field& field) {
        return field.type == item_type::integer || field.type == item_type::fixed;
    });
}

// Behind the last title: a text with the separator in it has moved the others.
bool ListLine::has_more_cells()
{
    IEMField cell;
    // `take_cell()` sees only the columns of the list; this reads on in the same line, up to the
    // first cell with text. Without titles there is no end to be behind, and the answer is false.
    while (list.has_titles && !is_behind_titles && list.file.next_field(cell))
        is_behind_titles = !cell.text.empty();
    return list.has_titles && is_behind_titles;
}

bool ListLine::has_day_as_code() const
{
    const Field key = key_field(*wish.archive);
    if (!list.has_cards() || list.is_exported || key.type != item_type::text)
        return false;
    const std::string code = stored::text(key.in(ConstBytes(record)));
    // A code that looks like a day may be what a spreadsheet made of another. If a card already
    // has it so, it is accepted.
    return shows_day(code) && !has_card_with_code(wish.archive->code, to_capitals(code));
}

// The cells of the line that has been read, as they stand there.
void ListLine::look_again(const std::function<void(Code field, std::string_view text)>& look)
{
    IEMField cell;
    // Goes back to the start of the line at hand, and `finish()` ends it again, even if the line
    // has fewer cells than the list has columns.
    list.file.again();
    for (const IndexColumn& field : list.fields) {
        if (!list.file.next_field(cell))
            break;
        look(field.item.id, cell.text);
    }
    list.file.finish();
}

// Its totals: they name no article, and no quantity that could be lost.
bool ListLine::is_below_list()
{
    // A list without one of these columns isn't held back by it; one that has them needs both
    // cells blank.
    bool is_below = true;
    look_again([&](Code id, std::string_view text) {
        is_below &= (id != DBRM::article.id && id != DBRM::quantity.id) || trim(text).empty();
    });
    return is_below;
}

// "Totale 153 schede" is no customer, nor an article, whatever column it stands in: such a line has figures
// at most beside that word.
bool ListLine::is_count_of_cards()
{
    // Both look at the same bytes. Each is read only after the archive's code has been compared,
    // as it means nothing for another archive.
    const RecordView<DBCF::Stored> party(record);
    const RecordView<DBPA::Stored> item(record);
    const bool is_article = wish.archive->code == DBMG::code || list.has_stock();
    // A VAT number or tax code shows a real party, whatever it is called, as a number or date of a
    // document shows a real item.
    const bool is_party
        = wish.archive->code == DBCF::code && party.blank(DBCF::CFPI) && party.blank(DBCF::CFcf);
    const bool is_no_invoice
        = wish.archive->code == DBPA::code && item.blank(DBPA::document) && item.blank(DBPA::document_date);
    // Looked for in the whole line first, so that the cells are gone through again only for the
    // few lines that have the word.
    if ((!is_article && !is_party && !is_no_invoice)
        || to_capitals(list.file.record()).find("TOTAL") == std::string::npos)
        return false;
    std::string first;
    bool is_code = false;
    bool has_figure = false;
    int texts = 0;
    bool has_counted_text = false;  // "clienti: 180"
    look_again([&](Code id, std::string_view text) {
        const bool is_text = std::ranges::any_of(text, kt2isalpha);
        const bool has_digit = std::ranges::any_of(text, is_digit);
        has_figure |= has_digit;
        // The first cell with text is kept for its word, and the cells after it are only counted.
        // A digit in any of them, the first included, is a figure.
        if (!first.empty()) {
            texts += is_text;
            has_counted_text |= is_text && has_digit;
        } else if (first = folded(trim(text)); !first.empty())
            is_code = id == DBCF::CFCD.id;
    });
    // "TOTALE 153 SCHEDE" gives "TOTALE"; without a blank or colon the whole cell is the word.
    const std::string_view word = std::string_view(first).substr(0, first.find_first_of(" :"));
    if ((word != "TOTALE" && word != "TOTALI") || (is_article && has_record(DBMG::by_code(first))))
        return false;
    // More than the word itself in the cell: "Totale 153 schede" is a count for its digits, if no
    // other cell has letters. An open item has an amount anyway and stock a quantity, so there a
    // figure proves nothing.
    if (first != word)  // "Totale Energie" may owe something
        return has_figure && texts == 0 && !is_no_invoice && !list.has_stock();
    // The word alone counts if only figures follow. In the column of codes "TOTALE" beside
    // "clienti: 180" is a count too, but beside a plain name it is a customer.
    return texts == 0 || (is_code && texts == 1 && has_counted_text);  // TOTALE may be a customer's code
}

}
