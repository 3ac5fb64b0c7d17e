/*
 * Mends stock movements, cost centre movements, commissions and the company's status, and prints
 * which cost centre movements are missing. The repairs of cards scan an archive and hand its cards
 * to one Repair, which locks each, writes within a transaction and tallies the changed, the busy
 * and the failed until `finish` tells the person. Rows below a card go through `change_rows`,
 * whose count decides whether anything is committed. The report only reads, and the change of year
 * works on the status record without any cards.
 */
#include "norvo/upkeep/repairs/data_repairs.h"

#include "common/errors.h"
#include "common/repairs.h"
#include "database/network/service.h"
#include "database/records.h"
#include "database/transaction.h"
#include "kt4/base/format.h"
#include "layouts/LILG.h"
#include "norvo/accounting/centres/centre_movement.h"
#include "norvo/cards/held_card.h"
#include "norvo/cards/help.h"
#include "norvo/prints/job.h"
#include "norvo/prints/report.h"
#include "norvo/sales/document.h"
#include "norvo/session/alerts.h"
#include "norvo/session/company_records.h"
#include "norvo/session/records.h"
#include "records/DBCF.h"
#include "records/DBDF.h"
#include "records/DBMC.h"
#include "records/DBMG.h"
#include "records/DBMV.h"
#include "records/DBRB.h"
#include "records/DBRI.h"
#include "records/DBRN.h"
#include "records/TBCP.h"
#include "records/TBTC.h"
#include "rules/commissions.h"
#include "rules/evasion.h"
#include "rules/exchange_rates.h"

namespace norvo {

namespace {

// Of all cards of an archive.
class Repair {
public:
    Repair(std::string_view title, Code archive)
        : archive(archive)
        , window(std::in_place, title, get_num_in_file(archive))
    {
    }

    void step() { window->step(); }

    // A card with its rows, whole or not at all. `write` answers how many records it has changed.
    void mend(std::int32_t number, const std::function<Result()>& write)
    {
        // The lock is declared outside the transaction's block, so the card is still held while
        // the commit is done. When the card can't be had, `write` isn't called at all.
        RecordLock lock;
        Result done = hold_card(archive, number, lock);
        if (done.ok()) {
            Transaction transaction;
            done = write();
            if (done > 0)
                if (const Result stored = transaction.commit(); !stored.ok())
                    done = stored;
        }
        // Cards are counted here, not records: three changed rows of one document add 1. A failed
        // commit has already put its error in place of the count.
        changed += done > 0;
        if (done == refusal::card_in_use)
            ++in_use;
        else
            note(done);
    }

    // The window closes, and the person hears what was done.
    void finish(Result scanned)
    {
        // The window goes before anything is said. The scan's own result is noted after those of
        // the cards, so it is told only if no card has failed before.
        window.reset();
        note(scanned);
        ignore(tell_failure(failure, MGetString(text_id::RPFA)), "it is told");
        std::string outcome = MGetString(text_id::RPOK, {std::to_string(changed)});
        if (in_use > 0)
            outcome += "\n\n" + MGetString(text_id::RPUS, {std::to_string(in_use)});
        say_outcome(outcome);
    }

private:
    // Keeps the first failure: a later one doesn't replace it, and a good result doesn't clear it.
    void note(Result result) { failure = failure.ok() && !result.ok() ? result : failure; }

