/*
 * Checks two EDI files made from a customer's price list, one with prices for invoicing and one
 * describing the products. The fixture stores a list of two articles and a kit that gives one of
 * them a levy; written exports the list and splits the file into records by their three-letter
 * tags. The tests compare single fields, then change cards, settings or the list itself to see
 * which values are cut, which orders of magnitude are refused and that a refused export leaves no
 * file and no used number.
 */
#include "common/errors.h"
#include "common/partners.h"
#include "kt4/base/text.h"
#include "norvo/partners/edi/class_files.h"
#include "norvo/session/paths.h"
#include "records/DBCS.h"
#include "records/DBMX.h"
#include "records/DBRL.h"
#include "tests/exchange/full_disk.h"
#include "tests/partners/edi_fixture.h"

namespace norvo {
namespace {

// Each entry has the tag, the length of the record and its fields as name, start and length.
// Fields begin at 3, behind the tag. The lengths leave out the line ending: in LIN the currency
// ends at 224 + 3 = 227.
const std::vector<EdiLayout> invrpf {
    {"BGM", 171, {{"recipient", 56, 35}, {"message", 109, 6}, {"number", 115, 35}}},
    {"NAS", 564, {{"vat", 219, 14}}},
    {"NAB", 305, {{"code", 3, 17}}},
    {"NAD", 305, {{"code", 3, 16}, {"kind", 20, 2}}},
    {"DTM", 27, {{"date", 15, 8}}},
    {"LIN", 227,
        {{"line", 3, 6}, {"barcode", 9, 16}, {"count", 152, 15}, {"price", 209, 15}, {"currency", 224, 3}}},
    {"CNT", 18, {{"rows", 3, 15}}},
};
// The same tags are laid out differently here, with NAS 219 long instead of 564, so a file must be
// read with its own list.
const std::vector<EdiLayout> anprod {
    {"BGM", 174, {{"recipient", 56, 35}, {"message", 109, 6}, {"number", 115, 35}}},
    {"NAS", 219, {{"code", 3, 17}}},
    {"LIA", 630,
        {{"barcode", 3, 16}, {"our code", 76, 16}, {"text", 201, 35}, {"price", 304, 15}, {"vat", 440, 7},
            {"width", 450, 15}, {"weight", 543, 8}, {"has levy", 622, 1}, {"levy", 623, 7}}},
};

class EdiClasses : public EdiPartners {
protected:
    EdiClasses()
    {
        agree(std::string(agreed_values)
            + "edi.clienti_online = C00001\nedi.online = 8055555000011\n"
              "edi.compratore_online = 8055555000028\n");
        change(DBMG::by_code("MAC"),
            [](auto& card) { card.set(DBMG::width, "12,5"_d).set(DBMG::weight, "1,25"_d); });
        // The price of ZUC inside this kit, 1,5, is what the files show as the levy on TAZ. MAC is
        // in no kit made here and has none.
        WholeCard<DBMG::Stored, DBMX::Stored> kit;
        kit.head.set(DBMG::MGCD, "TAZK").set(DBMG::kind, DBMG::kit);
        kit.rows.emplace_back().set(DBMX::article, "TAZ").set(DBMX::quantity, 1);
        kit.rows.emplace_back()
            .set(DBMX::article, "ZUC")
            .set(DBMX::quantity, 1)
            .set(DBMX::price, euro("1,5"_d));
        EXPECT_GT(put_card(kit), 0);
        // The order of the rows matters: TAZ comes first and MAC second, and tests pick MAC by
        // index 1.
        prices.head.set(DBCS::CScf, bar).set(DBCS::kind, DBCS::of_partner);
        for (const auto& [article, price] : {std::pair("TAZ", "21"_d), std::pair("MAC", "100"_d)})
            prices.rows.emplace_back().set(DBRL::RLar, article).set(DBRL::RLpz, euro(price));
        EXPECT_GT(put_card(prices), 0);
    }

    // The list is looked up by its number at each call, so a test that alters prices must store
    // the card again before it exports.
    std::vector<EdiRecord> written(
        Result (*write)(std::int32_t, SentFile&), const std::vector<EdiLayout>& layouts)
    {
        sent = {};
        EXPECT_EQ(write(prices.number(), sent), 0);
        return read_edi(layouts, contents_of(sent.path));
    }

