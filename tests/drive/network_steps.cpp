// Steps for several programs at once, each at a desk with a home folder of its own.
#include "kt4/devices/network.h"
#include "tests/drive/shown.h"
#include "tests/drive/steps.h"
#include "tests/drive/story.h"

#include <filesystem>
#include <unistd.h>

namespace drive {

// The desk at which a story begins is the server's. The others keep running meanwhile.
void Story::go_to_desk(const std::string& name)
{
    other_desks[desk] = {home, std::move(session)};
    const std::string first_home = other_desks.at("server").home;
    Desk& next = other_desks.try_emplace(name, Desk {first_home + "/desk-" + name}).first->second;
    desk = name;
    home = next.home;
    session = std::move(next.session);
}

// As on one machine: a desk's home lies inside the server's.
static void share_archives(Story& story, const Line&)
{
    namespace fs = std::filesystem;
    const fs::path folder = ".local/share/norvo";
    fs::remove_all(story.home / folder);
    fs::create_directories((story.home / folder).parent_path());
    fs::create_directory_symlink(fs::path(story.home).parent_path() / folder, story.home / folder);
}

static void open_network(Story& story, const Line&)
{
    for (const char* step : {"choose Manutenzione > Impostazioni del programma", "press Rete",
             "pick Gli altri computer possono collegarsi: Sì", "press Salva"})
        story.step(step);
    const Look now = story.running().look();
    if (all_text(now.windows.front()).find("Finché le parole chiave non sono attive") != std::string::npos)
        story.step("press Continua");
    story.step("see Le impostazioni sono state salvate");
    story.step("close");
}

// Not the one on which the story's programs meet; the same at each desk.
static void fill_free_port(Story& story, const Line& line)
{
    static const std::string port = [] {
        std::int32_t tcp = 0;
        std::int32_t udp = 0;
        const auto first = static_cast<std::uint16_t>(30'000 + 2 * (::getpid() % 1'000));
        if (!NLCheckPortRange(first, 500, tcp, udp).ok())
            throw StepFailed {"no free port"};
        return std::to_string(tcp);
    }();
    story.fill(line.rest, port);
}

static void expect_round_trips(Story& story, const Line& line)
{
    const auto so_far = [&] { return std::stoi(story.running().ask("round trips")); };
    const int before = so_far();
    story.step(line.value);
    if (const int now = so_far(); now - before > std::stoi(line.label))
        throw StepFailed {"the server was waited for " + std::to_string(now - before) + " times"};
}

// The program at this desk still works on the keys while the person is at another one.
static void step_meanwhile(Story& story, const Line& line)
{
    story.keys(line.label);
    story.step(line.value);
}

static const Steps steps {
    {"while", step_meanwhile},
    {"round trips", expect_round_trips},
    {"share archives", share_archives},
    {"open the network", open_network},
    {"fill a free port", fill_free_port},
    {"at", [](Story& story, const Line& line) { story.go_to_desk(line.rest); }},
    {"seconds pass", [](Story& story, const Line& line) { story.running().let_pass(std::stoi(line.rest)); }},
    {"forget key",
        [](Story& story, const Line&) { std::filesystem::remove(story.home + "/.config/norvo/server.key"); }},
};

}
