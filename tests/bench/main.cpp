/*
 * Times pieces of work against yardsticks, prints a row for each comparison, and tells by its exit
 * status whether the limits were kept. The first argument decides what the process is: a plain
 * window, the driven program, one piece of work done alone, or the bench itself. As the bench it
 * hands one Table to the chosen rooms in turn. Their functions come as closures, which steady
 * turns into sources of averaged figures, and medians of these are compared. The Table remembers a
 * single exceeded limit to its end, and run makes the exit status of that.
 */
#include "kt4/platform/desktop.h"
#include "tests/bench/bench.h"
#include "tests/bench/plain_qt.h"
#include "tests/drive/session.h"

#include <algorithm>
#include <chrono>
#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <string_view>
#include <vector>

namespace bench {

using Clock = std::chrono::steady_clock;

// The mean of one call, so times must be at least 1. Callers who want the whole duration multiply
// by times again, as steady does.
double seconds(const std::function<void()>& work, int times)
{
    const auto begin = Clock::now();
    for (int i = 0; i < times; ++i)
        work();
    return std::chrono::duration<double>(Clock::now() - begin).count() / times;
}

// Answers a figure with each call. What takes a second or more is timed as it is; the rest so often that a
// figure is steady, once the first time is over.
static std::function<double()> steady(const std::function<void()>& work)
{
    constexpr double long_enough = 0.05;
    constexpr double long_anyway = 1;
    // The closure keeps times between calls, and 0 means not yet tried. Work of 1 ms is doubled
    // from 1 up to 64 repetitions, the first count to reach 50 ms, and later calls then average 64
    // without searching again.
    return [work, times = 0]() mutable {
        if (times == 0) {
            times = 1;
            // Here times stays at 1, so later calls run long work once as well. The first figure
            // of shorter work is thrown away.
            if (const double first = seconds(work); first > long_anyway)
                return first;
            while (seconds(work, times) * times < long_enough)
                times *= 2;
        }
        return seconds(work, times);
    };
}

Figures figures_of(const std::function<void()>& work)
{
    Figures figures;
    std::ranges::generate(figures, steady(work));
    return figures;
}

// If the start fails the constructor throws, so the destructor doesn't run and platform::end isn't
// called.
Toolkit::Toolkit()
{
    if (std::string why; platform::start(argc, argv, "Norvo", "", why) < 0)
        throw drive::StepFailed {why};
}

Toolkit::~Toolkit()
{
    platform::end();
}

// Sorts a copy and leaves the caller's order alone. There must be at least one figure; of an even
// number it takes the upper of the middle two, the fourth of six.
static double median(std::span<const double> measured)
{
    std::vector<double> figures(measured.begin(), measured.end());
    std::ranges::sort(figures);
    return figures[figures.size() / 2];
}

Table::Table()
{
    std::printf("%-36s %13s %13s  %-24s %7s %7s\n", "", "ours", "yardstick", "", "ratio", "limit");
}

void Table::compare(const std::string& what, const std::function<void()>& ours, const std::string& yardstick,
    const std::function<void()>& plain, double limit)
{
    take_turns(what, steady(ours), yardstick, steady(plain), limit);
}

// A machine has bad moments: what is over its limit is looked at for longer, and then twice anew. Of long
// work three turns are enough where it keeps it.
void Table::take_turns(const std::string& what, const std::function<double()>& ours,
    const std::string& yardstick, const std::function<double()>& plain, double limit)
{
    constexpr std::size_t few = 3, enough = std::tuple_size_v<Figures>, when_in_doubt = 3 * enough;
    constexpr double long_enough = 20;
    std::vector<double> our_figures, plain_figures;
    // Needs figures on both sides. goes_on asks it only after at least three turns, and the outer
    // loop only after a full round.
    const auto keeps_limit = [&] { return median(our_figures) <= limit * median(plain_figures); };
    // The clock starts once, when this closure is made, and isn't reset for a new round: after 20
    // seconds altogether the least number of turns is three, in later rounds too. Beyond that
    // least number turns are added just while the limit is exceeded, up to when_in_doubt.
    const auto goes_on = [&, begin = Clock::now()] {
        const std::size_t turns = our_figures.size();
        const bool is_long = std::chrono::duration<double>(Clock::now() - begin).count() > long_enough;
        return turns < (is_long ? few : enough) || (turns < when_in_doubt && !keeps_limit());
    };
    // A new round drops the old figures, so the printed row shows the last round and not a
    // mixture.
    for (int times = 0; times < 3 && (times == 0 || !keeps_limit()); ++times) {
        our_figures.clear();
        plain_figures.clear();
        // The two sides alternate, so that a slow spell of the machine falls on both.
        while (goes_on()) {
            our_figures.push_back(ours());
            plain_figures.push_back(plain());
        }
    }
    line(what, our_figures, yardstick, plain_figures, limit);
}

void Table::line(const std::string& what, std::span<const double> ours, const std::string& yardstick,
    std::span<const double> plain, double limit)
{
    // Seconds become microseconds on both sides, which leaves the ratio as it was.
    print(what, median(ours) * 1e6, yardstick, median(plain) * 1e6, "µs", limit);
}

void Table::compare_programs(const std::function<std::vector<Comparison>()>& measure)
{
    std::vector<Comparison> all = measure();
    const auto is_over
        = [](const Comparison& one) { return median(one.ours) > one.limit * median(one.plain); };
    // One comparison over its limit has the whole set measured anew, twice at most, and the last
    // set is what gets printed.
    for (int times = 0; times < 2 && std::ranges::any_of(all, is_over); ++times)
        all = measure();
    for (const Comparison& one : all)
        line(one.what, one.ours, one.yardstick, one.plain, one.limit);
}

void Table::memory(const std::string& what, long ours, const std::string& yardstick, long plain, double limit)
{
    print(what, static_cast<double>(ours), yardstick, static_cast<double>(plain), "kB", limit);
}

void Table::print(const std::string& what, double ours, const std::string& yardstick, double plain,
    const char* unit, double limit)
{
    const double ratio = ours / plain;
    std::printf("%-36s %10.2f %s %10.2f %s  %-24s %7.2f %7.2f%s\n", what.c_str(), ours, unit, plain, unit,
        yardstick.c_str(), ratio, limit, ratio > limit ? "  TOO MUCH" : "");
    // Shows a row as soon as it is known, even where the output goes to a pipe or a file.
    std::fflush(stdout);
    // Once false it stays false, whatever later rows say.
    good = good && ratio <= limit;
}

// Round trips are counted and not timed, so there is no yardstick: the limit is the highest number
// allowed.
void Table::count(const std::string& what, int round_trips, int limit)
{
    std::printf("%-36s %27s  %-24s %7d %7d%s\n", what.c_str(), "", "round trips", round_trips, limit,
        round_trips > limit ? "  TOO MANY" : "");
    good = good && round_trips <= limit;
}

// The order here is the order of the measures and of the names in the message. The names are
// literals, so their data() ends with a zero, as %s needs.
static constexpr struct {
    std::string_view name;
    void (*measure)(Table& table);
} rooms[] = {{"numbers", measure_numbers}, {"stores", measure_stores}, {"windows", measure_windows},
    {"database", measure_database}, {"cards", measure_cards}, {"prints", measure_prints},
    {"books", measure_books}, {"partners", measure_partners}, {"network", measure_network}};

// Answers 2 for an unknown name before anything is measured, 1 if a limit was exceeded, and 0
// otherwise.
static int run(std::string_view only)
{
    if (!only.empty()
        && std::ranges::find(rooms, only, [](const auto& room) { return room.name; }) == std::end(rooms)) {
        std::fputs("bench: choose nothing for all, or one of", stderr);
        for (const auto& room : rooms)
            std::fprintf(stderr, " %s", room.name.data());
        std::fputs("\n", stderr);
        return 2;
    }
    Table table;
    for (const auto& room : rooms) {
        if (only.empty() || only == room.name)
            room.measure(table);
    }
    return table.within_limits() ? 0 : 1;
}

}

