/*
 * Writes the cards of an archive as text, with a message at the end that tells how many came out
 * and which kinds were passed over. do_export walks through the archive, filters each record and
 * turns it into one line, or lets RowsAsText read the whole card and write its head and rows.
 * Beside the text it gathers what has left, so that a list that comes back can be compared with
 * it. That memory is kept only after the file has been committed.
 */
#include "norvo/upkeep/archive_export.h"

#include "common/upkeep.h"
#include "database/archive.h"
#include "database/marks.h"
#include "database/records.h"
#include "kt4/base/text.h"
#include "norvo/cards/list_logic.h"
#include "norvo/exchange/cards/card_lines.h"
#include "norvo/exchange/cards/card_marks.h"
#include "norvo/exchange/cards/saved_cards.h"
#include "norvo/exchange/cards/sheet_memory.h"
#include "norvo/exchange/out_file.h"
#include "norvo/prints/job.h"
#include "norvo/session/alerts.h"
#include "norvo/session/registry.h"
#include "norvo/upkeep/kept_lines.h"
#include "norvo/upkeep/price_text.h"
#include "records/DBMC.h"
#include "records/DBMG.h"
#include "records/DBPA.h"
#include "records/DBPN.h"
#include "records/DBRB.h"

#include <optional>

namespace norvo {

// A price list is judged by its blank price alone and never gets as far as the check for deleted
// records.
static bool is_left_out(const TextExport& wish, ConstBytes record)
{
    // A list has a line for each article, whether it has a price of its own or not.
    if (wish.archive->code == DBLP::code && RecordView<DBLP::Stored>(record).blank(DBLP::price))
        return !wish.all;
    return !wish.all && is_deleted(*database::find_archive(wish.archive->code), record);
}

static bool comes_with_another(Code archive, ConstBytes record)
{
    return (archive == DBPA::code || archive == DBPN::code) && is_made_by_another(archive, record);
}

// What they are made of has no line.
static bool is_kit(Code archive, ConstBytes record)
{
    return archive == DBMG::code && RecordView<DBMG::Stored>(record)[DBMG::kind] == DBMG::kit;
}

// Once the year of its entry is closed, nothing else brings a movement of the centres.
static void let_go_of_removed_entry(Card& centres)
{
    // Clears the entry's number in the head and in each row, but only in the card in memory;
    // nothing is saved here. Any answer other than a missing entry leaves the link as it is.
    RecordRef<DBMC::Stored> head(centres.bytes());
    if (head[DBMC::entry] == 0 || !find_record(DBPN::by_number(head[DBMC::entry])).missing())
        return;
    head.set(DBMC::entry, 0);
    for (int row = 1; row <= centres.rows(); ++row)
        RecordRef<DBRB::Stored>(centres.row(row)).set(DBRB::entry, 0).set(DBRB::entry_row, 0);
}

namespace {

// One line for the head and one for each row, in the columns of all that the cards have.
class RowsAsText {
public:
    // `leaving` takes the sum of `type`'s columns, so `type` has to stay declared before it.
    // `wish` is held by reference and must outlive the object.
    RowsAsText(const TextExport& wish, const FileSpec& path)
        : wish(wish)
        , type(columns_of_cards(wish.archive->code, Columns::all))
        , leaving(wish.archive->code, sum_of_columns(type), mark_of_sheet(path))
    {
        type.use_spreadsheets();
    }

    std::string names() const
    {
        std::string text;
        // Only entries have columns that depend on their type.
        const int variants = wish.archive->code == DBPN::code ? static_cast<int>(type.variants.size()) : 2;
        // Odd variants name the columns of heads, even ones those of rows. With heads beside rows,
        // variant 1 ends in a tab and variant 2 in a line end, so both make one line.
        for (int variant = 1; variant <= variants; ++variant) {
            const bool is_followed = wish.heads_beside_rows && variant % 2 == 1;
            text += wish.names ? names_for_people(type, variant, is_followed ? LineEnd::tab : LineEnd::cr)
                               : names_of_columns(wish.archive->code, type, variant);
        }
        return text;
    }

    Result add(std::int32_t number, std::string& text)
    {
        Card card(*wish.archive);
        if (const Result read = DBXReadFiles(card, number); !read.ok())
            return read;
        if (wish.archive->code == DBMC::code)
            let_go_of_removed_entry(card);
        // Has to come before mark_of, which reads the mark that goes into the text. If no mark can
        // be given, the export goes on.
        if (leaves_later(wish.archive->code, number))  // by the same mark
            ignore(
                give_marks(wish.archive->code, {&number, 1}), "who may write no cards imports none either");
        HeadMark mark {{}, zrt_udp.company, sum_of_columns(type)};
        if (const Result marked = mark_of(wish.archive->code, number, mark.card); !marked.ok())
            return marked;
        std::string lines;
        const Result written = std_md_export(*wish.archive, card, type, lines,
            {.all_rows = wish.all,
                .lots = wish.lots,
                .shares = !wish.heads_beside_rows,
                .master_on_every_row = wish.heads_beside_rows,
                .mark = wish.heads_beside_rows ? "" : mark.text()});
        // The sum is worked out from the lines without it and then put right behind the mark. It
        // is taken of the UTF-8 text, as that is what the file gets. Where the mark isn't found,
        // the card goes out without a sum and isn't remembered.
        if (const std::size_t place = wish.heads_beside_rows ? lines.npos : lines.find(mark.text());
            place != lines.npos) {
            const std::string as_written = to_utf8(lines);
            const std::string sum = sum_of_lines(as_written);
            lines.insert(place + mark.text().size(), sum);
            leaving.add(number, sum, as_written);
        }
        text += lines;
        return written;
    }

