// What a person can do to a print while it runs.
#include "kt4/platform/events.h"
#include "layouts/LINO.h"
#include "norvo/prints/print_window.h"
#include "norvo/prints/report.h"
#include "norvo/prints/viewer.h"
#include "tests/norvo/desk_fixture.h"

namespace norvo {

using platform::Key;

// Runs one long print of up to 400 rows and disturbs it on the way, then looks at how far it came,
// what it answered and what is left on the screen. Tests that need the print window post the print
// as the first step of play, so that the later steps can press keys in the window while the print
// is still running. The rows counter is shared between the print and those steps.
class RunningPrints : public Desk {
protected:
    ~RunningPrints() override { close_viewers(); }

    // `midway` happens on the second page. Answers whether the print was whole.
    bool print(const std::function<void()>& midway, const PrintOrder& order = {.to_viewer = true})
    {
        // Enough for more than five pages, so a stop soon after row 70 can't be mistaken for the
        // natural end.
        constexpr int all_rows = 400;
        Report report(layouts::LINO::layout, order);
        // A step that answers false ends the loop before its row is printed, and finish then tells
        // whether the print was whole.
        for (rows = 0; rows < all_rows && report.step(); ++rows) {
            report.print(layouts::LINO::RONO);
            if (rows == 70)
                midway();
        }
        return report.finish();
    }

