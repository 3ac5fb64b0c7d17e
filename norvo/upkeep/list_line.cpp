#include "norvo/upkeep/list_line.h"

#include "common/arrivals.h"
#include "common/errors.h"
#include "common/lists.h"
#include "common/spreadsheets.h"
#include "common/upkeep.h"
#include "database/archive.h"
#include "kt4/base/text.h"
#include "kt4/files/delimited.h"
#include "norvo/accounting/reasons.h"
#include "norvo/cards/field_checks.h"
#include "norvo/cards/rewritten_cells.h"
#include "norvo/exchange/cards/known_cards.h"
#include "norvo/exchange/cards/typed_text.h"
#include "norvo/session/columns.h"
#include "norvo/session/company_records.h"
#include "norvo/trade/article_lookup.h"
#include "norvo/trade/article_units.h"
#include "norvo/trade/nations.h"
#include "norvo/trade/sale_prices.h"
#include "norvo/trade/table_values.h"
#include "norvo/upkeep/amounts.h"
#include "norvo/upkeep/archive_import.h"
#include "norvo/upkeep/given_fields.h"
#include "norvo/upkeep/party_text.h"
#include "norvo/upkeep/payment_days.h"
#include "norvo/upkeep/unit_names.h"
#include "norvo/warehouse/article_pricing.h"
#include "records/DBCF.h"
#include "records/DBEF.h"
#include "records/DBLI.h"
#include "records/DBLP.h"
#include "records/DBMG.h"
#include "records/DBPA.h"
#include "records/DBPE.h"
#include "records/DBRM.h"
#include "records/TBAI.h"
#include "records/TBCC.h"
#include "records/TBPG.h"
#include "records/TBSC.h"
#include "records/TBVA.h"
#include "records/TBXF.h"
#include "rules/account_code.h"
#include "rules/article_prices.h"
#include "rules/row_values.h"
#include "rules/stock.h"
#include "rules/vat_number.h"

#include <algorithm>

