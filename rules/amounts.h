// Amounts, quantities and percentages under the names that all archives use. The last argument is the place
// of the result, in a record or a Dec; it gets the decimals that the company gives such figures.
//
//   StdAddVal(card.value(CFD0), total);
//
// Longer calculations read better with the values of rules/decimal.h and rules/money.h.
#pragma once

#include "rules/money.h"

#include <type_traits>

namespace rules::place {

// The decimals of what a place holds.
template <class Place> int decimals()
{
    // Goes by the type of the place alone: a type other than StdPrc and StdQta gets the decimals
    // of the account currency.
    return std::is_same_v<Place, StdPrc> ? 2
        : std::is_same_v<Place, StdQta>  ? settings().quantity_decimals
                                         : settings().account_decimals();
}

// The place comes by value yet refers to the figure itself, so assigning to the copy writes the
// record or Dec behind it. The functions below rely on this.
template <class Place, class Value> void move(const Value& a, Place b)
{
    b = a;
}
template <class Place, class Value> void clear(Place a)
{
    a = Value();
}
inline int test(const Dec& a)
{
    return a.sign();
}
inline int compare(const Dec& a, const Dec& b)
{
    return a.compare(b);
}
template <class Place> void add(const Dec& a, Place b)
{
    // The sum is worked out on values and only then brought to the decimals of the place, so a
    // finer `a` isn't cut before it is added.
    b = (Dec(b) + a).at(decimals<Place>());
}
template <class Place> void subtract(const Dec& a, Place b)
{
    b = (Dec(b) - a).at(decimals<Place>());
}
template <class Place> void multiply(const Dec& a, Place b)
{
    b = Dec(b).times(a, decimals<Place>());
}
template <class Place> void divide(const Dec& a, Place b)
{
    // The divisor is widened to two decimals more than the result has, for instance to 4 when the
    // place is a percentage with 2.
    b = Dec(b).over(a.widened(decimals<Place>() + 2), decimals<Place>());
}

template <class Place> void add_in_year(const Dec& a, Place b, bool previous_year)
{
    // The decimals follow the currency of the chosen year, not that of the accounts as they are
    // now: a total of a previous year in lire must not get the decimals of euro.
    const Currency currency = (previous_year ? settings().previous_year : settings().this_year).currency;
    b = (Dec(b) + a).at(settings().decimals(currency, Figure::amount));
}

inline int test_pair(const LireEuro& a)
{
    // Either half counts, so a pair with only lire or only euro in it isn't taken for blank.
    return a.lire.sign() != 0 || a.euro.sign() != 0;
}
inline int differ(const LireEuro& a, const LireEuro& b)
{
    return !(a == b);
}
template <class Place> void negate(Place a)
{
    a = -LireEuro(a);
}
template <Figure figure> void add_pair(const LireEuro& a, LIEUVal b)
{
    // The figure is a template argument, so amounts and unit prices, which can have different
    // decimals, share this code and get constants of their own below.
    b = sum(b, a, figure);
}
template <Figure figure> void subtract_pair(const LireEuro& a, LIEUVal b)
{
    b = sum(b, -a, figure);
}
inline void add_percentages(const LireEuro& a, LIEUPrc b)
{
    // Percentages keep 2 decimals in both halves, whatever the company's settings are, so this
    // doesn't go through `sum` with a figure.
    b = {(Dec(b.lire) + a.lire).at(2), (Dec(b.euro) + a.euro).at(2)};
}
inline void subtract_percentages(const LireEuro& a, LIEUPrc b)
{
    add_percentages(-a, b);
}

}

// ---- Amounts, quantities, percentages: b = a, a = 0, the sign of a, the sign of a - b, b += a, b -= a, b *=
// a, b /= a. Dividing by 0 gives 0.

inline constexpr auto StdMovVal = rules::place::move<StdVal, rules::Dec>;
// Each of these constants points to one instance with its types fixed. Nothing is deduced at the
// call, so whatever converts to a Dec can be passed as the first argument.
inline constexpr auto StdMovQta = rules::place::move<StdQta, rules::Dec>;
inline constexpr auto StdMovPrc = rules::place::move<StdPrc, rules::Dec>;
inline constexpr auto StdClrVal = rules::place::clear<StdVal, rules::Dec>;
inline constexpr auto StdClrQta = rules::place::clear<StdQta, rules::Dec>;
inline constexpr auto StdClrPrc = rules::place::clear<StdPrc, rules::Dec>;
inline constexpr auto StdTstVal = rules::place::test;
// A sign doesn't depend on decimals, so the three kinds share one function and the names only tell
// the reader what is tested.
inline constexpr auto StdTstQta = rules::place::test;
inline constexpr auto StdTstPrc = rules::place::test;
inline constexpr auto StdCmpVal = rules::place::compare;
inline constexpr auto StdCmpQta = rules::place::compare;
inline constexpr auto StdCmpPrc = rules::place::compare;
inline constexpr auto StdAddVal = rules::place::add<StdVal>;
inline constexpr auto StdAddQta = rules::place::add<StdQta>;
inline constexpr auto StdAddPrc = rules::place::add<StdPrc>;
inline constexpr auto StdSubVal = rules::place::subtract<StdVal>;
inline constexpr auto StdSubQta = rules::place::subtract<StdQta>;
inline constexpr auto StdSubPrc = rules::place::subtract<StdPrc>;
inline constexpr auto StdMulVal = rules::place::multiply<StdVal>;
inline constexpr auto StdMulQta = rules::place::multiply<StdQta>;
inline constexpr auto StdMulPrc = rules::place::multiply<StdPrc>;
inline constexpr auto StdDivVal = rules::place::divide<StdVal>;
inline constexpr auto StdDivQta = rules::place::divide<StdQta>;

