/*
 * Checks whether the codes on a card and in its rows name records that exist and aren't marked as
 * deleted, and refuses the card for the first that fails. deleted_code leads: it has are_there
 * note what the card held when it was read, then asks missing about the card and row by row.
 * missing takes the places from places_in and the answers from fate_of, and both are remembered in
 * NamedCodes. refuse_deleted_code makes a refusal of the result, at the field if the window shows
 * it, else in words.
 */
#include "norvo/cards/named_codes.h"

#include "common/errors.h"
#include "database/archive.h"
#include "database/client.h"
#include "database/marks.h"
#include "kt4/base/integer.h"
#include "kt4/base/record.h"
#include "norvo/cards/card.h"
#include "norvo/cards/card_forms.h"
#include "norvo/cards/codes.h"
#include "norvo/cards/rows.h"
#include "norvo/session/alerts.h"

#include <algorithm>

namespace norvo {

// ---- Where a record has them

const std::vector<NamedCodes::Place>& NamedCodes::places_in(Code archive)
{
    // The places are gathered once for an archive. Later calls run both loops over nothing and
    // return what is there.
    const auto [found, is_new] = places.try_emplace(archive);
    std::vector<Place>& all = found->second;
    const database::Archive& own = *database::find_archive(archive);
    for (const database::Reference& reference : is_new ? own.references : decltype(own.references)()) {
        const auto same
            = std::ranges::find(all, reference.offset, [](const Place& place) { return place.field.offset; });
        // Two references at one offset mean that the code may be of either archive. They make one
        // place, and `missing` is content with a card in one of them.
        if (same != all.end()) {
            same->archives.push_back(reference.archive);
            continue;
        }
        const auto field = std::ranges::find(own.fields, reference.offset, &Field::offset);
        all.push_back(
            {field == own.fields.end() ? Field {.offset = reference.offset} : *field, {reference.archive}});
    }
    // Integers that name a record by its number are added only on request, and only where
    // archive_of_numbers knows an archive for them.
    const bool has_numbers = is_new && numbers == Numbers::count;
    for (const Field& field : has_numbers ? own.fields : decltype(own.fields)())
        if (const Code numbered = field.type == item_type::integer ? archive_of_numbers(field.id) : 0)
            all.push_back({field, {numbered}});
    return all;
}

static ConstBytes code_in(ConstBytes record, const Field& field, Code archive)
{
    // The length is that of the named archive's key, not the field's, so that the bytes fit the
    // key they are looked up with.
    const auto length = database::key_of(*database::find_archive(archive), 1).segments[0].length;
    return record.subspan(field.offset, length);
}

static bool names_nothing(const Field& field, ConstBytes code)
{
    // Descriptions and "the other rows" begin so.
    constexpr std::byte special {'#'};
    return field.type == item_type::integer ? is_zero(code)
                                            : stored::is_blank(code, item_type::text) || code[0] == special;
}

// ---- Whether they are there

NamedCodes::Fate NamedCodes::fate_of(Code archive, ConstBytes code)
{
    // The code is entered as there before the read, and only a missing key or a deleted card
    // changes that. A read that fails for another reason therefore doesn't refuse the card.
    const auto [place, is_new]
        = known.try_emplace({archive, std::vector(code.begin(), code.end())}, Fate::there);
    if (!is_new)
        return place->second;
    const database::Archive& own = *database::find_archive(archive);
    std::vector<std::byte> card(own.length);
    const Result read = ZRTGetRecordFromKey(archive, 1, code, card);
    if (read == database::code::key_not_found)
        place->second = Fate::gone;
    else if (read.ok() && is_deleted(own, card))
        place->second = Fate::marked;
    return place->second;
}

// Has to run before `missing`, because try_emplace leaves a known fate as it is. The codes noted
// here then pass without being looked up, so a card can still be stored when a code it already had
// has since been deleted.
void NamedCodes::are_there(Code archive, ConstBytes record)
{
    for (const Place& place : places_in(archive))
        for (const Code in : place.archives) {
            const ConstBytes code = code_in(record, place.field, in);
            known.try_emplace({in, std::vector(code.begin(), code.end())}, Fate::there);
        }
}

std::optional<NamedCode> NamedCodes::missing(Code archive, ConstBytes record, const Wants& wants_unmarked)
{
    for (const Place& place : places_in(archive)) {
        const auto code = [&](Code in) { return code_in(record, place.field, in); };
        const Code first = place.archives.front();
        if (names_nothing(place.field, code(first)))
            continue;
        // The best fate of the place's archives counts, for which std::min needs Fate in the order
        // there, marked, gone. Gone from one and marked in the other makes marked; once it is
        // there, no more are asked.
        Fate fate = Fate::gone;
        for (const Code in : place.archives)
            if (fate != Fate::there)
                fate = std::min(fate, fate_of(in, code(in)));
        // A marked card is refused only in a field for which wants_unmarked says so. Without that
        // function it passes.
        if (fate == Fate::there || (fate == Fate::marked && !(wants_unmarked && wants_unmarked(place.field))))
            continue;
        return NamedCode {.field = place.field,
            .archive = first,
            .code = place.field.type == item_type::integer
                ? std::to_string(load_little<std::int16_t>(code(first).data()))
                : stored::text(code(first)),
            .is_marked = fate == Fate::marked};
    }
    return {};
}

// ---- On a card

std::int32_t NamedCode::refusal() const
{
    return is_marked ? refusal::code_deleted : unknown_code(archive);
}

std::optional<NamedCode> deleted_code(Code archive, Card& card, Card& as_read, const WasTyped& was_typed)
{
    const database::Archive* const stored = database::find_archive(archive);
    if (!stored)
        return {};
    NamedCodes codes;
    if (!card.is_new()) {
        codes.are_there(archive, as_read.bytes());
        for (const auto& row : as_read.all_rows())
            codes.are_there(stored->rows, row);
    }
    const auto typed_in
        = [&](int row) { return [&was_typed, row](const Field& field) { return was_typed(field, row); }; };
    auto gone = codes.missing(archive, card.bytes(), typed_in(0));
    // Row 0 stands for the card itself, and its rows count from 1. They are looked at only until
    // something is found, so the first in order is reported.
    for (int row = 1; !gone && row <= card.rows(); ++row) {
        gone = codes.missing(stored->rows, card.row(row), typed_in(row));
        if (gone)
            gone->row = row;
    }
    return gone;
}

std::int32_t refuse_in_words(const CardLogic& logic, const NamedCode& gone)
{
    // Without a window the caller gets the reason itself. With one the person is told here, and
    // the answer is `cancelled`.
    if (!logic.window)
        return gone.refusal();
    const std::string where = gone.row ? "nella riga " + std::to_string(gone.row) + " " : "";
    const std::string code = gone.code + " (" + std::string(database::find_archive(gone.archive)->name) + ")";
    ignore(tell_failure(
               gone.refusal(), "La scheda non è stata salvata: " + where + "c'è il codice " + code + "."),
        "it has been told");
    return database::code::cancelled;
}

static bool is_shown(const CardForms& forms, const Field& field)
{
    const CardForms::Part* const part = field.id ? forms.part_with(field.id) : nullptr;
    if (!part)
        return false;
    const forms::Form& form = part->form ? form_definition(*part->form) : part->definition;
    // Items and fields of a form go by the same position, so the item's index leads to its flags.
    const auto place = static_cast<std::size_t>(
        std::ranges::find(form.items, field.id, &Kt2DataItem::id) - form.items.begin());
    return place < form.fields.size() && !(form.fields[place].flags & forms::field_flag::hidden);
}

// Turns a place among the rows into the number that row has in the window: of rows numbered 1, 2
// and 4 the third gives 4. If there are fewer rows, the place itself is returned.
int shown_row(const Rows& rows, int stored)
{
    int place = 0;
    for (const Row& row : rows)
        if (++place == stored)
            return row.number();
    return stored;
}

std::int32_t refuse_deleted_code(CardLogic& logic, const CardForms& forms, NamedCode gone)
{
    // This comes first, since the message and the refusal both take the row as the window numbers
    // it.
    if (gone.row && forms.rows())
        gone.row = shown_row(*forms.rows(), gone.row);
    if (is_shown(forms, gone.field))
        return logic.refuse_at(gone.field, gone.refusal(), gone.row);
    const auto table = std::ranges::find(
        forms.parts(), gone.row ? forms.rows() : nullptr, [](const auto& part) { return part.rows; });
    // A field that isn't shown can't be pointed at, so the words name the code. For a row the
    // refusal then goes to the first item of the table.
    const std::int32_t answer = refuse_in_words(logic, gone);
    return gone.row && table != forms.parts().end()
        ? logic.refuse_at(table->definition.items.front().id, answer, gone.row)
        : answer;
}

}
