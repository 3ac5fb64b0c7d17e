/*
 * Prints a document of sale or purchase as a letter: head, rows, lots, notes, VAT, due dates and
 * sums, as many times as its type asks for. A TradePrint owns the report, and each add() makes one
 * Copy after the other on it. A Copy builds its bottom part before the rows, for these must know
 * what has to fit under the last of them. Bands are found by name and keep what was set, so
 * whatever a former row or document filled must be filled again or emptied. Nothing is complete
 * until finish() has closed the last page.
 */
#include "norvo/trade/trade_print.h"

#include "common/letters.h"
#include "database/records.h"
#include "kt4/base/locale.h"
#include "kt4/base/text.h"
#include "layouts/FATI.h"
#include "norvo/prints/address_lines.h"
#include "norvo/prints/print_window.h"
#include "norvo/prints/selection.h"
#include "norvo/session/company_records.h"
#include "norvo/session/program_options.h"
#include "norvo/trade/advances.h"
#include "norvo/trade/trade_head.h"
#include "records/DBAC.h"
#include "records/DBAG.h"
#include "records/DBBA.h"
#include "records/DBBZ.h"
#include "records/DBLO.h"
#include "records/TBAI.h"
#include "records/TBUT.h"
#include "records/TBVA.h"
#include "records/TBVE.h"
#include "rules/evasion.h"
#include "rules/stock.h"

#include <ranges>

namespace norvo {

namespace {

namespace page = layouts::FATI;
using Pages = Report<page::Stored>;
using LetterBand = Band<page::Stored>;
using rules::LireEuro;

// Asked by whatever closes a document: the bottom part, the next new page and finish(). They must
// agree, or the last page of one document would end differently from another's.
PageEnd last_page_end()
{
    return is_on(program_option::cancels_rest_of_document) ? PageEnd::rest_cancelled
                                                           : PageEnd::footer_in_place;
}

// Without a value there is no caption either, so a line never shows "Tel." with nothing behind it.
std::string worded(Code text, const std::string& value)
{
    return value.empty() ? "" : MGetString(text, {value});
}

// A price keeps the decimals that it was given, though the company shows fewer by now.
class PriceDecimals {
public:
    // Finds the fewest decimals that show every row's price in full, starting from the usual ones.
    // With 2 as usual, 0.1250 differs from its value at 2 decimals but not at 3, so 3 are shown;
    // 1.500 leaves them at 2. The count only grows, so one fine price widens the others too.
    explicit PriceDecimals(const Trade& trade)
    {
        int decimals = usual;
        for (std::size_t i = 0; i < trade.row_count(); ++i) {
            const rules::Dec price = trade.row(i)[&OfRow::price].euro;
            while (decimals < price.decimals() && price.at(decimals) != price)
                ++decimals;
        }
        show(decimals);
    }
    // The number of decimals is a setting outside this object, so it must be put back. That is
    // also why the class can't be copied: the first copy to go would reset it while the other
    // still prints.
    ~PriceDecimals() { show(usual); }
    PriceDecimals(const PriceDecimals&) = delete;
    PriceDecimals& operator=(const PriceDecimals&) = delete;

private:
    static void show(int decimals) { ignore(Kt2LocalSet(id("pcl4"), decimals), "this key exists"); }

