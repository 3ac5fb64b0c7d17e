// Codes that stand for a card elsewhere: which archives know them, and what they mean.
#pragma once

#include "database/client.h"
#include "kt4/forms/definitions.h"

#include <functional>
#include <string>
#include <vector>

namespace norvo {

class FormValues;

// The archives that know a field's codes: the one that its form names, then others.
std::vector<Code> GetExtraDBDataList(Code field, Code first);

// The archive whose numbers this field of numbers takes for codes: that of the price lists; 0: none.
Code archive_of_numbers(Code field);

// Where a code is looked up, and what names its card.
struct CodeSource {
    Code archive = 0;
    int key = 1;
    Code description = 0;  // a field; 0: the archive's own description
};

// 0, `not_in_table` for a code that nobody knows, or `code_deleted` for one whose card is marked so. `name`
// gets the card's description (UTF-8). A code that begins with '#' stands for several cards.
Result dbdecode(std::span<const CodeSource> sources, ConstBytes code, std::string& name);
Result dbdecode(const std::vector<Code>& archives, ConstBytes code, std::string& name);

// The same answer for a field of a form; 0 for one that holds no code.
Result check_code(const forms::Form& form, Code field, ConstBytes code);

// What a changed field says: that nobody knows its code, else what its rules answer. They run for a code that
// is known alone, for who takes it back finds all else as it was.
std::int32_t judge_change(const forms::Form& form, const FormValues& values, Code field,
    const std::function<std::int32_t()>& run_rules);

}
