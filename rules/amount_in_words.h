// Amounts in Italian words, as bills and payment slips bear them.
#pragma once

#include "rules/settings.h"

#include <cstdint>
#include <string>

namespace rules {
// What is below a thousand: "milleuno", or "mille/1".
enum class LastThree { in_words, in_digits };
}

std::string itaumille(int number);                                         // 0 to 999; 0 has no word
std::string itaincifre(std::int64_t amount, rules::LastThree last_three);  // 999 millions at most
// "milleduecentotrentaquattro/05"; without the cents where `room` is too small for them.
std::string euro_in_lettere(const rules::Dec& amount, std::size_t room);
// That half of a pair, for a line of 128 letters. `last_three` is about lire.
std::string amount_in_words(const rules::LireEuro& amount, rules::Currency currency,
    rules::LastThree last_three = rules::LastThree::in_words);
