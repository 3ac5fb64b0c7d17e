// Lists in groups on pages of every height, so that each of their lines is once the first of a page and once
// the last.
#include "norvo/accounting/prints/journal_book.h"
#include "norvo/accounting/prints/journal_listing.h"
#include "norvo/accounting/prints/ledger_cards.h"
#include "norvo/accounting/prints/open_item_prints.h"
#include "norvo/accounting/prints/trial_balance.h"
#include "norvo/orders/jobs/batch_evasion.h"
#include "norvo/orders/jobs/purchase_generation.h"
#include "norvo/orders/prints/future_stock_print.h"
#include "norvo/orders/prints/order_listing.h"
#include "norvo/orders/prints/situations.h"
#include "norvo/sales/commissions/listing.h"
#include "norvo/sales/document_listing.h"
#include "norvo/sales/prices/agreement_prints.h"
#include "norvo/sales/prices/price_prints.h"
#include "norvo/warehouse/prints/movement_list.h"
#include "norvo/warehouse/prints/stock_list.h"
#include "norvo/warehouse/prints/trade_lists.h"
#include "norvo/warehouse/statistics/movement_statistics.h"
#include "tests/firm/all_kinds.h"

namespace norvo {
namespace {

// Fills the inherited firm with enough articles, orders, price lists, agreements and documents for
// each print to run over more than one page, which the test below demands. All of it is done in
// the constructor, so the records are there before the first print; the prints then share this one
// firm.
class GroupPages : public FirmOfAllKinds {
protected:
    GroupPages()
    {
        // Seven rounds. The round's number goes into the article's code, the price list and the
        // agreement, and is also the price, the agreed quantity and the quantity of ZUC, so that
        // the groups differ in their figures as well as in their names.
        for (int i = 2; i <= 8; ++i) {
            add_article("ART" + std::to_string(i));
            give_back_nothing();
            add_list(i);
            add_agreement(i);
            confirmed(draft("FT", 12, hotel, {{"MAC", 1}, {"ZUC", i}}));
        }
        // Comes after the loop, so that the documents just confirmed are there when commissions
        // are generated.
        EXPECT_GE(CommissionGenerationPanel().run({}), 0);
    }

private:
    static void add_article(const std::string& code)
    {
        Record<DBMG::Stored> article;
        article.set(DBMG::MGCD, code).set(DBMG::description, "Articolo").set(DBMG::kind, DBMG::normal);
        // None of the documents made here moves these articles, so nothing in this class covers
        // the minimum stock of 50.
        article.set(DBMG::category, "BAR001").set(DBMG::kept_in_stock, true).set(DBMG::minimum_stock, 50);
        article[DBMG::supplier[0]].set(DBMG::Supplier::party, wholesaler);
        EXPECT_GT(add_card(article), 0);
    }
    // An order that no batch delivers.
    static void give_back_nothing()
    {
        // The lambda sets the head's fields on the order being made. The result is dropped because
        // no later step refers to the order.
        static_cast<void>(confirmed_order<Selling>(hotel, {{"MAC", 1}}, [](auto& made) {
            made.head.set(DBOR::evasion, DBOR::into_document).set(DBOR::evasion_type, "NC");
            made.head.set(DBOR::causal, "RESC").set(DBOR::to_warehouse, "01").set(DBOR::to_deposit, "01");
        }));
    }
    // The list's own card is stored first, then one price for each of three articles, so that each
    // list is a group with three rows.
    static void add_list(int number)
    {
        EXPECT_GT(add_card(Record<DBLI::Stored>().set(DBLI::LINR, number)), 0);
        for (const char* code : {"MAC", "TAZ", "ZUC"}) {
            Record<DBLP::Stored> price;
            // A price refers to its article by record id, so the code has to be looked up first;
            // the rows of an agreement take the code itself.
            price.set(DBLP::price_list, number).set(DBLP::article, find_record(DBMG::by_code(code)).id);
            EXPECT_GT(store_record(price.set(DBLP::price, euro(number)), 0), 0);
        }
    }
    // Head and rows are gathered in one card and stored together. The agreement holds for the
    // whole of March.
    static void add_agreement(int number)
    {
        WholeCard<DBAC::Stored, DBRQ::Stored> agreement;
        agreement.head.set(DBAC::ACCD, "ACC" + std::to_string(number)).set(DBAC::ACda, march(1));
        agreement.head.set(DBAC::ACal, march(31));
        for (const char* code : {"MAC", "TAZ", "ZUC"})
            agreement.rows.emplace_back().set(DBRQ::article, code).set(DBRQ::quantity, number);
        EXPECT_GT(add_card(agreement), 0);
    }
};

// As much of a printed band as fault_in needs to judge where a page was broken.
struct Line {
    bool is_heading;
    bool is_total;
    std::string text;
};
using Lines = std::vector<Line>;  // of a page, without its header and footer

// A destination that draws nothing and notes which bands were put on which page. The pages belong
// to the caller and must outlive this object, which only refers to them.
class ShortPages : public printing::Destination {
public:
    ShortPages(int height, std::vector<Lines>& pages)
        : height(height)
        , pages(pages)
    {
    }
    Result open(PrintSession& session) override
    {
        // The bottom is moved up to leave just the wanted height below the top, so the program's
        // own page breaking is what gets tested.
        session.page.bottom = session.page.top + height;
        return 0;
    }
    Result begin_page(PrintSession&) override
    {
        // A page stays empty here if nothing but its header and footer is printed, and fault_in
        // reports that.
        pages.emplace_back();
        return 0;
    }
    Result band(PrintSession& session, const printing::PlacedBand& band) override
    {
        printing::PageLayout& layout = *session.layout;
        // Without this each page would begin with its header and end with its footer, and the
        // lines next to the break would go unseen.
        if (band.id == layout.header || band.id == layout.footer)
            return 0;
        // The placed band has only an id; its items are looked up in the layout. One with the item
        // "Segu" counts as a heading, whatever its text.
        const auto& items = pm_find_id(layout, band.id)->items;
        Line line {std::ranges::count(items, id("Segu"), &Kt2DataItem::id) > 0,
            (band.flags & printing::module_flag::closes) != 0, code_text(band.id)};
        // The text is the band's code and then its fields, each after a space. The code must stay
        // in front, since the test for FOLO looks at the start.
        for (const printing::BandField& field : band.fields)
            line.text += " " + field.data;
        // FOLO has the totals of an order.
        line.is_total |= line.text.find("Saldo Totale") != line.text.npos || line.text.starts_with("FOLO");
        // Relies on begin_page having been called before the first band.
        pages.back().push_back(line);
        return 0;
    }

private:
    const int height;
    std::vector<Lines>& pages;
};

// Empty when each page begins with the heading that it goes on with or a new one, and a row under it, and
// none ends with a heading.
std::string fault_in(const std::vector<Lines>& pages)
{
    // The last heading seen so far, kept from page to page. While it is empty no group has begun,
    // and rows without a heading are accepted.
    std::string group;
    for (std::size_t i = 0; i < pages.size(); ++i) {
        // Has to come first: the last check calls back(), which an empty page doesn't allow.
        if (pages[i].empty())
            return "an empty page";
        // The first line that isn't a heading, or the end if the page has headings alone.
        const auto first = std::ranges::find(pages[i], false, &Line::is_heading);
        // The first page is let off, as no group can have been cut before it. Headings above the
        // total don't excuse it: a total needs a row of its group on the same page.
        if (i > 0 && first != pages[i].end() && first->is_total)
            return "begins with a total: " + first->text;
        if (!group.empty() && first == pages[i].begin())
            return "begins with a row: " + first->text;
        // Only the heading right above the first row is compared. "TEST MAC (segue)" is cut at 8
        // to "TEST MAC", which fits a group "TEST MAC" and is a fault after "TEST TAZ". The start
        // is enough, because a group over three pages was itself last seen with " (segue)" behind
        // it. A heading without that mark begins a new group and passes.
        if (first != pages[i].begin()) {
            const std::string heading = std::prev(first)->text;
            const auto end = heading.find(" (segue)");
            if (end != heading.npos && !group.starts_with(heading.substr(0, end)))
                return "goes on with " + heading + " after " + group;
        }
        // Only now, since the check above needs the group with which the previous page ended.
        for (const Line& line : pages[i])
            if (line.is_heading)
                group = line.text;
        if (pages[i].back().is_heading)
            return "ends with a heading: " + pages[i].back().text;
    }
    return {};
}

}

// Runs each print at each height into a ShortPages and hands the noted pages to fault_in. A new
// print in groups needs only a line in the table.
TEST_F(GroupPages, say_whose_their_lines_are)
{
    // The result isn't checked here; a panel that prints too little is caught by the count of
    // pages at the end.
    const auto run = [](auto panel, auto wanted) { ignore(panel.run(wanted), "its pages are looked at"); };
    // The lambdas are of different types, some of them with captures, so std::function holds them
    // all. Those with [&] refer to run, which lives as long as the table.
    const std::pair<const char*, std::function<void()>> prints[] = {
        {"trial balance", [] { list_bilver({.unmoved = true}); }},
        {"ledger cards", [] { list_partitari({}); }},
        {"journal listing", [] { list_primanota({}); }},
        {"journal book",
            [&] {
                run(JournalBookPanel(), GIOR::Options {.period = {march(1), march(31)}});
            }},
        {"schedule", [] { list_paperte({.print = LIPA::Print::customers}); }},
        {"statements", [] { list_paperte({.print = LIPA::Print::customer_statements, .own_pages = false}); }},
        {"statements with ageing",
            [] {
                list_paperte({.print = LIPA::Print::customer_statements, .own_pages = false, .ageing = true});
            }},
        {"orders", [&] { run(CustomerOrderListPanel(), LIOR::Options()); }},
        {"ordered by rows", [] { list_cli_sitord({.kind = SIOR::Kind::rows, .rows = SIOR::Rows::all}); }},
        {"ordered by destinations",
            [] { list_cli_sitord({.kind = SIOR::Kind::destinations, .rows = SIOR::Rows::all}); }},
        {"ordered articles", [] { list_cli_sitart({.kind = SIAO::Kind::rows, .rows = SIAO::Rows::all}); }},
        {"evasion", [&] { run(BatchEvasionPanel(), EVAS::Options()); }},
        {"purchases", [&] { run(PurchaseGenerationPanel(), GENA::Options {.prints_all = true}); }},
        {"future stock", [] { giacenza_futura({.joins_days = false}); }},
        {"commissions", [&] { run(CommissionListPanel(), LIPR::Options {.percentages = true}); }},
        {"documents", [&] { run(DocumentListingPanel(), LIDF::Options {.kind = LIDF::Kind::all}); }},
        {"documents with transport",
            [&] {
                run(DocumentListingPanel(),
                    LIDF::Options {.kind = LIDF::Kind::all, .detail = LIDF::Detail::transport});
            }},
        {"agreements", [&] { run(AgreementsPanel(), LIAC::Options {.with_rows = true}); }},
        {"agreed articles", [&] { run(AgreementsPanel(), LIAC::Options {.kind = LIAC::Kind::articles}); }},
        {"prices", [&] { run(PriceListPanel(), LILI::Options {.order = LILI::Order::category}); }},
        {"movements", [&] { run(MovementListPanel(), LIMV::Options()); }},
        {"stock layers",
            [&] {
                run(StockListPanel(), LIMG::Options {.method = LIMG::Method::layers, .with_layers = true});
            }},
        {"price lists",
            [&] { run(TradeListsPanel(), ARMG::Options {.archive = ARMG::Archive::price_lists}); }},
        {"statistic", [&] { run(MovementStatisticsPanel(), STMG::Options {.first = 1, .second = 2}); }},
        {"statistic with rows",
            [&] {
                run(MovementStatisticsPanel(), STMG::Options {.first = 1, .second = 2, .details = true});
            }},
    };
    constexpr int least = 190;
    constexpr int most = 400;
    for (const auto& [name, print] : prints) {
        // The largest number of pages at any height, so a print may fit on one page when the pages
        // are tall.
        std::size_t most_pages = 0;
        // From 190 to 400 in steps of 5 makes 43 heights, so the break moves slowly through the
        // groups.
        for (int height = least; height <= most; height += 5) {
            // Declared before the redirection and so destroyed after it, because the destination
            // writes into these pages.
            std::vector<Lines> pages;
            const PrintRedirection redirection([&] { return std::make_unique<ShortPages>(height, pages); });
            print();
            most_pages = std::max(most_pages, pages.size());
            // Doesn't stop the test, so one run names every print and height at fault.
            if (const std::string fault = fault_in(pages); !fault.empty())
                ADD_FAILURE() << name << " at " << height << " points " << fault;
        }
        // A print that never breaks a page would pass all the checks without showing anything.
        EXPECT_GT(most_pages, 1u) << name;
    }
}

}
