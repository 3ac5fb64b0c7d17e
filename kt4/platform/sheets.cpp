#include "kt4/platform/page_drawing.h"
#include "kt4/platform/toolkit_text.h"

#include <QBuffer>
#include <QPainter>
#include <QPdfWriter>
#include <QPrinter>
#include <QPrinterInfo>

namespace platform {

namespace {

constexpr int dots_an_inch = 1200;
constexpr double dots_a_point = dots_an_inch / 72.0;

void set_paper(QPagedPaintDevice& device, Size paper)
{
    const bool landscape = paper.width > paper.height;
    const QSize upright = landscape ? QSize(paper.height, paper.width) : QSize(paper.width, paper.height);
    device.setPageSize(QPageSize(upright));
    device.setPageOrientation(landscape ? QPageLayout::Landscape : QPageLayout::Portrait);
    device.setPageMargins({0, 0, 0, 0});
}

class DrawnSheets : public Sheets {
public:
    Result add(const Page& page) final
    {
        if (!(painter.isActive() ? device().newPage() : painter.begin(&device())))
            return printer_refuses;
        const double fit = std::min({1.0, static_cast<double>(paper.width) / page.paper.width,
            static_cast<double>(paper.height) / page.paper.height});
        draw_page(painter, page, dots_a_point * fit);
        return 0;
    }

protected:
    explicit DrawnSheets(Size paper)
        : paper(paper)
    {
    }
    virtual QPagedPaintDevice& device() = 0;
    bool end() { return !painter.isActive() || painter.end(); }

private:
    const Size paper;
    QPainter painter;
};

// In memory: the toolkit wouldn't tell of a full disk.
class PdfSheets final : public DrawnSheets {
public:
    PdfSheets(Size paper, std::string_view title, std::string& pdf)
        : DrawnSheets(paper)
        , writer(&buffer)
        , pdf(pdf)
    {
        buffer.open(QIODevice::WriteOnly);
        writer.setResolution(dots_an_inch);
        writer.setTitle(to_toolkit(title));
        writer.setCreator(QStringLiteral("Norvo"));
        set_paper(writer, paper);
    }
    ~PdfSheets() override { end(); }

    Result finish() override
    {
        if (!end())
            return out_of_memory;
        pdf = buffer.data().toStdString();
        return 0;
    }

private:
    QPagedPaintDevice& device() override { return writer; }

    QBuffer buffer;
    QPdfWriter writer;
    std::string& pdf;
};

class PrinterSheets final : public DrawnSheets {
public:
    PrinterSheets(const QPrinterInfo& info, const PrintJob& job)
        : DrawnSheets(job.paper)
        , printer(info, QPrinter::HighResolution)
    {
        printer.setResolution(dots_an_inch);
        printer.setFullPage(true);
        printer.setDocName(to_toolkit(job.title));
        printer.setCopyCount(job.copies);
        set_paper(printer, job.paper);
    }

    Result finish() override { return end() ? 0 : printer_refuses; }

private:
    QPagedPaintDevice& device() override { return printer; }

    QPrinter printer;
};

// The toolkit can't call a job back, and says nothing when its printer has gone: so the pages wait here until
// the print is whole, and the printer is looked up once more.
class WaitingSheets final : public Sheets {
public:
    explicit WaitingSheets(PrintJob job)
        : job(std::move(job))
    {
    }

    Result add(const Page& page) override
    {
        pages.push_back(page);
        return 0;
    }

    Result finish() override
    {
        if (pages.empty())
            return no_pages;
        const QPrinterInfo info = QPrinterInfo::printerInfo(to_toolkit(job.printer));
        if (info.isNull())
            return no_such_printer;
        PrinterSheets sheets(info, job);
        for (const Page& page : pages)
            if (const Result added = sheets.add(page); !added.ok())
                return added;
        return sheets.finish();
    }

private:
    const PrintJob job;
    std::vector<Page> pages;
};

}

std::unique_ptr<Sheets> pdf_sheets(Size paper, std::string_view title, std::string& pdf)
{
    return std::make_unique<PdfSheets>(paper, title, pdf);
}

std::vector<std::string> printer_names()
{
    std::vector<std::string> names;
    const QString usual = QPrinterInfo::defaultPrinterName();
    for (const QString& name : QPrinterInfo::availablePrinterNames())
        names.insert(name == usual ? names.begin() : names.end(), name.toStdString());
    return names;
}

// Given a name that it doesn't know, the toolkit would print on another printer.
Result printer_sheets(const PrintJob& job, std::unique_ptr<Sheets>& sheets)
{
    if (!QPrinterInfo::availablePrinterNames().contains(to_toolkit(job.printer)))
        return no_such_printer;
    sheets = std::make_unique<WaitingSheets>(job);
    return 0;
}

}
