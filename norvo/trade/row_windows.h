// What is asked for a row of a document, an order or a movement in a small window over its card. No answer:
// the window was cancelled.
#pragma once

#include "kt4/base/date.h"
#include "rules/decimal.h"

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace norvo {

// ---- Lines of description

// Where a line is printed.
namespace printed_on {
inline constexpr std::uint32_t order = 0x1;
inline constexpr std::uint32_t delivery_note = 0x2;
inline constexpr std::uint32_t invoice = 0x4;
inline constexpr std::uint32_t picking_list = 0x8;
inline constexpr std::uint32_t all = 0xF;
inline constexpr std::uint32_t of_purchases = order | picking_list;
}

struct DescriptionLine {
    std::string text;  // UTF-8, 40 letters at most
    std::uint32_t printed = printed_on::all;
    bool operator==(const DescriptionLine&) const = default;
};
using Description = std::vector<DescriptionLine>;  // 15 lines at most

// Line by line, and as one text. Only the places `offered` can be chosen.
std::optional<Description> ask_description_lines(
    const Description& lines, std::uint32_t offered = printed_on::all);
std::optional<Description> ask_free_description(
    const Description& lines, std::uint32_t offered = printed_on::all);
// Between words, where one fits a line. It may give more lines than a description holds; the last isn't
// blank.
Description break_into_lines(std::string_view text, std::uint32_t printed);
std::string as_text(const Description& lines);  // which breaks into the same lines
// What the text makes of them: a line that stays is printed where it was, a new one where the one before it
// is.
Description change_text(const Description& before, std::string_view text);

// ---- Figures

struct Surface {
    rules::Dec base;
    rules::Dec height;
    rules::Dec area;  // the row's quantity
};
std::optional<Surface> ask_surface();

struct ReceiptKey {
    std::int32_t number = 0;
    DayNumber day = 0;
    std::int32_t till = 1;
};
std::optional<ReceiptKey> ask_receipt();

}
