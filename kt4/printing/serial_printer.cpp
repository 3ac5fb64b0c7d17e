/*
 * Converts a printer's description to and from a stored form of 268 bytes, and sends pages of
 * characters to a serial port. The printer gathers a page as pairs of control bytes and text;
 * end_page narrows the texts, joins the pairs in order and offers them to the port until it has
 * taken all. Every wait goes through wait_until, which asks the caller's Patience whether to go
 * on. finish waits once more, because bytes the port has taken may still be unsent.
 */
#include "kt4/printing/serial_printer.h"

#include "kt4/platform/page.h"
#include "kt4/printing/characters.h"
#include "kt4/printing/narrow_lines.h"
#include "kt4/printing/stored_layout.h"

#include <thread>

namespace printing {

// ---- The description

static constexpr std::size_t description_length = 268;
// The parts adjoin and fill the description exactly: 61 + 15 places = 76, 76 + 96 = 172, 172 + 96
// = 268. Moving one moves those behind it.
static constexpr std::size_t commands_at = 61;
static constexpr std::size_t pool_at = 76;
static constexpr std::size_t substitutes_at = 172;
static constexpr std::size_t table_length = 96;  // of both

// Serves writing and reading alike, so that each offset stands in one place only.
static void transfer_settings(forms::Image& image, DirectPrinter& printer)
{
    int parity = printer.line.parity;
    image.value<std::int32_t>(0, printer.id);
    image.closed_text(8, 32, printer.name);
    image.value<std::int32_t>(40, printer.line.speed);
    image.value<std::int16_t>(44, printer.line.data_bits);
    image.value<std::int16_t>(46, parity);
    image.value<std::int16_t>(48, printer.line.stop_bits);
    image.flag(50, 1, printer.hardware_handshake);
    image.flag(50, 2, printer.xon_xoff);
    image.flag(52, 1, printer.feeds_forms);
    image.flag(52, 2, printer.feeds_lines);
    image.flag(52, 4, printer.seven_bits);
    printer.line.parity = static_cast<char>(parity);
}

static std::string counted(const std::string& bytes)
{
    return static_cast<char>(bytes.size()) + bytes;
}

std::vector<std::byte> stored_printer(DirectPrinter printer)
{
    forms::Image image(description_length);
    transfer_settings(image, printer);
    std::string pool(1, '\0');  // place 0 means none
    for (std::size_t i = 0; i < printer.commands.size(); ++i)
        if (!printer.commands[i].empty()) {
            // The place of the length byte, taken before the pool grows: a first command of 2
            // bytes lies at 1, the next one at 1 + 1 + 2 = 4.
            image.derived<std::uint8_t>(commands_at + i, std::ssize(pool));
            pool += counted(printer.commands[i]);
        }
    std::string substitutes;
    for (const auto& [character, instead] : printer.substitutes)
        substitutes += counted(character + instead);
    // The pool may fill its table, as each command is found by its place. The substitutes must
    // leave a byte behind the last entry, where reading looks for a length of 0.
    image.require(pool.size() <= table_length && substitutes.size() < table_length);
    transfer_bytes(image, pool_at, pool.size(), pool);
    transfer_bytes(image, substitutes_at, substitutes.size(), substitutes);
    return image.take();
}

// The bytes after the length at this place; none when they pass the table's end.
static std::string_view counted_at(std::string_view table, std::size_t at)
{
    const std::size_t length = at < table.size() ? static_cast<unsigned char>(table[at]) : 0;
    // The last byte lies at `at` + length and must be inside: in a table of 96, a length of 5 at
    // 90 ends at 95 and is taken, one of 6 gives nothing.
    return at + length < table.size() ? table.substr(at + 1, length) : std::string_view();
}

// Wants a fresh DirectPrinter: a command whose place is 0 keeps what it held, and the settings are
// already written when bad_argument is answered.
Result read_printer(std::span<const std::byte> stored, DirectPrinter& printer)
{
    forms::Image image(stored);
    transfer_settings(image, printer);
    if (image.damaged() || stored.size() < description_length)
        return bad_argument;
    const std::string_view all(reinterpret_cast<const char*>(stored.data()), description_length);
    for (std::size_t i = 0; i < printer.commands.size(); ++i)
        if (const std::size_t place = static_cast<unsigned char>(all[commands_at + i]))
            printer.commands[i] = counted_at(all.substr(pool_at, table_length), place);
    for (std::size_t at = 0;;) {
        const std::string_view entry = counted_at(all.substr(substitutes_at), at);
        if (entry.empty())
            return 0;
        // The first byte is the character, the rest is what prints instead, possibly nothing. A
        // second entry for the same character is ignored.
        printer.substitutes.emplace(entry[0], entry.substr(1));
        at += 1 + entry.size();
    }
}

// ---- Printing

static Result wait_until(const std::function<bool()>& done, const Patience& patience)
{
    using Clock = std::chrono::steady_clock;
    // `done` is asked first, so what is ready needs no patience. try_again is asked only when the
    // limit has passed, and a yes starts it anew.
    for (auto since = Clock::now(); !done();) {
        const bool is_late = Clock::now() - since >= patience.limit;
        if (!patience.go_on() || (is_late && !patience.try_again()))
            return cancelled;
        if (is_late)
            since = Clock::now();
        std::this_thread::sleep_for(std::chrono::milliseconds(16));
    }
    return 0;
}

Result wait_until_sent(SEExtPort& port, const Patience& patience)
{
    Result sent;
    // Each round waits only for the count to fall, so progress restarts the limit: a slow printer
    // that goes from 300 unsent bytes to 200 is not late.
    while (sent.ok() && bytes_unsent(port) > 0)
        sent = wait_until([&, before = bytes_unsent(port)] { return bytes_unsent(port) < before; }, patience);
    return sent;
}

namespace {

class SerialPrinter final : public CharacterDestination {
public:
    SerialPrinter(DirectPrinter description, std::string path, Patience patience)
        : printer(std::move(description))
        , patience(std::move(patience))
    {
        port.path = std::move(path);
        port.line = printer.line;
        port.handshake.cts_output = port.handshake.dtr_input = printer.hardware_handshake;
        port.handshake.xon_output = port.handshake.xon_input = printer.xon_xoff;
        feeds_forms = printer.feeds_forms;
        feeds_lines = printer.feeds_lines;
    }

