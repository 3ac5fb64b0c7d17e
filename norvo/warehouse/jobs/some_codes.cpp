/*
 * Joins the codes, in the order of their set, into one sentence that names ten at most.
 */
#include "norvo/warehouse/jobs/some_codes.h"

namespace norvo {

std::string SomeCodes::sentence(std::string_view what) const
{
    constexpr std::size_t most = 10;
    std::string words;
    std::size_t named = 0;
    for (auto code = codes.begin(); code != codes.end() && named < most; ++code)
        words += (named++ == 0 ? " " + std::string(what) + ": " : ", ") + *code;
    // Of twelve codes, ten are named and " e altri 2" follows.
    if (codes.size() > most)
        words += " e altri " + std::to_string(codes.size() - most);
    return codes.empty() ? words : words + ".";
}

}
