/*
 * Turns the lines of a text file into cards in memory, one head at a time. The kind of the line at
 * hand stands in next_line, which look_ahead() sets anew after each line, so that the caller and
 * the loops of read_card() can decide what comes next. read_card() takes the head, then its rows,
 * shares and lots, and each of these lines goes through read(). What is wrong with a card is noted
 * in its ReadCard and the reading goes on, whereas a failure comes back as a Result and ends it.
 * Much of the handling is for files that a person wrote, where from_exchange is false.
 */
#include "norvo/exchange/cards/card_reader.h"

#include "common/errors.h"
#include "common/upkeep.h"
#include "database/card_header.h"
#include "kt4/base/text.h"
#include "kt4/files/replace.h"
#include "norvo/cards/field_checks.h"
#include "norvo/cards/lost_digits.h"
#include "norvo/exchange/cards/card_marks.h"
#include "norvo/exchange/cards/codes_there.h"
#include "norvo/exchange/cards/known_cards.h"
#include "norvo/exchange/cards/left_out.h"
#include "norvo/exchange/cards/local_fields.h"
#include "norvo/exchange/cards/rewritten_lines.h"
#include "norvo/exchange/cards/sheet_memory.h"
#include "norvo/exchange/cards/till_receipts.h"
#include "norvo/exchange/cards/typed_text.h"
#include "norvo/session/company_records.h"
#include "norvo/session/program_options.h"
#include "norvo/session/registry.h"
#include "norvo/trade/lots.h"
#include "records/DBAC.h"
#include "records/DBCF.h"
#include "records/DBLO.h"
#include "records/DBMC.h"
#include "records/DBML.h"
#include "records/DBRB.h"
#include "records/DBRM.h"
#include "records/DBRS.h"
#include "records/DBRT.h"

#include <algorithm>
#include <array>
#include <cerrno>
#include <cstdlib>
#include <filesystem>
#include <unistd.h>

