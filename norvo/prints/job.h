// Long work that isn't a print: its window says what it will do, waits for Avvia, shows how far it is and can
// stop it. One job at a time.
//
//   Job job(id("VERG"), "Norvo confronta le giacenze con i movimenti.", articles);
//   if (!job)
//       return database::code::cancelled;
//   for (const auto& article : scan(DBMG::by_code))
//       if (!job.step(article[DBMG::MGCD]))
//           break;
//   job.finish("Articoli verificati: 120.");
#pragma once

#include "kt4/base/code.h"
#include "norvo/session/unattended.h"
#include "norvo/session/waiting.h"

#include <cstdint>
#include <string>
#include <string_view>

namespace norvo {

class Job {
public:
    // `code` marks its start and its end in the archive's journal, with the number that it is about.
    Job(Code code, std::string_view message, std::int32_t total, std::int32_t subject = 0);
    ~Job();
    Job(const Job&) = delete;
    Job& operator=(const Job&) = delete;

    explicit operator bool() const { return started; }  // false: cancelled, or another job runs

    void phase(std::string_view action, std::int32_t total);  // the bar begins anew
    bool step(std::string_view item = {});                    // false once it is to stop
    bool stopped() const;
    void note_failure(std::int32_t error) { failure = error; }  // for the mark of its end
    // Closes the window, then says what was done. Without it the window goes in silence.
    void finish(std::string_view outcome);

private:
    void close();

    const Code code;
    const std::int32_t subject;
    const bool started;
    std::int32_t failure = 0;
    bool open = started;
    bool was_stopped = false;
    std::int32_t position = 0;
};

// For work without a window of its own: a small one shows how far it is, unless nobody sits at the desk. What
// was agreed to already goes on to the end.
class PleaseWait {
public:
    PleaseWait(std::string_view message, std::int32_t total, Waits waits = Waits::to_the_end);
    ~PleaseWait();
    PleaseWait(const PleaseWait&) = delete;
    PleaseWait& operator=(const PleaseWait&) = delete;

    void begin_phase(std::string_view message, std::int32_t total);  // the bar begins anew
    void step();
    bool stopped() const;  // by the button or Escape

private:
    const bool shown;
    std::int32_t position = 0;
};

// A job's marks, for work without its window.
void mark_start(Code work, std::int32_t subject);
void mark_end(Code work, std::int32_t subject, std::int32_t failure);

std::string name_of_work(Code work);  // that of its right, else its menu item's

void say_outcome(std::string_view outcome);
void say_nothing_found();                                                  // a selection took no record
bool work_is_agreed(std::string_view question, std::string_view verb);     // as agreed(), also unattended
bool work_is_confirmed(std::string_view question, std::string_view verb);  // as confirmed(), too

// ---- The window by itself, for work that is spread over many functions. Texts are the dictionary's.

std::int32_t OpenElabWindow(Code message, std::int32_t total);  // 0 = cancelled, -1 = started
void CloseElabWindow();
std::int32_t ElabListen2User();  // -1 once it is to stop
void AdjustElabWindow(std::int32_t position);
void Adj2EndElabWindow(std::int32_t position);
void ResetElabWindow(std::int32_t total);
void SetElabMessage(Code message);
void SetElabAction(Code action);
void SetElabCode(std::string_view item);  // UTF-8

}
