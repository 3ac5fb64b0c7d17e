/*
 * Makes articles and movements, prints their labels and compares what comes out. fixed_label and
 * label_from_template return printer commands as a string, labels_on_printer sends them down a
 * cable, and labels_on_sheets draws pages that land in `printed`. The tests of pages put a fresh
 * Printed in place before they print, so that they read that job alone. The last fixture turns a
 * page into a picture and has its bar codes read.
 */
#include "kt4/platform/page.h"
#include "norvo/session/configuration.h"
#include "norvo/session/program_options.h"
#include "norvo/warehouse/labels/article_labels.h"
#include "norvo/warehouse/labels/label_output.h"
#include "norvo/warehouse/labels/shop_window_labels.h"
#include "tests/devices/outside.h"
#include "tests/norvo/desk_fixture.h"
#include "tests/warehouse/print_fixture.h"

#include <fstream>

namespace norvo {

using enum LabelLanguage;

class Labels : public WarehousePrints {
protected:
    // The record isn't stored: a test passes it on as it is, or through add() where the printing
    // has to find it. Dec(2745, 2) is 27.45.
    static Record<DBMG::Stored> cups(std::string_view description = "Tazzine da caffe in porcellana")
    {
        return new_article("TAZ")
            .set(DBMG::description, description)
            .set(DBMG::barcode, "8001234567897")
            .set(DBMG::price_with_vat, euro(Dec(2745, 2)));
    }
    void print_sheets(const ETIC::Options& wanted)
    {
        printed.emplace();
        SLstampa_etichette(wanted, *labels_on_sheets(1));
    }
};

TEST_F(Labels, fixed_layouts_have_their_bytes_and_no_text_adds_a_command)
{
    const auto article = cups();
    const auto text = [](const Record<DBMG::Stored>& of, LabelLanguage language, LabelFormat format,
                          bool code39, int copies) {
        return fixed_label(language, {format, code39, LabelCode::barcode}, {of, copies});
    };
    // The description of 30 characters fills two fields of 20, the second made up with spaces, and
    // ^C3 asks for the three copies.
    EXPECT_EQ(text(article, ezpl, LabelFormat::medium, true, 3),
        "^Q25,2\r^W50\r^H10\r^S2\r^P1\r^C3\r^O0\r^L\rBA,5,5,2,5,60,0,1,8001234567897   \r"
        "AB,15,95,1,1,1,0,Tazzine da caffe in \rAB,15,120,1,1,1,0,porcellana          \r"
        "AC,15,150,1,1,1,0,27,45          \rE\r");
    EXPECT_EQ(text(article, ezpl, LabelFormat::none, true, 3).size(), 38);
    EXPECT_EQ(text(article, epl2, LabelFormat::small, false, 2),
        "N\rB250,50,0,E30,3,3,80,B,\"8001234567897\"\rP2\r");
    // Eight digits get 3 where thirteen got E30; the empty bar code of the next case drops the
    // whole B line.
    EXPECT_EQ(text(cups().set(DBMG::barcode, "40123455"), epl2, LabelFormat::small, false, 2),
        "N\rB250,50,0,3,3,3,80,B,\"40123455\"\rP2\r");
    EXPECT_EQ(text(cups().set(DBMG::barcode, ""), epl2, LabelFormat::small, false, 2), "N\rP2\r");
    EXPECT_EQ(text(article, epl2, LabelFormat::large, false, 2).size(), 190);

    const auto hostile = cups("3\" \\\rP999");
    EXPECT_NE(
        text(hostile, epl2, LabelFormat::medium, false, 1).find("N,\"3\\\" \\\\ P999 "), std::string::npos);
    EXPECT_NE(text(hostile, ezpl, LabelFormat::medium, false, 1).find(",3\" \\ P999 "), std::string::npos);
}

TEST_F(Labels, templates_take_fields_of_the_job)
{
    const auto article = cups("ABCDEF");
    Record<DBMV::Stored> movement;
    movement.set(DBMV::note_number, "77");
    const LabelJob job {.article = article, .movement = movement, .quantity = Dec(25, 1)};
    // In ezpl /004 cuts ABCDEF to ABCD and %003 starts at the third character, giving CDEF; epl2
    // fills the field up to the 8 of /008 and starts at A all the same. A field with an unknown
    // name, no value or no closing > gives nothing, !! gives one !, and a ; drops everything
    // through the next \r. The last case is too long and gives no text instead of a cut one.
    const struct {
        LabelLanguage language;
        std::string source;
        std::optional<std::string> text;
    } cases[] = {
        {ezpl, "A,!/004<MGDE>\r", "A,ABCD\r"},
        {ezpl, "!%003<MGDE>|!<MGCD[1]>|!<MGCD[2]>", "CDEF|TAZ|"},
        {ezpl, "!<MVNB> !<_CON> !<ORNP>!<XXXX>!<MGDESCRIPTION>!!", "77 2,5 !"},
        {ezpl, "!x<MGDE>;note\nmore\rend!<MGDE", "<MGDE>end"},
        {epl2, "\"!/008%003<MGDE>\"!<_CON>", "\"ABCDEF  \""},
        {ezpl, std::string(510, 'x') + "!<MGDE>", std::nullopt},
    };
    for (const auto& c : cases)
        EXPECT_EQ(label_from_template(c.language, c.source, job), c.text) << c.source;
}

TEST_F(Labels, streams_arrive_at_the_other_end_of_the_cable)
{
    add(cups());
    const Cable cable;
    SEExtPort far;
    ASSERT_GE(SENamedConfigure(far, false, cable.far, 9600, 8, 'N', 1), 0);
    ASSERT_GE(SEOpen(far), 0);
    ETIC::Options wanted;
    wanted.copies = 3;
    // The output lives only inside the if, so whatever it still sends when it is destroyed is on
    // its way before the reading starts. The loop ends with the first byte that doesn't come in
    // time.
    const auto arrives = [&](LabelLanguage language) {
        const Unattended desk;
        if (const auto output = labels_on_printer({language, cable.near, scratch / ""}, 1))
            SLstampa_etichette(wanted, *output);
        std::string all;
        for (Result byte = SEGetcTimed(far, 20); byte.ok(); byte = SEGetcTimed(far, 3))
            all += static_cast<char>(byte.code);
        return all;
    };
    EXPECT_EQ(arrives(ezpl), fixed_label(ezpl, label_settings(), {article("TAZ"), 3}));
    // The stream is a temporary and closes at the end of this statement, so the template is
    // complete when the print reads it. Its text asks for no copies, hence it is sent once for
    // each of the three.
    std::ofstream(scratch / "compact200") << "!/003<MGCD>\r";
    EXPECT_EQ(arrives(epl2), "TAZ\rTAZ\rTAZ\r");

    const Unattended desk;
    EXPECT_FALSE(labels_on_printer({ezpl, scratch / "nothing", ""}, 1));
    EXPECT_EQ(desk.said.size(), 1);
}

TEST_F(Labels, have_the_next_price_once_it_has_come)
{
    // The next price is without VAT: 25 plus 22 % is 30.50, and it counts from today on.
    add(cups().set(DBMG::vat_code, "22").set(DBMG::next_price, euro(25)).set(DBMG::next_price_from, today()));
    ETIC::Options wanted;
    wanted.copies = 1;
    print_sheets(wanted);
    EXPECT_NE(printed->text().find("30,50"), std::string::npos) << printed->text();
}

TEST_F(Labels, of_an_associated_article_have_the_price_of_its_master)
{
    add(cups());
    add(new_article("TZ2").set(DBMG::kind, DBMG::associated).set(DBMG::leader, "TAZ"));
    ETIC::Options wanted;
    wanted.copies = 1;
    print_sheets(wanted);
    const std::string text = printed->text();
    // The first and the last find differ only if the price stands there at least twice, once for
    // TAZ and once for TZ2, which is given none here.
    EXPECT_LT(text.find("27,45"), text.rfind("27,45")) << text;
}

TEST_F(Labels, copies_go_by_the_stock_or_by_the_rows_of_a_movement)
{
    add(cups().set(DBMG::has_labels, true));
    add(new_article("MAC").set(DBMG::description, "Macinino"));
    add(new_article("BAR").set(DBMG::description, "Corredo").set(DBMG::kind, DBMG::kit));
    add(new_article("OLD").set(DBMG::kind, DBMG::kit).set(any_card::deleted, true));
    // TAZ has 2.5 in stock and gets 2 labels, MAC goes from 1 to -2 and gets none, and the kit BAR
    // gets one without stock. By movement, MAC has none because it lacks has_labels.
    const StockMovement load = written(movement("ACQ", 1, {{"TAZ", Dec(25, 1)}, {"MAC", 1}}));
    post("VEN", 2, {{"MAC", 3}});
    ETIC::Options wanted;
    wanted.count = ETIC::Count::by_stock;
    print_sheets(wanted);
    const auto stand_side_by_side = [&](const std::vector<std::string>& labels, const char* but) {
        EXPECT_EQ(std::tuple(printed->count(labels), printed->count({but})), std::tuple(1, 0))
            << printed->text();
    };
    stand_side_by_side({"BAR", "TAZ", "TAZ"}, "MAC");
    EXPECT_EQ(printed->count({"OLD"}), 0) << "it is deleted";

    configure(configuration::label_printer, static_cast<int>(LabelPrinterKind::pages));
    printed.emplace();
    print_movement_labels(load);
    stand_side_by_side({"TAZ", "TAZ"}, "MAC");
    EXPECT_EQ(printed->count({"TAZ", "TAZ", "TAZ"}), 0);

    StockMovement boxes = movement("ACQ", 3, {{"TAZ", 2}});
    // The row holds 2 boxes with 24 pieces in all; the labels go by the 2.
    boxes.rows[0].set(DBRM::fiscal_quantity, 24);
    printed.emplace();
    print_movement_labels(boxes);
    stand_side_by_side({"TAZ", "TAZ"}, "MAC");
    EXPECT_EQ(printed->count({"TAZ", "TAZ", "TAZ"}), 0) << "one stands on each box";
}

TEST_F(Labels, of_a_begun_sheet_start_at_the_first_free_place)
{
    add(cups());
    const auto codes = [&](int first, int copies) {
        printed.emplace();
        ETIC::Options wanted;
        wanted.copies = copies;
        SLstampa_etichette(wanted, *labels_on_sheets(1, first));
        // A copy, because the next call replaces the pages. Six labels from the first place are
        // the measure: two that start at place 5 must equal the last two of them.
        std::vector<platform::PageText> found = printed->pages.at(0).texts;
        std::erase_if(found, [](const auto& text) { return text.text != "TAZ"; });
        return found;
    };
    const auto whole = codes(1, 6);
    ASSERT_EQ(whole.size(), 6u);
    EXPECT_TRUE(std::ranges::equal(codes(5, 2), std::span(whole).last(2)));
}

TEST_F(Labels, the_shop_window_gets_one_tag_of_each_article_with_a_format)
{
    add(new_article("SHOWN").set(DBMG::window_label, 1).set(DBMG::price_with_vat, euro(122)));
    add(new_article("HIDDEN"));
    printed.emplace();
    print_shop_window_labels(movement("ACQ", 1, {{"SHOWN", 5}, {"HIDDEN", 1}, {"SHOWN", 2}}).rows);
    EXPECT_EQ(std::tuple(printed->count({"€ 122,00"}), printed->count({"HIDDEN"})), std::tuple(1, 0))
        << printed->text();
}

class LabelSheets : public Desk {
protected:
    LabelSheets()
        : Desk("preset")
    {
    }
    // Prints one sheet, writes it as a PDF, has pdftoppm make labels.pdf.png of it and returns
    // what zbarimg reads, one line for each code. The lines are sorted, so the order on the sheet
    // doesn't matter. Both programs must be installed.
    std::string scanned()
    {
        Printed printed;
        SLstampa_etichette({}, *labels_on_sheets(1));
        const std::string pdf = scratch / "labels.pdf";
        const auto sheets = platform::pdf_sheets(printed.pages.at(0).paper, "Etichette", pdf);
        EXPECT_TRUE(sheets->add(printed.pages[0]).ok() && sheets->finish().ok());
        return output_of("pdftoppm -r 300 -png -singlefile " + pdf + " " + pdf + " && zbarimg -q --nodbus "
            + pdf + ".png | sort");
    }
};

TEST_F(LabelSheets, are_read_back_by_a_scanner)
{
    for (const auto& [code, barcode] :
        {std::pair("MAC", "4006381333931"), {"TAZ", "8001234567897"}, {"ZUC-0123456789AB", ""}})
        ASSERT_GT(add_card(Record<DBMG::Stored>().set(DBMG::MGCD, code).set(DBMG::barcode, barcode)), 0);
    EXPECT_EQ(scanned(), "CODE-39:MAC\nCODE-39:TAZ\nCODE-39:ZUC-0123456789AB\n");

    // From here on the bar code is printed instead of the article code, and ZUC-0123456789AB,
    // which has none, yields no line.
    company_status().set(SYST::label_code, LabelCode::barcode).set(SYST::barcode_kind, 1);
    ASSERT_GE(ZRTWrite_Systatus(company_status().set(SYST::label_columns, narrow_label_columns)), 0);
    EXPECT_EQ(scanned(), "EAN-13:4006381333931\nEAN-13:8001234567897\n");
}

}
