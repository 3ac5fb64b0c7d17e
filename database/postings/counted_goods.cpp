#include "database/postings/counted_goods.h"

#include "database/postings/lots.h"
#include "database/postings/stock.h"
#include "records/TBDE.h"
#include "rules/evasion.h"
#include "rules/stock_count.h"

#include <map>
#include <utility>

namespace database {

using namespace rules;

namespace {

class CountedGoods {
public:
    explicit CountedGoods(Books& books);
    // Those that the count's correction has left out, as the movement was in the books then or is known to
    // have come late.
    void add(const StockMovement& movement, Counting counting);
    void correct();

private:
    using RowOfMovement = std::pair<std::int32_t, std::int32_t>;
    // Of those since that day that were made later than that movement, which may be 0. What has moved a count
    // isn't in the correction of that count, which is the next one of its day.
    std::optional<RowOfMovement> first_correction(
        const MovedPieces& place, DayNumber day, std::int32_t movement, bool has_moved_count);
    void lower_lots(const StockMovement& correction, std::int32_t row);

    Books& books;
    const DepositKinds kinds;
    std::map<RowOfMovement, Dec> changes;  // of the stock
};

}

DepositKinds read_deposit_kinds(Books& books)
{
    DepositKinds kinds {};
    books.each(TBDE::by_code(), TBDE::by_code(), [&](const Filed<TBDE::Stored>& deposit) {
        if (const int place = get_offset_from_code_deposito(deposit[TBDE::DECD]); place != no_deposit)
            kinds.at(static_cast<std::size_t>(place)) = static_cast<DepositKind>(deposit[TBDE::kind]);
        return true;
    });
    return kinds;
}

CountedGoods::CountedGoods(Books& books)
    : books(books)
    , kinds(read_deposit_kinds(books))
{
}

std::optional<CountedGoods::RowOfMovement> CountedGoods::first_correction(
    const MovedPieces& place, DayNumber day, std::int32_t movement, bool has_moved_count)
{
    std::optional<RowOfMovement> found;
    const auto look_at = [&](const Filed<DBRM::Stored>& row) {
        if (row[DBRM::head] <= movement)
            return true;
        const auto head = books.read<DBMV::Stored>(row[DBRM::head]);
        if (!head || !corrects_count_of(*head, place, kinds))
            return true;
        if (std::exchange(has_moved_count, false) && row[DBRM::date] == day)
            return true;
        found = {row[DBRM::head], row[DBRM::row]};
        return false;
    };
    for (const StockYear year : {StockYear::previous, StockYear::current})
        if (!found)
            books.each(
                DBRM::by_article(place.article, year, day), DBRM::by_article(place.article, year), look_at);
    return found;
}

void CountedGoods::add(const StockMovement& movement, Counting counting)
{
    const Movement moved(movement.head, read_causal(books, movement.head[DBMV::causal]));
    const std::int32_t counted_after = movement.head[DBMV::were_counted] ? 0 : movement.number();
    for (const auto& row : movement.rows) {
        for (const MovedPieces& place : moved_pieces(moved, {&row, 1})) {
            const auto correction
                = first_correction(place, moved.date, counted_after, row[DBRM::since_count]);
            if (!correction)
                continue;
            Dec& change = changes[*correction];
            change = counting == Counting::add ? change + place.pieces : change - place.pieces;
        }
    }
}

void CountedGoods::correct()
{
    for (const auto& [place, more] : changes) {
        auto correction = more.sign() == 0 ? std::nullopt : books.read_card<StockMovement>(place.first);
        if (!correction)
            continue;
        // One of 0 stays: it tells of the count, should the paper be deleted.
        auto& row = correction->rows.at(static_cast<std::size_t>(place.second) - 1);
        const Dec change = correction->head[DBMV::kind] == DBMV::load ? -more : more;
        row.set(DBRM::quantity, RowQuantity(row[DBRM::quantity].typed() + change))
            .add(DBRM::fiscal_quantity, change);
        books.write_card(*correction);
        lower_lots(*correction, place.second);
    }
}

// To what is left of its row.
void CountedGoods::lower_lots(const StockMovement& correction, std::int32_t row)
{
    const auto first = books.find(DBRT::by_movement(correction.number(), row));
    auto lots = first ? books.read_card<LotMovement>((*first)[DBRT::head]) : std::nullopt;
    if (!lots)
        return;
    Dec left = correction.rows.at(static_cast<std::size_t>(row) - 1)[DBRM::fiscal_quantity];
    std::erase_if(lots->rows, [&](auto& lot) {
        if (lot[DBRT::movement_row] != row)
            return false;
        const Dec part = left.sign() > 0 ? part_of(lot[DBRT::quantity], left) : Dec();
        lot.set(DBRT::quantity, part);
        left = left - part;
        return part.sign() == 0;
    });
    if (lots->rows.empty())
        books.delete_card(*lots);
    else
        books.write_card(*lots);
}

void post_counted_goods(Books& books, const StockMovement& before, const StockMovement* after)
{
    // What last year has left follows its papers, which find the counts themselves. Deleted, it comes again
    // with the next closing.
    const bool follows_papers = before.head[DBMV::carries_over] && (!after || books.posts_for_another_card());
    // What a person corrects in an earlier count leaves the later ones as they were.
    const bool follows_count = before.head[DBMV::corrects_count] && books.posts_for_another_card();
    if (follows_count || follows_papers)
        return;
    CountedGoods goods(books);
    goods.add(before, Counting::undo);
    if (after)
        goods.add(*after, Counting::add);
    goods.correct();
}

}
