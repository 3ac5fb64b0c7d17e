/*
 * Finds again what a spreadsheet took from codes and numbers by reading them as amounts: zeros in
 * front, zeros behind the comma, and the last digits of long ones. Candidates are made from the
 * damaged text, and the archive or a rule of form decides whether one holds; where two codes would
 * do, none is given. find_with_zeros builds on code_with_zeros and takes the name as a second
 * witness, and number_behind uses it to reach the card that has a number in full. The archives are
 * only read here; keep_zeros changes a record in memory.
 */
#include "norvo/cards/lost_digits.h"

#include "database/archive.h"
#include "database/records.h"
#include "kt4/base/text.h"
#include "norvo/cards/card_record.h"
#include "rules/vat_number.h"

#include <algorithm>
#include <charconv>
#include <utility>

namespace norvo {

// Key 1 holds the codes. The archive has to be one that find_archive knows.
static std::size_t code_length(Code archive)
{
    return database::key_of(*database::find_archive(archive), 1).segments[0].length;
}

bool has_only_digits(std::string_view text)
{
    return !text.empty() && std::ranges::all_of(text, is_digit);
}

bool is_but_for_zeros(std::string_view digits, std::string_view whole)
{
    // With 123 and 00123 the first sign other than zero is at 2, and 5 - 3 is 2 as well, so only
    // zeros stand before. With 10123 it is at 0, which fails. Equal texts pass. ends_with has to
    // come before the subtraction, which could go below zero otherwise.
    return has_only_digits(digits) && whole.ends_with(digits)
        && whole.find_first_not_of('0') >= whole.size() - digits.size();
}

// A field goes back to its stored text only where the new one is digits and differs by no more
// than zeros in front. A number that was really changed stays.
void keep_zeros(std::span<const Field> fields, ConstBytes stored, std::span<std::byte> record)
{
    for (const Field& field : fields)
        if (item_type::is_text(field.type)
            && is_but_for_zeros(
                stored::characters(field.in(ConstBytes(record))), stored::characters(field.in(stored))))
            field.copy(stored, record);
}

// From 12 and a length of 4 come 12, 012 and 0012. The digits themselves come first, on which
// code_with_zeros relies; if they are longer than the length, they come alone.
std::vector<std::string> behind_zeros(std::string_view digits, std::size_t length)
{
    std::vector<std::string> codes {std::string(digits)};
    while (codes.back().size() < length)
        codes.push_back('0' + codes.back());
    return codes;
}

bool has_card_with_code(Code archive, std::string code)
{
    // Cut to the key's length, a longer code could hit the card of another, so this comes before
    // the resize. Shorter ones are filled with blanks, as the key has them.
    if (code.size() > code_length(archive))
        return false;
    code.resize(code_length(archive), ' ');
    return ZRTKeyExists(archive, 1, std::as_bytes(std::span(code)));
}

// 210,40 and 1.10, of which a spreadsheet makes 210,4 and 1,1.
static std::string code_with_decimals(Code archive, std::string_view number)
{
    const std::size_t comma = number.find(',');
    if (comma == number.npos || !has_only_digits(number.substr(0, comma))
        || !has_only_digits(number.substr(comma + 1)) || has_card_with_code(archive, std::string(number)))
        return {};
    std::string found;
    // 210,4 is tried as 210,40, 210,400 and on to the key's length, then as 210.4, 210.40 and so
    // on. A second hit leaves the choice open, and nothing is returned.
    for (const char sign : {',', '.'}) {
        std::string code(number);
        code[comma] = sign;
        for (; code.size() <= code_length(archive); code += '0')
            if (has_card_with_code(archive, code) && !std::exchange(found, code).empty())
                return {};
    }
    return found;
}

std::string code_with_zeros(Code archive, std::string_view digits)
{
    // A text with a comma is settled here alone, since the test for digits below turns it away.
    if (const std::string code = code_with_decimals(archive, trim(digits)); !code.empty())
        return code;
    if (!has_only_digits(trim(digits)) || !ZRTKeyExists(archive, 1, key_bytes("0")))
        return {};  // of many archives no code begins so, and each length would be looked up in vain
    return code_with_zeros(digits, code_length(archive),
        [archive](const std::string& code) { return has_card_with_code(archive, code); });
}

std::string code_with_zeros(
    std::string_view digits, std::size_t length, const std::function<bool(const std::string& code)>& is_there)
{
    const std::string_view code = trim(digits);
    if (!has_only_digits(code))
        return {};
    std::string found;
    for (const std::string& whole : behind_zeros(code, length)) {
        if (!is_there(whole))
            continue;
        // The digits come first, so the search ends at once if they are a code themselves. If 7
        // finds both 007 and 0007, the second hit ends it too, as neither can be preferred.
        if (!found.empty() || whole == code)
            return {};
        found = whole;
    }
    return found;
}

// It stands behind the code.
const Field* name_field(const archinfo& archive)
{
    const auto fields = archive.definition->fields;
    const auto place = std::ranges::find(fields, key_field(archive).id, &Field::id);
    // If the key's field isn't in the definition, the search begins at the end and gives null.
    const auto name = std::find_if(place == fields.end() ? place : place + 1, fields.end(),
        [](const Field& field) { return field.type == item_type::text; });
    return name == fields.end() ? nullptr : &*name;
}

KnownCard find_with_zeros(const archinfo& archive, ConstBytes line, std::int32_t last)
{
    const Field key = key_field(archive);
    // Where codes repeat, a code doesn't lead to a single card.
    if (key.type != item_type::text || database::key_of(*database::find_archive(archive.code), 1).repeats)
        return {};
    std::string code = code_with_zeros(archive.code, stored::characters(key.in(line)));
    if (code.empty())
        return {};
    std::vector<std::byte> record(static_cast<std::size_t>(archive.record_length));
    std::int32_t number = 0;
    // The key needs its blanks, but the result is returned without them.
    std::string whole = code;
    whole.resize(code_length(archive.code), ' ');
    const Result read
        = ZRTGetArchDataFromKey(archive.code, 1, std::as_bytes(std::span(whole)), record, &number);
    if (!read.ok() || number > last)
        return {};
    const Field* const name = name_field(archive);
    // A line without a name raises no doubt, nor does an archive without a name field. Another
    // name may mean another card, so the code is then returned as not sure. Names are compared
    // folded.
    const auto called = [&](ConstBytes of) { return name ? folded(stored::characters(name->in(of))) : ""; };
    return {code, name ? stored::text(name->in(ConstBytes(record))) : "",
        called(line).empty() || called(line) == called(record)};
}

// Zeros alone don't count as a number.
static bool are_digits(std::string_view text)
{
    return has_only_digits(text) && text.find_first_not_of('0') != text.npos;
}

// Its check digit would take every tenth of any shorter numbers for one.
std::string vat_number_with_zeros(std::string_view digits)
{
    constexpr std::size_t length = 11;
    constexpr std::size_t shortest = 7;
    const std::string_view number = trim(digits);
    if (number.size() < shortest || number.size() >= length || !are_digits(number))
        return {};
    const std::string whole = with_zeros(number, length);
    return rules::check_vat_number(whole) == rules::VatNumber::good ? whole : std::string();
}

// Four digits are whole in other countries; here they lack a zero in these provinces alone.
std::string postcode_with_zeros(std::string_view digits, std::string_view province)
{
    constexpr std::size_t length = 5;
    static constexpr std::string_view provinces[] = {
        "RM", "VT", "RI", "FR", "LT", "PG", "TR", "SS", "NU", "OR", "CA", "CI", "VS", "MD", "OG", "OT", "SU"};
    const std::string_view code = trim(digits);
    // Four digits need one of the provinces: 9100 with CA becomes 09100, and with a province that
    // isn't listed nothing. Two or three digits are taken without it, so 184 becomes 00184.
    const bool is_sure = code.size() == length - 1
        ? std::ranges::count(provinces, std::string_view(to_capitals(trim(province)))) > 0
        : code.size() == length - 2 || code.size() == length - 3;
    return is_sure && are_digits(code) ? with_zeros(code, length) : std::string();
}

bool is_shortened(std::string_view text)
{
    const std::string_view number = trim(text);
    const std::size_t power = number.find("E+");
    if (power == number.npos || power == 0 || !is_digit(number[0])
        || !has_only_digits(number.substr(power + 2)))
        return false;
    // In 8E+12 the power is at 1. Otherwise a comma or point has to follow the first digit, and at
    // least one digit has to follow that, so 80E+11 is refused.
    return power == 1
        || ((number[1] == ',' || number[1] == '.') && has_only_digits(number.substr(2, power - 2)));
}

// Rounds on the text itself: 1996 to three digits starts as 199, the 6 behind it raises that, both
// nines turn to 0 and the 1 to 2, which gives 200.
static std::string rounded_to(std::size_t length, std::string_view digits)
{
    std::string rounded(digits.substr(0, length));
    if (digits.size() <= length || digits[length] < '5')
        return rounded;
    for (auto digit = rounded.rbegin(); digit != rounded.rend(); ++digit) {
        if (*digit != '9') {
            ++*digit;
            break;
        }
        *digit = '0';
    }
    return rounded;
}

bool is_short_for(std::string_view text, std::string_view whole)
{
    std::string_view digits = trim(whole);
    if (!is_shortened(text) || !has_only_digits(digits))
        return false;
    // The power counts from the first digit that isn't zero. The min keeps a text of zeros alone
    // from being cut beyond its end.
    digits.remove_prefix(std::min(digits.find_first_not_of('0'), digits.size()));
    const std::string_view number = trim(text);
    const std::size_t power = number.find("E+");
    std::string shown(number.substr(0, 1));
    if (power > 2)
        shown += number.substr(2, power - 2);
    std::size_t behind_first = 0;
    std::from_chars(number.data() + power + 2, number.data() + number.size(), behind_first);
    // For 8,00123E+12 and 8001234500011 both tests hold: 12 digits behind the first are 13 in all,
    // and rounded to six they are 800123.
    return digits.size() == behind_first + 1 && rounded_to(shown.size(), digits) == shown;
}

std::string number_behind(
    const archinfo& archive, ConstBytes line, const Field& field, std::string_view text, std::int32_t last)
{
    const Field key = key_field(archive);
    if (key.type != item_type::text || database::key_of(*database::find_archive(archive.code), 1).repeats)
        return {};
    std::string code = to_capitals(trim(stored::characters(key.in(line))));
    if (code.empty())
        return {};
    // A code that is there as written gives no KnownCard and stays. One found with zeros replaces
    // it only when sure; otherwise the read below finds no card.
    if (const KnownCard known = find_with_zeros(archive, line, last); !known.code.empty() && known.is_sure)
        code = known.code;
    code.resize(code_length(archive.code), ' ');
    std::vector<std::byte> record(static_cast<std::size_t>(archive.record_length));
    std::int32_t number = 0;
    if (!ZRTGetArchDataFromKey(archive.code, 1, std::as_bytes(std::span(code)), record, &number).ok())
        return {};
    const std::string whole(stored::characters(field.in(ConstBytes(record))));
    // The shortened text fits many numbers, so it only confirms the one on the card.
    return is_short_for(text, whole) ? whole : std::string();
}

}
