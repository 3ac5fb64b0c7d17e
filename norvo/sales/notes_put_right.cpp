/*
 * Works out how delivery notes would look with today's VAT codes or today's terms of payment. The
 * notes passed in stay untouched: changes are made on copies, and those that can be totalled are
 * returned by number, with lines of words that tell what changed. Nothing is stored here. Returned
 * goods are settled after the sales, because they have to follow what happens to the sale they
 * come off.
 */
#include "norvo/sales/notes_put_right.h"

#include "database/network/servers.h"
#include "database/records.h"
#include "norvo/sales/ordered_due_dates.h"
#include "norvo/trade/proposals.h"
#include "norvo/trade/returned_goods.h"
#include "norvo/trade/trade_head.h"
#include "records/DBOR.h"
#include "records/DBRO.h"
#include "records/TBAI.h"
#include "records/TBPG.h"

#include <algorithm>
#include <set>
#include <tuple>

namespace norvo {

// One that can't be totalled so stays as it is.
static bool add_note(PutRight& found, Document note)
{
    // Totalled first, so that only complete notes get in. It is false also for a number that is
    // already there, and the callers then tell no change for it.
    return total_document(note, DueDates::typed_stay).ok()
        && found.notes.emplace(note.number(), std::move(note)).second;
}

namespace {

// An article's rate concerns all who bought it, a customer's exemption all that he bought: each is one line.
class VatChanges {
public:
    void add(DocumentHead note, RecordView<DBRI::Stored> row, const std::string& now)
    {
        // The old code comes from the row, so it must be the row as it was before the change. Old
        // and new code are part of the keys, so an article that goes from two codes to a third is
        // counted apart for each.
        const std::string change = ", da " + row[DBRI::vat_code] + " a " + now;
        const std::string customer = note[DBDF::name], goods = row[DBRI::description];
        customers_of[goods + change].insert(customer);
        goods_of[customer + change].insert(goods);
        all.emplace(customer, goods, change);
    }

