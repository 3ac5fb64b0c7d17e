// The open items and the deferred VAT that an entry names.
#include "common/journal.h"
#include "database/bill_costs.h"
#include "database/item_rows.h"
#include "database/records.h"
#include "norvo/accounting/account_rows.h"
#include "norvo/accounting/bill_money.h"
#include "norvo/accounting/journal/general_rows.h"
#include "norvo/accounting/journal/journal.h"
#include "norvo/accounting/journal/money_on_account.h"
#include "norvo/cards/card_window.h"
#include "norvo/cards/list_logic.h"
#include "norvo/cards/opening.h"
#include "norvo/session/company_records.h"
#include "norvo/session/registry.h"
#include "records/DBEF.h"
#include "records/DBFD.h"
#include "records/DBRD.h"
#include "records/DBRP.h"
#include "rules/awaited_vat.h"
#include "rules/money.h"

#include <limits>
#include <map>
#include <set>
#include <span>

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
        for (const auto& place : DBEF::document)
            if (const auto document = bill[place];
                !bill[DBEF::paid] && !document.blank(DBEF::Document::reference))
                add(find_record(database::item_key(bill[DBEF::party],
                    database::item_reference(
                        document[DBEF::Document::date], document[DBEF::Document::reference]))));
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

namespace {

struct PaidInvoice {
    Filed<DBFD::Stored> document;
    Filed<DBPA::Stored> item;
    rules::Dec paid;                  // by all rows that name it beside its party
    std::set<std::int32_t> of_bills;  // whose rows on the item are these
    rules::Dec collected;             // the money of its bills, which had closed the item
};

}

// How much of a payment, with these rows, is bills.
static rules::Dec bills_in(const std::string& reason, std::span<const Record<DBRN::Stored>> rows,
    const PaidInvoice& invoice, const rules::Dec& paid)
{
    return database::paid_by_bills(
        reason, rows, invoice.item[DBPA::party], reference_of(invoice.item), paid, fixed_codes());
}

// A payment in hand, without its rows. A new one has no number yet, and comes last of its day.
static database::StoredEntry payment_of(std::int32_t entry, DayNumber day)
{
    database::StoredEntry payment;
    payment.head.set(DBPN::type, DBPN::general)
        .set(DBPN::date, day)
        .set(DBPN::number, entry != 0 ? entry : std::numeric_limits<std::int32_t>::max());
    return payment;
}

// Below 0 where it goes back.
static rules::Dec money_of_bill(const auto& row, const Reason& reason)
{
    const rules::Dec money = row[row.blank(DBRN::credit) ? DBRN::debit : DBRN::credit];
    return reason[TBCC::open_items] == lcap::raises ? -money : money;
}

// Of this invoice's bills, by a stored entry.
static rules::Dec collected_by(const database::StoredEntry& entry, std::int32_t document)
{
    const Reason reason = find_record(TBCC::by_code(entry.head[DBPN::reason]));
    rules::Dec money;
    for (const auto& row : entry.rows)
        if (!row[DBRN::no_vat_line] && row[DBRN::deferred_document] == document)
            money = money + money_of_bill(row, reason);
    return money;
}

// Below 0 where it gives some back.
static rules::Dec withheld_by_note(std::int32_t note)
{
    rules::Dec withheld;
    for (const auto& fee : scan(DBPM::by_entry(note)))
        withheld = withheld + database::withheld_by(fee).left;
    return withheld;
}

