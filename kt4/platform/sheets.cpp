/*
 * Draws pages onto sheets of one paper size, either into a PDF file or as a print job. DrawnSheets
 * holds the painter and the common path: the first add() starts the output, later ones ask for a
 * new page, and finish() in the derived class closes it and tells how it went. The derived classes
 * supply the device and their own ways to begin and to fail. A PDF gets its place under its path
 * in finish(), after all else went well; a print job is followed by a question to the print
 * server.
 */
#include "kt4/files/replace.h"
#include "kt4/platform/page_drawing.h"
#include "kt4/platform/toolkit_text.h"

#include <QIODevice>
#include <QLibrary>
#include <QPainter>
#include <QPdfWriter>
#include <QPrinter>
#include <QPrinterInfo>

namespace platform {

namespace {

constexpr int dots_an_inch = 1200;
constexpr double dots_a_point = dots_an_inch / 72.0;

// The toolkit wants a page size upright and the turn told apart: 842 by 595 points is set as 595
// by 842, landscape. Without margins, drawing starts at the paper's corner.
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
        // An active painter is the sign that a page was begun. Beginning the painter opens the
        // first page by itself, so newPage() is for those after it.
        if (const Result begun = has_pages() ? Result() : begin(); !begun.ok())
            return begun;
        if (!(has_pages() ? device().newPage() : painter.begin(&device())))
            return printer_refuses;
        // Pages larger than the paper shrink, smaller ones keep their size. A page of 1190 by 842
        // points on paper of 595 by 842 gets min(1, 0.5, 1) = 0.5, so a point is 1200 / 72 * 0.5 =
        // 8.33 dots.
        const double fit = std::min({1.0, static_cast<double>(paper.width) / page.paper.width,
            static_cast<double>(paper.height) / page.paper.height});
        draw_page(painter, page, dots_a_point * fit);
        return failure();
    }

protected:
    explicit DrawnSheets(Size paper)
        : paper(paper)
    {
    }
    virtual QPagedPaintDevice& device() = 0;
    virtual Result begin() { return 0; }
    virtual Result failure() const { return 0; }
    bool has_pages() const { return painter.isActive(); }
    bool end() { return !painter.isActive() || painter.end(); }

private:
    const Size paper;
    QPainter painter;
};

// The toolkit doesn't tell of a full disk, so the first failure is kept.
class FileDevice final : public QIODevice {
public:
    bool isSequential() const override { return true; }

    NewFile file;
    Result failure;

private:
    qint64 readData(char*, qint64) override { return -1; }
    // Answers the full length even after a failure, so the toolkit writes on without noticing.
    // Nothing more is appended then, and add() and finish() hand the kept failure to the caller.
    qint64 writeData(const char* data, qint64 length) override
    {
        if (failure.ok())
            failure = file.append(std::as_bytes(std::span(data, static_cast<std::size_t>(length))));
        return length;
    }
};

class PdfSheets final : public DrawnSheets {
public:
    PdfSheets(Size paper, std::string_view title, std::string path)
        : DrawnSheets(paper)
        , path(std::move(path))
        , writer(&output)
    {
        // Opens the device alone; the file is created in begin() with the first page. Unbuffered,
        // each write goes straight on to writeData().
        output.open(QIODevice::WriteOnly | QIODevice::Unbuffered);
        writer.setResolution(dots_an_inch);
        writer.setTitle(to_toolkit(title));
        writer.setCreator(QStringLiteral("Norvo"));
        set_paper(writer, paper);
    }
    // The painter belongs to the base class and outlives `writer`, so it has to be ended while its
    // device still exists.
    ~PdfSheets() override { end(); }

    Result finish() override
    {
        if (!has_pages())
            return 0;
        // Ending the painter writes the rest of the document, so failures are looked at
        // afterwards. A failure of the file says more than the painter's and goes first.
        if (!end() && output.failure.ok())
            return printer_refuses;
        return output.failure.ok() ? output.file.take_place() : output.failure;
    }

private:
    QPagedPaintDevice& device() override { return writer; }
    Result begin() override { return output.file.create(path); }
    Result failure() const override { return output.failure; }

    const std::string path;
    // Stands before `writer`, which holds its address, and so is destroyed after it.
    FileDevice output;
    QPdfWriter writer;
};

// The toolkit drops what the print server says to a job; the server's library remembers it.
bool server_took_job()
{
    constexpr int last_good_answer = 7;
    // Looked up once. Without the library there is nobody to ask, and the job counts as taken. The
    // library remembers its last answer for each thread, so the question belongs on the thread
    // that printed, straight after the job.
    static const auto last_answer
        = reinterpret_cast<int (*)()>(QLibrary::resolve(QStringLiteral("cups"), 2, "cupsLastError"));
    return !last_answer || last_answer() <= last_good_answer;
}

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
    ~PrinterSheets() override { end(); }

    Result finish() override
    {
        if (!has_pages())
            return no_pages;
        // The order matters: end() sends the job, and the server's answer to it exists from then
        // on.
        return end() && server_took_job() ? 0 : printer_refuses;
    }

private:
    QPagedPaintDevice& device() override { return printer; }

    QPrinter printer;
};

}

std::unique_ptr<Sheets> pdf_sheets(Size paper, std::string_view title, std::string path)
{
    return std::make_unique<PdfSheets>(paper, title, std::move(path));
}

std::vector<std::string> printer_names()
{
    std::vector<std::string> names;
    const QString usual = QPrinterInfo::defaultPrinterName();
    // The default printer goes to the front and the others keep their order: A, B, C with B as
    // default gives B, A, C.
    for (const QString& name : QPrinterInfo::availablePrinterNames())
        names.insert(name == usual ? names.begin() : names.end(), name.toStdString());
    return names;
}

bool printer_has_stopped(std::string_view name)
{
    return QPrinterInfo::printerInfo(to_toolkit(name)).state() == QPrinter::Error;
}

// Given a name that it doesn't know, the toolkit would print on another printer.
Result printer_sheets(const PrintJob& job, std::unique_ptr<Sheets>& sheets)
{
    const QPrinterInfo info = QPrinterInfo::printerInfo(to_toolkit(job.printer));
    if (info.isNull())
        return no_such_printer;
    sheets = std::make_unique<PrinterSheets>(info, job);
    return 0;
}

}
