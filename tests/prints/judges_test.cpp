// PDF files, bar codes and print jobs, as programs of others read them.
#include "norvo/prints/bar_codes.h"
#include "norvo/session/company_records.h"
#include "tests/devices/outside.h"
#include "tests/exchange/full_disk.h"
#include "tests/norvo/desk_fixture.h"
#include "tests/printing/small_layout.h"

// The print server's library never frees some texts of a printer's description.
extern "C" const char* __lsan_default_suppressions()
{
    // LeakSanitizer calls this function by its fixed name and leaves out leaks whose stack has a
    // function matching the pattern.
    return "leak:_ppdCacheCreateWithPPD\n";
}

namespace norvo {

using printing::SmallPrint;

class Judges : public Desk {
protected:
    // Writes one page as a whole file; finish is reached just when add went well.
    void write_pdf(const platform::Page& page)
    {
        const auto sheets = platform::pdf_sheets(page.paper, "Prova", pdf);
        ASSERT_TRUE(sheets->add(page).ok() && sheets->finish().ok());
    }

    const std::string pdf = scratch / "prova.pdf";
};

TEST_F(Judges, a_pdf_is_sound_and_has_the_texts_of_its_pages)
{
    SmallPrint print;
    pm_find_id(print.layout, printing::row)->fields[0] = printing::words(from_utf8("Perché"), {0, 0, 0, 40});
    // The ninth row opens page 2, which is the one read below. The size is that of SmallPrint's
    // paper, width first.
    ASSERT_EQ(print.run(9, printing::pdf_destination(pdf, {320, 120})), 0);
    EXPECT_FALSE(output_of("qpdf --check " + pdf).starts_with("failed"));
    // xargs folds the spaces and line ends of the page into single blanks, so it can be compared
    // as one line.
    EXPECT_EQ(output_of("pdftotext -layout -f 2 " + pdf + " - | xargs"), "HEAD 2 Perché 9 FOOT\n");
}

TEST_F(Judges, a_full_disk_leaves_the_old_pdf)
{
    std::ofstream(pdf) << "old";
    SmallPrint print;
    print.open(printing::pdf_destination(pdf, {320, 120}));
    // The first page is complete before the disk fills up. The error must still come out at the
    // end, with the old file untouched and the new one gone.
    for (int number = 1; number <= 12; ++number)
        ASSERT_GE(print.print_row(number), 0);
    const FullDisk full;
    EXPECT_EQ(print.end(), file_error::disk_full);
    EXPECT_EQ(contents_of(pdf), "old");
    EXPECT_FALSE(std::filesystem::exists(pdf + ".new"));
}

TEST_F(Judges, a_long_text_stays_whole_and_inside_its_box)
{
    // The box is 80 wide, from 20 to 100, too narrow for these 31 characters at 9 points, so the
    // text has to be squeezed.
    write_pdf({{200, 100},
        {{.box = {10, 20, 22, 100},
            .text = "Cooperativa_Emiliana_di_Consumo",
            .font = {.size = 9},
            .squeezes = true}}});
    double left = 0;
    double right = 0;
    // The underscores keep the text a single word, so pdftotext gives one box for the whole of it.
    const std::string word
        = output_of("pdftotext -bbox " + pdf + " - | grep '>Cooperativa_Emiliana_di_Consumo<'");
    // %*f reads a number without storing it, so two conversions are counted.
    ASSERT_EQ(std::sscanf(word.c_str(), R"( <word xMin="%lf" yMin="%*f" xMax="%lf")", &left, &right), 2)
        << word;
    EXPECT_NEAR(left, 20, 0.5);
    EXPECT_NEAR(right, 100, 1);
}

TEST_F(Judges, bar_codes_are_read_back)
{
    // With kind 1 the codes of thirteen digits, whose check digits are right, become EAN-13, and
    // the other two fall back to Code 39. The three codes of kind 2 together use all 43 characters
    // of Code 39.
    const struct {
        int kind;
        std::string code;
        std::string read;
    } cases[] = {{1, "8001234567897", "EAN-13:"}, {1, "4006381333931", "EAN-13:"},
        {1, "40123455", "CODE-39:"}, {1, "MAC-12", "CODE-39:"}, {2, "0123456789ABCDEF", "CODE-39:"},
        {2, "GHIJKLMNOPQRSTUV", "CODE-39:"}, {2, "WXYZ-. $/+%", "CODE-39:"}};
    for (const auto& c : cases) {
        // BarCodeProc isn't told the kind; it comes from the company's record, so it is set there
        // before the call.
        company_status().set(SYST::barcode_kind, c.kind);
        const Kt2DataItem item {id("CODE"), item_type::text, 16};
        std::array<std::byte, 16> record;
        stored::put_text(record, c.code);
        platform::Page page {{320, 80}};
        BarCodeProc(page, {{&item, 1}, record}, static_cast<std::int32_t>(item.id), {20, 20, 60, 300});
        write_pdf(page);
        // pdftoppm adds .png to the name it is given, and -singlefile keeps the page number out of
        // it, so zbarimg finds the picture under that name.
        EXPECT_EQ(output_of("pdftoppm -r 300 -png -singlefile " + pdf + " " + pdf + " && zbarimg -q --nodbus "
                      + pdf + ".png"),
            c.read + c.code + "\n");
    }
}

TEST_F(Judges, the_print_server_gets_a_whole_print_and_no_other)
{
    const std::string home = scratch / "cups";
    std::filesystem::create_directories(home + "/spool/tmp");
    // Lets other users pass through the folder, as the print server may run its helpers under
    // another user.
    std::filesystem::permissions(
        scratch / "", std::filesystem::perms::others_exec, std::filesystem::perm_options::add);
    std::ofstream(home + "/files") << "ServerRoot " << home << "\nStateDir " << home << "\nCacheDir " << home
                                   << "\nRequestRoot " << home << "/spool\nErrorLog " << home
                                   << "/log\nAccessLog " << home << "/log\nPageLog " << home
                                   << "/log\nPrintcap " << home << "/printcap\n";
    // PreserveJobFiles keeps the file of a finished job, which is read back from the spool below.
    std::ofstream(home + "/server") << "Listen " << home << "/socket\nBrowsing No\nPreserveJobFiles Yes\n"
                                    << "<Policy default>\n<Limit All>\n</Limit>\n</Policy>\n";
    const Server server("/usr/sbin/cupsd -f -c " + home + "/server -s " + home + "/files");
    // The print library finds this server through the variable, so it is set before the first
    // question about printers.
    setenv("CUPS_SERVER", (home + "/socket").c_str(), 1);
    // The server takes a moment to answer, so adding the printer is tried until it succeeds.
    ASSERT_TRUE(comes_true([] {
        return !output_of(
            "/usr/sbin/lpadmin -p Prova -E -v file:///dev/null -m drv:///sample.drv/generic.ppd")
                    .starts_with("failed");
    }));
    EXPECT_EQ(platform::printer_names(), std::vector<std::string> {"Prova"});

    // An unknown printer is refused when the session opens, before a page is made.
    SmallPrint elsewhere;
    EXPECT_EQ(PMOpenPrintSession(elsewhere.session, printing::printer_destination({"Altra"})),
        platform::no_such_printer);
    SmallPrint stopped;
    stopped.open(printing::printer_destination({"Prova", 1, {595, 842}}));
    // Twenty rows fill two pages and begin a third, so there is something to throw away when the
    // session is abandoned.
    for (int number = 101; number <= 120; ++number)
        ASSERT_GE(stopped.print_row(number), 0);
    abandon_print_session(stopped.session);
    // Sheets finished without a page make no job either and answer no_pages.
    std::unique_ptr<platform::Sheets> none_in_range;
    ASSERT_EQ(platform::printer_sheets({"Prova", 1, {595, 842}}, none_in_range), 0);
    EXPECT_EQ(none_in_range->finish(), platform::no_pages);
    ASSERT_EQ(SmallPrint().run(1, printing::printer_destination({"Prova", 1, {595, 842}})), 0);
    // The spool names its files by job and document. That this print is job 1 shows that the
    // abandoned one and the empty one never became jobs.
    EXPECT_EQ(output_of("pdftotext -layout " + home + "/spool/d00001-001 - | xargs"), "HEAD 1 RIGA 1 FOOT\n");
    EXPECT_FALSE(platform::printer_has_stopped("Prova"));
    // The first command stops the printer and the second makes its queue refuse new jobs; both are
    // silent when they succeed.
    ASSERT_EQ(output_of("/usr/sbin/cupsdisable Prova && /usr/sbin/cupsreject Prova"), "");
    EXPECT_TRUE(platform::printer_has_stopped("Prova"));
    EXPECT_EQ(SmallPrint().run(1, printing::printer_destination({"Prova", 1, {595, 842}})),
        platform::printer_refuses);
}

}
