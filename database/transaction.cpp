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
    if (!open)
        return bad_argument;
    if (const Result missed = answers.result(); !missed.ok())
        return missed;
    open = false;
    return Exchange(Ask::commit_transaction).send();
}
