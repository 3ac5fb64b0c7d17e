/*
 * Gives cards marks of sixteen hexadecimal digits by which other archives can tell them, and turns
 * the numbers in fields that name cards into such marks and back. On the way out, add_named_cards
 * writes a name for each filled field behind the line. On the way in, find_named_cards looks the
 * marks up and stores the numbers that the cards have here, and find_order_rows then settles which
 * row of an order is meant. Names whose card isn't here are noted by wait_for_cards, and
 * AwaitedCards::join_some fills them in later, a little at a time. Results above 0 mean found or
 * done, 0 not there, and failures lie below 0.
 */
#include "norvo/exchange/cards/card_marks.h"

#include "common/errors.h"
#include "database/archive.h"
#include "database/records.h"
#include "database/transaction.h"
#include "kt4/base/format.h"
#include "kt4/base/memory.h"
#include "norvo/cards/held_card.h"
#include "norvo/exchange/cards/invoiced_notes.h"
#include "norvo/sales/advance_invoices.h"
#include "norvo/sales/deferred_invoicing.h"
#include "norvo/sales/document.h"
#include "norvo/session/registry.h"
#include "records/DBAQ.h"
#include "records/DBDF.h"
#include "records/DBMV.h"
#include "records/DBOR.h"
#include "records/DBPN.h"
#include "records/DBRI.h"
#include "records/DBRM.h"
#include "records/DBRS.h"
#include "rules/returned_goods.h"

#include <algorithm>
#include <charconv>
#include <chrono>
#include <cstdlib>
#include <map>
#include <random>

