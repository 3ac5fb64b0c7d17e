#include "norvo/trade/proposals.h"

#include "database/records.h"
#include "norvo/trade/article_units.h"
#include "norvo/trade/kits.h"
#include "norvo/trade/trade_rows.h"
#include "records/DBMX.h"

namespace norvo {

namespace {

class LooseRows final : public TradeRows {
public:
    explicit LooseRows(std::size_t length)
        : length(length)
    {
    }
    std::size_t size() const override { return rows.size(); }
    stored::Place at(std::size_t index) override { return rows[index]; }
    void insert(std::size_t index) override
    {
        rows.insert(rows.begin() + static_cast<std::ptrdiff_t>(index), std::vector<std::byte>(length));
    }
    void clear() { rows.clear(); }

private:
    const std::size_t length;
    std::vector<std::vector<std::byte>> rows;
};

// A document of its own under a copy of the head, in which rows are made on trial.
class Trial {
public:
    Trial(const Trade& original, stored::ConstPlace head, std::size_t row_length)
        : head(head.begin(), head.end())
        , rows(row_length)
        , trade(original.fields, this->head, rows)
    {
    }

    std::optional<Proposal> of_article(TradeRow row)
    {
        const Article* const article = trade.article_of(row);
        if (!article)
            return {};
        const std::string code = row[&OfRow::article];
        auto known = places.find(code);
        if (known == places.end()) {
            known = places.emplace(code, trade.row_count()).first;
            scrivo_riga(trade, trade.insert_row(known->second), *article);
        }
        return proposal(trade.row(known->second), row, *article);
    }

    std::optional<Proposal> of_kit(TradeRow row, const KitPart& part)
    {
        const Article* const article = trade.article_of(row);
        const Article* const kit = trade.article(part.kit);
        if (!article || !kit)
            return {};
        if (!part.is_of(made_kit)) {
            rows.clear();
            SLkit2dfrows(trade, 0, *kit, part.count);
            made_kit = part;
        }
        std::size_t place = 0;
        for (std::size_t i = 0; i < trade.row_count(); ++i) {
            const TradeRow made = trade.row(i);
            if (is_article(made) && place++ == part.place && made[&OfRow::article] == row[&OfRow::article])
                return proposal(made, row, *article);
        }
        return {};
    }

private:
    static Proposal proposal(TradeRow made, TradeRow row, const Article& article)
    {
        const auto terms = terms_in_unit({made[&OfRow::price], made[&OfRow::discount]}, made[&OfRow::unit],
            row[&OfRow::unit], units_of(article));
        return {terms.price, terms.discount, made[&OfRow::cost], made[&OfRow::agreement],
            made[&OfRow::vat_code], made[&OfRow::account], made[&OfRow::agent]};
    }

