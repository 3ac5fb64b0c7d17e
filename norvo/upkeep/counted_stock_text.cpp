/*
 * Turns the lines of a counted stock list into inventory counts, an article at a time.
 * day_when_counted() settles first whether the list is a count or the opening stock. Then add()
 * checks each line and sums it into its article's entry in counts, and lacks() marks the article
 * of a refused line; store() must come after all of them, because one bad line refuses the whole
 * article. Goods at a holder go a separate way: they are summed apart from the deposits and only
 * compared with what the books say he had on that day.
 */
#include "norvo/upkeep/counted_stock_text.h"
#include "norvo/exchange/plain_text.h"

#include "common/errors-warehouse.h"
#include "common/errors.h"
#include "common/spreadsheets.h"
#include "kt4/base/text.h"
#include "norvo/prints/panel.h"
#include "norvo/session/records.h"
#include "norvo/session/unattended.h"
#include "norvo/trade/article_lookup.h"
#include "norvo/trade/article_units.h"
#include "norvo/trade/returned_goods.h"
#include "norvo/upkeep/opening_stock_text.h"
#include "norvo/warehouse/counted_lots.h"
#include "norvo/warehouse/inventory_counts.h"
#include "norvo/warehouse/prints/stock_at_date.h"
#include "panels/CGIA.h"
#include "records/DBLO.h"
#include "records/DBMV.h"
#include "records/DBRM.h"
#include "records/TBDE.h"
#include "rules/evasion.h"

#include <algorithm>
#include <vector>

namespace norvo {

using rules::Dec;

namespace {

class CountQuestion final : public Panel<CGIA::Options> {
public:
    explicit CountQuestion(CGIA::Kind proposed)
        : proposed(proposed)
    {
    }

private:
    void start() override { options.kind = proposed; }
    void rules() override { enable(options.day, options.kind == CGIA::Kind::counted); }
    Refusal check() override
    {
        // For the opening stock the day is greyed and may hold anything, so it isn't checked.
        return {options.kind == CGIA::Kind::counted ? check_day_of_count(options.day) : 0, options.day};
    }

