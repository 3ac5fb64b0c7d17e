#include "norvo/orders/prints/order_words.h"

#include "records/DBDF.h"

namespace norvo {

std::string titled(std::string_view title, const std::string& value)
{
    return value.find_first_not_of(' ') == std::string::npos ? "" : std::string(title) + " " + value;
}

std::string carrier_in_words(std::int32_t carried_by, const std::string& carrier)
{
    if (carried_by == DBDF::by_sender)
        return "Mittente";
    return carried_by == DBDF::by_recipient ? "Destinatario" : carrier;
}

}
