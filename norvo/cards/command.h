// What a line of the menus does. Its words and its place stand in data/; archives open without one.
#pragma once

#include "kt4/base/code.h"

#include <cstdint>
#include <string>

namespace norvo {

enum class Needs {
    nothing,
    company,
    right,   // of the user on the command, in the open company
    window,  // in front
    list     // of an archive, in front
};

struct Command {
    Code code = 0;
    void (*run)() = nullptr;  // none: the archive of this line opens
    Needs needs = Needs::right;
    std::int32_t (*refusal)() = nullptr;  // asked first: 0, or why nothing opens
    bool (*has_sense)() = nullptr;        // grey while it hasn't
    std::string (*title)() = nullptr;     // of a line whose words follow the company
    bool (*has_use)() = nullptr;          // left out of the menus of a firm that has none for it
};

// For an archive that can't be worked in while something else is missing.
constexpr Command before_opening(Code line, std::int32_t (*refusal)())
{
    return {.code = line, .needs = Needs::company, .refusal = refusal};
}

}