    Result open(PrintSession& session) override
    {
        return SEOpen(port).ok() ? CharacterDestination::open(session) : Result(platform::no_such_printer);
    }

    // A firm's own layout was made for its printer, and goes out as it is.
    Result end_page(PrintSession& session) override
    {
        // Ended first, so that whatever the base class still puts is in the texts before they are
        // measured and joined.
        const Result ended = CharacterDestination::end_page(session);
        if (session.layout->kind == PageLayout::own_kind)
            narrow_lines(texts, characters_of_a_line(session));
        std::string page;
        for (std::size_t i = 0; i < texts.size(); ++i)
            page += controls[i] + texts[i];
        // One empty pair must remain, because put and add_control write to the last one.
        controls = texts = {""};
        return ended.ok() ? pm_dump_buffer(page) : ended;
    }

    Result finish(PrintSession&) override
    {
        const Result sent = wait_until_sent(port, patience);
        if (sent.ok())
            SEClose(port);
        return sent;
    }

private:
    // A printer that lacks the command stays at its plain pitch of 10 characters an inch.
    std::size_t characters_of_a_line(const PrintSession& session) const
    {
        const int pitch = pitch_command(*session.layout, session.characters_per_line);
        // Command numbers count from 1, the array from 0. A line of 80 characters at the plain
        // pitch becomes 136 at 17 an inch and 96 at 12.
        const int an_inch = printer.commands[static_cast<std::size_t>(pitch) - 1].empty() ? 10
            : pitch == printer_command::narrowest_pitch                                   ? 17
            : pitch == printer_command::narrow_pitch                                      ? 12
                                                                                          : 10;
        return static_cast<std::size_t>(session.characters_per_line * an_inch / 10);
    }

    Result put(char byte) override
    {
        const auto code = static_cast<unsigned char>(byte);
        // What grew before them takes blanks, so that the columns behind it stay where they are.
        if (byte == ' ' && grown > 0 && texts.back().ends_with(' ')) {
            // With "e'" for è, grown is 1. Of two blanks behind it the first stays, as the text
            // does not end with a blank yet; the second is dropped, and grown is 0 again.
            --grown;
            return 0;
        }
        // A substitute goes before the seven-bit rule, so a character above 127 that has one is
        // not blanked.
        const auto found = printer.substitutes.find(byte);
        const std::string bytes = found != printer.substitutes.end()
            ? found->second
            : std::string(1, printer.seven_bits && code > 127 ? ' ' : byte);
        if (code < ' ') {
            add_control(bytes);
            grown = 0;
        } else {
            texts.back() += bytes;
            grown += static_cast<int>(bytes.size()) - 1;
        }
        return 0;
    }

    Result command(int number) override
    {
        if (number >= 1 && number <= std::ssize(printer.commands))
            add_control(printer.commands[static_cast<std::size_t>(number) - 1]);
        return 0;
    }

    // Controls in a row gather before one text: AB, CR, LF, CD gives the texts AB and CD, with CR
    // LF before the second. Kept apart, they count for no column when lines are narrowed.
    void add_control(std::string_view bytes)
    {
        if (!texts.back().empty()) {
            controls.emplace_back();
            texts.emplace_back();
        }
        controls.back() += bytes;
    }

    // The port may take only a part: taken.code says how many bytes, and the rest is offered again
    // under a fresh limit. A failure ends the wait, too.
    Result pm_dump_buffer(std::string_view rest)
    {
        while (!rest.empty()) {
            Result taken;
            if (const Result waited
                = wait_until([&] { return (taken = SEPutnc(port, rest)) != devices::would_block; }, patience);
                !waited.ok())
                return waited;
            if (!taken.ok())
                return platform::printer_refuses;
            rest.remove_prefix(static_cast<std::size_t>(taken.code));
        }
        return 0;
    }

    const DirectPrinter printer;
    const Patience patience;
    SEExtPort port;
    // The page so far: each text after the line ends and commands that come before it.
    std::vector<std::string> controls {""};
    // Has as many entries as `controls`, since end_page pairs them by index.
    std::vector<std::string> texts {""};
    int grown = 0;  // by so much a line is longer than it was, as "e'" stands for è
};

}

std::unique_ptr<Destination> serial_destination(DirectPrinter printer, std::string port, Patience patience)
{
    return std::make_unique<SerialPrinter>(std::move(printer), std::move(port), std::move(patience));
}

}
