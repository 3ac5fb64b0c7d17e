// Cards: a master record with its rows, checked first and written in a second call. The write repeats the
// whole check, for there is time between the two.
#include "database/calls.h"
#include "database/marks.h"
#include "database/merge.h"
#include "database/postings/postings.h"
#include "database/postings/tables.h"
#include "database/references.h"

#include "kt4/base/memory.h"

#include <algorithm>
#include <utility>

namespace database {

static void answer_card(Call& call, const CardImage& card)
{
    call.answer.variant = 0;
    call.answer.masters = 1;
    call.answer.master_length = static_cast<std::int32_t>(card.head.size());
    call.answer.rows = static_cast<std::int16_t>(card.rows.size());
    if (const Code rows = call.owned.archive->rows)
        call.answer.row_length = find_archive(rows)->length;
    call.append(card.head);
    for (const auto& row : card.rows)
        call.append(row);
}

static std::vector<std::byte> in_one(const CardImage& card)
{
    std::vector<std::byte> bytes = card.head;
    for (const auto& row : card.rows)
        bytes.insert(bytes.end(), row.begin(), row.end());
    return bytes;
}

// For its next save. Who takes in the rows of others has read the head before, and goes on from that.
static void remember_card(Call& call, const CardImage& card)
{
    std::vector<std::byte>& seen = call.session.seen[place_of(call.owned, call.ask.record)];
    std::vector<std::byte> now = in_one(card);
    if (call.ask.option == request::rows_alone && !seen.empty())
        std::copy_n(seen.begin(), card.head.size(), now.begin());
    seen = std::move(now);
}

std::int32_t read_card(Call& call)
{
    const std::int32_t head = call.ask.record;
    const auto card = card_in_turn(call, head);
    if (!card)
        return code::key_not_found;
    if (call.engine.locks.holder(place_of(call.owned, head)) == call.session.id && !call.ask.beside_windows)
        remember_card(call, *card);
    answer_card(call, *card);
    return 0;
}

static CardImage card_given(const Call& call)
{
    constexpr std::int64_t most_filled_in = 1 << 16;  // where rows come much shorter than they are stored
    const Header& ask = call.ask;
    const Archive* rows = find_archive(call.owned.archive->rows);
    const std::int64_t expected
        = std::int64_t {ask.master_length} + std::int64_t {ask.rows} * std::int64_t {ask.row_length};
    const bool fits = has_card_header(*call.owned.archive) && ask.master_length > 0
        && ask.master_length <= call.owned.archive->length && ask.rows >= 0 && ask.row_length >= 0
        && expected <= static_cast<std::int64_t>(call.data.size())
        && (ask.rows == 0 || (rows && ask.row_length > 0 && ask.row_length <= rows->length));
    if (!fits
        || (rows
            && std::int64_t {ask.rows} * (rows->length - 2 * std::int64_t {ask.row_length}) > most_filled_in))
        Kt2ExcLeave(bad_argument, 0);
    CardImage card;
    const auto cut = [&](std::size_t at, std::int32_t length, std::size_t stored) {
        std::vector<std::byte> record(stored);
        std::ranges::copy(call.data.subspan(at, static_cast<std::size_t>(length)), record.begin());
        return record;
    };
    card.head = cut(0, ask.master_length, call.owned.archive->length);
    for (std::int32_t row = 0; row < ask.rows; ++row)
        card.rows.push_back(cut(static_cast<std::size_t>(ask.master_length + row * ask.row_length),
            ask.row_length, rows->length));
    return card;
}

static bool held_by_another(Call& call, std::int32_t head)
{
    const std::int32_t holder = call.engine.locks.holder(place_of(call.owned, head));
    return holder != 0 && holder != call.session.id;
}

// A job has read the card in the transaction in which it writes: nobody comes between. A window has read it
// under its lock, and what others changed in the head since then stays; their rows it must take in itself,
// and the head too where it says so.
static CardImage merged_card(Call& call)
{
    const std::int32_t head = call.ask.record;
    CardImage card = card_given(call);
    if (!call.file.exists(call.owned, head) || (!call.ask.beside_windows && held_by_another(call, head)))
        Kt2ExcLeave(code::write_refused, 0);
    const auto seen = call.session.seen.find(place_of(call.owned, head));
    if (call.ask.beside_windows || seen == call.session.seen.end())
        return card;
    const ConstBytes read = seen->second;
    const CardImage current = *stored_card(call, head);
    const std::size_t own = call.ask.option == takes_in_head ? 0 : card.head.size();
    if (!std::ranges::equal(read.subspan(own), ConstBytes(in_one(current)).subspan(own)))
        Kt2ExcLeave(code::rows_changed, 0);
    card.head = merge_changes(*call.owned.archive, current.head, read.first(card.head.size()), card.head);
    return card;
}

// The engine takes back what it writes. A program may ask what that was; a window asks again at its save.
std::int32_t check_card(Call& call)
{
    const bool is_new = (call.ask.operation & ~request::check_only) == request::check_new;
    CardImage card = is_new ? card_given(call) : merged_card(call);
    const std::int32_t own = is_new ? 0 : call.ask.record;
    const bool is_posted = has_postings(call.owned.archive->code);
    if (!is_posted && !call.file.keys_are_free(call.owned, own, card.head))
        return key_refusal(*call.owned.archive);
    if (is_posted && is_new)
        add_card(call, card);
    else if (is_posted)
        change_card(call, own, card);
    if (call.ask.beside_windows)
        answer_card(call, card);
    return 0;
}

std::int32_t write_new_card(Call& call)
{
    CardImage card = card_given(call);
    const std::int32_t head = add_card(call, card);
    adopt_notes(call, head);
    card.head = call.file.listed_record(call.owned, head);
    call.answer.record = head;
    call.answer.number = head;
    answer_card(call, card);
    return 0;
}

std::int32_t rewrite_card(Call& call)
{
    CardImage card = merged_card(call);
    change_card(call, call.ask.record, card);
    const RecordPlace place = place_of(call.owned, call.ask.record);
    if (!call.ask.beside_windows && call.session.seen.contains(place))
        call.knows_when_written(call.session.seen, place, in_one({card_given(call).head, card.rows}));
    if (!call.ask.beside_windows)
        end_lapsed_locks(call);
    answer_card(call, card);
    return 0;
}

// ---- Deletion

static constexpr std::int32_t ask_stronger = 3;

// Consolidation leaves the goods of an article, and no movement that names it: it stays as long as they do.
static std::optional<std::vector<StoredCard>> cards_that_may_go(Call& call, std::int32_t head)
{
    auto going = cards_that_go_with(call.engine, {call.owned, head});
    const auto has_goods = [&](const StoredCard& card) {
        Call there = call.on(card.owned);
        return card.owned.archive->code == DBMG::code && is_in_any_stock(there, card.id);
    };
    if (going && std::ranges::any_of(*going, has_goods))
        going.reset();
    return going;
}

std::int32_t ask_delete(Call& call)
{
    if (!call.file.exists(call.owned, call.ask.record))
        return code::write_refused;
    if (held_by_another(call, call.ask.record))
        return code::locked_by_another;
    if (!cards_that_may_go(call, call.ask.record))
        return ask_stronger;
    if (has_postings(call.owned.archive->code))  // they may refuse; the engine takes it back
        remove_card(call, call.ask.record);
    return 0;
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

// Answers false, and does nothing, while others need the card.
static bool remove_unless_needed(Call& call, std::int32_t head)
{
    const auto going = cards_that_may_go(call, head);
    if (!going)
        return false;
    for (const StoredCard& card : *going) {
        Call removal = call.on(card.owned);
        remove_card(removal, card.id);
    }
    return true;
}

// A card that others refer to stays, marked, so that they can still name it.
// Of many cards the numbers lie in the request's data, and all go at once.
static std::int32_t delete_cards(Call& call)
{
    constexpr std::int32_t remove_at_once = 43;
    std::vector<std::int32_t> numbers;
    for (ConstBytes rest = call.data; rest.size() >= sizeof(std::int32_t);
         rest = rest.subspan(sizeof(std::int32_t)))
        numbers.push_back(load_little<std::int32_t>(rest.data()));
    if (numbers.empty())
        numbers.push_back(call.ask.record);
    if (std::ranges::any_of(numbers, [&](std::int32_t number) { return held_by_another(call, number); }))
        return code::locked_by_another;
    drop_cards(call, numbers, remove_at_once);
    return 0;
}

std::int32_t delete_card(Call& call)
{
    if (call.ask.value != 0)
        return delete_cards(call);
    const std::int32_t head = call.ask.record;
    if (held_by_another(call, head))
        return code::locked_by_another;
    if (!remove_unless_needed(call, head))
        mark(call, head, true);
    return 0;
}

// Nobody waits for it, and the journal names no user. When it fails the card stays as it is, marked.
void remove_released_card(Engine& engine)
{
    const StoredCard card = engine.released.extract(engine.released.begin()).mapped();
    Session nobody;
    nobody.company = card.owned.company;
    Header header;
    std::vector<std::byte> reply;
    Call call {engine, engine.file, nobody, header, {}, header, reply, card.owned, {}};
    const bool written = engine.file.write_lightly([&] {
        if (is_deleted(engine.file, card) && !held_by_another(call, card.id))
            remove_unless_needed(call, card.id);
    });
    if (!written) {  // cards that name each other would release each other without end
        engine.released.clear();
        engine.unnamed.clear();
    }
}

std::int32_t restore_card(Call& call)
{
    mark(call, call.ask.record, false);
    return 0;
}

}