// In the currency of a year that the session may not work on.
inline void SERVER_StdAddVal(const rules::Dec& a, StdVal b, bool previous_year)
{
    rules::place::add_in_year(a, b, previous_year);
}
inline void SERVER_StdSubVal(const rules::Dec& a, StdVal b, bool previous_year)
{
    rules::place::add_in_year(-a, b, previous_year);
}
// Amounts with 2 decimals, whatever the company's have.
inline void valutaCEE_AddVal(const rules::Dec& a, StdVal b)
{
    b = (rules::Dec(b) + a).at(2);
}

inline void MulQtaVal(const rules::Dec& quantity, StdVal value)
{
    // The price in `value` is overwritten by the amount, which gets the decimals of the account
    // currency and not those of a unit price.
    StdMulVal(quantity, value);
}
// An amount becomes a unit price in lire.
inline void DivQtaVal(const rules::Dec& quantity, StdVal value)
{
    // The euro half is left blank and only the lire half is read back, whatever currency the
    // accounts are in.
    value = rules::unit_price_of(rules::LireEuro(value, {}), quantity).lire;
}

// ---- Pairs in lire and in euro, half by half

inline constexpr auto LIEUMovVal = rules::place::move<LIEUVal, rules::LireEuro>;
inline constexpr auto LIEUMovPrc = rules::place::move<LIEUPrc, rules::LireEuro>;
inline constexpr auto LIEUClrVal = rules::place::clear<LIEUVal, rules::LireEuro>;
inline constexpr auto LIEUClrPrc = rules::place::clear<LIEUPrc, rules::LireEuro>;
inline constexpr auto LIEUNegVal = rules::place::negate<LIEUVal>;
inline constexpr auto LIEUTstVal = rules::place::test_pair;  // 1 when a half isn't 0
inline constexpr auto LIEUTstPrc = rules::place::test_pair;
inline constexpr auto LIEUDiffVal = rules::place::differ;  // 1 when a half differs
inline constexpr auto LIEUDiffPrc = rules::place::differ;
inline constexpr auto LIEUAddVal = rules::place::add_pair<rules::Figure::amount>;
inline constexpr auto LIEUSubVal = rules::place::subtract_pair<rules::Figure::amount>;
// These differ from the two above only in the figure: a unit price added with LIEUAddVal would get
// the decimals of amounts.
inline constexpr auto Unit_LIEUAddVal = rules::place::add_pair<rules::Figure::unit_price>;
inline constexpr auto Unit_LIEUSubVal = rules::place::subtract_pair<rules::Figure::unit_price>;
inline constexpr auto LIEUAddPrc = rules::place::add_percentages;
inline constexpr auto LIEUSubPrc = rules::place::subtract_percentages;

inline void LIEUMulQtaVal(const rules::Dec& quantity, LIEUVal value)
{
    // The place holds a unit price before and the amount after, so a second call would multiply
    // again.
    value = rules::amount_of(quantity, value);
}
inline void LIEUDivQtaVal(const rules::Dec& quantity, LIEUVal value)
{
    value = rules::unit_price_of(value, quantity);
}
inline void LIEUDivVal(const rules::LireEuro& divisor, LIEUVal value)
{
    // Each half is divided by its own half of the divisor, so unit_price_of runs twice and one
    // half of each answer is kept. The new pair is complete before it is stored, so the second
    // call still reads the old value.
    value = {rules::unit_price_of(value, divisor.lire).lire, rules::unit_price_of(value, divisor.euro).euro};
}
inline void LIEUvaloretot(const rules::Dec& quantity, const rules::LireEuro& unit_price, LIEUVal total)
{
    total = rules::amount_of(quantity, unit_price);
}

// ---- Between the currencies

