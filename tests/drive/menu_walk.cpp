// The step that tries every line of a menu, so that a new archive or panel is tried without being named.
#include "tests/drive/story.h"

#include <algorithm>

namespace drive {

using platform::MenuItem;
using platform::Shown;

static void collect(const MenuItem& item, const std::string& above, std::vector<std::string>& paths)
{
    std::string path = above + item.title;
    std::erase(path, '&');
    if (item.items.empty() && !item.title.empty() && item.enabled)
        paths.push_back(path);
    for (const MenuItem& below : item.items)
        collect(below, path + " > ", paths);
}

static bool offers(const ShownWindow& window, const std::string& button)
{
    return std::ranges::any_of(window.things, [&](const Shown& thing) {
        return thing.kind == Shown::Kind::button && thing.label == button && thing.enabled;
    });
}

void Story::try_line(const std::string& path)
{
    const std::size_t before = running().look().windows.size();
    choose(path);
    const Look look = session->look();
    if (look.windows.size() <= before)
        throw StepFailed {"nothing opens"};
    expect_text("non disponibile", false);
    keys("F1");
    if (session->last_opened().find("Help/") == std::string::npos)
        throw StepFailed {"F1 says nothing"};
    if (offers(look.windows.front(), "Nuovo"))
        press("Nuovo");
    for (int tries = 0; session->look().windows.size() > before; ++tries) {
        if (tries == 6)
            throw StepFailed {"its windows don't close"};
        keys(tries % 2 ? "Ctrl+W" : "Escape");
    }
}

// "Archivi", or "Archivi but Chiudi archivio, Cambia esercizio". A menu that the bar lacks has no lines.
void Story::walk(const std::string& words)
{
    const std::size_t but = std::min(words.find(" but "), words.size());
    const std::string menu = words.substr(0, but) + " > ";
    std::vector<std::string> paths;
    for (const MenuItem& top : running().look().menus)
        collect(top, "", paths);
    for (const std::string& path : paths) {
        const std::string title = path.substr(path.rfind(" > ") + 3);
        if (!path.starts_with(menu) || (words + ',').find(' ' + title + ',', but) != std::string::npos)
            continue;
        try {
            try_line(path);
        } catch (const StepFailed& failure) {
            throw StepFailed {path + ": " + failure.why};
        }
    }
}

}
