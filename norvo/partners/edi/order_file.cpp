/*
 * Parses an EDI order file of fixed columns into ReceivedOrder values. parse_orders hands the
 * lines one by one to OrderFile, which starts an order at each BGM and adds the records that
 * follow to the last order. An article stays open until the next LIN, the next BGM or the end,
 * because date records behind it still decide its delivery day. Figures and dates that can't be
 * read don't stop the parsing: they take a substitute, and their record number goes into the
 * order's `unreadable` list.
 */
#include "norvo/partners/edi/order_file.h"

#include "kt4/base/text.h"
#include "kt4/base/windows_text.h"
#include "norvo/exchange/plain_text.h"
#include "norvo/partners/edi/records.h"

#include <algorithm>

namespace norvo::edi {

using fixed::Fields;
using rules::Dec;

namespace ordered {  // BGM
// Places count from 0, since has_figure and is_cut use them as offsets into the line.
constexpr Column recipient = letters(56, 13);
constexpr Column number = letters(115, 35);
constexpr Column date = day(150);
static_assert(well_formed({tag, recipient, number, date}, 171));
}

namespace date {  // DTM and DTR
constexpr Column first = day(3);
constexpr Column kind = letters(15, 3);
constexpr Column second = day(18);
static_assert(well_formed({tag, first, kind, second}, 33));
}

namespace article {  // LIN
constexpr Column other_code = letters(9, 35);
constexpr Column code = letters(82, 35);
constexpr Column count = quantity(190);
constexpr Column price = quantity(208);
static_assert(well_formed({tag, other_code, code, count, price}, 286));
}

namespace allowance {  // ALD
constexpr Column kind = letters(3, 1);
constexpr Column charge = letters(44, 4);
constexpr Column sum = amount(50);
constexpr Column percentage = rate(66);
constexpr Column gross_price = quantity(73);
static_assert(well_formed({tag, kind, charge, sum, percentage, gross_price}, 88));
}

namespace note {  // FTX
constexpr Column text = letters(6, 210);
}

namespace sums {  // CNT
constexpr Column count = quantity(3);
constexpr Column rows = quantity(21);
static_assert(well_formed({tag, count, rows}, 36));
}

static bool has_figure(std::string_view line, const Column& column)
{
    // The min keeps substr from throwing on a line that ends before the column; such a line gives
    // a shorter figure and fails the size check.
    const std::string_view figure = line.substr(std::min(column.place, line.size()), column.width);
    return figure.size() == column.width && std::ranges::all_of(figure, is_digit);
}

// In UTF-8 the columns count letters; those of some partners count bytes.
static std::string in_columns(std::string_view line)
{
    if (!is_in_utf8(line))
        return std::string(line);
    std::string by_letters = letter_by_letter(line);
    // A LIN shows which way its partner counts. With one two-byte letter before the quantity, a
    // line laid out by bytes has its digits at 189 instead of 190 once it is read by letters, so
    // the figure is whole only in the bytes.
    const bool counts_bytes = line.starts_with("LIN") && !has_figure(by_letters, article::count)
        && has_figure(line, article::count);
    return counts_bytes ? std::string(line) : by_letters;
}

namespace {

class OrderFile {
public:
    void take(int number, std::string_view line)
    {
        // Set before anything is read, because note_unreadable, is_cut and the blanks of a note
        // work on these two members. Records other than BGM need an order to belong to, as the
        // methods below use orders.back().
        record = number;
        text = in_columns(line);
        const Fields fields(text);
        const std::string kind = fields.text(tag);
        if (kind == "BGM")
            begin(fields);
        else if (!orders.empty())
            take(kind, fields);
    }

    std::vector<ReceivedOrder> done()
    {
        close_row();
        return std::move(orders);
    }

private:
    void begin(const Fields& fields)
    {
        // Must come before emplace_back: it writes the delivery day into the last order, which is
        // still the previous one here.
        close_row();
        ReceivedOrder& order = orders.emplace_back();
        order.record = record;
        order.recipient = fields.text(ordered::recipient);
        order.number = fields.text(ordered::number);
        // Starting again from today keeps the last day of the previous order out of this one.
        order.delivery = row_day = today();
        order.date = day_of(fields, ordered::date, today());
    }

    // A DTM moves both the order's delivery day and the running day of the rows, a DTR the running
    // day alone. An ALD counts only while an article is open, and unknown tags are passed over.
    void take(const std::string& kind, const Fields& fields)
    {
        ReceivedOrder& order = orders.back();
        if (kind == "NAI")
            take_party(fields, OrderedParty::Role::invoicee);
        else if (kind == "NAB")
            take_party(fields, OrderedParty::Role::buyer);
        else if (kind == "NAD")
            take_party(fields, OrderedParty::Role::place);
        else if (kind == "DTM")
            order.delivery = row_day
                = day_of(fields, fields.text(date::kind) == "064" ? date::second : date::first, row_day);
        else if (kind == "DTR")
            row_day = day_of(fields, date::first, row_day);
        else if (kind == "LIN")
            take_row(fields);
        else if (kind == "ALD" && has_open_row)
            take_allowance(fields, order.rows.back());
        else if (kind == "FTX")
            order.notes.push_back(note_behind_its_blanks(fields));
        else if (kind == "CNT")
            take_totals(fields);
    }