namespace norvo {

// ---- A line with a lot: what its card says, and behind that its row in the movement

static constexpr Field behind_lot(Field of_row)
{
    // The row's record lies behind a whole DBLO record: what has offset 4 in the row stands at the
    // length of DBLO plus 4.
    of_row.offset = static_cast<std::uint16_t>(of_row.offset + DBLO::Stored::length);
    return of_row;
}

// The columns of a lot's line and the layout in read_lot() are both made from this list, so a
// field that is added here gets its column and its place in the record at once.
static constexpr Field fields_of_lot[] = {DBLO::article, DBLO::lot, behind_lot(DBRT::quantity),
    behind_lot(DBRT::movement_row), DBLO::produced, DBLO::expires};

// Each column leads to its field by the id alone, and the last flag is set just for the expiry.
static IEMType columns_of_lots()
{
    IEMType type;
    for (const Field& field : fields_of_lot)
        type.columns.push_back({{static_cast<std::int32_t>(field.id)}, 0, field.id == DBLO::expires.id});
    return type;
}

// ---- The file

CardReader::CardReader(const archinfo& archive, const CardTextWish& wish, const CardImport& cards)
    : types(archive.code, names_for(wish), wish.from_exchange ? Columns::for_others : Columns::all)
    , archive(archive)
    , wish(wish)
    , cards(cards)
    , blank(archive)
    , share_type(columns_of_shares())
    , lot_type(columns_of_lots())
{
    // forget_local() gets the blank head for a head and this blank row for each row, so the row
    // has to be there before the first card is read.
    blank.add_row();
    // With an error_code a failure throws nothing and gives the lowest time there is. The marks of
    // lines then rest on place and text alone.
    std::error_code unknown;
    const auto written = std::filesystem::last_write_time(wish.file, unknown);
    written_at = static_cast<std::uint64_t>(written.time_since_epoch().count());
    opened = open_in_order();
    if (!wish.from_exchange) {
        // The file keeps a function that points to this reader. As the reader can't be copied, the
        // pointer stays good as long as the file does.
        file.is_whole = [this](std::string_view line) { return has_all_columns(line); };
        share_type.use_spreadsheets();
        lot_type.use_spreadsheets();
    }
    // If the file couldn't be opened next_line stays 0, which looks like a line, so `opened` has
    // to be asked first.
    if (opened.ok())
        look_ahead();
}

// A person may have sorted his file: then a copy is read that has the rows below their heads. It goes at
// once, and stays open.
Result CardReader::open_in_order()
{
    // A file of an exchange, or of an archive whose key is no number, is read as it lies.
    if (wish.from_exchange || !is_numbered(key_field(archive)))
        return file.open(wish.file);
    const Result ordered = put_in_order(
        archive, types, wish.file, [this](std::string_view line) { return has_all_columns(line); }, sheet);
    if (!ordered.ok() || sheet.text.empty())
        return ordered.ok() ? file.open(wish.file) : ordered;
    std::error_code unknown;
    // mkstemp() puts the name it has chosen in place of the six X and creates the file, so two
    // programs at work at once don't get the same copy.
    std::string copy = std::filesystem::temp_directory_path(unknown) / "norvo-XXXXXX";
    const int made = unknown ? -1 : ::mkstemp(copy.data());
    if (made < 0)
        return code_from_errno(unknown ? unknown.value() : errno);
    ::close(made);
    Result opened = replace_file(copy, std::as_bytes(std::span(sheet.text)));
    if (opened.ok())
        opened = file.open(copy);
    // This runs after a failure too, so that no copy stays in the temporary folder. What is
    // returned is still the result of opening.
    std::filesystem::remove(copy, unknown);
    return opened;
}

// Where known_as is set it counts instead of the path, here as in mark_of_file(); both have to
// choose alike, or the name and the mark would be those of different files.
std::string CardReader::name() const
{
    return std::string(FAGetFileName(wish.known_as.empty() ? wish.file : wish.known_as));
}

std::string CardReader::mark_of_file() const
{
    return mark_of_sheet(wish.known_as.empty() ? wish.file : wish.known_as);
}

int CardReader::line_in_file(int number) const
{
    return number >= 1 && number <= std::ssize(sheet.lines)
        ? sheet.lines[static_cast<std::size_t>(number) - 1]
        : number;
}

std::string numbers_in_words(const std::vector<int>& numbers)
{
    std::string words;
    for (const int number : numbers)
        add_to_list(words, std::to_string(number));
    return words;
}

// What was found when the file was put in order is kept by the line in the person's file, so
// came.line must be set before this is called. A remark that refuses does so here; the others wait
// in told_of_cells.
void CardReader::note_order(ReadCard& came) const
{
    const auto said = sheet.said.find(came.line);
    if (said == sheet.said.end())
        return;
    for (const SheetInOrder::Said& one : said->second) {
        const std::string rows = one.rows.empty() ? "" : "Righe del file: " + numbers_in_words(one.rows);
        if (one.refuses)
            came.refuse(one.code, 0, rows);
        else
            came.told_of_cells.emplace_back(one.code, rows);
    }
}

// Has to follow each line that was taken. Otherwise next_line would still tell the kind of the
// line before, and the loops of read_card() would take the next one for it.
void CardReader::look_ahead()
{
    next_line = IEMGetVariant(types.own(), file);
}

// Heads have the odd kinds, and the kind behind each is that of its rows. With 4 variants 1 and 3
// are heads; with 3 variants 3 is none, since no rows could follow. Below 0 the remainder is never
// 1, so the end of the file is no head.
bool CardReader::is_head() const
{
    return next_line % 2 == 1 && next_line < std::ssize(types.own().variants);
}

void CardReader::pass_line()
{
    file.finish();
    look_ahead();
}

// A line is whole with at least one tab for each column, as the kind stands before the first: a
// variant of 3 columns needs 3 tabs. Text that is no number gives kind 0 and is never whole.
bool CardReader::has_all_columns(std::string_view line) const
{
    const auto& variants = types.own().variants;
    const int variant = std::atoi(std::string(line.substr(0, line.find('\t'))).c_str());
    return variant >= 1 && variant <= std::ssize(variants)
        && std::ranges::count(line, '\t') >= std::ssize(variants[static_cast<std::size_t>(variant) - 1]);
}

// Equal lines at different places differ by the position, and the same file gives the same marks
// when it is read again. It has to be called before read_card(), which moves the position on.
std::string CardReader::mark_of_line() const
{
    MarkSum sum;
    sum.add(written_at);
    sum.add(static_cast<std::uint64_t>(file.position()));
    sum.add(std::as_bytes(std::span(file.record())));
    return mark_of_sum(sum, Kept::nowhere);
}

// ---- A card

void CardReader::keep_text(ReadCard& came) const
{
    add_to_list(came.text, file.whole_record(), "\r");
}

void CardReader::pass_card(ReadCard& came)
{
    // The line at hand is usually a head itself, so it is passed before the first look at
    // next_line; else the loop would end at once and the same line would come again.
    do {
        keep_text(came);
        pass_line();
    } while (next_line >= 0 && !is_head());
}

// A person may write "sì" where the card has a tick.
bool CardReader::takes_entry(const IEMColumn& column, std::string_view text, const Kt2Image& image) const
{
    // Only a column that leads straight to a field, with one id in its path, can hold an entry by
    // name. Here 0 means that the text names none, and the cell is left to the usual copying.
    const std::int32_t entry = wish.from_exchange || column.path.size() != 1
        ? 0
        : cards.named_entry(static_cast<Code>(column.path[0]), text);
    Kt2DataItem item;
    if (entry == 0 || SearchKt2DataItemEx(image, column.path, &item) < 0 || !is_place_in_list(item))
        return false;
    stored::put_number(image.data.subspan(item.offset, item.length), entry);
    return true;
}

// The archive's own references tell which fields name a party, by their offset. `of` must be an
// archive that find_archive() knows.
static bool names_party(Code of, const Kt2DataItem& item)
{
    return std::ranges::any_of(database::find_archive(of)->references, [&](const database::Reference& one) {
        return one.archive == DBCF::code && one.offset == item.offset;
    });
}

// Whoever opens the balances or types contracts has the customers' names, and the codes of the program
// before.
bool CardReader::takes_named_party(
    ReadCard& came, Code of, const IEMColumn& column, std::string_view text, const Kt2Image& image) const
{
    Kt2DataItem item;
    if (SearchKt2DataItemEx(image, column.path, &item) < 0 || !names_party(of, item))
        return false;
    const std::string typed(trim(text));
    std::string code = typed;
    const Field account {item.id, item.offset, item.length, item.type};
    const char kind = item.id == DBAC::ACcl.id ? 'C' : item.id == DBAC::ACfo.id ? 'F' : char();
    // find_named_card() may change `code`. If it refuses, a changed one holds what is shown behind
    // "Schede: ", and an unchanged one means that the typed text is shown. If it doesn't, an
    // unchanged code is left to the usual copying, and only another one is stored here.
    if (const std::int32_t refused = find_named_card(of, account, kind, code))
        came.refuse(refused, item.id, code == typed ? to_utf8(typed) : "Schede: " + code);
    else if (code == typed)
        return false;
    else
        stored::put_text(account.in(image.data), code);
    return true;
}

bool CardReader::takes_end_of_number(
    ReadCard& came, const IEMColumn& column, std::string_view text, const Kt2Image& image) const
{
    Kt2DataItem item;
    if (SearchKt2DataItemEx(image, column.path, &item) < 0 || !cards.holds_document_number(item.id)
        || trim(text).size() <= item.length)
        return false;
    stored::put_characters(image.data.subspan(item.offset, item.length), end_of_number(text, item.length));
    // Noted because not every field may lose its beginning: read_lot() looks here for the code of
    // a lot.
    came.cut.push_back(item.id);
    return true;
}

// An empty cell says nothing; somebody may have typed a zero.
static bool leaves_amount(const IEMColumn& column, std::string_view text, const Kt2Image& image)
{
    Kt2DataItem item;
    return trim(text).empty() && SearchKt2DataItemEx(image, column.path, &item) >= 0
        && item.type == item_type::raw;
}

// Of the line that was read last, at this place behind its kind.
void CardReader::refuse_cell(ReadCard& came, int place, const IEMColumn& column, const Kt2Image& image)
{
    // The line is read once more from its start. Place 1 is the first column: the loop runs for 0
    // and 1, so it takes the kind and then the cell. finish() has to follow, so that the next
    // look_ahead() begins behind the line.
    IEMField cell;
    file.again();
    for (int before = 0; before <= place && file.next_field(cell); ++before) { }
    file.finish();
    Kt2DataItem item;
    if (SearchKt2DataItemEx(image, column.path, &item) < 0)
        return came.refuse(refusal::invalid_value);
    came.refuse(refusal_of_value(cell.text, item.type, item.length), static_cast<Code>(column.path.back()),
        formatted("Riga del file: %s, con %s", std::to_string(line_in_file(file.number())),
            to_utf8(trim(cell.text))));
}

// A line of the card, of whatever kind; then the next one is looked at.
Result CardReader::read(
    ReadCard& came, Code of, const IEMType& type, const Kt2Image& image, std::int32_t variant)
{
    keep_text(came);
    came.has_no_end |= file.has_no_end();
    // What was told is counted for one line at a time, as read_named() finds out from it which
    // fields this line leaves out.
    came.told.clear();
    std::vector<const IEMColumn*> columns;
    const Result read = IEMCopyTypeVariant(
        type, file, image, variant, [&](std::int32_t, const IEMColumn* column, const IEMField* text) {
            // Columns without a path are kept as well, because a bad cell is reported by its place
            // among all of them.
            if (column)
                columns.push_back(column);
            if (!column || column->path.empty())
                return column != nullptr;
            came.told.push_back(static_cast<Code>(column->path.back()));
            // One cell with text is enough for the whole card. take_next() drops a card without a
            // mark that is still empty at its end.
            came.is_empty &= trim(text->text).empty();
            // Both write into the field themselves, so what they have taken gets neither to
            // look_at() nor to the usual copying.
            if (!wish.from_exchange
                && (takes_named_party(came, of, *column, text->text, image)
                    || takes_end_of_number(came, *column, text->text, image)))
                return true;
            if (!wish.from_exchange)
                came.look_at(of, *column, text->text, image);
            // True without a write keeps the amount that the record has, where copying would treat
            // the empty cell as a value.
            if (!wish.from_exchange && leaves_amount(*column, text->text, image))
                return true;
            return takes_entry(*column, text->text, image);
        });
    if (read > 0)
        refuse_cell(came, read, *columns[static_cast<std::size_t>(read.code) - 1], image);
    if (!file.refused_characters().empty())
        came.refuse(refusal::unknown_characters);
    // A bad cell gives its place, such as 3, and has refused the card by now, so 3 becomes 0 and
    // the reading goes on. A failure below 0 stays as it is.
    return std::min(read.code, 0);
}

Result CardReader::read_named(
    ReadCard& came, const IEMType& type, const Kt2Image& image, std::int32_t variant, int row)
{
    const Code of = row == 0 ? archive.code : archive.definition->rows;
    Result result = read(came, of, type, image, variant);
    if (!wish.from_exchange) {
        if (row == 0) {
            came.number = database::card_number(image.data);
            came.is_made_by_another = is_made_by_another(of, image.data);
            if (of == DBPN::code && stored::is_blank(DBPN::type, image.data)) {
                // Heads have kinds 1, 3 and 5, which give the types 1, 2 and 3. The type counts as
                // told, so that it isn't listed among the fields left out.
                RecordRef<DBPN::Stored>(image.data).set(DBPN::type, (variant + 1) / 2);
                came.told.push_back(DBPN::type.id);
            }
            came.left_out.of_head = fields_without(of, came.told);
        } else {
            if (const std::int32_t card
                = RecordView<database::RowHeader>(image.data)[database::row_header::card])
                came.rows_left_with.insert(card);
            came.left_out.of_rows.push_back(fields_without(of, came.told));
        }
        if (of == DBPN::code)
            came.integrates = RecordView<DBPN::Stored>(image.data)[DBPN::mirrored_entry];
        // Stands behind the lines that read the number, the row's card and the mirrored entry,
        // since it may change these fields.
        forget_local(of, image.data, row == 0 ? blank.bytes() : blank.row(1));
        give_back_zeros(of, image.data);
    }
    // file.record() must still be the line just read, which is why look_ahead() is called at the
    // very end.
    if (result.ok())
        result = find_named_cards(of, file.record(), row, image.data, came.missing);
    if (result.ok())
        result = read_codes(came, of, image.data);
    look_ahead();
    return result;
}

// Barcodes and other codes are the same everywhere.
static Result read_code_of_till(std::span<std::byte> record)
{
    const std::int32_t kind = company_status()[SYST::till_code];
    if (kind == SYST::till_knows_barcode || kind == SYST::till_knows_other_code)
        return 0;
    // What remains is an article's code. It is lent to a blank DBRM record, so that it is read
    // like the article of such a row, and then put back.
    RecordRef<DBRS::Stored> row(record);
    Record<DBRM::Stored> goods;
    const Result read = read_named_codes(DBRM::code, goods.set(DBRM::article, row[DBRS::article]).bytes());
    if (read.ok())
        row.set(DBRS::article, goods[DBRM::article]);
    return read;
}

Result CardReader::read_codes(ReadCard& came, Code of, std::span<std::byte> record) const
{
    Result read = types.has_codes_of_others() ? read_named_codes(of, record) : Result(0);
    if (read.ok() && of == DBRS::code && types.has_codes_of_others())
        read = read_code_of_till(record);
    // A code that is refused concerns this card alone: it is noted, and 0 lets the reading go on.
    // Other failures get out.
    if (refuses(read))
        came.refused = read;
    return refuses(read) ? Result(0) : read;
}

// Other articles may have lots of the same code.
static void give_back_zeros_of_lot(RecordRef<DBLO::Stored> lot)
{
    // The article goes first, because the lot is then looked for under it. If no such lot is found
    // the code stays as typed.
    give_back_zeros(DBLO::code, lot.bytes());
    const std::string article = lot[DBLO::article];
    const std::string whole = code_with_zeros(lot[DBLO::lot], DBLO::lot.length,
        [&](const std::string& code) { return has_record(DBLO::by_article(article, code)); });
    if (!whole.empty())
        lot.set(DBLO::lot, whole);
}

Result CardReader::read_lot(ReadCard& came)
{
    static const std::vector<Kt2DataItem> layout = layout_of(fields_of_lot);
    // One stretch of bytes holds the lot and behind it the row, so that a single image takes all
    // columns. `lot` and `of_row` are views of it and show what read() has written.
    std::array<std::byte, DBLO::Stored::length + DBRT::Stored::length> record {};
    const std::span<std::byte> bytes(record);
    const RecordRef<DBLO::Stored> lot(bytes.first(DBLO::Stored::length));
    const RecordView<DBRT::Stored> of_row(bytes.subspan(DBLO::Stored::length));
    ZeroKt2Image({layout, record});
    Result result = read(came, DBLO::code, lot_type, {layout, record}, -1);
    // A document's number may do with its end, but a shortened code would be that of another lot.
    if (std::ranges::count(came.cut, DBLO::lot.id) > 0)
        came.refuse(refusal::code_too_long, DBLO::lot.id);
    if (!wish.from_exchange)
        give_back_zeros_of_lot(lot);
    if (result.ok())
        result = read_codes(came, DBLO::code, lot.bytes());
    if (!result.ok())
        return result;
    const int row = of_row[DBRT::movement_row];
    // A row of DBML points to a lot that has to be here, so it is looked up at once and its id
    // goes into the row. An earlier refusal stays, and a row number is used only from 1 to rows().
    if (archive.code == DBML::code) {
        const auto known = find_record(DBLO::by_article(lot[DBLO::article], lot[DBLO::lot]));
        if (!known && came.refused == 0)
            came.refuse(known.missing() ? code_missing_in(DBLO::code) : known.result.code);
        else if (known && row >= 1 && row <= came.card.rows())
            RecordRef<DBRT::Stored>(came.card.row(row)).set(DBRT::lot, known.id);
    } else {
        // The first lot of a row makes the entry and later ones find it: two lines for row 2 give
        // one entry with two lots.
        RowWithLots& with_lots
            = came.lots.try_emplace(row, RowWithLots {row, lot[DBLO::article], {}}).first->second;
        with_lots.lots.push_back(
            {0, lot[DBLO::lot], of_row[DBRT::quantity], lot[DBLO::produced], lot[DBLO::expires]});
    }
    look_ahead();
    return result;
}

Result CardReader::read_card(ReadCard& came, const IEMType& type)
{
    const std::int32_t head = next_line;
    Result result = read_named(came, type, came.card.image(), head, 0);
    // The kind was told by the file's own types, while `type` may be another with fewer variants,
    // hence the check.
    if (head <= std::ssize(type.variants))
        came.columns = type.variants[static_cast<std::size_t>(head) - 1];
    came.end_of_head = came.text.size();
    // Only rows of this head's kind belong to it: behind a head of kind 3 just lines of kind 4 are
    // taken. add_row() comes before rows() is asked, so the first row has number 1.
    while (result.ok() && next_line == head + 1) {
        const auto row = came.card.add_row();
        result = read_named(came, type, {archive.row_layout, row}, head + 1, came.card.rows());
        find_article(archive.code, row);
    }
    if (result.ok() && wish.from_exchange)
        result = find_order_rows(archive.definition->rows, came.card, came.missing);
    while (result.ok() && next_line == share_line) {
        const archinfo& movements = *getnamedarchinfo(DBMC::code);
        // The share is read right into its place in came.shares. The reference holds until the
        // next emplace_back(), which may move the records.
        Record<DBRB::Stored>& share = came.shares.emplace_back();
        result = read(came, DBRB::code, share_type, {movements.row_layout, share.bytes()}, -1);
        if (!wish.from_exchange)
            give_back_zeros(DBRB::code, share.bytes());
        if (result.ok())
            result = read_codes(came, DBRB::code, share.bytes());
        look_ahead();
    }
    // Lots come behind the rows, since read_lot() may write into a row that must be there by then.
    while (result.ok() && next_line == lot_line)
        result = read_lot(came);
    // Only now are the head and all rows there, from which a receipt gets its mark. If it gets
    // none, the one made of its line stays.
    if (came.has_new_mark) {
        if (const std::string mark = mark_of_receipt(archive.code, came.card, Kept::nowhere); !mark.empty())
            came.mark = mark;
        add_mark(came, types, came.mark);
    }
    if (came.card.rows() == 0 && next_line >= 0 && !is_head())  // its rows can't be read
        came.refuse(refusal::invalid_value);
    if (next_line < 0 && file.is_cut()) {  // its last rows may be missing
        came.refuse(refusal::invalid_value);
        // The broken line goes into the text too, so that the refused card is kept with all that
        // came of it.
        came.text.append(1, '\r').append(file.record());
    }
    return result;
}

}
