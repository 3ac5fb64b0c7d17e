/*
 * Reads causals, deposits and warehouses for cards and prints, and decides which places a movement
 * gets. propose_places fills them from a causal; keeps_shelf tells whether a chosen deposit
 * outlives a change of causal. Deposit titles are read from the table at each call, so nothing
 * here goes stale.
 */
#include "norvo/trade/stock_tables.h"

#include "database/records.h"
#include "norvo/session/session.h"
#include "records/DBMG.h"
#include "records/TBDE.h"
#include "records/TBMA.h"

#include <utility>

rules::Causal MVReadCau(std::string_view code, Record<TBCM::Stored>* copy)
{
    const auto causal = find_record(TBCM::by_code(code));
    if (copy)
        *copy = causal;
    return rules::causal_of(causal);
}

bool norvo::has_stock_moved(std::int32_t& seen)
{
    const archinfo* const articles = getnamedarchinfo(DBMG::code);
    // The exchange stores the new count even when the answer is false. Without the archive's
    // information `seen` stays as it was.
    return articles && std::exchange(seen, articles->rereads) != articles->rereads;
}

std::string norvo::proposed_warehouse(std::string_view code)
{
    // An empty code stays empty, as a causal may propose no warehouse.
    if (code.empty() || has_record(TBMA::by_code(code)))
        return std::string(code);
    return warehouse_code(zrt_udp.warehouse);
}

void norvo::propose_places(RecordRef<DBMV::Stored> movement, RecordView<TBCM::Stored> causal)
{
    // Deposits are overwritten even when filled, whereas a warehouse already named stays.
    movement.set(DBMV::from_deposit, causal[TBCM::from_deposit])
        .set(DBMV::to_deposit, causal[TBCM::to_deposit]);
    if (movement.blank(DBMV::from_warehouse))
        movement.set(DBMV::from_warehouse, proposed_warehouse(causal[TBCM::from_warehouse]));
    if (movement.blank(DBMV::to_warehouse))
        movement.set(DBMV::to_warehouse, proposed_warehouse(causal[TBCM::to_warehouse]));
}

bool norvo::is_own_shelf(std::string_view deposit)
{
    // Reads the whole deposit table each time, which counts in a loop.
    const rules::DepositKind kind = update_tbde_stuff().kind_of(deposit);
    return kind != rules::DepositKind::unavailable && kind != rules::DepositKind::with_others;
}

bool norvo::keeps_shelf(
    const std::string& deposit, GoodsSide side, std::string_view before, RecordView<TBCM::Stored> causal)
{
    if (deposit.empty() || before.empty())
        return false;
    const bool arrives = side == GoodsSide::arrives;
    const auto place = arrives ? TBCM::to_deposit : TBCM::from_deposit;
    const auto warehouse = arrives ? TBCM::to_warehouse : TBCM::from_warehouse;
    const auto former = find_record(TBCM::by_code(before));
    // Deposit and warehouse must both agree between the causals, and a causal that proposes no
    // deposit keeps nothing.
    return !causal.blank(place) && former[place] == causal[place] && former[warehouse] == causal[warehouse]
        && is_own_shelf(deposit);
}

rules::DepositKind norvo::DepositTitles::kind_of(std::string_view code) const
{
    const int deposit = get_offset_from_code_deposito(code);
    // The code without a place has to be caught first, as it is no index into the array.
    return deposit == rules::no_deposit ? rules::DepositKind::none : kinds[deposit];
}

norvo::DepositTitles update_tbde_stuff()
{
    norvo::DepositTitles titles;
    for (const auto& deposit : scan(TBDE::by_code())) {
        const int place = get_offset_from_code_deposito(deposit[TBDE::DECD]);
        if (place == rules::no_deposit)
            continue;
        titles.names[place] = deposit[TBDE::DEDE];
        titles.kinds[place] = static_cast<rules::DepositKind>(deposit[TBDE::kind]);
    }
    return titles;
}
