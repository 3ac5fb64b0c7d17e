/*
 * Finds the period in which VAT is settled next, and governs the cards of declarations,
 * settlements and VAT totals. In a declaration each result feeds the next: DP24 and DP25 give DP26
 * or DP27, these go into DP35 or DP36, and DP35 into DP40 and DP41. The same functions work on
 * stored records, through begin_declaration() and complete_declaration(), and on the open card,
 * through its rules. Settlements and register totals share one test of whether they may be
 * deleted, and a deleted settlement takes its totals with it.
 */
#include "norvo/accounting/vat_cards/vat_tables.h"

#include "common/errors-accounting.h"
#include "common/journal.h"
#include "common/lists.h"
#include "database/records.h"
#include "norvo/accounting/prints/vat_settlement.h"
#include "norvo/accounting/vat_cards/vat_declaration_print.h"
#include "norvo/cards/card_numbers.h"
#include "norvo/session/alerts.h"
#include "records/TBLQ.h"
#include "records/TBPI.h"
#include "rules/bounds.h"
#include "rules/settings.h"

namespace norvo {

using rules::Dec;

// Whoever settles otherwise from January on still ends the year before as he has settled the rest of it. One
// month at a quarter's end tells nothing: a firm may have begun with it.
static bool settles_by_quarter(int year)
{
    // Today's setting decides for the current year, and for another year whose settlements tell
    // nothing.
    bool by_quarter = company_record()[TBUT::UTli] == lliq::quarterly;
    if (year == calendar_date(today()).year)
        return by_quarter;
    for (const auto& settled : scan(TBLQ::by_year(year))) {
        const int last_month = calendar_date(settled[TBLQ::to]).month;
        // An end in April proves months, as 4 % 3 is 1. January to March proves a quarter, as 3 -
        // 1 is 2. March alone gives 0 and changes nothing. Where settlements disagree, the last
        // one scanned decides.
        if (last_month % 3 != 0)
            by_quarter = false;
        else if (last_month - calendar_date(settled[TBLQ::from]).month == 2)
            by_quarter = true;
    }
    return by_quarter;
}

SettlementPeriod fill_period_liqiva(DayNumber day)
{
    const CalendarDate date = calendar_date(day);
    if (!settles_by_quarter(date.year))
        return {.month = date.month, .last_day = EndOfMonth(day)};
    // May gives (5 + 2) / 3 = 2, and the second quarter ends with month 2 * 3 = 6, so the last day
    // is that of June.
    const int quarter = (date.month + 2) / 3;
    return {.quarter = quarter, .last_day = EndOfMonth(Kt2ToDate(date.year, quarter * 3, 1))};
}

std::int32_t NextDPRegNum()
{
    return next_card_number(SYST::last_vat_return);
}

std::int32_t NextLQRegNum()
{
    return next_card_number(SYST::last_settlement);
}

// ---- Declarations: their rules serve records and forms alike

static void fill_declarant(auto& declared, int kind)
{
    using namespace TBDP;
    const auto company = company_record();
    const auto status = fresh_status();
    declared.set(DPti, kind);
    declared.set(DPcf, company[TBUT::UTcf]);
    declared.set(DPpi, company[TBUT::UTpi]);
    // A person declares with surname and name in two fields, a firm with its one name.
    if (company[TBUT::UTPF]) {
        declared.set(DPcg, company[TBUT::UTCG]);
        declared.set(DPnm, company[TBUT::UTNM]);
    } else {
        declared.set(DPrs, company[TBUT::UTDE]);
    }
    declared.set(DPan, status[SYST::vat_year]);
    declared.set(DPv1, get_valuta_di_conto());
    for (const auto& answer : {DPct, DPgr, DPt1, DPt2, DPf2, DPcs, DPev})
        declared.set(answer, false);
    declared.set(DPfi, true);
    // The annual declaration keeps the year from the status; what follows sets a period, which it
    // doesn't have.
    if (kind == declaration::annual)
        return;
    const DayNumber settled = status[SYST::settled_to];
    // The day after the last settled one lies in the next period. Where nothing has been settled
    // yet, today's period is proposed.
    const SettlementPeriod next = fill_period_liqiva(settled ? settled + 1 : today());
    // The year comes from the period and replaces the one set above: after a settlement up to 31
    // December it is already the next year.
    declared.set(DPan, calendar_date(next.last_day).year);
    declared.set(DPme, next.month);
    declared.set(DPtr, next.quarter);
}

static void set_balance(auto& declared, const Dec& balance, const auto& debit, const auto& credit)
{
    // At most one side holds an amount: a balance of -50 gives 0 as debit and 50 as credit. Both
    // are set each time, so that an earlier balance doesn't stay on the other side.
    declared.set(debit, not_negative(balance));
    declared.set(credit, not_negative(-balance));
}

static void upd_iva_del_periodo(auto& declared)
{
    using namespace TBDP;
    set_balance(declared, declared[DP24] - declared[DP25], DP26, DP27);
}

static void upd_iva_dovuta(auto& declared)
{
    using namespace TBDP;
    // DP26 and DP27 count here, so they must have been worked out before. With DP26 at 100, DP28
    // at 20 and DP33 at 30, the rest being 0, DP35 becomes 90 and DP36 becomes 0.
    Dec balance;
    for (const auto& debit : {DP26, DP28, DP30, DP32})
        balance = balance + declared[debit];
    for (const auto& credit : {DP27, DP29, DP31, DP33, DP34})
        balance = balance - declared[credit];
    set_balance(declared, balance, DP35, DP36);
}

static void upd_imp_da_versare(auto& declared)
{
    using namespace TBDP;
    // A credit in DP36 doesn't count, as DP35 is 0 then. From 90 in DP35, 10 in DP37, 5 in DP38
    // and 20 in DP39, both fields get 65; a rest below 0 gives 0.
    const Dec rest = declared[DP35] - declared[DP37] + declared[DP38] - declared[DP39];
    for (const auto& amount : {DP40, DP41})
        declared.set(amount, not_negative(rest));
}

void begin_declaration(RecordRef<TBDP::Stored> declared, int kind)
{
    fill_declarant(declared, kind);
}

void complete_declaration(RecordRef<TBDP::Stored> declared)
{
    // The order matters, since each step reads what the one before has written.
    upd_iva_del_periodo(declared);
    upd_iva_dovuta(declared);
    upd_imp_da_versare(declared);
}

namespace {

class VatDeclaration : public CardLogic {
    static constexpr Code print_button = id("xbut");

