// What some tables gather and later ones write or refer to. It lives for one run, and follows the order of
// tables.cpp.
#pragma once

#include "kt4/base/date.h"
#include "rules/decimal.h"

#include <cstdint>
#include <deque>
#include <map>
#include <set>
#include <string>
#include <string_view>
#include <unordered_map>
#include <utility>
#include <vector>

namespace norvo::books {

// Elements in the order in which they came. Where several have a key, the first is found. Keys are texts in
// the program's own characters; of several fields key_of() makes one.
template <class Element> class GatheredList {
public:
    void add(const std::string& key, Element element)
    {
        first.try_emplace(key, elements.size());
        elements.push_back(std::move(element));
    }
    // Nothing where the key is there already.
    void add_new(const std::string& key, Element element)
    {
        if (!first.contains(key))
            add(key, std::move(element));
    }
    Element* find(const std::string& key)
    {
        const auto found = first.find(key);
        return found == first.end() ? nullptr : &elements[found->second];
    }
    auto begin() const { return elements.begin(); }
    auto end() const { return elements.end(); }
    std::size_t size() const { return elements.size(); }

private:
    std::vector<Element> elements;
    std::unordered_map<std::string, std::size_t> first;
};

template <class... Text> std::string key_of(const Text&... text)
{
    std::string key;
    ((key.append(text) += '\0'), ...);
    return key;
}

struct Activity {  // by the company's code and the activity's
    int number;    // "QX_Attivita.NumeroInterno"
};

struct FiscalYears {  // the numbers of a company's in "QX_Esercizi"
    int current = 0;
    int previous = 0;
};

struct Unit {  // by both units in capitals and their coefficient
    std::string first;
    std::string second;  // empty where there is none, or the same
    rules::Dec coefficient;
    std::string code;
    std::string description;
};

struct ArticleUnits {  // in capitals
    std::string first;
    std::string second;
    bool any_in_rows = false;  // other units stand there as they are
    auto operator<=>(const ArticleUnits&) const = default;
};

struct PartyInCompany {  // by its code; producers and contacts
    std::string code;
    int company;  // in whose turn it was met, from 0
};

struct Address {  // by both codes
    enum class Kind { first = 1, second = 2, another_customer = 3 };
    std::string party;
    std::string destination;  // the other customer
    Kind kind;
    int company;  // -1: all that share their customers
};

// What is open of each instalment of an item, while payments are matched with them.
class Instalments {
public:
    struct Item {
        std::string party;
        std::string year;      // two digits
        std::string document;  // its number

        std::string key() const { return party + '\0' + year + document; }
    };

    // `open` is what is left of it, below 0 of a credit note. An item's instalments come one after the other.
    void add(const Item& item, int number, const rules::Dec& open);

    // The instalment that a payment goes to, from 1: the first that isn't open for just this amount, or else
    // the first of all, which then stays as it is. 3 (of the causals' list) raises what is open, anything
    // else lowers it.
    int paga_and_look_up_num_rata(const Item& item, const rules::Dec& amount, int kind);

private:
    struct Instalment {
        std::size_t first_of_item;
        int number;
        rules::Dec open;
    };
    std::deque<Instalment> all;  // a large firm has some for each invoice
    std::unordered_map<std::string, std::size_t> first;
};

struct Gathered {
    GatheredList<Unit> units;
    std::set<ArticleUnits> kinds_of_units;  // thousands of articles share a few
    std::map<int, std::unordered_map<std::string, const ArticleUnits*>> article_units;  // by owner and code
    GatheredList<PartyInCompany> producers;
    GatheredList<Address> addresses;
    GatheredList<PartyInCompany> contacts;
    GatheredList<Activity> activities;
    std::map<std::size_t, Instalments> instalments;                    // by company, from 0
    std::map<std::size_t, std::vector<std::int32_t>> opening_entries;  // whose items go out with them; sorted
    // By company too: entries, and the documents whose VAT they free in their own lines.
    std::map<std::size_t, std::set<std::pair<std::int32_t, std::int32_t>>> freed_in_lines;
    std::unordered_map<std::string, std::int32_t> nations;  // by a party and whose it is
    // By company too: the movement of each sales document.
    std::map<std::size_t, std::unordered_map<std::int32_t, std::int32_t>> movements;
    std::vector<FiscalYears> fiscal_years;  // by company, from 0

    int add_codice_cee_to_list(const std::string& code);  // how many there are now
    int codice_cee_in_list(const std::string& code);      // its place, from 1; 0 = it isn't there

private:
    GatheredList<int> balance_sheet_codes;
};

}
