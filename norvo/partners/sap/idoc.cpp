/*
 * Puts together the text of one IDoc, line by line. The constructor writes the control record,
 * which names sender, receiver, type and time; callers then make each line with segment(), fill
 * its columns and hand it to add(), which appends it in the order of the calls.
 */
#include "norvo/partners/sap/idoc.h"

#include "norvo/exchange/fixed_formats.h"
#include "norvo/session/clock.h"

namespace norvo::sap {

namespace control {
constexpr std::size_t length = 524;
constexpr Column table = letters(0, 10);
constexpr Column client = letters(10, 3);
constexpr Column release = letters(29, 4);
constexpr Column direction = letters(35, 1);
constexpr Column type = letters(39, 30);
constexpr Column message = letters(99, 30);
constexpr Column sender_port = letters(148, 10);
constexpr Column sender_kind = letters(158, 2);
constexpr Column sender = letters(162, 10);
constexpr Column receiver_port = letters(263, 10);
constexpr Column receiver_kind = letters(273, 2);
constexpr Column receiver = letters(277, 10);
constexpr Column date = digits(378, 8);
constexpr Column time = digits(386, 6);
constexpr Column serial = letters(504, 14);
static_assert(well_formed({table, client, release, direction, type, message, sender_port, sender_kind, sender,
                              receiver_port, receiver_kind, receiver, date, time, serial},
    length));
}

Idoc::Idoc(const IdocKind& kind, const IdocPartners& partners)
{
    // Taken once, so that the time column and the serial agree. Eight digits of date and six of
    // time fill the serial's 14 places, as in 20240305143000.
    const std::string time = time_text(time_now(), date_form::seconds);
    Line record(control::length, fixed::Letters::as_stored);
    record.put(control::table, "EDI_DC40_U")
        .put(control::client, "100")
        .put(control::release, "700")
        .put(control::direction, "1")
        .put(control::type, kind.type)
        .put(control::message, kind.message)
        .put(control::sender_port, kind.sender_port)
        .put(control::sender_kind, "LS")
        .put(control::sender, partners.sender)
        .put(control::receiver_port, partners.receiver_port)
        .put(control::receiver_kind, "LS")
        .put(control::receiver, "ZSAP_IDOC")
        .put_day(control::date, today())
        .put(control::time, time)
        .put(control::serial, Kt2DateToAAAAMMGG(today()) + time);
    add(record);
}

Line Idoc::segment(std::string_view name, std::size_t length)
{
    // Each segment begins with its name, so the callers' own columns start behind these 30 places.
    constexpr Column segment_name = letters(0, 30);
    return Line(length, fixed::Letters::as_stored).put(segment_name, name);
}

void Idoc::add(const Line& segment)
{
    // One unsound line marks the whole IDoc for good. Its text is added all the same, so whoever
    // uses it has to ask is_sound() first.
    sound = sound && segment.is_sound();
    lines += vkm_filter_buffer(segment.text()) + "\r\n";
}

}
