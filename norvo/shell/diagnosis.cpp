/*
 * Gives support staff a live monitor of database load, a memory window and two dumps to text
 * files. The dumps build a text, write it into the program's folder and show an alert only once
 * the write succeeded. The monitor takes a typed command through take_command to obey, which
 * answers from local figures or passes the words to the database; every answer becomes rows of one
 * growing list. Sizes and counts come from zrt_udp, database::load() and last_card_read, which are
 * read here and not changed.
 */
#include "norvo/shell/diagnosis.h"

#include "common/network.h"
#include "database/archive.h"
#include "database/network/servers.h"
#include "kt4/base/format.h"
#include "kt4/base/text.h"
#include "kt4/files/replace.h"
#include "kt4/files/trace_log.h"
#include "kt4/windows/object_calls.h"
#include "norvo/cards/form_values.h"
#include "norvo/cards/last_read.h"
#include "norvo/session/alerts.h"
#include "norvo/session/paths.h"
#include "norvo/session/program_options.h"
#include "norvo/session/session.h"
#include "norvo/shell/tool_window.h"
#include "panels/BUGS.h"
#include "panels/PDER.h"

#include <filesystem>
#include <unistd.h>

namespace norvo {

static constexpr std::string_view dividing_line = "=================================";

// ---- The status dump

static std::string rows_in_pool(const char* cards, Code head)
{
    // The code must name an archive whose rows member names a second archive, because both lookups
    // are dereferenced at once.
    const database::Archive& archive = *database::find_archive(head);
    const int row = database::find_archive(archive.rows)->length;
    // The pool has to hold the request header and the head record first; rows share what is left.
    // With 30000 bytes of room and rows of 200 bytes the line says max 150, and the integer
    // division drops a row that fits only in part.
    const int room = configured(configuration::pool_size) - request::header_length - archive.length;
    return formatted("%s: testata %d riga %d (max righe %d)\n", cards, archive.length, row, room / row);
}

std::string status_dump()
{
    std::string text;
    // One line for each entry, with the record count padded by zeros to ten digits: 42 records
    // print as 0000000042, so the columns stay aligned.
    for (const StatusEntry& entry : zrt_udp.status_table)
        text += code_text(entry.archive)
            + formatted(" - %s %10.10d\n", entry.shared ? "COMM" : "AZIE", entry.records);
    return text + std::string(dividing_line) + '\n'
        + formatted("ZRTLocalRequest ---> %d bytes / Current PoolSize %d bytes\n", request::header_length,
            configured(configuration::pool_size))
        + rows_in_pool("Documenti Fiscali", id("DBDF")) + rows_in_pool("Carico-Scarico", id("DBMV"));
}

void dump_dbstatus()
{
    // Only the last part of the company's path is used, and its extension stays: /data/Rossi.nrv
    // gives Rossi.nrv_status.txt in the program's folder, not beside the company.
    const std::string file = program_folder() + '/'
        + std::filesystem::path(zrt_udp.company_file).filename().string() + "_status.txt";
    if (tell_failure(replace_file(file, key_bytes(status_dump())), {}).ok())
        GenericAlert(MGetString(text_id::DBSW, {file}), 0, id("cont"));
}

void dump_trace()
{
    // The name does not depend on the company, so traces taken under different companies go to the
    // same path.
    const std::string file = program_folder() + "/velto_log.txt";
    if (tell_failure(Kt4MemLogWriteToFile(file, TraceForm::text), {}).ok())
        GenericAlert(MGetString(text_id::TRAW, {file}), 0, id("cont"));
}

namespace {

constexpr Code buttons = id("buts");

// ---- Memory

class MemoryWindow final : public ToolWindow {
public:
    MemoryWindow()
        : ToolWindow(id("PDER"))
    {
    }

private:
    void opened() override
    {
        // Free pages times page size gives bytes, and the shift by 20 turns them into whole
        // megabytes, rounded down: 500000 pages of 4096 bytes are 2048000000 bytes, shown as 1953
        // MB.
        const long bytes = ::sysconf(_SC_AVPHYS_PAGES) * ::sysconf(_SC_PAGESIZE);
        WMSetText(record, id("DATA"), "Memoria disponibile: " + grouped(std::to_string(bytes >> 20)) + " MB");
    }
    // Button 1 reads the memory again at once, without waiting for the next second; another button
    // closes the window.
    void pressed(Code, int button, bool) override { button == 1 ? opened() : set_close_request(record, -1); }
    void each_second() override { opened(); }
};

// ---- The monitor

class Monitor final : public ToolWindow {
public:
    Monitor()
        : ToolWindow(id("PDER"))
    {
    }

private:
    static constexpr Code list = id("LIST");
    static constexpr Code form = id("FM01");
    static constexpr Code bar = id("INDI");
    // The bar counts milliseconds, so its full length is one second.
    static constexpr int whole_bar = 1000;
    // Counted from 1 because these are compared with the button numbers that pressed() receives.
    enum Button { run = 1, last_card, close };

    void install() override
    {
        // The list keeps no text of its own here: it asks for each row through this callback,
        // which captures the Monitor, so the object must live as long as the list. Rows count from
        // 1 and the vector from 0, hence row 1 reads lines[0].
        WMSetField(record, list,
            ListSource {.columns = {{"Risposte", 80}},
                .row = [this](int row) { return ListRow {{lines.at(static_cast<std::size_t>(row) - 1)}}; },
                .empty = MGetString(text_id::PDE0)});
    }

    void opened() override
    {
        WMSetValue(record, bar, whole_bar);
        WM_Focus(window, record, form);
    }