    void take_party(const Fields& fields, OrderedParty::Role role)
    {
        orders.back().parties.push_back(
            {record, role, fields.text(party::code), fields.text(party::code_kind)});
    }

    void take_row(const Fields& fields)
    {
        close_row();
        has_open_row = true;
        orders.back().rows.push_back({.record = record,
            .code = fields.text(article::code),
            .other_code = fields.text(article::other_code),
            .quantity = number_of(fields, article::count),
            .price = number_of(fields, article::price)});
        // A quantity left blank makes the record unreadable; a blank price isn't tested like this.
        if (fields.text(article::count).empty())
            note_unreadable();
    }

    void take_allowance(const Fields& fields, OrderedArticle& row)
    {
        const Dec sum = number_of(fields, allowance::sum);
        // What isn't an allowance "A" counts as a charge, and of the charges only "SIAE" sets the
        // levy. If it comes twice, the later sum holds.
        if (fields.text(allowance::kind) != "A") {
            ++row.charges;
            if (fields.text(allowance::charge) == "SIAE")
                row.levy = sum;
            return;
        }
        // A percentage of 0 is stored as none, which tells the price check to use the sum instead.
        const Dec percentage = number_of(fields, allowance::percentage);
        row.allowances.push_back({number_of(fields, allowance::gross_price),
            percentage.sign() == 0 ? std::nullopt : std::optional(percentage), sum});
    }

    // They part it from the note before.
    std::string note_behind_its_blanks(const Fields& fields) const
    {
        const std::string note = fields.text(note::text);
        // Searched in the whole line, as the column's own text comes without its leading blanks.
        // If the first letter stands at 9, 9 - 6 = 3 blanks go back in front. For an empty note
        // the position isn't used.
        const std::size_t first = text.find_first_not_of(' ', note::text.place);
        return note.empty() ? note : std::string(first - note::text.place, ' ') + note;
    }

    void take_totals(const Fields& fields)
    {
        OrderTotals totals {.record = record, .rows = number_of(fields, sums::rows)};
        // A blank count leaves the quantity unset, so that it isn't taken for a total of 0.
        if (!fields.text(sums::count).empty())
            totals.quantity = number_of(fields, sums::count);
        orders.back().totals = totals;
    }

    // The day that holds when the next article begins is that of the article before.
    void close_row()
    {
        // With LIN, DTR 5 May, LIN, DTR 7 May, the first article gets 5 May when the second
        // begins, and the second gets 7 May at the end. Clearing the flag makes a further call do
        // nothing.
        if (std::exchange(has_open_row, false))
            orders.back().rows.back().delivery = row_day;
    }

    // Blanks at a line's end may have been dropped, digits not.
    bool is_cut(const Column& column) const
    {
        // For a column at 190, a line of 192 characters is cut, while one of 190 or fewer simply
        // lacks the column.
        return text.size() > column.place && text.size() < column.place + column.width;
    }

    Dec number_of(const Fields& fields, const Column& column)
    {
        const auto number = is_cut(column) ? std::nullopt : fields.number(column);
        // An unreadable number becomes 0 and is noted, so the caller can go on with the rest of
        // the row.
        return number ? *number : (note_unreadable(), Dec());
    }

    DayNumber day_of(const Fields& fields, const Column& column, DayNumber without)
    {
        const auto day = is_cut(column) ? std::nullopt : fields.day(column);
        if (!day)
            note_unreadable();
        // A day of 0 is a date not given: it falls back to `without` and isn't noted, unlike one
        // that can't be read.
        return day.value_or(0) != 0 ? *day : without;
    }

    void note_unreadable()
    {
        // Records arrive in rising order, so comparing with the last entry is enough to list each
        // once, even with several bad figures.
        std::vector<int>& records = orders.back().unreadable;
        if (records.empty() || records.back() != record)
            records.push_back(record);
    }

    std::vector<ReceivedOrder> orders;
    int record = 0;
    std::string text;
    DayNumber row_day = 0;
    bool has_open_row = false;
};

}

std::vector<ReceivedOrder> parse_orders(std::string_view file)
{
    // In bytes; the rest of a longer line is dropped before parsing. Every line is counted, also
    // those before the first BGM, so record numbers point to the lines of the file.
    constexpr std::size_t longest = 2048;
    OrderFile orders;
    int number = 0;
    for (const std::string_view line : lines_in(file))
        orders.take(++number, line.substr(0, longest));
    return orders.done();
}

}
