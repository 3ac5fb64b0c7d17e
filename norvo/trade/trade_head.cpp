/*
 * Fills in a trade document's head from the card of its party and from the tables of payments,
 * discounts, carriers, currencies and causals. A change of party runs through take_party: identity
 * and destination first, then currency, then the conditions, and last whatever had been typed over
 * the former party's proposals is laid back on top. The functions work on the head's own bytes and
 * share its typed_terms and copied_terms bits, which tell a typed value from a proposed one;
 * without such book-keeping a copy of the head is compared with what the former card proposes.
 * Order matters, because later steps read what earlier ones wrote: the transport charge needs the
 * currency, and the payment's discount needs to know whether the party's own left the field empty.
 * The rest looks up or checks single parts such as carriers, exchange rates, agreements and tax
 * numbers.
 */
#include "norvo/trade/trade_head.h"

#include "common/abroad.h"
#include "common/errors-sales.h"
#include "common/errors.h"
#include "database/marks.h"
#include "database/records.h"
#include "kt4/base/text.h"
#include "norvo/session/company_records.h"
#include "norvo/session/program_options.h"
#include "norvo/trade/discount_classes.h"
#include "norvo/trade/kept_terms.h"
#include "norvo/trade/letter.h"
#include "norvo/trade/nations.h"
#include "norvo/trade/numbering.h"
#include "norvo/trade/returned_goods.h"
#include "norvo/trade/sale_prices.h"
#include "norvo/trade/stock_tables.h"
#include "norvo/trade/trade_totals.h"
#include "records/DBAC.h"
#include "records/DBAG.h"
#include "records/DBDF.h"
#include "records/TBAI.h"
#include "records/TBCM.h"
#include "records/TBPG.h"
#include "records/TBSC.h"
#include "records/TBTC.h"
#include "records/TBVA.h"
#include "records/TBVE.h"
#include "rules/account_code.h"
#include "rules/discount.h"
#include "rules/stock.h"
#include "rules/tax_data.h"
#include "rules/vat_number.h"

