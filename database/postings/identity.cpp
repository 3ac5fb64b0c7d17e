/*
 * Settles whether the name, address and tax data on a paper are those of its party's card, and
 * keeps the answer as a flag in the paper's head. The same two templates serve four kinds of head;
 * a traits struct names each one's fields, which are compared with the card's by position. The
 * paper is first compared with itself as it was, and the card is read only when that doesn't
 * settle the flag.
 */
#include "database/postings/identity.h"

#include "rules/typed_terms.h"

#include <array>

namespace database {

namespace {

using OnCard = TypedField<DBCF::Stored, std::string>;
// The position is the link: entry i is held against `fields[i]` of a head, so a field put in on
// one side alone shifts all that follow. This list may be longer than a head's, as for the two
// with seven fields, but not shorter, since the loop runs over the head's.
constexpr std::array<OnCard, 8> on_card {
    DBCF::CFDE, DBCF::CFDX, DBCF::CFin, DBCF::CFlo, DBCF::CFcp, DBCF::CFpr, DBCF::CFPI, DBCF::CFuu};

// Where a paper says of its party what `on_card` has, in the same order; only some have an office code.
template <class Head> struct Identity;

template <> struct Identity<DBDF::Stored> {
    static constexpr std::array fields {DBDF::name, DBDF::more_name, DBDF::address, DBDF::town,
        DBDF::postcode, DBDF::province, DBDF::vat_number, DBDF::office_code};
    static constexpr auto party = DBDF::party;
    static constexpr auto typed_terms = DBDF::typed_terms;
    static constexpr auto as_on_card = DBDF::party_as_on_card;
};

template <> struct Identity<DBOR::Stored> {
    static constexpr std::array fields {DBOR::name, DBOR::more_name, DBOR::address, DBOR::town,
        DBOR::postcode, DBOR::province, DBOR::vat_number, DBOR::office_code};
    static constexpr auto party = DBOR::party;
    static constexpr auto typed_terms = DBOR::typed_terms;
    static constexpr auto as_on_card = DBOR::party_as_on_card;
};

template <> struct Identity<DBOF::Stored> {
    static constexpr std::array fields {DBOF::name, DBOF::more_name, DBOF::address, DBOF::town,
        DBOF::postcode, DBOF::province, DBOF::vat_number};
    static constexpr auto party = DBOF::party;
    static constexpr auto typed_terms = DBOF::typed_terms;
    static constexpr auto as_on_card = DBOF::party_as_on_card;
};

template <> struct Identity<DBAQ::Stored> {
    static constexpr std::array fields {DBAQ::name, DBAQ::more_name, DBAQ::address, DBAQ::town,
        DBAQ::postcode, DBAQ::province, DBAQ::vat_number};
    static constexpr auto party = DBAQ::party;
    static constexpr auto typed_terms = DBAQ::typed_terms;
    static constexpr auto as_on_card = DBAQ::party_as_on_card;
};

}

// A blank that somebody has left on his own card was typed like any other text.
template <class Head> bool is_as_on_card(RecordView<Head> head, RecordView<DBCF::Stored> card)
{
    const auto& fields = Identity<Head>::fields;
    // Decides what a blank means. If the card has a town and the paper has none, the paper differs
    // with this bit set; without it the blank is passed over.
    const bool is_typed = head[Identity<Head>::typed_terms] & rules::typed_terms_are_known;
    for (std::size_t i = 0; i < fields.size(); ++i)
        if ((is_typed || !head.blank(fields[i])) && head[fields[i]] != card[on_card[i]])
            return false;
    return true;
}

// Once noted it holds until somebody types another name, though the card be corrected meanwhile.
template <class Head, class Row>
void note_identity(Books& books, const WholeCard<Head, Row>* before, WholeCard<Head, Row>* after)
{
    using Of = Identity<Head>;
    if (!after)
        return;
    auto& head = after->head;
    const auto is_as_before = [&](const auto& field) { return before->head[field] == head[field]; };
    // `before` is tested first because the lambda reads through it. A changed party or a single
    // changed field sends the paper on to the comparison with the card.
    if (before && before->head[Of::as_on_card] && is_as_before(Of::party)
        && std::ranges::all_of(Of::fields, is_as_before)) {
        head.set(Of::as_on_card);
        return;
    }
    // A party without a card gives false, whatever the flag was.
    const auto card = books.find(DBCF::by_code(head[Of::party]));
    head.set(Of::as_on_card, card && is_as_on_card<Head>(head, *card));
}

// The bodies stand in this source file, so other files can link only with the kinds instantiated
// here. A further kind of head needs its `Identity` and a line for each template.
template bool is_as_on_card(RecordView<DBDF::Stored>, RecordView<DBCF::Stored>);
template bool is_as_on_card(RecordView<DBOR::Stored>, RecordView<DBCF::Stored>);
template bool is_as_on_card(RecordView<DBOF::Stored>, RecordView<DBCF::Stored>);
template bool is_as_on_card(RecordView<DBAQ::Stored>, RecordView<DBCF::Stored>);
template void note_identity(Books&, const SalesDocument*, SalesDocument*);
template void note_identity(Books&, const CustomerOrder*, CustomerOrder*);
template void note_identity(Books&, const SalesQuote*, SalesQuote*);
template void note_identity(Books&, const PurchaseOrder*, PurchaseOrder*);

}
