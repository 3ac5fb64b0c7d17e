/*
 * Matches payments with the open instalments of their items, and numbers the balance sheet's codes
 * so that later tables can ask whether one was gathered.
 */
#include "norvo/exchange/books/gathered.h"

namespace norvo::books {

void Instalments::add(const Item& item, int number, const rules::Dec& open)
{
    const auto place = first.try_emplace(item.key(), all.size()).first;
    all.push_back({place->second, number, open});
}

int Instalments::paga_and_look_up_num_rata(const Item& item, const rules::Dec& amount, int kind)
{
    constexpr int raises = 3;
    const auto found = first.find(item.key());
    // An unknown item starts at all.size(), so the loop ends before found->second is read, and 1
    // comes back. Otherwise it ends at the next item's first instalment.
    for (std::size_t i = found == first.end() ? all.size() : found->second;
         i < all.size() && all[i].first_of_item == found->second; ++i) {
        Instalment& instalment = all[i];
        if (instalment.open == amount)
            continue;
        instalment.open = kind == raises ? instalment.open + amount : instalment.open - amount;
        return instalment.number;
    }
    return 1;
}

int Gathered::add_codice_cee_to_list(const std::string& code)
{
    const int place = static_cast<int>(balance_sheet_codes.size()) + 1;
    // A code that comes twice takes up a place again, but is found at its first.
    balance_sheet_codes.add(code, place);
    return place;
}

int Gathered::codice_cee_in_list(const std::string& code)
{
    const int* const place = balance_sheet_codes.find(code);
    return place ? *place : 0;
}

}
