/*
 * Prints a company's own records and the note of a card, outside the list of a table. The record
 * prints share a helper that reads the company's record afresh and prints it in one band or more.
 * A note is cut into lines as wide as the field, printed until the text or the report ends.
 */
#include "norvo/tables/system_prints.h"

#include "database/records.h"
#include "kt4/base/text.h"
#include "layouts/LINO.h"
#include "norvo/prints/report.h"
#include "norvo/session/company_records.h"

namespace norvo {

// As it is stored now: another user may have changed it.
template <class Of> static void print_record(Code layout, std::initializer_list<Code> bands)
{
    PlainReport report(layout, {.action = Of::code});
    const auto record = record_by_id<Of>(zrt_udp.company + 1);
    report.fail(record.result);
    for (const Code band : bands)
        report.print(Of::code, record, band);
    report.finish();
}

void printcodicifissi(int page)
{
    constexpr Code layouts[]
        = {id("XFCO"), id("XFCV"), id("XFMA"), id("XFFA"), id("XFEF"), id("XFCE"), id("XFAQ"), id("XFPO")};
    // Page 1 takes XFCO and page 8 XFPO; a page outside 1 to 8 prints nothing.
    if (page >= 1 && page <= std::ssize(layouts))
        print_record<TBXF::Stored>(layouts[page - 1], {0});
}

void printstatoarchivi()
{
    print_record<SYST::Stored>(id("STAR"), {id("ROSA"), id("ROS2")});
}

// Breaks between words where a line is full.
static std::string_view take_line(std::string_view& text, std::size_t room)
{
    const std::size_t end = std::min(text.find_first_of("\r\n"), text.size());
    std::size_t length = std::min(end, room);
    // The search takes in one character past the room, so with room 5 "abcde fg" keeps "abcde"
    // whole. A word longer than the room is cut there.
    if (end > room)
        if (const std::size_t blank = text.substr(0, room + 1).rfind(' '); blank != text.npos && blank > 0)
            length = blank;
    const std::string_view line = text.substr(0, length);
    text.remove_prefix(length + (length < text.size() && (length == end || text[length] == ' ')));
    return line;
}

void print_one_note(std::string_view archive, std::string_view card, std::string_view text)
{
    namespace note = layouts::LINO;
    Report report(note::layout, {.session = id("DBNO")});
    report.band(note::HDNO).set(note::archive, archive).set(note::card, card);
    // Cutting the UTF-8 itself could split a character, so each line is converted back after the
    // cut.
    const std::string all = from_utf8(text);
    for (std::string_view rest = all; report && !rest.empty();) {
        report.band(note::RONO).set(note::words, to_utf8(take_line(rest, note::words.length)));
        report.print(note::RONO);
    }
    report.finish();
}

}
