/*
 * Puts the lines of a sheet back below the heads they belong to after somebody has sorted it.
 * read() first learns the names of columns from the whole file and then groups the lines by the
 * head above them. put_in_order() notes which rows are at home, moves the others to the head whose
 * number they bear and adds up the work. Only when a row has moved does it write a new text, with
 * the line in the file for each of its lines. Doubts are gathered as warnings or refusals under
 * the line of the card's head.
 */
#include "norvo/exchange/cards/sorted_sheet.h"

#include "common/arrivals.h"
#include "database/archive.h"
#include "database/card_header.h"
#include "kt4/base/text.h"
#include "kt4/files/delimited.h"
#include "norvo/exchange/cards/card_marks.h"

#include <algorithm>
#include <cstdlib>
#include <optional>
#include <set>

namespace norvo {

namespace {

struct Line {
    int number = 0;  // in the file
    int kind = 0;    // 0: the names of columns, or none that is known
    std::string text;
    int card = 0;   // of a head its number, of a row that of the head which it left with
    int place = 0;  // of a row, there
};

// `below` has what stands under the head in the file, `from_elsewhere` what was sent to it. They
// are kept apart until writing, so that a row just sent isn't looked at again.
struct SheetCard {
    Line head;
    std::vector<Line> below;
    std::vector<Line> from_elsewhere;
    bool has_lost_rows = false;

    // Asked once rows have been sent home, so a head that lost all of them counts too.
    bool is_bare_copy() const
    {
        return head.card == 0 && from_elsewhere.empty() && std::ranges::none_of(below, is_row);
    }
    // A new card was copied from a single one, or has rows of several since the sheet was sorted.
    bool is_copy_of_one() const
    {
        std::set<int> places;
        int copied = 0;
        // Rows 1 and 2 of card 7 are a copy of one. Rows of cards 7 and 9, or row 1 of card 7
        // twice, are not. Rows without a card don't matter.
        for (const Line& row : below)
            if (is_row(row) && row.card != 0) {
                if ((copied != 0 && row.card != copied) || !places.insert(row.place).second)
                    return false;
                copied = row.card;
            }
        return head.card == 0;
    }
    static bool is_row(const Line& line)
    {
        return line.kind > 0 && line.kind % 2 == 0 && line.kind < share_line;
    }
};

class SheetLines {
public:
    SheetLines(const archinfo& archive, TypesInFile names)
        : archive(archive)
        , names(std::move(names))
        , fields_of_rows(database::find_archive(archive.definition->rows)->fields)
    {
    }

    Result read(const FileSpec& path, const IsWholeLine& is_whole)
    {
        RecordText file;
        Result read = file.open(path);
        file.is_whole = is_whole;
        std::vector<Line> lines;
        // A sorted sheet can have the names of columns below the lines that need them. So all
        // lines are read before take() looks for a number in any of them.
        while (read.ok() && (read = file.next(names.own())).ok()) {
            Line& line = lines.emplace_back(Line {file.number(), 0, file.whole_record()});
            // Zero too where the line doesn't begin with a number.
            if (!names.take_names(file.record(), {}))
                line.kind = std::atoi(line.text.c_str());
        }
        for (Line& line : lines)
            take(std::move(line));
        if (file.is_cut())
            rest = file.record();
        // The end of the file is how reading ends when all went well.
        return read == file_error::end_of_file ? Result(0) : read;
    }

    // The order matters: `heads` and `at_home` are needed before any row is sent. `heads` points
    // into `cards`, which mustn't grow from then on.
    void put_in_order(SheetInOrder& sheet)
    {
        note_places();
        send_home_from_above();
        for (SheetCard& card : cards)
            send_home(card, sheet);
        for (const SheetCard& card : cards)
            sheet.work += work_of(card);
        // Without a moved row the text stays empty, and the caller goes by the file. Warnings and
        // the work are there all the same.
        if (!is_sorted)
            return;
        refuse_unclear(sheet);
        for (const Line& line : before)
            write(line, sheet);
        for (SheetCard& card : cards) {
            write(card.head, sheet);
            if (!card.from_elsewhere.empty()) {
                // Sorting is stable, so among equal places the rows from elsewhere come first and
                // new rows keep their order. A card that got nothing stays as it stood.
                card.below.insert(card.below.begin(), card.from_elsewhere.begin(), card.from_elsewhere.end());
                std::ranges::stable_sort(card.below, {}, place_in_card);
            }
            for (const Line& line : card.below)
                write(line, sheet);
        }
        // Without an end and without a number in `lines`, as it wasn't a whole line.
        sheet.text += rest;
    }

private:
    // New rows stay behind the others, and lots behind all.
    static int place_in_card(const Line& line)
    {
        constexpr int behind_rows = 1 << 20;
        return !SheetCard::is_row(line) ? behind_rows + 1 : line.place == 0 ? behind_rows : line.place;
    }

