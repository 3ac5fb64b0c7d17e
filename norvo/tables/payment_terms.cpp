#include "norvo/tables/payment_terms.h"

#include "common/errors-accounting.h"
#include "common/errors.h"
#include "common/lists.h"
#include "records/TBPG.h"

#include <algorithm>
#include <utility>

namespace norvo {

using namespace TBPG;
using FM01::CPIM, FM01::CPIN, FM01::CPIV, FM01::CPNG, FM01::CPTC;

static const std::vector<FieldId> days(CPI.begin(), CPI.end());
static const std::vector<FieldId> shares(CPQ.begin(), CPQ.end());

// ---- Three choices of the card are one number in the record

static constexpr int percentages_code = 8;

static int tcpg_from_form(const Calculation& chosen)
{
    switch (chosen.sharing) {
    case lcpc::equal_parts:
        return 1;
    case lcpc::vat_apart:
        return 2 * std::max(chosen.taxable, 1) + std::max(chosen.vat, 1) - 1;
    case lcpc::by_percentage:
        return percentages_code;
    default:
        return 0;
    }
}

Calculation tcpg_to_form(int code)
{
    if (code == percentages_code)
        return {lcpc::by_percentage};
    if (code == 0 || code == 1)
        return {};
    return {lcpc::vat_apart, code % 2 ? 2 : 1, code / 2};
}

// ---- The card

namespace {

class PaymentTerms : public CardLogic {
public:
    void rules(Rules&) override;
    void to_form(bool copy) override;
    void to_card() override;
    std::int32_t check() override;

private:
    std::int32_t follow_rows();

    int listed = 0;  // instalments, by the rows as they were last seen
};

}

static bool has_shares(CardLogic& card)
{
    return card[CPTC] == lcpc::by_percentage
        || (card[CPTC] == lcpc::vat_apart && card[CPIM] == lcpm::by_percentage);
}

static int listed_instalments(CardLogic& card);

// The two choices say something only where the VAT goes apart.
static std::int32_t follow_sharing(CardLogic& card)
{
    for (const auto& choice : {CPIV, CPIM})
        card.set(choice, card[CPTC] == lcpc::vat_apart ? std::max(card[choice], 1) : 0);
    return 0;
}

void PaymentTerms::rules(Rules& r)
{
    CardLogic::rules(r);
    r.starts_with(CPTI, lcpt::regular)
        .starts_with(CPTG, lcpg::invoice_day)
        .starts_with(CPTC, lcpc::equal_parts);
    r.starts_with(CPm1, lmes::none).starts_with(CPm2, lmes::none);
    r.test(
        CPnr, [](CardLogic& card) { return card[CPnr] >= 0 && card[CPnr] <= std::ssize(CPI); },
        refusal::too_many_instalments);
    r.enable({CPIN, CPNG}, CPTI, lcpt::regular).protect(days, CPTI, lcpt::regular);
    r.enable({CPGF}, CPTG, lcpg::fixed_day);
    r.changed(CPTC, follow_sharing).enable({CPIV, CPIM}, CPTC, lcpc::vat_apart);
    r.on({CPTC, CPIM}, [](CardLogic& card) { card.allow(shares, has_shares(card)); });
    r.on({}, [this](CardLogic&) { listed = listed_instalments(*this); });
    for (const auto& column : {days, shares})
        for (const FieldId field : column)
            r.changed(field, [this](CardLogic&) { return follow_rows(); });
    r.commission(CPSC);  // a document takes no amount off
}

// Regular distances use the places of the first two instalments.
void PaymentTerms::to_form(bool)
{
    FormValues& form = *this;
    const Calculation chosen = tcpg_to_form(form[CPca]);
    set(CPTC, chosen.sharing);
    set(CPIV, chosen.vat);
    set(CPIM, chosen.taxable);
    follow_sharing(*this);
    if (form[CPTI] != lcpt::regular)
        return;
    set(CPIN, form[CPI1]);
    set(CPNG, form[CPI2]);
    for (const FieldId field : days)
        clear(field);
}

// That somebody has filled. Above them, one blank row is meant as well: the first instalment is due at once.
static int rows_of(const FormValues& form, const std::vector<FieldId>& fields)
{
    const auto is_filled = [&](FieldId field) { return !form.blank(field); };
    const auto first = std::ranges::find_if(fields, is_filled);
    const auto behind = std::find_if_not(first, fields.end(), is_filled);
    const auto filled = std::ranges::count_if(fields, is_filled);
    const bool begins_at_once = first - fields.begin() == 1 && behind - first == filled;
    return static_cast<int>(filled) + begins_at_once;
}

static int listed_instalments(CardLogic& card)
{
    const FormValues& form = card;
    return std::max(
        form[CPTI] == lcpt::regular ? 0 : rows_of(form, days), has_shares(card) ? rows_of(form, shares) : 0);
}

// Who doesn't say how many there are has listed them.
static int instalments(CardLogic& card)
{
    const FormValues& form = card;
    return form[CPnr] != 0 ? form[CPnr] : listed_instalments(card);
}

// A number that was as many as the rows goes on with them; one that says something else stays.
std::int32_t PaymentTerms::follow_rows()
{
    const int before = std::exchange(listed, listed_instalments(*this));
    if (before != 0 && listed != 0 && (*this)[CPnr] == before)
        set(CPnr, listed);
    return 0;
}

// The last instalment is what the others leave, also where it has no share of its own: 33 + 33 + 33 is right,
// and more than the whole would make it negative.
std::int32_t PaymentTerms::check()
{
    const int count = instalments(*this);
    if (!has_shares(*this) || count == 1)
        return 0;
    ::rules::Dec total;
    for (const auto& share : CPQ)
        total = total + (*this)[share];
    const bool all_have_one = norvo::rows_of(*this, shares) >= count;
    const bool too_little = all_have_one ? (total + count).compare(100) <= 0 : total.sign() <= 0;
    return too_little || total.compare(101) >= 0 ? refuse_at(shares.front(), refusal::shares_not_100) : 0;
}

// Empty rows between others disappear. Where the instalments are as many as the rows, a blank one is meant:
// the first of three is due at once.
static void pack(const FormValues& form, const auto& fields, int instalments, RecordRef<Stored> terms)
{
    const auto is_blank = [&](const auto& field) { return form.blank(field); };
    const auto behind = std::ranges::find_if_not(fields.rbegin(), fields.rend(), is_blank).base();
    if (behind - fields.begin() <= instalments)
        return;
    auto next = fields.begin();
    for (const auto& field : fields)
        if (!form.blank(field))
            terms.set(*next++, form[field]);
    for (; next != fields.end(); ++next)
        std::ranges::fill(next->in(terms.bytes()), std::byte {});
}

void PaymentTerms::to_card()
{
    const FormValues& form = *this;
    RecordRef<Stored> terms(card->bytes());
    terms.set(CPca, tcpg_from_form({form[CPTC], form[CPIV], form[CPIM]}));
    const int count = instalments(*this);
    terms.set(CPnr, count);
    pack(form, CPI, count, terms);
    pack(form, CPQ, count, terms);
    if (form[CPTI] == lcpt::regular)
        terms.set(CPI1, form[CPIN]).set(CPI2, form[CPNG]);
}

std::unique_ptr<CardLogic> new_payment_terms()
{
    return std::make_unique<PaymentTerms>();
}

}
