/*
 * Writes a purchase order as lines of segments into a numbered file in the outgoing folder.
 * brek_esportazione_dbaq checks the settings, reads the order and builds the whole text in memory;
 * a file number is taken only when all that has succeeded, so a refused order uses none. One
 * Result runs through the steps, and each is skipped once it is bad. What the caller has to tell,
 * the place of the trouble or the path and message, travels in `sent`.
 */
#include "norvo/partners/distributor/csv_order.h"

#include "common/errors-sales.h"
#include "common/partners.h"
#include "database/network/traffic.h"
#include "database/records.h"
#include "kt4/base/format.h"
#include "norvo/exchange/file_number.h"
#include "norvo/exchange/fixed_formats.h"
#include "norvo/partners/distributor/sent_order.h"
#include "norvo/partners/references.h"
#include "norvo/session/firm_settings.h"
#include "norvo/session/program_options.h"
#include "norvo/session/session.h"

#include <algorithm>

namespace norvo {

using rules::Dec;

static constexpr std::string_view group = "brek";

// The same switch lets searches find a text anywhere: who has no such partner keeps to that.
bool takes_csv_orders(stored::ConstPlace)
{
    return is_on(program_option::finds_anywhere) && !FirmSettings(group).value("identificativo").empty();
}

namespace {

class Segments {
public:
    Segments(std::string_view partner, std::string_view partner_number)
        : beginning(in_single_bytes(partner) + ";" + in_single_bytes(partner_number) + ";")
    {
    }

    // Segments come without identifiers and line end: for partner AB with number 12, "ISA;;;;"
    // becomes "AB;12;ISA;;;;".
    void add(const std::string& segment) { text += beginning + segment + "\r\n"; }

    std::string text;

private:
    const std::string beginning;
};

}

// Without what would divide it, or join it with the next.
static std::string field(std::string_view text)
{
    // Turned into single bytes first, so that the replacements and the cut work on what is really
    // written. Text of blanks alone comes out empty: nothing is found, and npos + 1 is 0.
    std::string bytes = in_single_bytes(text);
    std::ranges::replace(bytes, ';', ' ');
    std::ranges::replace(bytes, '"', '\'');
    return bytes.substr(0, bytes.find_last_not_of(' ') + 1);
}

// Any type but these three goes as "REG".
static std::string_view how_soon(std::string_view type)
{
    return type == "11" ? "PRE" : type == "13" ? "24H" : type == "14" ? "48H" : "REG";
}

static void add_head(Segments& segments, RecordView<DBAQ::Stored> order, std::string_view partner_number)
{
    segments.add("ISA;;;;");
    segments.add(formatted("BEG;%d;%s;%s;", order[DBAQ::number], Kt2DateToAAAAMMGG(order[DBAQ::date]),
        how_soon(order[DBAQ::type])));
    if (!order.blank(DBAQ::remarks))
        segments.add("NTE;ORI;" + field(order[DBAQ::remarks]) + ";;");
    // The partner's number follows the 92 only when the order names no destination; otherwise that
    // field is left empty.
    segments.add("N1;ST;" + field(order[DBAQ::destination_name]) + ";92;"
        + (order.blank(DBAQ::destination) ? in_single_bytes(partner_number) : ""));
    segments.add("N3;" + field(order[DBAQ::destination_address]) + ";;;");
    segments.add("N4;" + field(order[DBAQ::destination_town]) + ";" + field(order[DBAQ::destination_province])
        + ";" + field(order[DBAQ::destination_postcode]) + ";IT");
}

// An article that isn't on file is left out, and named.
static Result add_rows(Segments& segments, const OrderOf<Buying>& order, SentFile& sent)
{
    int count = 0;
    // Starts with the decimals of quantities, so that the sum isn't kept in fewer.
    Dec total = Dec().widened(rules::settings().quantity_decimals);
    for (std::size_t i = 0; i < order.rows.size(); ++i) {
        const std::string code = order.rows[i][DBRA::article];
        const auto article = article_to_send(code, i, sent);
        // A failed search ends the export, while an article that is merely absent costs its own
        // row and nothing more.
        if (article.failed())
            return article.result;
        if (!article)
            continue;
        const Dec pieces = pieces_of<Buying>(order.rows[i]);
        const std::string foreign = article[DBMG::foreign_description];
        total = total + pieces;
        // The number is raised only for rows that are written: if the second of three is left out,
        // the others go as 1 and 2, and CTT counts 2.
        segments.add(
            formatted("PO1;%d;%s;%s;", ++count, pieces.text(), field(foreign.empty() ? code : foreign)));
    }
    segments.add(formatted("CTT;%d;%s;;", count, total.text()));
    return 0;
}

// Both values are asked for before looking at what is missing, so that one refusal can name them
// both. The order itself plays no part.
Result check_csv_order(std::int32_t, SentFile& sent)
{
    FirmSettings agreed(group);
    agreed.needed("identificativo");
    agreed.needed("numero");
    sent.at = agreed.missing();
    return sent.at.empty() ? Result() : Result(refusal::firm_setting_missing);
}

}

Result brek_esportazione_dbaq(std::int32_t card, norvo::SentFile& sent)
{
    using namespace norvo;
    if (const Result ready = check_csv_order(card, sent); !ready.ok())
        return ready;
    const FirmSettings agreed(group);
    const std::string partner = agreed.value("identificativo");
    const std::string partner_number = agreed.value("numero");
    // Must stand before the order and its articles are read; it is asked once the segments are
    // made, so that a text built on a failed read isn't written.
    const database::AnswerWatch answers;
    std::string folder;
    OrderOf<Buying> order;
    Result result = outgoing_folder(folder);
    if (result.ok())
        result = read_sent_order<Buying>(card, order, sent, Drafts::refused);
    if (result.ok())
        result = names_articles(order);
    Segments segments(partner, partner_number);
    if (result.ok()) {
        add_head(segments, order.head, partner_number);
        result = add_rows(segments, order, sent);
    }
    if (result.ok())
        result = answers.result();
    if (!result.ok())
        return result;
    // Number 42 for order 1234 gives "BREK_0000042_1234.csv".
    FileNumber number(SYST::last_purchase_list, [&](std::int32_t next) {
        return folder + formatted("BREK_%07d_%d.csv", next, order.head[DBAQ::internal_number]);
    });
    if (!number.result().ok())
        return number.result();
    sent.path = number.path();
    sent.said = MGetString(text_id::CSOK, {sent.path.substr(folder.size())});
    OutFile file(sent.path);
    file.write(segments.text);
    // Comes last, because the number is to be committed together with the file that bears it.
    return number.commit(file);
}
