#include "database/transaction.h"

#include "database/exchange.h"

#include <utility>

using database::Ask;
using database::Exchange;

Transaction::Transaction()
{
    ignore(Exchange(Ask::begin_transaction).send(), "its writes and its commit answer the failure");
}

Transaction::~Transaction()
{
    if (open)
        ignore(Exchange(Ask::cancel_transaction).send(), "a session that is gone has left nothing");
}

Result Transaction::commit()
{
    if (!std::exchange(open, false))
        return bad_argument;
    const Result missed = answers.result();
    if (missed.ok())
        return Exchange(Ask::commit_transaction).send();
    ignore(Exchange(Ask::cancel_transaction).send(), "a session that is gone has left nothing");
    return missed;
}
