/*
 * Works out what the program would propose for the rows of a card, and lets rows follow when the
 * head, an article or an agreement changes. Proposals come from a Trial, which makes the rows
 * afresh under a copied head, so that the card itself stays untouched. recognise_kits tells which
 * rows belong to a kit, and those parts decide how proposals_of makes each row. follow_proposal
 * then compares an earlier proposal with the present one and changes only what nobody has typed.
 */
#include "norvo/trade/proposals.h"

#include "database/records.h"
#include "norvo/trade/article_units.h"
#include "norvo/trade/kits.h"
#include "norvo/trade/missing_rates.h"
#include "norvo/trade/purchase_prices.h"
#include "norvo/trade/returned_goods.h"
#include "norvo/trade/sale_prices.h"
#include "norvo/trade/trade_head.h"
#include "norvo/trade/trade_rows.h"
#include "norvo/trade/trade_totals.h"
#include "records/DBLP.h"
#include "records/DBMX.h"
#include "records/TBAI.h"
#include "rules/exchange_rates.h"

namespace norvo {

bool has_converted_price(const Trade& trade, const Article& article)
{
    if (rules::is_foreign(trade.head[&OfHead::currency]))
        return true;
    // List 0 stands for no list, so there is no price that could have been converted.
    const std::int32_t list = trade.head[&OfHead::price_list];
    return list != 0
        && rules::is_foreign(find_record(DBLP::by_list(list, article[any_card::number]))[DBLP::currency]);
}

bool has_other_proposals(const OfHead& roles, stored::ConstPlace head, stored::ConstPlace before)
{
    const std::initializer_list<Field> sources {roles.type, roles.causal, roles.party, roles.date,
        roles.discount, roles.price_list, roles.agreement, roles.agent, roles.currency, roles.lire_rate,
        roles.exchange_rate};
    // Whoever types the agent or the discount that is there already means it for what comes back, too.
    const auto typed = [&](stored::ConstPlace that) {
        // Only these two marks count. A change of one is enough for new proposals, even if agent
        // and discount keep their values.
        return stored::As<holds::Bits>::read(roles.typed_terms.in(that)) & (agent_term | discount_term);
    };
    return typed(head) != typed(before)
        || std::ranges::any_of(sources, [&](const Field& field) { return !field.is_same(head, before); });
}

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
        // A new row is all zero bytes, and as long as the rows of the card that is tried.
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
    // The trade works on the members, not on the parameters: `this->head` is the copy, and writing
    // to it doesn't reach the caller's head.
    Trial(const Trade& original, stored::ConstPlace head, std::size_t row_length)
        : original(original)
        , fields(original.fields)
        , head(head.begin(), head.end())
        , rows(row_length)
        , trade(fields, this->head, rows)
    {
        fields.price_paid = nullptr;  // that of each row, by its own side of zero
        trade.last_prices = original.last_prices;
        trade.former_orders = original.former_orders;
        trade.credited = original.credited;
    }

    std::optional<Proposal> of_article(TradeRow row)
    {
        const Article* const article = trade.article_of(row);
        if (!article)
            return {};
        const std::string code = row[&OfRow::article];
        auto known = places.find(code);
        if (known == places.end()) {
            // Rows are only ever added at the end here, so the place kept for an article stays
            // right for later rows that name it.
            known = places.emplace(code, trade.row_count()).first;
            scrivo_riga(trade, trade.insert_row(known->second), *article);
        }
        const TradeRow made = trade.row(known->second);
        const bool awaits_rate = awaits_rate_of_list(trade, made);
        if (!has_own_price(row, *article))
            return proposal(made, row, *article, awaits_rate);
        // The made row is shared by all rows of the article, so another unit is priced on a copy
        // of it.
        std::vector<std::byte> bytes(made.bytes.begin(), made.bytes.end());
        const TradeRow own(made.roles, bytes);
        own.set(&OfRow::unit, row[&OfRow::unit]);
        price_row(trade, own, *article);
        return proposal(own, row, *article, awaits_rate);
    }

    std::optional<Proposal> of_row(TradeRow row, const KitPart& part)
    {
        // The order matters: a row without an article is answered before the kit is looked at, as
        // of_kit takes the article for granted.
        return is_blank(row)         ? std::nullopt
            : !trade.article_of(row) ? without_article(row)
            : part.kit.empty()       ? of_article(row)
                                     : of_kit(row, part);
    }

private:
    // Whoever typed its price has the rest proposed.
    Proposal without_article(TradeRow row)
    {
        // Without a VAT code nothing is proposed, and follow_proposal leaves the whole row alone.
        const bool has_price = !row[&OfRow::vat_code].empty();
        return {.vat_code = proposed_vat_code(trade, row),
            .agent = trade.head[&OfHead::agent],
            .proposes = has_price ? row_term::vat_code | row_term::agent : 0};
    }

