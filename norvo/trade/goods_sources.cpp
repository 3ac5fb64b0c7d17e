/*
 * Asks which known goods the typed ones are and runs the `take` of the chosen source, and spares
 * the person a second question when a refused save is tried again. GivenAnswers works with two
 * sets of answers: `last` holds those of the try before, `now` collects those of this one. An
 * answer found in `last` is moved to `now`, so that it also serves a third try. start_try has to
 * come before each new try, since it is what turns `now` into `last`.
 */
#include "norvo/trade/goods_sources.h"

#include "common/documents.h"
#include "common/errors-sales.h"
#include "database/client.h"
#include "norvo/cards/list_dialog.h"
#include "norvo/session/session.h"
#include "panels/QMER.h"

namespace norvo {

namespace {

class GoodsDialog final : public ListDialog {
public:
    explicit GoodsDialog(std::span<const GoodsSource> sources)
        : ListDialog(id("LIST"), Purpose::change)
        , sources(sources)
    {
    }

    // Rows count from 1 and sources from 0: row 1 is sources[0].
    std::size_t chosen() const { return static_cast<std::size_t>(current) - 1; }

private:
    ListSource source() override
    {
        return {.columns = {{"Merce", 26}, {"Articoli", 44}}, .row = [this](int row) {
                    const GoodsSource& shown = sources[static_cast<std::size_t>(row) - 1];
                    return ListRow {{shown.name, shown.goods}};
                }};
    }
    int rows() const override { return static_cast<int>(sources.size()); }
    std::string name(int row) const override { return sources[static_cast<std::size_t>(row) - 1].name; }
    // Held at 1 or more, because chosen() subtracts 1 and would wrap to a huge index from row 0.
    void row_shown() override { current = std::max(row(), 1); }
    void toggle(int) override { accept(); }

    const std::span<const GoodsSource> sources;
    int current = 1;
};

}

std::int32_t choose_goods(std::span<const GoodsSource> sources)
{
    // A fresh GivenAnswers remembers nothing, so this way the window comes up each time.
    return GivenAnswers().choose(sources, {});
}

std::int32_t GivenAnswers::choose(std::span<const GoodsSource> sources, const std::string& goods)
{
    // The goods and all the sources make up the key. A source more or less is a new question, and
    // a remembered index can't point into another list.
    std::string question = goods;
    for (const GoodsSource& source : sources)
        question += '\n' + source.name + '\t' + source.goods;
    // Once: whoever is asked the same again after his answer has something new to say.
    const auto said = last.chosen.extract(question);
    GoodsDialog dialog(sources);
    if (said.empty()) {
        last.told.clear();  // what follows is about other goods, or another customer's
        if (!dialog.run(QMER::window, MGetString(text_id::QMER)))
            return database::code::cancelled;
    }
    const std::size_t chosen = said.empty() ? dialog.chosen() : said.mapped();
    now.chosen[question] = chosen;
    // A remembered answer spares the window, not the work: `take` runs in each try.
    return sources[chosen].take();
}

void GivenAnswers::tell(const std::string& text)
{
    if (last.told.extract(text).empty())
        GenericAlert(text, 1, id("cont"));
    now.told.insert(text);
}

bool GivenAnswers::agrees(std::int32_t order, const std::string& question, const std::function<bool()>& ask)
{
    const std::pair about {order, question};
    const auto said = last.agreed.extract(about);
    // Rows that are alike have equal keys. They are stored in the order of asking and extract
    // takes the first, so each gets its own answer back.
    return now.agreed.emplace(about, said.empty() ? ask() : said.mapped())->second;
}

std::int32_t back_to_card(std::string_view advice)
{
    GenericAlert(advice, 0, id("fmbt"));
    return database::code::cancelled;
}

std::int32_t answer_of_orders(CardLogic& card, FieldId order, std::int32_t refused)
{
    if (refused == refusal::nothing_to_deliver)  // they were open when the person was asked
        return back_to_card("Nel frattempo un altro utente ha evaso o corretto l'ordine. "
                            "Se la merce è la stessa, è già contata: toglila da qui.");
    return refused == 0 ? 0 : card.refuse_at(order, refused);
}

}
