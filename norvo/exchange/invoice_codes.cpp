/*
 * Chooses the codes of the electronic invoice from the program's own settings, and finds tender
 * codes, note numbers and dates in texts that people typed. The choosing functions fall back on a
 * fixed code for values they don't know. The reading ones leave their result empty when the text
 * doesn't have the expected form. Tender codes are searched by code_named, once for each of the
 * two names, while delivery notes and invoices share named_after and date_in.
 */
#include "norvo/exchange/invoice_codes.h"

#include "common/lists.h"
#include "kt4/base/text.h"
#include "norvo/exchange/fixed_formats.h"
#include "norvo/exchange/plain_text.h"

#include <algorithm>

std::string get_code_regime_fiscale(int regime)
{
    constexpr int last_regime = 18;
    return "RF" + bin2ediel_fmt(regime >= 1 && regime <= last_regime ? regime : 1, 2);
}

std::string get_tipo_documento(rules::DocumentKind kind)
{
    using enum rules::DocumentKind;
    return kind == credit_note ? "TD04" : kind == debit_note ? "TD05" : "TD01";
}

std::string get_natura_iva(RecordView<TBAI::Stored> vat_code)
{
    static constexpr std::string_view official[]
        = {"N1", "N2.1", "N2.2", "N3.1", "N3.2", "N3.3", "N3.4", "N3.5", "N3.6", "N4", "N5", "N6.1", "N6.2",
            "N6.3", "N6.4", "N6.5", "N6.6", "N6.7", "N6.8", "N6.9", "N7"};
    // The name comes first because it can be finer than the settings below: they lead to N3 at
    // most, and can't tell N3.1 from N3.2.
    if (std::ranges::count(official, vat_code[TBAI::AICD]) > 0)
        return vat_code[TBAI::AICD];
    if (vat_code[TBAI::reverse_charge])
        return "N6";
    switch (vat_code[TBAI::AIel]) {
    case lrei::out_of_scope:
        return "N2.2";  // N2.1 is for customers abroad, and these invoices go to offices in Italy
    case lrei::exempt:
        return "N4";
    case lrei::not_taxable:
        return "N3";
    case lrei::excluded:
        return "N1";
    default:
        return "N/D";
    }
}

std::string get_modalita_pagamento(int payment_kind)
{
    // By the place in the list of payments; a transfer for all others.
    static constexpr std::array methods {
        5, 1, 12, 6, 2, 2, 5, 1, 9, 8, 13, 17, 18, 19, 20, 21, 3, 7, 10, 11, 16};
    const auto place = static_cast<std::size_t>(payment_kind);
    // Kind 2 gives MP12. A negative kind becomes a huge place through the cast, and so ends at the
    // first entry like one beyond the list. The order of the entries is what counts: one put in
    // between changes the code of all behind it.
    return "MP" + bin2ediel_fmt(methods[place < methods.size() ? place : 0], 2);
}

std::string xml_pa_get_file_name(
    std::string_view country, std::string_view vat_number, std::int32_t transmission)
{
    constexpr std::string_view first_places = "0123456789ABCDEFGHIJKLMNOPQRSTUVWXYZ";
    // The first place counts in ten thousands and goes on with letters: 99999 stays 99999, 100000
    // becomes A0000, and 359999 is Z9999. Beyond that, at() throws.
    return std::string(country) + norvo::safe_file_name(vat_number) + "_"
        + first_places.at(static_cast<std::size_t>(transmission / 10000))
        + bin2ediel_fmt(transmission % 10000, 4) + ".xml";
}

