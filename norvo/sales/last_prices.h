// What a customer paid for an article the last time. What he brings back is credited at that.
#pragma once

#include "kt4/base/date.h"
#include "norvo/sales/document.h"
#include "norvo/trade/trade.h"
#include "rules/commissions.h"

#include <map>
#include <optional>
#include <set>
#include <string>
#include <tuple>
#include <vector>

namespace norvo {

struct LastPrice {
    rules::LireEuro price, net_price;
    std::string discount = {};
    std::string unit = {};     // that it was for
    rules::RowUnit held = {};  // its boxes may be smaller by now
    std::string currency = {};
    std::string whole_discount = {};  // of its document
    std::int32_t document = 0;        // its number; a draft has none
    DayNumber date = 0;
    bool in_kit = false;
    std::string vat_code = {};
    rules::LireEuro rates = {};  // that its currency was charged at; none: today's
    rules::LireEuro net_of_piece = {};
    std::string agent = {};
    rules::Commission commission = {};
    std::int32_t sale = 0;  // the document's internal number
    rules::Dec surcharge = {};
};

struct BroughtBack {
    std::int32_t credited = 0;  // the document that sold it comes first, whatever he has bought since
    std::int32_t lot = 0;       // else the one that this lot left by
    rules::Dec pieces = {};     // of several sales, the last one that had as many
    // Of a piece in the company's currency: of several that he paid, the next one. Blank: nobody has said it.
    rules::LireEuro price;
    bool in_kit = false;
    std::string vat_code = {};  // where it was sold at one price with several
    bool may_be_free = false;   // what he has had for nothing, for the most part, and doesn't keep
};

// His delivery notes and invoices are read once for each customer and date, from the last one back to the
// article that is asked for.
class LastPrices {
public:
    // The customer's own last one, of the documents that were there before `besides`; 0: it is new.
    std::optional<LastPrice> get_last_perlona_price(const std::string& article, const std::string& customer,
        DayNumber before, std::int32_t besides = 0, const BroughtBack& returned = {});

private:
    using Sale = std::vector<LastPrice>;  // of an article by one document
    struct Had {
        rules::Dec paid, free;
        std::optional<LastPrice> last_free;
        bool comes_back = false;            // for nothing, as crates do and samples don't
        bool are_of_work = false;           // the last ones, and left over when they come back
        std::optional<std::size_t> unread;  // documents, as the first one that has it was found
    };
    struct Sales {
        bool are_named = false;                 // one document, which alone counts where it has the article
        std::vector<std::int32_t> unread = {};  // the last one at the end
        std::size_t documents_read = 0;
        std::map<std::string, std::vector<Sale>> prices = {};  // the last sale first
        std::map<std::string, Had> had = {};  // pieces of each article in the last documents that have it
        std::map<std::pair<std::string, int>, LastPrice> rows = {};  // of one document, by article and place

        void read_next();
        void read(std::int32_t document);
        bool is_told(const Had& pieces, std::size_t further = 5) const;
        bool are_lent(const Had& pieces) const;
        bool has(const std::string& article);  // one document
        const Sale& with_as_many(const std::string& article, const rules::Dec& returned);
        std::optional<LastPrice> find(const std::string& article, const BroughtBack& returned, int place);
    };
    struct SaleOfLot {
        DayNumber date = 0;
        std::int32_t document = 0;
        int place = 0;  // among its articles; 0: it isn't known, or it left by several rows
        rules::Dec pieces = {};
    };
    struct MovedRow {
        std::int32_t movement = 0;
        int place = 0;
        rules::Dec pieces = {};
    };
    bool may_have_sold(DocumentHead head) const;
    std::vector<std::int32_t> documents() const;
    std::vector<std::int32_t> documents_that_brought(const std::string& article) const;
    Sales& sales_by(std::int32_t document);  // 0: by all of his own
    std::vector<SaleOfLot> find_sales_of(std::int32_t lot) const;
    std::vector<SaleOfLot> sales_among(std::vector<MovedRow> moved) const;  // that have reached him
    SaleOfLot sale_of(std::int32_t lot, const rules::Dec& returned);

    std::tuple<std::string, DayNumber, std::int32_t> known;
    std::map<std::int32_t, Sales> sales;
    std::map<std::string, Sales> paid_by_others;  // by article, where he has bought none himself
    std::map<std::int32_t, std::vector<SaleOfLot>> lots;
};

// Of the document's customer, read once for all its rows.
LastPrices& last_prices_for(Trade& document);

// In the row's unit and the head's currency.
std::optional<LastPrice> last_price_of(Trade& document, TradeRow row);
bool comes_back(TradeHead document, TradeRow row);
int sign_of_returns(TradeHead document);  // that its rows of returned goods have; 0: it can't have any

// What comes back has the VAT code and the agent that it was sold with, whatever exemption the customer has
// got since, and costs what it was sold for; what a kit gives away keeps its price, and so do the goods of an
// agreement that was named for their return. Answers false, and changes nothing, for what leaves or was never
// sold.
bool take_price_paid(Trade& document, TradeRow row);

// Of goods that have left with a note and are charged here: price, discount and agent are as its row has
// them, and so is a VAT code that was typed there. What was typed here stays. False: nothing has changed.
bool take_terms_of_note(Trade& document, TradeRow row, DocumentHead note, RecordView<DBRI::Stored> agreed);

// 0 where no agent sold it; none where it was never sold, or by another agent than the row's.
std::optional<rules::Commission> commission_paid(Trade& document, TradeRow row);

// What has come back of a stored sale takes the commission from the agent who has that now, once it is
// corrected or deleted: it may have another customer, or other goods.
class ReturnsOfSale {
public:
    Result find(const Document& sale, const Document& corrected = {});  // before it is written
    Result carry_agents() const;                                        // after it, in the same transaction

private:
    Result find_later(std::int32_t sale, const std::string& customer, const std::set<std::string>& articles);

    std::map<std::int32_t, std::vector<std::size_t>> returned;  // rows of later documents
};

}