    // Once the file is whole. A sheet of which nothing is known changes less when it comes back.
    void keep()
    {
        if (!wish.heads_beside_rows)
            ignore(leaving.keep(), "the lines' sums still tell what has changed");
    }

private:
    const TextExport& wish;
    IEMType type;
    LeavingSheet leaving;
};

}

Result do_export(const TextExport& wish, const FileSpec& path)
{
    const archinfo& archive = *wish.archive;
    Job job(id("EXPO"), MGetString(text_id::TXEX, {archive.definition->name}),
        numinfile_from_status(archive.code));
    if (!job)
        return database::code::cancelled;
    OutFile file(path);
    // Tried before the walk, so a place that can't be written to is refused at once and not after
    // a long export.
    if (const Result placed = file.check_place(); !placed.ok())
        return placed;
    const IEMType type = create_iemspec(wish.fields);
    // Cards with rows go through RowsAsText; the others become one line each, in the fields that
    // were wished for.
    std::optional<RowsAsText> with_rows
        = has_lines_of_rows(archive) ? std::optional<RowsAsText>(std::in_place, wish, path) : std::nullopt;
    if (with_rows)
        file.write(to_utf8(with_rows->names()));
    else if (wish.names)
        file.write(names_line(archive, wish.fields) + '\r');
    // Only for plain lists whose cards can be told apart by their lines; cards with rows have
    // their own memory in RowsAsText.
    std::optional<LeavingList> leaving;
    if (!with_rows && KeptLines::tell_cards_apart(archive))
        leaving.emplace(archive, path);
    std::string line;
    const bool has_prices = archive.code == DBLP::code;
    const auto& as_of_today = list_logic(archive.code).as_of_today;
    std::vector<std::byte> record(database::find_archive(archive.code)->length);
    database::Walk walk(archive.code, 1);
    std::int32_t count = 0;
    int kits = 0;
    int made_by_others = 0;
    while (const std::int32_t number = walk.next(record)) {
        // Leaves before commit, as the failures below do, so no sheet is remembered for an export
        // that was broken off.
        if (!job.step())
            return database::code::cancelled;
        // Before the filters, so that the conditions judge the values of today and not the stored
        // ones.
        if (as_of_today)
            as_of_today(record);
        // Stands before the two counts below: a kit that the conditions shut out isn't reported as
        // passed over.
        if (is_left_out(wish, record) || !wish.conditions.pass(archive.code, record))
            continue;
        if (!wish.all && comes_with_another(archive.code, record)) {
            ++made_by_others;
            continue;
        }
        // Unlike the records above, kits are passed over even where all are wished for.
        if (is_kit(archive.code, record)) {
            ++kits;
            continue;
        }
        if (with_rows) {
            if (const Result added = with_rows->add(number, line); !added.ok())
                return added;
        } else {
            std::vector<std::byte> shown
                = has_prices ? price_as_text(RecordView<DBLP::Stored>(record)) : record;
            // Remembers the record as shown, with prices already turned into text, since that is
            // the form that leaves.
            if (leaving)
                leaving->add(number, shown);
            ignore(IEMExpType(type, LockCard(archive, shown), line), "the type has these columns");
        }
        file.write(to_utf8(line));
        // RowsAsText::add appends to the text, so without this each card would be written again
        // with the next one.
        line.clear();
        // Counts cards, not lines: one with a head and three rows adds 1.
        ++count;
    }
    // The walk answers 0 at its end and on a failure alike; only its result tells them apart. A
    // list cut short must not be committed.
    if (!walk.result().ok())
        return walk.result();
    if (const Result written = file.commit(); !written.ok())
        return written;
    // Only now is it certain that the file exists as it is remembered. Neither memory can make the
    // export fail any more.
    if (with_rows)
        with_rows->keep();
    if (leaving)
        ignore(leaving->keep(), "the list comes back as one that others have made");
    std::string outcome = formatted(MGetString(text_id::TXEN), count);
    // Tells the person why the number may be smaller than expected; a kind that didn't occur isn't
    // mentioned.
    if (kits > 0)
        outcome += "\n\n" + MGetString(text_id::TXKI, {std::to_string(kits)});
    if (made_by_others > 0)
        outcome += "\n\n" + MGetString(text_id::TXNA, {std::to_string(made_by_others)});
    job.finish(outcome);
    return count;
}

}
