/*
 * Keeps the lines of cards as compressed text in an archive's kept sheets and finds them there
 * again. The text of a part begins with the names of the columns; then each card has a heading
 * with its number, sum, two lengths and file, and its lines follow. LeavingSheet gathers many
 * cards into such parts, while SheetMemory writes a part for a single card. KnownLists and
 * SheetMemory read them through each_card(), which hands out views into the unpacked text, so that
 * text has to outlive whatever was found in it.
 */
#include "norvo/exchange/cards/sheet_memory.h"

#include "database/transaction.h"
#include "kt4/base/format.h"
#include "kt4/files/delimited.h"
#include "records/TBPU.h"

#include <zlib.h>

#include <algorithm>
#include <charconv>
#include <limits>

namespace norvo {

// It stands where a card would have its mark.
Result remember(Code archive, const MarkSum& of, std::string_view text)
{
    const std::string mark = mark_of_sum(of, Kept::nowhere);
    // The mark goes in front of the text because the card's number alone needn't tell two marks
    // apart; remembered() gives the text back only where the same mark stands before it.
    return note_marked_card(archive, number_of_mark(mark), mark + std::string(text));
}

std::string remembered(Code archive, const MarkSum& of)
{
    const std::string mark = mark_of_sum(of, Kept::nowhere);
    std::string text;
    const Result found = mark_of_card(archive, number_of_mark(mark), &text);
    return found > 0 && text.starts_with(mark) ? text.substr(mark.size()) : std::string();
}

// ---- Texts, packed behind their length

static constexpr std::size_t length_digits = 8;

// The length before packing stands in front as eight hexadecimal digits, so 300 bytes begin with
// 0000012C. Empty where zlib fails.
static std::string packed_text(std::string_view text)
{
    uLongf length = compressBound(text.size());
    std::string packed = formatted("%08X", static_cast<unsigned>(text.size()));
    packed.resize(length_digits + length);
    if (compress2(reinterpret_cast<Bytef*>(packed.data() + length_digits), &length,
            reinterpret_cast<const Bytef*>(text.data()), text.size(), Z_BEST_SPEED)
        != Z_OK)
        return {};
    // compress2() has put the true length in place of the upper bound, so this cuts off what
    // wasn't used.
    packed.resize(length_digits + length);
    return packed;
}

// Empty: it isn't what was written.
static std::string unpacked_text(std::string_view packed)
{
    std::uint32_t size = 0;
    const std::string_view digits = packed.substr(0, length_digits);
    std::from_chars(digits.data(), digits.data() + digits.size(), size, 16);
    packed.remove_prefix(digits.size());
    constexpr std::size_t most = 1032;  // times shorter
    // Deflate can't shrink a text much further than this, so a damaged length is turned down
    // before memory is taken for it. With 100 packed bytes a length of 104231 still passes, while
    // 104232 gives 101 and doesn't.
    if (size / most > packed.size())
        return {};
    std::string text(size, '\0');
    uLongf length = size;
    const int unpacked = uncompress(reinterpret_cast<Bytef*>(text.data()), &length,
        reinterpret_cast<const Bytef*>(packed.data()), packed.size());
    return unpacked == Z_OK && length == size ? text : std::string();
}

// ---- In them, each card has a line that says how long its own are

static std::string heading_of(std::int32_t card, const std::string& sum, std::string_view sheet,
    std::string_view here = {}, const std::string& file = {})
{
    // Card 12 with the sum ab, 40 bytes of lines and file f becomes "12 ab 40 0 f". The reader
    // splits at blanks, so neither sum nor file may have one inside. The lengths count bytes,
    // which lets the lines themselves hold line feeds.
    return std::to_string(card) + ' ' + sum + ' ' + std::to_string(sheet.size()) + ' '
        + std::to_string(here.size()) + ' ' + file + '\n';
}

static std::string text_of(const std::vector<LineCells>& lines)
{
    std::string text;
    for (const LineCells& line : lines) {
        for (std::size_t cell = 0; cell < line.size(); ++cell)
            text += (cell == 0 ? "" : "\t") + as_field(line[cell]);
        text += '\r';
    }
    return text;
}

static std::string_view next_word(std::string_view& line)
{
    const std::string_view word = line.substr(0, line.find(' '));
    // The last word has no blank behind it; the smaller of the two keeps this within the line.
    line.remove_prefix(std::min(word.size() + 1, line.size()));
    return word;
}

template <class Number> static Number next_number(std::string_view& line)
{
    const std::string_view word = next_word(line);
    // Stays zero where the word is no number.
    Number number = 0;
    std::from_chars(word.data(), word.data() + word.size(), number);
    return number;
}

// None where another version of the program has written other columns.
template <class Visit>
static void each_card(std::string_view text, const std::string& columns, const Visit& visit)
{
    // Cuts from the front of `text` and moves on. Too great a length, or npos from a search that
    // found nothing, takes all that is left.
    const auto take = [&](std::size_t length) {
        const std::string_view taken = text.substr(0, length);
        text.remove_prefix(taken.size());
        return taken;
    };
    const auto next_line = [&] {
        const std::string_view line = take(text.find('\n'));
        take(1);
        return line;
    };
    if (next_line() != columns)
        return;
    while (!text.empty()) {
        std::string_view heading = next_line();
        const auto card = next_number<std::int32_t>(heading);
        const std::string_view sum = next_word(heading);
        // The lengths come from the heading, the bytes from the text behind it. These steps have
        // to follow the order in which heading_of() and its callers write.
        const std::string_view sheet = take(next_number<std::size_t>(heading));
        const std::string_view here = take(next_number<std::size_t>(heading));
        visit(card, sum, sheet, here, next_word(heading));
    }
}

// ---- What leaves

std::string mark_of_sheet(const FileSpec& file)
{
    MarkSum sum;
    sum.add(std::as_bytes(std::span(file)));
    sum.add(static_cast<std::uint64_t>(RecordView<TBPU::Stored>(zrt_udp.user)[TBPU::PUNU]));
    return sum.digits(8);
}

// `text` is made from the member, as the parameter has been moved from by then. That needs
// `columns` to be declared before `text`.
LeavingSheet::LeavingSheet(Code archive, std::string columns, std::string file)
    : archive(archive)
    , columns(std::move(columns))
    , file(std::move(file))
    , text(this->columns + '\n')
{
}

void LeavingSheet::add(std::int32_t card, const std::string& sum, std::string_view lines)
{
    text += heading_of(card, sum, lines, {}, file);
    text += lines;
    // Looked at only behind a whole card, so a card is never split between parts, and a part may
    // be longer than the limit by its last one.
    if (text.size() > full_part)
        pack();
}

void LeavingSheet::pack()
{
    packed.push_back(packed_text(text));
    text = columns + '\n';
}

Result LeavingSheet::keep(std::int32_t as, std::span<const std::int32_t> instead_of)
{
    // Text no longer than the names of the columns has no card in it. It is packed only where
    // there is no part at all, so that at least one is kept.
    if (packed.empty() || text.size() > columns.size() + 1)
        pack();
    // With one part and three former places, two parts without cards go in front, and each place
    // gets a new text.
    while (packed.size() < instead_of.size())
        packed.insert(packed.begin(), packed_text(columns + '\n'));  // so that the former text goes
    // All parts are kept or none: after a failure the transaction isn't committed. Only the first
    // part bears `as`; the others say that they go on, by which KnownLists::read() knows where a
    // list ends.
    Transaction whole;
    Result kept;
    for (std::size_t part = 0; part < packed.size() && kept.ok(); ++part)
        kept = keep_sheet(archive, part == 0 ? as : sheet_goes_on, packed[part],
            part < instead_of.size() ? instead_of[part] : 0);
    return kept.ok() ? whole.commit() : kept;
}

// ---- What is known

KnownLists::KnownLists(Code archive, std::string columns, Wanted wanted)
    : archive(archive)
    , columns(std::move(columns))
    , wanted(std::move(wanted))
    , part {.place = std::numeric_limits<std::int32_t>::max()}
{
}

// The file that the first card in the text came in, as all others there did.
static std::string_view file_in(std::string_view text)
{
    text.remove_prefix(std::min(text.find('\n'), text.size() - 1) + 1);
    std::string_view heading = text.substr(0, text.find('\n'));
    // Card, sum and both lengths stand before the file.
    for (int before = 0; before < 4; ++before)
        next_word(heading);
    return heading;
}

// Its texts alone; none where nobody wants it.
bool KnownLists::read(KnownList& list)
{
    list = {};
    bool is_wanted = true;
    do {
        if (!kept_sheet(archive, part).ok())
            return false;
        // Goes to the loop's condition, so the other parts of an unwanted list are passed without
        // being unpacked.
        if (!is_wanted)
            continue;
        std::string text = unpacked_text(part.text);
        // A part that can't be unpacked doesn't tell its file. It stays in the list, so that its
        // place is known and can be written anew.
        is_wanted = text.empty() || wanted(file_in(text));
        if (is_wanted) {
            list.texts.push_back(std::move(text));
            list.packed.push_back(std::move(part.text));
            list.places.push_back(part.place);
        }
    } while (part.card == sheet_goes_on);
    return true;
}

// The keys and lines are views into `texts`, which read() has filled completely before the first
// is taken. A KnownList can therefore be moved but not copied. Of several cards with the same sum
// the first one met stays, and lists without a card in these columns are passed over.
bool KnownLists::next(KnownList& list)
{
    while (read(list)) {
        for (std::size_t place = 0; place < list.texts.size(); ++place)
            each_card(list.texts[place], columns,
                [&](std::int32_t card, std::string_view sum, std::string_view line, std::string_view,
                    std::string_view file) {
                    list.file = file;
                    list.lines.emplace(sum, KnownList::Line {card, line, place});
                });
        if (!list.lines.empty())
            return true;
    }
    list = {};
    return false;
}

SheetMemory::SheetMemory(Code archive, std::string columns)
    : archive(archive)
    , columns(std::move(columns))
{
}

bool SheetMemory::Part::has_left() const
{
    // Notes are kept under their card's number and leaving sheets under a code, so card numbers
    // have to lie above that code.
    return card <= sheet_begins;
}

void SheetMemory::read_parts()
{
    // Read once for each SheetMemory: what is noted through it later doesn't appear in `parts`.
    is_read = true;
    for (WaitingCard sheet {.place = std::numeric_limits<std::int32_t>::max()};
         kept_sheet(archive, sheet).ok();)
        parts.push_back(std::make_unique<Part>(Part {sheet.card, std::exchange(sheet.text, {})}));
}

void SheetMemory::unpack(Part& part) const
{
    // An empty `packed` says that the part has been unpacked, even if that failed, so it isn't
    // tried again.
    part.text = unpacked_text(std::exchange(part.packed, {}));
    each_card(part.text, columns,
        [&](std::int32_t card, std::string_view sum, std::string_view sheet, std::string_view here,
            std::string_view file) {
            part.cards.emplace(std::pair(card, sum), Part::Lines {sheet, here, file});
        });
}

static constexpr std::string_view of_typed = "typed";  // in place of their sum

std::vector<SheetMemory::Typed> SheetMemory::typed()
{
    if (!is_read)
        read_parts();
    std::vector<Typed> typed;
    for (const auto& part : parts) {
        if (part->has_left())
            continue;
        if (!part->packed.empty())
            unpack(*part);
        for (const auto& [card, lines] : part->cards)
            if (card.second == of_typed)
                typed.push_back({{card.first, std::string(lines.here.substr(0, lines.here.find('\r')))},
                    cells_of_lines(lines.sheet), std::string(lines.file)});
    }
    return typed;
}

Result SheetMemory::note_typed(const Typed& typed) const
{
    const std::int32_t card = typed.card.number;
    return keep(card, card, std::string(of_typed), {typed.lines, {{typed.card.sum}}, typed.file});
}

// Goes from the latest part to the earliest and unpacks only those that can matter. With a sum,
// one leaving is enough, as an earlier one with the same sum has the same lines; without a sum all
// are looked at.
std::vector<KnownLines> SheetMemory::of(std::int32_t card, const std::string& sum)
{
    if (!is_read)
        read_parts();
    std::vector<KnownLines> known;
    std::size_t left = 0;  // behind the last one that has
    for (const auto& part : parts) {
        const bool says_nothing_new = part->has_left() && left > 0 && !sum.empty();
        if (says_nothing_new || (!part->has_left() && part->card != card))
            continue;
        if (!part->packed.empty())
            unpack(*part);
        // An empty sum sorts before all others, so this finds the card's first entry whatever its
        // sum is.
        const auto found = part->cards.lower_bound(std::pair(card, std::string_view(sum)));
        if (found == part->cards.end() || found->first.first != card
            || (sum.empty() ? found->first.second == of_typed : found->first.second != sum))
            continue;
        const auto& [sheet, here, file] = found->second;
        known.push_back({cells_of_lines(sheet), cells_of_lines(here.empty() ? sheet : here),
            std::string(file), part->has_left()});
        if (part->has_left())
            left = known.size();
    }
    if (left == 0)
        return {};
    // The last one has to be one that has left. From a note, a leaving and an older note, `left`
    // is 2, and a copy of the second goes behind the third.
    if (left < known.size())
        known.push_back(KnownLines(known[left - 1]));
    return known;
}

Result SheetMemory::note(std::int32_t card, const std::string& sum, const KnownLines& lines) const
{
    return keep(card, card, sum, lines);
}

Result SheetMemory::note_first(std::int32_t card, const std::string& sum, const KnownLines& lines) const
{
    return keep(sheet_goes_on, card, sum, lines);
}

Result SheetMemory::keep(
    std::int32_t as, std::int32_t card, const std::string& sum, const KnownLines& lines) const
{
    const std::string sheet = text_of(lines.sheet);
    const std::string here = text_of(lines.here);
    return keep_sheet(archive, as,
        packed_text(columns + '\n' + heading_of(card, sum, sheet, here, lines.file) + sheet + here));
}

}
