/*
 * Writes the stock movements of a till's receipt. crea_mv_da_sn goes through the receipt's goods
 * in two groups, first those sold and then those taken back; for each, move_goods builds one
 * movement, with its head from head_of and its rows from movement_row. Both movements and the mark
 * of the last moved receipt in the company's status share one transaction, so a failure on the way
 * leaves none of them. Goods that are refused because their stock is final don't stop the rest.
 */
#include "norvo/sales/receipt_movements.h"

#include "common/errors-sales.h"
#include "common/errors-warehouse.h"
#include "database/postings/movements.h"
#include "database/records.h"
#include "database/transaction.h"
#include "kt4/base/format.h"
#include "norvo/sales/from_receipt.h"
#include "norvo/session/company_records.h"
#include "norvo/trade/stock_tables.h"
#include "norvo/trade/table_values.h"
#include "records/DBAG.h"
#include "records/DBCF.h"
#include "records/DBMV.h"
#include "records/DBRM.h"
#include "records/TBCM.h"
#include "records/TBMF.h"
#include "rules/exact_price.h"

namespace norvo {

using Movement = WholeCard<DBMV::Stored, DBRM::Stored>;

static bool is_of_previous_year(DayNumber date)
{
    return company_status()[SYST::previous_year_open] && date <= company_record()[TBUT::UTFP];
}

bool stock_is_final(DayNumber date)
{
    // The two limits differ on their own day: a date equal to movements_final_to is final already,
    // one equal to the year's limit isn't. Which limit of the year counts depends on whether the
    // previous year is still open.
    const bool has_two_years = company_status()[SYST::previous_year_open];
    return date <= company_status()[SYST::movements_final_to]
        || date < company_record()[has_two_years ? TBUT::UTIP : TBUT::UTIC];
}

// A till's card may have codes of its own.
static std::string code_for(RecordView<DBSN::Stored> receipt,
    const TypedField<TBMF::Stored, std::string>& own, const TypedField<TBXF::Stored, std::string>& usual)
{
    // Till 7 is looked up as 0007 and then as 7. A card that leaves this code blank doesn't end
    // the search; after both, the fixed code applies.
    const std::int32_t number = receipt[DBSN::till];
    for (const std::string& code : {formatted("%04d", number), std::to_string(number)})
        if (const auto till = find_record(TBMF::by_code(code)); !till.blank(own))
            return till[own];
    return fixed_codes()[usual];
}

bool is_causal_of_tills(const std::string& causal)
{
    if (causal == fixed_codes()[TBXF::FXVE] || causal == fixed_codes()[TBXF::FXRE])
        return true;
    for (const auto& till : scan(TBMF::by_code()))
        if (causal == till[TBMF::MFcv] || causal == till[TBMF::MFcr])
            return true;
    return false;
}

static Result head_of(RecordView<DBSN::Stored> receipt, const std::string& code, Record<DBMV::Stored>& head)
{
    Record<TBCM::Stored> causal;
    const rules::Causal read = MVReadCau(code, &causal);
    // The kind comes from the causal. A causal that gives 0 is refused here, before the rest of
    // the head is filled.
    head.set(DBMV::kind, tipo_mov_mag(read));
    if (head[DBMV::kind] == 0)
        return refusal::no_till_causal;
    head.set(DBMV::date, receipt[DBSN::date]).set(DBMV::causal, code);
    propose_places(head, causal);
    head.set(DBMV::goods_of_others, read.goods_of_others);
    head.set(DBMV::previous_year, is_of_previous_year(receipt[DBSN::date]));
    const bool is_known = has_record(DBCF::by_code(receipt[DBSN::customer]));
    head.set(DBMV::party, is_known ? receipt[DBSN::customer] : code_for(receipt, TBMF::MFcf, TBXF::FXCR));
    if (has_record(DBAG::by_code(receipt[DBSN::agent])))
        head.set(DBMV::agent, receipt[DBSN::agent]);
    return 0;
}

static Record<DBRM::Stored> movement_row(const ArticleSold& sold)
{
    const Filed<DBMG::Stored>& article = sold.article;
    rules::Dec rate;
    PercIva(article[DBMG::vat_code], rate);
    const rules::LireEuro value = price_on_receipt(sold, rate);
    return database::movement_row(article, sold.quantity, value, rate)
        .set(DBRM::value_with_vat, unit_price_that_gives(sold.value, sold.quantity));
}

// Goods that are no article here leave no stock. Answers the movement's number; 0: there is none.
static Result move_goods(RecordView<DBSN::Stored> receipt, const TillRows& goods, const std::string& causal)
{
    Movement movement;
    std::vector<ArticleSold> articles;
    if (const Result read = articles_on(goods, receipt[DBSN::date], articles); !read.ok())
        return read;
    for (const ArticleSold& one : articles)
        if (rules::is_normal_article(one.article))
            movement.rows.push_back(movement_row(one));
    // This comes before the check of the date: a receipt without stocked articles answers 0 even
    // where stock is final.
    if (movement.rows.empty())
        return 0;
    if (stock_is_final(receipt[DBSN::date]))
        return refusal::movements_final;
    // The head has to be filled before the rows can take its agent. Where it fails, no movement is
    // added.
    const Result head = head_of(receipt, causal, movement.head);
    for (auto& row : movement.rows)
        row.set(DBRM::agent, movement.head[DBMV::agent]);
    return head.ok() ? add_card(movement) : head;
}

static Result note_as_moved(std::int32_t receipt)
{
    if (const Result read = ZRTUpdate_Local_Systatus(zrt_udp.status); !read.ok())
        return read;
    // The number only rises: with 120 noted, moving receipt 118 later leaves 120.
    if (receipt <= company_status()[SYST::last_final_receipt])
        return 0;
    company_status().set(SYST::last_final_receipt, receipt);
    return ZRTWrite_Systatus(zrt_udp.status);
}

Result crea_mv_da_sn(std::int32_t number, const MoveOnce& once)
{
    // The causals and the final dates are read from these two further down, so nothing starts if
    // either fails.
    for (const Result read :
        {ZRTUpdate_Local_CoFix(zrt_udp.fixed_codes), ZRTUpdate_Local_Systatus(zrt_udp.status)})
        if (!read.ok())
            return read;
    const auto receipt = find_record(DBSN::by_internal_number(number));
    if (!receipt)
        return receipt.missing() ? Result() : receipt.result;
    Transaction transaction;
    rules::ReceiptGoods goods;
    Result result = read_receipt(receipt, goods);
    bool stays = false;
    for (const bool taken_back : {false, true}) {
        const auto move = [&](const TillRows& rows) {
            return move_goods(receipt, rows,
                taken_back ? code_for(receipt, TBMF::MFcr, TBXF::FXRE)
                           : code_for(receipt, TBMF::MFcv, TBXF::FXVE));
        };
        const TillRows& rows = taken_back ? goods.taken_back : goods.sold;
        // A failure in reading the receipt or in the first group skips all that follows, and the
        // transaction ends without its commit.
        if (result.ok())
            result = once ? once(taken_back, rows, move) : move(rows);
        // The refusal is remembered and cleared, so that the other group and the mark still go
        // through; the last line answers it again.
        if (result == refusal::movements_final) {
            stays = true;
            result = 0;
        }
    }
    if (result.ok())
        result = note_as_moved(number);
    if (result.ok())
        result = transaction.commit();
    // Callers get 0 or a code below it: a result above 0 is cut to 0.
    return result.ok() && stays ? refusal::movements_final : std::min(result.code, 0);
}

}