namespace norvo {

ListLine::ListLine(const TextImport& wish, ListFile& list, CardImport& cards)
    : record(list.blank_record())
    , wish(wish)
    , list(list)
    , cards(cards)
    , blank(record)
{
}

Result ListLine::read()
{
    const Kt2Image image = LockCard(*wish.archive, record);
    std::ranges::copy(blank, record.begin());
    ListCells::operator=({});
    const Result read = IEMCopyType(list.type, list.file, image,
        [this](std::int32_t number, const IEMColumn* column, const IEMField* cell) {
            return cell ? take_cell(number, *column, cell->text) : 0;
        });
    if (read < 0)
        return read;
    const std::vector<std::byte> left = as_it_left(record), says = record;
    take_countries_off();
    complete_postcodes();
    find_named_cards();
    if (!document.empty())
        find_reason();
    find_shortened_numbers();
    for (const Field& field : given)
        if (!left.empty() && field.is_same(says, left))
            field.copy(left, record);
    return read;
}

// The number of the only price list that has this name, or 0.
static std::int32_t price_list_called(std::string_view name)
{
    std::int32_t number = 0;
    for (const auto& list : scan(DBLI::by_number())) {
        if (folded(list.characters(DBLI::description)) != folded(trim(name)))
            continue;
        if (number != 0)
            return 0;
        number = list[DBLI::LINR];
    }
    return number;
}

// 1: it stands in the record, or has no place there.
std::int32_t ListLine::take_cell(std::int32_t number, const IEMColumn& column, std::string_view text)
{
    has_text |= !text.empty();
    if (column.path.empty()) {
        if (number == list.kinds)
            letter = ListFile::kind_in(text);
        const auto behind = list.fields.begin() + number - 1;
        is_behind_titles |= !text.empty()
            && std::ranges::all_of(behind, list.fields.end(),
                [](const IndexColumn& field) { return steps_of(field).empty() && field.title.empty(); });
        if (wish.archive->code == DBPA::code && called.empty()
            && repeats_code(*wish.archive, behind->title)) {
            called = text;
            letter = ListFile::letter_in(behind->title);
        }
        if (names_unit_of_price(*wish.archive, behind->title))
            unit = text;
        return 1;
    }
    const Field* const known = list.field_of(number);
    if (!known)
        return 0;
    if (list.deletes_cards() && !is_in_key(*known)) {
        if (list.has_cards() && known == name_field(*wish.archive)) {
            stored::put_text(known->in(std::span(record)), to_utf8(text));
            given.push_back(*known);
        }
        return 1;  // whatever else it says, the same card goes
    }
    if (is_formula_error(text)) {
        wrong = {refusal::cell_is_formula_error, known->id};
        return 1;
    }
    if (text.empty() && is_tick(*known))
        return 1;  // neither yes nor no: it stays
    given.push_back(*known);
    if (text.empty())
        empty.push_back(*known);
    if (list.fields[static_cast<std::size_t>(number) - 1].title == "CAP")
        postcodes.push_back(*known);
    if (known->type == item_type::text)
        return take_text(*known, text);
    std::int32_t entry = is_place_in_list(*known) ? cards.named_entry(known->id, text) : 0;
    if (entry == 0 && list.has_cards())
        entry = take_country(*known, text);
    if (entry == 0 && !text.empty() && wish.archive->code == TBPG::code && known->id == TBPG::CPtp.id
        && !has_only_digits(text)) {
        entry = static_cast<std::int32_t>(payment_kind_in(text));
        if (entry == 0) {  // the description or the stored card may say it
            if (list.is_exported || list.has_ids)
                cards.warn(warning::payment_kind_missing, known->id);
            given.pop_back();
            return 1;
        }
    }
    const bool is_price_list = known->id == DBCF::CFli.id || known->id == DBLP::price_list.id;
    if (entry == 0 && is_price_list && !text.empty() && !has_only_digits(text)) {
        entry = price_list_called(text);
        if (entry == 0 && !is_digit(text.front())) {
            wrong = {refusal::not_in_archive, known->id, MGetString(text_id::TXLN)};
            return 1;
        }
    }
    if (entry > 0)
        stored::put_number(known->in(std::span(record)), entry);
    return entry > 0 ? 1 : 0;
}

// Without what other programs write around it, or in its place.
std::string ListLine::own_code(const Field& field, std::string_view text) const
{
    const bool is_of_price = wish.archive->code == DBLP::code && field.id == DBLP::currency.id;
    if (is_of_price || names_one_of(TBVA::code, field))
        return currency_in(text);
    if (names_one_of(TBSC::code, field))
        return discount_code_in(text);
    if (wish.archive->code == DBPA::code && field.id == DBPA::year.id)
        return two_digits_of_year(text);
    return std::string(names_one_of(TBAI::code, field) ? vat_code_in(text) : text);
}

// Firms without a code for electronic invoices have 0000000, of which a spreadsheet leaves 0, and those
// abroad
// XXXXXXX.
static bool names_nobody(std::string_view office)
{
    const std::string code = to_capitals(trim(office));
    return code.find_first_not_of('0') == code.npos || code.find_first_not_of('X') == code.npos;
}

// 1: it stands in the record, or has no place there.
std::int32_t ListLine::take_text(const Field& field, std::string_view text)
{
    if (wish.archive->code == DBCF::code && field.id == DBCF::CFuu.id && !text.empty()
        && names_nobody(text)) {
        empty.push_back(field);
        return 1;
    }
    if (wish.archive->code == DBCF::code && field.id == DBCF::CFCC.id) {
        iban = iban_in(text);
        if (!iban.empty())
            return 1;
    }
    if (wish.archive->code == DBPA::code && field.id == DBPA::reason.id) {
        const ListedDocument listed = document_in(text);
        const bool is_document = listed == ListedDocument::invoice || listed == ListedDocument::credit_note;
        if (list.names_documents || (is_document && !has_record(TBCC::by_code(to_capitals(text))))) {
            document = trim(text);
            given.pop_back();
            return 1;
        }
    }
    if (list.has_stock() && field.id == DBRM::unit.id) {
        unit = text;
        return 1;
    }
    if (list.is_of_supplier && field.id == DBMG::unit.id) {  // which the article has already
        stored::put_characters(field.in(std::span(record)), text);
        return 1;
    }
    const bool is_vat_number = list.has_cards() && cards.holds_vat_number(field.id);
    std::string code
        = is_vat_number ? vat_number_in_one(rules::without_country(text)) : own_code(field, text);
    if (!code.empty() && names_one_of(TBSC::code, field)
        && !has_card_with_code(TBSC::code, to_capitals(code))) {
        wrong = {refusal::not_in_table, field.id, MGetString(text_id::TXSC)};
        return 1;
    }
    if (names_document(field) && is_too_long(code, field.length)) {
        if (trim(code).size() > field.length)
            cards.warn(warning::number_without_beginning, field.id);
        code = std::string(end_of_number(code, field.length));
    }
    if (is_shortened(code))
        shortened.emplace_back(field, code);
    if (is_vat_number)
        vat_numbers.emplace_back(field, code);
    else if (names_other_cards(wish.archive->code, field))
        named_cards.emplace_back(field, code);
    else if (is_too_long(code, field.length) && !may_cut(field, code))
        return 1;
    if (code == text)
        return 0;
    stored::put_characters(field.in(std::span(record)), code);
    return 1;
}

static bool is_plain_code(std::string_view code)
{
    return std::ranges::all_of(
        code, [](char sign) { return is_digit(sign) || kt2isalpha(sign) || sign == '.' || sign == '-'; });
}

// C0000012 may be one of ours that somebody mistyped.
static bool is_long_code_of_other_program(std::string_view code)
{
    const bool looks_like_ours = strnicmp(code, "C", 1) == 0 || strnicmp(code, "F", 1) == 0;
    return is_plain_code(code) && !is_too_long(code, DBCF::CFCA.length)
        && !(looks_like_ours && has_only_digits(code.substr(1)));
}

// False: what is left of it would be another's code.
bool ListLine::may_cut(const Field& field, std::string_view text)
{
    const bool is_party = wish.archive->code == DBCF::code;
    if (is_party && field.id == DBCF::CFCD.id && knows_or_asks_whose()
        && is_long_code_of_other_program(trim(text))) {
        long_code = trim(text);
        return false;
    }
    if (is_party && field.id == DBCF::CFDE.id) {
        long_name = trim(text);
        return true;
    }
    if (wish.archive->code == DBMG::code && field.id == DBMG::description.id) {
        long_name = trim(text);
        return true;
    }
    if (wish.archive->code == TBPG::code && field.id == TBPG::CPDE.id)
        long_name = trim(text);
    if (!list.has_cards() || names_card(wish.archive->code, field.offset)) {
        wrong = {refusal::code_too_long, field.id};
        return false;
    }
    constexpr std::size_t letters_of_province = 2;  // Parma isn't PA
    const bool is_office = is_party && field.id == DBCF::CFuu.id;
    const bool is_cut = !is_office && field.length != letters_of_province;
    if (!is_cut)
        given.pop_back();
    const auto left_out = is_office ? warning::code_of_no_office : warning::letters_alone_fit;
    cards.warn(is_cut ? warning::text_was_cut : left_out, field.id);
    return is_cut;
}

bool ListLine::is_tick(const Field& field) const
{
    return list.has_cards() && is_place_in_list(field) && cards.named_entry(field.id, "si") > 0;
}

bool ListLine::is_in_key(const Field& field) const
{
    if (wish.archive->code == DBLP::code)
        return field.id == DBLP::price_list.id || field.id == DBLP::article.id;
    const database::Key& key = database::key_of(*database::find_archive(wish.archive->code), 1);
    if (key.repeats)
        return true;  // all that a card has tells it from its equals
    return std::ranges::any_of(key.segments, [&](const database::Segment& part) {
        return part.offset < field.offset + field.length && field.offset < part.offset + part.length;
    });
}

bool ListLine::names_document(const Field& field) const
{
    const std::size_t invoices = DBEF::document.front().offset;
    return cards.holds_document_number(field.id)
        || (wish.archive->code == DBEF::code && field.offset >= invoices
            && field.offset < invoices + DBEF::document.size() * DBEF::Document::Stored::length);
}

bool ListLine::names_one_of(Code table, const Field& field) const
{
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
    const bool is_code
        = (field.id == DBCF::CFCI.id || field.id == DBPE::PECI.id) && trim(text).size() == letters;
    const std::int32_t nation = is_nation || is_code ? nation_called(text) : 0;
    if (nation == 0 || is_nation)
        return nation;
    nation_of_code = nation;
    return iso_place(nation);
}

// A list of changes may leave the country out, which the stored card has.
std::string ListLine::country_of(Code number) const
{
    if (number == DBCF::CFPI.id) {
        const RecordView<DBCF::Stored> party(record);
        const auto known = find_record(DBCF::by_code(to_capitals(party[DBCF::CFCD])));
        if (known && party[DBCF::CFCI] == 0 && party[DBCF::CFNA] == 0)
            return country_letters(number, known.bytes());
    }
    if (number == DBPE::PEPI.id) {
        const RecordView<DBPE::Stored> payee(record);
        const auto known = find_record(DBPE::by_code(to_capitals(payee[DBPE::PECD])));
        if (known && payee[DBPE::PECI] == 0)
            return country_letters(number, known.bytes());
    }
    return country_letters(number, record);
}

// So is whoever names no country, neither in his line nor in his card.
bool ListLine::is_italian() const
{
    if (wish.archive->code == DBPE::code) {
        const std::string country = country_of(DBPE::PEPI.id);
        return country.empty() || country == "IT";
    }
    if (wish.archive->code != DBCF::code)
        return true;
    const auto names_none
        = [](const auto& party) { return party[DBCF::CFCI] == 0 && party[DBCF::CFNA] == 0; };
    const RecordView<DBCF::Stored> party(record);
    const auto known = find_record(DBCF::by_code(to_capitals(party[DBCF::CFCD])));
    return (names_none(party) && names_none(known)) || country_of(DBCF::CFPI.id) == "IT";
}

// A new card's country is Italy unless the line says otherwise; so are the provinces whose postcodes
// begin so.
void ListLine::complete_postcodes()
{
    for (const Field& field : postcodes) {
        const auto province = wish.archive->code == DBCF::code
            ? list.field_at(static_cast<std::size_t>(field.offset) + field.length)
            : nullptr;
        const std::string whole = postcode_with_zeros(stored::text(field.in(ConstBytes(record))),
            province ? stored::text(province->in(ConstBytes(record))) : "");
        if (!whole.empty() && is_italian())
            stored::put_text(field.in(std::span(record)), whole);
    }
}

// "DE811907980" where another column says "DE". What this program has exported stays as it was.
void ListLine::take_countries_off()
{
    for (const auto& [field, text] : vat_numbers) {
        const std::string country = country_of(field.id);
        const std::string_view typed = text;
        if (const std::string whole = vat_number_with_zeros(text); !whole.empty() && is_italian()) {
            stored::put_text(field.in(std::span(record)), whole);
            continue;
        }
        const std::string_view number = list.is_exported ? typed : number_without(country, typed);
        if (is_too_long(number, field.length))
            wrong = {refusal::vat_number_too_long, field.id};
        else if (number != typed)
            stored::put_characters(field.in(std::span(record)), number);
    }
}

std::string ListLine::title_of(const Field& field) const
{
    const auto shown
        = std::ranges::find(list.fields, field.id, [](const IndexColumn& one) { return one.item.id; });
    return shown == list.fields.end() ? std::string() : std::string(shown->title);
}

// Which customers or suppliers a field means; `otherwise` where neither its title nor the reason tells.
char ListLine::letter_of(const Field& field, char otherwise) const
{
    const std::string title = title_of(field);
    if (title == "Cliente")
        return 'C';
    if (title.starts_with("Fornitore") || title.starts_with("Produttore"))
        return 'F';
    if (const char party = list.party_in(document))
        return party;
    Reason reason;
    const bool has_reason = wish.archive->code == DBPA::code
        && ReadCausCont(to_capitals(RecordView<DBPA::Stored>(record)[DBPA::reason]), &reason) != 0;
    return !has_reason ? otherwise : is_purchase(reason) ? 'F' : 'C';
}

// 72 may be who was 0072 in the program before. The name beside it tells.
bool ListLine::is_anothers_but_for_zeros(const std::string& listed, const std::string& found) const
{
    if (!has_only_digits(trim(listed)) || trim(called).empty())
        return false;
    const auto party = find_record(DBCF::by_code(found));
    return party && party[DBCF::CFCA] != trim(listed) && !is_called(found, called);
}

// Where a customer and a supplier are called the same, a reason of ours may tell which one is meant.
std::int32_t ListLine::find_card(const Field& field, char of_kind, std::string& text) const
{
    if (of_kind == 0 && field.id == DBPA::party.id && has_only_digits(trim(text))) {
        if (!trim(called).empty())
            return find_numbered_party(called, text);
        of_kind = list.party_by_reason(document);
    }
    const std::string typed = text;
    const std::int32_t refused = find_named_card(wish.archive->code, field, of_kind, text);
    const std::string code = to_capitals(trim(text));
    const bool may_be_others
        = of_kind != 0 && !rules::is_numbered_party(code) && !list.is_exported && !list.has_ids;
    if (refused == 0 && field.id == DBPA::party.id && may_be_others && has_card_with_code(DBCF::code, code)
        && code[0] != of_kind)
        return refusal::nobody_called_so;  // a customer's code there, and a supplier's here
    if (refused == 0 && field.id == DBPA::party.id && is_anothers_but_for_zeros(typed, code)) {
        text = typed;
        return refusal::nobody_called_so;
    }
    const bool is_doubtful = of_kind == 0 && refused == refusal::several_called_so;
    const char kind = is_doubtful ? list.party_by_reason(document) : char();
    if (kind == 0)
        return refused;
    text = typed;
    return find_named_card(wish.archive->code, field, kind, text);
}

// A list of open items has the names of customers beside their codes, which may be missing, or those that
// they had before and that no card here has.
bool ListLine::find_by_name(const Field& field, std::string& code) const
{
    std::string name = called;
    const bool has_code = !trim(code).empty();
    if (field.id != DBPA::party.id || name.empty()
        || (has_code && has_card_with_code(DBCF::code, to_capitals(code)))
        || find_card(field, letter_of(field, letter ? letter : list.letter), name) != 0)
        return false;
    const auto party = find_record(DBCF::by_code(name));
    if (!party || (has_code && !party.blank(DBCF::CFCA)))
        return false;
    code = name;
    return true;
}

// By what lists call them; the record gets their codes.
void ListLine::find_named_cards()
{
    for (auto& [field, text] : named_cards) {
        const std::string typed = text;
        const char of_kind = letter_of(field, list.letter ? list.letter : letter);
        const std::int32_t refused = find_card(field, of_kind, text);
        const bool is_called_so = find_by_name(field, text);
        if (refused == refusal::named_card_missing)
            wrong = {refused, field.id, title_of(field) + " «" + to_utf8(trim(typed)) + "»"};
        else if (refused && !is_called_so)
            wrong = {refused, field.id, text == typed ? "" : "Schede: " + text};
        else if (text != typed) {
            stored::put_text(field.in(std::span(record)), text);
            forget_as_empty({field});
        }
    }
}

// An invoice needs none. What may be a credit note is refused.
void ListLine::find_reason()
{
    RecordRef<DBPA::Stored> item {std::span(record)};
    const char kind = to_capitals(item[DBPA::party]).starts_with('F') ? 'F' : 'C';
    const bool is_ours = opens_items_of(kind, document);
    const ListedDocument listed = list.document_in(document);
    if (!is_ours && (listed == ListedDocument::invoice || listed == ListedDocument::unsaid))
        return;
    std::string reason;
    if (is_ours)
        reason = to_capitals(document);
    else if (listed == ListedDocument::credit_note)
        reason = reason_of_credit_note(kind);
    if (reason.empty())
        wrong = {refusal::not_in_table, DBPA::reason.id,
            listed == ListedDocument::unknown ? MGetString(text_id::TXFN) : ""};
    item.set(DBPA::reason, reason);
    given.push_back(DBPA::reason);
}

// A barcode that its card has whole can't have been changed there.
void ListLine::find_shortened_numbers()
{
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

bool ListLine::lacks_balance() const
{
    return is_among(empty, DBPA::balance) && list.has_figures_in(DBPA::balance);
}

// What has been worked out for a line stands in it, though its own cell had nothing.
void ListLine::forget_as_empty(const std::vector<Field>& found)
{
    std::erase_if(empty, [&](const Field& field) { return is_among(found, field); });
}

// Of customers and suppliers who are new here.
bool ListLine::knows_or_asks_whose() const
{
    return wish.does == TextImport::Does::store && (list.letter != 0 || wish.by == ImportedBy::person);
}

// Of a customer or supplier, as his line says it or the whole list.
char ListLine::letter_of_kind() const
{
    return letter != 0 ? letter : list.letter;
}

// In the program before, of somebody who has come from it.
static bool is_code_there(const std::string& code)
{
    std::string own = code;
    return find_named_card(DBPA::code, DBPA::party, 0, own) != 0 || own != code;
}

// FER01 is a customer there, and CHI01 a supplier. What left from here has our codes, whatever they are.
bool ListLine::is_of_other_program(const std::string& code) const
{
    if (!knows_or_asks_whose() || code.empty())
        return false;
    if (has_only_digits(code) || !long_code.empty())
        return true;
    if (!is_plain_code(code) || code.size() == 1 || rules::is_numbered_party(code) || list.is_exported
        || list.has_ids || !as_it_left(record).empty())
        return false;
    if (const char kind = letter_of_kind())
        return code[0] != kind;
    return !has_card_with_code(DBCF::code, code) && (list.has_codes_of_names || is_code_there(code));
}

// "Cliente" may stand over names or over codes, and these may be the other program's. Whoever is called a
// supplier gets a supplier's code.
void ListLine::complete_code()
{
    using enum rules::AccountKind;
    RecordRef<DBCF::Stored> party {std::span(record)};
    const std::string listed = to_capitals(long_code.empty() ? party[DBCF::CFCD] : long_code);
    if (is_of_other_program(listed)) {
        if (!party.blank(DBCF::CFCA))
            return void(wrong = {refusal::neither_customer_nor_supplier, DBCF::CFCD.id});
        party.set(DBCF::CFCA, listed).set(DBCF::CFCD, "");
        forget_as_empty({DBCF::CFCA});
        add_once(given, DBCF::CFCA);
    }
    if (!party.blank(DBCF::CFCD))
        return;
    const std::string name = to_capitals(party[DBCF::CFDE]);
    const rules::AccountKind kind = rules::account_kind(name);
    if ((kind == customer || kind == supplier) && has_only_digits(name.substr(1))) {
        party.set(DBCF::CFCD, name);
        std::erase_if(given, [](const Field& field) { return field.id == DBCF::CFDE.id; });
        if (!has_card_with_code(DBCF::code, name))
            wrong = {refusal::not_in_table, DBCF::CFCD.id};
    } else if (party[DBCF::summary] > static_cast<int>(TBXF::customer_summaries.size())) {
        party.set(DBCF::CFCD, "F");
    } else if (const char listed_kind = letter_of_kind()) {
        party.set(DBCF::CFCD, std::string(1, listed_kind));
    } else if (!party.blank(DBCF::summary)) {
        party.set(DBCF::CFCD, "C");
    }
    add_once(given, DBCF::CFCD);
}

// The list of codes has one place for all countries outside the Union: the papers need the name.
void ListLine::complete_nation()
{
    RecordRef<DBCF::Stored> party {std::span(record)};
    if (nation_of_code == 0 || party[DBCF::CFCI] != outside_union || !party.blank(DBCF::CFNA))
        return;
    party.set(DBCF::CFNA, nation_of_code);
    forget_as_empty({DBCF::CFNA});
    add_once(given, DBCF::CFNA);
}

// Private customers may stand in a list by these alone, and firms by a "Nome".
void ListLine::join_names()
{
    RecordRef<DBCF::Stored> party {std::span(record)};
    const bool has_surname = !party.blank(DBCF::CFCM);
    if (!party.blank(DBCF::CFDE) || (!has_surname && party.blank(DBCF::CFNM))
        || has_card_with_code(DBCF::code, to_capitals(party[DBCF::CFCD])))
        return;
    const std::string name(trim(party[DBCF::CFCM] + ' ' + party[DBCF::CFNM]));
    if (is_too_long(from_utf8(name), DBCF::CFDE.length))
        long_name = from_utf8(name);
    else
        party.set(DBCF::CFDE, name);
    forget_as_empty({DBCF::CFDE});
    add_once(given, DBCF::CFDE);
    if (has_surname)
        return;
    party.set(DBCF::CFNM, "");
    std::erase_if(given, [](const Field& field) { return field.id == DBCF::CFNM.id; });
}

// What an earlier list had to write in the second field, since its next word had no room in the first.
bool ListLine::is_end_of_name(ConstBytes card, const Field& name, const Field& more) const
{
    const std::string_view end = stored::characters(more.in(card));
    const std::size_t word = std::min(end.find(' '), end.size());
    return !end.empty() && stored::characters(name.in(card)).size() + 1 + word > name.length
        && was_listed(more, card);
}

void ListLine::complete_name(ConstBytes card, const Field& name, const Field& more)
{
    if (!is_among(given, name))
        return;
    if (name_goes_on) {  // as it would on a new card
        stored::put_characters(name.in(std::span(record)), long_name);
        stored::put_text(more.in(std::span(record)), "");
        std::erase_if(given, [&](const Field& field) { return field.id == more.id; });
    }
    const bool has_new_name = !stored::is_blank(name, record) && !is_same(name, record, card);
    const bool loses_end = has_new_name && stored::is_blank(more, record) && is_end_of_name(card, name, more);
    if (loses_end)
        add_once(given, more);
    if (long_name.empty())
        return;
    const bool had_no_more = stored::is_blank(more, record);
    if (const std::int32_t answer
        = take_long_name(record, loses_end ? ConstBytes(blank) : card, name, more, long_name, given))
        cards.warn(answer, name.id);
    name_goes_on = had_no_more && !stored::is_blank(more, record);
    if (!stored::is_blank(more, record))
        forget_as_empty({more});
}

// What an article's description has no room for stands in its extended one, which documents print below.
void ListLine::complete_name()
{
    if (wish.archive->code == DBMG::code) {
        const std::string code = to_capitals(RecordView<DBMG::Stored>(record)[DBMG::MGCD]);
        return complete_name(
            find_record(DBMG::by_code(code)).bytes(), DBMG::description, DBMG::long_description);
    }
    join_names();
    const std::string code = to_capitals(RecordView<DBCF::Stored>(record)[DBCF::CFCD]);
    complete_name(find_record(DBCF::by_code(code)).bytes(), DBCF::CFDE, DBCF::CFDX);
}

void ListLine::complete_account()
{
    if (iban.empty())
        return;
    std::erase_if(given, [](const Field& field) { return field.id == DBCF::CFCC.id; });
    if (const std::int32_t answer = take_iban(RecordRef<DBCF::Stored>(record), iban, wish.pass, given))
        return cards.warn(answer, DBCF::CFCC.id);
    forget_as_empty({DBCF::CFCB, DBCF::CFIC, DBCF::CFII, DBCF::CFCC});
}

void ListLine::complete_article()
{
    const RecordView<DBMG::Stored> article(record);
    if (article[DBMG::description].empty() && !has_record(DBMG::by_code(to_capitals(article[DBMG::MGCD]))))
        cards.warn(warning::article_without_name);
    find_content_of_second_unit();
    find_price_without_vat();
    find_price_by_markup();
}

static bool names_pieces(std::string_view unit)
{
    static constexpr std::string_view pieces[]
        = {"PZ", "NR", "N", "NUM", "CAD", "BT", "BOTT", "FL", "LT", "L", "KG", "GR", "MT", "M", "MQ"};
    std::string name = to_capitals(trim(unit));
    std::erase(name, '.');
    return std::ranges::count(pieces, name) > 0;
}

void ListLine::complete_stock()
{
    RecordRef<DBRM::Stored> counted {std::span(record)};
    Filed<DBMG::Stored> article;
    if (!trim(unit).empty() && find_sold_article(to_capitals(counted[DBRM::article]), article).ok())
        counted.set(DBRM::unit, unit_called(unit, units_of(article)));
}

// What a supplier counts by, or a list of prices, stays out of the article: the prices become those of its
// own unit.
bool ListLine::takes_prices_of_unit(RecordView<DBMG::Stored> article)
{
    const rules::Units units = units_of(article);
    if (wish.archive->code == DBMG::code)
        unit = RecordView<DBMG::Stored>(record)[DBMG::unit];
    if (units.first.empty())
        return true;
    unit = unit_called(unit, units);
    std::erase_if(given, [](const Field& field) { return field.id == DBMG::unit.id; });
    if (unit.empty() || unit == units.first)
        return true;
    using Price = stored::As<rules::LireEuro>;
    for (const Field& field : given) {
        const bool is_price = field.type == DBMG::sale_price.type && field.length == DBMG::sale_price.length;
        if (!is_price || is_among(empty, field))
            continue;
        if (!has_unit(units, unit)) {
            wrong = {refusal::price_of_other_unit, field.id, "Unità: " + unit + ", da noi " + units.first};
            return false;
        }
        rules::LireEuro price
            = terms_in_unit({Price::read(field.in(ConstBytes(record)))}, unit, units.first, units).price;
        price.euro = price.euro.at(rules::settings().euro_price_decimals);
        Price::write(field.in(std::span(record)), price);
    }
    return true;
}

// The article's catalogue price is that of the supplier in use, whose own price follows from it.
void ListLine::take_price_from_catalogue(RecordView<DBMG::Supplier::Stored> known)
{
    RecordRef<DBMG::Stored> article {std::span(record)};
    auto listed = article[DBMG::supplier.front()];
    const auto column
        = [&](const Field& field) { return *list.field_at(DBMG::supplier.front().offset + field.offset); };
    const Field price = column(DBMG::Supplier::price);
    if (!is_among(given, DBMG::catalogue_price))
        return;
    std::erase_if(given, [](const Field& field) { return field.id == DBMG::catalogue_price.id; });
    if (is_among(given, price))
        return;
    const std::string discount = is_among(given, column(DBMG::Supplier::discount))
        ? listed[DBMG::Supplier::discount]
        : known[DBMG::Supplier::discount];
    listed.set(DBMG::Supplier::price, rules::discounted_price(article[DBMG::catalogue_price], discount));
    given.push_back(price);
}

// In a list of ours, too, whoever has another price or code than the first supplier is another one. Else his
// name is corrected.
bool ListLine::names_other_supplier() const
{
    const auto column
        = [&](const Field& field) { return *list.field_at(DBMG::supplier.front().offset + field.offset); };
    const auto names_place = [&](std::size_t place) {
        return is_among(given, *list.field_at(DBMG::supplier[place].offset + DBMG::Supplier::party.offset));
    };
    if (wish.by != ImportedBy::person || list.is_exported || list.has_ids || !as_it_left(record).empty()
        || names_place(1) || names_place(2))
        return false;
    const RecordView<DBMG::Stored> article(record);
    const std::string code = to_capitals(article[DBMG::supplier.front()][DBMG::Supplier::party]);
    const auto known = find_record(DBMG::by_code(to_capitals(article[DBMG::MGCD])));
    const auto first = known[DBMG::supplier.front()];
    if (code.empty() || first.blank(DBMG::Supplier::party) || first[DBMG::Supplier::party] == code)
        return false;
    const auto differs = [&](const Field& field) {
        const Field term = column(field);
        return is_among(given, term) && !is_among(empty, term) && !is_same(term, record, known.bytes());
    };
    const auto is_on_card = [&](const auto& one) { return known[one][DBMG::Supplier::party] == code; };
    return std::ranges::any_of(DBMG::supplier, is_on_card) || differs(DBMG::Supplier::price)
        || differs(DBMG::Supplier::discount) || differs(DBMG::Supplier::own_code);
}

// An article has three suppliers, and the list's columns are those of the first.
bool ListLine::finds_place_of_supplier()
{
    if (!list.is_of_supplier && !names_other_supplier())
        return true;
    RecordRef<DBMG::Stored> article {std::span(record)};
    auto listed = article[DBMG::supplier.front()];
    const auto known = find_record(DBMG::by_code(to_capitals(article[DBMG::MGCD])));
    const std::string named = to_capitals(listed[DBMG::Supplier::party]);
    const std::string& code = named.empty() ? list.supplier : named;
    std::optional<std::size_t> place = rules::place_of_supplier(known, code);
    for (std::size_t free = 0; !place && free < DBMG::supplier.size(); ++free)
        if (known[DBMG::supplier[free]].blank(DBMG::Supplier::party))
            place = free;
    if (!place) {
        wrong = {refusal::article_has_three_suppliers, DBMG::MGCD.id, "Fornitore: " + code};
        return false;
    }
    const std::size_t begin = DBMG::supplier.front().offset;
    if (!code.empty()) {
        const Field& party = *list.field_at(begin + DBMG::Supplier::party.offset);
        listed.set(DBMG::Supplier::party, code);
        add_once(given, party);
        forget_as_empty({party});
    }
    if (*place != rules::supplier_in_use(known))
        take_price_from_catalogue(known[DBMG::supplier[*place]]);
    if (*place == 0)
        return true;
    const std::size_t end = begin + DBMG::supplier.front().length;
    std::ranges::swap_ranges(listed.bytes(), article[DBMG::supplier[*place]].bytes());
    for (std::vector<Field>* const fields : {&given, &empty})
        for (Field& field : *fields)
            if (field.offset >= begin && field.offset < end)
                field = *list.field_at(field.offset + DBMG::supplier[*place].offset - begin);
    return true;
}

// A list says it by what a pack holds. Who has typed another content on the card means that.
void ListLine::find_content_of_second_unit()
{
    const auto is_stated
        = [&](const Field& field) { return is_among(given, field) && !is_among(empty, field); };
    RecordRef<DBMG::Stored> article {std::span(record)};
    const auto known = find_record(DBMG::by_code(to_capitals(article[DBMG::MGCD])));
    const std::string unit
        = is_among(given, DBMG::second_unit) ? article[DBMG::second_unit] : known[DBMG::second_unit];
    const std::int32_t held = article[DBMG::package_quantity];
    if (held <= 1 || unit.empty() || names_pieces(unit) || is_stated(DBMG::conversion) || was_exported()
        || !as_it_left(record).empty())
        return;
    if (known && known[DBMG::conversion] != rules::Dec(1)
        && known[DBMG::conversion] != rules::Dec(known[DBMG::package_quantity]))
        return;
    article.set(DBMG::conversion, held);
    add_once(given, DBMG::conversion);
    forget_as_empty({DBMG::conversion});
}

static Found<DBMG::Stored> article_of_today(const std::string& code)
{
    auto article = find_record(DBMG::by_code(to_capitals(code)));
    if (article)
        take_next_price(article, today());
    return article;
}

// A shop's list may have its prices with VAT alone, which the card only works out.
void ListLine::find_price_without_vat()
{
    const auto has = [&](const Field& field) { return is_among(given, field); };
    const auto is_empty = [&](const Field& field) { return is_among(empty, field); };
    const bool has_price
        = has(DBMG::sale_price) && (!is_empty(DBMG::sale_price) || is_empty(DBMG::price_with_vat));
    if (!has(DBMG::price_with_vat) || has_price)
        return;
    RecordRef<DBMG::Stored> article {std::span(record)};
    const auto known = article_of_today(article[DBMG::MGCD]);
    std::erase_if(given, [](const Field& field) {
        return field.id == DBMG::price_with_vat.id || field.id == DBMG::sale_price.id;
    });
    const bool has_same_price = is_same(DBMG::price_with_vat, article.bytes(), known.bytes());
    if (has_same_price && (!known || is_empty(DBMG::price_with_vat)))
        return;
    const bool says_code = has(DBMG::vat_code) && (known || !article.blank(DBMG::vat_code));
    const bool stays = has_same_price && (!says_code || article[DBMG::vat_code] == known[DBMG::vat_code]);
    if (stays) {
        article.set(DBMG::sale_price, known[DBMG::sale_price]);
    } else {
        rules::Dec rate;
        PercIva(says_code ? article[DBMG::vat_code]
                : known   ? known[DBMG::vat_code]
                          : fixed_codes()[TBXF::article_vat_code],
            rate);
        article.set(DBMG::sale_price, rules::price_without_vat(article[DBMG::price_with_vat], rate));
    }
    given.push_back(DBMG::sale_price);
    forget_as_empty({DBMG::sale_price});
}

// The sale price follows what the supplier in use asks, as it does where a person types that, unless the list
// states it.
void ListLine::find_price_by_markup()
{
    const auto is_of_supplier = [](const Field& field) {
        const auto& last = DBMG::supplier.back();
        return field.offset >= DBMG::supplier.front().offset && field.offset < last.offset + last.length;
    };
    if (std::ranges::none_of(given, is_of_supplier))
        return;
    const auto known = article_of_today(RecordView<DBMG::Stored>(record)[DBMG::MGCD]);
    const std::vector<std::byte> left = as_it_left(record);
    const ConstBytes before = left.empty() ? known.bytes() : ConstBytes(left);
    const auto is_changed = [&](const Field& field) { return !is_same(field, record, before); };
    Record<DBMG::Stored> now = known;
    for (const Field& field : given)
        if (is_changed(field))
            field.copy(record, now.bytes());
    if (now[DBMG::markup] != known[DBMG::markup] && !now.blank(DBMG::markup))  // which wants its price
        now.set(DBMG::sale_price, {});
    const std::size_t supplier = DBMG::supplier[rules::supplier_in_use(now)].offset;
    const Field& purchase_price = *list.field_at(supplier + DBMG::Supplier::price.offset);
    const Field& discount = *list.field_at(supplier + DBMG::Supplier::discount.offset);
    const auto is_stated
        = [&](const Field& field) { return is_among(given, field) && !is_among(empty, field); };
    const bool has_new_price = is_stated(purchase_price) && is_changed(purchase_price);
    if (!has_new_price && !(is_stated(discount) && is_changed(discount)))
        return;
    // Beside a new discount, a list that left from here still has the price of the former one.
    const bool keeps_price = has_new_price || (left.empty() && is_stated(purchase_price));
    const auto first = keeps_price ? rules::PricesFrom::sale : rules::PricesFrom::purchase;
    if (!calc_all_prices_file(now, known, first).ok())
        return;
    const auto take_price = [&](const Field& price) {
        price.copy(now.bytes(), record);
        add_once(given, price);
        forget_as_empty({price});
    };
    take_price(purchase_price);
    // A stored price can be emptied; one that nobody has typed yet can't.
    const bool has_price
        = known.blank(DBMG::sale_price) ? is_stated(DBMG::sale_price) : is_among(given, DBMG::sale_price);
    if (!has_price && !now.blank(DBMG::markup) && !is_zero(purchase_price.in(now.bytes())))
        take_price(DBMG::sale_price);
}

void ListLine::complete_payment_terms()
{
    RecordRef<TBPG::Stored> terms {std::span(record)};
    const auto known = find_record(TBPG::by_code(to_capitals(terms[TBPG::CPCD])));
    const std::string description = long_name.empty() ? terms[TBPG::CPDE] : long_name;
    const bool is_from_here = was_exported() || !as_it_left(record).empty();
    const bool lacks_kind = terms.blank(TBPG::CPtp) && !is_from_here;
    if (lacks_kind && !known.blank(TBPG::CPtp)) {
        std::erase_if(given, [](const Field& field) { return field.id == TBPG::CPtp.id; });
        terms.set(TBPG::CPtp, known[TBPG::CPtp]);
    } else if (lacks_kind) {
        const rules::PaymentKind kind = payment_kind_in(description);
        if (kind == rules::PaymentKind::none) {
            cards.warn(warning::payment_kind_missing, TBPG::CPtp.id);
        } else {
            terms.set(TBPG::CPtp, static_cast<std::int32_t>(kind));
            forget_as_empty({TBPG::CPtp});
            add_once(given, TBPG::CPtp);
        }
    }
    if (is_from_here || !terms.blank(TBPG::CPTI))
        return;
    const bool names_distance = to_capitals(list.heading).find("TRA LE RATE") != std::string::npos;
    const bool has_each = list.has_titles && !list.has_ids && !names_distance;
    if (!complete_payment_days(
            description, terms, known, *this, has_each ? DayColumns::from_invoice : DayColumns::as_on_card))
        cards.warn(warning::payment_days_unclear);
}

// Such a line has all its figures, and one that was typed below hasn't.
bool ListLine::was_exported() const
{
    return list.is_exported && std::ranges::none_of(empty, [](const Field& field) {
        return field.type == item_type::integer || field.type == item_type::fixed;
    });
}

// Behind the last title: a text with the separator in it has moved the others.
bool ListLine::has_more_cells()
{
    IEMField cell;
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
    return shows_day(code) && !has_card_with_code(wish.archive->code, to_capitals(code));
}

// The cells of the line that has been read, as they stand there.
void ListLine::look_again(const std::function<void(Code field, std::string_view text)>& look)
{
    IEMField cell;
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
    const RecordView<DBCF::Stored> party(record);
    const bool is_article = wish.archive->code == DBMG::code;
    const bool is_party
        = wish.archive->code == DBCF::code && party.blank(DBCF::CFPI) && party.blank(DBCF::CFcf);
    if ((!is_article && !is_party) || to_capitals(list.file.record()).find("TOTAL") == std::string::npos)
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
        if (!first.empty()) {
            texts += is_text;
            has_counted_text |= is_text && has_digit;
        } else if (first = folded(trim(text)); !first.empty())
            is_code = id == DBCF::CFCD.id;
    });
    const std::string_view word = std::string_view(first).substr(0, first.find_first_of(" :"));
    if ((word != "TOTALE" && word != "TOTALI") || (is_article && has_record(DBMG::by_code(first))))
        return false;
    if (first != word)
        return has_figure && texts == 0;
    return texts == 0 || (is_code && texts == 1 && has_counted_text);  // TOTALE may be a customer's code
}

}
