// The head of an entry that goes into a VAT register: its protocol, its party and its terms.
#include "common/errors.h"
#include "common/journal.h"
#include "common/meanwhile.h"
#include "database/entry_facts.h"
#include "database/item_rows.h"
#include "database/records.h"
#include "norvo/accounting/bill_money.h"
#include "norvo/accounting/fees/entry_fees.h"
#include "norvo/accounting/journal/account_checks.h"
#include "norvo/accounting/journal/journal_card.h"
#include "norvo/accounting/journal/mirrors.h"
#include "norvo/accounting/waiting_vat.h"
#include "norvo/cards/first_question.h"
#include "norvo/session/alerts.h"
#include "norvo/session/company_records.h"
#include "norvo/trade/nations.h"
#include "norvo/trade/trade_head.h"
#include "records/DBCF.h"
#include "records/TBPG.h"
#include "records/TBRV.h"
#include "rules/account_code.h"
#include "rules/awaited_vat.h"
#include "rules/charges.h"

namespace norvo {

using namespace journal;

// Reacts to changes in the head of a VAT entry and decides what stands in the way of saving it. A
// changed party brings his terms, agent, reference and account; changed terms rebuild the
// instalments and open or close the collection reason. The checks give 0 to go on and another
// number to stop. Before the save, check_invoice refuses, while ask_about_invoice and
// ask_about_money_of_invoice put questions, many of them measured against as_read so that a stored
// entry isn't asked again about what it had. protocol_of, party_of_terms and account_of_party
// remember what was proposed, to tell it from what a person chose.
void JournalCard::vat_head_rules(Rules& r)
{
    r.changed(DBPN::collection_reason, [this](CardLogic&) {
        return blank(DBPN::collection_reason) ? 0 : check_collection_reason(text(DBPN::collection_reason));
    });
    if (!is_invoice())
        return;
    on_change(r, MOCF, &JournalCard::accept_party);
    r.changed(MOCF, [this](CardLogic&) { return party_changed(), 0; });
    // About a party that the reason has proposed, a window has asked already.
    r.changed(DBPN::reason, [this](CardLogic&) { return window ? 0 : check_type_of_purchase(); });
    on_change(r, MOAP, &JournalCard::head_reference_changed);
    r.changed(DBPN::terms, [this](CardLogic&) { return cond_pag_has_chngd(), 0; });
    r.changed(DBPN::document_date, [this](CardLogic&) {
        if (rows_of(SCDT).lock_reason() != 0)  // nobody can have typed them
            agreement = {};
        // A new document date moves the instalments while PASB is zero. Otherwise the rows stay as
        // they are, and check_invoice refuses them if they were typed.
        if (in_account_currency((*this)[PASB]).sign() == 0)
            scadenze2form(entry());
        return 0;
    });
    instalment_rules();
}

// ---- The register

// A stored entry stays in its register, though its reason names another by now.
static std::string register_of(Card& card, std::string_view code, RecordView<TBCC::Stored> reason)
{
    // Read from the card and not from the form, so it still shows the reason as stored. A new
    // entry, one stored without a register or one given another reason takes the register of the
    // reason.
    const RecordView<DBPN::Stored> stored(card.bytes());
    const bool stays = !card.is_new() && !stored.blank(DBPN::vat_register) && stored[DBPN::reason] == code;
    return stays ? stored[DBPN::vat_register] : reason[TBCC::vat_register];
}

std::int32_t JournalCard::check_register_is_open()
{
    const auto vat_register = find_record(TBRV::by_code(register_of(*card, (*this)[DBPN::reason], reason())));
    const DayNumber date = (*this)[DBPN::date];
    // The last printed day is closed as well: printed to 31 March, an entry of 31 March is refused
    // and one of 1 April passes. The same holds for the settled day below.
    if (vat_register && date <= vat_register[TBRV::printed_to])
        return refusal::before_last_protocol;
    return date <= company_status()[SYST::settled_to] ? refusal::vat_settled : 0;
}

// A number holds in one register and one VAT year: it stays as long as they do.
void JournalCard::propose_protocol()
{
    const std::pair place(
        register_of(*card, (*this)[DBPN::reason], reason()), anno_iva_rif((*this)[DBPN::date]));
    // Stores the new place and compares the old one in a single step. Where nothing has moved, a
    // number that was typed by hand stays.
    if (std::exchange(protocol_of, place) == place)
        return;
    const auto stored = stored_head();
    const auto vat_register = find_record(TBRV::by_code(place.first));
    // The next VAT year counts in a field of its own, so the register can number both years side
    // by side.
    const auto last = place.second == VatYear::next ? TBRV::last_protocol_next_year : TBRV::last_protocol;
    set(DBPN::vat_register, place.first);
    // Back in its stored place, an entry gets its stored number again. Stored as 15 and moved to a
    // register whose last number is 40 it shows 41, and moved back it shows 15. Without a register
    // the proposal is 0.
    if (!card->is_new() && place == std::pair(stored[DBPN::vat_register], anno_iva_rif(stored[DBPN::date])))
        set(DBPN::protocol, stored[DBPN::protocol]);
    else
        set(DBPN::protocol, vat_register ? vat_register[last] + 1 : 0);
}

void JournalCard::fill_corven_form()
{
    ignore(ZRTUpdate_Local_CoFix(zrt_udp.fixed_codes), "the last copy serves for a proposal");
    set(DBPN::reason, fixed_codes()[TBXF::apportioned_takings_reason]);
    // Looked up after the reason is set, as the text comes from it. A text that is already there
    // stays.
    if (blank(DBPN::VENH::RNDE))
        set(DBPN::VENH::RNDE, reason()[TBCC::row_text]);
}

// ---- The party

std::int32_t JournalCard::check_partita()
{
    const auto wanted = is_purchase(reason()) ? rules::AccountKind::supplier : rules::AccountKind::customer;
    // While the party or the reason is still blank there is nothing to compare, so the two can be
    // filled in either order.
    const bool suits = blank(MOCF) || blank(DBPN::reason) || rules::account_kind(text(MOCF)) == wanted;
    return suits ? 0 : refusal::party_against_reason;
}

// One that another party's card has proposed before gives way.
void JournalCard::propose_account(const std::string& account)
{
    Row& first = rows()[1];
    // An account other than the one last proposed counts as chosen by a person and stays.
    if (!first.blank(line_account) && first[line_account] != account_of_party)
        return;
    first.clear(line_account);
    prop_one_conto(line_account, 1, account);
    // For a stored entry nothing is remembered, so a later change of party leaves an account in
    // the first row alone.
    account_of_party = card->is_new() ? account : "";
}

// With all that his card has proposed.
void JournalCard::withdraw_party()
{
    // Read before MOCF is cleared, as the card is needed to recognise its own proposals: terms or
    // an agent that differ from it were chosen and stay.
    const auto party = find_record(DBCF::by_code(text(MOCF)));
    if (text(DBPN::terms) == party[DBCF::payment])
        clear(DBPN::terms);
    if (text(DBPN::agent) == party[DBCF::CFAG])
        clear(DBPN::agent);
    clear(MOCF);
    clear(MOAP);
    propose_account("");
    party_changed();
}

std::int32_t JournalCard::accept_party()
{
    const std::int32_t refusal = check_partita();
    // The refusal comes first, so nobody is asked about a party that can't be taken anyway.
    return refusal ? refusal : ask_first(*this, check_type_of_purchase());
}

void JournalCard::party_changed()
{
    party_of_reason.clear();
    typed_accounts.insert(text(MOCF));
    // Kept from before the change, both to tell chosen terms from proposed ones and to see at the
    // end whether they have changed.
    const std::string terms_before = text(DBPN::terms);
    // If the last party's card says 30 days and the form 60, the 60 were chosen and stay for the
    // new party. Had the form still said 30, the new party's terms would replace them.
    const bool were_chosen = !terms_before.empty() && !party_of_terms.empty()
        && terms_before != find_record(DBCF::by_code(party_of_terms))[DBCF::payment];
    if (const auto party = find_record(DBCF::by_code(text(MOCF)))) {
        if (!were_chosen)
            set(DBPN::terms, party[DBCF::payment]);
        party_of_terms = text(MOCF);
        set(DBPN::agent, party[DBCF::CFAG]);
        if (type() == DBPN::intra_eu)
            set(DBPN::currency, party[DBCF::CFva]);
        propose_account(party[DBCF::CFsk]);
    }
    set(MOAP, try_to_fill_andoc(text(MOCF)));
    fill_mogistuff();
    // cond_pag_has_chngd throws the agreement away, so it is left out where the new party has the
    // same terms as before.
    if (terms_before.empty() || text(DBPN::terms) != terms_before)
        cond_pag_has_chngd();
}

std::int32_t JournalCard::head_reference_changed()
{
    // A blank reference passes; one that is given must belong to an item of this very party.
    if (!blank(MOAP) && !has_record(database::item_key(text(MOCF), text(MOAP))))
        return refusal::no_such_open_item;
    fill_mogistuff();
    return 0;
}

void JournalCard::cond_pag_has_chngd()
{
    // Emptied before the instalments are built, so they follow the new terms and not what was
    // agreed under the old ones.
    agreement = {};
    scadenze2form(entry());
    enable_mocn();
}

// Under one that moves no items, the invoice's own would stay open beside its money.
std::int32_t JournalCard::check_collection_reason(std::string_view code) const
{
    if (ChkCausCont(code, DBPN::general) != 0)
        return refusal::general_reason_needed;
    // Whether the other reason moves items matters only if this one opens an item; otherwise any
    // general reason will do.
    const bool settles
        = reason()[TBCC::open_items] != lcap::opens || moves_open_items(find_record(TBCC::by_code(code)));
    return settles ? 0 : refusal::collection_moves_no_items;
}

// What is paid in cash is settled at once.
bool JournalCard::is_paid_at_once(const Reason& reason) const
{
    const auto kind = rules::PaymentKind(find_record(TBPG::by_code((*this)[DBPN::terms]))[TBPG::CPtp]);
    // All three must hold: the reason has a CACD, it doesn't move open items itself, and the terms
    // are of the cash kind.
    return !reason.blank(TBCC::CACD) && !moves_open_items(reason) && kind == rules::PaymentKind::cash;
}

void JournalCard::enable_mocn()
{
    const bool at_once = is_paid_at_once(reason());
    allow({DBPN::collection_reason}, at_once);
    // While the invoice is paid at once, a reason that is already there stays and a blank one gets
    // the fixed code. Otherwise the field is emptied, so that no collection is left on an invoice
    // with other terms.
    if (!at_once || blank(DBPN::collection_reason))
        set(DBPN::collection_reason, at_once ? fixed_codes()[TBXF::takings_receipt_reason] : "");
}

// ---- Before the save

static std::string without_zeros(const std::string& number)
{
    // 0012 becomes 12. A number of zeros alone, such as 000, has no other digit to find, so the
    // cut falls at its end and leaves an empty text.
    return number.substr(std::min(number.find_first_not_of('0'), number.size()));
}

// 0012 on one paper is 12 on another. Those that were saved so before stay.
bool JournalCard::is_same_number(RecordView<DBPA::Stored> item) const
{
    const std::string number = (*this)[DBPN::document];
    if (item[DBPA::document] == number)
        return true;
    // With party and number unchanged since it was read, an entry matches on the exact text alone,
    // so 0012 stored beside 12 can still be saved. A blank number matches just another blank one.
    const bool is_as_stored = text(MOCF) == as_read.party && number == as_read.head[DBPN::document];
    return !is_as_stored && !number.empty() && without_zeros(item[DBPA::document]) == without_zeros(number);
}

// An unlinking may have let go of its own item since the entry was read.
bool JournalCard::is_registered_already() const
{
    // Only a reason that opens items can make a second one for the same document; entries dated up
    // to DUPA are not looked at either.
    if (reason()[TBCC::open_items] != lcap::opens || blank(MOCF)
        || (*this)[DBPN::date] <= company_status()[SYST::DUPA])
        return false;
    // The same number may come back in another year, so the search is limited to the year at the
    // head of the entry's own reference.
    const std::string year = own_reference().substr(0, DBPA::year.length);
    for (const auto& item : scan(DBPA::by_document(text(MOCF), year)))
        if (is_same_number(item)
            && (card->is_new()
                || (item[DBPA::entry] != card->id()
                    && !record_by_id<DBPN::Stored>(card->id())[DBPN::items_unlinked])))
            return true;
    return false;
}

// The supplier's paper and his mail may write its number in two ways. A credit note that lowers an invoice
// has no item of its own, but a row in that one's.
std::string JournalCard::question_about_same_purchase() const
{
    database::StoredEntry before, now;
    const Reason chosen = reason();
    // Without a window there is nobody to answer, and an entry that can't be converted has no
    // amount to compare.
    if (!window || !is_purchase(chosen) || !to_stored(entry(), now).ok())
        return {};
    const DayNumber day = database::document_date_of(now.head);
    const rules::Dec owed = database::owed_by(now);
    // Party, day and amount all as they were means that the question was put at an earlier save.
    // If one of them has changed, it is asked anew.
    const bool was_asked = !card->is_new() && text(MOCF) == as_read.party
        && day == database::document_date_of(as_read.head) && to_stored(as_read, before).ok()
        && owed == database::owed_by(before);
    if (was_asked || owed.sign() == 0)
        return {};
    const auto is_other = [this](std::int32_t entry) { return card->is_new() || entry != card->id(); };
    const auto question = [](const std::string& document) {
        return "Di questo fornitore è già registrato il documento " + document
            + ", dello stesso giorno e dello stesso importo. Vuoi registrare anche questo?";
    };
    // An invoice is sought among the supplier's items by day and amount, whatever its number,
    // since the number is what may be written differently.
    if (chosen[TBCC::open_items] == lcap::opens)
        for (const auto& item : scan(DBPA::by_document(text(MOCF), database::item_reference(day, {}))))
            if (item[DBPA::document_date] == day && in_account_currency(item[DBPA::total]) == owed
                && is_other(item[DBPA::entry]))
                return question(item[DBPA::document]);
    if (!moves_open_items(chosen) || blank(MOAP))
        return {};
    const auto item = find_record(database::item_key(text(MOCF), text(MOAP)));
    // The credit note is sought among the rows of the item it lowers. Rows of the entry itself are
    // passed over, and so are those whose reason is no purchase.
    for (const auto& row : scan(DBRP::by_item(item[DBPA::number])))
        if (row[DBRP::date] == day && database::raised_by_row(row) == owed && is_other(row[DBRP::entry])
            && is_purchase(find_record(TBCC::by_code(row[DBRP::reason]))))
            return question(row[DBRP::document]);
    return {};
}

// Beside rows that are meant to be: another reason reverses those alone.
bool JournalCard::reverses_ordinary_rates() const
{
    const Reason chosen = reason();
    if (!is_purchase(chosen) || chosen[TBCC::vat_handling] != lcai::reverse_charge)
        return false;
    bool meant = false;
    bool ordinary = false;
    // Rows without VAT say nothing and are skipped. One row under reverse charge beside one at an
    // ordinary rate gives true; rows of one kind alone give false.
    for (const Row& row : rows())
        if (!row.blank(DBRN::vat))
            (line_of(row).terms().reverse_charge ? meant : ordinary) = true;
    return meant && ordinary;
}

static bool reverses(int handling)
{
    return handling == lcai::reverse_charge || handling == lcai::reverse_charge_by_code;
}

// Who sells under reverse charge asks for no VAT; the buyer owes it. So a code that says so needs a reason
// that integrates it, and the code on the supplier's own invoice has no rate to do that with.
static std::int32_t question_about(const VatRow& line, int type, int handling)
{
    // A row without a code or an amount, or whose code has nothing to do with reverse charge,
    // raises no question under any reason.
    const VatTerms terms = line.terms();
    if (line.vat_code.empty() || line.taxable.sign() == 0 || !terms.reverse_charge)
        return 0;
    if (reverses(handling))
        return terms.rate.sign() == 0 ? warning::reversed_without_vat : 0;
    return type == DBPN::intra_eu || handling == lcai::self_invoice ? 0 : warning::reversed_not_integrated;
}

// A stored entry was asked about.
std::int32_t JournalCard::question_about_reversal(const Row& row) const
{
    const Reason chosen = reason();
    const std::int32_t question
        = is_purchase(chosen) ? question_about(line_of(row), type(), chosen[TBCC::vat_handling]) : 0;
    // The stored rows are judged by the type and handling of their time. One of them with the same
    // question is enough to keep it from being put again.
    const bool was_asked = std::ranges::any_of(as_read.vat_rows, [&](const VatRow& line) {
        return question_about(line, as_read.head[DBPN::type], as_read.head[DBPN::vat_handling]) == question;
    });
    return was_asked ? 0 : question;
}

// A purchase in the EU owes its VAT whatever the reason says.
bool JournalCard::reverses_against_reason() const
{
    const Reason chosen = reason();
    // A stored entry comes up again only when its reason was changed, not at every save.
    return type() == DBPN::intra_eu && is_purchase(chosen) && chosen[TBCC::vat_handling] == lcai::ordinary
        && (card->is_new() || as_read.head[DBPN::reason] != (*this)[DBPN::reason]);
}

// The note has VAT in its total and its invoice none, or the other way round.
static bool is_credited_otherwise(const JournalEntry& note)
{
    const bool names_item = !note.open_item.empty();
    // With VAT owed, the note is odd if its invoice had none. A note that names no item gets this
    // far only if its reason is a credit note's.
    if (vat_owed(note).sign() != 0)
        return (names_item || is_credit_note(find_record(TBCC::by_code(note.head[DBPN::reason]))))
            && was_invoiced_without_vat(note.party, note.open_item);
    if (!names_item)
        return false;
    const auto item = find_record(database::item_key(note.party, note.open_item));
    const int handling = find_record(TBCC::by_code(item[DBPA::reason]))[TBCC::vat_handling];
    // Here the note owes no VAT though its rows have some, while the item it lowers was stored
    // with VAT: the opposite case.
    return vat_of(note).sign() != 0 && in_account_currency(item[DBPA::vat]).sign() != 0
        && handling != lcai::reverse_charge_by_code;
}

// A stored one was asked about.
bool JournalCard::credits_vat_otherwise() const
{
    const JournalEntry note = entry();
    // The question is dropped only if party and item are the same and the stored note already
    // raised it; another item brings it back.
    return is_credited_otherwise(note)
        && !(note.party == as_read.party && note.open_item == as_read.open_item
            && is_credited_otherwise(as_read));
}

// Its reason turns the sign already: with a minus it is one more invoice.
bool JournalCard::is_credited_with_minus() const
{
    const auto has_minus = [](const JournalEntry& note) {
        // Under a credit note's reason, -100.00 taxable with -22.00 VAT makes -122.00 and is
        // noticed; the same amounts under an invoice's reason are not.
        return is_credit_note(find_record(TBCC::by_code(note.head[DBPN::reason])))
            && (taxable_of(note) + vat_of(note)).sign() < 0;
    };
    return has_minus(entry()) && !has_minus(as_read);
}

static std::int32_t warning_about_charged_vat(const JournalEntry& invoice)
{
    const int kind = find_record(TBCC::by_code(invoice.head[DBPN::reason]))[TBCC::kind];
    const bool is_invoice = kind == lcat::purchase_invoice || kind == lcat::sales_invoice;
    // Invoices that owe no VAT and entries of other kinds, such as credit notes, give 0 without a
    // look at the party.
    return is_invoice && vat_owed(invoice).sign() > 0
        ? warning_about_vat(find_record(DBCF::by_code(invoice.party)))
        : 0;
}

// Said before there are rows: the other type has a card of its own.
std::int32_t JournalCard::check_type_of_purchase() const
{
    const Reason chosen = reason();
    const auto party = find_record(DBCF::by_code(text(MOCF)));
    if (!is_purchase(chosen) || !party)
        return 0;
    // An EU purchase is questioned if the party is outside the union or Italian. An ordinary
    // invoice is questioned the other way round, if its reason reverses the VAT and the party is
    // in the EU.
    if (type() == DBPN::intra_eu)
        return is_outside_union(party)              ? warning::outside_purchase_as_eu
            : party[DBCF::CFCI] == italian_iso_code ? warning::italian_purchase_as_eu
                                                    : 0;
    return reverses(chosen[TBCC::vat_handling]) && is_intra_eu(party) ? warning::eu_purchase_as_invoice : 0;
}

// Another one without a number would be the same document.
std::int32_t JournalCard::check_number()
{
    // It concerns new invoices whose reason opens an item; all others count as numbered. The
    // answer may still let the blank number through.
    const bool has_number = !is_invoice() || !card->is_new() || reason()[TBCC::open_items] != lcap::opens
        || !blank(DBPN::document);
    return has_number ? 0 : norvo::ask_before_save(*this, MGetString(text_id::PNND), DBPN::document);
}

// What is paid at once is the whole invoice, less what is withheld from a payee.
static bool would_be_overpaid(RecordView<DBPA::Stored> item)
{
    const rules::Dec total = in_account_currency(item[DBPA::total]);
    // With a total of 100, a balance of 70 and 20 still withheld, -10 is left: paying the whole
    // would be too much. With a balance of 80 it comes to 0 and passes. Comparing signs makes this
    // work for negative totals as well.
    const rules::Dec left = in_account_currency(item[DBPA::balance]) - total + withheld_from_item(item).left;
    return total.sign() != 0 && left.sign() == -total.sign();
}

// A credit note that names no item lowers none, though there is one. A stored entry was asked about.
bool JournalCard::lowers_no_item() const
{
    // Asked again once the party or the reason has changed, or if the entry named an item when it
    // was read.
    const bool is_as_stored = !card->is_new() && text(MOCF) == as_read.party && as_read.open_item.empty()
        && (*this)[DBPN::reason] == as_read.head[DBPN::reason];
    if (is_as_stored || !blank(MOAP) || blank(MOCF) || reason()[TBCC::open_items] != lcap::lowers)
        return false;
    // One item with a positive total is enough, whether or not any of it is still open.
    for (const auto& item : scan(DBPA::by_document(text(MOCF))))
        if (in_account_currency(item[DBPA::total]).sign() > 0)
            return true;
    return false;
}

// Of a payee's item, once its invoice owes another amount. The fee follows that.
static rules::Dec withheld_then(
    RecordView<DBPA::Stored> item, const rules::Dec& owed_before, const rules::Dec& owed_now)
{
    Withheld withheld = withheld_from_item(item);
    // All three are brought to the new amount before still_withheld weighs them. The amount owed
    // before can't be zero here, because payments_exceed_invoice returns earlier if it is.
    for (rules::Dec* amount : {&withheld.by_invoice, &withheld.left, &withheld.contributions})
        *amount = rules::share(*amount, owed_now, owed_before);
    return still_withheld(item, withheld);
}

// What was paid at once follows the invoice.
std::int32_t JournalCard::payments_exceed_invoice() const
{
    const auto item = find_record(database::item_key(text(MOCF), own_reference()));
    database::StoredEntry before;
    database::StoredEntry now;
    // The comparison needs the entry's own item, the same party as before and both versions
    // converted. An entry that names another item or has a collection is left out.
    if (!item || !blank(MOAP) || !blank(DBPN::collection_reason) || as_read.head[DBPN::collection] != 0
        || text(MOCF) != as_read.party || !to_stored(as_read, before).ok() || !to_stored(entry(), now).ok())
        return 0;
    const rules::Dec owed = database::owed_by(before);
    const rules::Dec less = owed - database::owed_by(now);  // now it may be nothing
    // Only an invoice that shrinks can fall below what was paid; a minus on both sides counts as
    // shrinking too.
    if (less.sign() == 0 || less.sign() != owed.sign())
        return 0;
    // Owed 100 with a balance of 40 means 60 paid. If the invoice now owes 50, less is 50 and left
    // is -10, so more was paid than it is worth.
    const rules::Dec paid = owed - in_account_currency(item[DBPA::balance]);
    const rules::Dec left = owed - paid - less;
    if (paid.sign() != owed.sign())
        return 0;
    // For a payee, what is withheld counts as well. Owed 100 with 20 withheld and 80 paid, then
    // lowered to 90: 10 is left but 18 would be withheld, so he has 8 too much although the
    // invoice itself isn't overpaid.
    if ((left - withheld_then(item, owed, owed - less)).sign() != -owed.sign())
        return 0;
    return left.sign() == -owed.sign() ? warning::invoice_below_paid : warning::payee_has_more;
}

std::int32_t JournalCard::check_invoice()
{
    if (type() == DBPN::invoice && blank(MOCF))
        return refuse_at(MOCF, refusal::party_needed);
    if (copied && !is_credit_note(reason())
        && find_record(DBCF::by_code(text(MOCF)))[any_card::deleted])  // nobody could enter his money
        return refuse_at(MOCF, refusal::code_deleted);
    if (is_registered_already())
        return refuse_at(DBPN::document,
            blank(DBPN::document) ? refusal::document_without_number : refusal::document_registered);
    // Instalments that were merely proposed pass even if PASB isn't zero; those typed by a person
    // have to add up.
    if (instalments_typed && in_account_currency((*this)[PASB]).sign() != 0)
        return refuse_at(SCIM, refusal::instalments_differ, 1);
    return 0;
}

std::int32_t JournalCard::ask_about_invoice()
{
    if (const std::int32_t answer
        = norvo::ask_before_save(*this, question_about_same_purchase(), DBPN::document))
        return answer;
    const std::int32_t charged_vat = warning_about_charged_vat(entry());
    // The same warning about the same party was given when the entry was saved before. Another
    // party or another warning asks again.
    const bool was_asked = text(MOCF) == as_read.party && charged_vat == warning_about_charged_vat(as_read);
    // Each condition is worked out while the table is built, before the first question appears.
    // The questions then come in this order, and the first answer other than 0 ends the save.
    const struct {
        bool arises;
        std::int32_t question;
        FieldId field;
        int row = 0;
    } questions[] = {
        {is_credited_with_minus(), warning::credited_with_minus, DBRN::taxable, 1},
        {card->is_new() && gives_back_vat_that_waits(reason(), text(MOCF), text(MOAP)),
            warning::vat_still_waits, DBPN::reason},
        {credits_vat_otherwise(), warning::credited_otherwise, DBPN::reason},
        {card->is_new() && reverses_ordinary_rates(), warning::ordinary_rate_reversed, DBPN::reason},
        {reverses_against_reason(), warning::eu_purchase_not_reversed, DBPN::reason},
        {charged_vat != 0 && !was_asked, charged_vat, DBPN::reason},
        {lowers_no_item(), warning::no_item_lowered, MOAP},
        {is_integrated_already(entry()) && !is_integrated_already(as_read), warning::integrated_already,
            DBPN::document},
    };
    for (const auto& [arises, question, field, row] : questions)
        if (const std::int32_t answer = arises ? ask_before_save(question, field, row) : 0)
            return answer;
    for (const Row& row : rows())
        if (const std::int32_t answer
            = norvo::ask_before_save(*this, question_about_vat(row), DBRN::vat, row.number()))
            return answer;
    // The first row with a question speaks for the others: its answer ends the method, so a long
    // invoice doesn't ask row by row.
    for (const Row& row : rows())
        if (const std::int32_t question = question_about_reversal(row))
            return ask_before_save(question, DBRN::vat_code, row.number());
    return 0;
}

std::int32_t JournalCard::ask_about_money_of_invoice()
{
    // Only the first of the agreed payments gives its warning, so one question stands for them
    // all.
    if (!agreed_payments.empty())
        if (const std::int32_t answer = ask_before_save(agreed_payments.front().warning, MOAP))
            return answer;
    // What follows compares with the entry as it was stored, which a new one doesn't have.
    if (card->is_new())
        return 0;
    if (leaves_document_behind())
        if (const std::int32_t answer = ask_before_save(warning::document_stays, DBRN::taxable, 1))
            return answer;
    if (const std::int32_t question = payments_exceed_invoice())
        if (const std::int32_t answer = ask_before_save(question, DBRN::taxable, 1))
            return answer;
    // Matters when a stored sale is switched to a reason that defers VAT: bills may have been paid
    // on it without naming it while its VAT did not yet wait.
    const bool begins_to_wait = database::defers_vat(reason()[TBCC::vat_handling])
        && !database::defers_vat(as_read.head[DBPN::vat_handling]) && !is_purchase(reason());
    if (begins_to_wait && may_have_unnamed_money(text(MOCF), own_reference()))
        if (const std::int32_t answer = ask_before_save(warning::bills_may_be_paid, DBPN::reason))
            return answer;
    // The invoice gets its collection only now, so money that already came in on its item would be
    // counted beside the full amount.
    const bool is_paid_now = !blank(DBPN::collection_reason) && as_read.head[DBPN::collection] == 0;
    if (is_paid_now && would_be_overpaid(find_record(database::item_key(text(MOCF), own_reference()))))
        if (const std::int32_t answer = ask_before_save(warning::item_overpaid, DBPN::terms))
            return answer;
    return 0;
}

}