    int stored_type() override
    {
        // A record whose DPti is 0 counts as periodic, since types begin at 1.
        return std::max(declaration::periodic, RecordView<TBDP::Stored>(card->bytes())[TBDP::DPti]);
    }

    void new_card(bool copy) override
    {
        set(TBDP::DPNU, NextDPRegNum());
        // The type chosen for the new card says which kind is filled in. A copy keeps the
        // declarant and period of its source.
        if (!copy)
            fill_declarant(*this, type());
    }

    void rules(Rules& r) override
    {
        using namespace TBDP;
        // Ties one calculation to several fields; its answer of 0 never refuses what was typed.
        const auto after = [&](std::initializer_list<FieldId> fields, void (*work_out)(CardLogic&)) {
            for (const FieldId field : fields)
                r.changed(field, [work_out](CardLogic& changed) { return work_out(changed), 0; });
        };
        // DP24 and DP25 stand in all three lists because every later amount depends on them. The
        // calculations are entered in the order in which each feeds the next.
        after({DP24, DP25}, upd_iva_del_periodo);
        if (type() == declaration::annual)
            return;
        after({DP24, DP25, DP28, DP29, DP30, DP31, DP32, DP33, DP34}, upd_iva_dovuta);
        after({DP24, DP25, DP28, DP29, DP30, DP31, DP32, DP33, DP34, DP37, DP38, DP39}, upd_imp_da_versare);
    }

    Heading heading() override { return {"Modello IVA " + std::to_string((*this)[TBDP::DPNU])}; }

    // Printing gets only the declaration's number, so the button waits until the card is stored
    // and has no unsaved changes.
    void idle() override { press(print_button, !arch_scheda_is_new() && holder && !holder->arch_modified()); }

