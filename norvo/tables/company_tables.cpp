/*
 * Holds the card logic of the company and the rules of the currencies. The company's card checks
 * its two fiscal years whenever one of their dates changes, fills the delivery address from a
 * customer, and opens its code field at a key stroke. Currencies need no class, only one rule.
 */
#include "norvo/tables/table_rules.h"

#include "common/errors-accounting.h"
#include "kt4/base/date.h"
#include "norvo/session/key_strokes.h"
#include "records/DBCF.h"
#include "records/TBUT.h"
#include "records/TBVA.h"
#include "rules/settings.h"

namespace norvo {

// A fiscal year counts at most 24 months, by the calendar.
static std::int32_t _chkeserc(DayNumber start, DayNumber end)
{
    // A year with a missing date is not judged, so the dates can be entered one by one.
    if (!start || !end)
        return 0;
    if (end < start)
        return refusal::year_ends_before_start;
    const CalendarDate from = calendar_date(start);
    const CalendarDate to = calendar_date(end);
    // Only months count, not days: January 2023 to December 2024 gives 12 + 11 = 23 and passes,
    // while January 2023 to January 2025 gives 24 and is refused, whatever the days.
    return (to.year - from.year) * 12 + to.month - from.month > 23 ? refusal::year_too_long : 0;
}

static std::int32_t chkeserc(CardLogic& card)
{
    const std::int32_t current = _chkeserc(card[TBUT::UTIC], card[TBUT::UTFC]);
    // The previous year is judged only when the current one has nothing against it.
    return current ? current : _chkeserc(card[TBUT::UTIP], card[TBUT::UTFP]);
}

namespace {

class Company : public CardLogic {
    void rules(Rules& r) override;
    bool key(const platform::Event& event) override;
};

}

void Company::rules(Rules& r)
{
    using namespace TBUT;
    r.enable({UTCG, UTNM, UTDN, UTSE, UTCN, UTPN}, UTPF, yes);
    r.enable({UTC2, UTC3, UTC4, UTA2, UTA3, UTA4, UTR2, UTR3, UTR4}, UTAI, yes);
    for (const FieldId date : {UTIC, UTFC, UTIP, UTFP})
        r.changed(date, chkeserc);
    // Goods go where the chosen customer has his address.
    r.lookup(UTKD, DBCF::code,
        {{DBCF::CFDE, UTD1}, {DBCF::CFDX, UTD2}, {DBCF::CFin, UTID}, {DBCF::CFlo, UTLD}, {DBCF::CFcp, UTCD},
            {DBCF::CFpr, UTPD}});
    r.changed(UTKD, [](CardLogic& card) {
        // The lookup fills these six fields from the customer, so they are emptied with him. A new
        // target in the lookup belongs in this list too.
        if (card.blank(UTKD))
            for (const FieldId field : {UTD1, UTD2, UTID, UTLD, UTCD, UTPD})
                card.clear(field);
        return 0;
    });
}

// The code is part of other programs' files: it opens only on request.
bool Company::key(const platform::Event& event)
{
    if (key_is_cmd_arrow(event) != up_arrow)
        return false;
    allow({TBUT::UTCO}, true);
    return true;
}

std::unique_ptr<CardLogic> new_company()
{
    return std::make_unique<Company>();
}

// The rate in lire follows the one in euro.
void currency_rules(CardLogic&, Rules& r)
{
    r.changed(TBVA::VAEI, [](CardLogic& card) {
        constexpr int decimals = 4;
        // A rate of zero is skipped, since it would be the divisor. At 1936.27 lire per euro, a
        // rate of 2 gives 968.1350.
        if (const rules::Dec rate = card[TBVA::VAEI]; rate.sign() != 0)
            card.set(TBVA::VALI, rules::settings().lire_per_euro.widened(decimals + 2).over(rate, decimals));
        return 0;
    });
}

}
