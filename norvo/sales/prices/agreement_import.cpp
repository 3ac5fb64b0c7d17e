/*
 * Replaces the rows of stored agreements with those of a text file. choose_agreement_file checks
 * the file and returns its text, which one of the two import functions hands to an Import of its
 * own. That one first learns from all lines how figures are written, then gathers rows by
 * agreement and notes the articles of refused lines, and writes only after the last line. Stopping
 * it while it reads therefore leaves the archive as it was. Stored rows of refused articles are
 * kept, and the report tells why a line was left out.
 */
#include "norvo/sales/prices/agreement_import.h"

#include "common/quotes.h"
#include "common/spreadsheets.h"
#include "common/upkeep.h"
#include "database/network/traffic.h"
#include "database/records.h"
#include "database/shared_keys.h"
#include "kt4/base/text.h"
#include "kt4/base/windows_text.h"
#include "kt4/files/record_text.h"
#include "kt4/files/replace.h"
#include "norvo/cards/held_card.h"
#include "norvo/prints/import_report.h"
#include "norvo/prints/job.h"
#include "norvo/session/alerts.h"
#include "norvo/session/paths.h"
#include "norvo/session/text_lines.h"
#include "norvo/trade/article_lookup.h"
#include "records/DBAC.h"
#include "records/DBMG.h"
#include "records/DBRQ.h"
#include "rules/article_prices.h"

#include <algorithm>
#include <set>

