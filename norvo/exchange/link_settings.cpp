/*
 * Keeps the settings of the link in a file of lines with a fixed width, read once at first use and
 * replaced by the usual ones when it is missing or too short. The second half decides whose files
 * are exchanged: the preferences hold path, identity and origin of one archive, and the open
 * archive is compared with them. exchange_open_archive writes these three, and
 * exchanges_open_archive calls it by itself where the same archive has only moved or its identity
 * wasn't noted yet.
 */
#include "norvo/exchange/link_settings.h"

#include "database/damaged_copy.h"
#include "database/engine.h"
#include "kt4/base/text.h"
#include "kt4/files/file.h"
#include "kt4/files/replace.h"
#include "norvo/exchange/cards/lost_cards.h"
#include "norvo/session/alerts.h"
#include "norvo/session/paths.h"
#include "norvo/session/preferences.h"
#include "norvo/session/process_mode.h"
#include "norvo/session/session.h"

#include <algorithm>
#include <filesystem>

namespace norvo {

static constexpr const char* file_name = "xqvl.cnf";
// A shorter file is treated like one that isn't there, which lets read_or_begin write a new one.
static constexpr std::int64_t shortest_file = 1800;

std::string LinkSettings::text(Line line) const
{
    return to_utf8(lines[line]);
}

void LinkSettings::set(Line line, std::string_view text)
{
    // Cut after the conversion, so that the width is that of the text as stored and no UTF-8
    // letter is cut in two.
    lines[line] = trim_end(from_utf8(text).substr(0, width));
}

char LinkSettings::digit(Line line) const
{
    return lines[line].empty() ? ' ' : lines[line][0];
}

int LinkSettings::fetched() const
{
    // An empty line gives a blank, which lies below '0' and so counts as 0. The signs after '9'
    // count on: ':' is 10.
    return std::max(static_cast<unsigned char>(digit(fetched_files)) - '0', 0);
}

LinkSettings fill_default_datixqvl()
{
    LinkSettings settings;
    for (const int line : {0, 2, 3, 4, 6, 7, 8, 19, 29})
        settings.lines[line] = "1";
    const std::pair<LinkSettings::Line, const char*> others[] = {{LinkSettings::connection_time, "0400"},
        {LinkSettings::producer_prefix, "F_"}, {LinkSettings::upload_time, "1400"},
        {LinkSettings::download_time, "1415"}, {LinkSettings::import_time, "1430"},
        {LinkSettings::second_upload_time, "2100"}, {LinkSettings::second_download_time, "2115"},
        {LinkSettings::second_import_time, "2130"}, {LinkSettings::fetched_files, "0"}};
    for (const auto& [line, value] : others)
        settings.lines[line] = value;
    return settings;
}

static FileSpec among_own_settings()
{
    return settings_folder() + '/' + file_name;
}

// The next line that is no comment. A setting that begins like one fills its width, with a blank at its end.
static Result TConfReadNext(FAFileHandle& file, std::string& line)
{
    Result read;
    do
        read = FAReadLine(file, line);
    while (read.ok() && line.starts_with('#') && (line.size() < LinkSettings::width || !line.ends_with(' ')));
    return read;
}

Result read_datixqvl(const FileSpec& spec, LinkSettings& settings)
{
    // Emptied first, so after a failure the caller has no settings of before, and has to fill in
    // others.
    settings = {};
    FAFileHandle file;
    Result opened = FAOpen(file, spec, file_mode::read);
    if (!opened.ok())
        opened = FAOpen(file, among_own_settings(), file_mode::read);
    if (!opened.ok())
        return opened;
    if (FAGetEof(file) < shortest_file)
        return file_error::not_found;
    for (std::string& setting : settings.lines) {
        std::string line;
        // A file that ends early gives 1 and not the error of reading; the settings that it lacks
        // stay empty.
        if (const Result read = TConfReadNext(file, line); !read.ok())
            return read == file_error::end_of_file ? Result {1} : read;
        setting = trim_end(line.substr(0, LinkSettings::width));
    }
    return 0;
}

Result write_datixqvl(const FileSpec& spec, const LinkSettings& settings)
{
    std::string content;
    for (std::string line : settings.lines) {
        line.resize(LinkSettings::width, ' ');
        // The counterpart of TConfReadNext: a setting that begins with # and fills its width gets
        // one blank more, or it would be read as a comment. The reader cuts that blank off again.
        content += line + (line.starts_with('#') && !line.ends_with(' ') ? " \r" : "\r");
    }
    content += "# that's all\r";
    // A file is written over where it already is; a new one goes among the user's own settings,
    // where read_datixqvl looks second.
    const FileSpec place = FAFileExists(spec) == 1 ? spec : among_own_settings();
    const Result written = replace_file(place, std::as_bytes(std::span(content)));
    if (written.ok())
        keep_private(place);
    return written;
}

// ---- Those in force

static FileSpec settings_file()
{
    return program_folder() + '/' + file_name;
}

static LinkSettings read_or_begin()
{
    LinkSettings settings;
    const Result read = read_datixqvl(settings_file(), settings);
    if (read.ok())
        return settings;
    settings = fill_default_datixqvl();
    // Only a missing or too short file is replaced, and what there was of it is put aside first.
    // After any other failure the file stays untouched, since it may be readable the next time.
    if (read == file_error::not_found) {
        for (const FileSpec& useless : {settings_file(), among_own_settings()})
            if (FAFileExists(useless) == 1)
                ignore(xx_put_file_in_old(useless), "then it is written over");
        ignore(write_datixqvl(settings_file(), settings), "the next start tries again");
    } else {
        ignore(tell_failure(read, MGetString(id("XQNR"))), "the usual ones serve");
    }
    return settings;
}

static LinkSettings& in_force()
{
    static LinkSettings settings = read_or_begin();
    return settings;
}

const LinkSettings& dati_conf_qvlk()
{
    return in_force();
}

Result keep_link_settings(const LinkSettings& settings)
{
    const Result written = write_datixqvl(settings_file(), settings);
    // What is in force changes only once it is on disk, so both stay the same after a failure.
    if (written.ok())
        in_force() = settings;
    return written;
}

// ---- Whose files they carry

static constexpr Code archive_key = id("ftpa");
static constexpr Code identity_key = id("ftpi");
static constexpr Code origin_key = id("ftpo");

static constexpr Code other_key = id("ftpn");  // one of that origin, which isn't to exchange

static std::string text_of(std::int64_t identity)
{
    return identity == 0 ? std::string() : std::to_string(identity);
}

static std::string identity()
{
    return text_of(database::identity_of_open_archive());
}

std::string exchanged_archive()
{
    return get_ctring_from_prefs(archive_key);
}

bool exchanged_archive_is_lost()
{
    // Remembers only a good answer, and only while the file exists; a lost archive is looked at
    // anew each time, as it may come back.
    static std::string is_whole;  // a look keeps others out for a moment: one is enough
    const std::string archive = exchanged_archive();
    std::error_code unknown;
    if (archive == is_whole && std::filesystem::exists(archive, unknown))
        return false;
    const bool is_lost = database::is_lost(archive);
    is_whole = is_lost ? "" : archive;
    return is_lost;
}

// Moved or renamed it is still the same one. A copy beside it isn't, as long as that can be opened.
static bool has_taken_its_place()
{
    const std::string known = get_ctring_from_prefs(identity_key);
    // The look at the former archive comes last, as it opens a file and the cheaper tests often
    // decide.
    return !known.empty() && known == identity() && exchanged_archive_is_lost();
}

bool exchanges_open_archive()
{
    const std::string known = exchanged_archive();
    const bool is_here = known == zrt_udp.company_file;
    // Two cases are noted: the path is right but no identity was kept with it, or the path is
    // another and the identity is the same.
    const bool is_to_note
        = is_here ? get_ctring_from_prefs(identity_key).empty() : !known.empty() && has_taken_its_place();
    if (is_to_note)
        ignore(exchange_open_archive(), "it is noted the next time");
    // As long as no archive is known, whichever is open counts as the one that exchanges.
    return known.empty() || is_here || is_to_note;
}

static bool has_origin_of_exchanged()
{
    const std::string known = get_ctring_from_prefs(origin_key);
    // Where no origin was kept, the identity serves for it.
    const std::string origin = known.empty() ? get_ctring_from_prefs(identity_key) : known;
    return !origin.empty() && origin == text_of(database::origin_of_open_archive());
}

static TakenUp way_of_taking_up(const std::string& former)
{
    // Nobody need choose where no other archive can still lay claim: either there was none, or it
    // is lost.
    if (former == zrt_udp.company_file)
        return TakenUp::again;
    return former.empty() || exchanged_archive_is_lost() ? TakenUp::by_itself : TakenUp::by_choice;
}

Result exchange_open_archive()
{
    // Has to come first, as the identity is kept in the preferences below.
    database::give_identity_to_open_archive();
    const std::string former = exchanged_archive();
    const Result asked = holds_the_archive() ? ask_if_copied(way_of_taking_up(former)) : Result(0);
    if (!asked.ok())
        return asked;
    // Done before the preferences change, so that after a failure they still name the former
    // archive.
    if (!former.empty() && former != zrt_udp.company_file && has_origin_of_exchanged())
        if (const Result taken = take_over_exchange(former); !taken.ok())
            return taken;
    Result kept = keep_text_in_prefs(identity_key, identity());
    if (kept.ok())
        kept = keep_text_in_prefs(origin_key, text_of(database::origin_of_open_archive()));
    // The path goes last: until it is kept, exchanged_archive still gives the former one.
    if (kept.ok())
        kept = keep_text_in_prefs(archive_key, zrt_udp.company_file);
    if (kept.ok() && asked > 0)
        tell_that_it_goes_on();
    return kept;
}

bool is_copy_of_exchanged(const std::string& archive)
{
    const std::string known = get_ctring_from_prefs(identity_key);
    // The same identity under another path. The archive that exchanges isn't a copy of itself.
    return !known.empty() && exchanged_archive() != archive
        && known == text_of(database::identity_of_archive(archive));
}

bool open_archive_may_exchange()
{
    // Asks whether to offer the exchange: to an archive of the same origin that doesn't exchange
    // yet, doesn't keep a year, and wasn't the last one to be left out. The first test may itself
    // note a moved archive.
    return !exchanges_open_archive() && has_origin_of_exchanged() && !database::open_archive_keeps_a_year()
        && get_ctring_from_prefs(other_key) != zrt_udp.company_file;
}

Result leave_exchange_as_it_is()
{
    // There is room for one path only, so leaving out another archive forgets the one before.
    return keep_text_in_prefs(other_key, zrt_udp.company_file);
}

}
