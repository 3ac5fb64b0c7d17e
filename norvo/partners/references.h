// Cards by what partners call them. These fields have no keys, so all cards are read once for a run.
#pragma once

#include "database/records.h"
#include "kt4/base/error.h"
#include "records/DBAQ.h"
#include "records/DBCF.h"
#include "records/DBMG.h"
#include "records/DBOR.h"

#include <map>
#include <string>
#include <string_view>
#include <vector>

namespace norvo {

struct SentFile;

// The searches answer how many customers fit, and give the first; 0 when there is none. A deleted one comes
// last.
class CustomerReferences {
public:
    Result read();  // before the first search

    // By "Riferimento interno", which partners know, and by "Riferimento 3".
    Result get_cfdata_from_cfri(std::string_view reference, Record<DBCF::Stored>& customer) const;
    Result get_cfdata_from_cfr3(std::string_view third_reference, Record<DBCF::Stored>& customer) const;
    // A location number or a VAT number, and what marks the card among several of one customer.
    Result get_cfdata_from_cfri_cfca(
        std::string_view reference, std::string_view other_code, Record<DBCF::Stored>& customer) const;
    Result get_cfdata_from_cfpi_cfca(
        std::string_view vat_number, std::string_view other_code, Record<DBCF::Stored>& customer) const;
    // A customer's place, by his reference and the place's.
    Result get_cfdata_from_cfri_cfr3(
        std::string_view reference, std::string_view third_reference, Record<DBCF::Stored>& customer) const;

private:
    struct Known {
        std::int32_t id;
        bool is_deleted;
        std::string reference, third_reference, vat_number, other_code;
    };
    using Text = std::string Known::*;
    Result find(std::initializer_list<std::pair<Text, std::string_view>> wanted,
        Record<DBCF::Stored>& customer) const;

    std::vector<Known> customers;
};

// Orders whose goods the firm buys for one customer. The searches answer as those above.
class LinkedOrders {
public:
    Result read();

    // The customer's order behind a purchase order, by the internal number of that.
    Result get_ordata_from_orf2(std::int32_t purchase, Filed<DBOR::Stored>& order) const;
    // A purchase order by the beginning of what stands as its carrier.
    Result get_aqdata_from_aqvt(std::string_view carrier, Filed<DBAQ::Stored>& purchase) const;

private:
    std::multimap<std::int32_t, std::int32_t> orders;             // by the purchase: the order
    std::vector<std::pair<std::string, std::int32_t>> purchases;  // their carriers
};

// The article of a row that goes to a partner, by its code and its place among the rows, from 0. None for a
// description, and for a code that isn't on file: that is named in what was left out.
Found<DBMG::Stored> article_to_send(const std::string& code, std::size_t place, SentFile& sent);

// "MAC: Questo codice è stato eliminato dall'archivio." Partners may still order such an article, or for such
// a customer: it is taken, and named. Empty for any other.
std::string deletion_in_words(RecordView<DBMG::Stored> article);
std::string deletion_in_words(RecordView<DBCF::Stored> customer);

// Their order is on file already: nobody can know whether they have ordered twice, or the file was read
// twice.
std::string twin_in_words(const std::string& number, RecordView<DBOR::Stored> known);

// How contract orders call one of their items: "XML 4500012345 POS: 00010".
std::string create_xmlpos_string(std::string_view order, std::string_view item);

}
