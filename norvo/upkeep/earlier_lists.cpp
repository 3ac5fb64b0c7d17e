/*
 * Remembers for each card what lists have said of its fields and what the card then took, so that
 * a list which repeats itself doesn't undo a change made at the desk. join() merges a line with
 * the stored card and leaves its state in at_hand, before, news and card; note_taken() must follow
 * for the same line, after the store and before the next join(). What it notes goes into taken,
 * which read() prefers to the known lists.
 */
#include "norvo/upkeep/earlier_lists.h"

#include "database/records.h"
#include "norvo/cards/card_import.h"
#include "norvo/cards/rewritten_cells.h"
#include "norvo/upkeep/given_fields.h"
#include "records/DBLP.h"

#include <algorithm>
#include <utility>

namespace norvo {

EarlierLists::EarlierLists(const archinfo& archive)
    : kept(archive)
    , known(kept.of_others())
{
}

// A field's place, then both values.
EarlierLists::Told EarlierLists::read(const std::string& key) const
{
    const std::vector<std::byte> blank = kept.record_of({});
    Told told {.said = blank, .taken = blank};
    const auto now = taken.find(key);  // a card's two sites have a line each
    const auto line = known.lines.find(key);
    const std::string_view text = now != taken.end() ? std::string_view(now->second.text)
        : line != known.lines.end()                  ? std::string_view(line->second.text)
                                                     : std::string_view();
    // A told field takes 1 + 2 * length characters, an untold one just its flag: with a length of
    // 3 that is 7 against 1. Both this and text_of() walk kept.fields, so its order and lengths
    // must be the same for both.
    std::size_t at = 0;
    for (const Field& field : kept.fields) {
        if (at >= text.size() || text[at++] != '1')
            continue;
        for (std::vector<std::byte>* const record : {&told.said, &told.taken})
            at += text.copy(reinterpret_cast<char*>(record->data()) + field.offset, field.length, at);
        told.fields.push_back(field);
    }
    return told;
}

std::string EarlierLists::text_of(const Told& told) const
{
    std::string text;
    for (const Field& field : kept.fields) {
        const bool is_told = is_among(told.fields, field);
        text += is_told ? '1' : '0';
        if (is_told)
            for (const std::vector<std::byte>* const record : {&told.said, &told.taken})
                text.append(reinterpret_cast<const char*>(record->data()) + field.offset, field.length);
    }
    return text;
}

bool EarlierLists::have_brought(const Field& field, ConstBytes card) const
{
    const Told told = read(kept.key_of(card));
    // True only while the card still holds what it took from the list; a later change at the desk
    // ends that.
    return is_among(told.fields, field) && is_same(field, card, told.taken);
}

void EarlierLists::join(std::span<std::byte> line, std::span<const Field> given, ConstBytes stored)
{
    const bool is_new = stored.empty();
    at_hand = is_new ? read({}) : read(kept.key_of(stored));
    before = is_new ? kept.record_of({}) : std::vector<std::byte>(stored.begin(), stored.end());
    news.clear();
    bool is_changed = is_new;
    has_corrected = false;
    for (const Field& field : given) {
        if (!kept.can_change(field))
            continue;
        const ConstBytes said = at_hand.said;
        const bool says_the_same = is_among(at_hand.fields, field)
            && (is_same(field, line, said) || is_rewritten(field, line, said));
        // If the list said 10, the card took 10 and now holds 12, another 10 counts as corrected
        // at the desk. The 12 is put into the line, unless takes_back() lets the list win. Had the
        // list said 11, that would be news and would go in.
        const bool is_corrected
            = says_the_same && !is_same(field, stored, at_hand.taken) && !is_same(field, stored, line);
        has_corrected |= is_corrected;
        if (says_the_same && !(is_corrected && takes_back(field))) {
            field.copy(stored, line);
            continue;
        }
        is_changed |= !is_new && !is_same(field, line, stored);
        field.copy(line, at_hand.said);
        news.push_back(field);
    }
    // Counts cards, not fields, and only those where the line brings no other change.
    changed_here += has_corrected && !is_changed;
    const bool is_stored_as_it_is = is_new || kept.archive.code == DBLP::code;
    const ConstBytes now = is_stored_as_it_is ? ConstBytes(line) : stored;
    card.assign(now.begin(), now.end());
}

// The next person may be allowed to change it.
bool EarlierLists::was_left_out(const Field& field) const
{
    // The card had 10, the list said 12 and the card still has 10 after the store: the 12 was left
    // out. If it has 11 instead, the value was adjusted and counts as taken.
    const ConstBytes now = field.in(ConstBytes(card));
    return holds_the_same(field, now, field.in(ConstBytes(before)))
        && !holds_the_same(field, now, field.in(ConstBytes(at_hand.said)));
}

void EarlierLists::note_taken(std::int32_t number)
{
    if (news.empty())
        return;
    // The card is read again because the store may have altered or dropped values. If that fails
    // nothing is noted, and the list's values count as new next time.
    if (number != 0 && !ZRTGetRecordFromRecID(kept.archive.code, number, card).ok())
        return;
    for (const Field& field : news) {
        field.copy(card, at_hand.taken);
        // Removed first so that a field isn't there twice; one that was left out stays removed,
        // and the next list can offer the same value again.
        std::erase_if(at_hand.fields, [&](const Field& told) { return told.id == field.id; });
        if (!was_left_out(field))
            at_hand.fields.push_back(field);
    }
    taken[kept.key_of(card)].text = text_of(at_hand);
}

}
