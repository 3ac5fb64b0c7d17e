/*
 * Ties quotes to the shared trade code through two tables of roles, one for the head and one for
 * the rows, with price_quoted as the hook that prices a row. Numbering has two steps:
 * next_quote_number only reads the counter of a type, while number_quote raises it after the quote
 * has been stored. of_getLorScoNet derives a row's net values from its price, discount and
 * quantity, so it has to run again after any of them changes. For the paper, print_quote gets a
 * quote by value and adapts that one.
 */
#include "norvo/sales/quotes/quote.h"

#include "common/quotes.h"
#include "database/records.h"
#include "norvo/cards/card_numbers.h"
#include "norvo/prints/selection.h"
#include "norvo/sales/quotes/revision.h"
#include "norvo/trade/kept_terms.h"
#include "norvo/trade/kits.h"
#include "norvo/trade/sale_prices.h"
#include "norvo/trade/trade_head.h"
#include "norvo/trade/trade_print.h"
#include "rules/document_numbers.h"
#include "rules/vat.h"

namespace norvo {

// ---- Roles

static constexpr OfHead quote_head()
{
    using namespace DBOF;
    return {.type = type,
        .number = number,
        .suffix = suffix,
        .date = date,
        .party = party,
        .address = {name, more_name, address, town, postcode, province},
        .vat_number = vat_number,
        .destination = destination,
        .destination_address = {OFRD, OFRX, OFID, OFLD, OFCD, OFPD},
        .postal_address = {OFCE, OFCX, OFCI, OFCL, OFCY, OFCZ},
        .discount = discount,
        .agent = agent,
        .price_list = price_list,
        .payment = payment,
        .bank = bank,
        .our_bank = our_bank,
        .currency = currency,
        .lire_rate = lire_rate,
        .exchange_rate = exchange_rate,
        .charges_expenses = charges_expenses,
        .carried_by = carried_by,
        .transport_mode = transport_mode,
        .carrier = carrier,
        .carrier_text = carrier_text,
        .second_carrier = second_carrier,
        .second_carrier_text = second_carrier_text,
        .delivery_terms = delivery_terms,
        .delivery_text = delivery_text,
        .packing = packing,
        .transport = transport,
        .collection = collection,
        .other_expenses = other_expenses,
        .total = total,
        .typed_terms = typed_terms,
        .copied_terms = copied_terms,
        .party_as_on_card = party_as_on_card};
}

// Its net prices and its fiscal value have no role: of_getLorScoNet makes them.
static constexpr OfRow quote_row()
{
    using namespace DBRY;
    // Only printed_on takes a field of another name, which is flags. A role that isn't listed here
    // keeps its default.
    return {.article = article,
        .description = description,
        .unit = unit,
        .quantity = quantity,
        .price = price,
        .discount = discount,
        .vat_code = vat_code,
        .vat_rate = vat_rate,
        .article_id = article_id,
        .reference = reference,
        .category = category,
        .typology = typology,
        .agreement = agreement,
        .agent = agent,
        .purchase_price = purchase_price,
        .sale_price = DBRY::sale_price,
        .cost = cost,
        .printed_on = flags,
        .typed_terms = typed_terms,
        .copied_terms = copied_terms,
        .currency = currency,
        .fiscal_quantity = fiscal_quantity};
}

// A kit stays one row, at the cost, price and VAT of the articles that an order shows in its place. Where
// their VAT codes differ, price and VAT are to be typed.
static bool price_quoted(Trade& quote, TradeRow row)
{
    // Whatever becomes of the kit, the result is the one that price_for_sale gave, on each way
    // out.
    const Article& article = *quote.article_of(row);
    const bool is_agreed = price_for_sale(quote, row, article);
    if (article[DBMG::kind] != DBMG::kit)
        return is_agreed;
    // The parts are built with a copy of the fields that lacks the price hook, so that pricing
    // them can't lead back into this function. They share the head's bytes with the quote, but go
    // into a list of their own, and the quote's rows stay as they are.
    TradeFields fields = quote.fields;
    fields.price = nullptr;
    std::vector<Record<DBRY::Stored>> made;
    StoredRows rows(made);
    Trade parts(fields, quote.head.bytes, rows);
    SLkit2dfrows(parts, 0, article, 1);
    rules::LireEuro cost;
    // Each part adds its pieces times its cost: 2 pieces at 3.00 and 1 at 4.00 make 10.00. The sum
    // is written only where the row has no cost yet, and before the VAT codes are compared, so it
    // stays even when price and VAT are left alone.
    for (std::size_t i = 0; i < parts.row_count(); ++i)
        cost = sum(cost, rules::amount_of(pieces_of(parts.row(i)), parts.row(i)[&OfRow::cost]));
    if (row[&OfRow::cost] == rules::LireEuro())
        row.set(&OfRow::cost, cost);
    std::string vat_code;
    rules::LireEuro price;
    // Nothing is written to the row inside the loop, so leaving it halfway leaves no partial
    // price. With parts at codes A and B, the second one ends it. A part without a code passes
    // only until another one has shown a code.
    for (std::size_t i = 0; i < parts.row_count(); ++i) {
        const TradeRow part = parts.row(i);
        if (!is_article(part))
            continue;
        const std::string own = part[&OfRow::vat_code];
        if (part_awaits_rate(parts, part, article) || (!vat_code.empty() && own != vat_code))
            return is_agreed;
        vat_code = own;
        price = sum(price, rules::row_amounts(price_of(part)).net);
    }
    if (!vat_code.empty())
        row.set(&OfRow::vat_code, vat_code);
    // A price that is already there stays, with its discount. The sum is made of net amounts, from
    // which the parts' own discounts are already gone, so a discount left on the row would be
    // taken off twice.
    if (row[&OfRow::price] == rules::LireEuro()) {
        row.set(&OfRow::price, price);
        row.set(&OfRow::discount, "");
    }
    return is_agreed;
}

static constexpr OfHead::Text references[] = {DBOF::their_reference, DBOF::remarks};

// The extern declaration in the header gives this constant external linkage; with constexpr alone
// it would be local to this file and the quote card couldn't link to it.
constexpr TradeFields quote_fields {.head = quote_head(),
    .row = quote_row(),
    .references = references,
    .keeps_codes = true,
    .price = price_quoted};

void take_recipient(Trade& quote)
{
    RecordRef<DBOF::Stored>(quote.head.bytes).set(DBOF::contact, quote.party()[DBCF::CFrn]);
    take_address(
        quote.head, quote_fields.head.postal_address, quote.party(), PartyAddress::second_destination);
}

void of_getLorScoNet(RecordRef<DBRY::Stored> row)
{
    const rules::LireEuro net = rules::row_values(price_of({quote_fields.row, row.bytes()})).net_unit;
    rules::LireEuro with_vat;
    cl_calcPconiva(with_vat, net, row[DBRY::vat_rate], rules::PriceVat::with_price);
    row.set(DBRY::net_price, net).set(DBRY::price_with_vat, with_vat);
    row.set(DBRY::net_total, row[DBRY::quantity].at(net));
    row.set(DBRY::fiscal_value,
        row.blank(DBRY::fiscal_quantity) ? net
                                         : unit_price_of(row[DBRY::net_total], row[DBRY::fiscal_quantity]));
}

// ---- Numbers

std::int32_t NextOFRegNum()
{
    return next_card_number(SYST::last_quote);
}

std::int32_t next_quote_number(std::string_view type)
{
    // A negative counter is treated as zero, so the first number is 1. Nothing is reserved here:
    // until the counter is stored, a second caller gets the same number.
    return std::max(0, rules::last_number(find_record(TBTD::by_code(type)), zrt_udp.previous_year)) + 1;
}

Result number_quote(std::int32_t internal_number, std::int32_t proposed)
{
    auto head = record_by_id<DBOF::Stored>(internal_number);
    auto type = find_record(TBTD::by_code(head[DBOF::type]));
    if (!head || !type)
        return head ? type.result : head.result;
    // If the quote still has the proposed 12 and the counter has meanwhile reached 12, it becomes
    // 13. A typed 40 stays and lifts the counter to 40, while a typed 5 leaves it at 12.
    const std::int32_t written = head[DBOF::number];
    if (written == proposed)
        head.set(DBOF::number, next_quote_number(head[DBOF::type]));
    const std::int32_t last = rules::last_number(type, zrt_udp.previous_year);
    rules::set_last_number(type, zrt_udp.previous_year, std::max(last, head[DBOF::number]));
    const Result counted = store_record(type, type.id);
    // The head is written a second time only when its number has changed, and not at all if the
    // counter couldn't be stored.
    return counted.ok() && head[DBOF::number] != written ? store_record(head, head.id) : counted;
}

// ---- On paper

bool is_agreed(RecordView<DBOF::Stored> head)
{
    return head[DBOF::confirmed] || head[DBOF::state] == lofs::accepted;
}

std::string name_of_quote(RecordView<DBOF::Stored> head)
{
    const std::string name
        = MGetString(text_id::OFTI, {fill_numdoc_from_fields(head[DBOF::number], head[DBOF::suffix])});
    const std::string revision = head[DBOF::revision];
    return revision.empty() || revision == first_revision ? name
                                                          : MGetString(text_id::OFrv, {name, revision});
}

bool print_quote(Quote quote)
{
    StoredRows rows(quote.rows);
    Trade trade(quote_fields, quote.head.bytes(), rows);
    // An agreed quote is printed with the party's data as they were stored; only an open one takes
    // the corrected ones.
    if (!is_agreed(quote.head))
        take_corrected_party(trade.head);
    const std::string heading = name_of_quote(quote.head);
    TradePrint print(find_record(TBTD::by_code(quote.head[DBOF::type])),
        {.action = id("PROF"), .session = DBOF::code, .name = heading});
    Letter letter;
    letter.head_archive = DBOF::code;
    letter.row_archive = DBRY::code;
    letter.add_fact(text_id::OFva, day_in_words(quote.head[DBOF::valid_until]));
    letter.add_fact(text_id::OFvr, quote.head[DBOF::their_reference]);
    letter.add_fact(text_id::OFat, quote.head[DBOF::contact]);
    // The letter is composed first and adjusted afterwards: the amounts due are removed and the
    // remarks added before print.add takes it.
    print.report().fail(letter_of(trade, heading, letter));
    letter.totals.due.clear();  // nothing is owed yet
    letter.add_note(quote.head[DBOF::remarks]);
    print.add(trade, letter);
    return print.finish();
}

}
