/*
 * Adds one tabbed line for a serial number to text that the caller gathers and writes. It reads
 * nothing itself: serial, document and order come ready in the structure, and a blank order still
 * gives a line, marked "Acquisto".
 */
#include "norvo/sales/lots/contract_serial.h"

#include "kt4/base/text.h"
#include "norvo/prints/selection.h"
#include "norvo/session/tabbed_line.h"

void exp_kpz_new_sn_one_rec(std::string& file, const norvo::ContractSerial& serial, std::string_view maker)
{
    using namespace norvo::tabbed;
    constexpr std::string_view reseller = "Tolvanek SpA";
    constexpr std::string_view causal_of_trial = "9030";
    constexpr std::size_t place_width = 50;
    const auto& order = serial.order;
    const std::string day = serial.date == 0 ? "00/00/0000" : norvo::day_in_words(serial.date);
    std::string ordered_on = serial.ordered_on;
    // Ten blanks, the default, come out as "  /  /    ". A text shorter than six characters would
    // be written past its end.
    ordered_on[2] = ordered_on[5] = '/';
    const std::string place = std::string(order.characters(DBOR::destination_town)) + " "
        + whole(order, DBOR::destination_address);
    file += line({std::string(reseller), serial.document, day, whole(order, DBOR::their_reference),
        ordered_on, from_utf8(maker), serial.description, serial.serial, wide(place, place_width),
        order[DBOR::causal] == causal_of_trial ? "Presa visione" : "Acquisto"});
}
