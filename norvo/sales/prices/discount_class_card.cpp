// The discounts and net prices of a customer, a supplier or a group of customers.
#include "common/errors-sales.h"
#include "common/errors.h"
#include "common/quotes.h"
#include "database/records.h"
#include "norvo/cards/card.h"
#include "norvo/cards/card_numbers.h"
#include "norvo/cards/rows.h"
#include "norvo/prints/job.h"
#include "norvo/prints/panel.h"
#include "norvo/prints/selection.h"
#include "norvo/sales/prices/price_cards.h"
#include "norvo/trade/alternative_articles.h"
#include "norvo/trade/article_lookup.h"
#include "norvo/trade/discount_classes.h"
#include "panels/RICE.h"
#include "records/DBCF.h"
#include "records/DBCS.h"
#include "records/DBRL.h"
#include "records/TBCT.h"
#include "records/TBRG.h"

#include <set>

namespace norvo {

namespace {

constexpr auto article = DBRL::RLar;
constexpr auto producer = DBRL::RLpr;
constexpr auto category = DBRL::RLct;
constexpr auto discount = DBRL::RLsc;
constexpr auto net_price = DBRL::RLpz;

bool has_price(const Row& row)
{
    return !row.record<DBRL::Stored>().blank(net_price);
}

// Such a row stands for more than one article, so it can have a discount but no net price.
bool speaks_of_many(const Row& row)
{
    return !row.blank(producer) || !row.blank(category);
}

void fill_rlcd(Row& row)
{
    row.set(DBCS::FM02::RLCD, subject_of(row.record<DBRL::Stored>()));
}

// Zero lets the value stand; anything else refuses it. The conflict with an article comes before
// the look into the archive, and the price last: a row with price 12 and no article can't take a
// category.
std::int32_t check_many(Row& row, FieldId field, Code archive)
{
    if (row.blank(field))
        return 0;
    if (!row.blank(article))
        return refusal::row_has_article;
    if (const std::int32_t unknown = take_from_record(row, field, archive))
        return unknown;
    return has_price(row) ? refusal::price_needs_article : 0;
}

std::int32_t take_article(Row& row)
{
    if (row.blank(article))
        return 0;
    if (speaks_of_many(row))
        return refusal::row_has_producer_or_category;
    Filed<DBMG::Stored> found;  // documents have the master in place of an associated one
    if (const Result refused = find_sold_article(row[article], found); !refused.ok())
        return refused;
    choose_alternative(found);
    // Read from the article after the choice, so the row keeps its code and not what was typed to
    // find it.
    row.set(article, found[DBMG::MGCD]);
    return 0;
}

// The discount is looked at first: price 12 beside discount 10 is refused for the discount, even
// if the row has a category too.
std::int32_t check_price(Row& row)
{
    if (!has_price(row))
        return 0;
    return !row.blank(discount) ? refusal::price_beside_discount
        : speaks_of_many(row)   ? refusal::price_needs_article
                                : 0;
}

std::string whose(RecordView<DBCS::Stored> head)
{
    return head.blank(DBCS::CSgr) ? find_record(DBCF::by_code(head[DBCS::CScf]))[DBCF::CFDE]
                                  : find_record(TBRG::by_code(head[DBCS::CSgr]))[TBRG::CGDE];
}

class SearchWindow final : public Panel<RICE::Options> { };

// A card is of a group or of a partner. That type picks the field that must be unique and the
// words of the heading; to_card writes it into a new record, and stored_type finds it again in a
// stored one.
class DiscountClassCard final : public CardLogic {
    // Documents look for one class of each: a second would never count.
    void rules(Rules& r) override
    {
        if (type() == DBCS::of_group)
            r.unique(DBCS::CSgr, refusal::has_discount_class, DBCS::by_group.number).links({DBCS::CSgr});
        else
            r.unique(DBCS::CScf, refusal::has_discount_class, DBCS::by_partner.number).links({DBCS::CScf});
    }

    void row_rules(RowRules& r) override
    {
        // Each field checks the others from its own side, since they can be typed in any order: an
        // article refuses a category that is there, and a category refuses an article.
        r.changed(producer, [](Row& row) { return check_many(row, producer, DBCF::code); });
        r.changed(category, [](Row& row) { return check_many(row, category, TBCT::code); });
        // The text of RLCD follows from all three fields, so a change of one of them makes it
        // anew.
        r.changed(article, take_article).on({article, producer, category}, fill_rlcd);
        // The other half of check_price: a discount passes when it is blank or the row has no
        // price.
        r.discount(discount).test(
            discount, [](Row& row) { return row.blank(discount) || !has_price(row); },
            refusal::discount_beside_price);
        r.changed(net_price, check_price);
        r.changed(article, [this](Row& row) {
            if (!row.blank(article))
                rows().go_to(row, discount);
            return 0;
        });
    }

    int stored_type() override
    {
        // A group's code is enough to make it of a group, whatever its kind says.
        const RecordView<DBCS::Stored> head(card->bytes());
        return head[DBCS::kind] == DBCS::of_group || !head.blank(DBCS::CSgr) ? DBCS::of_group
                                                                             : DBCS::of_partner;
    }

    void new_card(bool) override { set(DBCS::CSnu, NextCSRegNum()); }
    void to_card() override
    {
        // Only for a new record: saving a card again leaves its kind as it was.
        if (card->is_new())
            RecordRef<DBCS::Stored>(card->bytes()).set(DBCS::kind, type());
    }
    static std::int32_t NextCSRegNum() { return next_card_number(SYST::last_discount_class); }

    std::int32_t checked() override
    {
        // One set for each field, so a producer and a category of the same code don't clash.
        // Blanks don't count, and the refusal stands at the later of the two rows.
        for (const auto& field : {producer, category, article}) {
            std::set<std::string> seen;
            for (const Row& row : rows()) {
                if (!row.blank(field) && !seen.insert(row[field]).second)
                    return refuse_at(field, warning::item_repeated, row.number());
            }
        }
        return 0;
    }

    Heading heading() override
    {
        if (type() == DBCS::of_group) {
            return {find_record(TBRG::by_code(text(DBCS::CSgr)))[TBRG::CGDE],
                blank(DBCS::CSgr) ? "" : MGetString(text_id::CSgp, {text(DBCS::CSgr)})};
        }
        const auto partner = find_record(DBCF::by_code(text(DBCS::CScf)));
        const std::string town
            = joined_words({partner[DBCF::CFcp], partner[DBCF::CFlo], partner[DBCF::CFpr]}, " ");
        return {joined_words({partner[DBCF::CFDE], partner[DBCF::CFDX]}, " "),
            joined_words({partner[DBCF::CFCD], partner[DBCF::CFin], town})};
    }

    void command(Code object, int) override
    {
        SearchWindow search;
        // An empty beginning would fit the first row, whatever its article. The window opens only
        // for this button, as the tests go from left to right.
        if (object != id("xbut") || !search.ask() || search.options.beginning.empty())
            return;
        for (const Row& row : rows()) {
            if (row[article].starts_with(search.options.beginning))
                return holder->go_to(article, row.number());
        }
        say_outcome(MGetString(text_id::CSno));
    }
};

}

std::unique_ptr<CardLogic> new_discount_class_card()
{
    return std::make_unique<DiscountClassCard>();
}

void discount_classes_list(ListLogic& list)
{
    list.columns = {{"Nome", 40, [](ConstBytes head) { return whose(RecordView<DBCS::Stored>(head)); }}};
}

}
