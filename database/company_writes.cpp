// A company file's writes, one inside the other, and what memory must forget when one of them is undone.
#include "database/company_file.h"

#include "database/client.h"
#include "database/log_file.h"

#include <sqlite3.h>

#include <algorithm>
#include <ranges>

namespace database {

// SQLite may give up the whole transaction by itself when the disk fails. Nothing inside it can go on then.
void CompanyFile::check_nothing_is_lost() const
{
    // Autocommit is on exactly when no transaction is open, which contradicts a write that is
    // still listed here.
    if (!writes.empty() && sqlite3_get_autocommit(connection.get()))
        Kt2ExcLeave(code::write_refused, 0);
}

Result CompanyFile::mend_log()
{
    const int written = write_log_again(connection.get());
    log_may_have_gap = written != SQLITE_OK;
    last_sync.reset();  // it has failed, or would do so
    return code_from_sqlite(written);
}

// Shared, so whoever still holds an old one can finish with it after mend_log has dropped it here.
std::shared_ptr<LogSync> CompanyFile::log_sync()
{
    if (!last_sync)
        last_sync = std::make_shared<LogSync>(sqlite3_db_filename(connection.get(), "main"));
    return last_sync;
}

void CompanyFile::begin()
{
    check_nothing_is_lost();
    // IMMEDIATE takes the write lock at once, so a busy file shows here and not halfway through
    // the work. Inner writes can share one name, as SQLite takes the latest savepoint that has it.
    execute(connection.get(), writes.empty() ? "BEGIN IMMEDIATE" : "SAVEPOINT inner");
    writes.emplace_back();
}

static int commit_whole(sqlite3* file, Until until)
{
    // Must live until COMMIT has returned, so it needs a name.
    const WholeCommit together(file, until);
    return sqlite3_exec(file, "COMMIT", nullptr, nullptr, nullptr);
}

void CompanyFile::commit(Until until)
{
    check_nothing_is_lost();
    if (log_may_have_gap)
        if (const Result mended = mend_log(); !mended.ok())
            Kt2ExcLeave(mended, 0);
    if (const int result = writes.size() == 1
            ? commit_whole(connection.get(), until)
            : sqlite3_exec(connection.get(), "RELEASE inner", nullptr, nullptr, nullptr);
        result != SQLITE_OK) {
        // Remembered so that the next commit or fold writes the log again first. The write stays
        // listed until roll_back_to undoes it.
        log_may_have_gap |= result == SQLITE_IOERR_FSYNC;
        leave(connection.get());
    }
    OpenWrite done = std::move(writes.back());
    writes.pop_back();
    if (!done.could_be_seen)  // else the writes inside it have done so
        stamp_changes(done);
    if (writes.empty())
        return;
    OpenWrite& outer = writes.back();
    // The outer write takes over what it would have to undo. merge keeps its own older values: if
    // it noted a count of 5 and the inner one 6, 5 remains. Order changes are appended, so their
    // sequence stays right.
    outer.could_be_seen = true;
    outer.tallies_before.merge(done.tallies_before);
    outer.changed_parts.merge(done.changed_parts);
    std::ranges::move(done.order_changes, std::back_inserter(outer.order_changes));
}

void CompanyFile::roll_back_to(std::size_t depth)
{
    answered_after = -1;
    for (; writes.size() > depth; writes.pop_back()) {
        forget(writes.back());
        // ROLLBACK TO leaves its savepoint open, hence the RELEASE. If undoing fails, the whole
        // transaction is given up, and check_nothing_is_lost stops outer writes that try to go on.
        const char* undo = writes.size() == 1 ? "ROLLBACK" : "ROLLBACK TO inner; RELEASE inner";
        if (sqlite3_exec(connection.get(), undo, nullptr, nullptr, nullptr) != SQLITE_OK)
            sqlite3_exec(connection.get(), "ROLLBACK", nullptr, nullptr, nullptr);
    }
}

// One stamp for the whole write, kept by archive number, so homes and keys of an archive share it.
void CompanyFile::stamp_changes(const OpenWrite& write)
{
    ++last_stamp;
    for (const auto& [part, before] : write.changed_parts) {
        const auto number = static_cast<std::size_t>(part >> archive_shift);
        stamps.resize(std::max(stamps.size(), number + 1));
        stamps[number] = last_stamp;
    }
}

bool CompanyFile::is_being_changed(const Archive& archive) const
{
    return std::ranges::any_of(writes, [&](const OpenWrite& write) {
        // Parts sort by archive number first, so the first one not below this archive's start
        // tells whether there is any.
        const auto part = write.changed_parts.lower_bound(std::int64_t {archive.number} << archive_shift);
        return part != write.changed_parts.end() && part->first >> archive_shift == archive.number;
    });
}

void CompanyFile::forget(const OpenWrite& write)
{
    if (write.could_be_seen)
        stamp_changes(write);
    for (const auto& [part, tally] : write.tallies_before)
        tallies[part] = tally;
    // If an inner write was completed, somebody may have remembered its count. With 7 before and 9
    // now it goes on to 10, since going back to 7 would let 9 come up again for other contents.
    for (const auto& [part, before] : write.changed_parts)
        change_counts[part] = write.could_be_seen ? change_counts[part] + 1 : before;
    // Newest first, each undone by its opposite. An order that was counted during the write rests
    // on its contents and is dropped.
    for (const OrderChange& change : write.order_changes | std::views::reverse) {
        const auto order = orders.find(change.part);
        if (order == orders.end())
            continue;
        if (change.kind == OrderChange::Kind::counted)
            orders.erase(order);
        else if (change.kind == OrderChange::Kind::added)
            order->second.removed(change.entry);
        else
            order->second.added(change.entry);
    }
}

void CompanyFile::note_change(std::int64_t part)
{
    // Noted before the count goes up; later changes in the same write leave the first value alone.
    if (!writes.empty())
        writes.back().changed_parts.try_emplace(part, change_counts[part]);
    ++change_counts[part];
}

void CompanyFile::note_change(OrderChange change)
{
    if (!writes.empty())
        writes.back().order_changes.push_back(std::move(change));
}

static constexpr int worth_folding = 1'000;  // pages
static constexpr int very_long = 8'000;

// When it fails, all is still in the log.
void CompanyFile::fold()
{
    if (log_may_have_gap && !mend_log().ok())
        return;
    // PASSIVE waits for nobody and folds what it can; the rest is left for another time.
    const int result
        = sqlite3_wal_checkpoint_v2(connection.get(), nullptr, SQLITE_CHECKPOINT_PASSIVE, nullptr, nullptr);
    log_may_have_gap |= result == SQLITE_IOERR_FSYNC;
}

void CompanyFile::watch_log()
{
    // SQLite calls this after a commit and keeps the bare pointer, so the object must not move
    // while the connection is open. An error returned here would reach the committer although the
    // write is done, hence SQLITE_OK.
    sqlite3_wal_hook(
        connection.get(),
        [](void* self, sqlite3*, const char*, int pages) {
            auto& file = *static_cast<CompanyFile*>(self);
            file.log_length = pages;
            if (pages >= very_long)
                file.fold();
            return SQLITE_OK;
        },
        this);
}

void CompanyFile::fold_log()
{
    if (log_length < worth_folding)
        return;
    // Reset even if folding fails; the hook gives the true length at the next commit.
    log_length = 0;
    fold();
}

bool CompanyFile::write_lightly(const std::function<void()>& work)
{
    try {
        begin();
        work();
        commit(Until::in_log);
        return true;
    } catch (...) {  // whatever it is
        // Depth 0 undoes every open write, also one that was begun outside this call.
        roll_back_to(0);
        return false;
    }
}

}