    WholeCard<DBCS::Stored, DBRL::Stored> prices;
};

TEST_F(EdiClasses, report_their_prices_with_the_levy)
{
    const auto records = written(export_classe_di_sconto, invrpf);
    EXPECT_EQ(sent.said, "Generato il file INVRPF0000001.txt");
    EXPECT_EQ(all(records, "BGM", "recipient"), Texts {"8055555000011"});
    EXPECT_EQ(all(records, "BGM", "number"), Texts {std::string(34, '0') + "1"});
    EXPECT_EQ(all(records, "NAB", "code"), Texts {"8055555000028"});
    // Figures have three decimals and no comma: a count of 1 is 1000, and the two lines in CNT are
    // 2000.
    EXPECT_EQ(all(records, "LIN", "count"), (Texts {"000000000001000", "000000000001000"}));
    // The levy is included in this price, 21 + 1,5 = 22,5. The product file below keeps the two
    // apart, as 21000 and 0001500.
    EXPECT_EQ(all(records, "LIN", "price"), (Texts {"000000000022500", "000000000100000"}));
    EXPECT_EQ(all(records, "CNT", "rows"), Texts {"000000000002000"});
}

TEST_F(EdiClasses, take_any_text)
{
    change(DBCF::by_code(bar), [](auto& card) { card.set(DBCF::CFDE, wild).set(DBCF::CFin, wild); });
    change(DBMG::by_code("MAC"), [](auto& card) { card.set(DBMG::description, wild); });
    // Five records precede the two lines and CNT closes the file, which makes 8. The product file
    // has two and then one for each article.
    EXPECT_EQ(written(export_classe_di_sconto, invrpf).size(), 8u);
    const auto products = written(export_anaprod, anprod);
    EXPECT_EQ(products.size(), 4u);
    EXPECT_EQ(to_utf8(all(products, "LIA", "text").back()), "L'\"Età\"; 5 €  DET fine");
}

TEST_F(EdiClasses, tell_the_customer_what_there_is)
{
    auto records = written(export_anaprod, anprod);
    EXPECT_EQ(all(records, "BGM", "recipient"), Texts {"8098765000013"});
    EXPECT_EQ(all(records, "LIA", "price"), (Texts {"000000000021000", "000000000100000"}));
    EXPECT_EQ(all(records, "LIA", "levy"), (Texts {"0001500", "0000000"}));
    EXPECT_EQ(all(records, "LIA", "has levy"), (Texts {"Y", "N"}));
    EXPECT_EQ(all(records, "LIA", "vat"), (Texts {"0220000", "0220000"}));
    EXPECT_EQ(all(records, "LIA", "width")[1], "000000000012500");
    EXPECT_EQ(all(records, "LIA", "weight")[1], "00001250");

    // The line finds customer C00001 although its code is in small letters here, and sets the
    // prices to zero.
    std::ofstream(program_folder() + "/ANPROD-CONFIG.TXT") << "c00001\ts\tN\n";
    records = written(export_anaprod, anprod);
    // The file lies in the program's folder and not in the scratch folder, so it is removed at
    // once, before it can affect other tests.
    std::filesystem::remove(program_folder() + "/ANPROD-CONFIG.TXT");
    EXPECT_EQ(all(records, "LIA", "price"), (Texts {"000000000000000", "000000000000000"}));
    // The second export for the same customer takes the next number, which is counted on the
    // customer's card.
    EXPECT_EQ(all(records, "BGM", "number"), Texts {std::string(34, '0') + "2"});
}

TEST_F(EdiClasses, leave_for_nobody_without_an_address)
{
    // Both missing settings are named in one answer. The product file depends on the customer's
    // own code instead, and its refusal names the customer.
    agree(std::string(agreed_values) + "edi.clienti_online = C00001\n");
    EXPECT_EQ(export_classe_di_sconto(prices.number(), sent), refusal::firm_setting_missing);
    EXPECT_EQ(sent.at, "edi.online, edi.compratore_online");
    agree(std::string(agreed_values));
    change(DBCF::by_code(bar), [](auto& card) { card.set(DBCF::CFRI, ""); });
    EXPECT_EQ(export_anaprod(prices.number(), sent), refusal::edi_code_missing);
    EXPECT_EQ(sent.at, "Bar Aurora");
}

TEST_F(EdiClasses, cut_decimals_without_room_and_may_be_empty)
{
    // The list may now hold four decimals, but the files have room for three. 1,2349 becomes 1234;
    // rounding would make it 1235.
    change_settings([](auto status) { status.set(SYST::euro_price_decimals, 4); });
    prices.rows[1].set(DBRL::RLpz, euro("1,2349"_d));
    ASSERT_GT(put_card(prices), 0);
    EXPECT_EQ(all(written(export_classe_di_sconto, invrpf), "LIN", "price")[1], "000000000001234");
    EXPECT_EQ(all(written(export_anaprod, anprod), "LIA", "price")[1], "000000000001234");
    prices.rows.clear();
    ASSERT_GT(put_card(prices), 0);
    // An empty list is not refused: the frame of the file is written with a count of zero.
    EXPECT_EQ(all(written(export_classe_di_sconto, invrpf), "CNT", "rows"), Texts {"000000000000000"});
    EXPECT_EQ(tags(written(export_anaprod, anprod)), (Texts {"BGM", "NAS"}));
}

// Neither a number nor the customer's count is used up.
TEST_F(EdiClasses, leave_nothing_when_a_figure_has_no_room)
{
    // The weight has 8 digits, three of them decimals, so 99999,999 is the most it can hold.
    change(DBMG::by_code("MAC"), [](auto& card) { card.set(DBMG::weight, 100'000); });
    EXPECT_EQ(export_anaprod(prices.number(), sent), refusal::figure_too_long);
    EXPECT_EQ(sent.at, "Riga 2, articolo MAC");
    EXPECT_FALSE(std::filesystem::exists(scratch / "Prova_Out/ANPROD0000001.txt"));
    EXPECT_EQ(find_record(DBCF::by_code(bar))[DBCF::product_masters], 0);
}

TEST_F(EdiClasses, leave_nothing_when_an_article_is_missing)
{
    // The two rows before this one are valid, so the export must not leave a file that holds just
    // those.
    prices.rows.emplace_back().set(DBRL::RLar, "XYZ").set(DBRL::RLpz, euro(1));
    ASSERT_GT(put_card(prices), 0);
    EXPECT_EQ(export_anaprod(prices.number(), sent), refusal::not_in_archive);
    EXPECT_EQ(sent.at, "Riga 3, articolo XYZ");
    EXPECT_FALSE(std::filesystem::exists(scratch / "Prova_Out/ANPROD0000001.txt"));
    EXPECT_EQ(find_record(DBCF::by_code(bar))[DBCF::product_masters], 0);
}

}
}
