// A sale's head has an agreement with its customer: another customer or day may take it away, from the head
// and from its rows, as it does the offers of the articles' cards.
#include "norvo/trade/trade_card.h"

#include "common/documents.h"
#include "database/records.h"
#include "norvo/prints/selection.h"
#include "norvo/session/alerts.h"
#include "norvo/session/unattended.h"
#include "norvo/trade/sale_prices.h"
#include "norvo/trade/trade_head.h"
#include "norvo/trade/trade_rows.h"
#include "records/DBAC.h"

namespace norvo {

// Programs and imports name theirs.
bool TradeCard::proposes_agreements() const
{
    return !trade.fields.buys && trade.head.has(&OfHead::agreement) && window && !unattended();
}

// A warning about another party's was read when it was typed.
bool TradeCard::holds_after(TradeHead before, const std::string& agreement)
{
    const Result answer = agreement.empty() ? Result() : check_agreement(trade, agreement);
    return answer.ok() || (warns(answer) && trade.fields.head.party.is_same(before.bytes, trade.head.bytes));
}

// What the head's becomes now that its customer, day or kind isn't that of `before`. One that was proposed
// follows them, but rows that were sold by it keep it while it holds. So does a head where somebody has typed
// or emptied it, and what a slip has taken from there comes back.
std::string TradeCard::agreement_after(TradeHead before)
{
    const TradeHead head = trade.head;
    const OfHead& roles = head.roles;
    const TradeHead before_slip(roles, taken_away);
    const std::string own = head[&OfHead::agreement], lost = before_slip[&OfHead::agreement];
    const bool has_other_party = !roles.party.is_same(before.bytes, head.bytes);
    const auto proposed = [&](TradeHead to) { return proposes_agreements() ? proposed_agreement(to) : ""; };
    if (has_other_party && is_of_original(std::string(head[&OfHead::party]))) {
        const TradeHead original(roles, copied_head);
        const std::string agreed = original[&OfHead::agreement];
        return holds_after(original, agreed) ? agreed : proposed(head);
    }
    const bool holds = holds_after(before, own);
    if ((own.empty() || !holds) && !lost.empty() && holds_after(before_slip, lost))
        return lost;
    const bool is_copy_of_another = has_other_party && !copied_head.empty();
    const bool follows = !holds || (own.empty() && is_copy_of_another)
        || ((own.empty() || rows().empty()) && own == proposed(before));
    return follows ? proposed(head) : own;
}

// The customer's last one, where it has ended not long before: what he pays now may surprise.
static std::string ended_agreement(TradeHead head)
{
    constexpr int days_to_renew = 92;
    const DayNumber day = head[&OfHead::date];
    const std::string customer = head[&OfHead::party];
    if (customer.empty())
        return {};
    std::string words;
    DayNumber last = 0;
    for (const auto& own : scan(DBAC::by_code())) {
        const DayNumber end = own[DBAC::ACal];
        if (own[any_card::deleted] || !own[DBAC::proposed] || own[DBAC::ACcl] != customer || end <= last
            || end >= day || end + days_to_renew < day)
            continue;
        last = end;
        words = "L'accordo quadro " + own[DBAC::ACCD] + " è finito il " + day_in_words(end) + ".";
    }
    return words;
}

void TradeCard::follow_agreement()
{
    const TradeHead before(trade.fields.head, followed);
    const std::string own = trade.head[&OfHead::agreement];
    const bool has_reason = is_saving || has_other_proposals(trade.fields.head, head_bytes, followed);
    if (is_settled() || awaits_date() || !has_reason)
        return;
    if (own != before[&OfHead::agreement])  // it has just been typed
        return;
    const std::string now = agreement_after(before);
    const bool has_other_party = !trade.fields.head.party.is_same(before.bytes, trade.head.bytes);
    const bool lacks_one = now.empty() && (has_other_party || now != own) && proposes_agreements();
    const std::string ended = lacks_one && !takes_back() ? ended_agreement(trade.head) : "";
    if (!ended.empty())
        tell(ended);
    if (now == own)
        return;
    if (const TradeHead before_slip(trade.fields.head, taken_away); !holds_after(before, own)) {
        before_slip.set(&OfHead::agreement, own);
        before_slip.set(&OfHead::party, before[&OfHead::party]);
    }
    trade.head.set(&OfHead::agreement, now);
    if (ended.empty())
        tell(now.empty() ? "Senza accordo quadro." : "Vale l'accordo quadro " + now + ".");
}

// By date or party. Rows with firm terms keep theirs.
std::set<std::string> TradeCard::lost_agreements(TradeHead before)
{
    std::set<std::string> codes;
    for (const Row& row : rows())
        if (!has_firm_terms(row))
            codes.insert(trade_row(row)[&OfRow::agreement]);
    std::erase_if(codes, [&](const std::string& code) { return holds_after(before, code); });
    return codes;
}

// A row's goes with a word when it no longer holds, and comes back with the head's. Answers which rows had
// it, or have it again.
std::vector<bool> TradeCard::drop_agreements(stored::ConstPlace before)
{
    std::vector<std::byte> former(before.begin(), before.end());
    const TradeHead old_head(trade.fields.head, former), before_slip(trade.fields.head, taken_away);
    const std::string own = trade.head[&OfHead::agreement], had = old_head[&OfHead::agreement];
    const bool comes_back = had.empty() && !own.empty() && own == before_slip[&OfHead::agreement];
    const std::set<std::string> gone = lost_agreements(old_head);
    std::vector<bool> lost(size());
    for (std::size_t i = 0; i < lost.size(); ++i) {
        const std::string code = trade.row(i)[&OfRow::agreement];
        lost[i] = !has_firm_terms(row_at(i)) && (code.empty() ? comes_back : gone.contains(code));
    }
    for (const std::string& code : gone)
        if ((code != had || own.empty()) && (window || unattended()) && !is_saving)
            GenericAlert(MGetString(text_id::ACFI, {code}), 1, id("cont"));
    return lost;
}

// A copy may be of a day on which the agreement has ended, and its own days may have been changed.
std::int32_t TradeCard::check_agreements()
{
    if (is_settled() || takes_back())
        return 0;
    is_saving = true;
    const bool any = !lost_agreements(trade.head).empty();
    if (any) {
        follow_agreement();
        follow_proposals(std::exchange(followed, priced_head()));
    }
    const bool any_offer = !trade.fields.buys && drop_ended_offers();
    is_saving = false;
    if (!any && !any_offer)
        return 0;
    DF_recalc_footer(DueDates::typed_stay);
    return refuse_at(trade.fields.head.date, any ? refusal::agreement_has_ended : refusal::offer_has_ended);
}

// So may the offer of an article's days. Answers whether a row costs what it usually does now.
bool TradeCard::drop_ended_offers()
{
    const auto is_over = [&](const Row& row) {
        const TradeRow typed = trade_row(row);
        return keeps_book(typed) && !was_typed(typed, row_term::price)
            && !was_typed(typed, row_term::left_as_it_was) && !has_firm_terms(row)
            && is_of_ended_offer(trade, typed);
    };
    Proposals usual;
    bool any = false;
    for (Row& row : rows()) {
        if (!is_over(row))
            continue;
        if (usual.empty())
            usual = proposals_of(trade, followed, kit_parts(followed));
        const auto& now = usual[static_cast<std::size_t>(row.number()) - 1];
        const TradeRow typed = trade_row(row);
        if (!now || in_account_currency(now->price) == in_account_currency(typed[&OfRow::price]))
            continue;
        typed.set(&OfRow::price, now->price);
        rework(row);
        show_row(row);
        any = true;
    }
    return any;
}

}