namespace norvo {

namespace {

using rules::Dec;

constexpr std::string_view file_mark = "ACQD";
constexpr std::size_t longest_line = 255;
constexpr std::size_t code_width = 16;
constexpr std::size_t quantity_width = 10;
constexpr std::size_t price_width = 16;

// ---- The file

struct Line {
    std::string text;
    bool is_whole;  // a last one without an end may have been cut
};

// Without the first
std::vector<Line> lines_of(std::string_view file)
{
    // Where nothing else is in the file, npos + 1 is 0 and the text becomes empty.
    file = file.substr(0, file.find_last_not_of('\x1A') + 1);  // with which old programs end a text
    // The first line's own end stays, so the loop meets an empty line first and skips it. Without
    // any line end, nothing is left.
    file.remove_prefix(std::min(file.find_first_of("\r\n"), file.size()));
    // Where lines end with CR LF, they are parted at the CR, and the LF that then begins the next
    // one is erased below. After the last CR only an LF remains: it becomes empty and doesn't
    // count as a cut line.
    const char line_end = file.find('\r') == file.npos ? '\n' : '\r';
    std::vector<Line> lines;
    while (!file.empty()) {
        const std::size_t end = file.find(line_end);
        std::string line(file.substr(0, end));
        std::erase(line, '\n');
        if (!line.empty())
            lines.push_back({line.substr(0, longest_line), end != file.npos});
        // Without a line end, size - 1 + 1 takes all that is left, and the loop ends.
        file.remove_prefix(std::min(end, file.size() - 1) + 1);
    }
    return lines;
}

// They tell what 1.250 is: a spreadsheet parts thousands.
DecimalSigns signs_in(const std::vector<Line>& lines, int codes)
{
    // The first `codes` columns are read but not learned from: a code may look like a figure and
    // would mislead about the signs.
    DecimalSigns signs;
    for (const Line& line : lines) {
        std::string_view rest = line.text;
        for (int column = 0; !rest.empty(); ++column)
            if (const std::string cell = next_field(rest); column >= codes)
                signs.learn(cell);
    }
    return signs;
}

std::string next_agreement(std::string_view& line)
{
    // This moves `line` on to the article's code, which the caller reads next.
    return code_on_file(DBAC::by_code, next_field_within(line, code_width));
}

Found<DBMG::Stored> article_called(const std::string& code)
{
    // The file names articles by their alternative code; the rows are stored with the article's
    // own.
    return find_in_use(as_on_file(DBMG::by_alternative_code, code));
}

// Empty, or why one of them can't be read.
std::string take_figures(std::string_view line, DecimalSigns signs, RecordRef<DBRQ::Stored> row)
{
    std::string refused;
    // Each call takes the next field, so the calls must keep the order of the columns: quantity,
    // purchase price, sale price. An unreadable figure gives 0 and the others are still read, but
    // the caller drops the row once there is a reason.
    const auto next = [&](std::size_t width, int decimals) {
        const std::string written = next_field_within(line, width);
        const auto plain = plain_number(written, signs);
        const auto figure = figure_in(plain.value_or(written), decimals);
        // Asked first, so that an ambiguous number is refused even where figure_in could make
        // something of it.
        if (!plain && is_unclear_number(written))
            refused = failure_in_words(refusal::thousands_or_decimals);
        else if (!figure)
            refused = MGetString(text_id::ACtg);
        return figure.value_or(Dec());
    };
    row.set(DBRQ::quantity, next(quantity_width, rules::settings().quantity_decimals));
    for (const auto& price : {DBRQ::purchase_price, DBRQ::sale_price})
        row.set(price, rules::price_from_euro(next(price_width, rules::settings().euro_price_decimals)));
    return refused;
}

// ---- The import

// Lines of one agreement that follow each other.
struct Run {
    std::string agreement;
    std::vector<Record<DBRQ::Stored>> rows = {};
    std::vector<Record<DBRQ::Stored>> of_associated = {};  // for masters that have no line of their own
};

// Articles of lines that were refused, each with its agreement.
using Refused = std::set<std::pair<std::string, std::string>>;

// A stored row whose line was refused, or whose article can't be read, stays in its place, unless another
// line has brought its article.
Result replace_rows(const Run& run, const Refused& refused)
{
    const auto head = find_record(DBAC::by_code(run.agreement));
    if (!head)
        return head.result;
    // Declared out here so that the agreement stays held until the change below is done.
    RecordLock lock;
    if (const Result locked = hold_card(DBAC::code, head.id, lock); !locked.ok())
        return locked;
    return change_card<DBAC::Stored, DBRQ::Stored>(head.id, [&](auto& agreement) {
        const database::NamesDamage in_the_report;
        auto rows = run.rows;
        std::set<std::string> brought;
        for (const auto& row : run.rows)
            brought.insert(row[DBRQ::article]);
        // `place` counts all stored rows, also those that go. With A, B, C stored, C and D brought
        // and B refused, B goes back in at 1: C, B, D. A, neither brought nor refused, is gone.
        // Where fewer rows were brought, min puts the row at the end.
        for (std::size_t place = 0; const auto& stored : agreement.rows) {
            const std::string article = stored[DBRQ::article];
            if (!brought.contains(article)
                && (refused.contains({run.agreement, article})
                    || find_record(DBMG::by_code(article)).failed()))
                rows.insert(rows.begin() + std::min(place, rows.size()), stored);
            ++place;
        }
        agreement.rows = std::move(rows);
        return 0;
    });
}

class Import {
public:
    // Without an agreement, the lines name theirs.
    Result run(std::string_view file, std::optional<std::string_view> agreement)
    {
        const std::vector<Line> lines = lines_of(file);
        if (lines.empty())
            return say_outcome(MGetString(text_id::ACvu)), 0;
        Job job(DBAC::code, MGetString(text_id::ACim), static_cast<std::int32_t>(lines.size()));
        if (!job)
            return 0;
        // Has to come before the first take_line, which reads figures by these signs. Lines that
        // name their agreement have two codes in front, the others one.
        signs = signs_in(lines, agreement ? 1 : 2);
        for (const auto& [text, is_whole] : lines) {
            std::string_view rest = text;
            const std::string of = agreement ? std::string(*agreement) : next_agreement(rest);
            const std::string code = next_field_within(rest, code_width);
            is_whole ? take_line(of, code, rest) : leave_cut_line(of, code);
            if (!job.step(code))
                return job.finish(MGetString(text_id::ACst)), 0;
        }
        // Before the job's last message, which tells how many rows this has written.
        const Result last = write_runs();
        job.finish(MGetString(text_id::ACok, {std::to_string(imported)}));
        problems.count_unlisted(ImportOutcome::imported, imported);
        problems.stampa_report();
        return last;
    }

private:
    void take_line(const std::string& agreement, const std::string& code, std::string_view figures)
    {
        // The run begins even if this line is then refused, so that write_runs also comes to an
        // agreement of which no line could be taken, and can report it if it is unknown.
        if (runs.empty() || runs.back().agreement != agreement)
            runs.push_back({agreement});
        const auto called = article_called(code);
        const auto article = master_or_itself(called);
        if (code.empty() || !article) {
            leave_out(agreement, code,
                article.failed() ? failure_in_words(article.result)
                                 : MGetString(code.empty() ? text_id::ACsa : text_id::ACar));
            return;
        }
        // Another id means that the line named an associated article and its master was found
        // instead.
        auto& rows = article.id == called.id ? runs.back().rows : runs.back().of_associated;
        Record<DBRQ::Stored> row;
        if (std::string unread = take_figures(figures, signs, row); unread.empty())
            rows.push_back(row.set(DBRQ::article, article[DBMG::MGCD]));
        else {
            // Under the master's code, since replace_rows looks for the stored row by that.
            refused.emplace(agreement, article[DBMG::MGCD]);
            leave_out(agreement, code, std::move(unread));
        }
    }

