#include "norvo/exchange/cards/till_receipts.h"

#include "norvo/sales/from_receipt.h"
#include "norvo/session/session.h"
#include "records/DBRS.h"
#include "records/DBSN.h"

#include <algorithm>

namespace norvo {

static void add(MarkSum& sum, const std::string& text)
{
    sum.add(std::as_bytes(std::span(text)));
    sum.add(std::uint64_t {0});
}

// The customer isn't the till's: he may have been corrected.
std::string mark_of_receipt(Code archive, Card& receipt, Kept kept)
{
    if (archive != DBSN::code)
        return {};
    const RecordView<DBSN::Stored> head(receipt.bytes());
    if (head[DBSN::number] == 0)
        return {};
    MarkSum sum;
    for (const std::int64_t value : {std::int64_t {head[DBSN::till]}, std::int64_t {head[DBSN::number]},
             std::int64_t {head[DBSN::date]}, std::int64_t {head[DBSN::time]}})
        sum.add(static_cast<std::uint64_t>(value));
    for (int number = 1; number <= receipt.rows(); ++number) {
        const RecordView<DBRS::Stored> row(receipt.row(number));
        sum.add(static_cast<std::uint64_t>(row[DBRS::kind]));
        add(sum, row[DBRS::article]);
        add(sum, row[DBRS::quantity].at(3).text());
        add(sum, row[DBRS::value].euro.at(2).text());
    }
    return mark_of_sum(sum, kept);
}

Result receipt_like(Code archive, Card& receipt)
{
    for (const Kept kept : {Kept::where_made, Kept::nowhere})
        if (const std::string mark = mark_of_receipt(archive, receipt, kept); !mark.empty())
            if (const Result here = card_with_mark(DBSN::code, mark); here != 0)
                return here;
    return 0;
}

bool has_only_strange_goods(std::int32_t number)
{
    const auto receipt = find_record(DBSN::by_internal_number(number));
    rules::ReceiptGoods goods;
    if (!receipt || !read_receipt(receipt, goods).ok())
        return false;
    bool names_any = false;
    for (const auto* part : {&goods.sold, &goods.taken_back})
        for (const rules::ReceiptRow& row : *part) {
            if (article_of_till(row.article))
                return false;
            names_any |= !row.article.empty();
        }
    return names_any;
}

}
