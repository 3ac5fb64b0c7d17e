#include "norvo/cards/field_checks.h"

#include "common/errors.h"
#include "kt4/base/check.h"
#include "kt4/base/date.h"
#include "kt4/base/memory.h"
#include "kt4/base/text.h"
#include "kt4/forms/edit_field.h"
#include "kt4/forms/form.h"
#include "kt4/platform/desktop.h"
#include "norvo/cards/shown_currency.h"
#include "norvo/session/company_codes.h"
#include "norvo/session/session.h"
#include "records/DBCF.h"
#include "records/DBPA.h"
#include "records/DBPN.h"
#include "records/DBRN.h"
#include "rules/amounts.h"
#include "rules/due_dates.h"
#include "rules/nations.h"
#include "rules/record.h"
#include "rules/tax_code.h"
#include "rules/vat_number.h"

#include <algorithm>

namespace norvo {

static constexpr int account_check = 32;

static constexpr std::size_t letters_of_country = 2;

static bool is_country_code(std::string_view letters)
{
    return std::ranges::count(common_list(id("liso")), letters) > 0;
}

// A person's tax code may begin like one, but has more letters behind.
std::int32_t nation_of_vat_number(std::string_view number)
{
    constexpr std::ptrdiff_t fewest_digits = 5;
    constexpr std::ptrdiff_t most_letters = 4;
    const std::string whole = to_capitals(trim(number));
    const std::string country = whole.substr(0, letters_of_country);
    const bool is_abroad = whole.starts_with("CHE") || (country != "IT" && is_country_code(country));
    const bool is_number = std::ranges::count_if(whole, is_digit) >= fewest_digits
        && std::ranges::count_if(whole, kt2isalpha) <= most_letters;
    return is_abroad && is_number ? rules::nation_with_code(country) : 0;
}

// The last one that was too long with its country's letters.
static struct {
    std::string letters;
    std::string number;
} shortened;

std::int32_t typed_nation_of(std::string_view number)
{
    const bool had_letters = !shortened.number.empty() && number.starts_with(shortened.number);
    return nation_of_vat_number(had_letters ? shortened.letters + std::string(number) : std::string(number));
}

// Foreign firms have none, or a plain 0, or one that says their country.
static Result vat_number_syntax(std::string_view text, int)
{
    using rules::VatNumber;
    const bool has_none = trim(text).empty() || trim(text) == "0";
    const bool is_good = rules::check_vat_number(text) == VatNumber::good || typed_nation_of(text) != 0;
    return has_none || is_good ? 0 : warning::wrong_vat_number;
}

std::string vat_number_in_one(std::string_view text)
{
    constexpr std::size_t longest = DBCF::CFPI.length;
    std::string number(text);
    std::erase(number, ' ');
    if (number.size() > longest)
        std::erase_if(number, [](char c) { return c == '.' || c == '-'; });
    if (number.size() > longest && to_capitals(number).starts_with("CHE"))
        number.resize(longest);  // the tax's name stands behind it, in one of their languages
    return number;
}

// No member state has numbers that are longer than the field, but with its letters or parted into groups they
// are.
static void complete_vat_number(std::string& text)
{
    constexpr std::size_t longest = DBCF::CFPI.length;
    text = vat_number_in_one(rules::without_country(text));
    const std::string letters = to_capitals(text.substr(0, letters_of_country));
    if (text.size() <= longest || !is_country_code(letters))
        return;
    text.erase(0, letters_of_country);
    shortened = {letters, text};
}

std::string_view end_of_number(std::string_view text, std::size_t length)
{
    if (text.size() <= length)
        return text;
    text = trim(text);
    return trim(text.substr(text.size() - std::min(text.size(), length)));
}

bool keeps_end_of_number(Code field)
{
    return field == DBPN::document.id || field == DBPA::document.id;
}

static void complete_document_number(std::string& text)
{
    text = std::string(end_of_number(text, DBPN::document.length));
}

// An open item goes by two digits of its year and that number.
static void complete_item_reference(std::string& text)
{
    constexpr std::size_t year = DBRN::open_item.length - DBPN::document.length;
    if (text.size() > year)
        text = text.substr(0, year).append(
            end_of_number(std::string_view(text).substr(year), DBPN::document.length));
}

// It is typed as it stands on paper, in groups.
static void complete_tax_code(std::string& text)
{
    std::erase(text, ' ');
}

static Result tax_code_syntax(std::string_view text, int)
{
    using rules::TaxCode;
    if (trim(text).empty() || rules::check_tax_code(text) == TaxCode::good)
        return 0;
    return trim(text).size() == 11 ? warning::wrong_vat_number : warning::wrong_tax_code;
}

// Accounts are typed with whatever separator lies at hand.
static int account_character(std::intptr_t, int, int character)
{
    if (character == ',' || character == ';')
        return '.';
    return character == '=' ? '#' : character;
}

// A sign that the field can't hold is taken too, and refused with the whole text: were it dropped, 1,5 would
// become 15, and 10+5 would become 105. Whether a point is the comma shows when the text is whole. A blank
// says nothing.
static int number_character(std::intptr_t, int, int character)
{
    return character == ' ' ? bad_argument : character;
}

// ---- Keys that change what stands in the field

namespace {

enum FieldKey { next_day = 1, day_before, thousands, from_euro, from_lire };

}

static std::int32_t field_key(int check, int character)
{
    if (check == field_check::date || check == month_check || check == best_before_check)
        return character == '+' ? next_day : character == '-' ? day_before : 0;
    if (check != field_check::decimal && check != field_check::unsigned_decimal)
        return 0;
    switch (character) {
    case '*':
        return thousands;
    case 'E':
    case 'e':
        return from_euro;
    case 'L':
    case 'l':
        return from_lire;
    default:
        return 0;
    }
}

static Result change_date(int key, std::span<std::byte> value)
{
    using Day = stored::As<holds::Date>;
    const DayNumber day = Day::read(value);
    if (day == 0)
        platform::beep();
    else
        Day::write(value, static_cast<DayNumber>(key == next_day ? day + 1 : day - 1));
    return 0;
}

using rules::Currency;
using rules::Dec;

static std::string typed_amount;  // with all its decimals; the record may have room for fewer

static void keep_amount(std::string& text)
{
    typed_amount = text;
}

// The account currency is what such amounts are in: only the other one needs a conversion.
static void change_amount(int key, StdVal value)
{
    const Currency account = get_valuta_di_conto();
    const Currency typed = key == from_euro ? Currency::euro : Currency::lire;
    if (key == thousands)
        value = Dec::typed(typed_amount).times(1000, Dec(value).decimals());
    else if (typed == account)
        platform::beep();
    else if (typed == Currency::lire)
        value = rules::to_euro(Dec::typed(typed_amount), rules::settings().euro_decimals);
    else
        value = rules::to_lire(Dec::typed(typed_amount), rules::settings().lire_decimals);
}

// One half is typed and the other follows, each with the decimals that it has.
static void change_pair(int key, LIEUVal value)
{
    const rules::LireEuro before = value;
    const bool is_euro = key == thousands ? shown_currency() == Currency::euro : key == from_euro;
    const int lire = before.lire.decimals();
    const int euro = before.euro.decimals();
    const Dec amount = Dec::typed(typed_amount);
    if (is_euro) {
        const Dec typed = amount.times(key == thousands ? 1000 : 1, euro);
        value = {rules::to_lire(typed, lire), typed};
    } else {
        const Dec typed = amount.times(key == thousands ? 1000 : 1, lire);
        value = {typed, rules::to_euro(typed, euro)};
    }
}

static Result change_decimal(int key, std::span<std::byte> value)
{
    constexpr std::size_t amount = 8;
    if (value.size() == amount)
        change_amount(key, value);
    else if (value.size() == 2 * amount)
        change_pair(key, value);
    else
        platform::beep();  // quantities and percentages have no currency
    return 0;
}

static std::string year_of(int day)
{
    return date_text(static_cast<DayNumber>(day), 0).substr(4, 2);
}

// Day and month alone mean this year; while working on the previous one, that.
static void complete_date(std::string& text)
{
    if (text.size() == 4)
        text += year_of(rules::proposed_day());
}

static void complete_month(std::string& text)
{
    text = plain_date(last_day_of_month(text));
    complete_date(text);
}

// Where they are over, the next such day is meant.
static void complete_best_before(std::string& text)
{
    constexpr int one_year = 366;
    text = plain_date(last_day_of_month(text));
    const bool has_year = text.size() != 4;
    complete_date(text);
    DayNumber day = 0;
    if (!has_year && Kt2StringToDate(text, ShortYears::around_now, &day).ok() && day < rules::proposed_day())
        text.replace(4, 2, year_of(day + one_year));
}

// 0100012 becomes 01.000.12 where the company wants that, and 01000, which ends there, 01.000. Codes of
// customers and suppliers have no levels.
static void complete_account(std::string& text)
{
    constexpr std::size_t longest = 10;
    const auto first = static_cast<std::size_t>(std::max(get_current_hNMAS(), 0));
    const auto second = static_cast<std::size_t>(std::max(get_current_hNCON(), 0));
    const bool has_levels = !text.empty() && std::string_view("CF#").find(text[0]) == std::string_view::npos;
    const bool fits = text.size() >= first + second && text.size() + 2 <= longest;
    if (get_current_hSEAU() == 0 || !has_levels || !fits || text.find('.') != text.npos)
        return;
    if (text.size() > first + second)
        text.insert(first + second, 1, '.');
    text.insert(first, 1, '.');
}

void install_field_checks()
{
    const Result installed[] = {
        CKSetSyntaxCheck(vat_number_check, {vat_number_syntax, 0}),
        CKSetSyntaxCheck(tax_code_check, {tax_code_syntax, 0}),
        CKSetByCharCheck(vat_number_check, account_character),
        CKSetByCharCheck(field_check::integer, number_character),
        CKSetByCharCheck(field_check::unsigned_integer, number_character),
        CKSetByCharCheck(field_check::decimal, number_character),
        CKSetByCharCheck(field_check::unsigned_decimal, number_character),
        CKSetAdjustProc(field_check::date, {complete_date, change_date}),
        CKSetSyntaxCheck(month_check, {CKDateSyntax, 0}),
        CKSetAdjustProc(month_check, {complete_month, change_date}),
        CKSetSyntaxCheck(best_before_check, {CKDateSyntax, 0}),
        CKSetAdjustProc(best_before_check, {complete_best_before, change_date}),
        CKSetAdjustProc(account_check, {complete_account, nullptr}),
        CKSetAdjustProc(vat_number_check, {complete_vat_number, nullptr}),
        CKSetAdjustProc(foreign_vat_number_check, {complete_vat_number, nullptr}),
        CKSetAdjustProc(tax_code_check, {complete_tax_code, nullptr}),
        CKSetAdjustProc(document_number_check, {complete_document_number, nullptr, true}),
        CKSetAdjustProc(item_reference_check, {complete_item_reference, nullptr, true}),
        CKSetAdjustProc(field_check::decimal, {keep_amount, change_decimal}),
        CKSetAdjustProc(field_check::unsigned_decimal, {keep_amount, change_decimal}),
    };
    kt2_set_field_cmd_proc(field_key);
    for (const Result& result : installed)
        if (!result.ok())
            Kt2Err(result, id("FCHK"), {}, 0);
}

}
