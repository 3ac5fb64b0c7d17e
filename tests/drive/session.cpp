/*
 * Runs the driven program as a child process and talks to it in lines over two pipes. The public
 * methods turn a request into a command line for send; those that expect an answer call receive
 * right after it, because answers carry no mark of the question and a skipped one would be taken
 * for the next. A closed pipe surfaces as StepFailed "the program has ended", a text that
 * Story::quit relies on. Every way of ending goes through wait_for_end, which clears child so that
 * the process is waited for once.
 */
#include "tests/drive/session.h"

#include "kt4/devices/network.h"
#include "tests/drive/wire.h"

#include <chrono>
#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <fcntl.h>
#include <fstream>
#include <map>
#include <sched.h>
#include <spawn.h>
#include <sys/wait.h>
#include <thread>
#include <unistd.h>

namespace drive {

// The descriptor in the child on which it answers. It is the first after the three standard
// streams, so what the program prints there can't get between the answers.
static constexpr int answers_file = 3;

namespace {

// With STORY_MACHINES each desk but the server's is a machine of its own: a network namespace of its name.
// What starts while one lives starts there.
class Machine {
public:
    explicit Machine(const std::string& home)
    {
        const std::size_t desk = home.rfind("/desk-");
        // The server's desk has no "/desk-" in its home and stays in the present network; before
        // is then -1 and the destructor switches nothing.
        if (!std::getenv("STORY_MACHINES") || desk == std::string::npos)
            return;
        // setns moves only the calling thread, so the way back is that thread's own namespace.
        before = ::open("/proc/thread-self/ns/net", O_RDONLY | O_CLOEXEC);
        // A home ending in "/desk-anna" leads to "/run/netns/anna".
        const std::string machine = "/run/netns/" + home.substr(desk + std::strlen("/desk-"));
        const int network = ::open(machine.c_str(), O_RDONLY | O_CLOEXEC);
        const bool is_there = network >= 0 && ::setns(network, CLONE_NEWNET) == 0;
        ::close(network);
        if (!is_there)
            throw StepFailed {"there is no machine " + machine};
    }
    ~Machine()
    {
        // A destructor shouldn't throw, so a failed return is only reported.
        if (before >= 0 && ::setns(before, CLONE_NEWNET) != 0)
            std::perror("the story's own network");
        ::close(before);
    }
    Machine(const Machine&) = delete;
    Machine& operator=(const Machine&) = delete;

private:
    int before = -1;
};

// What the program finds around it: all that the story has itself, but for these.
class Variables {
public:
    void set(const std::string& name, const std::string& value) { changed[name] = name + '=' + value; }
    // An empty entry still hides the inherited variable, and all() leaves it out of the result.
    void remove(const std::string& name) { changed[name].clear(); }

