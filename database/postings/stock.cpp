/*
 * A movement's old rows are taken out of the stock of their articles and its new rows are put in.
 * The constructor sorts both sets of rows by article; post then goes through the warehouses and
 * articles concerned, changes one article record in memory and writes it at the end. Counts of the
 * day come first, then the two years, then the deposits opened. Sums can be undone by subtraction,
 * but last costs, last dates and opened deposits can't, so these are looked for again among the
 * other movements when the change may have touched them.
 */
#include "database/postings/stock.h"

#include "database/postings/counted_goods.h"
#include "rules/opening_stock.h"
#include "rules/stock_count.h"

#include <algorithm>
#include <map>
#include <set>

namespace database {

using namespace rules;
using Row = Record<DBRM::Stored>;

Causal read_causal(Books& books, std::string_view code)
{
    const auto record = books.find(TBCM::by_code(code));
    return record ? causal_of(*record) : Causal();
}

namespace {

// The rows of one article in a movement as it was, and as it is now.
struct ArticleRows {
    // Both lists point into the movements handed to post_stock, whose rows must stay where they
    // are until the posting is done. Added rows can be written to, as they receive marks and ids.
    std::vector<const Row*> undone;
    std::vector<Row*> added;
};

struct Purchase {
    DayNumber date;
    std::int32_t movement;
    std::int32_t row;
    LireEuro cost;

    explicit Purchase(const Row& from)
        : date(from[DBRM::date])
        , movement(from[DBRM::head])
        , row(from[DBRM::row])
        , cost(from[DBRM::fiscal_value])
    {
    }
    // Several purchases on one day are told apart by movement number and then by row.
    auto order() const { return std::tuple(date, movement, row); }
};

// One block of one article.
struct Place {
    Filed<DBMG::Stored>& article;
    StockYear year;

    // A reference into the article record: what is set here reaches the books when post writes the
    // article.
    StockRef live() const { return article[live_stock(year)]; }
    StockView consolidated() const { return article[consolidated_stock(year)]; }
};

class StockPosting {
public:
    StockPosting(Books& books, const StockMovement* before, StockMovement* after);
    void post();

private:
    struct Version {
        Movement movement;
        StockYear year;
        // A movement counts only in the block of its own year. If its date is corrected from one
        // year to the other, it is undone in one block and added in the other.
        bool touches(const Place& place) const
        {
            return place.year == year && movement.concerns(place.article.warehouse);
        }
    };

    Movement movement_of(const Record<DBMV::Stored>& head);
    std::set<Warehouse> warehouses() const;
    void post_rows(const Place& place, const ArticleRows& rows);
    void post_counts(Filed<DBMG::Stored>& article, const ArticleRows& rows);
    void find_opened_deposits(const Place& place, const ArticleRows& rows);
    void find_last_purchases(const Place& place, std::vector<Purchase> purchases);
    void find_last_unload(const Place& place, DayNumber added);
    void newest_first(const Place& place, const std::function<bool(const Movement&, const Row&)>& visit);

