/*
 * Builds the menu bar from stored menus, keeps its items enabled or grey, and carries out what is
 * picked. A picked code goes from Prog_MenuExec through find_command to execute, which settles
 * right and refusal before it calls the command's own function or opens an archive. The same
 * Command entries tell enable_commands what each item needs, so bar and action work from one list,
 * made once by commands(). The shared state is the phase and the depth of waiting dialogs.
 * MenuFase, ModalMenus and the idle call adapt_menus_to_front_window see to it that items are
 * judged anew when these or the front window change.
 */
#include "norvo/shell/menus.h"
#include "norvo/prints/viewer.h"

#include "database/client.h"
#include "database/network/watched.h"
#include "kt4/base/exception.h"
#include "kt4/files/trace_log.h"
#include "kt4/windows/input.h"
#include "kt4/windows/menus.h"
#include "norvo/cards/card.h"
#include "norvo/cards/card_window.h"
#include "norvo/cards/columns_window.h"
#include "norvo/cards/copy_list.h"
#include "norvo/cards/help.h"
#include "norvo/cards/opening.h"
#include "norvo/session/alerts.h"
#include "norvo/session/configuration.h"
#include "norvo/session/session.h"
#include "norvo/shell/areas.h"
#include "norvo/shell/backup.h"
#include "norvo/shell/clients_window.h"
#include "norvo/shell/company.h"
#include "norvo/shell/desk.h"
#include "norvo/shell/diagnosis.h"
#include "norvo/shell/help.h"
#include "norvo/shell/information.h"
#include "norvo/shell/login.h"
#include "norvo/shell/program.h"
#include "norvo/shell/record_files.h"
#include "norvo/shell/settings.h"
#include "norvo/shell/tool_window.h"
#include "norvo/shell/wizard.h"
#include "norvo/upkeep/error_log_print.h"
#include "norvo/upkeep/journal_print.h"

#include <algorithm>
#include <iterator>
#include <utility>

