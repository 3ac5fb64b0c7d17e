/*
 * Decides in idle turns which transfer is due, runs it beside the work and settles it on the main
 * thread. follow_schedule is the pulse: look_at_clock puts due steps into a queue, take_step
 * begins the front one as a SideWork, and a later turn finds its end, writes the journal, sorts
 * the files and takes the step off. One Schedule, made at first use, holds the queue, the timers,
 * the running transfer and the messages that wait for somebody at the desk. transfer_now does a
 * transfer at once, after breaking off what runs.
 */
#include "norvo/exchange/schedule.h"

#include "common/arrivals.h"
#include "common/transfers.h"
#include "kt4/base/format.h"
#include "kt4/base/text.h"
#include "kt4/base/timer.h"
#include "kt4/platform/desktop.h"
#include "kt4/windows/program_record.h"
#include "norvo/cards/opening.h"
#include "norvo/exchange/out_file.h"
#include "norvo/exchange/scheduled_times.h"
#include "norvo/exchange/side_work.h"
#include "norvo/exchange/transfer_journal.h"
#include "norvo/session/alerts.h"
#include "norvo/session/clock.h"
#include "norvo/session/paths.h"
#include "norvo/session/preferences.h"
#include "norvo/session/process_mode.h"
#include "norvo/session/session.h"

#include <algorithm>
#include <deque>
#include <filesystem>
#include <memory>
#include <optional>
#include <random>

