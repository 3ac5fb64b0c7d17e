// What a customer brings back is taken in by the warehouse or by the office with its credit note. Whoever
// comes second is asked, or the goods would be in stock twice.
#pragma once

#include "database/records.h"
#include "kt4/base/date.h"
#include "norvo/trade/lots.h"
#include "norvo/trade/trade_fields.h"
#include "records/DBMV.h"
#include "rules/decimal.h"

#include <functional>
#include <map>
#include <optional>
#include <string>

namespace norvo {

bool is_return(std::string_view causal);    // from a customer
bool takes_goods_back(TradeHead head);      // or only their price
bool may_charge_transport(TradeHead head);  // not for what comes back, nor where a debit note moves nothing
bool is_transfer(std::string_view causal);  // the goods stay ours, as those that somebody tries at home
bool is_gift(std::string_view causal);      // whatever its rows say that the goods cost
// Where a transfer leaves the goods in the deposit that they are in.
std::string question_about_same_deposit(
    std::string_view causal, const std::string& from, const std::string& to);

// Of one article, what a party has of ours, or has left here.
struct Lent {
    rules::Dec pieces;
    std::string from, to;  // deposits
    std::string warehouse;
    std::string causal;
    std::int32_t document = 0;  // the note that brought them; of several, one that delivers an order
    Lots lots {};               // that their papers name
};
// By article, of those whose lots are as many as these pieces: nobody has to say which ones they are.
std::map<std::string, Lots> lots_of_all(
    const std::map<std::string, Lent>& lent, const std::map<std::string, rules::Dec>& pieces);

enum class Lending {
    on_trial,
    for_work,
    or_for_work,  // both
    by_party      // his own goods, which are here to be repaired
};

struct GoodsPlace {
    std::string warehouse, deposit;
    auto operator<=>(const GoodsPlace&) const = default;
};

// Those that are `only` there, or wherever he has them.
Result read_lent_goods(const std::string& party, Lending lending, std::map<std::string, Lent>& lent,
    const std::optional<GoodsPlace>& only = {});
void will_read_lent_goods(const std::string& party);  // before another request: a client waits once for both
// Pieces by article and place: he may have some on trial and others for work.
using LentByPlace = std::map<std::string, std::map<GoodsPlace, rules::Dec>>;
// What some of his movements alone have left with him, or here of his: below zero where others had brought
// it.
using SomeMovements = std::function<bool(RecordView<DBMV::Stored>)>;
Result read_lent_by(
    const SomeMovements& counts, const std::string& party, Lending lending, LentByPlace& lent);

// A stored movement has lent goods to its party, and is to bring him only the pieces that `stay`, or none.
// Asks about an article that it takes back though he has bought or returned some of it since: that would
// count twice.
Result question_about_former_trial(RecordView<DBMV::Stored> lending,
    const std::map<std::string, rules::Dec>& stay, const std::string& advice, std::string& question);
std::int32_t may_delete_lending(RecordView<DBMV::Stored> lending);  // 0, or what the person is told

struct ReturnedGoods {
    bool by_credit_note = false;
    std::int32_t document = 0;  // that takes them in; 0 for a new one
    std::string party;
    std::string causal;
    DayNumber date = 0;
    std::map<std::string, rules::Dec> pieces {};  // of each article
    bool were_told_apart = false;                 // from those that he has on trial or for work
    std::string causal_of_paid = {};              // where he may fetch others for what came back already

    void add(const std::string& article, const rules::Dec& more) { pieces[article] = pieces[article] + more; }
};

// Who brings more than he has on trial or for work has sold us others, unless it is a return or comes back
// with what he buys.
Result find_lent_goods_among(const ReturnedGoods& now, std::map<std::string, Lent>& found);
std::string way_back_of(const Lent& goods);  // what a person does, in words

// Before a save: the question stays empty unless the other side has taken in pieces of these articles that
// nobody has answered for, or the party has some on trial or for work. What the movement `before`,
// the stored one, has isn't asked again.
Result question_about_returned_goods(
    const ReturnedGoods& goods, RecordView<DBMV::Stored> before, std::string& question);

}
