/*
 * Leads the program from start to end. Prog_Manager gets each message: initialise loads the files
 * and connects the parts, open_program chooses the company to open, idle gives each standing job a
 * turn, and closing asks first, then saves and shuts down. A fatal error takes a shorter way out
 * that asks nothing; both ways meet in end_work. Also kept here are the start options, the choice
 * between office client and server, and the table by which stored members and windows find their
 * procedures.
 */
#include "norvo/shell/program.h"

#include "database/client.h"
#include "kt4/base/task.h"
#include "kt4/base/text.h"
#include "kt4/files/store_in_memory.h"
#include "kt4/files/trace_log.h"
#include "kt4/forms/definitions.h"
#include "kt4/platform/session_end.h"
#include "kt4/volumes/container.h"
#include "kt4/windows/message_box.h"
#include "norvo/cards/card.h"
#include "norvo/cards/copy_list.h"
#include "norvo/cards/form_services.h"
#include "norvo/cards/procedures.h"
#include "norvo/exchange/schedule.h"
#include "norvo/prints/panel_window.h"
#include "norvo/prints/progress.h"
#include "norvo/session/connection.h"
#include "norvo/session/paths.h"
#include "norvo/session/preferences.h"
#include "norvo/session/program_options.h"
#include "norvo/session/session.h"
#include "norvo/session/waiting_menus.h"
#include "norvo/shell/areas.h"
#include "norvo/shell/backup.h"
#include "norvo/shell/company.h"
#include "norvo/shell/database_side.h"
#include "norvo/shell/desk.h"
#include "norvo/shell/login.h"
#include "norvo/shell/menus.h"
#include "norvo/shell/places.h"
#include "norvo/shell/second_start.h"
#include "norvo/shell/serving.h"
#include "norvo/shell/settings.h"
#include "norvo/shell/wizard.h"
#include "norvo/tables/users.h"
#include "norvo/upkeep/night/night_export.h"
#include "norvo/upkeep/record_window.h"

