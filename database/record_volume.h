// What both ways share: how record files are named, and what lies beside the records of our archives.
#pragma once

#include "database/client.h"
#include "database/company_file.h"
#include "database/record_files.h"

#include <algorithm>

namespace database {

inline const std::string common_name = "hopl";

// ---- Names: the common files begin with one name, a company's with that and its number, from 001 to 00Z,
// 010 …

inline constexpr std::string_view digits = "0123456789ABCDEFGHIJKLMNOPQRSTUVWXYZ";
inline constexpr std::size_t number_length = 3;

inline std::string home_name(const std::string& common, std::int32_t company)
{
    std::string number;
    for (auto rest = static_cast<std::size_t>(company); number.size() < number_length; rest /= digits.size())
        number.insert(number.begin(), digits[rest % digits.size()]);
    return company == 0 ? common : common + number;
}

inline std::string dictionary_name(const std::string& common)
{
    return "DS" + common + ".vdic";
}

// What lies beside the records. A part of a record that its owner has for himself comes in pieces; those of
// zeros are left out.
namespace beside {
inline constexpr std::size_t owner = 8;
inline constexpr std::size_t begin = 16;  // of the part in its record
inline constexpr std::size_t at = 18;     // of the piece in the part
inline constexpr std::size_t piece = 20;
inline constexpr int area_length = 200;

// A text of any length comes in pieces, too, each with the size of the whole.
inline constexpr std::size_t text_part = 8;
inline constexpr std::size_t text_card = 16;
inline constexpr std::size_t text_size = 20;
inline constexpr std::size_t text_at = 24;
inline constexpr std::size_t text = 28;
inline constexpr int text_length = 200;

inline constexpr std::size_t hash = 4;
inline constexpr int password_length = 256;
inline constexpr std::size_t value = 56;
inline constexpr int setting_length = 64;
}

inline std::int64_t first_place(const Archive& archive, std::int32_t company)
{
    return std::int64_t {archive.number} << 48 | std::int64_t {company} << 32;
}

inline std::int64_t part_of(const Archive& archive, std::int32_t company, int key = 0)
{
    return std::int64_t {archive.number} << archive_shift | std::int64_t {company} << 8 | key;
}

// What companies and warehouses had of the record at that place; 0 = of one that nothing names any more.
inline LeftBehind lost_area(std::int64_t place)
{
    const auto archive = std::ranges::find(archives(), place >> 48, &Archive::number);
    if (archive == archives().end())
        return {beside::area, 0, 0, code::archive_damaged, Lost::stock_and_balances};
    return {archive->code, static_cast<std::int32_t>(place >> 32 & UINT16_MAX),
        static_cast<std::int32_t>(place & INT32_MAX), code::archive_damaged, Lost::stock_and_balances};
}

inline void tell_table(Move& move, Code table, std::int32_t company = 0)
{
    const auto is_told = [&](const LeftBehind& one) {
        return one.archive == table && one.company == company && one.record == 0;
    };
    if (std::ranges::none_of(move.left, is_told))
        move.left.push_back({table, company, 0, code::archive_damaged});
}

// The dictionary of our own record files.
void write_dictionary(const std::string& path);

// Copies the files out of a container; of a damaged one all records that can be read.
Result take_out(const std::string& container, const std::string& folder, Move& move);

inline void expect(Result result)
{
    if (!result.ok())
        Kt2ExcLeave(result, 0);
}

// How far the records are. It is told now and then, so that the program goes on painting.
class Way {
public:
    Way(const Move& move, std::int64_t records)
        : move(move)
        , total(records)
    {
    }
    void step()
    {
        constexpr std::int64_t seldom = 500;
        if (++done % seldom == 0 && move.progress && move.progress(std::min(done, total), total))
            Kt2ExcLeave(code::cancelled, 0);
    }

private:
    const Move& move;
    const std::int64_t total;
    std::int64_t done = 0;
};

template <class Work> Result answered(const Work& work)
{
    try {
        return work();
    } catch (const LeaveException& failure) {
        return failure.code;
    }
}

}
