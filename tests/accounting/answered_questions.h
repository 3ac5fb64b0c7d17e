// After an entry is saved, the program asks whether it makes fees, pays them or makes assets. These answer as
// a person does who takes what is proposed.
#pragma once

#include "norvo/accounting/assets/entry_assets.h"
#include "norvo/accounting/fees/entry_fees.h"

#include <gtest/gtest.h>

namespace norvo {

// Whether it makes a fee. One whose row names an item pays some.
inline bool is_of_payee(const JournalEntry& entry)
{
    return forn_is_perc(entry.party)
        || (!entry.rows.empty() && entry.rows[0].open_item.empty()
            && forn_is_perc(entry.rows[0].credit_account));
}

// Answers whether it has paid any.
inline bool pay_fees(const JournalEntry& entry)
{
    FeePayment payment;
    EXPECT_TRUE(fees_paid_by(entry, payment).ok());
    bool has_paid = false;
    for (const OpenFee& open : payment.fees)
        if (open.begun.sign() > 0)
            has_paid |= mark_part_paid(open, open.paid_on).ok();
        else if (open.covered)
            has_paid
                |= mark_fee_paid(open, open.paid_on != 0 ? open.paid_on : payment.date, entry.number()).ok();
    share_by_days(payment);
    return has_paid;
}

inline void make_fees(const JournalEntry& entry)
{
    const FeeProposal proposal = move_data_in_genpe(entry);
    EXPECT_TRUE(pn2pe_write(fees_by_instalment(proposal.fee, proposal.terms)).ok());
    for (const std::int32_t number : earlier_payments_of(entry)) {
        JournalEntry payment;
        EXPECT_TRUE(read_entry(number, payment).ok());
        pay_fees(payment);
    }
}

inline JournalEntry with_fee(JournalEntry entry)
{
    EXPECT_TRUE(write_entry(entry).ok());
    make_fees(entry);
    return entry;
}

inline void make_or_pay_fees(JournalEntry& entry)
{
    if (is_of_payee(entry)) {
        make_fees(entry);
        if (entry.head[DBPN::collection] != 0) {  // it is paid without the withholding
            EXPECT_TRUE(change_entry(entry.number(), [](JournalEntry&) {}).ok());
        }
    } else if (entry.head[DBPN::type] == DBPN::general) {
        pay_fees(entry);
    }
}

inline void make_assets(const JournalEntry& entry)
{
    AssetProposal proposal;
    EXPECT_TRUE(propose_assets(entry, AssetWork::cards, proposal).ok());
    for (AssetLine& line : proposal.lines)
        line.category = "AM";
    if (!proposal.lines.empty())
        pn2ce_write(entry, AssetWork::cards, proposal.lines);
}

}
