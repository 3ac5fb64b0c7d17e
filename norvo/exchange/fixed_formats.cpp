/*
 * Turns numbers, dates and times into the texts that exchange files need, and reads small settings
 * from text files in the program's folder. The functions that write into a file hand their text to
 * OutFile and return no result. Decimals go through fixed_to_puntostr, and most numbers of fixed
 * width through bin2ediel_fmt, so a change in either one shows in many formats. At the end stand
 * the tables and filters for a partner's master data.
 */
#include "norvo/exchange/fixed_formats.h"

#include "kt4/base/text.h"
#include "kt4/files/replace.h"
#include "norvo/exchange/plain_text.h"
#include "norvo/session/paths.h"

#include <algorithm>
#include <cstdio>

using norvo::OutFile;
using rules::Dec;

// ---- Into a file

void fa_out(OutFile& file, std::string_view record, norvo::RecordEnd end)
{
    file.write(record);
    if (end == norvo::RecordEnd::crlf)
        file.write("\r\n");
}

void fa_writeline(OutFile& file, std::string_view text)
{
    file.write(text);
    file.write("\r");
}

void fa_writecstring(OutFile& file, std::string_view text)
{
    file.write(text);
}

void fa_writebin(OutFile& file, std::int64_t number)
{
    file.write(std::to_string(number));
}

void fa_writefixed(OutFile& file, const Dec& value)
{
    std::string text = fixed_to_puntostr(value);
    std::ranges::replace(text, '.', ',');
    file.write(text);
}

void fa_write_point_fixed(OutFile& file, const Dec& value)
{
    file.write(fixed_to_puntostr(value));
}

void fa_writeisodate(OutFile& file, DayNumber date)
{
    file.write(Kt2DateToISO8601String(date));
}

// ---- Texts

static std::string filled_to(std::size_t width, char filling, const std::string& text)
{
    // The width is unsigned: without the minimum, a text longer than it would ask for an enormous
    // filling.
    return std::string(width - std::min(width, text.size()), filling) + text;
}

std::string ltoformat(std::int64_t number, std::size_t width)
{
    std::string text = std::to_string(number);
    const std::size_t first_digit = number < 0 ? 1 : 0;
    // Works from the end, so the places still to come don't shift: 1234567 becomes 1234.567, then
    // 1.234.567. The minus isn't counted as a digit, or -123456 would get a point right behind it.
    for (std::size_t end = text.size(); end > first_digit + 3; end -= 3)
        text.insert(end - 3, ".");
    return filled_to(width, ' ', text);
}

std::string fixed_to_puntostr(const Dec& value)
{
    std::string text = value.text();
    std::ranges::replace(text, ',', '.');
    return text;
}

std::string Kt2DateToAAAAMMGG(DayNumber date)
{
    const CalendarDate day = date == 0 ? CalendarDate() : calendar_date(date);
    return bin2ediel_fmt(day.year, 4) + bin2ediel_fmt(day.month, 2) + bin2ediel_fmt(day.day, 2);
}

std::string Kt2DateToISO8601String(DayNumber date)
{
    const CalendarDate day = date == 0 ? CalendarDate() : calendar_date(date);
    std::string text = "0000-00-00";
    // Each number is written backwards from its last place by adding digits to the zeros there:
    // month 3 changes only place 6 and keeps the zero before it. A zero writes nothing, which
    // leaves the zeros of a missing date.
    for (auto [number, end] : {std::pair(day.year, 3), {day.month, 6}, {day.day, 9}})
        for (; number > 0; number /= 10)
            text[static_cast<std::size_t>(end--)] += static_cast<char>(number % 10);
    return text;
}

std::string Kt2TimeToISO8601String(Milliseconds time)
{
    constexpr Milliseconds second = 1000;
    // 29109000 milliseconds are 29109 seconds, hence 08:05:09; a missing time becomes 00:00:00.
    const Milliseconds seconds = time == no_time ? 0 : time / second;
    return bin2ediel_fmt(seconds / 3600, 2) + ':' + bin2ediel_fmt(seconds / 60 % 60, 2) + ':'
        + bin2ediel_fmt(seconds % 60, 2);
}

std::string bin2ediel_fmt(std::int64_t number, std::size_t width)
{
    return filled_to(width, '0', std::to_string(number)).substr(0, width);
}

