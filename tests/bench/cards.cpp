// The program as a person meets it: its start, and a customer's card among few and among many.
#include "database/client.h"
#include "database/records.h"
#include "database/transaction.h"
#include "records/SYST.h"
#include "tests/bench/bench.h"
#include "tests/drive/story.h"

#include <array>
#include <filesystem>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>
#include <vector>

namespace bench {

namespace fs = std::filesystem;
using drive::StepFailed;

static constexpr const char* today = "12/03/2026";
static constexpr Code customers = id("DBCF");
// The customer that make_company saves counts as the first, so fill_up ends with exactly this
// many. The labels in measure_lists spell both counts out and must change with them, and the five
// digits of a code leave room up to 99,999.
static constexpr int few = 50;
static constexpr int many = 50'000;

// Leaves a company with one customer in the home. The archive's name, PROVA, is what archive_in
// searches for, and fill_up reads that one customer as C00001 to copy it.
static void make_company(const std::string& home)
{
    drive::Story story(home);
    story.play({"start", "press Avanti", "fill Ragione sociale: Emilia Forniture", "press Avanti",
        "press Avanti", "press Avanti", "fill Nome dell'archivio: PROVA", "press Avanti", "press Avanti",
        "press Avanti", "press Conferma", "choose Archivi > Clienti e fornitori", "press Nuovo",
        "fill Ragione sociale: Ferramenta Bianchi", "press Salva", "press Annulla", "quit"});
}

// ---- Start

static void start_ours(const std::string& home)
{
    drive::Session session(home, {.today = today}, {"PROVA"});
    session.look();
    session.key(platform::Key::down);
    // This second look follows a key, so the time takes in an answer to the keyboard and not only
    // the first picture.
    session.look();
}

// Runs this same executable again and waits for it to end, so the yardstick also pays for a whole
// process from launch to exit.
static void start_plain()
{
    const std::array<char*, 3> arguments {
        const_cast<char*>("bench"), const_cast<char*>("--plain-window"), nullptr};
    pid_t child = 0;
    int status = -1;
    // posix_spawn returns its error number instead of setting errno. A status other than 0 covers
    // a failing exit code as well as an end by a signal.
    if (::posix_spawn(&child, "/proc/self/exe", nullptr, nullptr, arguments.data(), environ) != 0
        || ::waitpid(child, &status, 0) != child || status != 0)
        throw StepFailed {"the plain window didn't answer"};
}

// ---- Cards

static std::string archive_in(const std::string& home)
{
    for (const auto& entry : fs::recursive_directory_iterator(home)) {
        if (entry.path().filename() == "PROVA.SOLV")
            return entry.path();
    }
    throw StepFailed {"the company has no archive"};
}

static void expect(Result answer)
{
    if (!answer.ok())
        throw StepFailed {"the database answers " + std::to_string(answer.code)};
}

// Copies of the first customer, each with a code and a name of its own, until there are so many.
static void fill_up(const std::string& archive, int from, int count)
{
    expect(ZRTServerLoadCompanyEx(archive, 0, 0, 0));
    expect(ZRTInternalLogin(0));
    expect(ZRTClientSetCurrentAzienda(1));
    std::vector<std::byte> record(2176);
    std::int32_t first = 0;
    // The whole record serves as a template: the loop below overwrites only the code's digits and
    // the name, and all else stays as the program saved it.
    expect(ZRTGetRecDataFromKey(customers, 1, key_bytes("C00001"), record, &first));
    Transaction transaction;
    // Both ends are included: measure_lists asks for 2 to 50 and then for 51 to 50,000, so no code
    // comes twice.
    for (int n = from; n <= count; ++n) {
        // The leading 1 keeps the zeros and is then cut off: 2 gives 100002 and so "00002".
        const std::string number = std::to_string(100'000 + n).substr(1);
        // The code begins at 26; its letter C stays from the template, and only the five digits
        // after it change.
        std::ranges::copy(key_bytes(number), record.begin() + 27);
        // The five blanks bring the text to 18 characters, just enough to cover "Ferramenta
        // Bianchi" from the template.
        std::ranges::copy(key_bytes("Cliente " + number + "     "), record.begin() + 32);
        expect(ZRTPutRecordFromRecID(customers, 0, record));
    }
    expect(transaction.commit());
    expect(ZRTLogout());
    ZRTServerUnloadCompany(0, 0);
}

namespace {

// Each element holds the mean time of one round, gathered from the calls of change_next.
struct CardFigures {
    Figures opening {};
    Figures saving {};
};

// A program that shows the list of customers.
class CustomersList {
public:
    explicit CustomersList(const fs::path& home)
        : story(home)
    {
        story.play({"start again PROVA", "choose Archivi > Clienti e fornitori", "keys Home"});
    }

    // Opens the card under the cursor, changes and saves it, then moves one row down, so the next
    // call meets another customer. Only the opening and the saving are timed; the typing in
    // between is not.
    void change_next(std::size_t round, int times)
    {
        // Each call adds its share: ten calls of 0.2 seconds add 0.02 each and leave 0.2, the
        // mean.
        figures.opening[round] += seconds([&] { story.play({"keys Return", "see Partita IVA"}); }) / times;
        static int typed = 0;  // else a list that is measured anew would change nothing
        story.play({"press Modifica"});
        story.step("fill Seconda riga: Prova " + std::to_string(++typed));
        figures.saving[round] += seconds([&] { story.play({"keys Ctrl+S", "see Partita IVA"}); }) / times;
        story.play({"keys Escape", "keys Down"});
    }

    CardFigures figures;

private:
    drive::Story story;
};

}

// From then on each change of a customer is noted for another branch.
static void exchange_changes(const std::string& archive)
{
    expect(ZRTServerLoadCompanyEx(archive, 0, 0, 0));
    expect(ZRTInternalLogin(0));
    expect(ZRTClientSetCurrentAzienda(1));
    auto status = record_by_id<SYST::Stored>(1);
    expect(ZRTWrite_Systatus(status.set(SYST::exports_new_cards).bytes()));
    expect(ZRTLogout());
    ZRTServerUnloadCompany(0, 0);
}

static fs::path copy_of(const fs::path& home, const char* name)
{
    // The name is appended to the path itself, so the copy lies beside the home and not in it, and
    // has to be removed on its own.
    const fs::path copy = home.string() + name;
    // fs::copy makes the last folder of its target but not the parents, so this one must exist
    // first.
    fs::create_directory(copy);
    for (const char* kept : {".config", ".local"})
        fs::copy(home / kept, copy / kept, fs::copy_options::recursive);
    // The question is answered once here, because the steps in CustomersList have no answer for
    // it.
    drive::Story(copy).play({"start again PROVA", "press Apri sempre questa", "quit"});
    return copy;
}

// All in turn, so that what else the machine does counts for each.
static void measure_lists(Table& table, const fs::path& home)
{
    const std::string archive = archive_in(home);
    fill_up(archive, 2, few);
    // The copy has to be taken between the two fillings, while the archive still holds 50
    // customers.
    const fs::path small_home = copy_of(home, "-few");
    fill_up(archive, few + 1, many);
    const fs::path exchanging_home = copy_of(home, "-exchanging");
    exchange_changes(archive_in(exchanging_home));
    table.compare_programs([&]() -> std::vector<Comparison> {
        CustomersList among_few(small_home), among_many(home), exchanging(exchanging_home);
        constexpr int times = 10;
        for (std::size_t round = 0; round < std::tuple_size_v<Figures>; ++round)
            for (int n = 0; n < times; ++n)
                for (CustomersList* list : {&among_few, &among_many, &exchanging})
                    list->change_next(round, times);
        const CardFigures &small = among_few.figures, &large = among_many.figures;
        // The last pair compares two archives of 50,000 customers that differ in the exchange of
        // changes, so its ratio shows the cost of that alone.
        return {{"a card opens, of 50,000", large.opening, "of 50", small.opening, 1.2},
            {"a card is saved, of 50,000", large.saving, "of 50", small.saving, 1.2},
            {"a card is saved, to be exchanged", exchanging.figures.saving, "for this firm alone",
                large.saving, 1.2}};
    });
    fs::remove_all(small_home);
    fs::remove_all(exchanging_home);
}

void measure_cards(Table& table)
{
    const fs::path home = fs::temp_directory_path() / ("norvo-bench-home-" + std::to_string(::getpid()));
    // Both the start and the lists work on this home, so it is made before either and removed
    // after both.
    make_company(home);
    table.compare(
        "norvo PROVA answers a key", [&] { start_ours(home); }, "a window with a line of text", start_plain,
        1.5);
    measure_lists(table, home);
    fs::remove_all(home);
    measure_imports(table);
    measure_remade_keys(table);
}

}
