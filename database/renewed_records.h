// The records without which no archive opens: where a damage took them they begin as a new company's.
#pragma once

#include "database/company_file.h"
#include "database/record_files.h"

namespace database {

// `preset` is an archive as a new company has it. What was made is named in `left`. Answers without_passwords
// when they had to be switched off: the new administrator has none.
Result renew_missing_records(CompanyFile& file, CompanyFile& preset, std::vector<LeftBehind>& left);

// What a company's lost status said and its cards still tell: the last number given in each archive …
void count_from_cards(CompanyFile& file, std::int32_t company, std::span<std::byte> status);
// … and the groups of archives that it has for itself.
std::int32_t own_groups_in(CompanyFile& file, std::int32_t company);

}
