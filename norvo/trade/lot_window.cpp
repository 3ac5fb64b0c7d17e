/*
 * Runs the window that spreads one row's quantity over lots. The caller's lots become its rows,
 * the row rules react to what is typed, and closing it hands the rows back once its checks have
 * passed. What a lot has left depends on the other rows and on what the card has not saved yet, so
 * it is worked out anew at each check. The lookup reaches the open window through a static pointer
 * that is set only while the window runs.
 */
#include "norvo/trade/lot_window.h"

#include "common/errors-warehouse.h"
#include "common/errors.h"
#include "common/movements.h"
#include "database/records.h"
#include "norvo/cards/list_logic.h"
#include "norvo/cards/rows_dialog.h"
#include "norvo/session/company_records.h"
#include "norvo/trade/lots_by_expiry.h"
#include "panels/LOMA.h"
#include "records/DBLO.h"

#include <algorithm>

namespace norvo {

namespace {

using namespace LOMA::FM01;
using namespace LOMA::FM02;
using rules::Dec;
constexpr auto lot_number = LOMA::FM02::number;

class LotWindow final : public RowsDialog {
public:
    LotWindow(const LotRequest& request, Lots& lots)
        : request(request)
        , lots(lots)
    {
    }
    std::vector<RecordSpec> offered();

private:
    void row_rules(RowRules& r) override;
    void load() override;
    bool store() override;

    bool unloads_with(const Bit<SYST::Stored>& check) const
    {
        return request.use == LotUse::unload && company_status()[check];
    }
    bool comes_back() const { return request.quantity.sign() < 0; }  // or goes back to the supplier
    Dec taken_by_other_rows(const Row& row, std::int32_t lot);
    Dec left_of(RecordView<DBLO::Stored> lot, const Row& row);
    Dec calcola_giacenza_lotto(const Row& row);
    void lock_dates(Row& row) const;
    std::int32_t take_lot(Row& row);
    std::int32_t take_quantity(Row& row);
    void take_for_expiry(Row& row) const;
    std::int32_t check_dates(const Row& row) const;
    std::int32_t check_new_lot(const Row& row);
    std::int32_t check_stock(const Row& row);
    bool first_row_is_complete();

