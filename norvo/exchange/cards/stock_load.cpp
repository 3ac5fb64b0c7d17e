/*
 * Makes a stock load from a document and lets it leave for the archive of movements.
 * pav_create_carico() reads the document, fills a head and a row for each article, and hands the
 * load to send_once(). There a sum of the load, noted under the document's number, tells whether
 * it was sent before and whether it has changed since. sends_loads() says beforehand whether a
 * document is to have a load at all.
 */
#include "norvo/exchange/cards/stock_load.h"

#include "common/transfers.h"
#include "database/program_session.h"
#include "database/records.h"
#include "database/transaction.h"
#include "kt4/base/date.h"
#include "norvo/exchange/cards/card_marks.h"
#include "norvo/exchange/cards/saved_cards.h"
#include "norvo/session/firm_settings.h"
#include "norvo/session/process_mode.h"
#include "records/DBDF.h"
#include "records/DBMV.h"
#include "records/DBRI.h"
#include "records/DBRM.h"
#include "rules/document_kind.h"
#include "rules/evasion.h"
#include "rules/exchange_rates.h"
#include "rules/exposure.h"

#include <optional>

namespace norvo {

static constexpr std::string_view supplier = "carico.fornitore";

bool sends_loads(stored::ConstPlace document)
{
    return RecordView<DBDF::Stored>(document)[DBDF::confirmed] && firm_setting(supplier);
}

// The supplier's setting has to be there, which sends_loads() finds out first.
static void fill_head(RecordRef<DBMV::Stored> load, RecordView<DBDF::Stored> document)
{
    const DayNumber date = document[DBDF::date];
    load.set(DBMV::kind, DBMV::load)
        .set(DBMV::date, date)
        .set(DBMV::causal, "0019")
        .set(DBMV::invoice_number, fill_numdoc_from_fields(document[DBDF::number], document[DBDF::suffix]))
        .set(DBMV::invoice_date, date)
        .set(DBMV::to_warehouse, "01")
        .set(DBMV::to_deposit, "01")
        .set(DBMV::party, *firm_setting(supplier))
        .set(DBMV::agent, "SE");
}

// At the rates of its document, whose currency a movement doesn't have.
static void fill_row(RecordRef<DBRM::Stored> load, RecordView<DBRI::Stored> row, const rules::LireEuro& rates)
{
    // The prices go with this quantity, the fiscal value below with the fiscal one.
    const rules::Dec quantity = row[DBRI::quantity].typed();
    load.set(DBRM::article, row[DBRI::article])
        .set(DBRM::unit, row[DBRI::unit])
        .set(DBRM::quantity, row[DBRI::quantity])
        .set(DBRM::unit_value, price_at_rates(row[DBRI::net_price], rates, quantity))
        .set(DBRM::category, row[DBRI::category])
        .set(DBRM::typology, row[DBRI::typology])
        .set(DBRM::agent, "SE")
        .set(DBRM::value_with_vat, price_at_rates(row[DBRI::price_with_vat], rates, quantity))
        .set(DBRM::vat_code, row[DBRI::vat_code])
        .set(DBRM::vat_rate, row[DBRI::vat_rate])
        .set(DBRM::fiscal_quantity, row[DBRI::fiscal_quantity])
        .set(DBRM::fiscal_value, price_at_rates(row[DBRI::fiscal_value], rates, row[DBRI::fiscal_quantity]));
}

// Takes in the head and all rows in their order, so a row that only changed its place gives
// another sum too.
static std::string sum_of(Card& load)
{
    MarkSum sum;
    sum.add(load.bytes());
    for (int row = 1; row <= load.rows(); ++row)
        sum.add(load.row(row));
    return sum.digits(16);
}

// True when it was still here. Whatever has left can't be called back.
static bool take_back(std::int32_t document)
{
    WaitingCard waiting;
    // A waiting load bears its document's number with a minus sign: that of document 15 is found
    // as -15.
    while (next_leaving_card(DBMV::code, waiting).ok())
        if (waiting.card == -document)
            return forget_leaving_card(DBMV::code, waiting.place).ok();
    return false;
}

// A document has one load there, however often it is sent. What it was made of then is noted with its rows.
static Result send_once(std::int32_t document, Card& load, SentFile& sent)
{
    // Declared before the transaction, so it ends after it.
    std::optional<ProgramSession> session;
    if (holds_the_archive())
        session.emplace(zrt_udp.company + 1);
    Transaction transaction;
    std::string before;
    const std::string now = sum_of(load);
    const Result was_sent = mark_of_card(DBRI::code, document, &before);
    if (!was_sent.ok())
        return was_sent;
    // A load that was sent is taken back only with a session of one's own. If it is still waiting,
    // the new one replaces it; otherwise nothing is written, and the message depends on whether
    // the sums agree. As this happens within the transaction, a later failure leaves the taking
    // back uncommitted.
    if (was_sent > 0 && !(session && take_back(document))) {
        sent.said = MGetString(before == now ? text_id::XQLA : text_id::XQLC);
        return 0;
    }
    MarkSum mark;
    std::string of_document;
    Result done = mark_of(DBDF::code, document, of_document);
    mark.add(DBMV::code);
    mark.add(std::as_bytes(std::span(of_document)));
    if (done.ok())
        done = let_built_card_leave(
            *getnamedarchinfo(DBMV::code), load, document, mark_of_sum(mark, Kept::nowhere));
    // In the same transaction as the load, so that neither is kept without the other.
    if (done.ok())
        done = note_marked_card(DBRI::code, document, now);
    if (done.ok())
        done = transaction.commit();
    if (done.ok())
        sent.said = MGetString(text_id::XQLS);
    return done;
}

Result pav_create_carico(std::int32_t number, SentFile& sent)
{
    WholeCard<DBDF::Stored, DBRI::Stored> document;
    if (const Result read = read_card(number, document); !read.ok())
        return read;
    const archinfo& movements = *getnamedarchinfo(DBMV::code);
    Card load(movements);
    fill_head(RecordRef<DBMV::Stored>(load.bytes()), document.head);
    const rules::LireEuro rates = rules::document_rates(document.head);
    // Rows that name no article are left out; where none does, the load has its head alone.
    for (const auto& row : document.rows)
        if (rules::names_article(row.characters(DBRI::article)))
            fill_row(RecordRef<DBRM::Stored>(load.add_row()), row, rates);
    return send_once(number, load, sent);
}

}