    std::optional<Proposal> of_kit(TradeRow row, const KitPart& part)
    {
        const Article* const article = trade.article_of(row);
        const Article* const kit = trade.article(part.kit);
        if (!kit)
            return {};
        // Rows of one kit usually follow each other, so the kit is made once and kept until a part
        // of another comes. Clearing the rows makes all former places void, which is why a Trial
        // for kits can't serve single articles as well.
        if (!part.is_of(made_kit)) {
            rows.clear();
            SLkit2dfrows(trade, 0, *kit, part.count);
            made_kit = part;
        }
        std::size_t place = 0;
        for (std::size_t i = 0; i < trade.row_count(); ++i) {
            const TradeRow made = trade.row(i);
            // The place counts article rows only, as `place++` isn't reached for others. If
            // another article stands at that place, the row gets no proposal.
            if (is_article(made) && place++ == part.place && made[&OfRow::article] == row[&OfRow::article])
                return proposal(made, row, *article, part_awaits_rate(trade, made, *kit));
        }
        return {};
    }

    // From or into another currency the price of a piece is rounded, and a box would have that twelve times.
    bool has_own_price(TradeRow row, const Article& article) const
    {
        const rules::Units units = units_of(article);
        return row[&OfRow::unit] == units.second && units_of_row(row, article).factor == units.factor
            && has_converted_price(trade, article);
    }

    // A box costs what it holds by its own row: the article's may have changed since. What comes back costs
    // what was paid for it, of several prices the one next to the row's.
    Proposal proposal(TradeRow made, TradeRow row, const Article& article, bool awaits_rate)
    {
        std::vector<std::byte> bytes(made.bytes.begin(), made.bytes.end());
        const TradeRow own(made.roles, bytes);
        // Two boxes of 12 make 24 pieces. If the made row is priced by the piece, its copy gets 24
        // as quantity; if it has the row's unit, it gets the 2.
        const rules::Dec pieces
            = fiscal_values(row[&OfRow::unit], row[&OfRow::quantity], {}, units_of_row(row, article))
                  .quantity;
        const bool has_its_unit = own[&OfRow::unit] == row[&OfRow::unit];
        own.set(&OfRow::quantity, has_its_unit ? row[&OfRow::quantity] : rules::RowQuantity(pieces));
        own.set(&OfRow::fiscal_quantity, pieces);
        own.set(&OfRow::fiscal_value, row[&OfRow::fiscal_value]);
        own.set(&OfRow::vat_code, row[&OfRow::vat_code]);
        own.set(&OfRow::returned_lot, row[&OfRow::returned_lot]);
        own.set(&OfRow::surcharge, row[&OfRow::surcharge]);
        if (was_typed(row, row_term::price))
            note_typed(own, row_term::price);
        // The original's hook is asked, since the Trial has put its own out of use. It gets the
        // copy with the row's quantity, value and lot, and may put the terms of the sale there.
        const bool was_sold = original.fields.price_paid && original.fields.price_paid(trade, own);
        // The terms go back into the row's unit: 0.50 for a piece becomes 6.00 for a box of 12.
        const auto terms = terms_in_unit({own[&OfRow::price], own[&OfRow::discount]}, own[&OfRow::unit],
            row[&OfRow::unit], units_of_row(row, article));
        // VAT code and agent are those of the sale if there was one. Cost, agreement and account
        // are today's in any case.
        const TradeRow as_sold = was_sold ? own : made;
        return {terms.price, terms.discount, made[&OfRow::cost], made[&OfRow::agreement],
            as_sold[&OfRow::vat_code], made[&OfRow::account], as_sold[&OfRow::agent], all_terms, awaits_rate};
    }

    const Trade& original;
    TradeFields fields;
    std::vector<std::byte> head;
    LooseRows rows;
    Trade trade;
    std::map<std::string, std::size_t> places;  // of articles: each is made once
    KitPart made_kit;
};

}

