/*
 * Gathers what became of each record and prints it as a list under its totals. add() keeps a line
 * and its count together, and take_back() moves both when work that seemed done was lost, so it
 * has to come before stampa_report(), which only reads. Records from count_unlisted() are in the
 * totals but have no line, so they alone print nothing.
 */
#include "norvo/prints/import_report.h"

#include "layouts/REPO.h"
#include "norvo/prints/report.h"

namespace norvo {

namespace page = layouts::REPO;

void ImportReport::add(ImportOutcome outcome, Line line)
{
    ++counts[place_of(outcome)];
    lines.emplace_back(outcome, std::move(line));
}

void ImportReport::add(
    ImportOutcome outcome, Line line, RecordView<DBMG::Stored> article, RecordView<DBMG::Stored> before)
{
    // These four come from the records, whatever the caller put there; the reason, the trend and
    // the rest of the line stay as given.
    line.article = article[DBMG::MGCD];
    line.description = article[DBMG::description];
    line.before = before[DBMG::description];
    line.alternative_code = article[DBMG::alternative_code];
    add(outcome, std::move(line));
}

void ImportReport::take_back(int lost, const std::string& reason)
{
    // Goes backwards, since the last ones taken are the ones lost. Lines that had changed nothing
    // are passed over and don't use up `lost`: after imported, refused, changed, a loss of 2 makes
    // the third unchanged and the first refused.
    for (auto line = lines.rbegin(); line != lines.rend() && lost > 0; ++line) {
        const ImportOutcome before = line->first;
        const ImportOutcome now = before == ImportOutcome::imported ? ImportOutcome::refused
            : before == ImportOutcome::changed                      ? ImportOutcome::unchanged
            : before == ImportOutcome::deleted                      ? ImportOutcome::not_deleted
                                                                    : before;
        if (now == before)
            continue;
        // The record moves from one count to the other, so the totals still add up.
        --counts[place_of(before)];
        ++counts[place_of(now)];
        line->first = now;
        line->second.reason = reason;
        --lost;
    }
}

// Reasons are whole, and in letters that can be read.
static auto band_of(ImportReport::Of of, ImportOutcome outcome, const ImportReport::Line& line)
{
    constexpr std::size_t one_line = 145;
    constexpr std::size_t one_line_of_column = 100;
    const std::size_t letters = line.reason.size();
    // A row of an agreement has less room for its reason: 100 letters still fit on one line, 101
    // take the longer band.
    if (of == ImportReport::Of::agreement_rows)
        return letters <= one_line_of_column ? page::ROR3 : page::ROL3;
    // The outcome of value 0 has no word in the list of outcomes and gets a band of its own.
    if (outcome == ImportOutcome {})
        return page::RONT;
    return letters == 0 ? page::RORP : letters <= one_line ? page::RORL : page::ROLL;
}

void ImportReport::stampa_report(bool to_viewer) const
{
    // Indexed by the value of ImportOutcome, so the order must be the same as there; the first is
    // the blank one.
    static constexpr const char* outcomes[]
        = {"", "Importato", "Respinto", "Modificato", "Non modificato", "Cancellato", "Non cancellato"};
    if (lines.empty())
        return;
    Report report(page::layout, {.steps = static_cast<std::int32_t>(lines.size()), .to_viewer = to_viewer});
    if (!report)
        return;
    const auto head = of != Of::articles ? page::HDR3 : is_of_stock ? page::HDRD : page::HDRP;
    report.use_header(head);
    // A band keeps its values until they change, so it is enough to set the totals once, before
    // the rows.
    auto counted = report.band(head);
    counted.set(page::imported, count(ImportOutcome::imported))
        .set(page::refused, count(ImportOutcome::refused));
    counted.set(page::changed, count(ImportOutcome::changed))
        .set(page::unchanged, count(ImportOutcome::unchanged));
    counted.set(page::deleted, count(ImportOutcome::deleted))
        .set(page::not_deleted, count(ImportOutcome::not_deleted));
    if (pass == Writing::check)
        counted.set(page::checked, "Solo controllo: non è stato scritto nulla");
    if (!source.empty())
        report.set_selection(source);
    for (const auto& [outcome, line] : report.walk(lines)) {
        auto row = report.band(band_of(of, outcome, line));
        // Each row sets every one of these fields, blank ones too, or a value of an earlier row
        // could show again. The reason goes into two fields, and the band decides which of them is
        // printed.
        row.set(page::outcome, outcomes[place_of(outcome)]).set(page::file_line, line.number);
        row.set(page::agreement, line.agreement);
        row.set(page::article, line.article).set(page::reason, line.reason);
        row.set(page::short_reason, line.reason);
        row.set(page::description, line.description).set(page::before, line.before);
        row.set(page::alternative_code, line.alternative_code);
        row.set(page::trend, line.trend > 0 ? "in aumento" : line.trend < 0 ? "in calo" : "");
        report.print(row);
    }
    report.finish();
}

}
