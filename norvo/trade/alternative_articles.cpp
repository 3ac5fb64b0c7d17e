/*
 * Collects the articles that share a code with a given one and lets the person pick one from a
 * list. choose_alternative builds the collection, shows it in a window and replaces the caller's
 * article with the chosen row. The article itself is the first entry, so position 0 means that it
 * stays the same.
 */
#include "norvo/trade/alternative_articles.h"

#include "database/records.h"
#include "kt4/windows/object_calls.h"
#include "norvo/cards/dialog.h"
#include "norvo/cards/list_view.h"
#include "norvo/session/program_options.h"
#include "norvo/session/unattended.h"
#include "norvo/trade/sale_prices.h"
#include "panels/COAL.h"

#include <set>

namespace norvo {

using Article = Filed<DBMG::Stored>;

// Only the codes of the given article are searched, not those of the articles found, so the
// relation isn't followed further. The set of ids keeps out an article that several keys find, and
// the article itself.
std::vector<Article> crea_listaCOAL(const Article& article)
{
    std::vector<Article> related {article};
    std::set<std::int32_t> present {article.id};
    for (const auto& field : {DBMG::MGCD, DBMG::alternative_code, DBMG::barcode}) {
        // A blank code would match the articles that have that field blank as well.
        if (article.blank(field))
            continue;
        for (const auto& key : {DBMG::by_alternative_code, DBMG::by_barcode, DBMG::by_code})
            for (const Article& other : scan(key(article[field])))
                if (!other[any_card::deleted] && present.insert(other.id).second)
                    related.push_back(other);
    }
    return related;
}

namespace {

constexpr Code list_object = id("LIST");

// With the columns of the articles' own list.
class AlternativesWindow final : public Dialog {
public:
    explicit AlternativesWindow(const std::vector<Article>& articles)
        : articles(articles)
    {
    }
    // Position in `articles`, counted from 0, while the rows of the list count from 1.
    std::size_t chosen = 0;

private:
    void install() override
    {
        const archinfo& archive = *getnamedarchinfo(DBMG::code);
        ListSource source;
        for (const IndexColumn& column : archive.columns)
            source.columns.push_back({column.title, column.width, (column.shown & display::right) != 0});
        source.row = [this, &archive](int row) {
            ListRow shown;
            // A copy, because take_next_price may change the article for display, and the one
            // handed back to the row must stay as it was read.
            Article article = articles.at(row - 1);
            take_next_price(article, today());
            for (const IndexColumn& column : archive.columns)
                shown.cells.push_back(column_text(article, column));
            return shown;
        };
        WMSetField(record, list_object, source);
    }

    void opened() override
    {
        WMSetValue(record, list_object, std::ssize(articles));
        WMSelectRow(record, list_object, 1);
        WM_Focus(window, record, list_object);
    }

    void pressed(Code object, int value, bool opens) override
    {
        constexpr int choose = 1;
        // Row 3 gives position 2. Without a selected row the maximum makes it the first, so the
        // position can't wrap below zero.
        chosen = static_cast<std::size_t>(std::max(1, LBWhich(*object_list(record, list_object))) - 1);
        // A plain click in the list only moves the choice. Opening a row closes the window with 1,
        // as does another object with the value 1; other values close it with -1.
        if (object != list_object || opens)
            set_close_request(record, object == list_object || value == choose ? 1 : -1);
    }

    // Held by reference, so the vector must outlive the window.
    const std::vector<Article>& articles;
};

}

bool choose_alternative(Article& article)
{
    if (!is_on(program_option::offers_alternatives) || unattended())
        return false;
    const std::vector<Article> related = crea_listaCOAL(article);
    AlternativesWindow window(related);
    // A single entry is the article itself, and then the window isn't run at all.
    if (related.size() < 2 || !window.run(COAL::window, "Articoli alternativi"))
        return false;
    article = related[window.chosen];
    return true;
}

}
