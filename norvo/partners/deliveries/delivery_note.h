// Goods that somebody else has delivered or taken in for the firm. His file becomes notes; each is held
// against the orders that it names, and then stored whole or not at all. One that is stored already is passed
// over, so a file can be read again once the orders, or the file, have been put right.
#pragma once

#include "database/records.h"
#include "database/shared_keys.h"
#include "norvo/orders/jobs/order_writers.h"
#include "norvo/orders/order.h"
#include "norvo/partners/journal.h"
#include "norvo/partners/references.h"
#include "norvo/trade/lots.h"

#include <map>
#include <set>
#include <tuple>

namespace norvo {

struct DeliveredLine {
    // For the journal: "num. rec 3 - ddt 42", and the order and its row as the file calls them
    std::string record;
    std::int32_t order_number = 0;
    std::string order_text;
    std::string row_text = {};
    std::vector<std::string> faults = {};  // what is known to be wrong with it, in whole lines

    // By their internal numbers; 0 none
    std::int32_t order = 0;     // the customer's, for goods that leave
    std::int32_t purchase = 0;  // the one to a supplier, for goods that come in
    int row = 0;                // its place in that order, from 1; the purchase's where there are both
    std::string article;
    rules::Dec pieces;
    std::vector<std::string> serials = {};  // of the pieces, for articles that have lots
    bool is_surplus = false;                // it doesn't count once the line before it has filled its row

    std::string said() const;  // "num. rec 3 - ddt 42 ordine 7 (7) - "
};

// With what the goods of a customer's order have left. The order says so even when the note is refused.
struct NamedShipment {
    std::int32_t order;
    std::int32_t number;
    std::string year;  // its last two digits
    std::string name;
    std::string said;  // for the journal: "num. rec 3 - ddt 42 ordine 7 (7)"
};

struct DeliveryNote {
    std::int32_t number = 0;     // the document's
    bool shares_number = false;  // with another note of the file
    std::string reference;       // what the load names
    DayNumber date = 0;
    DayNumber entered = 0;          // of the load, when that isn't the note's own day
    std::set<std::int32_t> orders;  // whose goods show that a document of this number and day is this note
    std::vector<DeliveredLine> lines;
    std::function<void(RecordRef<DBDF::Stored>)> complete_document = {};  // with what else the file says
    std::vector<NamedShipment> shipments = {};
};

// So much of a row of an order.
template <class Side> struct TakenRow {
    const OrderOf<Side>* order;
    std::size_t place;
    const DeliveredLine* line;  // the first
    rules::Dec pieces = {};
    std::vector<std::string> serials = {};

    const Record<typename Side::Row>& row() const { return order->rows[place]; }
};

// Of the articles with that code, the one that the order has, and still awaits.
template <class Side>
Found<DBMG::Stored> ordered_article(const KeyValue<DBMG::Stored>& code, std::int32_t order)
{
    Found<DBMG::Stored> ordered {{}, database::code::key_not_found};
    for (const auto& article : scan(code))
        for (const auto& row : scan(Side::rows_by_head(order))) {
            if (row[Side::article] != article[DBMG::MGCD])
                continue;
            if (rules::open_pieces<Side>(row).sign() > 0)
                return {article, 0};
            if (!ordered)
                ordered = {article, 0};
        }
    return ordered ? ordered : find_in_use(code);
}

// The notes of a file, in its order. A note's lines needn't follow one another.
class DeliveryFile {
public:
    // The note of that number and day, and of that order where each has its own.
    DeliveryNote& note(std::string_view reference, DayNumber date, std::int32_t order = 0);
    // A record that doesn't say which note it belongs to: any could lack it. One with an order shows that the
    // file is of this kind.
    void add_broken(int record, std::optional<std::int32_t> order)
    {
        broken = broken ? broken : record;
        names_orders = names_orders || order.value_or(0) > 0;
    }
    // Nothing of such a file is stored, nor of one without notes. `what` is then told as well.
    Result check(std::string& what) const;

    std::vector<DeliveryNote> notes;

private:
    std::map<std::tuple<std::string, DayNumber, std::int32_t>, std::size_t> places;
    int broken = 0;
    bool names_orders = false;  // some broken record does
};

struct MatchedNote {
    bool is_known = false;  // stored already: nothing else was looked at
    bool lacks_row = false;
    int errors = 0;
    std::string reason;  // that of the last order which can't take it
    std::vector<std::string> findings;

    // Goods for several deposits, or with several reasons, come in by a load for each.
    struct Load {
        UnloadMovement movement;
        std::vector<RowWithLots> lots;
    };
    std::vector<Load> loads;
    std::optional<Document> document;
    std::vector<RowWithLots> leaving;
};

// What the partners do each in their own way.
class DeliveryCustoms {
public:
    virtual ~DeliveryCustoms() = default;

    virtual std::string_view row_name() const { return "num_riga_or"; }
    virtual std::string_view nothing_moved() const { return "NON CONSEGNATO"; }
    virtual bool tells_evaded_rows() const { return true; }
    // Codes are as long as our own, or cut.
    virtual std::size_t code_length() const { return DBMG::MGCD.length; }
    // Where the customer's order is expected to have what the purchase has in that row.
    virtual int customers_row(const TakenRow<Buying>& bought, std::span<const TakenRow<Selling>>) const
    {
        return static_cast<int>(bought.place + 1);
    }
    // How the order's head counts for the document.
    virtual void prepare_order(RecordRef<DBOR::Stored>) const { }
    // Rows before the document's first, and after each: false and a finding where one of them lacks.
    virtual void begin_rows(const OrderOf<Selling>&, Document&) const { }
    virtual bool follow_row(const TakenRow<Selling>&, Document&, std::vector<std::string>&) const
    {
        return true;
    }
    virtual std::string closing(const DeliveryNote& note, const MatchedNote& matched) const = 0;
    virtual bool ends_at_missing_row() const { return false; }
};

// Reads the orders as they are now, and writes nothing.
MatchedNote match(const DeliveryNote& note, const DeliveryCustoms& customs);

// Whether goods of the order have moved so.
bool has_movement(std::int32_t order, const std::function<bool(RecordView<DBMV::Stored>)>& is_sought);

struct DeliveriesTaken {
    int stored = 0;
    int known = 0;
    int refused = 0;  // and those that weren't looked at any more
    int unnamed = 0;  // shipments that their orders don't name yet: a second reading does it

    bool all_in() const { return refused + unnamed == 0 && stored + known > 0; }
};
// Each note in a transaction of its own. Escape ends the work between two.
DeliveriesTaken store_notes(
    std::span<const DeliveryNote> notes, const DeliveryCustoms& customs, Code work, PartnerJournal& journal);

// 0 for no digits; nothing for more than a number has room for.
std::optional<std::int32_t> number_in(std::string_view text);

// Stores the notes for a person, shows him the journal, and puts the files away once all is in.
Result take_deliveries(const DeliveryFile& file, const DeliveryCustoms& customs, Code work,
    std::string_view title, std::span<const std::string> paths);

}
