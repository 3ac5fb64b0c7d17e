// Page layouts: the bands (modules) that a print is made of, each a rectangle with fields and a record that
// the report fills before the band is printed.
#pragma once

#include "kt4/base/geometry.h"
#include "kt4/base/record.h"

#include <optional>
#include <string>
#include <vector>

struct SRResFile;

namespace printing {

// Of a text; of a line or frame the same bytes describe the pen.
struct BandFont {
    static constexpr int own = 255;  // no slot: the program's own font

    int slot = own;  // of a pen: pen_flag
    int face = 0;    // platform::font_style
    int size = 0;    // points
    // Only the program's own font and pens have these.
    int tenths = 0;  // of a point, beside the size
    int grey = 0;    // 0 is black
    int rest = 0;    // the other half of their stored word
    bool operator==(const BandFont&) const = default;
};

namespace pen_flag {
inline constexpr int hairline = 0x08;
inline constexpr int dashed = 0x10;
}

namespace field_kind {                        // any other is the id of an item of the band's record
inline constexpr std::int32_t setting = -20;  // of a variable; only in saved prints
inline constexpr std::int32_t cancellation = -10;
inline constexpr std::int32_t time = -9;
inline constexpr std::int32_t date = -8;
inline constexpr std::int32_t page_number = -7;
inline constexpr std::int32_t computed = -6;
inline constexpr std::int32_t frame = -4;
inline constexpr std::int32_t line = -3;
inline constexpr std::int32_t picture = -2;
inline constexpr std::int32_t text = -1;
}

namespace field_flag {
inline constexpr int top_border = 0x01;
inline constexpr int right_border = 0x02;
inline constexpr int bottom_border = 0x04;
inline constexpr int left_border = 0x08;
inline constexpr int hairline_borders = 0x10;
inline constexpr int picture_mode_shift = 5;  // two bits: picture_flag
inline constexpr int narrower = 0x40;         // of a text: by one point at the right
inline constexpr int click_region = 0x80;
inline constexpr int squeezes = 0x100;
inline constexpr int drawn_by_program = 0x100;  // of a picture
inline constexpr int wraps = 0x800;
inline constexpr int spread = 0x1000;   // by the variable of character spacing
inline constexpr int goes_on = 0x2000;  // a piece of the text of the field before it
inline constexpr int not_exported = 0x4000;
inline constexpr int own_font = 0x8000;
}

struct BandField {
    std::int32_t kind = field_kind::text;
    int flags = 0;
    Rect place;  // by AdjustRect, in the band
    Kt2DisplayItem shown = 0;
    BandFont font;
    std::string data;  // the text, the script, the picture's id, or the path to a value behind its item
    bool operator==(const BandField&) const = default;

    bool is_value() const;                      // an item, the page number, the date or the time
    std::vector<std::int32_t> numbers() const;  // the data, four bytes each
    void add_number(std::int32_t number);
};

namespace module_flag {
inline constexpr std::uint32_t bold = 0x04;
inline constexpr std::uint32_t exported = 0x08;
inline constexpr std::uint32_t has_stream = 0x20;
inline constexpr std::uint32_t floats = 0x80;   // it follows the band before it
inline constexpr std::uint32_t closes = 0x100;  // a total: what stands above it leaves it room on the page
inline constexpr std::uint32_t names_group = 0x200;  // in an exported file it begins in the first column
}

struct Module {
    Code id = 0;
    std::uint32_t flags = 0;
    Rect designed;       // by AdjustRect, in the page
    int first_line = 0;  // on character printers; below 0 from the page's end
    int lines = 0;
    BandFont font;
    std::vector<Kt2DataItem> items;
    std::vector<std::byte> record;
    std::vector<BandField> fields;
    std::string stream;  // what character printers print instead of the fields

    Kt2Image image() { return {items, record}; }
    bool floats() const { return flags & module_flag::floats; }
};

namespace layout_flag {
inline constexpr std::int32_t whole_page = 0x01;  // is the body
inline constexpr std::int32_t body_given = 0x02;
inline constexpr std::int32_t body_cleared = 0x04;
inline constexpr std::int32_t body_between = 0x08;  // header and footer
inline constexpr std::int32_t landscape = 0x10;
inline constexpr std::int32_t narrow_pitch = 0x20;  // of character printers
inline constexpr std::int32_t narrowest_pitch = 0x40;
inline constexpr std::int32_t unchanged = INT32_MIN;
}

struct PageLayout {
    // The program's own layouts say how far they keep from the paper's edge, and how wide they are.
    static constexpr Code own_kind = id("NORS");

    Code kind = 0;
    std::int32_t version = 0;
    std::string name;  // UTF-8
    std::int32_t flags = 0;
    Code header = 0;
    Code footer = 0;
    Code body = 0;
    Rect designed_body;
    int margin = 0;
    int width = 0;
    int lines_per_page = 0;  // of character printers; 0 = theirs
    std::vector<Module> modules;

    bool landscape() const { return flags & layout_flag::landscape; }
};

// Instead of a module's id: what the layout prefers.
inline constexpr Code body_module = static_cast<Code>(-1);
inline constexpr Code header_module = static_cast<Code>(-2);
inline constexpr Code footer_module = static_cast<Code>(-3);
inline constexpr Code same_module = static_cast<Code>(-1);  // for PMSetPreferred

// A layout from elsewhere keeps its values where the program's own of the same id does, so that reports can
// fill it.
void share_records(PageLayout& other, const PageLayout& own);

}

// not_found when it, or one of its modules, isn't there; bad_argument when it is damaged.
Result PMLoadPageLayout(const SRResFile& file, Code id, printing::PageLayout& layout);

// By its id, or by its place from 1. None when there is no such module.
printing::Module* pm_find_id(printing::PageLayout& layout, Code module);

// 0 switches a module off. With layout_flag::body_given the rectangle is the body.
void PMSetPreferred(printing::PageLayout& layout, Code header, Code footer, Code body,
    std::int32_t flags = printing::layout_flag::unchanged, const Rect& rect = {});
