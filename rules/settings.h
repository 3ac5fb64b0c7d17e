// What calculations need to know of the open company: set when it opens, when its settings change and when
// the session goes to another fiscal year.
#pragma once

#include "kt4/base/date.h"
#include "rules/decimal.h"

#include <array>
#include <functional>
#include <optional>
#include <string>
#include <string_view>

namespace rules {

enum class Currency { lire = 1, euro = 2 };
enum class Figure { amount, unit_price };

struct FiscalYear {
    Currency currency = Currency::euro;
    DayNumber start = 0;
    DayNumber end = 0;
};

// The duty on bank receipts up to a limit.
struct DutyBracket {
    LireEuro limit;
    LireEuro duty;
};

// The expression of an entry of the table of discounts; nothing when there is no such entry.
using DiscountTable = std::function<std::optional<std::string>(std::string_view code)>;

struct Settings {
    FiscalYear this_year;
    FiscalYear previous_year;
    bool works_on_previous_year = false;
    bool stock_to_carry_over = false;  // last year's closing stock isn't in this one yet
    // The half of a pair that forms show and people type, unless they look at the other one.
    Currency shown_currency = Currency::euro;
    Dec lire_per_euro {19362700, 4};

    int quantity_decimals = 2;
    int lire_decimals = 0;
    int lire_price_decimals = 0;
    int euro_decimals = 2;
    int euro_price_decimals = 4;

    // Sale prices
    bool markup_on_cost = false;  // else a margin on the price
    bool sale_prices_to_step = false;
    bool prices_with_vat_to_step = false;
    LireEuro price_step;

    int due_day = 0;  // of instalments that leave an excluded month
    Dec duty_per_mille;
    std::array<DutyBracket, 5> duty_brackets;
    DiscountTable discounts;

    const FiscalYear& year() const { return works_on_previous_year ? previous_year : this_year; }
    int decimals(Currency currency, Figure figure) const
    {
        if (currency == Currency::euro)
            return figure == Figure::amount ? euro_decimals : euro_price_decimals;
        return figure == Figure::amount ? lire_decimals : lire_price_decimals;
    }
    // Those of amounts in the account currency.
    int account_decimals() const { return decimals(year().currency, Figure::amount); }
};

const Settings& settings();

// For as long as it lives, this thread calculates for another company or year: settings() are these.
class UsedSettings {
public:
    explicit UsedSettings(const Settings& settings);
    ~UsedSettings();
    UsedSettings(const UsedSettings&) = delete;
    UsedSettings& operator=(const UsedSettings&) = delete;

private:
    const Settings* outer;
};

}

// Also sets the decimals that screens and prints show.
void xx_do_local_set(rules::Settings settings);
rules::Currency get_valuta_di_conto();  // the account currency: that of the year the session works on
