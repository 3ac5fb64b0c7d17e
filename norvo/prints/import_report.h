// What an import did with each record that it was given, counted and printed at its end.
//
//     ImportReport report;
//     ...
//     report.add(outcome, {.reason = failure_in_words(refusal)}, article, before);
//     ...
//     report.stampa_report();
#pragma once

#include "norvo/cards/card_import.h"
#include "records/DBMG.h"

#include <array>
#include <string>
#include <utility>
#include <vector>

namespace norvo {

class ImportReport {
public:
    enum class Of { articles, agreement_rows };
    // What is blank isn't printed.
    struct Line {
        std::string agreement = {};
        std::string article = {};
        std::string reason = {};  // why it wasn't taken
        int trend = 0;            // of its price: above 0 it rose, below 0 it fell
        std::string description = {};
        std::string before = {};  // its description until now
        std::string alternative_code = {};
        int number = 0;  // of the file's line
    };

    explicit ImportReport(Of of = Of::articles, Writing pass = Writing::commit)
        : of(of)
        , pass(pass)
    {
    }

    void add(ImportOutcome outcome, Line line);
    // The article as it came, and as it was; blank when it is new.
    void add(
        ImportOutcome outcome, Line line, RecordView<DBMG::Stored> article, RecordView<DBMG::Stored> before);
    void count_unlisted(ImportOutcome outcome, int records) { counts[place_of(outcome)] += records; }
    // So many of the last lines that were taken were lost in the end.
    void take_back(int lost, const std::string& reason);
    std::string source;        // the file, as the print's head names it
    bool is_of_stock = false;  // the trends are those of what a supplier has, not of his prices
    int count(ImportOutcome outcome) const { return counts[place_of(outcome)]; }
    // Prints it into the viewer, else where the print window says; nothing without lines.
    void stampa_report(bool to_viewer = true) const;

private:
    static std::size_t place_of(ImportOutcome outcome) { return static_cast<std::size_t>(outcome); }

    const Of of;
    const Writing pass;
    std::vector<std::pair<ImportOutcome, Line>> lines;
    std::array<int, 7> counts {};
};

}
