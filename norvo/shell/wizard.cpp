/*
 * Leads through eight panels of questions, keeps the answers in a file and makes a new company's
 * archive from them, or opens one on a colleague's machine. The window's handler works on one
 * shared Wizard: forms are checked on the panel that shows, radio buttons are stored as they are
 * pressed, and show_panel gathers the forms before it builds the summary. Confirming runs
 * do_wizard_actions, which fills a draft made from a template, copies it to its final place and
 * opens it. The first byte of the answers tells whether the wizard opens by itself next time.
 */
#include "norvo/shell/wizard.h"

#include "common/errors-sales.h"
#include "common/errors.h"
#include "common/year-books.h"
#include "database/client.h"
#include "database/damaged_copy.h"
#include "kt4/base/date.h"
#include "kt4/base/text.h"
#include "kt4/files/replace.h"
#include "kt4/windows/member_calls.h"
#include "kt4/windows/object_calls.h"
#include "norvo/cards/card.h"
#include "norvo/exchange/cards/known_cards.h"
#include "norvo/prints/selection.h"
#include "norvo/session/alerts.h"
#include "norvo/session/configuration.h"
#include "norvo/session/field_text.h"
#include "norvo/session/paths.h"
#include "norvo/session/session.h"
#include "norvo/shell/company.h"
#include "norvo/shell/menus.h"
#include "norvo/shell/program.h"
#include "norvo/upkeep/year_change.h"
#include "records/SYST.h"
#include "records/TBUT.h"

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <ranges>