    const int usual = rules::settings().euro_price_decimals;
};

// ---- The head of every page

// Abroad the VAT number has its country's letters, and the tax code none.
std::string numbers_of_firm(TradeHead head)
{
    using namespace TBUT;
    const auto firm = company_record();
    const std::string vat_number = firm[UTpi], tax_code = firm[UTcf];
    // Eleven characters are the number without a country in front; one typed with its letters is
    // longer and stays as it is.
    const bool lacks_letters = vat_number.size() == 11 && is_read_abroad(head);
    // One caption serves both numbers only while they would be printed alike. Once "IT" goes
    // before the VAT number they differ, so each gets its own.
    return vat_number == tax_code && !lacks_letters
        ? worded(text_id::LTpc, vat_number)
        : joined_words({worded(text_id::LTpi, (lacks_letters ? "IT" : "") + vat_number),
            worded(text_id::LTcf, tax_code)});
}

// Used for the header and for the footer alike, so both bands need all the fields that are set
// here. In the register line the number decides: an office without one isn't printed.
void fill_firm(LetterBand band, TradeHead head)
{
    using namespace TBUT;
    const auto firm = company_record();
    const std::string town = joined_words({firm[UTcp], firm[UTlo], firm[UTpr]}, " ");
    band.set(page::firm_address, joined_words({firm[UTin], town}))
        .set(page::firm_numbers, numbers_of_firm(head))
        .set(page::firm_contacts, joined_words({worded(text_id::LTte, firm[UTte]), firm[UTem]}))
        .set(page::firm_register,
            joined_words(
                {firm.blank(UTre) ? "" : worded(text_id::LTre, joined_words({firm[UTra], firm[UTre]}, " ")),
                    firm.blank(UTcs) ? "" : worded(text_id::LTcs, figure_in_words(firm[UTcs])),
                    firm[UTsu] ? MGetString(text_id::LTsu) : "", firm[UTsl] ? MGetString(text_id::LTsl) : "",
                    firm[UTwb]}));
}

// The result is compared as well as printed, so two addresses are the same when these lines are.
AddressLines lines_of(TradeHead head, const OfHead::Address& of)
{
    return without_gaps({head[of.name], head[of.more_name], head[of.address],
        joined_words({head[of.postcode], head[of.town], head[of.province]}, " ")});
}

void fill_addresses(LetterBand band, TradeHead head)
{
    const AddressLines addressee = lines_of(head, head.roles.address);
    AddressLines destination = lines_of(head, head.roles.destination_address);
    // Goods that go to the addressee need no second address. Clearing the lines here also empties
    // the label and the fields below, which may still hold the destination of a former document.
    if (destination == addressee)
        destination.clear();
    band.set(page::destination_label, destination.empty() ? "" : MGetString(text_id::LTde));
    // The country is added only to an address that has lines; otherwise a missing destination
    // would be printed as the name of a country alone.
    const auto fill = [&](const auto& fields, const AddressLines& lines, const OfHead::Address& of) {
        fill_lines(band, fields, lines.empty() ? lines : with_country(lines, country_of(head, of)));
    };
    fill(page::addressee, addressee, head.roles.address);
    fill(page::destination, destination, head.roles.destination_address);
}

// The places are fixed: party, tax number, payment and bank, in the order of the two arrays. The
// letter has to give its terms in that order, and passes an empty text for one that it hasn't.
void fill_terms(LetterBand band, const std::array<Fact, 4>& terms)
{
    constexpr std::array labels {page::party_label, page::tax_label, page::payment_label, page::bank_label};
    constexpr std::array texts {page::party, page::tax_number, page::payment, page::bank};
    for (std::size_t i = 0; i < terms.size(); ++i)
        band.set(labels[i], terms[i].text.empty() ? "" : terms[i].caption).set(texts[i], terms[i].text);
}

void fill_facts(LetterBand& band, std::span<const Fact> facts)
{
    // Goes through all the places of the line, not through the facts. Those left over get an empty
    // fact, or the preceding line's would show again.
    for (std::size_t i = 0; i < std::size(page::fact); ++i) {
        const Fact fact = i < facts.size() ? facts[i] : Fact();
        band.set(page::caption[i], fact.caption).set(page::fact[i], fact.text);
    }
}

// ---- What only a firm's own layout shows

void fill_margin(LetterBand band, TradeHead head, const LireEuro& cost, const LireEuro& revenue)
{
    band.set(page::cost, cost).set(page::margin, margin_of(head, cost, revenue));
}

void fill_our_bank(LetterBand band, const std::string& code)
{
    using namespace DBBA;
    // Two steps: our account's code leads to the account, and that to its branch, whose address is
    // printed. The IBAN below is the account's and so starts from the code again.
    const auto branch = find_record(by_code(find_record(DBBZ::by_code(code))[DBBZ::BZBA]));
    fill_lines(band, page::our_branch,
        {branch[BADE], branch[BAin], joined_words({branch[BAcp], branch[BAlo], branch[BApr]}, " ")});
    band.set(page::our_iban, iban_of(code));
}

void fill_second_carrier(LetterBand band, const std::string& code)
{
    using namespace TBVE;
    const auto carrier = find_record(by_code(code));
    fill_lines(band, page::second_carrier,
        {carrier[VEDE], carrier[VEin], joined_words({carrier[VEcp], carrier[VElo], carrier[VEpr]}, " "),
            joined_words({carrier[VEpi], carrier[VEal]})});
}

// The card of the destination decides as soon as there is one, even if its share is zero; the
// party's share is used only where the head's destination has no card.
rules::Dec resellers_share(Trade& trade)
{
    const auto destination = find_record(DBCF::by_code(trade.head[&OfHead::destination]));
    return destination ? destination[DBCF::resellers_share] : trade.party()[DBCF::resellers_share];
}

// A reseller orders for the customers of his agreements.
std::string customer_of_agreement(const std::string& code)
{
    const auto agreement = find_record(DBAC::by_code(code));
    return find_record(DBCF::by_code(agreement[DBAC::ACcl]))[DBCF::CFDE];
}

// Runs for the header and the footer of each copy, since a firm's layout may have these fields in
// either. The margin is taken on the whole document, with the cost and the taxable amount of the
// letter's summary.
void fill_from_head(LetterBand band, Trade& trade, const Letter& letter)
{
    const TradeHead head = trade.head;
    if (is_on(program_option::reseller))
        band.set(page::resellers_share, resellers_share(trade));
    fill_our_bank(band, head[&OfHead::our_bank]);
    fill_second_carrier(band, head[&OfHead::second_carrier]);
    band.set(page::expenses, expenses_of(head).total()).set(page::carried_by, chi_trasporta(head));
    fill_margin(band, head, letter.totals.summary.cost, letter.totals.summary.taxable());
}

// Hands the layout the head and the records that its codes lead to, so that it can show fields
// that aren't set one by one. The party's card comes with its postal address already in place.
void show_cards_of_head(Pages& pages, Trade& trade, const Letter& letter)
{
    const TradeHead head = trade.head;
    pages.show_card(letter.head_archive, head.bytes);
    pages.show_card(with_postal_address(trade.party(), head));
    pages.show_card(TBVA::by_code(head[&OfHead::currency]));
    pages.show_card(DBBA::by_code(head[&OfHead::bank]));
    pages.show_card(DBBZ::by_code(head[&OfHead::our_bank]));
    pages.show_card(TBVE::by_code(head[&OfHead::carrier]));
    pages.show_card(DBAG::by_code(head[&OfHead::agent]));
}

// ---- One copy

class Copy {
public:
    // Trade and letter are only referred to, and must outlive the copy. Making one already widens
    // the decimals of prices, through shown_decimals, and its end restores them.
    Copy(Pages& pages, Trade& trade, const Letter& letter, std::string copy_words)
        : pages(pages)
        , trade(trade)
        , letter(letter)
        , copy_words(std::move(copy_words))
    {
    }

