/*
 * Turns fields of an order's head into short Italian phrases for the prints: which order it is,
 * and its terms of payment, discount, currency and transport.
 */
#include "norvo/orders/prints/order_words.h"

#include "common/order-jobs.h"
#include "norvo/prints/selection.h"
#include "norvo/session/session.h"
#include "records/DBDF.h"

namespace norvo {

std::string titled(std::string_view title, const std::string& value)
{
    // A value of spaces alone counts as none and takes its title with it: "Sconto" with "10" gives
    // "Sconto 10", with "  " it gives "".
    return value.find_first_not_of(' ') == std::string::npos ? "" : std::string(title) + " " + value;
}

std::string order_in_words(std::int32_t internal_number, TradeHead order)
{
    const std::int32_t number = order[&OfHead::number];  // a draft has none
    return MGetString(text_id::EVor,
        {number == 0 ? "da confermare" : std::to_string(number), day_in_words(order[&OfHead::date]),
            std::to_string(internal_number)});
}

static std::string carrier_in_words(TradeHead order)
{
    // The two coded carriers win over the typed text, which serves for any other code.
    if (order[&OfHead::carried_by] == DBDF::by_sender)
        return "Mittente";
    return order[&OfHead::carried_by] == DBDF::by_recipient ? "Destinatario" : order[&OfHead::carrier_text];
}

std::string terms_in_words(TradeHead order)
{
    return joined_words(
        {titled("Pagamento", order[&OfHead::payment]), titled("Sconto", order[&OfHead::discount]),
            titled("Valuta", order[&OfHead::currency]), titled("Trasporto:", carrier_in_words(order))});
}

}
