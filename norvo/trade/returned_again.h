// What a customer brought back once may get on two papers: the office credits it when he calls, and the
// driver takes it along with his note. Each paper counts it in stock, credits it, or does both: what two of
// them do is done twice.
#pragma once

#include "database/records.h"
#include "kt4/base/date.h"
#include "records/DBDF.h"
#include "records/DBRI.h"
#include "rules/decimal.h"

#include <map>
#include <optional>
#include <string>
#include <vector>

namespace norvo {

std::string place_of(RecordView<DBDF::Stored> document);  // "nel DdT 3", "nella fattura da confermare"

// A sales document, or a load that belongs to none.
struct ReturnPaper {
    struct Goods {
        rules::Dec pieces;        // that came back; below zero: he got them
        rules::Dec worth;         // that is credited for them
        bool were_asked = false;  // somebody has said that they are on no other paper
        bool go_both_ways = false;
    };

    ReturnPaper() = default;
    explicit ReturnPaper(RecordView<DBDF::Stored> document);
    void add(RecordView<DBRI::Stored> row);
    bool brings_back(RecordView<DBRI::Stored> row) const;
    bool brings_back_some() const;

    std::int32_t number = 0;  // internal; 0: it is new
    bool is_load = false, is_note = false;
    bool was_invoiced = false;  // a note, by another document
    DayNumber date = 0;
    std::string place;  // "nel DdT 3 del 16/03/2026"
    int side = 1;       // of zero, for what comes back
    bool is_stocked = false, is_credited = false;
    bool may_lower_prices = false;  // nothing says that its goods come back
    bool copies_invoice = false;
    std::map<std::string, Goods> goods;  // by article
};

class ReturnPapers {
public:
    // Once, those that may have what came back on one of these days.
    Result read(const std::string& party, DayNumber first, DayNumber last);

    struct Again {
        std::string article;
        const ReturnPaper* other = nullptr;
        std::string place;         // and how many are there, if it is another number
        bool is_credited = false;  // twice; else it is in stock twice
    };
    // The articles that came back by another paper, too, a short while ago: as many pieces, unless both are
    // credited, the one by a delivery note and the other by the office, or they are more than he has got.
    // Goods that go to and fro, as crates do, are in no doubt, nor those that somebody was asked about
    // before.
    std::vector<Again> find(const ReturnPaper& paper);
    bool were_asked(const std::string& article);
    // The last load since that day of what came back, where no paper credits all of it or gives others for
    // it.
    const ReturnPaper* load_without_credit(const std::string& article, DayNumber since) const;

private:
    std::optional<Again> find(const std::string& article, const ReturnPaper& paper);
    bool has_left(const std::string& article);  // he got some, within a year
    const std::vector<ReturnPaper>& older_papers();
    bool credits_too_many(const std::string& article, const ReturnPaper& paper);
    bool went_out_again(const std::string& article, const ReturnPaper& one, const ReturnPaper& other) const;

    std::vector<ReturnPaper> papers;
    std::vector<ReturnPaper> older;  // documents, without their goods until somebody asks for them
    bool has_read_older = false;
};

// Who has brought goods back since that day that were loaded without a document.
std::set<std::string> customers_with_loads_back(DayNumber since);

std::string question_about(const std::vector<ReturnPapers::Again>& again, const std::string& party);

}
