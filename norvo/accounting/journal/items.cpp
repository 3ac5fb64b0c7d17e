// The open items and the deferred VAT that an entry names.
#include "common/journal.h"
#include "database/item_rows.h"
#include "database/records.h"
#include "norvo/accounting/bill_money.h"
#include "norvo/accounting/bills_at_bank.h"
#include "norvo/accounting/journal/general_rows.h"
#include "norvo/accounting/journal/journal.h"
#include "norvo/accounting/journal/money_on_account.h"
#include "norvo/cards/card_window.h"
#include "norvo/cards/list_logic.h"
#include "norvo/cards/opening.h"
#include "norvo/session/registry.h"
#include "records/DBEF.h"
#include "records/DBFD.h"
#include "rules/money.h"

namespace norvo {

using namespace journal;

static bool is_open(RecordView<DBPA::Stored> item)
{
    return in_account_currency(item[DBPA::balance]).sign() != 0;
}

std::string JournalCard::party_of(const Row& row) const
{
    for (const Account& side : {DBRN::debit_account, DBRN::credit_account})
        if (database::is_party(row[side]))
            return row[side];
    return {};
}

std::string JournalCard::own_reference() const
{
    return database::item_reference(database::document_date_of(head()), (*this)[DBPN::document]);
}

bool JournalCard::current_row_collects_bills() const
{
    return is_general()
        && collects_bills(rows().current()[DBRN::debit_account], rows().current()[DBRN::credit_account]);
}

// A reason that moves open items names the bank or the cash on one side, and leaves the other to the party.
std::string JournalCard::awaited_party(Code column) const
{
    const Reason chosen = reason();
    const bool debited = column == DBRN::debit_account.id;
    const std::string money = chosen[debited ? TBCC::CAA[0] : TBCC::CAD[0]];
    const std::string party = chosen[debited ? TBCC::CAD[0] : TBCC::CAA[0]];
    if (!is_general() || !moves_open_items(chosen) || money.empty() || database::is_party(money)
        || !(party.empty() || database::is_party(party)))
        return {};
    const bool lowers = chosen[TBCC::open_items] == lcap::lowers;
    return debited == lowers ? "F" : "C";
}

std::string JournalCard::current_party() const
{
    return is_general() ? party_of(rows().current()) : is_invoice() ? text(MOCF) : "";
}

// Those whose VAT waits for the money of bills, and those whose bills aren't paid yet.
static std::vector<RecordSpec> items_with_bills(std::int32_t entry)
{
    std::vector<RecordSpec> items;
    const auto add = [&](const Filed<DBPA::Stored>& item) {
        if (item.id != 0 && std::ranges::find(items, item.id, &RecordSpec::id) == items.end())
            items.push_back({item.id});
    };
    for (const auto& invoice : invoices_awaiting_money(entry))
        add(find_record(
            DBPA::by_document(invoice[DBFD::party], invoice[DBFD::year], invoice[DBFD::document])));
    for (const auto& bill : scan(DBEF::by_number()))
        if (!bill[DBEF::paid])
            for (const PartOfBill& part : instalments_in(bill))
                add(find_record(database::item_key(bill[DBEF::party], part.reference)));
    return items;
}

// What is still open comes first. A row that collects bills is offered their invoices.
static std::vector<RecordSpec> items_on_offer()
{
    const CardWindow* window = open_card_window(*getnamedarchinfo(DBPN::code));
    const JournalCard* entry = window ? &static_cast<const JournalCard&>(*window->card.logic) : nullptr;
    const std::string party = entry ? entry->current_party() : "";
    std::vector<RecordSpec> open;
    if (entry && entry->current_row_collects_bills())
        open = items_with_bills(entry->stored_number());
    std::vector<RecordSpec> settled;
    if (!party.empty())
        for (const auto& item : scan(DBPA::by_document(party)))
            (is_open(item) ? open : settled).push_back({item.id});
    open.insert(open.end(), settled.begin(), settled.end());
    return open;
}

void items_lookup(ListLogic& list)
{
    list.archive = DBPA::code;
    list.offered = items_on_offer;
    list.none_offered = MGetString(text_id::PNNP);
    list.value = [](ConstBytes item) { return reference_of(RecordView<DBPA::Stored>(item)); };
    list.tone = [](ConstBytes item) {
        return is_open(RecordView<DBPA::Stored>(item)) ? RowTone() : RowTone::greyed;
    };
}

static constexpr std::string_view on_account = "In acconto";  // a line that is no item

// For who sees them.
void JournalCard::list_open_items(const std::string& party)
{
    Rows& table = rows_of(ITRF);
    table.clear();
    if (party.empty() || !window)
        return;
    for (const auto& item : scan(DBPA::by_document(party))) {
        if (!is_open(item))
            continue;
        Row& row = table.add();
        row.set(ITRF, reference_of(item));
        row.set(ITSA, item[DBPA::balance]);
    }
    const auto [known, is_new] = paid_on_account.try_emplace(party);
    if (is_new)
        known->second = money_on_account(party, {});
    if (const rules::Dec& money = known->second; money.sign() > 0) {
        Row& row = table.add();
        row.set(ITRF, on_account);
        row.set(ITSA, rules::in_both(-money));
    }
    table.go_to(table[1]);
}

void JournalCard::take_clicked_item()
{
    const std::string reference = rows_of(ITRF).current()[ITRF];
    const std::string party = current_party();
    const FieldId wanted = is_general() ? FieldId(DBRN::open_item) : FieldId(MOAP);
    const Code place = is_general() ? id("GENR") : type() == DBPN::invoice ? id("IVAH") : id("CEEH");
    const FormHandle sheet = object_form(record, place);
    if (reference.empty() || reference == on_account || !sheet || FMLocked(*sheet))
        return;
    if (!allowed(wanted))
        return platform::beep();
    Row& row = rows().current();
    holder->go_to(wanted, row.number());
    Kt2DataItem reached;
    // Who has just typed another party sees his items only now.
    if (current_party() != party || FMKt2DataItem(*sheet, 0, reached) < 0 || reached.id != wanted)
        return;
    if (FMStringToField(*sheet, reference).ok() && is_general())
        holder->go_to(DBRN::debit, row.number());
}

// What the posting makes due of waiting VAT: it is tried, and nothing is stored. None while the entry can't
// be posted, nor while others write and nobody is to wait for them.
static rules::Dec vat_made_due(database::StoredEntry payment, WhileOthersWrite then)
{
    payment.head.set(DBPN::deferred_document, 0).set(DBPN::vat, rules::Dec());
    return check_card(payment, &payment, then).ok() ? payment.head[DBPN::vat] : rules::Dec();
}

// Rows are told whose money they are, as the save will be.
Result JournalCard::typed_payment(database::StoredEntry& payment) const
{
    JournalEntry typed = entry();
    if (card->is_new())
        typed.head.set(DBPN::number, 0);
    const auto payments = item_payments();
    for (std::size_t place = 0; const Row& row : rows()) {
        const auto money = std::ranges::find(payments, row.number(), &ItemPayment::row);
        if (money != payments.end() && !money->bills.empty())
            typed.rows[place].bill = money->bills.front();
        ++place;
    }
    return to_stored(typed, payment);
}

// Of a row that collects bills and says for which invoice.
std::int32_t JournalCard::invoice_of_bills_in(const Row& row) const
{
    const std::string reference = row[DBRN::open_item];
    if (reference.empty() || !collects_bills(row[DBRN::debit_account], row[DBRN::credit_account]))
        return 0;
    const auto [known, is_new] = invoices_of_bills.try_emplace(reference, 0);
    if (is_new)
        known->second = std::max(invoice_of_bill(reference, stored_number()).code, 0);
    return known->second;
}

// A document that no row names is there for the money of a bill, and falls due by it; without amounts, all
// that is left of it.
void JournalCard::propose_vat_of_bills(WhileOthersWrite then)
{
    const auto document = find_record(DBFD::by_number((*this)[DBPN::deferred_document]));
    vat_proposed = in_account_currency(document[DBFD::outstanding]);
    database::StoredEntry payment;
    if (typed_payment(payment).ok()) {
        std::erase_if(payment.rows, [](const auto& row) {
            return !row.blank(DBRN::open_item) || (row.blank(DBRN::debit) && row.blank(DBRN::credit))
                || !collects_bills(row[DBRN::debit_account], row[DBRN::credit_account]);
        });
        for (auto& row : payment.rows)
            row.set(DBRN::deferred_document, document.id);
        if (!payment.rows.empty())
            vat_proposed = vat_made_due(payment, then);
    }
    set(DBPN::vat, *vat_proposed);
}

// Whether a stored entry has the VAT that was proposed, and so follows its money further on.
void JournalCard::recall_vat_of_bills()
{
    if (!is_general() || lock_reason != 0 || !names_own_document())
        return;
    const rules::Dec stored = (*this)[DBPN::vat];
    propose_vat_of_bills(WhileOthersWrite::wait);
    set(DBPN::vat, stored);
}

// Whose VAT waits, by the cards of deferred VAT.
std::vector<std::int32_t> JournalCard::paid_documents() const
{
    std::vector<std::int32_t> documents;
    const auto add = [&](const std::string& party, const std::string& reference) {
        if (party.empty() || reference.empty())
            return;
        const auto key = database::item_key(party, reference);
        if (const auto document = find_record(KeyValue<DBFD::Stored> {DBFD::by_document.number, key.value}))
            documents.push_back(document.id);
    };
    if (is_invoice())
        add(text(MOCF), text(MOAP));
    else if (is_general())
        for (const Row& row : rows()) {
            add(party_of(row), row[DBRN::open_item]);
            if (const std::int32_t document = invoice_of_bills_in(row))
                documents.push_back(document);
        }
    return documents;
}

// The document whose item is paid stands in the head, unless a person has named another.
void JournalCard::fill_mogistuff(WhileOthersWrite then)
{
    if (!database::collects_vat(reason()[TBCC::vat_handling]))
        return;
    const std::vector<std::int32_t> documents = paid_documents();
    if (names_own_document() && std::ranges::count(documents, (*this)[DBPN::deferred_document]) == 0) {
        if (vat_proposed && (*this)[DBPN::vat] == *vat_proposed)
            propose_vat_of_bills(then);
        return;
    }
    document_of_items = documents.empty() ? 0 : documents.front();
    if (lock_reason == 0)  // else its item may have let go of it, and what it has freed stands on it
        set(DBPN::deferred_document, document_of_items);
    if (lock_reason == 0 && is_general() && is_editable) {
        database::StoredEntry payment;
        const bool frees = !documents.empty() && typed_payment(payment).ok();
        set(DBPN::vat, frees ? vat_made_due(payment, then) : rules::Dec());
    }
    enable_mofd_stuff(true);
}

static void open_item_card(const std::string& party, const std::string& reference)
{
    const auto item = find_record(database::item_key(party, reference));
    if (!item || !open_form_from_key(DBPA::code, 1, std::to_string(item.id)))
        platform::beep();
}

void JournalCard::apri_pa_from_pnt() const
{
    if (!is_invoice() || reason()[TBCC::open_items] != lcap::opens)
        return platform::beep();
    open_item_card(text(MOCF), own_reference());
}

void JournalCard::apri_pa_from_pnr() const
{
    if (is_general() ? !names_item(rows().current()) : !is_invoice() || !moves_open_items(reason()))
        return platform::beep();
    open_item_card(current_party(), is_invoice() ? text(MOAP) : rows().current()[DBRN::open_item]);
}

}