namespace norvo {

// ---- Marks

static constexpr std::uint64_t step = 1099511628211u;

// Takes the eight bytes from the lowest up. Each one is mixed in before the multiplication, so the
// sum depends on the order in which values are added.
void MarkSum::add(std::uint64_t value)
{
    for (int i = 0; i < 8; ++i, value >>= 8)
        sum = (sum ^ (value & 0xFF)) * step;
}

// A byte added as a whole value would be mixed in once, followed by seven zero bytes that only
// multiply. One multiplication by the eighth power, modulo 2^64, gives the same sum.
static constexpr std::uint64_t eight_steps = [] {
    std::uint64_t steps = 1;
    for (int i = 0; i < 8; ++i)
        steps *= step;
    return steps;
}();

// Each as a value of its own, of which seven bytes are zero.
void MarkSum::add(ConstBytes bytes)
{
    for (const std::byte one : bytes)
        sum = (sum ^ std::to_integer<std::uint64_t>(one)) * eight_steps;
}

// Writes the lowest digit first: a value that ends in 1A begins with "A1". The upper half is
// folded into the lower beforehand, because multiplication carries only upwards and the low digits
// would otherwise know nothing of the high bits. The count may be 16 at most, as the shift has to
// stay below 64.
std::string MarkSum::digits(int count) const
{
    static constexpr std::string_view hexadecimal = "0123456789ABCDEF";
    const std::uint64_t mixed = sum ^ sum >> 32;
    std::string text;
    for (int i = 0; i < count; ++i)
        text += hexadecimal[mixed >> 4 * i & 0xF];
    return text;
}

static constexpr std::size_t number_digits = 8;

// Reads up to eight digits, which always fit into 32 bits. Reading stops at the first character
// that is no hexadecimal digit, and a mark that is empty or begins with such a character gives 0.
static std::uint32_t leading_number(std::string_view mark)
{
    std::uint32_t number = 0;
    std::from_chars(mark.data(), mark.data() + std::min(mark.size(), number_digits), number, 16);
    return number;
}

// Halving first keeps the value within a signed number, so the result runs from -1 down to the
// lowest one and is never 0 or above. For 0000004A, which is 74, it is -1 - 37 = -38. Marks whose
// leading numbers differ only in the last bit share a number, so it can't stand for the mark
// itself.
std::int32_t number_of_mark(const std::string& mark)
{
    return -1 - static_cast<std::int32_t>(leading_number(mark) >> 1);
}

// Set in marks by chance and of sums. It lifts the leading number above INT32_MAX, where
// card_with_mark doesn't look for a card's number.
static constexpr std::uint32_t no_card_has_it = 0x80000000;  // as its number
static constexpr std::uint32_t is_kept_nowhere = 0x40000000;

// Both bits are set afresh, whatever the number had there: 0000004A becomes 8000004A when it is
// kept where it was made, and C000004A when it is kept nowhere. The first digit is therefore 8 to
// B or C to F.
static std::string leading_digits(std::uint32_t number, Kept kept)
{
    const std::uint32_t bit = kept == Kept::nowhere ? is_kept_nowhere : 0;
    return formatted("%08X", (number & ~is_kept_nowhere) | no_card_has_it | bit);
}

// Two bits of the 64 are fixed by leading_digits, and the other 62 are left to chance.
static std::string mark_by_chance(Kept kept)
{
    std::random_device random;
    return leading_digits(random(), kept) + formatted("%08X", random());
}

// The same sum gives the same mark each time, unlike mark_by_chance. Only the first eight digits
// are changed for the two bits; the others come from the sum as they are.
std::string mark_of_sum(const MarkSum& of, Kept kept)
{
    const std::string digits = of.digits(2 * number_digits);
    return leading_digits(leading_number(digits), kept) + digits.substr(number_digits);
}

// A mark of birth begins with the card's number, so below 0x40000000 it has this bit clear and
// counts as kept too.
bool is_kept_where_made(std::string_view mark)
{
    return (leading_number(mark) & is_kept_nowhere) == 0;
}

// Only the leading digits change, so C000004A becomes 8000004A and the rest stays. The bit can be
// set only in a mark of at least eight digits, hence substr can't start behind the end.
std::string as_kept_where_made(const std::string& mark)
{
    return is_kept_where_made(mark)
        ? mark
        : leading_digits(leading_number(mark), Kept::where_made) + mark.substr(number_digits);
}

// Card 74 gets 0000004A and eight digits from the sum of its archive and the first ten bytes of
// its head. Nothing is stored for it: the mark is worked out anew each time, so those bytes must
// stay as they are, with the card's number in the first four. Otherwise names that have gone out
// no longer lead to the card.
static std::string mark_of_birth(Code archive, ConstBytes head)
{
    constexpr std::size_t up_to_moment_of_creation = 10;
    MarkSum born;
    born.add(archive);
    born.add(head.first(up_to_moment_of_creation));
    return formatted("%08X", load_little<std::uint32_t>(head.data())) + born.digits(number_digits);
}

static Result read_head(Code archive, std::int32_t number, std::vector<std::byte>& head)
{
    head.resize(database::find_archive(archive)->length);
    return ZRTGetRecordFromRecID(archive, number, head);
}

bool exists(Code archive, std::int32_t number)
{
    return ZRTKeyExists(archive, 1, std::as_bytes(std::span(&number, 1)));
}

// Marks given here are noted under the negative number, which keeps them apart from those noted
// under the number itself. A card that has one already keeps it. Since the noted mark takes the
// place of the mark of birth, names written before with the latter would no longer find the card.
Result give_marks(Code archive, std::span<const std::int32_t> new_cards)
{
    Transaction transaction;
    for (const std::int32_t card : new_cards) {
        const Result has_one = mark_of_card(archive, -card);
        const Result marked = has_one.ok() && has_one == 0
            ? note_marked_card(archive, -card, mark_by_chance(Kept::where_made))
            : has_one;
        if (!marked.ok())
            return marked;
    }
    return transaction.commit();
}

// Asks under the number itself only: marks from give_marks stand under the negative number and
// don't count.
Result has_arrived(Code archive, std::int32_t card)
{
    return mark_of_card(archive, card);
}

Result mark_of(Code archive, std::int32_t card, std::string& mark)
{
    // A card without a number can't be looked up, so each call gives it another mark; whoever
    // needs it twice has to keep it.
    if (card == 0) {
        mark = mark_by_chance(Kept::nowhere);
        return 0;
    }
    // A mark under the number itself goes before one given here. The lower of code and 0 turns a
    // find into 0 and lets a failure through.
    for (const std::int32_t known_as : {card, -card})
        if (const Result has_one = mark_of_card(archive, known_as, &mark); !has_one.ok() || has_one > 0)
            return std::min(has_one.code, 0);
    // Only a card with no noted mark gets here. Callers must reckon with a good result and an
    // empty mark, as add_named_cards does.
    std::vector<std::byte> head;
    const Result read = read_head(archive, card, head);
    mark = read.ok() ? mark_of_birth(archive, head) : std::string();  // one that is gone has none
    return 0;
}

// Noted marks are looked up first, and since some stand under negative numbers, the sign is
// dropped. Otherwise the leading digits may be the number of a card of this archive: 0000004A
// leads to card 74.
Result card_with_mark(Code archive, std::string_view mark)
{
    std::int32_t card = 0;
    if (const Result found = card_of_mark(archive, mark, card); !found.ok() || found > 0)
        return found.ok() ? Result(std::abs(card)) : found;
    const std::uint32_t number = leading_number(mark);
    if (number == 0 || number > INT32_MAX)
        return 0;
    const auto own = static_cast<std::int32_t>(number);
    std::string known;
    // The number alone proves nothing, as another archive may have a card 74 as well. The whole
    // mark has to agree with the one that this card gives now.
    const Result marked = mark_of(archive, own, known);
    return marked.ok() ? Result(known == mark ? own : 0) : marked;
}

// Moves both the mark under the number and the one under its negative. The new number gets the
// mark before the old one is noted with an empty one. The two numbers must differ, or the empty
// mark would overwrite the one just noted. There is no transaction here, so a caller who needs all
// steps or none has to open one.
Result move_mark(Code archive, std::int32_t from, std::int32_t to)
{
    for (const int side : {1, -1}) {
        std::string mark;
        Result moved = mark_of_card(archive, side * from, &mark);
        if (moved > 0)
            moved = note_marked_card(archive, side * to, mark);
        if (moved.ok() && !mark.empty())
            moved = note_marked_card(archive, side * from, {});
        if (!moved.ok())
            return moved;
    }
    return 0;
}

// Only documents and the two kinds of orders can be unconfirmed; a card of any other archive is
// final from the start.
bool is_final(Code archive, ConstBytes head)
{
    switch (archive) {
    case DBDF::code:
        return RecordView<DBDF::Stored>(head)[DBDF::confirmed];
    case DBOR::code:
        return RecordView<DBOR::Stored>(head)[DBOR::confirmed];
    case DBAQ::code:
        return RecordView<DBAQ::Stored>(head)[DBAQ::confirmed];
    default:
        return true;
    }
}

// ---- Fields that name cards

namespace {

// Tells where a record holds the number of another card, as offsets in bytes from its beginning.
struct NamingField {
    Code record;  // the archive of the head or row that has it
    Code named;
    std::uint16_t number;   // its place
    std::uint16_t row = 0;  // of the row's number; 0: the whole card is named
};

// The field's offset counts from the beginning of its group: a field at 4 in a group at 100 lies
// at 104 in the record.
template <class Group, class Of>
constexpr std::uint16_t place_in(const TypedField<Of, holds::Part<Group>>& group, const Field& field)
{
    return static_cast<std::uint16_t>(group.offset + field.offset);
}

// The places go out within the names and are compared when these are read, so a field that moves
// within its record is no longer found by names written before. An archive of rows has at most one
// entry with a row, on which name_order_row relies. An archive newly named here also belongs in
// awaited_archives, or nobody looks for the cards that wait for its cards.
constexpr NamingField naming_fields[] = {
    {DBRM::code, DBOR::code, DBRM::order.offset, DBRM::order_row.offset},
    {DBRI::code, DBOR::code, DBRI::order.offset, DBRI::order_row.offset},
    {DBRS::code, DBOR::code, DBRS::order.offset, DBRS::order_row.offset},
    {DBMV::code, DBPN::code, DBMV::entry.offset},
    {DBDF::code, DBDF::code, place_in(DBDF::advance[0], DBDF::Advance::document)},
    {DBDF::code, DBDF::code, place_in(DBDF::advance[1], DBDF::Advance::document)},
    {DBDF::code, DBDF::code, DBDF::fetched_invoice.offset},
    {DBDF::code, DBDF::code, DBDF::work_invoice.offset},
    {DBOR::code, DBDF::code, place_in(DBOR::advance[0], DBOR::Advance::document)},
    {DBOR::code, DBDF::code, place_in(DBOR::advance[1], DBOR::Advance::document)},
};

// ">DBOR 0000004A9C3F21E7 62 3": the archive, the card's mark, the place of the field, the row. No field of
// an invoice has its delivery notes: "<DBDF 0000004A9C3F21E7 0 0" names one, which earlier versions pass
// over.
constexpr char in_field = '>';
constexpr char invoiced_note = '<';
// Finds where the name begins within the text of a waiting card, so every sign in use has to be
// among these.
constexpr const char* signs = "<>";

struct Name {
    Code archive = 0;
    std::string mark;
    int place = 0;
    int row = 0;
    char sign = in_field;

