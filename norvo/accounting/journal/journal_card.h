// The card of a journal entry, in its five types. Its table shows the rows as a person states them: the card
// is read into a JournalEntry, and written from one.
#pragma once

#include "common/errors.h"
#include "common/ledger.h"
#include "common/lists.h"
#include "database/records.h"
#include "database/transaction.h"
#include "norvo/accounting/centres/allocation.h"
#include "norvo/accounting/journal_entry.h"
#include "norvo/accounting/reasons.h"
#include "norvo/cards/card.h"
#include "norvo/cards/rows.h"
#include "records/DBEF.h"

#include <set>

namespace norvo {

class FeesOfParty;
struct PartOfBill;

namespace journal {
using DBPN::CEET::TOXM, DBPN::CEET::TOXT;
using DBPN::CORT::TOCO;
using DBPN::DUEH::PAIM, DBPN::DUEH::PASB;
using DBPN::DUES::SCDT, DBPN::DUES::SCIM;
using DBPN::GENH::MSLA, DBPN::GENH::MSLD;
using DBPN::GENR::RNCR, DBPN::GENR::RNDD, DBPN::GENR::RNDV;
using DBPN::GENT::SBIL, DBPN::GENT::TOAV, DBPN::GENT::TODA;
using DBPN::ITEM::ITRF, DBPN::ITEM::ITSA;
using DBPN::IVAH::CHKT, DBPN::IVAH::MOAP, DBPN::IVAH::MOCF;
using DBPN::IVAT::TOFT;

// Of a VAT line, whichever side it is stored on
inline constexpr auto line_account = DBRN::debit_account;
inline constexpr auto amount_taken = DBRN::debit;

// A line's record, as the table of an invoice shows it.
Record<DBRN::Stored> as_on_card(const VatRow& line);

std::int32_t lock_of(database::EntryHead head);  // why a stored entry can't be changed, or 0
// The confirmed sales document that the entry has in the books; 0: none.
std::int32_t document_of(const JournalEntry& entry);

inline constexpr Code item_rows = id("ITEM");
inline constexpr Code allocation_button = id("xbu2");
inline constexpr Code print_button = id("xbu3");
inline constexpr Code proposal_button = id("xbu4");
}

class JournalCard final : public CardLogic {
public:
    std::string current_party() const;  // of the head, or of the current row
    bool current_row_collects_bills() const;
    // Whom the money is for or from, when that side of the rows is theirs: F for suppliers, C for customers.
    std::string awaited_party(Code column) const;
    std::int32_t stored_number() const { return card->is_new() ? 0 : card->number(); }
    std::int32_t check_reason(std::string_view code) const;
    std::int32_t check_collection_reason(std::string_view code) const;

private:
    using Account = TypedField<DBRN::Stored, std::string>;

    void rules(Rules& r) override;
    void row_rules(RowRules& r) override;
    int stored_type() override;
    void new_card(bool copy) override;
    void filled_from_template() override;
    void to_form(bool copy) override;
    void to_card() override;
    std::int32_t check() override;
    void refused_by_database(std::int32_t refusal) override;
    std::int32_t checked() override;
    Result still_right() override;
    Result writing() override;
    void locked() override;
    void after_save(bool was_new) override;
    std::int32_t may_delete(std::int32_t record) override;
    void before_delete(std::int32_t record) override;
    void after_delete() override;
    Heading heading() override;
    std::string about(const Row& row) override;
    void idle() override;
    void command(Code object, int button) override;
    bool key(const platform::Event& event) override;

    // ---- journal_card.cpp: what all types share

    bool is_general() const { return type() == DBPN::general; }
    bool is_invoice() const { return type() == DBPN::invoice || type() == DBPN::intra_eu; }
    bool has_rows() const { return type() != DBPN::apportioned_takings; }
    Reason reason() const;
    RecordView<DBPN::Stored> stored_head() const;
    void on_change(Rules& r, FieldId field, std::int32_t (JournalCard::*rule)());
    std::int32_t check_date();
    void pnalignmodd();  // the document is never later than its entry
    std::int32_t date_changed();
    std::int32_t deferred_document_changed();
    bool names_own_document() const;        // in its head: not the one whose item a row pays
    void enable_mofd_stuff(bool collects);  // what only a payment of waiting VAT has
    void allow_fields();
    void update_desc_saldo_pn(Row& row);  // its accounts' names and balances

    // ---- reason.cpp

    std::int32_t accept_reason();
    void reason_changed();
    // Where the cell is blank.
    void prop_one_conto(const Account& column, int row, const std::string& account);
    void withdraw_proposals_of(std::string_view code);
    void pnprop_desc_agg(const std::string& text);  // of the first row, while it is blank

    // ---- stated_entry.cpp: between the card and its forms