    void take(Line line)
    {
        const IEMType* const type = names.with(HeadMark::in(line.text).columns);
        const bool is_head = line.kind % 2 == 1 && line.kind < std::ssize(names.own().variants);
        if (is_head) {
            line.card = number_of_head(line, type);
            cards.push_back({std::move(line), {}, {}});
            return;
        }
        if (SheetCard::is_row(line)) {
            // A row without this column counts as a new one, which belongs to no other card and is
            // never moved.
            line.card = number_in(line, type, field_at(database::row_header::card.offset)).value_or(0);
            line.place = number_in(line, type, field_at(database::row_header::place.offset)).value_or(0);
        }
        // Names of columns go to the front wherever they stood; otherwise sorting could leave them
        // between the lines of a card.
        const bool is_before = cards.empty() || line.kind == 0;
        (is_before ? before : cards.back().below).push_back(std::move(line));
    }

    Code field_at(std::size_t offset) const
    {
        const auto field = std::ranges::find(fields_of_rows, offset, &Field::offset);
        return field == fields_of_rows.end() ? 0 : field->id;
    }

    // None: the line has no such column.
    static std::optional<int> number_in(const Line& line, const IEMType* type, Code field)
    {
        // Kind 1 has the first variant, so a line of kind 0 mustn't come here.
        if (!type || line.kind > std::ssize(type->variants))
            return {};
        std::string_view rest = line.text;
        next_field(rest);
        for (const IEMColumn& column : type->variants[static_cast<std::size_t>(line.kind) - 1]) {
            const std::string cell = next_field(rest);
            // An empty cell gives 0, which isn't the same as no column: number_of_head() looks at
            // the mark only for the latter.
            if (!column.path.empty() && static_cast<Code>(column.path.back()) == field)
                return std::atoi(cell.c_str());
        }
        return {};
    }

    // Without the column its mark tells. One who empties the cell makes a new card.
    int number_of_head(const Line& line, const IEMType* type) const
    {
        if (const auto number = number_in(line, type, key_field(archive).id))
            return *number;
        const std::string mark = HeadMark::in(line.text).card;
        // A failure to find the card is below zero and makes the head a new one.
        return mark.empty() ? 0 : std::max(0, card_with_mark(archive.code, mark).code);
    }

    void note_places()
    {
        for (SheetCard& card : cards) {
            // Several heads can have the same number; rows are sent to the first of them in the
            // file.
            if (card.head.card != 0)
                heads[card.head.card].push_back(&card);
            for (const Line& row : card.below)
                if (SheetCard::is_row(row) && row.card == card.head.card)
                    at_home.emplace(row.card, row.place);
        }
    }

    bool has_rows_at_home(int card) const
    {
        // The pair with place 0 sorts before the card's numbered rows, so the first one from there
        // on tells whether it has any.
        const auto first = at_home.lower_bound({card, 0});
        return first != at_home.end() && first->first == card;
    }

    static int work_of(const SheetCard& card)
    {
        return work_of_card(static_cast<int>(1 + card.from_elsewhere.size() + card.below.size()),
            HeadMark::in(card.head.text).lines);
    }

    // Above the first head stands no card that somebody could have moved them to.
    void send_home_from_above()
    {
        // The test itself moves the row: it copies it to its head and then has it erased here. A
        // row that its card still has is a second copy and stays.
        std::erase_if(before, [this](const Line& row) {
            const auto home = heads.find(row.card);
            if (!SheetCard::is_row(row) || row.card == 0 || home == heads.end()
                || at_home.contains({row.card, row.place}))
                return false;
            home->second.front()->from_elsewhere.push_back(row);
            return is_sorted = true;
        });
    }

