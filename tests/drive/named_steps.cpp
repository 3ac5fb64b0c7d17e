// "steps NAME" names the indented lines below it. "do NAME: value" plays them, with the value in place of #.
// "play FILE" plays another story from here on.
#include "tests/drive/steps.h"
#include "tests/drive/story.h"

#include <filesystem>

namespace drive {

static void play_named_steps(Story& story, const Line& line)
{
    const auto named = story.named_steps.find(line.label);
    if (named == story.named_steps.end())
        throw StepFailed {"no steps above have this name"};
    for (std::string step : named->second) {
        if (const std::size_t place = step.find('#'); place != std::string::npos)
            step.replace(place, 1, line.value);
        try {
            story.step(step);
        } catch (const StepFailed& failure) {
            throw StepFailed {step + ": " + failure.why};
        }
    }
}

static const Steps steps {
    {"do", play_named_steps},
    {"play",
        [](Story& story, const Line& line) {
            story.play_file(std::filesystem::path(story.folder) / line.rest);
        }},
};

}