namespace norvo {

static_assert(warning::login_refused_by_server == transfer_error::login_refused);
static_assert(warning::server_unreachable == transfer_error::no_connection);
static_assert(warning::refused_by_server == transfer_error::refused);
static_assert(warning::transfer_broken_off == transfer_error::broken_off);
static_assert(warning::transfers_not_installed == transfer_error::not_installed);

static void (*export_waiting_cards)() = nullptr;
static AutoImport import_batch = nullptr;

void install_export_batches(void (*procedure)())
{
    export_waiting_cards = procedure;
}

void install_auto_import(AutoImport import)
{
    import_batch = import;
}

bool reads_incoming_files()
{
    return import_batch;
}

// ---- The clock

ScheduleMarks marks_of_now()
{
    return {moment_now(), moment_now(), moment_now(), moment_now()};
}

// Each is asked about whatever the mode is: who switches it on at four isn't served for two o'clock.
int do_ftp_task(const LinkSettings& settings, ScheduleMarks& marks)
{
    using enum LinkSettings::Line;
    const char mode = settings.digit(exchange_mode);
    const auto passed = [&](LinkSettings::Line first, LinkSettings::Line second, Kt2DateTime& mark) {
        return check_ftp_ora(settings.text(first), settings.text(second), mark);
    };
    const bool uploads = passed(upload_time, second_upload_time, marks.upload);
    const bool downloads = passed(download_time, second_download_time, marks.download);
    const bool imports = passed(import_time, second_import_time, marks.import);
    if (mode == exchange_mode::none)
        return 0;
    if (mode == exchange_mode::cyclic)
        return check_ftp_ora_cyclic(settings.text(upload_time), marks.exchange) ? due::exchange : 0;
    // One answer for each call: import goes before download, and download before upload. Import
    // needs no further look at the mode, as it uses no server.
    if (imports)
        return due::import;
    if (downloads && (mode == exchange_mode::download || mode == exchange_mode::both))
        return due::download;
    return uploads && (mode == exchange_mode::upload || mode == exchange_mode::both) ? due::upload : 0;
}

// ---- One transfer

static Code journal_code(int action)
{
    return action == due::upload ? id("UPLD") : id("DWNL");
}

Kt2InetSession exchange_server(const LinkSettings& settings)
{
    Kt2InetRecord internet;
    Kt2InetSession server;
    ignore(Kt2INETOpen(internet), "it can't fail");
    ignore(Kt2INET_FTPStart(internet, server, settings.text(LinkSettings::exchange_host),
               settings.text(LinkSettings::exchange_user), settings.text(LinkSettings::exchange_password)),
        "the record is open");
    return server;
}

static Result prepare(int action, const LinkSettings& settings, FileExchange& exchange)
{
    exchange.server = exchange_server(settings);
    exchange.base = settings.text(LinkSettings::exchange_folder);
    exchange.marker = program_folder() + "/in_tx.txt";
    exchange.selection = settings.fetched();
    const Kt2DateTime moment = moment_now();
    exchange.stamp = formatted("%#D%#+T", moment.day, moment.time);
    return action == due::upload ? outgoing_folder(exchange.folder) : incoming_folder(exchange.folder);
}

static Result begin(int action, const LinkSettings& settings, FileExchange& exchange)
{
    note_transfer(journal_code(action), journal_code(action), action == due::upload ? 0 : 1, 0, "start");
    // The cards that wait are written out before the folder is sent, so that they can go with this
    // upload.
    if (action == due::upload && export_waiting_cards)
        export_waiting_cards();
    return prepare(action, settings, exchange);
}

// Off the main thread.
static TransferReport transfer(int action, const FileExchange& exchange)
{
    if (action == due::upload)
        return cli_ftp_upload(exchange);
    TransferReport report = cli_ftp_download(exchange);
    // These three aren't tried again here: success, a stop, and a partner at work, for whom
    // tries_again waits longer and without holding a thread.
    if (report.result.ok() || report.result == stopped_by_caller
        || report.result == exchange_error::other_side_works)
        return report;
    std::this_thread::sleep_for(exchange.pause);
    TransferReport again = cli_ftp_download(exchange);
    again.files.insert(again.files.begin(), report.files.begin(), report.files.end());
    return again;
}

static SideWork<TransferReport> transfer_of(int action, FileExchange exchange)
{
    // The work has a copy of the exchange and sets progress in that; the caller's stays untouched,
    // and settle needs it afterwards.
    return SideWork<TransferReport>([action, exchange](const CopyProgress& progress) mutable {
        exchange.server.progress = progress;
        return transfer(action, exchange);
    });
}

static void note_files(Code way, const TransferReport& report)
{
    for (const TransferReport::File& file : report.files) {
        const Code step = file.is_readable ? way : id("FGTI");
        note_transfer(step, step, file.number, file.result, file.name);
    }
}

// Runs after the transfer, also after one that failed: what did go or come is put in its place all
// the same.
static void settle(int action, const FileExchange& exchange, TransferReport& report)
{
    note_files(journal_code(action), report);
    if (action == due::upload) {
        put_sent_files_away(exchange.folder, report);
    } else {
        if (report.marker_removed)
            note_transfer(
                journal_code(action), journal_code(action), 99, *report.marker_removed, "in_tx.txt");
        // The join runs whatever the transfer's result, so that files which arrived before a
        // failure aren't left apart. Its own result counts only where the transfer went well.
        if (const Result joined = join_fetched_files(exchange.folder); report.result.ok())
            report.result = joined;
    }
    note_transfer(journal_code(action), journal_code(action), 100, report.result, "end");
}

static const TransferReport given_up {.result = transfer_error::broken_off};

Result zqx_cli_ftp_upload()
{
    constexpr Code way = id("UPZQ");
    note_transfer(way, way, 0, 0, "start");
    FileExchange exchange;
    TransferReport report;
    report.result = prepare(due::upload, dati_conf_qvlk(), exchange);
    if (report.result.ok())
        report = wait_for(SideWork<TransferReport>([exchange](const CopyProgress& progress) mutable {
            exchange.server.progress = progress;
            return upload_one_file(exchange, {2, 0, "CAT0000003.txt"});
        }),
            given_up);
    note_files(id("UPLD"), report);
    put_sent_files_away(exchange.folder, report);
    note_transfer(way, way, 100, report.result, "end");
    return report.result;
}

// ---- A transfer beside the work

namespace {

struct Running {
    int action;
    FileExchange exchange;
    SideWork<TransferReport> work;
};

struct Offer {
    std::string text;
    std::string verb;
    std::function<void()> show;
};

struct Beside {
    SideWork<Result> work;
    std::function<void(Result)> take;
};

struct Schedule {
    ScheduleMarks marks = marks_of_now();
    Kt2SimpleTimer next_look;
    // The front one stays in the queue until it is done or given up.
    std::deque<int> steps;  // due, and not yet done
    std::unique_ptr<Running> running;
    int refusals = 0;         // by the other side, which was at work
    Kt2SimpleTimer patience;  // until the next attempt
    Kt2SimpleTimer import;    // until what waits for a person is read once more
    std::string to_tell;
    std::vector<FileSpec> logs;  // that it names
    std::deque<Offer> offers;
    std::deque<Beside> beside;
};

}

// Its result, once it has ended or can't be waited for any longer.
static std::optional<Result> end_of(Running& running, std::chrono::seconds patience)
{
    // Nothing while the work goes on and still gives signs of life; a silence past longest_silence
    // counts as broken off. It settles the transfer too, so once it has answered the caller must
    // drop the Running, or the same files would be settled twice.
    const std::optional<TransferReport> report = running.work.ended(patience);
    if (!report && !running.work.is_silent(longest_silence))
        return {};
    TransferReport whole = report.value_or(given_up);
    settle(running.action, running.exchange, whole);
    return whole.result;
}

static Schedule& schedule()
{
    static Schedule one;
    return one;
}

// ---- A server that can't be reached for a day

static constexpr Code failing_since = id("ftpf");

static std::string day_text(DayNumber day)
{
    return date_text(day, date_form::separators);
}

static void note_outcome(Result result)
{
    const std::string since = get_ctring_from_prefs(failing_since);
    // An empty file still shows that the server answered, so it ends the series like a success. A
    // stop shows nothing and leaves the date as it is.
    if (result.ok() || result == stopped_by_caller || result == exchange_error::empty_file) {
        if (result != stopped_by_caller && !since.empty())
            ignore(keep_text_in_prefs(failing_since, {}), "it is told once too often");
        return;
    }
    static DayNumber told = 0;
    // With failures since the 3rd, nothing is told on the 3rd. On the 4th the first failure is
    // told and the next isn't, because told then holds that day. It lasts only as long as the
    // program runs, the date in the preferences longer.
    if (since.empty())
        ignore(keep_text_in_prefs(failing_since, day_text(today())), "the next failure is the first, then");
    else if (since != day_text(today()) && std::exchange(told, today()) != today())
        tell_at_desk(MGetString(text_id::XQDY,
            {since, dati_conf_qvlk().text(LinkSettings::exchange_host), transfer_failure_in_words(result)}));
}

// At night nobody would answer, and the schedule would wait for him; who is typing would answer unread.
static bool somebody_looks()
{
    constexpr std::uint32_t second = 60;
    // The subtraction is unsigned, so it stays right when the tick count starts again from 0.
    // Somebody counts as looking between one second and five minutes after the last key.
    const std::uint32_t since = platform::ticks() - AppPars.lastKeyTicks;
    return since > second && since < 300 * second;
}

void tell_at_desk(const std::string& text, const std::vector<FileSpec>& logs)
{
    Schedule& plan = schedule();
    add_to_list(plan.to_tell, text, "\n\n");
    plan.logs.insert(plan.logs.end(), logs.begin(), logs.end());
}

void tell_with_logs(const std::string& text, const std::vector<FileSpec>& logs)
{
    if (agreed(text, "&Apri il file", "C&hiudi"))
        for (const FileSpec& log : logs)
            if (!platform::open_document(log))
                GenericAlert(MGetString(text_id::XQNP, {log}), 0, id("cont"));
}

void offer_at_desk(const std::string& text, const std::string& verb, std::function<void()> show)
{
    schedule().offers.push_back({text, verb, std::move(show)});
}

static void tell_who_looks()
{
    Schedule& plan = schedule();
    if ((plan.to_tell.empty() && plan.offers.empty()) || !somebody_looks())
        return;
    if (!plan.to_tell.empty()) {
        // Emptied before the alert opens: whatever is told while it stands there is kept for the
        // next one.
        const std::string text = std::exchange(plan.to_tell, {});
        const std::vector<FileSpec> logs = std::exchange(plan.logs, {});
        if (!logs.empty())
            return tell_with_logs(text, logs);
        GenericAlert(text, 1, id("fmbt"));
        return;
    }
    // One offer a turn, and off the queue before the question is put, so that it is asked once.
    const Offer offer = std::move(plan.offers.front());
    plan.offers.pop_front();
    if (agreed(offer.text, offer.verb, MGetString(text_id::XQCH)))
        offer.show();
}

// ---- In idle turns

static std::vector<std::pair<TimedWork, Kt2DateTime>>& timed_work()
{
    static std::vector<std::pair<TimedWork, Kt2DateTime>> all;
    return all;
}

void add_timed_work(const TimedWork& work)
{
    timed_work().emplace_back(work, moment_now());
}

void work_beside(std::function<Result(const CopyProgress& progress)> work, std::function<void(Result)> take)
{
    schedule().beside.push_back({SideWork<Result>(std::move(work)), std::move(take)});
}

static void take_what_ended()
{
    std::deque<Beside>& beside = schedule().beside;
    if (beside.empty())
        return;
    // Only the oldest is looked at, so results are taken in the order in which the work was begun;
    // one that ended early waits its turn.
    std::optional<Result> result = beside.front().work.ended();
    if (!result && beside.front().work.is_silent(longest_silence))
        result = transfer_error::broken_off;
    if (!result)
        return;
    // Out of the queue before take runs, as take may put new work into it.
    const auto take = std::move(beside.front().take);
    beside.pop_front();
    take(*result);
}

static void run_timed_work()
{
    for (auto& [work, mark] : timed_work()) {
        const auto [first, second] = work.times();
        // The clock is asked first: its mark moves on even when the work isn't wanted or no
        // company is open, and such a time isn't made up for later.
        if (check_ftp_ora(first, second, mark) && work.is_wanted()
            && (company_is_open() || !work.needs_company))
            work.run();
    }
}

static void look_at_clock()
{
    Schedule& plan = schedule();
    if (plan.next_look.duration && !Kt2CheckSimpleTimer(plan.next_look))
        return;
    constexpr std::uint32_t half_a_minute = 300;
    Kt2StartSimpleTimer(plan.next_look, half_a_minute);
    run_timed_work();
    if (plan.import.duration && Kt2CheckSimpleTimer(plan.import)) {
        plan.import = {};
        import_soon();
    }
    if (!company_is_open() || !holds_the_archive() || !exchanges_open_archive())
        return;
    const int action = do_ftp_task(dati_conf_qvlk(), plan.marks);
    // A cyclic exchange queues all three, in this order; else it is the one that is due. A step
    // that still waits isn't queued a second time.
    for (const int step : {due::upload, due::download, due::import})
        if ((action == step || action == due::exchange) && !std::ranges::count(plan.steps, step))
            plan.steps.push_back(step);
}

// Two sides with the same times give way to each other: chance decides who is first the next time.
static bool tries_again(Result result)
{
    constexpr int attempts = 20;
    Schedule& plan = schedule();
    // At the 20th refusal in a row the step is given up and the count starts anew. Any other
    // result ends the count at once.
    if (result != exchange_error::other_side_works || ++plan.refusals == attempts) {
        plan.refusals = 0;
        return false;
    }
    // In tenths of a second: from 10 seconds to just under 60.
    Kt2StartSimpleTimer(plan.patience, 100 + std::random_device()() % 500);
    return true;
}

static void end_step(Result result)
{
    Schedule& plan = schedule();
    if (tries_again(result))
        return;
    // Not reached while the step is to be tried again: it stays in front, and those behind it wait
    // too.
    plan.steps.pop_front();
    note_outcome(result);
}

void import_soon()
{
    if (holds_the_archive() && !std::ranges::count(schedule().steps, due::import))
        schedule().steps.push_back(due::import);
}

void import_later()
{
    constexpr std::uint32_t five_minutes = 3000;
    Kt2StartSimpleTimer(schedule().import, five_minutes);
}

// Beside the program lies what came for the archive that exchanges. A copy of it has the same name.
static bool came_for_original(const FileSpec& folder)
{
    namespace fs = std::filesystem;
    std::error_code unknown;
    // All three must hold: this archive isn't the one that exchanges, it has the same name, and
    // the folder doesn't lie beside it. A folder's path ends with a slash, so the first
    // parent_path only takes that off and the second goes up. Where equivalent can't tell it
    // answers false, and the folder is passed over.
    return !exchanges_open_archive() && fs::path(exchanged_archive()).stem().string() == zrt_udp.archive_name
        && !fs::equivalent(fs::path(folder).parent_path().parent_path(),
            fs::path(zrt_udp.company_file).parent_path(), unknown);
}

// A partner or the installation may have left something beside the program too.
static int import_some()
{
    for (const FileSpec& folder : incoming_folders()) {
        if (came_for_original(folder))
            continue;
        ignore(join_fetched_files(folder), "what can't join now waits for the next time");
        // One batch a call. A percentage other than 0 sends the caller round again, and the next
        // call begins with the first folder once more.
        if (const int percentage = import_batch ? import_batch(folder) : 0)
            return percentage;
    }
    return 0;
}

static void take_step()
{
    Schedule& plan = schedule();
    const int action = plan.steps.front();
    if (action == due::import) {
        // An import takes one batch a turn and keeps its place in front until import_some answers
        // 0, so the program can do other things between batches.
        if (!import_some())
            plan.steps.pop_front();
        return;
    }
    FileExchange exchange;
    // A transfer that can't be prepared doesn't get to settle, so its end mark is written here.
    if (const Result ready = begin(action, dati_conf_qvlk(), exchange); !ready.ok()) {
        note_transfer(journal_code(action), journal_code(action), 100, ready, "end");
        end_step(ready);
    } else {
        plan.running = std::make_unique<Running>(action, exchange, transfer_of(action, exchange));
    }
}

void follow_schedule()
{
    // Idle turns may come while a question stands open; nothing is begun or settled in them.
    if (question_waits())
        return;
    look_at_clock();
    take_what_ended();
    Schedule& plan = schedule();
    if (plan.running) {
        if (const std::optional<Result> result = end_of(*plan.running, {})) {
            plan.running.reset();
            end_step(*result);
        }
    } else if (!plan.steps.empty() && company_is_open()
        && (plan.refusals == 0 || Kt2CheckSimpleTimer(plan.patience))) {
        // Reached only when the schedule has nothing running, and after a refusal only when
        // patience has run out.
        take_step();
    }
    tell_who_looks();
}

void end_transfers()
{
    Schedule& plan = schedule();
    plan.steps.clear();
    plan.offers.clear();
    for (Beside& one : plan.beside)
        one.work.stop();
    plan.beside.clear();
    plan.refusals = 0;
    if (const auto running = std::exchange(plan.running, nullptr)) {
        constexpr std::chrono::seconds patience {5};
        running->work.stop();
        // Settles it if it ends within five seconds, so that what went out or came in is still
        // noted and put in its place.
        end_of(*running, patience);
    }
}

// ---- At once

std::string transfer_failure_in_words(std::int32_t code)
{
    switch (code) {
    case exchange_error::other_side_works:
        return MGetString(text_id::XQOW);
    case exchange_error::no_marker:
        return MGetString(text_id::XQNM);
    case exchange_error::empty_file:
        return MGetString(text_id::XQEM);
    default:
        return failure_in_words(code);
    }
}

// What a stop leaves is read another time.
static Result import_now()
{
    const bool is_shown = !unattended();
    // Unattended there is no window, and so nobody who could stop the loop; it runs until
    // import_some answers 0.
    if (is_shown)
        Open_Please_Wait(MGetString(text_id::XQDO), 100, Waits::can_be_stopped);
    bool stops = false;
    for (int percentage; !stops && (percentage = import_some()) != 0;) {
        if (!is_shown)
            continue;
        Adjust_Please_Wait(percentage);
        stops = Get_Please_Wait_Status();
    }
    if (is_shown)
        Close_Please_Wait();
    return stops ? Result(stopped_by_caller) : Result(0);
}

// What the clock has begun may wait a long time for a server that hangs: it is done again afterwards.
static Result break_off_running()
{
    constexpr std::chrono::seconds patience {5};
    Schedule& plan = schedule();
    if (plan.running) {
        // end_step isn't called, so the step stays in front of the queue and follow_schedule
        // begins it again later. If the work doesn't end in five seconds it stays in running, and
        // the caller is refused.
        plan.running->work.stop();
        if (!end_of(*plan.running, patience))
            return refusal::transfer_under_way;
        plan.running.reset();
    }
    return 0;
}

static bool is_same_place(const LinkSettings& one, const LinkSettings& other)
{
    // User and password don't count: other ones can still lead to the same files.
    return one.text(LinkSettings::exchange_host) == other.text(LinkSettings::exchange_host)
        && one.text(LinkSettings::exchange_folder) == other.text(LinkSettings::exchange_folder);
}

Result transfer_now(int action, const LinkSettings& settings)
{
    if (!holds_the_archive())
        return refusal::exchange_not_here;
    // Import comes before the questions about the server, as it needs none.
    if (action == due::import)
        return import_now();
    // settings may be others than those in force. Another archive may use a place of its own, but
    // not the one that belongs to the archive that exchanges.
    if (!exchanges_open_archive() && is_same_place(settings, dati_conf_qvlk()))
        return refusal::server_of_another_archive;
    if (const Result free = break_off_running(); !free.ok())
        return free;
    FileExchange exchange;
    TransferReport report;
    report.result = begin(action, settings, exchange);
    if (report.result.ok())
        report = wait_for(transfer_of(action, exchange), given_up);
    // Also after a failed preparation, so that the start mark in the journal gets its end.
    settle(action, exchange, report);
    return report.result;
}

}