    // begin() has to come first, as it sets `prices`, on which the choice of bands depends. The
    // lots' attachment comes last, for it calls begin() again and turns prices off for good.
    void print()
    {
        begin(letter.heading, letter.shows_prices);
        const BandStack across = facts_and_notes();
        const std::array both {vat_and_due_dates(), sums()};
        // Without prices the columns of VAT and sums are an empty span, so neither space is
        // reserved for them nor anything printed. The span points into `both`, which must stay
        // alive until the bottom is printed.
        const std::span columns = std::span(both).first(prices ? both.size() : 0);
        print_rows(across, columns);
        pages.print_at_bottom(across, columns, last_page_end());
        end();
        if (letter.attaches_lots && !letter.lots.empty())
            print_lotti_allegatoDF();
    }

private:
    void begin(const std::string& heading, bool with_prices, Code layout = 0)
    {
        // This closes the page of whatever was printed before, so its footer must be finished by
        // then; end() sees to that. Every copy and every attachment counts its pages from 1.
        pages.new_page(last_page_end());
        pages.use_layout(layout);
        pages.set_page_number(1);
        prices = with_prices;
        // Chosen after `prices` is set: the header with columns for amounts, or the one without.
        LetterBand header = pages.band(prices ? page::HDDF : page::HDDT);
        pages.use_header(header);
        show_cards_of_head(pages, trade, letter);
        // The footer is filled along with the header at the start, because a page may end anywhere
        // among the rows.
        for (const LetterBand& band : {header, pages.band(page::FODF)})
            fill_from_head(band, trade, letter);
        header.set(page::heading, heading)
            .set(page::day, trade.head[&OfHead::date])
            .set(page::copy_words, copy_words);
        fill_firm(header, trade.head);
        fill_addresses(header, trade.head);
        fill_terms(header, letter.terms);
        // From here on each page that fills up says that the letter continues. The last one must
        // not, and end() empties the words before that page is closed.
        fill_firm(pages.band(page::FODF).set(page::continues, MGetString(text_id::LTsg)), trade.head);
    }

