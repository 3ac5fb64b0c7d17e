// A head is corrected after its rows were typed: what it had proposed for them follows.
#include "norvo/trade/trade_card.h"

#include "common/documents.h"
#include "common/errors-sales.h"
#include "database/records.h"
#include "kt4/base/text.h"
#include "norvo/cards/card_window.h"
#include "norvo/prints/selection.h"
#include "norvo/session/alerts.h"
#include "norvo/session/columns.h"
#include "norvo/session/first_lines.h"
#include "norvo/session/unattended.h"
#include "norvo/trade/article_units.h"
#include "norvo/trade/letter.h"
#include "norvo/trade/missing_rates.h"
#include "norvo/trade/returned_goods.h"
#include "norvo/trade/sale_prices.h"
#include "norvo/trade/trade_head.h"
#include "norvo/trade/trade_rows.h"
#include "norvo/trade/trade_totals.h"
#include "records/DBAC.h"
#include "records/TBAI.h"
#include "rules/account_code.h"

namespace norvo {

using rules::LireEuro;

std::vector<std::byte> TradeCard::in_followed_currency(stored::ConstPlace head) const
{
    const OfHead& roles = trade.fields.head;
    std::vector<std::byte> made(head.begin(), head.end());
    for (const Field& field :
        std::initializer_list<Field> {roles.currency, roles.lire_rate, roles.exchange_rate})
        field.copy(followed, made);
    return made;
}

// Amounts of the head in its currency.
static std::vector<OfHead::Amount> charges_of(const TradeFields& fields)
{
    const OfHead& head = fields.head;
    std::vector<OfHead::Amount> amounts {head.packing, head.transport, head.collection, head.other_expenses};
    amounts.insert(amounts.end(), fields.payments.begin(), fields.payments.end());
    return amounts;
}

// It was emptied to type another: until then nothing follows the head, and new rows are priced as the others.
bool TradeCard::awaits_date() const
{
    return trade.head[&OfHead::date] == 0 && !followed.empty()
        && !trade.fields.head.date.is_same(followed, head_bytes);
}

std::vector<std::byte> TradeCard::priced_head() const
{
    const bool has_earlier = awaits_date() || (awaits_rate(trade.head) && !followed.empty());
    std::vector<std::byte> priced = has_earlier ? in_followed_currency(head_bytes) : head_bytes;
    if (awaits_date())
        trade.fields.head.date.copy(followed, priced);
    return priced;
}

// Prices that await the rate of the head's currency are still in the one before.
void TradeCard::take_head_as_it_is()
{
    followed = head_bytes;
    find_typed_charges();
    const TradeHead priced(trade.fields.head, followed);
    const bool awaits = awaits_rate(priced);
    for (const Row& row : rows()) {
        if (!awaits || !is_article(trade_row(row)))
            continue;
        priced.set(&OfHead::currency, trade_row(row)[&OfRow::currency]);
        take_currency(priced);
        break;
    }
    party_before = trade.head[&OfHead::party];
}

void TradeCard::party_taken()
{
    show_head();
    note_identity();
    party_before = trade.head[&OfHead::party];
    for (const OfHead::Amount& amount : charges_of(trade.fields))
        std::ranges::fill(amount.in(std::span(followed)), std::byte {});
    follow_head();
}

void TradeCard::note_typed_charges(stored::ConstPlace before)
{
    if (!awaits_rate(trade.head))
        return;
    for (const OfHead::Amount& amount : charges_of(trade.fields))
        if (!amount.is_same(before, head_bytes))
            amount.copy(head_bytes, awaiting);
}

// Price or discount
void TradeCard::note_typed_terms(TradeRow row, std::uint32_t term)
{
    note_typed(row, term);
    awaits_rate(trade.head) ? note_typed(row, row_term::in_currency(term))
                            : forget_typed(row, row_term::in_currency(term));
}

bool TradeCard::is_in_currency(TradeRow row, std::uint32_t term) const
{
    return trade.fields.head.currency.is_same(awaiting, head_bytes) && was_typed(row, term)
        && was_typed(row, row_term::in_currency(term));
}

// A stored head doesn't say which were typed: those that neither the party's card, his payment, an advance
// invoice nor an open item has proposed.
void TradeCard::find_typed_charges()
{
    std::ranges::fill(awaiting, std::byte {});
    if (!awaits_rate(trade.head))
        return;
    const OfHead& roles = trade.fields.head;
    roles.currency.copy(head_bytes, awaiting);
    for (const OfHead::Amount& amount : charges_of(trade.fields))
        if (has(amount))
            amount.copy(head_bytes, awaiting);
    const TradeHead typed(roles, awaiting);
    if (!was_typed(trade.head, transport_term))
        typed.set(&OfHead::transport, {});
    if (typed[&OfHead::collection] == collection_charge(trade.head))
        typed.set(&OfHead::collection, {});
}

// From its rate on, all that the card has is in the head's currency. A party in euro who was typed by a slip
// changes nothing.
void TradeCard::follow_awaited_currency()
{
    if (awaits_rate(trade.head))
        return trade.fields.head.currency.copy(head_bytes, awaiting);
    if (!rules::is_foreign(trade.head[&OfHead::currency]))
        return;
    std::ranges::fill(awaiting, std::byte {});
    for (const Row& row : rows())
        forget_typed(trade_row(row), row_term::in_currency(row_term::price | row_term::discount));
}

// The currency may have got its rate since the card was saved.
bool TradeCard::can_take_awaited_rate() const
{
    return !is_confirmed() && awaits_rate(trade.head) && !lacks_rate(trade.head[&OfHead::currency]);
}

bool TradeCard::save_to_leave()
{
    trade.read_again();  // somebody may have changed the party's card since
    const bool is_behind = can_take_awaited_rate()
        || (!is_confirmed() && !card->is_new() && may_write() && !vat_codes_of_today(trade).empty());
    if (is_behind && !holder->edit())
        return false;
    take_what_changed_since();  // a card that was open already has missed it
    return holder->save_and_stay();
}

void TradeCard::take_what_changed_since()
{
    take_awaited_rate();
    take_vat_of_today();
}

void TradeCard::take_awaited_rate()
{
    if (!can_take_awaited_rate())
        return;
    change_head([this] { take_rate_of_day(trade.head); });
    tell("Il cambio che mancava è arrivato dalla tabella Valute: i prezzi proposti lo seguono.");
    changed = true;
}

// What the totals have limited is in the same currency as before.
void TradeCard::follow_charges()
{
    for (const OfHead::Amount& amount : charges_of(trade.fields))
        amount.copy(head_bytes, followed);
}

std::vector<KitPart> TradeCard::kit_parts(stored::ConstPlace head) const
{
    std::vector<KitPart> parts;
    for (int number = 1; number <= rows().count(); ++number)
        parts.push_back(rows()[number].extra<KitPart>());
    recognise_kits(trade, head, parts);
    // A kit that isn't what it was leaves the rows it brought as they are; an order's stay so anyway.
    for (std::size_t i = 0; i < parts.size(); ++i)
        if (const TradeRow row = trade.row(i); parts[i].kit.empty() && was_typed(row, row_term::of_kit)
            && !keeps_terms(rows()[static_cast<int>(i) + 1]))
            note_typed(row, row_term::price | row_term::discount);
    return parts;
}

KitPart TradeCard::kit_part(const Row& row) const
{
    return was_typed(trade_row(row), row_term::of_kit)
        ? kit_parts(head_bytes)[static_cast<std::size_t>(row.number()) - 1]
        : KitPart();
}

bool TradeCard::stays_as_confirmed(const Row& row) const
{
    return is_saving && is_confirmed() && row.stored_number() != 0;
}

bool TradeCard::has_firm_terms(const Row& row) const
{
    const bool is_given_back = trade_row(row)[&OfRow::price] == LireEuro()
        && gives_back_goods_of_others(trade.head[&OfHead::causal]);
    return keeps_terms(row) || stays_as_confirmed(row) || is_given_back;
}

bool TradeCard::keeps_vat_code(TradeRow row, const Proposal& now) const
{
    return now.vat_code.empty() || now.vat_code == std::string(row[&OfRow::vat_code])
        || norvo::keeps_vat_code(trade.head, row);
}

// A typed term stays whatever the reason: see `follow_proposal`. Firm ones stay too, but another party has an
// exemption, an account and an agent of his own.
std::uint32_t TradeCard::renewed_terms(const Row& row, const Proposal& now, Renewal why) const
{
    const TradeRow held = trade_row(row);
    const bool is_firm = has_firm_terms(row);
    if (why == Renewal::corrected_head)
        return is_firm ? terms_of_party : all_terms;
    if (is_firm)
        return 0;
    if (why == Renewal::other_quantity)
        return terms_of_price | row_term::vat_code | row_term::agent;
    const bool has_new_price = why == Renewal::copy && !was_typed(held, row_term::left_as_it_was);
    return (has_new_price ? terms_of_price | row_term::cost : 0)
        | (keeps_vat_code(held, now) ? 0 : row_term::vat_code);
}

// Without anybody to ask, what is there stays.
bool TradeCard::asks(std::string_view question) const
{
    return (window || unattended()) && agreed(question, "&Ricalcola", "&Lascia così");
}

// Whoever has just chosen another customer, day or currency means the figures too: Return works them out
// anew, Escape leaves them.
bool TradeCard::wants_figures(const std::string& question) const
{
    return window && !unattended() ? GenericAlert(question, 1, id("rica")) == 0 : asks(question);
}

// On a confirmed document nothing else follows.
static void follow_agent(Trade& trade, std::vector<std::byte> before)
{
    const std::string former = TradeHead(trade.fields.head, before)[&OfHead::agent];
    if (former == trade.head[&OfHead::agent])
        return;
    const std::vector<KitPart> no_kits(trade.row_count());
    const Proposals held = proposals_of(trade, before, no_kits),
                    now = proposals_of(trade, trade.head.bytes, no_kits);
    for (std::size_t i = 0; i < held.size(); ++i) {
        const TradeRow row = trade.row(i);
        std::vector<std::byte> bytes(row.bytes.begin(), row.bytes.end());
        const bool was_to_earn = former.empty() || !row[&OfRow::agent].empty();
        if (held[i] && now[i] && was_to_earn && follow_proposal(row, {*held[i], *now[i]}, row_term::agent))
            rework_row(trade, row, {row.roles, bytes});
    }
}

void TradeCard::follow_head()
{
    if (is_following)  // a question has taken the caret out of its field
        return;
    if (awaits_date())
        return;
    const std::vector<std::byte> before = std::exchange(followed, priced_head());
    if (before.empty())
        return;
    if (is_settled() || (has_terms_of_invoice() && !trade.fields.head.date.is_same(before, followed)))
        return follow_agent(trade, before);
    const struct Following {
        bool& on;
        ~Following() { on = false; }  // also when a fault leaves
    } following {is_following = true};
    if (has_other_proposals(trade.fields.head, followed, before)) {
        show_head();  // whole, before anything is asked: the forms are read again meanwhile
        if (CardWindow* const own_window = window ? open_card_window(*archive) : nullptr)
            own_window->name_again();
        follow_proposals(before);
    }
    follow_awaited_currency();
}

// Else they were agreed for this row.
static bool has_usual_commissions(Trade& trade, TradeRow row)
{
    std::vector<std::byte> bytes(row.bytes.begin(), row.bytes.end());
    const TradeRow usual(row.roles, bytes);
    provvs_according_config(trade, usual);
    return usual[&OfRow::fixed_commission] == row[&OfRow::fixed_commission]
        && usual[&OfRow::variable_commission] == row[&OfRow::variable_commission];
}

// An agreement may have a commission category of its own, and goods that come back have that of their sale.
std::vector<std::size_t> TradeCard::rows_with_commissions_of(stored::ConstPlace head)
{
    std::vector<std::size_t> usual;
    std::vector<std::byte> former(head.begin(), head.end());
    Trade as_before(trade.fields, former, *this);
    if (as_before.head[&OfHead::party] == trade.head[&OfHead::party]
        && as_before.head[&OfHead::agreement] == trade.head[&OfHead::agreement]
        && takes_goods_back(as_before.head) == takes_goods_back(trade.head))
        return usual;
    for (std::size_t i = 0; i < size(); ++i)
        if (const TradeRow row = trade.row(i);
            !is_blank(row) && !stays_as_confirmed(row_at(i)) && has_usual_commissions(as_before, row))
            usual.push_back(i);
    return usual;
}

static bool awaits_rate(const std::optional<Proposal>& proposal)
{
    return proposal && proposal->awaits_rate;
}

// What the head `before` had proposed, the `old` ones, in the currency of today's. Its list may be in one
// that has no other rate than that head's own.
Proposals TradeCard::proposals_in_currency(
    stored::ConstPlace before, const std::vector<KitPart>& parts, const Proposals& old)
{
    const OfHead& roles = trade.fields.head;
    const std::vector<std::byte> converted = in_followed_currency(before);
    if (std::ranges::equal(converted, before))
        return old;
    Proposals made = proposals_of(trade, converted, parts);
    if (std::ranges::none_of(made, [](const auto& proposal) { return awaits_rate(proposal); }))
        return made;
    std::vector<std::byte> former(before.begin(), before.end());
    const LireEuro old_rates = exchange_of({roles, former}).rates,
                   rates = exchange_of({roles, followed}).rates;
    for (std::size_t i = 0; i < made.size(); ++i) {
        if (!awaits_rate(made[i]) || !old[i] || awaits_rate(old[i]))
            continue;
        made[i]->price = exchanged(old[i]->price, old_rates, rates, rules::Figure::unit_price);
        made[i]->discount = discount_at_rates(old[i]->discount, old_rates, rates);
        made[i]->awaits_rate = false;
    }
    return made;
}

// "MAC, prezzo da 190 a 22,50, sconto da 0 a 5"
static std::string change_in_words(const TradeRow& before, const TradeRow& now)
{
    std::string words = now[&OfRow::article];
    const auto add = [&](const std::string& what, const std::string& was, const std::string& is) {
        const auto shown = [](const std::string& figure) { return figure.empty() ? "0" : figure; };
        if (shown(was) != shown(is))
            words += ", " + joined_words({what, "da", shown(was), "a", shown(is)}, " ");
    };
    const auto price
        = [](const TradeRow& row) { return price_in_words(in_account_currency(row[&OfRow::price])); };
    add("prezzo", price(before), price(now));
    add("sconto", before[&OfRow::discount], now[&OfRow::discount]);
    return words;
}

void TradeCard::follow_proposals(stored::ConstPlace before)
{
    using Reach = Correction::Reach;
    const std::vector<KitPart> parts = kit_parts(before);
    const bool is_converted = follow_currency(before, parts);
    const std::vector<bool> has_lost_agreement = drop_agreements(before);
    // Where the currency alone makes the difference, that question has been answered.
    const Proposals own = proposals_of(trade, before, parts),
                    in_currency = proposals_in_currency(before, parts, own),
                    now = proposals_of(trade, followed, parts);
    const Proposals& held = is_converted ? in_currency : own;
    const bool has_other_party = !trade.fields.head.party.is_same(before, followed);
    std::vector<std::byte> former_head(before.begin(), before.end());
    const std::string former_agent = TradeHead(trade.fields.head, former_head)[&OfHead::agent];
    const std::string former_party = TradeHead(trade.fields.head, former_head)[&OfHead::party];
    const bool was_for_other_side
        = rules::is_supplier(former_party) != rules::is_supplier(trade.head[&OfHead::party]);
    const std::vector<bool> is_sold_anew
        = has_other_party ? leave_agreed_rows(now) : std::vector<bool>(now.size());
    // Goods that were sold yesterday keep yesterday's price where both parties have the same terms. Rows
    // whose list had to wait for a rate still have the terms of an earlier head, what was to go back to a
    // supplier has the cost of that day, and what comes back what the former customer had paid.
    const auto reach_of_price = [&](std::size_t i) {
        const bool is_priced_afresh = was_for_other_side || (has_other_party && takes_back())
            || is_sold_anew[i] || has_lost_agreement[i] || awaits_rate(own[i]);
        return is_priced_afresh ? Reach::all : Reach::differences;
    };

    std::vector<std::string> changes;
    std::vector<bool> has_other_price(held.size());
    for (std::size_t i = 0; i < held.size(); ++i) {
        if (!held[i] || !now[i] || has_lost_agreement[i] || has_firm_terms(row_at(i)))
            continue;
        const TradeRow row = trade.row(i);
        const bool has_reason = !in_currency[i] || awaits_rate(own[i])
            || !now[i]->has_terms_of(*in_currency[i])
            || (reach_of_price(i) == Reach::all && has_older_terms(row, *held[i]));
        std::vector<std::byte> trial(row.bytes.begin(), row.bytes.end());
        const TradeRow tried(row.roles, trial);
        has_other_price[i] = has_reason
            && follow_proposal(tried, {*held[i], *now[i], reach_of_price(i)}, terms_of_price) != 0;
        if (has_other_price[i])
            changes.push_back(change_in_words(row, tried));
    }
    const std::vector<std::size_t> with_usual_commissions
        = rows_with_commissions_of(is_converted ? in_followed_currency(before) : before);
    const bool reprices
        = changes.empty() || wants_figures(MGetString(text_id::CSCH) + "\n" + first_lines(changes));

    for (std::size_t i = 0; i < held.size(); ++i) {
        if (!held[i] || !now[i])
            continue;
        Row& row = row_at(i);
        const TradeRow typed = trade_row(row);
        const std::uint32_t renewed = renewed_terms(row, *now[i], Renewal::corrected_head);
        const auto take = [&](std::uint32_t terms, Reach far) {
            return follow_proposal(typed, {*held[i], *now[i], far}, renewed & terms) != 0;
        };
        const bool had_its_own = has_lost_agreement[i] && trade.article_of(typed)
            && typed[&OfRow::agreement] != held[i]->agreement;
        bool has_changed
            = take(terms_of_party, has_other_party ? Reach::all : Reach::differences) || had_its_own;
        if (former_agent != trade.head[&OfHead::agent]) {
            Proposal former = *held[i];  // or that of whoever has sold what comes back since
            former.agent = former_agent;
            has_changed |= follow_proposal(typed, {former, *now[i]}, renewed & row_term::agent) != 0;
        }
        if (had_its_own)
            take_terms(typed, *now[i]);
        if (has_other_party || (reprices && has_other_price[i]))
            forget_typed(typed, row_term::left_as_it_was);
        // Who leaves them has agreed to them. For another day he has, but not for another customer.
        if (has_other_price[i] && !reprices)
            note_typed(
                typed, has_other_party || awaits_rate(own[i]) ? terms_of_price : row_term::left_as_it_was);
        if (has_lost_agreement[i] || (reprices && has_other_price[i]))
            has_changed |= take(terms_of_price, reach_of_price(i));
        if (has_lost_agreement[i] || reprices)
            has_changed |= take(row_term::cost, reach_of_price(i));
        if (has_changed)
            rework(row);
    }
    for (const std::size_t i : with_usual_commissions)
        provvs_according_config(trade, trade.row(i));
    if (trade.fields.head.type.is_same(before, followed))  // else rows may have changed their side with it
        worked_head.clear();
    follow_rows();
    show_rows();
    const bool keeps_terms_of_another = has_other_party && !awaits_rate(trade.head)
        && std::ranges::any_of(now, [](const auto& proposal) { return awaits_rate(proposal); });
    if (keeps_terms_of_another && (window || unattended()))
        formalert(refusal::currency_without_rate);
}

// Its prices would be unknown, and the rows would keep those of another.
std::int32_t TradeCard::check_price_list()
{
    if (is_settled() || awaits_rate(trade.head))
        return 0;
    const Proposals listed = proposals_of(trade, head_bytes, kit_parts(followed));
    for (std::size_t i = 0; i < listed.size(); ++i)
        if (awaits_rate(listed[i]) && !has_firm_terms(row_at(i)))
            return refusal::currency_without_rate;
    return 0;
}

// ---- A copy

// As it was before the party of its original was replaced.
struct CopiedRow {
    std::vector<std::byte> bytes;
};

// He may have been replaced by a slip.
bool TradeCard::is_of_original(std::string_view party)
{
    return !copied_head.empty() && TradeHead(trade.fields.head, copied_head)[&OfHead::party] == party;
}

// What was agreed with the party of a copy's original goes with him, and comes back with him. Answers whether
// it has gone from the head. A sheet means what it says.
bool TradeCard::leave_copied_party(const std::string& former)
{
    const std::string party = trade.head[&OfHead::party];
    if (!window || unattended() || is_settled() || former == party || trade.head[&OfHead::copied_terms] == 0)
        return false;
    if (is_of_original(party)) {
        const TradeHead original(trade.fields.head, copied_head);
        if (has_terms_of_invoice())  // whatever his card says by now
            for (const auto& [field, term] : typeable_terms(trade.fields.head))
                note_typed(original, term);
        take_agreed_terms(trade, original);
        return false;
    }
    if (former.empty())
        return false;
    if (copied_head.empty() || is_of_original(former)) {
        copied_head = head_bytes;
        TradeHead(trade.fields.head, copied_head).set(&OfHead::party, former);
        for (Row& row : rows())
            row.extra<CopiedRow>().bytes.assign(row.values.data.begin(), row.values.data.end());
    }
    leave_agreed_terms(trade);
    return true;
}

// The same for the rows, which are proposed `now`. A price that no card has stays all the same, and so does
// what costs nothing, as a gift or by another row's price; and the VAT rate of the goods, unless the next
// party is exempt. Answers which rows are sold anew.
std::vector<bool> TradeCard::leave_agreed_rows(const Proposals& now)
{
    std::vector<bool> anew(now.size(), arch_scheda_is_new() == 2);
    if (copied_head.empty())
        return anew;
    const bool is_back = is_of_original(std::string(trade.head[&OfHead::party]));
    const bool has_exemption = !trade.party().blank(DBCF::CFai);
    const auto terms_of_goods = [&](TradeRow row) {
        const std::string code = row[&OfRow::vat_code];
        const bool is_taxed = find_record(TBAI::by_code(code))[TBAI::rate].sign() > 0;
        const bool has_own_code = (is_taxed && !has_exemption) || is_excluded_from_vat(code);
        return row_term::account | (has_own_code ? row_term::vat_code : 0)
            | (getLorScoNet(trade.head, row).net_unit == LireEuro() ? terms_of_price : 0);
    };
    for (std::size_t i = 0; i < now.size(); ++i) {
        Row& row = row_at(i);
        const TradeRow copy = trade_row(row);
        if (!now[i] || copy[&OfRow::copied_terms] == 0 || !is_article(copy) || keeps_terms(row))
            continue;
        if (is_back) {
            take_copied_row(row);
            continue;
        }
        const std::uint32_t left
            = copy[&OfRow::typed_terms] & copy[&OfRow::copied_terms] & ~terms_of_goods(copy);
        anew[i] = anew[i] || !keeps_book(copy) || (left & terms_of_price);
        forget_typed(copy, left);
        note_typed(copy, typed_terms_are_known);
        if (now[i]->price == LireEuro() && !now[i]->awaits_rate && copy[&OfRow::price] != LireEuro())
            note_typed(copy, terms_of_price);
    }
    return anew;
}

void TradeCard::take_copied_row(Row& row)
{
    const OfRow& field = trade.fields.row;
    std::vector<std::byte>& before_slip = row.extra<CopiedRow>().bytes;
    const TradeRow now = trade_row(row);
    if (before_slip.empty() || !field.article.is_same(before_slip, now.bytes)
        || !field.unit.is_same(before_slip, now.bytes))
        return;
    const std::uint32_t back = TradeRow(field, before_slip)[&OfRow::typed_terms] & now[&OfRow::copied_terms];
    const std::pair<Field, std::uint32_t> terms[]
        = {{field.price, row_term::price}, {field.discount, row_term::discount}, {field.cost, row_term::cost},
            {field.vat_code, row_term::vat_code}, {field.account, row_term::account},
            {field.agent, row_term::agent}};
    for (const auto& [agreed, term] : terms)
        if (back & term)
            agreed.copy(before_slip, now.bytes);
    now.set(&OfRow::typed_terms, now[&OfRow::typed_terms] | back);
    now.set(&OfRow::vat_rate, {});
    row.extra<GivenTerms>() = {};
    rework(row);
}

// New goods come in boxes that hold what the article's card says by now.
void TradeCard::take_boxes_of_today()
{
    if (copies_same_goods || takes_goods_back(trade.head))
        return;
    bool any = false;
    for (Row& row : rows()) {
        const TradeRow copied = trade_row(row);
        const Article* const article = is_article(copied) ? trade.article_of(copied) : nullptr;
        const std::string unit = copied[&OfRow::unit];
        const rules::RowUnit made {copied[&OfRow::quantity], copied[&OfRow::fiscal_quantity]};
        if (!article || made.quantity.sign() <= 0 || has_firm_terms(row)
            || !holds_other_pieces_today(*article, unit, made))
            continue;
        copied.set(
            &OfRow::fiscal_quantity, fiscal_values(unit, made.quantity, {}, units_of(*article)).quantity);
        row.extra<GivenTerms>() = {};
        rework(row);
        show_row(row);
        any = true;
    }
    if (any)
        rows_changed();
}

static bool was_deleted(const std::string& agreement)
{
    return find_record(DBAC::by_code(agreement))[any_card::deleted];
}

// Goods that the head's agreement hasn't got keep the one that they were sold by, while it holds.
Proposals TradeCard::proposals_of_copy(const std::vector<KitPart>& parts)
{
    Proposals now = proposals_of(trade, head_bytes, parts);
    std::map<std::string, Proposals> by_others;
    for (std::size_t i = 0; i < now.size(); ++i) {
        const std::string code = trade.row(i)[&OfRow::agreement];
        if (!now[i] || !now[i]->agreement.empty() || code.empty() || was_deleted(code)
            || !holds_after(trade.head, code))
            continue;
        const auto [other, is_new] = by_others.try_emplace(code);
        if (is_new) {
            std::vector<std::byte> head = head_bytes;
            TradeHead(trade.fields.head, head).set(&OfHead::agreement, code);
            other->second = proposals_of(trade, head, parts);
        }
        if (other->second[i] && other->second[i]->agreement == code)
            now[i] = other->second[i];
    }
    return now;
}

// The head has that of today, unless the goods are only in the former one.
Proposals TradeCard::take_agreement_of_today(const std::vector<KitPart>& parts)
{
    const std::string former = trade.head[&OfHead::agreement],
                      today = has_proposed_agreement ? proposed_agreement(trade.head) : "";
    const bool is_gone = was_deleted(former);
    if (is_gone || (!today.empty() && today != former)) {
        trade.head.set(&OfHead::agreement, today);
        Proposals now = proposals_of_copy(parts);
        const auto has_it = [&](const auto& row) { return row && row->agreement == today; };
        if (is_gone || std::ranges::any_of(now, has_it) || !holds_after(trade.head, former))
            return now;
        trade.head.set(&OfHead::agreement, former);
    }
    return proposals_of_copy(parts);
}

// What a copy takes of today's cards without a question: zone and group, accounts, categories, and what
// agents earn. What was typed stays. Beside goods that come back, an agent earns what those say.
void TradeCard::follow_cards(const Proposals& today)
{
    trade.head.set(&OfHead::zone, trade.party()[DBCF::CFZN]);
    trade.head.set(&OfHead::group, trade.party()[DBCF::CFgr]);
    bool brings_back = false;
    for (const Row& row : rows())
        brings_back |= trade_row(row)[&OfRow::quantity].sign() < 0;
    for (std::size_t i = 0; i < today.size(); ++i) {
        const TradeRow row = trade.row(i);
        if (!today[i] || has_firm_terms(row_at(i)))
            continue;
        if (const Article* const article = trade.article_of(row)) {
            row.set(&OfRow::category, (*article)[DBMG::category]);
            row.set(&OfRow::typology, (*article)[DBMG::typology]);
        }
        if (!today[i]->account.empty())
            follow_proposal(row, {*today[i], *today[i], Correction::Reach::all}, row_term::account);
        if (!brings_back && (row[&OfRow::printed_on] & typed_commission) == 0)
            provvs_according_config(trade, row);
    }
}

// What is sold or bought again is so on the terms of today, if the person wants them. What was typed stays.
void TradeCard::renew_copy(CopiedConditions conditions)
{
    if (!card->is_new() || !std::exchange(has_former_terms, false) || !window || unattended()
        || awaits_rate(trade.head))
        return;
    const std::vector<KitPart> parts = kit_parts(head_bytes);
    const Proposals then = proposals_of(trade, head_bytes, parts);
    follow_cards(then);
    take_boxes_of_today();
    const std::vector<std::byte> head_before = head_bytes;
    if (conditions == CopiedConditions::usual)
        renew_conditions(trade);
    const Proposals now = take_agreement_of_today(parts);

    std::string names = terms_that_came(head_before);
    bool has_other_vat = false;
    std::vector<std::size_t> repriced;
    std::vector<std::string> changes;
    std::map<std::size_t, std::vector<std::byte>> renewed;
    for (std::size_t i = 0; i < now.size(); ++i) {
        if (!then[i] || !now[i])
            continue;
        const TradeRow copied = trade.row(i);
        std::vector<std::byte> bytes(copied.bytes.begin(), copied.bytes.end());
        const TradeRow row(copied.roles, bytes);
        const std::uint32_t changed = follow_proposal(row, {*then[i], *now[i], Correction::Reach::all},
            renewed_terms(row_at(i), *now[i], Renewal::copy));
        has_other_vat |= (changed & row_term::vat_code) != 0;
        if (changed & terms_of_price) {
            repriced.push_back(i);
            changes.push_back(change_in_words(copied, row));
        }
        if (changed)
            renewed.emplace(i, std::move(bytes));
    }
    if (has_other_vat)
        add_to_list(names, "IVA");
    const std::vector<std::byte> renewed_head = head_bytes;
    std::ranges::copy(head_before, head_bytes.begin());
    if (names.empty() && repriced.empty())
        return;
    const std::string question
        = names.empty() ? MGetString(text_id::CSCH) : MGetString(text_id::CSCO, {names});
    if (!wants_figures(question + (changes.empty() ? "" : "\n" + first_lines(changes)))) {
        for (const std::size_t i : repriced) {
            const TradeRow row = trade.row(i);
            note_typed(row, row_term::left_as_it_was);
            if (!holds_after(trade.head, row[&OfRow::agreement]))  // it has ended, and the price stays
                row.set(&OfRow::agreement, "");
        }
        return;
    }
    std::ranges::copy(renewed_head, head_bytes.begin());
    const std::vector<std::size_t> with_usual_commissions = rows_with_commissions_of(head_before);
    std::map<std::size_t, std::string> vat_codes;
    for (const auto& [i, bytes] : renewed) {
        std::ranges::copy(bytes, at(i).begin());
        rework(row_at(i));
        vat_codes.emplace(i, trade.row(i)[&OfRow::vat_code]);
    }
    if (has_other_vat)
        follow_vat_codes(trade, vat_codes);
    for (const std::size_t i : with_usual_commissions)
        provvs_according_config(trade, trade.row(i));
    follow_agent(trade, head_before);
    take_head_as_it_is();
    worked_head.clear();
    follow_rows();
    show_rows();
    DF_recalc_footer(DueDates::afresh);
}

// ---- The currency

static std::string change_in_words(TradeHead before, TradeHead now)
{
    const std::string old_code = before[&OfHead::currency], code = now[&OfHead::currency];
    const auto rate
        = [](TradeHead head) { return figure_in_words(in_account_currency(exchange_of(head).rates)); };
    return old_code == code
        ? MGetString(text_id::VACA, {rate(before), rate(now)})
        : MGetString(text_id::VANU, {currency_in_words(old_code), currency_in_words(code)});
}

// Charges, advances and deposits of the head `before`. Those that have changed since are in the new currency
// already.
void TradeCard::convert_charges(stored::ConstPlace before, const LireEuro& old_rates)
{
    const TradeHead head = trade.head;
    const bool has_awaited = head.roles.currency.is_same(awaiting, head.bytes);
    for (const OfHead::Amount& amount : charges_of(trade.fields))
        if (head[amount] != LireEuro() && amount.is_same(before, head.bytes)
            && !(has_awaited && amount.is_same(awaiting, head.bytes)))
            head.set(amount, exchanged(head[amount], old_rates, exchange_of(head).rates));
}

// What was proposed is proposed afresh, for a list may be in the new currency; what was typed is converted,
// unless that was while the new one had no rate. It may be in the new currency already: so a person is asked,
// but not about prices that only awaited the rate.
// Answers whether the rows are in it now by this.
bool TradeCard::follow_currency(stored::ConstPlace before, const std::vector<KitPart>& parts)
{
    const OfHead& roles = trade.fields.head;
    std::vector<std::byte> former(before.begin(), before.end());
    const TradeHead old_head(roles, former), now_head(roles, followed);
    if (exchange_of(old_head).rates == exchange_of(now_head).rates)
        return false;
    const bool was_awaited = roles.currency.is_same(awaiting, head_bytes);
    bool has_prices = false;
    for (const Row& row : rows()) {
        const TradeRow priced = trade_row(row);
        const bool is_proposed = was_awaited && keeps_book(priced) && !was_typed(priced, row_term::price);
        has_prices |= priced[&OfRow::price] != LireEuro() && !is_proposed
            && !is_in_currency(priced, row_term::price);
    }
    const std::string change = change_in_words(old_head, now_head);
    const bool is_another = old_head[&OfHead::currency] != now_head[&OfHead::currency];
    if (has_prices && !(is_another ? wants_figures(change) : asks(change)))
        return false;
    const Proposals old = proposals_of(trade, before, parts);
    const Proposals now = proposals_in_currency(before, parts, old);
    std::vector<std::pair<bool, bool>> typed(old.size());  // price and discount
    for (std::size_t i = 0; i < old.size(); ++i) {
        const bool is_proposed = old[i] && now[i] && (now[i]->proposes & row_term::price)
            && !awaits_rate(old[i]) && !awaits_rate(now[i]) && !has_firm_terms(row_at(i));
        const TradeRow row = trade.row(i);
        typed[i] = {!is_proposed || was_typed(row, row_term::price)
                || in_account_currency(row[&OfRow::price]) != in_account_currency(old[i]->price),
            !is_proposed || was_typed(row, row_term::discount) || row[&OfRow::discount] != old[i]->discount};
        note_given_terms(row_at(i));
    }
    convert_charges(before, exchange_of(old_head).rates);
    for (std::size_t i = 0; i < old.size(); ++i) {
        const auto [has_typed_price, has_typed_discount] = typed[i];
        const TradeRow row = trade.row(i);
        const Article* const article = trade.article_of(row);
        const rules::UnitTerms given = row_at(i).extra<GivenTerms>().follow(exchange_of(old_head).rates,
            exchange_of(now_head).rates, article ? units_of(*article) : rules::Units());
        if (!is_in_currency(row, row_term::price))
            row.set(&OfRow::price, has_typed_price ? given.price : now[i]->price);
        if (!is_in_currency(row, row_term::discount))
            row.set(&OfRow::discount, has_typed_discount ? given.discount : now[i]->discount);
    }
    aggiorna_sip_dopo_dfsc(trade);
    return true;
}

// ---- What the person reads

std::string TradeCard::terms_that_came(stored::ConstPlace before) const
{
    const OfHead& roles = trade.fields.head;
    const std::initializer_list<Field> terms {roles.agent, roles.payment, roles.our_bank, roles.price_list,
        roles.discount, roles.currency, roles.charges_expenses, roles.groups_notes, roles.transport,
        roles.collection, roles.carrier, roles.transport_mode, roles.delivery_terms, roles.reason,
        roles.intra_eu, roles.agreement};
    std::string names;
    for (const IndexColumn& column : fill_desclist_from_card(*archive)) {
        const auto field = std::ranges::find(terms, column.item.id, &Field::id);
        if (field != terms.end() && field->length > 0 && !field->is_same(before, head_bytes))
            add_to_list(names, column.title);
    }
    return names;
}

// The same one was typed again: his card may have got an exemption since, or lost it.
void TradeCard::follow_exemption()
{
    const Proposals now = proposals_of(trade, head_bytes, kit_parts(head_bytes));
    for (std::size_t i = 0; i < now.size(); ++i)
        if (Row& row = row_at(i); now[i]
            && follow_proposal(trade_row(row), {*now[i], *now[i], Correction::Reach::all},
                renewed_terms(row, *now[i], Renewal::party_typed_again)))
            rework(row);
    show_rows();
}

// A draft is taken up again, and would ask for another total than it was saved with.
void TradeCard::take_vat_of_today()
{
    if (is_confirmed() || card->is_new() || !window || unattended())
        return;
    const std::map<std::size_t, std::string> codes = vat_codes_of_today(trade);
    if (codes.empty())
        return;
    std::vector<std::string> lines;
    for (const auto& [i, code] : codes) {
        const TradeRow row = trade.row(i);
        lines.push_back(row[&OfRow::description] + ", da " + row[&OfRow::vat_code] + " a " + code);
    }
    const bool follows = wants_figures(MGetString(text_id::CSIV) + "\n" + first_lines(lines));
    for (const auto& [i, code] : codes) {
        const TradeRow row = trade.row(i);
        if (!follows) {
            note_typed(row, row_term::left_vat_code);
            continue;
        }
        row.set(&OfRow::vat_code, code);
        row.set(&OfRow::vat_rate, {});
        rework(row_at(i));
    }
    if (follows) {
        show_rows();
        change_head([&] { follow_vat_codes(trade, codes); });
    }
    changed = true;
}

// The head and its rows follow the party that was typed, and the person reads what that has changed.
void TradeCard::follow_typed_party()
{
    const auto vat_codes = [this] {
        std::vector<std::string> codes;
        for (const Row& row : rows())
            codes.push_back(trade_row(row)[&OfRow::vat_code]);
        return codes;
    };
    std::string names = terms_that_came(followed);
    // Who pays for what another one has ordered may not be who gets it.
    if (trade.fields.ordered_vat_code && !trade.fields.head.destination.is_same(followed, head_bytes))
        for (const Row& row : rows())
            if (!trade.fields.ordered_vat_code(trade_row(row)).empty()) {
                add_to_list(names, "Destinazione");
                break;
            }
    const auto codes = vat_codes();
    const bool is_same_party = trade.fields.head.party.is_same(followed, head_bytes);
    follow_head();
    if (is_same_party)
        follow_exemption();
    if (vat_codes() != codes)
        add_to_list(names, "IVA");
    if (!names.empty())
        tell(MGetString(text_id::CSCL, {names}));
}

}
