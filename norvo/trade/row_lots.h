// Lots on the rows of a card, be it a movement or a document: kept with each row, marked in a column, chosen
// in their window and stored with the card.
#pragma once

#include "norvo/cards/rows.h"
#include "norvo/trade/lots_by_expiry.h"
#include "norvo/trade/trade_fields.h"

#include <functional>
#include <optional>
#include <set>
#include <string>

namespace norvo {

// Kept with each row.
struct KeptLots {
    bool of_article = false;  // it is one that has lots
    Lots lots;
    bool is_of_one = false;  // a lot that covers the row, and follows its quantity
    bool are_proposed = false;
    std::optional<rules::Dec> assigned_for = {};  // for so many pieces, by expiry: they follow the row
};

// Those that somebody chose. What expires first says nothing about which goods they are.
Lots named_lots(const Row& row);

class RowLots {
public:
    struct Columns {
        FieldId article;
        FieldId description;
        Role<rules::Dec> pieces;  // lots are kept in the article's first unit, whatever the row is in
        FieldId mark;  // a text of the table's own: "-" the row takes no lots, "*" they cover it, else blank
    };
    // `shelf` answers for the card's head as it is. It is a blank one where other cards move the goods.
    RowLots(Rows& rows, Columns columns, std::function<LeavingShelf()> shelf);

    // When a card is shown: the movement that it is or owns, 0 for a new card or a copy, and its day.
    Result load(std::int32_t movement, DayNumber day);
    // Then, and whenever its kind, its date or the shelf changes.
    void use_for(LotUse use, DayNumber date);
    bool in_use() const { return use != LotUse::none; }

    // A row has got another article: the lots of the old one go. If they were assigned, its own will be.
    void start(Row& row, bool article_has_lots);
    // After a change of its quantity. Assigned lots are assigned anew. A typed one that it is all of has the
    // new one, unless it is a serial number, or what came back leaves now.
    void quantity_changed(Row& row);
    bool takes_lots(const Row& row) const;
    std::string summary(const Row& row) const;  // in words; empty where it takes none

    // The part has some of the row's pieces now, and gets their lots: first what it has of these.
    void divide(Row& row, Row& part, const Lots& first = {});
    void turn(Row& row) const;  // its quantity stands on the other side of zero now
    void give(Row& row, std::span<const std::string> serials);  // a piece each; nothing where it takes none
    // What a customer gives back of an invoice, by article; rows that they don't cover get none. Stays until
    // the next proposal, or as the person chooses.
    void propose(std::map<std::string, Lots> sold);
    // Whether the rows have a lot that this stored movement hasn't: the goods aren't the same.
    bool has_others_than(std::int32_t other_movement) const;
    // Those that come back though this party hasn't got them: empty, or the question.
    std::string question_about_others_than_sent_to(const std::string& party) const;
    // `lent`, by article: of others nobody knows which ones he has.
    std::string question_about_others_than(
        const std::map<std::string, Lots>& lent, const std::string& party) const;
    bool open_loma(Row& row);  // true: the person has confirmed them
    // Gives each row that leaves what its own lots lack: see lots_by_expiry.h. Lots that can't leave any more
    // go. Answers in words how many rows have theirs.
    bool may_assign() const;
    std::string assign();
    // 0, or the refusal of a row that they don't cover, that takes more of one than there is, or one that has
    // expired by the card's date.
    std::int32_t check(const Row& row) const;
    // Whether there are lots to store, or perhaps to take back: else the save needs no look at its movement.
    bool has_something_to_write() const;
    // Inside the transaction of the card's save, when the movement is written.
    Result write(RecordView<DBMV::Stored> stored_movement) const;

    bool covers(const Row& row) const;  // or it takes none

private:
    bool is_article(const Row& row) const;
    using HasLot = std::function<bool(const std::string& article, const LotEntry& lot)>;
    std::string question_about_missing(const std::string& party, const HasLot& has) const;
    void mark(Row& row);
    const LotEntry* expired_lot(const Row& row) const;
    // Of a new lot, which takes them, where others were typed; else empty.
    std::string dates_that_hold(const std::string& article, LotEntry& lot) const;
    bool may_lack_pieces(const LotEntry& lot) const;  // where more may leave than there is of it
    TakenOfLots given_back() const;                   // what the stored card took is the rows' to take anew
    // What the rows, but for one, take of each lot beyond what is stored.
    TakenOfLots unsaved(const Row* but) const;
    void keep_what_can_leave(Row& row, TakenOfLots& taken) const;
    bool assigns() const;
    std::size_t assign_to(const std::vector<Row*>& leaving);  // answers how many rows wait for some
    void follow_shelf();

    Rows& rows;
    const Columns columns;
    const std::function<LeavingShelf()> shelf;
    LeavingShelf stored_shelf, last_shelf;
    std::set<const Row*> assigned_rows;  // a row that gets another article forgets all else
    LotUse use = LotUse::none;
    DayNumber date = 0;
    std::int32_t movement = 0;
    DayNumber stored_on = 0;  // where it refused expired lots already
};

}
