// A list with one card a line: which columns it has, and how its numbers are written. That is learnt from all
// of it before a card is taken.
#pragma once

#include "norvo/upkeep/archive_import.h"
#include "norvo/upkeep/foreign_codes.h"
#include "norvo/upkeep/listed_sites.h"
#include "norvo/upkeep/suppliers_list.h"

#include <functional>
#include <limits>
#include <map>
#include <optional>
#include <set>
#include <string>
#include <vector>

namespace norvo {

std::string two_digits_of_year(std::string_view text);  // as open items have it; another text stays

class ListFile {
public:
    ListFile(const TextImport& wish, const FileSpec& path);
    ListFile(const ListFile&) = delete;
    ListFile& operator=(const ListFile&) = delete;

    // A line of names is no card. It says which columns there are, in which order, and what parts them. A
    // person may be asked whether to go on without: database::code::cancelled.
    Result read_names();
    // Then how its numbers are written. False: he doesn't go on.
    bool learn();
    // While all of it is read before the import: how far that is. False ends it there.
    std::function<bool(std::int64_t position)> goes_on;

    RecordText file;
    IEMType type;
    TextFields fields;
    std::vector<std::string> unknown;  // columns that the file has beside them
    std::string heading;               // for the logs
    // One of their lines, of which a spreadsheet changes only what a person does.
    std::string for_spreadsheets(std::string_view line) const;
    char letter = 0;  // of the codes of customers or suppliers, if its titles or its name say one kind
    char holders_letter = 0;  // of who has the goods: where a number is also a supplier's, "Cliente" tells
    static char letter_in(std::string_view title);
    static char kind_in(std::string_view cell);  // 'C' or 'F', or 0
    PartyLines lines_are = PartyLines::cards;
    int kinds = 0;  // the column that says it of each card, though no card has it: from 1, 0: none
    bool has_codes_of_names = false;  // as ALB01: then FER01 is no supplier
    bool names_documents = false;     // where open items have their reason: its title is "Tipo", or begins so
    ListedDocument document_in(std::string_view text) const;  // as that column has it
    char party_in(std::string_view type) const;               // 'C' or 'F' where it says whose the item is
    char party_by_reason(std::string_view type) const;        // or where a reason of ours opens it
    bool is_of_supplier = false;                              // articles, with his prices
    ListingSupplier supplier;
    CalledArticles articles;
    // Price lists and counts may call articles as their makers do.
    bool has_suppliers_codes = false;
    static bool names_article(Code field);  // in these
    bool has_prices_with_vat = false;       // and have those that private people pay
    bool has_sides = false;  // open items: what "Dare" and "Avere" make together is their balance
    bool has_titles = false;
    bool lacks_code = false;   // the logs have its column: whose card a line means a person writes there
    bool has_ids = false;      // before some titles, as this program writes them
    bool is_exported = false;  // by this program, with nearly all that a card has
    bool has_all_figures = true;
    bool has_figures_of_company = false;  // balances or stock, other than 0

    // 1.600 may be more than a thousand, or little more than one, and no other number tells.
    bool has_unclear_numbers() const;
    std::vector<std::byte> blank_record() const;
    // All lines as they read, before anything is taken.
    void each_record(const std::function<void(std::span<const std::byte>)>& visit) const;

    // Prices of lists are none, nor is what lies on the shelves.
    bool has_cards() const;
    bool has_stock() const;
    bool deletes_cards() const;
    bool is_known_again() const;              // by its codes: what has come in doesn't come twice
    const Field* field_of(int column) const;  // from 1; null: its title is no field's
    const Field* field_at(std::size_t offset) const;
    bool has_figures_in(const Field& field) const;  // on one of its lines
    // Of which the line at hand has a part. Null: it has all of its own.
    struct Document {
        int first = 0;  // of its lines
        int lines = 0;
    };
    const Document* document_in_parts() const
    {
        const auto document = parts.find(file.number());
        return document == parts.end() ? nullptr : &document->second;
    }

private:
    struct ItemLine {
        std::string party, called, type, document, date, year;
    };
    using ItemLines = std::map<int, ItemLine>;

    bool agrees_without_names(std::string_view line) const;
    bool goes_on_from(const RecordText& all) const;
    void leave_own_number(std::string_view titles, char separator);
    bool has_running_balance() const;
    void find_sides(std::string& titles, char separator);
    bool learn_whose_prices(std::string& titles, char separator);
    void learn_from_titles(std::string_view titles, char separator);
    void find_kinds();
    void find_unknown();
    bool says_other_states() const;
    bool learn_what_lines_are();
    const Field* stored_in(const IEMColumn& column) const;  // null: none
    void find_fields();
    void learn_columns();
    template <class Visit>
    void each_cell(bool (*concerns)(const IndexColumn&), const Visit& visit,
        int lines = std::numeric_limits<int>::max()) const;
    template <class Visit> void each_number(const Visit& visit) const;
    void learn_numbers();
    void learn_whose_codes();
    bool learn_documents();
    void say_letter_in_heading();
    bool has_numbers_of_both(const ItemLines& lines) const;
    std::string letter_c_alone() const;
    char party_of(const ItemLine& line) const;
    void learn_letters(const ItemLines& lines);
    bool is_day(std::string_view text) const;
    void find_documents_in_parts(const ItemLines& lines);
    bool goes_on_rounding();

    const TextImport& wish;
    const FileSpec& path;
    ListedDocument letter_c = ListedDocument::unsaid;
    bool letters_say_whose = false;
    bool names_sales_apart = false;    // as FV: then FA is a supplier's, else any invoice
    std::vector<const Field*> stored;  // by the columns
    std::map<int, Document> parts;     // by the lines of documents that have several
    std::set<Code> with_figures;       // columns
};

}
