/*
 * Finds a party's open documents, orders and receipts that still hold a former value, and keeps
 * for them a list of deferred changes and a text with their counts. For the bank, the text goes
 * into a question and the changes then run in one transaction; for the terms and the destination
 * the text alone is returned. The new bank is read from the stored card, so the card has to be
 * saved before offer_new_bank is called.
 */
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
    void gather(Scan<Of> cards, const TypedField<Of, std::string>& field,
        const std::function<bool(RecordView<Of>)>& is_open, std::string_view called)
    {
        const std::size_t before = changes.size();
        for (const auto& card : cards)
            if (card[field] == former && is_open(card))
                changes.emplace_back([this, field, number = card.id] {
                    return change_card<Of>(number, [&](auto& stored) { return stored.set(field, now), 0; });
                });
        // A kind with nothing found isn't named. A party with 2 orders and 1 purchase order gets
        // "ordini aperti" twice, once with 2 and once with 1.
        if (const std::size_t found = changes.size() - before)
            add_to_list(named, std::string(called) + " " + std::to_string(found));
    }

    void gather_open_work(const std::string& party, const TypedField<DBDF::Stored, std::string>& in_document,
        const TypedField<DBOR::Stored, std::string>& in_order,
        const TypedField<DBAQ::Stored, std::string>& in_purchase)
    {
        gather<DBDF::Stored>(
            scan(DBDF::by_party(party)), in_document,
            [](auto document) { return !document[DBDF::confirmed] || rules::waits_for_invoice(document); },
            "documenti da confermare o da fatturare");
        gather<DBOR::Stored>(
            scan(DBOR::by_party(party)), in_order, [](auto order) { return !order[DBOR::fully_evaded]; },
            "ordini aperti");
        gather<DBAQ::Stored>(
            scan(DBAQ::by_party(party)), in_purchase, [](auto order) { return !order[DBAQ::fully_evaded]; },
            "ordini aperti");
    }
};

}

static Result store(const Correction& correction)
{
    Transaction transaction;
    // The first change that fails ends the loop before the commit, and its result goes to the
    // caller.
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
    bank.gather_open_work(party, DBDF::bank, DBOR::bank, DBAQ::bank);
    if (!former.empty())  // those without one go to the bank of the card
        bank.gather<DBEF::Stored>(
            scan(DBEF::by_party(party)), DBEF::bank, rules::is_untouched, "effetti non ancora in banca");
    if (bank.changes.empty()
        || (!former.empty()
            && !confirmed(MGetString(text_id::CFBN, {bank.named}), "&Metti la nuova", {}, "&Lascia così")))
        return;
    ignore(tell_failure(store(bank), MGetString(text_id::CFBR)), "it has been told");
}

std::string left_on_terms(const std::string& party, const std::string& former)
{
    // Gathered for the text alone: `now` is empty here, so running these changes would wipe the
    // terms.
    Correction terms {former, {}, {}, {}};
    if (!former.empty())
        terms.gather_open_work(party, DBDF::payment, DBOR::payment, DBAQ::payment);
    return terms.named;
}

std::string left_at_destination(const std::string& party, const std::string& former)
{
    Correction place {former, {}, {}, {}};
    if (former.empty())
        return {};
    // Narrower than gather_open_work: a confirmed document that waits for its invoice isn't
    // counted here.
    place.gather<DBDF::Stored>(
        scan(DBDF::by_party(party)), DBDF::destination_address,
        [](auto document) { return !document[DBDF::confirmed]; }, "documenti da confermare");
    place.gather<DBOR::Stored>(
        scan(DBOR::by_party(party)), DBOR::destination_address,
        [](auto order) { return !order[DBOR::fully_evaded]; }, "ordini aperti");
    return place.named;
}

}
