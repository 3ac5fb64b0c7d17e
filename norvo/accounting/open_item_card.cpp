/*
 * Keeps the card of an open item in step with itself while it is edited, and carries a saved
 * change on to its bills and its deferred VAT. A change in the head or in a movement runs through
 * the rules into propose_instalments, which works out the due dates, and pap_calc_saldo, which
 * sums total and balance. `agreed` holds the instalments that a new proposal has to respect. On
 * saving, check and checked refuse or ask, still_right notes the former state, and writing
 * compares with it, so it must run after still_right.
 */
#include "norvo/accounting/open_item_card.h"

#include "common/bills.h"
#include "common/errors-accounting.h"
#include "common/errors.h"
#include "common/ledger.h"
#include "common/lists.h"
#include "common/vat-cards.h"
#include "database/entry_facts.h"
#include "database/item_vat.h"
#include "database/records.h"
#include "norvo/accounting/bill_dues.h"
#include "norvo/accounting/bills_at_bank.h"
#include "norvo/accounting/journal/journal.h"
#include "norvo/accounting/journal/journal_card.h"
#include "norvo/accounting/prints/due_list.h"
#include "norvo/accounting/reasons.h"
#include "norvo/accounting/unlikely_dates.h"
#include "norvo/cards/card.h"
#include "norvo/cards/card_numbers.h"
#include "norvo/cards/first_question.h"
#include "norvo/cards/lookup.h"
#include "norvo/cards/rows.h"
#include "norvo/prints/selection.h"
#include "norvo/session/company_records.h"
#include "norvo/session/key_strokes.h"
#include "norvo/trade/table_values.h"
#include "records/DBCF.h"
#include "records/DBFD.h"
#include "records/DBRD.h"
#include "records/DBRP.h"
#include "records/TBPG.h"
#include "records/TBRV.h"
#include "rules/awaited_vat.h"

namespace norvo {

using DBPA::FM02::RPI1;
using DBPA::FM02::RPSC;
using DBPA::FM03::moved;
using DBPA::FM03::RPSE;
using DBPA::FM06::PASB;
using rules::LireEuro;

std::int32_t NextPARegNum()
{
    return next_card_number(SYST::last_open_item);
}

namespace {
// Opening an item and moving it take different reasons. The same code is tested against the one or
// the other, depending on whether the head or a row asks.
enum class Use { opening, movement };
}

// `sign` is that of a movement with this reason: 1, -1, or 0 where it makes none.
static std::int32_t packcau(std::string_view code, Use use, int* sign = nullptr)
{
    const int handling = find_record(TBCC::by_code(code))[TBCC::open_items];
    const int moves = handling == lcap::raises ? 1 : handling == lcap::lowers ? -1 : 0;
    // Handed out before the test, so a caller gets the sign even with a refusal. A reason that
    // opens items has sign 0, and is thus refused for a movement.
    if (sign)
        *sign = moves;
    return (use == Use::opening ? handling == lcap::opens : moves != 0) ? 0 : refusal::reason_not_for_items;
}

static Reason reason_called(std::string_view code)
{
    return find_record(TBCC::by_code(code));
}

static std::int32_t take_sign(Row& row)
{
    // A blank reason passes with sign 0, which makes `lowers` false. After a refusal the row keeps
    // the direction that it had.
    int sign = 0;
    if (const auto refusal = row.blank(DBRP::reason) ? 0 : packcau(row[DBRP::reason], Use::movement, &sign))
        return refusal;
    row.set(DBRP::lowers, sign < 0);
    return 0;
}

static void show_movement(Row& row)
{
    // The row keeps amount and direction apart; `moved` is the signed value that the balance adds
    // up. An amount of 40 under a lowering reason shows "-" and moves -40, and without a reason it
    // moves nothing.
    const bool counts = !row.blank(DBRP::reason);
    row.set(RPSE, !counts ? "" : row[DBRP::lowers] ? "-" : "+");
    row.set(moved, !counts ? LireEuro() : row[DBRP::lowers] ? -row[DBRP::amount] : row[DBRP::amount]);
}

namespace {

// There are two kinds of item. The instalments of one by terms are worked out from its terms of
// payment, while those of a preset one are rows on the card that can be typed, and must then add
// up to the total.
class OpenItemCard final : public CardLogic {
public:
    bool suits(std::string_view terms) const;

private:
    void rules(Rules& r) override;
    void row_rules(RowRules& r) override;
    int stored_type() override
    {
        // Whatever isn't stored as preset counts as an item by terms, so no third kind can reach
        // the card.
        return stored()[DBPA::type] == DBPA::preset ? DBPA::preset : DBPA::by_terms;
    }
    void new_card(bool) override;
    void to_form(bool copy) override;
    void to_card() override;
    std::int32_t check() override;
    std::int32_t checked() override;
    Result still_right() override;
    Result writing() override;
    void after_save(bool was_new) override;
    bool leaves_vat_waiting();
    std::int32_t may_delete(std::int32_t item) override;
    Heading heading() override;
    bool key(const platform::Event& event) override;

