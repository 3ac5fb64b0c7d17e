/*
 * Reckons with pieces by the name of their goods, so that what one document has can be set against
 * another: it reads them from stored rows, adds or subtracts them, and rounds what is left up to
 * whole boxes.
 */
#include "norvo/sales/goods_by_name.h"

#include "database/records.h"
#include "kt4/base/text.h"
#include "norvo/trade/article_units.h"
#include "norvo/trade/letter.h"
#include "records/DBMG.h"

namespace norvo {

PiecesByArticle goods_in(DocumentHead document)
{
    return goods_on(scan(DBRI::by_head(document[DBDF::internal_number])));
}

void add_goods(PiecesByArticle& goods, const PiecesByArticle& others)
{
    for (const auto& [name, pieces] : others)
        goods[name] = goods[name] + pieces;
}

void take_away(PiecesByArticle& goods, const PiecesByArticle& others)
{
    // A name that goods lacks ends below zero.
    for (const auto& [name, pieces] : others)
        goods[name] = goods[name] - pieces;
}

PiecesByArticle up_to_whole_boxes(PiecesByArticle left, const PiecesByArticle& goods)
{
    for (const auto& [name, pieces] : goods) {
        rules::Dec& paid = left[name];
        if (paid.sign() <= 0 || pieces.compare(paid) <= 0)
            continue;
        const rules::Dec box = units_of(find_record(DBMG::by_code(name))).factor;
        if (box == box.at(0) || (pieces - paid).compare(box) >= 0)
            continue;
        // Of 10 paid and 10,08 in boxes of 1,44, the 0,08 more is less than a box and 10,08 is 7
        // whole ones, so 10,08 count as left.
        const rules::Dec boxes = rules::RowUnit {1, box}.holding(pieces).typed();
        if (boxes == boxes.at(0))
            paid = pieces;
    }
    return left;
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

}