    // Called when the bottom part is printed and before the next begin() or finish(), which close
    // the page that is still open.
    void end() { pages.band(page::FODF).set(page::continues, ""); }

    // Empty for a surcharge of zero. print_row() and bands_of() both ask here, so a line is
    // counted exactly where one is printed.
    static std::string surcharge_in_words(TradeRow row)
    {
        const rules::Dec surcharge = row[&OfRow::surcharge];
        return surcharge.sign() == 0 ? "" : MGetString(text_id::LTma, {figure_in_words(surcharge)});
    }

    // The line between a kit and its components has its words in its code; one about a lot tells it as its
    // delivery note did.
    std::string description_of(std::size_t i) const
    {
        const TradeRow row = trade.row(i);
        const std::string text = row[&OfRow::description];
        if (rules::is_description(row[&OfRow::article]) && text.starts_with(lot_row_begins)) {
            // The row holds the lot's code but not its article, and a code alone doesn't find the
            // lot. The article is that of the nearest row above that has one.
            while (i > 0 && !is_article(trade.row(i)))
                --i;
            const std::string code = text.substr(lot_row_begins.size());
            const auto lot = find_record(DBLO::by_article(trade.row(i)[&OfRow::article], code));
            // A lot that isn't on file keeps the text of the row, so nothing that was written gets
            // lost.
            return lot ? lot_in_words({.code = code, .expires = lot[DBLO::expires]}) : text;
        }
        const std::string code = row[&OfRow::article];
        // A description made of "#" over its whole length is no text to be read. The article
        // "#Composto" with whatever follows is then printed without its first character.
        const bool is_filler = text == std::string(row.roles.description.length, '#');
        return is_filler && code.starts_with("#Composto") ? code.substr(1) : text;
    }

    void fill_from_row(LetterBand band, TradeRow row, const rules::RowValues& values)
    {
        // Stands in for an article that isn't on file. Showing this empty card replaces that of
        // the row before, whose fields would otherwise be printed here.
        static const Article none;
        const Article* const known = trade.article_of(row);
        const Article& article = known ? *known : none;
        pages.show_card(letter.row_archive, row.bytes);
        pages.show_card(article);
        if (is_on(program_option::reseller))
            band.set(page::agreement_customer, customer_of_agreement(row[&OfRow::agreement]));
        // Only purchases name a party to the lookup of the supplier's code; a sale passes an empty
        // one, since its party is the customer. Commissions are percentages of the net amount: 5
        // on 200.00 is 10.00. The unit's discount is what the price loses: 10.00 against a net
        // 8.50 gives 1.50.
        band.set(page::suppliers_code,
                rules::suppliers_code(
                    article, trade.fields.buys ? trade.head[&OfHead::party] : std::string()))
            .set(page::gross, values.gross)
            .set(page::discount_amount, values.discount)
            .set(page::net_price, values.net_unit)
            .set(page::fixed_commission, rules::percent(row[&OfRow::fixed_commission], values.net))
            .set(page::variable_commission, rules::percent(row[&OfRow::variable_commission], values.net))
            .set(page::unit_discount, sum(row[&OfRow::price], -values.net_unit));
        // The cost is that of a piece, so a row in boxes is turned into pieces before it is
        // multiplied.
        fill_margin(band, trade.head, amount_of(pieces_of(row), row[&OfRow::cost]), values.net);
    }

    // Who gets the letter doesn't know that =3 takes 3 € off each piece, and that a net price has a 0 beside
    // it.
    std::string discount_of(TradeRow row) const
    {
        // "10+5" is passed on as it is, "0" gives nothing, and "=3" becomes the amount with the
        // symbol of the document's currency.
        const std::string discount = discount_in_words(row[&OfRow::discount]);
        if (discount == "0")
            return {};
        return discount.starts_with('=')
            ? price_in_words(rules::Dec::typed(discount.substr(1))) + ' ' + currency_symbol()
            : discount;
    }

