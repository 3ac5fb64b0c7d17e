/*
 * Builds the records of an EDI message and writes the finished text to a numbered file. Message
 * gathers the lines and remembers the first one that isn't sound, which result() turns into a
 * refusal. put() settles the folder, then the number and path, then has `make` supply the text,
 * and commits number and file together at the end. A failure before that returns without the
 * commit.
 */
#include "norvo/partners/edi/message.h"

#include "common/errors-sales.h"
#include "common/partners.h"
#include "kt4/base/text.h"
#include "kt4/files/path.h"
#include "norvo/exchange/file_number.h"
#include "norvo/exchange/fixed_formats.h"
#include "norvo/session/clock.h"
#include "norvo/session/paths.h"

namespace norvo::edi {

Line record(std::string_view name, std::size_t length)
{
    return Line(length, fixed::Letters::as_stored).put(tag, name);
}

std::string_view kind_of_code(std::string_view code)
{
    // Blanks at the ends don't count, and then the length alone decides.
    constexpr std::size_t location_number = 13;
    return trim(code).size() == location_number ? "14" : "ZZ";
}

static std::string time_of_day()
{
    constexpr Milliseconds minute = 60000;
    // Whole minutes, so that hours and minutes can be set side by side: 825 minutes give 13 * 100
    // + 45 = 1345.
    const Milliseconds minutes = time_now() / minute;
    return bin2ediel_fmt(minutes / 60 * 100 + minutes % 60, 4);
}

std::string_view why_untaxed(std::string_view vat_code)
{
    return vat_code == "NI17" || vat_code == "A03" ? "A03"
        : vat_code == "A04"                        ? "A04"
        : vat_code == "A05"                        ? "A05"
                                                   : "";
}

Line message_head(std::string_view name, const std::string& sender, const std::string& recipient,
    DayNumber date, std::size_t length)
{
    return record("BGM", length)
        .put(head::sender, sender)
        .put(head::sender_kind, "14")
        .put(head::recipient, recipient)
        .put(head::recipient_kind, kind_of_code(recipient))
        .put(head::message, name)
        .put_day(head::date, date)
        .put(head::time, time_of_day());
}

void Message::add(const Line& line, std::string_view about)
{
    lines += line.text() + "\r\n";
    // Only the first unsound line sets `spoilt`; later ones leave it, so the refusal names the
    // card where the trouble began.
    if (is_sound && !line.is_sound())
        spoilt = about;
    is_sound = is_sound && line.is_sound();
}

Result Message::result(SentFile& sent) const
{
    if (!is_sound)
        sent.at = spoilt;
    return is_sound ? 0 : refusal::figure_too_long;
}

// A place that was named and isn't there is no reason to write elsewhere.
static Result folder_of(const MessageKind& kind, SentFile& sent, std::string& folder)
{
    if (kind.path_file.empty())
        return outgoing_folder(folder);
    if (const auto named = ediel_custom_path_is_present(kind.path_file)) {
        folder = *named;
        return 0;
    }
    // Without the path file the usual folder serves. If the file is there but gave no place above,
    // the refusal names it in `sent.at`.
    if (FAFileExists(program_folder() + "/" + std::string(kind.path_file)) == 0)
        return outgoing_folder(folder);
    sent.at = kind.path_file;
    return refusal::output_folder_unreachable;
}

Result put(const MessageKind& kind, SentFile& sent,
    const std::function<Result(std::int32_t number, std::string& text)>& make)
{
    std::string folder;
    if (const Result found = folder_of(kind, sent, folder); !found.ok())
        return found;
    FileNumber number(
        kind.counter, [&](std::int32_t next) { return folder + ediel_format_filename(kind.name, next); });
    if (!number.result().ok())
        return number.result();
    sent.path = number.path();
    OutFile file(sent.path);
    std::string text;
    // Returning here skips the commit, so the number isn't taken for a message that couldn't be
    // made.
    if (const Result made = make(number.value(), text); !made.ok())
        return made;
    file.write(text);
    return number.commit(file);
}

}
