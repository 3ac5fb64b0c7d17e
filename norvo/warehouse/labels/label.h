// One article's labels, and how the company wants them.
#pragma once

#include "records/DBMG.h"
#include "records/DBMV.h"
#include "records/DBOR.h"

#include <optional>

namespace norvo {

struct LabelJob {
    RecordView<DBMG::Stored> article;
    int copies = 1;
    std::optional<RecordView<DBMV::Stored>> movement = {};
    // Of an order's row that was evaded; such labels have a template of their own.
    std::optional<RecordView<DBOR::Stored>> order = {};
    std::optional<rules::Dec> quantity = {};
};

// Each has all that the one before it has: the bar code; description and price; the VAT code.
enum class LabelFormat { none, small, medium, large };
enum class LabelCode { none, barcode, article, alternative };

struct LabelSettings {
    LabelFormat format = LabelFormat::none;
    bool code39 = false;  // else EAN-13
    LabelCode code = LabelCode::none;
    int columns = 0;  // on a sheet

    // What goes into the bar code; empty without a choice.
    std::string scegli_codice(RecordView<DBMG::Stored> article) const;
};

inline constexpr int narrow_label_columns = 99;  // five, close to each other

LabelSettings label_settings();  // of the open company
// "/ MT" after the price of what is measured or packed; nothing where a single piece costs it.
std::string unit_of_price(RecordView<DBMG::Stored> article);

}
