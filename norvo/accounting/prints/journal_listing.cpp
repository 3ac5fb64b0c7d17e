/*
 * Prints the journal's entries, each as a heading with its rows beneath, and on request gathers
 * the same rows for a tab-separated file. list_primanota scans by date or by number, drops what
 * is_wanted refuses and reads the rows of each remaining entry in a second scan. print_row adds to
 * the totals as it prints, so the closing line covers just the printed sides. The file's text
 * grows in memory during the walk and is written only once the report has finished. The panel and
 * the listing share one flag, solo_speciali, which is not part of the options.
 */
#include "norvo/accounting/prints/journal_listing.h"

#include "database/entry_facts.h"
#include "database/records.h"
#include "kt4/base/text.h"
#include "layouts/LIPN.h"
#include "norvo/accounting/account_rows.h"
#include "norvo/accounting/accounts.h"
#include "norvo/accounting/reasons.h"
#include "norvo/prints/job.h"
#include "norvo/prints/report.h"
#include "norvo/prints/selection.h"
#include "norvo/session/paths.h"
#include "norvo/session/records.h"
#include "norvo/trade/year_question.h"

#include <fstream>

namespace norvo {

namespace page = layouts::LIPN;

// Flipped by the panel's '*' key. It also holds for list_primanota_from_form: while it is on, an
// entry that is not special prints nothing there.
static bool solo_speciali = false;  // until the program ends

// In place of a reason it asks for the rows in a file too, for the accountant's program.
static constexpr std::string_view flat_file_wanted = "^^^^^^";
static constexpr std::string_view flat_file_name = "CorvastaFlatFile.txt";
static constexpr std::string_view flat_file_head
    = "Numero\tData\tCausale\tDocumento\tRiga\tContoDare\tContoAvere\tDare\tAvere\tDescrizione\n";

// The ten fields must keep the order of the titles in flat_file_head, since nothing else ties a
// value to its column.
static std::string flat_line(database::EntryHead entry, RecordView<DBRN::Stored> row)
{
    std::string line;
    for (std::string field : {std::to_string(entry[DBPN::number]), day_in_words(entry[DBPN::date]),
             entry[DBPN::reason], entry[DBPN::document], std::to_string(row[DBRN::row]),
             row[DBRN::debit_account], row[DBRN::credit_account], row[DBRN::debit].text(),
             row[DBRN::credit].text(), row[DBRN::description]}) {
        // A tab or line break inside a description would shift the columns or split the row. The
        // test is on unsigned char because UTF-8 bytes above 127 can be negative as plain char and
        // would be blanked too.
        std::ranges::replace_if(
            field, [](unsigned char c) { return c < ' '; }, ' ');
        line += field + '\t';
    }
    // Every field was closed with a tab; the last one becomes the line end, so ten fields have
    // nine tabs between them.
    line.back() = '\n';
    return line;
}

static void write_flat_file(const std::string& lines)
{
    const std::string path = program_folder() + '/' + std::string(flat_file_name);
    // Opening for writing empties a file left by an earlier listing. The flush comes before the
    // stream is tested, so that a failed write shows in the outcome as well as a failed opening.
    std::ofstream file(path, std::ios::binary);
    file << flat_file_head << lines << std::flush;
    say_outcome(
        file ? "Le righe sono anche nel file " + path + "." : "Il file " + path + " non è stato scritto.");
}

static bool is_wanted(database::EntryHead entry, const LIPN::Options& wanted)
{
    // The scan limits either numbers or dates, so both are tested here. The reason is a prefix:
    // "12" also takes "125", and an empty one takes all. Kinds count from 1, and a reason for
    // which ReadCausCont gives less passes as kind 1.
    return wanted.numbers.holds(entry[DBPN::number]) && wanted.dates.holds(entry[DBPN::date])
        && entry[DBPN::reason].starts_with(wanted.reason) && (!solo_speciali || entry[DBPN::special])
        && wanted.kinds.has(std::max(ReadCausCont(entry[DBPN::reason]), 1)) && wanted.conditions.pass(entry);
}

static std::string kinds_in_words(const LIPN::Options& wanted)
{
    if (wanted.kinds == LIPN::Options().kinds)
        return {};
    std::string words;
    // The names must stand in the order of the kind numbers, as the counter is raised before each
    // test: kinds 1 and 3 give "generali" and "note ricevute".
    int kind = 0;
    for (const char* name : {"generali", "fatture di acquisto", "note ricevute", "fatture di vendita",
             "note emesse", "corrispettivi"})
        if (wanted.kinds.has(++kind))
            add_to_list(words, name);
    return "Tipi: " + words;
}

// A line for each side that names an account.
static void print_row(decltype(Report(page::layout))& report, RecordView<DBRN::Stored> row)
{
    using namespace page;
    auto line = report.band(RORN);
    // A row with two accounts gives two lines. A side whose code is no account gives none and
    // stays out of the totals too, so debit and credit totals may differ.
    const auto print = [&](const std::string& code, const auto& side, const rules::Dec& amount) {
        if (!is_account(code))
            return;
        // Both sides share one band; without clearing it, the debit amount would still stand on
        // the credit line.
        line.clear();
        line.set(account, code).set(account_name, account_state(code).name).set(text, row[DBRN::description]);
        report.print(line.set(rate, row[DBRN::vat_code]).set(side, amount));
        report.band(TOPN).add(side, amount);
    };
    print(row[DBRN::debit_account], debit, row[DBRN::debit]);
    print(row[DBRN::credit_account], credit, row[DBRN::credit]);
}

static Scan<DBPN::Stored> entries_in_order(const LIPN::Options& wanted)
{
    // An upper limit of 0 means open, and the key without a value then ends the scan. The limit
    // that does not belong to the chosen order is left to is_wanted.
    if (wanted.order == ::LIPN::Order::date)
        return scan_between(DBPN::by_date(wanted.dates.from),
            wanted.dates.to ? DBPN::by_date(wanted.dates.to) : DBPN::by_date());
    return scan_between(DBPN::by_number(wanted.numbers.from),
        wanted.numbers.to ? DBPN::by_number(wanted.numbers.to) : DBPN::by_number());
}

void list_primanota(LIPN::Options wanted)
{
    using namespace page;
    Report report(layout, {.steps = get_num_in_file(DBPN::code)});
    if (!report)
        return;
    // Noted before the reason is cleared: left in place, the marker would be taken as a prefix and
    // would shut out the ordinary entries.
    const bool with_file = wanted.reason == flat_file_wanted;
    if (with_file)
        wanted.reason.clear();
    report.set_selection(Selection()
                             .add("Registrazioni", wanted.dates)
                             .add("Numero", wanted.numbers)
                             .add("Causale " + wanted.reason, !wanted.reason.empty())
                             .add(kinds_in_words(wanted))
                             .add("Solo le speciali", solo_speciali)
                             .add(wanted.conditions));
    std::string file;
    auto entries = entries_in_order(wanted);
    for (const auto& entry : report.walk(entries)) {
        if (!is_wanted(entry, wanted))
            continue;
        report.print_heading(
            report.band(ROPN)
                .fill(entry)
                .set(reason_name, find_record(TBCC::by_code(entry[DBPN::reason]))[TBCC::description])
                .set(MODD, entry.blank(DBPN::document) ? 0 : entry[DBPN::document_date]),
            RORN, RORN);
        auto rows = scan(DBRN::by_entry(entry[DBPN::number]));
        for (const auto& row : rows) {
            print_row(report, row);
            if (with_file)
                file += flat_line(entry, row);
        }
        // The inner scan does not run under report.walk, so its result is handed to the report
        // here.
        report.fail(rows.result());
    }
    if (report.has_printed())
        report.print(TOPN);
    // If the report does not finish well, no file is written and an earlier one stays as it was.
    if (report.finish() && with_file)
        write_flat_file(file);
}

void list_primanota_from_form(std::int32_t entry)
{
    LIPN::Options wanted;
    wanted.numbers = {entry, entry};
    list_primanota(wanted);
}

void JournalListingPanel::start()
{
    options.dates = fiscal_year();
}

void JournalListingPanel::rules()
{
    set_title(solo_speciali ? "Elenco di prima nota · solo le speciali" : "Elenco di prima nota");
}

Refusal JournalListingPanel::check()
{
    // The period is judged by its first day, or by its last when the start is open: from 0 to 31
    // December, it is 31 December that is tested.
    const DayNumber& first = options.dates.from != 0 ? options.dates.from : options.dates.to;
    return {refuse_closed_day(first), first};
}

bool JournalListingPanel::command_key(char32_t letter)
{
    // Any key but '*' leaves the flag alone and is reported as not handled.
    solo_speciali ^= letter == '*';
    return letter == '*';
}

}