    Record<DBPN::Stored> head() const;  // these two: as they stand in the forms
    JournalEntry entry() const;
    DayNumber proposed_date() const;
    GeneralRow general_row_of(const Row& row) const;
    static VatRow line_of(const Row& row);
    static std::optional<VatTerms>& posted_with(const Row& row);  // none once it is typed again
    void show_rows_of(const JournalEntry& read);
    void mark_assets_and_payees(JournalEntry& stated) const;

    // ---- saving.cpp

    // Says where the answer belongs, unless the save goes on.
    std::int32_t ask_before_save(std::int32_t warning, FieldId field = Code(), int row = 0);
    std::int32_t question_about_document_date() const;
    std::int32_t ask_about_general_entry();
    std::int32_t ask_about_vat_entry();
    bool leaves_collected_bills_short() const;
    bool leaves_document_behind() const;
    void carry_into_assets_and_fees(bool was_new);

    // ---- payments.cpp

    struct ItemPayment {
        int row = 0;
        std::int32_t warning = 0;
        std::vector<std::int32_t> bills;  // whose money it is: they have moved the item already
        bool is_doubtful = false;
        bool operator==(const ItemPayment&) const = default;
    };
    struct MoneyOfBill {  // of a row, once the person has said it
        std::int32_t bill = 0;
        bool is_other = false;
    };
    std::vector<ItemPayment> item_payments() const;
    rules::Dec bills_to_carry(RecordView<DBPA::Stored> item) const;
    std::vector<ItemPayment> credit_beyond_item() const;  // by a credit note
    std::vector<ItemPayment> payments_beyond_payees_part() const;
    std::vector<ItemPayment> payments_to_agree_to() const;  // also those of bills that were paid already
    const ItemPayment* payment_by(const Row& row) const;
    rules::Dec moved_by_other_rows(
        const Row& row, const std::string& party, RecordView<DBPA::Stored> item) const;
    void ask_for_bills();
    std::vector<ItemPayment> agreed_payments;  // that the person has been asked about

    // ---- general_rows.cpp: accounts and amounts

    void general_rules(RowRules& r);
    void gen_contiprop(const Reason& chosen);  // the reason's accounts
    void account_changed(Row& row, const Account& side);
    std::int32_t reference_changed(Row& row);
    void propose_amounts();  // of the items that rows without amounts name
    static void withdraw_proposed_amounts(Row& row);
    // The amount that the item still waits for.
    void fill_daav_from_pap(Row& row, const Account& side, RecordView<DBPA::Stored> item);
    // Alone in its entry the row has `money`; beside others up to `most`.
    void propose_amount(Row& row, const Account& side, const rules::Dec& most, const rules::Dec& money);
    rules::Dec not_paid_yet(const Row& row, const std::string& party, const rules::Dec& most) const;
    bool sets_off() const;  // what parties owe each other, without money
    void propose_credit(Row& row);
    void propose_debit(Row& row);
    void propose_rest(Row& row);

    // ---- row_items.cpp: which item a row names

    bool names_item(const Row& row) const;
    void choose_item(Row& row, const std::string& account);
    void follow_amount(Row& row);  // that was typed
    void replace_item(Row& row);   // once its amount is more than that has left
    void propose_items();          // for rows that were typed while the reason moved none
    void name_open_items();        // in a copy, whose own ones are settled
    void name_document_of_head();
    std::string proposed_item(const Row& row, const std::string& account) const;
    // The reference of his only item, for the row unless it is for the head.
    std::string try_to_fill_andoc(const std::string& party, const Row* row = nullptr) const;
    std::string item_of_note(const std::string& party) const;
    std::string item_of_money(const Row& row, const std::string& party) const;
    std::string item_of_head(const std::string& party) const;
    std::string item_paid_whole(
        const Row& row, const std::string& party, const rules::Dec& amount, const FeesOfParty& fees) const;
    std::string item_to_open_again(
        const Row& row, const std::string& party, const rules::Dec& amount, bool is_on_account) const;
    std::string item_of_returned_bill(const Row& row, const std::string& party) const;
    std::string item_that_waits(
        const Row& row, const std::string& party, const rules::Dec& taken, const FeesOfParty& fees) const;
    // What bills have raised the item by, or lowered it, when they were marked, and no entry has their money.
    struct MarkOfBill {
        std::int32_t bill;
        rules::Dec raised;
    };
    static std::vector<MarkOfBill> marks_of_bills(RecordView<DBPA::Stored> item, bool raises);
    static rules::Dec marked_by_bills(RecordView<DBPA::Stored> item, bool raises);
    rules::Dec returned_unmarked(RecordView<DBPA::Stored> item) const;
    rules::Dec taken_by(const Row& row, const std::string& party) const;
    // What a customer has too much, or a supplier had; a bill that comes back is another matter.
    bool gives_back(const Row& row, const std::string& party) const;