// Started with --driven it is the program that is measured, with --plain-window the yardstick of its start.
int main(int argc, char** argv)
{
    const std::string_view first = argc > 1 ? argv[1] : "";
    if (first == "--plain-window")
        return plain::answer_a_key(argc, argv);
    if (first == "--driven") {
        // Takes the option out of the arguments: {bench, --driven, a, b} becomes {bench, a, b,
        // --driven}, and the last place then gets the null pointer that must end argv. The child
        // sees three arguments.
        std::rotate(argv + 1, argv + 2, argv + argc);
        argv[argc - 1] = nullptr;
        return drive::run_child(argc - 1, argv);
    }
    // A write to a program that has ended now fails with an error instead of killing the bench.
    // The two variables below have to be set before Qt starts.
    std::signal(SIGPIPE, SIG_IGN);
    ::setenv("QT_QPA_PLATFORM", "offscreen", 1);
    ::setenv("QT_LOGGING_RULES", "*.warning=false", 1);  // of what a desk without screen can't do
    try {
        // An option with exactly one argument is work to be done alone. With any other number of
        // arguments it goes to run, which refuses it as an unknown name.
        return first.starts_with("--") && argc == 3 ? bench::work_alone(first, argv[2]) : bench::run(first);
    } catch (const drive::StepFailed& failure) {
        std::fprintf(stderr, "bench: %s\n", failure.why.c_str());
        return 1;
    }
}
