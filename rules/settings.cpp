/*
 * Keeps one Settings for the whole program and lets a thread put another in front of it:
 * settings() looks for the thread's own first, then falls back on the shared one, which
 * xx_do_local_set replaces.
 */
#include "rules/settings.h"

#include "kt4/base/locale.h"

#include <utility>

namespace rules {

static Settings& current()
{
    static Settings settings;
    return settings;
}

static thread_local const Settings* used = nullptr;

const Settings& settings()
{
    return used ? *used : current();
}

// Only the address is kept, so the settings must outlive this object. Nested ones have to end in
// reverse order, on their own thread.
UsedSettings::UsedSettings(const Settings& settings)
    : outer(std::exchange(used, &settings))
{
}

UsedSettings::~UsedSettings()
{
    used = outer;
}

}

void xx_do_local_set(rules::Settings settings)
{
    const bool in_euro = settings.year().currency == rules::Currency::euro;
    const std::pair<Code, int> shown[] = {
        {id("pcl1"), in_euro ? settings.euro_decimals : settings.lire_price_decimals},
        {id("pcl2"), settings.quantity_decimals},
        {id("pcl3"), settings.lire_decimals},
        {id("pcl4"), settings.euro_price_decimals},
        {id("pcl5"), settings.euro_decimals},
        {id("pcl6"), settings.lire_price_decimals},
    };
    for (const auto& [precision, decimals] : shown)
        ignore(Kt2LocalSet(precision, decimals), "these keys exist");
    rules::current() = std::move(settings);
}

rules::Currency get_valuta_di_conto()
{
    return rules::settings().year().currency;
}