    // ---- row_questions.cpp

    std::int32_t check_head(const Row& row) const;
    std::int32_t question_about_bills(const Row& row) const;
    std::int32_t question_about_payment(const Row& row) const;
    bool moves_vat_twice(const Row& row) const;
    bool leaves_items_open(const Row& row) const;
    bool is_paid_with_money(const Row& row, const std::string& party) const;
    bool moves_money_backwards(const Row& row) const;
    bool gives_back_unpaid(const Row& row) const;

    // ---- withheld_rows.cpp: what an item leaves to a row

    static Record<DBPA::Stored> without_entry(RecordView<DBPA::Stored> item, std::int32_t entry);
    rules::Dec left_of_item(const Row& row, RecordView<DBPA::Stored> item) const;
    struct PayeesPart;
    PayeesPart payees_part(const Row& row, RecordView<DBPA::Stored> item, const FeesOfParty& fees) const;
    bool leaves_to_party(const Row& row, RecordView<DBPA::Stored> item, const rules::Dec& amount,
        const FeesOfParty& fees) const;
    bool owes_withholding_alone(const Row& row, RecordView<DBPA::Stored> item, const FeesOfParty& fees) const;
    std::string withholding_account(const Row& row) const;
    std::string item_with_withholding(const Row& row) const;
    void follow_withholding(Row& row);
    void share_withholdings();

    // ---- bill_rows.cpp: the money of a whole bill, or its return

    static bool is_still_back(RecordView<DBEF::Stored> bill, const PartOfBill& part);
    std::string account_with(const std::string& party, const std::vector<PartOfBill>& parts) const;
    void share_bill(Row& first, std::vector<PartOfBill> parts, const rules::Dec& costs);
    void share_returned_bill(Row& row, const std::string& party, const rules::Dec& charged);
    DayNumber first_due(const Row& row, const std::string& party, const rules::Dec& money) const;
    void share_collected_bill(Row& row, const std::string& party, const rules::Dec& money);
    rules::Dec money_of_next_bill(const Row& row, RecordView<DBPA::Stored> item) const;
    std::vector<rules::Dec> marks_to_enter(const Row& row, RecordView<DBPA::Stored> item, bool raises) const;
    bool takes_money_of_bills(const Row& row) const;
    void propose_money_of_bills(Row& row);
    void withdraw_money_of_bills();
    void propose_money_of_bills();  // for another day, or accounts that the reason has named
    void share_money_of_bank(Row& row);
    void share_bills();

    // ---- vat_lines.cpp

    struct ConvertedAt {  // of a line whose amount was typed in a currency
        rules::Dec rate;
        rules::Dec as_posted;  // in the entry's own currency, until the amount is typed again
    };
    void line_rules(RowRules& r);
    void iva_contiprop(const Reason& chosen);  // the reason's accounts and party
    std::int32_t check_undeductible(const Row& row) const;
    void calcimpiva(Row& row);  // the line's VAT, from its code
    std::string question_about_vat(const Row& row) const;
    void vat_code_changed(Row& row);
    void change_upd(Row& row);  // an amount in another currency was typed
    void convert(Row& row, const rules::Dec& rate);
    void follow_currency();
    void take_rates_of_today(Row& row);
    std::int32_t check_control_total();

    // ---- vat_head.cpp

    void vat_head_rules(Rules& r);
    std::int32_t check_register_is_open();
    void propose_protocol();
    void fill_corven_form();       // what a new card of takings begins with
    std::int32_t check_partita();  // customer or supplier, as the reason wants
    void propose_account(const std::string& account);
    std::int32_t accept_party();
    void party_changed();
    void withdraw_party();
    std::int32_t head_reference_changed();
    void cond_pag_has_chngd();                         // the payment terms
    bool is_paid_at_once(const Reason& reason) const;  // by its terms
    void enable_mocn();                                // the reason of money that comes at once
    bool is_same_number(RecordView<DBPA::Stored> item) const;
    bool is_registered_already() const;
    std::string question_about_same_purchase() const;
    bool reverses_ordinary_rates() const;
    std::int32_t question_about_reversal(const Row& row) const;
    bool reverses_against_reason() const;
    bool is_credited_with_minus() const;
    bool credits_vat_otherwise() const;  // than the invoice whose item it moves
    std::int32_t check_type_of_purchase() const;
    std::int32_t check_number();
    bool lowers_no_item() const;                   // though its reason lowers one, and some are open
    std::int32_t payments_exceed_invoice() const;  // 0, or the question about it
    std::int32_t check_invoice();
    std::int32_t ask_about_invoice();
    std::int32_t ask_about_money_of_invoice();  // that has come before a correction

    // ---- entry_twice.cpp

    struct SameMoney {  // by another desk, or on another day
        std::vector<std::int32_t> entries;
        std::string words;
    };
    SameMoney same_takings() const;
    SameMoney same_money() const;
    std::int32_t ask_about_same_money() const;