inline void change_lit_in_euro(const rules::Dec& lire, StdVal euro)
{
    euro = rules::to_euro(lire, rules::settings().euro_decimals);
}
inline void change_euro_in_lit(const rules::Dec& euro, StdVal lire)
{
    lire = rules::to_lire(euro, rules::settings().lire_decimals);
}
// Unit prices have settings of their own for decimals, in lire and in euro; using the calls for
// amounts here would give a price the wrong ones.
inline void changeUNIT_lit_in_euro(const rules::Dec& lire, StdVal euro)
{
    euro = rules::to_euro(lire, rules::settings().euro_price_decimals);
}
inline void changeUNIT_euro_in_lit(const rules::Dec& euro, StdVal lire)
{
    lire = rules::to_lire(euro, rules::settings().lire_price_decimals);
}
inline void xx_change_lit_in_euro(const rules::Dec& lire, StdVal euro, int decimals)
{
    euro = rules::to_euro(lire, decimals);
}
inline void xx_change_euro_in_lit(const rules::Dec& euro, StdVal lire, int decimals)
{
    lire = rules::to_lire(euro, decimals);
}
inline void fill_doublefixed_from_stdval(const rules::Dec& amount, LIEUVal pair)
{
    pair = rules::in_both(amount);
}
inline void ES_PREC_fill_doublefixed_from_stdval(const rules::Dec& amount, LIEUVal pair)
{
    // The amount is read in the previous year's currency, while the call above leaves the currency
    // to in_both.
    pair = rules::in_both(amount, rules::settings().previous_year.currency);
}
inline int primo_esercizio_in_euro()  // -1: yes
{
    // As yes is -1, callers have to test for other than 0 and not for 1.
    return rules::first_year_in_euro() ? -1 : 0;
}
inline int test_primo_eserc_euro()
{
    return primo_esercizio_in_euro();
}

// ---- Percentages of amounts

// `rounding` other than 0 goes up to whole lire, as VAT does.
inline void ValPercento(const rules::Dec& percentage, const rules::Dec& amount, StdVal out, int rounding,
    rules::Currency currency, rules::Figure figure = rules::Figure::amount)
{
    out = rounding ? rules::percent_up(percentage, amount, currency, figure)
                   : rules::percent(percentage, amount, currency, figure);
}
// The percentage comes before the amount and both are Decs, so the compiler doesn't notice when
// they are swapped. The same holds for the rates of VAT below.
inline void StdPerc(const rules::Dec& percentage, const rules::Dec& amount, StdVal out)
{
    out = rules::percent(percentage, amount, rules::Currency::lire);
}
inline void StdPercinEURO(const rules::Dec& percentage, const rules::Dec& amount, StdVal out)
{
    out = rules::percent(percentage, amount, rules::Currency::euro);
}
inline void StdPerc_in_valuta_di_conto(const rules::Dec& percentage, const rules::Dec& amount, StdVal out)
{
    // The currency is asked for at each call, whereas the two functions above are fixed to lire
    // and to euro.
    out = rules::percent(percentage, amount, get_valuta_di_conto());
}
inline void PercentoIVA(const rules::Dec& rate, const rules::Dec& amount, StdVal vat,
    rules::Figure figure = rules::Figure::amount)
{
    vat = rules::vat_on(rate, amount, rules::Currency::lire, figure);
}
inline void PercentoIVAinEURO(const rules::Dec& rate, const rules::Dec& amount, StdVal vat,
    rules::Figure figure = rules::Figure::amount)
{
    vat = rules::vat_on(rate, amount, rules::Currency::euro, figure);
}
// The currency is the caller's here, and `figure` can't have a default because the argument behind
// it has none.
inline void xx_PercentoIVAinValutaConto(const rules::Dec& rate, const rules::Dec& amount, StdVal vat,
    rules::Figure figure, rules::Currency currency)
{
    vat = rules::vat_on(rate, amount, currency, figure);
}
inline void PercentoIVAinValutaConto(const rules::Dec& rate, const rules::Dec& amount, StdVal vat,
    rules::Figure figure = rules::Figure::amount)
{
    vat = rules::vat_on(rate, amount, get_valuta_di_conto(), figure);
}
// The base must not be 0.
inline void _calc_incidenza(const rules::Dec& base, const rules::Dec& part, StdPrc out)
{
    // The arguments change places: the base comes first in this call, the part comes first in
    // incidence.
    out = rules::incidence(part, base);
}
// The place of the result comes first here, not behind the figures.
inline void perc_di_v1_su_v2(StdPrc out, const rules::Dec& part, const rules::Dec& base)
{
    out = rules::exact_incidence(part, base);
}
inline void calcolo_del_margine(const rules::Dec& cost, const rules::Dec& price, StdPrc out)
{
    out = rules::margin(cost, price);
}
inline void calcolo_del_ricarico(const rules::Dec& cost, const rules::Dec& price, StdPrc out)
{
    out = rules::markup(cost, price);
}

// Brings a stored value of that length to a multiple of the step; a step of 0 changes nothing.
inline void local_RoundFixed(
    int length, Rounding rounding, std::span<std::byte> value, const rules::Dec& step)
{
    // `length` must not exceed the size of `value`. Only these bytes are read and written; those
    // behind them stay as they are.
    const auto place = value.first(length);
    rules::Dec(place).to_step(step, rounding).store(place);
}
