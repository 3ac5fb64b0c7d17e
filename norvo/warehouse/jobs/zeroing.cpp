/*
 * Asks once for agreement, then zeroes the chosen archives one after the other. zeroings_of pairs
 * each choice with its function and the words for what is lost, and AzzeraSchedeMG runs one of
 * them between a start and an end mark. doazzermg scans and writes for all these functions, which
 * tell it what to clear. Each archive has its own transaction, so one that fails leaves those
 * before it zeroed.
 */
#include "norvo/warehouse/jobs/zeroing.h"

#include "common/inventory.h"
#include "database/records.h"
#include "database/transaction.h"
#include "kt4/base/text.h"
#include "norvo/prints/job.h"
#include "norvo/session/alerts.h"
#include "norvo/session/records.h"
#include "norvo/warehouse/jobs/carry_over.h"
#include "norvo/warehouse/jobs/inventory_book.h"
#include "records/DBAG.h"
#include "rules/opening_stock.h"
#include "rules/stock.h"

namespace norvo {

// Each record that `clear` changes is written.
template <class Of> static Result doazzermg(const KeyValue<Of>& all, const auto& clear)
{
    PleaseWait wait(MGetString(text_id::ELCO), get_num_in_file(Of::code));
    Transaction transaction;
    auto records = scan(all);
    for (auto& record : records) {
        wait.step();
        // clear works in place, so this copy is needed to see whether the record changed; one that
        // was zero already is not written.
        const Record<Of> before = record;
        clear(record);
        // The first write that fails returns before the commit, so the whole archive stays as it
        // was.
        if (const Result written = before == record ? Result(0) : store_record(record); !written.ok())
            return written;
    }
    return records.result().ok() ? transaction.commit() : records.result();
}

static Result zero_articles()
{
    return doazzermg(DBMG::by_code(), [](Record<DBMG::Stored>& article) {
        // An article that is not normal is left unchanged, so doazzermg does not write it.
        if (!rules::is_normal_article(article))
            return;
        for (const auto& block : DBMG::stock)
            article[block].clear();
        for (const auto& counts : DBMG::counts)
            article[counts].clear();
        rules::forget_opened_deposits(article);
    });
}

static Result zero_all_years()
{
    return doazzermg(DBIN::by_code(), [](Record<DBIN::Stored>& card) {
        for (const auto& year : DBIN::years)
            card[year].clear();
        for (const auto& opening : DBIN::openings)
            card[opening].clear();
    });
}

static Result zero_open_year()
{
    if (const Result made = make_room_in_inventory_book(); !made.ok())
        return made;
    // Read after the room is made, so that the slot fits the book as it now stands. Years and
    // openings share this index.
    const int slot = inventory_years().open_slot();
    return doazzermg(DBIN::by_code(), [slot](Record<DBIN::Stored>& card) {
        card[DBIN::years[slot]].clear();
        card[DBIN::openings[slot]].clear();
    });
}

static Result zero_agents()
{
    return doazzermg(DBAG::by_code(), [](Record<DBAG::Stored>& agent) {
        agent.set(DBAG::sales, {}).set(DBAG::fixed_earned, {}).set(DBAG::variable_earned, {});
        for (const auto& amount : DBAG::other_progressive)
            agent.set(amount, {});
        for (const auto& amount : DBAG::previous_progressive)
            agent.set(amount, {});
    });
}

namespace {

// loss completes both the question before the work and the message after a failure, so its words
// must fit either.
struct Zeroing {
    AZZM::Archives choice;
    Code archive;
    Result (*run)();
    std::string loss;
};

}

static std::vector<Zeroing> zeroings_of(const AZZM::Options& wanted)
{
    using enum AZZM::Archives;
    std::vector<Zeroing> all = {
        {articles, DBMG::code, zero_articles,
            "giacenze e costi degli articoli nel magazzino " + warehouse_code(zrt_udp.warehouse)
                + ", anche quelli consolidati"},
        {all_years, DBIN::code, zero_all_years, "tutti gli anni del libro inventario"},
        {open_year, DBIN::code, zero_open_year,
            "l'anno " + std::to_string(inventory_years().open()) + " del libro inventario"},
        {agents, DBAG::code, zero_agents, "i progressivi degli agenti"},
    };
    // Erasing keeps the order of the list, which is the order of the question and of the work.
    std::erase_if(all, [&](const Zeroing& zeroing) { return !wanted.archives.has(zeroing.choice); });
    return all;
}

static Result AzzeraSchedeMG(const Zeroing& zeroing)
{
    const auto archive = static_cast<std::int32_t>(zeroing.archive);
    mark_start(AZZM::Options::code, archive);
    const Result done = zeroing.run();
    // Negative codes alone reach the end mark: -5 stays -5, while a positive code is marked as 0.
    mark_end(AZZM::Options::code, archive, std::min(done.code, 0));
    return done;
}

Result ZeroingPanel::run(const Options& wanted)
{
    const std::vector<Zeroing> zeroings = zeroings_of(wanted);
    if (zeroings.empty()) {
        say_outcome("Scegli che cosa azzerare.");
        return 0;
    }
    std::string losses;
    for (const Zeroing& zeroing : zeroings)
        add_to_list(losses, zeroing.loss, "; ");
    if (!work_is_agreed("Vuoi azzerare " + losses + "? Non potrai recuperarli.", "A&zzera"))
        return database::code::cancelled;

    bool whole = true;
    // &= does not cut the loop short: after a failure the next archives are still zeroed, and the
    // answer is cancelled.
    for (const Zeroing& zeroing : zeroings)
        whole &= tell_failure(AzzeraSchedeMG(zeroing), "Norvo non ha azzerato " + zeroing.loss + ".").ok();
    if (whole)
        say_outcome("I progressivi sono azzerati.");
    return whole ? 0 : database::code::cancelled;
}

}
