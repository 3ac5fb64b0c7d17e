/*
 * Takes an archive's records through a caller's change, company by company, inside one
 * transaction. The constructor opens the session that everything else goes through; in_company
 * makes a company current and runs the work, which reads and writes records by their ids. A
 * failure in result stops later companies and the commit, while failures of single records are
 * only noted. commit comes last and once, as it lets go of the transaction and the session.
 */
#include "norvo/upkeep/upgrades/record_walk.h"

#include "database/archive.h"
#include "kt4/files/keys.h"
#include "norvo/session/company_records.h"
#include "norvo/session/records.h"
#include "norvo/session/sharing.h"

namespace norvo {

RecordWalk::RecordWalk(std::string_view title)
    : title(title)
    , window(title, 1)
    , session(std::in_place, 1)
    , result(session->result())
{
    // Without a session there is no transaction. A failed result never turns ok again, so commit
    // doesn't reach into the empty optional.
    if (!result.ok())
        return;
    silence.emplace();
    transaction.emplace();
}

void RecordWalk::in_company(int company, const std::function<void()>& work)
{
    if (!result.ok())
        return;
    current = company;
    result = ZRTClientSetCurrentAzienda(company);
    const auto status = record_by_id<SYST::Stored>(company);
    if (result.ok() && !status)
        result = status.result;
    separated = status[SYST::separate_archives];
    if (result.ok())
        work();
}

void RecordWalk::in_each_company(const std::function<void()>& work)
{
    // A count of 0 still gives company 1 its pass; a count of 3 gives 1, 2 and 3.
    for (int company = 1; company <= std::max(1, common_data()[CMMN::companies]); ++company)
        in_company(company, work);
}

bool RecordWalk::is_separate(Code archive) const
{
    return xx_is_separate_db(archive, separated);
}

bool RecordWalk::is_due(Code archive)
{
    // Asking uses up a shared archive's turn: the first call gets true, later ones false, even
    // within the same company. A separate archive never enters the set.
    return is_separate(archive) || shared_ones_done.insert(archive).second;
}

void RecordWalk::say(std::string_view what, int total)
{
    window.begin_phase(title + ' ' + std::string(what), total);
}

void RecordWalk::note(Code archive, Result failure)
{
    if (!failure.ok())
        failures.emplace(archive, failure);
}

void RecordWalk::need(Result step)
{
    if (result.ok() && !step.ok())
        result = step;
}

void RecordWalk::change(
    Code archive, std::string_view what, const std::function<bool(std::span<std::byte>)>& change)
{
    if (!is_due(archive))
        return;
    say(what, get_num_in_file(archive));
    change_all(archive, change);
}

// A change may move a record in its keys, so all of them are listed first.
static std::vector<std::int32_t> all_records(Code archive, Result& result)
{
    constexpr int most_damaged = 1000;  // then it isn't a few records, but the file
    const database::NamesDamage told_afterwards;
    std::vector<std::int32_t> ids;
    int damaged = 0;
    KeyEntry entry {};
    for (std::int32_t row = 1; damaged < most_damaged; ++row) {
        const Result found = ZRTGetKey(archive, 1, key_nth, row, entry);
        if (found.ok())
            ids.push_back(BTGetReference(entry));
        else if (found == database::code::archive_damaged)
            ++damaged, result = found;
        else if (found == database::code::end_of_walk)
            break;
        else
            return result = found, ids;
    }
    return ids;
}

void RecordWalk::change_all(Code archive, const std::function<bool(std::span<std::byte>)>& change,
    const std::function<void(Result)>& refused)
{
    Result listed;
    std::vector<std::byte> record(database::find_archive(archive)->length);
    for (const std::int32_t id : all_records(archive, listed)) {
        step();
        const Result read = [&] {
            const database::NamesDamage told_afterwards;
            return ZRTGetArchFromREFRecID(archive, id, 0, record);
        }();
        // None of these branches touches result, so a bad record doesn't keep the others from
        // being stored.
        if (!read.ok())
            note(archive, read);
        else if (!change(record))
            continue;
        else if (const Result written = ZRTPutArchFromREFRecID(archive, id, 0, record);
                 refused && !written.ok())
            refused(written);
        else
            note(archive, written);
    }
    // Noted last, since note keeps an archive's first failure: one met at a single record goes
    // before one from the listing.
    note(archive, listed);
}

Result RecordWalk::commit()
{
    if (result.ok())
        result = transaction->commit();
    // All three end before the messages below, which follow only if everything was stored.
    transaction.reset();
    silence.reset();
    session.reset();
    for (const auto& [archive, failure] : failures)
        if (result.ok())
            Kt2Err(failure, id("PUTR"), database::find_archive(archive)->name, 0);
    return result;
}

}
