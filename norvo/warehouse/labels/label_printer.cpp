/*
 * Drives a label printer at a serial port. The setup comes from the program's settings; open makes
 * the port ready, and print turns a job into command text, from a template file if there is one
 * and else from the fixed layout, and sends it. The two printer languages use different port
 * objects with calls of their own, so opening, sending and closing each branch on the language.
 * open has to succeed before print is called, and its outcome also tells the destructor whether
 * there is a port to close.
 */
#include "norvo/warehouse/labels/label_printer.h"

#include "kt4/files/replace.h"
#include "kt4/printing/serial_printer.h"
#include "norvo/prints/job.h"
#include "norvo/session/configuration.h"
#include "norvo/session/paths.h"
#include "norvo/session/program_options.h"

namespace norvo {

using enum LabelLanguage;

// A printer that takes nothing for so long is off, or has no labels.
static constexpr int patience_in_seconds = 30;

// The stored number is taken as the enumerator itself, so the order of LabelPrinterKind is part of
// the saved settings. A number outside it names no printer in configured_label_printer.
LabelPrinterKind label_printer_kind()
{
    return static_cast<LabelPrinterKind>(configured(configuration::label_printer));
}

std::optional<LabelPrinterSetup> configured_label_printer()
{
    const LabelPrinterKind kind = label_printer_kind();
    if (kind != LabelPrinterKind::ezpl && kind != LabelPrinterKind::epl2)
        return {};
    LabelPrinterSetup setup {kind == LabelPrinterKind::ezpl ? ezpl : epl2, {}, program_folder()};
    ignore(GetSerialPortNameFromOffset(
               devices::PortKind::any, configured(configuration::label_port), nullptr, &setup.device),
        "opening it tells that there is none");
    return setup;
}

LabelPrinter::LabelPrinter(LabelPrinterSetup setup)
    : setup(std::move(setup))
{
}

LabelPrinter::~LabelPrinter()
{
    if (is_open && setup.language == ezpl)
        AsynSerialClose(ezpl_port);
    else if (is_open && bytes_unsent(epl2_port) == 0)  // what a printer that is off never took is dropped
        SEClose(epl2_port);
}

// The patience of 30 seconds is passed in the unit of each call: 30000 here for the EZPL port, 300
// for each byte in send for the EPL2 port. The EPL2 port is configured, given its flow control and
// then opened, and the first failure skips what follows.
Result LabelPrinter::open_port()
{
    const devices::LineSettings line;
    if (setup.language == ezpl) {
        const Result opened = AsynSerialOpen(ezpl_port, setup.device, line);
        AsynSerialSetTimeouts(ezpl_port, 0, 1000 * patience_in_seconds);
        return opened;
    }
    Result result = SENamedConfigure(
        epl2_port, true, setup.device, line.speed, line.data_bits, line.parity, line.stop_bits);
    if (result.ok())
        result = SEFlowControl(epl2_port, flow::dtr_input | flow::cts_output);
    return result.ok() ? SEOpen(epl2_port) : result;
}

bool LabelPrinter::open()
{
    is_open = !setup.device.empty() && open_port().ok();
    if (!is_open)
        say_outcome(
            "La porta della stampante di etichette non si apre. Controlla il cavo, e il numero della porta "
            "nelle impostazioni del programma.");
    return is_open;
}

// In EPL2 each byte has its own time limit. On a failure the bytes before it have already gone
// out, so the printer may hold part of a label.
Result LabelPrinter::send(std::string_view text)
{
    if (setup.language == ezpl)
        return AsynSerialSend(ezpl_port, text, Transfer::waited_for);
    for (const char byte : text)
        if (const Result sent = SEPutcTimed(epl2_port, byte, 10 * patience_in_seconds); !sent.ok())
            return sent;
    return 0;
}

std::string LabelPrinter::template_path(const LabelJob& job) const
{
    return setup.template_folder
        + (setup.language == epl2 ? "/compact200"
                : job.order       ? "/ez4_evasione"
                                  : "/ez4");
}

// try_emplace enters the path before the file is read, so a file that is missing or can't be read
// is tried once and then remembered as none. A template changed during a run isn't read again. The
// reference stays good while other paths are added, as a map doesn't move its entries.
const std::optional<std::string>& LabelPrinter::template_at(const std::string& path)
{
    const auto [known, is_new] = templates.try_emplace(path);
    std::vector<std::byte> source;
    if (is_new && read_file(path, source).ok())
        known->second.emplace(reinterpret_cast<const char*>(source.data()), source.size());
    return known->second;
}

bool LabelPrinter::print(const LabelJob& job)
{
    const std::string path = template_path(job);
    const std::optional<std::string>& source = template_at(path);
    const std::optional<std::string> text = source ? label_from_template(setup.language, *source, job)
                                                   : fixed_label(setup.language, settings, job);
    // Only a template can give no text; the fixed layout has no limit here.
    if (!text) {
        say_outcome("Il modello " + path + " dà un'etichetta di oltre " + std::to_string(longest_label_text)
            + " caratteri. La stampa si ferma all'articolo " + job.article[DBMG::MGCD] + ".");
        return false;
    }
    Result sent;
    // A template makes one copy, so its text is sent once per copy. The fixed text already holds
    // the number of copies and must go out once: three copies sent three times would give nine
    // labels.
    for (int sendings = source ? job.copies : 1; sent.ok() && sendings > 0; --sendings)
        sent = send(*text);
    // Bytes handed to the EPL2 port may still be waiting there, so a printer that is off shows up
    // only in this wait. The EZPL transfer was waited for in send.
    if (sent.ok() && setup.language == epl2)
        sent = printing::wait_until_sent(epl2_port,
            {[] { return true; }, [] { return false; }, std::chrono::seconds(patience_in_seconds)});
    if (!sent.ok())
        say_outcome("La stampante di etichette non risponde. La stampa si ferma all'articolo "
            + job.article[DBMG::MGCD] + ".");
    return sent.ok();
}

}
