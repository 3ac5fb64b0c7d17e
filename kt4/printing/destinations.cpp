/*
 * Takes the bands of a print and turns them into pages for a caller's procedure, a PDF, printed
 * sheets or lines of text. For the first two, bands are drawn on a PageDrawing between begin_page
 * and end_page, and the finished page goes to take. The printer's bands pass through a recorder
 * into a spool, which finish reads back page by page; the export draws nothing and appends to its
 * file from within band. Where a destination has an open, it comes first, since it makes the
 * sheets, the spool's storage or the file that later calls write to.
 */
#include "kt4/printing/destinations.h"

#include "kt4/base/text.h"
#include "kt4/files/replace.h"
#include "kt4/printing/spool.h"

#include <algorithm>

namespace printing {

namespace {

class DrawnPages : public Destination {
public:
    Result begin_page(PrintSession& session) final
    {
        // A fresh drawing for each page: the marks, prices and character spacing of the page
        // before are gone.
        drawing = PageDrawing({session.paper.width(), session.paper.height()});
        return 0;
    }
    Result band(PrintSession& session, const PlacedBand& band) final
    {
        drawing.draw(band, session.pictures);
        return 0;
    }
    Result end_page(PrintSession&) final { return take(drawing.finished()); }

protected:
    virtual Result take(platform::Page&& page) = 0;

private:
    PageDrawing drawing;
};

class HandedPages final : public DrawnPages {
public:
    explicit HandedPages(std::function<Result(platform::Page&&)> taker)
        : taker(std::move(taker))
    {
    }

private:
    Result take(platform::Page&& page) override { return taker(std::move(page)); }
    const std::function<Result(platform::Page&&)> taker;
};

class Pdf final : public DrawnPages {
public:
    Pdf(std::string path, Size paper)
        : path(std::move(path))
        , paper(paper)
    {
    }

    Result open(PrintSession& session) override
    {
        sheets = platform::pdf_sheets(paper, session.title, path);
        return 0;
    }
    Result finish(PrintSession&) override { return sheets->finish(); }

private:
    Result take(platform::Page&& page) override { return sheets->add(page); }

    const std::string path;
    const Size paper;
    std::unique_ptr<platform::Sheets> sheets;
};

// Its pages wait in a saved print until it is whole: a stopped one leaves no paper.
class Printer final : public Destination {
public:
    Printer(platform::PrintJob job, std::function<void(int, int)> sending)
        : job(std::move(job))
        , sending(std::move(sending))
    {
    }

    Result open(PrintSession&) override
    {
        // Asked before a page is recorded, so that a print to a missing printer fails at once and
        // not after its last page.
        const bool is_there = std::ranges::count(platform::printer_names(), job.printer) > 0;
        return is_there ? spool->create_temporary() : Result(platform::no_such_printer);
    }
    Result bound(PrintSession& session) override { return recorder->bound(session); }
    Result begin_page(PrintSession& session) override { return recorder->begin_page(session); }
    Result band(PrintSession& session, const PlacedBand& band) override
    {
        return recorder->band(session, band);
    }
    Result end_page(PrintSession& session) override { return recorder->end_page(session); }

    Result finish(PrintSession&) override
    {
        std::unique_ptr<platform::Sheets> sheets;
        Result result = platform::printer_sheets(job, sheets);
        // Stops at the first page that fails, and then the sheets aren't finished. `sending` hears
        // of that page too, since it is called whatever the result.
        for (int page = 1; page <= spool->pages() && result.ok(); ++page) {
            Spool::ReadPage read;
            result = spool->read_page(page, read);
            if (result.ok())
                result = sheets->add(read.marks);
            if (sending)
                sending(page, spool->pages());
        }
        return result.ok() ? sheets->finish() : result;
    }

private:
    const platform::PrintJob job;
    const std::function<void(int, int)> sending;
    const std::shared_ptr<Spool> spool = std::make_shared<Spool>();
    // Built from spool, so it has to stay declared after it: members are initialized in the order
    // of their declaration.
    const std::unique_ptr<Destination> recorder = spool_destination(spool);
};

class Export final : public Destination {
public:
    explicit Export(std::string path)
        : path(std::move(path))
    {
    }

    Result open(PrintSession& session) override
    {
        constexpr int endless = 1'000'000'000;
        constexpr int wide = 30'000;
        session.paper = session.page = {0, 0, endless, wide};
        return file.create(path);
    }

    Result band(PrintSession&, const PlacedBand& band) override
    {
        if (!(band.flags & module_flag::exported) || band.borders_only)
            return 0;
        std::vector<const BandField*> cells;
        for (const BandField& field : band.fields)
            if (field.kind == field_kind::text && !(field.flags & field_flag::not_exported))
                cells.push_back(&field);
        const bool names_group = band.flags & module_flag::names_group;
        // A band that names a group leaves the columns alone, so a heading inside a table doesn't
        // undo them.
        if (!names_group && begins_table(cells)) {
            columns.clear();
            for (const BandField* cell : cells)
                columns.push_back(cell->place.right);
        }
        std::string line;
        std::size_t last = 0, next = 0;
        for (const BandField* field : cells) {
            // Searches from next on, so a cell can't fall left of the one before it; the min keeps
            // subspan in bounds once next has passed the last column. With columns ending at 100,
            // 200, 300 and 400, a total with cells ending at 200 and 400 gets one tab (next 1,
            // last 0), then two (next 3, last 1). A cell without a match takes the next column.
            const auto rest = std::span(columns).subspan(std::min(next, columns.size()));
            if (const auto above = std::ranges::find(rest, field->place.right);
                !names_group && above != rest.end())
                next += static_cast<std::size_t>(above - rest.begin());
            line.append(next - last, '\t');
            last = next++;
            std::string cell(trim(field->data));
            // A tab or line end within a text would split its cell or line. As unsigned char,
            // letters above 127 don't pass for control characters.
            std::ranges::replace_if(
                cell, [](unsigned char c) { return c < ' '; }, ' ');
            line += to_utf8(cell);
        }
        line += '\r';
        return file.append(std::as_bytes(std::span(line)));
    }

    Result finish(PrintSession&) override { return file.take_place(); }

private:
    // What belongs to the table before it ends where that one's columns do. Another table shares little more
    // than the margin with it.
    bool begins_table(const std::vector<const BandField*>& cells) const
    {
        const auto below = std::ranges::count_if(cells,
            [this](const BandField* cell) { return std::ranges::count(columns, cell->place.right) > 0; });
        // As many cells as there are columns begin a new table, and so does a band with at most
        // half of its cells under known edges. Of two cells below four columns, one match gives 2
        // <= 2, a new table; two matches give 4 > 2, and the band belongs to the old one.
        return cells.size() >= columns.size() || 2 * below <= std::ssize(cells);
    }

    const std::string path;
    NewFile file;
    std::vector<int>
        columns;  // the right edges of the table's fullest band: a total stands below its amounts
};

}

std::unique_ptr<Destination> page_destination(std::function<Result(platform::Page&& page)> take)
{
    return std::make_unique<HandedPages>(std::move(take));
}

std::unique_ptr<Destination> pdf_destination(std::string path, Size paper)
{
    return std::make_unique<Pdf>(std::move(path), paper);
}

std::unique_ptr<Destination> printer_destination(
    platform::PrintJob job, std::function<void(int page, int pages)> sending)
{
    return std::make_unique<Printer>(std::move(job), std::move(sending));
}

std::unique_ptr<Destination> export_destination(std::string path)
{
    return std::make_unique<Export>(std::move(path));
}

}
