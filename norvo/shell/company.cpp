/*
 * Opens an archive from a file, or joins the program that serves it, fills the session and closes
 * it all again. Both ways of opening end in begin_work, which logs in and loads the data step by
 * step before it marks the company as open. Closing runs the other way: windows and running work,
 * then the service, the copies and the session. The state they share lies in zrt_udp and
 * process_mode. A Place remembers where somebody was, so that an opening that fails after the old
 * company was closed can lead back there.
 */
#include "norvo/shell/company.h"

#include "common/backup.h"
#include "common/errors.h"
#include "common/network.h"
#include "common/salvage.h"
#include "database/client.h"
#include "database/damaged_copy.h"
#include "database/engine.h"
#include "database/network/servers.h"
#include "database/program_session.h"
#include "kt4/base/date.h"
#include "kt4/files/file.h"
#include "kt4/platform/desktop.h"
#include "kt4/windows/window.h"
#include "norvo/cards/card.h"
#include "norvo/cards/card_window.h"
#include "norvo/cards/common_lists.h"
#include "norvo/cards/opening.h"
#include "norvo/exchange/cards/arriving_cards.h"
#include "norvo/exchange/cards/saved_cards.h"
#include "norvo/exchange/schedule.h"
#include "norvo/prints/job.h"
#include "norvo/prints/progress.h"
#include "norvo/prints/viewer.h"
#include "norvo/session/alerts.h"
#include "norvo/session/company_data.h"
#include "norvo/session/company_records.h"
#include "norvo/session/company_turns.h"
#include "norvo/session/configuration.h"
#include "norvo/session/connection.h"
#include "norvo/session/paths.h"
#include "norvo/session/registry.h"
#include "norvo/session/session.h"
#include "norvo/session/status.h"
#include "norvo/session/unattended.h"
#include "norvo/shell/backup.h"
#include "norvo/shell/clients_window.h"
#include "norvo/shell/database_side.h"
#include "norvo/shell/desk.h"
#include "norvo/shell/login.h"
#include "norvo/shell/menus.h"
#include "norvo/shell/program.h"
#include "norvo/shell/record_files.h"
#include "norvo/shell/server_choice.h"
#include "norvo/shell/settings.h"
#include "norvo/shell/tool_window.h"
#include "norvo/shell/wizard.h"
#include "norvo/upkeep/backup_file.h"
#include "norvo/upkeep/upgrades/upgrades.h"

#include <algorithm>
#include <filesystem>
#include <iterator>
#include <optional>
#include <type_traits>
#include <utility>

