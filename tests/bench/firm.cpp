/*
 * Opens a company archive inside the bench's own process, fills one with cards and a year of
 * invoices, and saves single invoices in it. make_firm copies a seed archive, holds an OpenFirm on
 * it, adds the cards and then issues the invoices in batches. Both it and save_and_confirm_invoice
 * get their documents from draft, which derives customer and articles from the invoice's number,
 * so the same size gives the same firm. The articles and customers must exist before a draft asks
 * for them, and save_and_confirm_invoice needs an OpenFirm that its caller keeps alive.
 */
#include "tests/bench/firm.h"

#include "database/engine.h"
#include "database/records.h"
#include "database/transaction.h"
#include "norvo/cards/common_lists.h"
#include "norvo/cards/conversions.h"
#include "norvo/sales/confirmation.h"
#include "norvo/session/company_data.h"
#include "norvo/session/company_records.h"
#include "norvo/session/paths.h"
#include "norvo/session/registry.h"
#include "norvo/shell/areas.h"
#include "norvo/trade/trade_head.h"
#include "norvo/trade/trade_rows.h"
#include "tests/drive/session.h"

#include <filesystem>

namespace bench {

using namespace norvo;

void need(Result answer, const char* what)
{
    if (!answer.ok())
        throw drive::StepFailed {std::string(what) + " answers " + std::to_string(answer.code)};
}

OpenFirm::OpenFirm(const std::string& archive)
{
    // Cleared whole, so that nothing stays from a firm opened earlier in this process.
    zrt_udp = {};
    zrt_udp.company_file = archive;
    need(ZRTServerLoadCompanyEx(archive, 0, 0, 0), "the archive");
    need(ZRTInternalLogin(0), "the log-in");
    need(SROpenResFile(resources, resource_file("norvo.res"), store_flag::read), "the resource file");
    need(LoadProgDict(), "the dictionary");
    forms::install_resources(&resources);
    install_conversions();
    install_areas();
    need(open_registry(), "the registry");
    need(ZRTClientSetCurrentAzienda(1), "the company");
    need(upd_zrt_user_data(YearToOpen::current), "the company's data");
    update_cmmn_lists();
    xx_do_local_set(rules::settings());
}

OpenFirm::~OpenFirm()
{
    // The forms were given the address of the resources, so it is taken back before the rest is
    // closed.
    forms::install_resources(nullptr);
    close_registry();
    ignore(ZRTLogout(), "closing");
    ZRTServerUnloadCompany(0, 0);
}

// Numbers start at 10000: 0 gives "C10000" and 49 gives "C10049". From 90,000 on the five digits
// would start again at 00000.
static std::string numbered(char letter, int n)
{
    return letter + std::to_string(110'000 + n).substr(1);
}

static DayNumber day_of_invoice(int invoice)
{
    // Multiplies before dividing, or the fraction would be lost. Dates rise with the number from 1
    // January to 30 December at the latest, and a firm that leaves invoices out keeps the same
    // dates for the others.
    return static_cast<DayNumber>(Kt2ToDate(2026, 1, 1) + invoice * 364 / invoices_of_large_firm);
}

int month_of_invoice(int invoice)
{
    return calendar_date(day_of_invoice(invoice)).month;
}

static Document draft(int invoice, DayNumber date, const FirmSize& size)
{
    const bool is_rare = invoice % rare == 0;
    Document document = new_document("FT", date);
    DocumentTrade trade(document);
    document.head.set(DBDF::party, is_rare ? rare_customer : numbered('C', invoice * 7919 % size.customers));
    need(take_party(trade), "a customer");
    for (int n = 0; n < 5; ++n) {
        // With 1,000 articles the rows of invoice 1 take 65, 678, 291, 904 and 517. The remainder
        // keeps each code among those add_cards made, and the row below relies on finding the
        // article.
        const std::string code
            = is_rare && n == 0 ? rare_article : numbered('A', (invoice * 5 + n) * 613 % size.articles);
        const TradeRow row = trade.insert_row(trade.row_count());
        scrivo_riga(trade, row, *trade.article(code));
        row.set(&OfRow::quantity, 1 + n);
        scrivo_rigastato(trade, row);
    }
    need(total_document(document), "a total");
    return document;
}

static void add_cards(const FirmSize& size)
{
    Transaction transaction;
    const auto article = find_record(DBMG::by_code("POSA"));
    for (int n = 0; n < size.articles; ++n) {
        Record<DBMG::Stored> copy = article;
        // The copy still carries the number of the card it came from; 0 lets add_card store it as
        // a new one.
        copy.set(any_card::number, 0)
            .set(DBMG::MGCD, numbered('A', n))
            .set(DBMG::description, "Articolo " + numbered('A', n));
        copy.set(DBMG::vat_code, "22").set(DBMG::MGCP, "40.01.001").set(DBMG::kept_in_stock, true);
        need(add_card(copy), "an article");
    }
    const auto customer = find_record(DBCF::by_code(rare_customer));
    for (int n = 0; n < size.customers; ++n) {
        Record<DBCF::Stored> copy = customer;
        copy.set(DBCF::CFCD, numbered('C', n)).set(DBCF::CFDE, "Cliente " + numbered('C', n));
        need(store_record(copy, 0), "a customer");
    }
    need(transaction.commit(), "the cards");
}

void make_firm(const std::string& archive, const FirmSize& size)
{
    constexpr int in_one_commit = 2'000;
    std::filesystem::copy_file(
        resource_file("seeds/counter.SOLV"), archive, std::filesystem::copy_options::overwrite_existing);
    const OpenFirm firm(archive);
    add_cards(size);
    for (int first = 0; first < invoices_of_large_firm; first += in_one_commit) {
        // Declared before the transaction, so it is released only after that has ended.
        TypeLock numbers;
        need(numbers.take("FT"), "the numbers");
        Transaction transaction;
        // Runs a full 2,000 each time, so the number of invoices has to be a multiple of that.
        for (int n = first; n < first + in_one_commit; ++n)
            if (size.has_invoice(n)) {
                Document invoice = draft(n, day_of_invoice(n), size);
                need(issue_document(invoice, numbers), "an invoice");
            }
        need(transaction.commit(), "the invoices");
    }
}

void save_and_confirm_invoice(const FirmSize& size)
{
    static int made = 0;
    // Goes through 1 to rare - 1 and starts over, never a multiple of rare, so the rare customer
    // and article get no invoices here.
    Document invoice = draft(1 + made++ % (rare - 1), company_record()[TBUT::UTFC], size);
    need(add_card(invoice), "a save");
    need(confirm_document(invoice.number(), {{}, [](const Document&) { return true; }}), "a confirmation");
}

}
