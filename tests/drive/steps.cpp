/*
 * Gathers the step tables of the other files into one list and runs the step that a line names.
 * The tables add themselves while the program initialises, before any story is played.
 */
#include "tests/drive/steps.h"

#include <algorithm>
#include <vector>

namespace drive {

Line::Line(std::string text)
    : rest(std::move(text))
{
    // The added blank lets "Nome:" count as a label with an empty value; the colon is at 4, and
    // min(6, 5) keeps substr in range. Without a colon the label is the whole rest.
    const std::size_t colon = (rest + ' ').find(": ");
    label = rest.substr(0, colon);
    if (colon != std::string::npos)
        value = rest.substr(std::min(colon + 2, rest.size()));
}

static std::vector<Step>& known_steps()
{
    // Created at first use, because the order in which the static tables of different files are
    // initialised isn't fixed.
    static std::vector<Step> all;
    return all;
}

Steps::Steps(std::initializer_list<Step> steps)
{
    known_steps().insert(known_steps().end(), steps);
}

bool run_step(Story& story, const std::string& line)
{
    const Step* meant = nullptr;
    // The added blanks make names match whole words, so "rows 3" isn't taken for "row", and "start
    // again" wins over "start" by length.
    for (const Step& step : known_steps())
        if ((line + ' ').starts_with(std::string(step.name) + ' ')
            && (!meant || step.name.size() > meant->name.size()))
            meant = &step;
    if (meant)
        meant->action(story, Line(line.substr(std::min(meant->name.size() + 1, line.size()))));
    return meant != nullptr;
}

}
