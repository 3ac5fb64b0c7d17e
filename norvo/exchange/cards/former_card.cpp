/*
 * Sums up a stored card, its head first and then its rows in order, so that two sums tell whether
 * it has changed.
 */
#include "norvo/exchange/cards/former_card.h"

#include "database/records.h"
#include "norvo/exchange/cards/card_marks.h"

namespace norvo {

std::string sum_of_card(Code archive, std::int32_t number)
{
    database::CardImage image;
    if (number == 0 || !database::read_card_image(archive, number, image).ok())
        return {};
    MarkSum sum;
    sum.add(ConstBytes(image.head));
    for (const auto& row : image.rows)
        sum.add(ConstBytes(row));
    return sum.digits(16);
}

}
