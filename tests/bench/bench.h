// Measures a piece of ours against the same done plainly.
#pragma once

#include <array>
#include <functional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace bench {

using Figures = std::array<double, 5>;  // in seconds

double seconds(const std::function<void()>& work, int times = 1);  // for one
Figures figures_of(const std::function<void()>& work);

// While one lives, windows and pages can be painted.
class Toolkit {
public:
    Toolkit();
    ~Toolkit();
    Toolkit(const Toolkit&) = delete;
    Toolkit& operator=(const Toolkit&) = delete;

private:
    int argc = 1;
    char name[6] = "bench";
    char* argv[2] = {name, nullptr};
};

struct Comparison {
    std::string what;
    Figures ours;
    std::string yardstick;
    Figures plain;
    double limit;
};

class Table {
public:
    Table();

    // Runs both in turn, five times each: long work less often, and more often in doubt. The ratio of the
    // medians must stay within the limit.
    void compare(const std::string& what, const std::function<void()>& ours, const std::string& yardstick,
        const std::function<void()>& plain, double limit);
    // The same for work that takes its own time.
    void take_turns(const std::string& what, const std::function<double()>& ours,
        const std::string& yardstick, const std::function<double()>& plain, double limit);
    // For what was measured already.
    void line(const std::string& what, std::span<const double> ours, const std::string& yardstick,
        std::span<const double> plain, double limit);
    // For programs that run beside each other: one of them may have got a core that others use. So what is
    // over its limit is measured twice anew, by new ones.
    void compare_programs(const std::function<std::vector<Comparison>()>& measure);
    void memory(
        const std::string& what, long ours, const std::string& yardstick, long plain, double limit);  // kB

    void count(const std::string& what, int round_trips, int limit);

    bool within_limits() const { return good; }

private:
    void print(const std::string& what, double ours, const std::string& yardstick, double plain,
        const char* unit, double limit);

    bool good = true;
};

// Keeps the compiler from leaving out work whose result nobody reads.
template <class Value> void keep(const Value& value)
{
    asm volatile("" : : "r,m"(value) : "memory");
}

// One for each room
void measure_numbers(Table& table);
void measure_stores(Table& table);
void measure_windows(Table& table);
void measure_database(Table& table);
void measure_network(Table& table);
void measure_prints(Table& table);
void measure_books(Table& table);
// In a process of its own, whose memory is measured: "--journal-book", "--export" or "--close-year". Who
// wants to know what one of them does while others use the machine counts it, on an archive of 2,000
// invoices:
//     bench --make-firm /tmp/A.SOLV
//     valgrind --tool=callgrind --toggle-collect='dump_data_in_json*' bench --export /tmp/A.SOLV
int work_alone(std::string_view work, const std::string& archive);
void measure_cards(Table& table);    // and the start of the program
void measure_imports(Table& table);  // with them
void measure_partners(Table& table);
void measure_remade_keys(Table& table);

}
