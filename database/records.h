// Typed records and cards of the open company: found, walked through and written.
//
//     if (auto customer = find_record(DBCF::by_code("C00001")))
//         return store_record(customer.set(DBCF::CFDE, "Rossi"), customer.id);
//
//     auto rows = scan(DBRN::by_account("0101"));
//     for (const auto& row : rows)
//         total = total + row[DBRN::debit];
//     return rows.result();
#pragma once

#include "database/client.h"
#include "database/filed.h"

// ---- Single records. Their writes post nothing: balances and stock follow only cards.

// A record, blank when it couldn't be read.
template <class Of> struct Found : Filed<Of> {
    Result result;

    explicit operator bool() const { return result.ok(); }
    bool missing() const { return result == database::code::key_not_found; }
    bool failed() const { return !result.ok() && !missing(); }
};

// The first record that has the value.
template <class Of> Found<Of> find_record(const KeyValue<Of>& key, std::int32_t warehouse = 0)
{
    Found<Of> found;
    found.warehouse = warehouse;
    found.result
        = ZRTGetArchDataFromREFKey(Of::code, key.number, key.bytes(), warehouse, found.bytes(), &found.id);
    return found;
}

template <class Of> Found<Of> record_by_id(std::int32_t id, std::int32_t warehouse = 0)
{
    Found<Of> found;
    found.id = id;
    found.warehouse = warehouse;
    found.result = ZRTGetArchFromREFRecID(Of::code, id, warehouse, found.bytes());
    return found;
}

template <class Of> bool has_record(const KeyValue<Of>& key)
{
    return ZRTKeyExists(Of::code, key.number, key.bytes());
}

// Id 0 adds a record. Answers the id.
template <class Of> Result store_record(const Record<Of>& record, std::int32_t id)
{
    return ZRTPutRecordFromRecID(Of::code, id, record.bytes());
}

template <class Of> Result store_record(const Filed<Of>& record)
{
    return ZRTPutArchFromREFRecID(Of::code, record.id, record.warehouse, record.bytes());
}

template <class Of> Result remove_record(const Filed<Of>& record)
{
    return ZRTDeleteRecordFromRecID(Of::code, record.id);
}

// ---- Cards with their rows, and with all that they post. ZRTDeleteArc deletes one.

enum class WhileOthersWrite { wait, give_up };  // that answers code::archive_busy

namespace database {
Result read_card_image(Code archive, std::int32_t number, CardImage& card);
Result check_card_image(Code archive, CardImage& card, WhileOthersWrite then);
Result add_card_image(Code archive, CardImage& card);
Result change_card_image(
    Code archive, std::int32_t number, const std::function<Result(CardImage&)>& change, CardImage& stored);
}

template <class Head, class Row> Result read_card(std::int32_t number, WholeCard<Head, Row>& card)
{
    database::CardImage image;
    const Result result = database::read_card_image(Head::code, number, image);
    if (result.ok())
        card = WholeCard<Head, Row>(image);
    return result;
}

// What a write would answer; nothing is stored. `as_stored`, if it is given, is the card as it would be then.
template <class Head, class Row>
Result check_card(const WholeCard<Head, Row>& card, WholeCard<Head, Row>* as_stored = nullptr,
    WhileOthersWrite then = WhileOthersWrite::wait)
{
    database::CardImage image = card.image();
    const Result result = database::check_card_image(Head::code, image, then);
    if (result.ok() && as_stored)
        *as_stored = WholeCard<Head, Row>(image);
    return result;
}

// A new card. It comes back as it was stored, with the numbers that it got. Answers its own number.
template <class Head, class Row> Result add_card(WholeCard<Head, Row>& card)
{
    database::CardImage image = card.image();
    const Result result = database::add_card_image(Head::code, image);
    if (result.ok())
        card = WholeCard<Head, Row>(image);
    return result;
}