    Books& books;
    // At least one of `before` and `after` must be given, since a deleted movement takes its
    // number from `before`.
    const std::int32_t number;
    std::optional<Version> old;
    std::optional<Version> now;
    std::map<std::string, ArticleRows> articles;
    std::map<std::string, Causal> causals;
    std::optional<DepositKinds> kinds;  // read when a count asks for them
};

StockPosting::StockPosting(Books& books, const StockMovement* before, StockMovement* after)
    : books(books)
    , number(after ? after->number() : before->number())
{
    if (before) {
        old = {movement_of(before->head), year_of(before->head)};
        for (const Row& row : before->rows)
            articles[row[DBRM::article]].undone.push_back(&row);
    }
    if (after) {
        now = {movement_of(after->head), year_of(after->head)};
        // The mark is cleared on new rows whatever the caller left in it; post_counts alone
        // decides whether it is set again.
        for (Row& row : after->rows)
            articles[row[DBRM::article]].added.push_back(&row.set(DBRM::since_count, false));
    }
}

Movement StockPosting::movement_of(const Record<DBMV::Stored>& head)
{
    // Walking back through an article's rows meets the same few codes many times, so each is
    // looked up once for the whole posting.
    const auto [known, is_new] = causals.try_emplace(head[DBMV::causal]);
    if (is_new)
        known->second = read_causal(books, known->first);
    return {head, known->second};
}

std::set<Warehouse> StockPosting::warehouses() const
{
    // Both versions are asked, so a warehouse that the correction has dropped still gets its old
    // rows undone. The set keeps a shared warehouse from being posted twice. Zero stands for no
    // warehouse.
    std::set<Warehouse> all;
    for (const auto& version : {old, now})
        if (version)
            for (const Warehouse warehouse : {version->movement.from, version->movement.to})
                if (warehouse != 0 && version->movement.concerns(warehouse))
                    all.insert(warehouse);
    return all;
}

void StockPosting::post()
{
    for (const Warehouse warehouse : warehouses())
        for (const auto& [code, rows] : articles) {
            auto article = books.find(DBMG::by_code(code), warehouse);
            // An article that is missing, or isn't a normal one, is passed over, and its rows get
            // no id here.
            if (!article || !is_normal_article(*article))
                continue;
            for (Row* row : rows.added)
                row->set(DBRM::article_id, article->id);
            post_counts(*article, rows);  // beside the stock of before
            // Both years are tried, and `touches` decides which of them the old and the new rows
            // change.
            for (const StockYear year : {StockYear::current, StockYear::previous})
                post_rows({*article, year}, rows);
            find_opened_deposits({*article, StockYear::current}, rows);
            books.write(*article);
        }
}

// Whether goods have moved before the count or after it is settled when their paper comes. What moved after
// it has done so still when the paper is corrected or deleted, also on a later day; with another date it
// hasn't.
void StockPosting::post_counts(Filed<DBMG::Stored>& article, const ArticleRows& rows)
{
    const auto& [movement, year] = old ? *old : *now;
    // With a new date the counts of the old day only lose the old rows; the new rows are neither
    // added nor marked.
    const bool has_day = !old || !now || old->movement.date == now->movement.date;
    const bool is_since
        = std::ranges::any_of(rows.undone, [](const Row* row) { return (*row)[DBRM::since_count]; });
    if (is_since && has_day)
        for (Row* row : rows.added)
            row->set(DBRM::since_count);
    // What is carried over was there already when it was counted.
    const bool is_new = rows.undone.empty() && has_day && movement.date == today() && !movement.carries_over;
    if (!(is_since || is_new) || !has_counts_of_day(article, movement.date, year))
        return;
    // Gathers the net change alone. If a load of 10 is corrected to 12, the old row gives -10 and
    // the new one +12, so the counts move by 2.
    Stock moved;
    for (const Row* row : rows.undone)
        local_DoAggMG(movement, *row, moved, article.warehouse, Counting::undo);
    if (has_day)
        for (const Row* row : rows.added)
            local_DoAggMG(now->movement, *row, moved, article.warehouse);
    if (!kinds)
        kinds = read_deposit_kinds(books);
    if (move_counts(article, moved, movement.date, is_since, *kinds, year) && has_day)
        for (Row* row : rows.added)
            row->set(DBRM::since_count);
}

// Where an opening stock is taken back, another one may have opened the deposit too.
void StockPosting::find_opened_deposits(const Place& place, const ArticleRows& rows)
{
    // Without rows of this article, or outside this place, a version has opened nothing.
    const auto opened_by = [&place](const std::optional<Version>& version, bool has_rows) {
        return version && has_rows && version->touches(place) ? deposit_opened_by(version->movement) : 0;
    };
    const DepositBits before = opened_by(old, !rows.undone.empty());
    DepositBits opened = opened_by(now, !rows.added.empty());
    const bool is_known = place.article[DBMG::opened_deposits[0]] != 0;
    // If the same deposits are opened as before, a search could change nothing, unless the article
    // doesn't have them on record yet.
    if (opened == before && (opened == 0 || is_known))
        return;
    // The movement's own bits are in `opened` already, because newest_first leaves it out. The
    // visit goes on to the end, as any of the others may have opened a further deposit.
    opened |= opened_deposits(place.article, Part::consolidated);
    newest_first(place, [&](const Movement& movement, const Row&) {
        opened |= deposit_opened_by(movement);
        return true;
    });
    set_opened_deposits(place.article, Part::live, opened);
}

// The last costs and dates go by the order of the rows, not by that of saving: unless the rows are simply the
// newest, these are looked for again.
void StockPosting::post_rows(const Place& place, const ArticleRows& rows)
{
    books.work_in(place.year == StockYear::previous ? Books::Year::previous : Books::Year::current);
    // Read before the rows are applied, because the test further down needs the date as it was
    // without them.
    const DayNumber last_purchase = place.live()[DBMG::Stock::last_purchase];
    bool purchases_in_doubt = false;
    DayNumber undone_unload = 0;
    if (old && old->touches(place))
        for (const Row* row : rows.undone) {
            local_DoAggMG(old->movement, *row, place.live(), place.article.warehouse, Counting::undo);
            purchases_in_doubt |= is_priced_purchase(old->movement, *row);
            if (is_dated_unload(old->movement))
                undone_unload = old->movement.date;
        }

    std::vector<Purchase> purchases;
    DayNumber added_unload = 0;
    if (now && now->touches(place))
        for (const Row* row : rows.added) {
            local_DoAggMG(now->movement, *row, place.live(), place.article.warehouse);
            if (is_priced_purchase(now->movement, *row))
                purchases.emplace_back(*row);
            if (is_dated_unload(now->movement))
                added_unload = now->movement.date;
        }

    // A purchase that was undone may have been the last one or the one before it. An added
    // purchase on the day of the last one is in doubt too, as the order within a day goes by
    // number.
    if (purchases_in_doubt || (!purchases.empty() && now->movement.date <= last_purchase))
        find_last_purchases(place, std::move(purchases));
    // If an unload moves from day 20 back to day 10 and the last unload is day 20, that date may
    // have come from this movement alone. If the last unload is day 25, another movement gave it
    // and it stands.
    if (undone_unload > added_unload && undone_unload >= place.live()[DBMG::Stock::last_unload])
        find_last_unload(place, added_unload);
}

// The rows of all other movements that count in this place, until `visit` answers false.
void StockPosting::newest_first(
    const Place& place, const std::function<bool(const Movement&, const Row&)>& visit)
{
    books.each_backwards(DBRM::by_article(place.article[DBMG::MGCD], place.year), [&](const Row& row) {
        // The movement being posted is left out, as its stored rows may be those of either
        // version. Callers bring in its new rows themselves.
        const auto head
            = row[DBRM::head] == number ? std::nullopt : books.read<DBMV::Stored>(row[DBRM::head]);
        if (!head)
            return true;
        const Movement movement = movement_of(*head);
        return !movement.concerns(place.article.warehouse) || visit(movement, row);
    });
}

void StockPosting::find_last_purchases(const Place& place, std::vector<Purchase> purchases)
{
    using namespace DBMG::Stock;
    // Two figures are kept, the last cost and the previous one, so two purchases from other
    // movements are enough. The movement's own come on top, because they may all be older: with
    // three of them the walk ends at five.
    const std::size_t enough = purchases.size() + 2;
    newest_first(place, [&](const Movement& movement, const Row& row) {
        if (is_priced_purchase(movement, row))
            purchases.emplace_back(row);
        return purchases.size() < enough;
    });
    std::ranges::sort(purchases, {}, &Purchase::order);

    StockRef live = place.live();
    const StockView start = place.consolidated();
    // Starts again from the consolidated block, so the figures from there remain where too few
    // purchases are found. The purchases are then noted from the oldest to the newest.
    live.set(previous_cost, start[previous_cost]).set(previous_purchase, start[previous_purchase]);
    live.set(last_cost, start[last_cost]).set(last_purchase, start[last_purchase]);
    for (const Purchase& purchase : purchases)
        note_purchase(live, purchase.date, purchase.cost);
}

void StockPosting::find_last_unload(const Place& place, DayNumber added)
{
    place.live().set(
        DBMG::Stock::last_unload, std::max(added, place.consolidated()[DBMG::Stock::last_unload]));
    newest_first(place, [&](const Movement& movement, const Row&) {
        if (is_dated_unload(movement))
            note_unload(place.live(), movement.date);
        // Older movements can't give a later date, so the walk ends there. Starting from day 10, a
        // load of day 15 lets it go on, an unload of day 12 is noted, and the walk stops.
        return movement.date > place.live()[DBMG::Stock::last_unload];
    });
}

}

void post_stock(Books& books, const StockMovement* before, StockMovement* after)
{
    StockPosting(books, before, after).post();
}

}
