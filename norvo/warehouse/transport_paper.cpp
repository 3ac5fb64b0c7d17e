/*
 * Prints the paper for goods that move without a sale by dressing a warehouse movement as a trade
 * document. Head and rows are copied into sales document records held in memory, a Trade is built
 * over them, and the letter made from it goes to the usual trade print. What differs from a sales
 * document, such as hidden prices, the reason for the transport and the lots, is set on the letter
 * around that step.
 */
#include "norvo/warehouse/transport_paper.h"

#include "common/letters.h"
#include "database/records.h"
#include "norvo/trade/trade_head.h"
#include "norvo/trade/trade_print.h"
#include "records/DBDF.h"
#include "records/DBRI.h"
#include "records/TBCM.h"
#include "records/TBTC.h"
#include "rules/document_numbers.h"

namespace norvo {

using Movement = WholeCard<DBMV::Stored, DBRM::Stored>;

// It is laid out as a sales document's, without what concerns money.
static TradeFields fields_for(std::string_view party)
{
    return {.head = {.type = DBDF::type,
                .date = DBDF::date,
                .party = DBDF::party,
                .address
                = {DBDF::name, DBDF::more_name, DBDF::address, DBDF::town, DBDF::postcode, DBDF::province},
                .destination = DBDF::destination,
                .destination_address
                = {DBDF::destination_name, DBDF::destination_more_name, DBDF::destination_address,
                    DBDF::destination_town, DBDF::destination_postcode, DBDF::destination_province},
                .delivery_text = DBDF::delivery_text},
        .row = {.article = DBRI::article,
            .description = DBRI::description,
            .unit = DBRI::unit,
            .quantity = DBRI::quantity,
            .fiscal_quantity = DBRI::fiscal_quantity},
        .buys = party.starts_with('F')};
}

// Keeps the movement's order, one paper row for each moved row: lots_of places lots by position
// and relies on it. The description comes from the article's card, the rest from the movement.
static std::vector<Record<DBRI::Stored>> rows_on_paper(const Movement& movement)
{
    std::vector<Record<DBRI::Stored>> rows;
    for (const auto& moved : movement.rows)
        rows.emplace_back()
            .set(DBRI::article, moved[DBRM::article])
            .set(DBRI::description, find_record(DBMG::by_code(moved[DBRM::article]))[DBMG::description])
            .set(DBRI::unit, moved[DBRM::unit])
            .set(DBRI::quantity, moved[DBRM::quantity])
            .set(DBRI::fiscal_quantity, moved[DBRM::fiscal_quantity]);
    return rows;
}

// Movements count by themselves, so their numbers are no delivery notes' unless somebody has typed one.
static std::string number_of(RecordView<DBMV::Stored> movement)
{
    const std::string typed = movement[DBMV::note_number];
    return typed.empty() ? fill_numdoc_from_fields(movement[DBMV::number], "M") : typed;
}

// Lots are read by row number, but the letter wants positions: if two rows are numbered 5 and 9
// and lots are found for 9, they go to position 1. A row without lots is passed over.
static Result lots_of(const Movement& movement, Letter& letter)
{
    std::map<int, Lots> lots;
    const Result read = lotti2dds(movement.head[DBMV::number], lots);
    for (std::size_t i = 0; i < movement.rows.size(); ++i)
        if (const auto its = lots.find(movement.rows[i][DBRM::row]); its != lots.end())
            letter.lots[i] = its->second;
    return read;
}

// The causal is looked up last, once the movement's own fields have let it through.
bool needs_transport_paper(RecordView<DBMV::Stored> movement)
{
    return movement[DBMV::kind] != DBMV::load && !movement[DBMV::automatic] && !movement.blank(DBMV::party)
        && !find_record(TBCM::by_code(movement[DBMV::causal])).blank(TBCM::CMtr);
}

void print_transport_paper(const Movement& movement)
{
    const auto& moved = movement.head;
    const TradeFields fields = fields_for(moved[DBMV::party]);
    const auto type = find_record(
        TBTD::by_code(first_type(rules::DocumentKind::delivery_note, rules::DocumentKind::delivery_note)));
    Record<DBDF::Stored> head;
    head.set(DBDF::type, type[TBTD::TDCD])
        .set(DBDF::date, moved[moved.blank(DBMV::note_date) ? DBMV::date : DBMV::note_date])
        .set(DBDF::party, moved[DBMV::party])
        .set(DBDF::destination, moved[DBMV::destination])
        .set(DBDF::delivery_text, find_record(TBTC::by_code(moved[DBMV::delivery_terms]))[TBTC::TCDE]);
    std::vector<Record<DBRI::Stored>> rows = rows_on_paper(movement);
    StoredRows<DBRI::Stored> stored_rows(rows);
    Trade trade(fields, head.bytes(), stored_rows);
    // The head was given the party's code but no name or address, so these are taken from the
    // party now, before the letter is made from the trade.
    take_address(trade.head, fields.head.address, trade.party(), PartyAddress::own);
    take_destination(trade);

    Letter letter;
    letter.shows_prices = false;
    letter.is_signed = true;
    TradePrint print(type, {.session = id("LIMV"), .name = type[TBTD::TDDE]});
    print.report().fail(letter_of(trade, type[TBTD::TDDE] + " " + number_of(moved), letter));
    // Set once letter_of has had the letter: place 2 is emptied, and place 3 tells by the causal
    // why the goods travel.
    letter.terms[2] = {};
    letter.terms[3]
        = {MGetString(text_id::LTct), find_record(TBCM::by_code(moved[DBMV::causal]))[TBCM::CMtr]};
    print.report().fail(lots_of(movement, letter));
    print.add(trade, letter);
    print.finish();
}

}
