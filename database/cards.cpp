// A card with its rows, read and stored whole.
#include "database/calls.h"
#include "database/card_header.h"
#include "database/keys.h"
#include "database/postings/postings.h"
#include "kt4/base/memory.h"

namespace database {

static OwnedArchive rows_of(const Call& call)
{
    return {find_archive(call.owned.archive->rows), call.owned.home, call.owned.company};
}

// A card's rows lie side by side in their first key.
static std::string key_of_rows(const Archive& rows, std::int32_t head)
{
    std::string native(4, '\0');
    store_little<std::int32_t>(native.data(), head);
    return encode(key_of(rows, 1), native).value().from;
}

// Most cards have a few rows, so what is read at a time grows from here.
static constexpr int first_block = 8;
static constexpr int longest_block = 256;

static std::vector<std::int32_t> row_ids(Call& call, std::int32_t head)
{
    const OwnedArchive rows = rows_of(call);
    if (!rows.archive)
        return {};
    std::vector<std::int32_t> ids;
    const std::string key = key_of_rows(*rows.archive, head);
    Entry last = before(key);
    for (int count = first_block;; count = std::min(2 * count, longest_block)) {
        const auto entries = call.file.entries_after(rows, 1, last, count);
        for (const Entry& entry : entries) {
            if (!entry.key.starts_with(key))
                return ids;
            ids.push_back(entry.id);
        }
        if (std::ssize(entries) < count)
            return ids;
        last = entries.back();
    }
}

static void read_rows(Call& call, std::int32_t head, CardImage& card)
{
    const OwnedArchive rows = rows_of(call);
    if (!rows.archive)
        return;
    const std::string key = key_of_rows(*rows.archive, head);
    Entry last = before(key);
    Page page;
    for (int count = first_block;; count = std::min(2 * count, longest_block)) {
        call.file.read_after(rows, 1, last, count, page);
        for (std::size_t i = 0; i < page.size(); ++i) {
            if (!page.key(i).starts_with(key))
                return;
            const ConstBytes row = page.record(i);
            card.rows.emplace_back(row.begin(), row.end());
        }
        if (page.size() < static_cast<std::size_t>(count))
            return;
        last = page.entry(page.size() - 1);
    }
}

std::optional<CardImage> stored_card(Call& call, std::int32_t number)
{
    CardImage card;
    if (!call.file.read(call.owned, number, card.head))
        return {};
    try {
        read_rows(call, number, card);
    } catch (const LeaveException&) {
        // Perhaps it is a row of the next card that is damaged.
        card.rows.clear();
        for (const std::int32_t row : row_ids(call, number))
            card.rows.push_back(call.file.listed_record(rows_of(call), row));
    }
    return card;
}

static CardImage card_to_change(Call& call, std::int32_t number)
{
    auto card = stored_card(call, number);
    if (!card)
        Kt2ExcLeave(code::write_refused, 0);
    return std::move(*card);
}

static void number_rows(std::int32_t number, CardImage& card)
{
    if (card.rows.size() > INT16_MAX)
        Kt2ExcLeave(code::request_too_large, 0);
    RecordRef<CardHeader>(card.head).set(any_card::number, number).set(card_header::rows, card.rows.size());
    for (int place = 0; auto& row : card.rows)
        RecordRef<RowHeader>(row).set(row_header::card, number).set(row_header::place, ++place);
}

// A posting finds the rows numbered, and may add some.
static void post_card(Call& call, std::int32_t number, const CardImage* before, CardImage& after)
{
    number_rows(number, after);
    post(call, before, &after);
    number_rows(number, after);
}

// Rows take over the record ids of those before them, as far as these go.
static void write_rows(Call& call, const std::vector<std::int32_t>& ids, const CardImage& card)
{
    Call rows = call.on(rows_of(call));
    for (std::size_t i = 0; i < card.rows.size(); ++i) {
        if (i >= ids.size())
            add_record(rows, 0, card.rows[i], request::add_record);
        else if (const auto old = call.file.listed_record(rows.owned, ids[i]); old != card.rows[i])
            change_record(rows, ids[i], old, card.rows[i], request::write_record);
    }
    if (card.rows.size() < ids.size())
        drop_records(rows, std::span(ids).subspan(card.rows.size()), request::delete_record);
}

std::int32_t add_card(Call& call, CardImage& card)
{
    const std::int32_t counted = take_card_number(call, card.head);
    const std::int32_t number = counted != 0 ? counted : call.file.next_id(call.owned);
    post_card(call, number, nullptr, card);
    add_record(call, number, card.head, request::write_new);
    write_rows(call, {}, card);
    card.head = call.file.listed_record(call.owned, number);
    return number;
}

void change_card(Call& call, std::int32_t number, CardImage& card)
{
    const CardImage before = card_to_change(call, number);
    post_card(call, number, &before, card);
    store_card(call, number, card);
    card.head = call.file.listed_record(call.owned, number);
}

void store_card(Call& call, std::int32_t number, CardImage& card)
{
    number_rows(number, card);
    change_record(
        call, number, call.file.listed_record(call.owned, number), card.head, request::write_existing);
    write_rows(call, row_ids(call, number), card);
}

void remove_card(Call& call, std::int32_t number)
{
    const CardImage before = card_to_change(call, number);
    post(call, &before, nullptr);
    drop_cards(call, {&number, 1}, request::delete_card);
}

void drop_cards(Call& call, std::span<const std::int32_t> numbers, std::int32_t action)
{
    std::vector<std::int32_t> rows;
    for (const std::int32_t number : numbers) {
        std::ranges::copy(row_ids(call, number), std::back_inserter(rows));
        drop_notes(call, number);
    }
    if (!rows.empty()) {
        Call row_call = call.on(rows_of(call));
        drop_records(row_call, rows, request::delete_record);
    }
    drop_records(call, numbers, action);
}

}
