// Several writes as one: all are stored, or none.
//
//     Transaction transaction;
//     if (const Result written = write_record(customer); !written.ok())
//         return written;
//     ...
//     return transaction.commit();
//
// Transactions nest: an inner one that is given up takes back its own writes alone, and what it commits
// stands or falls with the outer one. Other sessions can read meanwhile, but their writes wait: ask the user
// nothing while one is open.
#pragma once

#include "database/network/traffic.h"
#include "kt4/base/error.h"

class Transaction {
public:
    // Waits for another session's transaction to end. When it can't begin, every write inside it and its
    // commit answer why.
    Transaction();
    ~Transaction();  // undoes what isn't committed
    Transaction(const Transaction&) = delete;
    Transaction& operator=(const Transaction&) = delete;

    // Once. The outermost one is on the disk when this comes back; after a failure nothing of it remains. It
    // fails too when something that was read since the start had no answer: what was written may rest on it.
    Result commit();

private:
    const database::AnswerWatch answers;
    bool open = true;
};
