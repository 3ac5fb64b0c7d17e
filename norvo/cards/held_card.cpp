/*
 * Finds out whether a card is free for work, first in this program's own card window and then by
 * taking its record lock.
 */
#include "norvo/cards/held_card.h"

#include "common/errors.h"
#include "database/client.h"
#include "norvo/cards/card_window.h"

namespace norvo {

bool is_edited_here(Code code, std::int32_t number)
{
    const archinfo* archive = getnamedarchinfo(code);
    const CardWindow* window = archive ? open_card_window(*archive) : nullptr;
    return window && window->card.state() == CardState::editing && window->card.id() == number;
}

Result hold_card(Code archive, std::int32_t number, RecordLock& lock)
{
    if (is_edited_here(archive, number))
        return refusal::card_in_use;
    const Result locked = lock.take(archive, number, nullptr);
    // Both obstacles give the same refusal; other results of the lock pass through.
    return locked == database::code::held_elsewhere ? Result(refusal::card_in_use) : locked;
}

}
