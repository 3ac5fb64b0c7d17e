/*
 * Turns bills from the lists of other programs into cards and tells which of them stand in the
 * archive already. complete_bill fills in the instalments, then asks KnownBills for the same
 * instalment, and only if there is none settles the state and the fields to take. KnownBills
 * compares bills by a text made in instalment_in, which has to come out the same from a line of a
 * list and from a stored card. take_amount serves a bill that is here already, while state_of_bill
 * and find_bank read single columns.
 */
#include "norvo/upkeep/bill_text.h"
#include "norvo/exchange/plain_text.h"

#include "common/spreadsheets.h"
#include "kt4/base/text.h"
#include "norvo/cards/lost_digits.h"
#include "norvo/cards/rewritten_cells.h"
#include "norvo/session/registry.h"
#include "norvo/upkeep/amounts.h"
#include "norvo/upkeep/given_fields.h"
#include "records/DBBA.h"
#include "records/DBBZ.h"
#include "records/DBCF.h"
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

// Of what tells the instalments of a customer apart, also once a spreadsheet has rewritten the number. Empty:
// the bill names no invoice.
static std::string instalment_in(RecordView<DBEF::Stored> bill, const LireEuro& amount)
{
    using namespace DBEF::Document;
    // Only the first document counts here: a bill for several invoices is told apart by the number
    // and date of the first.
    const auto document = bill[DBEF::document.front()];
    const std::string number = document[reference], rewritten = as_rewritten(number);
    // The amount goes in at two decimals, so what differs beyond the cents makes no other
    // instalment. A number that as_rewritten has no form for stands as it is.
    return number.empty() ? ""
                          : std::to_string(bill[DBEF::due]) + ' ' + std::to_string(document[date]) + ' '
            + amount.euro.at(2).text() + ' ' + (rewritten.empty() ? number : rewritten);
}

std::vector<std::byte> KnownBills::find(RecordView<DBEF::Stored> bill)
{
    // A line may not have the bill's own amount, so its instalments are summed, while stored cards
    // are keyed by their amount. The instalments must therefore be filled in before this is asked.
    const std::string instalment = instalment_in(bill, sum_of(bill, DBEF::Document::instalment));
    if (instalment.empty())
        return {};
    // The customer gets his entry even if he has no bills, so that his cards are scanned once and
    // not for each line.
    const auto [party, is_new] = parties.try_emplace(utf8_to_capitals(bill[DBEF::party]));
    if (is_new)
        for (const auto& one : scan(DBEF::by_party(party->first)))
            party->second.emplace(instalment_in(one, one[DBEF::amount]), one.id);
    // Cards without an invoice number lie under the empty text, which is never looked for, as such
    // a bill has returned above.
    const auto known = party->second.find(instalment);
    if (known == party->second.end())
        return {};
    const auto card = record_by_id<DBEF::Stored>(known->second);
    if (!card || instalment_in(card, card[DBEF::amount]) != instalment)
        return {};  // somebody has changed it since
    return {card.bytes().begin(), card.bytes().end()};
}

void KnownBills::note(std::int32_t number, RecordView<DBEF::Stored> bill)
{
    // A customer whom nobody has asked for yet is left out: an entry with this one bill would keep
    // find from scanning his others.
    if (const auto party = parties.find(utf8_to_capitals(bill[DBEF::party])); party != parties.end())
        party->second.insert_or_assign(instalment_in(bill, sum_of(bill, DBEF::Document::instalment)), number);
}

static std::ptrdiff_t documents_in(RecordView<DBEF::Stored> bill)
{
    using namespace DBEF::Document;
    return std::ranges::count_if(DBEF::document, [&](const auto& place) {
        // A total alone doesn't count as a document, only a number or an instalment.
        return !bill[place].blank(reference) || !is_zero(bill[place][instalment]);
    });
}

bool says_amount(RecordView<DBEF::Stored> bill)
{
    return !is_zero(bill[DBEF::amount]) || !is_zero(sum_of(bill, DBEF::Document::instalment));
}

ListedState state_of_bill(std::string_view text)
{
    static constexpr std::pair<std::string_view, ListedState> words[]
        = {{"DA PRESENTARE", ListedState::to_present}, {"DA EMETTERE", ListedState::to_present},
            {"IN PORTAFOGLIO", ListedState::to_present}, {"PRESENTAT", ListedState::at_bank},
            {"IN BANCA", ListedState::at_bank}, {"IN DISTINTA", ListedState::at_bank}};
    const std::string state = folded(trim(text));
    // Beginnings are compared, so "PRESENTAT" takes both PRESENTATA and PRESENTATO. No word here
    // begins with another, so their order doesn't matter.
    for (const auto& [word, meant] : words)
        if (state.starts_with(word))
            return meant;
    return state.empty() ? ListedState::unsaid : ListedState::unknown;
}

