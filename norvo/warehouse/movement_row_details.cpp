/*
 * Edits the further fields of a movement's row in a window that works on a copy: load brings the
 * row's values in, check keeps the value with VAT and the total in step while somebody types, and
 * store carries the copy back into the row.
 */
#include "norvo/warehouse/movement_row_details.h"

#include "norvo/cards/dialog.h"
#include "norvo/cards/rows.h"
#include "panels/MVRD.h"
#include "records/DBMV.h"
#include "records/DBRM.h"
#include "rules/article_prices.h"

namespace norvo {

namespace {

using namespace MVRD::FM01;

class RowDetails final : public FormDialog {
public:
    RowDetails(Row& row, int kind, std::int32_t locked)
        : row(row)
        , kind(kind)
        , locked(locked)
    {
    }

private:
    void load() override
    {
        CopyKt2Image(row.values, values);
        for (const FieldId of_sales : std::initializer_list<FieldId> {MVAG, MVPC, MVPV})
            ignore(FMSetOpt(*form, of_sales, forms::field_flag::not_editable, kind != DBMV::unload),
                "the form has it");
        FMLock(*form, locked);
    }

    std::int32_t check(Code field) override
    {
        // The order matters: a new rate first gives a new value with VAT, and the total is then
        // taken from that value.
        if (field == MVPI.id)
            set(MVVI, calc_p_con_iva_noarr(row[DBRM::unit_value], (*this)[MVPI]));
        if (field == MVPI.id || field == MVVI.id)
            set(MVTI, row[DBRM::quantity].at((*this)[MVVI]));
        return 0;
    }

    // A rate that was typed is no longer that of the article's VAT code.
    bool store() override
    {
        // Must come before the copy back, since afterwards the typed rate and the row's would be
        // equal and the change could not be seen.
        if ((*this)[MVPI] != row[DBRM::vat_rate])
            row.clear(DBRM::vat_code);
        CopyKt2Image(values, row.values);
        row.show(MVTI);
        return true;
    }

    Row& row;
    const int kind;
    const std::int32_t locked;
};

}

void edit_row_details(Row& row, int kind, std::int32_t locked)
{
    RowDetails(row, kind, locked).run(MVRD::window, "Dettagli della riga " + std::to_string(row.number()));
}

}
