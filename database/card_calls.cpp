// Cards: a master record with its rows, checked first and written in a second call. The write repeats the
// whole check, for there is time between the two.
#include "database/calls.h"
#include "database/marks.h"
#include "database/merge.h"
#include "database/postings.h"
#include "database/references.h"

#include "kt4/base/memory.h"

#include <algorithm>
#include <utility>

namespace database {

static constexpr std::size_t declared_rows_place = 22;

static OwnedArchive rows_of(const Call& call)
{
    const Archive* rows = call.owned.archive->rows ? find_archive(call.owned.archive->rows) : nullptr;
    return {rows, call.owned.home, call.owned.company};
}

static std::string head_key(std::int32_t head)
{
    std::string key(4, '\0');
    store_little<std::int32_t>(key.data(), head);
    return key;
}

static std::vector<std::int32_t> row_ids(Call& call, std::int32_t head)
{
    std::vector<std::int32_t> ids;
    if (const OwnedArchive rows = rows_of(call); rows.archive)
        call.file.each(
            rows, 1, head_key(head), [&](const Entry& entry, std::int32_t) { ids.push_back(entry.id); });
    return ids;
}

std::int32_t read_card(Call& call)
{
    const std::size_t start = call.reply.size();
    const std::int32_t head = call.ask.record;
    if (!call.file.read(call.owned, head, call.reply))
        return code::key_not_found;
    if (call.engine.locks.holder(call.owned, head) == call.session.id)
        call.session.seen[place_of(call.owned, head)].assign(
            call.reply.begin() + static_cast<std::ptrdiff_t>(start), call.reply.end());
    call.answer.variant = 0;
    call.answer.masters = 1;
    call.answer.master_length = call.owned.archive->length;
    const OwnedArchive rows = rows_of(call);
    if (!rows.archive)
        return 0;
    const auto ids = row_ids(call, head);
    for (const std::int32_t row : ids)
        call.file.read(rows, row, call.reply);
    call.answer.rows = static_cast<std::int16_t>(ids.size());
    call.answer.row_length = rows.archive->length;
    return 0;
}

// A card as it arrived, cut into records of their stored lengths.
struct Card {
    std::vector<std::byte> master;
    std::vector<std::vector<std::byte>> rows;
};

static Card card_given(const Call& call)
{
    const Header& ask = call.ask;
    const OwnedArchive rows = rows_of(call);
    const std::int64_t expected
        = std::int64_t {ask.master_length} + std::int64_t {ask.rows} * std::int64_t {ask.row_length};
    const bool fits = has_card_header(*call.owned.archive) && ask.master_length > 0
        && ask.master_length <= call.owned.archive->length && ask.rows >= 0 && ask.row_length >= 0
        && expected <= static_cast<std::int64_t>(call.data.size())
        && (ask.rows == 0 || (rows.archive && ask.row_length <= rows.archive->length));
    if (!fits)
        Kt2ExcLeave(bad_argument, 0);
    Card card;
    const auto cut = [&](std::size_t at, std::int32_t length, std::size_t stored) {
        std::vector<std::byte> record(stored);
        std::ranges::copy(call.data.subspan(at, static_cast<std::size_t>(length)), record.begin());
        return record;
    };
    card.master = cut(0, ask.master_length, call.owned.archive->length);
    for (std::int32_t row = 0; row < ask.rows; ++row)
        card.rows.push_back(cut(static_cast<std::size_t>(ask.master_length + row * ask.row_length),
            ask.row_length, rows.archive->length));
    store_little<std::int32_t>(card.master.data() + declared_rows_place, ask.rows);
    return card;
}

static bool held_by_another(Call& call, std::int32_t head)
{
    const std::int32_t holder = call.engine.locks.holder(call.owned, head);
    return holder != 0 && holder != call.session.id;
}

std::int32_t check_card(Call& call)
{
    const Card card = card_given(call);
    const bool is_new = (call.ask.operation & ~request::check_only) == request::check_new;
    if (!is_new && (!call.file.exists(call.owned, call.ask.record) || held_by_another(call, call.ask.record)))
        return code::write_refused;
    const std::int32_t own = is_new ? 0 : call.ask.record;
    return call.file.keys_are_free(call.owned, own, card.master) ? 0 : key_refusal(*call.owned.archive);
}

// Rows take over the record ids of those before them, as far as these go.
static void write_rows(Call& call, std::int32_t head, const std::vector<std::int32_t>& ids, Card card)
{
    auto& given = card.rows;
    Call rows = call.on(rows_of(call));
    for (std::size_t i = 0; i < given.size(); ++i) {
        store_little<std::int32_t>(given[i].data(), head);
        store_little<std::int16_t>(given[i].data() + 4, static_cast<std::int16_t>(i + 1));
        post_head_to_row(*call.owned.archive, card.master, given[i]);
        if (i >= ids.size())
            add_record(rows, 0, std::move(given[i]), request::add_record);
        else if (const auto old = call.file.record(rows.owned, ids[i]); old && *old != given[i])
            change_record(rows, ids[i], *old, std::move(given[i]), request::write_record);
    }
    for (std::size_t i = given.size(); i < ids.size(); ++i)
        drop_record(rows, ids[i], request::delete_record);
}

std::int32_t write_new_card(Call& call)
{
    Card card = card_given(call);
    const std::int32_t head = add_record(call, take_number(call), card.master, request::write_new);
    write_rows(call, head, {}, std::move(card));
    adopt_notes(call, head);
    call.answer.record = head;
    call.answer.number = head;
    return 0;
}

std::int32_t rewrite_card(Call& call)
{
    const std::int32_t head = call.ask.record;
    Card card = card_given(call);
    const auto current = call.file.record(call.owned, head);
    if (!current || held_by_another(call, head))
        return code::write_refused;
    // What others changed since this session read the card under its lock stays.
    if (const auto seen = call.session.seen.find(place_of(call.owned, head));
        seen != call.session.seen.end()) {
        std::vector<std::byte> merged
            = merge_changes(*call.owned.archive, *current, seen->second, card.master);
        call.knows_when_written(seen->second, std::exchange(card.master, std::move(merged)));
    }
    change_record(call, head, *current, card.master, request::write_existing);
    write_rows(call, head, row_ids(call, head), std::move(card));
    return 0;
}

// ---- Deletion

static constexpr std::int32_t ask_stronger = 3;

std::int32_t ask_delete(Call& call)
{
    if (!call.file.exists(call.owned, call.ask.record))
        return code::write_refused;
    if (held_by_another(call, call.ask.record))
        return code::locked_by_another;
    return cards_that_go_with(call.engine, {call.owned, call.ask.record}) ? 0 : ask_stronger;
}

static void mark(Call& call, std::int32_t head, bool marked)
{
    const auto old = call.file.record(call.owned, head);
    if (!old)
        Kt2ExcLeave(code::write_refused, 0);
    std::vector<std::byte> record = *old;
    set_mark(record, Mark::greyed, marked);
    change_record(
        call, head, *old, std::move(record), marked ? request::delete_card : request::write_existing);
}

static void remove_card(Call& call, std::int32_t head, std::int32_t action)
{
    write_rows(call, head, row_ids(call, head), {});
    drop_notes(call, head);
    drop_record(call, head, action);
}

// Answers false, and does nothing, while others need the card.
static bool remove_unless_needed(Call& call, std::int32_t head)
{
    const auto going = cards_that_go_with(call.engine, {call.owned, head});
    if (!going)
        return false;
    for (const StoredCard& card : *going) {
        Call removal = call.on(card.owned);
        remove_card(removal, card.id, request::delete_card);
    }
    return true;
}

// A card that others refer to stays, marked, so that they can still name it.
std::int32_t delete_card(Call& call)
{
    constexpr std::int32_t remove_at_once = 43;
    const std::int32_t head = call.ask.record;
    if (held_by_another(call, head))
        return code::locked_by_another;
    if (call.ask.value != 0)
        remove_card(call, head, remove_at_once);
    else if (!remove_unless_needed(call, head))
        mark(call, head, true);
    return 0;
}

// Nobody waits for it, and the journal names no user. When it fails the card stays as it is, marked.
void remove_released_card(Engine& engine)
{
    const StoredCard card = engine.released.extract(engine.released.begin()).mapped();
    Session nobody;
    Header header;
    std::vector<std::byte> reply;
    Call call {engine, engine.file, nobody, header, {}, header, reply, card.owned, {}};
    const bool written = engine.file.write_lightly([&] {
        if (is_deleted(engine.file, card) && !held_by_another(call, card.id))
            remove_unless_needed(call, card.id);
    });
    if (!written)
        engine.released.clear();  // cards that name each other would release each other without end
}

std::int32_t restore_card(Call& call)
{
    mark(call, call.ask.record, false);
    return 0;
}

}
