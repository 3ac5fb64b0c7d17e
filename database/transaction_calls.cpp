// A session's transactions. The outermost one keeps the file for that session until it ends.
#include "database/calls.h"
#include "database/door.h"
#include "database/network/codes.h"

#include <ranges>

namespace database {

// A failed transaction answers with its own failure first, so each write meant for it gets the
// reason why it couldn't begin.
std::int32_t refusal_of_writes(const Engine& engine, const Session& session)
{
    if (!session.transactions.empty() && session.transactions.back().failure != 0)
        return session.transactions.back().failure;
    return engine.writer == 0 || engine.writer == session.id ? 0 : code::archive_busy;
}

Until awaited_by(const Session& session)
{
    return session.is_remote() ? Until::in_log : Until::on_disk;
}

// One that can't begin counts all the same: the writes meant for it must not be stored one by one.
std::int32_t begin_transaction(Call& call)
{
    if (call.session.transactions.size() >= deepest_transaction)
        return table_full;
    // The depth is taken before begin(), so rolling back to it undoes this transaction and leaves
    // those around it. The failure of an outer one is taken over here, which makes everything
    // nested in it fail too.
    OpenTransaction transaction {refusal_of_writes(call.engine, call.session), call.file.depth()};
    if (!may_hold_file(call.session))
        transaction.failure = code::not_permitted;
    try {
        if (transaction.failure == 0) {
            call.file.begin();
            call.engine.writer = call.session.id;
            call.engine.writer_thread = std::this_thread::get_id();
        }
    } catch (const LeaveException& failure) {
        transaction.failure = failure.code;
    }
    call.session.transactions.push_back(transaction);
    return transaction.failure;
}

// Locks marked for release are held until the outermost transaction ends. The writer is cleared
// only if it is this session, since a transaction that failed to begin may end while another
// session writes.
static void close_innermost(Engine& engine, Session& session)
{
    session.transactions.pop_back();
    if (!session.transactions.empty())
        return;
    if (engine.writer == session.id)
        engine.writer = 0;
    for (const RecordPlace& place : std::exchange(session.to_unlock, {}))
        if (engine.locks.release(place, session.id))
            session.seen.erase(place);
}

void give_up_transaction(Engine& engine, Session& session)
{
    // One that failed never began in the file, so there is nothing to roll back. The reference is
    // good only until close_innermost removes the entry.
    const OpenTransaction& transaction = session.transactions.back();
    if (transaction.failure == 0)
        engine.file.roll_back_to(transaction.depth);
    // Undone in reverse, the latest step first.
    for (const auto& forget : transaction.to_forget | std::views::reverse)
        forget();
    close_innermost(engine, session);
}

static std::int32_t store_innermost(Call& call)
{
    if (const std::int32_t failure = call.session.transactions.back().failure)
        return failure;
    try {
        call.file.commit(awaited_by(call.session));
        return 0;
    } catch (const LeaveException& failure) {
        return failure.code;
    }
}

std::int32_t commit_transaction(Call& call)
{
    auto& transactions = call.session.transactions;
    if (transactions.empty())
        return bad_argument;
    if (const std::int32_t failure = store_innermost(call)) {
        // From three levels, the failed one and the two around it are all rolled back, and then
        // two entries with the failure are put in place. The client's later commits or
        // cancellations still find their level, and its writes are refused until then.
        const std::size_t outer = transactions.size() - 1;
        give_up_transaction(call.engine, call.session);
        if (call.ask.is_unheard) {  // then those around it must not go on as if nothing had happened
            while (!transactions.empty())
                give_up_transaction(call.engine, call.session);
            transactions.assign(outer, {failure});
        }
        return failure;
    }
    // An inner commit can still be undone by the outer one, so its steps of undoing move there,
    // behind those already noted, which keeps their order.
    if (transactions.size() > 1)
        std::ranges::move(
            transactions.back().to_forget, std::back_inserter(transactions.end()[-2].to_forget));
    close_innermost(call.engine, call.session);
    return 0;
}

std::int32_t cancel_transaction(Call& call)
{
    if (call.session.transactions.empty())
        return bad_argument;
    give_up_transaction(call.engine, call.session);
    return 0;
}

}
