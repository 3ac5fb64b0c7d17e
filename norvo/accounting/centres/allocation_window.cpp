/*
 * Lets a person divide one booked amount by typing values or percentages, or by calling up a
 * template. Loading puts a copy of the caller's shares into the rows; from then on the rows are
 * what counts, and the totals with their rests are worked out from them after each change.
 * Confirming turns the rows back into shares and replaces the caller's. Until then the caller's
 * shares are not touched.
 */
#include "norvo/accounting/centres/allocation_window.h"

#include "common/centres.h"
#include "common/errors.h"
#include "database/records.h"
#include "kt4/forms/form_meaning.h"
#include "norvo/accounting/accounts.h"
#include "norvo/accounting/centres/movement_card.h"
#include "norvo/cards/rows_dialog.h"
#include "norvo/session/company_records.h"
#include "panels/CORI.h"
#include "records/DBDR.h"
#include "records/DBRH.h"
#include "records/DBSK.h"
#include "records/TBCR.h"
#include "records/TBMM.h"
#include "rules/money.h"

namespace norvo {

namespace {

using namespace CORI::FM01;
using namespace CORI::FM02;
using rules::Dec;

// Booking and shares are held by reference and must outlive the window, as they do in
// open_pncoriw, which builds and runs it in one expression.
class AllocationWindow final : public RowsDialog {
public:
    AllocationWindow(const Booking& booking, Allocation& shares)
        : booking(booking)
        , shares(shares)
    {
    }

private:
    void row_rules(RowRules& r) override;
    void load() override;
    std::int32_t check(Code field) override;
    bool store() override;
    void used(Code object, int button) override;

    Allocation carica_dds_cori();
    void cori_dds2form(const Allocation& shown);
    void calcola_totaleCORI();
    void value_changed(Row& row);
    void percentage_changed(Row& row);
    std::int32_t proponi_ripartizione();