    // A reference into the card's own bytes, not a copy: what to_form and to_card set through it
    // changes the card.
    RecordRef<DBPA::Stored> stored() const { return RecordRef<DBPA::Stored>(card->bytes()); }
    // A new card asks for number 0 and not for its proposed number, so that another item which has
    // got that number meanwhile isn't taken for its former state.
    auto in_archive() const { return find_record(DBPA::by_number(card->is_new() ? 0 : card->number())); }
    bool is_preset() const { return type() == DBPA::preset; }
    Rows& instalments() const { return rows_of(RPSC); }
    void take_from_party();
    void take_reason();
    void show_instalment(const rules::Instalment& instalment);
    void put_instalments_into(RecordRef<DBPA::Stored> item) const;
    void agree_to_typed_instalments();
    void propose_instalments();
    void follow_total();
    void pap_calc_saldo();

    Record<DBPA::Stored> agreed;  // its instalments as they were stored or typed, and what they rest on
    Record<DBPA::Stored> as_was;  // before this save
    std::string bills_left;       // which don't follow its instalments
};

}

// ---- The head

void OpenItemCard::rules(Rules& r)
{
    r.required(DBPA::party, refusal::code_missing);
    r.changed(DBPA::party, [this](CardLogic&) { return take_from_party(), 0; });
    r.test(
        DBPA::reason, [](CardLogic& item) { return packcau(item[DBPA::reason], Use::opening) == 0; },
        refusal::reason_not_for_items);
    r.changed(DBPA::reason, [this](CardLogic&) { return take_reason(), 0; });
    // A VAT amount that is already there stays open to typing even under a reason that owes none,
    // so that it can still be taken out.
    r.on({DBPA::reason}, [this](CardLogic&) {
        allow({DBPA::vat}, !blank(DBPA::vat) || owes_vat(reason_called(text(DBPA::reason))));
    });
    r.test(
        DBPA::terms, [this](CardLogic&) { return blank(DBPA::terms) || suits(text(DBPA::terms)); },
        refusal::unsuitable_terms);
    // The year is part of what identifies the document in check(), so it follows the date, and is
    // emptied with it.
    r.changed(DBPA::document_date, [](CardLogic& item) {
        const DayNumber date = item[DBPA::document_date];
        return item.set(DBPA::year, date ? database::item_reference(date, {}) : ""), 0;
    });
    // The amounts propose for both kinds of item: a preset one must at least let a single
    // instalment follow the total.
    for (const FieldId field : {FieldId(DBPA::taxable), FieldId(DBPA::vat)})
        r.changed(field, [this](CardLogic&) { return propose_instalments(), 0; });
    // A preset item keeps its instalments here, as new terms or another date would otherwise
    // overwrite rows that were set one by one.
    r.on({DBPA::party, DBPA::document_date, DBPA::terms}, [this](CardLogic&) {
        if (!is_preset())
            propose_instalments();
    });
    r.on({DBPA::taxable, DBPA::vat}, [this](CardLogic&) { pap_calc_saldo(); });
}

// The VAT that a customer or the firm pays to the state isn't owed to anybody.
void OpenItemCard::take_reason()
{
    // Nothing to do without VAT, or when the reason owes it. Otherwise the VAT goes first, then
    // the instalments, then the totals: follow_total needs the former total still on the card.
    // With 100 taxable and 22 VAT the total falls from 122 to 100.
    if (blank(DBPA::vat) || owes_vat(reason_called(text(DBPA::reason))))
        return;
    clear(DBPA::vat);
    propose_instalments();
    pap_calc_saldo();
}

void opening_reasons_lookup(ListLogic& list)
{
    // The list filters with the same test as the field's rule, so what is offered here is what the
    // field accepts.
    offer_suitable(list, TBCC::code, DBPA::code,
        [](CardLogic&, const std::string& reason) { return packcau(reason, Use::opening); });
}

void moving_reasons_lookup(ListLogic& list)
{
    offer_suitable(list, TBCC::code, DBPA::code,
        [](CardLogic&, const std::string& reason) { return packcau(reason, Use::movement); });
}

void item_terms_lookup(ListLogic& list)
{
    offer_suitable(list, TBPG::code, DBPA::code, [](CardLogic& item, const std::string& terms) {
        // The cast holds only if the list was opened from an open item's card; no other card may
        // use this lookup.
        return static_cast<OpenItemCard&>(item).suits(terms) ? 0 : refusal::unsuitable_terms;
    });
}

bool OpenItemCard::suits(std::string_view code) const
{
    const auto terms = find_record(TBPG::by_code(code));
    // Terms that are set one by one go with preset items, all others with items by terms. A code
    // without a record suits neither.
    return terms && (terms[TBPG::CPTI] == lcpt::one_by_one) == is_preset();
}

void OpenItemCard::take_from_party()
{
    const auto party = find_record(DBCF::by_code(text(DBPA::party)));
    // An unknown party leaves agent and terms as they are.
    if (!party)
        return;
    set(DBPA::agent, party[DBCF::CFAG]);
    // Terms of the other kind would be refused by the field's own test, so the present ones stay.
    if (suits(party[DBCF::payment]))
        set(DBPA::terms, party[DBCF::payment]);
}

// ---- Instalments and movements

void OpenItemCard::show_instalment(const rules::Instalment& instalment)
{
    Row& row = instalments().add();
    row.set(RPSC, instalment.due);
    row.set(RPI1, instalment.amount);
}

void OpenItemCard::put_instalments_into(RecordRef<DBPA::Stored> item) const
{
    // All places are emptied first; otherwise three instalments cut down to two would leave the
    // third in the record.
    for (const auto& place : DBPA::instalments)
        item[place].clear();
    auto place = DBPA::instalments.begin();
    for (const Row& row : instalments())
        item[*place++].set(DBPA::Instalment::due, row[RPSC]).set(DBPA::Instalment::amount, row[RPI1]);
}

void OpenItemCard::agree_to_typed_instalments()
{
    const auto is_typed = [](const Row& row) { return row.was_typed(RPSC.id) || row.was_typed(RPI1.id); };
    for (const Row& row : instalments())
        if (is_typed(row)) {
            // One typed row is enough to make the whole card the new agreement. The head is copied
            // along with the rows, because propose_instalments later compares terms, date and
            // amounts with `agreed` to see whether the typed rows still hold.
            CopyKt2Image(values, {archive->layout, agreed.bytes()});
            return put_instalments_into(agreed);
        }
}

// What was agreed stays while nothing that it rests on changes, whatever the terms say by now; of another
// amount, the days and the shares.
void OpenItemCard::propose_instalments()
{
    const CardLogic& item = *this;
    const auto is_as_agreed = [&](const auto&... field) { return (... && (item[field] == agreed[field])); };
    // Other terms end the agreement for both kinds. Another document date ends it only for items
    // by terms, since their due dates are counted from it, while preset ones have dates of their
    // own.
    const bool still_holds = is_as_agreed(DBPA::terms) && (is_preset() || is_as_agreed(DBPA::document_date));
    const auto former = still_holds ? fill_scad_preimpo(agreed) : std::vector<rules::Instalment>();
    const auto terms = find_record(TBPG::by_code(item[DBPA::terms]));
    const bool can_propose = terms && !blank(DBPA::document_date);
    std::vector<rules::Instalment> proposed;
    // With date and amounts unchanged the agreed instalments come back as they are, without asking
    // the terms. Otherwise the terms propose afresh, and keep_typed gets the former ones to
    // compare with.
    if (!former.empty() && is_as_agreed(DBPA::document_date, DBPA::taxable, DBPA::vat))
        proposed = former;
    else if (can_propose)
        proposed = fill_scadenze(
            item[DBPA::document_date], item[DBPA::taxable], item[DBPA::vat], payment_terms(terms.bytes()));
    else if (is_preset())
        return follow_total();
    rules::keep_typed(
        proposed, former, agreed[DBPA::document_date], payment_terms(terms.bytes()), agreed[DBPA::vat]);
    instalments().clear();
    for (const auto& instalment : proposed)
        show_instalment(instalment);
}

// Those that a person has set stay, but one that was the whole item goes on being that.
void OpenItemCard::follow_total()
{
    // With two or more instalments nobody can tell which of them should take the difference, so
    // they stay.
    if (instalments().count() != 1)
        return;
    Row& only = instalments()[1];
    // Compares with the total still shown, so it must run before pap_calc_saldo renews that. If
    // total and instalment were both 100 and the taxable amount becomes 120, the instalment
    // becomes 120; one of 80 stays, and the imbalance shows 40.
    if (in_account_currency(only[RPI1]).compare(in_account_currency((*this)[DBPA::total])) == 0)
        only.set(RPI1, rules::sum((*this)[DBPA::taxable], (*this)[DBPA::vat]));
}

void OpenItemCard::row_rules(RowRules& r)
{
    // take_sign comes first, since show_movement reads the direction that it sets.
    r.changed(DBRP::reason, take_sign).on({DBRP::reason, DBRP::amount}, show_movement);
    r.shown([](Row& row) {
        // A row that came from an entry or from a bill's outcome is changed there, or the two
        // would disagree. Where a row has both, the entry is named.
        row.lock(row[DBRP::entry]     ? refusal::receipt_posted
                : row[DBRP::bill] > 0 ? refusal::moved_by_outcome
                                      : 0);
    });
    // The copy of a locked row is a movement of its own that nothing else has posted, so it may be
    // edited.
    r.links({DBRP::entry, DBRP::bill}).copied([](Row& row) { row.lock(0); });
    // Stored, it would raise the item, which the card doesn't show.
    r.saving(
        DBRP::reason, [](Row& row) { return row.blank(DBRP::reason) ? refusal::reason_not_for_items : 0; });
    r.after_change([this] { pap_calc_saldo(); });
    if (is_preset())
        instalments().rules.after_change([this] {
            // The agreement is renewed before the totals, so that a later proposal starts from the
            // row just typed.
            agree_to_typed_instalments();
            pap_calc_saldo();
        });
}

void OpenItemCard::pap_calc_saldo()
{
    // Movements are already signed, so they are simply added: 100 taxable and 22 VAT make 122, and
    // a payment of 50 moves -50 and leaves 72.
    const LireEuro total = rules::sum((*this)[DBPA::taxable], (*this)[DBPA::vat]);
    LireEuro balance = total;
    for (const Row& row : rows())
        balance = rules::sum(balance, row[moved]);
    set(DBPA::total, total);
    set(DBPA::balance, balance);
    if (!is_preset())
        return;
    // What the instalments leave uncovered, reckoned from the total and not from the balance,
    // since payments don't change what was agreed: 122 less 60 and 62 gives 0, less 60 and 50
    // gives 12.
    LireEuro imbalance = total;
    for (const Row& row : instalments())
        imbalance = rules::sum(imbalance, -row[RPI1]);
    set(PASB, imbalance);
}

// ---- Between record and form

void OpenItemCard::new_card(bool)
{
    // Nothing is agreed on a new card; instalments of the card shown before must not come back as
    // if they were its own.
    agreed = {};
    set(DBPA::number, NextPARegNum());
}

void OpenItemCard::to_form(bool copy)
{
    // Taken before the links of a copy are cut, so the copy starts from the instalments of its
    // model.
    agreed.assign(stored());
    // Has to come before the locks below: without an entry the copy is free to edit in all fields.
    if (copy)
        stored().set(DBPA::entry, 0).set(DBPA::protocol, 0).set(DBPA::whole_document, LireEuro());
    const std::int32_t linked = stored()[DBPA::entry] ? refusal::linked_to_entry : 0;
    // These fields come from the entry and would contradict it if they were changed here.
    lock({DBPA::party, DBPA::year, DBPA::document, DBPA::document_date, DBPA::reason, DBPA::taxable,
             DBPA::vat, DBPA::agent, DBPA::traceability},
        linked);
    // A closed entry takes no other terms any more, but its party may still get them.
    const auto entry = find_record(DBPN::by_number(stored()[DBPA::entry]));
    // Terms are locked only while the entry itself can still be changed. Without an entry, or with
    // one that has a lock of its own, they can be typed here.
    lock({DBPA::terms}, entry && journal::lock_of(entry) == 0 ? linked : 0);
    // Only a preset item whose rows are still empty is filled from the record; rows that are
    // already there would otherwise appear twice.
    if (!is_preset() || !instalments().empty())
        return;
    for (const auto& instalment : fill_scad_preimpo(stored()))
        show_instalment(instalment);
}

void OpenItemCard::to_card()
{
    stored().set(DBPA::type, type());
    // The instalment rows have to be written back into the record's places by hand, the reverse of
    // what to_form does.
    put_instalments_into(stored());
}

std::int32_t OpenItemCard::check()
{
    const auto same
        = find_record(DBPA::by_document(text(DBPA::party), text(DBPA::year), text(DBPA::document)));
    // Party, year and document together may occur once. The item finds itself when it is saved
    // again, hence the comparison by id.
    if (same && same.id != card->id())
        return refuse_at(DBPA::document, refusal::document_registered);
    return leaves_vat_waiting() ? warning::vat_left_waiting : 0;
}

// Prints and reminders ask for what the instalments say.
std::int32_t OpenItemCard::checked()
{
    const auto before = in_archive();
    // Questions need somebody to answer them, so without a window this one and the next are left
    // out.
    const UnlikelyDate date = window ? unlikely_date(stored(), before) : UnlikelyDate();
    if (const std::int32_t answer
        = date.warning ? ask_before_save(*this, date.warning, date.field, date.row) : 0)
        return answer;
    // Asks only when the total turns positive with this save. A credit note that was already
    // stored above zero has had its question.
    const bool is_owed = in_account_currency((*this)[DBPA::total]).sign() > 0
        && in_account_currency(before[DBPA::total]).sign() <= 0;
    if (window && is_owed && is_credit_note(reason_called(text(DBPA::reason))))
        if (const std::int32_t answer = ask_before_save(*this, warning::note_without_minus, DBPA::taxable))
            return answer;
    if (!is_preset() || instalments().empty())
        return 0;
    const auto beside_instalments = [](RecordView<DBPA::Stored> item) {
        rules::Dec rest = in_account_currency(item[DBPA::total]);
        for (const auto& instalment : fill_scad_preimpo(item))
            rest = rest - in_account_currency(instalment.amount);
        // What the total has beyond the instalments, in the currency of the accounts.
        return rest;
    };
    const rules::Dec rest = beside_instalments(stored());
    // A difference that the stored item already had may stay, so that old items can be edited at
    // all: with 10 over before and 10 now it passes, with 15 now it is refused.
    return rest.sign() == 0 || rest == beside_instalments(before)
        ? 0
        : refuse_at(RPI1, warning::instalments_without_total);
}

// ---- VAT that waits for the payment

static std::optional<Record<DBFD::Stored>> waiting_vat_of(RecordView<DBPA::Stored> item)
{
    const Reason reason = reason_called(item[DBPA::reason]);
    return database::waiting_vat_of(item, reason, find_record(TBRV::by_code(reason[TBCC::vat_register])));
}

Result OpenItemCard::still_right()
{
    // Read now, because once the item is written the archive no longer tells what it was before.
    as_was = in_archive();
    return 0;
}

// An invoice of the time when the firm had other books gets its card of deferred VAT, which follows the item
// from then on. What had been paid by then was due there.
Result OpenItemCard::writing()
{
    // Emptied for each save, so that after_save tells only of bills that this one left behind.
    bills_left.clear();
    if (const Result carried = carry_into_bills(as_was, stored(), bills_left); !carried.ok())
        return carried;
    const auto vat = waiting_vat_of(stored());
    // Stops if no VAT waits, if it waited before this save too and the item has movements, or if
    // the document has its card already, which must not be made twice.
    if (!vat || (waiting_vat_of(as_was) && !rows().empty())
        || has_record(DBFD::by_document((*vat)[DBFD::party], (*vat)[DBFD::year], (*vat)[DBFD::document])))
        return 0;
    WholeCard<DBFD::Stored, DBRD::Stored> waiting;
    waiting.head = *vat;
    for (const Row& row : rows()) {
        // A payment posted by an entry can't be made up for here, so the save is refused.
        if (row[DBRP::entry] != 0)
            return refusal::already_paid;
        // Payments move the item down, so the sign is turned to get the part paid. With 22 VAT on
        // a total of 122, a movement of -61 is half the item and makes 11 due.
        const rules::Dec due = rules::share(in_account_currency((*vat)[DBFD::vat]),
            -in_account_currency(row[moved]), in_account_currency(stored()[DBPA::total]));
        waiting.rows.emplace_back()
            .set(DBRD::date, row[DBRP::date])
            .set(DBRD::document_date, row[DBRP::date])
            .set(DBRD::document, row[DBRP::document])
            .set(DBRD::reason, row[DBRP::reason])
            .set(DBRD::vat, rules::in_both(due));
    }
    return add_card(waiting);
}

void OpenItemCard::after_save(bool)
{
    if (window)
        tell_what_stays(text_id::EFVS, bills_left);
}

// Rows that are typed here make no entry, and only an entry makes deferred VAT due. Of a part the payments of
// the rest free all; after the last there is none.
bool OpenItemCard::leaves_vat_waiting()
{
    const auto side = [](const rules::LireEuro& balance) { return in_account_currency(balance).sign(); };
    const auto before = in_archive();
    // Goes on only if this save settles the item or turns it to the other side. From 122 to 50 it
    // stays open and more payments can follow; from 122 to 0 none will.
    if (!before || side(before[DBPA::balance]) == 0
        || side(before[DBPA::balance]) == side((*this)[DBPA::balance]))
        return false;
    const auto document
        = find_record(DBFD::by_document(text(DBPA::party), text(DBPA::year), text(DBPA::document)));
    return document && side(document[DBFD::outstanding]) != 0;
}

// Its entries would be left without it.
std::int32_t OpenItemCard::may_delete(std::int32_t id)
{
    const auto item = record_by_id<DBPA::Stored>(id);
    if (item[DBPA::entry])
        return refusal::linked_to_entry;
    // An item that was typed by hand may still have been paid by entries, so its movements are
    // looked through as well.
    for (const auto& row : scan(DBRP::by_item(item[DBPA::number])))
        if (row[DBRP::entry])
            return refusal::receipt_posted;
    // Bills don't forbid the deletion, they only give a warning. They know the document by year
    // and number joined together.
    return has_unpaid_bills(item[DBPA::party], item[DBPA::year] + item[DBPA::document])
        ? warning::bills_of_entry_stay
        : 0;
}

// ---- The window

Heading OpenItemCard::heading()
{
    if (blank(DBPA::party))
        return {};
    // A balance below zero counts as open too: something is still to be settled, only the other
    // way round.
    const bool is_open = rules::in_account_currency((*this)[DBPA::balance]).sign() != 0;
    return {find_record(DBCF::by_code(text(DBPA::party)))[DBCF::CFDE],
        joined_words({text(DBPA::party), text(DBPA::year), text(DBPA::document)}, "-"),
        arch_scheda_is_new() ? ""
            : is_open        ? "Aperta"
                             : "Chiusa"};
}

// Up goes to the entry that opened the item, down to that of the current row.
bool OpenItemCard::key(const platform::Event& event)
{
    const int arrow = key_is_cmd_arrow(event);
    if (!arrow)
        return false;
    // Each command arrow that isn't up counts as down, and is taken as handled.
    open_entry_card(arrow == up_arrow ? stored()[DBPA::entry] : rows().current()[DBRP::entry]);
    return true;
}

std::unique_ptr<CardLogic> new_open_item()
{
    return std::make_unique<OpenItemCard>();
}

}
