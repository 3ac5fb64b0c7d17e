/*
 * Keeps three records of the company as files and brings them back. One table pairs each file with
 * the session's copy, and both directions walk it. Bringing back reads the records anew, compares
 * the years, lays the files over the session's copies, writes these in one transaction and reads
 * once more, so that the session ends with what the archive really holds.
 */
#include "norvo/upkeep/record_dump.h"

#include "common/transfers.h"
#include "database/client.h"
#include "database/transaction.h"
#include "kt4/files/replace.h"
#include "norvo/prints/job.h"
#include "norvo/session/alerts.h"
#include "norvo/session/company_data.h"
#include "norvo/session/company_records.h"
#include "norvo/session/paths.h"

#include <algorithm>
#include <filesystem>

namespace norvo {

namespace {

// `copy` gives a view of the session's own bytes, not a duplicate: what is written through it
// changes the session.
struct Kept {
    const char* file;
    std::span<std::byte> (*copy)();
};

// check_year takes the first entry for the company's record and the second for the status, so
// their order is fixed.
constexpr Kept kept_records[] = {
    {"tbut.dump", [] { return std::span<std::byte>(zrt_udp.company_record); }},
    {"syst.dump", [] { return std::span<std::byte>(zrt_udp.status); }},
    {"cofix.dump", [] { return std::span<std::byte>(zrt_udp.fixed_codes); }},
};

}

static FileSpec path_of(const Kept& record)
{
    return program_folder() + '/' + record.file;
}

Result dump_tbut_syst_cofix()
{
    if (const Result read = read_company_records(); !read.ok())
        return read;
    for (const Kept& record : kept_records)
        if (const Result written = replace_file(path_of(record), record.copy()); !written.ok())
            return written;
    return 0;
}

// A file shorter than the record changes nothing, not even in part; of a longer one the rest is
// ignored.
static bool read_over(const Kept& record, std::span<std::byte> copy)
{
    std::vector<std::byte> content;
    if (!read_file(path_of(record), content).ok() || content.size() < copy.size())
        return false;
    std::copy_n(content.begin(), copy.size(), copy.begin());
    return true;
}

// A year that was opened or closed since has moved figures on all cards: these records alone can't go back.
static Result check_year()
{
    // The files are read into local copies, so the session is untouched if the answer is no. A
    // file that can't be read raises no objection.
    Record<TBUT::Stored> company;
    auto status = zrt_udp.status;
    const auto now = company_record();
    // Refused when the two periods from UTIC to UTFC don't meet: one kept for January to December
    // against one that begins the next January.
    const bool other_dates = read_over(kept_records[0], company.bytes())
        && (company[TBUT::UTFC] < now[TBUT::UTIC] || company[TBUT::UTIC] > now[TBUT::UTFC]);
    const bool other_state = read_over(kept_records[1], status)
        && RecordView<SYST::Stored>(status)[SYST::previous_year_open]
            != company_status()[SYST::previous_year_open];
    return other_dates || other_state ? Result {refusal::kept_in_another_year} : Result {0};
}

static Result write_company_records()
{
    Transaction transaction;
    // The list is built before the loop begins, so all three writes are tried even if the first
    // fails. A failure returns before the commit.
    for (const Result written :
        {ZRTPutRecordFromRecID(TBUT::code, zrt_udp.company + 1, zrt_udp.company_record),
            ZRTWrite_Systatus(zrt_udp.status),
            ZRTPutRecordFromRecID(TBXF::code, zrt_udp.company + 1, zrt_udp.fixed_codes)})
        if (!written.ok())
            return written;
    return transaction.commit();
}

Result read_tbut_syst_cofix()
{
    if (const Result read = read_company_records(); !read.ok())
        return read;
    if (const Result same = check_year(); !same.ok())
        return same;
    // Counting is needed here: a search for any file would stop at the first one found and leave
    // the others unread.
    const auto found = std::ranges::count_if(
        kept_records, [](const Kept& record) { return read_over(record, record.copy()); });
    if (found == 0)
        return file_error::not_found;
    const Result written = write_company_records();
    const Result back = read_company_records();  // also what a refused write has left as it was
    set_calculation_settings();
    return written.ok() ? back : written;
}

// ---- The menu lines

void keep_company_records()
{
    if (tell_failure(dump_tbut_syst_cofix(), MGetString(text_id::DUMN)).ok())
        say_outcome(MGetString(text_id::DUMY, {program_folder()}));
}

void bring_company_records_back()
{
    // Looked up before asking, so nobody confirms a step that has no files to work with.
    const auto is_there = [](const Kept& record) { return std::filesystem::exists(path_of(record)); };
    if (std::ranges::none_of(kept_records, is_there)) {
        ignore(tell_failure(file_error::not_found, MGetString(text_id::RDUN)), "it is told");
        return;
    }
    Record<TBUT::Stored> company;
    // Read into a record of its own, as the user may still say no. "?" stands for a first file
    // that is missing or too short.
    const std::string name = read_over(kept_records[0], company.bytes()) ? company[TBUT::UTDE] : "?";
    if (!agreed(MGetString(text_id::RDUQ, {name, company_record()[TBUT::UTDE]}), "&Riprendi"))
        return;
    if (tell_failure(read_tbut_syst_cofix(), MGetString(text_id::RDUN)).ok())
        say_outcome(MGetString(text_id::RDUY));
}

}
