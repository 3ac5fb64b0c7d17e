/*
 * Turns what a movement or one of its rows has stored about its origin into a key, by which
 * open_card finds the record and opens its form.
 */
#include "norvo/warehouse/movement_links.h"

#include "database/records.h"
#include "kt4/platform/desktop.h"
#include "norvo/cards/opening.h"
#include "norvo/trade/lots.h"
#include "records/DBDF.h"
#include "records/DBML.h"
#include "rules/evasion.h"

#include <cstdlib>

namespace norvo {

template <class Of> static void open_card(const KeyValue<Of>& key)
{
    const archinfo* archive = getnamedarchinfo(Of::code);
    RecordSpec spec;
    if (!archive || ZRTKey2RecSpec(Of::code, key.number, key.bytes(), &spec) <= 0
        || !open_form_from_recspec(*archive, key.number, spec))
        platform::beep();
}

void apri_df_from_mv(RecordView<DBMV::Stored> movement)
{
    if (movement[DBMV::automatic])
        return open_card(DBDF::by_internal_number(movement[DBMV::sales_document]));
    // Number and date come from the same paper, the note where there is one and otherwise the
    // invoice; mixing them would look for another document.
    const bool has_note = !movement.blank(DBMV::note_number);
    const std::string number = movement[has_note ? DBMV::note_number : DBMV::invoice_number];
    open_card(
        DBDF::by_date(movement[has_note ? DBMV::note_date : DBMV::invoice_date], std::atoi(number.c_str())));
}

void apri_or_from_mv(RecordView<DBRM::Stored> row)
{
    const auto [order, is_purchase] = rules::OrderReference::stored(row[DBRM::order]);
    is_purchase ? open_card(DBAQ::by_internal_number(order)) : open_card(DBOR::by_internal_number(order));
}

void apri_ml_from_mv(std::int32_t movement)
{
    // Without a movement number nothing is looked up, and the key is 0.
    open_card(DBML::by_number(movement != 0 ? get_mlnumint_from_mvnumint(movement) : 0));
}

}
