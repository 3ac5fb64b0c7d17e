/*
 * Sends the start, commit and cancellation of a transaction to the engine, tied to the life of an
 * object.
 */
#include "database/transaction.h"

#include "database/engine_call.h"

#include <utility>

using database::Ask;
using database::EngineCall;

Transaction::Transaction()
{
    ignore(EngineCall(Ask::begin_transaction).send(), "its writes and its commit answer the failure");
}

Transaction::~Transaction()
{
    if (open)
        ignore(EngineCall(Ask::cancel_transaction).send(), "a session that is gone has left nothing");
}

Result Transaction::commit()
{
    // Cleared before anything is sent, so a second commit is refused and the destructor sends no
    // cancellation after a commit, even a failed one.
    if (!std::exchange(open, false))
        return bad_argument;
    const Result missed = answers.result();
    if (missed.ok())
        return EngineCall(Ask::commit_transaction).send();
    ignore(EngineCall(Ask::cancel_transaction).send(), "a session that is gone has left nothing");
    return missed;
}
