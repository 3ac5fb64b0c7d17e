/*
 * Mends and judges texts that were typed into a sheet before they settle in a record. Zeros lost
 * from codes are put back in the record itself, and likewise those of the VAT number, office code
 * and postcode that a head repeats of its party. The party is looked up by the code in the head,
 * so that code needs its own zeros before. TypedText gathers while cells are read: look_at notes a
 * refusal or a field whose text is cut, and warn hands the cut ones to the card import.
 */
#include "norvo/exchange/cards/typed_text.h"

#include "common/arrivals.h"
#include "common/errors.h"
#include "common/fields.h"
#include "common/spreadsheets.h"
#include "common/upkeep.h"
#include "database/archive.h"
#include "database/records.h"
#include "kt4/base/text.h"
#include "norvo/cards/lost_digits.h"
#include "norvo/exchange/cards/codes_there.h"
#include "records/DBAQ.h"
#include "records/DBCF.h"
#include "records/DBDF.h"
#include "records/DBOF.h"
#include "records/DBOR.h"

#include <algorithm>

namespace norvo {

// Tries the code as it stands, then among the codes there, filled up with blanks to the width of
// the archive's first key segment: with a width of 8, 123 is followed by five blanks.
static bool is_known(Code archive, std::string code)
{
    if (has_card_with_code(archive, code))
        return true;
    code.resize(database::key_of(*database::find_archive(archive), 1).segments[0].length, ' ');
    return card_with_code_there(archive, std::as_bytes(std::span(code))) > 0;
}

// Only texts made up wholly of digits are tried, so A123 stays as it is. The record is changed in
// place, and fields that refer to no archive are left alone.
void give_back_zeros(Code archive, std::span<std::byte> record)
{
    const database::Archive& known = *database::find_archive(archive);
    for (const Field& field : known.fields) {
        if (field.type != item_type::text)
            continue;
        const std::string code = stored::text(field.in(ConstBytes(record)));
        if (code.empty() || !std::ranges::all_of(code, is_digit))
            continue;
        std::string whole;
        bool is_there = false;  // codes of several archives may stand in one field
        for (const database::Reference& one : known.references)
            if (one.offset == field.offset && !is_there) {
                is_there = is_known(one.archive, code);
                if (!is_there && whole.empty())
                    whole = code_with_zeros(one.archive, code);
            }
        // A code that one of the archives knows as it stands is kept, even if an earlier archive
        // has already proposed a longer one. Otherwise the first proposal that isn't empty is
        // written.
        if (!whole.empty() && !is_there)
            stored::put_text(field.in(record), whole);
    }
}

// Each line ties a text in a head to the field that tells whose it is and to the same text on that
// party's card. Destination postcodes go by the destination, not by the party. Only postcodes name
// a province, and its length tells them apart further down.
static constexpr struct {
    Code archive;
    Field text;
    Field party;
    Field on_card;
    Field province = {};  // of a postcode
} texts_of_party[] = {
    {DBDF::code, DBDF::vat_number, DBDF::party, DBCF::CFPI},
    {DBDF::code, DBDF::office_code, DBDF::party, DBCF::CFuu},
    {DBDF::code, DBDF::postcode, DBDF::party, DBCF::CFcp, DBDF::province},
    {DBDF::code, DBDF::destination_postcode, DBDF::destination, DBCF::CFcp, DBDF::destination_province},
    {DBOR::code, DBOR::vat_number, DBOR::party, DBCF::CFPI},
    {DBOR::code, DBOR::office_code, DBOR::party, DBCF::CFuu},
    {DBOR::code, DBOR::postcode, DBOR::party, DBCF::CFcp, DBOR::province},
    {DBOR::code, DBOR::destination_postcode, DBOR::destination, DBCF::CFcp, DBOR::destination_province},
    {DBOF::code, DBOF::vat_number, DBOF::party, DBCF::CFPI},
    {DBOF::code, DBOF::postcode, DBOF::party, DBCF::CFcp, DBOF::province},
    {DBAQ::code, DBAQ::vat_number, DBAQ::party, DBCF::CFPI},
    {DBAQ::code, DBAQ::postcode, DBAQ::party, DBCF::CFcp, DBAQ::province},
    {DBAQ::code, DBAQ::destination_postcode, DBAQ::destination, DBCF::CFcp, DBAQ::destination_province},
};

void give_back_zeros_of_party(Code archive, std::span<std::byte> head, ConstBytes own)
{
    const auto text_in = [](const Field& field, ConstBytes record) { return stored::text(field.in(record)); };
    for (const auto& one : texts_of_party) {
        if (one.archive != archive)
            continue;
        const std::string text = text_in(one.text, head);
        // A text that equals the one in `own` wasn't changed and stays, even if the party's card
        // says something else by now. With an empty `own` each filled text is looked at.
        if (text.empty() || (!own.empty() && text == text_in(one.text, own)))
            continue;
        // Where the card is found, its text alone decides. Without it a postcode is completed by
        // its province and a VAT number by its own rule, while an office code has no such rule.
        const auto card = find_record(DBCF::by_code(text_in(one.party, head)));
        const std::string whole = card        ? text_in(one.on_card, card.bytes())
            : one.province.length > 0         ? postcode_with_zeros(text, text_in(one.province, head))
            : one.on_card.id == DBCF::CFPI.id ? vat_number_with_zeros(text)
                                              : std::string();
        if (text != whole && is_but_for_zeros(text, whole))
            stored::put_text(one.text.in(head), whole);
    }
}

// The order matters: a formula error or an unclear number is named as such whatever the field's
// type, and only then does the type choose the reason. Raw fields of 16 bytes hold an amount in
// both currencies and count as amounts.
std::int32_t refusal_of_value(std::string_view text, std::uint16_t type, std::size_t length)
{
    constexpr std::size_t both_currencies = 16;
    const bool is_in_both = type == item_type::raw && length == both_currencies;
    return is_formula_error(text)                ? refusal::cell_is_formula_error
        : is_unclear_number(text)                ? refusal::thousands_or_decimals
        : type == item_type::fixed || is_in_both ? refusal::amount_needed
        : type == item_type::date                ? refusal::no_such_date
        : type == item_type::time                ? refusal::no_such_hour
                                                 : refusal::invalid_value;
}

bool is_formula_error(std::string_view text)
{
    static constexpr std::string_view errors[]
        = {"#N/D", "#RIF!", "#VALORE!", "#NOME?", "#DIV/0!", "#NUM!", "#NULLO!", "#ESPANSIONE!", "#CAMPO!",
            "#CALC!", "#N/A", "#REF!", "#VALUE!", "#NAME?", "#NULL!", "#SPILL!", "#FIELD!"};
    static constexpr std::string_view numbered = "Err:";  // as in Err:502
    const std::string_view cell = trim(text);
    // Err:502 has the four characters of the beginning and three digits. The length is tested too,
    // because all_of is true of an empty rest and a bare Err: would pass.
    return std::ranges::count(errors, cell) > 0
        || (cell.starts_with(numbered) && cell.size() == numbered.size() + 3
            && std::ranges::all_of(cell.substr(numbered.size()), is_digit));
}

// Keeps one refusal only: a later call replaces the reason, field and text of an earlier one.
void TypedText::refuse(std::int32_t reason, Code field, const std::string& about)
{
    refused = reason;
    refused_field = field;
    about_refusal = about;
}

// Columns that lead to no field, or to one that isn't text, are passed over. A formula error and a
// shortened number are refused before the length is measured, so they are never merely noted as
// cut.
void TypedText::look_at(Code archive, const IEMColumn& column, std::string_view text, const Kt2Image& image)
{
    Kt2DataItem item;
    if (SearchKt2DataItemEx(image, column.path, &item) < 0 || item.type != item_type::text)
        return;
    if (is_formula_error(text))
        return refuse(refusal::cell_is_formula_error, item.id);
    if (is_shortened(text))
        return refuse(refusal::number_shortened, item.id);
    if (!is_too_long(text, item.length))
        return;
    if (names_card(archive, static_cast<std::uint16_t>(item.offset)))
        refuse(refusal::code_too_long, item.id);
    else
        cut.push_back(item.id);
}

// Changes nothing here, so `cut` still holds its fields afterwards. A document number gets a
// warning of its own, as it loses its beginning.
void TypedText::warn(CardImport& cards) const
{
    for (const Code field : cut)
        cards.warn(
            cards.holds_document_number(field) ? warning::number_without_beginning : warning::text_was_cut,
            field);
}

}
