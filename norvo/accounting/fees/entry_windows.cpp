/*
 * After a journal entry is saved, this code asks whether it becomes a fee or pays open ones, and
 * runs the window that does so. manage_pn2percipienti sorts out the entries that need no question,
 * then passes on to register_fee or pay_fees. Both windows write inside one transaction that
 * begins with follow_entry; when that answers rows_changed, the window loads again and stays open,
 * so the user decides on the new figures. When nothing was written, the entry gets its flags
 * through set_percipienti_pnflags.
 */
#include "norvo/accounting/fees/entry_windows.h"

#include "common/errors-accounting.h"
#include "common/errors.h"
#include "common/fees.h"
#include "common/ledger.h"
#include "common/lists.h"
#include "database/entry_facts.h"
#include "database/records.h"
#include "database/transaction.h"
#include "norvo/accounting/account_rows.h"
#include "norvo/accounting/accounts.h"
#include "norvo/accounting/entry_marks.h"
#include "norvo/accounting/fees/entry_fees.h"
#include "norvo/accounting/reasons.h"
#include "norvo/cards/rows_dialog.h"
#include "norvo/prints/job.h"
#include "norvo/session/alerts.h"
#include "norvo/session/connection.h"
#include "norvo/session/session.h"
#include "panels/GEPE.h"
#include "panels/GEPM.h"

#include <map>

namespace norvo {

namespace {

// Without its entry the window closes as by Annulla: who has opened it tells why.
bool is_gone(const Result& entry, WMRecord* window)
{
    // Other failures are left to the caller, which tells them itself.
    if (entry != database::code::key_not_found)
        return false;
    set_close_request(window, -1);
    return true;
}

// Its fields have the ids of the stored fee's.
class FeeWindow final : public FormDialog {
public:
    explicit FeeWindow(FeeProposal proposal)
        : proposal(std::move(proposal))
    {
    }

private:
    void load() override;
    std::int32_t check(Code field) override;
    bool store() override;

    static constexpr auto terms = GEPM::FM01::PMPA;
    // The image lies over the fee's own bytes: copying into it changes the fee that was passed,
    // and it must not outlive that fee.
    Kt2Image image_of(Fee& fee) const { return {getnamedarchinfo(DBPM::code)->layout, fee.bytes()}; }
    std::vector<Fee> stated_fees() const;
    void follow_changes();
    Result write();

    FeeProposal proposal;
};

void FeeWindow::load()
{
    // store() runs this again after rows_changed, so what was typed gives way to the proposal. The
    // values and the terms must be set before follow_changes, which reads both through
    // stated_fees.
    CopyKt2Image(image_of(proposal.fee), values);
    set(terms, proposal.terms);
    show_fee(*this);
    follow_changes();
}

std::vector<Fee> FeeWindow::stated_fees() const
{
    // Starting from the proposed fee keeps what it holds in fields that the window doesn't show.
    // The proposal itself stays as it was, because only the copy is overwritten.
    Fee whole = proposal.fee;
    CopyKt2Image(values, image_of(whole));
    return fees_by_instalment(whole, (*this)[terms]);
}

void FeeWindow::follow_changes()
{
    // A field is opened or closed by its contribution's switch, and this runs after each change,
    // since a new reason can turn has_inps on or off without the user touching it.
    const auto allow = [this](const std::vector<FieldId>& fields, bool editable) {
        for (const FieldId field : fields)
            ignore(
                FMSetOpt(*form, field, forms::field_flag::not_editable, !editable), "they are in the form");
    };
    allow(inps_fields(), (*this)[DBPM::has_inps]);
    allow(inail_fields(), (*this)[DBPM::has_inail]);
    set(DBPM::instalments, stated_fees().size());
    // The count comes from the split that write() will store: if the terms give three fees, the
    // window shows 3.
    show(0);
}

std::int32_t FeeWindow::check(Code field)
{
    // Figures first: the reactions may change the switches and amounts that follow_changes then
    // reads. A field without a reaction still gets new totals.
    fee_field_changed(*this, field);
    follow_changes();
    return 0;
}

Result FeeWindow::write()
{
    Transaction transaction;  // nobody corrects the entry until its fee is there
    // The entry is followed before the fee is written; if that fails, the function leaves without
    // a commit and store() decides by the result what to do.
    if (const Result followed = follow_entry(proposal); !followed.ok())
        return followed;
    const Result written = pn2pe_write(stated_fees());
    return written.ok() ? transaction.commit() : written;
}

bool FeeWindow::store()
{
    // A missing payee is refused outright, while the two questions below can be answered with a
    // yes and the fee saved as it is.
    if (blank(DBPM::payee)) {
        WM_Focus(window, record, id("FM01"), FMFieldNumber(*form, DBPM::payee.id));
        FMRefuse(*form, refusal::code_missing);
        return false;
    }
    if (!parts_make_fee(*this) && !agreed(form_error_text(warning::parts_against_fee), "Salva &così"))
        return false;
    // Whoever doesn't agree is taken to the reason, the field that would bring the rate.
    if (lacks_reason(*this) && !agreed(form_error_text(warning::fee_without_reason), "Salva &così")) {
        WM_Focus(window, record, id("FM01"), FMFieldNumber(*form, DBPM::reason.id));
        return false;
    }
    const Result written = write_to_server([this] { return write(); });
    // The user has agreed to figures that no longer hold. They are shown anew and nothing is saved
    // until he saves again.
    if (written == database::code::rows_changed) {
        load();
        say_outcome(MGetString(text_id::PMcc));
        return false;
    }
    // is_gone comes first, because it asks the window to close and keeps tell_failure from
    // reporting the same thing. Any other failure is told and leaves the window open.
    return !is_gone(written, record) && tell_failure(written, MGetString(text_id::GEPM)).ok();
}

class PaymentWindow final : public RowsDialog {
public:
    explicit PaymentWindow(FeePayment payment)
        : payment(std::move(payment))
    {
    }