namespace norvo {

namespace fs = std::filesystem;

static constexpr int wizard_member = 213;
static constexpr int wizard_window = 9000;
static constexpr int panel_commands = 9001;
static constexpr int panels = 8;
static constexpr const char* usual_name = "DATI-NORVO";
static constexpr Code buttons = id("buts");

// The kept answers, as they lie in the file and in the panels' forms.
namespace answer {

struct Stored;
using Text = TypedField<Stored, std::string>;
using Number = TypedField<Stored, std::int32_t>;
using Day = TypedField<Stored, holds::Date>;

static constexpr Text marker {{0, 0, 1}};  // blank: the wizard opens by itself
static constexpr Number panel {{0, 2, 4}};
static constexpr Text archive {{0, 6, 32}};
static constexpr Number modules {{0, 38, 4}};
static constexpr Number kind {{0, 42, 4}};
static constexpr Number currency {{0, 342, 4}};
static constexpr Day year_start {{0, 346, 2}};
static constexpr Day year_end {{0, 348, 2}};
static constexpr Number vat_period {{0, 350, 2}};
static constexpr Number vat_year {{0, 352, 2}};

// What the forms hold in one piece, and where the company's fields lie in theirs.
static constexpr Field company {0, 46, 296};
// Positions count from the start of the whole record. Inside the form's own bytes the company's
// offset of 46 is taken off, so the tax code at 326 lies at 280 there.
static constexpr Text company_name {{0, company.offset, TBUT::UTDE.length}};
static constexpr Text vat_number {{0, 314, TBUT::UTpi.length}};
static constexpr Text tax_code {{0, 326, TBUT::UTcf.length}};
// Each pair gives a place in the answers and the field of the company's record that it fills. The
// length comes from the record's field, so the two layouts have to agree.
static constexpr std::pair<std::uint16_t, Field> company_fields[] = {{46, TBUT::UTDE}, {86, TBUT::UTin},
    {126, TBUT::UTlo}, {166, TBUT::UTcp}, {172, TBUT::UTpr}, {174, TBUT::UTte}, {204, TBUT::UTfx},
    {234, TBUT::UTem}, {274, TBUT::UTwb}, {314, TBUT::UTpi}, {326, TBUT::UTcf}};
// The two dates lie side by side, at 346 to 349, so one copy moves both; the VAT fields follow at
// 350 to 353 in the same way.
static constexpr Field year {0, year_start.offset, year_start.length + year_end.length};
static constexpr Field vat {0, vat_period.offset, vat_period.length + vat_year.length};

static constexpr int preset = 1;   // of the kind
static constexpr int euro = 1;     // of the currency
static constexpr int monthly = 1;  // of the VAT period

}

static RecordRef<answer::Stored> fields_of(WizardAnswers& answers)
{
    return RecordRef<answer::Stored>(answers.record);
}

static RecordView<answer::Stored> fields_of(const WizardAnswers& answers)
{
    return RecordView<answer::Stored>(answers.record);
}

namespace {

// A form of the wizard and the answers that it holds.
struct Panel {
    Code form;
    Field answers;
};

// The order is not that of the panels: FM02 belongs to panel 5 and FM05 to panel 2. Answers given
// by radio buttons are in choices instead.
constexpr Panel forms_of_panels[] = {{id("FM02"), answer::archive}, {id("FM05"), answer::company},
    {id("FM06"), answer::year}, {id("FM07"), answer::vat}};

// What takes the keyboard when a panel shows, and in which field.
struct Start {
    Code object;
    int field;
};

// Indexed by the panel less one, so it needs as many entries as there are panels.
constexpr Start starts[] = {{id("buts"), 0}, {id("FM05"), 1}, {id("MODU"), 0}, {id("TIPO"), 0},
    {id("FM02"), 1}, {id("FM06"), 1}, {id("FM07"), 1}, {id("buts"), 0}};

constexpr Code place_object = id("DOVE");
constexpr int second_place = 2;
constexpr int company_panel = 2;
constexpr int archive_panel = 5;
constexpr int year_panel = 6;

// Radio buttons, and the answer that they stand for: the n-th chosen button is n.
struct Choice {
    Code object;
    answer::Number answers;
};

constexpr Choice choices[]
    = {{id("MODU"), answer::modules}, {id("TIPO"), answer::kind}, {id("VALU"), answer::currency}};

}

// ---- Keeping the answers

static void propose_this_year(WizardAnswers& answers)
{
    const int year = static_cast<int>(platform::today().year());
    fields_of(answers)
        .set(answer::year_start, day_number(year, 1, 1))
        .set(answer::year_end, day_number(year, 12, 31))
        .set(answer::vat_year, year);
}

WizardAnswers::WizardAnswers()
{
    // Blanks make the texts empty, and the blank marker leaves the wizard due.
    record.fill(std::byte {' '});
    propose_this_year(*this);
    fields_of(*this)
        .set(answer::panel, 1)
        .set(answer::archive, usual_name)
        .set(answer::modules, module_bit::ledger | module_bit::trade)
        .set(answer::kind, answer::preset)
        .set(answer::currency, answer::euro)
        .set(answer::vat_period, answer::monthly);
}

static std::string answers_file()
{
    return fs::path(settings_folder()) / "wzrd.sys";
}

static bool read_answers(WizardAnswers& answers)
{
    std::ifstream file(answers_file(), std::ios::binary);
    WizardAnswers read;
    // The file has to be exactly one record long: a short read or a byte too many is refused, and
    // the caller's answers stay as they were.
    if (!file.read(reinterpret_cast<char*>(read.record.data()), read.record.size()) || file.get() != EOF)
        return false;
    answers = read;
    return true;
}

// Where nothing can be read, the given answers are written with a blank marker, so the wizard
// stays due.
Result openorcreatewzdata(WizardAnswers& answers)
{
    return read_answers(answers) ? Result(0) : writewzdata(answers, true);
}

Result writewzdata(WizardAnswers& answers, bool again)
{
    fields_of(answers).set(answer::marker, again ? "" : "N");
    return replace_file(answers_file(), answers.record);
}

bool wizard_is_due()
{
    WizardAnswers answers;
    return !read_answers(answers) || fields_of(answers)[answer::marker].empty();
}

void leave_out_wizard()
{
    if (!wizard_is_due())
        return;
    WizardAnswers answers;
    // A failure here leaves the defaults, which are then written with the marker set.
    read_answers(answers);
    ignore(writewzdata(answers, false), "the wizard comes once more");
}

// ---- Making the company

static fs::path archive_named(const std::string& name)
{
    // A name gives a folder and a file in it: "Prova" becomes Prova/Prova.SOLV in the program's
    // folder.
    return fs::path(program_folder()) / name / (name + ".SOLV");
}

// Answers 0 for a name that a new archive can take.
static std::int32_t check_archive_name(const std::string& name)
{
    // A slash would lead into another folder, and a leading dot would hide the archive's own.
    if (name.find('/') != std::string::npos || name.starts_with('.'))
        return refusal::wrong_archive_name;
    std::error_code unreadable;  // what can't be looked at is not overwritten either
    if (fs::exists(archive_named(name), unreadable))
        return refusal::archive_name_taken;
    return unreadable ? code_from_errno(unreadable.value()) : 0;
}

static std::string archive_name(const WizardAnswers& answers)
{
    const std::string name(trim(fields_of(answers)[answer::archive]));
    return name.empty() ? usual_name : name;
}

static Result write_status(const WizardAnswers& answers)
{
    // The status numbers the currencies differently from the answers: answer 1, euro, is written
    // as 2, and another answer as 1.
    constexpr int lire = 1, euro = 2;
    Record<SYST::Stored> status;
    if (const Result read = ZRTUpdate_Local_Systatus(status); !read.ok())
        return read;
    status.set(SYST::opened_once)
        .set(SYST::posts_to_accounts, fields_of(answers)[answer::modules] & module_bit::ledger)
        .set(SYST::currency, fields_of(answers)[answer::currency] == answer::euro ? euro : lire)
        .set(SYST::vat_year, fields_of(answers)[answer::vat_year]);
    return ZRTWrite_Systatus(status);
}

static Result write_company(const WizardAnswers& answers)
{
    Record<TBUT::Stored> company;
    if (const Result read = ZRTGetRecordFromRecID(TBUT::code, 1, company); !read.ok())
        return read;
    // These bytes are copied as they stand, without conversion; the dates and the VAT period below
    // go through typed fields.
    for (const auto& [at, field] : answer::company_fields)
        std::copy_n(&answers.record[at], field.length, field.in(company.bytes()).data());
    company.set(TBUT::UTIC, fields_of(answers)[answer::year_start])
        .set(TBUT::UTFC, fields_of(answers)[answer::year_end])
        .set(TBUT::UTli, fields_of(answers)[answer::vat_period]);
    return ZRTPutRecordFromRecID(TBUT::code, 1, company);
}

// The open draft takes the answers; its copy, which comes whole or not at all, is the company.
static Result finish_draft(const WizardAnswers& answers, const fs::path& archive)
{
    // The draft has to be loaded before this. Once logged in, the way out leads through ZRTLogout,
    // also after a failure.
    Result done = ZRTInternalLogin(0);
    if (!done.ok())
        return done;
    done = write_status(answers);
    if (done.ok())
        done = write_company(answers);
    if (done.ok())
        done = back_up_archive(archive, [](int, int) { return true; });
    // A copy that was set apart counts as a failure, so that make_archive clears it away and
    // nobody opens it as the new company.
    if (done == database::copied_apart)  // the template is damaged
        done = database::code::archive_damaged;
    ignore(ZRTLogout(), "the draft goes");
    return done;
}

static Result make_from_template(const WizardAnswers& answers, const fs::path& draft, const fs::path& archive)
{
    const bool preset = fields_of(answers)[answer::kind] == answer::preset;
    std::vector<std::byte> content;
    Result done
        = read_file(resource_file(preset ? "template/SOLVBASE.SOLV" : "template/SOLVANE.SOLV"), content);
    if (done.ok())
        done = replace_file(draft, content);
    if (done.ok())
        done = ZRTServerLoadCompanyEx(draft, 0, 0, 0);
    if (!done.ok())
        return done;
    // The draft is loaded now and is unloaded whether finish_draft succeeds or not, before
    // make_archive deletes its folder.
    done = finish_draft(answers, archive);
    ZRTServerUnloadCompany(0, 0);
    return done;
}

Result make_archive(const WizardAnswers& answers)
{
    // The panel has checked the typed name, but an empty one can pass there and becomes the usual
    // name here, which may be taken.
    if (const std::int32_t refused = check_archive_name(archive_name(answers)); refused < 0)
        return refused;
    const fs::path archive = archive_named(archive_name(answers));
    const fs::path drafts = archive.parent_path() / ".bozza";
    std::error_code ignored;
    fs::remove_all(drafts, ignored);  // of a run that was cut off
    Result made = make_private_folder(archive.parent_path());
    if (made.ok())
        made = make_private_folder(drafts);
    if (made.ok())
        made = make_from_template(answers, drafts / archive.filename(), archive);
    fs::remove_all(drafts, ignored);
    keep_private(archive);
    // The name was free at the check above, so the archive removed here is this run's own.
    if (!made.ok()) {
        fs::remove(archive, ignored);
        fs::remove(database::damaged_copy_of(archive), ignored);
        fs::remove(archive.parent_path(), ignored);  // unless something else lies there
    }
    return made;
}

// Runs `open` in the office or out of it; he has chosen that once it has succeeded.
static Result move_to(bool office, const std::function<Result()>& open)
{
    return open_instead([&] {
        // The place of work is set before open runs, because open works in it. A failure sets it
        // back and leaves the remembered choice alone.
        const bool before = works_in_office();
        work_in_office(office);
        const Result opened = open();
        if (opened.ok())
            choose_office(office);
        else
            work_in_office(before);
        return opened;
    });
}

Result do_wizard_actions(const WizardAnswers& answers)
{
    // Asked before move_to, which changes where the program works.
    const bool is_first_firm = last_archive().empty() && !works_in_office();
    const Result made = move_to(false, [&] { return make_archive(answers); });
    if (!made.ok())
        return made;
    // All firms have the same menus: the others still need theirs.
    const std::int32_t modules = fields_of(answers)[answer::modules];
    // A first firm gets exactly its modules, a later one adds its own: menus 1 and answer 2 give
    // 3.
    choose_modules(is_first_firm ? modules : modules | configured(configuration::menu_mask));
    // The archive exists by now, so a failure to open it isn't passed on as a failure to make it.
    ignore(
        do_opencompany(archive_named(archive_name(answers))), "the user was told, and the company is whole");
    return 0;
}

// ---- The window

namespace {

// The state of the one wizard window, renewed by begin_wizard. Proposed values are remembered
// beside the answers, so that a field which still equals its proposal can follow a change in
// another field.
struct Wizard {
    WizardAnswers answers;
    int panel = 1;
    bool in_office = false;                  // there is an archive, on a colleague's machine
    std::string proposed_name = usual_name;  // of the archive, until the person types another
    DayNumber proposed_end = 0;              // the same for the year
    std::string vat_number;                  // as it was left last
    bool finished = false;                   // confirmed or cancelled: closing asks nothing more
    std::unique_ptr<ModalMenus> menus;
};

Wizard wizard;

// A form that isn't there gives an empty span, and the copies in show_answers and take_answers
// then move nothing.
std::span<std::byte> form_bytes(WMRecord* record, Code object)
{
    const FormHandle form = object_form(record, object);
    return form ? FMKt2Image(*form).data : std::span<std::byte> {};
}

void show_answers(WMRecord* record)
{
    for (const Panel& panel : forms_of_panels) {
        const auto to = form_bytes(record, panel.form);
        std::copy_n(&wizard.answers.record[panel.answers.offset],
            std::min<std::size_t>(to.size(), panel.answers.length), to.data());
        if (const FormHandle form = object_form(record, panel.form))
            FMPrepareDisplay(*form);
    }
    WMSetValue(record, place_object, 1);
    // The value is a mask with one bit for the chosen button: answer 3 gives 4. Answers have to
    // count from 1 for the shift to work.
    for (const Choice& choice : choices)
        WMSetValue(
            record, choice.object, std::intptr_t {1} << (fields_of(wizard.answers)[choice.answers] - 1));
}

void take_answers(std::span<const std::byte> form, const Field& answers, WizardAnswers& into)
{
    std::copy_n(
        form.data(), std::min<std::size_t>(form.size(), answers.length), &into.record[answers.offset]);
}

void take_answers(WMRecord* record)
{
    // Radio buttons are missing here because the window's handler stores them when they are
    // pressed.
    for (const Panel& panel : forms_of_panels)
        take_answers(form_bytes(record, panel.form), panel.answers, wizard.answers);
}

struct Refusal {
    std::int32_t code = 0;
    std::int32_t item = 0;  // of the form, from 0
};

using Answers = RecordView<answer::Stored>;

Refusal check_name(Answers typed)
{
    return {check_archive_name(std::string(trim(typed[answer::archive])))};
}

Refusal check_company(Answers typed)
{
    return {typed[answer::company_name].empty() ? refusal::value_needed : 0};
}

Refusal check_year(Answers typed)
{
    const DayNumber first = typed[answer::year_start];
    const DayNumber last = typed[answer::year_end];
    // With both dates missing the first field is refused. With both there, an end before the start
    // is refused at the second field; the same day passes.
    if (first == 0 || last == 0)
        return {refusal::date_missing, first == 0 ? 0 : 1};
    return {last < first ? refusal::end_before_start : 0, 1};
}

Refusal check_vat(Answers typed)
{
    const int year = typed[answer::vat_year];
    // 1900 and 9999 pass; 1899 is refused at the second field.
    return {year < 1900 || year > 9999 ? refusal::four_digits_needed : 0, 1};
}

// An answer is refused where it is typed, before any other question is answered in vain.
FMUserProc check_panel(int panel, const Field& answers, Refusal (*check)(Answers))
{
    return [=](FMDesc& form, Code, int phase, std::span<std::byte> refused_item) {
        // The checks stay attached while other panels show, so a form that isn't on the current
        // panel refuses nothing.
        if (wizard.panel != panel)
            return 0;
        // The form's bytes go into a copy, so refused values don't reach the wizard's answers from
        // here.
        WizardAnswers typed = wizard.answers;
        take_answers(FMKt2Image(form).data, answers, typed);
        const Refusal refusal = check(fields_of(std::as_const(typed)));
        // The number of the field just left counts from 1, the item from 0. A missing end date is
        // item 1: leaving field 1 passes, leaving field 2 is refused.
        if (phase == refusal.item + 1)  // that field was left
            return refusal.code;
        if (phase != form_phase::accept_ends && phase != form_phase::whole)
            return 0;
        store_little<std::int32_t>(refused_item.data(), refusal.item);
        return refusal.code;
    };
}

// A year is twelve months long until the person types another end.
FMUserProc check_year_panel()
{
    return [check = check_panel(year_panel, answer::year, check_year)](
               FMDesc& form, Code field, int phase, std::span<std::byte> value) {
        constexpr int start_left = 1;
        const std::span<std::byte> shown = FMKt2Image(form).data;
        std::byte* const end = &shown[answer::year_start.length];
        const auto first = load_little<DayNumber>(shown.data());
        // The end follows while it equals the last proposal; another end is the person's own. A
        // start on 1 July 2024 hands year_after the day before, 30 June 2024, and the end becomes
        // 30 June 2025. A start of 1 is left out because the day before it would be 0, which
        // stands for no date.
        if (phase == start_left && first > 1 && load_little<DayNumber>(end) == wizard.proposed_end) {
            wizard.proposed_end = year_after(static_cast<DayNumber>(first - 1)).to;
            store_little<DayNumber>(end, wizard.proposed_end);
            ignore(FMFieldUpdate(form, 0), "the form has them");
        }
        // Checked after the proposal, so the new end is the one that is judged.
        return check(form, field, phase, value);
    };
}

// Who trades in his own name has a tax code of his own.
bool has_legal_form(const std::string& name)
{
    const std::string letters = from_utf8(name);
    return std::ranges::any_of(std::views::split(letters, ' '),
        [](const auto& word) { return is_legal_form(std::string_view(word.begin(), word.end())); });
}

// That of a company is its VAT number, and is corrected along with it.
void propose_tax_code(FMDesc& form)
{
    const std::span<std::byte> shown = FMKt2Image(form).data;
    WizardAnswers typed = wizard.answers;
    take_answers(shown, answer::company, typed);
    const Answers company = fields_of(std::as_const(typed));
    // The new number is noted even where the tax code stays, so that the next change is compared
    // with the latest one. An empty tax code, or one equal to the number before, follows; another
    // is kept.
    const std::string before = std::exchange(wizard.vat_number, company[answer::vat_number]);
    const std::string tax_code = company[answer::tax_code];
    if ((!tax_code.empty() && tax_code != before) || !has_legal_form(company[answer::company_name]))
        return;
    store_text(shown.subspan(answer::tax_code.offset - answer::company.offset, answer::tax_code.length),
        wizard.vat_number);
    ignore(FMFieldUpdate(form, id("WZCF")), "the form has it");
}

FMUserProc check_company_panel()
{
    return [check = check_panel(company_panel, answer::company, check_company)](
               FMDesc& form, Code field, int phase, std::span<std::byte> value) {
        // The VAT number is the tenth entry of company_fields, and the phase counts the fields
        // from 1.
        constexpr int vat_number_left = 10;
        if (phase == vat_number_left)
            propose_tax_code(form);
        return check(form, field, phase, value);
    };
}

// Reads the answers and not the forms, so take_answers has to run before it.
void show_summary(WMRecord* record)
{
    // Indexed by the answer less one. The clamp keeps an odd number from the file within the three
    // texts: 7 is shown like 3.
    static constexpr const char* modules[]
        = {"Solo la contabilità", "Solo vendite e magazzino", "Contabilità, vendite e magazzino"};
    const auto given = fields_of(wizard.answers);
    const auto day = [&](const answer::Day& field) { return day_in_words(given[field]); };
    const std::pair<Code, std::string> lines[] = {{id("WZsa"), given[answer::company_name]},
        {id("WZsr"),
            archive_name(wizard.answers)
                + (given[answer::kind] == answer::preset ? ", preimpostato" : ", vuoto")},
        {id("WZsm"), modules[std::clamp(given[answer::modules], 1, 3) - 1]},
        {id("WZse"),
            day(answer::year_start) + " - " + day(answer::year_end)
                + (given[answer::currency] == answer::euro ? ", in euro" : ", in lire")},
        {id("WZsi"),
            (given[answer::vat_period] == answer::monthly ? "Mensile, dal " : "Trimestrale, dal ")
                + std::to_string(given[answer::vat_year])}};
    const FormHandle form = object_form(record, id("FM08"));
    if (!form)
        return;
    for (const auto& [field, text] : lines)
        store_text(field_bytes(FMKt2Image(*form), field), from_utf8(text));
    FMPrepareDisplay(*form);
}

// The firm's as far as whole words go, with a number where an archive has it already.
void propose_archive_name(WMRecord* record)
{
    const auto shown = form_bytes(record, id("FM02"));
    // Read from the form, since the answers are still those from when this panel was shown.
    const std::string present = field_text(shown.first(answer::archive.length));
    std::string firm = field_text(form_bytes(record, id("FM05")).first(TBUT::UTDE.length));
    // check_archive_name refuses a slash and a leading dot, so they are taken out here. A firm of
    // nothing but dots and blanks becomes empty and proposes nothing.
    std::ranges::replace(firm, '/', '-');
    firm.erase(0, firm.find_first_not_of(". "));
    // A name counts as typed if it is neither empty nor the last proposal; one that is taken gives
    // way all the same.
    const bool is_typed = !present.empty() && present != wizard.proposed_name
        && check_archive_name(present) != refusal::archive_name_taken;  // the last firm's, perhaps
    if (firm.empty() || is_typed)
        return;
    // Three characters stay free for a blank and a number up to 99: 32 less 3 leaves 29.
    constexpr std::size_t longest = answer::archive.length - 3;
    firm = from_utf8(firm);
    // A longer firm is cut at the last blank that fits, and signs that joined the next word go
    // too: "Officine Meccaniche Riunite & Figli SRL" becomes "Officine Meccaniche Riunite".
    // Without such a blank the cut falls after 29 characters.
    if (const std::size_t end = firm.rfind(' ', longest); firm.size() > longest && end != firm.npos)
        firm.resize(firm.find_last_not_of(" &,-", end) + 1);
    firm = to_utf8(trim_end(std::string_view(firm).substr(0, longest)));
    std::string name = firm;
    // If the name with 99 is taken as well, it stays in the form and check_name refuses it there.
    for (int number = 2; number < 100 && check_archive_name(name) == refusal::archive_name_taken; ++number)
        name = firm + ' ' + std::to_string(number);
    wizard.proposed_name = name;
    store_text(shown.first(answer::archive.length), from_utf8(name));
    FMPrepareDisplay(*object_form(record, id("FM02")));
}

// That in which the fiscal year begins, until the person types another.
void propose_vat_year(WMRecord* record)
{
    auto answers = fields_of(wizard.answers);
    // Read before take_answers, which overwrites the old start. When the start moves from 2024 to
    // 2025, a VAT year of 2024 becomes 2025, while 2023 stays as it is.
    const int before = calendar_date(answers[answer::year_start]).year;
    take_answers(record);
    if (answers[answer::vat_year] != before)
        return;
    answers.set(answer::vat_year, calendar_date(answers[answer::year_start]).year);
    // The form needs the new year too, or the next take_answers would bring the old one back.
    std::copy_n(&wizard.answers.record[answer::vat.offset], answer::vat.length,
        form_bytes(record, id("FM07")).data());
    FMPrepareDisplay(*object_form(record, id("FM07")));
}

void show_panel(Window* window, WMRecord* record)
{
    take_answers(record);
    show_summary(record);
    WMXCmdHandle(window, record, panel_commands, wizard.panel);
    const int at = wizard.panel;
    const std::int32_t back = at > 1 ? 1 : 0;
    const std::int32_t next = at < panels ? 2 : 0;
    const std::int32_t confirm = at == panels ? 4 : 0;
    // Bit n-1 stands for button n: back, next, confirm, leave. Panel 1 gives 10, panels 2 to 7
    // give 11 and panel 8 gives 13; leaving is possible on each.
    WMEnableButtons(record, buttons, 8 | back | next | confirm);
    WM_Focus(window, record, starts[at - 1].object, starts[at - 1].field);
}

void confirm(WMRecord* record)
{
    take_answers(record);
    // The modal menus end before the company opens, and come back if it couldn't be made, because
    // the wizard then goes on.
    wizard.menus.reset();
    const Result made = do_wizard_actions(wizard.answers);
    if (made.ok())  // the next firm has its own
        fields_of(wizard.answers).set(answer::vat_number, "").set(answer::tax_code, "");
    // The wizard stays due after a failure if no archive was opened last either.
    ignore(writewzdata(wizard.answers, !made.ok() && last_archive().empty()),
        "only the proposals of the next run are lost");
    if (!tell_failure(made, MGetString(id("WZNO")) + ' ' + MGetString(id("WZKP"), {program_folder()})).ok()) {
        wizard.menus = std::make_unique<ModalMenus>();
        return;
    }
    // Set before the close request, so that may_close doesn't ask whether the wizard shall come
    // again.
    wizard.finished = true;
    set_close_request(record, 1);
}

// Where nothing is found, or the log-in is given up, the wizard goes on.
void join_office(WMRecord* record)
{
    wizard.menus.reset();
    if (!move_to(true, [] { return do_opencompany(); }).ok()) {
        wizard.menus = std::make_unique<ModalMenus>();
        return;
    }
    // The colleague's company is open now, so the marker is set and the wizard no longer comes by
    // itself.
    ignore(writewzdata(wizard.answers, false), "only the proposals of the next run are lost");
    wizard.finished = true;
    set_close_request(record, 1);
}

// The next run begins with them. A name that was only proposed follows the firm that is typed then.
void keep_answers(bool again)
{
    auto answers = fields_of(wizard.answers);
    // A new Wizard takes the usual name for its proposal, so propose_archive_name can replace it
    // in the next run.
    if (answers[answer::archive] == wizard.proposed_name)
        answers.set(answer::archive, usual_name);
    ignore(writewzdata(wizard.answers, again), "only the proposals of the next run are lost");
}

void press(Window* window, WMRecord* record, int button)
{
    if (button == 4) {
        WMGetWindow(window, record);  // also what is being typed; nothing is refused to who leaves
        take_answers(record);
        // Leaving by this button keeps the marker as the file has it.
        keep_answers(wizard_is_due());
        wizard.finished = true;
        set_close_request(record, -1);
    } else if (WMGetWindow(window, record) > 0) {
        // A field was refused, and the panel stays, for going back as well as for going on.
        return;
    } else if (button == 3) {
        confirm(record);
    } else if (wizard.panel == 1 && wizard.in_office) {
        join_office(record);
    } else {
        // Proposals come from the panel that is being left, so they are made before its number
        // changes, in either direction.
        if (wizard.panel == company_panel)
            propose_archive_name(record);
        if (wizard.panel == year_panel)
            propose_vat_year(record);
        wizard.panel = std::clamp(wizard.panel + (button == 1 ? -1 : 1), 1, panels);
        show_panel(window, record);
    }
}

void begin_wizard()
{
    wizard = {};
    ignore(openorcreatewzdata(wizard.answers), "only the proposals of the next run are lost");
    // A missing file has just been written with a blank marker. The kept year is therefore
    // replaced where the marker is set, and stays where the wizard is still due.
    if (!wizard_is_due())  // another firm, perhaps in another year
        propose_this_year(wizard.answers);
    const auto answers = fields_of(std::as_const(wizard.answers));
    // Computed from the start and not taken from the kept end: an end that the person chose
    // differently doesn't match it and stays.
    wizard.proposed_end = year_after(static_cast<DayNumber>(answers[answer::year_start] - 1)).to;
    wizard.vat_number = answers[answer::vat_number];
}

// The close box puts the wizard off: it asks whether it shall come again.
void put_off(Window* window, WMRecord* record)
{
    // The first button is the yes, and its text says not to show the wizard any more, so a yes
    // makes again false.
    const bool again = !agreed(MGetString(id("WZCO")), "&Non mostrarla più", "&Mostrala ancora");
    // With a refused field the forms aren't taken, and the answers stay as they last were.
    if (WMGetWindow(window, record) <= 0)
        take_answers(record);
    keep_answers(again);
}

}

std::int32_t xxWizardWProc(
    Window* window, WMRecord* record, Code object, WMMessage message, std::intptr_t, std::intptr_t data)
{
    switch (message) {
    case WMMessage::open_layout:
        // The wizard's state is renewed before the checks are attached, because they read its
        // panel and answers.
        begin_wizard();
        WMSetField(record, id("FM02"), check_panel(archive_panel, answer::archive, check_name));
        WMSetField(record, id("FM05"), check_company_panel());
        WMSetField(record, id("FM06"), check_year_panel());
        WMSetField(record, id("FM07"), check_panel(7, answer::vat, check_vat));
        break;
    case WMMessage::set:
        wizard.menus = std::make_unique<ModalMenus>();
        show_answers(record);
        show_panel(window, record);
        break;
    case WMMessage::action:
        if (object == buttons)
            press(window, record, static_cast<int>(data));
        else if (object == place_object)
            wizard.in_office = data == second_place;
        else
            for (const Choice& choice : choices) {
                if (choice.object == object)
                    fields_of(wizard.answers).set(choice.answers, data);
            }
        break;
    case WMMessage::may_close:
        if (!wizard.finished)
            put_off(window, record);
        break;
    case WMMessage::close:
        wizard.menus.reset();
        break;
    default:
        break;
    }
    return 0;
}

void open_wizard()
{
    MBOpenWindow(wizard_member, wizard_window);
}

}
