// The card of a movement of stock: a load, an unload or a transfer. It changes no stock itself: the database
// posts what it writes.
#pragma once

#include "norvo/cards/card.h"
#include "norvo/trade/returned_goods.h"
#include "norvo/warehouse/movement_rows.h"

#include <optional>
#include <set>

namespace norvo {

struct ListLogic;

std::unique_ptr<CardLogic> new_movement_card();
void movement_causals_lookup(ListLogic& list);  // those that make movements of the card's kind
void movement_parties_lookup(ListLogic& list);

std::int32_t NextMVRegNum();  // a proposal: the database gives the number
// 0, or the refusal of a day that is still to come, or whose stock cards are definitive.
std::int32_t check_day_of_movement(DayNumber day);
// 0, or the refusal of a causal that doesn't make movements of that kind.
std::int32_t MvReadChkCau(std::string_view causal, int kind);

// Its type is the movement's kind.
class MovementCard final : public CardLogic {
public:
    MovementRows& lines() { return *of_rows; }
    // Its goods are ours, and were lent or given out for work: once the save has ended, the card is that of
    // the transfer that brings them back.
    void bring_back(std::map<std::string, Lent> goods) { coming_back = std::move(goods); }
    void note_party() { party_before = text(DBMV::MVCF); }  // who came by other means than his field

private:
    void rules(Rules& r) override;
    void row_rules(RowRules& r) override;
    int stored_type() override;
    void new_card(bool copy) override;
    void to_form(bool copy) override;
    void to_card() override;
    std::int32_t check() override;
    void refused_by_database(std::int32_t why) override;
    std::int32_t checked() override;
    Result still_right() override { return lines().orders_are_as_seen(); }
    Result writing() override;
    void after_save(bool was_new) override;
    std::int32_t may_delete(std::int32_t record) override;
    void locked() override { is_viewed = false; }
    Heading heading() override;
    std::string about(const Row& row) override { return lines().about(row); }
    void command(Code object, int button) override;
    bool key(const platform::Event& event) override;
    void idle() override;

    RecordRef<DBMV::Stored> stored() const { return RecordRef<DBMV::Stored>(card->bytes()); }
    std::int32_t check_date();
    std::int32_t check_papers();
    std::int32_t take_date();
    std::int32_t take_causal();
    std::int32_t follow_proposal();
    std::int32_t ask_once(const std::string& question, FieldId field);
    std::int32_t ask_about_delivery_note();
    std::int32_t ask_about_goods();
    std::int32_t ask_about_returns();
    std::int32_t ask_who_gives_back();
    bool may_be_loaded_elsewhere(RecordView<DBMV::Stored> other);
    std::int32_t ask_about_same_delivery();
    std::int32_t ask_about_others_than_lent();
    std::int32_t ask_about_former_trial();
    std::int32_t take_party();
    void follow_stock();
    void become_transfer(const std::map<std::string, Lent>& lent);
    void open_lots();
    void assign_lots();  // to all rows, what expires first
    void print();
    void print_labels();

    std::optional<MovementRows> of_rows;
    bool is_viewed = false;
    std::string party_before;
    MovementRows::Terms terms_before;
    DayNumber date_as_read = 0;
    std::set<std::string> agreed_questions;
    std::map<std::string, Lent> coming_back;  // by article, all from one place
    std::int32_t stock_seen = 0;              // the articles' changes that the foot shows
};

}