    std::vector<std::byte> head;
    LooseRows rows;
    Trade trade;
    std::map<std::string, std::size_t> places;  // of articles: each is made once
    KitPart made_kit;
};

}

Proposals proposals_of(const Trade& trade, stored::ConstPlace head, const std::vector<KitPart>& parts)
{
    Proposals proposals(trade.row_count());
    if (proposals.empty())
        return proposals;
    const std::size_t row_length = trade.row(0).bytes.size();
    Trial articles(trade, head, row_length);
    Trial kits(trade, head, row_length);
    for (std::size_t i = 0; i < proposals.size(); ++i) {
        const TradeRow row = trade.row(i);
        if (is_article(row))
            proposals[i] = parts[i].kit.empty() ? articles.of_article(row) : kits.of_kit(row, parts[i]);
    }
    return proposals;
}

static bool same(const std::string& one, const std::string& other)
{
    return one == other;
}

static bool same(const rules::LireEuro& one, const rules::LireEuro& other)
{
    return in_account_currency(one) == in_account_currency(other);
}

namespace {

struct Component {
    std::string article;
    rules::Dec quantity;
};

}

// How often the rows from that one on hold the kit; 0: they don't.
static rules::Dec kits_in(
    const Trade& trade, const std::vector<std::size_t>& articles, const std::vector<Component>& kit)
{
    constexpr int decimals = 4;
    if (articles.size() < kit.size() || kit.size() < 2 || kit[0].quantity.sign() == 0)
        return {};
    const auto quantity = [&](std::size_t i) { return trade.row(articles[i])[&OfRow::quantity].typed(); };
    const rules::Dec count = quantity(0).over(kit[0].quantity.widened(decimals), decimals);
    for (std::size_t i = 0; i < kit.size(); ++i)
        if (trade.row(articles[i])[&OfRow::article] != kit[i].article
            || kit[i].quantity.times(count, rules::settings().quantity_decimals) != quantity(i))
            return {};
    return count;
}

void recognise_kits(const Trade& trade, stored::ConstPlace head, std::vector<KitPart>& parts)
{
    const std::vector<KitPart> known = parts;
    std::vector<std::size_t> articles;
    for (std::size_t i = 0; i < parts.size(); ++i)
        if (is_article(trade.row(i)) && parts[i].kit.empty())
            articles.push_back(i);
    if (articles.size() < 2)
        return;
    std::map<std::int32_t, std::vector<Component>> kits;
    for (const auto& component : scan(DBMX::by_head()))
        kits[component[DBMX::head]].push_back({component[DBMX::article], component[DBMX::quantity]});
    while (!articles.empty()) {
        std::size_t taken = 1;
        for (const auto& [number, kit] : kits) {
            const rules::Dec count = kits_in(trade, articles, kit);
            if (count.sign() <= 0)
                continue;
            const std::string code = record_by_id<DBMG::Stored>(number)[DBMG::MGCD];
            for (taken = 0; taken < kit.size(); ++taken)
                parts[articles[taken]] = {code, count, taken};
            break;
        }
        articles.erase(articles.begin(), articles.begin() + static_cast<std::ptrdiff_t>(taken));
    }
    const auto is_new = [&](std::size_t i) { return !parts[i].kit.empty() && known[i].kit.empty(); };
    bool any = false;
    for (std::size_t i = 0; i < parts.size(); ++i)
        any = any || is_new(i);
    const Proposals proposed = any ? proposals_of(trade, head, parts) : Proposals();
    for (std::size_t i = 0; i < proposed.size(); ++i)
        if (is_new(i) && !(proposed[i] && same(trade.row(i)[&OfRow::price], proposed[i]->price)))
            parts[i] = {};
}

template <class Value>
static bool follow(TradeRow row, Role<Value> OfRow::*role, const Value& before, const Value& now)
{
    if (same(before, now) || !row.has(role) || !same(row[role], before))
        return false;
    row.set(role, now);
    return true;
}

bool follow_terms(TradeRow row, const Proposal& before, const Proposal& now)
{
    const bool has_new_price = follow(row, &OfRow::price, before.price, now.price);
    const bool has_new_discount = follow(row, &OfRow::discount, before.discount, now.discount);
    return has_new_price || has_new_discount;
}

bool follow_agreement(TradeRow row, const Proposal& before, const Proposal& now)
{
    const bool has_new_cost = follow(row, &OfRow::cost, before.cost, now.cost);
    return follow(row, &OfRow::agreement, before.agreement, now.agreement) || has_new_cost;
}

void take_terms(TradeRow row, const Proposal& now)
{
    row.set(&OfRow::price, now.price);
    row.set(&OfRow::discount, now.discount);
    row.set(&OfRow::cost, now.cost);
    row.set(&OfRow::agreement, now.agreement);
}

bool follow_party(TradeRow row, const Proposal& before, const Proposal& now)
{
    const bool has_new_code = follow(row, &OfRow::vat_code, before.vat_code, now.vat_code);
    if (has_new_code)
        row.set(&OfRow::vat_rate, {});
    const bool has_new_account = follow(row, &OfRow::account, before.account, now.account);
    return follow(row, &OfRow::agent, before.agent, now.agent) || has_new_account || has_new_code;
}

}