    // The one place that chooses a row's band. What is kept together is measured by the same
    // answer, so a new kind of row has to be added here and not in print_row() alone.
    Pages::Name band_for(TradeRow row) const
    {
        // A quantity is enough: a row without an article that counts something needs the columns
        // too.
        if (is_article(row) || row[&OfRow::quantity].sign() != 0)
            return prices ? page::RODF : page::RODT;
        if (!prices)
            return page::RTDT;
        // Only a letter with prices has a band of its own for the reference to another document;
        // without prices that row was already taken for a plain text above.
        return row[&OfRow::description].starts_with(MGetString(text_id::HRAG)) ? page::RREF : page::RTXT;
    }

    void print_row(std::size_t index)
    {
        const TradeRow row = trade.row(index);
        // Where no prices are shown, a broken box is told in pieces and in the article's unit.
        // With prices the row keeps its own quantity and unit, because the price beside them is
        // for that unit. Null means that the row's own are used.
        const Article* const counted = !prices && is_broken_box(row) ? trade.article_of(row) : nullptr;
        const rules::Dec quantity = counted ? pieces_of(row) : row[&OfRow::quantity].typed();
        const bool is_bold = letter.is_bold && letter.is_bold(index);
        const Pages::Name name = band_for(row);
        LetterBand band = pages.band(name);
        if (name.id == page::RREF.id) {
            // The place is looked up by the whole text of the row, so the letter's keys must be
            // equal to it. One that isn't found empties the field, which still holds that of the
            // last reference.
            const auto place = letter.places.find(row[&OfRow::description]);
            band.set(page::place, place == letter.places.end() ? "" : place->second);
        }
        // A letter may bring its own way of reckoning a row; without one the amounts come from the
        // row and the head.
        const rules::RowValues values
            = letter.values_of_row ? letter.values_of_row(index) : getLorScoNet(trade.head, row);
        fill_from_row(band, row, values);
        band.set(page::article, is_article(row) ? row[&OfRow::article] : "")
            .set(page::description, description_of(index))
            .set(page::unit, counted ? (*counted)[DBMG::unit] : row[&OfRow::unit])
            .set(page::quantity, quantity.sign() == 0 ? "" : figure_in_words(quantity))
            .set(page::price, row[&OfRow::price])
            .set(page::discount, discount_of(row))
            .set(page::amount, values.net)
            .set(page::vat_code, names_vat() ? row[&OfRow::vat_code] : "");
        // Set for plain rows as well, for the band is used again and would stay bold after the
        // first bold one.
        pages.set_bold(band, is_bold);
        pages.print(band);
        // The surcharge borrows the band of the lots. Its quantity is emptied, as a lot printed
        // earlier may have left one there.
        if (const std::string surcharge = surcharge_in_words(row); prices && !surcharge.empty())
            pages.print(pages.band(page::RLOT).set(page::lot, surcharge).set(page::quantity, ""));
    }

    // They are counted in pieces, also under a row in boxes.
    void print_lotti_rows(std::size_t i)
    {
        // The row must have an entry in the letter's lots, for at() throws without one; the
        // callers make sure of it.
        LetterBand band = pages.band(prices ? page::RLOT : page::RLDT);
        const Article* const article = trade.article_of(trade.row(i));
        const std::string first = article ? (*article)[DBMG::unit] : std::string();
        // The unit is named only where it isn't the row's: under a row in boxes a lot reads "12
        // pcs", under one in pieces just "12".
        const std::string unit = trade.row(i)[&OfRow::unit] == first ? "" : first;
        for (const LotEntry& lot : letter.lots.at(i)) {
            pages.show_card(DBLO::by_number(lot.number));
            band.set(page::lot, lot_in_words(lot));
            // An entry without a code prints no line, though its card is shown. bands_of() counts
            // it nevertheless, so the space reserved may be a line too much but not too little.
            if (!lot.code.empty())
                pages.print(
                    band.set(page::quantity, joined_words({figure_in_words(lot.quantity), unit}, " ")));
        }
    }

    // Answers indexes into the trade, not copies of rows, since lots, values and bold print are
    // all looked up by that index. Without a prints_row of the letter, all but the blank ones are
    // printed.
    std::vector<std::size_t> printed_rows() const
    {
        std::vector<std::size_t> rows;
        for (std::size_t i = 0; i < trade.row_count(); ++i)
            if (!is_blank(trade.row(i)) && (!letter.prints_row || letter.prints_row(i)))
                rows.push_back(i);
        return rows;
    }

