/*
 * The card for fees and for the remittances that pay their withheld tax, both kept in one table
 * and told apart by type. A fee's figures follow through fee_field_changed; a remittance has rows,
 * each of which may name a fee, and its totals per tribute are rebuilt from them. Before a save or
 * deletion the stored card is remembered, so that afterwards its former fees can be released or an
 * invoice's payment made anew. Confirming a remittance saves it, reads it back, checks and prints
 * it, and only then writes the confirmation. Once a fee belongs to a remittance it can be neither
 * changed nor deleted here.
 */
#include "norvo/accounting/fees/fee_card.h"

#include "common/errors-accounting.h"
#include "common/errors.h"
#include "common/fees.h"
#include "database/records.h"
#include "kt4/base/text.h"
#include "norvo/accounting/fees/entry_fees.h"
#include "norvo/accounting/fees/fee_prints.h"
#include "norvo/accounting/fees/remittance.h"
#include "norvo/accounting/journal_entry.h"
#include "norvo/cards/card.h"
#include "norvo/cards/column_search.h"
#include "norvo/cards/first_question.h"
#include "norvo/cards/rows.h"
#include "norvo/prints/job.h"
#include "norvo/session/alerts.h"
#include "records/DBPE.h"

#include <algorithm>

namespace norvo {

static constexpr Code own_buttons = id("xbut");
static constexpr int propose_button = 1;
// One bit for each of the two buttons; a fee gets 0 instead, and so neither of them.
static constexpr std::uint32_t both_buttons = 0b11;
// A remittance keeps its total in the field that holds the taxable part of a fee.
static constexpr auto remitted_total = DBPM::taxable;

namespace {

// One class serves both types, so most hooks ask is_fee() first. What concerns only rows needs no
// such question, as it works on a remittance.
class FeeCard final : public CardLogic {
    void rules(Rules& r) override;
    void row_rules(RowRules& r) override;
    int stored_type() override { return is_remittance(stored()) ? lpmt::remittance : lpmt::fee; }
    void new_card(bool copy) override;
    void filled_from_template() override { propose_month(); }
    void to_form(bool copy) override;
    void to_card() override;
    std::int32_t check() override;
    std::int32_t checked() override;
    void before_save() override;
    Result writing() override;
    std::int32_t may_delete(std::int32_t movement) override;
    void before_delete(std::int32_t movement) override { remember(movement); }
    void after_save(bool was_new) override;
    void after_delete() override;
    Heading heading() override;
    void idle() override { press(own_buttons, is_fee() ? 0 : both_buttons); }
    void command(Code object, int button) override;

    bool is_fee() const { return type() == lpmt::fee; }
    RecordRef<DBPM::Stored> stored() const { return RecordRef<DBPM::Stored>(card->bytes()); }
    void remember(std::int32_t movement);
    void pay_anew(const rules::Dec& withheld) const;
    void take_reason_back();

    void propose_month();
    int proposed_year(int month) const;
    std::vector<RemittanceRow> stated_rows() const;
    // Counts the tributes after ricalcola has put the rows together, not the rows themselves.
    bool has_too_many_tributes() const { return ricalcola(stated_rows()).size() > most_tributes; }
    bool has_unconfirmed_fee() const;
    bool is_not_unique(const Row& row) const;
    std::int32_t check_fee(const Row& row) const;
    std::int32_t fee_named(Row& row);
    void aggiorna_castle_pm();
    bool follow_fees();
    void proponi_vers();
    bool is_up_to_date(const Remittance& remittance) const;
    void stampa_conferma_vers();

