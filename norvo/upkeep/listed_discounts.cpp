/*
 * Turns a customer list of discounts and net prices into cards for import, one class per customer
 * with its rows. read() has the list copied with tabs, keeps its text in `lines` and leaves only
 * card titles in the copy. write() then goes through that text, loads each customer's present
 * class at his first line, lays the listed rows over the stored ones in memory and replaces the
 * copy with the result. Both need the titles given to the constructor, and write() has lines to
 * work on only after read().
 */
#include "norvo/upkeep/listed_discounts.h"

#include "database/records.h"
#include "kt4/base/text.h"
#include "kt4/files/delimited.h"
#include "kt4/files/replace.h"
#include "norvo/exchange/cards/column_names.h"
#include "norvo/exchange/cards/known_cards.h"
#include "norvo/trade/article_lookup.h"
#include "records/DBCS.h"
#include "records/DBRL.h"

#include <algorithm>
#include <map>
#include <string>
#include <vector>

namespace norvo {

namespace {

enum class Column { unknown, needless, party, producer, category, article, discount, price };

struct ListedRow {
    std::string producer, category, article;  // which it speaks of
    std::string discount, price;
    bool speaks_of_the_same(const ListedRow& other) const
    {
        return producer == other.producer && category == other.category && article == other.article;
    }
};

struct ListedClass {
    std::int32_t number = 0;
    std::vector<ListedRow> rows;
};

}

// A tab wins over a semicolon and that over a comma, so "Cliente;Sconto, %" is split at the
// semicolon. Titles with none of them count as separated by commas.
static char separator_of(std::string_view titles)
{
    return titles.find('\t') != titles.npos ? '\t' : titles.find(';') != titles.npos ? ';' : ',';
}

// Gives one entry for each title, in their order, as write() matches cells to columns by place
// alone.
static std::vector<Column> columns_of(std::string_view titles)
{
    static const std::map<std::string_view, Column> known {{"CLIENTE", Column::party},
        {"CODICE CLIENTE", Column::party}, {"COD. CLIENTE", Column::party}, {"PRODUTTORE", Column::producer},
        {"MARCA", Column::producer}, {"CATEGORIA", Column::category}, {"ARTICOLO", Column::article},
        {"CODICE ARTICOLO", Column::article}, {"COD. ARTICOLO", Column::article},
        {"SCONTO", Column::discount}, {"SCONTO %", Column::discount}, {"SCONTO%", Column::discount},
        {"PREZZO", Column::price}, {"PREZZO NETTO", Column::price}, {"RAGIONE SOCIALE", Column::needless},
        {"DENOMINAZIONE", Column::needless}, {"DESCRIZIONE", Column::needless},
        {"DESCRIZIONE ARTICOLO", Column::needless}};
    std::vector<Column> columns;
    for (const char separator = separator_of(titles); !titles.empty();) {
        const std::string title = plain_title(next_field(titles, separator));
        const auto called = known.find(title);
        Column column = called == known.end() ? Column::unknown : called->second;
        // A second column of one kind can't stand beside the first, or its cells would overwrite
        // the others in write(). For customers and articles the one whose title starts with COD
        // wins: "Cliente;Codice cliente;Sconto" gives needless, party, discount. With any other
        // kind, such as two discounts, the later one becomes unknown and is reported.
        const auto former = std::ranges::find(columns, column);
        if (former != columns.end() && (column == Column::party || column == Column::article))
            (title.starts_with("COD") ? *former : column) = Column::needless;  // the name beside the code
        else if (former != columns.end() && column != Column::needless)
            column = Column::unknown;
        columns.push_back(column);
    }
    return columns;
}

// A list qualifies if it says who, how much and on what. "Cliente;Sconto" fails for want of the
// last, "Cliente;Articolo;Prezzo" passes.
bool lists_discounts(std::string_view titles)
{
    const std::vector<Column> columns = columns_of(titles);
    const auto has = [&](Column column) { return std::ranges::count(columns, column) > 0; };
    return has(Column::party) && (has(Column::discount) || has(Column::price))
        && (has(Column::producer) || has(Column::category) || has(Column::article));
}

std::vector<std::string> ListedDiscounts::unknown_columns() const
{
    std::vector<std::string> unknown;
    std::string_view rest = titles;
    // The title is taken from `rest` for known columns too, since both have to advance together.
    // Titles that are blank are passed over.
    for (const Column column : columns_of(titles))
        if (const std::string title = next_field(rest, separator_of(titles));
            column == Column::unknown && !trim(title).empty())
            unknown.push_back(title);
    return unknown;
}

// What means nobody stays: the card is refused with it.
static std::string code_in(Code archive, const Field& field, char letter, const std::string& typed)
{
    std::string code = typed;
    if (find_named_card(archive, field, letter, code) != 0)
        return typed;
    code = to_capitals(trim(code));
    Filed<DBMG::Stored> article;  // documents have the master in place of an associated one
    // Only article codes get this second lookup. If it finds nothing, the code stays as the first
    // lookup left it, in capitals.
    return field.id == DBRL::RLar.id && find_sold_article(to_utf8(code), article).ok()
        ? from_utf8(article[DBMG::MGCD])
        : code;
}

// Without a number where the customer has none. One that isn't read whole would lose its other rows.
static Result read_class_of(const std::string& party, ListedClass& listed)
{
    // A failed lookup is an error, but a customer without a class is none: the number stays 0, and
    // write() gives him a new one.
    const auto known = find_record(DBCS::by_partner(party));
    if (known.failed())
        return known.result;
    const bool is_of_group = known.blank(DBCS::CScf);  // found by a blank line
    if (!known || is_of_group)
        return 0;
    listed.number = known[DBCS::CSnu];
    auto rows = scan(DBRL::by_head(listed.number));
    // A blank price goes out as an empty cell and not as an amount, so that a row with a discount
    // alone stays one.
    for (const auto& row : rows)
        listed.rows.push_back(
            {from_utf8(row[DBRL::RLpr]), from_utf8(row[DBRL::RLct]), from_utf8(row[DBRL::RLar]),
                from_utf8(row[DBRL::RLsc]), row.blank(DBRL::RLpz) ? "" : row[DBRL::RLpz].euro.text()});
    // A scan that broke off is reported here, after the loop, because the loop just ends early
    // then.
    return rows.result();
}

// Two kinds of line share the file: 1 is a class and 2 one of its rows. as_cards() has to write
// its cells in exactly this order.
static constexpr std::string_view titles_of_cards
    = "TYPE\tCSnu\tCScf\tCSgr\tTipo\rTYPE\tRLcl\tRLri\tRLct\tRLar\tRLsc\tRLpr\tRLpz\r";

// Rows are numbered anew from 1 in each class, whatever numbers they had: two rows of class 7
// begin with 2, 7, 1 and 2, 7, 2. Classes come in the order of their customers' codes, as the map
// sorts them.
static std::string as_cards(const std::map<std::string, ListedClass>& classes)
{
    std::string text(titles_of_cards);
    for (const auto& [party, one] : classes) {
        const std::string number = std::to_string(one.number);
        text += "1\t" + number + '\t' + as_field(party) + "\t\t1\r";
        for (int place = 0; const ListedRow& row : one.rows) {
            text += "2\t" + number + '\t' + std::to_string(++place);
            for (const std::string& cell : {row.category, row.article, row.discount, row.producer, row.price})
                text += '\t' + as_field(cell);
            text += '\r';
        }
    }
    return text;
}

Result ListedDiscounts::read(const FileSpec& file)
{
    if (const Result written = copy.write(file, separator_of(titles)); !written.ok())
        return written;
    std::vector<std::byte> bytes;
    if (const Result read = read_file(copy.path, bytes); !read.ok())
        return read;
    // The text must be taken before the next step overwrites the copy it came from.
    lines.assign(reinterpret_cast<const char*>(bytes.data()), bytes.size());
    return replace_file(copy.path, std::as_bytes(std::span(titles_of_cards)));
}

// Returns before touching the copy if any class can't be read, so the cards are written with all
// customers or not at all.
Result ListedDiscounts::write() const
{
    const std::vector<Column> columns = columns_of(titles);
    std::int32_t last_number = 0;
    auto numbered = scan(DBCS::by_number());
    // The scan goes by number, so the last one seen is where new classes count on: after 12 the
    // first new one is 13, and without any class it is 1.
    for (const auto& one : numbered)
        last_number = one[DBCS::CSnu];
    // After a scan that broke off, a new class could get a number that is taken.
    if (!numbered.result().ok())
        return numbered.result();
    std::map<std::pair<Code, std::string>, std::string> codes;  // lines name the same cards again and again
    const auto code_of = [&](Code archive, const Field& field, char letter, const std::string& typed) {
        // The key has the field because the same text may be a producer in one column and a
        // category in another. Archive and letter can stay out of it, as each field is asked for
        // with the same ones.
        const auto [code, is_new] = codes.try_emplace({field.id, typed});
        if (is_new)
            code->second = code_in(archive, field, letter, typed);
        return code->second;
    };
    std::map<std::string, ListedClass> classes;                                        // by their customers
    // `at` is the return before a line and `end` the one behind it. With "T\rA\rB" the first pass
    // has 1 and 3 and takes A; the second finds no further return and still takes B. A return at
    // the very end gives one empty line, which is skipped below.
    for (std::size_t end = lines.find('\r'), at = end; end != lines.npos; at = end) {  // behind the titles
        end = lines.find('\r', at + 1);
        const std::string_view line = std::string_view(lines).substr(at + 1, end - at - 1);
        std::map<Column, std::string> cells;
        std::string_view rest = line;
        // Cells are cut at tabs whatever the list had, because the copy is tabulated. Columns the
        // list lacks read as empty further down.
        for (const Column column : columns)
            cells[column] = trim(next_field(rest, '\t'));
        std::string& discount = cells[Column::discount];
        // "10%" becomes "10", and a cell with nothing but the sign becomes empty.
        std::erase(discount, '%');
        // Such a line changes nothing: it doesn't clear a row that the class has.
        if (discount.empty() && cells[Column::price].empty())
            continue;
        if (cells[Column::party].empty())
            cells[Column::party] = "?";  // which means nobody: else it would be the class of a blank customer
        // This comes before the rows are compared, so two lines for one article are the same row
        // even if their producers differ.
        if (!cells[Column::article].empty())  // a row speaks of one article or of many
            cells[Column::producer] = cells[Column::category] = "";
        // Classes are kept by the code found and not by what was typed, so a customer listed once
        // by name and once by code gets one class.
        const std::string party = code_of(DBCS::code, DBCS::CScf, 'C', cells[Column::party]);
        const auto [known, is_new] = classes.try_emplace(party);
        // Stored rows are read only at a customer's first line. Reading them again would lose what
        // earlier lines have changed.
        if (is_new) {
            if (const Result read = read_class_of(party, known->second); !read.ok())
                return read;
            if (known->second.number == 0)
                known->second.number = ++last_number;
        }
        const ListedRow row {code_of(DBRL::code, DBRL::RLpr, 'F', cells[Column::producer]),
            code_of(DBRL::code, DBRL::RLct, 0, cells[Column::category]),
            code_of(DBRL::code, DBRL::RLar, 0, cells[Column::article]), std::string(trim(discount)),
            cells[Column::price]};
        std::vector<ListedRow>& rows = known->second.rows;
        // A row for the same producer, category and article is replaced whole but keeps its place;
        // others go to the end. If the class has 10 as discount and the line only a price of 5,
        // the row ends with that price and no discount. Of several such lines the last one counts.
        const auto same
            = std::ranges::find_if(rows, [&](const ListedRow& one) { return one.speaks_of_the_same(row); });
        if (same == rows.end())
            rows.push_back(row);
        else
            *same = row;
    }
    const std::string cards = as_cards(classes);
    return replace_file(copy.path, std::as_bytes(std::span(cards)));
}

}