    const Booking& booking;
    Allocation& shares;
};

void take_centre_of_account(Row& row)
{
    const std::string split = find_record(DBSK::by_code(row[CRSK]))[DBSK::distribution];
    // The first row of the account's template gives the centre. This applies only where the
    // company allocates on all accounts; elsewhere the centre is left as typed.
    const auto first = find_record(DBRH::by_split(find_record(DBDR::by_code(split))[DBDR::number], 1));
    if (!first || !company_status()[SYST::centres_on_all_accounts])
        return;
    row.set(CRCD, first[DBRH::RHCC]);
    // The description and the marks are set here as well, as they are after a centre is typed.
    row.set(CRDE, find_record(TBCR::by_code(row[CRCD]))[TBCR::CRDE]);
    answer_marks(row);
}

void AllocationWindow::row_rules(RowRules& r)
{
    r.clears(CRCD).lookup(CRCD, TBCR::code, {{TBCR::CRDE, CRDE}});
    r.changed(CRCD, answer_marks);
    // The handlers below answer 0 after the comma, so the change is accepted whatever they did.
    r.changed(CRSK, [](Row& row) { return take_centre_of_account(row), 0; });
    r.changed(CRVA, [this](Row& row) { return value_changed(row), 0; });
    r.changed(CRPE, [this](Row& row) { return percentage_changed(row), 0; });
    r.after_change([this] { calcola_totaleCORI(); });
}

// The column handlers read the rests SADP and SADV right after calling this, so it has to set both
// from the rows as they stand.
void AllocationWindow::calcola_totaleCORI()
{
    Dec percentage;
    Dec value;
    for (const Row& row : rows()) {
        percentage = percentage + row[CRPE];
        value = value + row[CRVA];
    }
    set(TOTP, percentage);
    set(TOTV, value);
    set(SADP, Dec(100) - percentage);
    set(SADV, booking.amount - value);
}

// The row that completes one column completes the other too.
void AllocationWindow::value_changed(Row& row)
{
    row.set(CRPE, calcola_perc(row[CRVA], booking.amount));
    calcola_totaleCORI();
    // With 3.00 divided into three rows of 1.00, each gets 33.33; the third leaves no rest of
    // value, so it takes the missing 0.01 and becomes 33.34. The totals must be fresh, since SADP
    // already counts this row.
    if (blank(SADV) && !blank(DAPN))
        row.set(CRPE, row[CRPE] + (*this)[SADP]);
}

void AllocationWindow::percentage_changed(Row& row)
{
    // The reverse case: 10.00 at 33.33, 33.33 and 33.34 percent gives 3.33 three times, and the
    // row that reaches 100 percent takes the last 0.01.
    row.set(CRVA, percent(row[CRPE], booking.amount, get_valuta_di_conto()));
    calcola_totaleCORI();
    if (blank(SADP))
        row.set(CRVA, row[CRVA] + (*this)[SADV]);
}

void AllocationWindow::cori_dds2form(const Allocation& shown)
{
    // The rows on view are replaced, not added to, so a template called up twice does not double
    // the division.
    rows().clear();
    for (const CentreShare& share : shown) {
        Row& row = rows().add();
        row.set(CRCD, share.centre);
        row.set(CRDE, find_record(TBCR::by_code(share.centre))[TBCR::CRDE]);
        row.set(CRSK, share.account);
        row.set(CRPE, share.percentage);
        row.set(CRVA, share.value);
        row.set(RBDI, share.accrual_from);
        row.set(RBDF, share.accrual_to);
        row.set(RBFB, share.off_budget);
        row.set(RBRI, share.repeatable);
    }
    rows().go_to(rows()[1]);
    calcola_totaleCORI();
}

void AllocationWindow::load()
{
    // The kind serves only for the label here; an account that is neither cost nor revenue gets
    // the general text.
    const CentreKind kind = kind_by_ledger_group(booking.account);
    set(account, booking.account);
    set(account_name, account_state(booking.account).name);
    set(account_kind,
        MGetString(kind == CentreKind::cost   ? text_id::CRCO
                : kind == CentreKind::revenue ? text_id::CRRI
                                              : text_id::CRAL));
    set(DAPN, booking.amount);
    FMSetFreeCode(*form, job.id, TBMM::code);
    set(job, shares.empty() ? "" : shares.front().job);
    // Percentages are completed on a copy, so leaving the window without confirming changes
    // nothing for the caller.
    Allocation shown = shares;
    complete_percentages(shown, booking.amount);
    cori_dds2form(shown);
}

std::int32_t AllocationWindow::proponi_ripartizione()
{
    const auto split = find_record(DBDR::by_code((*this)[STRU]));
    // The proposal is built aside: when the code is unknown or reading fails, the rows already
    // typed stay.
    Allocation proposed;
    if (!split || !splitta_valore_nelle_ripartizioni(proposed, split[DBDR::number], booking).ok())
        return refusal::not_in_archive;
    cori_dds2form(proposed);
    return 0;
}

std::int32_t AllocationWindow::check(Code field)
{
    return field == STRU.id && !blank(STRU) ? proponi_ripartizione() : 0;
}

void AllocationWindow::used(Code object, int)
{
    if (object != id("buts"))
        return;
    cori_dds2form({});
    go_to(rows()[1], CRCD);
}

Allocation AllocationWindow::carica_dds_cori()
{
    Allocation typed;
    // The values are given by position and must follow the order of the members of CentreShare.
    // The job is a single field of the window, so every share gets the same one, and load shows
    // that of the first.
    for (const Row& row : rows())
        typed.push_back({row[CRCD], row[CRSK], row[CRPE], row[CRVA], row[RBDI], row[RBDF], row[RBFB],
            row[RBRI], text(job)});
    return typed;
}

bool AllocationWindow::store()
{
    shares = carica_dds_cori();
    // A sum that differs from the amount is signalled by three beeps but does not keep the window
    // open; the shares are already stored by then.
    for (int beeps = check_val_cori(booking.amount, shares) == 0 ? 0 : 3; beeps > 0; --beeps)
        platform::beep();
    return true;
}

}

bool open_pncoriw(const Booking& booking, Allocation& shares)
{
    return AllocationWindow(booking, shares).run(CORI::window, MGetString(text_id::CRWI));
}

}
