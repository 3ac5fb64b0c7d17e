/*
 * Walks an XML document in its own order and gathers the items ordered in it. elab_element_names
 * visits each element before its children and passes it to take, which keeps the fields it knows
 * by their name and their parent's name. The state lives on between elements, so the order of the
 * walk matters: a material closes the item that the fields before it have built up.
 */
#include "norvo/partners/contracts/sap_orders.h"

#include "kt4/base/text.h"
#include "norvo/exchange/plain_text.h"

namespace norvo::contracts {

static std::string_view name_of(const xmlNode* node)
{
    return node && node->type == XML_ELEMENT_NODE ? reinterpret_cast<const char*>(node->name) : "";
}

void SapOrders::elab_element_names(const XmlDocument& document, const xmlNode* first)
{
    for (const xmlNode* node = first; node; node = node->next) {
        if (node->type != XML_ELEMENT_NODE)
            continue;
        take(name_of(node->parent), name_of(node), Kt4xmlNodeListGetString(document, node->children));
        elab_element_names(document, node->children);
    }
}

// A text may stand on a line of its own.
static std::string_view without_blanks_around(std::string_view text)
{
    constexpr std::string_view blanks = " \t\r\n";
    // In a text of blanks alone both searches find nothing: min then removes it all, and below
    // npos + 1 gives a length of 0.
    text.remove_prefix(std::min(text.find_first_not_of(blanks), text.size()));
    return text.substr(0, text.find_last_not_of(blanks) + 1);
}

void SapOrders::take(std::string_view parent, std::string_view name, std::string_view whole)
{
    const std::string_view text = without_blanks_around(whole);
    const auto keep = [&](std::string& place, Seen mark, std::size_t width) {
        place = trim(first_letters(text, width));
        seen |= mark;
    };
    // Of a quantity only the whole part is kept: "12.000" has its point at 2 and becomes "12";
    // without a point up to 15 characters stay.
    if (name == "BELNR" && parent == "E1EDK01")
        keep(current.order, order, 10);
    else if (name == "POSEX" && parent == "E1EDP01")
        keep(current.item, item, 5);
    else if (name == "MENGE" && parent == "E1EDP01")
        keep(current.quantity, quantity, std::min<std::size_t>(text.find('.'), 15));
    else if (name == "NAME3" && (parent == "E1EDPA1" || parent == "E1EDKA1"))
        keep(last_destination, destination, 6), current.destination = last_destination;
    else if (name == "IDTNR" && parent == "E1EDP19")
        keep(current.material, material, 18), finish_item();
}

// The first material ends an item. Without a destination of its own it goes to the last one.
void SapOrders::finish_item()
{
    if (!(seen & destination) && !last_destination.empty()) {
        current.destination = last_destination;
        seen |= destination;
    }
    if (seen != all)
        return;
    items.push_back(current);
    // The order's number holds for all its items; the other marks are cleared so that the next
    // item can't pass with fields of this one.
    seen = order;
}

}