// With the payment in hand: what the marks of its bills haven't taken off already is a row of its own.
static database::ItemBills::OpenItem item_with(const database::StoredEntry& typed, const PaidInvoice& invoice)
{
    const std::int32_t entry = typed.number();
    database::ItemBills::OpenItem item;
    ignore(read_card(invoice.item[DBPA::number], item), "without its rows nothing is told apart");
    rules::Dec rest = invoice.paid;
    std::erase_if(item.rows, [&](const auto& row) {
        const bool is_own = row[DBRP::entry] == entry;
        const bool is_of_bill = (is_own || row[DBRP::entry] == 0)
            && invoice.of_bills.contains(
                is_own ? row[DBRP::bill] : database::marked_bill(row, invoice.item, fixed_codes()));
        if (is_of_bill)
            rest = rest + database::raised_by_row(row);
        return is_own && !is_of_bill;
    });
    item.rows.emplace_back()
        .set(DBRP::entry, entry)
        .set(DBRP::date, typed.head[DBPN::date])
        .set(DBRP::reason, typed.head[DBPN::reason])
        .set(DBRP::amount, rules::in_both(rest))
        .set(DBRP::lowers);
    return item;
}

// Money of an invoice's bills frees none of its VAT while it only makes up for what had gone back, nor where
// it came before the invoice, or once all was due.
static std::set<std::int32_t> entries_with_bills_of(std::int32_t document)
{
    std::set<std::int32_t> entries;
    for (const std::string& account : database::accounts_of_bills(fixed_codes()))
        each_row_of_account(account, [&](const auto& row) {
            if (!row[DBRN::no_vat_line] && row[DBRN::deferred_document] == document)
                entries.insert(row[DBRN::entry]);
            return true;
        });
    return entries;
}

