// What the rows of a general entry remember beside what is stored, and what their accounts say.
#pragma once

#include "norvo/accounting/fees/entry_fees.h"
#include "norvo/accounting/journal/journal_card.h"
#include "records/DBFD.h"
#include "rules/awaited_vat.h"

namespace norvo {

// What the debit was when it was typed, proposed or read last.
struct DebitBefore {
    rules::Dec amount;
};

// What was proposed for a row: by an item of this party; without a party, what the entry lacked.
struct ProposedAmounts {
    std::string party;
    bool in_debit = false;
    rules::Dec own;             // on that side
    rules::Dec other;           // that came with it; 0: it was typed, or has no account
    rules::Dec most;            // that the item takes
    bool is_withheld = false;   // for the tax office: it gets another amount than the payee
    bool is_no_money = false;   // the payee has had hers: no bank pays what is left
    bool may_be_bills = false;  // a bank pays them one by one
};

// Whose item a row names, and which one the program has chosen: another one is a person's choice.
struct ChosenItem {
    std::string party;
    std::string reference;
    std::string credited;     // by the stored row
    bool is_of_head = false;  // whose document a person has named
    bool is_agreed = false;   // what a stored row names, or that it names none
};

std::string reference_of(RecordView<DBPA::Stored> item);
std::string reference_of(RecordView<DBFD::Stored> document);
rules::Dec raised_by(const GeneralRow& row, const std::string& party);
bool has_two_parties(const Row& row);
bool is_money(const std::string& account);  // an asset that is nobody's, such as a bank
// Its amount stands in other rows. One beside it would count in the totals and reach no account.
bool is_of_other_rows(const Row& row, const TypedField<DBRN::Stored, std::string>& account);
// Only this side has an account, and so an amount.
bool stands_alone(const Row& row, const TypedField<DBRN::Stored, std::string>& account);

// What an item leaves to a row, and how much of that is for the tax office.
struct JournalCard::PayeesPart {
    Withheld withheld;
    rules::Dec balance;  // without the entry
    rules::Dec moved;    // by the other rows
    rules::Dec waits;    // of what is withheld, for the tax office: without the entry
    rules::Dec carried;  // to where it waits, by the other rows
    rules::Dec for_row;  // of what is withheld, by its account

    rules::Dec left() const { return balance + moved; }
    rules::Dec to_carry() const
    {
        return withheld.left.sign() > 0 && left().sign() > 0 ? waits - carried : rules::Dec();
    }
    bool is_for_tax_office() const { return to_carry().sign() > 0 && left() == to_carry(); }
    // Nothing where only what goes to another account still waits.
    rules::Dec to_carry_by_row() const
    {
        return to_carry() == withheld.left - for_row ? rules::Dec()
                                                     : rules::no_more_than(for_row, to_carry());
    }
};

}
