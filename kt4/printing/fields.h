// What the fields of a band say, and the marks that they make on a page.
#pragma once

#include "kt4/platform/page.h"
#include "kt4/printing/session.h"

struct SDB;

namespace printing {

// The page number, the date, the time, or the value at the end of a path into the band's record: filled to
// the width of `shown`. None when the record has no such item.
std::optional<std::string> value_text(const PrintSession& session, const Kt2Image& image,
    std::span<const std::int32_t> path, Kt2DisplayItem shown);

// The fields as a destination gets them: scripts have run and left, values are texts, and the pieces of a
// text are one. Their pictures are in the session.
std::vector<BandField> resolved_fields(PrintSession& session, Module& module);
void run_scripts(PrintSession& session, Module& module);

// Draws the pictures that a layout leaves to the program, such as bar codes.
using DrawProcedure
    = void (*)(platform::Page& page, const Kt2Image& record, std::int32_t picture, const Rect& place);

// A page that bands are drawn on, one after the other.
class PageDrawing {
public:
    explicit PageDrawing(Size paper = {}) { page.paper = paper; }
    void draw(const PlacedBand& band, const Pictures& pictures);
    // Once all bands are drawn.
    platform::Page finished();

private:
    platform::Page page;
    std::vector<std::size_t> prices;  // places of their texts
    int spacing = 0;                  // of characters, as the bands so far have set it
};

// The texts of a page as a reader sees them: line by line, from the left, two blanks between them. UTF-8.
std::vector<std::string> lines_of(const platform::Page& page);
// These whole texts stand in it, in this order.
bool line_has(const std::string& line, std::span<const std::string> texts);

}

// Where pictures are looked up, and who draws those of the program. Both answer what was there before.
const SDB* PMSetSDB(const SDB* pictures);
printing::DrawProcedure PMSetDrawProc(printing::DrawProcedure procedure);
