/*
 * Checks and tidies what is typed into fields. One table for the whole program holds, under the
 * numbers 1 to 64, a check for single characters, a check for the whole text and procedures that
 * adjust it; CKOpen restores the built-in entries and the CKSet functions exchange single ones.
 * The CKField functions look up the number and let the input pass when it is unknown. Adjusting
 * has to come before the syntax check: the date and time checks take digits alone, and adjusting
 * is what removes the separators. A text that the adjusting functions can't read comes back as
 * typed, for the syntax check to judge.
 */
#include "kt4/base/check.h"

#include "kt4/base/date.h"
#include "kt4/base/locale.h"
#include "kt4/base/text.h"

#include <algorithm>
#include <array>
#include <cstdio>
#include <cstring>
#include <locale.h>
#include <regex.h>
#include <vector>

namespace {

constexpr int check_count = 64;

// The desktop switches to UTF-8, where the library refuses accented one-byte characters.
class OneByteCharacters {
public:
    // Changes the locale of the calling thread alone, for as long as the object lives, and then
    // restores the one before.
    OneByteCharacters()
        : m_before(uselocale(plain()))
    {
    }
    ~OneByteCharacters() { uselocale(m_before); }
    // A copy would restore the old locale a second time, perhaps in the middle of another scope.
    OneByteCharacters(const OneByteCharacters&) = delete;
    OneByteCharacters& operator=(const OneByteCharacters&) = delete;

private:
    static locale_t plain()
    {
        // Made at first use and kept until the program ends, since any thread may have it in use.
        static const locale_t c = newlocale(LC_ALL_MASK, "C", nullptr);
        return c;
    }

    locale_t m_before;
};

// The arrays have one entry more than there are checks, so that the number itself is the index;
// entry 0 is out of reach.
struct Checks {
    std::array<CharacterCheck, check_count + 1> characters;
    std::array<SyntaxCheck, check_count + 1> syntax;
    std::array<AdjustProcedures, check_count + 1> adjust;

    Checks()
    {
        // Check 3, for instance, refuses with error -3 of this package.
        const auto refusal = [](int number) { return error_code(Package::check, -number); };
        characters[1] = CKSignedByChar;
        characters[2] = Pattern("[0-9]");
        // The leading minus stands for itself; between two characters it would make a range.
        characters[3] = Pattern("[-0-9,]");
        characters[4] = Pattern("[0-9,]");
        characters[5] = Pattern("[ -~]");
        // These four patterns also cover an empty text, so an empty field passes.
        syntax[1] = {Pattern("-?[0-9]*"), refusal(1)};
        syntax[2] = {Pattern("[0-9]*"), refusal(2)};
        syntax[3] = {Pattern("-?[0-9]*,?[0-9]*"), refusal(3)};
        syntax[4] = {Pattern("[0-9]*,?[0-9]*"), refusal(4)};
        syntax[5] = {CKDateSyntax, refusal(5)};
        syntax[6] = {CKTimeSyntax, field_check::bad_time};
    }
};

Checks& checks()
{
    // Built at the first call, so it is ready even for a caller that runs during the start of the
    // program.
    static Checks all;
    return all;
}

bool known(int number)
{
    return number >= 1 && number <= check_count;
}

template <class Entry>
Result install(std::array<Entry, check_count + 1>& table, int number, Entry entry, Entry* old)
{
    if (!known(number))
        return bad_argument;
    // After the swap `entry` holds the former check. It goes to the caller if he wants it and is
    // dropped otherwise.
    std::swap(table[number], entry);
    if (old)
        *old = std::move(entry);
    return 0;
}

// The runs of digits between separators; none when there is any other character.
std::vector<std::string_view> split_digits(std::string_view text, std::string_view separators)
{
    std::vector<std::string_view> groups;
    while (true) {
        const std::size_t end = std::min(text.find_first_of(separators), text.size());
        // Empty runs count too: "1..2" gives "1", "" and "2", and an empty text gives one empty
        // run. Callers must therefore test the runs for emptiness.
        groups.push_back(text.substr(0, end));
        if (!std::all_of(groups.back().begin(), groups.back().end(), is_digit))
            return {};
        if (end == text.size())
            return groups;
        text.remove_prefix(end + 1);
    }
}

}

