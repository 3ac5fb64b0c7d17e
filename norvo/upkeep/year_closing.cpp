/*
 * Closes the previous year in two halves: the first only reads and may refuse, the second changes
 * the archive in one transaction. The reading collects the entries of that year, looks for missing
 * prints and leftover cards, and prepares the opening entries in memory. Where entries will go, a
 * copy of the archive is made between the halves, and it is removed again if the second one fails.
 * The halves share the fields of one YearClosing, so their order matters: checks, openings and
 * removal rest on what the first scan gathered.
 */
#include "norvo/upkeep/year_closing.h"

#include "common/errors-accounting.h"
#include "common/year-books.h"
#include "database/damaged_copy.h"
#include "database/many_cards.h"
#include "database/records.h"
#include "database/transaction.h"
#include "kt4/base/format.h"
#include "kt4/base/text.h"
#include "norvo/accounting/account_rows.h"
#include "norvo/accounting/openings.h"
#include "norvo/accounting/unlinking.h"
#include "norvo/prints/job.h"
#include "norvo/prints/selection.h"
#include "norvo/session/alerts.h"
#include "norvo/session/company_records.h"
#include "norvo/session/paths.h"
#include "norvo/session/process_mode.h"
#include "norvo/session/records.h"
#include "norvo/upkeep/journal_pause.h"
#include "norvo/upkeep/year_steps.h"
#include "records/DBCF.h"
#include "records/DBDF.h"

#include <filesystem>
#include <map>
#include <ranges>
#include <utility>

namespace norvo {

namespace fs = std::filesystem;
using database::code::cancelled;

// ---- The copy

static std::string name_of_copy()
{
    // The year in which the previous one ended names the copy: a year from July 2023 to June 2024
    // gives the ending -2024.
    const int year = calendar_date(company_record()[TBUT::UTFP]).year;
    return new_archive(zrt_udp.archive_name + '-' + std::to_string(year), zrt_udp.company_file);
}

static void remove_copy(const std::string& path)
{
    std::error_code ignored;  // then a copy too many stays
    fs::remove(path, ignored);
    // A folder goes only when it is empty, so one that holds other copies stays.
    fs::remove(fs::path(path).parent_path(), ignored);
}

static Result copy_archive(const std::string& path, const std::function<bool(int, int)>& progress = {})
{
    const fs::path folder = fs::path(path).parent_path();
    std::error_code missing;
    // The folder is made only where there is none; if that fails, no copy is tried.
    Result copied = fs::is_directory(folder, missing) ? Result() : make_private_folder(folder);
    if (copied.ok())
        copied = back_up_archive(path, progress);
    // The result says that the copy was put apart under another name. It is of no use as a year's
    // copy, so it is removed and the failure is told as a damaged archive.
    if (copied == database::copied_apart) {
        remove_copy(database::damaged_copy_of(path));
        copied = database::code::archive_damaged;
    }
    // What was written before the failure goes as well, or half a copy would look like a whole
    // one.
    if (!copied.ok()) {
        remove_copy(path);
        return copied;
    }
    keep_private(path);
    database::keep_a_year(path);
    return 0;
}

void offer_copy_of_year(const std::string& question)
{
    if (!work_is_agreed(question, "&Copia l'archivio"))
        return;
    const std::string path = name_of_copy();
    if (const Result copied = copy_archive(path); copied.ok())
        say_outcome(formatted(MGetString(text_id::CHco), fs::path(path).stem().string()));
    else
        ignore(tell_failure(copied, MGetString(text_id::CHnc)), "it is told");
}

// ---- The closing

namespace {

class YearClosing {
public:
    explicit YearClosing(Job& job)
        : job(job)
    {
    }

    Result run();
    // Its words and its offer are filled in on the way; the result comes from run() at the end.
    ClosingOutcome outcome;

private:
    Result read_entries();
    Result count_late_entry(RecordView<DBPN::Stored> entry);
    std::string missing_prints() const;
    Result find_leftovers();
    Result check_typed_openings();
    Result make_openings();
    Result write_openings();
    Result turn_over();
    Result remove_entries();

