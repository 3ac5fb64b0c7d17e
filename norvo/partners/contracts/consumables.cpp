// A bank's supplies, item by item. The whole file is checked first; then items that follow each other for one
// destination become its two orders.
#include "common/contracts.h"
#include "common/partners.h"
#include "database/records.h"
#include "database/shared_keys.h"
#include "kt4/base/format.h"
#include "kt4/base/text.h"
#include "norvo/partners/contracts/order_lines.h"
#include "norvo/partners/contracts/order_rows.h"
#include "norvo/partners/contracts/run.h"
#include "norvo/partners/contracts/sap_orders.h"
#include "norvo/partners/references.h"
#include "norvo/prints/job.h"
#include "norvo/session/session.h"
#include "rules/working_days.h"

#include <algorithm>
#include <map>
#include <optional>

namespace norvo::contracts {

using rules::Dec;

// Both kinds of file end as the same items, so the steps behind this needn't know which it was.
static LinesRead<OrderedItem> read_items(const std::string& path, bool is_xml, PartnerJournal& journal)
{
    if (!is_xml)
        return read_lines<OrderedItem>(path, journal, [](FieldReader& fields) {
            OrderedItem item;
            item.order = fields.text(10);
            item.item = fields.text(5);
            item.destination = fields.code(6);
            item.material = fields.code(18);
            // Taken as a code because FieldReader::quantity reads whole numbers alone and would
            // refuse "0,5"; quantity_in makes a figure of it later.
            item.quantity = fields.code(15);
            return item;
        });
    const XmlDocument document = Kt4xmlReadFile(path);
    SapOrders orders;
    // Without a document there are no items, and can_be_taken then refuses the file as one without
    // orders.
    if (document)
        orders.elab_element_names(document, Kt4xmlDocGetRootElement(document));
    return {orders.take_items()};
}

// "0,5" and "12". None for a blank one, and below zero.
static std::optional<Dec> quantity_in(const std::string& text)
{
    const auto figure = figure_in(text, rules::settings().quantity_decimals);
    // Zero passes. The sign is asked last, when there is surely a figure to ask.
    return text.empty() || !figure || figure->sign() < 0 ? std::nullopt : figure;
}

static Found<DBMG::Stored> find_supply(const std::string& code)
{
    return code.empty() ? Found<DBMG::Stored> {{}, database::code::key_not_found}
                        : find_in_use(as_on_file(DBMG::by_alternative_code, code));
}

static Found<DBCF::Stored> find_place(const std::string& code)
{
    Found<DBCF::Stored> place {{}, database::code::key_not_found};
    if (code.empty())
        return place;
    // A card in use wins over a deleted one: a match is replaced by the next until one isn't
    // deleted, and that one stays. Of a deleted card and two live ones behind it the first live
    // one is taken; if all are deleted, the last of them.
    for (const auto& party : scan(as_on_file(DBCF::by_other_code, code)))  // a key of the first letters alone
        if (utf8_to_capitals(party[DBCF::CFCA]) == utf8_to_capitals(code)
            && (!place || place[any_card::deleted]))
            place = {party, 0};
    return place;
}

// A week from now, and never on a day without work.
static DayNumber delivery_after(DayNumber day)
{
    // Seven days keep the weekday, so an order made on a Saturday would be delivered on a Saturday
    // without the correction.
    return rules::after_weekend(static_cast<DayNumber>(day + 7));
}

namespace {

class Consumables {
public:
    Consumables(const Flow& flow, PartnerJournal& journal, ContractOrders& orders)
        : flow(flow)
        , journal(journal)
        , orders(orders)
        , agreed(agreed_values(flow))
        , parties(parties_of(flow, agreed))
        , prefix(agreed.needed("prefisso"))
    {
        // Read here and not earlier, since the members above ask for their values first.
        orders.missing = agreed.missing();
    }

    Result kpz_crea_ordini_consumabili(const std::vector<OrderedItem>& items);

private:
    bool check(const OrderedItem& item, std::int32_t record);
    void name_twins(const std::vector<OrderedItem>& items);
    std::string successor_of(const std::string& code) const;
    Result add(const OrderedItem& item, std::int32_t record);
    Result write_all(const std::vector<OrderedItem>& items, Job& job);
    bool write(OrderWriter& writer, const std::string& destination);

