// Quantities of lots that come or go together.
#include "common/errors-sales.h"
#include "common/errors-warehouse.h"
#include "common/errors.h"
#include "common/quotes.h"
#include "database/records.h"
#include "norvo/cards/card.h"
#include "norvo/cards/card_numbers.h"
#include "norvo/cards/common_lists.h"
#include "norvo/cards/rows.h"
#include "norvo/prints/selection.h"
#include "norvo/sales/lots/lot_cards.h"
#include "norvo/sales/lots/lot_files.h"
#include "norvo/trade/lots.h"
#include "records/DBCF.h"
#include "records/DBLO.h"
#include "records/DBMG.h"

namespace norvo {

namespace {

using DBML::FM02::LODE;

constexpr Code export_button = id("xbut");

// Takes the row's lot number to its lot, and the lot's article to the description. The three
// columns only show what DBRT::lot points to, so that field has to be set first.
void show_lot(Row& row)
{
    const auto lot = find_record(DBLO::by_number(row[DBRT::lot]));
    row.set(LODE, lot[DBLO::lot]);
    row.set(DBML::FM02::article, lot[DBLO::article]);
    row.set(DBML::FM02::description, find_record(DBMG::by_code(lot[DBLO::article]))[DBMG::description]);
}

// A row that tells what a movement of stock took has its article.
bool suits(RecordView<DBLO::Stored> lot, const Row& row)
{
    // A row without a stock movement takes a lot of any article, and so does one whose article is
    // still empty. With a movement and article A, a lot of article B is turned down.
    const std::string article = row[DBML::FM02::article];
    return row.blank(DBRT::movement) || article.empty() || lot[DBLO::article] == article;
}

// First one of the row's article, which then keeps its quantity; of others that have the code the first is
// taken.
std::int32_t scrivi_riga_movlotto(Row& row)
{
    // Article and code together find the lot directly. This return comes before the line that
    // empties the quantity, which is how an exact match keeps it.
    if (const auto lot = find_record(DBLO::by_article(row[DBML::FM02::article], row[LODE]))) {
        row.set(DBRT::lot, lot[DBLO::number]);
        return 0;
    }
    // Next the code is tried alone; suits() still holds a row with a stock movement to its
    // article.
    std::vector<std::int32_t> lots;
    for (const auto& lot : scan(DBLO::by_lot(row[LODE])))
        if (suits(lot, row))
            lots.push_back(lot[DBLO::number]);
    if (lots.empty())
        return refusal::not_in_archive;
    // show_lot reads DBRT::lot, so the number goes in before the call. If two lots share the code,
    // the row gets the first of the scan and the warning says there was a choice; with one lot the
    // answer is 0.
    row.set(DBRT::lot, lots.front());
    row.set(DBRT::quantity, {});
    show_lot(row);
    return lots.size() > 1 ? warning::lots_share_code : 0;
}

class LotMovementCard final : public CardLogic {
    void rules(Rules& r) override { r.starts_with(DBML::kind, DBML::load).starts_with(DBML::date, today()); }

    void row_rules(RowRules& r) override
    {
        r.begun(LODE, [](const Row&) { return true; });  // the number before it is for who wants the list
        r.clears(LODE).changed(LODE, scrivi_riga_movlotto);
        r.clears(DBRT::lot).test(
            DBRT::lot,
            [](Row& row) {
                // A lot chosen by its number has to exist and passes the same article test as one
                // chosen by its code.
                const auto lot = find_record(DBLO::by_number(row[DBRT::lot]));
                return lot && suits(lot, row);
            },
            refusal::not_in_archive);
        // Naming a lot, by code or by number, is a choice of its own, so by_expiry goes off. The
        // comma makes the answer 0 whatever set returns.
        for (const FieldId named : {FieldId(LODE), FieldId(DBRT::lot)})
            r.changed(named, [](Row& row) { return row.set(DBRT::by_expiry, false), 0; });
        r.saving(DBRT::quantity,
            [](Row& row) { return row.blank(DBRT::quantity) ? warning::row_without_quantity : 0; });
        r.on({DBRT::lot}, show_lot).links({DBRT::movement, DBRT::movement_row});
    }

    static std::int32_t NextMLNum() { return next_card_number(SYST::last_lot_movement); }
    void new_card(bool) override { set(DBML::number, NextMLNum()); }

    Heading heading() override
    {
        const std::string kind = list_entry(id("lmlk"), (*this)[DBML::kind]);
        const std::string party = find_record(DBCF::by_code(text(DBML::party)))[DBCF::CFDE];
        return {MGetString(text_id::MLti, {kind, std::to_string((*this)[DBML::number])}),
            joined_words({day_in_words((*this)[DBML::date]), party})};
    }

    LotMovement as_shown() const
    {
        // Built from the values on the card and not read back from the archive. The head is copied
        // as one image in the archive's layout.
        LotMovement shown;
        CopyKt2Image(values, {archive->layout, shown.head.bytes()});
        // Rows that stay on hand are left out: of three rows with one such, the file gets two.
        for (const Row& row : rows())
            if (const Record<DBRT::Stored> stored(rows().stored(row)); !stays_on_hand(stored))
                shown.rows.push_back(stored);
        return shown;
    }

    void idle() override { press(export_button, !rows().empty()); }
    void command(Code object, int) override
    {
        if (object != export_button)
            return;
        // The key is looked at when the command runs: held down, it picks the contract's format.
        const bool for_contract = platform::held_modifiers() & platform::modifier::command;
        for_contract ? esporta_kpz_lotti_from_formml(as_shown()) : esporta_lotti_from_formml(as_shown());
    }
};

}

std::unique_ptr<CardLogic> new_lot_movement_card()
{
    return std::make_unique<LotMovementCard>();
}

}
