/*
 * Finds out which cards of an earlier import can go, and deletes them once the person agrees.
 * `replaced_card` gives a card a `remove` function only if `may_go` lets it, and `settle_replaced`
 * sorts by that, asks a single time and calls the functions.
 */
#include "norvo/upkeep/replaced_cards.h"

#include "common/upkeep.h"
#include "database/records.h"
#include "database/transaction.h"
#include "norvo/cards/card.h"
#include "norvo/cards/deletion.h"
#include "norvo/cards/handed_over.h"
#include "norvo/cards/held_card.h"
#include "norvo/exchange/cards/former_card.h"
#include "norvo/session/alerts.h"
#include "norvo/upkeep/import_outcome.h"

namespace norvo {

static bool may_go(const archinfo& archive, const FormerCard& card)
{
    // The first refusal ends the chain. The sum must equal the one kept in `card`, so a card
    // changed since then stays.
    return get_permission(archive.code, right::remove) != 0 && !is_edited_here(archive.code, card.number)
        && sum_of_card(archive.code, card.number) == card.sum
        && pgmcode_is_ok(get_extra_proc(archive.code)->may_delete(card.number)).ok()
        && ZRTAskDelete(archive.code, card.number) == 0 && as_it_left(archive, card.number).empty();
}

std::optional<ReplacedCard> replaced_card(
    const archinfo& archive, const FormerCard& card, const std::string& name)
{
    if (sum_of_card(archive.code, card.number).empty())
        return {};
    ReplacedCard replaced {name};
    if (may_go(archive, card))
        replaced.remove = [&archive, card]() -> Result {
            // Opened before the second check, so that check and deletion belong to the same
            // transaction.
            Transaction whole;  // a colleague may have used it while the person was asked
            if (!may_go(archive, card))
                return database::code::write_refused;
            const Result removed = dbx_do_deletefiles(archive, card.number);
            return removed.ok() ? whole.commit() : removed;
        };
    return replaced;
}

ReplacedCards settle_replaced(const std::vector<ReplacedCard>& cards)
{
    ReplacedCards outcome;
    std::vector<std::string> unused;
    for (const ReplacedCard& card : cards)
        (card.remove ? unused : outcome.used).push_back(card.name);
    if (unused.empty()
        || !agreed(MGetString(text_id::TXRP, {std::to_string(unused.size()), first_of(unused, 5, "\n")}),
            "&Elimina quelle di prima", "&Tieni anche quelle"))
        return outcome;
    for (const ReplacedCard& card : cards) {
        if (!card.remove)
            continue;
        // A deletion refused at this late point moves the card to those that stay, and the others
        // still go.
        if (card.remove().ok())
            ++outcome.removed;
        else
            outcome.used.push_back(card.name);
    }
    return outcome;
}

}
