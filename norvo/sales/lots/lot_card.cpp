// A lot, or a serial number, of an article.
#include "common/errors-warehouse.h"
#include "common/errors.h"
#include "database/records.h"
#include "norvo/cards/card.h"
#include "norvo/cards/card_numbers.h"
#include "norvo/prints/selection.h"
#include "norvo/sales/lots/lot_cards.h"
#include "norvo/sales/lots/lot_prints.h"
#include "records/DBLO.h"
#include "records/DBMG.h"

namespace norvo {

namespace {

using namespace DBLO;

constexpr Code history_button = id("xbut");

class LotCard final : public CardLogic {
    void rules(Rules& r) override
    {
        r.required(article, refusal::code_missing).lookup(article, DBMG::code);
        r.links({loaded, unloaded});
        // What is on hand follows from the other two whenever one of them changes: 10 loaded and 4
        // unloaded leave 6.
        r.on({loaded, unloaded}, [this](CardLogic&) { set(on_hand, calcola_giacenza()); });
        r.on({}, [this](CardLogic&) {
            allow({article}, card->is_new());
            open_quantities(false);
        });
    }

    ::rules::Dec calcola_giacenza() const { return (*this)[loaded] - (*this)[unloaded]; }
    static std::int32_t NextLONum() { return next_card_number(SYST::last_lot); }
    void new_card(bool) override { set(DBLO::number, NextLONum()); }

    // The first refusal ends the check, and 0 lets the card pass. The company's settings decide
    // which of the three fields must be filled; the order of the dates and the lot's name are
    // checked whatever they say.
    std::int32_t check() override
    {
        const auto company = company_status();
        if (company[SYST::lot_needs_code] && blank(lot))
            return refuse_at(lot, refusal::lot_missing);
        if (company[SYST::lot_needs_expiry] && blank(expires))
            return refuse_at(expires, refusal::expiry_missing);
        if (company[SYST::lot_needs_production_date] && blank(produced))
            return refuse_at(produced, refusal::production_date_missing);
        // A lot that expires on the day it was produced passes; one day earlier is refused.
        if (!blank(expires) && (*this)[expires] < (*this)[produced])
            return refuse_at(expires, refusal::expiry_before_production);
        return is_taken() ? refuse_at(lot, refusal::code_taken) : 0;
    }

    // Two cards with one name would share its movements at random. Those that there are can still be
    // corrected.
    bool is_taken() const
    {
        // Comparing the lot alone is enough, since the article can be changed on a new card only.
        // A stored card that keeps its lot's name passes even if another has the same; a changed
        // name is looked up.
        const bool is_its_own = !card->is_new() && record_by_id<Stored>(card->id())[lot] == text(lot);
        return !blank(lot) && !is_its_own && has_record(DBLO::by_article(text(article), text(lot)));
    }

    // Movements go on while the card is open: it doesn't bring back the quantities that it read.
    void to_card() override
    {
        // Quantities that were opened for typing keep what was typed; on a new card there is
        // nothing stored to fetch.
        if (card->is_new() || allowed(loaded))
            return;
        // If the record is no longer found, the card keeps the quantities it has.
        if (const auto now = record_by_id<Stored>(card->id()))
            RecordRef<Stored>(card->bytes()).set(loaded, now[loaded]).set(unloaded, now[unloaded]);
    }

    Heading heading() override
    {
        const std::string description = find_record(DBMG::by_code(text(article)))[DBMG::description];
        return {text(lot), joined_words({text(article), description})};
    }

    void open_quantities(bool open) { allow({loaded, unloaded, on_hand}, open); }

    // Command and the up arrow open the quantities for correction by hand, and from then on
    // to_card leaves them alone. The key counts as used even where the holder refuses to edit, and
    // then they stay closed.
    bool key(const platform::Event& event) override
    {
        if (event.key != platform::Key::up || !(event.modifiers & platform::modifier::command))
            return false;
        if (!holder || holder->edit())
            open_quantities(true);
        return true;
    }

    void idle() override { press(history_button, !card->is_new()); }
    void command(Code object, int) override
    {
        // A new card has no history to show, so the command checks this again and doesn't rely on
        // the button's state.
        if (object == history_button && !card->is_new())
            loscheda_from_form(card->number());
    }
};

}

std::unique_ptr<CardLogic> new_lot_card()
{
    return std::make_unique<LotCard>();
}

}