Pattern::Pattern(std::string_view expression)
{
    const OneByteCharacters scope;
    // The library expects the buffer zeroed and then allocates what it needs. The pointer below
    // owns it from here on, so it is also freed when the expression can't be read.
    auto* buffer = new re_pattern_buffer {};
    const std::shared_ptr<re_pattern_buffer> compiled(buffer, [](re_pattern_buffer* used) {
        regfree(used);
        delete used;
    });
    // Must be set before compiling. With these options `?` and `*` work as they stand, while
    // groups, alternatives and intervals need a backslash.
    re_set_syntax(RE_CHAR_CLASSES | RE_INTERVALS);
    if (const char* error = re_compile_pattern(expression.data(), expression.size(), buffer))
        std::fprintf(stderr, "A field's pattern can't be read (%s): %.*s\n", error,
            static_cast<int>(expression.size()), expression.data());
    else
        m_compiled = compiled;
}

bool Pattern::covers(std::string_view text) const
{
    const OneByteCharacters scope;
    const auto length = static_cast<regoff_t>(text.size());
    // The match starts at the front and gives its length, which must be that of the whole text:
    // "[0-9]*" matches 2 characters of "12a", so it doesn't cover it. A pattern that could not be
    // read covers every text.
    return !m_compiled || re_match(m_compiled.get(), text.data(), length, 0, nullptr) == length;
}

bool Pattern::finds(char character) const
{
    const OneByteCharacters scope;
    // Here a pattern that could not be read finds nothing.
    return m_compiled && re_search(m_compiled.get(), &character, 1, 0, 1, nullptr) >= 0;
}

void CKOpen()
{
    // Drops whatever was installed before.
    checks() = Checks();
}

Result CKSetByCharCheck(int number, CharacterCheck check, CharacterCheck* old)
{
    return install(checks().characters, number, std::move(check), old);
}

Result CKSetSyntaxCheck(int number, SyntaxCheck check, SyntaxCheck* old)
{
    return install(checks().syntax, number, std::move(check), old);
}

Result CKSetAdjustProc(int number, AdjustProcedures procedures, AdjustProcedures* old)
{
    return install(checks().adjust, number, procedures, old);
}

int CKFieldByChar(int number, std::intptr_t data, int argument, int character)
{
    if (!known(number))
        return character;
    const CharacterCheck& check = checks().characters[number];
    bool good = true;
    // The procedure's answer goes out as it is, so it may also put another character in place of
    // the typed one.
    if (const auto* procedure = std::get_if<CharacterProcedure>(&check))
        return (*procedure)(data, argument, character);
    if (const auto* set = std::get_if<CharacterSet>(&check))
        good = set->characters.find(static_cast<char>(character)) != std::string::npos;
    else if (const auto* pattern = std::get_if<Pattern>(&check))
        good = pattern->finds(static_cast<char>(character));
    return good ? character : bad_argument;
}

Result CKFieldSyntax(int number, std::string_view text, int argument)
{
    if (!known(number))
        return 0;
    const SyntaxCheck& entry = checks().syntax[number];
    Result result = 0;
    if (const auto* procedure = std::get_if<SyntaxProcedure>(&entry.check))
        result = (*procedure)(text, argument);
    else if (const auto* pattern = std::get_if<Pattern>(&entry.check))
        result = pattern->covers(text) ? 0 : bad_argument;
    // The entry's own error replaces that of the check. What a procedure returns gets through only
    // where the entry names no error.
    return result != 0 && entry.error ? Result(entry.error) : result;
}

void CKFieldAdjust(int number, std::string& text)
{
    if (!known(number))
        return;
    if (number == field_check::date)
        text = plain_date(text);
    else if (number == field_check::time)
        text = plain_time(text);
    else if (number <= field_check::unsigned_decimal)
        text = plain_amount(text);
    // An installed procedure comes last and sees the text already in its plain form.
    if (const auto complete = checks().adjust[number].complete)
        complete(text);
}

Result CKFieldAdjust(int number, int command, std::span<std::byte> value)
{
    const auto procedure = known(number) ? checks().adjust[number].command : nullptr;
    return procedure ? procedure(command, value) : Result(0);
}

