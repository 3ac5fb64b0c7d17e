#include "database/postings/identity.h"

#include <array>

namespace database {

template <class Head> using Identity = std::array<TypedField<Head, std::string>, 8>;

static constexpr Identity<DBCF::Stored> on_card {
    DBCF::CFDE, DBCF::CFDX, DBCF::CFin, DBCF::CFlo, DBCF::CFcp, DBCF::CFpr, DBCF::CFPI, DBCF::CFuu};
static constexpr Identity<DBDF::Stored> on_document {DBDF::name, DBDF::more_name, DBDF::address, DBDF::town,
    DBDF::postcode, DBDF::province, DBDF::vat_number, DBDF::office_code};
static constexpr Identity<DBOR::Stored> on_order {DBOR::name, DBOR::more_name, DBOR::address, DBOR::town,
    DBOR::postcode, DBOR::province, DBOR::vat_number, DBOR::office_code};

template <class Head>
static bool is_as_on(RecordView<DBCF::Stored> card, RecordView<Head> head, const Identity<Head>& identity)
{
    for (std::size_t i = 0; i < identity.size(); ++i)
        if (!head.blank(identity[i]) && head[identity[i]] != card[on_card[i]])
            return false;
    return true;
}

bool is_as_on_card(RecordView<DBDF::Stored> document, RecordView<DBCF::Stored> card)
{
    return is_as_on(card, document, on_document);
}

bool is_as_on_card(RecordView<DBOR::Stored> order, RecordView<DBCF::Stored> card)
{
    return is_as_on(card, order, on_order);
}

// Once noted it holds until somebody types another name, though the
// card be corrected meanwhile.
template <class Card, class Head>
static void note(Books& books, const Card* before, Card* after, const TypedField<Head, std::string>& party,
    const Identity<Head>& identity, const Bit<Head>& mark)
{
    if (!after)
        return;
    auto& head = after->head;
    const auto is_as_before = [&](const auto& field) { return before->head[field] == head[field]; };
    if (before && before->head[mark] && is_as_before(party) && std::ranges::all_of(identity, is_as_before)) {
        head.set(mark);
        return;
    }
    const auto card = books.find(DBCF::by_code(head[party]));
    head.set(mark, card && is_as_on_card(head, *card));
}

void note_identity_on_document(Books& books, const SalesDocument* before, SalesDocument* after)
{
    note(books, before, after, DBDF::party, on_document, DBDF::party_as_on_card);
}

void note_identity_on_order(Books& books, const CustomerOrder* before, CustomerOrder* after)
{
    note(books, before, after, DBOR::party, on_order, DBOR::party_as_on_card);
}

}
