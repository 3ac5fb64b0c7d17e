/*
 * Brings the supplier's files into the articles in two ways. A person's panel goes through run(),
 * which fetches or picks a file and hands it to take_catalogue. The daily work starts at
 * quarvel_auto_connect: fetch_changes fetches beside the work, take_changes lays the file in the
 * incoming folder, and read_changes, installed as its importer, reads it. next_day links the last
 * two: it is set once the file lies there, and goes into the preferences after the articles have
 * taken it. The day that the panel keeps in the company's status is a separate one.
 */
#include "norvo/partners/supplier/updates.h"

#include "common/partners.h"
#include "common/supplier-service.h"
#include "database/client.h"
#include "database/transaction.h"
#include "kt4/windows/file_box.h"
#include "norvo/exchange/cards/arriving_cards.h"
#include "norvo/exchange/out_file.h"
#include "norvo/exchange/schedule.h"
#include "norvo/partners/catalogues/catalogue.h"
#include "norvo/prints/job.h"
#include "norvo/session/company_records.h"
#include "norvo/session/preferences.h"
#include "norvo/session/process_mode.h"
#include "norvo/session/session.h"

#include <algorithm>
#include <cstdlib>

namespace norvo {

using supplier::Channel;
using supplier::ServiceFile;

// Of the panel's choices, in their order
static constexpr ServiceFile files[]
    = {ServiceFile::changes, ServiceFile::catalogue, ServiceFile::stock, ServiceFile::back_orders};
// The panel's choice is the position here plus one, so the order must stay that of the panel.
static constexpr Channel channels[] = {Channel::ftp, Channel::http, Channel::chosen_file};

template <class Choice> static std::size_t place_of(Choice choice)
{
    // Panel choices count from 1 and the tables from 0: choice 3 is place 2. A choice of 0 would
    // wrap round to a huge index.
    return static_cast<std::size_t>(choice) - 1;
}

// Changes go on from the last ones; who never had any begins with everything.
void SupplierUpdates::start()
{
    ignore(ZRTUpdate_Local_Systatus(zrt_udp.status), "the last copy serves");
    const DayNumber last = company_status()[SYST::last_supplier_update];
    options.wanted = last == 0 ? QVLK::Wanted::catalogue : QVLK::Wanted::changes;
    // The kept day itself isn't asked for again: with 100 kept, the panel proposes 101.
    options.since = last == 0 ? today() : static_cast<DayNumber>(last + 1);
    const auto usual = std::ranges::find(channels, supplier::usual_channel());
    // Back from a place in the table to a choice of the panel: ftp is at place 0 and becomes 1.
    options.channel = static_cast<QVLK::Channel>(usual - std::begin(channels) + 1);
}

void SupplierUpdates::rules()
{
    // Back orders force HTTP, and `chosen` keeps the channel to return to. With FTP chosen, a
    // change to back orders shows HTTP and leaves `chosen` alone; a change to stock then brings
    // FTP back. The test for a change must come before the last branch, or the forced HTTP would
    // be remembered as the person's choice.
    const bool only_by_http = options.wanted == QVLK::Wanted::back_orders;
    if (only_by_http)
        options.channel = QVLK::Channel::http;
    else if (changed(options.wanted))
        options.channel = chosen;
    else
        chosen = options.channel;
    enable(options.channel, !only_by_http);
    enable(options.tries_first, !only_by_http);
}

static Result choose_file(FileSpec& file)
{
    file = WPU_GetFileBox({{id("TEXT"), "Text File", "txt"}}, MGetString(text_id::EDOF));
    // No file means that the person closed the box; as a cancellation it passes through run()
    // without a message.
    return file.empty() ? Result(database::code::cancelled) : Result();
}

// An update that ended early leaves the day, and what it missed is asked for again.
static Result keep_update_day(DayNumber day)
{
    // Reads the status afresh, writes the day and commits, each step only if the one before went
    // well. The copy in memory follows last, so it doesn't run ahead of the archive when a write
    // fails.
    Transaction transaction;
    Record<SYST::Stored> status;
    Result result = ZRTUpdate_Local_Systatus(status);
    if (result.ok())
        result = ZRTWrite_Systatus(status.set(SYST::last_supplier_update, day));
    if (result.ok())
        result = transaction.commit();
    if (result.ok())
        company_status().set(SYST::last_supplier_update, day);
    return result;
}

Result SupplierUpdates::run(const Options& asked)
{
    const ServiceFile wanted = files[place_of(asked.wanted)];
    const Channel channel = channels[place_of(asked.channel)];
    FileSpec file;
    const Result found = channel == Channel::chosen_file
        ? choose_file(file)
        : supplier::do_quarvel(wanted, channel, asked.since, file);
    // The reason is told here, unless the person cancelled or stopped it, and the caller gets a
    // plain cancellation whatever the cause was.
    if (!found.ok()) {
        if (found != database::code::cancelled && found != stopped_by_caller)
            say_outcome(supplier::failure_of_fetching(found));
        return database::code::cancelled;
    }
    // Back orders don't go into the articles: the person is told which file holds them, and no day
    // is kept.
    if (wanted == ServiceFile::back_orders) {
        say_outcome(MGetString(text_id::SVBO, {file}));
        return 0;
    }
    const CatalogueOf content
        = wanted == ServiceFile::stock ? CatalogueOf::availability : CatalogueOf::articles;
    // Another supplier's price list says nothing of his changes.
    return take_catalogue(file, content, asked.tries_first) == catalogue::of_service
        ? keep_update_day(asked.since)
        : Result();
}

// ---- Each day by itself

static constexpr std::string_view arriving_changes = "novita-quarvel";

// The day that is asked for next, and of which archive.
static constexpr Code next_changes = id("qvlc");
static DayNumber next_day = 0;  // once those that came are in the articles; after a restart they come again

static DayNumber yesterday()
{
    return static_cast<DayNumber>(today() - 1);
}

// Norvo may have been closed for some days, or the server down.
static DayNumber day_to_ask_for()
{
    // The preference holds the day, a space and the company's file, and atoi reads as far as the
    // space. A day noted for another company's file doesn't count. A day beyond yesterday is cut
    // back: a noted 101 becomes 100 while yesterday is 100.
    const std::string next = get_ctring_from_prefs(next_changes);
    const bool is_known = next.ends_with(' ' + zrt_udp.company_file);
    return is_known ? static_cast<DayNumber>(std::min<int>(std::atoi(next.c_str()), yesterday()))
                    : yesterday();
}

static Channel channel_by_itself()
{
    // Nobody is there to choose a file, so where that is the usual channel the settings decide:
    // '2' means FTP, anything else HTTP.
    const bool is_ftp = dati_conf_qvlk().digit(LinkSettings::service_kind) == '2';
    const Channel usual = supplier::usual_channel();
    return usual != Channel::chosen_file ? usual : is_ftp ? Channel::ftp : Channel::http;
}

static void take_changes(const supplier::ServiceRequest& request, Result fetched, DayNumber next)
{
    // No news is no failure: nobody is told, and the day that was asked for stays noted.
    if (fetched == file_error::not_found)
        return;
    FileSpec incoming;
    if (fetched.ok())
        fetched = incoming_folder(incoming);
    if (fetched.ok())
        fetched = request.make_update(incoming + std::string(arriving_changes));
    if (!fetched.ok())
        return tell_at_desk(MGetString(text_id::SVAU) + '\n' + supplier::failure_of_fetching(fetched));
    // Set only when the file lies in the incoming folder; until the import has succeeded the
    // preference keeps the old day.
    next_day = next;
    import_soon();
}

// By HTTP come all since that day. By FTP each day has a file of its own, if it has news.
static void fetch_changes(DayNumber day)
{
    const Channel channel = channel_by_itself();
    const bool is_ftp = channel == Channel::ftp;
    // With day 98 and yesterday at 100, FTP goes on with 99, while the HTTP answer reaches further
    // and the next request starts at 100.
    const DayNumber next = is_ftp ? static_cast<DayNumber>(day + 1) : yesterday();
    const supplier::ServiceRequest request(ServiceFile::changes, channel, day);
    // Both functions hold their own copy of the request, because this one can return before the
    // fetch has ended.
    work_beside([request](const CopyProgress& progress) { return request.fetch(progress); },
        [request, is_ftp, next](Result fetched) {
            // A day without a file by FTP leads to the next one, up to yesterday. If none of them
            // has news, the last not_found ends in take_changes and the noted day doesn't move.
            if (fetched == file_error::not_found && is_ftp && next <= yesterday())
                fetch_changes(next);
            else
                take_changes(request, fetched, next);
        });
}

static FileReading read_changes(const FileSpec& file)
{
    return [read = read_arriving_catalogue(file, catalogue::of_service, ToldOfArrival::what_is_missing)] {
        const Result taken = read();
        // Without a day from this session, as for a file left from before a restart, the articles
        // are still read but no day is noted.
        if (taken != 0 || next_day == 0)
            return taken;
        ignore(keep_text_in_prefs(next_changes, std::to_string(next_day) + ' ' + zrt_udp.company_file),
            "more is asked for the next time");
        // By FTP the following day is fetched only after this one is in the articles. That keeps
        // the changes in the order of their days, and the files share one name in the folder.
        if (channel_by_itself() == Channel::ftp && next_day <= yesterday())
            fetch_changes(next_day);
        return taken;
    };
}

void quarvel_auto_connect()
{
    fetch_changes(day_to_ask_for());
}

static bool connects_by_itself()
{
    constexpr char only_files = '1';
    const LinkSettings& settings = dati_conf_qvlk();
    // Each condition alone turns the daily fetch off: another holder of the archive, a service of
    // files only, or no time in the settings.
    return holds_the_archive() && settings.digit(LinkSettings::service_kind) != only_files
        && !settings.text(LinkSettings::connection_time).empty();
}

void install_supplier_connection()
{
    install_file_importer(arriving_changes, read_changes);
    static bool is_installed = false;
    // The importer is set at each call, the timed work only at the first, or the daily fetch would
    // be added twice.
    if (std::exchange(is_installed, true))
        return;
    add_timed_work({
        .is_wanted = connects_by_itself,
        .times =
            [] {
                const std::string time = dati_conf_qvlk().text(LinkSettings::connection_time);
                return std::pair(time, time);
            },
        .run = quarvel_auto_connect,
    });
}

}