    Job& job;
    // The numbers and the span of days of the previous year's entries, late ones included.
    LeavingEntries entries;
    // The latest day of a previous year's entry whose type isn't general; 0 when there is none.
    DayNumber last_with_vat = 0;
    std::int32_t typed_opening = 0;  // of this year
    // Those whose date lies in this year, though they were typed into the one before.
    std::string late_entries;
    int late_count = 0;
    // Debit and credit by day of the late entries, for keep_for_journal once the entries are gone.
    std::map<DayNumber, AccountTurnover> late_turnover;
    std::vector<JournalEntry> openings;
};

}

// Goes once through the entries of both years. Of this year's it wants only the one with the
// opening reason; those of the previous year are gathered for the checks and for the removal.
Result YearClosing::read_entries()
{
    const std::string opening_reason = fixed_codes()[TBXF::opening_reason];
    const DayNumber first_day = company_record()[TBUT::UTIC];
    job.phase(MGetString(DBPN::code), get_num_in_file(DBPN::code));
    auto heads = scan(DBPN::by_number());
    for (const auto& entry : heads) {
        if (!job.step(std::to_string(entry.id)))
            return cancelled;
        const DayNumber day = entry[DBPN::date];
        if (!entry[DBPN::previous_year]) {
            // Without the first test, a blank reason code would match the entries that have no
            // reason.
            if (!opening_reason.empty() && entry[DBPN::reason] == opening_reason)
                typed_opening = entry.id;
            continue;
        }
        auto& [first, last] = entries.days;
        // The first entry sets the start without a comparison, so its number must be added to the
        // list only afterwards.
        first = entries.numbers.empty() ? day : std::min(first, day);
        last = std::max(last, day);
        entries.numbers.push_back(entry.id);
        if (entry[DBPN::type] != DBPN::general)
            last_with_vat = std::max(last_with_vat, day);
        if (day >= first_day)
            if (const Result counted = count_late_entry(entry); !counted.ok())
                return counted;
    }
    return heads.result();
}

// The pages of this year's journal have it, and go on from its amounts when it is gone.
Result YearClosing::count_late_entry(RecordView<DBPN::Stored> entry)
{
    const DayNumber day = entry[DBPN::date];
    constexpr int most_named = 5;
    // Five are named, the sixth adds only the dots and later ones nothing: seven late entries read
    // as five names and " …". The rows below are summed for all seven.
    if (++late_count <= most_named)
        late_entries += (late_count > 1 ? ", " : "")
            + formatted(MGetString(text_id::CHen), entry[DBPN::number], day_in_words(day));
    else if (late_count == most_named + 1)
        late_entries += " …";
    auto rows = scan(DBRN::by_entry(entry[DBPN::number]));
    for (const auto& row : rows)
        late_turnover[day] += turnover_of(row);
    return rows.result();
}

// Settlements read the entries, and only after the definitive print nobody can change them.
std::string YearClosing::missing_prints() const
{
    const auto status = company_status();
    std::string missing;
    // With 2023 as the year of the last such entry, a vat_year of 2023 means that it is still to
    // be closed, and 2024 that it is done. The day 0 stands for no entry and asks for nothing.
    if (const int year = calendar_date(last_with_vat).year;
        last_with_vat != 0 && year >= status[SYST::vat_year])
        missing += "\n\n" + formatted(MGetString(text_id::CHva), year);
    // Late entries count too: one of 10 January asks for a journal printed to that day, though the
    // year ended in December. The text on late entries below explains such a date and comes only
    // when something is missing.
    if (const DayNumber last = entries.days.to; last > status[SYST::journal_printed_to])
        missing += "\n\n" + formatted(MGetString(text_id::CHpn), day_in_words(last));
    if (!missing.empty() && !late_entries.empty())
        missing += "\n\n" + formatted(MGetString(text_id::CHla), late_entries);
    return missing;
}

// Gathers what stands in the way before it refuses, so that the person gets one list and not one
// reason at a time.
Result YearClosing::find_leftovers()
{
    std::string names;
    std::string ways;
    const auto add = [&](Code archive, const std::string& way) {
        add_to_list(names, MGetString(archive));
        ways += way;
    };
    if (const std::string missing = missing_prints(); !missing.empty())
        add(DBPN::code, missing);
    for (const YearStep& check : closing_checks()) {
        job.phase(MGetString(check.archive), get_num_in_file(check.archive));
        const Result checked = check.run(job);
        // A check that was stopped answers ok, so the job must be asked before the result is
        // believed.
        if (job.stopped())
            return cancelled;
        // Leftover cards are a finding and the search goes on; another failure ends it.
        if (!checked.ok() && checked != refusal::previous_year_movements)
            return checked;
        if (!checked.ok()) {
            add(check.archive,
                "\n\n" + MGetString(check.archive == DBDF::code ? text_id::CHdf : text_id::CHmv));
            // Only leftover documents or movements bring the offer of a copy, for it is they that
            // the person must delete. Missing prints alone don't.
            outcome.offers_copy = holds_the_archive();
        }
    }
    if (names.empty())
        return 0;
    outcome.words = formatted(MGetString(text_id::NOCH), names) + ways;
    return refusal::previous_year_movements;
}

// The first day of the new year that isn't in the definitive journal, or else its last one: on a later day
// the balances would be missing from the year that they open.
static DayNumber day_of_openings()
{
    const auto company = company_record();
    const DayNumber first_open = company_status()[SYST::journal_printed_to] + 1;
    // For a year from 1 January to 31 December: printed to 30 November before gives 1 January,
    // printed to 31 March gives 1 April, and printed to 31 December gives 31 December, a day that
    // is already printed.
    return std::clamp<DayNumber>(first_open, company[TBUT::UTIC], company[TBUT::UTFC]);
}

static bool is_printed(const JournalEntry& entry)
{
    return entry.head[DBPN::date] <= company_status()[SYST::journal_printed_to];
}

// Who opens the accounts himself may have forgotten it, and then every balance would go with the entries.
Result YearClosing::check_typed_openings()
{
    bool has_balances = false;
    // An opening entry typed by hand is answer enough: nothing is looked for, and has_balances
    // stays false.
    const Result looked = typed_opening != 0 ? Result() : look_for_previous_balances(has_balances);
    if (!has_balances)
        return looked;
    outcome.words = MGetString(text_id::CHna);
    return refusal::previous_year_movements;
}

Result YearClosing::make_openings()
{
    // Without this setting the program makes no opening entries, and the list stays empty.
    if (!company_status()[SYST::adds_previous_balances])
        return check_typed_openings();
    job.phase(MGetString(DBCF::code), get_num_in_file(DBCF::code));
    if (const Result made = make_opening_entries(day_of_openings(), openings, [&] { return job.step(); });
        !made.ok())
        return made;
    // Both together would open the accounts twice.
    if (!openings.empty() && typed_opening != 0) {
        const auto entry = find_record(DBPN::by_number(typed_opening));
        outcome.words = formatted(MGetString(text_id::CHap), typed_opening, day_in_words(entry[DBPN::date]));
        return refusal::accounts_already_opened;
    }
    // Checked before the copy and the transaction, so that a bad entry stops the closing while
    // nothing is written. Those on a printed day are passed over here, as their day opens only in
    // write_openings.
    for (const JournalEntry& opening : openings)
        if (const Result checked = is_printed(opening) ? Result() : check_entry(opening); !checked.ok())
            return checked;
    return 0;
}

Result YearClosing::remove_entries()
{
    job.phase(MGetString(DBFD::code), get_num_in_file(DBFD::code));
    // Comes first, while the entries that it is given are still in the archive.
    if (const Result outlived = outlive(entries, [&] { return job.step(); }); !outlived.ok())
        return outlived;
    job.phase(MGetString(DBPN::code), static_cast<std::int32_t>(entries.numbers.size()));
    return ZRTKillArchives(
        DBPN::code, entries.numbers, [&](std::int32_t entry) { return job.step(std::to_string(entry)); });
}

static Result change_status(const auto& change)
{
    if (const Result read = ZRTUpdate_Local_Systatus(zrt_udp.status); !read.ok())
        return read;
    change(company_status());
    return ZRTWrite_Systatus(zrt_udp.status);
}

// A day that is in the definitive journal opens for them alone, until the status is written again.
Result YearClosing::write_openings()
{
    // The openings were made for one day, so the first speaks for all. If that is 31 December and
    // the journal is printed to it, the status says 30 December while they are written; turn_over
    // puts the old date back.
    if (!openings.empty() && is_printed(openings.front())) {
        const DayNumber day = openings.front().head[DBPN::date];
        outcome.words = formatted(MGetString(text_id::CHgd), day_in_words(day));
        const Result opened
            = change_status([&](auto status) { status.set(SYST::journal_printed_to, day - 1); });
        if (!opened.ok())
            return opened;
    }
    job.phase(MGetString(DBPN::code), static_cast<std::int32_t>(openings.size()));
    for (JournalEntry& opening : openings) {
        if (!job.step())
            return cancelled;
        if (const Result written = write_entry(opening); !written.ok())
            return written;
    }
    return 0;
}

// The last day first. Where there are too many, the earliest ones stand together. The session's copy of the
// status has no place for them.
static Result keep_for_journal(const std::map<DayNumber, AccountTurnover>& late_turnover)
{
    using namespace SYST::LeftJournal;
    auto status = record_by_id<SYST::Stored>(zrt_udp.company + 1);
    if (!status)
        return status.result;
    // The first field must be blank for the loop to see that it is free, and the places must be
    // empty because amounts are added to them.
    status.set(SYST::left_journal_on, 0).set(SYST::left_journal_debit, {}).set(SYST::left_journal_credit, {});
    for (const auto& place : SYST::left_journal_before)
        status[place].clear();
    std::size_t used = 0;
    for (const auto& [on, turnover] : late_turnover | std::views::reverse) {
        if (status.blank(SYST::left_journal_on)) {
            status.set(SYST::left_journal_on, on)
                .set(SYST::left_journal_debit, turnover.debit)
                .set(SYST::left_journal_credit, turnover.credit);
            continue;
        }
        // With three places and late days 9, 7, 5, 3 and 1, day 9 goes into the first fields and
        // 7, 5 and 3 into the places. Day 1 finds them full: its amounts are added to those of day
        // 3, and the place keeps the 3.
        const bool is_full = used == SYST::left_journal_before.size();
        auto place = status[SYST::left_journal_before[is_full ? used - 1 : used++]];
        place.set(day, is_full ? place[day] : on).add(debit, turnover.debit).add(credit, turnover.credit);
    }
    return store_record(status);
}

Result YearClosing::turn_over()
{
    // Remembered before the openings are written, since write_openings may move the printed date
    // back by way of the status. Both values return with the flag that closes the year.
    const DayNumber proposed_date = company_status()[SYST::entry_date];
    const DayNumber printed_to = company_status()[SYST::journal_printed_to];
    const JournalPause pause;
    Transaction transaction;
    Result result = write_openings();
    if (result.ok())
        result = remove_entries();
    if (result.ok())
        result = keep_stock_of_closed_year(job);
    // The work on the stock answers ok when it is stopped. Without this question half of it would
    // be committed.
    if (result.ok() && job.stopped())
        result = cancelled;
    if (result.ok())
        result = change_status([&](auto status) {
            status.set(SYST::entry_date, proposed_date)
                .set(SYST::journal_printed_to, printed_to)
                .set(SYST::previous_year_open, false);
        });
    if (result.ok())
        result = keep_for_journal(late_turnover);
    if (result.ok())
        result = transaction.commit();
    // The words may tell of openings on a printed day, and those have been undone.
    if (!result.ok())
        outcome.words.clear();
    return result;
}

Result YearClosing::run()
{
    Result result = read_entries();
    if (result.ok())
        result = find_leftovers();
    if (result.ok())
        result = make_openings();
    // Without entries to remove nothing would be lost, so there is no copy and no need to hold the
    // archive.
    if (!result.ok() || entries.numbers.empty())
        return result.ok() ? turn_over() : result;
    if (!holds_the_archive())
        return refusal::closing_needs_archive;
    const std::string copy = name_of_copy();
    int pages = 0;
    result = copy_archive(copy, [&](int done, int total) {
        // A new phase begins when the total of pages is first known and again whenever it changes;
        // other calls only move the bar.
        if (std::exchange(pages, total) != total)
            job.phase(MGetString(text_id::CHcp), total);
        AdjustElabWindow(done);
        return !job.stopped();
    });
    if (!result.ok())
        return result;
    result = turn_over();
    if (result.ok())
        outcome.words = formatted(MGetString(text_id::CHwo), fs::path(copy).stem().string()) + outcome.words;
    else
        remove_copy(copy);
    return result;
}

ClosingOutcome close_previous_year(Job& job)
{
    // The closing works as from the current year, and the settings are set again after each change
    // of this flag. The old value comes back even after a success; the caller corrects it once it
    // has read the status.
    const bool worked_on_it = std::exchange(zrt_udp.previous_year, false);
    set_calculation_settings();
    YearClosing closing(job);
    closing.outcome.result = closing.run();
    zrt_udp.previous_year = worked_on_it;
    set_calculation_settings();
    return closing.outcome;
}

}