// The same for a card of an archive that has no rows.
template <class Head> Result add_card(Record<Head>& card)
{
    database::CardImage image {{card.bytes().begin(), card.bytes().end()}, {}};
    const Result result = database::add_card_image(Head::code, image);
    if (result.ok())
        card = Record<Head>(image.head);
    return result;
}

// Changes a stored card as it is now, with all that it posts, whoever has it open in a window: the save of
// that window keeps what is changed here, but for fields that were typed there too. An answer of `change`
// other than success leaves the card as it was. Answers the card's number; key_not_found when it is gone.
//
//     change_card<DBEF::Stored>(number, [](auto& bill) { return bill.set(DBEF::in_list), 0; });
//
// A job that rests on all that a card says takes hold_card (norvo/cards/held_card.h) before it reads it.
template <class Head>
Result change_card(std::int32_t number, const std::function<Result(Record<Head>&)>& change)
{
    database::CardImage stored;
    const auto change_head = [&](database::CardImage& image) {
        Record<Head> head(image.head);
        const Result result = change(head);
        image.head.assign(head.bytes().begin(), head.bytes().end());
        return result;
    };
    return database::change_card_image(Head::code, number, change_head, stored);
}

// `stored`, if it is given, is the card as it was stored.
template <class Head, class Row>
Result change_card(std::int32_t number, const std::function<Result(WholeCard<Head, Row>&)>& change,
    WholeCard<Head, Row>* stored = nullptr)
{
    database::CardImage whole;
    const auto change_whole = [&](database::CardImage& image) {
        WholeCard<Head, Row> card(image);
        const Result result = change(card);
        image = card.image();
        return result;
    };
    const Result changed = database::change_card_image(Head::code, number, change_whole, whole);
    if (changed.ok() && stored)
        *stored = WholeCard<Head, Row>(whole);
    return changed;
}

// ---- Scans. One goes on in the order of its key whatever is written meanwhile.

namespace database {

// A scan of an archive that only the running program knows. Empty limits are none; `last` takes in all keys
// that begin with it.
class Walk {
public:
    Walk(Code archive, int key, ConstBytes first = {}, ConstBytes last = {}, std::int32_t warehouse = 0);
    ~Walk();
    Walk(const Walk&) = delete;
    Walk& operator=(const Walk&) = delete;

    std::int32_t next(RecordBytes record);  // its id; 0 at the end and after a failure
    Result result() const { return failure; }

private:
    std::int32_t scan = 0;
    Result failure;
};

}

// For one loop. It ends early when a record can't be read: ask for result() after it.
template <class Of> class Scan {
public:
    Scan(const KeyValue<Of>& first, const KeyValue<Of>& last, std::int32_t warehouse)
        : walk(Of::code, first.number, first.bytes(), last.bytes(), warehouse)
    {
        record.warehouse = warehouse;
    }

    struct Step {
        Scan* scan;
        Filed<Of>& operator*() const { return scan->record; }
        void operator++() const { scan->record.id = scan->walk.next(scan->record.bytes()); }
        bool operator==(std::default_sentinel_t) const { return scan->record.id == 0; }
    };
    Step begin()
    {
        ++Step {this};
        return {this};
    }
    std::default_sentinel_t end() const { return {}; }
    Result result() const { return walk.result(); }

private:
    database::Walk walk;
    Filed<Of> record;
};

// The records that have the value; scan(DBCF::by_name()) gives all.
template <class Of> Scan<Of> scan(const KeyValue<Of>& key, std::int32_t warehouse = 0)
{
    return {key, key, warehouse};
}

// From one value of a key to another, both included.
template <class Of>
Scan<Of> scan_between(const KeyValue<Of>& first, const KeyValue<Of>& last, std::int32_t warehouse = 0)
{
    return {first, last, warehouse};
}

template <class Of> Scan<Of> scan_from(const KeyValue<Of>& first)
{
    return {first, {}, 0};
}
