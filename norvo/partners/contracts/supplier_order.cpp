/*
 * Makes the distributor's order out of a customer's order, and stores the references that SAP
 * gives to such pairs. or_genera_ordine_fornitore locks and reads the order, asks the user, has
 * pass_on put the purchase together in memory, and only then has write store it and link it to the
 * customer's order. The references take another path: store_sap_references reads a file line by
 * line, and store_reference changes both orders of a line in one transaction.
 */
#include "norvo/partners/contracts/supplier_order.h"

#include "common/contracts.h"
#include "common/errors-sales.h"
#include "common/errors.h"
#include "common/partners.h"
#include "database/network/watched.h"
#include "database/records.h"
#include "database/transaction.h"
#include "kt4/base/format.h"
#include "norvo/cards/open_card.h"
#include "norvo/partners/contracts/field_reader.h"
#include "norvo/partners/contracts/order_rows.h"
#include "norvo/partners/distributor/settings.h"
#include "norvo/partners/file_import.h"
#include "norvo/partners/references.h"
#include "norvo/prints/job.h"
#include "norvo/session/alerts.h"
#include "norvo/session/session.h"
#include "norvo/session/text_lines.h"
#include "norvo/trade/trade_head.h"

#include <algorithm>

namespace norvo {

// ---- The order to the distributor

namespace {

// The suffix of an order's number tells its contract.
struct ContractOfSuffix {
    // A row without a payment leaves that of the purchase empty. Agreement and payment are names
    // of settings, not the codes themselves: S8 and S9 share the setting ag5, and only S9 also
    // reads pagamento_m.
    std::string_view suffix;
    std::string_view agreement;
    std::string_view payment = {};
};

struct PassedOn {
    ContractPurchase purchase;
    std::string at;  // what a refusal is about
};

}

static constexpr ContractOfSuffix contracts_by_suffix[] = {
    {"S8", "ag5"},
    {"S9", "ag5", "pagamento_m"},
    {"M1", "ag10", "pagamento_m"},
    {"P1", "ag1", "pagamento_p"},
    {"P2", "ag2", "pagamento_p"},
    {"Q1", "ag3", "pagamento_p"},
    {"M2", "ag4", "pagamento_m"},
    {"IT", "ag11", "pagamento_it"},
};

// What has left the firm's own shelf, or was called off, isn't bought.
static Result add_rows(PassedOn& made, OrderOf<Selling>& order)
{
    const OrderTrade<Selling> trade(order);
    for (std::size_t i = 0; i < order.rows.size(); ++i) {
        const TradeRow row = trade.row(i);
        // The purchase asks for the pieces still open, not for those ordered: with 10 ordered and
        // 4 of them gone, 6 are bought.
        const rules::Dec open = rules::open_pieces<Selling>(order.rows[i]);
        // An article ordered with 0 pieces has nothing open either, yet it isn't evaded and keeps
        // its row.
        const bool is_evaded = is_article(row) && open.sign() == 0 && pieces_of(row).sign() != 0;
        if (is_blank(row) || is_evaded)
            continue;
        contracts::RowPair made_rows;
        if (!is_article(row)) {
            // A row of text passes on without a search, under the article "#" that marks such
            // rows.
            made_rows.bought = {.article = "#",
                .text = row[&OfRow::description],
                .printed_on = row[&OfRow::printed_on] & printed_on::all};
        } else if (const Result filled = contracts::fill_one_row_or_and_aq(row[&OfRow::article], open,
                       {.purchase_agreement = made.purchase.agreement}, made_rows);
                   !filled.ok()) {
            made.at = row[&OfRow::article];
            return filled;
        }
        // The row's own delivery date, which fill_one_row_or_and_aq doesn't know of.
        made_rows.bought.delivery = order.rows[i][DBRO::delivery_date];
        made.purchase.rows.push_back(std::move(made_rows.bought));
    }
    return 0;
}

static DestinationAddress address_in(RecordView<DBOR::Stored> order)
{
    using namespace DBOR;
    return {order[destination_name], order[destination_more_name], order[destination_address],
        order[destination_town], order[destination_postcode], order[destination_province]};
}

std::optional<DestinationAddress> typed_address(const OrderOf<Selling>& order)
{
    // A copy is given the destination's own address, so that it can be compared with the one in
    // the order; the order itself stays untouched.
    OrderOf<Selling> proposal = order;
    OrderTrade<Selling> trade(proposal);
    take_destination(trade);
    const DestinationAddress address = address_in(order.head);
    // An empty address isn't a typed one: the purchase then gets none of its own, just as when
    // both are equal.
    const bool is_typed = address != DestinationAddress() && address != address_in(proposal.head);
    return is_typed ? std::optional(address) : std::nullopt;
}

static Result pass_on(OrderOf<Selling>& order, PassedOn& made)
{
    FirmSettings agreed(distributor::group);
    made.purchase = {.supplier = agreed.needed("fornitore"),
        .type = "16",
        .date = order.head[DBOR::date],
        .destination = order.head[DBOR::destination],
        .address = typed_address(order),
        .delivery = order.head[DBOR::delivery_date],
        .invoiced = order.head[DBOR::party],
        .tag = "CONSIP",
        .confirmed = false};
    const std::string suffix = order.head[DBOR::suffix];
    // A suffix that isn't in the table is no error: the purchase is made without agreement and
    // payment.
    const auto contract = std::ranges::find(contracts_by_suffix, suffix, &ContractOfSuffix::suffix);
    if (contract != std::end(contracts_by_suffix)) {
        made.purchase.agreement = agreed.needed(contract->agreement);
        // The agreement is required and its absence stops the work, while a payment that isn't set
        // just stays empty.
        made.purchase.payment = contract->payment.empty() ? "" : agreed.value(contract->payment);
    }
    // Asked once all required values have been read, so that the message can name what is missing.
    // It is empty on success, and add_rows may then put an article there.
    made.at = agreed.missing();
    return made.at.empty() ? add_rows(made, order) : Result(refusal::firm_setting_missing);
}

// Both orders know of each other, or neither is written.
static Result write(const ContractPurchase& purchase, std::int32_t order)
{
    // Each return before the commit gives up both changes, so a purchase can't stay behind without
    // its link.
    Transaction transaction;
    const Result written = genera_dbaq_from_rowlist(purchase);
    if (!written.ok())
        return written;
    // written.code is the number of the new purchase; the customer's order keeps it in its second
    // advance, and or_genera_ordine_fornitore refuses an order that already has one there.
    const Result linked = change_card<DBOR::Stored>(order, [&](auto& head) {
        head[DBOR::advance[1]].set(DBOR::Advance::number, written.code);
        return 0;
    });
    if (!linked.ok())
        return linked;
    const Result committed = transaction.commit();
    // On success the caller gets the result of the purchase, not that of the commit, because its
    // code is the number to be shown.
    return committed.ok() ? written : committed;
}

static bool is_agreed(const OrderOf<Selling>& order)
{
    std::string question = "Confermi la generazione dell'ordine a fornitore?";
    const std::int32_t before = purchase_behind(order.head);
    // The question names an earlier purchase only while that is still on file.
    if (before != 0 && has_record(DBAQ::by_internal_number(before)))
        question += "\n" + MGetString(text_id::COAG, {std::to_string(before)});
    return work_is_agreed(question, MGetString(text_id::COGE));
}

// ---- References

static Result store_reference(std::int32_t number, const std::string& reference, PartnerJournal& journal)
{
    const auto order = find_record(DBOR::by_internal_number(number));
    // 0 means no order, so it is refused whatever the search has found.
    if (number == 0 || !order) {
        journal.add(formatted("Ordine cliente numint %d non trovato", number));
        return database::code::key_not_found;
    }
    const std::int32_t bought = purchase_behind(order);
    // Both orders must be there before either is changed, since the reference belongs to the pair.
    if (bought == 0 || !has_record(DBAQ::by_internal_number(bought))) {
        journal.add(formatted("Ordine fornitore numint %d (DBOR %d) non trovato", bought, number));
        return database::code::key_not_found;
    }
    Transaction transaction;
    Result written = change_card<DBOR::Stored>(
        number, [&](auto& head) { return head.set(DBOR::corrective_actions, reference), 0; });
    if (!written.ok()) {
        journal.add(formatted("Errore scrittura Ordine cliente numint %d (err = %d)", number, written.code));
        return written;
    }
    written = change_card<DBAQ::Stored>(
        bought, [&](auto& head) { return head.set(DBAQ::remarks, reference), 0; });
    if (written.ok())
        written = transaction.commit();
    if (!written.ok())
        journal.add(
            formatted("Errore scrittura Ordine fornitore numint %d (err = %d)", bought, written.code));
    return written;
}

Result store_sap_references(const std::string& path, PartnerJournal& journal, SapReferences& references)
{
    constexpr std::size_t width = 60;
    TextLines lines(path);
    while (const std::string* const line = lines.next()) {
        contracts::FieldReader fields(*line, lines.number(), journal);
        // The reader goes through the line from left to right, so the number has to be taken
        // before the reference.
        const std::int32_t number = fields.whole_number();
        const std::string reference = fields.text(width);
        // A line with an unreadable field never reaches the orders. Each line has its own
        // transaction: one that fails is counted, and the next ones go on.
        const bool stored = fields.refused() == 0 && store_reference(number, reference, journal).ok();
        ++(stored ? references.stored : references.refused);
    }
    // Tells only how the reading of the file went; lines that failed show in the counts.
    return lines.result();
}

}

