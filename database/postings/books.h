// The company's books as a posting sees them, inside the transaction of the write that it belongs to.
//
// Nothing here answers an error: a failure, like refuse(), leaves the posting, and nothing of the write
// remains. While the books are open, rules::settings() are those of the writing session's company.
#pragma once

#include "database/filed.h"
#include "rules/settings.h"

#include <functional>
#include <optional>

namespace SYST {
struct Stored;
}
namespace TBXF {
struct Stored;
}

namespace database {

struct Call;

class Books {
public:
    explicit Books(Call& call);
    // For another posting of the same card, while these are open. It begins as they did.
    explicit Books(const Books& first);
    Books& operator=(const Books&) = delete;

    [[noreturn]] static void refuse(std::int32_t code);

    // Currency and decimals follow the fiscal year of what is posted. It is the current one at first.
    enum class Year { current, previous };
    void work_in(Year year);

    // ---- Single records. Their writes post nothing in turn, and leave no line in the journal of changes.

    template <class Of> std::optional<Filed<Of>> read(std::int32_t id, std::int32_t warehouse = 0)
    {
        Filed<Of> record;
        record.id = id;
        record.warehouse = warehouse;
        return read(Of::code, id, warehouse, record.bytes()) ? std::optional(record) : std::nullopt;
    }
    // The first that has the value.
    template <class Of> std::optional<Filed<Of>> find(const KeyValue<Of>& key, std::int32_t warehouse = 0)
    {
        Filed<Of> record;
        record.warehouse = warehouse;
        record.id = find(Of::code, key.number, key.value, warehouse, record.bytes());
        return record.id != 0 ? std::optional(record) : std::nullopt;
    }
    template <class Of> std::vector<Filed<Of>> all(const KeyValue<Of>& key, std::int32_t warehouse = 0)
    {
        std::vector<Filed<Of>> records;
        for (const std::int32_t id : ids(Of::code, key.number, key.value))
            if (const auto record = read<Of>(id, warehouse))
                records.push_back(*record);
        return records;
    }
    // From one value of a key to another, both included, until `visit` answers false. It may write.
    template <class Of, class Visit>
    void each(const KeyValue<Of>& first, const KeyValue<Of>& last, const Visit& visit)
    {
        Filed<Of> record;
        each(Of::code, first.number, first.value, last.value, record.bytes(), [&](std::int32_t id) {
            record.id = id;
            return visit(record);
        });
    }
    // Those that have the value, the last one first.
    template <class Of, class Visit> void each_backwards(const KeyValue<Of>& key, const Visit& visit)
    {
        each_id_backwards(Of::code, key.number, key.value, [&](std::int32_t id) {
            const auto record = read<Of>(id);
            return !record || visit(*record);
        });
    }
    template <class Of> std::int32_t add(const Record<Of>& record) { return add(Of::code, record.bytes()); }
    template <class Of> void write(const Filed<Of>& record)
    {
        write(Of::code, record.id, record.warehouse, record.bytes());
    }
    template <class Of> void remove(const Filed<Of>& record) { remove(Of::code, record.id); }

    // The company's own; blank where it has none. write() stores a changed one.
    Filed<SYST::Stored> status();
    // The status keeps the latest one; it is written only when this one is later.
    void note_last_date(const TypedField<SYST::Stored, holds::Date>& last, DayNumber date);
    Filed<TBXF::Stored> fixed_codes();

    // ---- Cards, which post in their turn. Another user's lock doesn't keep them from a posting.

    template <class Card> std::optional<Card> read_card(std::int32_t number)
    {
        const auto image = read_card(head_of(static_cast<Card*>(nullptr)), number);
        return image ? std::optional<Card>(std::in_place, *image) : std::nullopt;
    }
    // One without number is new, and takes the next of its archive. It comes back as it was stored.
    template <class Head, class Row> void write_card(WholeCard<Head, Row>& card)
    {
        card = WholeCard<Head, Row>(write_card(Head::code, card.image()));
    }
    // Only stores a card that exists, and posts nothing: for rows that follow from another card.
    template <class Head, class Row> void store_card(const WholeCard<Head, Row>& card)
    {
        store_card(Head::code, card.image());
    }
    template <class Head, class Row> void delete_card(const WholeCard<Head, Row>& card)
    {
        delete_card(Head::code, card.number());
    }
    // The same for a card of an archive that has no rows.
    template <class Head> void write_card(const Filed<Head>& card)
    {
        write_card(Head::code, {{card.bytes().begin(), card.bytes().end()}, {}});
    }
    template <class Head> void delete_card(const Filed<Head>& card) { delete_card(Head::code, card.id); }
    // Whether records of these archives name this card, one of the archive that is being posted, in any
    // company that shares it.
    bool is_named_in(std::int32_t number, std::initializer_list<Code> archives) const;
    // The books of each other company that shares the archive of the card being posted.
    void each_other_company(const std::function<void(Books&)>& visit);
    static void of_company(const Call& call, std::int32_t company, const std::function<void(Books&)>& visit);
    // Whether the card being posted is written by another's posting, and not by a user or a job.
    bool posts_for_another_card() const;

private:
    template <class Head, class Row> static constexpr Code head_of(WholeCard<Head, Row>*)
    {
        return Head::code;
    }

    bool read(Code archive, std::int32_t id, std::int32_t warehouse, stored::Place record);
    std::int32_t find(
        Code archive, int key, std::string_view value, std::int32_t warehouse, stored::Place record);
    std::vector<std::int32_t> ids(Code archive, int key, std::string_view value);
    void each(Code archive, int key, std::string_view first, std::string_view last, stored::Place record,
        const std::function<bool(std::int32_t id)>& visit);
    void each_id_backwards(
        Code archive, int key, std::string_view value, const std::function<bool(std::int32_t id)>& visit);
    std::int32_t add(Code archive, stored::ConstPlace record);
    void write(Code archive, std::int32_t id, std::int32_t warehouse, stored::ConstPlace record);
    void remove(Code archive, std::int32_t id);
    std::optional<CardImage> read_card(Code archive, std::int32_t number);
    CardImage write_card(Code archive, CardImage card);
    void store_card(Code archive, CardImage card);
    void delete_card(Code archive, std::int32_t number);
    Call on(Code archive, std::int32_t warehouse = 0) const;

    Call& call;
    rules::Settings settings;
    rules::UsedSettings used {settings};
};

}
