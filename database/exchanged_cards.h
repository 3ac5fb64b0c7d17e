// What the company's file knows of cards that two installations exchange.
//
// Those that leave wait there, and so do the changes of customers, articles and tables. Whoever makes one
// lets it wait in his own transaction, so that it leaves if and only if that work is stored. Those that have
// come are known by their marks, so that none comes twice, or goes back.
#pragma once

#include "database/archive.h"
#include "database/card_header.h"
#include "database/client.h"
#include "kt4/base/date.h"

#include <algorithm>
#include <map>
#include <string>
#include <string_view>
#include <vector>

struct WaitingCard {
    std::int32_t place = 0;  // in the order in which they came
    std::int32_t card = 0;
    std::string text;  // empty: the card is looked at again, by its number
};

Result let_card_leave(Code archive, std::int32_t card, std::string_view text = {});

// ---- Changes, which the database notes by itself where the company's status says so. Their text is the
// action; that of a change goes on with its fields, that of a deletion with the record.

namespace card_change {
inline constexpr std::string_view added = "#ADD";
inline constexpr std::string_view changed = "#MOD";
inline constexpr std::string_view deleted = "#DEL";
inline constexpr std::string_view row = "#ROW";  // not by the database: of the card that follows
// Not by the database: the card got another code here than it has there, which follows.
inline constexpr std::string_view has_code = "#KEY";
// An older copy has taken the archive's place: the other installation is asked for what came since that
// moment, and sends the cards that it has.
inline constexpr std::string_view asks = "#ASK";
inline constexpr std::string_view had = "#HAD";
}
// Of what waits; else it is a card itself.
inline bool is_card_change(std::string_view text)
{
    static constexpr std::string_view with_more[] = {card_change::changed, card_change::deleted,
        card_change::has_code, card_change::asks, card_change::had};
    return text == card_change::added
        || std::ranges::any_of(with_more, [&](std::string_view action) { return text.starts_with(action); });
}

// Which fields of a card were changed, and when: of two changes of a field the later one holds, on both
// sides. The database keeps those of each such card under its number, in the place of a mark.
struct FieldChanges {
    // In a field's place: the moment of the copy that is asked about, up to when that has been answered, and
    // when it took the archive's place.
    static constexpr std::uint16_t of_all = 0;
    static constexpr std::uint16_t answered = 1;
    static constexpr std::uint16_t taken_back = 2;
    // All rows of a card that name the same codes are a field, behind those of the record. Now and then two
    // of these share it.
    static std::uint16_t of_rows_with(ConstBytes codes);

    FieldChanges() = default;
    explicit FieldChanges(std::string_view text);  // what isn't written so has none
    std::string text() const;
    void add(const FieldChanges& others);
    std::uint64_t after(
        std::uint16_t place) const;  // the first moment behind its last change; 0: it has none

    std::map<std::uint16_t, std::uint64_t> moments;  // by the field's place in the record
    bool came = false;                               // the card was made in the other installation
    // When a new card was made that both sides may have taken from one catalogue; else 0. It only travels.
    std::uint64_t listed = 0;
};
// As it has them: a later one is larger.
std::uint64_t as_number(const Kt2DateTime& moment);
std::uint64_t moment_in(ConstBytes card, const database::card_header::Stamp& stamp);

// The prices of lists leave, too, each as the record that was changed. What is known of one stands under this
// number, also once it is gone.
std::int32_t number_of_price(ConstBytes record);

// Archives that both sides know by the codes of their cards, but for users, settings and what postings write.
bool leaves_when_changed(Code archive);
// Each side has its own document series and VAT registers, which reasons name. Only a person takes them over.
bool is_of_one_side(Code archive);
// Those among them whose rows go along: framework agreements, discount classes, and articles, which are kits.
bool leaves_with_rows(Code archive);
// With which a record, or a row, names a card.
ConstBytes code_named(const database::Reference& reference, ConstBytes record);
std::vector<std::byte> codes_in_row(const database::Archive& of_rows, ConstBytes row);
// The key by which both sides know the card: the first one, but that of a discount class is its own number.
int shared_key(const database::Archive& archive, ConstBytes record);

// ----

// The next two are for a ProgramSession.

// The first one after `waiting.place`; nothing_found behind the last.
Result next_leaving_card(Code archive, WaitingCard& waiting);
Result forget_leaving_card(Code archive, std::int32_t place);

// Marks tell cards from each other in both installations. Those made here have them too, and stand under the
// negative of their number. A card has one: a later one takes its place.
Result note_marked_card(Code archive, std::int32_t card, std::string_view mark);
// Above 0: it has one.
Result mark_of_card(Code archive, std::int32_t card, std::string* mark = nullptr);
Result card_of_mark(Code archive, std::string_view mark, std::int32_t& card);  // above 0: there is one

// ---- What people have in their spreadsheets. The company keeps it since the last twenty exports of an
// archive, and hears of no failure: who exports and who imports may read the archive.

inline constexpr std::int32_t sheet_begins = 0;    // in place of a card: an export,
inline constexpr std::int32_t sheet_goes_on = -1;  // whose text is in several parts,
inline constexpr std::int32_t list_returned = -2;  // or what came back of one
// The text `instead_of` which it stands goes; 0: none.
Result keep_sheet(Code archive, std::int32_t card, std::string_view text, std::int32_t instead_of = 0);
// The latest one before `sheet.place`; nothing_found behind the first.
Result kept_sheet(Code archive, WaitingCard& sheet);
