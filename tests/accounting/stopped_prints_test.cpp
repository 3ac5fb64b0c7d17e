// A print that is stopped, or finds an empty company, leaves nothing open and stores nothing.
#include "norvo/accounting/assets/asset_prints.h"
#include "norvo/accounting/centres/listings.h"
#include "norvo/accounting/centres/results.h"
#include "norvo/accounting/fees/fee_prints.h"
#include "norvo/accounting/prints/journal_book.h"
#include "norvo/accounting/prints/journal_listing.h"
#include "norvo/accounting/prints/ledger_cards.h"
#include "norvo/accounting/prints/master_lists.h"
#include "norvo/accounting/prints/open_item_check.h"
#include "norvo/accounting/prints/open_item_prints.h"
#include "norvo/accounting/prints/statutory.h"
#include "norvo/accounting/prints/trial_balance.h"
#include "norvo/accounting/prints/vat_data.h"
#include "norvo/accounting/prints/vat_list_update.h"
#include "norvo/accounting/prints/vat_lists.h"
#include "norvo/accounting/prints/vat_register.h"
#include "norvo/accounting/prints/vat_settlement.h"
#include "norvo/accounting/prints/vat_settlement_runs.h"
#include "norvo/accounting/vat_cards/deferred_vat.h"
#include "norvo/exchange/balance_sheet_filing.h"
#include "norvo/session/company_records.h"
#include "tests/accounting/month_fixture.h"

namespace norvo {
namespace {

// Asks for the stop as soon as a first band is placed, yet returns 0, so the print has to notice
// the stop itself and not an error from its destination. Reaching finish is the failure.
struct Impatient : printing::Destination {
    Result band(printing::PrintSession&, const printing::PlacedBand&) override
    {
        stop_print();
        return 0;
    }
    Result finish(printing::PrintSession&) override
    {
        ADD_FAILURE() << "a stopped print went out";
        return 0;
    }
};

std::vector<std::function<void()>> all_prints()
{
    const Period march {Kt2ToDate(2026, 3, 1), Kt2ToDate(2026, 3, 31)};
    const auto whatever = [](Result result) { ignore(result, "what is stored is looked at"); };
    // The lambdas run after this function has returned, so those that need the period or the
    // helper capture them by value. The helper wraps the prints that return a Result, as a stopped
    // one may well report something other than success.
    std::vector<std::function<void()>> prints {[] { list_skede_cont({}); }, [] { list_partitari({}); },
        [] { list_bilver({}); }, [] { list_primanota({}); }, check_primanota_paperte,
        [] { list_dati_iva({}); }, [] { list_alle({.work = ALLE::Work::customers}); },
        [] { list_elenco_iva_cf({.work = ALLE::Work::customers}); }, [] { list_cespiti({}); },
        [=] { whatever(list_beamm({})); }, [] { list_compaterzi({}); }, [] { list_certific({}); },
        [] { list_quadri({.year = 2026}); }, [] { list_prri_cr({}); }, [] { list_movcentridicosto({}); },
        [=] { whatever(CentreBalancePanel().run({})); }, [] { list_part_cr({}); },
        [] { list_situazione_iva_diff({}); }, [] { list_riep_anno_iva_diff({.year = 2026}); },
        [=] { whatever(list_bilcee({.result = "85.05"})); },
        [=] { whatever(list_giorcont({.period = march})); },
        [=] { whatever(list_regiva({.place = 1, .period = march, .definitive = true})); },
        [=] { whatever(list_stampa_liqiva({.settlement = 1, .definitive = true})); },
        [=] { whatever(list_liqiva({.to = march.to, .definitive = true})); },
        [=] { whatever(list_calc_liqiva({.to = march.to, .activity = 1, .definitive = true})); },
        [=] { whatever(list_stampa_liqiva_annuale({.definitive = true})); }};
    // Runs through every value from archive to invoices, both included, and each lambda keeps its
    // own number.
    for (int print = int(LIPA::Print::archive); print <= int(LIPA::Print::invoices); ++print)
        prints.emplace_back([=] { list_paperte({.print = LIPA::Print(print)}); });
    return prints;
}

// Pages can only come out if the print before has released what it held, so this follows each one.
void expect_the_next_print_to_work()
{
    Printed next;
    list_skede_cont({});
    EXPECT_FALSE(next.pages.empty());
}

using StoppedPrints = MarchBooks;

TEST_F(StoppedPrints, store_nothing_and_free_the_way_for_the_next)
{
    const Unattended desk;
    ASSERT_TRUE(aggiorna_dati_elenco_cf(2026, {on(1), on(31)}).ok());
    {
        // February is settled before the first snapshot and so belongs to the state that must not
        // change. The braces end this destination before the stopping one is put in place.
        Printed paper(destination::printer);
        ASSERT_TRUE(list_calc_liqiva({.to = on(28, 2), .activity = 1, .definitive = true}).ok());
    }
    // Refreshes the company before each snapshot. Company status, VAT registers and the
    // settlements of 2026 are compared; a print that stored something elsewhere would not be
    // noticed here.
    const auto state = [] {
        EXPECT_TRUE(refresh_company().ok());
        return std::tuple(
            Record<SYST::Stored>(company_status().bytes()), vat_registers(), settlements_of(2026));
    };
    const auto before = state();
    int place = 0;
    for (const auto& print : all_prints()) {
        // The prints carry no names, so a failure is found by its place in the list, counted from
        // 1.
        SCOPED_TRACE(++place);
        {
            // Lives only as long as the stopped print, so that the check that follows gets its
            // pages through an ordinary destination.
            PrintRedirection stopping([] { return std::make_unique<Impatient>(); });
            stopping.counts_as = destination::printer;
            print();
        }
        EXPECT_TRUE(state() == before);
        expect_the_next_print_to_work();
    }
    Printed paper(destination::printer);
    // The same definitive settlement was among the stopped prints. It must still go through, which
    // a lock or a mark left by the stop would prevent.
    EXPECT_TRUE(list_stampa_liqiva({.settlement = 1, .definitive = true}).ok()) << "it is still locked";
}

class EmptyCompanyPrints : public Cards {
protected:
    EmptyCompanyPrints()
        : Cards("preset")
    {
    }
};

TEST_F(EmptyCompanyPrints, free_the_way_for_the_next)
{
    // Nothing is stopped here and the results are not looked at; what counts is that each print,
    // finding no data, still lets the next one run.
    for (const auto& print : all_prints()) {
        {
            Printed printed;
            print();
        }
        expect_the_next_print_to_work();
    }
}

}
}
