/*
 * Puts into words what a letter says around its rows: names and places, terms, bank, transport,
 * totals and notes. letter_of leads the work in a fixed order. The totals come first, because a
 * failure there ends the letter and the VAT notes read their summary; a closed bank account is
 * replaced next, before terms_of prints its IBAN. The helpers read the head and the tables and
 * give text, often empty, which the add functions drop. The choice of a bank account for a party
 * is here too.
 */
#include "norvo/trade/letter.h"

#include "common/letters.h"
#include "common/lists.h"
#include "database/records.h"
#include "norvo/prints/selection.h"
#include "norvo/session/company_records.h"
#include "norvo/trade/kept_terms.h"
#include "norvo/trade/nations.h"
#include "norvo/trade/trade_head.h"
#include "records/DBBA.h"
#include "records/DBBZ.h"
#include "records/DBDF.h"
#include "records/TBAI.h"
#include "records/TBPG.h"
#include "records/TBVA.h"
#include "records/TBVE.h"
#include "rules/account_code.h"
#include "rules/bank_account.h"

namespace norvo {

// An empty text adds nothing, so callers pass on what they have without testing it. The other two
// add functions do the same with empty notes and zero amounts.
void Letter::add_fact(Code caption, std::string text)
{
    if (!text.empty())
        facts.push_back({MGetString(caption), std::move(text)});
}

void Letter::add_note(std::string text)
{
    if (!text.empty())
        notes.push_back(std::move(text));
}

void Letter::add_payment(Code name, const rules::LireEuro& amount)
{
    if (amount != rules::LireEuro())
        payments.push_back({MGetString(name), amount});
}

std::string place_in_words(const std::string& postcode, const std::string& town, const std::string& province)
{
    return joined_words({postcode, town, province.empty() ? "" : "(" + province + ")"}, " ");
}

OfHead::Address consignee_of(TradeHead head)
{
    const OfHead::Address &own = head.roles.address, &there = head.roles.destination_address;
    const bool is_named = !head[there.name].empty();
    // A street is enough for another place, but a town needs a name beside it. With only a name,
    // the goods go to the party's own address under that name; with only a street, they go there
    // under the party's own name.
    const bool is_elsewhere = !head[there.address].empty() || (is_named && !head[there.town].empty());
    OfHead::Address place = is_elsewhere ? there : own;
    place.name = is_named ? there.name : own.name;
    place.more_name = is_named || is_elsewhere ? there.more_name : own.more_name;
    return place;
}

std::string country_of(TradeHead head, const OfHead::Address& place)
{
    const OfHead::Address& own = head.roles.address;
    // The place counts as the party's own when town and postcode agree, and this decides whose
    // record is read for the country.
    const bool is_own = head[place.town] == head[own.town] && head[place.postcode] == head[own.postcode];
    const auto party = find_record(DBCF::by_code(head[is_own ? &OfHead::party : &OfHead::destination]));
    // The country is told only when the record clearly belongs to this place: the head is as on
    // the card, or the towns agree. An address typed by hand gets none.
    const bool is_his = (is_own && head[&OfHead::party_as_on_card]) || head[place.town] == party[DBCF::CFlo];
    return is_his ? country_abroad(party) : "";
}

bool is_read_abroad(TradeHead head)
{
    return !country_of(head, head.roles.address).empty();
}

std::string figure_in_words(const rules::Dec& figure)
{
    // Zeros at the end go first, then the comma and the points are set: 1250.50 becomes "1250,5"
    // and then "1.250,5".
    int decimals = figure.decimals();
    while (decimals > 0 && figure.at(decimals - 1) == figure)
        --decimals;
    std::string text = figure.at(decimals).text();
    std::ranges::replace(text, '.', ',');
    // The sign isn't a digit: without this, -125 would come out as "-.125".
    const std::size_t first = figure.sign() < 0 ? 1 : 0;
    for (std::size_t at = std::min(text.find(','), text.size()); at > first + 3; at -= 3)
        text.insert(at - 3, ".");
    return text;
}

std::string price_in_words(const rules::Dec& price)
{
    const std::string text = figure_in_words(price);
    // A single decimal gets its zero back, so "1.250,5" reads "1.250,50". Whole prices and those
    // with more decimals stay as they are.
    const bool has_one_decimal = text.size() > 2 && text[text.size() - 2] == ',';
    return has_one_decimal ? text + '0' : text;
}

std::string discount_in_words(std::string discount)
{
    // "10 + 5%" becomes "10+5".
    std::erase_if(discount, [](char c) { return c == ' ' || c == '%'; });
    return discount;
}

std::string chi_trasporta(TradeHead head)
{
    const std::int32_t who = head[&OfHead::carried_by];
    // Sender and recipient serve as places in the list, counted from 1. A carrier is named by the
    // text in the head, and any other value gives nothing.
    if (who == DBDF::by_sender || who == DBDF::by_recipient)
        return common_list(id("lmtr")).at(static_cast<std::size_t>(who) - 1);
    return who == DBDF::by_carrier ? head[&OfHead::carrier_text] : "";
}

bool is_closed_account(std::string_view our_bank)
{
    return find_record(DBBZ::by_code(our_bank))[any_card::deleted];
}

std::string proposed_bank()
{
    const std::string named = company_record()[TBUT::UTBZ];
    if (!named.empty() && !is_closed_account(named))
        return named;
    Filed<DBBZ::Stored> oldest;
    // When the company names no open account, the one with the lowest id among those not deleted
    // is taken. If there is none, the answer is an empty code.
    for (const auto& account : scan(DBBZ::by_code()))
        if (!account[any_card::deleted] && (oldest.id == 0 || account.id < oldest.id))
            oldest = account;
    return oldest[DBBZ::BZCD];
}

std::string bank_for(RecordView<DBCF::Stored> party)
{
    const std::string on_card = party[DBCF::CFbz];
    const bool has_none = on_card.empty() || is_closed_account(on_card);
    // A record without a party code gets no proposal, only what it has itself.
    return has_none && !party.blank(DBCF::CFCD) ? proposed_bank() : on_card;
}

std::string iban_of(std::string_view our_bank)
{
    const auto account = find_record(DBBZ::by_code(our_bank));
    const auto branch = find_record(DBBA::by_code(account[DBBZ::BZBA]));
    if (account.blank(DBBZ::BZCC))
        return {};
    const std::string iban = joined(rules::Iban {branch[DBBA::BAPI], account[DBBZ::BZCH], account[DBBZ::BZCI],
        branch[DBBA::BAAB], branch[DBBA::BACA], rules::full_account(account[DBBZ::BZCC])});
    std::string grouped;
    // Groups of four are easier to read: 27 characters make six of them and one of three. If the
    // joined text has a space in it, the loop doesn't run and the answer is empty.
    for (std::size_t at = 0; iban.find(' ') == iban.npos && at < iban.size(); at += 4)
        grouped += (at == 0 ? "" : " ") + iban.substr(at, 4);
    return grouped;
}

// A transfer from abroad may need it beside the IBAN.
static std::string bic_of(std::string_view our_bank)
{
    const auto account = find_record(DBBZ::by_code(our_bank));
    const std::string bic = find_record(DBBA::by_code(account[DBBZ::BZBA]))[DBBA::BAsw];
    return bic.empty() ? "" : "BIC " + bic;
}

// Where the money is asked for, or where it is to go.
static Fact bank_of(TradeHead head)
{
    const auto payment = payment_of(head);
    // For bills the customer's bank matters, as the money is collected there. Otherwise the letter
    // gives our IBAN, and adds the BIC only for a reader abroad.
    if (payment && is_paid_by_bills(payment->kind)) {
        const auto theirs = find_record(DBBA::by_code(head[&OfHead::bank]));
        return {MGetString(text_id::LTba),
            joined_words({theirs[DBBA::BADE], joined_words({theirs[DBBA::BAAB], theirs[DBBA::BACA]}, " ")})};
    }
    const std::string our_bank = head[&OfHead::our_bank], iban = iban_of(our_bank);
    return {MGetString(text_id::LTib),
        iban.empty() || !is_read_abroad(head) ? iban : joined_words({iban, bic_of(our_bank)})};
}

// One that was typed for this letter alone stands as it was typed.
static std::string vat_number_of(TradeHead head, RecordView<DBCF::Stored> party)
{
    const std::string on_card = party[DBCF::CFPI];
    const std::string number = head[&OfHead::vat_number].empty() ? on_card : head[&OfHead::vat_number];
    // Country letters from the card are passed on only for a number that is the card's own, or in
    // a head that follows the card.
    const bool is_his = number == on_card || head[&OfHead::party_as_on_card];
    return is_his ? whole_vat_number(number, country_letters(DBCF::CFPI.id, party.bytes())) : number;
}

static std::array<Fact, 4> terms_of(Trade& trade)
{
    const TradeHead head = trade.head;
    const std::string vat_number = vat_number_of(head, trade.party());
    // Four facts in fixed places. The tax code stands in for a missing VAT number, and a purchase
    // leaves the last place empty, since no bank is printed there.
    return {Fact {MGetString(rules::is_supplier(head[&OfHead::party]) ? text_id::LTfo : text_id::LTcl),
                head[&OfHead::party]},
        !vat_number.empty() ? Fact {MGetString(text_id::LTPI), vat_number}
                            : Fact {MGetString(text_id::LTCF), trade.party()[DBCF::CFcf]},
        Fact {MGetString(text_id::LTpg), find_record(TBPG::by_code(head[&OfHead::payment]))[TBPG::CPDE]},
        trade.fields.buys ? Fact() : bank_of(head)};
}

static void add_carrier(Letter& letter, Code caption, const std::string& code, const std::string& name)
{
    const auto carrier = find_record(TBVE::by_code(code));
    // A name typed in the head goes before the one in the table. The longer line below is added
    // only if the table has VEin or VEpi for this carrier.
    letter.add_fact(caption, name.empty() ? carrier[TBVE::VEDE] : name);
    if (carrier.blank(TBVE::VEin) && carrier.blank(TBVE::VEpi))
        return;
    letter.carriers.push_back(joined_words({carrier[TBVE::VEDE], carrier[TBVE::VEin],
        joined_words({carrier[TBVE::VEcp], carrier[TBVE::VElo], carrier[TBVE::VEpr]}, " "),
        carrier.blank(TBVE::VEpi) ? "" : MGetString(text_id::LTpi, {carrier[TBVE::VEpi]}),
        carrier[TBVE::VEal]}));
}

static void add_transport(TradeHead head, Letter& letter)
{
    // With a carrier, chi_trasporta would give the same text that add_carrier prints next, so it
    // is left out.
    if (head[&OfHead::carried_by] != DBDF::by_carrier)
        letter.add_fact(text_id::LTtc, chi_trasporta(head));
    add_carrier(letter, text_id::LTve, head[&OfHead::carrier], head[&OfHead::carrier_text]);
    add_carrier(letter, text_id::LTv2, head[&OfHead::second_carrier], head[&OfHead::second_carrier_text]);
    letter.add_fact(text_id::LTpo, head[&OfHead::delivery_text]);
    letter.add_fact(text_id::LTco, head[&OfHead::parcels] == 0 ? "" : std::to_string(head[&OfHead::parcels]));
    letter.add_fact(text_id::LTps, head[&OfHead::weight]);
}

Result letter_of(Trade& trade, std::string heading, Letter& letter)
{
    letter.heading = std::move(heading);
    if (const Result added = _upd_Castle_and_Tot(trade, letter.totals); !added.ok())
        return added;
    // Due dates found for the head take the place of those that came with the totals. If there are
    // none, the latter stay.
    if (auto due = due_dates_of(trade.head); !due.empty())
        letter.totals.due = std::move(due);
    // What is in the books is read again as it was sent; a quote or an order asks for money that is to come.
    if (!trade.fields.buys && !keeps_terms(trade.head) && is_closed_account(trade.head[&OfHead::our_bank]))
        propose_bank(trade.head);
    // Only now, because bank_of reads the account from the head, where propose_bank may just have
    // put another.
    letter.terms = terms_of(trade);
    if (const rules::Dec rate = exchange_of(trade.head).rates.euro; letter.shows_prices && rate.sign() != 0)
        letter.add_note(MGetString(text_id::LTcb, {figure_in_words(rate), foreign_symbol(trade.head)}));
    add_transport(trade.head, letter);
    // A VAT code with a text in AIrn is explained by a note, but not in a letter that shows no
    // prices.
    for (const rules::VatLine& line : letter.totals.summary.lines) {
        const auto code = find_record(TBAI::by_code(line.vat_code.code));
        if (letter.shows_prices && !code.blank(TBAI::AIrn))
            letter.add_note(code[TBAI::AICD] + ": " + code[TBAI::AIrn]);
    }
    return 0;
}

}
