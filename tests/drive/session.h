// A running Norvo with a player in the user's place: a process of its own, so that a kill is a real one. The
// story sends it keys and looks at what its windows show; each answer comes when the program is idle.
#pragma once

#include "kt4/platform/desktop.h"

#include <string>
#include <string_view>
#include <vector>

namespace drive {

struct ShownWindow {
    std::string title;
    std::vector<platform::Shown> things;
};

struct Look {
    std::vector<ShownWindow> windows;  // from front to back
    std::vector<platform::MenuItem> menus;
};

// Raised when a step can't be done; the text says what was expected and what was seen.
struct StepFailed {
    std::string why;
};

struct Surroundings {
    std::string today = "12/03/2026";
    std::string screen;  // "1920 1080"; else the smallest that Norvo is made for
};

class Session {
public:
    Session(const std::string& home, const Surroundings& around, const std::vector<std::string>& arguments,
        const std::string& program = "/proc/self/exe");
    ~Session();
    Session(const Session&) = delete;
    Session& operator=(const Session&) = delete;

    void key(platform::Key key, std::string_view text = {}, unsigned modifiers = 0);
    void letter(char32_t letter, unsigned modifiers);
    void queue_next_key();  // it comes together with the one after it
    void click(const std::string& text);
    Look look();
    void wait_until_idle();  // or until it has ended
    void turn();             // lets the program notice what happened outside
    void let_pass(int seconds);
    void leave();  // by the main window's close box
    void picture(const std::string& path);
    std::string last_opened();  // in the browser or the mail program, since the last question
    std::string ask(const std::string& question);  // one that the other end answers in a line
    void answer_file_dialogs(const std::vector<std::string>& paths);  // one after the other
    int wait_for_end();                                               // the exit code
    void kill();

private:
    void send(const std::string& line);
    std::string receive();

    int child = 0;
    int to_child = -1;
    int from_child = -1;
    std::string read_ahead;
};

// The other end: runs the program with the player. Answers its exit code.
int run_child(int argc, char** argv);

}