namespace norvo {

namespace fs = std::filesystem;

static constexpr const char* archive_endings[] = {".SOLV", ".NORV", backup_ending};

// Where archives are looked for: the folder of the settings, else the program's.
static std::string data_folder()
{
    const std::string chosen = get_ctring_from_prefs(id("path"));
    return chosen.empty() ? program_folder() : chosen;
}

// By its path, by its file name, or by its name in these folders; empty when there is none.
static std::string find_archive_file(const std::string& name)
{
    // The first file found wins. For "alfa" the order is the name as given, then in the program's
    // folder alfa, alfa/alfa.SOLV, alfa.SOLV and so on through the endings, and then the same in
    // the data folder.
    std::vector<fs::path> candidates {fs::path(name)};
    for (const fs::path folder : {program_folder(), data_folder()}) {
        candidates.push_back(folder / name);
        for (const std::string ending : archive_endings) {
            candidates.push_back(folder / name / (name + ending));
            candidates.push_back(folder / (name + ending));
        }
    }
    // With an error code a folder that can't be read counts as one without the file, instead of
    // throwing.
    std::error_code ignored;
    const auto found = std::ranges::find_if(
        candidates, [&](const fs::path& candidate) { return fs::is_regular_file(candidate, ignored); });
    return found == candidates.end() ? std::string() : fs::absolute(*found, ignored).string();
}

bool is_open_here(const std::string& archive)
{
    std::error_code missing;
    // Compares the files themselves and not their names, so two spellings of one path count as the
    // same. When no file is found the comparison fails and the answer is no.
    return company_is_open() && holds_the_archive()
        && fs::equivalent(find_archive_file(archive), zrt_udp.company_file, missing);
}

std::string last_archive()
{
    const std::string path = get_ctring_from_prefs(kept_text::last_archive);
    std::error_code ignored;
    return fs::is_regular_file(path, ignored) ? path : std::string();
}

// ---- Filling the session

// The wizard has asked what a company needs at its first opening; others are asked now.
static void check_first_opening()
{
    auto status = company_status();
    if (status[SYST::opened_once])
        return;
    const std::int32_t modules = configured(configuration::modules);
    // With the ledger as the only module the answer is yes without a question; with others beside
    // it the person decides; without it the answer is no.
    const bool keeps_accounts = modules == module_bit::ledger
        || (modules & module_bit::ledger
            && agreed(MGetString(id("NEWC")), "&Tieni la contabilità", "&Senza contabilità"));
    status.set(SYST::opened_once);
    if (keeps_accounts)
        status.set(SYST::posts_to_accounts);
    if (const Result written = ZRTWrite_Systatus(status); !written.ok())
        Kt2Err(written, SYST::code, {}, 0);
}

bool previous_year_is_open()
{
    return company_status()[SYST::previous_year_open];
}

void cambiaesercizio()
{
    // The windows of the company are closed before the year changes, because they were filled from
    // the year that is left. One that refuses to close stops the change, as does running work that
    // goes on.
    if (!previous_year_is_open() || stop_running_work() || MBExecSons(company_member, MBMessage::close) != 0)
        return;
    zrt_udp.previous_year = !zrt_udp.previous_year;
    keep_chosen_year();
    set_calculation_settings();
    adaptmenus2fase();
    show_company_on_desk();
    note_fiscal_year();
}

void go_on_in_new_year()
{
    static DayNumber looked_at = 0;
    // The day is noted only after all these conditions have let it pass: a busy moment puts the
    // look off to a later call, and after it there is one look a day.
    if (looked_at == today() || !company_is_open() || question_waits() || work_is_running()
        || a_card_is_typed_in() || !database::server_is_answering())
        return;
    looked_at = today();
    if (zrt_udp.previous_year && !begins_in_previous_year())
        cambiaesercizio();
}

static Result load_company_data(YearToOpen year = YearToOpen::ask)
{
    // zrt_udp counts companies from 0 and the engine from 1: company 0 is set as 1. It must be set
    // first, because the records read below are those of the current company.
    if (const Result set = ZRTClientSetCurrentAzienda(zrt_udp.company + 1); set < 0)
        return set;
    if (const Result status = read_status(); status < 0)
        return status;
    if (const Result registry = open_registry(); registry < 0)
        return registry;
    if (const Result read = upd_zrt_user_data(year); read < 0)
        return read;
    init_t_module();
    return 0;
}

void go_to_company(int number)
{
    if (number == zrt_udp.company + 1)
        return;
    // A limit above 0 is the number of the one company that this user may open, not a count.
    if (const int limit = company_limit(); limit > 0 && number != limit) {
        formalert(refusal::company_not_permitted);
        return;
    }
    if (MBExecSons(company_member, MBMessage::close) != 0)
        return;
    // The new number has to stand in the session while its data is loaded. If that fails, the old
    // number is put back and its data loaded again; if even that fails, the company is closed,
    // since the session would hold a mixture of both.
    const std::int32_t before = std::exchange(zrt_udp.company, number - 1);
    if (const Result loaded = load_company_data(); loaded < 0) {
        Kt2Err(loaded, id("AZIE"), {}, 0);
        zrt_udp.company = before;
        if (const Result back = load_company_data(); back < 0) {
            ignore(do_closecompany(), "nothing can be read any more");
            return;
        }
    }
    update_cmmn_lists();
    adaptmenus2fase();
    show_company_on_desk();
}

void go_to_warehouse(int place)
{
    const std::int32_t reference = get_maga_ref(place);
    // Nothing happens for a place without a warehouse, which answers -1, or for the warehouse
    // already chosen. The windows are closed only after that.
    if (reference == -1 || reference == zrt_udp.warehouse
        || MBExecSons(company_member, MBMessage::close) != 0)
        return;
    if (const Result set = ZRTClientSetREF(reference); set < 0)
        Kt2Err(set, id("MAGA"), {}, 0);
    else
        zrt_udp.warehouse = reference;
    // Also after a failure: the old reference still stands then, and the desk shows it again.
    show_company_on_desk();
}

namespace {

// Where somebody was when the program closed his company by itself.
struct Place {
    std::string archive;
    std::int32_t user = 0;
    // Counted from 0, as in zrt_udp.
    std::int32_t company = 0;
    std::int32_t warehouse = 0;
    bool previous_year = false;
    bool in_office = false;  // the archive is a colleague's
};

}

static Result return_to(const Place& place)
{
    if (const Result set = ZRTClientSetREF(place.warehouse); !set.ok())
        return set;
    zrt_udp.warehouse = place.warehouse;
    // The earlier choice counts only if the previous year would still be the one to begin with.
    zrt_udp.previous_year = place.previous_year && begins_in_previous_year();  // a new year may have begun
    set_calculation_settings();
    return 0;
}

// Each step rests on the one before it: the first that fails ends the session again.
static Result load_zrt_user_data(const Place* before)
{
    zrt_udp.company = 0;
    constexpr std::int32_t server_itself = 6;
    const Result session = ZRTInternalLogin(ZRTGetMode() == ProcessMode::server ? server_itself : 0);
    if (session < 0)
        return session;
    // A result that isn't negative is the number of the session itself.
    zrt_udp.id = session;
    if (before)
        database::let_back_in(session, before->user);
    // On the way back the earlier user is taken without the log-in window, so it can run while
    // nobody is there.
    if (before ? !take_user(before->user) : !get_user_and_or_passw(LoginMode::company))
        return database::code::cancelled;
    // The user's limit comes before the remembered company: a limit of 2 gives company 1, counted
    // from 0.
    if (const int limit = company_limit(); limit > 0)
        zrt_udp.company = limit - 1;
    else if (before)
        zrt_udp.company = before->company;
    if (const Result set = ZRTClientSetUserID(user_number()); set < 0)
        return set;
    // Coming back doesn't ask for the year; return_to chooses it at the end.
    if (const Result loaded = load_company_data(before ? YearToOpen::current : YearToOpen::ask); loaded < 0)
        return loaded;
    // A client leaves this check to the program that holds the archive.
    if (holds_the_archive() && check_data_up_to_date() != 0)
        return database::code::cancelled;
    check_first_opening();
    return before ? return_to(*before) : Result(0);
}

// ---- Opening and closing

static bool is_silent(std::int32_t code)
{
    constexpr std::int32_t given_up = -7012;
    return code == database::code::cancelled || code == given_up || code == database::code::login_refused
        || code == database::code::user_at_limit;
}

// What went wrong with an archive, in words; what nobody foresaw keeps its number.
static void refuse_archive(std::int32_t reason, const std::string& path, Code context)
{
    static constexpr struct {
        std::int32_t reason;
        Code text;
    } refusals[] = {
        {file_error::not_found, id("ARMA")},
        {file_error::write_protected, id("ARPR")},
        {database::code::not_an_archive, id("ARNO")},
        {database::code::archive_damaged, id("ARDA")},
        {database::code::archive_too_new, id("ARNU")},
    };
    if (is_silent(reason))
        return;
    // The type of the table has no name, so the member is named through the type of its first
    // element.
    const auto* known
        = std::ranges::find(refusals, reason, &std::remove_cvref_t<decltype(*refusals)>::reason);
    if (known == std::end(refusals))
        Kt2Err(reason, context, path, 0);
    else
        GenericAlert(MGetString(known->text, {fs::path(path).stem().string()}), 1, id("fmbt"));
}

static std::string choose_archive()
{
    const std::string start = last_archive().empty() ? data_folder() : last_archive();
    return platform::ask_open_file("Apri l'archivio:",
        {"Archivio Norvo", {std::begin(archive_endings), std::end(archive_endings)}}, start)
        .value_or(std::string());
}

// The registry is closed and the log-out sent while the server is still set; only then is the
// server let go and the archive unloaded. It also clears up after an opening that failed half way.
static void end_session()
{
    close_registry();
    ignore(ZRTLogout(), "the archive closes with it");
    ZRTSetServer(nullptr);
    ZRTServerUnloadCompany(0, 0);
}

// The first user is the administrator, and can't be deleted.
static Result take_first_user()
{
    constexpr std::int32_t first = 1;
    zrt_udp.field_options.clear();
    return ZRTGetRecordFromRecID(id("TBPU"), first, zrt_udp.user);
}

static Result work_unseen(const std::function<Result()>& work)
{
    // Both objects last until the return, so the whole work runs unattended and within the
    // program's own session.
    const Unattended nobody;
    const ProgramSession session(1);
    zrt_udp.company = 0;
    // The plus turns each lambda into a plain function pointer, which gives the list one type. If
    // the session itself failed, no step runs and its error is answered.
    for (const auto& step :
        {+[] { return take_first_user(); }, +[] { return load_company_data(YearToOpen::current); },
            +[] { return Result(check_data_up_to_date()); }})
        if (const Result done = session.result().ok() ? step() : session.result(); !done.ok())
            return done;
    // The company counts as open only while the work runs; what failed before this point never set
    // it.
    set_company_open(true);
    const Result result = work();
    set_company_open(false);
    return result;
}

Result work_in_archive(const std::string& path, const std::function<Result()>& work)
{
    // The session can hold one archive, so this can't be done beside an open company.
    if (company_is_open())
        return file_error::busy;
    if (const Result loaded = ZRTServerLoadCompanyEx(path, 0, 0, 0); !loaded.ok())
        return loaded;
    zrt_udp.company_file = path;
    zrt_udp.archive_name = fs::path(path).stem();
    const Result session = ZRTInternalLogin(0);
    zrt_udp.id = session;
    const Result result = session.ok() ? work_unseen(work) : session;
    // Reached whether the log-in or the work succeeded or not, as the archive has been loaded by
    // now.
    end_session();
    return result;
}

// After a failure the session is already ended, so callers have only to report it. The company is
// marked as open before the lists, the menus and the service, which come after the data is
// complete.
static Result begin_work(const Place* before = nullptr)
{
    if (const Result session = load_zrt_user_data(before); session < 0) {
        end_session();
        return session;
    }
    forget_server_word();
    set_company_open(true);
    update_cmmn_lists();
    MenuFase(MenuPhase::company);
    if (holds_the_archive())
        do_auto_import_cee_xbrl();
    start_service();
    import_soon();
    if (user_name().starts_with('*'))
        local_check4ierr();
    return 0;
}

// The open company stays until it is known that the other one is there.
static Result join(server_record& server)
{
    if (const Result recognised = recognise_server(server); !recognised.ok())
        return recognised;
    // A company that refuses to close leaves the process mode and the server untouched.
    if (company_is_open() && try2closecompany() < 0)
        return -1;
    process_mode = ProcessMode::client;
    ZRTSetServer(&server);
    const Result result = begin_work();
    if (!is_silent(result))
        ignore(
            tell_failure(result, MGetString(id("SRVX"), {database::address_text(server.endpoint.address)})),
            "it is told");
    return result;
}

static Result join_server()
{
    server_record server;
    const Result chosen = GetServerNum(start_options().server, server);
    return chosen.ok() ? join(server) : chosen;
}

// The program that holds the archive may well serve it. This one is its client until the company closes.
static Result offer_to_join(const std::string& path)
{
    const std::string archive = fs::path(path).stem();
    if (!agreed(MGetString(id("ARUS"), {archive}), "&Collegati"))
        return file_error::open_for_writing;
    server_record server;
    if (const Result found = find_server_of(path, server); !found.ok())
        return found;
    const Result joined = join(server);
    // With no company open, join may already have switched to the mode of a client, so the mode of
    // the start is put back. With one still open, join stopped before the switch.
    if (!joined.ok() && !company_is_open())
        process_mode = start_options().mode;
    return joined;
}

// Who only looks something up in a copy finds his own archive the next time.
static bool opens_next_time(const std::string& path)
{
    // The first archive ever opened, or the usual one under another spelling, needs no question.
    const std::string usual = last_archive();
    std::error_code unreadable;
    if (usual.empty() || fs::equivalent(usual, path, unreadable))
        return true;
    if (database::open_archive_keeps_a_year())
        return false;
    // The person is asked only when the usual archive shares its origin with the open one and
    // isn't lost; otherwise the open one becomes the usual one at once.
    return !database::has_origin_of_open_archive(usual) || database::is_lost(usual)
        || agreed(
            MGetString(text_id::BKNX, {usual, zrt_udp.archive_name}), "&Apri sempre questa", "&Lascia com'è");
}

static Result open_company(const std::string& given)
{
    if (start_options().mode == ProcessMode::client)
        return join_server();
    const std::string chosen = given.empty() ? choose_archive() : given;
    std::string named = chosen;
    // A backup is never opened itself: work goes on in the new archive that resume_backup answers.
    // An archive of an earlier kind is likewise replaced by the one made from it. From here on the
    // name may therefore differ from the chosen one.
    if (const std::string backup = find_archive_file(named); is_backup(backup))
        named = resume_backup(backup);  // before the open company's own backup takes its place
    else if (const std::string earlier = backup.empty() ? named : backup; is_of_earlier_kind(earlier))
        named = take_up_earlier_archive(earlier);
    // Empty after a cancelled choice, and also when no new archive came of a backup or an earlier
    // one.
    if (named.empty())
        return database::code::cancelled;
    const std::string path = find_archive_file(named);
    // Trying again starts from the name, so a disk that has been plugged in meanwhile is found.
    if (path.empty())
        return confirmed(MGetString(id("ARMA"), {named}), "&Riprova") ? open_company(named)
                                                                      : Result(file_error::not_found);
    if (path.starts_with(program_folder() + '/'))
        keep_private(path);  // the files beside it take after it
    // While a company is open the new archive is only tried, so one that can't be opened is
    // refused before the open company is closed.
    Result loaded = company_is_open() ? database::try_archive(path) : Result();
    if (loaded.ok() && company_is_open() && try2closecompany() < 0) {
        // A new archive was made on the way although it isn't opened now: the person hears where
        // it lies.
        if (named != chosen)
            say_outcome(MGetString(text_id::IMNA, {path}));
        return -1;
    }
    if (loaded.ok())
        loaded = ZRTServerLoadCompanyEx(path, 0, 0, 0);
    // The answer may come from the trial or from the loading. In the first case the old company is
    // still open, and join closes it only once the server is recognised.
    if (loaded == file_error::open_for_writing)
        return offer_to_join(path);
    if (loaded < 0) {
        refuse_archive(loaded, path, id("LCOM"));
        return loaded;
    }
    zrt_udp.company_file = path;
    zrt_udp.archive_name = fs::path(path).stem();
    // begin_work has ended the session by now; a log-in that was given up passes refuse_archive
    // without a message.
    if (const Result begun = begin_work(); begun < 0) {
        refuse_archive(begun, path, id("LOUD"));
        return begun;
    }
    // Asked only after the log-in has succeeded, so a failed opening never changes which archive
    // comes next time.
    if (opens_next_time(path))
        put_ctring_from_prefs(kept_text::last_archive, path);
    leave_out_wizard();
    ask_who_exchanges();
    remind_of_backup();
    return 0;
}

static Place present_place()
{
    return {zrt_udp.company_file, user_number(), zrt_udp.company, zrt_udp.warehouse, zrt_udp.previous_year,
        works_in_office()};
}

static Result go_back_to(const Place& place)
{
    // A colleague's archive is reached through its server, with the usual log-in: the remembered
    // user, company and warehouse aren't used on this way.
    if (place.in_office) {
        work_in_office(true);
        return join_server();
    }
    // Lasts to the end of the function, over the loading and the log-in, since nobody may be there
    // to answer.
    const Unattended nobody;
    if (const Result loaded = ZRTServerLoadCompanyEx(place.archive, 0, 0, 0); !loaded.ok())
        return loaded;
    zrt_udp.company_file = place.archive;
    zrt_udp.archive_name = fs::path(place.archive).stem();
    return begin_work(&place);
}

// A client of another program outside the office gets no place, because it doesn't hold the file
// that would have to be loaded again.
static std::optional<Place> place_in_archive()
{
    const bool is_known = company_is_open() && (holds_the_archive() || works_in_office());
    return is_known ? std::optional(present_place()) : std::nullopt;
}

static void go_on_in(const std::optional<Place>& before)
{
    // If a company is open, the attempt ended before the old one was closed and there is nothing
    // to restore.
    if (!before || company_is_open())
        return;
    if (const Result back = go_back_to(*before); !before->in_office)  // a server that is missing was told
        ignore(tell_failure(back, "L'archivio di prima non si è riaperto."), "it is told");
}

Result open_instead(const std::function<Result()>& open)
{
    // Taken before the closing, after which the session no longer tells where somebody was.
    const auto before = place_in_archive();
    if (company_is_open() && !try2closecompany().ok())
        return database::code::cancelled;
    const Result opened = open();
    if (!opened.ok())
        go_on_in(before);
    return opened;
}

// Who works in the office's archive may open the file of another one.
static Result open_beside_office(const std::string& given)
{
    if (company_is_open() && !try2closecompany().ok())
        return -1;
    // The choice of the office has to be off before open_company runs, and is switched on again if
    // that fails. go_on_in then finds the way back by the place that do_opencompany took earlier.
    work_in_office(false);
    const Result opened = open_company(given);
    if (!opened.ok())
        work_in_office(true);
    return opened;
}

// And goes back there, or chooses one more file.
static bool wants_back_to_office()
{
    return holds_the_archive() && !works_in_office() && !get_ctring_from_prefs(kept_text::office).empty()
        && agreed(MGetString(id("BACK")), "&Torna in ufficio", "&Scegli un file");
}

static Result return_to_office()
{
    return open_instead([] {
        // Switched first, so that the joining looks for the office's server, and switched back
        // when it fails.
        work_in_office(true);
        const Result joined = join_server();
        if (!joined.ok())
            work_in_office(false);
        return joined;
    });
}

static Result open_by(const std::string& given)
{
    if (!given.empty() && works_in_office())
        return open_beside_office(given);
    return given.empty() && wants_back_to_office() ? return_to_office() : open_company(given);
}

// The log-in and other questions on the way let events in: they can't open a second archive. Who gives the
// log-in up goes on where he was.
Result do_opencompany(const std::string& given)
{
    // Stays set for the whole opening; a second call that comes in meanwhile gets -1 and changes
    // nothing.
    static bool opening = false;
    if (opening)
        return -1;
    // The destructor clears the flag on each way out, also when an exception passes through.
    const struct Opening {
        Opening() { opening = true; }
        ~Opening() { opening = false; }
    } until_done;
    const auto before = place_in_archive();
    const Result opened = open_by(given);
    if (!opened.ok())
        go_on_in(before);
    return opened;
}

// What uses the archive stops before the session ends: tool windows, imports, transfers, service.
// The mode goes back to that of the start, because joining a server may have made this program a
// client. The menus come last, when nothing is open.
static void unload_company()
{
    close_tool_windows();
    stop_auto_import();
    end_transfers();
    stop_service();
    set_company_open(false);
    end_session();
    process_mode = start_options().mode;
    MenuFase(MenuPhase::no_company);
}

// The copy is made when nobody can write any more.
Result do_closecompany()
{
    if (!company_is_open())
        return 0;
    // Connected clients keep the company open. The window to warn or remove them opens with
    // quitting proposed, and the person has to close again once they are gone.
    if (get_real_num_clients() > 0) {
        GenericAlert(MGetString(id("PDCL")), 1, id("cont"));
        open_clients(WhenAlone::quit);
        return -1;
    }
    stop_service();
    // A client makes no copy and exports no cards here; that is left to the program with the
    // archive.
    if (holds_the_archive()) {
        if (!is_on(exports_before_uploads_alone))
            export_saved_cards();
        back_up_what_changed();
    }
    unload_company();
    return 0;
}

static std::optional<Place> left_for_the_night;

bool close_for_the_night()
{
    if (!company_is_open())
        return true;
    // Everything that could refuse is settled first, so a failure here leaves the company open.
    if (!holds_the_archive() || get_real_num_clients() > 0 || stop_running_work()
        || MBExecSons(company_member, MBMessage::close) != 0)
        return false;
    make_todays_copy();
    // Taken while the session is still filled, but kept for the morning only once the company is
    // really closed.
    const Place place = present_place();
    if (!try2closecompany().ok() || company_is_open())
        return false;
    left_for_the_night = place;
    return true;
}

Result open_after_the_night()
{
    // The place is cleared before it is used, so the return is tried once, even if it fails.
    const auto place = std::exchange(left_for_the_night, std::nullopt);
    return !place || company_is_open() ? Result(0) : go_back_to(*place);
}

Result try2closecompany()
{
    // Windows may refuse to close, for instance over a card being typed in, so they are asked
    // before anything is taken down. do_closecompany alone doesn't ask them.
    if (stop_running_work() || MBExecSons(company_member, MBMessage::close) != 0)
        return -1;
    close_viewers();
    return do_closecompany();
}

// He may do so under another name: where passwords have just been switched on nobody had his own yet. What
// the windows were filled by stays as it is, also where the attempt breaks off half way.
static Result return_to_company(bool& has_gone_on)
{
    if (!get_user_and_or_passw(LoginMode::company))
        return database::code::cancelled;
    // Copies of what the windows were filled by, to compare with what is read below and to put
    // back if needed.
    const auto company = zrt_udp.company_record;
    const std::string archive = zrt_udp.archive_name;
    Result back;
    // The user, the company and the warehouse are set before the records are read. The first
    // failure ends the row and its result is kept.
    for (const auto& step : {+[] { return ZRTClientSetUserID(user_number()); },
             +[] { return ZRTClientSetCurrentAzienda(zrt_udp.company + 1); },
             +[] { return ZRTClientSetREF(zrt_udp.warehouse); }, +[] { return read_status(); },
             +[] { return read_company_records(); }})
        if (back = step(); !back.ok())
            break;
    const auto year_of = [](const auto& record) { return RecordView<TBUT::Stored>(record)[TBUT::UTIC]; };
    // The windows no longer fit if the archive has another name, the company's year differs, or
    // the previous year was chosen and has been closed since. If the year was 2023 before and 2024
    // is read now, this is true.
    has_gone_on = back.ok()
        && (zrt_udp.archive_name != archive || year_of(zrt_udp.company_record) != year_of(company)
            || (zrt_udp.previous_year && !previous_year_is_open()));
    if (!back.ok() || has_gone_on) {
        zrt_udp.archive_name = archive;
        zrt_udp.company_record = company;
    }
    // A session that has gone on counts as ended although each step succeeded, so the caller
    // doesn't work on with old windows.
    return has_gone_on ? Result(database::code::session_ended) : back;
}

// Nobody may be there to read that he has to log in: no session waits for that at the server's door.
Result go_on_after_restart(LogInAgain how)
{
    const bool may_ask = how == LogInAgain::asking;
    bool has_gone_on = false;  // to another year, or the archive is another one
    Result back = database::begin_anew([&] {
        // Without leave to ask, only an archive with passwords switched off is entered again. An
        // answer of 0 is refused in either case.
        const std::int32_t passwords = ZRTNeedsUserName();
        return passwords == 0 || (!may_ask && passwords != passwords_off)
            ? Result(database::code::login_refused)
            : return_to_company(has_gone_on);
    });
    // The first attempt may have been refused for the log-in: the person is told and gets one
    // more, which goes straight to the log-in without looking at the passwords.
    if (may_ask && back == database::code::login_refused) {
        GenericAlert(MGetString(text_id::RTNU), 1, id("fmbt"));
        back = database::begin_anew([&] { return return_to_company(has_gone_on); });
    }
    // This text explains the loss, so the result is noted as told.
    if (may_ask && has_gone_on) {
        GenericAlert(MGetString(text_id::RTAE), 1, id("fmbt"));
        note_loss_as_told(back);
    }
    // Only after a full return is what was kept from before the restart renewed: registry,
    // indexes, locks on open cards, menus and desk.
    if (back.ok()) {
        refresh_registry();  // the fields that he may change
        invalidate_all_indexes();
        lock_cards_again();
        adaptmenus2fase();
        show_company_on_desk();
    }
    return back;
}

void leave_closed_company()
{
    // The documents are disposed of without being asked whether they may close, unlike in
    // try2closecompany. The loop ends when no document is left on top.
    while (Window* document = TopDocument())
        WMDisposeWindow(document, nullptr);
    // Goes past do_closecompany, so no cards are exported and no copy is made on this way.
    if (company_is_open())
        unload_company();
    GenericAlert(MGetString(id("CLCO")), 1, id("fmbt"));
}

}
