// Documents, quotes, orders and purchases are one thing in four layouts: a head with a party, and rows of
// articles. Each says once which of its fields plays which role, and gets all that this room can do.
//
//     constexpr TradeFields quote {.head = {.date = DBOF::date, ...}, .row = {.article = DBRY::article,
//     ...}}; row.set(&OfRow::discount, "10");
//
// A role that a layout lacks reads as blank, and takes nothing.
#pragma once

#include "rules/commissions.h"
#include "rules/row_quantity.h"
#include "rules/typed_terms.h"

namespace norvo {

struct AnyLayout;

template <class Value> struct Role : TypedField<AnyLayout, Value> {
    constexpr Role() = default;
    template <class Of>
    constexpr Role(const TypedField<Of, Value>& field)
        : TypedField<AnyLayout, Value> {field}
    {
    }
};

// A bit among others
struct RoleOfBit : Bit<AnyLayout> {
    constexpr RoleOfBit() = default;
    template <class Of>
    constexpr RoleOfBit(const Bit<Of>& bit)
        : Bit<AnyLayout> {bit.word, bit.mask}
    {
    }
};

// An amount in a group of a head, such as that of an advance.
template <class Of, class Group>
constexpr Role<rules::LireEuro> amount_in(
    const TypedField<Of, holds::Part<Group>>& group, const TypedField<Group, rules::LireEuro>& amount)
{
    const auto offset = static_cast<std::uint16_t>(group.offset + amount.offset);
    return TypedField<Of, rules::LireEuro> {{amount.id, offset, amount.length, amount.type}};
}

// Which of a row's fields a person has typed over their proposals: see `was_typed`.
namespace row_term {
inline constexpr std::uint32_t price = 0x2;
inline constexpr std::uint32_t discount = 0x4;
inline constexpr std::uint32_t cost = 0x8;
inline constexpr std::uint32_t vat_code = 0x10;
inline constexpr std::uint32_t account = 0x20;
inline constexpr std::uint32_t agent = 0x40;
inline constexpr std::uint32_t of_kit = 0x80;  // a kit has brought the row
// Price or discount were typed while the head's currency had no rate: they are in it already, whatever else
// the row has.
constexpr std::uint32_t in_currency(std::uint32_t price_or_discount)
{
    return price_or_discount << 7;
}
// Somebody was asked about today's VAT code, and has left the row's.
inline constexpr std::uint32_t left_vat_code = 0x400;
// It has come back, and somebody has said that no other paper has it.
inline constexpr std::uint32_t on_no_other_paper = 0x800;
// It is no sale, as the deposit on a crate isn't: the whole document's discount takes nothing off. Rows of
// earlier confirmed documents lack it, and keep their totals.
inline constexpr std::uint32_t without_whole_discount = 0x1000;
// It has changed its side of zero with the kind of its document, and does so again.
inline constexpr std::uint32_t turns_along = 0x2000;
// Somebody was asked for today's price and discount, and has left them: this party's next copy asks no more.
inline constexpr std::uint32_t left_as_it_was = 0x4000;
// It was typed, and then found to be what the party had ordered, or came with that: it leaves the order with
// the party.
inline constexpr std::uint32_t before_order = 0x8000;
}

// In a row's `printed_on`: somebody has typed what its agent earns, and a copy keeps that.
inline constexpr std::uint32_t typed_commission = 0x800;

struct OfHead {
    using Text = Role<std::string>;
    using Amount = Role<rules::LireEuro>;
    struct Address {
        Text name {}, more_name {}, address {}, town {}, postcode {}, province {};
    };

    Text type {};
    Role<std::int32_t> number {};
    Text suffix {};
    Role<holds::Date> date {};

    Text party {};
    Address address {};
    Text vat_number {}, office_code {}, zone {}, group {};
    Text destination {};
    Address destination_address {};
    Address postal_address {};

    Text discount {}, agent {};
    Role<std::int32_t> price_list {};
    Text agreement {}, payment {}, bank {}, our_bank {}, reason {}, currency {};
    Role<rules::Dec> lire_rate {}, exchange_rate {};
    Role<bool> charges_expenses {}, groups_notes {}, to_invoice {}, intra_eu {};

    Text causal {}, transport_reason {}, from_warehouse {}, to_warehouse {}, from_deposit {}, to_deposit {};
    Role<std::int32_t> carried_by {}, transport_mode {}, parcels {};
    Text carrier {}, carrier_text {}, second_carrier {}, second_carrier_text {};
    Text delivery_terms {}, delivery_text {}, weight {};

    Amount packing {}, transport {}, collection {}, other_expenses {};
    Amount stamps {};  // only a layout that names it charges stamp duty
    Amount taxable {}, vat {}, total {};
    // The first of two and the first of twelve, each laid out as in a sales document.
    Field first_advance {}, first_instalment {};
    // Of an order: they lower what is due and leave the total as it is.
    Field first_paid_advance {};
    Amount paid_deposit {};
    Role<holds::Bits> typed_terms {}, copied_terms {};
    RoleOfBit party_as_on_card {};  // when it was saved; see kept_terms.h
};

struct OfRow {
    using Text = Role<std::string>;
    using Price = Role<rules::LireEuro>;
    using Figure = Role<rules::Dec>;

