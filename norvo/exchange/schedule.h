// What the program does by the clock: it sends the files that wait for another installation, fetches what
// came from there and has it read in. The settings say when (LinkSettings); only the program that holds the
// archive does it. The clock is looked at between the user's steps, never inside a job, and files travel
// beside the work.
#pragma once

#include "norvo/exchange/file_exchange.h"
#include "norvo/exchange/link_settings.h"

#include "kt4/base/date.h"

#include <functional>
#include <string>
#include <utility>

namespace norvo {

// ---- For the shell

void follow_schedule();  // in each idle turn
void import_soon();      // the archive has been opened: what came meanwhile is read
void import_later();     // in a few minutes once more: something of it had to wait for a person
void end_transfers();    // the archive closes: what is under way breaks off, and goes on another time

// ---- For who adds to it

// Hands the cards that wait over to their files; called before each upload.
void install_export_batches(void (*export_waiting_cards)());
// Reads a batch of what waits in the incoming folder. Answers 0 when nothing is left; before, how much of the
// file at hand is read, as a percentage above 0. Called in an idle turn each, so that people can work
// meanwhile.
using AutoImport = int (*)(const FileSpec& incoming);
void install_auto_import(AutoImport import);
bool reads_incoming_files();  // one is installed
// Once somebody is there to read it. The logs that it names can be opened from there.
void tell_at_desk(const std::string& text, const std::vector<FileSpec>& logs = {});
// The same with a button for whoever wants to see more, until the archive closes.
void offer_at_desk(const std::string& text, const std::string& verb, std::function<void()> show);

void tell_with_logs(const std::string& text, const std::vector<FileSpec>& logs);  // at once

// For a server that nobody waits for: `work` runs on a thread of its own, and `take` gets its result in an
// idle turn. The closing archive gives it up.
void work_beside(std::function<Result(const CopyProgress& progress)> work, std::function<void(Result)> take);

// Other work that begins at two times of the day; see check_ftp_ora.
struct TimedWork {
    bool (*is_wanted)() = nullptr;  // its switch
    bool needs_company = true;
    std::pair<std::string, std::string> (*times)() = nullptr;
    void (*run)() = nullptr;
};
void add_timed_work(const TimedWork& work);

// ---- The clock by itself

namespace due {
inline constexpr int upload = 1;
inline constexpr int download = 2;
inline constexpr int import = 4;
inline constexpr int exchange = 8;  // all three, in this order
}

struct ScheduleMarks {  // when each was last asked about
    Kt2DateTime upload;
    Kt2DateTime download;
    Kt2DateTime import;
    Kt2DateTime exchange;  // last done
};
ScheduleMarks marks_of_now();  // what is past doesn't count any more
// 0 or one of `due`: of several that fall due together the last one.
int do_ftp_task(const LinkSettings& settings, ScheduleMarks& marks);

// ---- At once

// Told by a small window, which can stop it. The file's failure that it answers has words. Only where the
// archive is, and never in the folder of another one; what the clock has begun gives way.
Result transfer_now(int due_action, const LinkSettings& settings);
std::string transfer_failure_in_words(std::int32_t code);
// The catalogue of articles for a logistics operator, "CAT0000003.txt" of the outgoing folder.
Result zqx_cli_ftp_upload();

Kt2InetSession exchange_server(const LinkSettings& settings);

}
