// Texts on the current port: at the pen, in a box with wrapped lines, squeezed into a width, or flowing from
// one box to the next with their own styles. Texts are UTF-8.
#pragma once

#include "kt4/base/format.h"
#include "kt4/platform/program_fonts.h"

#include <string_view>
#include <vector>

// ---- Lines

namespace platform {

std::size_t after_letter(std::string_view text, std::size_t at);  // where the next one begins

// The text's lines: at line ends, and at the last blank before the width is passed. Of a word that is wider,
// what fits, and of a path its folders, where they fill half a line. A width of 0 has no limit.
std::vector<std::string_view> text_lines(std::string_view text, const Font& font, double width);

}

// ---- At the pen

namespace put_flag {
inline constexpr unsigned right = 1;  // ends at the pen
inline constexpr unsigned centre = 2;
inline constexpr unsigned top = 0x80;  // the pen is at the text's top, not on its baseline
inline constexpr unsigned bottom = 0x100;
}

Size WPU_TextSize(std::string_view text);                    // in the current font
int WPU_PutText(std::string_view text, unsigned flags = 0);  // answers the width

template <class... Arguments>
int WPU_PutTextExt(unsigned flags, std::string_view format, const Arguments&... arguments)
{
    return WPU_PutText(formatted(format, arguments...), flags);
}

// ---- In a box

enum class Justify { left, centre, right, full };

struct TextBoxLines {
    int count = 0;
    double last_baseline = 0;
    double height = 0;  // of each line
};
enum class Wrap { lines, none };
// `line_height` 0 is that of the font.
TextBoxLines WPU_NeoTextBox(std::string_view text, const Rect& box, Justify justify = Justify::left,
    int line_height = 0, Wrap wrap = Wrap::lines);

namespace text_box_flag {
inline constexpr unsigned right = 1;
inline constexpr unsigned centre = 2;
inline constexpr unsigned wraps = 4;  // whatever single_line says
inline constexpr unsigned keep_ground = 8;
inline constexpr unsigned single_line = 0x10;
inline constexpr unsigned secret = 0x20;  // a mask for each letter
}
void WPU_TextBox(std::string_view text, const Rect& box, unsigned flags = 0);

// ---- Squeezed into the width of a box: closer letters, else a smaller font

enum class Shrunk { no, closer, smaller };
struct BestShrink {
    Font before;
    Shrunk how = Shrunk::no;
};
Shrunk WPU_StartBestShrink(BestShrink& shrink, std::string_view text, const Rect& box);
void WPU_EndBestShrink(BestShrink& shrink);

// ---- Flowing, with styles: |b |i |u switch bold, italic and underlined, |n is plain, |f012 a font's slot,
// |h012 a size

// Reads what stands after a '|' and answers how many bytes it used; with 0 the '|' is text.
using TextCommand = std::size_t (*)(std::string_view command);
std::size_t myproc(std::string_view command);

// Answers where the first letter stands that had no room, or -1 when all is drawn. From there the next call
// goes on in another box, in the style in force.
std::int32_t TextDraw(
    std::string_view text, std::size_t start, const Rect& box, TextCommand command = myproc);
