// The VAT that payments free. Each entry that pays the open item of an invoice with deferred VAT adds a row
// to that invoice's card, and moves its part from the account of deferred VAT to the ordinary one.
//
// One invoice's rows are worked out together, in the order of their dates, each time that one of its payments
// changes: so they are what the same books give when typed afresh. Only what fell due in a settled period, or
// stands in a printed journal, stays as it is.
#pragma once

#include "database/postings/ledger.h"
#include "records/SYST.h"
#include "rules/awaited_vat.h"

#include <functional>
#include <map>
#include <optional>
#include <set>
#include <string>
#include <tuple>
#include <vector>

namespace database {

struct Freed {
    rules::Dec vat;
    rules::Dec moved;  // of a purchase only the part that can be deducted
};

class DueVat {
public:
    // The entry in hand isn't stored yet: `before` is how it was, `after` how it will be.
    DueVat(Books& books, MoneyOfPayees& payees, DeferredVat document, const StoredEntry* before,
        const StoredEntry* after);

    // Works out what each payment frees. Answers it for the entry in hand, and changes all others.
    Freed follow();

    MoreWithheld more_withheld;  // by a fee in hand
    std::int32_t entry_of_fee = 0;
    const OpenItem* item_in_hand = nullptr;  // not stored yet
    StoredEntry* invoice_in_hand = nullptr;  // gets the rows of what falls due with it

private:
    struct Payer {
        StoredEntry entry;
        std::optional<rules::Dec> paid;  // of the invoice's item; none when the entry only names the document
        rules::Dec of_bills;             // which had closed that item before
        bool in_hand = false;
        rules::Dec bill_costs {};  // that it has charged, or below 0 paid
    };

    void find_payers();
    void leave_out_withholding();
    void tell_costs_of_bills();
    bool may_have_idle_payers(const std::map<std::int32_t, rules::Dec>& paid) const;
    void add_idle_payers(std::set<std::int32_t>& naming);
    void add_payer(std::int32_t number, std::optional<rules::Dec> paid);
    bool names_item_alone(RecordView<DBRN::Stored> row) const;
    bool is_fixed(const Payer& payer) const;
    void check_settled_money() const;
    bool follows_entry(const Record<DBRD::Stored>& row) const;
    rules::Dec stored_vat(std::int32_t entry) const;
    rules::Dec vat_of(const StoredEntry& entry) const;
    rules::Dec deductible_vat_of(const StoredEntry& entry) const;
    Freed free_by(const Payer& payer);
    Freed free_untold(const rules::Dec& vat);
    Freed free(const std::function<void()>& change);
    void begin_with_untold();
    std::optional<rules::Dec> deferred_by_invoice() const;
    void name_in_head(RecordRef<DBPN::Stored> head, const rules::Dec& vat) const;
    bool is_closed(DayNumber date) const;
    bool came_before_invoice(const Payer& payer) const;
    std::optional<StoredEntry> invoice_that_frees() const;
    Freed begin_with_closed(const StoredEntry& invoice);
    std::optional<Record<DBRD::Stored>> free_with(const StoredEntry& invoice, const Freed& freed);
    void store(std::vector<Record<DBRD::Stored>> rows);
    std::vector<std::tuple<std::int32_t, DayNumber, rules::Dec>> settled_rows() const;

    Books& books;
    MoneyOfPayees& payees;
    DeferredVat document;
    const StoredEntry* before;
    const StoredEntry* after;
    KnownEntries entries;                             // before any is changed
    std::map<std::int32_t, rules::Dec> vat_by_entry;  // which the document's stored rows have
    const Filed<TBXF::Stored> fixed;
    const Filed<SYST::Stored> status;
    const bool is_purchase;
    rules::AwaitedVat awaited;
    rules::AwaitedVat deductible;  // the part of it that moves in the ledger
    std::vector<Payer> payers;
    std::optional<OpenItem> open_item;
    std::string item_with_bills;  // the document's, once they were carried over
    rules::Dec untold;  // money on the item that no entry tells: typed there, or of a printed journal
    Freed freed_by_untold;
    rules::Dec untold_so_far;                // of that VAT
    bool has_deductible_part_alone = false;  // the document, since its invoice went with its year
    bool carries_earlier = false;            // the invoice, what money before it or of closed periods frees
};

// By an entry, of each invoice whose VAT waits.
std::map<std::int32_t, rules::Dec> documents_paid_by(Books& books, const StoredEntry* entry);
// The money of bills, by the deferred VAT of the invoices that its rows name; 0 is that of rows which name
// none.
std::map<std::int32_t, rules::Dec> money_of_bills(Books& books, const StoredEntry* entry);
std::map<std::int32_t, rules::Dec> bills_paid_by(Books& books, const StoredEntry* entry);
bool collects_bills(RecordView<DBRN::Stored> row, RecordView<TBXF::Stored> fixed);

// ---- due_vat_rows.cpp: the rows of an entry that move VAT which falls due

bool moves_due_vat(RecordView<DBRN::Stored> row, RecordView<TBXF::Stored> fixed);
rules::Dec moved_by(const StoredEntry& entry, std::int32_t document, RecordView<TBXF::Stored> fixed);

struct VatAccounts {
    std::string debit;
    std::string credit;
};

// What has moved this document's VAT once goes on between the same accounts.
std::optional<VatAccounts> accounts_so_far(
    const StoredEntry* entry, std::int32_t document, RecordView<TBXF::Stored> fixed);
void move_due_vat(Books& books, const StoredEntry* before, StoredEntry& entry,
    RecordView<DBFD::Stored> document, const rules::Dec& moved, RecordView<TBXF::Stored> fixed,
    const StoredEntry* in_hand);

}
