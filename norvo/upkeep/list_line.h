// A line of a list, and the record that it makes: what other programs write in its cells is read as our cards
// have it.
#pragma once

#include "database/records.h"
#include "norvo/upkeep/bill_text.h"
#include "norvo/upkeep/given_fields.h"
#include "norvo/upkeep/list_file.h"
#include "records/DBMG.h"

#include <functional>
#include <string>
#include <utility>
#include <vector>

namespace norvo {

struct RefusedCell {
    std::int32_t reason = 0;
    Code field = 0;
    std::string about = {};
};

struct UnknownName {
    std::string title;  // of the field that names it
    std::string name;
};

// What a line has.
struct ListCells {
    bool has(const Field& field) const { return is_among(given, field); }
    bool says(const Field& field) const { return has(field) && !is_among(empty, field); }
    void add(const Field& field);  // worked out, it stands in the record, though its own cell had nothing
    void leave_out(const Field& field);

    std::vector<Field> given;
    std::vector<Field> empty;  // of them
    RefusedCell wrong;
    std::vector<UnknownName> missing;  // price lists and discounts that are named so
    bool has_text = false;
    bool is_behind_titles = false;  // some of it
    std::vector<std::pair<Field, std::string>> vat_numbers;
    std::vector<std::pair<Field, std::string>> named_cards;
    std::vector<std::pair<Field, std::string>> shortened;  // by a spreadsheet
    std::vector<Field> postcodes;
    std::int32_t nation_of_code = 0;  // that the code of its country belongs to
    bool has_country_of_number = false;
    std::string iban = {};       // of its account
    std::string long_code = {};  // of a customer or supplier in another program
    std::string long_name = {};  // or description, that its card has no place for
    bool name_goes_on = false;   // in the field behind it
    std::string called = {};     // whoever its code means, as another column says
    char letter = 0;             // of his kind, as that column's title says, or a column of kinds
    std::string unit = {};       // of a price or a stock, as the list calls it
    std::string document = {};   // what an open item is, as another program says it
    bool gives_back = false;     // a credit note, by its number, where the list has no column for that
    char side = 0;               // of the account on which its amounts stand: 'D' or 'A'
    ListedState state = ListedState::unsaid;  // of a bill
};

class ListLine : public ListCells {
public:
    ListLine(const TextImport& wish, ListFile& list, CardImport& cards);

    // The next one of the list. Above 0: the column whose value can't be read.
    Result read();
    std::vector<std::byte> record;
    // What such a line was in a list that had left from here; empty: nobody knows.
    std::function<std::vector<std::byte>(std::span<const std::byte> line)> as_it_left
        = [](std::span<const std::byte>) { return std::vector<std::byte>(); };
    // What the card has in this field is what a list of another program has brought.
    std::function<bool(const Field& field, std::span<const std::byte> card)> was_listed
        = [](const Field&, std::span<const std::byte>) { return false; };

    void name_party();      // whose card isn't known yet
    void find_countries();  // that VAT numbers say; once more when the card is known, whose own goes before
    void take_countries_off();
    bool complete();  // with what follows from it for its card. False: it is refused
    void complete_stock();
    void take_vat_off_price(RecordView<DBMG::Stored> article);    // of a price list
    bool takes_prices_of_unit(RecordView<DBMG::Stored> article);  // false: it has no such unit
    bool is_below_list();
    bool is_count_of_cards();
    bool has_more_cells();
    bool was_exported() const;
    bool lacks_balance() const;    // others have it: an empty cell may be a zero that their program left out
    bool has_day_as_code() const;  // of which a spreadsheet has made it, as no card has it
    std::vector<UnknownName> missing_cards() const;  // all that it names

private:
    std::int32_t take_cell(std::int32_t number, const IEMColumn& column, std::string_view text);
    std::int32_t take_text(const Field& field, std::string_view text);
    void take_side(std::string_view text);
    std::int32_t take_from_side(std::int32_t number, const IEMColumn& column, std::string_view text);
    std::string own_code(const Field& field, std::string_view text) const;
    bool may_cut(const Field& field, std::string_view text);
    bool left_from_here() const;
    bool is_tick(const Field& field) const;
    bool is_in_key(const Field& field) const;
    bool names_document(const Field& field) const;
    bool names_one_of(Code table, const Field& field) const;
    void find_tax_code();
    std::int32_t take_country(const Field& field, std::string_view text);
    std::string country_of(Code number) const;
    bool is_italian() const;
    void complete_postcodes();
    void complete_payment_terms();
    bool is_end_of_name(std::span<const std::byte> card, const Field& name, const Field& more) const;
    void complete_name(std::span<const std::byte> card, const Field& name, const Field& more);
    std::string title_of(const Field& field) const;
    char letter_of(const Field& field, char otherwise) const;
    bool is_anothers_but_for_zeros(const std::string& listed, const std::string& found) const;
    std::int32_t find_card(const Field& field, char of_kind, std::string& text) const;
    bool find_by_name(const Field& field, std::string& code) const;
    void find_named_cards();
    void find_bank_of_bill(std::string& text);
    void find_reason();
    void turn_sides();
    void find_known_number();
    void find_shortened_numbers();
    void look_again(const std::function<void(Code field, std::string_view text)>& look);

    // listed_parties.cpp
    void complete_party();
    bool knows_or_asks_whose() const;
    char letter_of_kind() const;
    bool is_long_code_of_other_program(std::string_view code) const;
    bool is_of_other_program(const std::string& code) const;
    void complete_code();
    void complete_nation();
    void join_names();
    void complete_names();
    void complete_account();

    // listed_sites.cpp
    void move(const Field& from, const Field& to);
    void take_as_site_or_contact();
    bool complete_site_or_contact();

    // listed_articles.cpp; `known` is the stored one, or blank
    bool complete_article();
    bool counts_in_second_unit(const Found<DBMG::Stored>& known) const;
    const Field& of_supplier(const Field& field, std::size_t place = 0) const;
    void take_price_from_catalogue(RecordView<DBMG::Supplier::Stored> known);
    bool names_other_supplier(const Found<DBMG::Stored>& known) const;
    bool finds_place_of_supplier(const Found<DBMG::Stored>& known);
    bool takes_prices_of_currency(std::string_view supplier);  // false: it has no rate
    void find_content_of_second_unit(const Found<DBMG::Stored>& known);
    void warn_of_prices_of_boxes(const Found<DBMG::Stored>& known);
    void find_price_without_vat(const Found<DBMG::Stored>& known);
    void find_price_by_markup(const Found<DBMG::Stored>& known);

    const TextImport& wish;
    ListFile& list;
    CardImport& cards;
    const std::vector<std::byte> blank;
};

}