// `parts` needs an entry for each row of the trade, an empty one where the row is of no kit. Rows
// without a proposal keep an empty place, so the indexes of both agree.
Proposals proposals_of(const Trade& trade, stored::ConstPlace head, const std::vector<KitPart>& parts)
{
    Proposals proposals(trade.row_count());
    if (proposals.empty())
        return proposals;
    const std::size_t row_length = trade.row(0).bytes.size();
    Trial articles(trade, head, row_length);
    Trial kits(trade, head, row_length);
    for (std::size_t i = 0; i < proposals.size(); ++i)
        proposals[i] = (parts[i].kit.empty() ? articles : kits).of_row(trade.row(i), parts[i]);
    return proposals;
}

std::optional<Proposal> proposal_of(const Trade& trade, TradeRow row, const KitPart& part)
{
    return Trial(trade, trade.head.bytes, row.bytes.size()).of_row(row, part);
}

static bool same(const std::string& one, const std::string& other)
{
    return one == other;
}

// Two prices are the same if they agree in the account's currency, whatever the other figure says.
static bool same(const rules::LireEuro& one, const rules::LireEuro& other)
{
    return in_account_currency(one) == in_account_currency(other);
}

// ---- Kits

namespace {

struct Component {
    std::string article;
    rules::Dec quantity;
};

using Kits = std::map<std::int32_t, std::vector<Component>>;

// Number 0 means that no kit was found.
struct FoundKit {
    std::int32_t number = 0;
    std::size_t size = 0;
    rules::Dec count;
};

}

static bool has_articles_of(
    const Trade& trade, std::span<const std::size_t> rows, const std::vector<Component>& kit)
{
    // The kit's articles must begin the rows in the same order, without one missing between them.
    // The size is checked first because `first` may not go beyond the rows.
    return rows.size() >= kit.size()
        && std::ranges::equal(
            rows.first(kit.size()), kit, {},
            [&](std::size_t i) { return std::string(trade.row(i)[&OfRow::article]); }, &Component::article);
}

// How often they hold the kit; 0: not in one multiple.
static rules::Dec count_in(
    const Trade& trade, std::span<const std::size_t> rows, const std::vector<Component>& kit)
{
    // A kit of 2 screws and 4 plugs is held 3 times by rows of 6 and 12. Rows of 6 and 10 give 0,
    // for 4 times 3 isn't 10. The first part sets the count, and a zero quantity there would mean
    // dividing by zero.
    constexpr int decimals = 4;
    if (kit[0].quantity.sign() == 0)
        return {};
    const auto quantity = [&](std::size_t i) { return pieces_of(trade.row(rows[i])); };
    const rules::Dec count = quantity(0).over(kit[0].quantity.widened(decimals), decimals);
    for (std::size_t i = 0; i < kit.size(); ++i)
        if (kit[i].quantity.times(count, rules::settings().quantity_decimals) != quantity(i))
            return {};
    return count;
}

// The largest one. Where a card says that a kit has brought the rows, it may be a single article, and its
// quantities may have been corrected.
static FoundKit kit_at(const Trade& trade, std::span<const std::size_t> rows, const Kits& kits)
{
    const bool is_certain = was_typed(trade.row(rows[0]), row_term::of_kit);
    FoundKit found;
    for (const auto& [number, kit] : kits) {
        if (!has_articles_of(trade, rows, kit) || (!is_certain && kit.size() == 1))
            continue;
        const rules::Dec count = count_in(trade, rows, kit);
        // Size goes before count: a kit of three beats one of two, and among equals one that fits
        // in a multiple beats one that doesn't. On a full tie the lower number stays, as the map
        // is in that order.
        const bool is_better
            = std::pair(kit.size(), count.sign()) > std::pair(found.size, found.count.sign());
        if (is_better && (is_certain || count.sign() > 0))
            found = {number, kit.size(), count};
    }
    // Corrected quantities may give no multiple. The kit then counts as one, so that its parts can
    // still be made.
    if (found.count.sign() <= 0)
        found.count = 1;
    return found;
}

