// What the settings and the firm's agreements add to suppliers' files.
#pragma once

#include "norvo/partners/catalogues/article_import.h"

#include <map>
#include <set>
#include <string>

namespace norvo {

// The supplier whose files come in, and his place among those of an article, from 0.
struct CatalogueSupplier {
    std::size_t place = 0;
    std::string code;  // empty: the article keeps whom it has there
};
Result read_catalogue_supplier(CatalogueSupplier& supplier);
// He becomes the article's current one. Who was in his place gets the one that he had, or a free one.
void put_supplier(const CatalogueSupplier& supplier, ArticleLine& line);

// Articles bear the supplier's code; where the company gives them codes of its own, it is the alternative
// one.
bool numbers_articles();
Sought<DBMG::Stored> sought_by_suppliers_code(std::string code);

// His articles that may bear another code than his: typed in before his first file came, or since. Those that
// have his service's code in its place stand by that one.
struct CodedByUs {
    std::map<std::string, std::set<std::string>> by_code, by_services_code;
};
CodedByUs read_coded_by_us(const CatalogueSupplier& supplier);
// Where no article bears his code, the only one that it stands for.
Sought<DBMG::Stored> or_coded_by_us(
    Sought<DBMG::Stored> sought, const CodedByUs& coded_by_us, std::string_view services_code = {});

Result put_suppliers_code(
    ArticleLine& line, const std::string& code, std::string_view reference, NewCards& made);

std::string catalogue_vat_code();  // new articles begin with it

// What every article of a catalogue has, and what only a new one gets: stock and lots rest on that.
void put_usual_values(ArticleLine& line);

// Quantities are counted in it: an article that has one keeps it.
void put_unit(std::string_view unit, ArticleLine& line);

// Keeps which way the purchase price went, and that a file named the article today.
void put_price_trend(ArticleLine& line, const rules::LireEuro& before, const rules::LireEuro& now);

}
