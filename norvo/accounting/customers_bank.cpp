#include "norvo/accounting/customers_bank.h"

#include "common/corrections.h"
#include "database/records.h"
#include "database/transaction.h"
#include "kt4/base/text.h"
#include "norvo/session/alerts.h"
#include "norvo/session/session.h"
#include "records/DBAQ.h"
#include "records/DBCF.h"
#include "records/DBDF.h"
#include "records/DBEF.h"
#include "records/DBOR.h"
#include "rules/exposure.h"
#include "rules/issued_documents.h"

#include <functional>
#include <vector>

namespace norvo {

namespace {

struct Correction {
    std::string former;
    std::string now;
    std::vector<std::function<Result()>> changes;
    std::string named;  // "ordini 2, effetti 1"

    template <class Of>
    void gather(Scan<Of> cards, const TypedField<Of, std::string>& bank,
        const std::function<bool(RecordView<Of>)>& is_open, std::string_view called)
    {
        const std::size_t before = changes.size();
        for (const auto& card : cards)
            if (card[bank] == former && is_open(card))
                changes.emplace_back([this, bank, number = card.id] {
                    return change_card<Of>(number, [&](auto& stored) { return stored.set(bank, now), 0; });
                });
        if (const std::size_t found = changes.size() - before)
            add_to_list(named, std::string(called) + " " + std::to_string(found));
    }
};

}

static Result store(const Correction& correction)
{
    Transaction transaction;
    for (const auto& change : correction.changes)
        if (const Result changed = change(); !changed.ok())
            return changed;
    return transaction.commit();
}

void offer_new_bank(const std::string& party, const std::string& former)
{
    Correction bank {former, find_record(DBCF::by_code(party))[DBCF::CFCB], {}, {}};
    if (bank.now.empty() || bank.now == former)
        return;
    bank.gather<DBDF::Stored>(
        scan(DBDF::by_party(party)), DBDF::bank,
        [](auto document) { return !document[DBDF::confirmed] || rules::waits_for_invoice(document); },
        "documenti da confermare o da fatturare");
    bank.gather<DBOR::Stored>(
        scan(DBOR::by_party(party)), DBOR::bank, [](auto order) { return !order[DBOR::fully_evaded]; },
        "ordini aperti");
    bank.gather<DBAQ::Stored>(
        scan(DBAQ::by_party(party)), DBAQ::bank, [](auto order) { return !order[DBAQ::fully_evaded]; },
        "ordini aperti");
    if (!former.empty())  // those without one go to the bank of the card
        bank.gather<DBEF::Stored>(
            scan(DBEF::by_party(party)), DBEF::bank, rules::is_untouched, "effetti non ancora in banca");
    if (bank.changes.empty()
        || (!former.empty()
            && !confirmed(MGetString(text_id::CFBN, {bank.named}), "&Metti la nuova", {}, "&Lascia così")))
        return;
    ignore(tell_failure(store(bank), MGetString(text_id::CFBR)), "it has been told");
}

}