Result or_genera_ordine_fornitore(std::int32_t number)
{
    using namespace norvo;
    // Taken before the order is read and held until the end, so that what was checked and agreed
    // to is still what gets linked.
    RecordLock lock;
    std::int32_t holder = 0;
    if (const Result locked = lock.take(DBOR::code, number, &holder); !locked.ok()) {
        say_outcome(formatted("errore in ZRTLockEx %d session %d", locked.code, holder));
        return locked;
    }
    OrderOf<Selling> order;
    if (const Result read = read_card(number, order); !read.ok())
        return tell_failure(read, MGetString(text_id::COXX));
    if (has_second_advance(order.head))
        return tell_failure(refusal::second_advance_in_place, MGetString(text_id::COXX));
    if (order.head[DBOR::fully_evaded])
        return tell_failure(refusal::order_delivered, MGetString(text_id::COXX));
    // A refusal by the user isn't a failure: nothing has been written yet, and the result is 0.
    if (!is_agreed(order))
        return 0;
    PassedOn made;
    // Nothing is stored in this step, so a failed read can still end the work without a trace.
    Result result = database::watched([&] { return pass_on(order, made).code; });
    if (result.ok())
        result = write(made.purchase, number);
    if (result == refusal::document_type_missing)  // nobody has chosen it here
        result = refusal::distributor_type_missing;
    // made.at is filled only when pass_on fails, with the missing settings or the article; a
    // failure of write is told without it.
    if (!result.ok())
        return tell_failure(result, MGetString(text_id::COXX) + (made.at.empty() ? "" : "\n" + made.at));
    say_outcome(formatted("E' stato generato l'ordine a fornitore numero interno %d", result.code));
    return 0;
}

void acquisisci_sap_qrm()
{
    using namespace norvo;
    import_partner_file(
        text_id::COSR, text_id::COSX, [](const std::string& path, PartnerJournal& journal) -> FileOutcome {
            SapReferences references;
            const Result result = store_sap_references(path, journal, references);
            return {result,
                MGetString(
                    text_id::COSS, {std::to_string(references.stored), std::to_string(references.refused)})};
        });
}
