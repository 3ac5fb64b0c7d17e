// Documents, quotes and orders on paper: one print takes any number of them, each from its own first page.
//
//     Letter letter;
//     if (const Result made = letter_of(trade, "Ordine 12", letter); !made.ok()) ...
//     TradePrint print(type, {.name = letter.heading});     // the print window
//     print.add(trade, letter);
//     if (print.finish()) ...
#pragma once

#include "norvo/prints/report.h"
#include "norvo/trade/letter.h"
#include "norvo/trade/numbering.h"

namespace layouts::FATI {
struct Stored;
}

namespace norvo {

// That its amounts are in where no other currency is named.
std::string own_symbol(const BasicReport& report);

class TradePrint {
public:
    // Printer and copies are the type's, and the layout unless `order` names one.
    TradePrint(DocumentType type, PrintOrder order);
    ~TradePrint();

    BasicReport& report();                // for progress and failures
    void take_copies(DocumentType type);  // for those that follow
    // All its copies. False once the print is to stop.
    bool add(Trade& trade, const Letter& letter);
    bool finish();  // true when all its pages went out

private:
    const std::unique_ptr<Report<layouts::FATI::Stored>> pages;
    std::int32_t copies = 1;
};

}
