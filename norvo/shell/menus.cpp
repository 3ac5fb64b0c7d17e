#include "norvo/shell/menus.h"

#include "database/client.h"
#include "norvo/cards/card.h"
#include "norvo/cards/columns_window.h"
#include "norvo/cards/copy_list.h"
#include "norvo/session/session.h"
#include "norvo/shell/backup.h"
#include "norvo/shell/company.h"
#include "norvo/shell/desk.h"
#include "norvo/shell/help.h"
#include "norvo/shell/information.h"
#include "norvo/shell/login.h"
#include "norvo/shell/program.h"
#include "norvo/shell/settings.h"
#include "norvo/shell/wizard.h"

#include <algorithm>
#include <iterator>
#include <utility>

namespace norvo {

static constexpr std::int32_t bar[] = {1000, 1040, 1070, 1100, 1400, 1500, 1600, 1700};

static MenuPhase phase = MenuPhase::none;
static int modal_depth = 0;

void Prog_SetUpMenus()
{
    std::vector<std::int32_t> present;  // a menu without commands isn't made
    std::ranges::copy_if(bar, std::back_inserter(present),
        [](std::int32_t menu) { return !forms::resource(id("MENU"), menu).empty(); });
    if (const Result built = DMNewMBar(present); built < 0)
        Kt2Err(built, id("MENU"), {}, 0);
    DMDisplayMenuBar();
}

// ---- What each command does. Archives and tables stand in their definitions; a new one needs no line here.

namespace {

enum class Needs {
    nothing,
    company,
    right,   // of the user over something of the company's
    window,  // in front
    list     // of an archive, in front
};

struct Command {
    Code code;
    Needs needs;
    void (*run)();
};

void send_to_front(WProcMessage message)
{
    if (Window* window = platform::front_window())
        WProcCall(window, message, 0, 0);
}

void open_or_close_company()
{
    if (company_is_open())
        ignore(try2closecompany(), "a window that stays open says why");
    else
        ignore(do_opencompany(), "the user was told");
}

void close_company_windows()
{
    MBExecSons(company_member, MBMessage::close);
}

// Who may do what is the administrator's alone.
void open_users()
{
    const archinfo* users = getnamedarchinfo(id("TBPU"));
    if (users && get_user_and_or_passw(LoginMode::administrator))
        open_and_stack_arch(*users);
}

archinfo* list_in_front()
{
    const Window* front = TopDocument();
    for (const auto& archive : zrt_udp.registry)
        if (front && MBMemberPtr(archive->definition->list_member)->window == front)
            return archive.get();
    return nullptr;
}

void choose_columns_of_list()
{
    archinfo* archive = list_in_front();
    if (archive && choose_columns(*archive))
        keep_columns();
}

void copy_list()
{
    if (const archinfo* archive = list_in_front())
        open_copy_list(*archive);
}

constexpr Command commands[] = {
    {id("APRI"), Needs::nothing, open_or_close_company},
    {id("QUIT"), Needs::nothing, Prog_QuitApplication},
    {id("INFO"), Needs::nothing, open_information},
    {id("COME"), Needs::nothing, [] { open_onlinehelp(Help::how_to); }},
    {id("COSA"), Needs::nothing, [] { open_onlinehelp(Help::this_window); }},
    {id("CRAR"), Needs::nothing, open_wizard},
    {id("CHTU"), Needs::window, close_company_windows},
    {id("DESK"), Needs::company, open_desk},
    {id("CAMB"), Needs::company, cambiaesercizio},
    {id("QXKP"), Needs::company, do_backup},
    {id("CHPW"), Needs::right, change_password},
    {id("SWPU"), Needs::right, switch_tbpu_mode},
    {id("PRIV"), Needs::right, open_users},
    {id("FIEL"), Needs::list, choose_columns_of_list},
    {id("CPLS"), Needs::list, copy_list},
    {id("UNDO"), Needs::nothing, [] { send_to_front(WProcMessage::undo); }},
    {id("CUT_"), Needs::nothing, [] { send_to_front(WProcMessage::cut); }},
    {id("COPY"), Needs::nothing, [] { send_to_front(WProcMessage::copy); }},
    {id("PAST"), Needs::nothing, [] { send_to_front(WProcMessage::paste); }},
    {id("CANC"), Needs::nothing, [] { send_to_front(WProcMessage::clear); }},
    {id("DUPL"), Needs::window, [] { send_to_front(WProcMessage::duplicate); }},
};

}

std::int32_t Prog_MenuExec(const MenuChoice& choice)
{
    if (const auto* command = std::ranges::find(commands, choice.item, &Command::code);
        command != std::end(commands)) {
        if (command->needs != Needs::right || permitted_from_id(command->code, right::create))
            command->run();
        return 0;
    }
    const auto definitions = archive_definitions();
    const auto definition = std::ranges::find(definitions, choice.item, &ArchiveDef::menu);
    if (definition == definitions.end())
        GenericAlert("Funzione non disponibile in questa versione.", 1, id("cont"));
    else if (const archinfo* archive = company_is_open() ? getnamedarchinfo(definition->code) : nullptr)
        open_and_stack_arch(*archive);
    return 0;
}

// ---- Phases

void set_tbpu_mode_menu()
{
    DMSetItemString(id("SWPU"), MGetString(ZRTNeedsUserName() == passwords_off ? id("ATPU") : id("DIPU")));
}

// Editing works in dialogs too; everything else waits for their answer.
static bool stays_in_dialogs(Code command)
{
    constexpr Code edits[] = {id("UNDO"), id("CUT_"), id("COPY"), id("PAST"), id("CANC")};
    return std::ranges::find(edits, command) != std::end(edits);
}

static bool has_sense(const Command& command)
{
    const bool open = phase == MenuPhase::company;
    switch (command.needs) {
    case Needs::nothing:
        return true;
    case Needs::company:
    case Needs::right:
        return open && (command.code != id("CAMB") || previous_year_is_open());
    case Needs::window:
        return open && TopDocument();
    case Needs::list:
        return open && list_in_front();
    }
    return false;
}

static void enable_commands()
{
    const bool open = phase == MenuPhase::company;
    for (const Command& command : commands) {
        DMItemEnable(has_sense(command) && (!modal_depth || stays_in_dialogs(command.code)), {command.code});
    }
    for (const ArchiveDef& archive : archive_definitions()) {
        if (archive.menu)
            DMItemEnable(open && !modal_depth, {archive.menu});
    }
}

void adapt_menus_to_front_window()
{
    static std::pair<Window*, archinfo*> known;
    const std::pair front {TopDocument(), list_in_front()};
    if (std::exchange(known, front) != front)
        enable_commands();
}

void adaptmenus2fase()
{
    const bool open = phase == MenuPhase::company;
    DMSetItemString(id("APRI"), MGetString(open ? id("CHIU") : id("APRI")));
    if (open)
        set_tbpu_mode_menu();
    enable_commands();
}

void MenuFase(MenuPhase next)
{
    if (next == phase)
        return;
    phase = next;
    adaptmenus2fase();
    show_company_on_desk();
}

ModalMenus::ModalMenus()
{
    if (modal_depth++ == 0)
        enable_commands();
}

ModalMenus::~ModalMenus()
{
    if (--modal_depth == 0)
        enable_commands();
}

}
