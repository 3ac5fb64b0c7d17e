/*
 * Turns the written descriptions of character printers into the bytes of their resources, keyed by
 * id. A description is read strictly into a DirectPrinter and then packed, and a mistake found on
 * the way is refused with its file and line.
 */
#include "tools/compiler/prints/printers.h"

#include "kt4/printing/serial_printer.h"

namespace compiler::prints {

static printing::DirectPrinter read_printer(const Node& source)
{
    source.allow({"id", "name", "speed", "form_feed", "commands", "substitutes"});
    printing::DirectPrinter printer {
        .id = source["id"].number(), .name = source["name"].text(), .xon_xoff = true, .seven_bits = true};
    if (const Node speed = source.find("speed"))
        printer.line.speed = speed.number();
    printer.feeds_forms = source.find("form_feed") && source["form_feed"].yes();
    // 'commands' and 'substitutes' must be written even when empty, since [] refuses a missing
    // key; 'speed' and 'form_feed' may be left out.
    const std::vector<Node> commands = source["commands"].list();
    // The transform below writes without a bounds check, so the count must be refused first.
    if (commands.size() > printer.commands.size())
        source["commands"].refuse("a printer has 15 commands at most");
    std::ranges::transform(commands, printer.commands.begin(), &Node::text);
    for (const auto& [character, instead] : source["substitutes"].pairs())
        printer.substitutes.emplace(stored_text(character, character.text(), 1)[0], instead.text());
    return printer;
}

std::map<int, std::vector<std::byte>> read_printers(const Node& source)
{
    std::map<int, std::vector<std::byte>> printers;
    for (const Node& one : source.list()) {
        try {
            // A Refusal is no LeaveException, so refusals from in here keep their own message and
            // line.
            if (!printers.emplace(one["id"].number(), stored_printer(read_printer(one))).second)
                one.refuse("another printer has this id");
        } catch (const LeaveException&) {
            one.refuse("its name, its commands or its substitutes are too long");
        }
    }
    return printers;
}

}
