#include "norvo/tables/payment_terms.h"

#include "kt4/base/memory.h"
#include "records/TBPG.h"

#include <algorithm>

namespace norvo {

using namespace TBPG;
using namespace TBPG::FM01;

static constexpr int no_month = 13;
static constexpr int most_instalments = 12;
static constexpr std::int32_t not_valid = -2001;

enum Distances { regular = 1, one_by_one = 2 };
enum Sharing { in_equal_parts = 1, with_vat_apart = 2, by_percentage = 3 };

static const std::vector<FieldId> days
    = {CPI1, CPI2, CPI3, CPI4, CPI5, CPI6, CPI7, CPI8, CPI9, CPI0, CPIa, CPIb};
static const std::vector<FieldId> shares
    = {CPQ1, CPQ2, CPQ3, CPQ4, CPQ5, CPQ6, CPQ7, CPQ8, CPQ9, CPQ0, CPQa, CPQb};

// ---- Three choices of the card are one number in the record

namespace {

struct Calculation {
    int sharing = in_equal_parts;
    int vat = 1;
    int taxable = 1;
};

}

static constexpr int percentages_code = 8;

static int to_code(const Calculation& chosen)
{
    switch (chosen.sharing) {
    case in_equal_parts:
        return 1;
    case with_vat_apart:
        return 2 * std::max(chosen.taxable, 1) + std::max(chosen.vat, 1) - 1;
    case by_percentage:
        return percentages_code;
    default:
        return 0;
    }
}

static Calculation from_code(int code)
{
    if (code == percentages_code)
        return {by_percentage};
    if (code == 0 || code == 1)
        return {};
    return {with_vat_apart, code % 2 ? 2 : 1, code / 2};
}

// ---- The card

namespace {

class PaymentTerms : public CardLogic {
public:
    void rules(Rules&) override;
    void to_form(bool copy) override;
    void to_card() override;

private:
    void pack(const std::vector<FieldId>& fields);
};

}

void PaymentTerms::rules(Rules& r)
{
    CardLogic::rules(r);
    r.starts_with(CPTI, regular).starts_with(CPTG, 1).starts_with(CPTC, in_equal_parts);
    r.starts_with(CPm1, no_month).starts_with(CPm2, no_month).starts_with(CPIV, 1).starts_with(CPIM, 1);
    r.test(
        CPnr, [](CardLogic& card) { return card.number(CPnr) >= 0 && card.number(CPnr) <= most_instalments; },
        not_valid);
    r.enable({CPIN, CPNG}, CPTI, regular).protect(days, CPTI, regular).enable({CPGF}, CPTG, 2);
    r.changed(CPTC, [this](CardLogic&) {
        if (number(CPTC) == with_vat_apart) {
            set_number(CPIV, 1);
            set_number(CPIM, 1);
        }
        return 0;
    });
    r.enable({CPIV, CPIM}, CPTC, with_vat_apart);
    r.on({CPTC, CPIM}, [this](CardLogic&) {
        allow(shares, number(CPTC) == by_percentage || (number(CPTC) == with_vat_apart && number(CPIM) == 3));
    });
    r.discount(CPSC);
}

// Regular distances use the places of the first two instalments.
void PaymentTerms::to_form(bool)
{
    const Calculation chosen = from_code(static_cast<int>(number(CPca)));
    set_number(CPTC, chosen.sharing);
    set_number(CPIV, chosen.vat);
    set_number(CPIM, chosen.taxable);
    if (number(CPTI) != regular)
        return;
    set_number(CPIN, number(CPI1));
    set_number(CPNG, number(CPI2));
    for (const FieldId field : days)
        set_number(field, 0);
}

// Empty rows between others disappear.
void PaymentTerms::pack(const std::vector<FieldId>& fields)
{
    std::vector<std::vector<std::byte>> filled;
    for (const FieldId field : fields)
        if (!blank(field))
            filled.emplace_back(value(field).begin(), value(field).end());
    for (std::size_t i = 0; i < fields.size(); ++i) {
        const auto place = field_bytes(card->image(), fields[i]);
        std::ranges::fill(place, std::byte {});
        if (i < filled.size())
            std::ranges::copy(filled[i], place.begin());
    }
}

void PaymentTerms::to_card()
{
    const auto record = card->bytes();
    const Calculation chosen {
        static_cast<int>(number(CPTC)), static_cast<int>(number(CPIV)), static_cast<int>(number(CPIM))};
    store_little<std::int16_t>(TBPG::CPca.in(record).data(), static_cast<std::int16_t>(to_code(chosen)));
    pack(days);
    pack(shares);
    if (number(CPTI) == regular) {
        store_little<std::int16_t>(TBPG::CPI1.in(record).data(), static_cast<std::int16_t>(number(CPIN)));
        store_little<std::int16_t>(TBPG::CPI2.in(record).data(), static_cast<std::int16_t>(number(CPNG)));
    }
}

std::unique_ptr<CardLogic> new_payment_terms()
{
    return std::make_unique<PaymentTerms>();
}

}