    std::string text() const { return sign + formatted("%s %s %d %d", code_text(archive), mark, place, row); }
};

}

// The places are fixed: the sign at 0, the archive from 1, the mark from 6 to 21, the numbers from
// 23. Hence the shortest name has 26 characters. The row's digits must reach the very end, so that
// a text that merely begins like a name isn't taken for one.
static std::optional<Name> read_name(std::string_view text)
{
    constexpr std::size_t mark_at = 6;
    constexpr std::size_t numbers_at = mark_at + 17;
    if (text.size() < numbers_at + 3 || (text[0] != in_field && text[0] != invoiced_note)
        || text[mark_at - 1] != ' ' || text[numbers_at - 1] != ' ')
        return {};
    Name name {String2ID(text.substr(1), 0), std::string(text.substr(mark_at, 16))};
    name.sign = text[0];
    const char* const end = text.data() + text.size();
    const auto place = std::from_chars(text.data() + numbers_at, end, name.place);
    if (place.ec != std::errc() || place.ptr == end)
        return {};
    const auto row = std::from_chars(place.ptr + 1, end, name.row);
    return row.ec == std::errc() && row.ptr == end ? std::optional(name) : std::nullopt;
}

// Rows of movements tell by a bit which of two archives an order lies in.
static bool tells_archive(const NamingField& field)
{
    return field.record == DBRM::code;
}

// Whose goods it has charged with its own, or with its work.
static Result add_charged_notes(DocumentHead invoice, std::vector<std::int32_t>& notes)
{
    const std::int32_t number = invoice[DBDF::internal_number];
    if (number == 0 || !is_sales_invoice(kind_of(invoice)))
        return 0;
    auto documents = scan(DBDF::by_party(invoice[DBDF::party]));
    for (const auto& other : documents)
        if (was_taken_over(other)
            && (other[DBDF::fetched_invoice] == number || other[DBDF::work_invoice] == number))
            notes.push_back(other[DBDF::internal_number]);
    return documents.result();
}

// The notes come from two sources: those that notes_of gives and those whose goods were charged
// with the invoice. Place and row stay 0, as no field of the invoice holds them.
static Result add_invoiced_notes(DocumentHead invoice, std::string& line)
{
    std::vector<std::int32_t> notes;
    Result found = notes_of(invoice, notes);
    if (found.ok())
        found = add_charged_notes(invoice, notes);
    if (!found.ok())
        return found;
    for (const std::int32_t note : notes) {
        Name name {.archive = DBDF::code, .sign = invoiced_note};
        if (const Result marked = mark_of(DBDF::code, note, name.mark); !marked.ok())
            return marked;
        line += '\t' + name.text();
    }
    return 0;
}

// The archive is that of the record itself, so rows go by the archive of the rows and not by that
// of their card.
Result add_named_cards(Code archive, ConstBytes record, std::string& line)
{
    if (archive == DBDF::code)
        if (const Result added = add_invoiced_notes(DocumentHead(record), line); !added.ok())
            return added;
    for (const NamingField& field : naming_fields) {
        const auto stored = field.record == archive ? load_little<std::int32_t>(&record[field.number]) : 0;
        if (stored == 0)
            continue;
        Name name {
            field.named, {}, field.number, field.row ? load_little<std::int16_t>(&record[field.row]) : 0};
        std::int32_t number = stored;
        // The stored number holds the order and the kind of order together. It is taken apart
        // before the mark is looked up, or a purchase order would be sought among the customers'
        // orders.
        if (tells_archive(field)) {
            const auto [order, is_purchase] = rules::OrderReference::stored(stored);
            number = order;
            name.archive = is_purchase ? DBAQ::code : DBOR::code;
        }
        if (const Result marked = mark_of(name.archive, number, name.mark); !marked.ok())
            return marked;
        // A card that is gone has an empty mark, and the field is passed over.
        if (!name.mark.empty())
            line += '\t' + name.text();
    }
    return 0;
}

// 1 when the card is there, and the record names it now.
static Result put_name(Code archive, const Name& name, std::span<std::byte> record)
{
    if (name.sign == invoiced_note) {  // which has the invoice's number, once that is stored
        const Result note = card_with_mark(DBDF::code, name.mark);
        return note > 0 ? Result(1) : note;
    }
    // The place comes out of a text, so only one that the table has for this very record and
    // archive is written to. Any other is refused before the record is touched.
    const auto field = std::ranges::find_if(naming_fields, [&](const NamingField& one) {
        return one.record == archive && one.number == name.place
            && (one.named == name.archive || (tells_archive(one) && name.archive == DBAQ::code));
    });
    if (field == std::end(naming_fields))
        return refusal::invalid_value;
    const Result found = card_with_mark(name.archive, name.mark);
    // While the card isn't here, the record stays as it was, and the caller notes the name as
    // missing.
    if (!found.ok() || found == 0)
        return found;
    const std::int32_t number = tells_archive(*field)
        ? rules::OrderReference {found, name.archive == DBAQ::code}.to_store()
        : found.code;
    store_little<std::int32_t>(&record[field->number], number);
    if (field->row)
        store_little<std::int16_t>(&record[field->row], static_cast<std::int16_t>(name.row));
    return 1;
}

// Looks at each piece between a tab and the next tab or line end, so the first field of a line is
// never tried. Behind the last tab the search finds no end; the length is then far too large, and
// substr cuts it to what is left.
static std::vector<Name> names_in(std::string_view line)
{
    std::vector<Name> names;
    for (std::size_t at = line.find('\t'); at != line.npos; at = line.find('\t', at + 1))
        if (const auto name = read_name(line.substr(at + 1, line.find_first_of("\t\r", at + 1) - at - 1)))
            names.push_back(*name);  // else it is a text of somebody's own
    return names;
}

// Names that lead nowhere are gathered with the row they belong to, and the others go straight
// into the record. A failure ends the search, though names before it may already have been stored.
Result find_named_cards(Code archive, std::string_view line, int row, std::span<std::byte> record,
    std::vector<MissingCard>& missing)
{
    for (const Name& name : names_in(line)) {
        const Result found = put_name(archive, name, record);
        if (!found.ok())
            return found;
        if (found == 0)
            missing.push_back({row, name.text()});
    }
    return 0;
}

Result find_invoiced_notes(std::string_view text, NotesInText& notes)
{
    for (const Name& name : names_in(text)) {
        if (name.sign != invoiced_note)
            continue;
        // Set even when the note isn't here, so that a text that names no notes can be told from
        // one whose notes are missing.
        notes.are_named = true;
        const Result note = card_with_mark(DBDF::code, name.mark);
        if (!note.ok())
            return note;
        if (note > 0)
            notes.here.push_back(note.code);
    }
    return 0;
}

namespace {

// What the rows of one card take of an order's rows, in pieces.
using Deliveries = std::map<std::pair<std::int32_t, std::int32_t>, rules::Dec>;

// The order of the members matters: delivered_by fills them by position, with the article, the
// order and its row from the record and then the pieces.
struct Delivered {
    std::string article;
    std::int32_t order = 0;  // as it is stored
    std::int32_t order_row = 0;
    rules::Dec pieces;        // as the order counts them
    bool takes_back = false;  // only what was ordered below 0
};

}

// The row that they name, if it has their article; else the first one of the article that is still open.
// 0: the order has none.
template <class Orders>
static Result find_row_with(
    const Delivered& goods, std::int32_t order, const Deliveries& others, std::int32_t& found)
{
    // Places count from 1 over all rows of the order, including those of other articles, because
    // the number stored in a card is the place within the whole order.
    std::int32_t place = 0;
    std::int32_t first = 0;
    std::int32_t open = 0;
    auto rows = scan(Orders::rows_by_head(order));
    for (const auto& row : rows) {
        ++place;
        if (row[Orders::article] != goods.article)
            continue;
        const bool is_of_return = row[Orders::ordered].sign() < 0;
        // Goods taken back suit only a row ordered below 0. Others suit such a row only if their
        // own pieces aren't above 0.
        const bool suits = goods.takes_back ? is_of_return : !is_of_return || goods.pieces.sign() <= 0;
        // The named row is taken at once if article and direction agree, even if nothing of it is
        // open any more.
        if (place == goods.order_row && suits)
            return found = place, 0;
        const auto taken = others.find({goods.order, place});
        const rules::Dec ordered = rules::open_pieces<Orders>(row);
        const rules::Dec left = taken == others.end() ? ordered : ordered - taken->second;
        // Only signs are compared, not amounts. With 10 open and 4 taken by others, 6 are left,
        // and a delivery of 8 still goes there. With 10 taken, 0 is left, its sign differs, and
        // the row counts as closed.
        const bool is_open = left.sign() == ordered.sign() && left.sign() == goods.pieces.sign();
        // The fallback when no row is open: the first of the article, or for goods taken back the
        // row that they name, even if it doesn't suit.
        first = first == 0 || (goods.takes_back && place == goods.order_row) ? place : first;
        open = open == 0 && is_open ? place : open;
    }
    found = open != 0 ? open : first;
    return rows.result();
}

// Without an order, without a named row or with a mere description, there is nothing to look for,
// and the row's number comes back unchanged. Callers see from this that nothing has to be
// corrected.
static Result find_row_with(const Delivered& goods, const Deliveries& others, std::int32_t& found)
{
    found = goods.order_row;
    const auto [order, is_purchase] = rules::OrderReference::stored(goods.order);
    if (order == 0 || goods.order_row == 0 || rules::is_description(goods.article))
        return 0;
    return is_purchase ? find_row_with<rules::PurchaseOrders>(goods, order, others, found)
                       : find_row_with<rules::CustomerOrders>(goods, order, others, found);
}

// The answer depends on the kind of the whole movement and on which sort of order the row names. A
// quantity of 0 or below never counts as taken back.
static bool takes_back(Card& card, RecordView<DBRM::Stored> row)
{
    const std::int32_t kind = RecordView<DBMV::Stored>(card.bytes())[DBMV::kind];
    return row[DBRM::quantity].sign() > 0
        && (rules::OrderReference::stored(row[DBRM::order]).purchase
                ? rules::turns<rules::PurchaseOrders>(-1, kind)
                : rules::turns<rules::CustomerOrders>(-1, kind));
}

static bool takes_back(Card& card, RecordView<DBRI::Stored>)
{
    return rules::turns(-1, kind_of(DocumentHead(card.bytes())));
}

// Pieces that are taken back change their sign, so that 5 returned ones become -5 and can agree
// with an order row below 0.
template <class Of> static Delivered delivered_by(Card& card, RecordView<Of> row, const auto&... names)
{
    const rules::Dec pieces = rules::pieces_of(row);
    const bool is_turned = takes_back(card, row);
    return {row[names]..., is_turned ? -pieces : pieces, is_turned};
}

static Delivered delivered_by(Code archive, Card& card, int number)
{
    const ConstBytes record = card.row(number);
    switch (archive) {
    case DBRM::code:
        return delivered_by(
            card, RecordView<DBRM::Stored>(record), DBRM::article, DBRM::order, DBRM::order_row);
    case DBRI::code:
        return delivered_by(
            card, RecordView<DBRI::Stored>(record), DBRI::article, DBRI::order, DBRI::order_row);
    case DBRS::code: {
        const RecordView<DBRS::Stored> row(record);
        return {row[DBRS::article], row[DBRS::order], row[DBRS::order_row], row[DBRS::quantity]};
    }
    // Rows of other archives give order 0, for which find_row_with leaves everything as it is.
    default:
        return {};
    }
}

// Only for archives that have an entry with a row in the table, as the search isn't checked. When
// no row was found, the number of the order goes as well, so that the record doesn't name an order
// without a row.
static void name_order_row(Code archive, std::span<std::byte> record, std::int32_t found)
{
    const auto naming = std::ranges::find_if(
        naming_fields, [&](const NamingField& one) { return one.record == archive && one.row != 0; });
    store_little<std::int16_t>(&record[naming->row], static_cast<std::int16_t>(found));
    if (found == 0)
        store_little<std::int32_t>(&record[naming->number], 0);
}

// The order was corrected after it had left, and has no such row here: the goods go on without it.
static Result wait_for_row(
    Code archive, std::span<std::byte> record, int number, std::vector<MissingCard>& missing)
{
    std::string name;
    const Result named = add_named_cards(archive, record, name);
    // The name begins with the tab that parts it from a line, which is taken off here.
    if (named.ok() && !name.empty())
        missing.push_back({number, name.substr(1)});
    return named;
}

// Rows that name theirs rightly come first: what they take isn't open for the others.
Result find_order_rows(Code archive, Card& card, std::vector<MissingCard>& missing)
{
    // If a first row names an order row that is gone, and a second rightly names row 1 and takes
    // all of it, the first pass notes what the second takes. Only then is the first looked at
    // again, and it goes to the next open row of the article instead of to row 1.
    Deliveries taken;
    std::vector<int> others;
    for (int number = 1; number <= card.rows(); ++number) {
        const Delivered goods = delivered_by(archive, card, number);
        std::int32_t found = 0;
        if (const Result looked = find_row_with(goods, taken, found); !looked.ok())
            return looked;
        if (found != goods.order_row)
            others.push_back(number);
        else if (goods.order != 0)
            taken[{goods.order, found}] = taken[{goods.order, found}] + goods.pieces;
    }
    for (const int number : others) {
        const Delivered goods = delivered_by(archive, card, number);
        std::int32_t found = 0;
        Result looked = find_row_with(goods, taken, found);
        // Has to come before name_order_row, which clears the order's number, since the name to
        // wait for is made from that number.
        if (looked.ok() && found == 0)
            looked = wait_for_row(archive, card.row(number), number, missing);
        if (!looked.ok())
            return looked;
        name_order_row(archive, card.row(number), found);
        taken[{goods.order, found}] = taken[{goods.order, found}] + goods.pieces;
    }
    return 0;
}

// Of a card that is stored: what its other rows take isn't open any more. 0: the order has none.
static Result find_order_row(Code archive, Card& card, int number)
{
    const Delivered goods = delivered_by(archive, card, number);
    std::int32_t found = 0;
    // An empty list of deliveries is enough here, as nothing has to be taken off the open pieces.
    const Result looked = find_row_with(goods, {}, found);
    if (looked.ok() && found != goods.order_row)
        name_order_row(archive, card.row(number), found);
    // A row that named no order row needs none and counts as settled. On 0 the record has already
    // lost its order, so the caller mustn't write the card then.
    return looked.ok() ? Result(found != 0 || goods.order_row == 0) : looked;
}

// ---- Cards that haven't come yet. Who waits for one stands in the company's file under the archive of its
// rows, from which nothing leaves.

static constexpr Code awaited_archives[] = {DBOR::code, DBAQ::code, DBDF::code, DBPN::code};

static Code waiting_room_of(Code named)
{
    return database::find_archive(named)->rows;
}

// The noted text is the waiting card's archive and row before the name: "DBMV 0 >DBPN", then mark,
// place and row. The name must be one that read_name accepts, as its result is used unchecked;
// those that find_named_cards and wait_for_row gather are written by Name::text.
Result wait_for_cards(Code archive, std::int32_t card, std::span<const MissingCard> missing)
{
    for (const MissingCard& one : missing)
        if (const Result noted = let_card_leave(waiting_room_of(read_name(one.named)->archive), card,
                code_text(archive) + ' ' + std::to_string(one.row) + ' ' + one.named);
            !noted.ok())
            return noted;
    return 0;
}

// The number stands behind four letters and a space, and atoi stops at the next space. In a
// shorter text the pointer ends on the closing zero, which gives 0, the head.
static int row_that_waits(const WaitingCard& waiting)
{
    constexpr std::size_t behind_archive = 5;
    return std::atoi(waiting.text.c_str() + std::min(behind_archive, waiting.text.size()));
}

// Sorted by card and then by row, with a tab before each name, so that they can be put behind a
// line as they are. A card that is passed on thus still names those that haven't come, though its
// own fields lack their numbers. A room ends with nothing_found; any other failure is returned.
Result names_of_awaited(AwaitedNames& names)
{
    for (const Code named : awaited_archives) {
        WaitingCard waiting;
        Result found;
        while ((found = next_leaving_card(waiting_room_of(named), waiting)).ok())
            if (const std::size_t at = waiting.text.find_first_of(signs); at != waiting.text.npos)
                names[{String2ID(waiting.text, 0), waiting.card}][row_that_waits(waiting)]
                    += '\t' + waiting.text.substr(at);
        if (found != database::code::nothing_found)
            return found;
    }
    return 0;
}

// Above 0 when nobody needs to wait for it any more.
static Result name_awaited_card(const WaitingCard& waiting, Code archive, const Name& name)
{
    if (name.sign == invoiced_note) {
        const Result note = card_with_mark(DBDF::code, name.mark);
        const Result joined = note > 0 ? join_note_and_invoice(note, waiting.card) : note;
        return joined.ok() ? Result(1) : joined;
    }
    const archinfo* const of = getnamedarchinfo(archive);
    // Held from before the reading until after the writing, so that changes made to the card in
    // between aren't overwritten.
    RecordLock lock;
    if (const Result held = hold_card(archive, waiting.card, lock); !held.ok())
        return held;
    Card card(*of);
    if (const Result read = DBXReadFiles(card, waiting.card); !read.ok())
        return read;
    // The card may have lost rows while it waited. With the row gone, there is nothing left to
    // fill in, and the wait is over.
    const int row = row_that_waits(waiting);
    if (row > card.rows())
        return 1;
    const Result named = row == 0 ? put_name(archive, name, card.bytes())
                                  : put_name(of->definition->rows, name, card.row(row));
    if (!named.ok() || named == 0)
        return named;
    // A row that names an order also needs the order's row. If there is none, the card isn't
    // written, and it goes on waiting.
    if (row > 0)
        if (const Result found = find_order_row(of->definition->rows, card, row); found <= 0)
            return found;
    const Result written = RawDBXWriteFiles(card, false, waiting.card, Writing::commit);
    return written.ok() ? Result(1) : written;
}

static Result join_awaited_card(Code room, const WaitingCard& waiting)
{
    const std::string_view text = waiting.text;
    const Code archive = String2ID(text, 0);
    const std::size_t at = text.find_first_of(signs);
    const std::optional<Name> name = at == text.npos ? std::nullopt : read_name(text.substr(at));
    // When the text can't be read, or the waiting card is gone, nobody needs the name any more,
    // and below the note is only forgotten. The archive is checked before exists is asked, which
    // needs a known one.
    const bool is_there = name && getnamedarchinfo(archive) && exists(archive, waiting.card);
    // Most of the work is spared while the awaited card isn't here: no transaction is opened and
    // the note stays.
    if (is_there)
        if (const Result has_come = card_with_mark(name->archive, name->mark);
            !has_come.ok() || has_come == 0)
            return has_come;
    // Naming the card and forgetting the note belong together. Otherwise a failure between them
    // could leave a card named and still waiting.
    Transaction transaction;
    Result joined = is_there ? name_awaited_card(waiting, archive, *name) : Result(1);
    if (joined > 0)
        joined = forget_leaving_card(room, waiting.place);
    return joined.ok() ? transaction.commit() : joined;
}

// Works for about 20 milliseconds and returns true while rooms are left, so the caller has to call
// again until it gets false. The room and the last waiting card are kept between the calls. Time
// is looked at only between two cards, so a slow one may run over.
bool AwaitedCards::join_some()
{
    constexpr std::chrono::milliseconds longest {20};
    const auto began = std::chrono::steady_clock::now();
    while (room < std::size(awaited_archives) && std::chrono::steady_clock::now() - began < longest) {
        const Code waits_in = waiting_room_of(awaited_archives[room]);
        // The end of a room and a failure to read it are treated alike: the next room is begun
        // from its first card.
        if (!next_leaving_card(waits_in, waiting).ok()) {
            waiting = {};
            ++room;
        } else if (const Result joined = join_awaited_card(waits_in, waiting); !joined.ok()) {
            // The place in the room is kept after a failure, so the next round goes on behind this
            // card and one that fails doesn't hold up the others. Its note stays.
            ignore(ZRTAdd_Internal_Err(awaited_archives[room], joined, id("XXIM"), {}),
                "it is tried again after the next import");
        }
    }
    return room < std::size(awaited_archives);
}

}
