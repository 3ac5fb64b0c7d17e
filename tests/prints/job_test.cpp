/*
 * Plays keys and other steps against long jobs that show a window, and checks how they start, stop
 * and report. Jobs::work posts the job into the event loop and then plays the steps, which run
 * while the job waits for an answer. A job that was not started tests as false, and one that is
 * asked to stop tells so through step and stopped. With an Unattended object there is neither
 * window nor key. Ranking, which keeps the best few entries, is tested by itself.
 */
#include "norvo/prints/job.h"

#include "norvo/prints/progress.h"
#include "norvo/prints/ranking.h"
#include "tests/norvo/desk_fixture.h"

namespace norvo {

class Jobs : public Desk {
protected:
    // The work begins from inside the loop, as a panel's does.
    void work(const std::function<void(Job&)>& then, std::vector<Step> steps)
    {
        // The posted function refers to variables of this call, so it must have run by the time
        // play returns. Making the job waits for the start, and the steps give the answer.
        platform::post([&] {
            Job job(id("XAZI"), "Norvo controlla gli articoli.", 1000);
            started = static_cast<bool>(job);
            if (job)
                then(job);
        });
        play(steps);
        EXPECT_FALSE(platform::front_window()) << screen();
    }

    static Step reads(std::string text)
    {
        // The text is copied, since the step runs after this function has returned.
        return [=] { EXPECT_NE(screen().find(text), std::string::npos) << screen(); };
    }

    bool started = false;
};

TEST_F(Jobs, wait_for_the_start_and_say_what_they_did)
{
    work(
        [](Job& job) {
            // While one job lives, a second one tests as false.
            EXPECT_FALSE(Job(id("XAZI"), "Un altro", 1)) << "one at a time";
            job.phase("Correzione", 100);
            int done = 0;
            while (done < 100 && job.step("A1"))
                ++done;
            // These two are called on the spot, because the window must show the phase and the
            // step while the work is still going on.
            reads("Correzione")();
            reads("A1")();
            // This message stays on the screen until the second Enter.
            job.finish("Articoli: " + std::to_string(done));
        },
        {reads("Norvo controlla"), key(platform::Key::enter), reads("Articoli: 100"),
            key(platform::Key::enter)});
    EXPECT_TRUE(started);
}

TEST_F(Jobs, are_cancelled_by_escape_and_by_the_close_box)
{
    // The message is posted, so the loop handles it and not the step itself.
    const Step close_box = [] { platform::post([] { WProcCall(nullptr, WProcMessage::close_box, 0, 0); }); };
    for (const Step& step : {key(platform::Key::escape), close_box}) {
        work([](Job&) {}, {step});
        EXPECT_FALSE(started);
    }
}

TEST_F(Jobs, stop_soon_after_they_are_asked_to)
{
    const Step closing_company = [] { EXPECT_TRUE(stop_running_work()); };
    for (const Step& ask : {key(platform::Key::escape), closing_company}) {
        int done = 0;
        work(
            [&](Job& job) {
                // The tenth step asks for the stop. Some more may follow before step gives false,
                // so the test just wants fewer than 100 of the 1000.
                while (done < 1000 && job.step())
                    if (++done == 10)
                        ask();
                EXPECT_TRUE(job.stopped());
            },
            {key(platform::Key::enter)});
        EXPECT_LT(done, 100);
    }
    // With no job left there is nothing to stop.
    EXPECT_FALSE(stop_running_work());
}

TEST_F(Jobs, run_unattended_without_a_window)
{
    // No keys are played here: the job starts by itself, ends after three steps, and its closing
    // text lands in said.
    Unattended unattended;
    unattended.stop_after = 3;
    Job job(id("XAZI"), "Prova", 10);
    int done = 0;
    while (done < 10 && job.step())
        ++done;
    job.finish("Interrotta");
    EXPECT_EQ(done, 3);
    EXPECT_TRUE(job.stopped());
    EXPECT_EQ(unattended.said, std::vector<std::string> {"Interrotta"});
}

TEST(Ranking, keeps_the_best_in_order)
{
    using Entry = std::pair<int, char>;
    // Three places, ordered by the number alone. The two entries with 7 keep the order in which
    // they came; the second of them pushes out the 5, and -1 doesn't get in.
    Ranking<Entry> ranking([](const Entry& one, const Entry& other) { return one.first > other.first; }, 3);
    for (const Entry& entry : {Entry {5, 'a'}, {9, 'b'}, {7, 'c'}, {7, 'd'}, {-1, 'e'}})
        ranking.add(entry);
    EXPECT_EQ(
        std::vector(ranking.begin(), ranking.end()), (std::vector<Entry> {{9, 'b'}, {7, 'c'}, {7, 'd'}}));
}

}