    // With their surcharges and lots.
    std::vector<Code> bands_of(std::span<const std::size_t> rows) const
    {
        // What these rows will take on the page, for keep_with_bottom(). Surcharges and lots are
        // counted first and added at the end, so the list isn't in the order of printing.
        std::vector<Code> bands;
        std::size_t small_ones = 0;
        for (const std::size_t i : rows) {
            bands.push_back(band_for(trade.row(i)).id);
            small_ones += prices && !surcharge_in_words(trade.row(i)).empty();
            // Lots that go on a sheet of their own take no space here.
            small_ones += !letter.attaches_lots && letter.lots.contains(i) ? letter.lots.at(i).size() : 0;
        }
        bands.insert(bands.end(), small_ones, (prices ? page::RLOT : page::RLDT).id);
        return bands;
    }

    // A reference to another document isn't a text in this sense: it begins a group, and must be
    // able to ask for a new page.
    bool is_text(std::size_t row) const
    {
        const Code band = band_for(trade.row(row)).id;
        return band == page::RTXT.id || band == page::RTDT.id;
    }

    // A delivery note's number goes with its first article, and an article with the first texts under it:
    // its day of delivery says nothing on the next page.
    std::vector<Code> first_bands_of(std::span<const std::size_t> rows) const
    {
        // Needs at least one row, for the first is taken before anything is checked. A reference,
        // its article and three texts give four bands: reference, article and two texts. The third
        // text may go to the next page, or a long description would drag its article along.
        constexpr std::size_t most_texts = 2;
        std::vector<Code> bands;
        auto row = rows.begin();
        do
            bands.push_back(band_for(trade.row(*row++)).id);
        while (row != rows.end() && bands.back() == page::RREF.id);
        for (std::size_t texts = 0; texts < most_texts && row != rows.end() && is_text(*row); ++texts, ++row)
            bands.push_back(band_for(trade.row(*row)).id);
        return bands;
    }

    // Lots come after the descriptions that follow their row.
    void print_rows(const BandStack& across, std::span<const BandStack> columns)
    {
        const std::vector<std::size_t> rows = printed_rows();
        // Starts at the last row but one, so with 5 rows at index 3, and with one row or none at
        // 0; then goes up to an article. The bottom part thus never stands on a page without rows,
        // if there are any.
        std::size_t last = rows.size() - std::min<std::size_t>(rows.size(), 2);
        while (last > 0 && !is_article(trade.row(rows[last])))
            --last;  // descriptions and lots stay with their article
        // The row whose lots are still to be printed. They wait for the next article or for the
        // end of the rows.
        std::optional<std::size_t> pending;
        for (std::size_t at = 0; at < rows.size() && !pages.stopped(); ++at) {
            const std::size_t i = rows[at];
            // Must come before any space is asked for below, as these lines still belong to the
            // preceding article. The exchange empties `pending`, so they are printed once.
            if (pending && is_article(trade.row(i)))
                print_lotti_rows(*std::exchange(pending, {}));
            // No lots can be waiting here: this row is an article, which has just released them,
            // or the first of all. The rows from here on are measured together with the bottom
            // part, before any of them is printed.
            if (at == last)
                pages.keep_with_bottom(bands_of(std::span(rows).subspan(last)), across, columns);
            // A text doesn't ask by itself: the first ones were counted with their article, and
            // further ones may be parted from it.
            if (!is_text(i))
                pages.keep_together(first_bands_of(std::span(rows).subspan(at)));
            print_row(i);
            if (!letter.attaches_lots && letter.lots.contains(i))
                pending = i;
        }
        // The last article has no other after it to release its lots.
        if (pending)
            print_lotti_rows(*pending);
    }

    void print_lotti_allegatoDF()
    {
        // Prices are off, so the rows use the bands of a delivery note and broken boxes are told
        // in pieces, like the lots beneath. These follow each row at once, as no descriptions come
        // between.
        begin(MGetString(text_id::LTal, {letter.heading}), false, id("DFLT"));
        for (const std::size_t row : std::views::keys(letter.lots)) {
            print_row(row);
            print_lotti_rows(row);
        }
        end();
    }