namespace norvo {

using Party = RecordView<DBCF::Stored>;
using AddressFields = std::array<TypedField<DBCF::Stored, std::string>, 6>;

// Rows are picked by the number of a PartyAddress, so they must stay in the order of that
// enumeration. Columns are name, further name, street, town, postcode and province, the same order
// as in texts_of; swapping one there or here would write a town into a postcode.
static constexpr AddressFields addresses[] = {
    {DBCF::CFDE, DBCF::CFDX, DBCF::CFin, DBCF::CFlo, DBCF::CFcp, DBCF::CFpr},
    {DBCF::CF1a, DBCF::CF1b, DBCF::CF1c, DBCF::CF1d, DBCF::CF1p, DBCF::CF1r},
    {DBCF::CF2a, DBCF::CF2b, DBCF::CF2c, DBCF::CF2d, DBCF::CF2p, DBCF::CF2r},
};

static std::array<OfHead::Text, 6> texts_of(const OfHead::Address& address)
{
    return {
        address.name, address.more_name, address.address, address.town, address.postcode, address.province};
}

// Only the name decides whether the wanted address exists: where it is blank the whole of row 0,
// the party's own address, is taken instead, even if the wanted row has a street or a town.
void take_address(TradeHead head, const OfHead::Address& to, Party party, PartyAddress which)
{
    const AddressFields& wanted = addresses[static_cast<std::size_t>(which)];
    const AddressFields& from = party.blank(wanted.front()) ? addresses[0] : wanted;
    const std::array roles = texts_of(to);
    for (std::size_t i = 0; i < roles.size(); ++i)
        head.set(roles[i], party[from[i]]);
}

// Works on its own copy of the card and gives that back. The head's address fills the second
// destination only where that one has no name, so a postal address on the card wins.
Record<DBCF::Stored> with_postal_address(Record<DBCF::Stored> party, TradeHead head)
{
    const AddressFields& postal = addresses[static_cast<std::size_t>(PartyAddress::second_destination)];
    const std::array own = texts_of(head.roles.address);
    const bool has_none = party.blank(postal.front());
    for (std::size_t i = 0; has_none && i < own.size(); ++i)
        party.set(postal[i], head[own[i]]);
    return party;
}

// An agent marked as greyed is proposed no more, but a code without any record comes back as it
// is, so an unknown agent isn't silently dropped.
std::string proposed_agent(std::string_view code)
{
    if (code.empty())
        return {};
    const auto agent = find_record(DBAG::by_code(code));
    return agent && is_marked(agent.bytes(), database::Mark::greyed) ? "" : std::string(code);
}

// Where the company wants it, he who serves the place earns.
static void take_agent_of(TradeHead head, const Found<DBCF::Stored>& place)
{
    // The counterpart of take_terms, which sets the agent only when this setting is off. The two
    // conditions exclude each other, so the destination and the party don't overwrite each other's
    // agent.
    if (place && company_status()[SYST::agent_of_destination])
        head.set(&OfHead::agent, proposed_agent(place[DBCF::CFAG]));
}

void take_destination(Trade& trade)
{
    const TradeHead head = trade.head;
    const std::string code = head[&OfHead::destination];
    const auto place = find_record(DBCF::by_code(code));
    // A code that isn't on file leaves the address in the head as it stands. An empty code goes
    // on, and the address is then taken from no record.
    if (!place && !code.empty())
        return;
    take_address(head, head.roles.destination_address, place, PartyAddress::first_destination);
    take_agent_of(head, place);
}

using AddressPart = std::pair<OfHead::Text, OfHead::Text>;  // of the party's own, and there

// Name and place each by itself.
static std::array<std::vector<AddressPart>, 2> parts_of(TradeHead head, const OfHead::Address& there)
{
    const OfHead::Address& own = head.roles.address;
    return {{{{own.name, there.name}, {own.more_name, there.more_name}},
        {{own.address, there.address}, {own.town, there.town}, {own.postcode, there.postcode},
            {own.province, there.province}}}};
}

// Carries a correction of the party's own address over to another address, provided that one was a
// copy before. Name and place are judged apart: if both towns were Pisa with the same street,
// postcode and province, and the own one is now Lucca, the other becomes Lucca too, even where its
// name differs and stays.
static void follow_own_address(TradeHead head, TradeHead former, const OfHead::Address& there)
{
    for (const auto& parts : parts_of(head, there))
        if (std::ranges::all_of(
                parts, [&](const auto& part) { return former[part.first] == head[part.second]; }))
            for (const auto& [from, into] : parts)
                head.set(into, head[from]);
}

// It is neither the former party's own nor the one on his card.
static void keep_typed_destination(TradeHead head, TradeHead typed, Party former)
{
    const OfHead::Address& there = head.roles.destination_address;
    // The proposal is made in a copy, so that what was typed can still be compared with it field
    // by field.
    std::vector<std::byte> bytes(typed.bytes.begin(), typed.bytes.end());
    const TradeHead proposed(head.roles, bytes);
    take_address(proposed, there, former, PartyAddress::first_destination);
    for (const auto& parts : parts_of(head, there)) {
        const auto all = [&](auto is_so) { return std::ranges::all_of(parts, is_so); };
        // Three cases mean that nothing was typed in this part: it is blank throughout, it equals
        // the former own address, or it is what the former card proposes. A single differing
        // field, such as another postcode, makes the whole part a typed one, and it is put back
        // complete.
        if (all([&](const auto& part) { return typed[part.second].empty(); })
            || all([&](const auto& part) { return typed[part.second] == typed[part.first]; })
            || all([&](const auto& part) { return typed[part.second] == proposed[part.second]; }))
            continue;
        for (const auto& part : parts)
            head.set(part.second, typed[part.second]);
    }
}

// Expects the head as it was before the correction in `before`, and the corrected one in `head`.
void correct_destination(TradeHead head, stored::ConstPlace before)
{
    std::vector<std::byte> bytes(before.begin(), before.end());
    const TradeHead former(head.roles, bytes);
    // A former address without a name gives nothing to compare with: blank fields would match a
    // blank destination and fill it.
    if (former[head.roles.address.name].empty())
        return;
    follow_own_address(head, former, head.roles.postal_address);
    // A destination with a code of its own belongs to another card, so a correction of this party
    // mustn't reach it.
    if (const std::string to = head[&OfHead::destination]; to.empty() || to == head[&OfHead::party])
        follow_own_address(head, former, head.roles.destination_address);
}

static void take_identity(TradeHead head, Party party)
{
    take_address(head, head.roles.address, party, PartyAddress::own);
    head.set(&OfHead::vat_number, party[DBCF::CFPI]);
    head.set(&OfHead::office_code, party[DBCF::CFuu]);
    head.set(&OfHead::zone, party[DBCF::CFZN]);
    head.set(&OfHead::group, party[DBCF::CFgr]);
}

// San Marino counts only for codes that begin with C, so a supplier from there is not treated as
// intra-EU. A country of 0, meaning none was entered, doesn't count either.
bool is_intra_eu(RecordView<DBCF::Stored> party)
{
    const std::int32_t country = party[DBCF::CFCI];
    if (country == san_marino_iso_code)  // no member, but what is sold there is declared like the rest
        return party[DBCF::CFCD].starts_with('C');
    return country != 0 && country != italian_iso_code && !is_outside_union(party);
}

bool is_outside_union(RecordView<DBCF::Stored> party)
{
    return party[DBCF::CFCI] == outside_union || party[DBCF::CFCI] == british_iso_code;
}

// Some programs keep the letters of his country beside his number, and their lists have neither: his card has
// Italy, as any new one. An Italian whose number is only mistyped has a province.
static bool lacks_country(Party customer)
{
    using rules::VatNumber;
    const std::string_view number = trim(customer.characters(DBCF::CFPI));
    const VatNumber kind = rules::check_vat_number(number);
    // Every condition must hold: country blank or Italian, no province, a number other than "0",
    // and a check that failed by length or by characters that aren't digits. Other outcomes of the
    // check don't raise the suspicion.
    return (customer.blank(DBCF::CFCI) || customer[DBCF::CFCI] == italian_iso_code)
        && customer.blank(DBCF::CFpr) && !number.empty() && number != "0"
        && (kind == VatNumber::wrong_length || kind == VatNumber::not_digits);
}

// Gives 0 where there is nothing to warn of.
std::int32_t warning_about_vat(RecordView<DBCF::Stored> party)
{
    const bool is_supplier = party[DBCF::CFCD].starts_with('F');
    // A customer in the union is taken for a firm only if he has a VAT number; a supplier needs
    // none to count as one.
    const bool is_firm_in_union = is_intra_eu(party) && (is_supplier || !party.blank(DBCF::CFPI));
    const bool has_no_country = !is_supplier && lacks_country(party);
    if ((!is_firm_in_union && !is_outside_union(party) && !has_no_country) || party[DBCF::CFPV]
        || find_record(TBAI::by_code(party[DBCF::CFai]))[TBAI::rate].sign() != 0)
        return 0;
    if (is_supplier)
        return is_firm_in_union ? warning::eu_invoice_with_vat : warning::outside_invoice_with_vat;
    // The order of these cases matters. A customer from San Marino with a VAT number also passes
    // as a firm in the union, so he has to be picked out before that case. What is left at the end
    // is a customer outside the union.
    return has_no_country                          ? warning::country_missing
        : party[DBCF::CFCI] == san_marino_iso_code ? warning::san_marino_asked_for_vat
        : is_firm_in_union                         ? warning::eu_firm_asked_for_vat
                                                   : warning::export_with_vat;
}

static void take_terms(TradeHead head, Party party)
{
    if (!company_status()[SYST::agent_of_destination])
        head.set(&OfHead::agent, proposed_agent(party[DBCF::CFAG]));
    head.set(&OfHead::payment, party[DBCF::payment]);
    head.set(&OfHead::our_bank, party[DBCF::CFbz]);
    head.set(&OfHead::price_list, party[DBCF::CFli]);
    head.set(&OfHead::charges_expenses, party[DBCF::CFsp]);
    head.set(&OfHead::groups_notes, party[DBCF::CFdt]);
}

void take_transport_charge(TradeHead head, Party party)
{
    // Under the settings beyond transport_of_customer the head's charge is left untouched.
    // Otherwise it is written in either case, as zero where none may be charged. The card's amount
    // is in the account currency and is converted with the head's rates, so the currency must be
    // in the head by now.
    if (company_status()[SYST::transport_charging] <= SYST::transport_of_customer)
        head.set(&OfHead::transport,
            may_charge_transport(head) ? in_currency(party[DBCF::CFtr], {}, head) : rules::LireEuro());
}

static void take_transport(TradeHead head, Party party)
{
    take_transport_charge(head, party);
    head.set(&OfHead::transport_mode, party[DBCF::transport_mode]);
    head.set(&OfHead::delivery_terms, party[DBCF::delivery_terms]);
    take_delivery_terms(head);
    // Without a usable carrier on the card the head's carrier stays. That is why take_party clears
    // the former party's carrier beforehand.
    if (party.blank(DBCF::CFve) || find_record(TBVE::by_code(party[DBCF::CFve]))[any_card::deleted])
        return;
    // This has to come before take_carrier: def_vettore refuses a named carrier while the head
    // says that sender or recipient transports.
    head.set(&OfHead::carried_by, DBDF::by_carrier);
    head.set(&OfHead::carrier, party[DBCF::CFve]);
    ignore(take_carrier(head), "a carrier transports now, so nothing refuses one");
}

// As the head has it, where an entry of the table stands in its own words.
static std::string written_out(const std::string& expression)
{
    rules::Discount discount;
    // What can't be read, or has no expression of its own, comes back unchanged, so a comparison
    // with the head still has something to compare.
    return rules::read_discount(expression, discount).ok() && !discount.expression.empty()
        ? discount.expression
        : expression;
}

// Brought into the form that take_discount writes into the head; take_payment relies on that when
// it compares the two as text.
std::string own_discount(Party party)
{
    return written_out(find_record(TBSC::by_code(party[DBCF::discount_code]))[TBSC::SCSC]);
}

// Of a supplier a delivery note takes how his goods travel: what he asks for when we buy is no term of it.
static Record<DBCF::Stored> terms_on_card(const Trade& trade, Party party)
{
    Record<DBCF::Stored> terms(party.bytes());
    if (trade.fields.buys || !rules::is_supplier(party[DBCF::CFCD]))
        return terms;
    // Starting from an empty record means that payment, bank, price list, discount and the like
    // are blank for such a supplier, and taking these terms empties them in the head as well.
    terms = {};
    for (const Field& kept :
        std::initializer_list<Field> {DBCF::CFCD, DBCF::CFve, DBCF::transport_mode, DBCF::delivery_terms})
        kept.copy(party.bytes(), terms.bytes());
    return terms;
}

// All that one may type another value over, and what comes with a payment that was typed over his.
static Result take_conditions(
    TradeHead head, Party party, const std::optional<std::string>& typed_payment = {})
{
    take_terms(head, party);
    // The typed payment must be in place before take_payment below, which derives discount, bank
    // and collection charge from it.
    if (typed_payment)
        head.set(&OfHead::payment, *typed_payment);
    take_transport(head, party);
    head.set(&OfHead::discount, own_discount(party));
    // A discount that is refused is blanked at once, which lets take_payment put that of the
    // payment in its place. The refusal is still handed back to the caller.
    const Result discount = take_discount(head);
    if (!discount.ok())
        head.set(&OfHead::discount, "");
    take_payment(head);
    return discount;
}

// These bits are what typed_terms and copied_terms in the head consist of, so a changed value
// would give another meaning to heads that already carry them.
static constexpr std::uint32_t payment_term = 0x2;
static constexpr std::uint32_t our_bank_term = 0x8;
static constexpr std::uint32_t carrier_term = 0x800;

// Fields that belong together share a bit: delivery code and text have 0x400, and who carries,
// carrier and carrier's name have carrier_term. If one of them was typed, the whole group is kept
// or restored, so a code can't end up beside another one's name.
std::vector<std::pair<Field, std::uint32_t>> typeable_terms(const OfHead& field)
{
    return {{field.payment, payment_term}, {field.agent, agent_term}, {field.our_bank, our_bank_term},
        {field.price_list, 0x10}, {field.charges_expenses, 0x20}, {field.groups_notes, 0x40},
        {field.discount, discount_term}, {field.transport, transport_term}, {field.transport_mode, 0x200},
        {field.delivery_terms, 0x400}, {field.delivery_text, 0x400}, {field.carried_by, carrier_term},
        {field.carrier, carrier_term}, {field.carrier_text, carrier_term}, {field.currency, currency_term}};
}

// Where no card has kept book, what differs from the proposal of the party before was typed.
static void keep_typed_conditions(TradeHead head, stored::Place typed, stored::ConstPlace proposed)
{
    const OfHead& field = head.roles;
    const auto conditions = typeable_terms(field);
    const TradeHead typed_head(field, typed);
    std::uint32_t typed_terms = typed_head[&OfHead::typed_terms];
    // A head that keeps book has its bits already, and a difference there may just come from a
    // card changed since. The bits found here serve this call only and aren't written to the head.
    for (const auto& [condition, term] : conditions)
        if (!keeps_book(typed_head) && !condition.is_same(typed, proposed))
            typed_terms |= term;
    // The payment is left out because take_conditions has already put in the typed one, or the
    // card's where the typed one wasn't allowed.
    for (const auto& [condition, term] : conditions)
        if (typed_terms & term & ~payment_term)
            condition.copy(typed, head.bytes);
    // A charge equal to the one its own terms give was a proposal and is worked out anew for the
    // new terms; a different one was typed and is copied over.
    typed_head[&OfHead::collection] == collection_charge(typed_head)
        ? df_updincasso(head)
        : field.collection.copy(typed, head.bytes);
}

// Another one comes with its rate; the same keeps what the head has agreed.
static void take_currency_of(TradeHead head, Party party)
{
    const std::string currency = party[DBCF::CFva];
    // The same currency without rates still goes on to fetch them. So does the account currency,
    // since exchange_of gives no rates for it.
    if (head[&OfHead::currency] == currency && exchange_of(head).rates != rules::LireEuro())
        return;
    head.set(&OfHead::currency, currency);
    take_currency(head);
}

// Where no card has kept book, what differs from the former party's terms was typed, too.
static bool has_typed(TradeHead head, std::uint32_t term, bool differs)
{
    // With book-keeping only the noted bit counts and `differs` is ignored.
    return was_typed(head, term) || (!keeps_book(head) && differs);
}

// `before` is the code of the former party, or nothing where there is none to compare with; then
// no value passes for typed. The result is that of the new party's discount, and the head is
// filled even if it is a refusal.
Result take_party(Trade& trade, std::optional<std::string_view> before)
{
    const TradeHead head = trade.head;
    const Party party = trade.party();
    const std::string code = head[&OfHead::party];
    // The card has to be the one that the head names; with an unknown code nothing is changed. An
    // empty code matches an empty card and goes on, so that the former party's identity is cleared
    // away.
    if (party[DBCF::CFCD] != code)
        return 0;
    // Taken before the first change: all later questions about what was typed are answered from
    // this copy.
    std::vector<std::byte> typed(head.bytes.begin(), head.bytes.end());
    take_identity(head, party);
    // The destination follows the party where none was given or where it was the former party
    // himself. A different site stays as it is.
    if (const std::string to = head[&OfHead::destination]; code.empty() || to.empty() || to == before) {
        head.set(&OfHead::destination, code);
        take_destination(trade);
        if (before && !code.empty())
            keep_typed_destination(head, {head.roles, typed}, find_record(DBCF::by_code(*before)));
    }
    if (code.empty())
        return 0;
    head.set(&OfHead::intra_eu, is_intra_eu(party));
    const auto former_card = find_record(DBCF::by_code(before.value_or("")));
    const auto terms = terms_on_card(trade, party), former = terms_on_card(trade, former_card);
    head.set(&OfHead::bank, terms[DBCF::CFCB]);
    // Of a party who isn't on file any more nobody can tell what he had proposed.
    const bool tells_typed = before && (former_card || before->empty() || keeps_book(head));
    // Has to be asked before the head's currency is replaced, and the currency settled before
    // take_conditions, which converts the transport charge into it.
    const bool has_typed_currency
        = has_typed(head, currency_term, head[&OfHead::currency] != former[DBCF::CFva]);
    if (!tells_typed || !has_typed_currency)
        take_currency_of(head, terms);
    const std::string payment = head[&OfHead::payment];
    std::optional<std::string> typed_payment;
    const bool has_typed_payment = has_typed(head, payment_term, payment != former[DBCF::payment]);
    // A typed payment outlives the change only if the new party may use it, which matters for
    // direct debit. Otherwise its bit is dropped, and the payment of the new card counts as a
    // proposal again.
    if (tells_typed && has_typed_payment && chk_abilitazione_se_RID(payment, code).ok())
        typed_payment = payment;
    else
        forget_typed(head, payment_term);
    const std::string carrier = head[&OfHead::carrier];
    const bool is_his_carrier = !has_typed(head, carrier_term, carrier != former[DBCF::CFve]);
    // The former party's own carrier would stay if the new card named none, so it goes first. A
    // typed one isn't touched here.
    if (tells_typed && !carrier.empty() && is_his_carrier) {
        head.set(&OfHead::carrier, "");
        ignore(take_carrier(head), "without one nothing is refused");
    }
    const Result discount = take_conditions(head, terms, typed_payment);
    if (tells_typed) {
        // Rebuilds in a second copy what the former card would have proposed. Starting from the
        // typed head leaves fields that no card sets equal on both sides, and passing the same
        // payment keeps its derived values comparable; what still differs was typed.
        std::vector<std::byte> proposed = typed;
        ignore(
            take_conditions({head.roles, proposed}, former, typed_payment), "it was told when he was typed");
        keep_typed_conditions(head, typed, proposed);
    }
    return discount;
}

// The bits above these are in `copied_terms` alone.
static constexpr std::uint32_t proposed_by_card = 0xffff;

// Whoever types a site's code means its address, too.
std::vector<std::pair<Field, std::uint32_t>> agreed_terms(const TradeFields& fields)
{
    constexpr std::uint32_t code = 0x10000, name = 0x20000, place = 0x40000, second_carrier = 0x80000;
    const OfHead& head = fields.head;
    const OfHead::Address& there = head.destination_address;
    auto terms = typeable_terms(head);
    // The destination's code answers to three bits, so it is emptied or copied back along with the
    // name or the place alone. The bit of the code by itself doesn't reach the address fields;
    // they need their own.
    terms.insert(terms.end(),
        {{head.destination, code | name | place}, {there.name, name}, {there.more_name, name},
            {there.address, place}, {there.town, place}, {there.postcode, place}, {there.province, place},
            {head.second_carrier, second_carrier}, {head.second_carrier_text, second_carrier}});
    // The bit moves on before each use, so the first reference gets 0x100000, the second 0x200000.
    // Thirty-two bits leave room for twelve references, and their order decides which bit is
    // whose.
    for (std::uint32_t term = second_carrier; const OfHead::Text& reference : fields.references)
        terms.emplace_back(reference, term <<= 1);
    return terms;
}

// Gives up the terms noted in copied_terms. Most terms that a card proposes only lose their typed
// bit and keep their value, while those no card could replace are emptied.
void leave_agreed_terms(Trade& trade)
{
    const TradeHead head = trade.head;
    std::uint32_t left = head[&OfHead::copied_terms];
    // The payment then remains in the head, still marked as typed if it was.
    if (trade.party().blank(DBCF::payment))  // without one he would owe nothing on any day
        left &= ~payment_term;
    forget_typed(head, left);
    note_typed(head, typed_terms_are_known);
    if (left & transport_term)
        head.set(&OfHead::transport, {});
    const bool delivers_himself = head[&OfHead::carried_by] == DBDF::by_sender;
    // Example: `left` is 0x20802, that is payment, carrier and destination name. With a carrier
    // transporting, 0x20800 is emptied and the payment keeps its value; where the sender delivers
    // himself only 0x20000 is, and the carrier fields stay.
    const std::uint32_t emptied = left & (~proposed_by_card | (delivers_himself ? 0 : carrier_term));
    // Blank means spaces in a text field and zero bytes in any other type.
    for (const auto& [field, term] : agreed_terms(trade.fields))
        if (emptied & term)
            std::ranges::fill(field.in(head.bytes), std::byte(item_type::is_text(field.type) ? ' ' : 0));
}

void take_agreed_terms(Trade& trade, TradeHead before_slip)
{
    const TradeHead head = trade.head;
    const std::uint32_t typed = before_slip[&OfHead::typed_terms];
    // Terms a card can propose come back only if they had been typed, the others in any case. With
    // copied_terms 0x20012 and typed 0x10 the result is 0x20010: destination name and price list
    // return, the payment doesn't.
    const std::uint32_t back = head[&OfHead::copied_terms] & (typed | ~proposed_by_card);
    for (const auto& [field, term] : agreed_terms(trade.fields))
        if (back & term)
            field.copy(before_slip.bytes, head.bytes);
    if (head[&OfHead::copied_terms] & currency_term)  // that of his card, too, had its rate
        for (const Field& agreed :
            {Field(head.roles.currency), Field(head.roles.lire_rate), Field(head.roles.exchange_rate)})
            agreed.copy(before_slip.bytes, head.bytes);
    // Only the typed ones are marked again; the bits above proposed_by_card aren't noted unless
    // the earlier head had them as typed.
    head.set(&OfHead::typed_terms, head[&OfHead::typed_terms] | (back & typed));
}

// Takes the terms from the card as it is now and lays the typed ones back over them. Without
// book-keeping nobody could tell the two apart, so such a head is left alone, as is one whose
// party has no card.
void renew_conditions(Trade& trade)
{
    const TradeHead head = trade.head;
    const Party party = trade.party();
    if (!keeps_book(head) || party.blank(DBCF::CFCD) || party[DBCF::CFCD] != head[&OfHead::party])
        return;
    std::vector<std::byte> former(head.bytes.begin(), head.bytes.end());
    std::optional<std::string> typed_payment;
    if (was_typed(head, payment_term))
        typed_payment = head[&OfHead::payment];
    ignore(take_conditions(head, terms_on_card(trade, party), typed_payment),
        "a discount that can't be read is none");
    // Must come before the typed conditions are put back, or it would overwrite an agent who was
    // typed.
    take_agent_of(head, find_record(DBCF::by_code(head[&OfHead::destination])));
    // The same bytes on both sides show no difference, so only the noted bits decide what is
    // restored.
    keep_typed_conditions(head, former, former);
}

Result take_discount(TradeHead head)
{
    std::string typed = head[&OfHead::discount];
    // A typed "10.5" is read as "10,5". A code after the slash is left as it is, since a point may
    // be part of it.
    if (!typed.starts_with('/'))  // the code of a table's entry
        std::ranges::replace(typed, '.', ',');
    rules::Discount discount;
    const Result read = rules::read_discount(typed, discount);
    // An amount can be read but isn't a percentage, so it gets the same refusal as something
    // unreadable. Other refusals pass through below, and in each of these cases the head keeps
    // what was typed.
    if (read == refusal::unreadable_discount || discount.kind == rules::DiscountKind::amount)
        return refusal::discount_not_percentage;
    if (!read.ok())
        return read;
    // An entry's code is replaced by its expression, so the head no longer depends on the table.
    // Where the expression is empty, the typed text stays.
    head.set(&OfHead::discount, discount.expression.empty() ? typed : discount.expression);
    return 0;
}

std::string discount_of_payment(std::string_view terms)
{
    return written_out(find_record(TBPG::by_code(terms))[TBPG::CPSC]);
}

void propose_bank(TradeHead head)
{
    // A closed account is removed even if it was typed, and the way then leads on to a new
    // proposal. A typed bank that is still open ends the matter.
    if (is_closed_account(head[&OfHead::our_bank]))
        head.set(&OfHead::our_bank, "");
    else if (was_typed(head, our_bank_term))
        return;
    const auto payment = payment_of(head);
    const bool needs_none
        = payment && (payment->kind == rules::PaymentKind::cash || rules::is_paid_by_bills(payment->kind));
    // Cash and payment by bills need no bank of ours. An unknown payment doesn't count as one of
    // them and gets a proposal.
    if (!needs_none && head[&OfHead::our_bank].empty())
        head.set(&OfHead::our_bank, bank_for(find_record(DBCF::by_code(head[&OfHead::party]))));
}

// `before` is the former payment, empty where there was none to replace.
void take_payment(TradeHead head, std::string_view before)
{
    const std::string discount = head[&OfHead::discount];
    // The discount that came with the former payment goes with it, unless it is also the party's
    // own. If the old payment gave "3" and the party has none, "3" is removed and the new
    // payment's discount moves in below.
    if (!before.empty() && !discount.empty() && discount == discount_of_payment(before)
        && discount != own_discount(find_record(DBCF::by_code(head[&OfHead::party]))))
        head.set(&OfHead::discount, "");
    if (head[&OfHead::discount].empty()) {
        head.set(&OfHead::discount, discount_of_payment(head[&OfHead::payment]));
        if (!take_discount(head).ok())
            head.set(&OfHead::discount, "");
    }
    const auto party = find_record(DBCF::by_code(head[&OfHead::party]));
    // Passing `true` makes a head without book-keeping count as typed, so the bank is reset only
    // where the bits prove that it was a proposal.
    if (!has_typed(head, our_bank_term, true) && head[&OfHead::our_bank] == bank_for(party))
        head.set(&OfHead::our_bank, party[DBCF::CFbz]);  // the former terms' proposal goes with them
    propose_bank(head);
    df_updincasso(head);
}

// True only if the payment was really replaced, so the caller knows whether anything in the head
// changed.
bool take_payment_of_today(TradeHead head)
{
    const std::string former = head[&OfHead::payment],
                      today = find_record(DBCF::by_code(head[&OfHead::party]))[DBCF::payment];
    if (today.empty() || today == former || !keeps_book(head) || was_typed(head, payment_term))
        return false;
    head.set(&OfHead::payment, today);
    // The former payment is passed on so that its discount doesn't outlive it.
    take_payment(head, former);
    return true;
}

// A supplier credits what goes back to him. Others' goods go back for nothing, but the work on them is
// charged.
static bool leads_to_invoice(RecordView<TBCM::Stored> causal, const rules::LireEuro& total)
{
    if (rules::causal_of(causal).type == rules::MovementType::supplier_return)
        return false;
    // The answer depends on the total in the head at this moment: goods of others with a total of
    // zero lead to no invoice, those with a charge do.
    return causal[TBCM::CMBF]
        || (total != rules::LireEuro() && gives_back_goods_of_others(causal[TBCM::CMCD]));
}

// `before` is the former causal and helps keeps_shelf decide whether the shelf in the head stays.
// Warehouse and deposit are replaced together, for each side by itself. An unknown causal changes
// nothing.
void take_causal(TradeHead head, std::string_view before)
{
    const auto causal = find_record(TBCM::by_code(head[&OfHead::causal]));
    if (!causal)
        return;
    head.set(&OfHead::transport_reason, causal[TBCM::CMtr]);
    if (!keeps_shelf(head[&OfHead::from_deposit], GoodsSide::leaves, before, causal)) {
        head.set(&OfHead::from_warehouse, proposed_warehouse(causal[TBCM::from_warehouse]));
        head.set(&OfHead::from_deposit, causal[TBCM::from_deposit]);
    }
    if (!keeps_shelf(head[&OfHead::to_deposit], GoodsSide::arrives, before, causal)) {
        head.set(&OfHead::to_warehouse, proposed_warehouse(causal[TBCM::to_warehouse]));
        head.set(&OfHead::to_deposit, causal[TBCM::to_deposit]);
    }
    head.set(&OfHead::to_invoice, leads_to_invoice(causal, head[&OfHead::total]));
}

void take_delivery_terms(TradeHead head)
{
    const std::string code = head[&OfHead::delivery_terms];
    // An unknown code leaves the text alone; an empty one clears it.
    if (const auto terms = find_record(TBTC::by_code(code)); terms || code.empty())
        head.set(&OfHead::delivery_text, terms[TBTC::TCDE]);
}

// ---- Carriers

using Text = OfHead::Text OfHead::*;

static void name_carrier(TradeHead head, Text code, Text name)
{
    // A name that was typed survives a code not on file. Only a known code or an empty one
    // rewrites it.
    if (const auto carrier = find_record(TBVE::by_code(head[code])); carrier || head[code].empty())
        head.set(name, carrier[TBVE::VEDE]);
}

// The code goes with its name: prints would add the address and VAT number of who doesn't transport.
static void find_carrier(TradeHead head, Text code, Text name)
{
    const std::string typed = head[name];
    // A name such as "=12" is a search by code: both code and name are then taken from carrier 12.
    // If there is none, the text stays as typed.
    if (typed.starts_with('=')) {
        if (const auto carrier = find_record(TBVE::by_code(typed.substr(1)))) {
            head.set(code, carrier[TBVE::VECD]);
            head.set(name, carrier[TBVE::VEDE]);
        }
    } else if (const auto carrier = find_record(TBVE::by_code(head[code]))) {
        const std::string known = folded(carrier[TBVE::VEDE]);
        // With "Rossi Trasporti" on file, both "Trasporti" and "Rossi Trasporti Pisa" keep the
        // code, and "Bianchi" drops it. The test for an empty name is needed because empty text is
        // found in any other; without it the code would stay behind after its name was deleted.
        const bool is_short = !typed.empty() && known.find(folded(typed)) != std::string::npos;
        if (!is_short && folded(typed).find(known) == std::string::npos)
            head.set(code, "");
    }
}

// Brings who transports into line with the names of both carriers, then the codes with the names.
// With no name left, by_carrier is taken back to 0; a name turns an open choice into by_carrier.
Result def_vettore(TradeHead head)
{
    const std::int32_t carried_by = head[&OfHead::carried_by];
    if (head[&OfHead::carrier_text].empty() && head[&OfHead::second_carrier_text].empty()) {
        if (carried_by == DBDF::by_carrier)
            head.set(&OfHead::carried_by, 0);
    } else if (carried_by == DBDF::by_sender || carried_by == DBDF::by_recipient) {
        // Returns before the codes are looked at; a name already written by name_carrier stays in
        // the head.
        return refusal::other_transport_chosen;
    } else {
        head.set(&OfHead::carried_by, DBDF::by_carrier);
    }
    find_carrier(head, &OfHead::carrier, &OfHead::carrier_text);
    find_carrier(head, &OfHead::second_carrier, &OfHead::second_carrier_text);
    return 0;
}

// The same rule as in def_vettore, but it changes nothing, and an open choice beside a named
// carrier is refused here instead of being filled in.
Result check_carried_by(TradeHead head)
{
    const bool has_carrier
        = !head[&OfHead::carrier_text].empty() || !head[&OfHead::second_carrier_text].empty();
    return has_carrier && head[&OfHead::carried_by] != DBDF::by_carrier ? refusal::other_transport_chosen : 0;
}

Result take_carrier(TradeHead head)
{
    // The name has to be there first, as def_vettore judges by the names and not by the codes.
    name_carrier(head, &OfHead::carrier, &OfHead::carrier_text);
    return def_vettore(head);
}

Result take_second_carrier(TradeHead head)
{
    name_carrier(head, &OfHead::second_carrier, &OfHead::second_carrier_text);
    return def_vettore(head);
}

// ---- Currencies

void take_currency(TradeHead head)
{
    const auto currency = find_record(TBVA::by_code(head[&OfHead::currency]));
    head.set(&OfHead::lire_rate, currency[TBVA::VALI]);
    head.set(&OfHead::exchange_rate, currency[TBVA::VAEI]);
}

// Each rate is renewed by itself: if the table has one for lire and zero for euro, the lire rate
// is today's and the euro rate stays as agreed. For the account currency nothing is restored.
void take_rate_of_day(TradeHead head)
{
    const rules::LireEuro before {head[&OfHead::lire_rate], head[&OfHead::exchange_rate]};
    take_currency(head);
    if (!rules::is_foreign(head[&OfHead::currency]))
        return;
    if (head[&OfHead::lire_rate].sign() == 0)
        head.set(&OfHead::lire_rate, before.lire);
    if (head[&OfHead::exchange_rate].sign() == 0)
        head.set(&OfHead::exchange_rate, before.euro);
}

rules::LireEuro exchange_rates(std::string_view currency, const rules::Dec& agreed)
{
    if (!rules::is_foreign(currency))
        return {};
    const auto record = find_record(TBVA::by_code(currency));
    // `agreed` stands in for a blank euro rate only; the lire rate comes from the table in any
    // case.
    return {record[TBVA::VALI], record.blank(TBVA::VAEI) ? agreed : record[TBVA::VAEI]};
}

rules::ExchangeRates exchange_of(TradeHead head)
{
    if (!rules::is_foreign(head[&OfHead::currency]))
        return {};
    return {{head[&OfHead::lire_rate], head[&OfHead::exchange_rate]}, is_on(program_option::whole_lire)};
}

std::string currency_in_words(const std::string& code)
{
    if (!rules::is_foreign(code))
        return get_valuta_di_conto() == rules::Currency::euro ? "Euro" : "Lire";
    return find_record(TBVA::by_code(code))[TBVA::VADE];
}

std::string foreign_symbol(TradeHead head)
{
    if (!rules::is_foreign(head[&OfHead::currency]))
        return {};
    const auto foreign = find_record(TBVA::by_code(head[&OfHead::currency]));
    // Rates in the head or in the table will do. Without either no symbol is given, and a currency
    // without a symbol shows its code.
    const bool has_rate = exchange_of(head).rates != rules::LireEuro()
        || exchange_rates(foreign[TBVA::VACD]) != rules::LireEuro();
    return !foreign || !has_rate      ? ""
        : foreign.blank(TBVA::symbol) ? foreign[TBVA::VACD]
                                      : foreign[TBVA::symbol];
}

std::string foreign_symbol(const TradeFields& fields, stored::ConstPlace record)
{
    // A TradeHead works on bytes it may change, so a read-only record is copied first.
    std::vector<std::byte> head(record.begin(), record.end());
    return foreign_symbol({fields.head, head});
}

rules::Dec margin_of(TradeHead head, const rules::LireEuro& cost, const rules::LireEuro& revenue)
{
    // Only the revenue is converted out of the head's currency; the cost is expected in that of
    // the accounts.
    return rules::margin(
        in_account_currency(cost), in_account_currency(do_changeval(exchange_of(head), revenue)));
}

rules::LireEuro in_currency(
    const rules::LireEuro& amount, std::string_view from, TradeHead to, rules::Figure figure)
{
    // An amount already in the head's currency is handed back without any conversion or rounding.
    // Otherwise its own side uses the table's rates and the head's side those agreed in the head,
    // which may differ from today's.
    return from == to[&OfHead::currency]
        ? amount
        : exchanged(amount, exchange_rates(from), exchange_of(to).rates, figure);
}

// What a credit note takes back was sold while it held.
Result check_agreement(Trade& trade, std::string_view agreement)
{
    const TradeHead head = trade.head;
    const bool takes_back
        = kind_of(find_record(TBTD::by_code(head[&OfHead::type]))) == rules::DocumentKind::credit_note;
    // For a credit note the agreement's own first day is tested, so one that has expired since can
    // still be named. Other documents are tested by their date.
    const DayNumber day
        = takes_back ? find_record(DBAC::by_code(agreement))[DBAC::ACda] : DayNumber(head[&OfHead::date]);
    return xx_check_xxgs(agreement, day, head[&OfHead::party],
        trade.fields.buys ? AgreementSide::purchase : AgreementSide::sale);
}

std::string proposed_agreement(TradeHead head)
{
    const std::string customer = head[&OfHead::party];
    std::string latest;
    if (customer.empty() || takes_goods_back(head))
        return latest;
    std::optional<DayNumber> start;
    for (const auto& own : scan(DBAC::by_code())) {
        const DayNumber from = own[DBAC::ACda];
        if (own[any_card::deleted] || !own[DBAC::proposed] || own[DBAC::ACcl] != customer
            || (start && from < *start)
            || !rules::check_agreement({from, own[DBAC::ACal], {}}, head[&OfHead::date], {}).ok())
            continue;
        // The latest start wins, and two with the same start give none, since neither is the
        // better choice. With starts on days 10, 20 and 20 the result is empty; one from day 30
        // that is valid would still be proposed, because `start` is kept on a tie.
        latest = from == start ? "" : own[DBAC::ACCD];
        start = from;
    }
    return latest;
}

Result check_tax_numbers(Trade& trade)
{
    const Party party = trade.party();
    if (party.blank(DBCF::CFCD) || !company_status()[SYST::checks_tax_numbers])
        return 0;
    return warning_on_cf_piva(
        {party[DBCF::CFPF], party[DBCF::CFal], party[DBCF::CFPV], party[DBCF::CFPI], party[DBCF::CFcf]});
}

}

// Lets everything but direct debit pass. A party without a card isn't refused; it takes a card on
// which CFrd is not set.
Result chk_abilitazione_se_RID(std::string_view payment, std::string_view party)
{
    const auto terms = norvo::payment_of(payment);
    if (!terms || terms->kind != rules::PaymentKind::direct_debit)
        return 0;
    const auto card = find_record(DBCF::by_code(party));
    return card && !card[DBCF::CFrd] ? refusal::no_direct_debit : 0;
}