void recognise_kits(const Trade& trade, stored::ConstPlace head, std::vector<KitPart>& parts)
{
    const std::vector<KitPart> known = parts;
    std::vector<std::size_t> articles;
    for (std::size_t i = 0; i < parts.size(); ++i) {
        const TradeRow row = trade.row(i);
        // A row that keeps book of what was typed says itself whether a kit has brought it. Only
        // rows without that book are left to guess.
        const bool may_be_part = !keeps_book(row) || was_typed(row, row_term::of_kit);
        if (is_article(row) && parts[i].kit.empty() && may_be_part)
            articles.push_back(i);
    }
    if (articles.empty())
        return;
    Kits kits;
    for (const auto& component : scan(DBMX::by_head()))
        kits[component[DBMX::head]].push_back({component[DBMX::article], component[DBMX::quantity]});
    // After a match the search goes on behind the kit's last row, otherwise at the next one. Text
    // rows were left out before, so they don't part the articles of a kit.
    for (std::span<const std::size_t> left = articles; !left.empty();) {
        const FoundKit kit = kit_at(trade, left, kits);
        for (std::size_t place = 0; kit.number != 0 && place < kit.size; ++place)
            parts[left[place]] = {record_by_id<DBMG::Stored>(kit.number)[DBMG::MGCD], kit.count, place};
        left = left.subspan(kit.number != 0 ? kit.size : 1);
    }
    // Guessed are the parts found just now without a mark on the row. Those that the caller knew,
    // or that carry the mark, aren't put to the test below.
    const auto is_guessed = [&](std::size_t i) {
        return !parts[i].kit.empty() && known[i].kit.empty() && !was_typed(trade.row(i), row_term::of_kit);
    };
    bool any = false;
    for (std::size_t i = 0; i < parts.size(); ++i)
        any = any || is_guessed(i);
    // A guess has to prove itself by its price: a row stays a part only if the kit would propose
    // the very price that it has. A missing proposal or a rate still awaited counts against it.
    const Proposals proposed = any ? proposals_of(trade, head, parts) : Proposals();
    for (std::size_t i = 0; i < proposed.size(); ++i)
        if (is_guessed(i)
            && !(proposed[i] && !proposed[i]->awaits_rate
                && same(trade.row(i)[&OfRow::price], proposed[i]->price)))
            parts[i] = {};
}

// ---- Corrections

template <class Value>
static bool follow(TradeRow row, Role<Value> OfRow::*role, std::uint32_t term, const Correction& corrected,
    Value Proposal::*value)
{
    // Say the proposal goes from 10 to 12. A row without a book follows if it has 10 and stays if
    // it has 9, since somebody must have typed that. A row with a book follows from 9 as well,
    // unless the term is marked as typed.
    const Value &before = corrected.before.*value, &now = corrected.now.*value;
    if (!row.has(role) || same(row[role], now)
        || (corrected.reach == Correction::Reach::differences && same(before, now)))
        return false;
    const bool is_known = term != 0 && keeps_book(row);
    if (was_typed(row, term) || (!is_known && !same(row[role], before)))
        return false;
    row.set(role, now);
    return true;
}

std::uint32_t follow_proposal(TradeRow row, const Correction& corrected, std::uint32_t terms)
{
    // A term follows only if both proposals speak about it. Otherwise an empty value would pass
    // for a proposed one.
    terms &= corrected.before.proposes & corrected.now.proposes;
    if (corrected.now.awaits_rate)
        terms &= ~terms_of_price;
    std::uint32_t changed = 0;
    const auto take = [&](std::uint32_t term, auto role, auto value) {
        if ((terms & term) && follow(row, role, term, corrected, value))
            changed |= term;
    };
    take(row_term::price, &OfRow::price, &Proposal::price);
    take(row_term::discount, &OfRow::discount, &Proposal::discount);
    take(row_term::cost, &OfRow::cost, &Proposal::cost);
    take(row_term::vat_code, &OfRow::vat_code, &Proposal::vat_code);
    take(row_term::account, &OfRow::account, &Proposal::account);
    take(row_term::agent, &OfRow::agent, &Proposal::agent);
    // The agreement has no mark of its own, hence term 0: it follows only where the row still has
    // the earlier one. The change is reported as one of the cost.
    if ((terms & row_term::cost) && follow(row, &OfRow::agreement, 0, corrected, &Proposal::agreement))
        changed |= row_term::cost;
    // The rate belongs to the code that was just replaced, so it is emptied along with the mark
    // that the old code was left on purpose.
    if (changed & row_term::vat_code) {
        row.set(&OfRow::vat_rate, {});
        forget_typed(row, row_term::left_vat_code);
    }
    return changed;
}

bool has_older_terms(TradeRow row, const Proposal& today)
{
    // Without a book nobody can tell an older proposal from a typed value, so such rows never
    // count as older.
    const auto is_proposed = [&](std::uint32_t term) { return keeps_book(row) && !was_typed(row, term); };
    return (is_proposed(row_term::price) && !same(row[&OfRow::price], today.price))
        || (is_proposed(row_term::discount) && row[&OfRow::discount] != today.discount);
}

