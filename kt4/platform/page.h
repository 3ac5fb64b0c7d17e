// A printed page as plain marks, and the places where such pages go: a PDF, a printer, a window, a picture.
// Places are points, 72 to the inch, from the paper's top left corner. Texts are in the program's one-byte
// characters.
#pragma once

#include "kt4/base/error.h"
#include "kt4/base/geometry.h"

#include <compare>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace platform {

class Painter;

struct PageFont {
    int family = 0;  // of font_family(); 0 = the program's own
    double size = 12;
    unsigned style = 0;  // font_style
    int grey = 0;        // 0 is black, 255 white
    auto operator<=>(const PageFont&) const = default;
};

// It begins at the top of its box and never leaves it at the sides.
struct PageText {
    enum class Side { left, right, centre };
    Rect box;
    std::string text;
    PageFont font;
    Side side = Side::left;
    bool squeezes = false;  // what is too long is set tighter, then smaller; else it is cut
    bool wraps = false;
    int pitch = 0;         // from one character to the next; 0 = by their widths
    int digits_after = 0;  // whose room it leaves free at its right end
    bool operator==(const PageText&) const = default;
};

struct PagePoint {
    double x = 0;
    double y = 0;
    bool operator==(const PagePoint&) const = default;
};

struct PageLine {
    PagePoint from;
    PagePoint to;
    double width = 1;
    int grey = 0;
    bool dashed = false;
    bool operator==(const PageLine&) const = default;
};

struct PageBar {  // filled with black
    PagePoint from;
    PagePoint to;
    bool operator==(const PageBar&) const = default;
};

struct PagePicture {
    Rect box;
    std::string bytes;   // PNG, JPEG
    unsigned flags = 0;  // picture_flag
    bool operator==(const PagePicture&) const = default;
};

struct Page {
    Size paper;
    std::vector<PageText> texts;
    std::vector<PageLine> lines;
    std::vector<PageBar> bars;
    std::vector<PagePicture> pictures;
    bool operator==(const Page&) const = default;
};

double text_width(std::string_view text, const PageFont& font);

// Pages one after the other. A page of another size is scaled to the paper.
class Sheets {
public:
    virtual ~Sheets() = default;
    virtual Result add(const Page& page) = 0;
    virtual Result finish() = 0;
};

// The file takes its place with finish(). Before that, or without any page, there is none.
std::unique_ptr<Sheets> pdf_sheets(Size paper, std::string_view title, std::string path);

// ---- The printers of the system's print server

inline constexpr std::int32_t no_such_printer = general_error(-50);
inline constexpr std::int32_t printer_refuses = general_error(-51);
inline constexpr std::int32_t no_pages = general_error(-52);  // a job without any

std::vector<std::string> printer_names();         // the usual one first
bool printer_has_stopped(std::string_view name);  // it takes jobs, but keeps them until it is started again

struct PrintJob {
    std::string printer;
    int copies = 1;
    Size paper;
    std::string title;
};
// What was added is printed, finished or not: the toolkit can't call a job back. Begin it when the print is
// whole.
Result printer_sheets(const PrintJob& job, std::unique_ptr<Sheets>& sheets);

// ---- On the screen

// White paper with its marks; `scale` logical pixels to the point.
void paint_page(Painter& painter, const Page& page, Point corner, double scale);
bool save_page_picture(const Page& page, const std::string& png);  // also without a desktop

}