namespace norvo {

// Its mode and process_mode are changed together, here and in work_in_office, so that they agree.
static StartOptions options;
// The forms are given its address in initialise, so it has to live as long as the program.
static SRResFile resources;

void set_start_options(StartOptions given)
{
    options = std::move(given);
    process_mode = options.mode;
}

const StartOptions& start_options()
{
    return options;
}

static bool in_office = false;

bool works_in_office()
{
    return in_office;
}

void work_in_office(bool office)
{
    // Only a real change touches the mode. As in_office starts false, a first call with false
    // leaves the mode that the start options gave.
    if (std::exchange(in_office, office) != office)
        options.mode = process_mode = office ? ProcessMode::client : ProcessMode::server;
}

void choose_office(bool office)
{
    work_in_office(office);
    // The empty text stands for no: open_program takes any other text as working in the office.
    put_ctring_from_prefs(kept_text::office, office ? "1" : "");
}

// ---- The procedures that stored members and windows name by their place

static std::int32_t DnorBaseMBProc(int member, MBMessage message, std::intptr_t parameter, std::intptr_t data)
{
    // The answer goes back to whoever sent the message, so a company that won't close can be
    // noticed there.
    if (message == MBMessage::close)
        return try2closecompany();
    return MBDefaultClassProc(member, message, parameter, data);
}

// An MBProc has no parameter for the procedure to wrap, so the template builds it in: each one
// makes a function of its own.
template <MBProc procedure>
static std::int32_t PlacedMBProc(int member, MBMessage message, std::intptr_t parameter, std::intptr_t data)
{
    return keep_place(procedure, member, message, parameter, data);
}

static constexpr MBProc list_proc = PlacedMBProc<MBDefaultClassProc>;
static constexpr MBProc card_proc = PlacedMBProc<DnorFormWMBProc>;
// The position is what counts: 0 is the base, 9 the card, the others up to 15 are lists. Moving an
// entry would give stored members another procedure.
static constexpr MBProc member_procedures[]
    = {DnorBaseMBProc, list_proc, list_proc, list_proc, list_proc, list_proc, list_proc, list_proc, list_proc,
        card_proc, list_proc, list_proc, list_proc, list_proc, list_proc, list_proc};

namespace {

// Together with the sixteen members this covers the places 16 to 74; an entry in window_procedures
// must lie between them.
constexpr int window_procedure_count = 59;

struct WindowProcedure {
    int place;  // counted on from the members' sixteen
    WMExecProc procedure;
};

constexpr WindowProcedure window_procedures[] = {
    {16, PanelWProc},
    {17, IndexWProc},
    {18, TabixWProc},
    {19, RecordWProc},
    {39, FindWProc},
    {41, VisXXWProc},
    {44, HtabWProc},
    {45, HdbxWProc},
    {51, CopyWProc},
    {62, xxWizardWProc},
};

}

const ProcedureTable& Kt2_ProcTable()
{
    static const auto windows = [] {
        std::array<WMExecProc, window_procedure_count> table {};
        // Place 16 goes to index 0 and place 62 to index 46. Places that aren't listed stay null.
        for (const WindowProcedure& entry : window_procedures)
            table[entry.place - std::size(member_procedures)] = entry.procedure;
        return table;
    }();
    static const ProcedureTable table {member_procedures, windows};
    return table;
}

// ---- Start

// Windows and texts lie in the program's files: without them there is only the plain message box.
static std::int32_t cannot_start(Result code, const std::string& file)
{
    // Anything but a file that isn't there is called damaged. The 0 at the end is handed on by
    // initialise as its own answer.
    const std::string why = code == file_error::not_found ? "manca" : "è danneggiato";
    message_box::show(message_box::beeps | message_box::stop,
        "Norvo non può partire: " + why + " il file " + file
            + ".\n\nInstalla di nuovo il programma. I tuoi archivi restano dove sono.");
    return 0;
}

// Answers 1 when the program can go on and 0 when it can't. The order matters: the resources come
// first, as what follows draws on them, and the hooks are set before the members are loaded and
// run.
static std::int32_t initialise()
{
    if (const Result opened = open_own_store(resources, resource_file("norvo.res")); opened < 0)
        return cannot_start(opened, "norvo.res");
    forms::install_resources(&resources);
    if (const Result opened = LoadProgDict(); opened == file_error::not_found)
        return 0;  // the user was asked for it
    else if (opened < 0)
        return cannot_start(opened, "NorvoDic.vdic");
    install_alerts();
    constexpr int traced_bytes = 1 << 16;
    ignore(Kt4MemLogInit(traced_bytes, trace::lines), "it only helps who looks for an error");
    Kt4MemLogSetMask(trace::all);
    ignore(XJStart(), "it can't fail");
    POMInstall();
    install_form_services();
    install_areas();
    install_password_question(get_new_passw);
    install_return_to_server(return_to_server);
    platform::install_session_guard(a_card_is_typed_in);
    install_menus_behind(adapt_menus_to_front_window);
    // The procedures must be known before the members are loaded, because these name them by
    // place.
    if (const Result ready = MBInit(Kt2_ProcTable()); ready < 0)
        return cannot_start(ready, "norvo.res");
    if (const Result loaded = MBLoadMembers(1); loaded < 0)
        return cannot_start(loaded, "norvo.res");
    MBExec(program_member, MBMessage::init);
    restore_settings();
    Prog_SetUpMenus();
    // Set after the first bar is built; from here on a changed configuration rebuilds it.
    apply_configuration = follow_configuration;
    watch_for_night({close_for_the_night, last_archive, work_in_archive, open_after_the_night});
    return 1;
}

static bool has_opened = false;  // before that the settings may not be known

// The wizard leads a newcomer; everyone else goes on where he was.
static void open_program()
{
    has_opened = true;
    // The kept choice counts only for a start as server without a named archive; otherwise the
    // start options decide.
    if (options.mode == ProcessMode::server && options.archive.empty())
        work_in_office(!get_ctring_from_prefs(kept_text::office).empty());
    MenuFase(MenuPhase::no_company);
    // A failure is reported but doesn't end the start.
    if (const Result started = ZRTClientInit(veltozrtcallback); started < 0)
        Kt2Err(started, id("CLST"), {}, 1);
    hand_over_configuration();
    // A named archive goes first, and a program that doesn't hold the archive tries to open a
    // company even without a name. Then comes the wizard, then the last archive. If none applies,
    // the program stays without a company.
    if (!options.archive.empty() || !holds_the_archive())
        ignore(do_opencompany(options.archive), "the user was told");
    else if (wizard_is_due())
        open_wizard();
    else if (const std::string last = get_ctring_from_prefs(kept_text::last_archive); !last.empty())
        ignore(do_opencompany(last), "the user was told, or changed his mind");
}

// ---- End

static void end_work()
{
    end_listening();
    ZRTClientEnd();
    ignore(XJEnd(), "it can't fail");
    ignore(BTEnd(), "it can't fail");
    ignore(SRCloseResFile(veltosrb), "it was only read");
}

static std::int32_t velto_bef_close()
{
    // Either one can keep the program open, and the answer 0 says so. If stop_running_work does,
    // the members aren't asked to close.
    if (stop_running_work() || MBExec(program_member, MBMessage::close) != 0)
        return 0;
    // Comes after the members have closed, since a window's place is noted as it closes.
    save_settings();
    end_work();
    return 1;
}

// Nothing is asked and no card saved any more: what led here may have left it half done.
void end_after_fatal_error()
{
    platform::beep();
    stop_service();
    // Reads the edges of the windows, so it must run before they are disposed of.
    remember_open_windows();
    for (Window* left : platform::windows())  // they need the desk
        WMDisposeWindow(left, nullptr);
    if (has_opened)
        ignore(change_preferences(save_preferred_window_rects), "only comforts are lost");
    end_work();
}

std::int32_t Prog_Manager(ProgramMessage message, std::intptr_t data)
{
    switch (message) {
    case ProgramMessage::initialise:
        return initialise();
    case ProgramMessage::open:
        open_program();
        return 1;
    case ProgramMessage::close:
        return velto_bef_close();
    case ProgramMessage::menu:
        // The menu's own answer is dropped; the message counts as handled.
        return Prog_MenuExec(*reinterpret_cast<const MenuChoice*>(data)), 1;
    case ProgramMessage::idle:
        card_idle();
        take_handed_archives();
        serve_database();
        follow_schedule();
        look_after_backups();
        go_on_in_new_year();
        follow_company_on_desk();
        // Last in the round, so the items follow whatever the jobs before it opened or closed.
        adapt_menus_to_front_window();
        return 1;
    case ProgramMessage::open_file:
        // An empty name, or an archive that is already open here, is passed over without a word.
        if (const auto& archive = *reinterpret_cast<const std::string*>(data);
            !archive.empty() && !is_open_here(archive))
            ignore(do_opencompany(archive), "the user was told");
        return 1;
    default:
        return 1;
    }
}

}
