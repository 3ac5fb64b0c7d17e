// One firm counts pieces, others the same goods in boxes of twelve, always or now and then: all their books
// are the same.
#include "clerk.h"

#include "kt4/platform/desktop.h"
#include "norvo/orders/order_verification.h"
#include "norvo/prints/job.h"
#include "norvo/sales/statistics/sales_statistics.h"
#include "norvo/session/company_data.h"
#include "norvo/warehouse/stock_verification.h"
#include "records/DBEF.h"
#include "records/DBPA.h"
#include "records/DBPN.h"
#include "records/DBRN.h"
#include "records/DBSK.h"
#include "records/TBRV.h"
#include "tests/norvo/card_fixture.h"
#include "tests/prints/printed.h"

namespace norvo {
namespace {

// Skipped by add() in front of each record, save for the rows of entries, which are compared from
// their first byte.
constexpr std::size_t own_data = 26;  // before it lies what the database notes of each card
using Books = std::map<std::string, std::vector<std::byte>>;

// A firm made anew for each way of packing, so that each run starts from the same records. after()
// lets a clerk work in it and then copies its tables, byte for byte, into Books that can be
// compared once the firm is gone.
class FirmWithBoxes final : public Cards {
public:
    FirmWithBoxes()
        : Cards("counter")
    {
        // Fixed before the year is opened, so that the result doesn't depend on the day of the
        // run.
        platform::set_today(std::chrono::year(2026) / 3 / 31);
        EXPECT_GE(upd_zrt_user_data(YearToOpen::current), 0);
        company_status().set(SYST::lots_on_loads).set(SYST::lots_on_unloads).set(SYST::works_out_weight);
        company_status().set(SYST::LGID, Clerk(0).today).set(SYST::SLGD, Clerk(0).today);
        // Writes the settings made just above, which until here are only in memory.
        EXPECT_GE(ZRTWrite_Systatus(zrt_udp.status), 0);
        // Every firm gets the box of twelve on its articles, even the one that counts pieces: the
        // article cards are compared too and mustn't differ by their setup.
        for (const char* code : {"MAC", "TAZ", "ZUC"}) {
            auto article = find_record(DBMG::by_code(code));
            article.set(DBMG::second_unit, Clerk::box).set(DBMG::conversion, Clerk::dozen);
            article.set(DBMG::weight, rules::Dec(15, 1)).set(DBMG::parcels, 1);
            EXPECT_GE(store_record(article), 0);
        }
    }
    ~FirmWithBoxes() override { xx_do_local_set({}); }

    Books after(int steps, Clerk::Packing packing)
    {
        const Unattended desk;
        // The first argument is the same for each packing, so that the packing is all that differs
        // between the runs.
        Clerk clerk(21, packing);
        for (int step = 1; step <= steps; ++step) {
            // Adds one day at steps 30, 60 and so on, before that step's work; 400 steps bring 13
            // further days.
            clerk.today += step % 30 == 0;
            ignore(clerk.do_anything(), "a refusal is the same for both");
        }
        // Both verifications must return 0 before the books are read, so equal books can't merely
        // be equally wrong in what these look at.
        EXPECT_EQ(verifica_giacenze({}), 0);
        EXPECT_EQ(verifica_ordini({}), 0);
        Books books;
        add(books, "article", DBMG::by_code());
        add(books, "lot", DBLO::by_article());
        add(books, "party", DBCF::by_code());
        add(books, "document", DBDF::by_internal_number());
        add(books, "order", DBOR::by_internal_number());
        add(books, "purchase", DBAQ::by_internal_number());
        add(books, "entry", DBPN::by_number());
        add(books, "row of an entry", DBRN::by_entry(), 0);
        add(books, "account", DBSK::by_code());
        add(books, "VAT register", TBRV::by_code());
        add(books, "open item", DBPA::by_number());
        add(books, "bill", DBEF::by_number());
        add_sales_by_article(books);
        return books;
    }

private:
    template <class Of>
    static void add(
        Books& books, const std::string& name, const KeyValue<Of>& key, std::size_t begin = own_data)
    {
        // The record's id is part of the name, so the firms must also have stored their records
        // under the same ids.
        for (const auto& record : scan(key)) {
            const auto bytes = record.bytes().subspan(begin);
            books[name + " " + std::to_string(record.id)].assign(bytes.begin(), bytes.end());
        }
    }
    static void add_sales_by_article(Books& books)
    {
        // Has to exist before the panel runs, to catch what it prints.
        const Printed printed;
        EXPECT_EQ(SalesStatisticsPanel().run({.first = 2}), 0);
        // Two statistics without any sales would be equal as well.
        EXPECT_TRUE(printed.has_line({"TAZ"}));
        const std::string text = printed.text();
        const auto bytes = std::as_bytes(std::span(text));
        books["statistics"].assign(bytes.begin(), bytes.end());
    }
    // Google Test leaves this pure virtual; the empty body lets the test below make firms as plain
    // objects. SetUp isn't called for those, so the setup is in the constructor.
    void TestBody() override { }
};

}

TEST(InBoxes, a_month_leaves_the_same_books_as_in_pieces)
{
    constexpr int steps = 400;
    // The firm is a temporary and is gone at the end of this statement, before the next one is
    // made.
    const Books in_pieces = FirmWithBoxes().after(steps, Clerk::Packing::dozens);
    // Guards against a clerk who gets hardly anything done, whose books would agree too easily.
    EXPECT_GT(in_pieces.size(), 200u);
    for (const Clerk::Packing packing : {Clerk::Packing::boxes, Clerk::Packing::either}) {
        const Books others = FirmWithBoxes().after(steps, packing);
        // With equal sizes and each name found below, the other books can't have a record more.
        EXPECT_EQ(in_pieces.size(), others.size());
        for (const auto& [name, record] : in_pieces) {
            const auto other = others.find(name);
            // Must stop the test, as the next line uses what was found.
            ASSERT_NE(other, others.end()) << name;
            // The place of the first different byte, or the full size if there is none. For a
            // card, 10 means byte 36 of the record, after the 26 skipped.
            const auto differs = std::ranges::mismatch(record, other->second).in1 - record.begin();
            EXPECT_EQ(differs, std::ssize(record))
                << name << " differs " << differs << " bytes into its own data";
        }
    }
}

}