    BandStack facts_and_notes()
    {
        // Has to equal the number of places that fill_facts() fills: with fewer here facts would
        // be printed twice, with more some would be left out. Seven facts make lines of 3, 3 and
        // 1.
        constexpr std::size_t in_a_line = 3;
        std::vector<Fact> facts = letter.facts;
        for (const auto& [category, quantity] : quantities_by_category(trade))
            facts.push_back({MGetString(text_id::LTca, {category}), figure_in_words(quantity)});
        BandStack stack;
        stack.add(pages.band(page::SPAC));
        LetterBand line = pages.band(page::FACT);
        for (std::size_t i = 0; i < facts.size(); i += in_a_line) {
            fill_facts(line, std::span(facts).subspan(i));
            stack.add(line);
        }
        std::vector<std::string> notes = letter.carriers;
        notes.insert(notes.end(), letter.notes.begin(), letter.notes.end());
        // The gap parts facts from notes, and isn't needed where one of them is missing.
        if (!facts.empty() && !notes.empty())
            stack.add(pages.band(page::SPAC));
        for (const std::string& note : notes)
            stack.add(pages.band(page::NOTE).set(page::words, note));
        if (letter.is_signed)
            stack.add(pages.band(page::SIGN));
        return stack;
    }

    // A supplier who charges none has no use for our codes.
    bool names_vat() const { return !trade.fields.buys || letter.totals.vat != LireEuro(); }

    // What was sold before a code got another rate is taxed at the former one, whatever its name is by now.
    static std::string name_of_vat(const rules::VatCode& charged)
    {
        const auto code = find_record(TBAI::by_code(charged.code));
        // A code charged at 20 whose table now says 22 is printed as VAT at 20%. A rate of zero
        // isn't compared, so such a code keeps its name, which tells why nothing is charged.
        if (charged.rate.sign() != 0 && charged.rate != code[TBAI::rate])
            return MGetString(text_id::LTiv) + ' ' + figure_in_words(charged.rate) + '%';
        return code.blank(TBAI::AIDE) ? charged.code : code[TBAI::AIDE];
    }

    BandStack vat_and_due_dates()
    {
        BandStack stack;
        // An empty summary stands for a supplier's document without VAT; then neither the heading
        // nor a line is printed.
        const rules::VatSummary summary
            = names_vat() ? less_advances(trade.head, letter.totals.summary) : rules::VatSummary();
        if (!summary.lines.empty())
            stack.add(pages.band(page::HVAT));
        for (const rules::VatLine& line : summary.lines)
            stack.add(pages.band(page::RVAT)
                          .set(page::vat_name, name_of_vat(line.vat_code))
                          .set(page::taxable, line.taxable)
                          .set(page::vat, line.vat));
        // Instalments of a document on which nothing is owed any more would ask for money already
        // paid.
        if (letter.totals.due.empty() || letter.totals.owed == LireEuro())
            return stack;
        stack.add(pages.band(page::HDUE));
        for (const rules::Instalment& due : letter.totals.due)
            stack.add(pages.band(page::RDUE).set(page::due, due.due).set(page::amount, due.amount));
        return stack;
    }

    // The head's currency counts only if foreign_symbol() finds a rate for it; otherwise the
    // symbol is that of the currency in which the report is printed.
    std::string currency_symbol() const
    {
        const std::string foreign = foreign_symbol(trade.head);
        return foreign.empty() ? own_symbol(pages) : foreign;
    }

    // An amount stands beside these words already.
    std::string discount_of_all() const
    {
        std::string discount = discount_in_words(trade.head[&OfHead::discount]);
        const bool is_amount = discount.starts_with('=');
        // Where a minus would stand: behind the "=" of an amount, else at the very front. "-3"
        // becomes a surcharge of "3%"; "=-5" becomes one without a figure; "10" stays a discount
        // of "10%". A minus further on doesn't make the whole a surcharge.
        const std::size_t sign = is_amount ? 1 : 0;
        const bool is_surcharge = discount.find('-') == sign;
        if (is_surcharge)
            discount.erase(sign, 1);
        const Code words = is_surcharge ? text_id::LTmg : text_id::LTso;
        // For an amount the words get an empty argument, and the space left before it is trimmed.
        return std::string(trim_end(MGetString(words, {is_amount ? "" : discount + '%'})));
    }

