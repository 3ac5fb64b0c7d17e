// Numbers, dates and lines as the files of banks, agencies and trading partners want them.
#pragma once

#include "kt4/base/date.h"
#include "norvo/exchange/out_file.h"
#include "rules/decimal.h"

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

namespace norvo {
enum class RecordEnd { none, crlf };
enum class Sign { none, first };
}

// ---- Into a file; what fails, fails at its commit

void fa_out(norvo::OutFile& file, std::string_view record, norvo::RecordEnd end);
void fa_writeline(norvo::OutFile& file, std::string_view text);  // ended by a carriage return
void fa_writecstring(norvo::OutFile& file, std::string_view text);
void fa_writebin(norvo::OutFile& file, std::int64_t number);
void fa_writefixed(norvo::OutFile& file, const rules::Dec& value);  // with the comma
void fa_write_point_fixed(norvo::OutFile& file, const rules::Dec& value);
void fa_writeisodate(norvo::OutFile& file, DayNumber date);

// ---- Texts

std::string ltoformat(std::int64_t number, std::size_t width);  // "   1.234.567"
std::string fixed_to_puntostr(const rules::Dec& value);         // "-1234.50"
std::string Kt2DateToISO8601String(DayNumber date);             // "2026-03-31"; no date is all zeros
std::string Kt2TimeToISO8601String(Milliseconds time);          // "08:05:09"
std::string Kt2DateToAAAAMMGG(DayNumber date);

// Filled with zeros on the left; a number that is too long keeps its beginning.
std::string bin2ediel_fmt(std::int64_t number, std::size_t width);
// Without separator; decimals are cut, not rounded. Without a place for the sign it is lost.
std::string fixed2ediel_fmt(
    const rules::Dec& value, std::size_t digits, std::size_t decimals, norvo::Sign sign);
std::string ediel_format_filename(std::string_view prefix, std::int32_t number);  // "FT0000125.txt"

// ---- Files of the program's folder

std::vector<std::string> lines_of_program_file(std::string_view name);  // none where it is missing
// The folder that the first line of this file names.
std::optional<std::string> ediel_custom_path_is_present(std::string_view file_name);
std::vector<DayNumber> load_ediel_holidays();

// ---- A partner's master data

namespace norvo {
struct PartnerTerms {
    std::string_view code;
    char kind;
};
}
norvo::PartnerTerms vkm_fill_pagamento(
    std::string_view terms);                             // our payment terms as the partner calls them
std::string vkm_filter_buffer(std::string stored_text);  // blanks for what the partner can't read

void hexdump(std::string_view bytes);  // a line on the standard output, for who looks into a file's records
