/*
 * Lets a story drive the program from outside: each line on standard input is a command, and the
 * answers go back on descriptor 3. The platform calls the player whenever the program is idle, and
 * the player goes on reading commands until one gives the program something to do, then returns so
 * that it can run. Looks and questions are answered inside that loop, so the program stands still
 * meanwhile. Answers for file dialogs and the last address opened are kept in the player between
 * commands. The date, the network and the player must be in place before the program starts.
 */
#include "database/network/servers.h"
#include "kt4/windows/window.h"
#include "norvo/shell/run.h"
#include "tests/drive/print_steps.h"
#include "tests/drive/session.h"
#include "tests/drive/wire.h"

#include <cstdio>
#include <cstdlib>
#include <deque>
#include <unistd.h>
#include <utility>

namespace drive {

namespace {

using platform::Shown;

std::string number(long value)
{
    return std::to_string(value);
}

class Player : public platform::Player {
public:
    // Answers looks at once; a key is played and the program runs on until it is idle again.
    bool idle() override
    {
        // Returning true hands control back to the program; the commands that don't return leave
        // it idle and wait for the next line. An unknown command ends the process with status 3.
        for (;;) {
            const std::vector<std::string> command = split(read_line());
            if (command[0] == "look") {
                look();
            } else if (command[0] == "idle") {
                say("idle");
            } else if (command[0] == "picture") {
                platform::save_picture(command[1]);
                say("saved");
            } else if (command[0] == "printed") {
                say(answer_about_print(command));
            } else if (command[0] == "round trips") {
                say(number(database::traffic().round_trips));
            } else if (command[0] == "later") {
                platform::advance_clock(60 * std::atoi(command[1].c_str()));
            } else if (command[0] == "turn") {
                platform::post([] {});
                return true;
            } else if (command[0] == "leave") {
                platform::post(Prog_QuitApplication);
                return true;
            } else if (command[0] == "opened") {
                // Asking also clears the address, so a second question answers an empty line
                // unless something was opened in between.
                say(std::exchange(last_opened, {}));
            } else if (command[0] == "file") {
                // Replaces whatever answers an earlier command left unused; the command word
                // itself is skipped.
                file_answers.assign(command.begin() + 1, command.end());
            } else if (command[0] == "key") {
                const auto key = static_cast<platform::Key>(std::atoi(command[1].c_str()));
                platform::play_key(key, command[2], static_cast<unsigned>(std::atoi(command[3].c_str())));
                // The mark holds for one key only: after "more keys", the first key is played and
                // the loop reads on, and the second one returns to the program.
                if (!std::exchange(more_keys, false))
                    return true;
            } else if (command[0] == "more keys") {
                more_keys = true;
            } else if (command[0] == "click") {
                const Target target = find(command[1]);
                // The answer goes out before the click is played. When nothing was found the loop
                // simply goes on.
                say(target.thing ? "clicked" : "missing");
                if (target.thing)
                    return click(target), true;
            } else {
                std::_Exit(3);
            }
        }
    }

    std::optional<std::string> file(std::string_view) override
    {
        // Each answer serves one dialog, in the order given; with none left the dialog gets no
        // file.
        if (file_answers.empty())
            return std::nullopt;
        const std::string answer = file_answers.front();
        file_answers.pop_front();
        return answer;
    }

    void opened(std::string_view address) override { last_opened = address; }

private:
    static std::string read_line()
    {
        std::string line;
        // Byte by byte, so that nothing behind the line's end is taken from the pipe. End of input
        // ends the line too.
        for (char c = 0; ::read(STDIN_FILENO, &c, 1) == 1 && c != '\n';)
            line += c;
        return line;
    }

    static void say(const std::string& line)
    {
        const std::string whole = line + '\n';
        // A write may take only part of a long look, so the rest is sent until all is gone.
        for (std::size_t done = 0; done < whole.size();) {
            const ssize_t written = ::write(answers, whole.data() + done, whole.size() - done);
            if (written <= 0)
                std::_Exit(3);
            done += static_cast<std::size_t>(written);
        }
    }

    static void look()
    {
        std::string lines;
        for (const platform::Window* window : platform::windows()) {
            lines += join(std::string("window"), window->title()) + '\n';
            for (const Shown& thing : window->shown()) {
                // One bit for each state, from focused as 1 to hidden as 64: a focused, enabled
                // default button gives 1 + 2 + 32 = 35.
                const int state = thing.focused | thing.enabled << 1 | thing.locked << 2 | thing.refused << 3
                    | thing.pressed << 4 | thing.is_default << 5 | thing.hidden << 6;
                lines += join(std::string("thing"), number(static_cast<int>(thing.kind)), thing.group,
                             thing.label, thing.value, number(thing.access), number(thing.row),
                             number(thing.rows), number(state))
                    + '\n';
            }
        }
        for (const platform::MenuItem& menu : platform::menus())
            add_menu(lines, menu, 0);
        // The number of lines varies, so "end" tells the reader where the look stops.
        say(lines + "end");
    }

    static void add_menu(std::string& lines, const platform::MenuItem& item, int depth)
    {
        lines += join(std::string("menu"), number(depth), item.title, number(item.enabled)) + '\n';
        // Lines of a submenu follow their item one deeper, so the depths alone are enough to
        // rebuild the tree.
        for (const platform::MenuItem& below : item.items)
            add_menu(lines, below, depth + 1);
    }

    struct Target {
        platform::Window* window = nullptr;
        const Shown* thing = nullptr;
    };

    // In the front window, or a row of a list that stands beside it.
    static Target find(const std::string& text)
    {
        for (platform::Window* window : platform::windows()) {
            const bool is_front = window == platform::front_window();
            for (const Shown& thing : window->shown()) {
                const bool is_named = is_front
                    ? thing.label == text || thing.value == text
                    : thing.kind == Shown::Kind::row && thing.value.find(text) != std::string::npos;
                // The first match in the order of the windows wins, and hidden things are passed
                // over.
                if (is_named && !thing.hidden)
                    return {window, &thing};
            }
        }
        return {};
    }

    static void click(const Target& target)
    {
        const Rect place = target.thing->place;
        platform::play_click(
            *target.window, {place.left + place.width() / 2, place.top + place.height() / 2}, 1);
    }

    static constexpr int answers = 3;
    bool more_keys = false;  // another follows while the program still works on the next one
    std::deque<std::string> file_answers;
    std::string last_opened;
};

}

int run_child(int argc, char** argv)
{
    int day = 0, month = 0, year = 0;
    const char* today = std::getenv("STORY_TODAY");
    // "5/3/2024" is 5 March 2024; unless all three numbers can be read, the date isn't set.
    if (today && std::sscanf(today, "%d/%d/%d", &day, &month, &year) == 3)
        platform::set_today(std::chrono::year(year) / month / day);
    // The programs of one story meet on two ports of their own, unless each has a machine of its own.
    if (const char* port = std::getenv("STORY_PORT"); port && !std::getenv("STORY_MACHINES"))
        database::confine_network(static_cast<std::uint16_t>(std::atoi(port)));
    // Lives on this stack for as long as the program runs, since the platform keeps calling it.
    Player player;
    platform::install_player(&player);
    return norvo::run(argc, argv);
}

}
