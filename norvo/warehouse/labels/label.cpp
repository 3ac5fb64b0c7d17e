/*
 * Reads the company's label settings and picks from an article the code and the price unit that a
 * label shows.
 */
#include "norvo/warehouse/labels/label.h"

#include "database/client.h"
#include "norvo/session/company_records.h"
#include "norvo/session/fresh_status.h"

namespace norvo {

std::string LabelSettings::scegli_codice(RecordView<DBMG::Stored> article) const
{
    switch (code) {
    case LabelCode::barcode:
        return article[DBMG::barcode];
    case LabelCode::article:
        return article[DBMG::MGCD];
    case LabelCode::alternative:
        return article[DBMG::alternative_code];
    default:
        return "";
    }
}

std::string unit_of_price(RecordView<DBMG::Stored> article)
{
    static constexpr std::string_view piece[] = {"", "PZ", "NR", "N", "N.", "NUM", "CAD"};
    const std::string unit = article[DBMG::unit];
    // A price per "KG" gives "/ KG"; one per "PZ", or an article without a price, gives nothing.
    const bool is_plain
        = article.blank(DBMG::price_with_vat) || std::ranges::find(piece, unit) != std::end(piece);
    return is_plain ? "" : "/ " + unit;
}

LabelSettings label_settings()
{
    const auto status = fresh_status();
    const int code = status[SYST::label_code];
    // A stored format out of range goes to the nearest end, 7 to 3, while a code outside 1 to 3
    // means none.
    return {.format = static_cast<LabelFormat>(std::clamp(status[SYST::label_format], 0, 3)),
        .code39 = status[SYST::barcode_kind] == SYST::code39,
        .code = code >= 1 && code <= 3 ? static_cast<LabelCode>(code) : LabelCode::none,
        .columns = status[SYST::label_columns]};
}

}
