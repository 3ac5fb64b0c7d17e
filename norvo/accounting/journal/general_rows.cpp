// The rows of a general entry: an account on each side, and the open item that they move.
#include "norvo/accounting/journal/general_rows.h"

#include "common/journal.h"
#include "common/ledger.h"
#include "database/item_rows.h"
#include "database/records.h"
#include "norvo/accounting/accounts.h"
#include "norvo/accounting/bill_money.h"
#include "norvo/accounting/journal/account_checks.h"
#include "norvo/accounting/journal/money_on_account.h"
#include "norvo/cards/first_question.h"
#include "norvo/session/company_records.h"
#include "rules/account_code.h"
#include "rules/bounds.h"
#include "rules/money.h"

#include <numeric>

namespace norvo {

using namespace journal;
using DBRN::credit, DBRN::credit_account, DBRN::debit, DBRN::debit_account, DBRN::open_item;

bool has_two_parties(const Row& row)
{
    return database::is_party(row[debit_account]) && database::is_party(row[credit_account]);
}

bool is_of_other_rows(const Row& row, const TypedField<DBRN::Stored, std::string>& account)
{
    return rules::account_kind(row[account]) == rules::AccountKind::special;
}

bool stands_alone(const Row& row, const TypedField<DBRN::Stored, std::string>& account)
{
    const auto& other = account.id == debit_account.id ? credit_account : debit_account;
    return !row.blank(account) && !is_of_other_rows(row, account)
        && (row.blank(other) || is_of_other_rows(row, other));
}

void JournalCard::general_rules(RowRules& r)
{
    r.editable(
        {debit}, [](const Row& row) { return !row.blank(debit) || !stands_alone(row, credit_account); });
    r.editable(
        {credit}, [](const Row& row) { return !row.blank(credit) || !stands_alone(row, debit_account); });
    r.editable({open_item}, [this](const Row& row) {
        return !row.blank(open_item) || !party_of(row).empty()
            || collects_bills(row[debit_account], row[credit_account]);
    });
    // The bank is proposed, and who has paid is typed.
    r.begun(credit_account, [](const Row& row) {
        return !row.blank(debit_account) && row.blank(credit_account) && row.blank(debit)
            && row.blank(credit);
    });
    r.shown([this](Row& row) {
        row.extra<DebitBefore>().amount = row[debit];
        row.extra<ProposedAmounts>() = {};
        row.extra<ChosenItem>() = {.party = party_of(row),
            .reference = row.extra<ChosenItem>().reference,  // that a copy has just been given
            .credited = row[credit_account],
            .is_agreed = row.stored_number() != 0 && !has_two_parties(row)};
    });
    for (const Account& side : {debit_account, credit_account})
        r.changed(side, [this, side](Row& row) {
            const std::string account = row[side];
            const std::int32_t refusal = account.empty() ? 0 : gencksk(account);
            const int movement = side.id == debit_account.id ? lskm::debit : lskm::credit;
            return refusal ? refusal : ask_first(*this, ComeSiMuove(account, movement));
        });
    const auto forget_bill = [](Row& row) { return row.extra<MoneyOfBill>() = {}, 0; };
    for (const FieldId field : {FieldId(debit_account), FieldId(credit_account), FieldId(open_item),
             FieldId(debit), FieldId(credit)})
        r.changed(field, forget_bill);
    for (const auto& [account, amount] : {std::pair(debit_account, debit), std::pair(credit_account, credit)})
        r.changed(amount, [account, amount](Row& row) {
            return is_of_other_rows(row, account) && !row.blank(amount) ? refusal::amount_without_account : 0;
        });
    for (const Account& side : {debit_account, credit_account})
        r.changed(side, [this, side](Row& row) { return account_changed(row, side), 0; });
    r.changed(open_item, [this](Row& row) { return reference_changed(row); });
    r.changed(debit, [this](Row& row) {
        follow_withholding(row);
        propose_credit(row);
        return 0;
    });
    for (const FieldId amount : {FieldId(debit), FieldId(credit)})
        r.changed(amount, [this](Row& row) { return follow_amount(row), 0; });
    // It would count in the totals and reach no account.
    for (const auto& [account, amount] : {std::pair(debit_account, debit), std::pair(credit_account, credit)})
        r.saving(account, [account, amount](Row& row) {
            return row.blank(account) && !row.blank(amount) ? refusal::amount_without_account
                                                            : check_on_file(row[account]);
        });
    r.saving(debit_account, [this](Row& row) { return moves_vat_twice(row) ? warning::vat_moves_twice : 0; });
    r.saving(open_item, [this](Row& row) {
        if (names_item(row) && has_two_parties(row))
            return refusal::row_with_two_parties;
        if (const std::int32_t refusal = check_head(row))
            return refusal;
        const ItemPayment* const payment = payment_by(row);
        if (payment)  // about a withholding the whole entry asks
            return payment->warning == warning::withholding_paid_out ? 0 : payment->warning;
        for (const std::int32_t question : {question_about_bills(row), question_about_payment(row)})
            if (question)
                return question;
        return moves_money_backwards(row) ? warning::money_backwards
            : gives_back_unpaid(row)      ? warning::nothing_to_give_back
            : leaves_items_open(row)      ? warning::payment_on_account
                                          : 0;
    });
    // It would leave its item as it is, among others that are paid.
    for (const auto& [account, amount] : {std::pair(debit_account, debit), std::pair(credit_account, credit)})
        r.saving(amount, [account](Row& row) {
            const bool moves_nothing = !row.blank(open_item) && row.blank(debit) && row.blank(credit);
            return moves_nothing && !row.blank(account) && !is_of_other_rows(row, account)
                ? refusal::item_moved_by_nothing
                : 0;
        });
    r.total(TODA, debit).total(TOAV, credit);
    r.after_change([this] {
        set(SBIL, (*this)[TODA] - (*this)[TOAV]);
        fill_mogistuff();
    });
}

void JournalCard::gen_contiprop(const Reason& chosen)
{
    for (std::size_t i = 0; i < TBCC::CAD.size(); ++i) {
        prop_one_conto(debit_account, static_cast<int>(i) + 1, chosen[TBCC::CAD[i]]);
        prop_one_conto(credit_account, static_cast<int>(i) + 1, chosen[TBCC::CAA[i]]);
    }
}

// Unless a person has typed another one: then both stay.
void JournalCard::withdraw_proposed_amounts(Row& row)
{
    const auto proposed = std::exchange(row.extra<ProposedAmounts>(), {});
    const auto& [own, other] = proposed.in_debit ? std::pair(debit, credit) : std::pair(credit, debit);
    if (proposed.own.sign() == 0 || row[own] != proposed.own)
        return;
    row.clear(own);
    if (row[other] == proposed.other)
        row.clear(other);
    row.extra<DebitBefore>().amount = row[debit];
    row.extra<MoneyOfBill>() = {};
}

void JournalCard::propose_amounts()
{
    const bool moves_items = moves_open_items(reason());
    for (Row& row : rows()) {
        if (row.blank(open_item) || has_two_parties(row)
            || !(moves_items || !withholding_account(row).empty()))
            continue;
        const std::string party = party_of(row);
        if (const auto item = find_record(database::item_key(party, row[open_item])))
            fill_daav_from_pap(row, row[debit_account] == party ? debit_account : credit_account, item);
    }
}

bool is_money(const std::string& account)
{
    return !account.empty() && !database::is_party(account) && gettipoconto(account) == lskt::assets;
}

// Whether a bank may pay with the row: its account, or one that another row will name.
static bool may_pay_bills(const Row& row)
{
    const std::string account = row[debit_account];
    return rules::account_kind(row[credit_account]) == rules::AccountKind::customer
        && (account.empty() || is_of_other_rows(row, debit_account)
            || (is_money(account) && account != std::string(fixed_codes()[TBXF::FXVC])
                && !database::is_account_of_bills(account, fixed_codes())));
}

// A reference stays as long as one of the row's accounts has that item. One that was proposed for a payee's
// money isn't meant for her withholding. Another bank says nothing new about what was agreed to.
void JournalCard::account_changed(Row& row, const Account& side)
{
    const std::string account = row[side];
    typed_accounts.insert(account);
    if (is_of_other_rows(row, side)) {
        row.clear(side.id == debit_account.id ? debit : credit);
        row.extra<DebitBefore>().amount = row[debit];
    }
    const auto has_item
        = [&](const Account& column) { return has_record(database::item_key(row[column], row[open_item])); };
    const auto& proposed = row.extra<ProposedAmounts>();
    auto& chosen = row.extra<ChosenItem>();
    const bool was_withheld
        = chosen.is_agreed ? carries_withholding(chosen.party, chosen.credited) : proposed.is_withheld;
    const bool is_other_money = withholding_account(row).empty() == was_withheld;
    const bool lost_its_side = row.blank(debit) != row.blank(credit) && !stands_alone(row, debit_account)
        && !stands_alone(row, credit_account);
    if (party_of(row) != proposed.party || lost_its_side || proposed.may_be_bills != may_pay_bills(row)
        || (proposed.is_no_money && is_money(row[credit_account])) || is_other_money)
        withdraw_proposed_amounts(row);
    if (row.blank(side) && row[debit] == row[credit]) {  // another row will name the account
        row.clear(side.id == debit_account.id ? debit : credit);
        row.extra<DebitBefore>().amount = row[debit];
    }
    const bool is_other_party = std::exchange(chosen.party, party_of(row)) != party_of(row);
    const bool is_other_item = (is_other_money || is_other_party) && !row.was_typed(open_item.id);
    if (is_other_item)
        row.clear(open_item);
    const bool stays = chosen.is_agreed && !is_other_money && !is_other_party && !chosen.party.empty();
    if (!stays && (row.blank(open_item) || !(has_item(debit_account) || has_item(credit_account)))) {
        const Account& column = is_other_money && is_other_item ? debit_account : side;
        const std::string party = row[column];
        choose_item(row, party);
        if (!row.blank(open_item) && database::is_party(party))
            fill_daav_from_pap(row, column, find_record(database::item_key(party, row[open_item])));
    } else if (!row.blank(open_item) && row.blank(debit) && row.blank(credit)) {  // the other one may tell it
        const Account& party = has_item(debit_account) ? debit_account : credit_account;
        fill_daav_from_pap(row, party, find_record(database::item_key(row[party], row[open_item])));
    }
    if (!row.blank(debit))
        propose_credit(row);
    else if (!row.blank(credit))
        propose_debit(row);
    else {
        if (row.blank(open_item))
            propose_rest(row);
        propose_money_of_bills(row);
    }
    if (!stays)
        follow_amount(row);
    for (Row& other : rows())
        if (other.number() != row.number())
            follow_withholding(other);
}

// The reference of what was typed as the invoice has it, without its year; else what was typed.
static std::string with_year(const std::string& party, const std::string& document, const auto& is_open)
{
    std::vector<std::string> open;
    for (const auto& item : scan(DBPA::by_document(party)))
        if (item[DBPA::document] == document && is_open(item))
            open.push_back(reference_of(item));
    return open.size() == 1 ? open.front() : document;
}

std::int32_t JournalCard::reference_changed(Row& row)
{
    if (row.blank(open_item))
        return 0;
    if (collects_bills(row[debit_account], row[credit_account])) {
        const std::int32_t refusal = std::min(invoice_of_bill(row[open_item], stored_number()).code, 0);
        if (refusal == 0) {
            withdraw_proposed_amounts(row);
            propose_money_of_bills(row);
        }
        return refusal;
    }
    if (has_two_parties(row))
        return refusal::row_with_two_parties;
    const bool is_debited = database::is_party(row[debit_account]);
    if (!is_debited && !database::is_party(row[credit_account]))
        return row.blank(debit_account) || row.blank(credit_account) ? refusal::row_without_party
                                                                     : refusal::no_such_open_item;
    const Account& column = is_debited ? debit_account : credit_account;
    auto item = find_record(database::item_key(row[column], row[open_item]));
    if (!item || left_of_item(row, item).sign() == 0) {  // 263 may be the third of 2026, too
        row.set(open_item, with_year(row[column], row[open_item], [&](const auto& other) {
            return left_of_item(row, other).sign() != 0;  // without this entry
        }));
        item = find_record(database::item_key(row[column], row[open_item]));
    }
    if (!item)
        return refusal::no_such_open_item;
    withdraw_proposed_amounts(row);
    fill_daav_from_pap(row, column, item);
    return 0;
}

// Of an item, what is left once the entry's other rows have moved it. What was to stay open beside
// `offered`, as a withholding does, is proposed last.
static rules::Dec left_to_propose(
    const rules::Dec& offered, const rules::Dec& balance, const rules::Dec& moved, const rules::Dec& carried)
{
    const rules::Dec left = balance + moved;
    if (moved.sign() == 0 || left.sign() != balance.sign())
        return moved.sign() == 0 ? offered : rules::Dec();
    const rules::Dec rest = balance - offered - carried;
    const rules::Dec first = rest.sign() == balance.sign() ? left - rest : left;
    return first.sign() == balance.sign() ? first : left;
}

// Beside an amount goes what the entry lacks. Where that would be below zero other rows lack it, and this one
// balances itself.
static rules::Dec offered_beside(const rules::Dec& amount, const rules::Dec& lacking)
{
    return lacking.sign() == -amount.sign() ? amount : lacking;
}

// Between parties no money is lost on its way: there is nothing to set off but what the other rows have.
bool JournalCard::sets_off() const
{
    for (const Row& row : rows())
        for (const Account& side : {debit_account, credit_account})
            if (!row.blank(side) && !database::is_party(row[side]) && !is_of_other_rows(row, side))
                return false;
    return true;
}

// Money on account has paid some of it already, whichever item it was for; and some is for the tax office.
rules::Dec JournalCard::not_paid_yet(const Row& row, const std::string& party, const rules::Dec& most) const
{
    const Account& other = row[debit_account] == party ? credit_account : debit_account;
    const bool is_set_off = is_of_other_rows(row, other) && sets_off();
    rules::Dec left = is_set_off ? rules::Dec() : -money_to_set_off(party, as_read);
    if (left.sign() == 0)
        return most;
    const FeesOfParty fees(party);
    for (const auto& item : scan(DBPA::by_document(party)))
        if (left_of_item(row, item).sign() > 0) {
            const PayeesPart part = payees_part(row, item, fees);
            left = left + rules::not_negative(part.left() - part.to_carry());
        }
    return rules::lesser(most, rules::not_negative(left));
}

// On both sides, where the other one has an account and no amount yet. What was typed stays where the item
// takes nothing: the save asks about that.
void JournalCard::propose_amount(
    Row& row, const Account& side, const rules::Dec& most, const rules::Dec& money)
{
    const bool in_debit = side.id == debit_account.id;
    const auto& [own, other, amount]
        = in_debit ? std::tuple(debit, credit_account, credit) : std::tuple(credit, debit_account, debit);
    const bool has_amount = !row.blank(amount);
    const rules::Dec lacking = in_debit ? -imbalance_of(entry()) : imbalance_of(entry());
    const rules::Dec offered = has_amount  ? offered_beside(row[amount], lacking)
        : lacking.sign() > 0 && sets_off() ? lacking
                                           : money;
    row.set(own, has_amount && most.sign() <= 0 ? offered : rules::lesser(most, offered));
    if (!has_amount && !row.blank(other) && !is_of_other_rows(row, other))
        row.set(amount, row[own]);
    row.extra<DebitBefore>().amount = row[debit];
    row.extra<ProposedAmounts>() = {.in_debit = in_debit,
        .own = row[own],
        .other = has_amount ? rules::Dec() : row[amount],
        .most = most};
}

// What a credit note left is proposed as a positive amount on the side that refunds it; what is still owed is
// no refund. Money isn't proposed to a payee who has had hers: the rest is for the tax office.
void JournalCard::fill_daav_from_pap(Row& row, const Account& side, RecordView<DBPA::Stored> item)
{
    const bool in_debit = side.id == debit_account.id;
    if (!row.blank(in_debit ? debit : credit))
        return;
    const bool has_amount = !row.blank(in_debit ? credit : debit);
    const bool raises = in_debit == (rules::account_kind(row[side]) == rules::AccountKind::customer);
    const std::vector<rules::Dec> marks = marks_to_enter(row, item, raises);
    rules::Dec marked = std::accumulate(marks.begin(), marks.end(), rules::Dec());
    if (raises && marked.sign() == 0)
        marked = returned_unmarked(item);
    const bool carries_bills = !raises && database::is_transfer_of_bills(text(DBPN::reason), fixed_codes());
    const PayeesPart left = payees_part(row, item, FeesOfParty(row[side]));
    const auto& [withheld, balance, moved, waits, carried, for_row] = left;
    const std::string other_account = row[in_debit ? credit_account : debit_account];
    const bool is_no_money = !raises && left.is_for_tax_office();
    if (is_no_money && is_money(other_account))
        return;
    rules::Dec offered = carries_bills ? bills_to_carry(item) : payable_to_payee(balance, waits);
    if (!raises && withheld.left.sign() != 0)
        offered = paid_to(other_account, balance, offered);
    const bool is_withheld = !raises && for_row.sign() > 0 && left.to_carry().sign() > 0;
    const rules::Dec to_carry = left.to_carry_by_row();
    const rules::Dec residual = marked.sign() != 0 && !carries_bills ? marked.absolute()
        : is_withheld ? (moved.sign() != 0 ? rules::no_more_than(left.left(), to_carry) : to_carry)
                      : left_to_propose(offered, balance, moved, carried);
    if (!has_amount && marked.sign() == 0 && residual.sign() > 0 && gives_back(row, row[side]))
        return;
    const bool is_money_for_item = !has_amount && !raises && !is_withheld && marked.sign() == 0
        && !carries_bills && residual.sign() > 0;
    const rules::Dec most = raises ? residual.absolute() : residual;
    rules::Dec money = is_money_for_item ? not_paid_yet(row, row[side], most) : most;
    const rules::Dec bill = is_money_for_item && may_pay_bills(row) ? money_of_next_bill(row, item)
        : !marks.empty() && !carries_bills                          ? marks.front().absolute()
                                                                    : rules::Dec();
    if (bill.sign() > 0)  // a bank tells of one after the other
        money = rules::lesser(money, bill);
    propose_amount(row, side, most, money);
    auto& proposed = row.extra<ProposedAmounts>();
    proposed.party = row[side];
    proposed.is_withheld = is_withheld;
    proposed.is_no_money = is_no_money;
    proposed.may_be_bills = may_pay_bills(row);
}

// The second side follows the first as long as both are equal, but for what its item doesn't take: that is
// for other rows. It stays where the entry balances so: the bank's charge stands in another row. An amount
// that reaches no account would make the entry seem balanced.
void JournalCard::propose_credit(Row& row)
{
    const rules::Dec before = std::exchange(row.extra<DebitBefore>().amount, row[debit]);
    if (is_of_other_rows(row, credit_account))
        return row.clear(credit);
    auto& proposed = row.extra<ProposedAmounts>();
    const bool is_limited = !row.blank(open_item) && !proposed.in_debit && proposed.most.sign() > 0;
    const auto taken_of = [&](const rules::Dec& amount) {
        return is_limited ? rules::lesser(amount, proposed.most) : amount;
    };
    const bool is_typed = !row.blank(credit) && row[credit] != taken_of(before);
    if (!row.blank(credit) && !is_typed && imbalance_of(entry()).sign() != 0)
        row.set(credit, taken_of(row[debit]));
    if (row.blank(credit) && !row.blank(credit_account))
        row.set(credit, offered_beside(row[debit], imbalance_of(entry())));
    const std::string party = row[credit_account];
    if (!is_typed && !proposed.in_debit && database::is_party(party)) {  // her item may take less
        proposed.party = party;
        proposed.own = row[credit];
    }
}

void JournalCard::propose_debit(Row& row)
{
    if (row.blank(debit) && !row.blank(debit_account) && !is_of_other_rows(row, debit_account))
        row.set(debit, offered_beside(row[credit], -imbalance_of(entry())));
    row.extra<DebitBefore>().amount = row[debit];
}

// A row with one account is there for what the others lack.
void JournalCard::propose_rest(Row& row)
{
    const rules::Dec lacking = imbalance_of(entry());
    const bool in_debit = lacking.sign() < 0;
    if (!row.blank(debit) || !row.blank(credit)
        || !stands_alone(row, in_debit ? debit_account : credit_account))
        return;
    row.set(in_debit ? debit : credit, lacking.absolute());
    row.extra<DebitBefore>().amount = row[debit];
    row.extra<ProposedAmounts>() = {.in_debit = in_debit, .own = lacking.absolute()};
}

}