    // From the goods to what is taxed. What the lines have beyond that was invoiced before, or is given away.
    std::vector<NamedAmount> steps_to_taxable() const
    {
        // Goods of 100 less a discount of 10, plus 5 for transport, make lines taxed at 95. If the
        // document's taxable amount is 65 after advances, the rest is 65 - 95 = -30, and the steps
        // add up: 100 - 10 + 5 - 30 = 65.
        LireEuro goods, discount, taxable;
        for (const rules::VatLine& line : letter.totals.summary.lines) {
            goods = sum(goods, line.net);
            discount = sum(discount, line.footer_discount);
            taxable = sum(taxable, line.taxable);
        }
        const rules::Expenses expenses = expenses_of(trade.head);
        const Code of_rest = letter.totals.advances == LireEuro() ? text_id::LTom : text_id::LTac;
        // The card calls what is left after the discount so.
        const Code of_goods = discount == LireEuro() ? text_id::LTme : text_id::LTml;
        std::vector<NamedAmount> steps {{MGetString(of_goods), goods}, {discount_of_all(), -discount},
            {MGetString(text_id::LTim), expenses.packing}, {MGetString(text_id::LTts), expenses.transport},
            {MGetString(text_id::LTin), expenses.collection}, {MGetString(text_id::LTva), expenses.other},
            {MGetString(of_rest), sum(letter.totals.taxable, -taxable)}};
        // Steps of zero go first, so that the count below is of those that would be printed.
        std::erase_if(steps, [](const NamedAmount& step) { return step.amount == LireEuro(); });
        // A single step would only repeat the taxable amount that follows it.
        return steps.size() > 1 ? steps : std::vector<NamedAmount>();
    }

    // Taxable amount and VAT are printed even when zero, stamp duty only when there is some.
    // Payments come under the total, since they don't change it.
    BandStack sums()
    {
        const rules::Totals& totals = letter.totals;
        BandStack stack;
        const auto add = [&](const NamedAmount& line) {
            stack.add(pages.band(page::RSUM).set(page::sum_name, line.name).set(page::amount, line.amount));
        };
        stack.add(pages.band(page::SPAC));
        std::ranges::for_each(steps_to_taxable(), add);
        add({MGetString(text_id::LTip), totals.taxable});
        add({MGetString(text_id::LTiv), totals.vat});
        if (totals.stamp_duty != LireEuro())
            add({MGetString(text_id::LTbo), totals.stamp_duty});
        stack.add(
            pages.band(page::RTOT).set(page::amount, totals.total).set(page::symbol, currency_symbol()));
        std::ranges::for_each(letter.payments, add);
        return stack;
    }

    Pages& pages;
    Trade& trade;
    const Letter& letter;
    const std::string copy_words;
    // Must stay below `trade`: members are made in the order of their declaration, and this one
    // reads the rows through that reference.
    const PriceDecimals shown_decimals {trade};
    // Whether the part being printed shows prices, not the whole letter: begin() sets it anew for
    // each part.
    bool prices = true;
};

// A layout of 0 means that none was chosen, and the type's is taken. The printer is the type's in
// any case, whatever the order said.
PrintOrder for_type(DocumentType type, PrintOrder order)
{
    if (order.layout == 0)
        order.layout = get_printlayout_from_tbtd(type);
    order.printer = type[TBTD::TDst];
    return order;
}

}

std::string own_symbol(const BasicReport& report)
{
    return report.in_euro() ? "€" : MGetString(text_id::LTli);
}

// The order is completed by the type before the report is made from it; the number of copies can
// be taken again later for another type.
TradePrint::TradePrint(DocumentType type, PrintOrder order)
    : pages(std::make_unique<Pages>(page::layout, for_type(type, std::move(order))))
{
    take_copies(type);
}

void TradePrint::take_copies(DocumentType type)
{
    copies = type[TBTD::TDNC];
    // Gets the address of the number, so that it can correct what the type asks for.
    check_max_print_copies(&copies);
}

// Defined here, where the type of the pages is complete, as the unique_ptr needs to delete them.
TradePrint::~TradePrint() = default;

BasicReport& TradePrint::report()
{
    return *pages;
}

// Adds one document to the report and may be called for several. Answers false once printing was
// stopped, so that the caller can leave out the rest.
bool TradePrint::add(Trade& trade, const Letter& letter)
{
    for (int copy = 1; copy <= copies && !pages->stopped(); ++copy) {
        const std::string which = MGetString(text_id::LTcp, {std::to_string(copy), std::to_string(copies)});
        // The copy lives for this statement only, so the decimals are back to the usual ones
        // before the next begins. "1 of 2" is printed only where there is more than one.
        Copy(*pages, trade, letter, copies > 1 ? which : "").print();
    }
    return !pages->stopped();
}

bool TradePrint::finish()
{
    // Closes the page that the last document left open, in the way in which a following document
    // would have closed it.
    return pages->finish(last_page_end());
}

}