    void leave_cut_line(const std::string& agreement, const std::string& code)
    {
        // Its figures aren't read at all: of 12,50 a cut line may have kept 12, which looks like a
        // good price.
        if (const auto article = master_or_itself(article_called(code)); article && !code.empty())
            refused.emplace(agreement, article[DBMG::MGCD]);
        leave_out(agreement, code, MGetString(text_id::TXCU));
    }

    void leave_out(const std::string& agreement, const std::string& article, std::string reason)
    {
        problems.add(ImportOutcome::unchanged,
            {.agreement = agreement, .article = article, .reason = std::move(reason)});
    }

    // An agreement has an article once.
    static void take_associated(Run& run)
    {
        // Only after all lines of the run, so that a master's own line wins even if it comes
        // later. Of several associated articles with one master, the first gives the row.
        for (const auto& row : run.of_associated)
            if (std::ranges::none_of(
                    run.rows, [&](const auto& other) { return other[DBRQ::article] == row[DBRQ::article]; }))
                run.rows.push_back(row);
    }

    // A file that begins with an unknown agreement is taken for the wrong one. An agreement of whose lines
    // none can be taken keeps its rows.
    Result write_runs()
    {
        Result last;
        for (Run& run : runs) {
            take_associated(run);
            // An unknown agreement goes on without rows too: replace_rows then fails to find it,
            // and that is reported.
            if (run.rows.empty() && has_record(DBAC::by_code(run.agreement)))
                continue;
            const Result written = replace_rows(run, refused);
            if (written.ok()) {
                last = written;
                // Rows of masters taken from associated articles count, stored rows that were kept
                // don't.
                imported += static_cast<std::int32_t>(run.rows.size());
                continue;
            }
            const bool is_unknown = written == database::code::key_not_found;
            leave_out(run.agreement, {}, is_unknown ? MGetString(text_id::ACac) : failure_in_words(written));
            if (is_unknown && &run == &runs.front())
                break;
        }
        return last;
    }

    DecimalSigns signs;  // of the file's figures
    std::vector<Run> runs;
    Refused refused;
    ImportReport problems {ImportReport::Of::agreement_rows};
    std::int32_t imported = 0;
};

}

std::optional<std::string> choose_agreement_file()
{
    const auto path
        = platform::ask_open_file(MGetString(text_id::ACsc), {"Text File", {".txt"}}, program_folder());
    if (!path)
        return {};
    std::vector<std::byte> bytes;
    Result read = read_file(*path, bytes);
    std::string file(reinterpret_cast<const char*>(bytes.data()), bytes.size());
    if (is_in_utf16(file))
        read = refusal::text_is_utf16;
    if (!tell_failure(read, MGetString(text_id::ACle)).ok())
        return {};
    // Before the comparison, since the mark of UTF-8 would stand in front of the file's own.
    file.erase(0, length_of_utf8_mark(file));
    if (file.starts_with(file_mark))
        return file;
    say_outcome(MGetString(text_id::ACnv));
    return {};
}

Result importa_accordo(std::string_view file, std::string_view agreement)
{
    return Import().run(file, agreement);
}

// Several agreements may be written; the result is that of the last one that was.
Result special_importa_accordo(std::string_view file)
{
    return Import().run(file, std::nullopt);
}

}