namespace norvo {

// Starts as none, so the first real phase given to MenuFase differs from it and gets its work
// done.
static MenuPhase phase = MenuPhase::none;
// How many ModalMenus live at once. Dialogs can nest, so a plain flag would wake the menus when
// the inner one ends.
static int modal_depth = 0;

// ---- The bar

// A firm that chose one module alone doesn't see the other's menus.
static bool is_wanted(Code menu)
{
    const std::int32_t mask = configured(configuration::menu_mask);
    // A mask with neither module bit counts as no choice and shows everything. With ledger alone
    // VEND, ORDI and MAGA go; with trade alone COMP goes; with both, all stay.
    if (!(mask & (module_bit::ledger | module_bit::trade)))
        return true;
    if (menu == id("COMP"))
        return mask & module_bit::ledger;
    return (menu != id("VEND") && menu != id("ORDI") && menu != id("MAGA")) || mask & module_bit::trade;
}

// Trade needs VAT rates and terms of payment too.
static std::int32_t tables_of(std::int32_t menu)
{
    forms::StoredMenu stored;
    // Zero stands both for a menu that can't be loaded and for one without a TABE item; the caller
    // then adds nothing.
    if (!forms::load(id("MENU"), menu, forms::read_menu, stored).ok())
        return 0;
    const auto tables = std::ranges::find(stored.items, id("TABE"), &forms::StoredMenu::Item::code);
    return tables == stored.items.end() ? 0 : tables->submenu;
}

static bool has_use(Code command);

void Prog_SetUpMenus()
{
    constexpr std::int32_t bar_number = 1;
    forms::StoredMenu bar;
    Result built = forms::load(id("MENU"), bar_number, forms::read_menu, bar);
    // The filter is handed over before DMNewMBar, so it is in place when the bar is made.
    DMShowItems(has_use);
    std::vector<std::int32_t> wanted;
    // Where COMP is left out, its TABE submenu takes its place in the bar, so the tables can still
    // be reached with trade alone. The other unwanted menus leave nothing behind.
    for (const forms::StoredMenu::Item& menu : bar.items)
        if (is_wanted(menu.code))
            wanted.push_back(menu.submenu);
        else if (const std::int32_t tables = tables_of(menu.submenu); menu.code == id("COMP") && tables)
            wanted.push_back(tables);
    if (built.ok())
        built = DMNewMBar(wanted);
    // Reports a failure of either step, the loading of the bar or its making, since the second is
    // tried only after the first went well.
    if (!built.ok())
        Kt2Err(built, id("MENU"), {}, 0);
    DMDisplayMenuBar();
}

// A new bar knows nothing of the phase. Setting it to none while handing the old value to MenuFase
// makes the two differ; otherwise MenuFase would return at once and leave the new items unjudged.
// Before the first phase both are none and nothing more happens.
void rebuild_menubar()
{
    Prog_SetUpMenus();
    MenuFase(std::exchange(phase, MenuPhase::none));
}

// The answer is that of the storing alone, which comes last: when it fails, this session already
// works with the new configuration.
Result follow_configuration()
{
    rebuild_menubar();
    use_fixed_font();
    hand_over_configuration();
    return keep_configuration();
}

void choose_modules(std::int32_t mask)
{
    // Must come before follow_configuration, because is_wanted reads the mask while the bar is
    // rebuilt.
    configure(configuration::menu_mask, mask);
    ignore(follow_configuration(), "the next start shows all menus");
}

// ---- What each command does. Archives stand in their definitions, panels in their areas.

namespace {

void send_to_front(WProcMessage message)
{
    if (Window* window = platform::front_window())
        WProcCall(window, message, 0, 0);
}

void open_company()
{
    ignore(do_opencompany(), "the user was told");
}

void close_company()
{
    ignore(try2closecompany(), "a window that stays open says why");
}

void close_company_windows()
{
    close_viewers();
    close_tool_windows();
    MBExecSons(company_member, MBMessage::close);
}

// Who may do what is the administrator's alone.
void open_users()
{
    // Looked up before the password question, so nobody is asked when there is nothing to open.
    const archinfo* users = getnamedarchinfo(id("TBPU"));
    if (users && get_user_and_or_passw(LoginMode::administrator))
        open_and_stack_arch(*users);
}

void print_journal()
{
    if (get_user_and_or_passw(LoginMode::administrator))
        open_panel(std::make_unique<JournalPrint>());
}

void print_errors()
{
    if (get_user_and_or_passw(LoginMode::administrator))
        print_ierr();
}

void end_at_once()
{
    if (agreed(MGetString(id("SDWN")), "&Interrompi"))
        Kt2FatalExit(-1, static_cast<std::int32_t>(id("SDWN")));
}

archinfo* list_in_front()
{
    const Window* front = TopDocument();
    // Without the test of front, an archive whose list is closed would match when no document is
    // open, as both pointers would be null.
    for (const auto& archive : zrt_udp.registry)
        if (front && MBMemberPtr(archive->definition->list_member)->window == front)
            return archive.get();
    return nullptr;
}

void choose_columns_of_list()
{
    archinfo* archive = list_in_front();
    // Asks the right of the card member, not of the list, and stores the columns only if
    // choose_columns answers true.
    if (archive && permitted_on_member(archive->definition->card_member, right::open)
        && choose_columns(*archive))
        keep_columns();
}

void edit_template()
{
    const archinfo* archive = list_in_front();
    if (!archive || !permitted_on_member(archive->definition->card_member, right::create))
        return;
    // The form is opened first, so that the card member has its window when it is told to show the
    // template.
    open_form(*archive);
    MBExec(archive->definition->card_member, MBMessage::show_template);
}

CardWindow* card_in_front()
{
    // The same null test as in list_in_front: a closed card must not pass for the front one.
    for (const auto& archive : zrt_udp.registry)
        if (TopDocument() && MBMemberPtr(archive->definition->card_member)->window == TopDocument())
            return open_card_window(*archive);
    return nullptr;
}

// Keeps TMPL grey unless the card in front is a new one. It is also one of the things
// adapt_menus_to_front_window watches, since a card can change its state while the same window
// stays in front.
bool new_card_is_in_front()
{
    const CardWindow* const window = card_in_front();
    return window && window->card.state() == CardState::adding;
}

void copy_list()
{
    if (const archinfo* archive = list_in_front())
        open_copy_list(*archive);
}

// The plain entries give code, function and need, in this order. A has_sense comes on top of the
// need, both must hold: QXKP wants an open company and a program that holds the archive.
// Needs::right also makes execute ask for the right to create.
constexpr Command own_commands[] = {
    {id("APRI"), open_company, Needs::nothing},
    {id("CHIU"), close_company, Needs::company},
    {id("QUIT"), Prog_QuitApplication, Needs::nothing},
    {id("INFO"), open_information, Needs::nothing},
    {id("COME"), [] { open_onlinehelp(Help::how_to); }, Needs::nothing},
    {id("COSA"), [] { open_onlinehelp(Help::this_window); }, Needs::nothing},
    {id("HTTP"), [] { open_onlinehelp(Help::web_site); }, Needs::nothing},
    {id("MAIL"), [] { open_onlinehelp(Help::support); }, Needs::nothing},
    {.code = id("CRAR"),
        .run = open_wizard,
        .needs = Needs::nothing,
        .has_sense = [] { return holds_the_archive() || works_in_office(); }},
    {id("CHTU"), close_company_windows, Needs::window},
    {id("DESK"), open_desk, Needs::company},
    {.code = id("CAMB"), .run = cambiaesercizio, .needs = Needs::company, .has_sense = previous_year_is_open},
    {.code = id("QXKP"), .run = do_backup, .needs = Needs::company, .has_sense = holds_the_archive},
    {.code = id("EXPA"), .run = expand_sqzed, .needs = Needs::nothing, .has_sense = holds_the_archive},
    {.code = id("MPSR"), .run = explode_and_implode, .needs = Needs::nothing, .has_sense = holds_the_archive},
    {id("PDPD"), [] { open_clients(); }, Needs::company},
    {id("PDER"), open_error, Needs::right},
    {id("BUGS"), open_memory_window, Needs::right},
    {id("DBST"), dump_dbstatus, Needs::right},
    {id("TRAC"), dump_trace, Needs::nothing},
    {id("SDWN"), end_at_once, Needs::right},
    {id("CHPW"), change_password, Needs::right},
    {id("SWPU"), switch_tbpu_mode, Needs::right},
    {id("JOUR"), print_journal, Needs::right},
    {id("PRIE"), print_errors, Needs::right},
    {id("PRIV"), open_users, Needs::right},
    {id("FIEL"), choose_columns_of_list, Needs::list},
    {id("ITMP"), edit_template, Needs::list},
    {.code = id("TMPL"),
        .run = [] { card_in_front()->fill_from_template(); },
        .needs = Needs::window,
        .has_sense = new_card_is_in_front},
    {id("CPLS"), copy_list, Needs::list},
    {id("UNDO"), [] { send_to_front(WProcMessage::undo); }, Needs::nothing},
    {id("CUT_"), [] { send_to_front(WProcMessage::cut); }, Needs::nothing},
    {id("COPY"), [] { send_to_front(WProcMessage::copy); }, Needs::nothing},
    {id("PAST"), [] { send_to_front(WProcMessage::paste); }, Needs::nothing},
    {id("CANC"), [] { send_to_front(WProcMessage::clear); }, Needs::nothing},
    {id("DUPL"), [] { send_to_front(WProcMessage::duplicate); }, Needs::window},
};

// Put together at the first call and unchanged afterwards, so the pointers that find_command gives
// out stay good. The search takes the first match: an entry of the areas goes before one from here
// with the same code.
const std::vector<Command>& commands()
{
    static const std::vector<Command> all = [] {
        std::vector<Command> found = commands_of_areas();
        found.insert(found.end(), std::begin(own_commands), std::end(own_commands));
        // An archive gets an entry of its own only if its menu code isn't there yet, so a command
        // with a function wins over plain opening. The entry has no function, which leads execute
        // on to open_archive.
        for (const ArchiveDef& archive : archive_definitions())
            if (archive.menu && std::ranges::find(found, archive.menu, &Command::code) == found.end())
                found.push_back({.code = archive.menu, .needs = Needs::company});
        return found;
    }();
    return all;
}

const Command* find_command(Code code)
{
    const auto found = std::ranges::find(commands(), code, &Command::code);
    return found == commands().end() ? nullptr : &*found;
}

const ArchiveDef* archive_of(Code command)
{
    const auto definitions = archive_definitions();
    const auto definition = std::ranges::find(definitions, command, &ArchiveDef::menu);
    return definition == definitions.end() ? nullptr : &*definition;
}

// To who works here
bool is_permitted(Code command)
{
    // An archive's command needs two rights, one for the menu code and one for the archive's own
    // code. Other commands need the first alone.
    const ArchiveDef* archive = archive_of(command);
    return get_permission(command, right::any) != 0
        && (!archive || get_permission(archive->code, right::any) != 0);
}

// An archive asks for its own right.
bool open_archive(Code command)
{
    const ArchiveDef* definition = archive_of(command);
    if (!definition)
        return false;
    // Without an open company nothing opens, yet the answer is true: false means that the code
    // belongs to no archive, and makes execute say that the function isn't available.
    if (const archinfo* archive = company_is_open() ? getnamedarchinfo(definition->code) : nullptr)
        open_and_stack_arch(*archive);
    return true;
}

void not_yet_ready()
{
    GenericAlert("Funzione non disponibile in questa versione.", 1, id("cont"));
}

// What it says in a message alone has its help too. A window that it opens says its own.
void run(const Command& command)
{
    const Window* const before = TopDocument();
    const Code behind = checosa_help_id;
    if (command.needs == Needs::right)
        checosa_help_id = command.code;
    command.run();
    // If another window is in front now, or the id was changed during the run, the help belongs to
    // something else and must not be put back.
    if (TopDocument() == before && checosa_help_id == command.code)
        checosa_help_id = behind;
}

void execute(const Command& command)
{
    // The bar is greyed by right::any, but here right::create is asked, so an enabled item can
    // still stop at this line.
    if (command.needs == Needs::right && !permitted_from_id(command.code, right::create))
        return;
    // Zero lets the command go on; any other number is shown as an alert and the command doesn't
    // run.
    if (const std::int32_t refusal = command.refusal ? database::watched(command.refusal) : 0)
        formalert(refusal);
    else if (command.run)
        run(command);
    else if (!open_archive(command.code))
        not_yet_ready();
}

}

std::int32_t Prog_MenuExec(const MenuChoice& choice)
{
    Kt4MemLog(trace::commands, choice.item);
    const Command* const found = find_command(choice.item);
    // An unknown code gets an entry that holds just the code, so execute needs no case for null
    // and can still answer the person.
    execute(found ? *found : Command {choice.item});
    return 0;
}

static bool has_use(Code command)
{
    const Command* const found = find_command(command);
    // Unknown codes and commands without a test count as useful, so only a test that says no
    // speaks against an item.
    return !found || !found->has_use || found->has_use();
}

// ---- Phases

void set_tbpu_mode_menu()
{
    DMSetItemString(id("SWPU"), MGetString(ZRTNeedsUserName() == passwords_off ? id("ATPU") : id("DIPU")));
}

static bool has_what_it_needs(const Command& command)
{
    const bool open = phase == MenuPhase::company;
    // Rights are looked at only while a company is open. Before that, commands that need nothing,
    // such as APRI, are enabled for everyone and the rest stay grey.
    if (open && !is_permitted(command.code))
        return false;
    switch (command.needs) {
    case Needs::nothing:
        return true;
    case Needs::company:
    case Needs::right:
        // Needs::right asks no more than an open company here, because the right itself was tested
        // above.
        return open;
    case Needs::window:
        return open && TopDocument();
    case Needs::list:
        return open && list_in_front();
    }
    return false;
}

static bool dialog_waits()
{
    return modal_depth || input_is_kept() || question_waits();
}

static void enable_commands()
{
    const bool waits = dialog_waits();
    DMEnableItems([waits](Code item) -> std::optional<bool> {
        const Command* const command = find_command(item);
        if (!command)
            return {};
        const bool has_sense = has_what_it_needs(*command) && (!command->has_sense || command->has_sense());
        return has_sense && (!waits || windows::stays_in_dialogs(item));
    });
}

void adapt_menus_to_front_window()
{
    // What the items were last judged by. Idle comes often, so they are judged again only when one
    // of the four has changed. A has_sense that hangs on anything else isn't noticed here and
    // needs a call of adaptmenus2fase.
    static std::tuple<Window*, archinfo*, bool, bool> known;
    const std::tuple front {TopDocument(), list_in_front(), dialog_waits(), new_card_is_in_front()};
    if (std::exchange(known, front) != front)
        enable_commands();
}

void adaptmenus2fase()
{
    if (phase == MenuPhase::company) {
        set_tbpu_mode_menu();
        for (const Command& command : commands())
            if (command.title)
                DMSetItemString(command.code, command.title());
    }
    enable_commands();
}

void MenuFase(MenuPhase next)
{
    if (next == phase)
        return;
    // Set before the items are judged, as has_what_it_needs reads it.
    phase = next;
    adaptmenus2fase();
    show_company_on_desk();
}

ModalMenus::ModalMenus()
{
    // With two nested dialogs the depth goes 0, 1, 2, 1, 0, and the items are judged only at the
    // first step and the last. The count changes before the call, because dialog_waits reads it.
    if (modal_depth++ == 0)
        enable_commands();
}

ModalMenus::~ModalMenus()
{
    if (--modal_depth == 0)
        enable_commands();
}

}