    void send_home(SheetCard& card, SheetInOrder& sheet)
    {
        // Has to be asked before the first row is taken away, as it looks at all of them.
        const bool is_copy = card.is_copy_of_one();
        std::vector<Line> stay;
        for (Line& row : card.below) {
            const bool names_another = SheetCard::is_row(row) && row.card != 0 && row.card != card.head.card;
            const auto home = heads.find(row.card);
            const bool is_new_card = card.head.card == 0;
            if (names_another && home == heads.end() && !is_new_card)
                warn(sheet, card, warning::row_of_missing_card, row);
            // Row 3 of card 7 below head 9 stays if card 7 still has its row 3, being a copy then.
            // Otherwise it goes to card 7, with a warning if other rows are at home there. Below a
            // new head it stays as soon as card 7 has any row at home.
            if (!names_another || is_copy || home == heads.end() || at_home.contains({row.card, row.place})
                || (is_new_card && has_rows_at_home(row.card))) {
                stay.push_back(std::move(row));
                continue;
            }
            SheetCard& own = *home->second.front();
            if (has_rows_at_home(row.card))  // it may have been moved on purpose
                warn(sheet, own, warning::row_is_at_home, row);
            own.from_elsewhere.push_back(std::move(row));
            card.has_lost_rows = is_sorted = true;
        }
        card.below = std::move(stay);
    }

    static void warn(SheetInOrder& sheet, const SheetCard& card, std::int32_t warning, const Line& row)
    {
        auto& said = sheet.said[card.head.number];
        // One entry for each warning of a card, with the lines of all its rows.
        auto same = std::ranges::find(said, warning, &SheetInOrder::Said::code);
        if (same == said.end())
            same = said.insert(same, {warning, {}});
        same->rows.push_back(row.number);
    }

    // Where a card was copied before its rows were moved, nobody can tell which are whose; nor does a new row
    // say it, or a lot.
    void refuse_unclear(SheetInOrder& sheet) const
    {
        const bool has_bare_copy = std::ranges::any_of(cards, &SheetCard::is_bare_copy);
        for (const SheetCard& card : cards) {
            std::set<int> places;
            std::vector<int> unclear;
            // The same place twice in one card, while some head has no rows: one of the two may
            // belong to that head.
            for (const Line& row : card.from_elsewhere)
                if (!places.insert(row.place).second && has_bare_copy)
                    unclear.push_back(row.number);
            for (const Line& line : card.below)
                if (card.has_lost_rows && line.card == 0)
                    unclear.push_back(line.number);
            // Both heads bear the number, but all rows went to the first.
            const bool has_double = card.head.card != 0 && heads.at(card.head.card).size() > 1
                && !heads.at(card.head.card).front()->from_elsewhere.empty();
            // This refuses every card, as the missing lines could belong to any of them.
            const bool may_lack_rows = !rest.empty();  // behind the end of a file that was cut
            if (!unclear.empty() || card.is_bare_copy() || has_double || may_lack_rows)
                sheet.said[card.head.number].push_back({refusal::rows_unclear, unclear, true});
        }
    }

    static void write(const Line& line, SheetInOrder& sheet)
    {
        sheet.text += line.text + '\r';
        // Grows together with the text, so that a line found there can be told by its number in
        // the file.
        sheet.lines.push_back(line.number);
    }

    const archinfo& archive;
    TypesInFile names;
    const std::span<const Field> fields_of_rows;
    std::vector<Line> before;  // the first card, and the names of columns wherever they stand
    std::vector<SheetCard> cards;
    std::map<int, std::vector<SheetCard*>> heads;  // by their numbers
    std::set<std::pair<int, int>> at_home;         // the rows below their own heads: card and place
    std::string rest;                              // a last line that was cut
    bool is_sorted = false;
};

}

int work_of_card(int lines, const std::string& sum_as_written)
{
    constexpr int to_type = 4;  // what takes one to read
    // Five lines with a sum count 5, without one 20.
    return lines * (sum_as_written.empty() ? to_type : 1);
}

Result put_in_order(const archinfo& archive, TypesInFile names, const FileSpec& file,
    const IsWholeLine& is_whole, SheetInOrder& sheet)
{
    SheetLines lines(archive, std::move(names));
    const Result read = lines.read(file, is_whole);
    // After a failure `sheet` is left as it was.
    if (read.ok())
        lines.put_in_order(sheet);
    return read;
}

}
