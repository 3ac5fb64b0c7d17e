// Stories: what a person does, a step a line, played with the keyboard on the running program.
#pragma once

#include "tests/drive/archives.h"
#include "tests/drive/session.h"

#include <map>
#include <memory>
#include <string>

namespace drive {

// Plays one file. False when a step failed; the reason, with file and line, stands on the standard error
// output and a picture of the desk lies beside the story's home folder.
bool play(const std::string& file);

class Story {
public:
    explicit Story(std::string home);
    void step(const std::string& line);
    void play(std::initializer_list<const char*> lines);
    void play_file(const std::string& file);

    // What steps are made of
    Session& running();
    void start(const std::vector<std::string>& arguments, bool with_empty_home);
    void start_beside(const std::vector<std::string>& arguments);
    void start_without(const std::string& file);
    void expect_end(int code);
    void quit();
    void go_to_desk(const std::string& name);

    void choose(const std::string& path);
    void walk(const std::string& words);
    void try_line(const std::string& path);
    void press(const std::string& button);
    void go_to(const std::string& field);
    void fill(const std::string& field, const std::string& value);
    void pick(const std::string& field, const std::string& value);
    void type(const std::string& text);
    void keys(const std::string& names);
    void expect_field(const std::string& field, const std::string& value);
    void expect_focus(const std::string& field);
    void expect_text(const std::string& text, bool there);
    void expect_row(int row, const std::string& texts);
    void expect_rows(int count);
    void open_row(const std::string& text);

    std::map<std::string, std::vector<std::string>> named_steps;  // that it plays more than once
    struct {
        std::string unit;
        double pieces = 0;  // 0: goods are typed as the story tells them
    } boxes;
    std::string home;
    std::string folder;  // of the stories
    Archives archives;
    Surroundings around;
    std::unique_ptr<Session> session;

private:
    struct Desk {
        std::string home;
        std::unique_ptr<Session> session;
    };
    std::string desk = "server";
    std::map<std::string, Desk> other_desks;
};

// The newest file below the home folder whose name fits: "IT*.xml".
std::string written_file(const Story& story, const std::string& pattern);

}
