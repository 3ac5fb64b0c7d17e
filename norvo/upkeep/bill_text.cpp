#include "norvo/upkeep/bill_text.h"

#include "common/spreadsheets.h"
#include "kt4/base/text.h"
#include "norvo/session/registry.h"
#include "norvo/upkeep/amounts.h"
#include "norvo/upkeep/given_fields.h"
#include "rules/money.h"

#include <algorithm>

namespace norvo {

using rules::LireEuro;

template <class Field> static LireEuro sum_of(RecordView<DBEF::Stored> bill, const Field& field)
{
    LireEuro sum;
    for (const auto& place : DBEF::document)
        sum = rules::sum(sum, bill[place][field]);
    return sum;
}

std::vector<std::byte> known_bill(RecordView<DBEF::Stored> bill)
{
    using namespace DBEF::Document;
    const auto document = bill[DBEF::document.front()];
    if (document.blank(reference))
        return {};
    const LireEuro sum = sum_of(bill, instalment);
    for (const auto& other : scan(DBEF::by_party(to_capitals(bill[DBEF::party])))) {
        const auto known = other[DBEF::document.front()];
        if (other[DBEF::due] == bill[DBEF::due] && known[reference] == document[reference]
            && known[date] == document[date] && is_same(other[DBEF::amount], sum))
            return {other.bytes().begin(), other.bytes().end()};
    }
    return {};
}

static std::ptrdiff_t documents_in(RecordView<DBEF::Stored> bill)
{
    using namespace DBEF::Document;
    return std::ranges::count_if(DBEF::document, [&](const auto& place) {
        return !bill[place].blank(reference) || !is_zero(bill[place][instalment]);
    });
}

std::int32_t complete_bill(RecordRef<DBEF::Stored> bill, std::vector<Field>& given, ListOf list)
{
    using namespace DBEF::Document;
    const LireEuro amount = bill[DBEF::amount];
    if (is_zero(sum_of(bill, instalment))) {
        const LireEuro totals = sum_of(bill, total);
        if (documents_in(bill) <= 1)
            bill[DBEF::document.front()].set(instalment, is_zero(amount) ? totals : amount);
        else if (is_zero(amount) || is_same(amount, totals))
            for (const auto& place : DBEF::document)
                bill[place].set(instalment, bill[place][total]);
    }
    const LireEuro sum = sum_of(bill, instalment);
    if (is_zero(sum) || std::ranges::any_of(DBEF::document, [&](const auto& place) {
            return !bill[place].blank(reference) && is_zero(bill[place][instalment]);
        }))
        return refusal::bill_without_amount;
    if (!known_bill(bill).empty())
        return refusal::bill_stands_already;  // the bank would get it twice

    // The bank has it already. Here a bill has that date since it was given a bank, before any file has left.
    if (!bill.blank(DBEF::list_number) || (!bill.blank(DBEF::list_date) && list != ListOf::norvo)) {
        bill.set(DBEF::in_list).set(DBEF::definitive);
        add_once(given, DBEF::state);
    }
    bill.set(DBEF::number, 0);  // it gets its own here
    std::erase_if(
        given, [](const Field& field) { return field.id == DBEF::amount.id || field.id == DBEF::number.id; });
    for (const Field& field : getnamedarchinfo(DBEF::code)->definition->fields) {
        const bool is_instalment = std::ranges::any_of(DBEF::document, [&](const auto& place) {
            return !is_zero(bill[place][instalment]) && field.offset == place.offset + instalment.offset;
        });
        if (is_instalment)
            add_once(given, field);
    }
    return is_zero(amount) || is_same(amount, sum) ? 0 : warning::bill_as_its_instalments;
}

bool take_amount(RecordRef<DBEF::Stored> bill, RecordView<DBEF::Stored> card, std::span<const Field> given)
{
    using DBEF::Document::instalment;
    const LireEuro amount = bill[DBEF::amount];
    if (!is_among(given, DBEF::amount) || is_same(amount, card[DBEF::amount]))
        return true;
    bill.set(DBEF::amount, card[DBEF::amount]);
    Record<DBEF::Stored> whole(card.bytes());
    for (const Field& field : given)
        field.copy(bill.bytes(), whole.bytes());
    const LireEuro sum = sum_of(whole, instalment);
    if (is_same(amount, sum))
        return true;
    if (is_zero(amount) || documents_in(whole) != 1 || !is_same(sum, sum_of(card, instalment)))
        return false;
    bill[DBEF::document.front()].set(instalment, amount);
    return true;
}

}