    // How many fees were marked without a failure; pay_fees reads it once the window has closed.
    int marked = 0;

private:
    void row_rules(RowRules& r) override;
    void load() override;
    bool store() override;
    Result write(std::map<std::int32_t, Result>& fees);  // by their numbers, as each was marked

    FeePayment payment;
};

namespace column = GEPE::FM02;

void PaymentWindow::row_rules(RowRules& r)
{
    // Only a ticked row needs its date. An unticked one may be left without.
    r.saving(column::paid_on,
        [](Row& row) { return row[column::paid] && row.blank(column::paid_on) ? refusal::value_needed : 0; });
}

void PaymentWindow::load()
{
    set(GEPE::FM01::PMCO, payment.total);
    for (const OpenFee& open : payment.fees) {
        // A fee that is partly paid appears with the first of its parts, so the amount shown is
        // that part's and not the whole fee's. It starts ticked, as does a fee that the payment
        // covers.
        const bool is_begun = open.begun.sign() > 0;
        const Fee fee = is_begun ? parts_of_begun(open)[0] : open.fee;
        Row& row = rows().add();
        row.set(column::number, fee[DBPM::number]);
        row.set(column::payee, fee[DBPM::payee]);
        row.set(column::name, payee_name(fee[DBPM::payee]));
        row.set(column::document, fee[DBPM::document]);
        row.set(column::document_date, fee[DBPM::document_date]);
        row.set(column::net_fee, rules::due_on_account(fee));
        row.set(column::paid, open.covered || is_begun);
        // A date already known for the fee goes before the payment's own.
        row.set(column::paid_on, open.paid_on != 0 ? open.paid_on : payment.date);
    }
    // Rows are numbered from 1.
    rows().go_to(rows()[1]);
    rows().lock(refusal::field_protected);
}

Result PaymentWindow::write(std::map<std::int32_t, Result>& fees)
{
    Transaction transaction;
    if (const Result followed = follow_entry(payment); !followed.ok())
        return followed;
    // Rows are matched to the open fees by number, not by place. Each answer is kept instead of
    // ending the loop, so one fee that can't be marked doesn't hold up the others: with 12 and 15
    // ticked and 12 failing, 15 is still marked and committed.
    for (const OpenFee& open : payment.fees)
        for (const Row& row : rows())
            if (row[column::paid] && row[column::number] == open.fee[DBPM::number])
                fees[row[column::number]] = open.begun.sign() > 0
                    ? mark_part_paid(open, row[column::paid_on])
                    : mark_fee_paid(open, row[column::paid_on], payment.entry);
    return transaction.commit();
}

bool PaymentWindow::store()
{
    // Filled inside the call and read after it, when the answers can be told outside the
    // transaction.
    std::map<std::int32_t, Result> fees;
    const Result written = write_to_server([&] { return write(fees); });
    if (written == database::code::rows_changed) {
        // load() adds rows to those that are there, so without this each fee would be listed
        // twice.
        rows().clear();
        load();
        rows().settle();
        say_outcome(MGetString(text_id::PMpc));
        return false;
    }
    if (is_gone(written, record) || !tell_failure(written, MGetString(text_id::GEPM)).ok())
        return false;
    // A fee that failed is told by its number and isn't counted. The window closes all the same,
    // since the others are already committed.
    for (const auto& [number, answer] : fees)
        marked += tell_failure(answer, MGetString(text_id::PMnp, {std::to_string(number)})).ok();
    // Reached only after the commit, so a refused or repeated attempt doesn't get this far.
    share_by_days(payment);
    return true;
}

}

// These two answer whether anything was written.

static bool pay_fees(const JournalEntry& entry)
{
    FeePayment payment;
    // A failed search ends here with its message, and the caller treats it as nothing written.
    if (!tell_failure(fees_paid_by(entry, payment), {}).ok())
        return false;
    if (payment.fees.empty()) {
        say_outcome(MGetString(text_id::NOP2));
        return false;
    }
    PaymentWindow window(std::move(payment));
    // Closing the window with no fee marked counts as nothing written, so the entry still gets its
    // flags.
    return window.run(GEPE::window, MGetString(text_id::GEPE)) && window.marked > 0;
}

// The window of one may have paid what the next one covers, too.
static void ask_about_earlier_payments(const JournalEntry& fees)
{
    // The list is read once, and asked for again before each number, so a payment that no longer
    // applies is passed over. An entry that can't be read is skipped, too.
    for (const std::int32_t number : earlier_payments_of(fees))
        if (JournalEntry payment;
            earlier_payments_of(fees).contains(number) && read_entry(number, payment).ok())
            pay_fees(payment);
}

// What was paid at once is paid without the withholding.
static bool register_fee(const JournalEntry& entry)
{
    if (!FeeWindow(move_data_in_genpe(entry)).run(GEPM::window, MGetString(text_id::GEPE)))
        return false;
    ask_about_earlier_payments(entry);
    // Without a collection nothing was paid at once, and there is no payment to make anew.
    if (entry.head[DBPN::collection] == 0)
        return true;
    const Result paid = change_entry(entry.number(), [](JournalEntry&) {});  // its payment is made anew
    // The fee is already stored, so this failure doesn't turn the answer into false.
    ignore(tell_failure(paid, MGetString(text_id::GEPM)), "it is told");
    return true;
}

// A receipt without VAT, by which he has earned something.
static bool is_cost_owed_to_payee(const JournalEntry& entry)
{
    // It must be a single row that credits the payee and debits an account of type costs; a second
    // row, whatever it holds, makes it something else.
    return entry.rows.size() == 1 && forn_is_perc(entry.rows[0].credit_account)
        && gettipoconto(entry.rows[0].debit_account) == lskt::costs;
}

static bool is_refund_of_payee(const JournalEntry& entry)
{
    // All four must hold: a general entry, no cost owed to a payee, no payee debited in any row,
    // and a reason that raises open items.
    return entry.head[DBPN::type] == DBPN::general && !is_cost_owed_to_payee(entry)
        && std::ranges::none_of(entry.rows, forn_is_perc, &GeneralRow::debit_account)
        && find_record(TBCC::by_code(entry.head[DBPN::reason]))[TBCC::open_items] == lcap::raises;
}

// That pays no fee.
static bool carries_withholding_alone(const JournalEntry& entry)
{
    // The first row that debits a payee decides whose withholding is meant; without one the answer
    // is no.
    const auto paid = std::ranges::find_if(entry.rows, forn_is_perc, &GeneralRow::debit_account);
    if (paid == entry.rows.end())
        return false;
    const Withheld withheld
        = withheld_from_item(find_record(database::item_key(paid->debit_account, paid->open_item)));
    // Rows without a credit account are passed over. One row that credits anything else than the
    // withholding, such as a bank account, means that the payee was paid as well, and the answer
    // is false.
    return std::ranges::all_of(entry.rows, [&](const GeneralRow& row) {
        return !is_account(row.credit_account)
            || (carries_withholding(paid->debit_account, row.credit_account)
                && is_withheld(row.credit_account, row.credit, withheld));
    });
}

void manage_pn2percipienti(const JournalEntry& saved)
{
    constexpr int register_button = 2;
    constexpr int pay_button = 3;
    // These entries leave without a question and without flags.
    if (!names_payee(saved.head) || saved.head[DBPN::is_takings] || is_refund_of_payee(saved)
        || carries_withholding_alone(saved))
        return;
    const bool is_general = saved.head[DBPN::type] == DBPN::general;
    // The set of buttons depends on the entry: one for those that aren't general, one for a cost
    // owed to a payee, one for the other general entries.
    const Code buttons = !is_general ? id("pnpe") : is_cost_owed_to_payee(saved) ? id("pnpr") : id("pnp2");
    const std::int32_t answer = GenericAlert(MGetString(text_id::PNPE), 1, buttons);
    // Any answer but 2 and 3 is neither, and ends below with the flags being set.
    const bool registers = answer == register_button;
    const bool pays = answer == pay_button;
    // A general entry becomes a fee only if it has exactly one row. This and the next refusal
    // return before the flags are set.
    if (registers && is_general && saved.rows.size() != 1)
        return say_outcome(MGetString(text_id::PN1R));
    if ((registers || pays) && has_payees_on_both_sides(saved))
        return say_outcome(MGetString(text_id::PN2P));
    // Both answer false when the user gives up in the window, so an abandoned attempt is flagged
    // like a declined question.
    const bool written = registers ? register_fee(saved) : pays && pay_fees(saved);
    if (!written)
        tell_if_entry_forgets(set_percipienti_pnflags(saved.number()));
}

}