namespace norvo {

constexpr std::string_view digits = "0123456789";
constexpr std::string_view digits_and_letters
    = "0123456789ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz";

static std::string_view first_word(std::string_view text)
{
    const std::size_t first = text.find_first_of(digits_and_letters);
    return first == text.npos ? std::string_view()
                              : text.substr(first, text.find_first_not_of(digits_and_letters, first) - first);
}

// A word of the code's `length` is that code. Any other text is taken as it is, up to the other code.
static std::string code_named(
    std::string_view text, const std::string& name, const std::string& other_name, std::size_t length)
{
    constexpr std::size_t longest = 15;
    const std::string capitals = to_capitals(text);
    const std::size_t marked = capitals.find(name + ":");
    const std::size_t named = marked == capitals.npos ? capitals.find(name + " ") : marked;
    if (named == capitals.npos)
        return {};
    const std::size_t start = named + name.size() + 1;
    // Places found in the capitals are used in the text itself, so both must have the same length.
    // In "CIG:Z1A2B3C4D5 CUP:J123" the first code ends where "CUP:" begins.
    const std::string_view rest = text.substr(start, capitals.find(other_name + ":", start) - start);
    const std::string_view word = first_word(rest);
    if (word.size() == length)
        return std::string(word);
    // Without a colon only a word of the right length counts, or "CIG non dovuto" would give "non"
    // as a code. Behind a colon, "J123" is accepted though it is short.
    if (marked == capitals.npos || word.empty())
        return {};
    // Signs within the code stay, as in "12-34"; what follows its last letter or digit is dropped.
    const std::string_view code = rest.substr(rest.find(word), longest);
    return std::string(code.substr(0, code.find_last_of(digits_and_letters) + 1));
}

// Nothing else that is written there has ten digits and letters.
static bool is_cig_alone(std::string_view text)
{
    // Digits and letters must both occur, so neither a plain number of ten digits nor a word of
    // ten letters is taken.
    return text.size() == 10 && first_word(text) == text && text.find_first_of(digits) != text.npos
        && text.find_first_not_of(digits) != text.npos;
}

TenderCodes tender_codes_in(std::string_view traceability)
{
    const std::string text = in_ascii(traceability);
    const std::string_view whole = trim(text);
    if (is_cig_alone(whole))
        return {.cig = std::string(whole)};
    return {code_named(text, "CUP", "CIG", 15), code_named(text, "CIG", "CUP", 10)};
}

// dd/mm/yy or dd/mm/yyyy; 0 when the calendar has no such day.
static DayNumber date_in(std::string_view text)
{
    if (text.size() < 8)
        return 0;
    const auto pair_at = [&](std::size_t at) {
        return is_digit(text[at]) && is_digit(text[at + 1]) ? NAsciiToLong(text.substr(at, 2)) : -1;
    };
    // Two more digits behind the short year make it a whole one: 03/02/2017 is read as 20 and 17,
    // 03/02/17 as 2000 + 17.
    const bool has_whole_year = text.size() >= 10 && pair_at(8) >= 0;
    const CalendarDate date {
        has_whole_year ? 100 * pair_at(6) + pair_at(8) : 2000 + pair_at(6), pair_at(3), pair_at(0)};
    // A pair that isn't digits counts as -1, which puts the year below 2000 or the month below 1.
    if (date.year < 2000 || date.month < 1 || date.month > 12)
        return 0;
    const auto day = static_cast<DayNumber>(day_number(date.year, date.month, date.day));
    return calendar_date(day) == date ? day : 0;
}

static std::optional<NamedNote> named_after(std::string_view before_number, std::string_view text)
{
    constexpr std::string_view before_date = " del ";
    constexpr std::size_t longest_number = 10;
    if (!text.starts_with(before_number))
        return {};
    const std::string rest = in_ascii(text.substr(before_number.size()));
    const std::size_t blank = rest.find(' ');
    // Without a blank, find gives npos, which is also greater than the limit.
    if (blank == 0 || blank > longest_number)
        return {};
    // In "125 del 03/02/17" the blank is at 3 and the date begins at 3 + 5 = 8. The minimum keeps
    // substr within a text that ends early.
    const DayNumber date = date_in(rest.substr(std::min(rest.size(), blank + before_date.size())));
    return date == 0 ? std::nullopt : std::optional(NamedNote {rest.substr(0, blank), date});
}

std::optional<NamedNote> delivery_note_in(std::string_view description)
{
    return named_after("DdT nr. ", description);
}

std::optional<NamedNote> invoice_in(std::string_view reference)
{
    return named_after("Fattura ", reference);
}

std::string text_after_mark(std::string_view text, std::string_view mark)
{
    // What follows is returned as it stands, with its blanks.
    return strnicmp(text, mark, mark.size()) == 0 ? std::string(text.substr(mark.size())) : "";
}

}
