/*
 * Measures the ticks between a start and a stop and, where asked, adds them to a line in a text
 * file; two ready loads, one for the disk and one for the processor, give something to measure. A
 * benchmark is created first, then started, stopped and at last handed over for disposal, which
 * closes its file. A null benchmark gets an error code at each later step, so a failed creation
 * shows up there too.
 */
#include "norvo/shell/benchmark.h"

#include "kt4/base/date.h"
#include "kt4/platform/desktop.h"
#include "norvo/session/paths.h"

#include <numeric>

namespace norvo {

static constexpr int usual_count = 20'000;

static Result create(FAFileHandle& file, const std::string& name)
{
    return FACreateEx(
        file, program_folder() + '/' + name, 0, id("TEXT"), file_mode::replace_old | file_mode::open_new);
}

std::unique_ptr<Benchmark> initbench(const std::string& file, const std::string& title, bool writes)
{
    auto benchmark = std::make_unique<Benchmark>();
    benchmark->writes = writes;
    if (!writes)
        return benchmark;
    const std::string line = date_text(today(), date_form::separators) + '\t'
        + time_text(Kt2TimeFromTimeNow(), date_form::separators) + '\t'
        + (title.empty() ? "BencheResult: " : title);
    if (!create(benchmark->file, file.empty() ? "BenchResult.txt" : file).ok()
        || FAWrite(benchmark->file, line) < 0)
        return nullptr;
    return benchmark;
}

Result startbench(Benchmark* benchmark)
{
    if (!benchmark)
        return no_benchmark;
    benchmark->start = platform::ticks();
    return 0;
}

Result stopbench(Benchmark* benchmark)
{
    if (!benchmark)
        return no_benchmark;
    benchmark->end = platform::ticks();
    benchmark->elapsed = benchmark->end - benchmark->start;
    // A positive answer of FAWrite becomes 0 and a negative one stays: 5 gives 0, -40 gives -40.
    return benchmark->writes ? std::min(0, FAWrite(benchmark->file, std::to_string(benchmark->elapsed))) : 0;
}

Result disposebench(std::unique_ptr<Benchmark> benchmark)
{
    if (!benchmark || (benchmark->writes && !benchmark->file.stream))
        return no_benchmark;
    return benchmark->writes ? FAClose(benchmark->file) : Result();
}

static Result write_and_read(FAFileHandle& file, int count)
{
    constexpr std::string_view sentence
        = "Gentile utente la sua richiesta non puo' essere accolta poiche' qui siamo in Italia";
    for (int i = 0; i < count; ++i)
        if (const std::int32_t written = FAWrite(file, sentence); written < 0)
            return written;
    std::array<std::byte, sentence.size()> read;
    // Writing left the position at the end of the file.
    Result result = FASetPos(file, From::start, 0);
    for (int i = 0; i < count && result.ok(); ++i)
        result = FAGetBytes(file, read);
    return result;
}

Result testdisk_RW(int count)
{
    FAFileHandle file;
    if (const Result created = create(file, "TestReadWrite.txt"); !created.ok())
        return created;
    // Taken while the file is open, because the deletion comes after the handle is closed.
    const FileSpec spec = FAGetFileFS(file);
    const Result done = write_and_read(file, count < 1 ? usual_count : count);
    const Result closed = FAClose(file);
    const Result deleted = FADelete(spec);
    // The file is closed and deleted after a failure too; the earliest failure is the one
    // answered.
    return !done.ok() ? done : !closed.ok() ? closed : deleted;
}

int testcpu(int count)
{
    std::vector<int> numbers(static_cast<std::size_t>(count < 1 ? usual_count : count));
    // Filled from the back, so that three numbers stand as 3, 2, 1: every comparison below leads
    // to a swap. The first pass gives 2, 1, 3 and the second 1, 2, 3.
    std::iota(numbers.rbegin(), numbers.rend(), 1);
    for (std::size_t sorted = 1; sorted < numbers.size(); ++sorted)
        for (std::size_t i = 0; i + sorted < numbers.size(); ++i)
            if (numbers[i] > numbers[i + 1])
                std::swap(numbers[i], numbers[i + 1]);
    return numbers.front();
}

}
