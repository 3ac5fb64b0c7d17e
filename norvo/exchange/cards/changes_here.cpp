#include "norvo/exchange/cards/changes_here.h"

#include "common/arrivals.h"
#include "common/errors.h"
#include "common/quotes.h"
#include "common/transfers.h"
#include "database/archive.h"
#include "database/exchanged_cards.h"
#include "database/records.h"
#include "kt4/base/format.h"
#include "kt4/base/text.h"
#include "norvo/cards/card_import.h"
#include "norvo/cards/lost_digits.h"
#include "norvo/exchange/cards/card_marks.h"
#include "norvo/exchange/cards/change_lines.h"
#include "norvo/exchange/cards/codes_there.h"
#include "norvo/exchange/cards/known_cards.h"
#include "norvo/exchange/cards/typing.h"
#include "norvo/session/company_records.h"
#include "records/DBCF.h"
#include "records/DBCS.h"
#include "records/DBLI.h"
#include "records/DBMG.h"
#include "records/DBMI.h"

#include <algorithm>
#include <limits>
#include <utility>

namespace norvo {

static constexpr char code_refused = '?';  // its code there follows

static std::uint64_t moment_of(const FieldChanges& changes, const Field& field)
{
    const auto changed = changes.moments.find(field.offset);
    return changed == changes.moments.end() ? 0 : changed->second;
}

static bool holds_the_same(ConstBytes own, const CameChange& came)
{
    return std::ranges::all_of(
        came.given, [&](const Field& field) { return is_same(field, came.record, own); });
}

ChangesHere::ChangesHere(const CardTextWish& wish, Code archive, const TypesInFile& types, CardImport& cards)
    : wish(wish)
    , archive(archive)
    , types(types)
    , cards(cards)
{
}

ConstBytes ChangesHere::code_in(ConstBytes record) const
{
    return code_of(*database::find_archive(archive), record);
}

// 0: no card has it.
std::int32_t ChangesHere::card_with(
    ConstBytes code, const CameChange& came, std::vector<std::byte>& record) const
{
    const int key = shared_key(*database::find_archive(archive), came.record);
    std::int32_t card = 0;
    record.resize(static_cast<std::size_t>(getnamedarchinfo(archive)->record_length));
    return ZRTGetArchDataFromKey(archive, key, code, record, &card).ok() ? card : 0;
}

Result ChangesHere::take(CameChange& came, const std::string& more)
{
    const std::string code_there = text_of(code_in(came.record));
    if (came.action == card_change::has_code)
        return learn_code(came, more);
    if (came.action == card_change::added)
        came.changes = FieldChanges(more);
    if (types.has_codes_of_others()) {
        const Result own = read_own_code(archive, came.record);
        came.code_is_taken = own == refusal::code_taken;
        Result read = own.ok() || came.code_is_taken ? read_named_codes(archive, came.record) : own;
        for (std::vector<std::byte>& row : came.rows)
            if (read.ok())
                read = read_named_codes(database::find_archive(archive)->rows, row);
        if (refuses(read)) {
            cards.refuse(read, came.text);
            return is_new_here(came) ? note_refused(came, code_there) : Result(0);
        }
        if (!read.ok())
            return read;
    }
    const int refused_before = cards.errors;
    bool waits = false;
    const Result stored = store(came, more, code_there, waits);
    if (!stored.ok() || waits || wish.pass == Writing::check || came.mark.empty())
        return stored;
    // One that was refused has the same mark when it comes corrected.
    return cards.errors == refused_before ? note(came.mark, came.mark) : stored;
}

Result ChangesHere::store(
    CameChange& came, const std::string& more, const std::string& code_there, bool& waits)
{
    std::vector<std::byte> own;
    const std::int32_t listed = find_listed_here(came, own);
    const std::int32_t card = listed != 0 ? listed : card_with(code_in(came.record), came, own);
    const bool removes = came.action == card_change::deleted;
    if (listed != 0)
        came.code_is_taken = false;
    if (came.code_is_taken && removes)
        return wish.pass == Writing::check
            ? Result(0)
            : forget_refused_card(archive, std::as_bytes(std::span(code_there)));
    // Typed codes mean the same, once the names do too.
    if (came.code_is_taken && card != 0 && !proposes_codes(archive)
        && std::ranges::equal(name_in(own), name_in(came.record))) {
        came.code_is_taken = false;
        if (wish.pass == Writing::commit)
            if (const Result forgotten = forget_refused_card(archive, code_in(own)); !forgotten.ok())
                return forgotten;
    }
    if (came.code_is_taken)
        return card == 0 ? add(came, code_there) : add_beside(came, own, code_there);
    if (card != 0 && wish.from_exchange && is_in_use(archive, card)) {
        in_use = came.text;
        waits = true;
        return 0;
    }
    if (listed != 0)
        return join_listed(came, card, own, code_there);
    if (removes)
        return remove(came, card, more);
    if (came.action == card_change::had)
        return take_lost(came, card, own, code_there, FieldChanges(more));
    if (came.action == card_change::added && card != 0 && !has_come(card))
        return add_beside(came, own, code_there);
    if (came.action == card_change::added && card != 0 && is_another(own, came))
        return add_beside_forgotten(came, card, own, code_there);
    if (came.action != card_change::added && came.action != card_change::changed)
        return 0;
    const bool tells_fields = came.action == card_change::changed;
    return card == 0 ? add(came, code_there)
                     : change(came, card, own, FieldChanges(tells_fields ? more : std::string()));
}

// This side has taken back an older copy, which may lack the card, or its later changes. Since then
// somebody may have typed a new one with its code.
Result ChangesHere::take_lost(
    CameChange& came, std::int32_t card, ConstBytes own, const std::string& code_there, FieldChanges changes)
{
    const std::uint64_t copied = std::exchange(changes.moments[FieldChanges::of_all], 0);
    changes.moments.erase(FieldChanges::of_all);
    if (card == 0) {
        Result added = add(came, code_there);
        if (!added.ok() || cards.taken == 0 || wish.pass == Writing::check)
            return added;
        changes.came = true;
        added = note_marked_card(archive, cards.taken, changes.text());
        return added.ok() && proposes_codes(archive) ? tell_code(cards.taken, code_there, came.record)
                                                     : added;
    }
    if (is_another(own, came) && !has_come(card) && moment_in(own, database::card_header::created) >= copied)
        return add_beside(came, own, code_there);
    if (!changes.moments.empty())
        return change(came, card, own, changes);
    ++known;
    return 0;
}

// Both sides have read one catalogue, perhaps under other codes.
std::int32_t ChangesHere::find_listed_here(const CameChange& came, std::vector<std::byte>& own) const
{
    if (came.changes.listed == 0 || archive != DBMG::code)
        return 0;
    const std::int32_t card = find_listed_article(RecordView<DBMG::Stored>(came.record));
    own.resize(came.record.size());
    return card != 0 && ZRTGetRecordFromRecID(archive, card, own).ok() ? card : 0;
}

// Where they differ what somebody has changed since holds, on both sides, and else what was read later.
Result ChangesHere::join_listed(
    CameChange& came, std::int32_t card, ConstBytes own, const std::string& code_there)
{
    const ConstBytes code = code_in(own);
    std::ranges::copy(code, came.record.begin() + (code.data() - own.data()));
    std::string noted;
    if (const Result read = mark_of_card(archive, card, &noted); !read.ok())
        return read;
    FieldChanges here(noted);
    FieldChanges there = came.changes;
    bool differs = false;
    for (const Field& field : came.given) {
        if (is_same(field, came.record, own))
            continue;
        differs = true;
        constexpr std::uint64_t before_all = 1;
        const bool has_changed = there.moments.contains(field.offset) || here.moments.contains(field.offset);
        there.moments.try_emplace(field.offset, has_changed ? before_all : came.changes.listed);
        here.moments.try_emplace(
            field.offset, has_changed ? before_all : moment_in(own, database::card_header::created));
    }
    Result told;
    if (wish.pass == Writing::commit && code_known_there(archive, card, code) != code_there) {
        told = note_code_there(archive, card, std::as_bytes(std::span(code_there)));
        if (told.ok())
            told = tell_code(card, code_there, came.record);
    }
    if (!differs) {
        ++known;
        return told;
    }
    if (wish.pass == Writing::commit && told.ok()) {
        told = note_marked_card(archive, card, here.text());
        if (told.ok())
            told = let_card_leave(archive, card, std::string(card_change::changed) + here.text());
    }
    return told.ok() ? change(came, card, own, there) : told;
}

// It was made there: only its changes come now.
bool ChangesHere::has_come(std::int32_t card) const
{
    std::string noted;
    return mark_of_card(archive, card, &noted) > 0 && FieldChanges(noted).came;
}

// One that was made before the exchange hasn't left.
static bool has_price_list_of_others(ConstBytes party, ConstBytes own)
{
    return (own.empty() || !DBCF::CFli.is_same(party, own))
        && !RecordView<DBCF::Stored>(party).blank(DBCF::CFli)
        && find_record(DBLI::by_number(RecordView<DBCF::Stored>(party)[DBCF::CFli])).missing();
}

ImportOutcome ChangesHere::type_in(const CameChange& came, ConstBytes record, ConstBytes own)
{
    came.warn(cards);
    if (has_rows_of_both(archive, record))
        return store_whole(came, record, own);
    std::vector<Field> given = came.given;
    if (archive == DBCF::code && has_price_list_of_others(record, own)) {
        std::erase_if(given, [](const Field& field) { return field.id == DBCF::CFli.id; });
        cards.warn(warning::price_list_not_here,
            formatted("Listino: %d", RecordView<DBCF::Stored>(record)[DBCF::CFli]));
        lacks_price_list = true;
    }
    return cards.take(record, given, came.text);
}

ImportOutcome ChangesHere::store_whole(const CameChange& came, ConstBytes record, ConstBytes own)
{
    Card card(*getnamedarchinfo(archive));
    std::ranges::copy(own.empty() ? record : own, card.bytes().begin());
    for (const Field& field : came.given)
        field.copy(record, card.bytes());
    database::set_card_number(card.bytes(), own.empty() ? 0 : database::card_number(own));
    card.take_rows(came.rows);
    const ImportOutcome done = cards.take(card, came.text);
    cards.taken = done == ImportOutcome::refused ? 0 : card.number();
    return done;
}

Result ChangesHere::add(const CameChange& came, const std::string& code_there)
{
    const ImportOutcome done = type_in(came, came.record, {});
    if (done == ImportOutcome::refused)
        return note_refused(came, code_there);
    if (done != ImportOutcome::imported || wish.pass == Writing::check || came.mark.empty())
        return 0;
    FieldChanges changes = came.changes;
    changes.came = true;
    changes.listed = 0;
    if (const Result noted = note_marked_card(archive, cards.taken, changes.text()); !noted.ok())
        return noted;
    // Refused before, it may have got another code by the person who corrected it.
    std::string refused;
    const Result was_refused = mark_of_card(archive, number_of_mark(came.mark), &refused);
    if (!was_refused.ok())
        return was_refused;
    const std::string there = refused.starts_with(code_refused) ? refused.substr(1) : code_there;
    const ConstBytes known_as = std::as_bytes(std::span(there));
    Result noted = forget_refused_card(archive, known_as);
    if (noted.ok() && !std::ranges::equal(known_as, code_in(came.record)))
        noted = note_code_there(archive, cards.taken, known_as);
    // Taken by a person, it seems to be made here: who sent it needs its code alone.
    if (noted.ok() && !wish.from_exchange && company_status()[SYST::exports_new_cards])
        noted = let_card_leave(archive, cards.taken, std::string(card_change::has_code) + there);
    return noted;
}

// What comes for it from there mustn't find another one that has its code here.
Result ChangesHere::note_refused(const CameChange& came, const std::string& code_there) const
{
    if (came.mark.empty() || wish.pass == Writing::check || !types.has_codes_of_others())
        return 0;
    const bool has_namesakes = archive == DBCF::code || archive == DBMG::code;  // both sides know the tables
    const Result noted = has_namesakes
        ? note_refused_card(archive, std::as_bytes(std::span(code_there)), name_in(came.record))
        : Result(0);
    return noted.ok() ? note(came.mark, code_refused + code_there) : noted;
}

bool ChangesHere::is_new_here(const CameChange& came) const
{
    if (came.action == card_change::deleted)
        return false;
    std::vector<std::byte> own;
    const std::int32_t card = card_with(code_in(came.record), came, own);
    return card == 0 || came.code_is_taken
        || (came.action == card_change::added && !has_come(card) && is_another(own, came));
}

ConstBytes ChangesHere::name_in(ConstBytes record) const
{
    const database::Segment& name = database::key_of(*database::find_archive(archive), 2).segments.front();
    return record.subspan(name.offset, name.length);
}

// Than that which has its code here. Those of kits are typed.
bool ChangesHere::is_another(ConstBytes own, const CameChange& came) const
{
    return proposes_codes(archive) && !has_rows_of_both(archive, came.record)
        && (came.code_is_taken || !std::ranges::equal(name_in(own), name_in(came.record)));
}

// Two new cards have one code. Where the program has proposed it they aren't the same thing, unless they
// have the same name; what somebody has typed means the same on both sides.
Result ChangesHere::add_beside(CameChange& came, ConstBytes own, const std::string& code_there)
{
    const bool is_alike = !has_rows_of_both(archive, own) || has_same_rows(archive, own, came.rows);
    if (is_alike && holds_the_same(own, came)) {
        ++known;  // a copy of the archive had it on its way too
        return 0;
    }
    if (const auto joined = is_alike ? joined_with(own, came) : std::nullopt) {
        type_in(came, *joined, own);
        return 0;
    }
    if (archive == DBMI::code && wish.from_exchange) {
        ++known;  // each side has taken it from the supplier's list, at that day's price
        return 0;
    }
    if (!is_another(own, came) || (!wish.from_exchange && !came.code_is_taken)) {
        cards.refuse(archive == DBCS::code ? refusal::has_discount_class : refusal::code_taken, came.text);
        return wish.from_exchange ? note_refused(came, code_there) : Result(0);
    }
    const ConstBytes code = code_in(came.record);
    std::vector<std::byte> blank(came.record.size());
    ZeroKt2Image(LockCard(*getnamedarchinfo(archive), blank));
    const std::string known = who_is_here_already(came.record);
    std::ranges::copy(code_in(blank), came.record.begin() + (code.data() - came.record.data()));
    const Result added = add(came, code_there);
    std::vector<std::byte> record(came.record.size());
    if (!added.ok() || cards.taken == 0 || !ZRTGetRecordFromRecID(archive, cards.taken, record).ok())
        return added;
    add_to_list(
        renamed, to_utf8(trim(text_of(name_in(record)))) + ": " + text_of(code_in(record)) + known, "\n");
    if (const Result noted = note_code_there(archive, cards.taken, std::as_bytes(std::span(code_there)));
        !noted.ok())
        return noted;
    return tell_code(cards.taken, code_there, came.record);
}

// Both sides may have typed the same customer: a person sees which of the two is to stay. One that is marked
// as deleted isn't to.
std::string ChangesHere::who_is_here_already(ConstBytes record) const
{
    if (archive != DBCF::code)
        return {};
    const KnownCard known
        = find_same_party(RecordView<DBCF::Stored>(record), std::numeric_limits<std::int32_t>::max());
    if (known.code.empty() || find_record(DBCF::by_code(known.code))[any_card::deleted])
        return {};
    return ' ' + MGetString(text_id::XQCS, {known.code});
}

// Of a card that has `code_there` on the other side, which may have changed its name meanwhile.
Result ChangesHere::tell_code(std::int32_t card, const std::string& code_there, ConstBytes record) const
{
    return let_card_leave(
        archive, card, std::string(card_change::has_code) + code_there + sum_of_name(record));
}

std::string ChangesHere::sum_of_name(ConstBytes record) const
{
    MarkSum sum;
    sum.add(name_in(record));
    return sum.digits(8);
}

// The other side has taken back an older copy of its archive, and given a code once more. Whom it has
// forgotten goes back there.
Result ChangesHere::add_beside_forgotten(
    CameChange& came, std::int32_t card, ConstBytes own, const std::string& code_there)
{
    const Result added = add_beside(came, own, code_there);
    return added.ok() && wish.from_exchange && wish.pass == Writing::commit
        ? let_card_leave(archive, card, card_change::added)
        : added;
}

// Both sides have typed one card, and left blank other fields of it. Where they differ in more than that
// it isn't known which of them is right.
std::optional<std::vector<std::byte>> ChangesHere::joined_with(ConstBytes own, const CameChange& came) const
{
    if (!wish.from_exchange || came.code_is_taken)
        return {};
    std::vector<std::byte> joined(own.begin(), own.end());
    for (const Field& field : came.given) {
        if (stored::is_blank(field, came.record) || is_same(field, came.record, own))
            continue;
        if (!stored::is_blank(field, own))
            return {};
        field.copy(came.record, joined);
    }
    return joined;
}

// The card that it has there is known here by another code, which was given there first. Since then this
// side may have taken back an older copy, which lacks the card, and given its code to another one.
Result ChangesHere::learn_code(CameChange& came, const std::string& more)
{
    const std::string code_there = text_of(code_in(came.record));
    std::string own_code = more.substr(0, code_there.size());
    own_code.resize(code_there.size(), ' ');
    std::vector<std::byte> own;
    std::int32_t card = card_with(std::as_bytes(std::span(own_code)), came, own);
    if (card == 0)
        return 0;
    if (proposes_codes(archive)
        && !is_meant(came, card, own, more.substr(std::min(more.size(), code_there.size())))) {
        if (const std::int32_t namesake = card_with_name_of(came.record); namesake != 0)
            card = namesake;
        else if (own_code != code_there)
            return take_back(came, card, own, code_there);
    }
    return wish.pass == Writing::check ? Result(0)
                                       : note_code_there(archive, card, std::as_bytes(std::span(code_there)));
}

// By a code that was given here to a card of that name.
bool ChangesHere::is_meant(
    const CameChange& came, std::int32_t card, ConstBytes own, const std::string& name) const
{
    if (std::ranges::equal(name_in(own), name_in(came.record)) || name == sum_of_name(own))
        return true;
    std::string noted;
    const bool is_noted = mark_of_card(archive, card, &noted) > 0;
    const FieldChanges known(noted);
    const database::Segment& field = database::key_of(*database::find_archive(archive), 2).segments.front();
    const bool was_renamed = is_noted && known.moments.contains(static_cast<std::uint16_t>(field.offset));
    return !known.came && (name.empty() || was_renamed);
}

std::int32_t ChangesHere::card_with_name_of(ConstBytes record) const
{
    std::int32_t card = 0;
    std::vector<std::byte> found(record.size());
    return ZRTGetArchDataFromKey(archive, 2, name_in(record), found, &card).ok()
            && std::ranges::equal(name_in(found), name_in(record))
        ? card
        : 0;
}

// The other side still knows it, and both cards by the codes that they had here before.
Result ChangesHere::take_back(
    CameChange& came, std::int32_t holder, ConstBytes own, const std::string& code_there)
{
    came.action = card_change::added;
    const Result taken = take(came, {});
    if (!taken.ok() || wish.pass == Writing::check)
        return taken;
    std::vector<std::byte> record;
    const std::int32_t card = card_with(std::as_bytes(std::span(code_there)), came, record);
    Result told = card != 0 && std::ranges::equal(name_in(record), name_in(came.record))
        ? tell_code(card, code_there, record)
        : Result(0);
    if (told.ok() && has_come(holder))
        told = tell_code(holder, code_known_there(archive, holder, code_in(own)), own);
    return told;
}

// Of each field the later change holds, here and there.
Result ChangesHere::change(CameChange& came, std::int32_t card, ConstBytes own, const FieldChanges& changes)
{
    if (changes.moments.empty()) {
        type_in(came, came.record, own);
        return 0;
    }
    std::string noted;
    if (const Result read = mark_of_card(archive, card, &noted); !read.ok())
        return read;
    FieldChanges known(noted);
    std::vector<std::byte> merged(own.begin(), own.end());
    for (const Field& field : came.given) {
        const ConstBytes value = field.in(ConstBytes(came.record));
        const std::uint64_t there = moment_of(changes, field);
        const std::uint64_t here = moment_of(known, field);
        const bool is_equal_but_larger
            = there == here && there != 0 && std::ranges::lexicographical_compare(field.in(own), value);
        if (there > here || is_equal_but_larger)
            field.copy(came.record, merged);
    }
    if (has_rows_of_both(archive, own))
        if (const Result joined = join_rows(archive, own, came.rows, changes, known); !joined.ok())
            return joined;
    const int refused_before = cards.errors;
    type_in(came, merged, own);
    if (cards.errors != refused_before || wish.pass == Writing::check)
        return 0;
    known.add(changes);
    return note_marked_card(archive, card, known.text());
}

// A card that is needed here, or was changed here meanwhile, isn't lost: there it comes back.
Result ChangesHere::remove(const CameChange& came, std::int32_t card, const std::string& known_there)
{
    if (card != 0 && wish.from_exchange && (is_needed(card) || was_changed(card, known_there)))
        return let_card_leave(archive, card, card_change::added);
    std::vector<std::byte> record = came.record;
    database::set_card_number(record, card);  // by which a discount class is found
    cards.remove(record, came.text);
    return 0;
}

// Since the other side has last heard of it.
bool ChangesHere::was_changed(std::int32_t card, const std::string& known_there) const
{
    std::string noted;
    const FieldChanges there(known_there);
    return mark_of_card(archive, card, &noted) > 0
        && std::ranges::any_of(FieldChanges(noted).moments, [&](const auto& one) {
               const auto known = there.moments.find(one.first);
               return known == there.moments.end() || known->second < one.second;
           });
}

bool ChangesHere::is_needed(std::int32_t card) const
{
    return !pgmcode_is_ok(get_extra_proc(archive)->may_delete(card)).ok() || ZRTAskDelete(archive, card) != 0;
}

// A change isn't known by its card, which has many, but by its mark. In the same transaction as the card.
Result ChangesHere::note(const std::string& mark, const std::string& what) const
{
    return note_marked_card(archive, number_of_mark(mark), what);
}

}
