// Work through the network service, on this machine: how often a client waits for its server, and what many
// clients get done together.
#include "database/network/service.h"
#include "norvo/session/company_data.h"
#include "tests/bench/bench.h"
#include "tests/drive/story.h"
#include "tests/sales/clerks.h"

#include <filesystem>

namespace bench {

namespace fs = std::filesystem;
using drive::StepFailed;

// Shared by all four counts below.
static constexpr int most_round_trips = 5;

// Takes the running program's counter before and after the steps. The same program has to answer
// both times, so the steps must not quit it or start another.
static int round_trips(drive::Story& story, std::initializer_list<const char*> steps)
{
    const int before = std::stoi(story.running().ask("round trips"));
    story.play(steps);
    return std::stoi(story.running().ask("round trips")) - before;
}

// A client who has just started, and so has read nothing of it before.
static void count_round_trips(Table& table, drive::Story& story)
{
    // Leaves an invoice of three rows typed but not saved, so that the count that follows covers
    // the saving alone. compare_invoices later works with this invoice.
    story.play({"begin in counter", "open the network", "at anna", "start --client", "press È la stessa",
        "choose Vendite > Documenti di vendita", "keys Ctrl+N", "type C00002", "keys Return", "type MAC",
        "keys Return", "type 4", "keys Return", "type TAZ", "keys Return", "type 12", "keys Return",
        "type ZUC", "keys Return", "type 10", "keys Return"});
    table.count("an invoice is saved", round_trips(story, {"keys Ctrl+S", "see Salvato"}), most_round_trips);
    // The client starts anew, for otherwise the list and the invoice could come from what it had
    // read while typing.
    story.play({"keys Escape", "quit", "start again --client"});
    table.count(
        "a page of a list", round_trips(story, {"choose Vendite > Documenti di vendita"}), most_round_trips);
    table.count(
        "an invoice opens", round_trips(story, {"keys Return", "see Hotel Gabbiano"}), most_round_trips);
    story.play({"keys Escape", "choose Archivi > Clienti e fornitori"});
    table.count("a customer opens", round_trips(story, {"keys Return", "see Partita IVA"}), most_round_trips);
    // The client quits before its server, and both are gone before compare_invoices opens the same
    // firm in this process.
    story.play({"keys Escape", "quit", "at server", "quit"});
}

// What it throws is caught in main, which prints it and ends with 1.
static void need(bool condition, const char* what)
{
    if (!condition)
        throw StepFailed {std::string(what) + " failed"};
}

// The invoice that was typed, as a new one.
static norvo::Document open_and_take_invoice(const std::string& file)
{
    using namespace norvo;
    // The steps build on one another, and the first that fails keeps the rest from being tried.
    need(ZRTServerLoadCompanyEx(file, 0, 0, 0).ok() && ZRTInternalLogin(0).ok() && LoadProgDict().ok()
            && upd_zrt_user_data(YearToOpen::current).ok(),
        "opening");
    Document invoice;
    need(read_card(1, invoice).ok(), "reading the invoice");
    // Without its number the document is a new one for those who confirm it, and no change to
    // invoice 1.
    invoice.head.set(DBDF::internal_number, 0);
    return invoice;
}

// Compares the time per invoice of sixteen clients working through the service with that of this
// process confirming alone. The clerks are made before the service starts, and get its address and
// fingerprint once it runs.
static void compare_invoices(Table& table, const std::string& file)
{
    constexpr int clients = 16;
    const norvo::Document invoice = open_and_take_invoice(file);
    const auto confirm = [&] { need(norvo::confirm_another(invoice), "a confirmation"); };
    // Once before the timing, so that what the first confirmation alone has to do isn't counted.
    confirm();

    norvo::Clerks clerks(clients, invoice);
    server_record server;
    // The process number spreads the ports from 30,000 to 32,699, so that two benches at once
    // seldom meet: process 12345 takes 31,545.
    server.endpoint = {database::this_machine, static_cast<std::uint16_t>(30'000 + ::getpid() % 2'700)};
    // The settings must stand before the start, and the fingerprint is asked for once the service
    // runs. There is room for one client more than there are clerks.
    need(
        database::configure_service({.port = server.endpoint.port, .capacity = {.clients = clients + 1}}).ok()
            && ZRTServerStartService(file + ".key").ok() && database::own_fingerprint(server.fingerprint).ok()
            && database::is_own_server(server, file + ".key"),
        "the service");
    clerks.start(server);
    const auto while_they_work = [] { std::this_thread::sleep_for(std::chrono::milliseconds(1000)); };
    // One second untimed, in which the clerks get under way.
    while_they_work();
    // With 400 invoices confirmed in one second the figure is 2.5 ms. If none were, the 1 avoids a
    // division by zero and the whole second counts as one invoice.
    const auto together = [&] {
        const int before = clerks.confirmed();
        const double taken = seconds(while_they_work);
        return taken / std::max(1, clerks.confirmed() - before);
    };
    // The clerks pause, or their invoices would slow down the yardstick too. They go on
    // afterwards, as the next turn may be theirs.
    const auto alone = [&] {
        clerks.pause();
        const double taken = seconds(confirm, 100);
        clerks.go_on();
        return taken;
    };
    table.take_turns("an invoice, by 16 clients", together, "by one at the server", alone, 2);
    // A clerk who dropped out would have falsified the figures, so all sixteen must still be at
    // work. They stop before the service they talk to, and the logout comes last.
    need(clerks.at_work() == clients && clerks.stop() && ZRTServerStopService(0).ok() && ZRTLogout().ok(),
        "a client");
    ZRTServerUnloadCompany(0, 0);
}

void measure_network(Table& table)
{
    const fs::path home = fs::temp_directory_path() / ("norvo-bench-network-" + std::to_string(::getpid()));
    drive::Story story(home);
    // Has to come first: it saves the invoice that compare_invoices reads.
    count_round_trips(table, story);
    compare_invoices(table, story.archives.file_of("COUNTER"));
    fs::remove_all(home);
}

}