// What the payment in hand frees of the VAT that waits for it, after those before it: the save works it out
// in the same way.
static rules::Dec vat_freed(const database::StoredEntry& typed, const PaidInvoice& invoice,
    const rules::Dec& paid, database::MoneyOfPayees& payees)
{
    const std::int32_t entry = typed.number();
    const database::PlaceOfPayer place = database::place_of_payer(typed.head);
    const database::PayeesMoney& of_payee
        = payees.of({invoice.item[DBPA::party], reference_of(invoice.item)});
    const auto carried_by = [&](std::int32_t payer) {
        const auto carried = of_payee.carried.find(payer);
        return carried == of_payee.carried.end() ? rules::Dec() : carried->second;
    };
    const auto comes_later = [&](std::int32_t payer) {
        return payer != 0 && database::place_of_payer(find_record(DBPN::by_number(payer))) > place;
    };
    const auto& document = invoice.document;
    if (document[DBFD::entry] != 0 && typed.head[DBPN::date] < document[DBFD::date])
        return {};  // falls due with the invoice
    const rules::Dec whole_vat = in_account_currency(document[DBFD::vat]);
    rules::AwaitedVat awaited {
        in_account_currency(document[DBFD::taxable]) + whole_vat - of_payee.withheld.by_invoice, whole_vat};
    std::map<std::int32_t, rules::Dec> freed;
    bool may_have_idle_payers = false;
    for (const auto& row : scan(DBRD::by_document(document[DBFD::number]))) {
        const rules::Dec vat = in_account_currency(row[DBRD::vat]);
        const std::int32_t payer = row[DBRD::entry];
        const bool has_moved = payer == entry && row[DBRD::date] != typed.head[DBPN::date];
        may_have_idle_payers
            |= has_moved || payer == document[DBFD::entry] || vat.sign() == -whole_vat.sign();
        if (payer != entry && !comes_later(payer))
            freed[payer] = freed[payer] + vat;
    }
    const auto status = company_status();
    const DayNumber fixed_to = std::max(status[SYST::settled_to], status[SYST::journal_printed_to]);
    // Worked out again from the money before it, as long as its period is open.
    const bool carries_earlier = document[DBFD::date] > fixed_to && freed.erase(document[DBFD::entry]) != 0;
    std::vector<Record<DBRP::Stored>> others;
    for (const auto& row : scan(DBRP::by_item(invoice.item[DBPA::number])))
        if (row[DBRP::entry] != 0
                ? row[DBRP::entry] != entry
                : !invoice.of_bills.contains(database::marked_bill(row, invoice.item, fixed_codes())))
            others.push_back(row);
    auto received = database::money_by_entries(others, fixed_codes());
    const rules::Dec without_entry = received[0] - of_payee.carried_untold;
    received.erase(0);
    std::map<std::int32_t, rules::Dec> collected;
    std::map<database::PlaceOfPayer, database::StoredEntry> payers;
    const auto add_payer = [&](std::int32_t payer) {
        database::StoredEntry other;
        if (payer == 0 || comes_later(payer) || !read_card(payer, other).ok())
            return;
        collected[payer] = collected_by(other, document[DBFD::number]);
        if (received.contains(payer) || collected[payer].sign() != 0)
            payers[database::place_of_payer(other.head)] = std::move(other);
    };
    for (const auto& [payer, money] : received)
        add_payer(payer);
    may_have_idle_payers |= std::ranges::any_of(
        received, [&](const auto& payer) { return payer.second.sign() == -awaited.amount.sign(); });
    if (may_have_idle_payers && document[DBFD::register_kind] != lrvt::purchases)
        for (const std::int32_t payer : entries_with_bills_of(document[DBFD::number]))
            if (payer != entry && !received.contains(payer) && !freed.contains(payer))
                add_payer(payer);
    rules::Dec untold;
    for (const auto& [payer, vat] : freed)
        if (!received.contains(payer)) {
            add_payer(payer);
            if (collected[payer].sign() == 0)
                untold = untold + vat;
        }
    if (without_entry.sign() == awaited.amount.sign())
        awaited.begin_with(without_entry, untold);
    else
        awaited.free(untold);
    std::vector<std::int32_t> in_order;
    for (const auto& [its_place, other] : payers)
        in_order.push_back(other.number());
    in_order.push_back(entry);
    database::ItemBills::OpenItem item = item_with(typed, invoice);
    std::erase_if(item.rows, [&](const auto& row) {  // the entry in hand may have had another date
        return row[DBRP::entry] != entry && comes_later(row[DBRP::entry]);
    });
    auto costs = bill_costs_by_entries(item, in_order);
    rules::Dec to_give_back = of_payee.withheld.by_invoice;
    for (const auto& [its_place, other] : payers) {  // the one in hand may have stood before them
        const bool stays = other.head[DBPN::date] <= fixed_to && !carries_earlier;
        const std::int32_t payer = other.number();
        const rules::Dec money = received[payer] - carried_by(payer);
        if (other.head[DBPN::type] == DBPN::general) {
            const rules::Dec bills = bills_in(other.head[DBPN::reason], other.rows, invoice, money);
            const rules::Dec its_own
                = database::without_bill_costs(money - bills, costs[payer]) + collected[payer];
            stays ? awaited.receive(its_own, freed[payer]) : static_cast<void>(awaited.pay(its_own));
        } else {
            const rules::Dec own = withheld_by_note(payer);
            const rules::Dec given_back = own.sign() < 0 ? rules::no_more_than(to_give_back, -own) : -own;
            to_give_back = to_give_back - given_back;
            const rules::Dec its_own = money - given_back;
            const rules::Dec vat = -other.head[DBPN::vat];
            stays ? awaited.credit(its_own, vat, freed[payer])
                  : static_cast<void>(awaited.credit(its_own, vat));
        }
    }
    return awaited.pay(
        database::without_bill_costs(paid - carried_by(entry), costs[entry]) + invoice.collected);
}

