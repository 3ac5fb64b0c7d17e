// Cards that a test writes as if somebody had typed them whole.
#pragma once

#include "database/records.h"

// Adds the card, or puts it in the place of the stored one. It comes back as it was stored. Answers its
// number.
template <class Head, class Row> Result put_card(WholeCard<Head, Row>& card)
{
    const std::int32_t number = card.number();
    if (number == 0)
        return add_card(card);
    const Result changed
        = change_card<Head, Row>(number, [&](WholeCard<Head, Row>& stored) { return stored = card, 0; });
    const Result read = changed.ok() ? read_card(number, card) : changed;
    return read.ok() ? changed : read;
}