// Gathers in `called` the banks that the text may mean. The customer's own bank wins if it is
// among them, then our accounts, and last a bank that is the only one called so.
ListedBank find_bank(std::string_view text, std::string_view customer)
{
    const std::string name = to_utf8(trim(text)), whole = code_with_zeros(DBBA::code, name);
    const std::string code = whole.empty() ? to_capitals(name) : whole;
    const auto party = find_record(DBCF::by_code(customer));
    const auto his = find_record(DBBA::by_code(party[DBCF::CFCB]));
    std::vector<std::string> called;
    if (has_card_with_code(DBBA::code, code))
        called.push_back(code);
    else
        for (const auto& bank : scan(DBBA::by_name(name))) {
            // This comes before the test for deleted cards, so even a deleted bank of that name
            // leads to the customer's own.
            if (his && !his.blank(DBBA::BAAB) && bank[DBBA::BAAB] == his[DBBA::BAAB])
                return {.of_customer = his[DBBA::BACD]};  // a name doesn't tell the branch
            if (!bank[any_card::deleted])
                called.push_back(bank[DBBA::BACD]);
        }
    if (his && std::ranges::count(called, his[DBBA::BACD]) > 0)
        return {.of_customer = his[DBBA::BACD]};
    std::vector<std::string> ours;
    for (const auto& account : scan(DBBZ::by_code()))
        if (!account[any_card::deleted]
            && (account[DBBZ::BZCD] == code || folded(account.characters(DBBZ::BZde)) == folded(trim(text))
                || std::ranges::count(called, account[DBBZ::BZBA]) > 0))
            ours.push_back(account[DBBZ::BZCD]);
    // Several accounts leave `ours` blank, but is_ours still tells the caller that the bank is one
    // of ours.
    if (!ours.empty())
        return {.ours = ours.size() == 1 ? ours.front() : "", .is_ours = true};
    return {.of_customer = called.size() == 1 ? called.front() : ""};
}

std::int32_t complete_bill(
    RecordRef<DBEF::Stored> bill, std::vector<Field>& given, bool at_bank, KnownBills& known)
{
    using namespace DBEF::Document;
    const LireEuro amount = bill[DBEF::amount];
    if (is_zero(sum_of(bill, instalment))) {
        const LireEuro totals = sum_of(bill, total);
        // With one document or none the first takes the whole: the bill's amount, or the totals
        // where it has none.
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
    if (const std::vector<std::byte> card = known.find(bill); !card.empty()) {
        const auto document = DBEF::document.front();
        // The match may have come through the rewritten number, so the line takes the number as
        // the card has it.
        bill[document].set(reference, RecordView<DBEF::Stored>(card)[document][reference]);
        return refusal::bill_stands_already;  // the bank would get it twice
    }

    if (at_bank) {
        bill.set(DBEF::in_list).set(DBEF::definitive);
        add_once(given, DBEF::state);
    }
    bill.set(DBEF::number, 0);  // it gets its own here
    // The amount follows from the instalments and the number is given here, so neither may be
    // taken from the line.
    std::erase_if(
        given, [](const Field& field) { return field.id == DBEF::amount.id || field.id == DBEF::number.id; });
    // Instalments filled in above weren't among the line's fields and would be left behind. The
    // field is found by its offset, that of the document's place plus that within a document.
    for (const auto& place : DBEF::document)
        if (!is_zero(bill[place][instalment]))
            add_once(given,
                *std::ranges::find(getnamedarchinfo(DBEF::code)->definition->fields,
                    place.offset + instalment.offset, &Field::offset));
    // An amount of 100 over instalments of 60 and 30 comes in as 90, with the warning.
    return is_zero(amount) || is_same(amount, sum) ? 0 : warning::bill_as_its_instalments;
}

bool take_amount(RecordRef<DBEF::Stored> bill, RecordView<DBEF::Stored> card, std::span<const Field> given)
{
    using DBEF::Document::instalment;
    const LireEuro amount = bill[DBEF::amount];
    if (!is_among(given, DBEF::amount) || is_same(amount, card[DBEF::amount]))
        return true;
    // The amount is among the given fields: without this the copying below would put the list's
    // amount into `whole`.
    bill.set(DBEF::amount, card[DBEF::amount]);
    // The card as it would be once the line's fields are in it.
    Record<DBEF::Stored> whole(card.bytes());
    for (const Field& field : given)
        field.copy(bill.bytes(), whole.bytes());
    const LireEuro sum = sum_of(whole, instalment);
    if (is_same(amount, sum))
        return true;
    // A single document of 100 can become 120. With two documents, or where the line itself
    // changes the instalments to yet another sum, nobody can tell where the difference belongs.
    if (is_zero(amount) || documents_in(whole) != 1 || !is_same(sum, sum_of(card, instalment)))
        return false;
    bill[DBEF::document.front()].set(instalment, amount);
    return true;
}

}