    // A member, so that steps can read it while print is still in its loop.
    int rows = 0;
};

TEST_F(RunningPrints, closing_the_viewer_stops_the_print_in_silence_and_the_next_one_works)
{
    EXPECT_FALSE(print([] { WMDisposeWindow(platform::front_window(), nullptr); }));
    // The window closes after the row with index 70; the counter goes to 71 and the next step
    // already refuses. No further row is printed.
    EXPECT_EQ(rows, 71);
    // An empty screen shows that no message was put up about the stop.
    EXPECT_TRUE(platform::windows().empty());
    // At row 70 one page is finished and the second still open, hence 1.
    EXPECT_TRUE(print([] { EXPECT_EQ(newest_viewed_print()->pages(), 1); }));
    EXPECT_GT(newest_viewed_print()->pages(), 5);
}

TEST_F(RunningPrints, escape_stops_it_and_its_pages_stay_marked_so)
{
    EXPECT_FALSE(print(key(Key::escape)));
    // Leaves some rows of slack between the key and the stop, in place of an exact count.
    EXPECT_LT(rows, 100);
    EXPECT_EQ(platform::front_window()->title(), "Note (interrotta)");
    // The stopped print can still be saved, but a warning that pages are lacking comes first;
    // Escape answers it.
    play({press("Salva PDF"),
        [] { EXPECT_NE(screen().find("non ha tutte le sue pagine"), std::string::npos) << screen(); },
        key(Key::escape)});
}

TEST_F(RunningPrints, escape_stops_it_within_a_long_step_too)
{
    Report report(layouts::LINO::layout, {.to_viewer = true});
    int bands = 0;
    // Leaves out step on purpose: print itself must notice the key and answer false. The count of
    // 400 merely ends the loop if it does not.
    while (bands < 400 && report.print(layouts::LINO::RONO)) {
        if (++bands == 70)
            key(Key::escape)();
        // Lets time pass between bands, as it would in a long piece of work.
        platform::advance_clock(1);
    }
    EXPECT_LT(bands, 100);
}

TEST_F(RunningPrints, the_close_box_of_the_program_stops_it_and_is_refused)
{
    EXPECT_FALSE(print([] { platform::enqueue({.kind = platform::EventKind::quit}); }));
    EXPECT_LT(rows, 100);
    platform::Event left;
    // Looks for a quit event still waiting. One left in the queue would reach the program after
    // the print had ended.
    EXPECT_FALSE(platform::next_event(left, 0, static_cast<unsigned>(platform::EventKind::quit)));
}

TEST_F(RunningPrints, a_suspended_one_waits_and_goes_on_to_its_end)
{
    bool whole = false;
    next_file = scratch / "a.pdf";
    // Two steps down from the first choice lead to the file, whose name was laid ready in
    // next_file. The button "Sospendi" is pressed from within the print, at row 70.
    play({[&] { platform::post([&] { whole = print(press("Sospendi"), {}); }); }, key(Key::down),
        key(Key::down), key(Key::enter),
        [&] {
            EXPECT_NE(screen().find("Stampa Sospesa"), std::string::npos) << screen();
            EXPECT_LT(rows, 100);
        },
        key(Key::enter, platform::modifier::shift | platform::modifier::command),
        [] { EXPECT_FALSE(force_bollati_anyway); }, press("Riprendi")});
    EXPECT_TRUE(whole);
    EXPECT_EQ(rows, 400);
}

TEST_F(RunningPrints, without_paper_the_window_offers_its_choices_again)
{
    bool whole = false;
    // The first Enter doesn't start a print; after Escape the choices are back, and Up and Enter
    // start it from the first one. The posted call is still the same one, so whole is set at the
    // end.
    play({[&] { platform::post([&] { whole = print([] {}, {}); }); }, key(Key::down), key(Key::enter),
        [] { EXPECT_EQ(screen().find("Sulla stampante"), std::string::npos) << screen(); }, key(Key::escape),
        [] { EXPECT_NE(screen().find("Annulla"), std::string::npos) << screen(); }, key(Key::up),
        key(Key::enter)});
    EXPECT_TRUE(whole);
    EXPECT_EQ(rows, 400);
}

TEST_F(RunningPrints, the_first_printer_can_be_chosen_in_place_of_the_proposed_one)
{
    // Tab goes from the destinations to the printers, where Up moves from the proposed 2 to 1.
    // Escape then gives up the print, which answers false.
    play({[&] { platform::post([&] { EXPECT_FALSE(print([] {}, {.printer = 2})); }); }, key(Key::down),
        key(Key::tab), [] { EXPECT_EQ(theprnwdesc.printer, 2); }, key(Key::up),
        [] { EXPECT_EQ(theprnwdesc.printer, 1); }, key(Key::escape)});
}

TEST_F(RunningPrints, a_second_one_is_refused_and_leaves_the_first_alone)
{
    bool whole = false;
    // The second Report is made while the first is at row 70. It converts to false, and the first
    // must still come to its end.
    play(
        {[&] { platform::post([&] { whole = print([] { EXPECT_FALSE(Report(layouts::LINO::layout)); }); }); },
            key(Key::enter)});
    EXPECT_TRUE(whole);
}

TEST_F(RunningPrints, a_file_that_cannot_be_written_is_told_once)
{
    // Starts as true, so that the false below can only come from print.
    bool whole = true;
    // The order already names its file, so no choice is made in the window: the next step finds
    // the message at once.
    play({[&] { platform::post([&] { whole = print([] {}, {.pdf = scratch / "missing/a.pdf"}); }); },
        [] { EXPECT_NE(screen().find("Il file non è stato scritto"), std::string::npos) << screen(); },
        key(Key::enter)});
    EXPECT_FALSE(whole);
    // A second message would still stand here, since just one Enter was given.
    EXPECT_TRUE(platform::windows().empty());
}

TEST_F(RunningPrints, a_definitive_one_says_that_it_needs_paper_unless_shift_and_ctrl_start_it)
{
    bool definitive = false;
    const auto print_register = [&] {
        Report report(layouts::LINO::layout, {.definitive = true});
        report.print(layouts::LINO::RONO);
        definitive = report.finish_definitive();
    };
    const auto expect_warning = [](bool expected) {
        EXPECT_EQ(screen().find("solo su carta") != std::string::npos, expected) << screen();
    };
    // The warning goes when Down reaches the printer and returns with Up. The print is then
    // started from that choice without paper, with both modifiers held, and is still taken as
    // definitive.
    play({[&] { platform::post(print_register); }, [&] { expect_warning(true); }, key(Key::down),
        [&] { expect_warning(false); }, key(Key::up),
        key(Key::enter, platform::modifier::shift | platform::modifier::command), key(Key::enter)});
    EXPECT_TRUE(definitive);
}

}
