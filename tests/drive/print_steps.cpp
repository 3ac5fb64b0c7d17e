/*
 * Reads the print in the newest viewer as text and compares it with what a story expects.
 * answer_about_print runs inside the driven program and packs the page count and the lines of the
 * pages into one answer. On the story's side ask gets that answer through the running session and
 * splits it again, so field 0 is the count and the lines follow.
 */
#include "tests/drive/print_steps.h"

#include "kt4/base/text.h"
#include "norvo/prints/viewer.h"
#include "tests/drive/steps.h"
#include "tests/drive/story.h"
#include "tests/drive/wire.h"

#include <algorithm>
#include <ranges>

namespace drive {

std::string answer_about_print(const std::vector<std::string>& command)
{
    // Without a viewer the count is 0, which ask takes for a failure.
    const auto print = norvo::newest_viewed_print();
    std::string answer = std::to_string(print ? print->pages() : 0);
    printing::Spool::ReadPage read;
    // The first page that can't be read ends the loop, not the page count.
    for (int page = 1; print && print->read_page(page, read).ok(); ++page) {
        if (page == 1 && command.size() > 1)
            platform::save_page_picture(read.marks, command[1]);
        for (const std::string& line : printing::lines_of(read.marks))
            answer += separator + one_line(line);
    }
    return answer;
}

static std::vector<std::string> ask(Story& story, const std::string& question = "printed")
{
    std::vector<std::string> answer = split(story.running().ask(question));
    // Checked for "not printed" as well, which would otherwise pass when no viewer is open.
    if (answer[0] == "0")
        throw StepFailed {"no viewer shows a print"};
    return answer;
}

static void expect_line(Story& story, std::string_view wanted, bool there)
{
    std::vector<std::string> texts;
    // "Totale | 12,00" becomes the texts "Totale" and "12,00", and one printed line has to satisfy
    // both.
    for (const auto text : std::views::split(wanted, '|'))
        texts.emplace_back(trim({text.begin(), text.end()}));
    const std::vector<std::string> answer = ask(story);
    const auto lines = std::span(answer).subspan(1);
    if (std::ranges::any_of(lines, [&](const std::string& line) { return printing::line_has(line, texts); })
        == there)
        return;
    std::string all;
    for (const std::string& line : lines.first(std::min<std::size_t>(lines.size(), 120)))
        all += "\n    " + line;
    throw StepFailed {"the print reads:" + all};
}

static void expect_pages(Story& story, const Line& line)
{
    if (const std::string pages = ask(story)[0]; pages != line.rest)
        throw StepFailed {"the print has " + pages + " pages"};
}

static const Steps steps {
    {"printed", [](Story& story, const Line& line) { expect_line(story, line.rest, true); }},
    {"not printed", [](Story& story, const Line& line) { expect_line(story, line.rest, false); }},
    {"printed pages", expect_pages},
    {"picture of page",
        [](Story& story, const Line& line) { ask(story, join(std::string("printed"), line.rest + ".png")); }},
};

}
