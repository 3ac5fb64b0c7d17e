// Saved prints, texts, exports, and layouts in their stored form.
#include "kt4/files/store.h"
#include "kt4/printing/characters.h"
#include "kt4/printing/spool.h"
#include "kt4/printing/stored_layout.h"
#include "tests/files/power_cut.h"
#include "tests/printing/small_layout.h"

namespace printing {

using namespace std::string_literals;

namespace {

class FullDisk : public PassingFileSystem {
    // The comma sets errno first and then yields -1, the way a failed system call reports. The
    // object works just by being alive, so the place of its declaration decides which writes fail.
    long write_at(int, std::span<const std::byte>, long long) override { return errno = ENOSPC, -1; }
};

using Make = std::unique_ptr<Destination> (*)(std::string path);
// The lambda gives spool_destination the plain one-argument signature that Make asks for.
const Make file_destinations[]
    = {text_destination, export_destination, [](std::string path) { return spool_destination(path); }};

}

TEST(SavedPrints, show_the_same_pages_again_also_in_columns)
{
    Scratch scratch;
    // Twenty rows in two columns of eight take two pages: sixteen rows on the first and four on
    // the second. Both prints go through the same steps, so just the destination differs.
    const auto in_columns = [](SmallPrint& print, std::unique_ptr<Destination> destination) {
        print.open(std::move(destination));
        PMSetNumOfColumns(print.session, 2);
        for (int number = 1; number <= 20; ++number)
            EXPECT_GE(print.print_row(number), 0);
        EXPECT_EQ(print.end(flush_flag::fill | flush_flag::cancel_rest), 0);
    };
    SmallPrint drawn;
    // With an empty destination, open collects the pages in drawn.pages, and the saved ones are
    // compared with those.
    in_columns(drawn, {});
    SmallPrint saved;
    in_columns(saved, spool_destination(scratch / "a.pmsp"));

    Spool spool;
    ASSERT_EQ(spool.open(scratch / "a.pmsp"), 0);
    ASSERT_EQ(spool.pages(), 2);
    EXPECT_EQ(spool.title(), "Prova");
    Spool::ReadPage read;
    // Page 2 is read before page 1, so pages needn't be asked for in order. Afterwards read holds
    // page 1, which the region checks below rely on.
    for (const int page : {2, 1}) {
        ASSERT_EQ(spool.read_page(page, read), 0);
        EXPECT_EQ(read.number, page);
        EXPECT_TRUE(read.marks == drawn.pages.at(static_cast<std::size_t>(page) - 1));
    }
    // Across, the page starts at 10 and a column is 150 wide, so the second column starts at 160
    // and its value at 210. Down, the header ends at 20 and the second row covers 30 to 40. With
    // eight rows in the first column this is row 10.
    const ClickRegion* region = read.region_at({220, 35});  // the second row of the second column
    ASSERT_TRUE(region);
    EXPECT_EQ(load_little<std::int32_t>(region->value.data()), 10);
    // small_band packs this 7 into the upper half of 6 | 7 << 16.
    EXPECT_EQ(region->conversion, 7);
    // The same height in the first column, but over the name, which has no click region.
    EXPECT_FALSE(read.region_at({20, 35}));
    EXPECT_EQ(spool.read_page(3, read), bad_argument);
}

TEST(SavedPrints, damage_is_refused_or_harmless)
{
    Scratch scratch;
    const std::string path = scratch / "a.pmsp";
    ASSERT_EQ(SmallPrint().run(2, spool_destination(path)), 0);
    const std::string sound = contents_of(path);
    // Writes the bytes over the file and gives the first failure of open or read_page. The
    // temporary stream is closed at the end of its statement, so open finds the bytes in the file.
    const auto read_as = [&](const std::string& bytes) {
        std::ofstream(path, std::ios::binary) << bytes;
        Spool spool;
        Spool::ReadPage read;
        const Result opened = spool.open(path);
        return opened.ok() ? spool.read_page(1, read) : opened;
    };
    // A file cut at any length short of the whole must be refused, the empty one included. With
    // one byte changed either outcome will do, since a text with another character in it can still
    // be a valid file.
    for (std::size_t at = 0; at < sound.size(); ++at) {
        EXPECT_EQ(read_as(sound.substr(0, at)), bad_argument) << at;
        for (const char byte : {'\0', '\x7F', '\xFF'})
            ignore(read_as(std::string(sound).replace(at, 1, 1, byte)), "it only must not crash or hang");
    }
    // Four bytes from offset 4 are overwritten. With all bits set the answer is outside_range and
    // not the bad_argument of a cut file; with zeros the file must still load.
    EXPECT_EQ(read_as(std::string(sound).replace(4, 4, 4, '\xFF')), outside_range);
    EXPECT_EQ(read_as(std::string(sound).replace(4, 4, 4, '\0')), 0);  // of before there were pictures
}

TEST(PrintFiles, the_old_file_stays_after_a_stop_and_on_a_full_disk)
{
    for (const Make make : file_destinations) {
        Scratch scratch;
        const std::string path = scratch / "stampa";
        std::ofstream(path) << "old";
        SmallPrint stopped;
        stopped.open(make(path));
        // Twelve rows go past the eight of a page, so one page is complete when the session is
        // closed without a flush.
        for (int number = 1; number <= 12; ++number)
            ASSERT_GE(stopped.print_row(number), 0);
        EXPECT_EQ(PMClosePrintSession(stopped.session), 0);

        SmallPrint failing;
        failing.open(make(path));
        // Declared after open, so the destination is made while writes still work. The row is
        // accepted all the same, and the failure comes out at the end.
        const FullDisk full;
        ASSERT_GE(failing.print_row(1), 0);
        EXPECT_EQ(failing.end(), file_error::disk_full);
        // One check serves both prints, since they were aimed at the same path.
        EXPECT_EQ(contents_of(path), "old");
        EXPECT_FALSE(std::filesystem::exists(path + ".new"));
    }
}

TEST(PrintFiles, an_export_has_a_line_for_each_exported_band)
{
    Scratch scratch;
    SmallPrint print;
    // A tab inside the text would read as a column break, so it comes out as a blank, and the
    // blanks at both ends go. Header and footer lack the exported flag and add no lines.
    pm_find_id(print.layout, row)->fields[0] = words(from_utf8(" già\tqui "), {});
    ASSERT_EQ(print.run(2, export_destination(scratch / "a.txt")), 0);
    EXPECT_EQ(contents_of(scratch / "a.txt"), "già qui\t1\rgià qui\t2\r");
}

TEST(PrintFiles, a_total_is_exported_in_the_column_of_its_amounts_and_a_title_in_the_first)
{
    Scratch scratch;
    for (const bool is_title : {false, true}) {
        SmallPrint print;
        print.layout.header = 0;
        Module& below = *pm_find_id(print.layout, foot);
        below.flags |= module_flag::exported | (is_title ? module_flag::names_group : 0);
        // The 7 starts at 50, where the row has its number, so it belongs in the second column and
        // a tab stands before it. With names_group it moves to the first column and the tab goes.
        below.fields = {words("7", {0, 50, 0, 0})};
        ASSERT_EQ(print.run(1, export_destination(scratch / "a.txt")), 0);
        EXPECT_EQ(contents_of(scratch / "a.txt"), is_title ? "RIGA\t1\r7\r" : "RIGA\t1\r\t7\r");
    }
}

TEST(PrintFiles, a_text_follows_the_streams_line_by_line)
{
    Scratch scratch;
    SmallPrint print;
    print.layout.footer = 0;
    // These two numbers shape the expected text: seven line ends for the page, and a line of nine
    // stars where the cancelling starts.
    print.session.lines_per_page = 7;
    print.session.characters_per_line = 9;
    // The s suffix keeps the zero bytes inside the stream; without it the string would end at the
    // first of them.
    pm_find_id(print.layout, head)->stream = "P\1\6\2\1\0\0\xFF\xF9\1\2\3="s;    // the page number, a rule
    pm_find_id(print.layout, row)->stream = "\1\3\0\3\1\5\5\1\6\4\1\0\0\0\1|"s;  // in column 3 the first item
    print.open(text_destination(scratch / "a.txt"));
    ASSERT_GE(print.print_row(12), 0);
    ASSERT_EQ(print.end(flush_flag::cancel_rest), 0);
    EXPECT_EQ(contents_of(scratch / "a.txt"), "P 1===\r    12|\r*********\r     *\r     *\r     *\r\r");
}

TEST(PrintFiles, words_around_an_empty_value_leave_their_room)
{
    Scratch scratch;
    SmallPrint print;
    print.layout.header = print.layout.footer = 0;
    pm_find_id(print.layout, row)->stream = "\1\11\0\13n. \1\6\4\1\0\0\0\1|"s;
    print.open(text_destination(scratch / "a.txt"));
    // A value of 0 prints as nothing and takes the words before it along, but the bar stays in the
    // eighth position of both lines, behind seven blanks in the second.
    for (const int number : {12, 0})
        ASSERT_GE(print.print_row(number), 0);
    ASSERT_EQ(print.end(), 0);
    EXPECT_TRUE(contents_of(scratch / "a.txt").starts_with("n.   12|\r       |\r"))
        << contents_of(scratch / "a.txt");
}

TEST(PrintFiles, a_text_stands_where_it_does_on_paper_unless_the_one_before_reaches_so_far)
{
    Scratch scratch;
    SmallPrint print;
    print.layout.header = print.layout.footer = 0;
    // The two adjacent literals join into one, and the s at the end covers both, zero bytes
    // included.
    pm_find_id(print.layout, row)->stream = "\1\12\0\0\0\5\0\0\4Tel."
                                            "\1\12\0\6\0\4\1\0\13n. \1\6\4\1\0\0\0\1"s;
    print.open(text_destination(scratch / "a.txt"));
    // Both numbers end in the tenth position, so the words before them start in the sixth for 12
    // and in the seventh for 7. With 0 the words and the number go, and no blanks trail after the
    // first text.
    for (const int number : {12, 7, 0})
        ASSERT_GE(print.print_row(number), 0);
    ASSERT_EQ(print.end(), 0);
    EXPECT_TRUE(contents_of(scratch / "a.txt").starts_with("Tel. n. 12\rTel.  n. 7\rTel.\r"))
        << contents_of(scratch / "a.txt");
}

TEST(StoredLayouts, load_whole_or_not_at_all)
{
    Scratch scratch;
    SRResFile file;
    ASSERT_EQ(create_store(file, scratch / "moduli", id("NORS"), id("PDIC"), 0), 0);
    const PageLayout layout = SmallPrint().layout;
    // The layout is stored before the modules it names, so the loop can try to load it with none,
    // one and two of the three present. Each time the answer must be not_found.
    ASSERT_GE(SRAddResource(file, layout_resource, 1, stored_layout(layout, {1, 2, 3})), 0);
    PageLayout loaded;
    for (int number = 1; number <= 3; ++number) {
        EXPECT_EQ(PMLoadPageLayout(file, 1, loaded), not_found);
        ASSERT_GE(SRAddResource(file, module_resource, number,
                      stored_module(*pm_find_id(loaded = layout, static_cast<Code>(number)))),
            0);
    }
    // The loop left a full copy in loaded, so it is emptied first; otherwise the checks below
    // could pass on old contents.
    ASSERT_EQ(PMLoadPageLayout(file, 1, loaded = {}), 0);
    EXPECT_EQ(pm_find_id(loaded, row)->fields, layout.modules[1].fields);
    EXPECT_EQ(loaded.footer, foot);

    // One module damaged in its stored form is added under number 1 again, and the whole layout is
    // refused because of it.
    std::vector<std::byte> endless = stored_module(layout.modules[0]);
    store_little<std::int32_t>(&endless[12], 0);
    ASSERT_GE(SRAddResource(file, module_resource, 1, endless), 0);
    EXPECT_EQ(PMLoadPageLayout(file, 1, loaded), bad_argument);
}

TEST(StoredLayouts, a_firms_own_keeps_values_where_reports_put_them)
{
    SmallPrint print;
    // Here number_item has four bytes at offset 0, while the items set below put it at offset 6
    // with two bytes. print_row writes four bytes at offset 0, so the 1 shows that share_records
    // made the layout read the value where own has it.
    const PageLayout own = print.layout;
    pm_find_id(print.layout, row)->items
        = {{id("MORE"), item_type::text, 6, 0}, {number_item, item_type::integer, 2, 6}};
    share_records(print.layout, own);
    ASSERT_EQ(print.run(1), 0);
    EXPECT_EQ(lines_of(print.pages.at(0)).at(1), "RIGA  1");
    // The item that own doesn't have keeps its full six bytes.
    EXPECT_EQ(field_bytes(pm_find_id(print.layout, row)->image(), id("MORE")).size(), 6u);
}

}
