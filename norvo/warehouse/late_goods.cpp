/*
 * Catches goods typed in after a stock count has already corrected the shelves they belong to.
 * When a movement card is saved, the rules at the end pass its old and new state to ask, which
 * looks for corrections of the same stock from the movement's day on. If there is one, the person
 * is asked whether the goods had been counted, and a yes is written into the movement along with
 * the card. counted_before_it_came makes the same search for a movement already filed, and gives a
 * sentence to show.
 */
#include "norvo/warehouse/late_goods.h"

#include "database/exchanged_cards.h"
#include "norvo/cards/card.h"
#include "norvo/prints/selection.h"
#include "norvo/session/alerts.h"
#include "norvo/session/session.h"
#include "norvo/session/unattended.h"
#include "norvo/trade/stock_tables.h"
#include "norvo/warehouse/jobs/some_codes.h"
#include "norvo/warehouse/movement_card.h"
#include "rules/stock_count.h"

#include <memory>
#include <optional>

namespace norvo {

using rules::MovedPieces;

static std::vector<MovedPieces> pieces_of(const LateGoods::Movement& movement)
{
    return rules::moved_pieces({movement.head, MVReadCau(movement.head[DBMV::causal])}, movement.rows);
}

// Of the first count that has corrected this stock since that day.
static std::optional<Filed<DBMV::Stored>> first_correction(
    DayNumber day, const MovedPieces& place, const rules::DepositKinds& kinds)
{
    using rules::StockYear;
    // The previous year goes first, so that the earliest correction is found. The scan starts at
    // the given day and runs to the end of the article's rows in that year.
    for (const StockYear year : {StockYear::previous, StockYear::current})
        for (const auto& row :
            scan_between(DBRM::by_article(place.article, year, day), DBRM::by_article(place.article, year))) {
            const auto correction = record_by_id<DBMV::Stored>(row[DBRM::head]);
            if (corrects_count_of(correction, place, kinds))
                return correction;
        }
    return {};
}

// 0 where the movement, by its number, was in the books then.
static DayNumber counted_without(
    std::int32_t movement, DayNumber day, const MovedPieces& place, const rules::DepositKinds& kinds)
{
    // A new movement has number 0 and was in no count. For a filed one the numbers tell the order:
    // movement 120 was missing from correction 100, which gives that one's date, but was there for
    // correction 130, which gives 0.
    const auto correction = first_correction(day, place, kinds);
    return correction && (movement == 0 || correction->id < movement) ? (*correction)[DBMV::date]
                                                                      : DayNumber();
}

// Empty when the movement can't be read. An article is named only if its correction has a lower
// number, and so was filed before the movement, and its card bears no mark.
std::string counted_before_it_came(std::int32_t number)
{
    LateGoods::Movement came;
    if (!read_card(number, came).ok())
        return {};
    const rules::DepositKinds kinds = update_tbde_stuff().kinds;
    SomeCodes articles;
    for (const MovedPieces& place : pieces_of(came))
        if (const auto correction = first_correction(came.head[DBMV::date], place, kinds);
            correction && correction->id < number && mark_of_card(DBMV::code, correction->id) == 0)
            articles.add(place.article);
    return articles.sentence("Articoli");
}

static std::string correction_in_words(const SomeCodes& articles, DayNumber counted)
{
    return "Dopo il conteggio del " + day_in_words(counted) + " la giacenza è stata rettificata."
        + articles.sentence("Articoli") + "\n\n";
}

// True only when the person confirms. Someone who may not modify movements gets a notice instead
// of the question, and the answer is then no.
static bool says_they_were_counted(const std::string& correction, bool leave)
{
    const std::string done = leave ? "uscita" : "arrivata";
    if (get_permission(DBMV::code, right::modify) == 0) {
        GenericAlert(correction + "Se al momento del conteggio questa merce era già " + done
                + ", chiedi a chi cambia i movimenti di magazzino di correggere la rettifica.",
            1, id("cont"));
        return false;
    }
    return confirmed(correction + "Al momento del conteggio questa merce era già " + done
            + "? Allora Norvo corregge la rettifica, e la giacenza di oggi resta com'è.",
        leave ? "&Già uscita" : "&Già arrivata", {}, leave ? "Uscita &dopo" : "Arrivata &dopo");
}

// What the counter has sold is typed at the day's end, perhaps after the shelves were counted. Other goods of
// today move as they are typed.
static bool may_have_been_counted(const LateGoods::Movement& movement)
{
    // A movement dated after today is never asked about.
    const DayNumber day = movement.head[DBMV::date];
    return day < today()
        || (day == today() && MVReadCau(movement.head[DBMV::causal]).type == rules::MovementType::sale);
}

void LateGoods::ask(CardLogic& card, const Movement& before, const Movement& now,
    const std::function<std::int32_t()>& movement)
{
    const DayNumber day = now.head[DBMV::date];
    // Nothing is asked without a window or in an unattended run, where nobody could answer, nor
    // for a movement already marked as counted.
    if (!card.window || unattended() || !may_have_been_counted(now) || before.head[DBMV::were_counted])
        return;
    const std::vector<MovedPieces> moved = pieces_of(now);
    // A filed movement whose date and pieces haven't changed raises no new question, so other
    // fields can be edited in peace.
    if (before.number() != 0 && before.head[DBMV::date] == day && pieces_of(before) == moved)
        return;
    const rules::DepositKinds kinds = update_tbde_stuff().kinds;
    SomeCodes articles;
    DayNumber counted = 0;
    bool leave = false;
    // One question covers the whole movement: it names the latest of the counts found, and speaks
    // of goods that left as soon as one of these places loses pieces, even if others gain.
    for (const MovedPieces& place : moved)
        if (const DayNumber on = counted_without(before.number(), day, place, kinds)) {
            articles.add(place.article);
            counted = std::max(counted, on);
            leave |= place.pieces.sign() < 0;
        }
    if (counted == 0)
        return;
    const std::string correction = correction_in_words(articles, counted);
    // The text itself is the key to what was asked. Saving again after a failed attempt, with the
    // same articles and count, keeps the earlier answer; a different text asks anew.
    if (std::exchange(asked, correction) != correction)
        were_counted = says_they_were_counted(correction, leave);
    // The mark is written with the card and not at once, so an abandoned save leaves none. The
    // number is asked for when the writing runs. The function holds this object, which must live
    // until then.
    card.also_writing = [this, movement] {
        asked.clear();  // the next card is another matter
        return were_counted ? change_card<DBMV::Stored>(
                   movement(), [](auto& head) { return head.set(DBMV::were_counted), 0; })
                            : Result();
    };
}

void late_movement_rules(CardLogic&, Rules& table)
{
    // Both handlers share this one object, which keeps the last question and answer between
    // attempts to save; the first handler empties it.
    const auto late = std::make_shared<LateGoods>();
    table.on({}, [late](CardLogic&) { *late = {}; });
    table.saving([late](CardLogic& card) {
        LateGoods::Movement before;
        // For a new card, before stays empty with number 0, which ask takes as not yet filed. If
        // the filed state can't be read, its code is returned and the question isn't reached.
        if (card.window && !card.card->is_new())
            if (const Result read = read_card(card.card->id(), before); !read.ok())
                return read.code;
        // The cast isn't checked, so these rules belong only in the table of a MovementCard.
        late->ask(card, before, static_cast<MovementCard&>(card).lines().as_shown(),
            [&card] { return card.card->number(); });
        return 0;
    });
}

}