    std::vector<std::string> in_words() const
    {
        std::set<std::string> lines;
        // Each change is told from the side that covers more. An article changed for 3 customers
        // with nothing else gives 3 against 1, and three equal lines that the set makes one. A
        // customer with 5 articles that only he bought gives 1 against 5, so one line names him.
        // With 1 and 1 both are named; other ties go to the goods.
        for (const auto& [customer, goods, change] : all) {
            const std::size_t customers = customers_of.at(goods + change).size(),
                              articles = goods_of.at(customer + change).size();
            lines.insert(customers == 1 && articles == 1 ? customer + ": " + goods + change
                    : customers >= articles              ? goods + change
                                                         : customer + change);
        }
        return {lines.begin(), lines.end()};
    }

private:
    std::set<std::tuple<std::string, std::string, std::string>> all;
    std::map<std::string, std::set<std::string>> customers_of, goods_of;
};

}

using VatCodes = std::map<std::size_t, std::string>;  // by the rows

// What comes back comes off the invoice of its sale, with the same VAT.
static void take_codes_of_sales(const std::vector<Document>& notes, std::vector<VatCodes>& codes)
{
    // Customer, article and the old code: a return finds its sale only if all three agree.
    const auto key = [](const Document& note, std::size_t row) {
        return std::tuple<std::string, std::string, std::string>(
            note.head[DBDF::party], note.rows[row][DBRI::article], note.rows[row][DBRI::vat_code]);
    };
    std::map<std::tuple<std::string, std::string, std::string>, std::string> sold;
    // Codes are gathered from all notes before any is handed out, so a return may come before its
    // sale in the list. For the same key the first code stays.
    for (std::size_t i = 0; i < notes.size(); ++i)
        for (const auto& [row, code] : codes[i])
            sold.emplace(key(notes[i], row), code);
    for (std::size_t i = 0; i < notes.size(); ++i)
        for (std::size_t row = 0; row < notes[i].rows.size(); ++row) {
            const auto& goods = notes[i].rows[row];
            // A single row with a negative quantity comes back too, even on a note that is no
            // return.
            const bool comes_back
                = is_return(notes[i].head[DBDF::causal]) || goods[DBRI::quantity].sign() < 0;
            const auto sale = sold.find(key(notes[i], row));
            // A VAT code typed by hand is left alone, and emplace doesn't replace a code that the
            // row already has from today's rules.
            if (comes_back && sale != sold.end() && !(goods[DBRI::typed_terms] & row_term::vat_code))
                codes[i].emplace(row, sale->second);
        }
}

PutRight with_vat_of_today(const std::vector<Document>& notes)
{
    // Orders and their rows are announced for all notes before the work on the first begins.
    for (const Document& note : notes)
        for (const auto& row : note.rows)
            if (row[DBRI::order] != 0) {
                database::will_find(DBRO::by_head(row[DBRI::order], row[DBRI::order_row]));
                database::will_find(DBOR::by_internal_number(row[DBRI::order]));  // for their invoices
            }
    std::vector<VatCodes> codes;
    // A copy, as DocumentTrade works on a document that can change. One entry is added for each
    // note, even an empty one, so codes[i] belongs to notes[i].
    for (Document note : notes) {
        DocumentTrade trade(note);
        codes.push_back(vat_codes_of_today(trade));
    }
    // Has to come before the loop below, which passes over notes without codes: a return may get
    // its only code here.
    take_codes_of_sales(notes, codes);
    PutRight found;
    VatChanges changes;
    for (std::size_t i = 0; i < notes.size(); ++i) {
        if (codes[i].empty())
            continue;
        Document note = notes[i];
        // Code and rate change together, so that the totals are made with the rate of the new
        // code.
        for (const auto& [row, code] : codes[i])
            note.rows[row]
                .set(DBRI::vat_code, code)
                .set(DBRI::vat_rate, find_record(TBAI::by_code(code))[TBAI::rate]);
        DocumentTrade trade(note);
        follow_vat_codes(trade, codes[i]);
        // The copy has been moved away by now, and the rows of notes[i] still have the old code
        // that the words need.
        if (add_note(found, std::move(note)))
            for (const auto& [row, code] : codes[i])
                changes.add(notes[i].head, notes[i].rows[row], code);
    }
    found.changes = changes.in_words();
    return found;
}

PutRight with_payment_of_today(const std::vector<Document>& notes)
{
    PutRight found;
    std::set<std::string> changes;
    const auto in_words = [](const std::string& terms) -> std::string {
        const auto known = find_record(TBPG::by_code(terms));
        return known ? known[TBPG::CPDE] : terms;
    };
    // Payment counts as agreed if a row comes from an order or days were typed on the note; such a
    // note keeps its terms.
    const auto is_agreed = [](const Document& note) {
        const auto is_ordered = [](const auto& row) { return row[DBRI::order] != 0; };
        return std::ranges::any_of(note.rows, is_ordered) || !typed_days(note).empty();
    };
    std::set<std::pair<std::string, std::string>> kept;  // customers, with the payment of what they bought
    // Sales go first, so that kept is filled with them when the returns are looked at. If a sale
    // to a customer keeps payment P, his returns with P keep it too; without such a sale they may
    // change like the others.
    for (const bool comes_back : {false, true})
        for (const Document& stored : notes) {
            if (is_return(stored.head[DBDF::causal]) != comes_back)
                continue;
            const std::pair<std::string, std::string> terms(
                stored.head[DBDF::party], stored.head[DBDF::payment]);
            Document note = stored;
            if (comes_back && kept.contains(terms))
                continue;  // it comes off their invoice
            // The tests run in this order: only a note that isn't agreed has its copy's payment
            // changed, and only one that did change is totalled. add_note gets a copy of its own,
            // as the new payment is read from note below.
            if (is_agreed(stored) || !take_payment_of_today(DocumentTrade(note).head)
                || !add_note(found, note)) {
                kept.insert(terms);
                continue;
            }
            changes.insert(stored.head[DBDF::name] + ", da " + in_words(terms.second) + " a "
                + in_words(note.head[DBDF::payment]));
        }
    found.changes.assign(changes.begin(), changes.end());
    return found;
}

}
