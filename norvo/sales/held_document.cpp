/*
 * Reads a document under its lock for work on many of them, and tells whether it passes the
 * conditions or has changed since it was seen.
 */
#include "norvo/sales/held_document.h"

#include "common/batches.h"
#include "database/records.h"
#include "norvo/cards/held_card.h"

namespace norvo {

bool passes_conditions(const Conditions& conditions, DocumentHead head)
{
    if (!conditions.any())
        return true;
    const auto customer = find_record(DBCF::by_code(head[DBDF::party]));
    return conditions.pass(head) && (!customer || conditions.pass(customer));
}

Result hold_document(std::int32_t internal_number, RecordLock& lock, Document& document)
{
    const Result held = hold_card(DBDF::code, internal_number, lock);
    return held.ok() ? read_card(internal_number, document) : held;
}

Result hold_unchanged(const Document& seen, RecordLock& lock)
{
    Document stored;
    // The lock comes before the comparison, so that nobody can change the document between it and
    // the writing.
    if (const Result held = hold_document(seen.number(), lock, stored); !held.ok())
        return held;
    return stored.head == seen.head && stored.rows == seen.rows ? 0 : refusal::changed_since_print;
}

}