    void command(Code object, int) override
    {
        if (object == print_button)
            (type() == declaration::annual ? print_one_tbdp2 : print_one_tbdp)((*this)[TBDP::DPNU]);
    }
};

// Nobody could settle closed days again, and the year would ask for their VAT once more. With a copy it would
// ask for too little. A later one has begun with what this one left: it goes first.
std::int32_t refusal_to_lose(const RecordView<TBLQ::Stored>& settlement)
{
    const DayNumber last_day = settlement[TBLQ::to];
    // Without a last day it has settled no period, and nothing stands in its way.
    if (last_day == 0)
        return 0;
    bool is_needed = last_day <= fresh_status()[SYST::settled_to];
    for (const auto& other : scan(TBLQ::by_year(settlement[TBLQ::year]))) {
        // Of two settlements with the same last day, the one with the higher number is the copy
        // and can go. If 5 and 7 both end on 31 March, 7 may be deleted, while 5 is still judged
        // by the other tests.
        if (other[TBLQ::to] == last_day && other[TBLQ::number] < settlement[TBLQ::number])
            return 0;
        is_needed |= other[TBLQ::to] > last_day;
    }
    return is_needed ? refusal::vat_settled : 0;
}

// What was printed in its final form stays as it was.
class VatSettlement : public CardLogic {
    void new_card(bool) override { set(TBLQ::number, NextLQRegNum()); }

    Heading heading() override
    {
        return {"Liquidazione IVA " + std::to_string((*this)[TBLQ::number]), text(TBLQ::description)};
    }

    void rules(Rules& r) override
    {
        using namespace TBLQ;
        r.on({IDCT, IUCL, IUCT},
            [](CardLogic& shown) { shown.set(FM01::IRES, shown[IDCT] - shown[IUCL] - shown[IUCT]); });
    }

    void to_form(bool copy) override
    {
        if (copy) {
            clear(TBLQ::LQst);
            clear(TBLQ::printed_on);
        }
        // The reason is set each time a card is shown: 0 frees the fields that a final settlement
        // had locked before.
        arch_lock((*this)[TBLQ::is_final] ? refusal::settlement_final : 0);
    }

    std::int32_t may_delete(std::int32_t settlement) override
    {
        return refusal_to_lose(record_by_id<TBLQ::Stored>(settlement));
    }
    // Its credits and number are needed once the record is gone, so it is kept here until
    // after_delete().
    void before_delete(std::int32_t settlement) override { deleted = record_by_id<TBLQ::Stored>(settlement); }
    void after_delete() override
    {
        // The settlement is already deleted, so a failure can only be told. The totals are removed
        // even if the credits couldn't be taken back.
        ignore(tell_failure(take_back_credits(deleted), "Il credito IVA di prima non è stato ripreso."),
            "it is told");
        ignore(tell_failure(remove_totals_of(deleted[TBLQ::number]), "I suoi riepiloghi IVA sono rimasti."),
            "it is told");
    }

    SettlementFigures deleted;
};

class VatTotals : public CardLogic {
    // The empty table takes the place of CardLogic::rules(), which would demand a key that no
    // other record has.
    void rules(Rules&) override { }
};

// Those of a settlement are part of it.
class RegisterTotals final : public VatTotals {
    static auto settlement_of(const auto& totals)
    {
        return find_record(TBLQ::by_number(totals[TBPI::settlement]));
    }

    void to_form(bool copy) override
    {
        // The link goes before the lock is looked up: a copy belongs to no settlement, and would
        // otherwise begin locked when its source is final.
        if (copy)
            clear(TBPI::settlement);
        arch_lock(settlement_of(*this)[TBLQ::is_final] ? refusal::settlement_final : 0);
    }

    std::int32_t may_delete(std::int32_t totals) override
    {
        // Totals are judged by their settlement: as long as that can't be deleted, neither can
        // they.
        return refusal_to_lose(settlement_of(record_by_id<TBPI::Stored>(totals)));
    }
};

}

std::unique_ptr<CardLogic> new_vat_settlement()
{
    return std::make_unique<VatSettlement>();
}

std::unique_ptr<CardLogic> new_vat_declaration()
{
    return std::make_unique<VatDeclaration>();
}

std::unique_ptr<CardLogic> new_vat_totals()
{
    return std::make_unique<VatTotals>();
}

std::unique_ptr<CardLogic> new_register_totals()
{
    return std::make_unique<RegisterTotals>();
}

}
