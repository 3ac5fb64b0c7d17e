/*
 * Carries the pieces lent to parties across a deletion of movements. read nets them by party,
 * place and article into goods, and write turns each holding in that map into a movement of its
 * own. The map is what the two share, so one object has to serve both, with read first. Entries
 * under an empty party name hold negative counts that balance the loads made in a party's name.
 */
#include "norvo/warehouse/jobs/goods_still_out.h"

#include "norvo/trade/stock_tables.h"
#include "norvo/warehouse/movement_writer.h"
#include "records/TBCM.h"

namespace norvo {

using rules::Causal;
using rules::MovementType;

static bool is_of_others(const std::string& deposit)
{
    return get_offset_from_code_deposito(deposit) >= rules::deposits_of_others.first;
}

Result GoodsStillOut::read(const std::set<std::string>& parties, const SomeMovements& leaving)
{
    for (const std::string& party : parties)
        for (const Lending lending : {Lending::or_for_work, Lending::by_party}) {
            LentByPlace lent;
            if (const Result read = read_lent_by(leaving, party, lending, lent); !read.ok())
                return read;
            for (const auto& [article, places] : lent)
                for (const auto& [place, left] : places) {
                    // Nothing left, or less than nothing, leaves no entry here, and so no
                    // movement.
                    if (left.sign() <= 0)
                        continue;
                    goods[{party, place}][article] = left;
                    // A load names him, and another one without a name takes back what it adds.
                    if (lending == Lending::by_party) {
                        // The counts of several parties add up here: 3 pieces left with one and 2
                        // with another in the same place bring this entry to -5.
                        rules::Dec& unnamed = goods[{"", place}][article];
                        unnamed = unnamed - left;
                    }
                }
        }
    return 0;
}

// The one that takes goods there, if there is one.
static std::string causal_for(const std::string& deposit)
{
    std::string found;
    for (const auto& record : scan(TBCM::by_code())) {
        const Causal causal = rules::causal_of(record);
        if (causal.goods_of_others != is_of_others(deposit)
            || causal.type
                != (causal.goods_of_others ? MovementType::other_load : MovementType::between_deposits))
            continue;
        // An exact match on the deposit wins at once; otherwise the first causal of the right kind
        // serves, and without one the answer is empty.
        if (record[TBCM::to_deposit] == deposit)
            return record[TBCM::CMCD];
        if (found.empty())
            found = record[TBCM::CMCD];
    }
    return found;
}

Result GoodsStillOut::write(DayNumber date, rules::StockYear year) const
{
    for (const auto& [holding, pieces] : goods) {
        const auto& [party, place] = holding;
        Record<DBMV::Stored> head;
        head.set(DBMV::date, date).set(DBMV::previous_year, year == rules::StockYear::previous);
        head.set(DBMV::causal, causal_for(place.deposit)).set(DBMV::party, party);
        head.set(DBMV::to_warehouse, place.warehouse).set(DBMV::to_deposit, place.deposit);
        // Leaving and entering the same place cancel out, so the stock there stays as it was.
        if (!is_of_others(place.deposit))
            head.set(DBMV::from_warehouse, place.warehouse).set(DBMV::from_deposit, place.deposit);
        if (head.blank(DBMV::causal))
            continue;  // it has been deleted, and nobody can lend any more
        MovementWriter movement(head);
        for (const auto& [code, count] : pieces)
            if (const auto article
                = find_record(DBMG::by_code(code), get_magaref_from_code(place.warehouse))) {
                if (const Result added = movement.add(article, count, {}); !added.ok())
                    return added;
            }
        if (const Result written = movement.finish(); !written.ok())
            return written;
    }
    return 0;
}

}
