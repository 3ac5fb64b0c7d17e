/*
 * Prints small layouts into one end of a serial cable and compares what arrives at the other end
 * with the exact bytes expected. The far port is opened and given its timeouts before printing
 * starts, and the read waits for as many characters as its buffer is long. How lines are made to
 * fit a width is also tested directly, through narrow_lines. In the last test nobody reads the far
 * end, so printing stalls and the callbacks of Patience decide when it ends.
 */
#include "kt4/devices/async_port.h"
#include "kt4/printing/narrow_lines.h"
#include "kt4/printing/serial_printer.h"
#include "tests/devices/outside.h"
#include "tests/printing/small_layout.h"

namespace printing {

TEST(SerialPrinter, gets_commands_substitutes_and_form_feeds)
{
    const Cable cable;
    AsynSerialPort far;
    ASSERT_EQ(AsynSerialOpen(far, cable.far, {}), 0);
    AsynSerialSetTimeouts(far, 10'000, 0);
    DirectPrinter printer;
    // The printer's settings pass through their stored form and back before they are used.
    ASSERT_EQ(read_printer(stored_printer({.feeds_forms = true,
                               .seven_bits = true,
                               .commands = {"<init>", "<10>", "<12>", "<17>", "<b>", "</b>"},
                               .substitutes = {{from_utf8("à")[0], "a'"}}}),
                  printer),
        0);
    SmallPrint print;
    print.layout.flags |= layout_flag::narrow_pitch;
    pm_find_id(print.layout, head)->stream = from_utf8("Città  però");  // the second blank makes room
    pm_find_id(print.layout, row)->stream = "riga";
    pm_find_id(print.layout, row)->flags |= module_flag::bold;
    ASSERT_EQ(
        print.run(1, serial_destination(printer, cable.near, {[] { return true; }, [] { return false; }})),
        0);

    // Narrow pitch picks <12>. The à becomes two characters, and one of the two blanks behind the
    // word makes up for it; the ò has no substitute and doesn't fit in seven bits, so a blank
    // stands for it. The footer has no stream and leaves an empty line before the form feed.
    const std::string expected = "<init><12>Citta' per \r\n<b>riga</b>\r\n\r\n\f";
    std::string received(expected.size(), ' ');
    EXPECT_EQ(AsynSerialRead(far, received, Transfer::waited_for), 0);
    EXPECT_EQ(received, expected);
}

TEST(SerialPrinter, a_wide_list_of_ours_does_not_wrap)
{
    const Cable cable;
    AsynSerialPort far;
    ASSERT_EQ(AsynSerialOpen(far, cable.far, {}), 0);
    AsynSerialSetTimeouts(far, 10'000, 0);
    SmallPrint print;
    print.layout.kind = PageLayout::own_kind;
    print.layout.flags |= layout_flag::narrowest_pitch;  // which this printer doesn't have
    pm_find_id(print.layout, row)->stream = "Cassa" + std::string(150, ' ') + "12,00";
    const Patience patience {[] { return true; }, [] { return false; }};
    ASSERT_EQ(print.run(1, serial_destination({.feeds_forms = true}, cable.near, patience)), 0);

    // 5 + 150 + 5 characters are squeezed to 5 + 70 + 5, a line of 80, and both words stay whole.
    const std::string expected = "\r\nCassa" + std::string(70, ' ') + "12,00\r\n\r\n\f";
    std::string received(expected.size(), ' ');
    EXPECT_EQ(AsynSerialRead(far, received, Transfer::waited_for), 0);
    EXPECT_EQ(received, expected);
}

TEST(NarrowLines, keep_their_columns_and_every_word)
{
    using Lines = std::vector<std::string>;
    // The width is 10. In the first case lines of 13 lose three blanks and the rule shrinks with
    // them, while the short line keeps both its blanks. Groups between rules are narrowed each by
    // itself. One blank stays between words and no word is cut, so the single line of 19 ends at
    // 17, still too wide.
    const std::pair<Lines, Lines> cases[] = {
        {{"A        1,00", "-------------", "Beta    22,00", "x  y"},
            {"A     1,00", "----------", "Beta 22,00", "x  y"}},
        {{"Alfabeto   1", "A   12345678"}, {"Alfabeto 1", "A 12345678"}},
        {{"Via Po 1   Bo", "-", "C   Pezzi IVA", "-", "A       2  22", "B      12   4"},
            {"Via Po 1 Bo", "-", "C Pezzi IVA", "-", "A     2 22", "B    12  4"}},
        {{"Alfabeto   1.000,00"}, {"Alfabeto 1.000,00"}},
        {{}, {}},
    };
    // narrow_lines changes its argument in place, hence the copy out of the const table.
    for (auto [lines, expected] : cases) {
        narrow_lines(lines, 10);
        EXPECT_EQ(lines, expected);
    }
}

TEST(SerialPrinter, a_silent_one_is_waited_for_until_the_person_gives_up)
{
    const Cable cable;
    int turns = 0;
    int questions = 0;
    SmallPrint print;
    // With nobody reading at the far end, rows of 1000 characters soon find no more room.
    pm_find_id(print.layout, row)->stream = std::string(1000, 'x');
    // The first callback says to go on waiting. The second is the question, answered with yes once
    // and then with no, which cancels the print. run still tries the remaining rows, but the
    // question isn't asked a third time.
    const Patience patience {
        [&] { return ++turns > 0; }, [&] { return ++questions < 2; }, std::chrono::milliseconds(300)};
    EXPECT_EQ(print.run(1000, serial_destination({}, cable.near, patience)), cancelled);
    EXPECT_EQ(questions, 2);
    EXPECT_GT(turns, questions);
}

}