static Filed<DBPA::Stored> item_of(RecordView<DBFD::Stored> document)
{
    return find_record(
        DBPA::by_document(document[DBFD::party], document[DBFD::year], document[DBFD::document]));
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
void JournalCard::propose_vat_of_bills()
{
    const auto document = find_record(DBFD::by_number((*this)[DBPN::deferred_document]));
    rules::Dec money;
    for (const Row& row : rows())
        if (row.blank(DBRN::open_item) && collects_bills(row[DBRN::debit_account], row[DBRN::credit_account]))
            money = money + money_of_bill(row, reason());
    if (money.sign() == 0) {
        vat_proposed = in_account_currency(document[DBFD::outstanding]);
    } else {
        const PaidInvoice invoice {document, item_of(document), {}, {}, money};
        const database::StoredEntry payment = payment_of(stored_number(), (*this)[DBPN::date]);
        auto payees = money_of_payees(payment);
        vat_proposed = vat_freed(payment, invoice, {}, payees);
    }
    set(DBPN::vat, *vat_proposed);
}

// Whether a stored entry has the VAT that was proposed, and so follows its money further on.
void JournalCard::recall_vat_of_bills()
{
    if (!is_general() || lock_reason != 0 || !names_own_document())
        return;
    const rules::Dec stored = (*this)[DBPN::vat];
    propose_vat_of_bills();
    set(DBPN::vat, stored);
}

// The document whose item is paid stands in the head, unless a person has named another.
void JournalCard::fill_mogistuff()
{
    if (!database::collects_vat(reason()[TBCC::vat_handling]))
        return;
    std::vector<PaidInvoice> invoices;
    const auto invoice_of = [&](const Filed<DBFD::Stored>& document) -> PaidInvoice& {
        auto known = std::ranges::find(
            invoices, document.id, [](const PaidInvoice& invoice) { return invoice.document.id; });
        if (known == invoices.end())
            known = invoices.insert(known, {document, item_of(document), {}, {}, {}});
        return *known;
    };
    const auto add = [&](const std::string& party, const std::string& reference, const rules::Dec& paid,
                         const std::vector<std::int32_t>& bills) {
        if (party.empty() || reference.empty())
            return;
        const auto key = database::item_key(party, reference);
        if (const auto document = find_record(KeyValue<DBFD::Stored> {DBFD::by_document.number, key.value})) {
            PaidInvoice& invoice = invoice_of(document);
            invoice.paid = invoice.paid + paid;
            invoice.of_bills.insert(bills.begin(), bills.end());
        }
    };
    const auto payments = item_payments();
    const auto bills_of = [&](const Row& row) {
        const auto found = std::ranges::find(payments, row.number(), &ItemPayment::row);
        return found == payments.end() ? std::vector<std::int32_t>() : found->bills;
    };
    if (is_invoice())
        add(text(MOCF), text(MOAP), {}, {});
    else if (is_general())
        for (const Row& row : rows()) {
            const std::string party = party_of(row);
            add(party, row[DBRN::open_item], -raised_by(general_row_of(row), party), bills_of(row));
            if (const std::int32_t number = invoice_of_bills_in(row)) {
                PaidInvoice& invoice = invoice_of(find_record(DBFD::by_number(number)));
                invoice.collected = invoice.collected + money_of_bill(row, reason());
            }
        }
    const std::int32_t shown = (*this)[DBPN::deferred_document];
    const auto is_shown = [&](const PaidInvoice& invoice) { return invoice.document.id == shown; };
    if (names_own_document() && std::ranges::none_of(invoices, is_shown)) {
        if (vat_proposed && (*this)[DBPN::vat] == *vat_proposed)
            propose_vat_of_bills();
        return;
    }
    document_of_items = invoices.empty() ? 0 : invoices.front().document.id;
    database::StoredEntry typed = payment_of(stored_number(), (*this)[DBPN::date]);
    typed.head.set(DBPN::reason, text(DBPN::reason));
    if (is_general())
        for (const Row& row : rows())
            typed.rows.emplace_back(row.record<DBRN::Stored>().bytes());
    if (lock_reason == 0) {  // else its item may have let go of it, and what it has freed stands on it
        set(DBPN::deferred_document, document_of_items);
        if (is_general()) {
            rules::Dec vat;
            auto payees = money_of_payees(typed);
            for (const PaidInvoice& invoice : invoices) {
                const rules::Dec bills = bills_in(text(DBPN::reason), typed.rows, invoice, invoice.paid);
                vat = vat + vat_freed(typed, invoice, invoice.paid - bills, payees);
            }
            set(DBPN::vat, vat);
        }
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
