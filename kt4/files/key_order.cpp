#include "kt4/files/key_order.h"

#include "kt4/base/flip.h"
#include "kt4/base/text.h"

#include <algorithm>
#include <iterator>

void append_key_field(std::string& key, std::string_view field, std::uint16_t type)
{
    const std::size_t begin = key.size();
    key += field;
    const bool is_number = type % 2 != 0;
    if (type == item_type::fixed)
        FlipFixed(key.data() + begin, static_cast<int>(field.size()));
    else if (is_number)
        FlipBufferInd(key.data() + begin, static_cast<int>(field.size()));
}

// ---- Comparisons

int BT_Compare_UNSIGNED_NUM(std::string_view searched, std::string_view entry)
{
    return searched.compare(entry);
}

int BT_Compare_STRING(std::string_view searched, std::string_view entry)
{
    return searched.compare(entry);
}

int BT_Compare_SIGNED_NUM(std::string_view searched, std::string_view entry)
{
    const auto is_negative = [](std::string_view key) { return !key.empty() && (key[0] & '\x80') != 0; };
    if (is_negative(searched) != is_negative(entry))
        return is_negative(searched) ? 1 : -1;
    return is_negative(searched) ? entry.compare(searched) : searched.compare(entry);
}

int BT_Compare_FIXED(std::string_view searched, std::string_view entry)
{
    return BT_Compare_SIGNED_NUM(searched, entry);
}

int BT_Compare_NO_CASE(std::string_view searched, std::string_view entry)
{
    return stricmp(searched, entry);
}

// The text behind its length byte.
static std::string_view compact_text(std::string_view key)
{
    return key.empty() ? key : key.substr(1, static_cast<unsigned char>(key[0]));
}

template <class Compare>
static int compare_compact(std::string_view searched, std::string_view entry, const Compare& compare)
{
    const std::string_view a = compact_text(searched);
    const std::string_view b = compact_text(entry);
    const std::size_t common = std::min(a.size(), b.size());
    const int order = compare(a.substr(0, common), b.substr(0, common));
    return order != 0 ? order : static_cast<int>(a.size()) - static_cast<int>(b.size());
}

int BT_Compare_COMPACT(std::string_view searched, std::string_view entry)
{
    return compare_compact(searched, entry, BT_Compare_STRING);
}

int BT_Compare_COMPACT_NO_CASE(std::string_view searched, std::string_view entry)
{
    return compare_compact(searched, entry, BT_Compare_NO_CASE);
}

int ordered_year(char tens, char ones)
{
    const int year = 10 * (tens - '0') + (ones - '0');
    return year <= 31 ? year + 100 : year;
}

LeadingNumber leading_number(std::string_view text)
{
    LeadingNumber number;
    for (const char c : text) {
        if (!is_digit(c))
            break;
        number.value = number.value * 10 + static_cast<std::uint64_t>(c - '0');
        ++number.digits;
    }
    return number;
}

// Numbers by their value, then by the characters behind them as far as both have some, then the one with
// fewer zeros ahead.
static int compare_document_numbers(std::string_view searched, std::string_view entry)
{
    const LeadingNumber a = leading_number(searched);
    const LeadingNumber b = leading_number(entry);
    if (a.digits == 0 || b.digits == 0)
        return BT_Compare_NO_CASE(searched, entry);
    if (a.value != b.value)
        return a.value < b.value ? -1 : 1;
    const std::size_t behind = searched.size() - std::min(searched.size(), std::max(a.digits, b.digits));
    const int order = BT_Compare_NO_CASE(searched.substr(a.digits, behind), entry.substr(b.digits, behind));
    return order != 0 ? order : static_cast<int>(a.digits) - static_cast<int>(b.digits);
}

int BT_Compare_SUPER_SPECIAL(std::string_view searched, std::string_view entry)
{
    constexpr std::size_t series = 6;
    constexpr std::size_t number = 8;
    constexpr std::size_t whole = 18;
    if (searched.size() < whole || entry.size() < whole)  // of a damaged index
        return searched.compare(entry);
    if (const int order = BT_Compare_NO_CASE(searched.substr(0, series), entry.substr(0, series)))
        return order;
    if (const int years = ordered_year(searched[6], searched[7]) - ordered_year(entry[6], entry[7]))
        return years;
    return compare_document_numbers(
        searched.substr(number, whole - number), entry.substr(number, whole - number));
}

// What follows the number doesn't count.
int BT_Compare_NUM_DOC(std::string_view searched, std::string_view entry)
{
    const LeadingNumber a = leading_number(searched);
    const LeadingNumber b = leading_number(entry);
    if (a.digits == 0 || b.digits == 0)
        return searched.compare(entry);
    // Files were sorted by the low 32 bits.
    const auto difference = static_cast<std::int32_t>(static_cast<std::uint32_t>(a.value - b.value));
    if (difference != 0)
        return difference;
    const int order = searched.substr(0, a.digits).compare(entry.substr(0, a.digits));
    return order != 0 ? order : static_cast<int>(std::max(a.digits, b.digits) - a.digits);
}

KeyComparison comparison_of(int key_type)
{
    static constexpr KeyComparison by_type[] = {BT_Compare_UNSIGNED_NUM, BT_Compare_SIGNED_NUM,
        BT_Compare_STRING, BT_Compare_NO_CASE, BT_Compare_COMPACT, BT_Compare_COMPACT_NO_CASE,
        BT_Compare_FIXED, BT_Compare_SUPER_SPECIAL, BT_Compare_NUM_DOC};
    return key_type >= 0 && key_type < std::ssize(by_type) ? by_type[key_type] : BT_Compare_UNSIGNED_NUM;
}
