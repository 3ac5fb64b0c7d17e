#include "norvo/prints/printers.h"

#include "kt4/printing/destinations.h"
#include "norvo/prints/print_dialogs.h"
#include "norvo/session/alerts.h"
#include "norvo/session/configuration.h"
#include "norvo/session/session.h"

namespace norvo {

PrinterEntry printer_entry(int choice)
{
    constexpr int table_at = 4;
    constexpr int entry_length = 12;
    const auto setting = [&](int offset, std::uint16_t length) {
        return configured({0, static_cast<std::uint16_t>(table_at + (choice - 1) * entry_length + offset),
            length, item_type::integer});
    };
    return {setting(0, 2) == 1, setting(2, 2), setting(4, 2), setting(6, 2) == 2, setting(8, 4)};
}

std::string def_desc_prntrtype(const PrinterEntry& entry)
{
    return MGetString(entry.is_page_printer ? id("PRst") : id("PRdr"));
}

int decode_hmon(int form_length)
{
    constexpr int lines[] = {24, 33, 36, 48, 66, 72};
    if (form_length < 1)
        return -form_length;
    return form_length <= std::ssize(lines) ? lines[form_length - 1] : 66;
}

Result printer_destination(const PrinterEntry& entry, Size paper, PrintSession& session,
    std::unique_ptr<printing::Destination>& destination)
{
    if (!entry.is_page_printer)
        return platform::no_such_printer;
    const auto order = ask_for_paper(paper, session.title);
    if (!order)
        return printing::cancelled;
    session.first_page = order->first_page;
    session.last_page = order->last_page;
    destination = printing::printer_destination(order->job);
    return 0;
}

void tell_printer_failure(Result why, std::string_view what)
{
    if (why == platform::no_such_printer || why == platform::printer_refuses)
        GenericAlert(std::string(what) + "\n\n"
                + MGetString(why == platform::no_such_printer ? id("PRsa") : id("PRsr")),
            1, id("cont"));
    else
        ignore(tell_failure(why, what), "it is told");
}

}
