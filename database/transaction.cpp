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
    return std::exchange(open, false) ? Exchange(Ask::commit_transaction).send() : Result(bad_argument);
}