    // The pointers lead into environ and into changed, so this object must stay alive and
    // unaltered while they are used.
    std::vector<char*> all()
    {
        std::vector<char*> lines;
        // The name is what stands before the first "=": "HOME=/root" is skipped when HOME was set
        // or removed here.
        for (char** line = environ; *line; ++line)
            if (!changed.contains(std::string(*line, std::strcspn(*line, "="))))
                lines.push_back(*line);
        for (auto& [name, line] : changed)
            if (!line.empty())
                lines.push_back(line.data());
        lines.push_back(nullptr);
        return lines;
    }

private:
    std::map<std::string, std::string> changed;
};

}

// The programs of one story meet on two ports of their own. Stories that begin side by side don't look at the
// same ones first.
static const std::string& story_port()
{
    // Runs once in this process, so that all its sessions are given the same port.
    static const std::string port = [] {
        std::int32_t tcp = 0;
        std::int32_t udp = 0;
        // Process 12345 begins at 10,000 + 2 * 2346 = 14,692, its neighbour two ports further. The
        // highest start is 29,996, which fits 16 bits and lies below the 30,000 at which the
        // search for a free port in the network steps begins.
        const auto first = static_cast<std::uint16_t>(10'000 + 2 * (::getpid() % 9'999));
        if (!NLCheckPortRange(first, 10'000, tcp, udp).ok())
            throw StepFailed {"no free ports"};
        return std::to_string(tcp);
    }();
    return port;
}

// Of the desk, as the toolkit's configuration has it.
static std::string platform_with_screen(const std::string& home, const std::string& size)
{
    // The home must exist by now. For "1920 1080" the blank is at 4, which gives width 1920 and
    // height 1080.
    const std::string path = home + "/screen.json";
    const auto between = size.find(' ');
    // The stream is a temporary, so the file is complete and closed at the end of the statement,
    // before the program starts.
    std::ofstream(path) << R"({"screens": [{"name": "desk", "x": 0, "y": 0, "width": )"
                        << size.substr(0, between) << R"(, "height": )" << size.substr(between + 1)
                        << R"(, "logicalDpi": 96, "logicalBaseDpi": 96, "dpr": 1}]})";
    return "offscreen:configfile=" + path;
}

// Starts the program and returns without waiting for it to be ready; the first answered command
// does that.
Session::Session(const std::string& home, const Surroundings& around,
    const std::vector<std::string>& arguments, const std::string& program)
{
    const std::string& port = story_port();
    const std::string wide = around.screen.empty() ? "" : platform_with_screen(home, around.screen);
    Variables variables;
    variables.set("HOME", home);
    // Without these the XDG defaults apply, which lie under HOME and so inside the story's home.
    for (const char* variable : {"XDG_DATA_HOME", "XDG_CONFIG_HOME", "XDG_STATE_HOME"})
        variables.remove(variable);
    variables.set("XDG_RUNTIME_DIR", home);
    variables.set("USER", "ferri");
    // A screen chosen by the story wins. Otherwise a platform set by whoever runs the stories is
    // kept, and without one nothing is displayed.
    if (!wide.empty() || !std::getenv("QT_QPA_PLATFORM"))
        variables.set("QT_QPA_PLATFORM", wide.empty() ? "offscreen" : wide);
    variables.set("STORY_TODAY", around.today);
    variables.set("STORY_PORT", port);
    // The argument pointers borrow from the caller's strings, which live until the spawn is done.
    std::vector<char*> argv {const_cast<char*>("norvo"), const_cast<char*>("--driven")};
    for (const std::string& argument : arguments)
        argv.push_back(const_cast<char*>(argument.c_str()));
    argv.push_back(nullptr);

    // Close-on-exec keeps these ends out of other programs started later. One that held a copy of
    // a writing end would keep the pipe open, and receive would go on waiting after the real
    // program had ended. For the same reason the child's ends are closed here after the spawn.
    int commands[2], answers[2];
    if (::pipe2(commands, O_CLOEXEC) || ::pipe2(answers, O_CLOEXEC))
        throw StepFailed {"no pipe to the program"};
    to_child = commands[1];
    from_child = answers[0];
    posix_spawn_file_actions_t files;
    ::posix_spawn_file_actions_init(&files);
    ::posix_spawn_file_actions_adddup2(&files, commands[0], STDIN_FILENO);
    ::posix_spawn_file_actions_adddup2(&files, answers[1], answers_file);
    int failed = 0;
    {
        // Lives just for the spawn: the child stays in the desk's network while this thread
        // returns to its own.
        const Machine machine(home);
        failed = ::posix_spawn(&child, program.c_str(), &files, nullptr, argv.data(), variables.all().data());
    }
    ::posix_spawn_file_actions_destroy(&files);
    ::close(commands[0]);
    ::close(answers[1]);
    if (failed)
        throw StepFailed {program + " can't be started"};
}

Session::~Session()
{
    // child is 0 once the end was waited for. The check matters, as a signal sent to process 0
    // goes to the caller's whole process group.
    if (child)
        kill();
    ::close(to_child);
    ::close(from_child);
}

void Session::send(const std::string& line)
{
    const std::string whole = line + '\n';
    if (::write(to_child, whole.data(), whole.size()) != static_cast<ssize_t>(whole.size()))
        throw StepFailed {"the program has ended"};
}

// Blocks until a whole line is there. A read may bring part of a line or several at once; what
// follows the first line break stays in read_ahead for the next call.
std::string Session::receive()
{
    for (std::size_t end = 0; (end = read_ahead.find('\n')) == std::string::npos;) {
        char buffer[4096];
        const ssize_t read = ::read(from_child, buffer, sizeof buffer);
        // 0 means that the program closed its end, a negative result that reading failed; both
        // count as its end.
        if (read <= 0)
            throw StepFailed {"the program has ended"};
        read_ahead.append(buffer, static_cast<std::size_t>(read));
    }
    const std::size_t end = read_ahead.find('\n');
    std::string line = read_ahead.substr(0, end);
    read_ahead.erase(0, end + 1);
    return line;
}

// Has no answer; Story::step waits afterwards until the key has been dealt with.
void Session::key(platform::Key key, std::string_view text, unsigned modifiers)
{
    send(join(std::string("key"), std::to_string(static_cast<int>(key)), std::string(text),
        std::to_string(modifiers)));
}

// The letter is cut to one char, so it has to be ASCII.
void Session::letter(char32_t letter, unsigned modifiers)
{
    key(platform::Key::character, std::string(1, static_cast<char>(letter)), modifiers);
}

void Session::queue_next_key()
{
    send("more keys");
}

void Session::click(const std::string& text)
{
    send(join(std::string("click"), text));
    if (receive() != "clicked")
        throw StepFailed {"nothing here reads \"" + text + '"'};
}

// Follows the last item at each level: depth 0 is the menu bar, depth 2 the items of the last item
// of the last menu. A parent must therefore arrive before its children.
static std::vector<platform::MenuItem>* level_below(std::vector<platform::MenuItem>& menus, int depth)
{
    std::vector<platform::MenuItem>* level = &menus;
    for (; depth > 0; --depth)
        level = &level->back().items;
    return level;
}

// Collects lines up to "end". A thing belongs to the window line before it, so the order of the
// lines carries the structure.
Look Session::look()
{
    Look look;
    send("look");
    for (;;) {
        const std::vector<std::string> line = split(receive());
        const auto number = [&line](std::size_t field) { return std::atoi(line[field].c_str()); };
        if (line[0] == "end")
            return look;
        if (line[0] == "window") {
            look.windows.push_back({line[1], {}});
        } else if (line[0] == "menu") {
            level_below(look.menus, number(1))->push_back({.title = line[2], .enabled = number(3) != 0});
        } else {
            // One bit for each flag: 19 = 16 + 2 + 1 is pressed, enabled and focused. The program
            // must pack them in the same order.
            const int state = number(8);
            look.windows.back().things.push_back({.kind = static_cast<platform::Shown::Kind>(number(1)),
                .group = line[2],
                .label = line[3],
                .value = line[4],
                .place = {},
                .access = static_cast<char32_t>(number(5)),
                .row = number(6),
                .rows = number(7),
                .focused = (state & 1) != 0,
                .enabled = (state & 2) != 0,
                .locked = (state & 4) != 0,
                .refused = (state & 8) != 0,
                .pressed = (state & 16) != 0,
                .is_default = (state & 32) != 0,
                .hidden = (state & 64) != 0});
        }
    }
}

void Session::picture(const std::string& path)
{
    send(join(std::string("picture"), path));
    // The content doesn't matter, but the answer has to be taken out of the pipe before the next
    // question.
    receive();
}

void Session::wait_until_idle()
{
    try {
        send("idle");
        receive();
    } catch (const StepFailed&) {  // whether it was to end, the next step says
    }
}

void Session::turn()
{
    send("turn");
}

// What the time brings about may take some turns. Only the clock jumps: a server needs real time to answer.
void Session::let_pass(int seconds)
{
    // Five turns with 100 ms after each give others about half a second of real time, however many
    // seconds the clock jumps.
    constexpr int turns = 5;
    send(join(std::string("later"), std::to_string(seconds)));
    for (int i = 0; i < turns; ++i) {
        turn();
        std::this_thread::sleep_for(std::chrono::milliseconds(100));
    }
}

void Session::leave()
{
    send("leave");
}

// The question is sent as it stands, so it may carry further fields, as the one for a picture of a
// page does.
std::string Session::ask(const std::string& question)
{
    send(question);
    return receive();
}

std::string Session::last_opened()
{
    send("opened");
    return receive();
}

void Session::answer_file_dialogs(const std::vector<std::string>& paths)
{
    std::string line = "file";
    for (const std::string& path : paths)
        line += separator + one_line(path);
    send(line);
}

int Session::wait_for_end()
{
    int status = 0;
    ::waitpid(child, &status, 0);
    // After the wait the number may be given to another process, so it must not be signalled
    // again.
    child = 0;
    // A program ended by a signal gets 128 plus its number, as in a shell: SIGKILL, 9, gives 137.
    return WIFEXITED(status) ? WEXITSTATUS(status) : 128 + WTERMSIG(status);
}

void Session::kill()
{
    ::kill(child, SIGKILL);
    // Waits so that the process is really gone on return and a new one can start in the same home.
    wait_for_end();
}

}
