// What documents have, to hold one against another.
#pragma once

#include "norvo/sales/document.h"
#include "norvo/trade/awaited_goods.h"

#include <set>
#include <string>

namespace norvo {

// What costs something without an article goes by its words and its price.
std::string name_of_goods(const auto& row)
{
    const std::string article = row[DBRI::article];
    if (rules::names_article(article))
        return article;
    return row.blank(DBRI::price)
        ? ""
        : article + std::string(row[DBRI::description]) + in_account_currency(row[DBRI::price]).text();
}

rules::Dec pieces_of_goods(const auto& row)
{
    return rules::names_article(row[DBRI::article]) ? row[DBRI::fiscal_quantity] : rules::Dec(1);
}

PiecesByArticle goods_on(auto&& rows)  // by their names
{
    PiecesByArticle goods;
    for (const auto& row : rows)
        if (const std::string name = name_of_goods(row); !name.empty())
            goods[name] = goods[name] + pieces_of_goods(row);
    return goods;
}

PiecesByArticle goods_in(DocumentHead document);
void add_goods(PiecesByArticle& goods, const PiecesByArticle& others);
void take_away(PiecesByArticle& goods, const PiecesByArticle& others);

// Nobody opens a box of 1,44 square metres: who has paid for 43 gets 30 boxes, 43,2. Where these goods are
// whole boxes, and the last one holds more than is left, all of it counts as left.
PiecesByArticle up_to_whole_boxes(PiecesByArticle left, const PiecesByArticle& goods);

bool is_kept_in_stock(const std::string& article);
std::string in_words(const std::set<std::string>& articles);

}