std::string fixed2ediel_fmt(const Dec& value, std::size_t digits, std::size_t decimals, norvo::Sign sign)
{
    const std::string text = fixed_to_puntostr(value.absolute());
    const std::size_t point = text.find('.');
    std::string fraction = point == text.npos ? "" : text.substr(point + 1);
    fraction.resize(decimals, '0');
    const char* const mark = sign == norvo::Sign::none ? "" : value.sign() < 0 ? "-" : "+";
    // The sign comes on top of the digits and decimals: -12.345 with 5 digits, 2 decimals and a
    // sign gives "-0001234", 8 characters. Zero gets a plus.
    return mark + filled_to(digits, '0', text.substr(0, point)).substr(0, digits) + fraction;
}

std::string ediel_format_filename(std::string_view prefix, std::int32_t number)
{
    // Seven places are enough for 9999999, the highest number that FileNumber gives.
    return norvo::safe_file_name(prefix) + bin2ediel_fmt(number, 7) + ".txt";
}

// ---- Files of the program's folder

std::vector<std::string> lines_of_program_file(std::string_view name)
{
    FileSpec path;
    std::string text;
    if (!FASetFileSpec(path, norvo::program_folder() + '/', name).ok() || !norvo::read_text(path, text).ok())
        return {};
    // These views point into the local text, so the lines are copied before it goes.
    const std::vector<std::string_view> lines = norvo::lines_in(text);
    return {lines.begin(), lines.end()};
}

std::optional<std::string> ediel_custom_path_is_present(std::string_view file_name)
{
    constexpr std::size_t longest = 256;
    const std::vector<std::string> lines = lines_of_program_file(file_name);
    FileSpec folder;
    if (lines.empty() || !FAFileSpecFromURLString(folder, lines.front().substr(0, longest)).ok()
        || !FAFindDirectory(folder, &folder).ok())
        return {};
    return folder;
}

std::vector<DayNumber> load_ediel_holidays()
{
    std::vector<DayNumber> holidays;
    for (const std::string& line : lines_of_program_file("EDIEL-DATE-FESTE.TXT")) {
        // Only the first ten characters count, "25/12/2026", so a remark may follow them. Lines of
        // another shape, and days that can't be read, are passed over without a message.
        if (line.size() < 10 || line[2] != '/' || line[5] != '/')
            continue;
        DayNumber day = 0;
        const std::string digits = line.substr(0, 2) + line.substr(3, 2) + line.substr(6, 4);
        if (Kt2StringToDate(digits, ShortYears::around_now, &day).ok() && day != 0)
            holidays.push_back(day);
    }
    return holidays;
}

// ---- A partner's master data

norvo::PartnerTerms vkm_fill_pagamento(std::string_view terms)
{
    static constexpr std::pair<std::string_view, norvo::PartnerTerms> known[] = {{"B***", {"X090", 'B'}},
        {"B30/60", {"R001", 'B'}}, {"B45", {"X045", 'B'}}, {"BB", {"Z030", 'B'}}, {"BD", {"V000", 'B'}},
        {"CC", {"V006", 'E'}}, {"RD", {"V000", 'D'}}, {"ONLINE", {"V005", 'N'}}, {"RB", {"X030", 'R'}},
        {"RB *", {"X060", 'R'}}, {"RB 30/60", {"R001", 'R'}}, {"RDVF", {"V004", 'D'}}};
    // The whole text must match, capitals included; the asterisks are part of the names and no
    // wildcards. Blanks at the end are dropped first. Terms that aren't in the table get the pair
    // below it.
    for (const auto& [ours, theirs] : known)
        if (ours == trim_end(terms))
            return theirs;
    return {"Z060", 'B'};
}

std::string vkm_filter_buffer(std::string stored_text)
{
    // Works byte by byte and keeps the length, so an accented letter of two bytes becomes two
    // blanks. Tabs and line ends stay.
    std::ranges::replace_if(
        stored_text, [](unsigned char byte) { return byte < '\t' || byte > '\x7F'; }, ' ');
    return stored_text;
}

void hexdump(std::string_view bytes)
{
    // Without the cast, a byte above 7F could be printed as a negative int, with FFFFFF in front.
    for (const char byte : bytes)
        std::printf("%02X ", static_cast<unsigned char>(byte));
    std::printf("\n");
}