    // How much of the last second went into calls of the database.
    void each_second() override
    {
        // Busy time comes in microseconds: 250000 becomes 250, a quarter of the bar. The clamp
        // keeps a longer figure at the full end.
        const std::int64_t busy = database::load().last_second.busy / 1000;
        WMSelectRow(record, bar, std::clamp<std::int64_t>(busy, 0, whole_bar));
    }

    void add_one_stdstring(std::string_view line)
    {
        // The line goes into the vector before the list learns the new count, since the row
        // callback may then ask for it. Selecting the last row follows the newest answer.
        lines.emplace_back(line);
        WMSetValue(record, list, std::ssize(lines));
        WMSelectRow(record, list, std::ssize(lines));
    }

    void add_figure(const char* name, std::int64_t figure)
    {
        // Names fill 18 places and figures are padded with zeros to 15 digits, so 42 ends in
        // ...00042 and the figures line up below each other.
        add_one_stdstring(formatted("%-18s%15.15ld", name, static_cast<long>(figure)));
    }

    // Sizes are bytes, times microseconds; "tf" is the last second. At the server nothing travels: the
    // requests and answers stay 0, and the calls of the database are counted alone.
    void showzrtstats()
    {
        const database::Traffic traffic = database::traffic();
        const database::Load& load = database::load();
        add_one_stdstring(dividing_line);
        add_figure("last_tf_busytime", load.last_second.busy);
        add_figure("num_reqs", traffic.round_trips);
        // Successes are not counted separately but derived: 10 round trips with 2 failures show 8.
        add_figure("num_reqs_ok", traffic.round_trips - traffic.failures);
        add_figure("num_reqs_fail", traffic.failures);
        add_figure("req_min_size", traffic.request_size.least);
        add_figure("req_max_size", traffic.request_size.most);
        add_figure("req_prog_size", traffic.request_size.total);
        add_figure("proc_min_time", load.time.least);
        add_figure("proc_max_time", load.time.most);
        add_figure("proc_prog_time", load.time.total);
        add_figure("last_proc_time", load.last_time);
        add_one_stdstring(dividing_line);
        add_figure("last_tf_numreqs", load.last_second.calls);
        add_figure("last_tf_numidle", load.last_second.idle_turns);
        add_figure("max_reqs_in_tf", load.most_calls);
        add_one_stdstring(dividing_line);
        add_figure("answ_max_size", traffic.reply_size.most);
        add_figure("answ_prog_size", traffic.reply_size.total);
        add_figure("answ_min_time", traffic.time.least);
        add_figure("answ_max_time", traffic.time.most);
        add_figure("answ_prog_time", traffic.time.total);
    }

    void show_current_recinfo()
    {
        // Rows read and rows declared are shown side by side, so a card whose two counts differ
        // stands out.
        add_one_stdstring("db name " + code_text(last_card_read.archive));
        add_one_stdstring(" recid " + std::to_string(last_card_read.record));
        add_one_stdstring(" nr det letti " + std::to_string(last_card_read.rows_read));
        add_one_stdstring(" nr det dich. " + std::to_string(last_card_read.rows_declared));
    }

    void ask_database(const std::string& command)
    {
        Buffer answer;
        if (!ZRTClientEXECMD(from_utf8(command), answer).ok())
            return add_one_stdstring("Comando sconosciuto. help dice quelli che ci sono.");
        // The answer is a run of texts divided by zero bytes: "ab\0cd\0" adds "ab", drops three
        // bytes, then adds "cd" and ends. The minimum keeps end + 1 within what remains when no
        // zero is found, and the loop's test for empty keeps size() - 1 from wrapping round.
        for (std::string_view rest = dds_text(answer); !rest.empty();) {
            const std::size_t end = std::min(rest.find('\0'), rest.size() - 1);
            add_one_stdstring(to_utf8(rest.substr(0, end)));
            rest.remove_prefix(end + 1);
        }
    }

    void obey(const std::string& command)
    {
        add_one_stdstring("<CMD> " + command);
        // Words are matched exactly, case and spaces included. What is not known here goes to the
        // database, except "portlist", which is echoed and gets no answer.
        if (command == "stat")
            showzrtstats();
        else if (command == "magic")
            add_one_stdstring(" no magic around here...");
        else if (command == "recinfo")
            show_current_recinfo();
        else if (command != "portlist")
            ask_database(command);
        // A separate test, not another else: "help" has already gone to the database, and the two
        // words handled here are added below its list.
        if (command == "help") {
            add_one_stdstring("stat: richieste e tempi");
            add_one_stdstring("recinfo: l'ultima scheda letta");
        }
    }

    void take_command()
    {
        // A positive result means that the form was refused, so no command is read and the typed
        // text stays.
        if (WMGetWindow(window, record) > 0)
            return;
        FMDesc& shown = *object_form(record, form);
        FormValues values(FMKt2Image(shown), &shown);
        // The command is obeyed before the field is cleared; then the focus returns to the field
        // for the next one.
        obey(values.text(id("CMDS")));
        values.clear(id("CMDS"));
        WM_Focus(window, record, form, 1);
    }

    void pressed(Code object, int button, bool) override
    {
        if (object != buttons)
            return;
        if (button == run)
            take_command();
        else if (button == last_card)
            show_current_recinfo();
        else
            set_close_request(record, -1);
    }

    // Backs the list on screen and only grows while the window exists, so earlier answers can be
    // scrolled back to.
    std::vector<std::string> lines;
};

}

void open_memory_window()
{
    open_tool_window(BUGS::window, action_name(id("BUGS")), std::make_unique<MemoryWindow>());
}

// Opens the command monitor, not an error message; the window receives ownership of the object.
void open_error()
{
    open_tool_window(PDER::window, action_name(id("PDER")), std::make_unique<Monitor>());
}

}