    const Code archive;
    std::optional<PleaseWait> window;
    int changed = 0;
    int in_use = 0;
    Result failure;
};

// Changes the rows of a card where `change` says so; answers how many.
template <class Of>
Result change_rows(const KeyValue<Of>& of_card, const std::function<bool(Filed<Of>& row)>& change)
{
    // Rows are gathered first and stored after the loop, so that no write falls into the scan that
    // is still reading them.
    std::vector<Filed<Of>> changed;
    auto rows = scan(of_card);
    for (auto& row : rows)
        if (change(row))
            changed.push_back(row);
    // A scan that breaks off ends the loop just like one that is through, so its result is asked
    // before the first row is stored. A card read by half is left as it was.
    if (!rows.result().ok())
        return rows.result();
    // When a row can't be stored, its error goes back in place of the count, and `mend` then
    // doesn't commit the rows stored before it.
    for (const auto& row : changed)
        if (const Result written = store_record(row); !written.ok())
            return written;
    return static_cast<std::int32_t>(changed.size());
}

}

// ---- Stock movements

static constexpr const char* movements_title = "Aggiornamento Carico-Scarico...";

// What a field names is in no archive; when it can't be read, who knows.
template <class Of>
static void mend_movements(
    const TypedField<DBMV::Stored, std::string>& field, const auto& key, const auto& mended_value)
{
    Repair repair(movements_title, DBMV::code);
    const auto names_nothing = [&](RecordView<DBMV::Stored> movement) {
        return !movement.blank(field) && find_record<Of>(key(std::string(movement[field]))).missing();
    };
    auto movements = scan(DBMV::by_number());
    for (const auto& movement : movements) {
        repair.step();
        if (names_nothing(movement))
            repair.mend(movement.id, [&]() -> Result {
                auto now = record_by_id<DBMV::Stored>(movement.id);  // somebody may just have saved it
                // A movement that has gone meanwhile, or that now names something real, answers 0
                // and counts as unchanged. Only a failed read is passed on as an error.
                if (!now || !names_nothing(now))
                    return now.failed() ? now.result : Result(0);
                const std::string mended = mended_value(now);
                // The value may be the same already, as when the party's own code is in no archive
                // either. Without this the movement would be written and counted at every run.
                if (now[field] == mended)
                    return 0;
                now.set(field, mended);
                const Result written = store_record(now);
                return written.ok() ? Result(1) : written;
            });
    }
    repair.finish(movements.result());
}

void azzera_destini_sporchi_in_dbmv()
{
    // The party's code takes the place of the unknown one: a movement of party C10 with
    // destination X99, which DBCF doesn't have, gets destination C10.
    mend_movements<DBCF::Stored>(
        DBMV::destination, [](const std::string& code) { return DBCF::by_code(code); },
        [](const auto& movement) { return movement[DBMV::party]; });
}

void azzera_tip_cons_sporchi_in_dbmv()
{
    mend_movements<TBTC::Stored>(
        DBMV::delivery_terms, [](const std::string& code) { return TBTC::by_code(code); },
        [](const auto&) { return std::string(); });
}

// ---- Cost centres

void azzera_dbmc_rbmm()
{
    Repair repair("Aggiornamento RBMM mov. centri di costo...", DBMC::code);
    auto movements = scan(DBMC::by_number());
    for (const auto& movement : movements) {
        repair.step();
        repair.mend(movement.id, [&] {
            return change_rows<DBRB::Stored>(DBRB::by_head(movement.id), [](auto& row) {
                // Asked before the field is set, since afterwards nobody could tell which rows had
                // a job. Only those are stored and counted.
                const bool had_job = !row.blank(DBRB::job);
                row.set(DBRB::job, "");
                return had_job;
            });
        });
    }
    repair.finish(movements.result());
}

void analisi_mc_mancanti_fesqu()
{
    using namespace layouts::LILG;
    checosa_help_id = id("VMCF");  // while its window asks
    Report report(
        layout, {.steps = get_num_in_file(DBRN::code), .action = id("VMCF"), .session = id("JOUR")});
    // Put back before the early return below, so that it doesn't stay set when there is no report.
    checosa_help_id = 0;
    if (!report)
        return;
    report.set_title(action_name(id("VMCF")));
    report.use_header(HDLJ);
    auto line = report.band(ROLF);
    Found<DBPN::Stored> head;
    const auto check = [&](RecordView<DBRN::Stored> row, const auto& account, int side, const char* column) {
        if (kind_to_allocate(row[account]) == CentreKind::none)
            return;
        // Both sides of a row, and the rows of one entry that follow each other, share the head
        // read here. An entry of ten rows costs one search instead of up to twenty.
        const std::int32_t entry = row[DBRN::entry];
        if (head[DBPN::number] != entry)
            head = find_record(DBPN::by_number(entry));
        const EntryPlace place = place_on_card(head, row, side);
        // A row without a place on the card has nothing to be looked up by, and apportioned
        // takings are not expected to state centres. Neither is reported as missing.
        const bool states_centres = place.row > 0 && head[DBPN::type] != DBPN::apportioned_takings;
        if (states_centres && date_is_in_gest_cori(head[DBPN::date])
            && !has_record(DBRB::by_entry(entry, place.row, place.side)))
            report.print(line.set(finding,
                formatted("Movimento Centro di costo non trovato PN num. %d riga %d (%s)", entry, place.row,
                    column)));
    };
    auto rows = scan(DBRN::by_entry());
    for (const auto& row : report.walk(rows)) {
        check(row, DBRN::debit_account, DBRB::first_account, "dare");
        check(row, DBRN::credit_account, DBRB::second_account, "avere");
    }
    if (!report.has_printed())
        report.print(line.set(finding, "Nessun movimento Centro di costo mancante - tutto OK"));
    report.finish();
}

// ---- Commissions

// The cost is that of one piece, in the currency of the books; the price that of the row's unit, in the
// document's.
static bool rework_commission(RecordRef<DBRI::Stored> row, const rules::ExchangeRates& exchange)
{
    const auto article = find_record(DBMG::by_code(row[DBRI::article]));
    const auto category
        = article ? find_record(TBCP::by_code(article[DBMG::commission_category])) : Found<TBCP::Stored>();
    // Without an article and its category there is no markup scale to go by, and the row keeps the
    // commission it has.
    if (!article || !category || category.id == 0)
        return false;
    const bool in_lire = company_status()[SYST::price_currency] == static_cast<int>(rules::Currency::lire);
    // Cost and net price are each worked out in lire and in euro, and the same half of both must
    // go into the markup. A row of 2 boxes with 12 pieces each takes the cost 24 times, but the
    // net price twice.
    const rules::LireEuro cost = rules::amount_of(rules::pieces_of(row), row[DBRI::cost]);
    const rules::LireEuro net
        = do_changeval(exchange, rules::amount_of(row[DBRI::quantity].typed(), row[DBRI::net_price]));
    const rules::Commission commission = commission_by_markup(
        {{}, {}, category[TBCP::PVr1], category[TBCP::PVr2], category[TBCP::PVp1], category[TBCP::PVp2]},
        in_lire ? cost.lire : cost.euro, in_lire ? net.lire : net.euro);
    // The whole commission goes into the fixed amount and the variable one is emptied. A row that
    // is so already answers false, so a second run doesn't write it again.
    if (commission.fixed == row[DBRI::fixed_commission] && row[DBRI::variable_commission].sign() == 0)
        return false;
    row.set(DBRI::fixed_commission, commission.fixed).set(DBRI::variable_commission, {});
    return true;
}

void ricalcola_provvigioni_gosvard()
{
    Repair repair("Ricalcolo provvigioni...", DBDF::code);
    auto documents = scan(DBDF::by_internal_number());
    for (const auto& document : documents) {
        repair.step();
        repair.mend(document.id, [&] {
            // The exchange is worked out once for the document and kept in the function for all
            // its rows.
            return change_rows<DBRI::Stored>(DBRI::by_head(document.id),
                [exchange = exchange_of(document)](auto& row) { return rework_commission(row, exchange); });
        });
    }
    repair.finish(documents.result());
}

// ---- The fiscal year

static Result note_previous_year(bool is_open)
{
    // The flag is set on the status as it is stored now. If that can't be read nothing is written,
    // as an old copy could undo what others have saved.
    if (const Result read = ZRTUpdate_Local_Systatus(zrt_udp.status); !read.ok())
        return read;
    company_status().set(SYST::previous_year_open, is_open);
    return ZRTWrite_Systatus(zrt_udp.status);
}

// Who came in the middle would go on in that year.
static Result close_previous_year()
{
    // Held until the function returns, thus over both the reading and the writing of the status.
    // Opening the year goes without it.
    const database::ClosedDoor meanwhile;
    return note_previous_year(false);
}

void force_esercizio(bool previous_year_is_open)
{
    const Result noted = previous_year_is_open ? note_previous_year(true) : close_previous_year();
    ignore(tell_failure(noted, MGetString(text_id::RPFA)), "it is told");
    // The flag may be changed in memory although the write has failed, and the next lines decide
    // by what is in memory.
    if (!noted.ok())
        ignore(ZRTUpdate_Local_Systatus(zrt_udp.status), "it is read again before it is written");
    // The session can only lose the year before, not gain it: true becomes false once that year is
    // closed, and false stays false even when it is opened.
    zrt_udp.previous_year = zrt_udp.previous_year && company_status()[SYST::previous_year_open];
    set_calculation_settings();
    invalidate_all_indexes();
    if (noted.ok())
        say_outcome(MGetString(previous_year_is_open ? text_id::RPDP : text_id::RPS1));
}

}
