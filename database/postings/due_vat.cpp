/*
 * Shares out an invoice's deferred VAT over the entries that pay, credit or name it, and rewrites
 * both the invoice's rows and the VAT moves inside those entries. The free functions tell how much
 * money an entry brings to which invoice, directly or through bills. `follow` needs the public
 * fields set first; it gathers the payers, corrects their money for withholding and bill costs,
 * and lets them draw in turn on two running balances, `awaited` for VAT due and `deductible` for
 * what moves in the ledger. Its order matters, since a draw depends on what earlier ones left.
 */
#include "database/postings/due_vat.h"

#include "common/journal.h"
#include "common/ledger.h"
#include "common/lists.h"
#include "database/bill_costs.h"
#include "database/item_rows.h"
#include "records/TBCC.h"
#include "rules/money.h"

#include <utility>

namespace database {

using rules::Dec;
using rules::in_account_currency;

// A debt that falls is money paid, so the sign turns: a debt of -100 adds 100 to its invoice, one
// of 30 takes 30 away. Debts without a reference, or whose party and reference match no record,
// are left out.
std::map<std::int32_t, Dec> documents_paid_by(Books& books, const StoredEntry* entry)
{
    std::map<std::int32_t, Dec> paid;
    if (!moves_open_items(books, entry))
        return paid;
    for (const Debt& debt : debts_of(books, *entry))
        if (!debt.reference.empty())
            if (const auto found = books.find(KeyValue<DBFD::Stored> {
                    DBFD::by_document.number, item_key(debt.party, debt.reference).value}))
                paid[found->id] = paid[found->id] - debt.amount;
    return paid;
}

bool collects_bills(RecordView<DBRN::Stored> row, RecordView<TBXF::Stored> fixed)
{
    return !row[DBRN::no_vat_line]
        && collects_bills(row[DBRN::debit_account], row[DBRN::credit_account], fixed);
}

std::map<std::int32_t, Dec> money_of_bills(Books& books, const StoredEntry* entry)
{
    std::map<std::int32_t, Dec> paid;
    if (!moves_open_items(books, entry))
        return paid;
    const auto reason = books.find(TBCC::by_code(entry->head[DBPN::reason]));
    const auto fixed = books.fixed_codes();
    for (const auto& row : entry->rows) {
        // Rows with `no_vat_line` are treated as naming nothing, and as `collects_bills` rejects
        // them too, they never count here, whatever document stands in them.
        const std::int32_t document = row[DBRN::no_vat_line] ? 0 : row[DBRN::deferred_document];
        // The credit side wins when it isn't zero. With a reason that raises open items the sign
        // turns, so a row of 50 counts as -50.
        const Dec amount = row[row[DBRN::credit].sign() != 0 ? DBRN::credit : DBRN::debit];
        // A row that has an open item but no document is left out. `add_payer` therefore gives
        // such rows their document before it asks for this money.
        if (document != 0 || (row.blank(DBRN::open_item) && collects_bills(row, fixed)))
            paid[document]
                = paid[document] + ((*reason)[TBCC::open_items] == lcap::raises ? -amount : amount);
    }
    return paid;
}

std::map<std::int32_t, Dec> bills_paid_by(Books& books, const StoredEntry* entry)
{
    auto paid = money_of_bills(books, entry);
    // Money under 0 belongs to no named invoice, so callers that compare or look up documents
    // mustn't meet it.
    paid.erase(0);
    return paid;
}

DueVat::DueVat(Books& books, MoneyOfPayees& payees, DeferredVat document, const StoredEntry* before,
    const StoredEntry* after)
    : books(books)
    , payees(payees)
    , document(std::move(document))
    , before(before)
    , after(after)
    , entries(books, after)
    , fixed(books.fixed_codes())
    , status(books.status())
    , is_purchase(this->document.head[DBFD::register_kind] == lrvt::purchases)
{
    // The parameter has been moved from by now, hence `this->`. Taxable 100 with VAT 22 makes 122
    // of awaited money that carries 22 of VAT.
    const auto& head = this->document.head;
    awaited.vat = in_account_currency(head[DBFD::vat]);
    awaited.amount = in_account_currency(head[DBFD::taxable]) + awaited.vat;
    for (const auto& row : this->document.rows) {
        // Several rows of one entry are summed. These sums aren't touched again, so `stored_vat`
        // gives the old figures throughout `follow`.
        Dec& vat = vat_by_entry[row[DBRD::entry]];
        vat = vat + in_account_currency(row[DBRD::vat]);
    }
}

// Money of the document's bills that came while its VAT didn't wait.
bool DueVat::names_item_alone(RecordView<DBRN::Stored> row) const
{
    // `item_with_bills` is empty until `find_payers` has seen the open item, so nothing matches
    // before then. A row that names a document which can still be read belongs to that one, even
    // if its open item is this invoice's.
    const std::int32_t named = row[DBRN::deferred_document];
    return !item_with_bills.empty() && row[DBRN::open_item] == item_with_bills && collects_bills(row, fixed)
        && (named == 0 || !books.read<DBFD::Stored>(named));
}

void DueVat::add_payer(std::int32_t number, std::optional<Dec> paid)
{
    // The invoice's entry isn't its own payer; what falls due with it goes through
    // `invoice_that_frees` and `free_with`.
    if (number == document.head[DBFD::entry])
        return;
    // One of `before` and `after` must be there. On deletion `after` is null, so the entry in hand
    // becomes no payer and what it had freed is open to the others.
    const bool in_hand = (after ? after : before)->number() == number;
    const StoredEntry* const entry = in_hand ? after : entries.find(number);
    if (!entry || (!in_hand && entry->head[DBPN::deferred_vat_unlinked]))
        return;
    Payer& payer = payers.emplace_back(Payer {*entry, paid, {}, in_hand});
    // This changes the payer's copy. `follow` starts from that copy when it stores another entry,
    // so the document number reaches the books then; `after` itself stays untouched.
    for (auto& row : payer.entry.rows)
        if (names_item_alone(row))
            row.set(DBRN::deferred_document, document.number());
    auto of_bills = money_of_bills(books, &payer.entry);
    payer.of_bills = of_bills[document.number()];
    // Rows that name no document count for this one just when nothing else ties the entry to it:
    // no money on the item, no stored VAT, and it isn't the entry in hand.
    const bool is_idle = !paid && !payer.in_hand && stored_vat(number).sign() == 0;
    if (is_idle && payer.of_bills.sign() == 0)  // its head names the document
        payer.of_bills = of_bills[0];
}

// Money of bills that frees no VAT has no row on the document's card. It came when all was due already, or
// makes up for money that had gone back; once that changes, it frees some.
bool DueVat::may_have_idle_payers(const std::map<std::int32_t, Dec>& paid) const
{
    if (is_purchase || awaited.vat.sign() == 0)
        return false;
    const std::int32_t number = document.number();
    // Against the invoice's own sign: -20 on an invoice of 122, but 20 on one of -122.
    const auto went_back = [&](const Dec& amount) { return amount.sign() == -awaited.amount.sign(); };
    return in_account_currency(document.head[DBFD::outstanding]).sign() == 0
        || document.head[DBFD::entry] == (after ? after : before)->number()
        || std::ranges::any_of(paid, went_back, &std::pair<const std::int32_t, Dec>::second)
        || went_back(documents_paid_by(books, before)[number])
        || went_back(bills_paid_by(books, before)[number])
        || std::ranges::any_of(document.rows, [&](const auto& row) {
               return row[DBRD::entry] == document.head[DBFD::entry]  // it may bear their VAT
                   || in_account_currency(row[DBRD::vat]).sign() == -awaited.vat.sign();
           });
}

void DueVat::add_idle_payers(std::set<std::int32_t>& naming)
{
    // The entry in hand is skipped below, because its stored rows may differ from what it will be;
    // `find_payers` judges it by `after`.
    const std::int32_t in_hand = (after ? after : before)->number();
    const std::int32_t number = document.number();
    const auto add = [&](RecordView<DBRN::Stored> row) {
        const std::int32_t entry = row[DBRN::entry];
        if (entry == in_hand || !collects_bills(row, fixed))
            return;
        std::int32_t named = row[DBRN::deferred_document];
        const bool names_none = named == 0 && row.blank(DBRN::open_item);
        // The head speaks for rows that name neither a document nor an item. What a row says
        // itself comes first.
        if (const auto head = names_none ? books.read<DBPN::Stored>(entry) : std::nullopt)
            named = (*head)[DBPN::deferred_document];
        if (named == number || names_item_alone(row))
            naming.insert(entry);
    };
    // An entry with rows on several of these accounts is met more than once; the set keeps it
    // single.
    for (const std::string& account : accounts_of_bills(fixed))
        each_row_of_account(books, account, add);  // also from before the invoice was entered
}

void DueVat::find_payers()
{
    std::map<std::int32_t, Dec> paid;
    const auto& head = document.head;
    if (const auto found
        = books.find(DBPA::by_document(head[DBFD::party], head[DBFD::year], head[DBFD::document]))) {
        // The item in hand comes first, because the stored card lacks the change that is being
        // written.
        open_item = item_in_hand ? *item_in_hand : *books.read_card<OpenItem>(found->id);
        paid = money_by_entries(open_item->rows, fixed);
        // This has to be settled before `add_payer` runs, since `names_item_alone` depends on it.
        if (!is_purchase && std::ranges::any_of(open_item->rows, [&](const auto& row) {
                return carries_bills(books, row, entries);
            }))
            item_with_bills = head[DBFD::year] + head[DBFD::document];
    }
    // Money under 0 counts as untold if it has the invoice's sign: 40 on an invoice of 122 does,
    // -40 doesn't. The key is then erased, or it would be taken for an entry number.
    if (paid[0].sign() == awaited.amount.sign())
        untold = paid[0];
    paid.erase(0);
    for (const auto& [entry, amount] : paid)
        add_payer(entry, amount);
    std::set<std::int32_t> naming;
    // An entry in hand that lives on is passed over, as its stored row tells what it did before;
    // the next test asks what it does now.
    for (const auto& row : document.rows)
        if (row[DBRD::entry] != 0 && !(after && row[DBRD::entry] == after->number()))
            naming.insert(row[DBRD::entry]);
    if (after
        && (after->head[DBPN::deferred_document] == document.number()
            || bills_paid_by(books, after).contains(document.number())))
        naming.insert(after->number());
    if (may_have_idle_payers(paid))
        add_idle_payers(naming);
    // Entries with money on the item have been added with their amounts; a second payer for the
    // same entry would free its VAT twice.
    for (const std::int32_t entry : naming)
        if (!paid.contains(entry))
            add_payer(entry, {});
    // `free_by` draws on a running balance, so another order could free other amounts.
    std::ranges::sort(payers, {}, [](const Payer& payer) { return place_of_payer(payer.entry.head); });
}

void DueVat::tell_costs_of_bills()
{
    // `bill_costs` keeps its 0 for purchases, for invoices without an open item, and where no
    // return was entered.
    if (is_purchase || !open_item || std::ranges::none_of(open_item->rows, [this](const auto& row) {
            return is_entered_return(row, fixed);
        }))
        return;  // before the customer's bills are read
    std::vector<std::int32_t> numbers;
    for (const Payer& payer : payers)
        numbers.push_back(payer.entry.number());
    auto costs = bill_costs_by_entries(
        *open_item, books.all(DBEF::by_party(document.head[DBFD::party])), fixed,
        [&](const auto& row) { return carries_bills(books, row, entries); }, numbers);
    for (Payer& payer : payers)
        payer.bill_costs = costs[payer.entry.number()];
}

// It counts as paid along with what the payee gets, and not again once it is carried to the tax office.
void DueVat::leave_out_withholding()
{
    const PayeesItem item {
        document.head[DBFD::party], document.head[DBFD::year] + document.head[DBFD::document]};
    const PayeesMoney& money = payees.of(item);
    Dec withheld = money.withheld.left;
    Dec to_give_back = money.withheld.by_invoice;  // by credit notes
    for (Payer& payer : payers)
        if (payer.paid && payer.entry.head[DBPN::type] != DBPN::general) {
            // What the fee in hand withholds is added just to the entry that bears it.
            const auto more = more_withheld.find(item);
            const bool is_in_hand = more != more_withheld.end() && payer.entry.number() == entry_of_fee;
            const Dec own = withheld_of(books, payer.entry) + (is_in_hand ? more->second.left : Dec());
            // A payer that withholds 20 has a `given_back` of -20: it counts 20 more as paid,
            // leaves 20 less in `withheld` and lets later ones give back 20 more. One with -20
            // takes away no more than is left to give back.
            const Dec given_back = own.sign() < 0 ? rules::no_more_than(to_give_back, -own) : -own;
            payer.paid = *payer.paid - given_back;
            to_give_back = to_give_back - given_back;
            withheld = withheld - own;
        }
    if (withheld.sign() == 0)
        return;
    // What is still withheld isn't awaited, while the VAT stays whole: of 122 with 20 left here,
    // 102 is awaited for the same 22.
    awaited.amount = awaited.amount - withheld;
    // Untold money, and below it that of the payers, loses the carried sums because the awaited
    // amount no longer includes them.
    if (untold.sign() != 0)
        untold = untold - money.carried_untold;
    for (Payer& payer : payers)
        if (const auto carried = money.carried.find(payer.entry.number());
            payer.paid && carried != money.carried.end())
            payer.paid = *payer.paid - carried->second;
}

Dec DueVat::stored_vat(std::int32_t entry) const
{
    const auto own = vat_by_entry.find(entry);
    return own != vat_by_entry.end() ? own->second : Dec();
}

// Money that is typed into a settled period, or taken from there, may change what other money should have
// freed by then, or what fell due with the invoice.
void DueVat::check_settled_money() const
{
    const auto money_of = [this](const StoredEntry* entry) {
        const bool counts = entry && entry->head[DBPN::date] <= status[SYST::settled_to];
        return counts ? documents_paid_by(books, entry)[document.number()]
                + bills_paid_by(books, entry)[document.number()]
                      : Dec();
    };
    // Moving an entry of 100 from a settled day to a later one changes this from 100 to 0 and is
    // looked into; a new description isn't.
    if (money_of(before) == money_of(after))
        return;
    // A trial run on a copy, so that the balances stay as they are for `follow`. With
    // `carries_earlier` set, `free_by` works out settled payers afresh and doesn't hold them to
    // their stored VAT.
    DueVat typed_now = *this;
    typed_now.carries_earlier = true;
    Dec change;
    // `free_by` runs for every payer, since each draws down the copy's balances; the sum takes
    // just those of the settled period.
    for (const Payer& payer : payers)
        if (const Dec vat = typed_now.free_by(payer).vat;
            payer.entry.head[DBPN::date] <= status[SYST::settled_to])
            change = change + vat;
    // What the rows already have for such entries is taken off: 22 freed afresh against 22 stored
    // leaves 0 and passes.
    for (const auto& row : document.rows)
        if (row[DBRD::date] <= status[SYST::settled_to] && follows_entry(row))
            change = change - in_account_currency(row[DBRD::vat]);
    if (change.sign() != 0)
        books.refuse(refusal::vat_settled);
}

// An entry of a settled period can still get another bank account or description.
bool DueVat::is_fixed(const Payer& payer) const
{
    const DayNumber date = payer.entry.head[DBPN::date];
    // A printed journal binds stored entries. The entry in hand is judged by the settled date
    // alone, and isn't fixed once its day or its money differs.
    if (!payer.in_hand)
        return is_closed(date);
    return date <= status[SYST::settled_to] && before && before->head[DBPN::date] == date
        && documents_paid_by(books, before) == documents_paid_by(books, after)
        && bills_paid_by(books, before) == bills_paid_by(books, after);
}

// A note counts by the same part of its VAT as the document that it takes from.
Dec DueVat::vat_of(const StoredEntry& entry) const
{
    const Dec vat = entry.head[DBPN::vat];
    return has_deductible_part_alone ? deductible_vat_of(entry) : entry.head[DBPN::credit_note] ? -vat : vat;
}

Dec DueVat::deductible_vat_of(const StoredEntry& entry) const
{
    // With taxable 100, VAT 22 and a debit of 108.80, 8.80 is cost and 13.20 remains; on a credit
    // note that counts as -13.20.
    Dec vat = entry.head[DBPN::vat];
    if (is_purchase)
        for (const auto& row : entry.rows)
            if (!row.blank(DBRN::vat_code))  // what it debits beyond the taxable amount is a cost
                vat = vat - (row[DBRN::debit] - row[DBRN::taxable]);
    return entry.head[DBPN::credit_note] ? -vat : vat;
}

Freed DueVat::free(const std::function<void()>& change)
{
    // This copy hides the member of the same name. What `change` takes from the awaited VAT is
    // what it freed: 22 before and 12 after makes 10. `deductible` then follows the same step in
    // its own measure.
    const rules::AwaitedVat before = awaited;
    change();
    return {before.vat - awaited.vat, deductible.follow(before, awaited)};
}

Freed DueVat::free_by(const Payer& payer)
{
    const EntryHead head = payer.entry.head;
    const bool is_general = head[DBPN::type] == DBPN::general;
    const Dec vat = vat_of(payer.entry);
    const Dec stored = stored_vat(payer.entry.number());
    // An entry that merely names the document has no money to measure by: the one in hand frees
    // the VAT of its head, a stored one the VAT that its row has.
    if (!payer.paid && payer.of_bills.sign() == 0)
        return payer.in_hand ? free([&] { awaited.free(vat); }) : free_untold(stored);
    const auto& item = document.head;
    const Dec paid = payer.paid.value_or(Dec());
    // Of 122 on the item with 100 by bills, 22 is left before costs. The 100 counts once the
    // bills' own money comes in, as `of_bills`.
    const Dec bills = is_general ? paid_by_bills(head[DBPN::reason], payer.entry.rows, item[DBFD::party],
                          item[DBFD::year] + item[DBFD::document], paid, fixed)
                                 : Dec();
    const Dec money = without_bill_costs(paid - bills, payer.bill_costs) + payer.of_bills;
    // A fixed payer uses up its money together with its stored VAT, so later payers meet the
    // balance that the closed books left. For others the VAT is worked out anew.
    const bool stays = is_fixed(payer) && !carries_earlier;
    if (is_general)
        return free([&] { stays ? awaited.receive(money, stored) : static_cast<void>(awaited.pay(money)); });
    // Its money never comes, and never goes back.
    Dec taken = stored;
    if (stays)
        awaited.credit(money, vat, stored);
    else
        taken = awaited.credit(money, vat);
    // A note brings its own deductible VAT, so this part is credited by that and not derived from
    // the step in `awaited`.
    return {taken, deductible.credit(money, deductible_vat_of(payer.entry))};
}

// Of a purchase only the part that can be deducted was put aside. The invoice that is being written may have
// made its own payment: then that is worked out again when its rows are known. None once the invoice is gone.
std::optional<Dec> DueVat::deferred_by_invoice() const
{
    const auto& head = document.head;
    std::int32_t number = head[DBFD::entry];
    if (number == 0 && head[DBFD::protocol] != 0)  // its link was cleared with a closed period
        if (const auto unlinked
            = books.find(DBPN::by_register(head[DBFD::vat_register], head[DBFD::date], head[DBFD::protocol]));
            unlinked && (*unlinked)[DBPN::deferred_vat_unlinked])
            number = unlinked->id;
    const auto invoice = entry_with(books, number, after);
    // Without the entry there is nothing to read the part from. `follow` then starts from the
    // whole awaited VAT, and for a purchase `vat_of` counts notes by their deductible part.
    if (!invoice)
        return {};
    // It waits where it was put when the invoice was posted, which needn't be the account of today.
    const auto waits = [&](const auto& row) {
        const std::string account = row[DBRN::debit_account];
        return account == fixed[TBXF::deferred_vat]
            || (row[DBRN::no_vat_line] && !account.empty() && account != fixed[TBXF::purchases_vat]
                && account != fixed[TBXF::intra_eu_purchases_vat]);
    };
    Dec sum;
    for (const auto& row : invoice->rows) {
        // Rows that name a document tell of VAT that fell due, not of what was put aside; their
        // credits would lower the sum.
        if (row[DBRN::deferred_document] != 0)
            continue;
        if (waits(row))
            sum = sum + row[DBRN::debit];
        // A credit to the account takes back: 22 debited and 2 credited leave 20 put aside.
        if (row[DBRN::credit_account] == fixed[TBXF::deferred_vat])
            sum = sum - row[DBRN::credit];
    }
    return sum;
}

std::vector<std::tuple<std::int32_t, DayNumber, Dec>> DueVat::settled_rows() const
{
    std::vector<std::tuple<std::int32_t, DayNumber, Dec>> settled;
    for (const auto& row : document.rows)
        if (row[DBRD::date] <= status[SYST::settled_to])
            settled.emplace_back(row[DBRD::entry], row[DBRD::date], in_account_currency(row[DBRD::vat]));
    // Sorted, so that a new order of the entries isn't taken for a change when `store` compares
    // two lists. Entry, day and VAT are compared; a row's reason and document may change.
    std::ranges::sort(settled, {}, [](const auto& row) { return std::get<0>(row); });
    return settled;
}

void DueVat::store(std::vector<Record<DBRD::Stored>> rows)
{
    // A stable sort keeps rows of one day in the order in which `follow` made them.
    std::ranges::stable_sort(rows, {}, [](const auto& row) { return row[DBRD::date]; });
    // Taken before the rows are replaced, because `settled_rows` reads them from the document.
    const auto settled = settled_rows();
    document.rows = std::move(rows);
    if (settled != settled_rows())
        books.refuse(refusal::vat_settled);
    books.write_card(document);
}

static Record<DBRD::Stored> row_of(const StoredEntry& entry, const Dec& vat)
{
    return Record<DBRD::Stored>()
        .set(DBRD::entry, entry.number())
        .set(DBRD::date, entry.head[DBPN::date])
        .set(DBRD::document_date, document_date_of(entry.head))
        .set(DBRD::document, entry.head[DBPN::document])
        .set(DBRD::reason, entry.head[DBPN::reason])
        .set(DBRD::vat, rules::in_both(vat));
}

// Not what was typed on the card, nor what an entry has left behind that went with its year.
bool DueVat::follows_entry(const Record<DBRD::Stored>& row) const
{
    const std::int32_t entry = row[DBRD::entry];
    // On deletion `before` stands in, so the deleted entry's rows still count as followed;
    // `follow` then doesn't copy them, and they vanish from the card.
    const StoredEntry* in_hand = after ? after : before;
    return entry != 0
        && (entry == in_hand->number() || entry == document.head[DBFD::entry]
            || std::ranges::any_of(
                payers, [&](const Payer& payer) { return payer.entry.number() == entry; }));
}

void DueVat::begin_with_untold()
{
    if (untold.sign() == 0)
        return;
    // The VAT that goes with untold money: rows that follow no entry, and stored VAT of payers
    // that name the document without money. `free_untold` later hands it out in these portions.
    Dec vat;
    for (const auto& row : document.rows)
        if (!follows_entry(row))
            vat = vat + in_account_currency(row[DBRD::vat]);
    for (const Payer& payer : payers)
        if (!payer.paid && payer.of_bills.sign() == 0 && !payer.in_hand)
            vat = vat + stored_vat(payer.entry.number());
    freed_by_untold = free([&] { awaited.begin_with(untold, vat); });
}

// With money that no entry tells, all such VAT has been freed at the beginning.
Freed DueVat::free_untold(const Dec& vat)
{
    if (untold.sign() == 0)
        return free([&] { awaited.free(vat); });
    const auto moved_with
        = [&](const Dec& some) { return rules::share(freed_by_untold.moved, some, freed_by_untold.vat); };
    // Portions are differences of running shares, so rounding can't pile up. If 20 moves for VAT
    // of 30, three portions of 10 give 6.67, 6.66 and 6.67 with shares rounded to cents, together
    // 20.
    const Dec before = std::exchange(untold_so_far, untold_so_far + vat);
    return {vat, moved_with(untold_so_far) - moved_with(before)};
}

// A payment names a document whose VAT it frees. One that was typed stays.
void DueVat::name_in_head(RecordRef<DBPN::Stored> head, const Dec& vat) const
{
    // The head's VAT must already include this change. A head that still has VAT keeps the name
    // even if this document gets none of it.
    const std::int32_t named = head[DBPN::deferred_document];
    if (named == 0 && vat.sign() != 0)
        head.set(DBPN::deferred_document, document.number());
    else if (named == document.number() && vat.sign() == 0 && head[DBPN::vat].sign() == 0)
        head.set(DBPN::deferred_document, 0);
}

bool DueVat::is_closed(DayNumber date) const
{
    // The later of the two dates counts, and that day itself is closed.
    return date <= std::max(status[SYST::settled_to], status[SYST::journal_printed_to]);
}

// What a person has typed beside a document stays on its day.
bool DueVat::came_before_invoice(const Payer& payer) const
{
    // Strictly earlier: money of the invoice's own day keeps its own row. An entry that brings no
    // money doesn't qualify.
    return payer.entry.head[DBPN::type] == DBPN::general
        && payer.entry.head[DBPN::date] < document.head[DBFD::date]
        && (payer.paid || payer.of_bills.sign() != 0);
}

// The VAT of money that came before the invoice falls due with it, and so does what payments of closed
// periods should have freed.
std::optional<StoredEntry> DueVat::invoice_that_frees() const
{
    const std::int32_t number = document.head[DBFD::entry];
    // The invoice's entry is read just when something may fall due with it. The test for 0 keeps
    // rows without an entry from passing for its own when the document has no entry either.
    const bool may_carry = std::ranges::any_of(document.rows,
                               [&](const auto& row) { return number != 0 && row[DBRD::entry] == number; })
        || std::ranges::any_of(
            payers, [this](const Payer& payer) { return is_fixed(payer) || came_before_invoice(payer); });
    auto invoice = may_carry ? entry_with(books, number, after) : std::nullopt;
    if (invoice && invoice->head[DBPN::deferred_vat_unlinked])
        invoice.reset();
    return invoice;
}

// What fell due with it stays once its own period is closed, too.
Freed DueVat::begin_with_closed(const StoredEntry& invoice)
{
    // Both balances give up the stored figures before any payer draws. As the returned move equals
    // what the entry already has, `free_with` leaves its rows alone.
    const Freed freed {stored_vat(invoice.number()), moved_by(invoice, document.number(), fixed)};
    awaited.receive({}, freed.vat);
    deductible.receive({}, freed.moved);
    return freed;
}

std::optional<Record<DBRD::Stored>> DueVat::free_with(const StoredEntry& invoice, const Freed& freed)
{
    const bool is_in_hand = after && after->number() == invoice.number();
    // With the invoice in hand but no `invoice_in_hand` to write to, its entry stays as it is and
    // just the card's row is made.
    if ((!is_in_hand || invoice_in_hand) && freed.moved != moved_by(invoice, document.number(), fixed)) {
        const auto before = books.read_card<StoredEntry>(invoice.number());
        StoredEntry changed = invoice;
        move_due_vat(books, before ? &*before : nullptr, changed, document.head, freed.moved, fixed, after);
        complete_rows(changed);
        // Posted from `invoice` to `changed`, so the balances take up just the new move. An
        // invoice in hand is handed back, not stored.
        post_balances(books, &invoice, &changed);
        if (is_in_hand)
            *invoice_in_hand = changed;
        else
            books.store_card(changed);
    }
    const bool frees = freed.vat.sign() != 0 || freed.moved.sign() != 0;  // or a settlement would miss it
    return frees ? std::optional(row_of(invoice, freed.vat)) : std::nullopt;
}

Freed DueVat::follow()
{
    find_payers();
    // Old rows without payers still need the card rewritten, or they would outlive their entries.
    if (payers.empty() && document.rows.empty())
        return {};
    // This comes before `awaited` is copied below, so that both balances await the same reduced
    // money.
    leave_out_withholding();
    tell_costs_of_bills();
    const auto put_aside = is_purchase ? deferred_by_invoice() : std::nullopt;
    has_deductible_part_alone = is_purchase && !put_aside;
    deductible = awaited;
    // The money is the same for both and the VAT may differ: 22 awaited can stand beside 13.20 put
    // aside.
    deductible.vat = put_aside.value_or(awaited.vat);
    begin_with_untold();
    std::vector<Record<DBRD::Stored>> rows;
    for (const auto& row : document.rows)
        if (!follows_entry(row)) {
            rows.push_back(row);
            // The result isn't needed, but the call moves `untold_so_far` on or, without untold
            // money, takes the VAT from `awaited`.
            free_untold(in_account_currency(row[DBRD::vat]));
        }
    const auto invoice = invoice_that_frees();
    // An invoice whose entry is still open can carry what closed or earlier money should have
    // freed. Where none can, a change in settled money has nowhere to go and is checked.
    carries_earlier = invoice && !is_closed(invoice->head[DBPN::date]);
    if (!carries_earlier)
        check_settled_money();
    Freed with_invoice;
    if (invoice && !carries_earlier)
        with_invoice = begin_with_closed(*invoice);
    Freed in_hand;
    for (const Payer& payer : payers) {
        auto [vat, part] = free_by(payer);
        // For the entry in hand the moves so far are those of its old state; the new one may not
        // have them yet.
        const StoredEntry& stored = payer.in_hand && before ? *before : payer.entry;
        const Dec vat_so_far = stored_vat(payer.entry.number());
        const Dec moved_so_far = moved_by(stored, document.number(), fixed);
        if (is_fixed(payer)) {
            // What a person types there is refused when the rows are stored.
            const bool is_typed = payer.in_hand && !payer.paid && payer.of_bills.sign() == 0;
            // If a closed payment should have freed 22 and its row has 10, the row keeps 10 and
            // the invoice carries 12. Where the invoice can't, `deductible` takes up the gap
            // between the stored move and the computed one, so later payers start from what the
            // ledger has.
            if (carries_earlier && !is_typed)
                with_invoice
                    = {with_invoice.vat + vat - vat_so_far, with_invoice.moved + part - moved_so_far};
            else
                deductible.receive({}, moved_so_far - part);
            if (!is_typed)
                vat = vat_so_far;
            // With its figures back at the stored ones, a fixed payer that isn't in hand passes
            // the test for changes below and isn't written.
            part = moved_so_far;
        } else if (carries_earlier && came_before_invoice(payer)) {
            with_invoice = {with_invoice.vat + vat, with_invoice.moved + part};
            // The payer's own row and moves drop to nothing, or the same VAT would fall due twice.
            vat = part = {};
        }
        if (vat.sign() != 0)
            rows.push_back(row_of(payer.entry, vat));
        if (payer.in_hand) {
            in_hand = {vat, part};
        } else if (part != moved_so_far || vat != vat_so_far) {
            StoredEntry changed = payer.entry;
            move_due_vat(books, &payer.entry, changed, document.head, part, fixed, after);
            if (changed.head[DBPN::type] == DBPN::general) {
                // The difference is added, not the new sum, so VAT that the head has from
                // elsewhere stays. It comes before `name_in_head`, which reads it.
                changed.head.add(DBPN::vat, vat - vat_so_far);
                if (payer.paid)
                    name_in_head(changed.head, vat);
            }
            complete_rows(changed);
            post_balances(books, &payer.entry, &changed);
            books.store_card(changed);
        }
    }
    // This waits for the end of the loop, which is still adding to `with_invoice`.
    if (invoice)
        if (const auto row = free_with(*invoice, with_invoice))
            rows.push_back(*row);
    store(std::move(rows));
    return in_hand;
}

}
