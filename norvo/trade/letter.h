// What a printed document, quote or order says beside its rows. `letter_of` takes all that their heads have
// in common; each adds what is its own.
#pragma once

#include "norvo/trade/lots.h"
#include "norvo/trade/trade_totals.h"

#include <functional>

namespace norvo {

struct Fact {
    std::string caption;
    std::string text;
};

struct NamedAmount {
    std::string name;
    rules::LireEuro amount;
};

struct Letter {
    std::string heading;  // "Fattura 12"
    rules::Totals totals;
    bool shows_prices = true;
    bool is_signed = false;  // by who carries the goods, and who gets them

    std::array<Fact, 4> terms;  // on every page
    // On the last page: over the totals, and the amounts under them
    std::vector<Fact> facts;
    std::vector<std::string> carriers;  // who they are, where their cards tell more than a name
    std::vector<std::string> notes;
    std::vector<NamedAmount> payments;

    std::function<bool(std::size_t row)> prints_row;  // none: all that aren't blank
    std::function<bool(std::size_t row)> is_bold;
    std::function<rules::RowValues(std::size_t row)> values_of_row;  // where one stands for several
    std::map<std::string, std::string>
        places;                        // where the goods of each note went, by the line that names it
    std::map<std::size_t, Lots> lots;  // by the rows' places
    bool attaches_lots = false;        // on pages of their own instead of under their rows

    // The archives of head and rows, for a firm's own layout.
    Code head_archive = 0;
    Code row_archive = 0;

    // Blank ones are left out.
    void add_fact(Code caption, std::string text);
    void add_note(std::string text);
    void add_payment(Code name, const rules::LireEuro& amount);
};

// Refuses a ninth VAT code.
Result letter_of(Trade& trade, std::string heading, Letter& letter);

// Its card stays, marked as deleted, while old invoices name it.
bool is_closed_account(std::string_view our_bank);
// Where the company's card names none, its oldest account: an invoice without one doesn't say where to pay.
std::string proposed_bank();
// Ours that a party pays to. One who was on file before our first account has none on his card.
std::string bank_for(RecordView<DBCF::Stored> party);
// In groups of four. None unless all its parts are whole: money would go astray.
std::string iban_of(std::string_view our_bank);
// "Mittente", "Destinatario" or the carrier's name.
std::string chi_trasporta(TradeHead head);
// Where the goods go: to the destination, when the head names one. A name alone is somebody at the party's.
OfHead::Address consignee_of(TradeHead head);
std::string place_in_words(const std::string& postcode, const std::string& town, const std::string& province);
// That closes an address of the head. None in Italy, nor for a place that isn't the party's own: nobody
// knows.
std::string country_of(TradeHead head, const OfHead::Address& place);
bool is_read_abroad(TradeHead head);
std::string figure_in_words(const rules::Dec& figure);  // 2,5 and 10.000
std::string price_in_words(const rules::Dec& price);    // 2,50 and 10.000
std::string discount_in_words(std::string discount);    // 10+5, with whatever blanks and signs it was typed

}
