#include "norvo/sales/goods_by_name.h"

#include "database/records.h"
#include "kt4/base/text.h"
#include "norvo/trade/letter.h"
#include "records/DBMG.h"

namespace norvo {

PiecesByArticle goods_in(DocumentHead document)
{
    return goods_on(scan(DBRI::by_head(document[DBDF::internal_number])));
}

void take_away(PiecesByArticle& goods, const PiecesByArticle& others)
{
    for (const auto& [name, pieces] : others)
        goods[name] = goods[name] - pieces;
}

bool is_kept_in_stock(const std::string& article)
{
    return find_record(DBMG::by_code(article))[DBMG::kept_in_stock];
}

std::string in_words(const std::set<std::string>& articles)
{
    std::string list;
    for (const std::string& article : articles)
        add_to_list(list, article);
    return list;
}

std::string counted_in_words(const PiecesByArticle& goods)
{
    std::string list;
    for (const auto& [name, pieces] : goods)
        add_to_list(list, figure_in_words(pieces) + ' ' + name);
    return list;
}

}
