/*
 * Spells whole amounts in Italian by splitting them into millions, thousands and the rest, each
 * below a thousand and worded by itaumille. amount_in_words picks one half of a pair: euro get
 * their cents in digits behind the words, lire are brought to whole ones. A minus sign is lost on
 * the way.
 */
#include "rules/amount_in_words.h"

#include <algorithm>

std::string itaumille(int number)
{
    static constexpr const char* units[] = {"", "uno", "due", "tre", "quattro", "cinque", "sei", "sette",
        "otto", "nove", "dieci", "undici", "dodici", "tredici", "quattordici", "quindici", "sedici",
        "diciassette", "diciotto", "diciannove"};
    static constexpr const char* tens[]
        = {"", "", "venti", "trenta", "quaranta", "cinquanta", "sessanta", "settanta", "ottanta", "novanta"};
    const int hundreds = number / 100;
    const int rest = number % 100;
    std::string words = hundreds == 0 ? "" : std::string(hundreds > 1 ? units[hundreds] : "") + "cento";
    if (rest < 20)
        return words + units[rest];
    words += tens[rest / 10];
    // The tens lose their last vowel before uno and otto: ventuno and ventotto, but ventidue.
    if (rest % 10 == 1 || rest % 10 == 8)
        words.pop_back();
    return words + units[rest % 10];
}

std::string itaincifre(std::int64_t amount, rules::LastThree last_three)
{
    const auto scaled = [](std::int64_t count, const char* one, const char* many) -> std::string {
        return count == 0 ? "" : count == 1 ? one : itaumille(static_cast<int>(count)) + many;
    };
    amount = std::abs(amount);
    // The cap keeps the millions within what itaumille can word.
    const std::string words = scaled(std::min<std::int64_t>(amount / 1'000'000, 999), "unmilione", "milioni")
        + scaled(amount / 1000 % 1000, "mille", "mila");
    const int rest = static_cast<int>(amount % 1000);
    // 2000 is just "duemila", without "/0" behind it, and an amount of 0 gives an empty text.
    if (rest == 0)
        return words;
    return words + (last_three == rules::LastThree::in_words ? itaumille(rest) : "/" + std::to_string(rest));
}

std::string euro_in_lettere(const rules::Dec& amount, std::size_t room)
{
    const std::int64_t cents = std::stoll(amount.absolute().times(100, 0, Rounding::cut).text());
    const std::string words = itaincifre(cents / 100, rules::LastThree::in_words);
    // The cents take three signs, as in /05, and one more place has to stay free.
    if (words.size() + 4 >= room)
        return words.substr(0, room);
    return words + (cents % 100 < 10 ? "/0" : "/") + std::to_string(cents % 100);
}

std::string amount_in_words(
    const rules::LireEuro& amount, rules::Currency currency, rules::LastThree last_three)
{
    constexpr std::size_t room = 128;
    return currency == rules::Currency::euro ? euro_in_lettere(amount.euro, room)
                                             : itaincifre(std::stoll(amount.lire.at(0).text()), last_three);
}