    Remittance before;  // what a save or a deletion replaces
    // The month as it was before a change, from which the rule for the year tells a proposed year
    // from a typed one.
    int last_month = 0;
    std::string proposed_by;  // the payee whose reason a fee has taken
};

}

// ---- Both types

void FeeCard::rules(Rules& r)
{
    figures_follow = true;
    // The rules of a remittance end with the return; those below are for fees.
    if (!is_fee()) {
        r.links({DBPM::slip, DBPM::remitted_on});
        r.on({}, [this](CardLogic&) { aggiorna_castle_pm(); });
        // The year follows the month only while it is blank or still the proposed one. In March
        // 2024, going from month 2 to month 11 turns 2024 into 2023, but a typed 2021 stays.
        r.changed(DBPM::month, [this](CardLogic&) {
            const int before = std::exchange(last_month, (*this)[DBPM::month]);
            if (blank(DBPM::year) || (*this)[DBPM::year] == proposed_year(before))
                set(DBPM::year, proposed_year(last_month));
            return 0;
        });
        return;
    }
    // It is set before the loop that gives the payee to fee_field_changed, because payee_changed
    // proposes a reason only where none is left.
    r.changed(DBPM::payee, [this](CardLogic&) { return take_reason_back(), 0; });
    // take_reason_back reads this as the former payee, so it may be renewed only after that has
    // run.
    r.on({DBPM::payee}, [this](CardLogic&) { proposed_by = (*this)[DBPM::payee]; });
    r.starts_with(DBPM::instalment, 1).starts_with(DBPM::instalments, 1).starts_with(DBPM::final_tax, no);
    r.starts_with(DBPM::has_inps, no).starts_with(DBPM::has_inail, no);
    r.links({DBPM::paid_on, DBPM::year, DBPM::remittance, DBPM::slip, DBPM::remitted_on});
    r.on({}, show_fee);
    // The list comes from the table of reactions; no field needs to be named here a second time.
    for (const FieldId field : fields_that_move_a_fee())
        r.changed(field, [field](CardLogic& fee) { return fee_field_changed(fee, field), 0; });
    r.on({DBPM::payee, DBPM::reason, DBPM::has_inps},
        [](CardLogic& fee) { fee.allow(inps_fields(), fee[DBPM::has_inps]); });
    r.enable(inail_fields(), DBPM::has_inail, yes);
}

// Another payee may be taxed otherwise: the reason that the former one's card has proposed gives way to his.
void FeeCard::take_reason_back()
{
    const std::string former = find_record(DBPE::by_code(proposed_by))[DBPE::PECR];
    const std::string own = find_record(DBPE::by_code((*this)[DBPM::payee]))[DBPE::PECR];
    // The reason stays if the former card had none, if both cards name the same, or if the user
    // chose another. With A on the former card and B on the new one, A in the form gives way, but
    // C is kept.
    if (former.empty() || own == former || (*this)[DBPM::reason] != former)
        return;
    // The rate and the tribute came with the reason. They are cleared too, since reason_changed
    // leaves them alone when it finds no reason.
    for (const FieldId field : {DBPM::reason, DBPM::rate_code, DBPM::tribute})
        clear(field);
    fee_field_changed(*this, DBPM::reason.id);  // his card may name none
}

void FeeCard::new_card(bool copy)
{
    set(DBPM::number, NextPMNumInt());
    // A copy keeps the month, place and way of its original; a fee needs only its number.
    if (is_fee() || copy)
        return;
    propose_month();
    set(DBPM::place, lpml::bank);
    set(DBPM::way, lpmm::form_f24);
}

// A remittance is for last month's fees.
void FeeCard::propose_month()
{
    // Templates call this for both types, and a fee has no month to propose.
    if (is_fee())
        return;
    const int now = calendar_date(today()).month;
    // In January the month before is 12. As 12 is greater than 1, proposed_year then gives the
    // year before.
    last_month = now == 1 ? 12 : now - 1;
    set(DBPM::month, last_month);
    set(DBPM::year, proposed_year(last_month));
}

// When the month was last, or is now.
int FeeCard::proposed_year(int month) const
{
    const CalendarDate now = calendar_date(today());
    return month <= now.month ? now.year : now.year - 1;
}

// Its voucher and its certificate say what it was.
void FeeCard::to_form(bool copy)
{
    // The rule for the year compares with the month that was read, not with one left from another
    // card.
    last_month = is_fee() ? 0 : (*this)[DBPM::month];
    // A copy stays open, even if its original was remitted.
    if (!copy && is_fee())
        arch_lock(stored().blank(DBPM::remittance) ? 0 : refusal::fee_already_remitted);
}

// It was added after the confirmation, and another remittance could still take it.
bool FeeCard::has_unconfirmed_fee() const
{
    // A fee belongs here only if its own record names this remittance. Rows typed without a fee
    // have nothing to compare.
    for (const Row& row : rows())
        if (!row.blank(DBRE::fee)
            && find_record(DBPM::by_number(row[DBRE::fee]))[DBPM::remittance] != card->number())
            return true;
    return false;
}

// A remittance may have been confirmed while its fee was open here.
void FeeCard::to_card()
{
    stored().set(DBPM::type, type());
    // This also holds for a copy, which must not take over the confirmation, the entries or the
    // open item of its original.
    if (card->is_new())
        stored()
            .set(DBPM::confirmed, false)
            .set(DBPM::entry, 0)
            .set(DBPM::paying_entry, 0)
            .set(DBPM::open_item, "");
    if (!is_fee()) {
        // A confirmed remittance that has gained a fee must be confirmed again, or the new fee
        // would stay unmarked.
        if (stored()[DBPM::confirmed] && has_unconfirmed_fee())
            stored().set(DBPM::confirmed, false);
        return;
    }
    // The fee is settled in the stored record, after the form has been taken over and before it is
    // written.
    settle_fee(stored());
    // These three are read from the database again, because the copy opened earlier would
    // overwrite the marks of a confirmation made since.
    if (const auto now = find_record(DBPM::by_number(card->number())); now && !card->is_new())
        stored()
            .set(DBPM::remittance, now[DBPM::remittance])
            .set(DBPM::slip, now[DBPM::slip])
            .set(DBPM::remitted_on, now[DBPM::remitted_on]);
}

std::int32_t FeeCard::check()
{
    // It asks the database and not the form, which may be older than the confirmation.
    if (is_fee() && !card->is_new() && !find_record(DBPM::by_number(card->number())).blank(DBPM::remittance))
        return refusal::fee_already_remitted;
    // Parts that don't make up the fee are only a warning: whoever goes on gets to the next check.
    if (is_fee() && !parts_make_fee(*this) && !goes_on(refuse_at(DBPM::taxable, warning::parts_against_fee)))
        return warning::parts_against_fee;
    if (is_fee())
        return refuse_at(DBPM::reason, lacks_reason(*this) ? warning::fee_without_reason : 0);
    // The rows are checked together, since the limit is for the whole remittance and not for one
    // row.
    return refuse_at(DBRE::tribute, has_too_many_tributes() ? refusal::too_many_tributes : 0);
}

// The journal makes a fee of its invoice, and a person may type that again: its tax would be remitted twice.
std::int32_t FeeCard::checked()
{
    // Only a new fee with a document can be such a repetition, and without a window there is
    // nobody to ask.
    if (!window || !is_fee() || !card->is_new() || blank(DBPM::document))
        return 0;
    for (const auto& fee : scan(DBPM::by_payee((*this)[DBPM::payee]))) {
        // All four fields must agree. A second instalment of the same invoice differs in its
        // number and passes without a question.
        const auto is_same = [&](const auto& field) { return fee[field] == (*this)[field]; };
        if (!is_remittance(fee) && is_same(DBPM::document) && is_same(DBPM::document_date)
            && is_same(DBPM::instalment) && is_same(DBPM::reason))
            return ask_before_save(
                *this, MGetString(text_id::PMdo, {std::to_string(fee[DBPM::number])}), DBPM::document);
    }
    return 0;
}

void FeeCard::remember(std::int32_t movement)
{
    // Emptied first, so that a failed read can't leave the fees of the card remembered before.
    before = {};
    ignore(read_card(movement, before), "a card that isn't there has no fees");
}

void FeeCard::before_save()
{
    remember(card->id());
}

Result FeeCard::writing()
{
    if (is_fee())
        return 0;
    // Release comes before correction and gets both the former and the present rows. If it fails,
    // correct_fees isn't reached and its failure is the answer.
    const Result released = release_fees(before, stated_rows());
    return released.ok() ? correct_fees(stored(), stated_rows()) : released;
}

std::int32_t FeeCard::may_delete(std::int32_t movement)
{
    // Read from the stored record, as a deletion need not start from an open card.
    return record_by_id<DBPM::Stored>(movement).blank(DBPM::remittance) ? 0 : refusal::fee_already_remitted;
}

// An invoice that is paid at once pays what its payee gets, by an entry of its own.
void FeeCard::pay_anew(const rules::Dec& withheld) const
{
    // Everything is taken from the remembered fee, since after a deletion its record is gone. If
    // 200 was withheld and still is, nothing happens; if it is now 150, the invoice's entry is
    // saved again without changes of its own.
    const auto invoice = find_record(DBPN::by_number(before.head[DBPM::entry]));
    if (is_remittance(before.head) || !invoice || invoice.blank(DBPN::collection_reason)
        || rules::in_account_currency(rules::withheld_from(before.head)) == withheld)
        return;
    ignore(tell_failure(change_entry(invoice[DBPN::number], [](JournalEntry&) {}), MGetString(text_id::PMca)),
        "it is told");
}

void FeeCard::after_save(bool /* was new */)
{
    // Rounded to the account currency like the former amount, so that the two can be compared for
    // equality.
    pay_anew(rules::in_account_currency(rules::withheld_from(stored())));
}

void FeeCard::after_delete()
{
    // Nothing is withheld any more, so a fee that had withholding leaves its payee with a larger
    // payment.
    pay_anew({});
    // No rows remain to be kept. The card is already deleted, so a failure can only be told.
    ignore(tell_failure(release_fees(before, {}), MGetString(text_id::PMnl)), "it is told");
}

Heading FeeCard::heading()
{
    const std::string own_number = std::to_string((*this)[DBPM::number]);
    if (!is_fee())
        return {"Versamento " + own_number,
            "Ritenute di " + month_in_words((*this)[DBPM::month], (*this)[DBPM::year]),
            card->is_new()                  ? ""
                : stored()[DBPM::confirmed] ? "Confermato"
                                            : "Da confermare"};
    const std::string name = payee_name((*this)[DBPM::payee]);
    // The remittance is asked for first: a fee that has one shows as remitted, whatever its
    // payment date says.
    const char* state = !blank(DBPM::remittance) ? "Ritenuta versata"
        : blank(DBPM::paid_on)                   ? "Da pagare"
                                                 : "Pagato";
    return {"Compenso " + own_number + (name.empty() ? "" : " · " + name), {}, card->is_new() ? "" : state};
}

// ---- The rows of a remittance

static void show_payee(Row& row)
{
    row.set(DBPM::VERR::payee_name, payee_name(row[DBRE::payee]));
}

// What a row has from its fee stays as the fee has it.
static void lock_row(Row& row)
{
    // Without a fee the reason is 0 and the fields are open. A tribute that the fee doesn't have
    // may still be typed, because no row is saved without one.
    const std::int32_t reason = row.blank(DBRE::fee) ? 0 : refusal::field_protected;
    row.lock({DBRE::payee, DBRE::amount}, reason);
    row.lock({DBRE::tribute}, row.blank(DBRE::tribute) ? 0 : reason);
}

static void take_fee(Row& row, RecordView<DBPM::Stored> fee)
{
    row.set(DBRE::fee, fee[DBPM::number]);
    row.set(DBRE::payee, fee[DBPM::payee]);
    row.set(DBRE::tribute, fee[DBPM::tribute]);
    row.set(DBRE::amount, fee[DBPM::withholding]);
    // The name and the locks are renewed here, since rows are also filled by the button and not
    // only by typing a number.
    show_payee(row);
    lock_row(row);
}

void FeeCard::row_rules(RowRules& r)
{
    // Typing a fee's number fills the row from that fee, after fee_named has checked it.
    r.clears(DBRE::fee).changed(DBRE::fee, [this](Row& row) { return fee_named(row); });
    r.changed(
        DBRE::tribute, [this](Row&) { return has_too_many_tributes() ? refusal::too_many_tributes : 0; });
    r.on({DBRE::payee}, show_payee).shown(lock_row);
    // Checked again at saving, because the month of the remittance may have changed since the fee
    // was entered.
    r.saving(DBRE::fee, [this](Row& row) { return row.blank(DBRE::fee) ? 0 : check_fee(row); });
    r.saving(DBRE::tribute, [](Row& row) { return row.blank(DBRE::tribute) ? refusal::value_needed : 0; });
    r.after_change([this] { aggiorna_castle_pm(); });
}

std::vector<RemittanceRow> FeeCard::stated_rows() const
{
    std::vector<RemittanceRow> stated;
    for (const Row& row : rows())
        stated.emplace_back(rows().stored(row));
    return stated;
}

bool FeeCard::is_not_unique(const Row& row) const
{
    // Rows are told apart by address, so a row isn't taken for its own duplicate.
    for (const Row& other : rows())
        if (&other != &row && other[DBRE::fee] == row[DBRE::fee])
            return true;
    return false;
}

std::int32_t FeeCard::check_fee(const Row& row) const
{
    // The rows on the card come first, as a repetition among them may not be stored yet.
    if (is_not_unique(row))
        return refusal::fee_repeated;
    return check_fee_for_remittance(row[DBRE::fee], (*this)[DBPM::month], card->id());
}

std::int32_t FeeCard::fee_named(Row& row)
{
    // A refused fee leaves the other fields of the row as they were.
    if (const std::int32_t refusal = check_fee(row))
        return refusal;
    take_fee(row, find_record(DBPM::by_number(row[DBRE::fee])));
    // This can be asked only after take_fee, when the row has its tribute and counts in the
    // totals.
    return has_too_many_tributes() ? refusal::too_many_tributes : 0;
}

void FeeCard::aggiorna_castle_pm()
{
    using namespace DBPM::VERS;
    const auto tributes = ricalcola(stated_rows());
    Rows& table = rows_of(TOTA);
    // Built anew each time, so a tribute whose last row was removed disappears as well.
    table.clear();
    for (const TributeTotal& tribute : tributes) {
        Row& row = table.add();
        row.set(tribute_code, tribute.code);
        row.set(withheld, tribute.amount);
        row.set(interest, tribute.interest);
        row.set(TOTA, tribute.total);
    }
    // The total comes from the same sums as the table, so the two agree.
    table.go_to(table[1]);
    set(remitted_total, total_of(tributes));
}

// ---- Its buttons

// Fees may have been corrected since their rows were saved; one that isn't due any more takes its row along.
// Answers whether a row has changed.
bool FeeCard::follow_fees()
{
    bool has_changed = false;
    // Goes backwards, because removing a row moves up those behind it: if row 2 of 3 goes, row 1
    // still has its number.
    for (int number = rows().count(); number > 0; --number) {
        Row& row = rows()[number];
        // Rows typed without a fee have nothing to follow and are kept.
        if (row.blank(DBRE::fee))
            continue;
        const Result may = check_row_for_remittance(
            row.record<DBRE::Stored>(), (*this)[DBPM::month], (*this)[DBPM::number]);
        // A changed withholding only renews the row; any other refusal removes it. An answer that
        // isn't a refusal leaves the row alone.
        if (may == refusal::withholding_changed)
            take_fee(row, find_record(DBPM::by_number(row[DBRE::fee])));
        else if (refuses(may))
            rows().remove(row);
        has_changed |= refuses(may);
    }
    return has_changed;
}

// Behind the rows that are there.
void FeeCard::proponi_vers()
{
    std::vector<Fee> fees;
    // Read before any row is touched, so a failed search leaves the card as it was.
    if (!tell_failure(fees_to_remit((*this)[DBPM::year], (*this)[DBPM::month], fees), {}).ok())
        return;
    const bool has_changed = follow_fees();
    rows().close_gaps();
    // Counted after the corrected and removed rows are settled, so a difference at the end means
    // that fees were added.
    const int known = rows().count();
    for (const Fee& fee : fees) {
        Row& row = rows().add();
        take_fee(row, fee);
        // The row must be in the table before it can be tested, as both questions go through all
        // rows. One that fails is taken out again.
        if (is_not_unique(row)) {
            rows().remove(row);
        } else if (has_too_many_tributes()) {
            rows().remove(row);
            // Proposing stops at the first fee that brings one tribute too many; those added
            // before it stay.
            return say_outcome(MGetString(text_id::ONL6));
        }
    }
    // Corrected or removed rows count as an outcome too, so this is told only if nothing at all
    // has happened.
    if (rows().count() == known && !has_changed)
        say_outcome(MGetString(text_id::NOPM, {month_in_words((*this)[DBPM::month], (*this)[DBPM::year])}));
}

bool FeeCard::is_up_to_date(const Remittance& remittance) const
{
    // Ends at the first row that doesn't hold, and names its fee.
    for (const RemittanceRow& row : remittance.rows)
        if (const Result may
            = check_row_for_remittance(row, remittance.head[DBPM::month], remittance.number());
            may != 0) {
            const std::string fee = std::to_string(row[DBRE::fee]);
            return ignore(tell_failure(may, MGetString(text_id::PMrc, {fee})), "it is told"), false;
        }
    return true;
}

void FeeCard::stampa_conferma_vers()
{
    if (!permitted_on_member(archive->definition->card_member, right::modify))
        return;
    if (stated_rows().empty())
        return say_outcome(MGetString(text_id::VEvu));
    // A new card that nobody has touched isn't saved. Any other has to be stored first, because
    // what follows works on the stored remittance.
    if ((card->is_new() && !holder->arch_modified()) || !holder->save_and_stay())
        return;
    Remittance remittance;
    // Taken together with the card and handed to confirm_remittance, it ties the confirmation to
    // the content that was printed.
    Fingerprint printed;
    Result read = read_card(card->number(), remittance);
    if (read.ok())
        read = read_content(remittance, printed);
    // The order matters: a failed read, a row out of date or a failed print ends it before the
    // question is asked. Up to here only the save has written anything.
    if (!tell_failure(read, MGetString(text_id::PMnc)).ok() || !is_up_to_date(remittance)
        || !versamento_from_form(remittance.head, ricalcola(remittance.rows)).ok()
        || !agreed(MGetString(text_id::VEDE), "&Conferma"))
        return;
    if (!tell_failure(confirm_remittance(card->number(), printed), MGetString(text_id::PMnc)).ok())
        return;
    // Shows the card as the confirmation has left it.
    holder->show_again();
    std::vector<std::int32_t> fees;
    for (const RemittanceRow& row : stated_rows())
        fees.push_back(row[DBRE::fee]);
    std::string left;
    // Open items that still carry withholding for these fees are gathered into one message, and
    // without any there is none.
    for (const std::string& item : items_with_withholding(fees))
        add_to_list(left, item);
    if (!left.empty())
        say_outcome(MGetString(text_id::PMrp, {left}));
}

void FeeCard::command(Code object, int button)
{
    if (object != own_buttons || is_fee())
        return;
    // Printing takes care of saving by itself, whereas proposing changes rows and so needs the
    // card open for editing.
    if (button != propose_button)
        stampa_conferma_vers();
    else if (!holder || holder->edit())
        proponi_vers();
}

std::unique_ptr<CardLogic> new_fee_card()
{
    return std::make_unique<FeeCard>();
}

static std::vector<RecordSpec> fees_on_offer()
{
    // An unpaid fee has 0 as its date, so starting at day 1 passes over those; of the paid ones,
    // those without a remittance are offered.
    return offer_of(scan_from(DBPM::by_payment(DayNumber {1})),
        [](RecordView<DBPM::Stored> fee) { return fee.blank(DBPM::remittance); });
}

// Payees are few, and have no key of their names.
static std::vector<RecordSpec> fees_of(const SoughtName& name)
{
    std::vector<std::string> payees;
    // Compared with the name as payee_name joins it, which is also what the column shows.
    for (const auto& payee : scan(DBPE::by_code()))
        if (is_called(payee_name(payee[DBPE::PECD]), name))
            payees.push_back(payee[DBPE::PECD]);
    return records_with_codes(DBPM::code, DBPM::payee, payees);
}

void fees_list(ListLogic& list)
{
    list.columns = {{.title = "Nome",
        .width = 18,
        .text = [](ConstBytes fee) { return payee_name(RecordView<DBPM::Stored>(fee)[DBPM::payee]); },
        .find = fees_of,
        .names = DBPM::payee.id}};
    list.offered = fees_on_offer;
    list.none_offered = "Nessun compenso pagato ha la ritenuta da versare";
    // Fees that already have their remittance are greyed, the others look as usual.
    list.tone = [](ConstBytes bytes) {
        return RecordView<DBPM::Stored>(bytes).blank(DBPM::remittance) ? RowTone() : RowTone::greyed;
    };
}

}
