/*
 * Lets the user view and correct the status held in the shared zrt_udp.status. StatusWindow fills
 * in the steps that RecordWindow leaves to it: read() refreshes that status and hands it over in
 * place, and write() saves it after a journal entry. What a page shows and unlocks depends on the
 * fields it has, so one class serves pages with different contents.
 */
#include "norvo/upkeep/archive_status.h"

#include "kt4/windows/object_calls.h"
#include "norvo/cards/opening.h"
#include "norvo/session/alerts.h"
#include "norvo/session/company_records.h"
#include "norvo/tables/system_prints.h"
#include "norvo/upkeep/record_window.h"
#include "records/TBDP.h"
#include "records/TBIC.h"
#include "records/TBPI.h"

namespace norvo {

using namespace SYST;

namespace {

class StatusWindow final : public RecordWindow {
    static constexpr Code tables_object = id("xbut");
    enum Table { returns = 1, summaries, takings };

    Result read(std::span<std::byte>& stored) override
    {
        stored = zrt_udp.status;
        return ZRTUpdate_Local_Systatus(stored);
    }

    bool may_save() override { return agreed(MGetString(id("MDSA")), "&Salva"); }

    Result write() override
    {
        // The journal comes first: if its entry fails, that failure is returned and the status
        // stays unwritten.
        const Result noted = ZRTAdd2Journal(id("SYCH"), page, 0, 0, 0, {});
        return noted.ok() ? ZRTWrite_Systatus(zrt_udp.status) : noted;
    }

    void print() override { printstatoarchivi(); }

    void page_shown() override
    {
        show_credit_left();
        const auto bit = [](Table table) { return 1 << (table - 1); };
        // Button n has bit n - 1: returns and summaries give 1 | 2 = 3, takings gives 4. A page
        // with neither field gets 0.
        const int tables = has(vat_year) ? bit(returns) | bit(summaries)
            : has(apportioned_in_year)   ? bit(takings)
                                         : 0;
        WMEnableButtons(record, tables_object, tables);
        WMShowIf(record, tables_object, tables);
    }

    std::int32_t check(Code) override
    {
        show_credit_left();
        return 0;
    }

    void show_credit_left()
    {
        if (!has(PAG3::IRES))
            return;
        // Lire and euro are each subtracted on their own, with no conversion: 1000 less 300 and
        // 200 leaves 500.
        const FormValues& vat = *this;
        set(PAG3::IRES,
            {vat[IDCT].lire - vat[IUCL].lire - vat[IUCT].lire,
                vat[IDCT].euro - vat[IUCL].euro - vat[IUCT].euro});
    }

    void unlock() override
    {
        for (const FieldId field :
            {FieldId(DUPA), FieldId(CAVI), FieldId(LGID), FieldId(SLGD), FieldId(RCGI)})
            if (has(field))
                ignore(FMSetOpt(*form, field, forms::field_flag::not_editable, false), "it is in the form");
    }

    void command(int button) override
    {
        // Any button other than returns and summaries leads to TBIC.
        const Code table = button == returns ? TBDP::code : button == summaries ? TBPI::code : TBIC::code;
        if (const archinfo* opened = getnamedarchinfo(table))
            open_and_stack_arch(*opened);
    }
};

}

void open_archive_status()
{
    RecordWindow::open(
        SYST::code, []() -> std::unique_ptr<RecordWindow> { return std::make_unique<StatusWindow>(); });
}

}
