#include "norvo/exchange/cards/till_receipts.h"

#include "common/errors-warehouse.h"
#include "database/records.h"
#include "norvo/sales/from_receipt.h"
#include "norvo/sales/receipt_movements.h"
#include "norvo/session/company_records.h"
#include "records/DBMV.h"
#include "records/DBRS.h"
#include "records/DBSN.h"
#include "rules/stock.h"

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

// ---- Its goods

std::string mark_of_stored_receipt(std::int32_t receipt)
{
    std::string mark;
    if (find_record(DBSN::by_internal_number(receipt)))
        for (const std::int32_t known_as : {receipt, -receipt})
            if (mark_of_card(DBSN::code, known_as, &mark) > 0)
                return mark;
    return {};
}

static std::string mark_of_movement(const std::string& receipt, bool taken_back)
{
    const std::string of_receipt = as_kept_where_made(receipt);
    MarkSum sum;
    sum.add(std::as_bytes(std::span(of_receipt)));
    sum.add(taken_back);
    return mark_of_sum(sum, Kept::where_made);
}

ReceiptMoved moved_by_receipt(const std::string& mark)
{
    if (mark.empty())
        return ReceiptMoved::goods;
    ReceiptMoved moved = ReceiptMoved::nothing;
    for (const bool taken_back : {false, true}) {
        const Result made = card_with_mark(DBMV::code, mark_of_movement(mark, taken_back));
        if (!made.ok() || (made > 0 && !find_record(DBMV::by_number(made.code)).missing()))
            return ReceiptMoved::goods;
        if (made > 0)
            moved = ReceiptMoved::what_was_deleted;
    }
    return moved;
}

TillGoods goods_to_move(Card& receipt)
{
    const rules::ReceiptGoods goods = goods_on(receipt);
    const bool is_final
        = RecordView<DBSN::Stored>(receipt.bytes())[DBSN::date] <= company_status()[SYST::movements_final_to];
    bool names_articles = false;
    bool knows_one = false;
    for (const auto* part : {&goods.sold, &goods.taken_back})
        for (const rules::ReceiptRow& row : *part) {
            const auto article = article_of_till(row.article);
            if (article && rules::is_normal_article(article))
                return is_final ? TillGoods::of_final_day : TillGoods::leave;
            names_articles |= !row.article.empty();
            knows_one |= article.result.ok();
        }
    return names_articles && !knows_one ? TillGoods::unknown : TillGoods::none;
}

Result let_goods_leave(std::int32_t receipt, const std::string& mark)
{
    const Result moved = crea_mv_da_sn(receipt, [&](bool taken_back, const auto& move) -> Result {
        const std::string movement = mark_of_movement(mark, taken_back);
        const Result before = card_with_mark(DBMV::code, movement);
        if (!before.ok() || (before > 0 && find_record(DBMV::by_number(before.code))))
            return std::min(before.code, 0);
        const Result made = move();
        if (made <= 0)
            return made;
        return before > 0 ? move_mark(DBMV::code, before, made)
                          : note_marked_card(DBMV::code, -made.code, movement);
    });
    return moved == refusal::movements_final ? Result(0) : moved;
}

}