    const Flow& flow;
    PartnerJournal& journal;
    ContractOrders& orders;
    // Must stay declared before parties and prefix: members are initialised in this order, and
    // both are read from it.
    FirmSettings agreed;
    const Parties parties;
    const std::string prefix;  // of our articles in the bank's codes
    // The orders being gathered for the current destination: add appends to them, write takes them
    // away.
    OrderPair pair;
};

}

// Looks for all faults of an item instead of stopping at the first, so that the journal names them
// together. Nothing is written here, and one false answer keeps the whole file from being written.
bool Consumables::check(const OrderedItem& item, std::int32_t record)
{
    const int refused_before = orders.refused;
    const auto refuse = [&](std::int32_t code, const std::string& what) {
        print_kpz_error_line(journal, code, what, record);
        // Set from the count at the start, not increased: an item with a wrong code and an unknown
        // destination takes the count from 0 to 1, not to 2.
        orders.refused = refused_before + 1;
    };
    if (!item.material.starts_with(prefix)) {
        refuse(-2, "Codice articolo senza premessa = " + item.material);
    } else {
        // The code as ordered, without the prefix; a replacement for it is looked up only in add.
        const std::string code = item.material.substr(prefix.size());
        if (const Result found = find_supply(code).result; !found.ok())
            refuse(found, formatted("Articolo non trovato err = %d codice = %s", found.code, code));
    }
    if (!find_place(item.destination))
        refuse(-3, "Destinatario non trovato codice = " + item.destination);
    if (!quantity_in(item.quantity))
        refuse(-4, MGetString(text_id::COQU, {item.quantity}));
    return orders.refused == refused_before;
}

// Stored in the order and searched for by name_twins. With other words here, orders already on
// file would no longer be recognised.
static std::string reference_to(const std::string& order)
{
    return "VS. ORD. XML " + order;
}

// Only tells of orders that the customer already has under the same reference; nothing is refused
// for it. It has to run before the writing, or it would find the new orders too.
void Consumables::name_twins(const std::vector<OrderedItem>& items)
{
    std::map<std::string, std::string> ordered;
    for (const OrderedItem& item : items)
        if (!item.order.empty())
            ordered.emplace(reference_to(item.order), item.order);
    // extract takes the reference out of the map, so an order number is named once even if several
    // orders on file carry it.
    for (const auto& known : scan(DBOR::by_party(parties.customer)))
        if (const auto twin = ordered.extract(known[DBOR::their_reference]))
            journal.add(twin_in_words(twin.mapped(), known));
}

// Some codes that the bank still orders have been replaced: "1234567890 > 1234567899, ..."
std::string Consumables::successor_of(const std::string& code) const
{
    for (const std::string& pair : agreed.list("sostituzioni")) {
        // Without a '>' the sign is put at the end: the whole entry is then the old code and its
        // successor is blank, which find_supply doesn't find. Replacements aren't followed
        // further: "A > B, B > C" turns A into B.
        const std::size_t sign = std::min(pair.find('>'), pair.size());
        if (utf8_to_capitals(trim_end(std::string_view(pair).substr(0, sign))) == utf8_to_capitals(code))
            return std::string(trim(std::string_view(pair).substr(std::min(sign + 1, pair.size()))));
    }
    return code;
}

// Appends one item to the pair being gathered, as an article and a row of text in both the sale
// and the purchase. It relies on check having passed for the item: the prefix is cut off and the
// quantity used without another test.
Result Consumables::add(const OrderedItem& item, std::int32_t record)
{
    const std::string code = successor_of(item.material.substr(prefix.size()));
    const auto article = find_supply(code);
    // Can still fail after the check, which saw the code as ordered and not its successor.
    if (!article) {
        print_kpz_error_line(journal, article.result, "non ho trovato il codice articolo - " + code, record);
        return article.result;
    }
    if (const std::string deleted = deletion_in_words(article); !deleted.empty())
        journal.add(deleted, record);
    const std::string name = create_xmlpos_string(item.order, item.item);
    RowPair rows = rows_of_article(article, *quantity_in(item.quantity),
        {.purchase_agreement = parties.purchase_agreement,
            .sale_agreement = parties.sale_agreement,
            .agent = parties.agent,
            .reference = name,
            .agreed_prices = flow.agreed_prices});
    // Replaces whatever cost rows_of_article has given the sold row.
    rows.sold.cost = article[DBMG::purchase_offer];
    const ContractRow text {.article = "#", .text = name};
    pair.sold.rows.insert(pair.sold.rows.end(), {std::move(rows.sold), text});
    pair.bought.rows.insert(pair.bought.rows.end(), {std::move(rows.bought), text});
    // Set again by each item, so the last one names the order: items of orders 45 and 46 for one
    // destination go out under 46. The text rows keep each item's own order.
    pair.sold.reference = reference_to(item.order);
    journal.add("preparata la riga d'ordine " + name, record);
    return 0;
}

// Completes the gathered pair with destination and delivery and writes it. False ends the run; a
// destination that isn't found costs only its own order.
bool Consumables::write(OrderWriter& writer, const std::string& destination)
{
    // Taken out and replaced at once, before anything can fail, so that rows of this destination
    // never get into the next order.
    OrderPair orders_of_place = std::exchange(pair, new_pair(flow, parties, today()));
    const auto place = find_place(destination);
    if (!place) {
        print_kpz_error_line(journal, place.result, "get_cfdata_from_cfri - " + destination);
        // Counted as refused, yet true: the caller goes on with the next destination.
        return ++orders.refused, true;
    }
    const DayNumber delivery = delivery_after(today());
    orders_of_place.sold.destination = orders_of_place.bought.destination = place[DBCF::CFCD];
    orders_of_place.sold.delivery = orders_of_place.bought.delivery = delivery;
    return writer.write(orders_of_place, flow.terms);
}

// Writes an order whenever the destination changes, so the order of the items matters: A, A, B, A
// gives three orders, not two. Needs at least one item, which can_be_taken has made sure of.
Result Consumables::write_all(const std::vector<OrderedItem>& items, Job& job)
{
    OrderWriter writer(job, journal, orders);
    pair = new_pair(flow, parties, today());
    const auto is_next_order
        = [&](std::size_t i) { return i > 0 && items[i].destination != items[i - 1].destination; };
    std::int32_t first = 1;  // of those that wait for their order
    const auto end_early = [&] {
        journal.add(MGetString(text_id::CORE, {std::to_string(first)}), first);
        // Counts the orders that are given up, one for the group at `first` and one for each
        // change of destination behind it. With A, A, B, B, C and a stop at the fourth item, first
        // is 3 and two orders are added, B and C.
        for (std::size_t i = static_cast<std::size_t>(first) - 1; i < items.size(); ++i)
            orders.refused += i + 1 == static_cast<std::size_t>(first) || is_next_order(i);
        return 0;
    };
    for (std::size_t i = 0; i < items.size(); ++i) {
        const auto record = static_cast<std::int32_t>(i + 1);
        if (is_next_order(i)) {
            // Moved on before the write: if that fails, the count in end_early begins with the new
            // destination and leaves out the order just tried.
            first = record;
            if (!write(writer, items[i - 1].destination))
                return end_early();
        }
        if (!job.step(items[i].destination) || !add(items[i], record).ok())
            return end_early();
    }
    // The loop writes only at a change of destination, so the last group is still waiting here.
    write(writer, items.back().destination);
    return 0;
}

// Goes through the settings, the parties, a check of all items and only then the writing. A fault
// in any item means that no order is written at all.
Result Consumables::kpz_crea_ordini_consumabili(const std::vector<OrderedItem>& items)
{
    if (!orders.missing.empty())
        return refusal::firm_setting_missing;
    if (const Result fit = check_parties(flow, parties, orders.missing); !fit.ok())
        return fit;
    // Each item is looked at twice, and can be an order of its own.
    const auto count = static_cast<std::int32_t>(items.size());
    // Ten items make 40 steps: 20 for checking and adding them, the rest for up to ten pairs of
    // orders.
    Job job(flow.command, MGetString(text_id::COJB), 4 * count);
    if (!job)
        return database::code::cancelled;
    bool all_fit = true;
    for (std::int32_t record = 1; record <= count; ++record) {
        const OrderedItem& item = items[static_cast<std::size_t>(record - 1)];
        // `&=` calls check even after a fault, so the journal gets those of every item.
        all_fit &= check(item, record);
        // Stopping here leaves no orders behind, as the writing hasn't begun.
        if (!job.step(item.destination))
            return journal.add(MGetString(text_id::COXX)), 0;
    }
    if (all_fit) {
        name_twins(items);
        return write_all(items, job);
    }
    journal.add(MGetString(text_id::COUN));
    return 0;
}

Result generate_consumables(
    const Flow& flow, const std::string& path, bool is_xml, PartnerJournal& journal, ContractOrders& orders)
{
    LinesRead<OrderedItem> file = read_items(path, is_xml, journal);
    // Fields that can't be read leave the result itself ok; the count of refused and the journal
    // tell of them.
    if (!file.can_be_taken(journal))
        return orders.refused = file.unreadable, file.result;
    return Consumables(flow, journal, orders).kpz_crea_ordini_consumabili(file.lines);
}

}