    Text article {}, description {}, unit {};
    Role<rules::RowQuantity> quantity {};
    Price price {};
    Text discount {};
    Figure surcharge {};
    Text vat_code {};
    Figure vat_rate {};

    Role<std::int32_t> article_id {};
    Text account {}, reference {}, category {}, typology {}, agreement {}, agent {};
    Figure fixed_commission {}, variable_commission {};
    Price purchase_price {}, sale_price {}, cost {};
    Role<holds::Bits> printed_on {};                    // its four lowest bits, and typed_commission
    Role<holds::Bits> typed_terms {}, copied_terms {};  // of row_term
    Text currency {};  // that its price is in, which is the head's unless that awaits its rate
    Role<std::int32_t> returned_lot {};

    // Worked out
    Price net_price {}, price_with_vat {}, net_total {};
    Figure fiscal_quantity {};
    Price fiscal_value {};
};

// A head or a row, read and written by roles. It holds no bytes of its own.
template <class Roles> class ByRoles {
public:
    ByRoles(const Roles& roles, stored::Place bytes)
        : roles(roles)
        , bytes(bytes)
    {
    }

    template <class Value> auto operator[](const Role<Value>& role) const
    {
        return stored::As<Value>::read(role.in(stored::ConstPlace(bytes)));
    }
    template <class Value> auto operator[](Role<Value> Roles::*role) const { return (*this)[roles.*role]; }
    bool operator[](RoleOfBit Roles::*role) const
    {
        const RoleOfBit& bit = roles.*role;
        return bit.mask != 0 && (stored::word(bit.word.in(stored::ConstPlace(bytes))) & bit.mask) != 0;
    }
    template <class Value> void set(const Role<Value>& role, stored::Given<Value> value) const
    {
        if (role.length > 0)
            stored::As<Value>::write(role.in(bytes), value);
    }
    template <class Value> void set(Role<Value> Roles::*role, stored::Given<Value> value) const
    {
        set(roles.*role, value);
    }
    template <class Value> bool has(Role<Value> Roles::*role) const { return (roles.*role).length > 0; }

    const Roles& roles;
    stored::Place bytes;
};

using TradeHead = ByRoles<OfHead>;
using TradeRow = ByRoles<OfRow>;

// What a person has typed over a proposal stays when the party, the date or the currency is corrected; all
// else follows. A card keeps book of it, in `typed_terms`, from the first party or article on. Of a head or a
// row that a program has written, only today's cards can tell what was proposed before somebody typed there.
using rules::typed_terms_are_known;

template <class Roles> bool keeps_book(const ByRoles<Roles>& record)
{
    return record[&Roles::typed_terms] & typed_terms_are_known;
}
template <class Roles> bool was_typed(const ByRoles<Roles>& record, std::uint32_t term)
{
    return record[&Roles::typed_terms] & term;
}
template <class Roles> void note_typed(const ByRoles<Roles>& record, std::uint32_t term)
{
    record.set(&Roles::typed_terms, record[&Roles::typed_terms] | term);
    record.set(&Roles::copied_terms, record[&Roles::copied_terms] & ~term);
}
// Of a copy, saved or not: it is as in the original, and nobody has typed there since. What was agreed there
// goes with the original's party.
template <class Roles> bool is_copied(const ByRoles<Roles>& record, std::uint32_t term)
{
    return record[&Roles::copied_terms] & term;
}
template <class Roles> void forget_typed(const ByRoles<Roles>& record, std::uint32_t term)
{
    record.set(&Roles::typed_terms, record[&Roles::typed_terms] & ~term);
}

// What a row bears of its document's discount, by its own terms.
inline std::string whole_discount_for(std::uint32_t terms, std::string of_document)
{
    return terms & row_term::without_whole_discount ? std::string() : std::move(of_document);
}
inline std::string whole_discount_for(const TradeHead& head, const TradeRow& row)
{
    return whole_discount_for(row[&OfRow::typed_terms], head[&OfHead::discount]);
}

class Trade;

struct TradeFields {
    OfHead head;
    OfRow row;
    std::span<const OfHead::Amount> payments {};  // beside the total: advances, deposits, open items
    std::span<const OfHead::Text> references {};  // his own numbers and people, and what was noted for him
    bool buys = false;  // agreements are then the supplier's, and the least quantity is that of a purchase
    bool guards_cost = false;  // nobody types a row's cost in passing
    bool keeps_codes = false;  // a kit stays one row, and a code that isn't on file stays as it was typed
    // Completes a new row, whose article `Trade::article_of` gives; none: as sale_prices.h has it.
    bool (*price)(Trade&, TradeRow) = nullptr;
    // Then, where goods come back: as they were sold. Answers whether they were.
    bool (*price_paid)(Trade&, TradeRow) = nullptr;
    // What an order's row would bring into a document today; empty for goods that no order has brought.
    std::string (*ordered_vat_code)(TradeRow) = nullptr;
    // And what the agent who sold them has had for it; none: what today's cards give.
    std::optional<rules::Commission> (*commission_paid)(Trade&, TradeRow) = nullptr;
    // A row has been given another agreement, or none: takes its terms, or says why not. None: as a new row.
    std::int32_t (*agreement)(Trade&, TradeRow) = nullptr;
    bool counts_on_later_rows = false;  // a scanned article, when one of them has it
    bool keeps_last_band = false;       // of commissions, for a discount that passes all ten
};

}
