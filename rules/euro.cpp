/*
 * Converts a euro amount in record bytes and stores its lire.
 */
#include "rules/euro.h"

#include "rules/money.h"

namespace rules {

void euro_to_lire(std::span<const std::byte> euro, std::span<std::byte> lire, int decimals)
{
    to_lire(euro, decimals).store(lire);
}

}