    const LotRequest& request;
    Lots& lots;
};

// Of one lot; with 0, of all.
Dec LotWindow::taken_by_other_rows(const Row& row, std::int32_t lot)
{
    // The row is told from the others by its address, so it has to be the window's own and not a
    // copy.
    Dec taken;
    for (const Row& other : rows())
        if (&other != &row && (lot == 0 || other[lot_number] == lot))
            taken = taken + other[RMQT];
    return taken;
}

// For that row.
Dec LotWindow::left_of(RecordView<DBLO::Stored> lot, const Row& row)
{
    const std::int32_t number = lot[DBLO::number];
    const auto unsaved = request.unsaved.find(number);
    // With 10 on hand, 3 in another row of the window and 2 unsaved on the card, 5 are left. Where
    // the card now takes less than when it was stored, the unsaved figure is negative and adds to
    // what is left.
    return lot[DBLO::on_hand] - taken_by_other_rows(row, number)
        - (unsaved == request.unsaved.end() ? Dec() : unsaved->second);
}

Dec LotWindow::calcola_giacenza_lotto(const Row& row)
{
    return left_of(record_by_id<DBLO::Stored>(row[lot_number]), row);
}

// Nothing is produced after its movement: Return led there, and the expiry was typed.
void LotWindow::take_for_expiry(Row& row) const
{
    if (row[LODP] <= request.date || !row.blank(LODS))
        return;
    row.set(LODS, row[LODP]);
    row.set(LODP, 0);
}

std::int32_t LotWindow::check_dates(const Row& row) const
{
    if (row.blank(lot_number) && !row.blank(LODS) && row[LODS] < row[LODP])
        return refusal::expiry_before_production;
    if (!request.refuses_expired)
        return 0;
    // The dates of a lot that has a card can't be typed here, so the refusal sends the user to the
    // card instead. A lot that expires on the very day of the movement still passes.
    if (row.blank(LODS))
        return row.blank(lot_number) ? refusal::lot_without_expiry : refusal::date_on_lot_card;
    return row[LODS] < request.date ? refusal::lot_expired : 0;
}

// Its unloads will ask for what is only typed now. The first lot without an expiry asks, and the first one
// that has expired.
std::int32_t LotWindow::check_new_lot(const Row& row)
{
    const auto status = company_status();
    if (request.use != LotUse::load || keeps_serial_numbers() || !status[SYST::lots_on_unloads]
        || !status[SYST::checks_lot_expiry])
        return 0;
    if (status[SYST::lot_needs_expiry] && rows()[1].blank(LODS))
        return 0;  // the window refuses them when it is closed
    // A blank expiry counts as 0, so it comes before the movement's date too. The loop stops at
    // the first new lot of the same sort as this row, without an expiry or with one that has
    // passed, and warns only if that is this row. Later ones of that sort stay silent.
    for (const Row& other : rows())
        if (other.blank(lot_number) && other[LODS] < request.date && other.blank(LODS) == row.blank(LODS))
            return &other != &row ? 0
                : row.blank(LODS) ? warning::lot_never_leaves
                                  : warning::lot_expired_before;
    return 0;
}

std::int32_t LotWindow::check_stock(const Row& row)
{
    // A lot without a card has no stock to compare with, so it is never refused here.
    const bool limited = unloads_with(SYST::checks_lot_stock) && !row.blank(lot_number);
    return limited && row[RMQT].compare(calcola_giacenza_lotto(row)) > 0 ? refusal::lot_too_small : 0;
}

// An unload can only take what is left, first what expires first; what comes back goes into any.
std::vector<RecordSpec> LotWindow::offered()
{
    std::vector<RecordSpec> offered;
    if (request.use != LotUse::unload || comes_back()) {
        for (const auto& lot : scan(DBLO::by_production(request.article)))
            offered.push_back({.id = lot.id});
        return offered;
    }
    // What the current row takes itself isn't deducted, so the lot it already names stays on
    // offer.
    for (const auto& lot : lots_in_turn(request.article, request.date))
        if (left_of(lot, rows().current()).sign() > 0)
            offered.push_back({.id = lot.id});
    return offered;
}

void LotWindow::lock_dates(Row& row) const
{
    row.lock({LODP, LODS}, row.blank(lot_number) ? 0 : refusal::lot_dates_fixed, Row::Holds::value);
}

// A serial number is one piece; a lot takes what is left to assign, as far as it has it.
std::int32_t LotWindow::take_lot(Row& row)
{
    const auto lot = find_record(DBLO::by_article(request.article, row[RMDE]));
    if (unloads_with(SYST::checks_lot_exists) && !lot)
        return refusal::not_in_archive;
    if (request.refuses_expired && !lot.blank(DBLO::expires) && lot[DBLO::expires] < request.date)
        return refusal::lot_expired;
    // An unknown code typed over a known lot clears the dates that came from the old card. Typed
    // over another unknown code, it leaves the dates that were typed.
    if (lot || !row.blank(lot_number)) {
        row.set(LODP, lot[DBLO::produced]);
        row.set(LODS, lot[DBLO::expires]);
    }
    // Becomes 0 when there is no card, which marks the lot as new. It has to follow the dates,
    // since the test above them needs the old number.
    row.set(lot_number, lot[DBLO::number]);
    lock_dates(row);

    // With 10 asked for and 6 in other rows, the rest is 4: a row with 3 rises to 4, one with 5
    // keeps its 5. For goods that come back it is the same below zero, so -3 becomes -4.
    const Dec rest = request.quantity - taken_by_other_rows(row, 0);
    if (keeps_serial_numbers())
        row.set(RMQT, comes_back() ? -1 : 1);
    else if (comes_back() ? rest.compare(row[RMQT]) < 0 : rest.compare(row[RMQT]) > 0)
        row.set(RMQT, rest);
    // Then it is cut to what the lot has: of the 4 above, a lot with 3 left gives 3, and one with
    // nothing left gives 0.
    if (check_stock(row) != 0) {
        const Dec available = calcola_giacenza_lotto(row);
        row.set(RMQT, available.sign() > 0 ? available : Dec());
    }
    // The next code can be read at once, without a key pressed in between.
    if (company_status()[SYST::uses_barcodes])
        rows().go_to(rows()[row.number() + 1], RMDE);
    return 0;
}

// Who types 1 for a piece that comes back means that one.
std::int32_t LotWindow::take_quantity(Row& row)
{
    if (comes_back() && row[RMQT].sign() > 0)
        row.set(RMQT, -row[RMQT]);
    return check_stock(row);
}

void LotWindow::row_rules(RowRules& r)
{
    r.clears(RMDE).changed(RMDE, [this](Row& row) { return take_lot(row); });
    r.changed(RMQT, [this](Row& row) { return take_quantity(row); });
    r.changed(LODP, [this](Row& row) { return take_for_expiry(row), 0; });
    r.changed(LODS, [this](Row& row) { return check_dates(row); });
    // Asked again on saving, since the dates may have come from a card or never been touched.
    r.saving(LODS, [this](Row& row) { return check_dates(row); });
    r.saving(LODS, [this](Row& row) { return check_new_lot(row); });
    r.shown([this](Row& row) { lock_dates(row); });
    // QTDA is what is still to assign. store() relies on its sign, so it has to follow each change
    // of the total.
    r.total(QTTO, RMQT).after_change([this] { set(QTDA, request.quantity - (*this)[QTTO]); });
}

void LotWindow::load()
{
    set(MGCD, request.article);
    set(description, request.description);
    set(date, request.date);
    set(QTMV, request.quantity);
    set(QTDA, request.quantity - quantity_of(lots));
    // The window has no field for by_expiry, so the lots it hands back have that at its default.
    for (const LotEntry& lot : lots) {
        Row& row = rows().add();
        row.set(lot_number, lot.number);
        row.set(RMDE, lot.code);
        row.set(RMQT, lot.quantity);
        row.set(LODP, lot.produced);
        row.set(LODS, lot.expires);
    }
}

bool LotWindow::first_row_is_complete()
{
    static constexpr struct {
        Bit<SYST::Stored> wanted;
        Field field;
        std::int32_t refusal;
    } needs[] = {
        {SYST::lot_needs_code, RMDE, refusal::lot_missing},
        {SYST::lot_needs_expiry, LODS, refusal::expiry_missing},
        {SYST::lot_needs_production_date, LODP, refusal::production_date_missing},
    };
    // Only a load is asked, and only its first row.
    for (const auto& need : needs)
        if (request.use == LotUse::load && company_status()[need.wanted] && rows()[1].blank(need.field))
            return refuse(rows()[1].blank(lot_number) ? need.refusal : refusal::date_on_lot_card, rows()[1],
                need.field);
    return true;
}

bool LotWindow::store()
{
    if (!first_row_is_complete())
        return false;
    // 10 asked for and 12 given leave -2; -3 asked for and -5 given leave 2. Either is too much,
    // so the sign to refuse depends on the direction.
    if ((*this)[QTDA].sign() == (comes_back() ? 1 : -1))
        return refuse(refusal::lots_exceed_row, rows()[std::max(1, rows().count())], RMQT);
    Lots chosen;
    for (const Row& row : rows()) {
        // Checked once more for all rows, as a later row may have taken from the same lot after an
        // earlier one was checked.
        if (check_stock(row) != 0) {
            GenericAlert(MGetString(id("GCLT"), {row[RMDE]}), 1, id("fmbt"));
            go_to(row, RMQT);
            return false;
        }
        const bool has_stayed = row.blank(RMQT) && !blank(QTMV);  // else the row awaits its quantity
        if (!has_stayed)
            chosen.push_back({row[lot_number], row[RMDE], row[RMQT], row[LODP], row[LODS]});
    }
    if (!blank(QTDA))
        platform::beep();
    // The caller's lots change only here, so every refusal above leaves them as they were.
    lots = std::move(chosen);
    return true;
}

}

static LotWindow* open_window = nullptr;

bool ask_for_lots(const LotRequest& request, Lots& lots)
{
    LotWindow window(request, lots);
    open_window = &window;
    const bool chosen = window.run(LOMA::window, "Lotti della riga");
    open_window = nullptr;
    return chosen;
}

static std::vector<RecordSpec> lots_on_offer()
{
    return open_window ? open_window->offered() : std::vector<RecordSpec>();
}

void lots_lookup(ListLogic& list)
{
    list.archive = DBLO::code;
    list.first_key = [] { return DBLO::by_lot.number; };
    list.offered = lots_on_offer;
    list.none_offered = "Questo articolo non ha lotti in giacenza.";
    // The code and not the lot's number goes into the row; take_lot() then finds the card by
    // article and code.
    list.value = [](ConstBytes lot) { return RecordView<DBLO::Stored>(lot)[DBLO::lot]; };
}

}
