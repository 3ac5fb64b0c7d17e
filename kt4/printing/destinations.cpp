#include "kt4/printing/destinations.h"

#include "kt4/base/text.h"
#include "kt4/files/replace.h"

#include <algorithm>

namespace printing {

namespace {

class DrawnPages : public Destination {
public:
    Result begin_page(PrintSession& session) final
    {
        drawing = PageDrawing({session.paper.width(), session.paper.height()});
        return 0;
    }
    Result band(PrintSession& session, const PlacedBand& band) final
    {
        drawing.draw(band, session.pictures);
        return 0;
    }
    Result end_page(PrintSession&) final { return take(std::move(drawing.page)); }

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
        sheets = platform::pdf_sheets(paper, session.title, bytes);
        return 0;
    }
    Result finish(PrintSession&) override
    {
        const Result finished = sheets->finish();
        return !finished.ok() || bytes.empty() ? finished
                                               : replace_file(path, std::as_bytes(std::span(bytes)));
    }

private:
    Result take(platform::Page&& page) override { return sheets->add(page); }

    const std::string path;
    const Size paper;
    std::string bytes;
    std::unique_ptr<platform::Sheets> sheets;
};

class Printer final : public DrawnPages {
public:
    explicit Printer(platform::PrintJob job)
        : job(std::move(job))
    {
    }

    Result open(PrintSession&) override { return platform::printer_sheets(job, sheets); }
    Result finish(PrintSession&) override { return sheets->finish(); }

private:
    Result take(platform::Page&& page) override { return sheets->add(page); }

    const platform::PrintJob job;
    std::unique_ptr<platform::Sheets> sheets;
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
        return 0;
    }

    Result band(PrintSession&, const PlacedBand& band) override
    {
        if (!(band.flags & module_flag::exported) || band.borders_only)
            return 0;
        const char* between = "";
        for (const BandField& field : band.fields) {
            if (field.kind != field_kind::text || (field.flags & field_flag::not_exported))
                continue;
            std::string cell(trim(field.data));
            std::ranges::replace_if(
                cell, [](unsigned char c) { return c < ' '; }, ' ');
            text += std::exchange(between, "\t") + to_utf8(cell);
        }
        text += '\r';
        return 0;
    }

    Result finish(PrintSession&) override { return replace_file(path, std::as_bytes(std::span(text))); }

private:
    const std::string path;
    std::string text;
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

std::unique_ptr<Destination> printer_destination(platform::PrintJob job)
{
    return std::make_unique<Printer>(std::move(job));
}

std::unique_ptr<Destination> export_destination(std::string path)
{
    return std::make_unique<Export>(std::move(path));
}

}
