/*
 * Carries the exchange options between the panel and the lines of the link settings, and lets a
 * transfer be tried before saving. The tables pair options with lines; load reads through them and
 * changed_by writes through them, starting from the current settings and touching little more than
 * what differs from saved. grey completes what was typed and check refuses what can't work. store
 * then keeps the settings and, if mode, host or folder changed, makes the open archive the
 * exchanged one.
 */
#include "norvo/upkeep/link_panel.h"

#include "common/errors-sales.h"
#include "common/errors-warehouse.h"
#include "common/errors.h"
#include "common/transfers.h"
#include "database/records.h"
#include "kt4/base/date.h"
#include "kt4/base/text.h"
#include "norvo/exchange/schedule.h"
#include "norvo/prints/job.h"
#include "norvo/session/process_mode.h"
#include "panels/XQPR.h"
#include "records/TBCT.h"

#include <algorithm>

namespace norvo {

using Options = XQVL::Options;
using Line = LinkSettings::Line;
using Text = std::string Options::*;

// ---- Where each option is kept

static constexpr std::pair<Text, Line> texts[] = {
    {&Options::host, Line::exchange_host},
    {&Options::user, Line::exchange_user},
    {&Options::password, Line::exchange_password},
    {&Options::folder, Line::exchange_folder},
    {&Options::customer_code, Line::customer_code},
    {&Options::access_code, Line::access_code},
    {&Options::ftp_host, Line::ftp_host},
    {&Options::ftp_user, Line::ftp_user},
    {&Options::ftp_password, Line::ftp_password},
    {&Options::ftp_folder, Line::ftp_folder},
    {&Options::http_host, Line::http_host},
    {&Options::http_user, Line::http_user},
    {&Options::http_password, Line::http_password},
    {&Options::availability, Line::availability_path},
    {&Options::supplier, Line::supplier},
    {&Options::supplier_place, Line::supplier_place},
    {&Options::model, Line::model_article},
    {&Options::group, Line::category_group},
    {&Options::producers, Line::producer_prefix},
};

// Shown as 14:00, kept as 1400. The first upload time is the interval too.
static constexpr std::pair<Text, Line> times[] = {
    {&Options::upload, Line::upload_time},
    {&Options::second_upload, Line::second_upload_time},
    {&Options::download, Line::download_time},
    {&Options::second_download, Line::second_download_time},
    {&Options::import, Line::import_time},
    {&Options::second_import, Line::second_import_time},
    {&Options::interval, Line::upload_time},
    {&Options::connection_time, Line::connection_time},
};

// What happens once a day has its one time in both places of the file: with one of them empty it would wait
// until midnight.
struct TwoTimes {
    Text first;
    Text second;
    Line first_line;
    Line second_line;
    XQVL::Mode without;  // the one that leaves this step out
};
// Import names Mode::none, which are_used rules out anyway, so import is used in upload and
// download mode alike.
static constexpr TwoTimes pairs_of_times[] = {
    {&Options::upload, &Options::second_upload, Line::upload_time, Line::second_upload_time,
        XQVL::Mode::download},
    {&Options::download, &Options::second_download, Line::download_time, Line::second_download_time,
        XQVL::Mode::upload},
    {&Options::import, &Options::second_import, Line::import_time, Line::second_import_time,
        XQVL::Mode::none},
};

// In cyclic mode the interval takes the place of the hours, so no pair is used then.
static bool are_used(const TwoTimes& times, XQVL::Mode mode)
{
    return mode != XQVL::Mode::none && mode != XQVL::Mode::cyclic && mode != times.without;
}

static constexpr std::pair<bool Options::*, Line> checks[] = {
    {&Options::creates_categories, Line::creates_categories},
    {&Options::creates_producers, Line::creates_producers},
};

// "1400" becomes 14:00. A text of another length, an empty one included, is shown as it is.
static std::string shown_time(const std::string& kept)
{
    return kept.size() == 4 ? kept.substr(0, 2) + ':' + kept.substr(2) : kept;
}

// To the clock midnight is no hour.
static std::string hour_on_clock(const std::string& time)
{
    return time == "00:00" ? "00:01" : time;
}

// The file's digits for the items of a choice in turn. The last one stands for any other.
template <class Choice> struct Digits {
    Choice Options::*option;
    Line line;
    std::string_view digits;
};
// The place of a digit plus one is the value of the item: a stored 4 is the third mode, and the
// third mode is written as 4. The digits must therefore follow the order of the items.
static constexpr std::tuple choices {
    Digits<XQVL::Mode> {&Options::mode, Line::exchange_mode, "1248@"},
    Digits<XQVL::Connection> {&Options::connection, Line::service_kind, "123"},
    Digits<XQVL::Updates> {&Options::updates, Line::download_channel, "124"},
    Digits<XQVL::Orders> {&Options::orders, Line::order_way, "123"},
};

// Every entry has a choice type of its own, so they sit in a tuple and the visitor must be
// generic.
template <class Visit> static void each_choice(const Visit& visit)
{
    std::apply([&](const auto&... choice) { (visit(choice), ...); }, choices);
}

static constexpr int mask_of(std::size_t fetched)
{
    return 1 << fetched;
}

// upload and interval share one line of the file. The one named here has no meaning in this mode:
// load clears it and changed_by doesn't write it, or it would overwrite the other.
static Text unused_start(const Options& wanted)
{
    return wanted.mode == XQVL::Mode::cyclic ? &Options::upload : &Options::interval;
}

void LinkPanel::load()
{
    const LinkSettings& kept = dati_conf_qvlk();
    for (const auto& [option, line] : texts)
        options.*option = kept.text(line);
    for (const auto& [option, line] : times)
        options.*option = shown_time(kept.text(line));
    for (const auto& [option, line] : checks)
        options.*option = kept.digit(line) == '1';
    each_choice([&](const auto& choice) {
        const std::size_t place = choice.digits.find(kept.digit(choice.line));
        const bool is_mode = choice.line == Line::exchange_mode;  // an unknown one exchanges nothing
        // An unknown digit gives the last item, such as the third connection for a 7, but the
        // first item for the mode.
        const std::size_t otherwise = is_mode ? 0 : choice.digits.size() - 1;
        using Choice = std::decay_t<decltype(options.*choice.option)>;
        options.*choice.option = static_cast<Choice>((place == choice.digits.npos ? otherwise : place) + 1);
    });
    // Two equal times are one daily time written twice, so only the first is shown.
    // write_single_times_twice does the reverse.
    for (const TwoTimes& times : pairs_of_times)
        if (options.*times.first == options.*times.second)
            (options.*times.second).clear();
    (options.*unused_start(options)).clear();
    // The stored mode belongs to the archive that is exchanged. For another one the panel shows
    // none, though the file may hold something else; changed_by has to allow for that.
    if (!exchanges_open_archive())
        options.mode = XQVL::Mode::none;
    if (!holds_the_archive())
        set_text(MGetString(text_id::XQCL));
    for (std::size_t i = 0; i < options.fetched.checked.size(); ++i)
        options.fetched.checked[i] = kept.fetched() & mask_of(i);
}

// A change of any of these three makes the open archive the one that is exchanged, see store.
bool LinkPanel::sets_exchange_up(const Options& wanted) const
{
    return wanted.mode != saved.mode || wanted.host != saved.host || wanted.folder != saved.folder;
}

static void write_single_times_twice(const Options& wanted, LinkSettings& settings)
{
    for (const TwoTimes& times : pairs_of_times) {
        const std::string& first = wanted.*times.first;
        const std::string& second = wanted.*times.second;
        // In cyclic mode the upload line holds the interval and must not be touched here. Pairs
        // with both times given are complete already.
        if (times.first == unused_start(wanted) || !(first.empty() || second.empty()))
            continue;
        // Taken from settings, where the time is already in the file's form: 14:00 with an empty
        // second time leaves 1400 in both lines. If both are empty, both lines are emptied.
        const std::string kept = !first.empty() ? settings.text(times.first_line)
            : !second.empty()                   ? settings.text(times.second_line)
                                                : "";
        settings.set(times.first_line, kept);
        settings.set(times.second_line, kept);
    }
}

LinkSettings LinkPanel::changed_by(const Options& wanted) const
{
    // Starting from the present settings keeps every line that the panel doesn't change.
    LinkSettings settings = dati_conf_qvlk();
    for (const auto& [option, line] : texts)
        if (wanted.*option != saved.*option)
            settings.set(line, wanted.*option);
    for (const auto& [option, line] : times)
        if (wanted.*option != saved.*option && option != unused_start(wanted)) {
            // 14:30 is written as 1430, and midnight as 0001.
            std::string digits = hour_on_clock(wanted.*option);
            std::erase(digits, ':');
            settings.set(line, digits);
        }
    // Must follow the loop over the times, since it copies what that has set.
    write_single_times_twice(wanted, settings);
    for (const auto& [option, line] : checks)
        if (wanted.*option != saved.*option)
            settings.set_digit(line, wanted.*option ? '1' : '0');
    each_choice([&](const auto& choice) {
        // When another archive was exchanged, saved.mode is none whatever the file says. Comparing
        // alone would leave that archive's mode in force if only the host or folder changed, so
        // the mode is written in any case.
        const bool is_taken_over
            = choice.line == Line::exchange_mode && sets_exchange_up(wanted) && !exchanges_open_archive();
        if (wanted.*choice.option != saved.*choice.option || is_taken_over)
            settings.set_digit(
                choice.line, choice.digits[static_cast<std::size_t>(wanted.*choice.option) - 1]);
    });
    // One bit for each tick: the first and the third give 1 + 4 = 5, kept as the character 5.
    int fetched = 0;
    for (std::size_t i = 0; i < wanted.fetched.checked.size(); ++i)
        fetched |= wanted.fetched.checked[i] ? mask_of(i) : 0;
    if (wanted.fetched != saved.fetched)
        settings.set_digit(Line::fetched_files, static_cast<char>('0' + fetched));
    return settings;
}

Result LinkPanel::store(const Options& wanted)
{
    if (!sets_exchange_up(wanted))
        return keep_link_settings(changed_by(wanted));
    // The question comes before anything is kept, so a no leaves both the settings and the
    // exchanged archive as they were.
    if (!exchanges_open_archive()
        && !agreed(MGetString(text_id::XQAR, {exchanged_archive(), zrt_udp.archive_name}), "&Scambia questi"))
        return database::code::cancelled;
    // changed_by asks which archive is exchanged, so it has to run before exchange_open_archive.
    // If the settings can't be kept, the exchange isn't moved.
    const Result kept = keep_link_settings(changed_by(wanted));
    return kept.ok() ? exchange_open_archive() : kept;
}

// ---- Rules

// "8" and "1430" become 08:00 and 14:30; what is no time stays to be refused.
static std::string whole_time(const std::string& typed)
{
    std::string digits = typed;
    std::erase_if(digits, [](char letter) { return letter == ':' || letter == '.' || letter == ','; });
    if (digits.empty() || digits.size() > 4 || digits.find_first_not_of("0123456789") != digits.npos)
        return typed;
    // One or two digits are hours: 8 becomes 800, then 0800 and 08:00. Three are an hour and
    // minutes: 930 gives 09:30. 25 becomes 25:00, which is_time refuses.
    if (digits.size() <= 2)
        digits += "00";
    return shown_time(with_zeros(digits, 4));
}

static bool is_time(const std::string& time)
{
    // An empty time is allowed. With the length fixed at five, comparing as text orders the times
    // rightly; the last test keeps the minutes below 60.
    return time.empty()
        || (time.size() == 5 && time[2] == ':' && std::ranges::count_if(time, is_digit) == 4 && time < "24:00"
            && time[3] < '6');
}

// An address is often copied with its beginning.
static std::string server_alone(std::string address, std::string_view beginning)
{
    if (!address.starts_with(beginning))
        return address;
    address.erase(0, beginning.size());
    return address.ends_with('/') ? address.substr(0, address.size() - 1) : address;
}

void LinkPanel::grey()
{
    Options& o = options;
    for (const auto& [option, beginning] : {std::pair {&Options::host, "ftp://"},
             {&Options::ftp_host, "ftp://"}, {&Options::http_host, "http://"}})
        if (changed(o.*option))
            o.*option = server_alone(o.*option, beginning);
    for (const auto& [option, line] : times)
        if (changed(o.*option))
            o.*option = whole_time(o.*option);
    // An empty folder stays empty, since a lone slash would name another place.
    for (const Text folder : {&Options::folder, &Options::ftp_folder})
        if (changed(o.*folder) && !(o.*folder).empty() && !(o.*folder).ends_with('/'))
            o.*folder += '/';
    const bool is_cyclic = o.mode == XQVL::Mode::cyclic;
    if (changed(o.mode)) {  // one line of the file serves both
        // Turning to cyclic brings back the saved interval, or 01:00 if there was none; any other
        // mode empties it.
        o.interval = !is_cyclic ? "" : saved.interval.empty() ? "01:00" : saved.interval;
        // Back in the saved mode with no saved upload time, the field is emptied again, or the
        // 14:00 offered in between would count as a change.
        if (is_cyclic || (o.mode == saved.mode && saved.upload.empty()))
            o.upload.clear();
        else if (o.upload.empty())
            o.upload = saved.upload.empty() ? "14:00" : saved.upload;
    }
    // They name customers and articles, which would be others here.
    using XQVL::Fetched;
    if (changed(o.fetched)
        && std::ranges::any_of(std::array {Fetched::documents, Fetched::customer_orders,
                                   Fetched::purchase_orders, Fetched::entries},
            [&](Fetched one) { return o.fetched.has(one); }))
        o.fetched[Fetched::others] = true;
    enable(o.mode, holds_the_archive());
    enable(o.interval, is_cyclic);
    for (const TwoTimes& times : pairs_of_times)
        enable({o.*times.first, o.*times.second}, are_used(times, o.mode));
    enable(o.connection_time, o.connection != XQVL::Connection::files);
    enable(o.group, o.creates_categories);
}

// Of the steps that fall due together the clock takes one alone.
Text LinkPanel::hour_of_two_steps() const
{
    // A clash is reported only if the mode or one of the two hours is new.
    const auto is_new = [&](Text hour) { return options.mode != saved.mode || options.*hour != saved.*hour; };
    Options o = options;
    // The hours are compared as the clock will take them. With no upload time and a download at
    // 00:01, both fall on 00:01: the empty pair becomes 00:00 and then 00:01.
    for (const TwoTimes& times : pairs_of_times) {
        if ((o.*times.first).empty() && (o.*times.second).empty())
            o.*times.first = "00:00";  // then it happens at midnight
        for (const Text hour : {times.first, times.second})
            o.*hour = hour_on_clock(o.*hour);
    }
    std::vector<Text> taken;
    for (const TwoTimes& times : pairs_of_times) {
        if (!are_used(times, o.mode))
            continue;
        for (const Text hour : {times.first, times.second})
            if (!(o.*hour).empty() && std::ranges::any_of(taken, [&](Text other) {
                    return o.*hour == o.*other && (is_new(hour) || is_new(other));
                }))
                return hour;
        // The hours of a pair join only after both were compared, so a step never clashes with
        // itself when its two times are equal.
        taken.insert(taken.end(), {times.first, times.second});
    }
    return nullptr;
}

// What stood there already is nobody's fault.
Refusal LinkPanel::check()
{
    const Options& o = options;
    for (const auto& [option, line] : times)
        if (o.*option != saved.*option && !is_time(whole_time(o.*option)))
            return {refusal::no_such_time, o.*option};
    // An interval of 0 becomes 00:00 and counts as none.
    const bool has_interval = !o.interval.empty() && whole_time(o.interval) != "00:00";
    if (o.mode == XQVL::Mode::cyclic && !has_interval
        && (o.mode != saved.mode || o.interval != saved.interval))
        return {refusal::interval_needed, o.interval};
    // Asked even if neither mode nor host was changed, unlike the rules around it.
    if (o.mode != XQVL::Mode::none && o.host.empty())
        return {refusal::value_needed, o.host};
    const bool receives = o.mode != XQVL::Mode::none && o.mode != XQVL::Mode::upload;
    if (receives && (o.mode != saved.mode || o.fetched != saved.fetched)
        && o.fetched == decltype(o.fetched) {})
        return {refusal::nothing_to_receive, o.fetched};
    if (o.group != saved.group && !has_record(TBCT::by_code(o.group)))
        return {refusal::not_in_table, o.group};
    if (o.producers != saved.producers && !o.producers.starts_with('F'))
        return {refusal::producer_not_supplier, o.producers};
    if (o.supplier_place != saved.supplier_place
        && (o.supplier_place.size() != 1 || o.supplier_place < "1" || o.supplier_place > "3"))
        return {refusal::outside_1_to_3, o.supplier_place};
    if (const Text hour = hour_of_two_steps())
        return {refusal::steps_at_one_hour, o.*hour};
    return {};
}

// ---- The trial

namespace {

// Runs one step at once with settings that needn't be saved. It holds its own copy of them, so the
// panel behind it isn't touched.
class Trial final : public Panel<XQPR::Options> {
public:
    explicit Trial(LinkSettings settings)
        : settings(std::move(settings))
    {
    }
    Result run(const Options& wanted) override
    {
        // In the order in which start offers the trials, which count from 1. Import is last, so
        // leaving it out doesn't shift the others.
        const int actions[] = {due::upload, due::download, due::import};
        const int action = actions[wanted.trial - 1];
        const Result result = transfer_now(action, settings);
        // A download with nothing ticked can succeed without bringing anything, so it gets words
        // of its own.
        const bool gets_nothing = action == due::download && settings.fetched() == 0;
        if (result.ok())
            say_outcome(MGetString(gets_nothing ? text_id::XQNF
                    : action == due::import     ? text_id::XQIM
                                                : text_id::XQOK));
        else if (result != stopped_by_caller)
            GenericAlert(transfer_failure_in_words(result), 1, id("fmbt"));
        // A failure has been told by now, or was the user's own stop, so it isn't passed on.
        return 0;
    }

private:
    void start() override
    {
        std::vector<std::string> trials {"Invia ora", "Ricevi ora"};
        if (reads_incoming_files())
            trials.emplace_back("Importa ora");
        offer(options.trial, trials);
        options.trial = 1;
    }

    const LinkSettings settings;
};

}

Result LinkPanel::run_second(const Options& wanted)
{
    // The trial gets the settings as store would keep them, but here they aren't kept.
    Trial(changed_by(wanted)).ask();
    return database::code::cancelled;  // what isn't saved stays so
}

}
