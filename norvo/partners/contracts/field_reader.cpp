/*
 * Takes the fields of one line from left to right, one for each call, and turns them into codes,
 * numbers, dates and discounts. A field that doesn't fit is put in the journal and counted, and
 * the caller gets an empty value or 0, so that reading goes on and later faults are named too. The
 * count has to be asked for, since the value alone doesn't show a refusal.
 */
#include "norvo/partners/contracts/field_reader.h"

#include "common/contracts.h"
#include "kt4/base/text.h"
#include "kt4/files/delimited.h"
#include "norvo/exchange/plain_text.h"
#include "norvo/session/session.h"
#include "rules/discount.h"

#include <algorithm>
#include <charconv>

namespace norvo::contracts {

// Keeps the trimmed field in the object, where the caller and refuse both find it.
const std::string& FieldReader::next()
{
    ++place;
    const std::string whole = next_field(rest);
    return field = trim(whole);
}

void FieldReader::refuse(Code why)
{
    constexpr std::size_t shown = 40;
    ++count;
    journal.add(
        MGetString(why, {std::to_string(line), std::to_string(place), first_letters(field, shown)}), line);
}

std::string FieldReader::code(std::size_t width)
{
    if (count_letters(next()) <= width)
        return field;
    refuse(text_id::CONC);
    return {};
}

std::string FieldReader::text(std::size_t width)
{
    return first_letters(next(), width);
}

std::int32_t FieldReader::whole_number()
{
    std::int32_t number = 0;
    if (next().empty())
        return number;
    const char* const end = field.data() + field.size();
    // The whole field must be used up, so "12,5" and a number too large are refused. The plus is
    // skipped because from_chars doesn't take one.
    if (std::from_chars(field.data() + field.starts_with('+'), end, number)
        == std::from_chars_result {end, {}})
        return number;
    refuse(text_id::CONN);
    return 0;
}

std::int32_t FieldReader::quantity()
{
    // What isn't a number comes back as 0 and is therefore not refused a second time.
    const std::int32_t number = whole_number();
    if (number >= 0)
        return number;
    refuse(text_id::CONM);
    return 0;
}

static bool is_date(const std::string& digits, DayNumber& day)
{
    constexpr std::size_t short_form = 6;
    constexpr std::size_t full_form = 8;
    if (digits.size() != short_form && digits.size() != full_form)
        return false;
    if (digits.find_first_not_of('0') == digits.npos)
        return true;  // none
    // Written back, the day must give the same digits: "31022024" can't, as there is no such day.
    return Kt2StringToDate(digits, ShortYears::around_now, &day).ok()
        && date_text(day, digits.size() == full_form ? date_form::full_year : 0) == digits;
}

// Something without a digit, such as a dash, says that there is no date.
DayNumber FieldReader::date()
{
    DayNumber day = 0;
    if (!std::ranges::any_of(next(), is_digit))
        return day;
    std::string digits = field;
    // Only the signs go, no zeros are added: "1/2/24" becomes "1224" and is refused for its
    // length.
    std::erase_if(digits, [](char sign) { return sign == '/' || sign == '.' || sign == '-'; });
    if (is_date(digits, day))
        return day;
    refuse(text_id::COND);
    return 0;
}

std::string FieldReader::discount()
{
    constexpr std::size_t width = 12;
    rules::Discount discount;
    // The discount is read only to test it; the text goes on as typed.
    if (next().size() <= width && rules::read_discount(field, discount).ok())
        return field;
    refuse(text_id::CONS);
    return {};
}

}
