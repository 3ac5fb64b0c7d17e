#include "norvo/sales/held_document.h"

#include "common/batches.h"
#include "common/errors.h"
#include "database/records.h"
#include "norvo/cards/card_window.h"

namespace norvo {

bool passes_conditions(const Conditions& conditions, DocumentHead head)
{
    if (!conditions.any())
        return true;
    const auto customer = find_record(DBCF::by_code(head[DBDF::party]));
    return conditions.pass(head) && (!customer || conditions.pass(customer));
}

static bool is_edited_here(std::int32_t internal_number)
{
    const archinfo* archive = getnamedarchinfo(DBDF::code);
    const CardWindow* window = archive ? open_card_window(*archive) : nullptr;
    return window && window->card.state() == CardState::editing && window->card.id() == internal_number;
}

Result hold_document(std::int32_t internal_number, RecordLock& lock, Document& document)
{
    if (is_edited_here(internal_number))
        return refusal::card_in_use;
    if (const Result locked = lock.take(DBDF::code, internal_number, nullptr); !locked.ok())
        return locked == database::code::held_elsewhere ? Result(refusal::card_in_use) : locked;
    return read_card(internal_number, document);
}

Result hold_unchanged(const Document& seen, RecordLock& lock)
{
    Document stored;
    if (const Result held = hold_document(seen.number(), lock, stored); !held.ok())
        return held;
    return stored.head == seen.head && stored.rows == seen.rows ? 0 : refusal::changed_since_print;
}

}
