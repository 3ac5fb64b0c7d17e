// What the firm has agreed with its distributor about the goods that he delivers to its customers: which
// orders he serves, how he calls some articles, and which rows an article brings along.
#pragma once

#include "database/records.h"
#include "kt4/base/text.h"
#include "norvo/exchange/plain_text.h"
#include "norvo/partners/deliveries/delivery_note.h"
#include "norvo/session/firm_settings.h"

namespace norvo::distributor {

// His files come with fields at their places or divided by tabs.
enum class Layout { fixed, tabs };

// What each line of such a file says, under its number there, from 1. Blank lines say nothing.
template <class Said> std::vector<Said> read_lines(std::string_view file, Said (*read)(std::string_view line))
{
    std::vector<Said> all;
    int number = 0;
    for (const std::string_view line : lines_in(file)) {
        ++number;
        if (!trim(line).empty()) {
            all.push_back(read(line));
            all.back().record = number;
        }
    }
    return all;
}

// The lines "consegne." of EXCHANGE.CNF.
class AgreedGoods {
public:
    AgreedGoods();

    bool serves(RecordView<DBAQ::Stored> purchase) const;
    // The article behind his code, which a purchase order can change.
    Found<DBMG::Stored> find(std::string code, RecordView<DBAQ::Stored> purchase) const;
    bool is_accessory(std::string_view code) const
    {
        return !accessory.empty() && utf8_to_capitals(code) == accessory;
    }
    bool has_suffix(std::string_view article) const;

    const std::string* warranty_of(const std::string& article) const;
    std::vector<std::string> texts_of_server(const std::string& article) const;  // none for any other
    std::string missing_for_server(const std::string& article) const;            // of these values

private:
    using Pairs = std::map<std::string, std::string>;
    const FirmSettings agreed {"consegne"};
    const std::string agreement;
    const std::string accessory;
    const Pairs codes;
    const Pairs suffixes;
    const Pairs warranties;
    const std::vector<std::string> servers;
    const std::vector<std::string> accessory_customers;
};

std::string year_of(DayNumber date);  // its last two digits

class DistributorCustoms : public DeliveryCustoms {
public:
    explicit DistributorCustoms(const AgreedGoods& goods)
        : goods(goods)
    {
    }

    int customers_row(const TakenRow<Buying>& bought, std::span<const TakenRow<Selling>> sold) const override;
    void begin_rows(const OrderOf<Selling>& order, Document& document) const override;
    bool follow_row(
        const TakenRow<Selling>& taken, Document& document, std::vector<std::string>& findings) const override
    {
        return do_add_righe_in_kpz_stuff(taken, document, findings);
    }
    std::string closing(const DeliveryNote& note, const MatchedNote& matched) const override
    {
        return chiudi_ddt_kolbrand(note, matched);
    }

private:
    // Adds the rows that an article brings along.
    bool do_add_righe_in_kpz_stuff(
        const TakenRow<Selling>& taken, Document& document, std::vector<std::string>& findings) const;
    static std::string chiudi_ddt_kolbrand(
        const DeliveryNote& note, const MatchedNote& matched);  // the journal's line behind it
    int rows_that_follow(const std::string& article) const;

    const AgreedGoods& goods;
};

}
