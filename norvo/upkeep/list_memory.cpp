/*
 * Finds the earlier state of a list that comes back and uses it to tell what somebody changed in
 * the list from what has changed on the cards since. The constructor picks that state into begun
 * and settles unclear decimal signs against it. For each line, join fills at_hand through compare,
 * then looks for the card and merges or refuses; note_taken works on the same at_hand, so it must
 * follow the join of its own line. What was taken, or is to stay deleted, gathers in taken until
 * keep_taken writes it out with begun.
 */
#include "norvo/upkeep/list_memory.h"

#include "common/arrivals.h"
#include "common/errors.h"
#include "database/archive.h"
#include "database/marks.h"
#include "database/records.h"
#include "norvo/cards/card_import.h"
#include "norvo/cards/rewritten_cells.h"
#include "norvo/upkeep/given_fields.h"
#include "records/DBEF.h"
#include "records/DBLP.h"
#include "records/DBMG.h"

#include <algorithm>

namespace norvo {

static constexpr char came = '+';  // behind the mark of a file from which lines have come back

ListMemory::ListMemory(const archinfo& archive, const FileSpec& file, ListFile& list)
    : kept(archive)
    , file(mark_of_list(file))
    , list(list)
    , told(kept.told_by(list))
    , codes(kept, begun, list)
{
    // This goes first, because learn_numbers compares the list with the lines of begun.
    find_begun();
    if (!has_left())
        return;
    learn_numbers();
    codes.learn();
}

// ---- Which one has come back

// Most lines were the same in all of them.
std::size_t ListMemory::differences(const KnownList& known, std::span<Compared> lines) const
{
    std::size_t different = 0;
    for (Compared& line : lines) {
        const auto one = known.lines.find(line.key);
        const std::string_view text = one == known.lines.end() ? std::string_view() : one->second.text;
        // The hash of the text last compared stays with the line. Where the next known list has
        // the same text under this key, the count is used again and no records are built.
        if (const std::size_t with = std::hash<std::string_view>()(text); with != line.with) {
            const std::vector<std::byte> says = kept.record_of(line.text), left = kept.record_of(text);
            line.with = with;
            line.different = static_cast<std::size_t>(std::ranges::count_if(told, [&](const Field& field) {
                return !is_same(field, says, left) && !is_rewritten(field, says, left);
            }));
        }
        different += line.different;
    }
    return different;
}

std::vector<ListMemory::Compared> ListMemory::compared_lines() const
{
    std::vector<Compared> lines;
    list.each_record([&](ConstBytes line) {
        lines.push_back({kept.key_of(line), kept.text_of({.record = {line.begin(), line.end()}})});
    });
    return lines;
}

// What they were when they left tells how the sheet writes them.
void ListMemory::learn_numbers()
{
    if (!list.has_unclear_numbers())
        return;
    // The trials below write into list.type.decimals, so the old value is needed for a tie.
    const DecimalSigns unclear = list.type.decimals;
    const auto differences_with = [&](const DecimalSigns& signs) {
        list.type.decimals = signs;
        // The lines are read anew for each trial, as their texts depend on the signs just set.
        std::vector<Compared> lines = compared_lines();
        std::erase_if(lines, [this](const Compared& line) { return !begun.lines.contains(line.key); });
        return differences(begun, lines);
    };
    const DecimalSigns with_comma {.comma = true}, with_point {.point = true};
    const std::size_t comma = differences_with(with_comma);
    const std::size_t point = differences_with(with_point);
    // The reading with fewer differences wins: 0 with a comma against 12 with a point gives the
    // comma. Equal counts prove nothing and leave the signs unclear.
    list.type.decimals = comma < point ? with_comma : point < comma ? with_point : unclear;
}

// Else its name alone says that it has left, and a person may call his own list so.
bool ListMemory::has_columns_of_export() const
{
    const auto all
        = std::ranges::count_if(kept.fields, [this](const Field& field) { return kept.can_change(field); });
    // Prices have so few columns that whoever types some gives them all.
    const bool is_typed = kept.archive.code == DBLP::code && list.has_titles;
    // Without ids, a list counts as exported when it tells as many fields as can be changed. For
    // prices with titles that isn't enough, and the ids must be there.
    return list.has_ids || (!is_typed && std::ssize(told) == all);
}

void ListMemory::find_begun()
{
    const bool is_exported = has_columns_of_export();
    // begun stays empty here, so no line of such a list is measured against an earlier one.
    if (list.deletes_cards() && list.has_cards() && !is_exported)
        return;  // somebody's own list of codes, whatever he calls it
    std::vector<Compared> lines;
    std::size_t least = 0;
    bool has_same_name = false;
    const auto has_its_name = [this](std::string_view known) {
        // Half of the mark is enough to be a candidate: of 16 characters, the first 8. The whole
        // mark is asked for in is_same below.
        return known.starts_with(std::string_view(file).substr(0, file.size() / 2));
    };
    KnownLists lists(kept.archive.code, kept.columns, [&](std::string_view known) {
        // Lists that have come back under another name are left out, unless this one deletes
        // cards.
        const bool is_of_others = known.ends_with(came) && !list.deletes_cards();
        return known != of_other_programs && (has_its_name(known) || (is_exported && !is_of_others));
    });
    for (KnownList known; (!list.goes_on || list.goes_on(0)) && lists.next(known);) {
        // Both answers are needed after known may have been moved into begun, so they are worked
        // out before.
        const bool is_same = known.file.starts_with(file);
        const bool has_name = has_its_name(known.file);
        // The first candidate is taken without comparing. The lines are read when a second one
        // turns up, and the first gets its count then.
        if (!begun.lines.empty() && lines.empty()) {
            lines = compared_lines();
            least = differences(begun, lines);
        }
        const std::size_t different = lines.empty() ? 0 : differences(known, lines);
        // Who has changed some cells there may have put them back.
        const bool may_be_same = different > 0 || !has_same_name || begun.file.ends_with(came);
        // Say begun has the name, isn't one that came back, and differs in 3 cells. Another list
        // that differs in 1 replaces it, but one that differs in 0 doesn't.
        const bool is_nearer = different < least && may_be_same;
        if (begun.lines.empty() || is_nearer || (has_name && !has_same_name && different == least)) {
            begun = std::move(known);
            least = different;
        }
        has_same_name |= has_name;
        if (is_same)
            break;
    }
}

std::vector<std::byte> ListMemory::as_it_left(ConstBytes line) const
{
    Line left;
    return kept.read(begun, kept.key_of(line), left) ? left.record : std::vector<std::byte>();
}

// ---- Its lines

static constexpr std::int32_t stays_deleted = -1;  // in place of the card's number

static bool is_there(Code archive, std::int32_t card, std::size_t length)
{
    std::vector<std::byte> record(length);
    // The test for above 0 keeps stays_deleted, which is -1, from being looked up as a record
    // number.
    return card > 0 && ZRTGetRecordFromRecID(archive, card, record).ok();
}

// Beside a card's own line, or where two say different things, a changed one may be a copy whose code
// somebody has forgotten.
std::set<std::string> ListMemory::find_copied()
{
    std::set<std::string> found;
    std::map<std::string, std::size_t> texts;
    std::vector<std::byte> record;
    list.each_record([&](ConstBytes line) {
        record.assign(line.begin(), line.end());
        const KnownCard known = codes.find(line, told);
        // The code that was found goes into the copy before its key is made, so that a line with a
        // lost or altered code is counted under its own card.
        if (!known.code.empty())
            stored::put_text(kept.code.in(std::span(record)), known.code);
        const std::string key = kept.key_of(record);
        const auto left = begun.lines.find(key);
        if (left == begun.lines.end() || (!known.code.empty() && !known.is_sure))
            return;
        const std::size_t text = std::hash<std::string>()(kept.text_of({.record = record}));
        // A key gets in when one of its lines is as it left, or when two changed lines differ. Two
        // changed lines with equal text don't put it in. Keys of single unchanged lines get in
        // too, which does no harm, as join asks about changed lines.
        if (codes.is_as_it_left(record, told, left->second.text)
            || texts.try_emplace(key, text).first->second != text)
            found.insert(key);
    });
    return found;
}

bool ListMemory::is_copied(const std::string& key)
{
    // Finding them takes a pass over the whole list, so it waits for the first changed line and is
    // done once.
    if (!copied)
        copied = find_copied();
    return copied->contains(key);
}

// What the line says otherwise than the list when it left.
void ListMemory::compare(std::span<std::byte> line, std::span<const Field> given)
{
    at_hand = {.key = kept.key_of(line)};
    at_hand.is_known = kept.read(begun, at_hand.key, at_hand.left);
    at_hand.is_changed = !at_hand.is_known;
    // says starts as what left, so that fields the list doesn't give keep their old values when it
    // is noted.
    at_hand.says = at_hand.left;
    const ConstBytes left = at_hand.left.record;
    for (const Field& field : given) {
        // A cell that was merely written in another way gets its old value back, and the test
        // below then finds no change in it.
        if (is_rewritten(field, line, left))
            field.copy(left, line);
        if (!kept.has(field) || is_same(field, line, left))
            continue;
        const bool can_change = kept.can_change(field);
        // In a known line, a field that can't be changed keeps its old value in says. It still
        // counts as touched, but doesn't make the line a changed one.
        if (can_change || !at_hand.is_known)
            field.copy(line, at_hand.says.record);
        at_hand.touched.push_back(field);
        at_hand.is_changed |= can_change;
    }
}

// A new line has a code that somebody has given to another card here since.
bool ListMemory::is_of_another(ConstBytes line, std::span<const Field> given, ConstBytes card) const
{
    // Without the columns of an export, a code that exists already may well be meant for that
    // card, so nothing is refused.
    if (card.empty() || kept.archive.code == DBLP::code || !is_among(given, kept.code)
        || !has_columns_of_export())
        return false;
    const Field* const name = name_field(kept.archive);
    return name && is_among(given, *name) && !is_same(*name, line, card);
}

static constexpr std::int32_t passed_over = 1;  // see CardImport::join

Result ListMemory::join(std::span<std::byte> line, std::span<const Field> given, ConstBytes card, Code& at)
{
    // Everything below, and note_taken later, reads the at_hand that this fills.
    compare(line, given);
    if (!at_hand.is_known && is_of_another(line, given, card)) {
        at = name_field(kept.archive)->id;
        return refusal::code_taken;
    }
    if (!at_hand.is_known)
        return 0;
    if (at_hand.is_changed && is_copied(at_hand.key)) {
        at = kept.code.id;
        return refusal::code_stands_twice;
    }
    const Result found = look_for_card(card, at);
    return found != 0 || card.empty() ? found : keep_corrected(line, given, card, at);
}

// Of two such fields a list may have changed the other one.
static bool follows_another(Code archive, const Field& field)
{
    constexpr std::size_t instalment = DBEF::document.front().offset + DBEF::Document::instalment.offset;
    return archive == DBMG::code
        ? field.id == DBMG::sale_price.id || field.id == DBMG::price_with_vat.id
        : archive == DBEF::code && (field.id == DBEF::amount.id || field.offset == instalment);
}

// Then the card has worked out the other one.
bool ListMemory::says_one_of_two(ConstBytes line, ConstBytes card) const
{
    // Blank fields don't count, since two empty cells would agree without saying anything. If the
    // price agrees and the price with VAT doesn't, the latter is taken as worked out from the
    // former.
    return std::ranges::any_of(kept.fields, [&](const Field& field) {
        return follows_another(kept.archive.code, field) && !stored::is_blank(field, card)
            && is_same(field, line, card);
    });
}

// Its line may mean what the card was before somebody has worked on it, or another one with this code.
Result ListMemory::may_remove(ConstBytes line, ConstBytes card, Code& at) const
{
    // A line that isn't in begun gives an empty record, and there is nothing to hold against its
    // removal.
    const std::vector<std::byte> left = as_it_left(line);
    if (left.empty())
        return 0;
    const bool is_one_same = says_one_of_two(left, card);
    const auto changed = std::ranges::find_if(kept.fields, [&](const Field& field) {
        return kept.can_change(field) && !is_same(field, left, card)
            && !(is_one_same && follows_another(kept.archive.code, field));
    });
    if (changed == kept.fields.end())
        return 0;
    at = changed->id;
    return refusal::changed_since_left;
}

// It may have another code by now, or be deleted.
Result ListMemory::look_for_card(ConstBytes card, Code& at)
{
    const Code archive = kept.archive.code;
    const Line& left = at_hand.left;
    const bool is_marked_here = !card.empty() && database::is_deleted(*database::find_archive(archive), card);
    if (!at_hand.is_changed && is_marked_here && left.was_deleted)
        return passed_over;
    // No card has this code, but the record that left is still there, so it has another code now.
    // An unchanged line is passed over and counted; a changed one is refused.
    if (card.empty() && is_there(archive, left.card, left.record.size())) {
        at = key_field(kept.archive).id;
        changed_here += !at_hand.is_changed;
        return at_hand.is_changed ? refusal::changed_here_too : passed_over;
    }
    if (!brings_back && (card.empty() || (is_marked_here && !left.was_deleted))) {
        // False just for an unchanged line that was noted as staying deleted before.
        at_hand.is_deleted = left.card != stays_deleted || at_hand.is_changed;
        ++deleted_here;
        taken[at_hand.key] = {stays_deleted, kept.text_of(left)};
        return passed_over;
    }
    if (brings_back)
        taken.erase(at_hand.key);  // it isn't to stay deleted, also if it is refused now
    return 0;
}

Result ListMemory::keep_corrected(
    std::span<std::byte> line, std::span<const Field> given, ConstBytes card, Code& at)
{
    // This must be known before the loop, which copies values of the card into the line and would
    // make them agree.
    const bool is_one_same = says_one_of_two(line, card);
    bool has_taken_back = false;
    for (const Field& field : given) {
        const bool can_change = kept.can_change(field);
        if (!kept.has(field) || is_same(field, line, card))
            continue;
        // The list left this field alone, so the card has changed. With 10 when it left, 10 in the
        // line and 12 on the card, the line gets 12, unless takes_back lets the 10 stand.
        if (!is_among(at_hand.touched, field)) {
            const bool is_corrected
                = can_change && !(is_one_same && follows_another(kept.archive.code, field));
            const bool goes = is_corrected && takes_back(field);
            at_hand.has_corrected |= is_corrected;
            has_taken_back |= goes;
            // Without this copy, the old value in the line would undo the work done on the card.
            if (!goes)
                field.copy(card, line);
        } else if (can_change && !is_same(field, at_hand.left.record, card) && !takes_back(field)) {
            at = field.id;
            return refusal::changed_here_too;
        }
    }
    // Counts a line once, however many fields differ, and not if it brings changes of its own or
    // takes something back.
    changed_here += at_hand.has_corrected && !at_hand.is_changed && !has_taken_back;
    return 0;
}

void ListMemory::note_taken(std::int32_t card, bool has_told)
{
    if (!at_hand.is_changed)
        return;
    Line& says = at_hand.says;
    says.was_deleted = false;
    if (card != 0)
        says.card = card;
    std::vector<std::byte> now(says.record.size());
    const bool has_code = kept.code.type != item_type::text
        || stored::characters(kept.code.in(ConstBytes(says.record))).size() > 1;  // else it has got one
    if ((has_told || !has_code) && ZRTGetRecordFromRecID(kept.archive.code, says.card, now).ok()) {
        // Where the card still has the value that left, the change hasn't reached it. The noted
        // text then keeps the card's value, so that the difference shows again next time.
        for (const Field& field : at_hand.touched)
            if (has_told && field.is_same(now, at_hand.left.record))
                field.copy(now, says.record);
        // A line without a code was compared under a key that lacks it. The stored card has the
        // code by now, and the line is noted under that.
        if (!has_code)
            at_hand.key = kept.key_of(now);
    }
    taken[at_hand.key] = {says.card, kept.text_of(says)};
}

void ListMemory::leave_deleted_unasked()
{
    // Without these entries, what is kept doesn't say that their cards stay deleted.
    std::erase_if(taken, [](const auto& one) { return one.second.card == stays_deleted; });
}

Result ListMemory::keep_taken() const
{
    // With the sign behind it, the name still starts with the mark, so find_begun knows it as the
    // same list.
    return kept.keep(file + came, begun, taken);
}

}