    // ---- instalments.cpp

    void instalment_rules();
    std::vector<rules::Instalment> instalments() const;
    void enable_scadbutt(bool editable);  // whether instalments can be typed
    void show_instalments(const std::vector<rules::Instalment>& list, const JournalEntry& stated);
    void pn_fill_scadenze(const JournalEntry& read);  // as the entry has them
    void agree_to_instalments();                      // that the card shows
    // As its terms give them, but for the days and shares that were agreed.
    void scadenze2form(const JournalEntry& stated);
    JournalEntry totals() const;
    void follow_totals();
    void scadw_calc_sbil();  // their total, and what they lack of it

    // ---- items.cpp: open items and deferred VAT

    std::string party_of(const Row& row) const;
    std::string own_reference() const;  // of the item that the entry opens
    void list_open_items(const std::string& party);
    void take_clicked_item();  // of that list, as F4 takes one
    std::int32_t invoice_of_bills_in(const Row& row) const;
    // These two try what the posting would do, and the save does so again: who types waits for nobody. The
    // second one is about the document whose VAT the rows pay.
    void propose_vat_of_bills(WhileOthersWrite then = WhileOthersWrite::give_up);
    void fill_mogistuff(WhileOthersWrite then = WhileOthersWrite::give_up);
    void recall_vat_of_bills();
    Result typed_payment(database::StoredEntry& payment) const;
    std::vector<std::int32_t> paid_documents() const;
    void apri_pa_from_pnt() const;  // the card of the item that the entry opens
    void apri_pa_from_pnr() const;  // of the one that the row settles

    // ---- allocations.cpp: cost and revenue centres. A side is DBRB::first_account or DBRB::second_account.

    enum class Proposal { for_all_rows, for_changed_rows };
    void allocation_rules(RowRules& r);
    bool allocates() const;
    std::vector<int> sides() const;
    DayNumber accrual_date() const;
    Booking booking_of(const Row& row, int side) const;
    void show_allocation_state(Row& row) const;
    void propose_allocation(Row& row, int side, const Booking& booking);
    void follow_allocations(Row& row);
    void follow_allocations();
    void follow_accrual_date(Row& row);
    void switch_colonna_CR();  // shows the column of allocations
    void start_allocations(std::int32_t movement);
    void load_allocations(const JournalEntry& read);
    void proponi_ripartizioni_fesqu(Proposal extent);  // by the accounts' own cards
    std::int32_t check_congruenza_pn_cr();             // each amount is wholly allocated
    std::int32_t check_allocations_were_seen() const;
    Result write_allocations() const;
    int side_to_allocate() const;
    void switch_pulsante_cr();  // the buttons of allocations
    void edit_allocation();

    DayNumber defdate = 0;                       // of the entry last saved here
    std::optional<DayNumber> own_document_date;  // typed or stored; without one it follows the entry's
    Result converted;                            // whether the forms could be made into stored rows
    bool is_editable = false;

    std::int32_t numintLastMC = 0;  // the stored entry's movement of the centres
    std::int32_t numintMC2del = 0;
    bool aperta_la_finestra_centri_di_costo = false;
    int last_side = 0;                     // where the caret was before a button took it
    JournalEntry as_read;                  // empty for a new one
    std::set<std::string> typed_accounts;  // since it was read, and be it the same ones again
    JournalEntry deleted;
    std::optional<Transaction> deletion;
    Result mirror_updated;
    Record<DBPA::Stored> item_before;  // that the entry had opened
    std::string bills_left;            // which don't follow its instalments
    std::string paid_before;           // how its party's money is set off, until that is told

    std::int32_t document_of_items = 0;                             // whose deferred VAT the rows pay
    std::optional<rules::Dec> vat_proposed;                         // for the document that the head names
    mutable std::map<std::string, std::int32_t> invoices_of_bills;  // by reference
    std::map<std::string, rules::Dec> paid_on_account;              // by the parties whose items were listed

    std::string reason_of_rows;    // that has proposed accounts and words
    std::string party_of_reason;   // that it has proposed
    std::string currency_of_rows;  // at whose rate their amounts are
    std::string account_of_party;  // that his card has proposed for a new entry
    std::string party_of_terms;    // whose usual ones they are, unless somebody has chosen others

    // The register and the VAT year that the protocol was proposed for
    std::pair<std::string, VatYear> protocol_of;
    std::pair<rules::Dec, rules::Dec> instalments_of;  // the figures that they follow
    bool instalments_typed = false;                    // since they last followed them
    struct {
        DayNumber document_date = 0;
        std::vector<rules::Instalment> instalments;
        rules::LireEuro vat;  // in them
    } agreement;              // as they were read or typed; none while only the terms say them
};

}
