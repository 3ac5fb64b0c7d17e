#include "norvo/sales/notes_put_right.h"

#include "database/records.h"
#include "norvo/sales/ordered_due_dates.h"
#include "norvo/trade/proposals.h"
#include "norvo/trade/trade_head.h"
#include "records/TBAI.h"
#include "records/TBPG.h"

#include <algorithm>
#include <set>
#include <tuple>

namespace norvo {

static void add_note(PutRight& found, Document note)
{
    if (total_document(note, DueDates::typed_stay).ok())
        found.notes.emplace(note.number(), std::move(note));
}

namespace {

// An article's rate concerns all who bought it, a customer's exemption all that he bought: each is one line.
class VatChanges {
public:
    void add(DocumentHead note, RecordView<DBRI::Stored> row, const std::string& now)
    {
        const std::string change = ", da " + row[DBRI::vat_code] + " a " + now;
        const std::string customer = note[DBDF::name], goods = row[DBRI::description];
        customers_of[goods + change].insert(customer);
        goods_of[customer + change].insert(goods);
        all.emplace(customer, goods, change);
    }

    std::vector<std::string> in_words() const
    {
        std::set<std::string> lines;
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

PutRight with_vat_of_today(const std::vector<Document>& notes)
{
    PutRight found;
    VatChanges changes;
    for (const Document& stored : notes) {
        Document note = stored;
        DocumentTrade trade(note);
        const std::map<std::size_t, std::string> codes = vat_codes_of_today(trade);
        if (codes.empty())
            continue;
        bool leaves_untaxed = note.head[DBDF::intra_eu];
        for (const auto& [i, code] : codes) {
            const rules::Dec rate = find_record(TBAI::by_code(code))[TBAI::rate];
            leaves_untaxed |= rate.sign() == 0;
            changes.add(stored.head, stored.rows[i], code);
            note.rows[i].set(DBRI::vat_code, code).set(DBRI::vat_rate, rate);
        }
        note.head.set(DBDF::intra_eu, leaves_untaxed && is_intra_eu(trade.party()));
        add_note(found, std::move(note));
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
    for (const Document& stored : notes) {
        const auto is_ordered = [](const auto& row) { return row[DBRI::order] != 0; };
        if (std::ranges::any_of(stored.rows, is_ordered) || !typed_days(stored).empty())
            continue;
        Document note = stored;
        if (!take_payment_of_today(DocumentTrade(note).head))
            continue;
        changes.insert(stored.head[DBDF::name] + ", da " + in_words(stored.head[DBDF::payment]) + " a "
            + in_words(note.head[DBDF::payment]));
        add_note(found, std::move(note));
    }
    found.changes.assign(changes.begin(), changes.end());
    return found;
}

}