bool CKKeepsBlanks(int number)
{
    return !known(number) || checks().adjust[number].keeps_blanks;
}

// Takes out the separators of thousands when the decimals are certain: "1.234,56" becomes 1234,
// the decimal separator and 56. With a single separator, as in "1.234", it may be either, and the
// text stays as typed.
std::string plain_amount(std::string_view typed)
{
    const bool negative = typed.starts_with('-');
    const auto groups = split_digits(typed.substr(negative), ".,");
    if (groups.size() < 3 || groups.front().empty() || groups.front().size() > 3)
        return std::string(typed);
    // The place of the last separator: in "1.234,56" that is 8 - 2 - 1 = 5.
    const std::size_t last = typed.size() - groups.back().size() - 1;
    // Three digits behind a separator that occurred before may be thousands again, as in
    // "1,234,567". In "1.234,567" the comma is new, so 567 are decimals.
    const bool may_part_thousands = groups.back().size() == 3 && typed.find(typed[last]) < last;
    if (groups.back().empty() || may_part_thousands)
        return std::string(typed);

    std::string plain(negative ? "-" : "");
    for (std::size_t i = 0; i + 1 < groups.size(); ++i) {
        // Only the first group may be shorter than three digits, so "12.34,56" stays as typed.
        if (i > 0 && groups[i].size() != 3)
            return std::string(typed);
        plain += groups[i];
    }
    return plain.append(1, decimal_separator()).append(groups.back());
}

// Reads points as thousands where they can be: "1.234" becomes 1234. Otherwise a single point is
// the decimal one, as in "1.5" or, because of its leading zero, "0.500". "1.2.3" is neither and
// stays.
std::string without_points(std::string_view typed)
{
    std::string plain(typed);
    const std::size_t points = std::ranges::count(typed, '.');
    if (points == 0 || typed.find(',') != typed.npos)
        return plain;
    const auto groups = split_digits(typed.substr(typed.starts_with('-')), ".");
    const bool parts_thousands = !groups.empty() && !groups[0].empty() && groups[0].size() <= 3
        && groups[0][0] != '0'
        && std::all_of(groups.begin() + 1, groups.end(), [](auto group) { return group.size() == 3; });
    if (parts_thousands)
        std::erase(plain, '.');
    else if (points == 1)
        std::ranges::replace(plain, '.', decimal_separator());
    return plain;
}

// Takes the whole name or its first three letters, in capitals or not, and gives 1 to 12, or 0 for
// none.
int month_called(std::string_view name)
{
    static constexpr std::string_view months[] = {"GENNAIO", "FEBBRAIO", "MARZO", "APRILE", "MAGGIO",
        "GIUGNO", "LUGLIO", "AGOSTO", "SETTEMBRE", "OTTOBRE", "NOVEMBRE", "DICEMBRE"};
    const std::string typed = to_capitals(name);
    const auto month = std::ranges::find_if(
        months, [&](std::string_view whole) { return typed == whole || typed == whole.substr(0, 3); });
    return month == std::end(months) ? 0 : static_cast<int>(month - std::begin(months)) + 1;
}

// 32 to 49 are still to come: nothing in stock is of 1932.
static std::string year_of_goods(std::string_view typed)
{
    // Comparing as text is enough, since both sides have two digits. "40" becomes "2040"; "24"
    // stays, for whoever reads the date to complete.
    return std::string(typed.size() == 2 && typed >= "32" && typed < "50" ? "20" : "").append(typed);
}