// Typed terms stay, and price and discount also stay while a rate is awaited. The agreement is set
// in any case.
void take_terms(TradeRow row, const Proposal& now)
{
    if (!now.awaits_rate && !was_typed(row, row_term::price))
        row.set(&OfRow::price, now.price);
    if (!now.awaits_rate && !was_typed(row, row_term::discount))
        row.set(&OfRow::discount, now.discount);
    if (!was_typed(row, row_term::cost))
        row.set(&OfRow::cost, now.cost);
    row.set(&OfRow::agreement, now.agreement);
}

bool keeps_vat_code(TradeHead head, TradeRow row)
{
    if (takes_goods_back(head) || (is_article(row) && row[&OfRow::quantity].sign() < 0))
        return true;
    const rules::DocumentConditions conditions = conditions_of(head);
    // VAT that is already paid or deducted under a code has to meet the same code in the rows.
    return conditions.prepaid_vat != rules::LireEuro()
        || std::ranges::count(
               conditions.advances, std::string(row[&OfRow::vat_code]), &rules::Advance::vat_code)
        > 0;
}

std::map<std::size_t, std::string> vat_codes_of_today(Trade& trade)
{
    std::map<std::size_t, std::string> codes;
    for (std::size_t i = 0; i < trade.row_count(); ++i) {
        const TradeRow row = trade.row(i);
        const std::string held = row[&OfRow::vat_code];
        if (held.empty() || was_typed(row, row_term::vat_code | row_term::left_vat_code))
            continue;
        // The code of the order goes first. Today's proposal is asked only for rows that keep
        // book, as in others a differing code may have been typed.
        std::string now = trade.fields.ordered_vat_code ? trade.fields.ordered_vat_code(row) : "";
        if (now.empty() && keeps_book(row))
            now = proposed_vat_code(trade, row);
        if (!now.empty() && now != held && !keeps_vat_code(trade.head, row))
            codes.emplace(i, now);
    }
    return codes;
}

void follow_vat_codes(Trade& trade, const std::map<std::size_t, std::string>& codes)
{
    if (!trade.head.has(&OfHead::intra_eu))
        return;
    bool leaves_untaxed = trade.head[&OfHead::intra_eu];
    // One new code with rate 0 is enough to set the mark, and a mark already set isn't lost
    // through taxed codes. Either way it stands only if the party is an intra-EU one.
    for (const auto& [row, code] : codes)
        leaves_untaxed |= find_record(TBAI::by_code(code))[TBAI::rate].sign() == 0;
    trade.head.set(&OfHead::intra_eu, leaves_untaxed && is_intra_eu(trade.party()));
}

// ---- A row's own agreement

// One that hasn't got the article leaves the row's terms.
static void take_agreement_of_row(Trade& trade, TradeRow row)
{
    if (trade.fields.agreement)
        trade.fields.agreement(trade, row);
    else
        take_agreement(trade, row);
}

// The row first goes back from the terms of its former agreement to those without any, and only
// then takes the new one. If the article costs 10 and the former agreement made it 8, a row at 8
// returns to 10, while a typed 9 stays.
void agreement_given(Trade& trade, TradeRow row, std::string_view former)
{
    std::vector<std::byte> head(trade.head.bytes.begin(), trade.head.bytes.end());
    // The head's agreement is emptied in the copy, or the Trial would propose its terms as the
    // article's own.
    TradeHead(trade.fields.head, head).set(&OfHead::agreement, "");
    const auto own = Trial(trade, head, row.bytes.size()).of_article(row);
    if (own && !own->awaits_rate && !was_typed(row, row_term::of_kit)) {
        std::vector<std::byte> bytes(row.bytes.begin(), row.bytes.end());
        const TradeRow held(row.roles, bytes);
        // With the marks gone, the copy takes every term. Together with the former agreement it
        // then shows what the row was given before.
        held.set(&OfRow::typed_terms, {});
        take_terms(held, *own);
        held.set(&OfRow::agreement, former);
        take_agreement_of_row(trade, held);
        const Proposal agreed {
            .price = held[&OfRow::price], .discount = held[&OfRow::discount], .cost = held[&OfRow::cost]};
        // The former terms are the earlier proposal here and the article's own the present one, so
        // the usual rules protect what was typed.
        follow_proposal(row, {agreed, *own, Correction::Reach::all}, terms_of_price | row_term::cost);
    }
    // This also runs for rows of a kit, and for those that await a rate: they skip only the way
    // back.
    take_agreement_of_row(trade, row);
}

}
