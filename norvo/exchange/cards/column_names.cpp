/*
 * Matches the column headings of a file with the columns known here, and gives those columns the
 * headings they get in a file. Titles are compared in the form that plain_title makes; the
 * constructor files each column's place in the list under that form and under its field's code.
 * What in_file writes, with a field code or a number where the title alone won't do, is what find
 * takes apart again. For a whole row of headings, find_all adds the names used by other programs
 * and gives no column twice; unknown words the hint for a heading that fits nothing.
 */
#include "norvo/exchange/cards/column_names.h"

#include "kt4/base/text.h"

#include <algorithm>
#include <cctype>
#include <cstdlib>
#include <ranges>
#include <set>
#include <utility>

namespace norvo {

// "Prezzo €" or "Importo (euro)". A discount or VAT in euro isn't what cards call so.
static void leave_out_euro(std::string& title)
{
    static constexpr std::string_view amounts[]
        = {"PREZZO", "COSTO", "IMPORTO", "IMPONIBILE", "TOTALE", "SALDO", "RESIDUO", "VALORE", "FIDO"};
    static constexpr std::string_view endings[]
        = {" \xDB", " (\xDB)", " EUR", " (EUR)", " IN EURO", " EURO", " (EURO)"};
    // The order of the endings matters: with " EURO" before " IN EURO", "IMPORTO IN EURO" would
    // become "IMPORTO IN". "SCONTO EURO" stays whole, as it begins with none of the amounts.
    if (std::ranges::any_of(amounts, [&](std::string_view amount) { return title.starts_with(amount); }))
        for (const std::string_view ending : endings)
            if (title.ends_with(ending))
                title.resize(title.size() - ending.size());
}

// Two titles are the same column name when this gives the same text for both, so the titles known
// here and the headings of a file must both go through it.
std::string plain_title(std::string_view name)
{
    std::string plain;
    for (const char letter : folded(from_utf8(trim(name)))) {
        const bool is_blank = letter == ' ' || letter == '\n' || letter == '\r';
        // An apostrophe that ends a word stands for an accent, as in "QUANTITA' TOTALE", and goes;
        // one inside a word, as in "DELL'ORDINE", stays. Line breaks within a heading count as
        // blanks, and a run of them becomes one.
        if (is_blank && plain.ends_with('\''))
            plain.pop_back();
        if (!is_blank)
            plain += letter;
        else if (!plain.ends_with(' '))
            plain += ' ';
    }
    if (plain.ends_with('\''))
        plain.pop_back();
    leave_out_euro(plain);
    return plain;
}

ColumnNames::ColumnNames(std::vector<Column> known)
    : columns(std::move(known))
{
    for (std::size_t place = 0; place < columns.size(); ++place) {
        // Columns with the same title share one entry, in the order of the list; their position in
        // it is the number that in_file writes and find reads.
        by_title[plain_title(columns[place].title)].push_back(place);
        by_id.emplace(code_text(columns[place].field), place);
    }
    // This needs all whole titles to be in the map already: try_emplace leaves a column that is
    // really called "Cliente" its title, and only a free part leads to the column with the slash.
    // The 1 is the length of the new list, not a place.
    for (std::size_t place = 0; place < columns.size(); ++place)  // "Cliente/fornitore" is called either
        if (const std::string title = plain_title(columns[place].title); title.find('/') != title.npos)
            for (const auto part : std::views::split(title, '/'))
                by_title.try_emplace(std::string(part.begin(), part.end()), 1, place);
}

// Those that were given to fields begin with two capitals.
static bool is_readable(Code field)
{
    const std::string text = code_text(field);
    return std::isupper(static_cast<unsigned char>(text[0]))
        && std::isupper(static_cast<unsigned char>(text[1]))
        && std::ranges::all_of(text, [](char c) { return std::isalnum(static_cast<unsigned char>(c)); });
}

std::string ColumnNames::in_file(std::size_t place) const
{
    const Column& column = columns[place];
    // The constructor has entered every column's title, so the search can't fail for a valid
    // place.
    const auto& called_so = by_title.find(plain_title(column.title))->second;
    // If "Importo" is the title of places 4 and 9, place 9 is second in the list and becomes
    // "Importo 2".
    const auto number = std::ranges::find(called_so, place) - called_so.begin() + 1;
    const std::string name = number == 1 ? column.title : column.title + ' ' + std::to_string(number);
    // When some other column is itself called "Importo 2", find would return that one, so the
    // field's code is put in front instead.
    const bool is_title_of_another = number > 1 && by_title.contains(plain_title(name));
    return (number == 1 && is_readable(column.field)) || is_title_of_another
        ? code_text(column.field) + std::string(before_title) + column.title
        : name;
}

std::optional<std::size_t> ColumnNames::find(std::string_view name) const
{
    // The field's code is enough, with or without a title behind it. It is tried first, so a
    // heading from in_file is still found when its title is shared.
    if (const auto known = by_id.find(trim(name.substr(0, name.find(before_title)))); known != by_id.end())
        return known->second;
    // The whole title goes before the split into title and number, so a column really called
    // "Sconto 2" isn't taken for the second "Sconto".
    const std::string title = plain_title(name);
    if (const auto known = by_title.find(title); known != by_title.end())
        return known->second.front();
    const std::size_t before_number = title.rfind(' ');
    if (before_number == title.npos || !std::ranges::all_of(title.substr(before_number + 1), is_digit))
        return {};
    const auto known = by_title.find(std::string_view(title).substr(0, before_number));
    // For "IMPORTO 2" atoi reads " 2" and skips the blank; the second place in the list is at
    // index 1. "Importo 1", or a number above the count of such columns, finds nothing.
    const int number = std::atoi(title.c_str() + before_number);
    // The first one has no number; spreadsheets call a second column so.
    return known != by_title.end() && number > 1 && number <= std::ssize(known->second)
        ? std::optional(known->second[static_cast<std::size_t>(number) - 1])
        : std::nullopt;
}

// What other programs call a column. The first of these that a file has takes it: beside "Codice articolo" an
// "Articolo" is its name.
static constexpr std::pair<std::string_view, std::string_view> otherwise[] = {{"Codice articolo", "Articolo"},
    {"Codice articolo", "Codice"}, {"Cod. articolo", "Articolo"}, {"Cod. articolo", "Codice"},
    {"Codice", "Articolo"}, {"Cod.", "Codice"}, {"Cod", "Codice"}, {"Cod.", "Articolo"},
    {"Articolo", "Codice"}, {"Articolo", "Descrizione"}, {"Q.tà", "Quantità"}, {"Qtà", "Quantità"},
    {"Prezzo unitario", "Prezzo"}, {"Aliquota IVA", "IVA"}, {"Cod. IVA", "IVA"}, {"Aliq. IVA", "IVA"},
    {"IVA %", "IVA"}, {"Cod. art.", "Articolo"}, {"Cod. art.", "Codice"},
    {"Descrizione articolo", "Descrizione"}, {"UdM", "Unità di misura"}, {"Fornitore abituale", "Fornitore"},
    {"Suo sconto", "Sconto (fornitore)"}, {"Codice articolo fornitore", "Suo codice"},
    {"Cod. articolo fornitore", "Suo codice"}, {"Cod. art. fornitore", "Suo codice"},
    {"Ricarico %", "Ricarico"}, {"UdM", "U.m."}, {"Data scadenza", "Scadenza"}, {"N. fattura", "Fattura"},
    {"Numero fattura", "Fattura"}, {"N° fattura", "Fattura"}, {"Nr. fattura", "Fattura"},
    {"Data fattura", "Data documento"}, {"Data fattura", "Data"}, {"Prezzo acquisto", "Prezzo di acquisto"},
    {"Costo", "Prezzo di acquisto"}, {"Cod. a barre", "Codice a barre"}, {"Barcode", "Codice a barre"},
    {"EAN", "Codice a barre"}, {"EAN13", "Codice a barre"}, {"Denominazione", "Ragione sociale"},
    {"Cliente", "Ragione sociale"}, {"Fornitore", "Ragione sociale"}, {"Via", "Indirizzo"},
    {"Nominativo", "Ragione sociale"}, {"Cognome e nome", "Ragione sociale"}, {"CF", "Codice fiscale"},
    {"Mail", "E-mail"}, {"Annotazioni", "Note"}, {"% IVA", "IVA"}, {"Codice EAN", "Codice a barre"},
    {"Descr.", "Descrizione"}, {"Un. mis.", "Unità di misura"}, {"Scad.", "Scadenza"},
    {"Importo rata", "Importo"}, {"Importo scadenza", "Importo"}, {"Data scad.", "Scadenza"},
    {"Sconto %", "Sconto"}};

// The result runs parallel to the names; one without a column stays empty, as does a repeated
// heading whose column is already taken.
std::vector<std::optional<std::size_t>> ColumnNames::find_all(std::span<const std::string> names) const
{
    std::vector<std::optional<std::size_t>> found(names.size());
    std::set<std::size_t> taken;
    // Each pass looks only at names that are still open, from left to right, and the first to ask
    // for a column keeps it.
    const auto look = [&](const auto& find) {
        for (std::size_t i = 0; i < names.size(); ++i)
            if (const auto place = found[i] ? std::nullopt : find(names[i]);
                place && taken.insert(*place).second)
                found[i] = place;
    };
    // Headings with a field's code go first, or a bare title further left could take the column
    // that they name exactly.
    look([this](const std::string& name) {
        return name.find(before_title) == name.npos ? std::nullopt : find(name);
    });
    look([this](const std::string& name) { return find(name); });
    // With "Codice" and "Descrizione" known here, a file's "Codice articolo" takes "Codice"; its
    // "Articolo" then finds that taken and gets "Descrizione" from a later pair. Alone in the
    // file, "Articolo" would get "Codice".
    for (const auto& [other, own] : otherwise)
        if (const auto known = by_title.find(plain_title(own)); known != by_title.end())
            look([&, place = known->second.front()](const std::string& name) {
                return plain_title(name) == plain_title(other) ? std::optional(place) : std::nullopt;
            });
    return found;
}

std::string ColumnNames::unknown(std::string_view name) const
{
    constexpr std::size_t told = 3;
    const std::string title = plain_title(name);
    // The heading must stand in the other title as a whole word: "IVA" is found in "ALIQUOTA IVA"
    // but not in "PRIVATO". An empty heading would be found everywhere, so it is ruled out first.
    const auto is_word = [&](std::string_view text) {
        const std::size_t at = title.empty() ? text.npos : text.find(title);
        const std::size_t end = at + title.size();
        return at != text.npos && (at == 0 || !kt2isalnum(text[at - 1]))
            && (end == text.size() || !kt2isalnum(text[end]));
    };
    std::string near;
    std::size_t count = 0;
    // The count goes on after the third hit, though only three are listed, since that is how the
    // end knows whether to add the dots. A column with the very same title is left out, as naming
    // it would tell the reader nothing.
    for (const Column& column : columns)
        if (const std::string other = plain_title(column.title);
            other != title && is_word(other) && ++count <= told)
            add_to_list(near, "«" + column.title + "»");
    return std::string(trim(name))
        + (count == 0 ? "" : " (forse " + near + (count > told ? ", …" : "") + ")");
}

}