    const CGIA::Kind proposed;
};

}

std::optional<DayNumber> day_when_counted(std::string_view titles)
{
    const rules::FiscalYear& year = rules::settings().year();
    // The search begins a day after the year's start, so movements dated on the first day alone
    // don't raise the question.
    auto moved = scan_between(DBMV::by_date(static_cast<DayNumber>(year.start + 1)), DBMV::by_date(year.end));
    if (unattended() || year.end < today() || moved.begin() == moved.end())
        return 0;
    CountQuestion question(has_values_of_stock(titles) ? CGIA::Kind::opening : CGIA::Kind::counted);
    if (!question.ask())
        return std::nullopt;
    return question.options.kind == CGIA::Kind::counted ? question.options.day : 0;
}

std::int32_t CountedStock::add(ConstBytes line, const std::string& text)
{
    const RecordView<DBRM::Stored> typed(line);
    Filed<DBMG::Stored> article;
    if (const Result found = find_stocked_article(typed[DBRM::article], article); !found.ok())
        return found;
    const rules::Units units = units_of(article);
    // A line that names no unit is in the article's first one; a named unit is put in capitals
    // before it is compared.
    const std::string unit = typed.blank(DBRM::unit) ? units.first : utf8_to_capitals(typed[DBRM::unit]);
    if (!has_unit(units, unit))
        return refusal::unit_not_of_article;
    if (typed[DBRM::quantity].sign() < 0)
        return refusal::number_needed;
    std::string code;
    if (const std::int32_t refused = find_listed_deposit(typed, code))
        return refused;
    int deposit = rules::no_deposit;
    if (!code.empty()) {
        deposit = get_offset_from_code_deposito(code);
        if (deposit == rules::no_deposit || !find_record(TBDE::by_code(code)))
            return refusal::no_such_deposit;
    }
    // The entry is made only after the checks above, so a refused line leaves no empty count
    // behind.
    Count& count = counts[article[DBMG::MGCD]];
    // Converted before it is summed, since the lines of one article may use different units.
    const Dec pieces = fiscal_values(unit, typed[DBRM::quantity], {}, units).quantity;
    if (const std::string holder = find_listed_holder(typed); !holder.empty()) {
        // The key has the deposit only if the line names it, while goods.deposit keeps the one
        // found in any case, for refusal_of(). Nothing of this goes into by_deposit, so a holder's
        // goods are not noted as the firm's own.
        WithHolder& goods = count.by_holder[{holder, names_deposit(typed) ? deposit : rules::no_deposit}];
        goods.deposit = deposit;
        goods.pieces = goods.pieces + pieces;
        add_to_list(goods.text, text, "\r");
        return 0;
    }
    // This makes the entry even for a quantity of 0, and so a place found empty is noted as a
    // count of 0.
    Dec& here = count.by_deposit[deposit];
    const LotEntry lot = find_listed_lot(article, typed);
    here = here + pieces;
    // Three cases: a lot that is kept, a lot named in the line but not found for the article,
    // which only gives a warning later, and goods without any lot, which refuse the article if
    // other lines have lots. A line of 0 pieces without a lot is not held against it.
    if (!lot.code.empty())
        add_lot(count.lots, lot, pieces);
    else if (names_lot(typed))
        count.leaves_lots_out = true;
    else if (pieces.sign() != 0)
        count.has_goods_of_no_lot = true;
    add_to_list(count.text, text, "\r");
    return 0;
}

void CountedStock::lacks(ConstBytes refused_line)
{
    const std::string code = utf8_to_capitals(RecordView<DBRM::Stored>(refused_line)[DBRM::article]);
    Filed<DBMG::Stored> article;
    // The article may have no good line yet: the entry made here then carries the mark for those
    // that follow. If none follow its text stays empty, and store() passes over it.
    if (!code.empty() && find_sold_article(code, article).ok())
        counts[article[DBMG::MGCD]].lacks_line = true;
}

Result CountedStock::note(CardImport& cards, const std::string& code, const Count& count) const
{
    auto article = find_record(DBMG::by_code(code));
    if (!article)
        return article.result;
    // Where no line names a deposit the one count covers the range of all own deposits; otherwise
    // each place gets a range of its own.
    const bool is_whole = count.by_deposit.size() == 1 && count.by_deposit.contains(rules::no_deposit);
    std::map<int, Dec> places;  // beside others, that without a name is the first
    for (const auto& [deposit, quantity] : count.by_deposit) {
        // Lines with no deposit fall to the first own one: 5 without a name and 3 in the first
        // make 8 there. This relies on no_deposit being lower than the first.
        Dec& here = places[std::max(deposit, rules::own_deposits.first)];
        here = here + quantity;
    }
    for (const auto& [deposit, quantity] : places) {
        const rules::Deposits deposits
            = is_whole ? rules::own_deposits : rules::Deposits {deposit, deposit + 1};
        // The former counts have to be looked up before note_count() puts the new one into the
        // article.
        for (const rules::StockCount& former : rules::counts_replaced_by(article, deposits))
            if (former.counted != quantity)
                cards.warn(warning::count_replaced, "Contato prima: " + former.counted.text());
        rules::note_count(article, {deposits, day, quantity});
    }
    if (count.leaves_lots_out)
        cards.warn(warning::lot_left_out);
    for (const LotEntry& lot : count.lots)
        if (!has_record(DBLO::by_article(code, lot.code)))
            cards.warn(warning::lot_is_new, "Lotto: " + lot.code);
    // What earlier counts found in deposits that this list doesn't mention, so that note_lots()
    // gets it along with the lots counted now.
    Dec beside;
    for (const rules::StockCount& other : rules::counts_of(article, rules::own_deposits))
        if (!places.contains(other.deposits.first))
            beside = beside + other.counted;
    const Result stored = store_record(article);
    // The lots are noted only after the article is stored; if that fails, its result is answered
    // and no lot is touched.
    return stored.ok() && !count.lots.empty() ? note_lots(code, day, count.lots, beside) : stored;
}

namespace {

// What customers and workshops had of ours at the end of a day, by the books.
class HeldByOthers {
public:
    explicit HeldByOthers(DayNumber day)
        : day(day)
    {
    }
    Result read(const std::string& holder, const std::string& article, std::map<int, Dec>& by_deposit);

private:
    const DayNumber day;
    StockAtDate stock_then {day};
    std::map<std::string, LentByPlace> lent;  // by holder
};

}

Result HeldByOthers::read(
    const std::string& holder, const std::string& article, std::map<int, Dec>& by_deposit)
{
    // A holder's movements are read once, at his first article, and serve all the articles after
    // it.
    const auto [of_holder, is_new] = lent.try_emplace(holder);
    if (is_new)
        if (const Result read
            = read_lent_by([&](const auto& movement) { return movement[DBMV::date] <= day; }, holder,
                Lending::or_for_work, of_holder->second);
            !read.ok())
            return read;
    for (const auto& [place, pieces] : of_holder->second[article]) {
        if (pieces.sign() <= 0)
            continue;
        // They may have come back by a movement that doesn't name him.
        rules::Stock stock;
        const Result read = stock_then.read(find_record(DBMG::by_code(article)).id, place.warehouse, stock);
        if (!read.ok())
            return read;
        const int deposit = get_offset_from_code_deposito(place.deposit);
        // Added up, because places in different warehouses may have the same deposit.
        by_deposit[deposit]
            = by_deposit[deposit] + rules::part_of(pieces, stock[DBMG::Stock::in_deposit[deposit]]);
    }
    return 0;
}

std::int32_t CountedStock::refusal_of(const Count& count)
{
    if (count.lacks_line)
        return refusal::count_lacks_line;
    if (!count.lots.empty() && count.has_goods_of_no_lot)
        return refusal::count_lacks_lot;
    // If a deposit has both a holder's lines and lines without a holder, nobody can tell whether
    // the latter include his goods.
    const bool lacks_holder = std::ranges::any_of(
        count.by_holder, [&](const auto& goods) { return count.by_deposit.contains(goods.second.deposit); });
    return lacks_holder ? refusal::count_lacks_holder : 0;
}

// What he lacks is sold and waits for its invoice, or has come back: taken off here, it would leave twice.
static void compare(CardImport& cards, const std::string& text, const Dec& counted, const Dec& in_books)
{
    const int decimals = rules::settings().quantity_decimals;
    // The full values are compared; the decimals of the settings serve only the message.
    if (counted != in_books)
        cards.refuse(refusal::holder_has_others, text, 0,
            "In Norvo: " + in_books.at(decimals).text() + ", contati: " + counted.at(decimals).text());
    else
        cards.take(text, [](ImportOutcome& done) {
            done = ImportOutcome::unchanged;
            return 0;
        });
}

void CountedStock::store(CardImport& cards, const std::function<bool()>& goes_on)
{
    if (counts.empty())
        return;
    HeldByOthers held(day);
    for (const auto& [code, count] : counts) {
        if (!cards.go_on(goes_on))
            return;
        std::int32_t refused = refusal_of(count);
        std::vector<Dec> in_books;  // of each holder
        for (const auto& [counted, goods] : count.by_holder) {
            if (refused)
                break;
            const auto& [holder, named] = counted;
            std::map<int, Dec> by_deposit;
            if (const Result read = held.read(holder, code, by_deposit); !read.ok()) {
                refused = read.code;
                break;
            }
            // One entry for each of by_holder, in the same order, because the loop below walks
            // both side by side.
            Dec& his = in_books.emplace_back();
            // A line without a deposit stands for what its holder has in places that his other
            // lines don't name. If the books give him 4 in one deposit and 6 in another, and a
            // line names the first, that line is compared with 4 and the unnamed one with 6.
            for (const auto& [deposit, pieces] : by_deposit)
                if (deposit == named
                    || (named == rules::no_deposit && !count.by_holder.contains({holder, deposit}))) {
                    his = his + pieces;
                    if (pieces.sign() > 0 && count.by_deposit.contains(deposit))
                        refused = refusal::count_lacks_holder;
                }
        }
        // After a refusal in_books may be shorter than by_holder; that does no harm, as it is read
        // only when nothing was refused. A mere difference in a holder's goods doesn't set
        // refused, so the firm's own count is still noted.
        auto his = in_books.begin();
        for (const auto& [counted, goods] : count.by_holder)
            if (refused)
                cards.refuse(refused, goods.text);
            else
                compare(cards, goods.text, goods.pieces, *his++);
        if (count.text.empty())
            continue;
        if (refused) {
            cards.refuse(refused, count.text);
            continue;
        }
        cards.take(count.text, [&](ImportOutcome& done) {
            done = ImportOutcome::changed;
            return note(cards, code, count);
        });
        stored += cards.reason == 0;
    }
}

}
