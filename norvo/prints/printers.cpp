/*
 * Reads and writes the printer entries of the settings, and makes out of one of them the
 * destination that a print writes to. An entry keeps a character printer by its id, while the
 * lists show places; each translation between the two reads the printers afresh.
 * printer_destination() goes by the kind of entry: a character printer needs a port, a page
 * printer first asks for paper and pages.
 */
#include "norvo/prints/printers.h"

#include "kt4/printing/destinations.h"
#include "kt4/printing/serial_printer.h"
#include "kt4/windows/message_box.h"
#include "kt4/windows/window.h"
#include "norvo/prints/print_dialogs.h"
#include "norvo/prints/print_window.h"
#include "norvo/session/alerts.h"
#include "norvo/session/configuration.h"
#include "norvo/session/session.h"

namespace norvo {

using printing::DirectPrinter;

// ---- The settings

namespace {

struct EntryFields {
    Setting kind, port, form_length, pitch, direct_printer;
};

EntryFields fields_of(int choice)
{
    // An entry takes 12 bytes, four numbers of 2 and one of 4, and the first entry begins at byte
    // 4. For choice 2 the kind is at 4 + 12 + 0 = 16 and the direct printer at 24. Choices count
    // from 1.
    constexpr int table_at = 4;
    constexpr int entry_length = 12;
    const auto at = [&](int offset, std::uint16_t length) {
        return Setting {{0, static_cast<std::uint16_t>(table_at + (choice - 1) * entry_length + offset),
            length, item_type::integer}};
    };
    return {at(0, 2), at(2, 2), at(4, 2), at(6, 2), at(8, 4)};
}

}

// One that was never set is the page printer too.
PrinterEntry printer_entry(int choice)
{
    const EntryFields fields = fields_of(choice);
    // Saving writes 1 or 2 as the kind, so 0 there with no direct printer means an entry that was
    // never saved. A kind of 0 beside a printer's id still counts as a character printer.
    const bool never_set = configured(fields.kind) == 0 && configured(fields.direct_printer) == 0;
    return {configured(fields.kind) == 1 || never_set, configured(fields.port),
        configured(fields.form_length), configured(fields.pitch) == 2, configured(fields.direct_printer)};
}

void set_printer_entry(int choice, const PrinterEntry& entry)
{
    const EntryFields fields = fields_of(choice);
    configure(fields.kind, entry.is_page_printer ? 1 : 2);
    configure(fields.port, entry.port);
    configure(fields.form_length, entry.form_length);
    configure(fields.pitch, entry.is_wide ? 2 : 1);
    configure(fields.direct_printer, entry.direct_printer);
}

// The settings keep the place in this row, from 1, so a new length can only go at the end without
// changing what saved entries mean.
static constexpr int form_lines[] = {24, 33, 36, 48, usual_form_lines, 72};

int decode_hmon(int form_length)
{
    // Lengths outside the row are kept negated: -50 gives 50 lines, and 0 gives 0. A place beyond
    // the row, such as 9, falls back to 66.
    if (form_length < 1)
        return -form_length;
    return form_length <= std::ssize(form_lines) ? form_lines[form_length - 1] : usual_form_lines;
}

int form_length_of(int lines)
{
    const auto found = std::ranges::find(form_lines, lines);
    // 66 is the fifth in the row and gives 5; 50 isn't in it and gives -50, which decode_hmon()
    // turns back.
    return found == std::end(form_lines) ? -lines : static_cast<int>(found - form_lines) + 1;
}

// ---- Character printers and their ports

static std::vector<DirectPrinter> direct_printers()
{
    // Printers that can't be read are skipped and take no place, so places count only those in
    // this answer.
    std::vector<DirectPrinter> printers;
    for (auto walk = SRFirst(printing::printer_resource, store_flag::any); SRNext(veltosrb, walk) == 0;)
        if (DirectPrinter printer; read_printer(walk.data, printer).ok())
            printers.push_back(std::move(printer));
    return printers;
}

static std::vector<std::string> port_names(devices::PortKind kind)
{
    std::vector<std::string> paths;
    WalkThruSerialPorts(kind, [&](const std::string&, const std::string& path) {
        paths.push_back(path);
        return 0;
    });
    return paths.empty() ? std::vector {MGetString(id("PRnx"))} : paths;
}

void open_printer_lists()
{
    std::vector<std::string> names;
    for (const DirectPrinter& printer : direct_printers())
        names.push_back(printer.name);
    set_common_list(id("lprd"), std::move(names));
    set_common_list(id("lprp"), port_names(devices::PortKind::rs232));
    set_common_list(id("lpos"), port_names(devices::PortKind::any));
}

int get_offset_from_printerid(std::int32_t id)
{
    const std::vector<DirectPrinter> printers = direct_printers();
    const auto found = std::ranges::find(printers, id, &DirectPrinter::id);
    return found == printers.end() ? -1 : static_cast<int>(found - printers.begin()) + 1;
}

std::int32_t get_printerid_from_offset(int place)
{
    const std::vector<DirectPrinter> printers = direct_printers();
    return place >= 1 && place <= std::ssize(printers) ? printers[static_cast<std::size_t>(place) - 1].id : 1;
}

std::string def_desc_prntrtype(const PrinterEntry& entry)
{
    const int place = entry.is_page_printer ? -1 : get_offset_from_printerid(entry.direct_printer);
    if (place < 1)
        return MGetString(entry.is_page_printer ? id("PRst") : id("PRdr"));
    return direct_printers()[static_cast<std::size_t>(place) - 1].name;
}

// ---- Destinations

static bool print_goes_on()
{
    // Waiting messages are served first, so that a stop the person has just asked for already
    // counts.
    MDFlushMessages();
    return !aborted();
}

static bool person_tries_again()
{
    using namespace message_box;
    return show(beeps | retry_cancel | second, MGetString(id("PRon"))) == pressed_retry;
}

static Result serial_destination(
    const PrinterEntry& entry, std::unique_ptr<printing::Destination>& destination)
{
    const std::vector<DirectPrinter> printers = direct_printers();
    std::string port;
    if (printers.empty()
        || !GetSerialPortNameFromOffset(devices::PortKind::rs232, entry.port, nullptr, &port).ok())
        return platform::no_such_printer;
    // An id that isn't found gives -1, which becomes place 1: the first printer of the list is
    // used. That the list isn't empty has been checked above.
    const int place = std::max(1, get_offset_from_printerid(entry.direct_printer));
    destination = serial_destination(
        printers[static_cast<std::size_t>(place) - 1], port, {print_goes_on, person_tries_again});
    return 0;
}

Result printer_destination(const PrinterEntry& entry, Size paper, PrintSession& session,
    std::unique_ptr<printing::Destination>& destination)
{
    if (!entry.is_page_printer)
        return serial_destination(entry, destination);
    const auto order = ask_for_paper(paper, session.title);
    if (!order)
        return printing::cancelled;
    session.first_page = order->first_page;
    session.last_page = order->last_page;
    destination = printing::printer_destination(order->job, show_sending);
    return 0;
}

void tell_printer_failure(Result why, std::string_view what)
{
    // 0 means that there are no words of its own for this failure, and tell_failure() has to find
    // them.
    const Code reason = why == platform::no_such_printer ? id("PRsa")
        : why == platform::printer_refuses               ? id("PRsr")
        : why == platform::no_pages                      ? id("PRnn")
                                                         : 0;
    if (reason)
        GenericAlert(std::string(what) + "\n\n" + MGetString(reason), 1, id("cont"));
    else
        ignore(tell_failure(why, what), "it is told");
}

}
