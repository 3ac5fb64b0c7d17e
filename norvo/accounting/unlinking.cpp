/*
 * Cuts the links from open items, deferred VAT and their rows to journal entries, for two
 * occasions. For a period, the entries stay and are marked, in a transaction of its own; for
 * entries about to be removed, `outlive` works in the caller's transaction and first takes over
 * what only the entry can tell. Both rest on clear_links, which sets a link to 0 and hands on
 * either a count or the first failure.
 */
#include "norvo/accounting/unlinking.h"

#include "common/ledger.h"
#include "common/lists.h"
#include "database/entry_facts.h"
#include "database/records.h"
#include "database/transaction.h"
#include "norvo/accounting/fees/entry_fees.h"
#include "norvo/accounting/reasons.h"
#include "norvo/accounting/vat_terms.h"
#include "norvo/session/company_records.h"
#include "records/DBPA.h"
#include "records/DBPN.h"
#include "records/DBRD.h"
#include "records/DBRP.h"
#include "rules/awaited_vat.h"
#include "rules/money.h"

#include <cstdlib>
#include <optional>

namespace norvo {

using rules::Dec;
using rules::in_account_currency;

// Takes entries' numbers from the records that have them, and counts these on top of `cleared`.
template <class Of>
static Result clear_links(Result cleared, Scan<Of>&& linked, const TypedField<Of, std::int32_t>& link,
    const std::function<bool(std::int32_t entry)>& is_meant)
{
    // An earlier failure passes straight through, so calls can be chained without a test between
    // them.
    if (!cleared.ok())
        return cleared;
    for (auto& record : linked) {
        // The scan may be wider than what is meant, as it can run over days or a span of numbers.
        if (!is_meant(record[link]))
            continue;
        record.set(link, 0);
        // Whatever its sign was, the bill's number ends up negative: 7 becomes -7, and -7 stays
        // -7.
        if constexpr (std::is_same_v<Of, DBRP::Stored>)  // else it would wait for its money once more
            record.set(DBRP::bill, -std::abs(record[DBRP::bill]));
        if (const Result stored = store_record(record); !stored.ok())
            return stored;
        ++cleared.code;
    }
    return linked.result().ok() ? cleared : linked.result();
}

// Runs `let_go` on each entry of the period and marks those that had something linked. Each early
// return comes before the commit, so one failure leaves no entry half done.
static Result unlink_entries(const Range<DayNumber>& period, const Bit<DBPN::Stored>& mark,
    Result (*let_go)(RecordView<DBPN::Stored> entry))
{
    Transaction transaction;
    std::int32_t unlinked = 0;
    auto entries = scan_between(DBPN::by_date(period.from), DBPN::by_date(period.to));
    for (auto& entry : entries) {
        const Result links = let_go(entry);
        if (!links.ok())
            return links;
        // `let_go` answers how many records it has changed; an entry with none is neither marked
        // nor counted.
        if (links == 0)
            continue;
        entry.set(mark);
        if (const Result marked = store_record(entry); !marked.ok())
            return marked;
        ++unlinked;
    }
    const Result result = entries.result().ok() ? transaction.commit() : entries.result();
    // Counts entries, not records: one entry with two items and one DBRP row adds 1, not 3.
    return result.ok() ? Result(unlinked) : result;
}

Result unlink_open_items(const Range<DayNumber>& period)
{
    return unlink_entries(period, DBPN::items_unlinked, [](RecordView<DBPN::Stored> entry) {
        const std::int32_t number = entry[DBPN::number];
        const auto is_own = [=](std::int32_t linked) { return linked == number; };
        const Result items = clear_links(0, scan(DBPA::by_entry(number)), DBPA::entry, is_own);
        // Starts from the result for the items, so a failure there is kept and the counts add up.
        return clear_links(items, scan(DBRP::by_entry(number)), DBRP::entry, is_own);
    });
}

Result unlink_deferred_vat(const Range<DayNumber>& period)
{
    return unlink_entries(period, DBPN::deferred_vat_unlinked, [](RecordView<DBPN::Stored> entry) {
        const std::int32_t number = entry[DBPN::number];
        const auto is_own = [=](std::int32_t linked) { return linked == number; };
        const Result documents = clear_links(0, scan(DBFD::by_entry(number)), DBFD::entry, is_own);
        // These rows are sought by the entry's date, so is_own has to leave out those that other
        // entries have on the same day.
        return clear_links(documents, scan(DBRD::by_date(entry[DBPN::date])), DBRD::entry, is_own);
    });
}

// ---- Entries that are removed

// What the invoice has put aside on the account of deferred VAT, or would have; when it was posted, that
// account may have been another, or none.
static Dec deductible_vat(const database::StoredEntry& invoice)
{
    const std::string waiting = fixed_codes()[TBXF::deferred_vat];
    Dec put_aside;
    Dec deductible;
    for (const auto& row : invoice.rows) {
        // Rows that name a deferred document move VAT that was waiting already, and would distort
        // the figure.
        if (row[DBRN::deferred_document] != 0)  // what has fallen due since
            continue;
        if (row[DBRN::debit_account] == waiting)
            put_aside = put_aside + row[DBRN::debit];
        if (row[DBRN::credit_account] == waiting)
            put_aside = put_aside - row[DBRN::credit];
        // Worked out alongside, in case the account tells nothing: VAT of 200 of which 120 can't
        // be deducted adds 80.
        if (!row.blank(DBRN::vat_code))
            deductible = deductible + row[DBRN::vat] - Indeducibile(vat_terms(row), row[DBRN::vat]);
    }
    // What was really posted goes first. The worked-out figure serves when no such account is set
    // or its debits and credits come to 0.
    return waiting.empty() || put_aside.sign() == 0 ? deductible : put_aside;
}

// Looks for a VAT row of the purchase itself, set against the other rows, whose debit goes
// elsewhere than to the ordinary account for purchases' VAT.
static bool puts_vat_aside(const database::StoredEntry& purchase)
{
    const std::string ordinary = fixed_codes()[TBXF::purchases_vat];
    return std::ranges::any_of(purchase.rows, [&](const auto& row) {
        return row[DBRN::no_vat_line] && row[DBRN::deferred_document] == 0
            && row[DBRN::credit_account] == database::other_rows && row[DBRN::debit_account] != ordinary;
    });
}

// Zero and none differ here: zero says that the payment moved nothing, and keep_deductible_part
// takes it as it is, whereas for none it works out a proportional share. A row that names the
// document gives its debit as the answer.
std::optional<Dec> deductible_vat_moved(
    std::int32_t payment, std::int32_t document, const database::StoredEntry& purchase)
{
    if (payment == 0)
        return {};
    bool tells = false;
    for (const auto& row : scan(DBRN::by_entry(payment))) {
        if (row[DBRN::no_vat_line] && row[DBRN::deferred_document] == document)
            return row[DBRN::debit];
        const bool is_older = row[DBRN::no_vat_line] && row[DBRN::deferred_document] == 0
            && row[DBRN::debit_account] != database::other_rows
            && row[DBRN::credit_account] != database::other_rows;
        // Such a row moves VAT between two accounts without naming a document, so the amount can't
        // be assigned to this one.
        if (is_older)
            return {};
        tells = true;
    }
    // An entry without rows tells nothing, so it gives none rather than zero.
    return tells && puts_vat_aside(purchase) ? std::optional(Dec()) : std::nullopt;
}

// A payment names the VAT that it has made due.
static Result correct_payment(std::int32_t number, const Dec& difference)
{
    auto payment = find_record(DBPN::by_number(number));
    // A row typed by hand has no payment, and only general entries carry this figure; both cases
    // count as done.
    if (number == 0 || payment.missing() || payment[DBPN::type] != DBPN::general)
        return 0;
    payment.add(DBPN::vat, difference);
    return payment ? store_record(payment) : payment.result;
}

// Cuts the card and its rows down to the deductible part. With VAT of 200, of which 80 is
// deductible, a row of 50 becomes 80 * 50 / 200 = 20 if its payment can't tell, its payment's VAT
// changes by -30, and 60 goes on waiting. It changes `document` without storing it;
// outlive_invoice does that.
static Result keep_deductible_part(Filed<DBFD::Stored>& document, const database::StoredEntry& purchase)
{
    const Dec deductible = deductible_vat(purchase);
    const Dec whole = in_account_currency(document[DBFD::vat]);
    // Also keeps a whole of 0 from becoming the divisor of the share.
    if (deductible == whole || whole.sign() == 0)
        return 0;
    Dec waiting = deductible;
    auto rows = scan(DBRD::by_document(document[DBFD::number]));
    for (auto& row : rows) {
        // Taken before the row is overwritten, since the payment is corrected by the difference.
        const Dec vat = in_account_currency(row[DBRD::vat]);
        const Dec part = deductible_vat_moved(row[DBRD::entry], document[DBFD::number], purchase)
                             .value_or(rules::share(deductible, vat, whole));
        waiting = waiting - part;
        row.set(DBRD::vat, rules::in_both(part));
        Result stored = store_record(row);
        if (stored.ok())
            stored = correct_payment(row[DBRD::entry], part - vat);
        if (!stored.ok())
            return stored;
    }
    // What can't be deducted moves to the taxable amount, so the total stays: 1000 + 200 becomes
    // 1120 + 80.
    document.add(DBFD::taxable, rules::in_both(whole - deductible))
        .set(DBFD::vat, rules::in_both(deductible))
        .set(DBFD::outstanding, rules::in_both(waiting));
    return rows.result();
}

static Result outlive_invoice(Filed<DBFD::Stored>& document, std::int32_t number)
{
    // Only purchases have a part that can't be deducted. The invoice is read here, so it must
    // still exist.
    if (document[DBFD::register_kind] == lrvt::purchases) {
        database::StoredEntry invoice;
        Result kept = read_card(number, invoice);
        if (kept.ok())
            kept = keep_deductible_part(document, invoice);
        if (!kept.ok())
            return kept;
    }
    document.set(DBFD::entry, 0);
    return store_record(document);
}

// Those of earlier versions ask the invoice for it.
static Result keep_items_of_fees(const LeavingEntries& entries)
{
    // front and back need at least one number, which `outlive` has made sure of. Fees in between
    // whose entry stays keep their item.
    auto fees = scan_between(DBPM::by_entry(entries.numbers.front()), DBPM::by_entry(entries.numbers.back()));
    for (auto& fee : fees) {
        const std::string item = entries.has(fee[DBPM::entry]) ? item_of_fee(fee) : fee[DBPM::open_item];
        if (fee[DBPM::open_item] == item)
            continue;
        fee.set(DBPM::open_item, item);
        if (const Result stored = store_record(fee); !stored.ok())
            return stored;
    }
    return fees.result();
}

Result outlive(const LeavingEntries& entries, const std::function<bool()>& goes_on)
{
    if (entries.numbers.empty())
        return 0;
    const auto& [first, last] = entries.days;
    auto documents = scan_between(DBFD::by_date(first), DBFD::by_date(last));
    for (auto& document : documents) {
        if (!goes_on())
            return database::code::cancelled;
        // Asked this way because a card unlinked earlier has 0 as its entry, yet its deductible
        // part still depends on the invoice.
        const std::int32_t number = entry_of_deferred_vat(document);
        const Result outlived = entries.has(number) ? outlive_invoice(document, number) : Result();
        if (!outlived.ok())
            return outlived;
    }
    const auto leaves = [&](std::int32_t entry) { return entries.has(entry); };
    // Has to follow the loop above: keep_deductible_part finds the payments through these very
    // links.
    Result result = clear_links(
        documents.result(), scan_between(DBRD::by_date(first), DBRD::by_date(last)), DBRD::entry, leaves);
    if (result.ok())
        result = keep_items_of_fees(entries);
    const std::int32_t lowest = entries.numbers.front();
    const std::int32_t highest = entries.numbers.back();
    // The span also takes in entries that stay: with 5 and 9 leaving, records of 7 are read too,
    // and `leaves` passes them over.
    result = clear_links(
        result, scan_between(DBPA::by_entry(lowest), DBPA::by_entry(highest)), DBPA::entry, leaves);
    return clear_links(
        result, scan_between(DBRP::by_entry(lowest), DBRP::by_entry(highest)), DBRP::entry, leaves);
}

std::int32_t entry_of_deferred_vat(RecordView<DBFD::Stored> document)
{
    // Without a protocol number there is nothing to find the invoice by, so the answer is 0.
    if (document[DBFD::entry] != 0 || document[DBFD::protocol] == 0)
        return document[DBFD::entry];
    const auto invoice = find_record(
        DBPN::by_register(document[DBFD::vat_register], document[DBFD::date], document[DBFD::protocol]));
    // The mark is the one unlink_deferred_vat sets. Without it, an entry that merely has the same
    // register, date and protocol isn't taken for the card's invoice.
    return invoice[DBPN::deferred_vat_unlinked] ? invoice[DBPN::number] : 0;
}

}