// Completes a month and year to a date: "2/2024" becomes "29/2/2024", and "MAR 24" becomes
// "31/3/24".
std::string last_day_of_month(std::string_view typed)
{
    constexpr std::string_view separators = "/.- ";
    constexpr int last_month = 12;
    std::string digits(typed);
    const std::size_t end_of_name = std::min(typed.find_first_of("0123456789/.- "), typed.size());
    // Three letters decide, so a name that was cut off anywhere behind them still counts.
    const int named = month_called(typed.substr(0, std::min<std::size_t>(end_of_name, 3)));
    if (named != 0) {
        const std::size_t behind = std::min(typed.find_first_not_of(separators, end_of_name), typed.size());
        digits = std::to_string(named) + '/' + std::string(typed.substr(behind));
    }
    auto parts = split_digits(digits, separators);
    // This is a full date already, with separators or as six digits. Only its year is touched:
    // "15/3/40" becomes "15/3/2040".
    if (parts.size() == 3 || (parts.size() == 1 && typed.size() == 6)) {
        const std::size_t year = typed.size() - (parts.size() == 3 ? parts[2].size() : 2);
        return std::string(typed.substr(0, year)).append(year_of_goods(typed.substr(year)));
    }
    if (parts.size() != 2)
        return std::string(typed);
    // Four digits in front are the year, as in "2024/2".
    if (parts[0].size() == 4)
        std::swap(parts[0], parts[1]);
    if (parts[0].empty() || parts[0].size() > 2 || (parts[1].size() != 2 && parts[1].size() != 4))
        return std::string(typed);
    const int year = std::stoi(std::string(parts[1]));
    const int days = DaysInMonth(std::stoi(std::string(parts[0])), year);
    // "3/12" may just as well be the third of December, so it stays. A month given by its name
    // leaves no such doubt.
    const bool may_be_day = named == 0 && year <= last_month;
    return days == 0 || may_be_day
        ? std::string(typed)
        : std::to_string(days) + '/' + std::string(parts[0]) + '/' + year_of_goods(parts[1]);
}

// Brings day and month to two digits and drops the separators: "1/2/2024" becomes "01022024", and
// "1/2" becomes "0102" without a year. Digits without separators are one group and stay as typed.
std::string plain_date(std::string_view typed)
{
    const char separators[] = {'/', '.', '-', date_separator()};
    const auto groups = split_digits(typed, {separators, sizeof separators});
    if (groups.size() != 2 && groups.size() != 3)
        return std::string(typed);
    std::string plain;
    for (const auto day_or_month : {groups[0], groups[1]}) {
        if (day_or_month.empty() || day_or_month.size() > 2)
            return std::string(typed);
        plain += with_zeros(day_or_month, 2);
    }
    if (groups.size() == 3)
        plain += groups[2];
    return plain;
}

std::string plain_time(std::string_view typed)
{
    const auto parts = split_digits(typed, ":.,");
    if (typed.empty() || parts.empty())
        return std::string(typed);
    // Up to two digits are hours: "9" becomes "0900". Three or four are hours and minutes, so
    // "930" becomes "0930"; more include the seconds.
    if (parts.size() == 1)
        return typed.size() <= 2 ? with_zeros(typed, 2) + "00" : with_zeros(typed, typed.size() <= 4 ? 4 : 6);
    std::string digits;
    for (const std::string_view part : parts)
        digits += with_zeros(part, 2);
    return digits;
}

Result CKTimeSyntax(std::string_view text, int /* argument */)
{
    // The tests of length and digits must come first: they keep `substr` within the text and make
    // comparing as text the same as comparing numbers. With four digits the seconds are empty,
    // which passes as less than "60".
    const bool is_time = (text.size() == 4 || text.size() == 6) && std::ranges::all_of(text, is_digit)
        && text.substr(0, 2) < "24" && text.substr(2, 2) < "60" && text.substr(4) < "60";
    return text.empty() || is_time ? Result {} : field_check::bad_time;
}

// Leaves the date in `dtr` as well, where an empty text clears it.
Result CKDateSyntax(std::string_view text, int /* argument */)
{
    if (text.empty()) {
        dtr = {};
        return 0;
    }
    const bool digits = std::all_of(text.begin(), text.end(), is_digit);
    if (!digits || !Kt2StringToDate(text, ShortYears::around_now, nullptr).ok())
        return field_check::bad_date;
    // The month's length is tested here, so the 30th of February is refused.
    return dtr.year != 0 && dtr.day <= DaysInMonth(dtr.month, dtr.year) ? Result {} : field_check::bad_date;
}

int CKSignedByChar(std::intptr_t, int, int character)
{
    // A minus is accepted at any place; whether it stands in front is for the syntax check to say.
    return character == '-' || (character >= '0' && character <= '9') ? character : bad_argument;
}
